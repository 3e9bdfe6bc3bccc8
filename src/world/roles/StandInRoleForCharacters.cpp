// Stand-in: what the server's characters ask of the local roles. Delete this file when those have their bodies.
#include "world/roles/Player.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"

void Player::UpdatePlayerRender(const ClientLogic::ClientPlayer&) {}
bool Player::SetAutoGame(bool) { return false; }
float RoleAttribute::CalculateAttr(unsigned, float value) const { return value; }
void RoleAttribute::SetHP(float) {}
void RoleManager::ClearRole() {}
int RoleManager::GetPlayerControlerID(std::uint8_t, int) { return 0; }
