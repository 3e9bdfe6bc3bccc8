// Sprites and materials by their numbers. Each request has a key, which the script gives back when it is done.
#include "api/ui/UIFacades.h"
#include "engine/assets/Bundle.h"
#include "engine/canvas/CanvasGraphic.h"
#include "logic/support/Debug.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "script/binding/Module.h"

namespace LuaInterfaces {
namespace {

using namespace Com::Res;
using namespace engine;
using ClientLogic::Debug;
using Function = std::optional<script::LuaFunction>;

// The cast gives null both for a missing object and for an object of another kind. In either case
// the image gets default_image if there is one and otherwise keeps what it shows, a warning names
// the id, and func is not called. So a script that waits only on its function hears nothing of a
// failure.
void OnSpriteCreated(int id, Object* obj, const Function& func, Image* image, Sprite* default_image) {
    auto* sprite = dynamic_cast<Sprite*>(obj);
    if (image && (sprite || default_image)) image->SetSprite(sprite ? sprite : default_image);
    if (!sprite)
        Debug::LogWarning("Sprite is null:", id);
    else if (func)
        func->Call(sprite);
}

// An answer that is missing or no Material ends here without a call or a log line; the link
// variant below does log it.
void OnMaterialLoaded(int /*resID*/, Object* res, const Function& func) {
    if (auto* material = dynamic_cast<Material*>(res); material && func) func->Call(material);
}

void OnLinkMaterialLoaded(int resID, Object* res, Image* image) {
    auto* material = dynamic_cast<Material*>(res);
    if (!material)
        Debug::Log("Material is null:", resID);
    else if (image)
        image->SetMaterial(material);
}

int RequestSprite(int res_id, const Function& func, Image* image, Sprite* default_image) {
    // The answer may come after this call has returned, so func and res_id are captured by value.
    // The number that the answer itself brings goes unused; the warning names the res_id that was
    // asked for. The image and its fallback are not captured but travel through GetRequest and
    // arrive as target and fallback.
    const OnGetSprit answer = [func, res_id](int /*sheet*/, Object* res, const base::Variant&, Image* target,
                                             Sprite* fallback) {
        OnSpriteCreated(res_id, res, func, target, fallback);
    };
    // The returned key is what RecycleSprit takes to give the request back.
    return SpritRequestManager::Instance().GetRequest(res_id, answer, {}, image, default_image);
}

int LoadMaterial(int res_id, const Function& func) {
    return ResourceRequestManager::Instance().GetRequest(
        res_id, [func](int id, Object* res, const base::Variant&) { OnMaterialLoaded(id, res, func); });
}

/// 0 stands for the image's plain material.
int LinkMaterial(int res_id, Image* image) {
    // Nothing is requested for 0, so the 0 returned here is no key of a request.
    if (res_id == 0) {
        base::Deref(image, "image").SetMaterial(nullptr);
        return 0;
    }
    return ResourceRequestManager::Instance().GetRequest(
        res_id, [target = Ref(image)](int id, Object* res, const base::Variant&) {
            // The image is held through a Ref while the material loads, and what Get returns is
            // tested for null in OnLinkMaterialLoaded.
            OnLinkMaterialLoaded(id, res, target.Get());
        });
}

Sprite* GetDefaultSprite() {
    constexpr std::string_view Path = "UI/Default/Sprite/common_back";
    Sprite* sprite = BuiltIn::Load<Sprite>(Path);
    // A null from the first Load can mean a missing asset or one of another type. Loading the same
    // path as a plain Object tells them apart: a missing asset returns null to the script, a wrong
    // type throws.
    if (!sprite && BuiltIn::Load<Object>(Path))
        throw base::InvalidCast("the default sprite is an asset of another kind");
    return sprite;
}

} // namespace

void RegisterResourceInterface(script::Module& facade) {
    facade
        .Function("CreateSprite",
                  [](int res_id, const Function& func) { return RequestSprite(res_id, func, nullptr, nullptr); })
        .Function(
            "LinkSprite", [](int res_id, Image* image) { return RequestSprite(res_id, {}, image, nullptr); },
            [](int res_id, Image* image, Sprite* default_image) {
                // This form differs from the shorter one only in its fallback: without one, an
                // image whose sprite fails to load keeps its present sprite.
                return RequestSprite(res_id, {}, image, default_image);
            })
        .Function("RecycleSprit", [](int id) { SpritRequestManager::Instance().ReturnRequest(id); })
        .Function("LoadMaterial", &LoadMaterial)
        .Function("LinkMaterial", &LinkMaterial,
                  [](int res_id, Image* image, Material* /*default_material*/) { return LinkMaterial(res_id, image); })
        .Function("RecycleMaterial", [](int useID) { ResourceRequestManager::Instance().ReturnRequest(useID); })
        .Function("GetDefaultSprite", &GetDefaultSprite)
        .Function("LoadResource", [](int resID) { ResourceManager::Instance().StartLoad(resID, 0, nullptr); })
        .Function("OnSpriteCreated", &OnSpriteCreated)
        .Function("OnMaterialLoaded", &OnMaterialLoaded)
        .Function("OnLinkMaterialLoaded", &OnLinkMaterialLoaded);
}

} // namespace LuaInterfaces
