/*
 * Moves projectiles and thrown bodies, and turns nodes, one frame's share at a time. The throw,
 * the homing flight and the arc work out a delta and pass it to Move, while the two Bezier kinds
 * add up a time or a length and look the position up on their path. The arc and the curves take
 * the end point itself once that sum is used up, so rounding leaves no gap.
 */
#include "world/actions/CastMoves.h"

#include "common/geometry/VexaMathExpand.h"
#include "common/nodes/TransformObject.h"
#include "world/targeting/ITargetable.h"

using base::Quat;
using base::Vec3;

namespace {

/// The share of what is left that a step covers; all of it where nothing is left.
float Share(float step, float left) {
    // With nothing left, a step of 0.2 gives 0.2 / 0.2 = 1, and a step of 0 gives 0 without a
    // division. An overshooting step gives more than 1: 0.5 with 0.25 left is 2.
    if (left <= 0) left = step;
    return left <= 0 ? 0 : step / left;
}
} // namespace

void CastMove::SetValue(base::Delegate<void(Vec3)> move, Vec3 force, bool useGravity) {
    CustomMove = std::move(move);
    UseGravity = useGravity;
    SetForce(force);
}

void CastMove::Step(float seconds) {
    const Vec3 startDirection = Horizontal(OrignForce);
    Force -= (startDirection.Normalized() * AirDamp + Vec3::Up * (UseGravity ? Gravity : 0)) * seconds;
    // Damping pulls against the starting direction, so it would in time drive the throw backwards.
    // A start of 10 with AirDamp 5 is used up after 2 seconds; from then on the horizontal part is
    // cleared and only the vertical part goes on.
    if (Dot(Force, startDirection) < 0) Force = {0, Force.y, 0};
    Move(Force * seconds);
}

void CastMove::FixedUpdate() {
    if (enable && !isFinished) Step(FixedDeltaTime());
}

void CastMove::Reset() {
    MoveLogic::Reset();
    Force = OrignForce;
}

void CastMoveToTarget::SetValue(base::Ref<engine::Node> moveTrans, base::Ref<ITargetable> target, Vec3 targetPos,
                                float speed, float addSpeed, float rotateScale, float maxPathLength) {
    // Must come first: it drops the target and sets the turning factor to 1, which would undo the
    // assignments below.
    Reset();
    _moveTrans = moveTrans;
    _target = target;
    _targetPos = targetPos;
    _speed = speed;
    _addSpeed = addSpeed;
    _rotateScale = rotateScale;
    mMaxPathLength = maxPathLength;
    rotateProgress = rotateScale >= InstantTurn ? 1 : 0;
    targetRadius = 0;
    if (!target || target->IsDead()) return;
    targetRadius = target->GetTargetRadius();
    targetTrans = target->GetTargetTrans();
    _targetPos = GetTargetPos();
}

Vec3 CastMoveToTarget::GetTargetPos() const {
    const engine::Node* followed = targetTrans ? targetTrans->GetTrans() : nullptr;
    return followed ? followed->Position() : _targetPos;
}

void CastMoveToTarget::Reset() {
    MoveLogic::Reset();
    _rotateScale = 1;
    rotateProgress = mPathLength = 0;
    moveEnd = false;
    _target = nullptr;
    targetTrans = nullptr;
}

void CastMoveToTarget::OnMove() {
    // Tested before the node, so a hit is still reported if the node has gone since it arrived.
    if (moveEnd) {
        OnHitTarget(_target.Get());
        isFinished = true;
        return;
    }
    if (!_moveTrans) return;
    // Stored in each frame, so that a flight whose followed node disappears goes on to the last
    // place it was seen.
    _targetPos = GetTargetPos();
    // Compared before the step, so the path can pass the limit by part of a step: with a limit of
    // 10, a flight at 9.5 still takes its step of 1.
    if (mMaxPathLength == 0 || mPathLength < mMaxPathLength) return Fly(*_moveTrans);
    OnMaxPath();
    isFinished = true;
}

void CastMoveToTarget::Fly(engine::Node& node) {
    const Vec3 toGoal = _targetPos - node.Position();
    const float distance = toGoal.Length();
    moveEnd = distance <= targetRadius;
    if (moveEnd) return;

    const float edge = IgnoretargetRadius ? 0 : targetRadius;
    const Quat look = Quat::Look(toGoal, node.Up());
    float step = std::abs(_speed * DeltaTime());
    // Uses the share worked out in the frame before. With a step of 1, 4 left to go and a factor
    // of 2, the next frame makes half of the turn.
    node.SetRotation(Lerp(node.Rotation(), look, rotateProgress));
    const float way = _IgnoreY ? Horizontal(toGoal).Length() : distance;
    rotateProgress = _rotateScale >= InstantTurn ? 1 : Share(step, way - edge) * _rotateScale;
    progress = Share(step, distance - edge);
    // The step would reach or pass the edge. With a step of 3 and 2 left, the node faces the goal
    // exactly and moves only 2.
    if (progress >= 1) {
        node.SetRotation(look);
        step = distance - edge;
        moveEnd = true;
    }
    mPathLength += step;
    _speed += _addSpeed * DeltaTime();
    Move(node.Forward() * step);
}

void CastMoveToTarget::DeltaMove(Vec3 delta) {
    if (_moveTrans) _moveTrans->SetPosition(_moveTrans->Position() + delta);
}

CastGravityMove::CastGravityMove(base::Ref<engine::Node> trans, Vec3 startPos, Vec3 endPos, float horizontalSpeed,
                                 float gravity)
    : mTransform(trans), mStartPos(startPos), mEndPos(endPos), mGravity(gravity) {
    trans->SetPosition(startPos);
    const Vec3 way = Horizontal(endPos - startPos);
    if (!(horizontalSpeed > 0) || way == Vec3::Zero) return;
    mTotalTime = way.Length() / horizontalSpeed;
    velocity_ = way.Normalized() * horizontalSpeed;
    // Solves the fall for the time the ground way takes. For 10 at speed 5, gravity 10 and a start
    // 4 above the end, that is 2 seconds and 2 * 10 / 2 - 4 / 2 = 8 upwards.
    velocity_.y = mTotalTime * gravity / 2 - (startPos.y - endPos.y) / mTotalTime;
}

void CastGravityMove::OnMove() {
    const float seconds = DeltaTime();
    mCountTime += seconds;
    isFinished = mCountTime >= mTotalTime;
    if (mTotalTime == 0) return Move(mEndPos - mStartPos);
    const Vec3 before = velocity_;
    velocity_.y -= mGravity * seconds;
    // The mean of the old and new velocity is exact under constant gravity, so the arc doesn't
    // depend on the frame rate.
    Move((before + velocity_) * (seconds / 2));
}

void CastGravityMove::DeltaMove(Vec3 delta) {
    if (mTransform) mTransform->SetPosition(isFinished ? mEndPos : mTransform->Position() + delta);
}

void Bezier3Move::SetValue(Vec3 start, Vec3 middle, Vec3 end, float speed) {
    points_ = {start, middle, end};
    costTime = speed > 0 ? VexaMathExpand::PathLength(points_) / speed : 0;
    Reset();
}

void Bezier3Move::Update() {
    if (isFinished) return;
    timeCount += DeltaTime();
    // A cost of 0 finishes here at once, which also keeps it out of the division below.
    isFinished = timeCount >= costTime;
    if (trans) trans->SetPosition(VexaMathExpand::PointOnPath(points_, isFinished ? 1 : timeCount / costTime));
}

void Bezier3Move::Reset() {
    TimeActionBase::Reset();
    timeCount = 0;
}

void BezierCastMoveToTarget::SetValue(Vec3 startPoint, Vec3 targetPoint, base::Ref<ITargetable> target,
                                      float heighScale, float middleProgress, float speed, float addSpeed) {
    _startPoint = startPoint;
    _targetPoint = targetPoint;
    targetTrans = target ? target->GetTargetTrans() : nullptr;
    _heighScale = heighScale;
    _middleProgress = middleProgress;
    _speed = speed;
    _addSpeed = addSpeed;
    Reset();
}

void BezierCastMoveToTarget::Update() {
    if (isFinished) return;
    // The path is rebuilt towards the goal's present place in each frame, while the length already
    // covered is kept.
    const Vec3 goal = targetTrans ? targetTrans->Position() : _targetPoint, way = goal - _startPoint;
    const Vec3 path[] = {_startPoint, _startPoint + way * _middleProgress + Vec3::Up * (way.Length() * _heighScale),
                         goal};
    currentSpeed += _addSpeed * DeltaTime();
    // A negative _addSpeed can turn the speed round; the clamp stops the way back at the start.
    currentMoveLength = std::max(currentMoveLength + currentSpeed * DeltaTime(), 0.0f);
    const float length = VexaMathExpand::PathLength(path);
    isFinished = currentMoveLength >= length;
    currentPos_ = VexaMathExpand::PointOnPath(path, isFinished ? 1 : currentMoveLength / length);
}

void BezierCastMoveToTarget::Reset() {
    TimeActionBase::Reset();
    currentMoveLength = 0;
    currentSpeed = _speed;
    currentPos_ = _startPoint;
}

void SimpRotateToward::Update() {
    if (!IsEffective() || isFinished) return;
    // Flattens the field itself, so the height that the owner set is gone after this.
    if (frozenToY) dirction.y = 0;
    const Quat targetRotation = Quat::Look(dirction);
    isFinished = trans->Rotation() == targetRotation;
    trans->SetRotation(RotateTowards(trans->Rotation(), targetRotation, rotateSpeed * DeltaTime()));
}
