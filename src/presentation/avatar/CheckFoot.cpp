/*
 * Casts a ray to the ground for each foot once the cycle's progress reaches its landing time.
 * SetFootTrans and SetFootPoint fill parallel lists, and touched remembers which feet are done
 * until Reset.
 */
#include "presentation/avatar/CheckFoot.h"

#include "engine/physics/Physics.h"

namespace Engine {

void CheckFoot::SetFootTrans(Feet right, Feet left) {
    sides_[0].feet.assign(right.begin(), right.end());
    sides_[1].feet.assign(left.begin(), left.end());
    Reset();
}

void CheckFoot::SetFootPoint(Times right, Times left) {
    sides_[0].times.assign(right.begin(), right.end());
    sides_[1].times.assign(left.begin(), left.end());
}

void CheckFoot::Reset() {
    for (Side& side : sides_) side.touched.assign(side.feet.size(), false);
}

void CheckFoot::Release() {
    SetFootTrans({}, {});
    SetFootPoint({}, {});
}

void CheckFoot::UpdateProgress(float progress) {
    for (Side& side : sides_) {
        // The lists may differ in length; a foot without a time is never checked.
        for (std::size_t i = 0; i < std::min(side.feet.size(), side.times.size()); ++i) {
            if (side.touched[i] || side.times[i] > progress) continue;
            side.touched[i] = true;
            CheckGround(side.feet[i].Get());
        }
    }
}

void CheckFoot::CheckGround(const engine::Node* foot) const {
    constexpr float Above = 1, Below = 0.5f;
    if (!foot) return;
    // The ray starts 1 above the foot and is 1.5 long: for a foot at height 0.2 it runs from 1.2
    // down to -0.3.
    const engine::RayHit hit = engine::Physics::RayCast(foot->Position() + base::Vec3::Up * Above, -base::Vec3::Up,
                                                        Above + Below, engine::GroundLayers);
    if (hit) OnHitGround(hit.point, *hit.collider->GetNode());
}

} // namespace Engine
