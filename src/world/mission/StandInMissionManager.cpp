// Stand-in: what the bridge tells the missions. Delete this file when they have their bodies.
#include "world/mission/MissionManager.h"

void MissionManager::InitMissionInfo() {}
void MissionManager::OnAcceptQuest(std::uint32_t) {}
void MissionManager::UpdateMissionInfo(int) {}
void MissionManager::RemoveMission(std::uint32_t) {}
void MissionManager::TryStartMission(int, bool) {}
bool MissionManager::IsKillMonsterCondition(int) { return false; }
