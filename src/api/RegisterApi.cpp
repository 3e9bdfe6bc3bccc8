/*
 * Puts three getters for the program's managers into the script module LuaHelper, then hands the
 * same state to RegisterUiFacades, so that one call brings in both.
 */
#include "api/Register.h"
#include "api/ui/UIFacades.h"
#include "app/boot/GameManager.h"
#include "app/boot/LuaHelper.h"
#include "engine/canvas/Widgets.h"
#include "resources/bundles/ResManager.h"
#include "script/binding/State.h"
#include "ui/panels/PanelManager.h"

using namespace LuaInterfaces;

void RegisterApi(script::State& state) {
    state.GetModule("LuaHelper")
        .Function("GetPanelManager", &LuaHelper::GetPanelManager)
        .Function("GetResManager", &LuaHelper::GetResManager)
        .Function("GetGameManager", &LuaHelper::GetGameManager);

    RegisterUiFacades(state);
}
