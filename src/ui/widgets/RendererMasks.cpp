/*
 * Clips what is drawn below a node to the node's rectangle, by writing its bounds into materials.
 * UMask and URectMask write straight into the shared materials of the renderers below them.
 * UEffectMask works on copies from UIPanelMaterialCache: CalMaskArea notes a changed area,
 * UpdateMaterialMaskArea passes it to the copies, and UpdateEffectMaterial puts an effect's
 * renderers onto them.
 */
#include "ui/widgets/RendererMasks.h"

#include "common/time/Timer.h"
#include "engine/canvas/Tween.h"
#include "engine/core/Node.h"
#include "engine/device/Application.h"
#include "engine/render/Renderer.h"
#include "media/effects/EffectBase.h"
#include "ui/panels/UICamera.h"

using namespace engine;

namespace {

base::Vec4 AreaOf(const RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    return {corners[0].x, corners[0].y, corners[2].x, corners[2].y};
}

/// Where the rectangle will be when its panel has slid or grown into place, for masks that don't follow it there.
base::Vec4 AreaAtRest(const RectTransform& rect) {
    const base::Rect& own = rect.GetRect();
    const base::Vec3 low = TweenPosition::PlaceAtRest(*rect.GetNode(), {own.x, own.y, 0});
    const base::Vec3 high = TweenPosition::PlaceAtRest(*rect.GetNode(), {own.x + own.width, own.y + own.height, 0});
    return {low.x, low.y, high.x, high.y};
}

void WriteArea(Material& material, base::Vec4 area) {
    material.SetFloat("_MinX", area.x);
    material.SetFloat("_MinY", area.y);
    material.SetFloat("_MaxX", area.z);
    material.SetFloat("_MaxY", area.w);
}

void ClipRenderers(const Node& node, bool inactiveToo, base::Vec4 (*areaOf)(const RectTransform&)) {
    if (!node.GetRect()) return;
    const base::Vec4 area = areaOf(*node.GetRect());
    for (const Renderer* renderer : node.AllBelow<Renderer>(inactiveToo))
        if (Material* material = renderer->SharedMaterial()) WriteArea(*material, area);
}

} // namespace

void UMask::UpdateMask() { ClipRenderers(*GetNode(), false, AreaOf); }

void UMask::UpdateAtRest() { ClipRenderers(*GetNode(), false, AreaAtRest); }

// Unlike UMask, it includes inactive renderers, so they have their area before they are shown.
void URectMask::UpdateMask() { ClipRenderers(*GetNode(), true, AreaAtRest); }

void URectMask::DelayUpdate() {
    // Calls in quick succession leave only the last timer.
    if (mTimer) mTimer->Cleanup();
    mTimer =
        Utils::DelayTimer::Create(1, Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) { UpdateMask(); }));
}

Material* UIPanelMaterialCache::Get(Material& material) {
    // A renderer that was handled before already carries a copy; without this test it would get a
    // copy of the copy.
    for (const auto& [source, copy] : _Dict)
        if (copy == &material) return &material;
    Ref<Material>& copy = _Dict[material.InstanceId()];
    // Renderers with the same source share one copy, made at first need.
    if (!copy) copy = material.Copy();
    return copy.Get();
}

void UIPanelMaterialCache::ClearPool() {
    for (const auto& [source, copy] : std::exchange(_Dict, {})) Destroy(copy);
}

UIPanelMaterialCache& UEffectMask::Cache() {
    if (!_panelMaterialCache) _panelMaterialCache = GetNode()->GetOrAdd<UIPanelMaterialCache>();
    return *_panelMaterialCache;
}

void UEffectMask::UpdateMask() {
    if (!Application::Get().isPlaying) return;
    CalMaskArea();
    UpdateMaterialMaskArea();
}

void UEffectMask::CalMaskArea() {
    if (!UICamera::Current() || !GetNode()->GetRect()) return;
    const base::Vec4 area = AreaOf(*GetNode()->GetRect());
    // The flag is only ever raised here, so a change stays noted until it has been written.
    if (std::exchange(area_, area) != area) m_HaveChange = true;
}

void UEffectMask::UpdateMaterialMaskArea() {
    if (!std::exchange(m_HaveChange, false)) return;
    for (const auto& [source, copy] : Cache().GetMaterialDic())
        if (copy) WriteArea(*copy, area_);
}

void UEffectMask::UpdateEffectMaterial(EffectBase* effect) {
    // Counts down, from 2 to 0 for three renderers; no effect means no rounds.
    for (int index = effect ? static_cast<int>(effect->GetRenders().size()) : 0; index-- > 0;) {
        const Ref<Renderer>& renderer = base::At(effect->GetRenders(), index);
        if (!renderer || !renderer->SharedMaterial()) continue;
        Material* copy = Cache().Get(*renderer->SharedMaterial());
        // A new copy needs the area at once, as UpdateMaterialMaskArea writes only after a change.
        WriteArea(*copy, area_);
        copy->SetFloat("_UseAreaMask", 1);
        effect->ChangeRenderMaterial(index, copy);
    }
}

void UEffectMask::Clean() {
    area_ = {};
    // Has the next UpdateMaterialMaskArea write, even if CalMaskArea finds no difference.
    m_HaveChange = true;
}

void UEffectMask::OnDestroyed() {
    // Asks the field, as Cache() would add a component to a node that is going away.
    if (_panelMaterialCache) _panelMaterialCache->ClearPool();
    Clean();
}
