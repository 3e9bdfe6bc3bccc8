#pragma once

#include "base/Delegate.h"
#include "engine/physics/Physics.h"
#include "world/targeting/ITargetable.h"

/// Looks along each step of something that moves, before the step is taken: reports the targets on the way, and
/// shortens the step at the first wall or target. A move is Start, then CheckTargetMove for each step.
class MoveCheckTarget {
public:
    using TargetsHandle = base::Delegate<void(const TargetList&)>;

    virtual ~MoveCheckTarget() = default;

    bool HitTargetStop = false;
    bool HitWallStop = false; // else walls aren't looked for
    bool CheckTarget = true;  // else targets aren't
    bool CheckOnce = true;    // each collider counts once per move
    float CheckRadius = 0;
    float CheckLength = 0;                    // beyond the step
    float MoveRadius = 0;                     // to keep from what stops it
    base::Delegate<bool(ITargetable&)> Check; // which targets count; all without it

    base::Delegate<void(const engine::RayHit&)> OnHitStop;
    TargetsHandle OnHitTargetStop; // the targets of a step that was stopped
    TargetsHandle OnHitTarget;     // the targets of any step

    void Start();
    /// The step that may be taken.
    base::Vec3 CheckTargetMove(base::Vec3 moveDelta, float deltaLength);
    /// In place of the layers that the switches ask for, until ClearLayer.
    void SetCheckLayer(int layer);
    void ClearLayer() { useCustomCheckLayer = false; }
    /// Whether the collider is new to this move, or need not be; it is known afterwards.
    bool IsHited(engine::Collider* collider);
    /// Forgets the callbacks for targets.
    void ClearDelegate() { OnHitTarget = OnHitTargetStop = nullptr; }

    // Of the last step.
    const TargetList& CurrentTargets() const { return targets; }
    bool IsStop() const { return isStop; }
    engine::RayHit LastStopHit;

protected:
    virtual void SetLayer();
    virtual std::vector<engine::RayHit> RayCheckTarget(base::Vec3 /*moveDelta*/, float /*deltaLength*/) { return {}; }

    /// Earlier in this move.
    bool HasMet(const engine::Collider* collider) const;

    int checkLayer = 0;

private:
    std::vector<base::Ref<engine::Collider>> hitedTarget;
    TargetList targets;
    bool useCustomCheckLayer = false, isStop = false;
};

/// Sweeps the upright capsule of a role.
class RoleMoveCheckTarget final : public MoveCheckTarget {
public:
    Role* MoveRole = nullptr;

private:
    std::vector<engine::RayHit> RayCheckTarget(base::Vec3 moveDelta, float deltaLength) override;
};
