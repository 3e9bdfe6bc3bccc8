#pragma once

#include "logic/config/LogicClientConfig.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "script/host/UIEventManager.h"

// Short ways to the player, the session and the world that is played. For source files: it includes much.

class MainPlayer;
class Role;

namespace Client {

using ClientLogic::Config;
using ClientLogic::FindLogicModule;
using ClientLogic::INVALID_ID;
using ClientLogic::LogicModule;
using ClientLogic::LogicObjects;
using ClientLogic::LogicPlayer;

/// Null while another stage is active.
inline StageWorld* World() { return StageManager::Instance().GetStageWorld(); }
inline bool IsServerMap() { return StageManager::Instance().IsServerMap(); }
inline MainPlayerCommand& Command() { return *StageManager::Instance().GetMainPlayerCmd(); }
inline PathFinder& Paths() { return *StageManager::Instance().GetPathFinder(); }
// Null when there is none.
inline const base::Ref<CharacterMainPlayer>& MainCharacter() { return CharacterManager::Instance().GetMainPlayer(); }
inline Character* FindChar(std::uint32_t unique_id) { return CharacterManager::Instance().FindChar(unique_id); }
inline Character* FindInWorld(std::uint32_t unique_id) { return World() ? FindChar(unique_id) : nullptr; }
inline Engine::Characters::CsAvatar* FindAvatar(std::uint32_t unique_id) {
    const Character* character = FindChar(unique_id);
    return character ? character->BoundAvatar() : nullptr;
}
/// The player on a map of the client's own.
MainPlayer* CurrentRole();
/// Any role on a map of the client's own, by its id, or null.
Role* FindRole(std::uint32_t id);
/// The player for the buttons on the screen: nobody while a level, a story or an event has taken the input.
MainPlayer* ActingRole();
/// How long a group of skills cools down, in milliseconds; -1 for one without a skill.
int GetCDTotalTime(int cd_id);
/// Below this percentage of its health the main player is warned.
int GetAutoCurPercent();

inline base::Vec3 ToVec3(const ClientLogic::POS& pos) { return {pos.X, 0, pos.Z}; }
constexpr float Square(float value) { return value * value; }
/// On the ground.
constexpr float SqrDistance(base::Vec3 a, base::Vec3 b) { return Square(a.x - b.x) + Square(a.z - b.z); }

} // namespace Client
