#include "resources/bundles/ResourceRequestManager.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/CanvasGraphic.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/storage/ManifestConfig.h"

namespace Com::Res {

int ResourceRequests::Add(int resID, Answer answer) {
    const int id = ids_.GeneratIntID();
    requests_[id] = {resID, 0, std::move(answer)};
    ResourceManager::Instance().StartLoad(resID, id, this);
    return id;
}

void ResourceRequests::OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant&) {
    const auto found = requests_.find(type);
    if (found == requests_.end()) return;
    engine::Object* lent = nullptr;
    if (res) found->second.useID = EngineObjectManager::Instance().GetEngineObject(resID, lent);
    std::exchange(found->second.answer, {})(lent);
}

void ResourceRequests::ReturnRequest(int& id) {
    const auto found = requests_.find(std::exchange(id, 0));
    if (found == requests_.end()) return;
    Request request = std::move(found->second);
    requests_.erase(found);
    constexpr float KeepTime = 20; // seconds
    if (request.useID != 0)
        EngineObjectManager::Instance().ReturnEngineObject(request.useID, KeepTime);
    else
        EngineObjectManager::Instance().StartDelay(request.resID);
}

void ResourceRequests::ClearAllRequest() {
    while (!requests_.empty()) {
        int id = requests_.begin()->first;
        ReturnRequest(id);
    }
}

int ResourceRequestManager::GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par) {
    return Add(res, [=](engine::Object* object) { requestFunc(res, object, par); });
}

int ResourceRequestManager::GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type,
                                       const base::Variant& par) {
    return Add(res, [=](engine::Object* object) {
        if (requestObj) requestObj->OnGetResource(type, res, object, par);
    });
}

int SpritRequestManager::AddSprite(int res, const base::Delegate<void(int packID, engine::Sprite*)>& answer) {
    const SpriteInfo* info = ManifestConfig::GetSpriteInfo(res);
    if (!info) return Add(res, [=](engine::Object* object) { answer(res, dynamic_cast<engine::Sprite*>(object)); });
    return Add(info->packID, [answer, packID = info->packID, name = info->spriteName](engine::Object*) {
        answer(packID, ResourceManager::Instance().GetSprite(packID, name));
    });
}

int SpritRequestManager::GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par) {
    return AddSprite(res, [=](int packID, engine::Sprite* sprite) { requestFunc(packID, sprite, par); });
}

int SpritRequestManager::GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type,
                                    const base::Variant& par, bool /*clearOnLoad*/) {
    return AddSprite(res, [=](int packID, engine::Sprite* sprite) {
        if (requestObj) requestObj->OnGetResource(type, packID, sprite, par);
    });
}

int SpritRequestManager::GetRequest(int res, const OnGetSprit& requestFunc, const base::Variant& par,
                                    engine::Image* image, engine::Sprite* defaultSP) {
    return AddSprite(res, [=, target = base::Ref<engine::Image>(image),
                           fallback = base::Ref<engine::Sprite>(defaultSP)](int packID, engine::Sprite* sprite) {
        requestFunc(packID, sprite, par, target.Get(), fallback.Get());
    });
}

} // namespace Com::Res
