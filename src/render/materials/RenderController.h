#pragma once

#include "common/objects/EventHubs.h"
#include "common/objects/LogicScriptBase.h"
#include "common/objects/Switcher.h"

namespace engine {
class Renderer;
}

namespace Engine {

class ParticleObj;
class PrefabInstance;
namespace Render {
class RenderInstance;
}

class IRenderChangeEvent {
public:
    virtual ~IRenderChangeEvent() = default;
    virtual base::Life Life() const = 0;
    virtual void OnRenderChange(bool isAdd, Render::RenderInstance* ins) = 0;
};

class RenderChangeEventSender final : public Com::Event::SingleEventT<IRenderChangeEvent> {
public:
    void OnEvent(bool isAdd, Render::RenderInstance* ins) { Raise(&IRenderChangeEvent::OnRenderChange, isAdd, ins); }
};

/// Gives all renderers of an object and of its attachments one layer, one sorting order and one counted switch, and
/// their particles one set of settings; those that come later, too.
class RenderController final : public base::Tracked, public Common::LogicScriptBase, public Common::IPoolObject {
public:
    using Instances = std::vector<std::unique_ptr<Render::RenderInstance>>;

    RenderController();
    ~RenderController() override;

    /// Tells of each renderer that comes or goes, but not when the controller is cleared.
    RenderChangeEventSender RenderEvent;

    /// Takes the renderers that the body has collected (see PrefabInstance::FindChildRender).
    void AddGO(PrefabInstance& instance, bool isMain);
    void RemoveGO(PrefabInstance& instance);
    const Instances& RenderInstance() const { return m_RenderInstance; }
    /// The renderers of the body itself that show a mesh.
    std::vector<engine::Renderer*> MainMeshes() const;

    int RenderLayer() const { return m_AllRenderLayer; }
    void SetAllRenderLayer(int layer);
    int RenderSortingOrder() const { return m_AllRenderSortingOrder; }
    void SetAllRenderSortingOrder(int order);
    bool IsRenderEnable() const { return m_RenderSwicher.IsEnable(); }
    /// Counted.
    void EnableRender(bool enable) { m_RenderSwicher.Enable(enable); }

    void ActiveParticle(bool active);
    void SetParticleQuality(float quality);
    void SetActiveEffect(bool active);

    void Init() override {}
    void Tick(float /*delta*/) override {}
    void Spwan() override;
    void Recycle() override { Clear(); }
    void Release() override { Clear(); }

private:
    void ActiveRender(bool active);
    void Clear();

    int m_AllRenderLayer = 0, m_AllRenderSortingOrder = 0;
    Common::Switcher m_RenderSwicher;
    Instances m_RenderInstance;
    std::vector<base::Ref<ParticleObj>> m_ParticleObj;
    bool m_ParticleActive = true, m_EffectActive = true;
    float m_ParticleQuality = 1;
};

} // namespace Engine
