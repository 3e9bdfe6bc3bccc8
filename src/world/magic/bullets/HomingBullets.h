#pragma once

#include "common/nodes/BodyPoints.h"
#include "world/actions/CastMoves.h"
#include "world/magic/bullets/MagicProjectile.h"

/// Flies to a target, or to a point without one, and acts once when it is there.
class MagicHomingBullet : public MagicProjectile {
public:
    void SetTarget(base::Ref<ITargetable> target, Vec3 targetPoint) override {
        _target = target, _targetPoint = targetPoint;
    }
    void Spwan() override;

protected:
    void StartHoming(engine::Node& body, float speed, float addSpeed, float rotateScale);
    void OnUpdate() override;
    /// Null for a flight to a point.
    virtual void OnHitTarget(ITargetable* target) = 0;
    /// Hits the one target, if that is still valid, and ends.
    void Strike(ITargetable* target, int effectID, int soundID);

    base::Ref<ITargetable> _target;
    Vec3 _targetPoint;
    std::optional<CastMoveToTarget> move;
};

struct MagicTraceBulletData : MagicObjectData {
    float speed = 0, addSpeed = 0;
    float angleRotateScale = 1;
    int bulletEffectID = 0, fireEffectID = 0, fireSoundID = 0, explodeEffectID = 0, explodeSoundID = 0;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("speed", speed);
        v("addSpeed", addSpeed);
        v("angleRotateScale", angleRotateScale);
        v("bulletEffectID", bulletEffectID);
        v("fireEffectID", fireEffectID);
        v("fireSoundID", fireSoundID);
        v("explodeEffectID", explodeEffectID);
        v("explodeSoundID", explodeSoundID);
    }
};

class MagicTraceBullet : public WithRow<MagicTraceBulletData, MagicHomingBullet> {
    void OnBorn() override;
    void OnHitTarget(ITargetable* target) override { Strike(target, _data->explodeEffectID, _data->explodeSoundID); }
};

struct MagicTraceExplodeBulletData : MagicTraceBulletData {
    float explodeRadius = 0;

    template<class V>
    void Fields(V& v) {
        MagicTraceBulletData::Fields(v);
        v("explodeRadius", explodeRadius);
    }
};

/// Explodes where it arrives.
class MagicTraceExplodeBullet final : public WithRow<MagicTraceExplodeBulletData, MagicTraceBullet> {
    void OnHitTarget(ITargetable* target) override;
};

struct MagicTraceObjectData : MagicObjectData {
    float speed = 0, addSpeed = 0;
    float linearMotionDis = 0; // straight ahead, before it turns
    float angleRotateScale = 1;
    int objectEffectID = 0, fireEffectID = 0, fireSoundID = 0, explodeEffectID = 0, explodeSoundID = 0;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("speed", speed);
        v("addSpeed", addSpeed);
        v("linearMotionDis", linearMotionDis);
        v("angleRotateScale", angleRotateScale);
        v("objectEffectID", objectEffectID);
        v("fireEffectID", fireEffectID);
        v("fireSoundID", fireSoundID);
        v("explodeEffectID", explodeEffectID);
        v("explodeSoundID", explodeSoundID);
    }
};

/// May fly straight ahead first, and aim at a point of a role's body.
class MagicTraceObject final : public WithRow<MagicTraceObjectData, MagicHomingBullet> {
public:
    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) override;
    /// TOP stands for the target's own centre.
    void SetHitPos(CHILD_EFFECT_POINT point) { mHitPos = point; }
    /// The length of the straight flight.
    void SetValue(float length) { mMoveForwardLength = length; }
    void SetMoveToTarget();

private:
    void OnBorn() override;
    void OnUpdate() override;
    void OnHitTarget(ITargetable* target) override { Strike(target, _data->explodeEffectID, _data->explodeSoundID); }

    CHILD_EFFECT_POINT mHitPos = CHILD_EFFECT_POINT::TOP;
    float mMoveForwardLength = 0;
    std::optional<MoveForwardMaxLength> mMoveForward;
};

namespace Client {
class Character;
}

struct MagicRuneEnergyData : MagicObjectData {
    float moveSpeed = 0, addSpeed = 0, rotateScale = 0;
    int ballEffect = 0, reachTargetEffect = 0;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("moveSpeed", moveSpeed);
        v("addSpeed", addSpeed);
        v("rotateScale", rotateScale);
        v("ballEffect", ballEffect);
        v("reachTargetEffect", reachTargetEffect);
    }
};

/// An orb of rune energy: drops to the property "groundPos", flies to its collector and reports that, dead or alive.
class MagicRuneEnergy final : public WithRow<MagicRuneEnergyData, MagicHomingBullet> {
public:
    /// In place of a role; the report then holds one null entry.
    void SetCharacter(Client::Character* character, Vec3 targetPoint);
    void Spwan() override;

private:
    void OnBorn() override;
    void OnUpdate() override;
    void OnHitTarget(ITargetable* target) override;
    void Move(Vec3 delta);
    void AimAtChest();

    base::Ref<Client::Character> m_Character;
    CastMove castToGround;
    Vec3 touchGrounPos;
    bool isDropping = true;
};
