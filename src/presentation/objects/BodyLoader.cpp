/*
 * Gives an object its body by model ID, at once if the creator can supply it, or else an empty one
 * until the load has ended.
 */
#include "presentation/objects/BodyLoader.h"

#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsScene.h"
#include "resources/bundles/AssetsLoadManager.h"

using Com::Res::AssetsLoadManager;

namespace Engine {

void BodyLoader::Load(Scene::CsScene& scene, PrefabInstanceCreator& creator, int modelID) {
    Stop();
    if (auto model = modelID != 0 ? creator.Create(modelID) : nullptr) return setBody_(std::move(model));
    // First the empty one: the load may end inside the call.
    setBody_(scene.DefaultGOCreator().Create());
    // Set before the load starts, as the callback needs it and may run inside that call.
    creator_ = &creator;
    if (modelID != 0) AssetsLoadManager::Instance().StartLoadRes(loaderID_, modelID, 0, {}, this);
}

void BodyLoader::Stop() {
    if (loaderID_ != 0) AssetsLoadManager::Instance().StopLoad(std::exchange(loaderID_, 0));
}

void BodyLoader::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int, int id, const base::Variant&) {
    auto model = creator_ && id != 0 ? creator_->Create(id) : nullptr;
    Stop();
    // If no model could be made, the empty body stays.
    if (model) setBody_(std::move(model));
}

} // namespace Engine
