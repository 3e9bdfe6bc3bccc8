#include "api/Register.h"
#include "api/player/BaseInterface.h"
#include "api/player/PVPInterface.h"
#include "api/player/PropertyInterface.h"
#include "api/player/StageInterface.h"
#include "api/ui/UIFacades.h"
#include "app/boot/GameManager.h"
#include "app/boot/LuaHelper.h"
#include "engine/canvas/Widgets.h"
#include "resources/bundles/ResManager.h"
#include "script/binding/State.h"
#include "ui/panels/PanelManager.h"
#include "update/ServerOption.h"

using namespace LuaInterfaces;
using script::Over;

void RegisterApi(script::State& state) {
    state.GetModule("LuaHelper")
        .Function("GetPanelManager", &LuaHelper::GetPanelManager)
        .Function("GetResManager", &LuaHelper::GetResManager)
        .Function("GetGameManager", &LuaHelper::GetGameManager);

    state.GetModule("LuaInterfaces.BaseInterface")
        .Function("GetTime", &BaseInterface::GetTime)
        .Function("GetTick", &BaseInterface::GetTick)
        .Function("GetDaily", Over<int()>(&BaseInterface::GetDaily), Over<int(int, int)>(&BaseInterface::GetDaily))
        .Function("GetCharModelNum", &BaseInterface::GetCharModelNum)
        .Function("GetCharModelIndex", &BaseInterface::GetCharModelIndex)
        .Function("CharDelete_Request", &BaseInterface::CharDelete_Request)
        .Function("StopAutoCombat", &BaseInterface::StopAutoCombat)
        .Function("ChangeMap", &BaseInterface::ChangeMap)
        .Function("GetServerOption", &ServerOption::GetValueByKey)
        .Function("GetPlayerPrefsInt", &BaseInterface::GetPlayerPrefsInt)
        .Function("SetPlayerPrefsInt", &BaseInterface::SetPlayerPrefsInt);

    state.GetModule("LuaInterfaces.PropertyInterface")
        .Function("GetMainPlayerGUID", &PropertyInterface::GetMainPlayerGUID)
        .Function("GetMainPlayerLevel", &PropertyInterface::GetMainPlayerLevel)
        .Function("GetMainPlayerName", &PropertyInterface::GetMainPlayerName)
        .Function("GetMainPlayerRole", &PropertyInterface::GetMainPlayerRole)
        .Function("GetMainPlayerBranch", &PropertyInterface::GetMainPlayerBranch);

    state.GetModule("LuaInterfaces.PVPInterface").Function("UpdateTeamInfo", &PVPInterface::UpdateTeamInfo);

    base::ClassRegistry::Register<StageInterface>("LuaInterfaces.StageInterface");
    state.GetClass<StageInterface>("LuaInterfaces.StageInterface")
        .New()
        .Function("ChangeStage", &StageInterface::ChangeStage)
        .Function("CharLogout", &StageInterface::CharLogout)
        .Function("Stop", &StageInterface::Stop)
        .Function("InReconnect", &StageInterface::InReconnect)
        .Function("GetName", &StageInterface::GetName);

    RegisterUiFacades(state);
}
