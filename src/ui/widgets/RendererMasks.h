#pragma once

#include "base/OrderedMap.h"
#include "engine/canvas/CanvasGraphic.h"

#include <memory>

class EffectBase;
namespace Utils {
class DelayTimer;
}

// Particles and models among the panels know nothing of the canvas's masks. These three tell their materials the
// rectangle, in the world, outside of which their shaders draw nothing.

/// Writes into the materials that the renderers below it share with others, too.
class UMask final : public engine::Mask {
public:
    /// The rectangle as it stands now: whoever moves a mask asks for this.
    void UpdateMask();

protected:
    void OnFirstFrame() override { UpdateAtRest(); }
    void OnEnabled() override { UpdateAtRest(); }
    void OnRectChanged() override { UpdateAtRest(); }

private:
    void UpdateAtRest();
};

/// Masks hidden renderers too, but not the canvas, and only a second after it was shown.
class URectMask final : public engine::Component {
public:
    void UpdateMask();
    void DelayUpdate();

protected:
    void OnFirstFrame() override { DelayUpdate(); }
    void OnEnabled() override { DelayUpdate(); }
    void OnRectChanged() override { UpdateMask(); }

private:
    std::shared_ptr<Utils::DelayTimer> mTimer;
};

/// One copy of each material, for one mask.
class UIPanelMaterialCache final : public engine::Component {
public:
    using Copies = base::OrderedMap<int, base::Ref<engine::Material>>;

    /// Of one of the copies, that copy.
    engine::Material* Get(engine::Material& material);
    /// By the instance ids of their sources.
    const Copies& GetMaterialDic() const { return _Dict; }
    void ClearPool();

protected:
    void OnDestroyed() override { ClearPool(); }

private:
    Copies _Dict;
};

/// Gives the effects that it is told of copies of their materials, and follows its own moves.
class UEffectMask final : public engine::Mask {
public:
    UEffectMask() { Wants(EachFrame); }

    void UpdateMask();
    void CalMaskArea();
    void UpdateMaterialMaskArea();
    void UpdateEffectMaterial(EffectBase* effect);
    /// Forgets the rectangle.
    void Clean();

protected:
    void OnEnabled() override { UpdateMask(); }
    void OnFrame() override { UpdateMask(); }
    void OnDestroyed() override;

private:
    UIPanelMaterialCache& Cache();

    base::Ref<UIPanelMaterialCache> _panelMaterialCache;
    base::Vec4 area_;         // the lowest x and y, then the highest
    bool m_HaveChange = true; // since the materials were written
};
