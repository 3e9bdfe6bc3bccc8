/*
 * Moves a role through the world, whether by its own speed, a push, root motion, a path or a
 * flight. Each update first settles the role on its ground and parts it from others, then steers
 * it along its path, and at last either advances the flight or walks. Steps go through Move to the
 * character controller, while lifts by a platform set the node's position directly. The state of
 * the motion is gathered in one struct that a spawn resets; controller and node are borrowed from
 * the body and must be fetched again when it changes. Searched paths arrive through a callback.
 */
#include "world/body/RoleMotion.h"

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/NodeMoves.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/playback/Animator.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/InterfaceCenter.h"
#include "world/actions/CastMoves.h"
#include "world/ai/AiStateMachine.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/motion/Finder.h"
#include "world/motion/Ground.h"
#include "world/motion/MoveFunction.h"
#include "world/motion/WayOnBoard.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/scene/PointFinderManager.h"

using base::Vec3;
using engine::Physics;
using engine::Time;

namespace {

// Seconds between two searches for the same path.
constexpr float PathFindRate = 0.3f, DirectionFindRate = 0.1f;
constexpr float CheckLift = 0.2f;   // above the feet, where whoever asks for the ground begins to look
constexpr float LeastRise = 0.001f; // of a platform in a frame

// The radius is scaled to the world: 0.5 on a node scaled by 2 tests with 1.
bool TouchesGround(const engine::CharacterController& controller) {
    const engine::Node& node = *controller.GetNode();
    return ::TouchesGround(node.Position(), controller.Radius() * node.LossyScale().x);
}

} // namespace

// The clip's movement goes to the delegate and is used later, whereas its turn is applied to the
// node at once.
void AnimatorMove::OnRootMotion() {
    if (!animator || !Move || !enableMove) return;
    Move(animator->DeltaPosition());
    if (const base::Quat turn = animator->DeltaRotation(); turn.y != 0) engine::RotateSelf(*GetNode(), turn);
}

RoleMotion::RoleMotion()
    : flyMove(std::make_unique<CastMove>(base::Delegate<void(Vec3)>(this, &RoleMotion::Move), Vec3(), true)) {}
RoleMotion::~RoleMotion() = default;

void RoleMotion::OnSpwan() {
    now = {};
    path.clear();
    OnBeforeMove = OnBeforeDeltaMove = nullptr;
}

void RoleMotion::OnRender(bool bIsRender) {
    if (!bIsRender) {
        SetUpdate(false);
        flyMove->SetForce({});
        Engine::InterfaceCenter::Instance().Deregister(this);
        return ReturnFinder();
    }
    if (_Role->Data().LocalDatas()->IsStatic)
        _Role->SetStateValue(RoleStateValue::Static, true);
    else
        SetUpdate(true);
    ReloadBody();
    now.currentDelta = Vec3::Up * -0.01f; // so that its first step finds the ground
    Engine::InterfaceCenter::Instance().Register(this);
}

// Takes controller and node from the current body and ties its animator to this role: root motion
// runs through SetDelta into currentDelta, where the next OnUpdate picks it up.
void RoleMotion::ReloadBody() {
    const RoleBody& body = _Role->Body();
    controller = body.RoleController();
    if (controller) {
        controller->SetPasses(false);
        controller->SetFixed(_Role->Data().LocalDatas()->IsStatic);
    }
    trans = body.RoleTrans();
    if (!trans) return;
    animatorMove = trans->GetOrAdd<AnimatorMove>();
    animatorMove->animator = body.Animation();
    animatorMove->Move = {this, &RoleMotion::SetDelta};
    ApplyRootMotionSwitch();
}

void RoleMotion::FindGround() {
    if (now.groundChecked || IsFly() || !Man::Roles()->IsUpdateClient(_Role)) return;
    // From above it comes down through others, and then leaves them, and whoever is shown there in the same frame.
    if (now.useGravity && GetFeetPos().y - GetMapHeight() > _Role->Body().BodyHeight() / 2) PassOthers();
    SnapToGround();
    // SnapToGround sets the flag; clearing it again under gravity lets the first update look once
    // more.
    now.groundChecked = !now.useGravity; // many are put elsewhere before that
}

/// Once, whether it needs the ground or not: what it has lifted off since must not throw it down later.
void RoleMotion::SnapToGround() {
    constexpr float MostSnap = 10;
    // The order of the conditions matters: a missing node leaves the flag open for a later try,
    // while a role without gravity uses up its only one.
    if (!trans || std::exchange(now.groundChecked, true) || !now.useGravity) return;
    const float gap = GetMapHeight() - GetFeetPos().y;
    // With the ground at 12 and the feet at 1 the gap of 11 is left alone, and the flag stays set
    // all the same.
    if (std::abs(gap) > MostSnap) return;
    if (gap != 0) Move(Vec3::Up * gap);
    now.standsAt = GetFeetPos();
}

/// Whoever is at rest, or held on the spot, rises and sinks with what it stands on. The others look for the ground in
/// each step.
void RoleMotion::GoWithGround() {
    constexpr float Reach = 1;
    const bool isHeld = _Role->GetStateValue(RoleStateValue::Static);
    const bool staysHere = now.currentState == Motion_state::Stay || (isHeld && !IsFly());
    // The exchange stands first in the condition so that the ground is forgotten in every frame,
    // even when the role no longer stands. Only the end of this method sets it again.
    const bool stands = Stands(), isWhereItWas = std::exchange(now.ground, nullptr) && stands;
    if (!controller || !now.useGravity || _Role->Body().HasMount() || !Man::Roles()->IsUpdateClient(_Role)) return;
    const Vec3 feet = GetFeetPos();
    if (IsFly()) {
        // A platform may rise faster than whoever was thrown up from it, and then takes him along.
        const engine::RayHit floor = GroundBelow(feet, PinLift, PinLift);
        if (floor && floor.point.y > feet.y + LeastRise) trans->SetPosition({feet.x, floor.point.y, feet.z});
    }
    if (!staysHere) return;
    const engine::RayHit hit = GroundBelow(feet, PinLift, PinLift + Reach);
    // A platform that carries it takes it away from where it stood. Then its foot tells whether it still stands.
    if (!hit || (!stands && !TouchesGround(*controller))) return;
    now.ground = hit.collider->GetNode();
    // Whoever stayed in place moves by the change of the ground's level, which keeps the small gap
    // under the foot: when the level goes from 2 to 2.3, feet at 2.02 go to 2.32.
    float rise = 0;
    if (isWhereItWas)
        rise = hit.point.y - now.groundLevel;
    else if (stands) // it was moved, and may have sunk into ground that rises
        rise = std::max(hit.point.y - feet.y, 0.0f);
    const bool hasRisen = std::abs(rise) >= LeastRise;
    if (hasRisen) trans->SetPosition(feet + Vec3::Up * rise);
    // The level is left as it was after a change too small to act on, so that slow movement adds
    // up. At 0.0004 a frame the third frame sees 0.0012 and lifts the role.
    if (hasRisen || !isWhereItWas) now.groundLevel = hit.point.y;
    now.standsAt = GetFeetPos();
}

// The component stays on the model's node, so its delegate has to be cut before the reference is
// dropped, or it would go on calling SetDelta.
void RoleMotion::ForgetBody() {
    if (animatorMove) animatorMove->Move = nullptr;
    animatorMove = nullptr;
    controller = nullptr;
    trans = nullptr;
}

// The step of each frame.

bool RoleMotion::OnUpdate() {
    RoleBody& body = _Role->Body();
    const bool isHeld =
        _Role->GetStateValue(RoleStateValue::Busy) || _Role->GetStateValue(RoleStateValue::Under_Control);
    if (body.HasMount() && !body.Rides() && !isHeld) body.SitDown();
    if (!IsFly()) SnapToGround();
    GoWithGround();
    LeaveOthers();
    // The path comes after the ground and the parting, since both may have moved the role and the
    // heading is taken from where it is now.
    if (now.pathing) {
        Replan();
        FollowPath();
    }
    if (IsFly()) {
        // Held on the spot it neither flies nor falls, and may not even have taken off.
        const bool isStuck = _Role->GetStateValue(RoleStateValue::Static);
        if (!isStuck) flyMove->Update();
        // A stuck role had no flight step in this frame, so the ground is asked for directly
        // instead of through the controller's last move.
        if (!controller || (isStuck ? Stands() || TouchesGround(*controller) : controller->IsGrounded()) ||
            body.Rides() || EndFlightOverNothing())
            now.currentState = Motion_state::Stay;
        // The frame of the landing ends here, too; walking begins with the next update.
        return true;
    }
    Vec3 speed = CurrentSpeed();
    // Only one of the two may bring height: with animationMoveUseY the clip keeps its y and the
    // speed loses it, otherwise it is the other way round.
    Vec3 delta = now.enableDelta && now.orignAnimatorEnable ? now.currentDelta : Vec3();
    (now.animationMoveUseY ? speed : delta).y = 0;
    // On a path the speed counts for moveDeltaTime. FollowPath sets that to 0 when it has made the
    // step to a waypoint itself, so the frame isn't walked twice. After the last point the
    // direction may still be set, and the 0 is what holds the role.
    const Vec3 way = speed * (now.pathing ? now.moveDeltaTime : Time::Delta()) + delta;
    if (way != Vec3::Zero) now.currentState = Motion_state::Move;
    if (now.currentState == Motion_state::Move) MoveOnGround(way);
    return true;
}

void RoleMotion::MoveOnGround(Vec3 way) {
    if (now.useGravity && trans) {
        // The whole gap to the ground is closed in one step, up or down, without any acceleration.
        const Vec3 rise = Vec3::Up * (GetMapHeight() - GetFeetPos().y);
        // A rising platform lifts it even if somebody stands on its head, who would stop a move.
        if (way == Vec3::Zero && rise.y > LeastRise)
            trans->SetPosition(GetFeetPos() + rise);
        else
            way += rise;
    }
    Move(way);
    // The way includes the rise by now, so a role that was just moved up or down to the ground
    // stays in Move for another frame.
    if (way == Vec3::Zero) now.currentState = Motion_state::Stay;
    if (now.currentForceSpeed == Vec3::Zero) return;
    // The push is damped along its own direction. When a push of 0.3 loses 0.5, the rest of -0.2
    // points backwards, which shows that it is used up.
    now.currentForceSpeed -= now.lastForceDirection * (PhysicsValue::GROUND_DAMP * Time::Delta());
    if (Dot(now.currentForceSpeed, now.lastForceDirection) < 0) ClearSpeedForce();
}

void RoleMotion::Move(Vec3 delta) {
    if (!controller || !controller->IsEnabled() || !Man::Roles()->IsUpdateClient(_Role)) return;
    // A static or riding role goes on with a step of zero instead of returning, so OnBeforeMove is
    // still asked and may supply a step of its own.
    if (_Role->GetStateValue(RoleStateValue::Static) || _Role->Body().Rides()) delta = {};
    if (OnBeforeMove.IsLive()) delta = OnBeforeMove(delta);
    // The callback may have made the role forget its body, hence the second look at the
    // controller. The length is finite only if no part of the step is NaN or infinite.
    if (!controller || !std::isfinite(delta.SquaredLength())) return;
    const Vec3 from = GetFeetPos(), way = Horizontal(delta);
    // Whoever is moved at rest isn't set on the ground again in his next update, so it is done here.
    const bool staysOnGround = now.currentState == Motion_state::Stay && now.useGravity && way != Vec3::Zero &&
                               delta.y <= 0 && (Stands() || TouchesGround(*controller));
    if (staysOnGround) {
        constexpr float Level = 0.02f; // a foot rests a little above the ground
        // Where the ground ahead drops from 5 to 4.9, the step is led down by 0.1 with it; a
        // difference of 0.01 is within Level and ignored.
        if (const float rise = GroundHeight(from + way) - from.y; rise < -Level) delta.y = std::min(delta.y, rise);
    }
    controller->Move(delta);
    if (!controller->IsGrounded()) {
        if (staysOnGround) ComeDown(); // the ground sinks, and others have held it up
        return;
    }
    now.standsAt = GetFeetPos();
    // A sideways step breaks the tie to the ground's level, so GoWithGround has to measure it
    // anew.
    if (Horizontal(*now.standsAt - from) != Vec3::Zero) now.ground = nullptr;
}

// LeaveOthers uses up isPassing, so a call here holds off the parting for one update. Whoever
// wants to keep passing has to call again each frame.
void RoleMotion::PassOthers(bool fixedToo) {
    now.isPassing = true;
    now.partingWay = {};
    if (controller) controller->SetPasses(true, fixedToo);
}

// Compares the distance really covered in a frame with the wanted one: for a way of 0.1, less than
// 0.01 counts as held up. A way of zero never does.
bool RoleMotion::IsHeldUp(Vec3 way) const {
    constexpr float Nowhere = 0.1f; // of the way
    return Man::Roles()->IsUpdateClient(_Role) &&
           CurrentRealVectorSpeed().Length() * Time::Delta() < way.Length() * Nowhere;
}

void RoleMotion::LeaveOthers() {
    constexpr float PartingSpeed = 8, NoWay = 0.1f;
    if (!controller || !controller->Passes() || std::exchange(now.isPassing, false)) return;
    // A rider stays on its mount.
    const std::optional<Vec3> way = _Role->Body().SitDown() ? std::nullopt : controller->WayOut();
    controller->SetPasses(way.has_value());
    if (!way) return;
    // It keeps its direction, or it might swing between two of them for ever.
    if (now.partingWay == Vec3::Zero && way->Length() > NoWay) now.partingWay = way->Normalized();
    // As long as no direction has been kept, each frame draws a new random one.
    const Vec3 heading = now.partingWay != Vec3::Zero
                             ? now.partingWay
                             : base::Quat::Euler(0, base::Random::Range(0.0f, 360.0f), 0) * Vec3::Forward;
    const Vec3 from = GetFeetPos(), step = heading * (PartingSpeed * Time::Delta());
    const engine::Node* carrier = CarrierOf(*_Role);
    if (!carrier || !LeadsOverEdge(*carrier, from, step, from)) Move(step);
    // Progress is measured along the step, and less than half of it turns the kept direction by a
    // quarter: for a step of 0.16 that means less than 0.08. After a random heading there is
    // nothing to turn, since the cross product with a zero vector stays zero.
    if (Dot(GetFeetPos() - from, step) < step.SquaredLength() / 2) // there is a wall, or the edge of a raft
        now.partingWay = Cross(Vec3::Up, now.partingWay);
}

float RoleMotion::RealMoveSpeed() const {
    return Battle::IsPVPBattle() ? _Role->Attribute().GetMoveSpeed() : now.m_moveSpeed;
}

Vec3 RoleMotion::CurrentRealVectorSpeed() const { return controller ? controller->Velocity() : Vec3(); }

float RoleMotion::GetMapHeight() const { return GroundHeight(_Role->Position()); }

bool RoleMotion::CheckGround() const { return trans && GroundBelow(GetFeetPos(), CheckLift, 2 * CheckLift); }

float RoleMotion::CheckHeight() const {
    return trans ? GroundBelow(GetFeetPos(), CheckLift, GroundRayLength).distance : 0;
}

// Moves in a direction.

Vec3 RoleMotion::ReachableAhead(Vec3 direction) const {
    constexpr float ReachAtRest = 8;
    const Vec3 from = _Role->Position();
    // The target lies one second of walking ahead: 5 units at a speed of 5, or the wall if that is
    // nearer.
    const float reach = RealMoveSpeed() != 0 ? RealMoveSpeed() : ReachAtRest;
    const engine::RayHit wall = Physics::RayCast(from, Horizontal(direction), reach, engine::WallLayers);
    return wall ? wall.point : from + direction.Normalized() * reach;
}

// With physics the direction is used as it is. Otherwise it only becomes a new target, which a
// running search takes up at the next Replan.
void RoleMotion::SetCurrentMoveDirection(Vec3 direction) {
    if (now.usePhysicsMove)
        now.currentMoveDirction = Horizontal(direction).Normalized();
    else
        SetPathTargetPoint(ReachableAhead(direction));
}

void RoleMotion::StartDirectionMove(Vec3 direction) {
    // This has to be set before StartPath, which passes it on to the search.
    now.isDirectionMove = true;
    now.dirctionMoveEnd = false;
    if (now.usePhysicsMove) {
        SetCurrentMoveDirection(direction);
        now.currentMotionType = Motion_Type::Direction;
    } else {
        StartPath(ReachableAhead(direction));
        // StartPath sets the slower rate, so the quicker one must follow it.
        now.findRate = DirectionFindRate;
    }
}

void RoleMotion::StopDirectionMove() {
    now.isDirectionMove = false;
    if (now.usePhysicsMove)
        now.currentMoveDirction = {};
    else
        EndPath();
    now.dirctionMoveEnd = true;
}

void RoleMotion::StopMove() {
    if (!now.usePhysicsMove) {
        SetCurrentMoveDirection({});
        now.dirctionMoveEnd = true;
    }
    // A direction move without physics has the type Path, given by BeginPath, and is therefore
    // ended by the second check.
    if (now.currentMotionType == Motion_Type::Direction) StopDirectionMove();
    if (now.currentMotionType == Motion_Type::Path) EndPath();
}

// Paths.

void RoleMotion::BeginPath(bool flee) {
    ReturnFinder();
    path.clear();
    now.currentMotionType = Motion_Type::Path;
    now.currentMoveDirction = now.desireSpeed = {};
    now.pathTimeCount = 0;
    // Set before there is any result; KeepFinder takes it back when no search could be started.
    now.pathing = true;
    now.reachTarget = false;
    now.isFlee = flee;
    now.jam = {};
}

void RoleMotion::StartPath(Vec3 target) {
    BeginPath(false);
    now.findRate = PathFindRate;
    now.pathTarget = target;
    // A path that begins in the frame in which another has ended goes on without a stop.
    if (!base::Approximately(Time::Now(), now.endPathTime)) now.moveDeltaTime = 0;
    const Vec3 from = _Role->Position(), straight = Horizontal(target - from).Normalized();
    if (!now.useFinding) {
        path = {from, target};
        // Point 0 is where the role stands, so it heads for point 1.
        now.currentPathIndex = 1;
        now.currentMoveDirction = straight;
    } else if (Client::PathFinder* grid = trans ? WalkGrid() : nullptr) {
        grid->Seek(0, from, target, {this, &RoleMotion::FinishPath});
    } else {
        KeepFinder(trans ? Man::PointFinderMng()->StartFind(from, target, {this, &RoleMotion::FinishPath},
                                                            !now.isDirectionMove)
                         : nullptr);
        if (pathFinder) now.currentMoveDirction = straight;
    }
}

void RoleMotion::StartFleePath(Vec3 avoidPos, float fleLength) {
    BeginPath(true);
    KeepFinder(
        Man::PointFinderMng()->StartFlee(_Role->Position(), avoidPos, fleLength, {this, &RoleMotion::FinishPath}));
}

void RoleMotion::KeepFinder(Finder* finder) {
    pathFinder = finder;
    if (finder) {
        // The finder has to outlive its search because Replan uses it again; ReturnFinder gives it
        // back.
        finder->autoDestroy = false;
        finder->carrier = CarrierOf(*_Role);
    }
    // Without a finder the move is over at once and counts as arrived, so that nobody waits for a
    // path that won't come.
    now.pathing = finder != nullptr;
    now.reachTarget = !finder;
}

void RoleMotion::ReturnFinder() {
    if (Finder* finder = std::exchange(pathFinder, nullptr).Get()) Man::PointFinderMng()->DestroyPathFinder(finder);
}

void RoleMotion::SetPathTargetPoint(Vec3 targetPoint) {
    now.pathTarget = targetPoint;
    now.reachTarget = false;
}

void RoleMotion::FinishPath(const std::vector<Vec3>& pathPoints, float, const base::Variant&) {
    // The graph's paths begin with the start; those of the walk grid may be a single point.
    const std::size_t first = WalkGrid() ? 0 : 1;
    // A result without any point to walk to is dropped, and the role continues on the path it has.
    if (pathPoints.size() <= first) return;
    // Only a first path starts from a standstill. One that replaces another in the middle of the
    // walk keeps the step time.
    if (path.empty()) now.moveDeltaTime = 0;
    path = pathPoints;
    now.reachTarget = false;
    now.currentPathIndex = first;
}

void RoleMotion::Replan() {
    // A flight keeps the path it was given. The time is added up inside the condition, so it only
    // runs for moves that can be planned again.
    if (now.isFlee || !now.useFinding || (now.pathTimeCount += Time::Delta()) < now.findRate) return;
    now.pathTimeCount = 0;
    if (!pathFinder) return;
    pathFinder->AbortFind();
    // The role may have stepped on or off a raft since the last search.
    pathFinder->carrier = CarrierOf(*_Role);
    pathFinder->StartFind(_Role->Position(), now.pathTarget, {this, &RoleMotion::FinishPath});
}

/// A flight isn't planned anew, so a raft has to take its way along.
void RoleMotion::CarryFlight() {
    // The points are shifted only if the carrier is the same as in the last update; in the first
    // one its place is merely noted. When the raft then drifts from 3 to 3.2, each point moves by
    // 0.2.
    const auto before = std::exchange(now.carrier, now.isFlee ? CarrierOf(*_Role) : nullptr);
    if (!now.carrier) return;
    const Vec3 place = now.carrier->Position(), way = place - std::exchange(now.carrierPlace, place);
    if (before == now.carrier)
        for (Vec3& point : path) point += way;
}

/// Whether he would run overboard there by his own will. A command, or a story, may lead him there.
bool RoleMotion::IsAtEdge(Vec3 heading) const {
    constexpr float LeastLook = 0.5f;
    const AiStateMachine& will = _Role->AI().StateMachine();
    const bool isOwnWill = _Role->AI().IsRunningScript() && !will.Empty() && !will.CurrentState()->IsDefaultState();
    const engine::Node* carrier = isOwnWill || now.isFlee ? CarrierOf(*_Role) : nullptr;
    if (!carrier) return false;
    // The index must lie within the path here, so FollowPath asks only while a waypoint is left.
    const Vec3 goal = path[now.currentPathIndex], feet = GetFeetPos();
    // Looks half a unit ahead, or a whole frame's step if that is longer, but not past the
    // waypoint: with a step of 0.1 and the waypoint 0.3 away it looks 0.3 ahead.
    const float look = std::min(std::max(RealMoveSpeed() * Time::Delta(), LeastLook), Horizontal(goal - feet).Length());
    return LeadsOverEdge(*carrier, feet, heading.Normalized() * look, goal);
}

void RoleMotion::FollowPath() {
    if (now.reachTarget) return;
    CarryFlight();
    // This is a function because the position and the index both change further down, and the
    // heading must be taken from the new ones.
    const auto wayAhead = [this] {
        return now.currentPathIndex < path.size() ? Horizontal(path[now.currentPathIndex] - _Role->Position()) : Vec3();
    };
    const float speed = RealMoveSpeed();
    if (now.currentPathIndex < path.size()) {
        now.moveDeltaTime = Time::Delta();
        if (IsAtEdge(wayAhead())) {
            now.currentMoveDirction = {};
            // A role that walks by its own will waits at the edge and keeps its path, while a
            // flight ends there.
            if (!now.isFlee) return;
            now.reachTarget = true;
            return path.clear();
        }
        // A waypoint within reach of this frame is met exactly instead of being overrun: at a
        // speed of 5 and 0.02 seconds that is one within 0.1.
        if (const Vec3 way = wayAhead(); way.Length() <= speed * now.moveDeltaTime) {
            now.moveDeltaTime = 0;
            Move(way);
            if (++now.currentPathIndex >= path.size()) {
                now.reachTarget = true;
                return path.clear();
            }
        }
    }
    const Vec3 heading = wayAhead().Normalized();
    // With avoidance the wanted velocity is only a wish in desireSpeed, and the direction really
    // taken comes from calculatedSpeed.
    if (now.enableAvoid) now.desireSpeed = heading * speed;
    now.currentMoveDirction = now.enableAvoid && !path.empty() ? now.calculatedSpeed.Normalized() : heading;
    if (!now.enableAvoid || path.empty()) return;
    // Where the way past others leads overboard, he goes through them, too.
    if (!now.jam.GoesThrough(*this, now.currentPathIndex, heading, now.pathTarget) && !IsAtEdge(now.calculatedSpeed))
        return;
    PassOthers();
    LeaveBy(heading);
    // Replaces the direction from the avoidance that was set above, so the role goes straight on
    // through the others.
    now.currentMoveDirction = heading;
}

void RoleMotion::EndPath() {
    // A call without a running path changes nothing, so endPathTime keeps the moment of the real
    // end.
    if (!std::exchange(now.pathing, false)) return;
    ReturnFinder();
    path.clear();
    now.desireSpeed = now.currentMoveDirction = {};
    now.reachTarget = true;
    // StartPath compares this with the current time to join two paths within one frame.
    now.endPathTime = Time::Now();
}

// Pushes, flights and root motion.

void RoleMotion::AddForceSpeed(Vec3 force) {
    now.currentForceSpeed += force;
    // The damping follows the sum of the pushes: (3, 0, 0) and (0, 0, 4) together are damped along
    // (0.6, 0, 0.8).
    now.lastForceDirection = now.currentForceSpeed.Normalized();
}

void RoleMotion::AddFlyForceSpeed(Vec3 speed, float gravity, float airDamp, float goalHeight) {
    // Whoever is struck in the air still has to come down.
    now.flightBottom = std::min(IsFly() ? now.flightBottom : GetFeetPos().y, goalHeight);
    // The state may change only after flightBottom is set, which depends on whether the role was
    // flying already. Struck at a height of 6 after taking off from 2, it keeps 2 as its bottom.
    now.currentState = Motion_state::Fly;
    now.isThrown = _Role->GetStateValue(RoleStateValue::Under_Hit_Control);
    ClearSpeedForce();
    flyMove->Reset();
    flyMove->SetForce(speed);
    flyMove->AirDamp = airDamp;
    // A gravity of 0 asks for the usual one, so a flight without any needs ResetGravity
    // afterwards.
    flyMove->Gravity = gravity != 0 ? gravity : PhysicsValue::ROLE_HIT_FLY_GRAVITY;
}

bool RoleMotion::EndFlightOverNothing() {
    const Vec3 feet = GetFeetPos();
    // The flight ends only below its bottom and with no fixed ground underneath. The role is then
    // moved back up: by 0.6 with its feet at 1.4 and the bottom at 2.
    if (feet.y >= now.flightBottom || Physics::RayCast(feet + Vec3::Up * PinLift, -Vec3::Up, GroundRayLength,
                                                       engine::FixedLayers, Physics::Triggers::Ignore))
        return false;
    Move(Vec3::Up * (now.flightBottom - feet.y));
    return true;
}

void RoleMotion::ResetGravity(float gravity) { flyMove->Gravity = gravity; }
void RoleMotion::Halt() {
    ClearSpeedForce();
    if (IsFly()) now.currentState = Motion_state::Stay;
}
// Being in Move is enough, as the next update then runs MoveOnGround, which closes the gap to the
// ground.
void RoleMotion::ComeDown() {
    if (!IsFly()) now.currentState = Motion_state::Move;
}
void RoleMotion::StepDown() {
    constexpr float Step = 1;
    const float height = GetFeetPos().y - GetMapHeight();
    // Only a drop of less than one unit is taken in this way; a higher one is left as it is.
    if (now.useGravity && !IsFly() && height > 0 && height < Step) Move(Vec3::Up * -height);
}
Vec3 RoleMotion::FlySpeed() const { return flyMove->Force; }
bool RoleMotion::IsFalling() const { return FlySpeed().y < 0; }

void RoleMotion::EnableAnimationMotion(bool enable, bool enableY, float motionScale) {
    now.enableDelta = enable;
    now.animationMoveUseY = enableY;
    now.currentAnimationMotionScale = motionScale;
    // A movement left from the clip before would otherwise be walked in the next update. The
    // callback goes as well, so it has to be set after this call.
    now.currentDelta = {};
    OnBeforeDeltaMove = nullptr;
    ApplyRootMotionSwitch();
}

void RoleMotion::ApplyRootMotionSwitch() {
    if (!animatorMove) return;
    // The component is enabled in both cases, and the two flags below decide whether root motion
    // has an effect.
    animatorMove->SetEnabled(true);
    animatorMove->enableMove = now.enableDelta;
    if (animatorMove->animator) animatorMove->animator->applyRootMotion = now.enableDelta;
}

void RoleMotion::SetDelta(Vec3 delta) {
    // The scale is applied before the callback, which therefore sees the final size. The result
    // replaces the last one and isn't added to it.
    delta *= now.currentAnimationMotionScale;
    now.currentDelta = OnBeforeDeltaMove.IsLive() ? OnBeforeDeltaMove(delta) : delta;
}

// For the steering.

void RoleMotion::SetEnableAvoid(bool enable) {
    now.enableAvoid = enable;
    // FollowPath fills this only while avoidance is on, so an old wish would otherwise stay when
    // it is switched off.
    now.desireSpeed = {};
}

float RoleMotion::GetRadius() const { return _Role->Body().RoleRaduis(); }
float RoleMotion::GetHeight() const { return _Role->Body().BodyHeight(); }
bool RoleMotion::Available() const { return !_Role->IsDead(); }

bool RoleMotion::IsIgnore(const Common::ISteerObject& target) const {
    // The test for the exact class is what makes the cast valid. Roles that aren't friendly are
    // ignored, while objects of other classes are not.
    return typeid(target) == typeid(RoleMotion) && !_Role->IsFriendly(static_cast<const RoleMotion&>(target).GetRole());
}
