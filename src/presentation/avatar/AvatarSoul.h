#pragma once

#include "presentation/avatar/AvatarLogicComponent.h"
#include "presentation/objects/ComScale.h"

namespace Engine::Scene::CsObject {
class CsMagic;
}

namespace Engine {

/// Magic objects that belong to the avatar: it is the target of their actions, and they grow, show and hide with it.
class AvatarSoul final : public AvatarLogicComponent, public IScaleChangeEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }
    AVATAR_COMPONENT_TYPE GetAvatarComponentType() const override { return COMPONENT_TYPE_SOUL; }

    /// A row of "MagicObj", beside those that it has.
    void Play(int id);
    void Stop();
    /// All of that row.
    void Stop(int souleID);
    bool HaveSoul() const;
    std::vector<engine::Renderer*> GetRendererList() const;

    void SetRenderLayer(int layer) override;
    void SetRenderSortingOrder(int order) override;
    void SetResKeepTime(float time) override;
    void Clear() override { Stop(); }

private:
    using CsMagic = Scene::CsObject::CsMagic;

    void OnLifeStart() override;
    void OnRenderEnable(bool enable) override;
    void OnScaleChange() override;
    void OnMagicRenderUpdate();
    template<class F>
    void EachSoul(F&& call) const;

    std::vector<base::Ref<CsMagic>> m_Soul; // null where one has ended by itself
};

} // namespace Engine
