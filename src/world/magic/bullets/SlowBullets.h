#pragma once

#include "world/battle/CheckTargetArea.h"
#include "world/magic/bullets/MagicProjectile.h"
#include "world/motion/MoveLogic.h"

struct MagicSlowAreaBulletData : BulletData {
    float addSpeed = 0;
    float checkFreuency = 0;  // seconds between two rounds
    float speedSlowScale = 0; // of its speed while somebody is inside

    template<class V>
    void Fields(V& v) {
        BulletData::Fields(v);
        v("addSpeed", addSpeed);
        v("checkFreuency", checkFreuency);
        v("speedSlowScale", speedSlowScale);
    }
};

/// A zone that drifts straight ahead, slows down over targets, and harms those inside in rounds.
class MagicSlowAreaBullet : public WithRow<MagicSlowAreaBulletData, MagicProjectile> {
    void OnBorn() override;
    void OnUpdate() override;
    void DoAction();

    CheckTargetSphereArea check;
    MoveForwardMaxLength move;
    float myTimeCount = 0;
    bool isDue = true;
};

struct MagicSlowExplodeBulletData : MagicSlowAreaBulletData {
    int explodeEffectID = 0;
    float radius = 0;

    template<class V>
    void Fields(V& v) {
        MagicSlowAreaBulletData::Fields(v);
        v("explodeEffectID", explodeEffectID);
        v("radius", radius);
    }
};

/// A drifting zone that its creator can blow up.
class MagicSlowExplodeBullet final : public WithRow<MagicSlowExplodeBulletData, MagicSlowAreaBullet> {
public:
    /// Ends it. It explodes where its body is, but for maps of the server.
    void BulletExplode();
};
