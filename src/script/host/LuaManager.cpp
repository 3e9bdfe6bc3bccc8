/*
 * Owns the script state and the loader that feeds it, from Open to Close. Open prepares both, with
 * the script API and the beats; InitStart then settles where modules come from, sets up the event
 * tables, runs Main and attaches the looper. If Main throws, the steps after it are skipped, so
 * the bundles are not cleared either.
 */
#include "script/host/LuaManager.h"

#include "base/Statics.h"
#include "engine/core/Node.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/LocalConfig.h"
#include "script/binding/State.h"
#include "script/host/LuaLoader.h"
#include "script/host/LuaLooper.h"
#include "script/host/UIEventManager.h"

LuaManager::LuaManager() = default;
LuaManager::~LuaManager() = default;

namespace {
struct Api {
    void (*give)(script::State&) = nullptr;
};
base::StaticSlot<Api, base::ResetStage::Base> api;
} // namespace

void LuaManager::SetApi(void (*give)(script::State& state)) { api.Get().give = give; }

void LuaManager::OnAdded() { Open(); }

void LuaManager::Open() {
    loader = std::make_unique<Com::Res::LuaLoader>();
    lua = std::make_unique<script::State>();
    lua->SetLoader([](const std::string& name) {
        // Asked anew at each load, so that a load without a loader finds nothing instead of using
        // a dead one.
        LuaFileUtils* files = LuaFileUtils::Instance();
        return files ? files->ReadFile(name) : std::nullopt;
    });
    if (const auto give = api.Get().give) give(*lua);
    LuaLooper::Define(*lua);
    ClientLogic::Debug::Log("LuaManager awake");
}

void LuaManager::InitStart() {
    if (!IsInited()) Open();
    if (GameConfig::ResMod() == RESOURCE_MOD::LOCAL_RES)
        loader->AddSearchPath(AssetsPath::RootPath() + "Scripts/Lua");
    else
        InitLuaBundle();
    // Before Main, so that the event tables exist when scripts register their handlers.
    if (auto* events = Com::Manager::UIEventManager::Current()) events->InitStart(*lua);
    StartMain();
    StartLooper();
    // The scripts have read what they need but for the configuration, which they read when they use it.
    loader->ClearBundles();
}

void LuaManager::InitLuaBundle() {
    loader->IsBundle = true;
    // A bundle is known by its file name without the folder and the last extension: "x/lua_ui.ab"
    // becomes "lua_ui".
    for (const auto& [path, bundle] : LocalConfig::luaBundleList())
        if (bundle) loader->AddBundle(base::Path(path).stem().string(), bundle.Get());
}

void LuaManager::StartMain() {
    lua->RunFile("Main.lua");
    const script::LuaFunction main = lua->GetFunction("Main");
    if (!main) throw base::InvalidOperation("Main.lua defines no function Main");
    main.Call();
}

void LuaManager::StartLooper() {
    loop = GetNode()->GetOrAdd<LuaLooper>();
    loop->SetState(*lua);
}

// Can be repeated, as OnDestroyed may follow an explicit call. The looper goes first because it
// holds functions of the state, and the loader last because the state reads modules through it.
void LuaManager::Close() {
    if (loop) engine::Destroy(loop);
    loop = nullptr;
    if (lua) lua->Close();
    lua.reset();
    loader.reset();
}

base::VariantList LuaManager::DoFile(const std::string& fileName) { return base::Deref(lua).RunFile(fileName); }

std::optional<base::VariantList> LuaManager::CallFunction(const std::string& funcName, const base::VariantList& args) {
    const script::LuaFunction function = base::Deref(lua).GetFunction(funcName);
    if (!function) return {};
    return function.CallList(args);
}

void LuaManager::LuaGC() { base::Deref(lua).CollectAll(); }
