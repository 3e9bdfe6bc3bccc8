#pragma once

#include "world/actions/CastMoves.h"
#include "world/magic/bullets/MagicProjectile.h"

// What is thrown, and explodes.

struct MagicCastExplodeData : MagicObjectData {
    float radiusuCorrect = 0, explodeRange = 0;
    int bulletID = 0, fireEffectID = 0, fireSoundID = 0;
    int explodeInAirEffectID = 0, explodeInGroundEffectID = 0, explodeSoundID = 0;
    float moveSpeed = 0;      // hundredths of a unit per second
    bool checkTarget = false; // despite its name: whether walls stop it

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("radiusuCorrect", radiusuCorrect);
        v("explodeRange", explodeRange);
        v("bulletID", bulletID);
        v("fireEffectID", fireEffectID);
        v("fireSoundID", fireSoundID);
        v("explodeInAirEffectID", explodeInAirEffectID);
        v("explodeInGroundEffectID", explodeInGroundEffectID);
        v("explodeSoundID", explodeSoundID);
        v("moveSpeed", moveSpeed);
        v("checkTarget", checkTarget);
    }
};

/// A shell on a fixed arc, which explodes at the first wall or target.
class MagicCastExplode final : public WithRow<MagicCastExplodeData, MagicSolidProjectile> {
    void OnBorn() override;
    void OnFixedUpdate() override;
    void OnUpdate() override;
    void OnHitWall(Vec3 hitPos, Vec3 hitNormal) override;
    void OnHitEnterTarget(ITargetable& target, Vec3 hitPos, Vec3 hitNormal) override;
    Vec3 ArcPoint() const;

    Vec3 lastStep; // how far the physics has seen its way
};

struct MagicCastTimerExplodeData : MagicObjectData {
    float explodeWaitTime = 0;
    float radiusuCorrect = 0, explodeRange = 0;
    int bulletID = 0, fireEffectID = 0, fireSoundID = 0, explodEffect = 0, warningEffect = 0, explodeSoundID = 0;
    float castGravity = 0;
    float heightScale = 0.5f; // of the arc, as a share of its length

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("explodeWaitTime", explodeWaitTime);
        v("radiusuCorrect", radiusuCorrect);
        v("explodeRange", explodeRange);
        v("bulletID", bulletID);
        v("fireEffectID", fireEffectID);
        v("fireSoundID", fireSoundID);
        v("explodEffect", explodEffect);
        v("warningEffect", warningEffect);
        v("explodeSoundID", explodeSoundID);
        v("castGravity", castGravity);
        v("heightScale", heightScale);
    }
};

/// A grenade: lands, shows a warning, and explodes after a wait. One that isn't aimed drops where it is.
class MagicCastTimerExplode final : public WithRow<MagicCastTimerExplodeData, MagicSolidProjectile> {
public:
    void SetTarget(base::Ref<ITargetable> target, Vec3 targetPoint) override;
    void Spwan() override;

private:
    void OnBorn() override;
    void OnFixedUpdate() override;
    void OnUpdate() override;
    void OnHitWall(Vec3 hitPos, Vec3 hitNormal) override;
    void Move(Vec3 delta);

    CastMove move;
    Vec3 force, explodePos;
    std::optional<float> starWaitTime; // once it has landed
};

struct MagicParabolaData : MagicObjectData {
    float radiusuCorrect = 0;
    int bulletID = 0, fireEffectID = 0, fireSoundID = 0;
    int explodeInAirEffectID = 0, explodeInGroundEffectID = 0, explodeSoundID = 0;
    float explodeRange = 0;
    float moveSpeed = 0; // over the ground
    bool hitTargetDestroy = false, hitWallDestroy = false;
    float Gravity = 0; // 0 for the usual

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("radiusuCorrect", radiusuCorrect);
        v("bulletID", bulletID);
        v("fireEffectID", fireEffectID);
        v("fireSoundID", fireSoundID);
        v("explodeInAirEffectID", explodeInAirEffectID);
        v("explodeInGroundEffectID", explodeInGroundEffectID);
        v("explodeSoundID", explodeSoundID);
        v("explodeRange", explodeRange);
        v("moveSpeed", moveSpeed);
        v("hitTargetDestroy", hitTargetDestroy);
        v("hitWallDestroy", hitWallDestroy);
        v("Gravity", Gravity);
    }
};

/// Flies to a point in an arc of some height. It reports its owner where it lands, or where it explodes on its way.
class MagicParabola final : public WithRow<MagicParabolaData, MagicSolidProjectile> {
public:
    void SetTarget(base::Ref<ITargetable> /*target*/, Vec3 targetPoint) override { EndPos = targetPoint; }
    void Spwan() override;

private:
    void OnBorn() override;
    void OnUpdate() override;
    void OnHitWall(Vec3 hitPos, Vec3 hitNormal) override;
    void OnHitEnterTarget(ITargetable& target, Vec3 hitPos, Vec3 hitNormal) override;
    void Arrive(Vec3 pos);

    std::optional<CastGravityMove> Move;
    Vec3 EndPos;
};
