#include "render/materials/SurfaceEffects.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"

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
    const int column = currentIndex % xNum, row = currentIndex / xNum;
    material->SetTextureScale(textureName, size);
    material->SetTextureOffset(textureName,
                               {size.x * static_cast<float>(column), 1 - size.y * static_cast<float>(row + 1)});
    if (++currentIndex != xNum * yNum) return;
    if (wrapMod == Once) --currentIndex;
    if (wrapMod == Loop) currentIndex = 0;
}

void BloodPlane::Adjust() {
    constexpr float Clearance = 0.2f;
    const engine::RayHit ground = engine::Physics::RayCast(GetNode()->Position(), -Vec3::Up, maxHeight,
                                                           engine::LayerMask({engine::Layer::Ground}));
    ground ? GetNode()->SetPosition(ground.point + Vec3::Up * Clearance) : Show(false);
}

void BloodPlane::OnRelease() {
    if (changed) Show(true);
}

void BloodPlane::Show(bool show) {
    changed = !show;
    for (const auto& renderer : renders)
        if (renderer) renderer->SetEnabled(show);
}
