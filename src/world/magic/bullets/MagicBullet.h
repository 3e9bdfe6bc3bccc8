#pragma once

#include "world/magic/bullets/MagicProjectile.h"

struct MagicBulletData : BulletData {
    bool hitTargetDestroy = false, hitWallDestroy = false, isTrigger = false;

    template<class V>
    void Fields(V& v) {
        BulletData::Fields(v);
        v("hitTargetDestroy", hitTargetDestroy);
        v("hitWallDestroy", hitWallDestroy);
        v("isTrigger", isTrigger);
    }
};

/// Flies straight ahead in the steps of the physics, whatever its own time scale, and hits each target once.
class MagicBullet final : public WithRow<MagicBulletData, MagicSolidProjectile> {
    void OnBorn() override;
    void OnFixedUpdate() override;
    void OnStepsDone() override;
    void OnUpdate() override;
    void OnHitWall(Vec3 hitPos, Vec3 hitNormal) override;
    void OnHitEnterTarget(ITargetable& target, Vec3 hitPos, Vec3 hitNormal) override;
    bool AvoidTarget(const ITargetable& target) const;
    void ShowHit(Vec3 hitPos, Vec3 hitNormal) const;

    std::vector<base::ObjectRef> hitedTarget; // their owners
    TargetList hitTarget;                     // since the last frame
    Vec3 stepStart, hitStart;                 // where it was before its last step, and before it met the first of them
    float leftLength = 0;
};
