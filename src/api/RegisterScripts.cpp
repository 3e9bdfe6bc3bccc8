#include "api/Register.h"
#include "app/boot/Register.h"
#include "platform/Register.h"
#include "script/binding/State.h"
#include "script/host/LuaManager.h"
#include "script/host/Register.h"
#include "script/host/UIEventManager.h"
#include "ui/Register.h"

using Com::Manager::UIEventManager;

void RegisterScripts(script::State& state) {
    RegisterScriptHost();
    state.GetClass<LuaManager>("LuaManager")
        .Function("InitStart", &LuaManager::InitStart)
        .Function("DoFile", &LuaManager::DoFile)
        .Function("CallFunction", &LuaManager::CallFunction)
        .Function("LuaGC", &LuaManager::LuaGC)
        .Function("OnHeartBeat", &LuaManager::OnHeartBeat)
        .Function("Close", &LuaManager::Close);
    UIEventManager::RegisterScripts(state);
    state.GetModule("Com.Define").Enum<Com::Define::UI_EVENT_TYPE>("UI_EVENT_TYPE");

    RegisterEngineScripts(state);
    RegisterLogicScripts(state);
    RegisterFacades(state);
    RegisterApi(state);
    RegisterPlatformScripts(state);
    RegisterUiScripts(state);
    RegisterBootScripts(state);
}
