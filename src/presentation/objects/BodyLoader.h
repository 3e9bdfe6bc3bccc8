#pragma once

#include "base/Delegate.h"
#include "presentation/objects/PrefabInstance.h"
#include "resources/bundles/Requests.h"

namespace Engine {

class PrefabInstanceCreator;
namespace Scene {
class CsScene;
}

/// Gives an object a body at once: its model where that is loaded, else an empty one, and the model when it arrives.
class BodyLoader final : public base::Tracked, public Com::Res::IResourceRequestEvent {
public:
    using SetBody = base::Delegate<void(std::unique_ptr<PrefabInstance>)>;

    explicit BodyLoader(SetBody setBody) : setBody_(std::move(setBody)) {}
    base::Life Life() const override { return Tracked::Life(); }

    /// Model 0 is the empty body.
    void Load(Scene::CsScene& scene, PrefabInstanceCreator& creator, int modelID);
    void Stop();

private:
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int id, const base::Variant& par) override;

    SetBody setBody_;
    base::Ref<PrefabInstanceCreator> creator_;
    int loaderID_ = 0;
};

} // namespace Engine
