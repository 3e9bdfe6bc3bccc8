#pragma once

#include "world/motion/RoleAction.h"
#include "world/motion/Turners.h"

/// Pulls the role ever faster to a point that another role holds, and keeps it there. Its owner ends it.
class RoleActionDragToTarget final : public RoleAction {
public:
    /// The offset is in the space of the holder.
    void SetFollowTrans(Role& role, base::Vec3 offset, float addSpeed);
    /// Another part of the same holder.
    void SetFollowTrans(base::Ref<TransformObject> trans, base::Vec3 offset, float addSpeed);
    base::Ref<Role> Target() const { return mTarget; }

    void Active() override;
    void Update() override;
    void ClearTempData() override;

private:
    static constexpr float DefaultAddSpeed = 500;

    base::Ref<Role> mTarget;
    base::Ref<TransformObject> mFollowTrans;
    base::Vec3 mOffsetPos, mLastTargetPos;
    float mAddSpeed = DefaultAddSpeed, mSpeed = 0;
    bool hasArrived = false;
};

/// A slide over the ground that slows down evenly to a halt.
class RoleActionGragMove final : public RoleAction {
public:
    void SetValue(base::Vec3 direction, float distance, float costTime);
    /// The slide takes as long as that deceleration needs; half a second for 0.
    void SetValueByDamp(base::Vec3 direction, float distance, float damp);

    void Active() override;
    void Update() override;

private:
    base::Vec3 _direction, rest;
    float _distance = 0, _costTime = 0;
    float currentSpeed = 0;
};

/// A jump to a point, with a clip each for the start, the rise, the fall and the landing.
class RoleActionJumpToPoint final : public RoleAction {
public:
    enum class State { Start = 0, Up = 1, Down = 2, Touch_Ground = 3 };

    base::Vec3 targetPoint;
    float airDamp = 0, gravity = 0; // before the height or the time
    bool rotateToTarget = true;
    CallBack OnTouchGround;

    void SetStartEffect(int effect, int sound, int eventID);
    /// Empty names stand for the usual clips.
    void SetAnimation(std::string_view start, std::string_view up, std::string_view down, std::string_view end);
    void SetTargetPoint(base::Vec3 pos, float height);
    // From where the role is now.
    void SetJumpValueByHeight(float height);
    void SetJumpValueByTime(float time);
    State CurrentState() const { return currentState; }

    void Init(Role& role) override;
    void Update() override;
    void Reset() override;
    void ClearTempData() override;

private:
    void Begin(State state, const std::string& clip, std::string_view usual, float fade);

    State currentState = State::Start;
    base::Vec3 force;
    SmoothRotateToward rotate;
    int startEffectPlay = 0, startSoundPlay = 0, startEventPlay = 0;
    std::string startAni, upAni, downAni, endAni;
};

/// Glides the role to a point and a facing. Its progress is the share of the remaining way that this frame has covered.
class RoleActionSmoothMatch final : public RoleAction {
public:
    /// The role turns on the way, or faces the point and turns on arrival.
    enum class MatchRotateType { MoveRotate = 0, EndRotate = 1 };

    base::Vec3 targetPos, targetDirection;
    float rushSpeed = 0;
    MatchRotateType rotateType = MatchRotateType::MoveRotate;

    base::Vec3 TargetPos() const { return targetPos; }
    void Active() override;
    void Update() override;

private:
    base::Quat targetRotation, startRotation;
};
