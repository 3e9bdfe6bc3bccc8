/*
 * Gives scripts the ways back from death and out of a copy map. LocalRelive and CostRelive only
 * send a request on a server map; elsewhere they revive the current role through ResumeFight and
 * then raise UI_EVENT_PVE_DIE_CLOSE. RaiseRole is the step shared with LeaveCopyMap, which needs
 * no protection buff.
 */
#include "api/player/PlayerFacades.h"
#include "common/framework/EventManager.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/battle/Battle.h"
#include "world/battle/PlayerBattle.h"
#include "world/buffs/BuffInfo.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"

// Coming back to life: the server sees to it on its maps, the client on its own.

namespace LuaInterfaces::Facade {

namespace {

// The numbers are handed to Relive_Request as they stand, so they must not be renumbered to close
// the gap at 2.
enum ReliveType : uint8_t { Paid = 0, Return = 1, OnTheSpot = 3, Leave = 4 };
void Ask(ReliveType type) { LogicModule<BaseLogic>().Relive_Request(type); }

void RaiseRole() {
    // Falls back to the static list when there is no role manager.
    for (const auto& role : Man::Roles() ? Man::Roles()->Roles() : RoleManager::RoleList())
        if (role && !role->IsDead()) role->UI().ActiveRender(true); // corpses have no plates
    if (Role* role = CurrentRole()) role->Resurrection();
    if (auto* camera = CamerasManager::Current()) camera->Enable(true);
}

/// The fight goes on, and the role is safe for a moment.
void ResumeFight() {
    constexpr int Protection = 52020004, Seconds = 3, Revived = 3;
    RaiseRole();
    if (Role* role = CurrentRole()) {
        BuffInfo buff(Protection);
        buff.AddCorrectValue(0, Seconds);
        Battle::AddBuff(buff, {role});
    }
    Man::Event().Send(EventDefine::MapCopy, {Revived});
}

void LocalRelive() {
    if (IsServerMap()) return Ask(OnTheSpot);
    ResumeFight();
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_PVE_DIE_CLOSE);
}

// Differs from LocalRelive on the client's maps in two ways: it sends the PaidRelive request, and
// it has the role's PlayerBattle count the revival.
void CostRelive() {
    if (IsServerMap()) return Ask(Paid);
    Net().ClientScript_Request(PDClientScript::PaidRelive, 0, 0);
    ResumeFight();
    if (auto* battle = CurrentRole() ? CurrentRole()->Ele<PlayerBattle>() : nullptr) battle->ReliveCount();
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_PVE_DIE_CLOSE);
}

void ReliveReturn() { Ask(Return); }

void ReliveLeave() {
    // The dead leave by a relive request, the living by the same script request that LeaveCopyMap
    // sends.
    if (IsMainPlayerDie()) return Ask(Leave);
    Net().ClientScript_Request(PDClientScript::LeaveCopyMap, 0, 0);
}

void LeaveCopyMap(int32_t /*map_id*/) {
    // Brings role, plates and camera back before the request to leave goes out.
    RaiseRole();
    Net().ClientScript_Request(PDClientScript::LeaveCopyMap, 0, 0);
}

} // namespace

bool IsMainPlayerDie() {
    const auto object = MainCharacter() ? MainCharacter()->GetLogicObj() : nullptr;
    return object && object->IsDie();
}

void BindReliveInterface(script::State& state) {
    state.GetModule("LuaInterfaces.ReliveInterface")
        .Function("LocalRelive", &LocalRelive)
        .Function("CostRelive", &CostRelive)
        .Function("ReliveReturn", &ReliveReturn)
        .Function("ReliveLeave", &ReliveLeave)
        .Function("IsMainPlayerDie", &IsMainPlayerDie)
        .Function("LeaveCopyMap", &LeaveCopyMap);
}

} // namespace LuaInterfaces::Facade
