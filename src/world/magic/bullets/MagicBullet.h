#pragma once

#include "world/magic/bullets/MagicProjectile.h"

struct MagicBulletData : MagicObjectData {
    float maxMoveLength = 0;
    float radiusuCorrect = 0;
    int bulletID = 0, fireEffectID = 0, fireSoundID = 0, collisonEffectID = 0;
    float moveSpeed = 0;
    bool hitTargetDestroy = false, hitWallDestroy = false, isTrigger = false;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("maxMoveLength", maxMoveLength);
        v("radiusuCorrect", radiusuCorrect);
        v("bulletID", bulletID);
        v("fireEffectID", fireEffectID);
        v("fireSoundID", fireSoundID);
        v("collisonEffectID", collisonEffectID);
        v("moveSpeed", moveSpeed);
        v("hitTargetDestroy", hitTargetDestroy);
        v("hitWallDestroy", hitWallDestroy);
        v("isTrigger", isTrigger);
    }
};

/// Flies straight ahead in the steps of the physics, whatever its own time scale, and hits each target once.
class MagicBullet final : public WithRow<MagicBulletData, MagicSolidProjectile> {
    void OnBorn() override;
    void OnFixedUpdate() override;
    void OnUpdate() override;
    void OnHitWall(Vec3 hitPos, Vec3 hitNormal) override;
    void OnHitEnterTarget(ITargetable& target, Vec3 hitPos, Vec3 hitNormal) override;
    bool AvoidTarget(const ITargetable& target) const;
    void ShowHit(Vec3 hitPos, Vec3 hitNormal) const;

    std::vector<base::ObjectRef> hitedTarget; // their owners
    TargetList hitTarget;                     // since the last frame
    float leftLength = 0;
};
