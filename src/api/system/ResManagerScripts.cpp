#include "api/system/SystemGroups.h"
#include "base/Text.h"
#include "engine/core/Object.h"
#include "resources/Register.h"
#include "resources/bundles/ResManager.h"
#include "script/binding/State.h"

namespace LuaInterfaces {

namespace {

using base::Variant;

/// A script listens with a function, which gets what a listener would.
void StartLoad(ResManager&, int resKey, int eventType, const script::LuaFunction& onLoaded, const Variant& markPar,
               const Variant& /*type*/, int priority) {
    const auto answer = [=](engine::Object* res, int resID, const Variant& par) {
        onLoaded.Call(eventType, res, resID, par);
    };
    Com::Res::ResourceManager::Instance().StartLoad(resKey, answer, markPar, priority);
}

void ClearAllUnUsedAssets(ResManager& resources, const std::vector<int>& keepLst,
                          const ResManager::CallBack& OnFinish) {
    resources.ClearAllUnUsedAssets({keepLst.begin(), keepLst.end()}, OnFinish);
}

} // namespace

void RegisterResManager(script::State& state) {
    RegisterResources();
    state.GetClass<ResManager>()
        .Function("Initialize", &ResManager::Initialize)
        .Function("StartLoad", &StartLoad)
        .Function("SetResStatic", script::Over<void(int, int, bool)>(&ResManager::SetResStatic),
                  [](ResManager& resources, std::string_view clamer, int id, bool isStatic) {
                      resources.SetResStatic(base::StringHash(clamer), id, isStatic);
                  },
                  [](ResManager& resources, const script::LuaTable& clamer, int id, bool isStatic) {
                      resources.SetResStatic(clamer.Identity(), id, isStatic);
                  },
                  [](ResManager& resources, const base::ObjectRef& clamer, int id, bool isStatic) {
                      resources.SetResStatic(clamer.Get(), id, isStatic);
                  })
        .Function("ClearAllUnUsedAssets", &ClearAllUnUsedAssets);
}

} // namespace LuaInterfaces
