/*
 * Makes ResManager's methods callable from scripts and adapts the arguments that a script passes
 * in another shape. A load goes from the script through StartLoad to the shared resource manager,
 * and its answer comes back through a lambda that calls the script's function. SetResStatic is
 * bound in several forms, one per kind of claimer, and they all end in the same manager with a key
 * made from that claimer.
 */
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
    // Captures by copy: the function and event type must still exist when the answer comes after
    // StartLoad has returned.
    const auto answer = [=](engine::Object* res, int resID, const Variant& par) {
        onLoaded.Call(eventType, res, resID, par);
    };
    Com::Res::ResourceManager::Instance().StartLoad(resKey, answer, markPar, priority);
}

template<class Reference>
void SetResStaticFor(ResManager& resources, const Reference& clamer, int id, bool isStatic) {
    resources.SetResStatic(clamer.Identity(), id, isStatic);
}

void ClearAllUnUsedAssets(ResManager& resources, const std::vector<int>& keepLst,
                          const ResManager::CallBack& OnFinish) {
    // The script's list is copied into the container that the manager takes.
    resources.ClearAllUnUsedAssets({keepLst.begin(), keepLst.end()}, OnFinish);
}

} // namespace

void RegisterResManager(script::State& state) {
    RegisterResources();
    state.GetClass<ResManager>()
        .Function("Initialize", &ResManager::Initialize)
        .Function("StartLoad", &StartLoad)
        .Function("SetResStatic", script::Over<void(int, int, bool)>(&ResManager::SetResStatic),
                  &SetResStaticFor<script::LuaTable>, &SetResStaticFor<script::LuaFunction>,
                  [](ResManager& resources, const base::ObjectRef& clamer, int id, bool isStatic) {
                      resources.SetResStatic(clamer.Get(), id, isStatic);
                  },
                  [](ResManager& resources, const Variant& clamer, int id, bool isStatic) {
                      // The claimer is known by the hash of its printed text, so two values that
                      // print alike count as the same claimer.
                      resources.SetResStatic(base::StringHash(clamer.Print()), id, isStatic);
                  })
        .Function("ClearAllUnUsedAssets", &ClearAllUnUsedAssets);
}

} // namespace LuaInterfaces
