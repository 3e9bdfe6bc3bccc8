/*
 * Two effect components that work on frames. One steps a material's texture scale and offset
 * through a grid of pictures; the other casts a ray down, moves its node just above the ground,
 * and hides its renderers if the ray hits nothing. The second one does this at spawn and once more
 * in a later frame, then disables itself until the next spawn.
 */
#include "render/materials/SurfaceEffects.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "media/effects/EffectBase.h"

using base::Vec3;

void SimpleUVAnimation::OnSpwan() {
    currentIndex = 0;
    timeCount = 0;
    Next();
}

void SimpleUVAnimation::OnFrame() {
    timeCount += engine::Time::Delta();
    if (timeCount < cycleTime / static_cast<float>(xNum + yNum)) return;
    timeCount = 0;
    Next();
}

void SimpleUVAnimation::Next() {
    engine::Material* material = render && xNum > 0 && yNum > 0 ? render->OwnMaterial() : nullptr;
    if (!material) return;
    const base::Vec2 size{1 / static_cast<float>(xNum), 1 / static_cast<float>(yNum)};
    // With xNum 4 and yNum 2, index 5 is column 1, row 1. The offset is then 0.25 and 1 - 0.5 * 2
    // = 0, as rows count from the top but offsets from the bottom.
    const int column = currentIndex % xNum, row = currentIndex / xNum;
    material->SetTextureScale(textureName, size);
    material->SetTextureOffset(textureName,
                               {size.x * static_cast<float>(column), 1 - size.y * static_cast<float>(row + 1)});
    if (++currentIndex != xNum * yNum) return;
    if (wrapMod == Once) --currentIndex;
    if (wrapMod == Loop) currentIndex = 0;
}

void BloodPlane::OnSpwan() {
    Adjust();
    SetEnabled(true);
}

/// Once in each life: whoever has made the effect may have hung it up, or hidden it, since the body was told.
void BloodPlane::OnFrame() {
    if (const auto* effect = GetNode()->GetAbove<EffectBase>(); effect && !effect->IsRendered()) return;
    // Undo the first drop before the second, or the ray would start near the ground and home_
    // would be overwritten with the dropped position.
    GetUp();
    Adjust();
    SetEnabled(false);
}

void BloodPlane::Adjust() {
    constexpr float Clearance = 0.2f;
    const engine::RayHit ground =
        engine::Physics::RayCast(GetNode()->Position(), -Vec3::Up, maxHeight, engine::GroundLayers);
    if (!ground) return Show(false);
    home_ = GetNode()->LocalPosition();
    GetNode()->SetPosition(ground.point + Vec3::Up * Clearance);
}

void BloodPlane::GetUp() {
    if (home_) GetNode()->SetLocalPosition(*home_);
    home_.reset();
    // Shows the renderers only if this component hid them, so those that others hid stay hidden.
    if (changed) Show(true);
}

void BloodPlane::Show(bool show) {
    changed = !show;
    for (const auto& renderer : renders)
        if (renderer) renderer->SetEnabled(show);
}
