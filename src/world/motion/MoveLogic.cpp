/*
 * Moves scene nodes by small interchangeable logics. KemoMove updates them in each frame; Update
 * runs OnMove and then, once that has set isFinished, OnFinish. The forward flight and the chase
 * send their step through Move, where HandleDelta may change it and CustomMove may take it over.
 * The other three write to their node directly, so those two delegates have no effect on them.
 */
#include "world/motion/MoveLogic.h"

#include "common/nodes/TransformObject.h"
#include "world/targeting/ITargetable.h"

using base::Ref;
using base::Vec3;
using engine::Node;

void MoveLogic::Update() {
    if (!enable || isFinished) return;
    OnMove();
    if (isFinished) OnFinish();
}

void MoveLogic::ClearTempData() {
    CustomMove = nullptr;
    HandleDelta = nullptr;
    OnFinish = nullptr;
}

void MoveLogic::Move(Vec3 delta) {
    if (HandleDelta.IsLive()) delta = HandleDelta(delta);
    CustomMove ? CustomMove(delta) : DeltaMove(delta);
}

void MoveForwardMaxLength::SetValue(Ref<Node> moveTrans, Vec3 direction, float startSpeed, float addSpeed,
                                    float maxMoveLength) {
    _moveTrans = moveTrans;
    _addSpeed = addSpeed;
    mDirection = direction == Vec3::Zero ? moveTrans->Forward() : direction.Normalized();
    maxMoveVec = mDirection * maxMoveLength;
    currentMoveVec = {};
    currentSpeed = startSpeed;
}

void MoveForwardMaxLength::Reset() {
    MoveLogic::Reset();
    // SetValue sets the start speed, so a Reset after it would lose that.
    currentSpeed = 0;
    currentMoveVec = {};
    currentSpeedScale = 1;
}

// A negative step is counted with its sign turned, so the way back uses up the length too. With
// length 10, a steady speed of 20 and frames of 0.1 s each step is 2, and the fifth meets a rest
// of 2 and finishes.
void MoveForwardMaxLength::OnMove() {
    if (!_moveTrans) return;
    const float sign = currentSpeed < 0 ? -1.0f : 1.0f;
    const Vec3 rest = maxMoveVec - currentMoveVec;
    Vec3 step = mDirection * (DeltaTime() * currentSpeed * currentSpeedScale);
    if (step.SquaredLength() >= rest.SquaredLength()) {
        isFinished = true;
        step = rest * sign;
    }
    // Counts the step before HandleDelta sees it, so one that is shortened there still uses up its
    // full length.
    currentMoveVec += step * sign;
    currentSpeed += _addSpeed * DeltaTime();
    Move(step);
}

void FollowTargetMove::SetValue(Ref<Node> trans, float speed, float stopDistance) {
    moveTrans = trans;
    moveSpeed = speed;
    stopDis = stopDistance;
}

void FollowTargetMove::Reset() {
    MoveLogic::Reset();
    reachTarget = false;
}

void FollowTargetMove::OnMove() {
    const TransformObject* aim = target ? target->GetTargetTrans() : nullptr;
    if (!aim || !moveTrans) return;
    const Vec3 way = aim->Position() - moveTrans->Position();
    const float rest = way.Length() - stopDis, step = moveSpeed * DeltaTime();
    // Inside the stop distance rest is negative: the target counts as reached, and the node isn't
    // pushed back. Without ReachEnd the chase resumes when the target moves away.
    reachTarget = step >= rest;
    isFinished = reachTarget && ReachEnd;
    if (rest > 0) Move(way.Normalized() * std::min(step, rest));
}

void RotateMoveRoundTrans::SetValue(Ref<Node> move, Ref<Node> target, Vec3 rotateAxis, float rotate) {
    moveTrans = move;
    roundTrans = target;
    axis = rotateAxis;
    rotateSpeed = rotate;
}

void RotateMoveRoundTrans::OnMove() {
    if (moveTrans && roundTrans)
        engine::RotateAround(*moveTrans, roundTrans->Position(), axis, rotateSpeed * DeltaTime());
}

void SkyBattleCameraFollow::SetValue(Ref<Node> moveTrans, Ref<Node> targetTrans) {
    move = moveTrans;
    followTarget = targetTrans;
    startZ = Depth();
}

void SkyBattleCameraFollow::OnMove() {
    if (move && followTarget) engine::TranslateSelf(*move, Vec3::Forward * (Depth() - startZ));
}

void KeepFollow::SetValue(Ref<Node> moveTrans, Ref<Node> targetTrans) {
    move = moveTrans;
    followTarget = targetTrans;
    // Both nodes must exist here. Kept in the target's space, the place swings round when the
    // target turns.
    relativePos = followTarget->InverseTransformPoint(move->Position());
}

void KeepFollow::OnMove() {
    if (move && followTarget) move->SetPosition(followTarget->TransformPoint(relativePos));
}

void KemoMove::AddMove(std::shared_ptr<MoveLogic> move, CallBack onFinish) {
    // Wraps the OnFinish of this moment; one set later replaces the wrapper and with it this
    // callback.
    if (onFinish)
        base::Deref(move).OnFinish = [own = move->OnFinish, onFinish] {
            own();
            onFinish();
        };
    moveLst.push_back(std::move(move));
}

void KemoMove::OnFrame() {
    // The size is read anew in each round, so moves that a callback adds run in the same frame.
    // Finished ones go after the loop, which keeps the indices valid.
    for (std::size_t i = 0; i < moveLst.size(); ++i) {
        const std::shared_ptr<MoveLogic> move = moveLst[i]; // its callback may clear the list
        move->Update();
    }
    std::erase_if(moveLst, [](const auto& move) { return move->IsFinished(); });
}
