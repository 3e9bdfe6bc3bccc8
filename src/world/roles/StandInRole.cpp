/*
 * Gives the role classes mostly neutral answers (zero, null, false) and empty reactions, while
 * RoleManager alone does real work. UpdateMainPlayer takes the record of the main player, checks
 * that its role and branch are configured, and builds a MainPlayer that living_ owns and
 * mCurrentPlayer points at. The identity then reaches the role through SetClientLogicData.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "world/motion/RoleAction.h"
#include "world/roles/RoleElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleValueHandleCenter.h"

// Stand-in: the least that lets the client link and name its main player, until the elements of roles have their
// bodies.

Role::Role() = default;
Role::~Role() = default;
void Role::Release() {}
void Role::OnScene(const MapInfo&, int) {}
void Role::SetRenderLayer(int) {}
base::Vec3 Role::Position() const { return {}; }
// The argument is dropped, so Position keeps answering zero whatever was set before.
void Role::SetPosition(Vec3) {}
base::Vec3 Role::RotationEuler() const { return {}; }
void Role::Die() {}
void Role::PVPDie() {}
base::ObjectRef Role::Owner() const { return {}; }
float Role::GetTargetRadius() const { return 0; }
TransformObject* Role::GetTargetTrans() const { return nullptr; }
TransformObject* Role::GetFeetTrans() const { return nullptr; }
// Agrees with the null transforms and collider around it: a caller that asks this first never gets
// as far as using them.
bool Role::IsTargetAvailable() const { return false; }
engine::Collider* Role::GetCollider() const { return nullptr; }
bool Role::IsStaticTarget() const { return false; }
int Role::SelectPriority() const { return 0; }
bool Role::IsFriendly(const ITargetable&) const { return false; }
void Role::SetVisiable(bool) {}
engine::Node* Role::GetTrans() const { return nullptr; }
void Role::OnSpwan() {}
// Only the GUID is taken from the record; the role keeps no link to the data itself.
void Role::SetClientLogicData(ClientLogic::ClientLogicObj& data) { guid = data.GetCharGUID(); }

Player::Player() = default;
int Player::Level() const { return 0; }
void Player::Hurt(HarmInfo&) {}
void Player::OnScene(const MapInfo&, int) {}
void Player::OnSpwan() {}
void Player::OnRender(bool) {}
void Player::OnResurrection() {}
void Player::OnRecoverOldBody() {}
void Player::StopFight() {}

MainPlayer::MainPlayer() = default;
void MainPlayer::Die() {}
void MainPlayer::UpdateAtt() {}
void MainPlayer::OnResurrection() {}
std::int64_t MainPlayer::Coins() const { return 0; }
std::int64_t MainPlayer::Diamond() const { return 0; }
std::int64_t MainPlayer::BindDiamond() const { return 0; }
int MainPlayer::CurrentVigor() const { return 0; }

// Members are initialised in the order of their declaration, so tempRecord_ has to be declared
// before m_TempClientMainPlayer, which is made from what it points at.
RoleManager::RoleManager()
    : tempRecord_(std::make_unique<ClientLogic::ClientMainPlayer>()), m_TempClientMainPlayer(*tempRecord_) {}
RoleManager::~RoleManager() = default;
int RoleManager::OnCreate() { return 1; }
int RoleManager::OnUpdate() { return 1; }
void RoleManager::OnLateUpdate() {}
void RoleManager::OnRelease() {}
// Changes who is current and nothing else: the player isn't added to living_, which owns those
// that UpdateMainPlayer makes.
void RoleManager::SetCurrentPlayer(MainPlayer* player) { mCurrentPlayer = player; }
Role* RoleManager::FindRole(std::uint32_t) const { return nullptr; }
void RoleManager::UpdateMainPlayer(ClientLogic::ClientMainPlayer& mainPlayer) {
    living_.clear();
    // A record without a branch carries INVALID_ID, which is looked up as branch 0.
    const int branch = mainPlayer.GetBranch() == ClientLogic::INVALID_ID ? 0 : mainPlayer.GetBranch();
    if (!ClientLogic::LogicClientConfig::Instance()->GetPlayerConfig(mainPlayer.GetRole(), branch)) return;
    living_.push_back(std::make_unique<MainPlayer>());
    // The cast holds because the element pushed just above is a MainPlayer.
    mCurrentPlayer = static_cast<MainPlayer*>(living_.back().get());
    mCurrentPlayer->SetJopType(mainPlayer.GetRole());
    mCurrentPlayer->SetClientLogicData(mainPlayer);
}
