/*
 * Sets up the player, the input and the display rules when a map is entered and undoes part of
 * that when it is left. CreateSceneLogic picks one logic by the kind of map, and its caller drives
 * it through Enter and Exit. Town and battle both begin by giving the input to the current player.
 * After that the town places the player by the map's table, while a battle settles how the player
 * is moved, which depends on whether it is a PVP battle.
 */
#include "world/scene/SceneLogics.h"

#include "common/framework/Man.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/objects/LodController.h"
#include "presentation/objects/SteerBehaviourController.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/battle/Battle.h"
#include "world/body/RoleMotion.h"
#include "world/input/InputManager.h"
#include "world/login/LoginManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

using Engine::InterfaceCenter;

namespace {

/// Null while there is none.
MainPlayer* TakeControlOfPlayer() {
    constexpr int PlayerInput = 1;
    // May be null; the input is switched over even then, and callers have to cope with the null.
    MainPlayer* player = Man::Roles()->Current();
    Man::Input()->SetCurrentInput(PlayerInput);
    Man::Input()->SetControlObject(base::ObjectRef(player));
    return player;
}

class AccountLogic final : public OldSceneLogic {
    void OnEnter() override { Man::LoginMgr()->OnEnter(); }
    void OnExit() override { Man::LoginMgr()->OnEnterGame(); } // or its camera would fly on elsewhere
};

class TownSceneLogic final : public OldSceneLogic {
    void OnEnter() override {
        constexpr float Sight = 30;
        InterfaceCenter::Instance().LodController().SetEnableLOD(true);
        InterfaceCenter::Instance().LodController().SetLodDis(Sight);
        InterfaceCenter::Instance().SteerController().Enable(false);
        MainPlayer* player = TakeControlOfPlayer();
        if (!Battle::IsPVPBattle()) Man::Scene()->SetCurrentRoleToMapPosition(player);
    }

    void OnExit() override {
        InterfaceCenter::Instance().LodController().SetEnableLOD(false);
        InterfaceCenter::Instance().SteerController().Enable(true);
    }
};

class BattleSceneLogic final : public OldSceneLogic {
    void OnEnter() override {
        MainPlayer* player = TakeControlOfPlayer();
        Battle::Instance().CreatEnergy = true;
        InterfaceCenter::Instance().LodController().SetEnableLOD(false);
        if (!player) return;

        const bool isLocal = !Battle::IsPVPBattle();
        // In a PVP battle both of these go off, and neither the auto game nor the camera's target
        // is touched.
        player->Motion().ActiveAnimatorMove(isLocal);
        player->Motion().SetPhysicsMove(isLocal);
        if (!isLocal) return;
        player->SetAutoGame(Client::Command().IsOpenAutoCombat());
        CamerasManager::Camera().SetTarget(player);
    }

    void OnExit() override {
        Man::Input()->ClearInput();
        MainPlayer* player = Man::Roles()->Current();
        // Mirrors OnEnter, which sets the auto game outside PVP battles alone.
        if (player && !Battle::IsPVPBattle()) player->SetAutoGame(false);
    }
};

} // namespace

// Never null, which MapLoadComoplete relies on when it calls Enter unchecked. A map type without a
// case of its own is run as a battle.
std::unique_ptr<OldSceneLogic> CreateSceneLogic(EnumMapType type) {
    switch (type) {
    case EnumMapType_Login_Scene:
        return std::make_unique<OldSceneLogic>();
    case EnumMapType_Role_Select:
        return std::make_unique<AccountLogic>();
    case EnumMapType_Town:
        return std::make_unique<TownSceneLogic>();
    default:
        return std::make_unique<BattleSceneLogic>();
    }
}
