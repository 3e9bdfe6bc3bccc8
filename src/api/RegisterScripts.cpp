/*
 * Fills a script state group by group: first the script host and its events, then the engine, the
 * logic, the facades, and at the end the platform, the user interface and the boot code. Each step
 * gets the same state and adds to it.
 */
#include "api/Register.h"
#include "api/tables/DBCInterface.h"
#include "app/boot/Register.h"
#include "platform/Register.h"
#include "script/binding/State.h"
#include "script/host/LuaManager.h"
#include "script/host/Register.h"
#include "script/host/UIEventManager.h"
#include "ui/Register.h"

using Com::Manager::UIEventManager;

namespace {
/// The host's state, as scripts hold it.
struct LuaState {
    base::Ref<LuaManager> host;
    // The host is asked for its state at each call, so a LuaState that a script keeps follows the
    // host if that takes another state.
    base::VariantList DoString(std::string_view text) const { return base::Deref(host->GetLuaState()).RunText(text); }
};
} // namespace

void RegisterScripts(script::State& state) {
    RegisterScriptHost();
    base::ClassRegistry::Register<LuaState>("LuaState");
    state.GetClass<LuaState>().Function("DoString", &LuaState::DoString);
    // GetLuaState gives scripts the small LuaState made here, which refers to the host, and not
    // the host's own state object.
    state.GetClass<LuaManager>("LuaManager")
        .Function("GetLuaState", [](LuaManager& host) { return LuaState{&host}; })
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
    RegisterPlayerFacades(state);
    RegisterItemFacades(state);
    RegisterSocialFacades(state);
    RegisterActivityFacades(state);
    RegisterFacades(state);
    LuaInterfaces::DBCInterface::Register(state);
    RegisterApi(state);
    RegisterPlatformScripts(state);
    RegisterUiScripts(state);
    RegisterBootScripts(state);
}
