#pragma once

// The facades of the main player, its skills and quests, and the map that it is on.

#include "api/logic/Facade.h"
#include "common/framework/Man.h"
#include "presentation/stages/WorldAccess.h"
#include "world/login/NetworkInterface.h"

namespace ClientLogic {
class CombatLogic;
}

namespace LuaInterfaces::Facade {

using base::Vec3;
using Client::Character;
using Client::CharacterManager;
using Client::Command;
using Client::CurrentRole;
using Client::FindChar;
using Client::IsServerMap;
using Client::MainCharacter;
using Client::StageManager;
using Client::World;
using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;
using script::Over;

ClientLogic::CombatLogic& Combat();
inline NetworkInterface& Net() { return Man::Net().NetInterface; }
/// False while it has no character.
bool IsMainPlayerDie();
/// The dead stay where they are, and the scripts are reminded of it.
bool CanTravel();
/// 0 while it has none; 255 until a character has been chosen.
uint8_t GetMainPlayerBranch();
// So high until a character has been chosen that every item may be used: 65535 and 255.
uint16_t GetMainPlayerLevel();
int32_t GetMainPlayerSituation();

void BindPropertyInterface(script::State& state);
void BindBaseInterfaceWorld(script::State& state);
void BindBaseInterfaceControl(script::State& state);
void BindBaseInterfaceValues(script::State& state);
void BindStageInterface(script::State& state);
void BindReliveInterface(script::State& state);
void BindCharacterInterface(script::State& state);
void BindAchieveInterface(script::State& state);
void BindSkillInterface(script::State& state);
void BindRuneSlotInterface(script::State& state);
void BindWorldMapInterface(script::State& state);
void BindSceneInterface(script::State& state);
void BindQuestInterface(script::State& state);
void BindPVEInterface(script::State& state);
void BindPVPInterface(script::State& state);
void BindNpcInterface(script::State& state);

} // namespace LuaInterfaces::Facade
