#pragma once

#include "presentation/avatar/AvatarLogicComponent.h"

namespace Engine {

class CsLocalAvatar;

/// A part that keeps a second avatar beside its own: a mount, a wing, a back item. That one hears of the owner's
/// behaviours, shows and hides with the part, and outlives the closing of a map as the owner does.
class AvatarCompanion : public AvatarLogicComponent, public Com::Event::IEventObject {
public:
    base::Life Life() const override { return Tracked::Life(); }

    /// For the next model.
    void AddAvatarMaterial(int materialID) { m_MaterialID = materialID; }
    std::vector<engine::Renderer*> GetRendererList() const;

    void SetRenderLayer(int layer) override;
    void SetRenderSortingOrder(int order) override;
    void SetResKeepTime(float time) override;
    void Clear() override { m_MaterialID = 0; }

protected:
    CsLocalAvatar* Model() const { return model_.Get(); }
    CsLocalAvatar& CreateModel(int modelID);
    void DeleteModel();

    void OnLifeStart() override;
    /// The owner has begun a behaviour; there is a model.
    virtual void OnOwnerBehavior(ACTION_TYPE type) = 0;
    /// The model has another body or other renderers.
    virtual void OnModelChanged() {}

private:
    void OnRenderEnable(bool enable) override;
    void OnEvent(const base::ObjectRef& sender, Com::Event::EventParam& param) override;

    base::Ref<CsLocalAvatar> model_;
    int m_MaterialID = 0;
};

} // namespace Engine
