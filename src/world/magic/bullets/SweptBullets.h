#pragma once

#include "world/actions/CastMoves.h"
#include "world/magic/bullets/MagicProjectile.h"

// Bullets that look along each step with a sphere before they take it. They meet each collider once.

struct MagicFlashBulletData : BulletData {
    bool hitTargetDestroy = false, hitWallDestroy = false;

    template<class V>
    void Fields(V& v) {
        BulletData::Fields(v);
        v("hitTargetDestroy", hitTargetDestroy);
        v("hitWallDestroy", hitWallDestroy);
    }
};

/// What the straight ones share: a path, and the sweep along it.
class MagicSweptBullet : public WithRow<MagicFlashBulletData, MagicProjectile> {
public:
    void EnableMotion(bool on) { enbaleMotion = on; }
    /// The rest of its path stays as long as it was.
    void SetBulletPos(Vec3 position);
    void Spwan() override;

protected:
    /// Fires, and readies the sweep. `reach` is how far the body extends ahead.
    void Launch(float reach = 0);
    /// Along the direction in which it was born.
    void SetPathFromRow();
    /// One frame of the flight.
    void Fly(float speed);
    /// Where the last step was stopped.
    Vec3 StopPoint() const { return check.LastStopHit.distance > 0 ? check.LastStopHit.point : stepStart_; }

    BulletMoveCheckTarget check;
    Vec3 moveDirection, leftMoveVec;
    bool moveEnd = false, enbaleMotion = true;

private:
    Vec3 stepStart_;
};

/// Harms and reports whom it passes. It fades in the frame after its path has ended or it was stopped.
class MagicFlashBullet final : public MagicSweptBullet {
    void OnBorn() override;
    void OnUpdate() override;
    void HitTarget(const TargetList& met);
};

struct MagicFlashExplodeBulletData : MagicFlashBulletData {
    float explodeRadius = 0;
    bool autoExplode = false; // also at the end of its path

    template<class V>
    void Fields(V& v) {
        MagicFlashBulletData::Fields(v);
        v("explodeRadius", explodeRadius);
        v("autoExplode", autoExplode);
    }
};

/// Harms nobody on its way, and explodes where it is stopped.
class MagicFlashExplodeBullet : public WithRow<MagicFlashExplodeBulletData, MagicSweptBullet> {
protected:
    void OnBorn() override;
    void OnUpdate() override;
    virtual void Explode(Vec3 pos);

private:
    bool IsStoppedBy(ITargetable& target) { return !SendTargetMsg(target) && IsValidTarget(&target); }
};

struct MagicLateFlashExplodeBulletData : MagicFlashExplodeBulletData {
    float delaytimer = 0;

    template<class V>
    void Fields(V& v) {
        MagicFlashExplodeBulletData::Fields(v);
        v("delaytimer", delaytimer);
    }
};

/// Waits first, then flies and explodes. Only walls stop it, and it shakes the camera.
class MagicLateFlashExplodeBullet final : public WithRow<MagicLateFlashExplodeBulletData, MagicFlashExplodeBullet> {
    void OnBorn() override;
    void OnUpdate() override;
    void Explode(Vec3 pos) override;

    float m_timer = 0;
};

struct MagicDelayMoveBulletData : MagicFlashBulletData {
    float startDelayTime = 0, endDelayTime = 0;

    template<class V>
    void Fields(V& v) {
        MagicFlashBulletData::Fields(v);
        v("startDelayTime", startDelayTime);
        v("endDelayTime", endDelayTime);
    }
};

/// Waits, flies the path that its creator gave, and lingers. It only reports whom it passes.
class MagicDelayMoveBullet final : public WithRow<MagicDelayMoveBulletData, MagicSweptBullet> {
public:
    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) override;
    void SetSpeed(float speed) { mMoveSpeed = speed; }
    /// A direction that is longer than 1 stretches path and speed alike.
    void SetData(float length, Vec3 direction);

private:
    void OnBorn() override;
    void OnUpdate() override;
    void HitTarget(const TargetList& targets) { HandleTarget(targets, Position()); }

    float mMoveSpeed = 0, mTimeCount = 0;
    bool mIsStart = false;
};

struct MagicReturnBulletData : BulletData {};

/// A boomerang: flies out and back to its owner, and hits on both ways. Its body moves in the game's own time.
class MagicReturnBullet final : public WithRow<MagicReturnBulletData, MagicProjectile> {
    void OnBorn() override;
    void OnUpdate() override;
    void OnEnded(bool fade) override;
    void AddMove(std::shared_ptr<MoveLogic> move, void (MagicReturnBullet::*onFinish)());
    Vec3 OnMoveCheck(Vec3 delta);
    void OnHitTarget(const TargetList& targets);
    void SwitchToFollow();
    void ReachTarget() { Destroy(); }

    BulletMoveCheckTarget check;
    base::Ref<KemoMove> bulletMove;
    bool isFollow = false; // on its way home
};
