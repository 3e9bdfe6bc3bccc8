#pragma once

#include "common/objects/ObjectInterfaces.h"
#include "engine/core/Node.h"
#include "world/body/DoorJam.h"
#include "world/roles/RoleElement.h"

#include <limits>

class CastMove;
class Finder;
namespace engine {
class Animator;
class CharacterController;
} // namespace engine

enum class Motion_state { Stay = 0, Move = 1, Fly = 2 };
enum class Motion_Mod { Speed = 1, Animator = 2 };
enum class Motion_Type { None = 0, Direction = 1, Path = 2, Client_Sync = 3, SpecifyPath = 4 };

/// Hands the root motion of the animator beside it to whoever moves the node, and turns the node itself.
class AnimatorMove : public engine::Component {
public:
    base::Delegate<void(base::Vec3)> Move;
    base::Ref<engine::Animator> animator;
    bool enableMove = false;

private:
    void OnRootMotion() override;
};

/// Moves a role through its controller. Each frame adds up where it steers, what pushes it and what its clip does, and
/// keeps it on the ground; or lets it fly.
class RoleMotion final : public RoleElement, public Common::ISteerObject {
    using Vec3 = base::Vec3;

public:
    using Filter = base::Delegate<Vec3(Vec3)>;

    RoleMotion();
    ~RoleMotion() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// As far as the controller gets. Nothing for roles that the server moves.
    void Move(Vec3 delta);
    void MovePosition(Vec3 pos) { Move(pos - GetFeetPos()); }
    /// Until its next update it goes through other characters, and then on until it stands free of them. Those that
    /// never move stop it, unless the place that it has to reach is at one of them.
    void PassOthers(bool fixedToo = false);
    /// Then it leaves them on this way, instead of the shortest.
    void LeaveBy(Vec3 way) { now.partingWay = Horizontal(way).Normalized(); }
    /// Whether the last move got next to nowhere on that way.
    bool IsHeldUp(Vec3 way) const;
    Filter OnBeforeMove;      // of every move
    Filter OnBeforeDeltaMove; // of the root motion, until the next clip begins

    /// On maps of the server the one that it has told.
    float RealMoveSpeed() const;
    void SetCurrentMoveSpeed(float speed) { now.m_moveSpeed = speed; }
    void SetPathSpeed(float speed) { now.m_moveSpeed = speed; }
    /// Steering and pushes together.
    Vec3 CurrentSpeed() const { return now.currentMoveDirction * RealMoveSpeed() + now.currentForceSpeed; }
    /// What came of the last move.
    Vec3 CurrentRealVectorSpeed() const;
    Vec3 CurrentMoveDirction() const { return now.currentMoveDirction; }
    Motion_state CurrentMotionState() const { return now.currentState; }
    Motion_Mod CurrentMotionMod() const { return now.currentMod; }
    void SetCurrentMotionMod(Motion_Mod mod) { now.currentMod = mod; }

    bool UseGravity() const { return now.useGravity; }
    void SetUseGravity(bool use) { now.useGravity = use; }
    /// Without it, a move in a direction is a series of short paths.
    bool PhysicsMove() const { return now.usePhysicsMove; }
    void SetPhysicsMove(bool use) { now.usePhysicsMove = use; }
    /// Without it, a path is a straight line.
    bool UseFinding() const { return now.useFinding; }
    void SetUseFinding(bool use) { now.useFinding = use; }
    /// Paths lead around friends.
    bool EnableAvoid() const { return now.enableAvoid; }
    void SetEnableAvoid(bool enable);

    // Moves in a direction.
    void SetCurrentMoveDirection(Vec3 direction);
    void StartDirectionMove(Vec3 direction);
    void StopDirectionMove();
    bool DirectionMoveEnd() const { return now.dirctionMoveEnd; }

    // Moves along a path, which is planned again and again: end it once its target is reached.
    void StartPath(Vec3 target);
    void StartFleePath(Vec3 avoidPos, float fleLength);
    void SetPathTargetPoint(Vec3 targetPoint);
    void FinishPath(const std::vector<Vec3>& pathPoints, float pathLength, const base::Variant& par);
    void EndPath();
    bool Pathing() const { return now.pathing; }
    bool ReachTarget() const { return now.reachTarget; }
    const std::vector<Vec3>& Path() const { return path; }
    /// Whichever of the two runs.
    void StopMove();

    /// A push along the ground, which wears off.
    void AddForceSpeed(Vec3 force);
    void ClearSpeedForce() { now.currentForceSpeed = {}; }
    /// Throws it, until it lands; where there is nothing to land on, down to the height where it was, or to a goal that
    /// lies lower. A gravity of 0 stands for that of launched roles.
    void AddFlyForceSpeed(Vec3 speed, float gravity, float airDamp,
                          float goalHeight = std::numeric_limits<float>::max());
    void ResetGravity(float gravity);
    /// Ends its flight and its push where it is.
    void Halt();
    /// For the role, as it is shown: it stands on the ground at once, unless its script has let it fly by then.
    void FindGround();
    /// Whoever was carried into the air finds the ground in its next update, unless it flies.
    void ComeDown();
    /// At once, onto ground that is less than a step below.
    void StepDown();
    bool IsFly() const { return now.currentState == Motion_state::Fly; }
    /// Whether a blow has launched it, and it still flies, even if it can act again.
    bool IsThrown() const { return IsFly() && now.isThrown; }
    bool IsFalling() const;
    /// The velocity of the flight.
    Vec3 FlySpeed() const;

    // Root motion.
    void EnableAnimationMotion(bool enable, bool enableY, float motionScale);
    /// Whether any clip may move this role.
    void ActiveAnimatorMove(bool active) { now.orignAnimatorEnable = active; }
    bool IsAnimatorMoveEnable() const { return now.enableDelta; }
    void SetDelta(Vec3 delta);
    Vec3 CurrentDelta() const { return now.currentDelta; }

    /// Of the ground below it; its own where there is none.
    float GetMapHeight() const;
    bool CheckGround() const;
    /// From a little above its feet down to the ground; 0 where there is none.
    float CheckHeight() const;

    // For the steering.
    Vec3 CalculatedSpeed() const override { return now.calculatedSpeed; }
    void SetCalculatedSpeed(Vec3 speed) override { now.calculatedSpeed = speed; }
    float GetRadius() const override;
    bool Available() const override;
    Vec3 GetDesireSpeed() const override { return now.desireSpeed; }
    Vec3 GetFeetPos() const override { return trans ? trans->Position() : Vec3(); }
    Vec3 GetCurrentForward() const override { return trans ? trans->Forward() : Vec3::Forward; }
    bool IsIgnore(const Common::ISteerObject& target) const override;
    float GetHeight() const override;

    /// For the body, when its model leaves.
    void ForgetBody();

    void OnSpwan() override;
    void OnRelease() override { OnBeforeDeltaMove = nullptr; }
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnScene(const MapInfo& /*mapData*/, int type) override { now.useGravity = type != SceneLeft; }
    void OnBodyChanged() override { ReloadBody(); }

private:
    void ReloadBody();
    void SnapToGround();
    bool Stands() const { return now.standsAt == GetFeetPos(); }
    void GoWithGround();
    bool EndFlightOverNothing();
    void ApplyRootMotionSwitch();
    void MoveOnGround(Vec3 way);
    void LeaveOthers();
    void BeginPath(bool flee);
    void KeepFinder(Finder* finder);
    void ReturnFinder();
    void Replan();
    void CarryFlight();
    bool IsAtEdge(Vec3 heading) const;
    void FollowPath();
    Vec3 ReachableAhead(Vec3 direction) const;

    /// All that begins afresh with each life.
    struct State {
        bool usePhysicsMove = true, useGravity = true, useFinding = true, enableAvoid = true;
        bool groundChecked = false;
        std::optional<Vec3> standsAt; // on the ground, until somebody puts it elsewhere
        base::Ref<engine::Node> ground;
        float groundLevel = 0;  // of that node, in the last update
        bool isPassing = false; // through others, since the last update
        Vec3 partingWay;        // afterwards, out of whom it stands in
        Motion_state currentState = Motion_state::Stay;
        float flightBottom = 0;
        bool isThrown = false; // by a blow, in its last flight
        Motion_Mod currentMod = Motion_Mod::Speed;
        Motion_Type currentMotionType = Motion_Type::None; // of the last move, also when it has ended
        Vec3 currentMoveDirction;
        float m_moveSpeed = 0;
        Vec3 currentForceSpeed, lastForceDirection;
        Vec3 desireSpeed, calculatedSpeed;
        bool isDirectionMove = false, dirctionMoveEnd = false;

        bool pathing = false, reachTarget = false, isFlee = false;
        base::Ref<const engine::Node> carrier; // of whoever flees
        Vec3 carrierPlace;
        Vec3 pathTarget;
        std::size_t currentPathIndex = 0;
        float findRate = 0, pathTimeCount = 0;
        float moveDeltaTime = 0; // how much of this frame the path is followed
        float endPathTime = 1;
        DoorJam jam;

        bool enableDelta = true, orignAnimatorEnable = true, animationMoveUseY = false;
        float currentAnimationMotionScale = 1;
        Vec3 currentDelta;
    } now;
    std::vector<Vec3> path;
    base::Ref<Finder> pathFinder;
    std::unique_ptr<CastMove> flyMove;
    base::Ref<engine::CharacterController> controller;
    base::Ref<engine::Node> trans;
    base::Ref<AnimatorMove> animatorMove;
};
