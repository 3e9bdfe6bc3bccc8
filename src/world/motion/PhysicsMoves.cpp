/*
 * Moves bodies by a velocity or along a line, one step per Update. In the two throws Brake wears
 * down Force, while OrignForce keeps the launch. The controller throw ends itself on the ground;
 * the rigid body throw doesn't set isFinished. TransMoveTarget interpolates between two points
 * over a time found beforehand, and DirectionMoveCheck undoes the last step that others made.
 */
#include "world/motion/PhysicsMoves.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/Rigidbody.h"

using base::Vec3;
using engine::CharacterController;

void BallisticAction::Brake(float damp) {
    Force -= (Horizontal(Force).Normalized() * damp + Vec3::Up * (UseGravity ? Gravity : 0)) * DeltaTime();
}

void ControllerMovePhysics::SetValue(base::Ref<CharacterController> controller, Vec3 force, bool useGravity) {
    Controller = controller;
    UseGravity = useGravity;
    SetForce(force);
}

bool ControllerMovePhysics::IsGrounded() const { return Controller && Controller->IsGrounded(); }

void ControllerMovePhysics::Update() {
    if (isFinished || !Controller) return;
    const int stops = Controller->Move(Force * DeltaTime());
    if (stops == CharacterController::Above && Force.y > 0) Force.y = -Force.y;
    if (!UseGravity && OrignForce == Vec3::Zero) return;
    // Read after the move, so a throw that doesn't leave the ground ends in its first frame.
    isFinished = IsGrounded();
    Brake(isFinished ? GroundDamp : AirDamp);
}

RigidbodyCastMove::RigidbodyCastMove(engine::Node& trans) : rigidBody(trans.GetOrAdd<engine::Rigidbody>()) {
    // Brake already applies Gravity; the body's own would add to it.
    rigidBody->SetUseGravity(false);
    rigidBody->SetKinematic(false);
}

void RigidbodyCastMove::SetValue(Vec3 force, bool useGravity) {
    UseGravity = useGravity;
    SetForce(force);
}

void RigidbodyCastMove::Update() {
    if (isFinished || !rigidBody) return;
    Brake(AirDamp);
    // Brake can overshoot a slow speed: 0.05 less 5 * 0.02 is -0.05, which would fly backwards, so
    // it becomes 0.
    if (Dot(Horizontal(Force), OrignForce) < 0) Force = {0, Force.y, 0};
    // The body moves only in a step of the physics; frames between two steps add up.
    if (std::exchange(pendingSince, FixedTime()) != FixedTime()) pending = {};
    pending += Force * DeltaTime();
    rigidBody->MovePosition(rigidBody->Position() + pending);
}

void TransMoveTarget::SetValue(base::Ref<engine::Node> transform, Vec3 targetPos, float speed) {
    trans = transform;
    SetPosAndSpeed(targetPos, speed);
}

void TransMoveTarget::SetPosAndSpeed(Vec3 targetPos, float speed) {
    if (trans) orignPos = trans->Position();
    TargetPos = targetPos;
    Speed = speed;
    // The time is 0 when already there, which avoids 0 / 0 at a speed of 0; 10 units at speed 5
    // take 2 s.
    costTime = orignPos == targetPos ? 0 : Distance(orignPos, targetPos) / speed;
    timeCount = 0;
}

// Keeps orignPos, so the slide repeats from its former start and not from where the node is.
void TransMoveTarget::Reset() {
    TransActionBase::Reset();
    timeCount = 0;
}

void TransMoveTarget::Update() {
    if (!IsEffective() || isFinished) return;
    timeCount += DeltaTime();
    const float share = costTime == 0 ? 1 : timeCount / costTime;
    isFinished = share >= 1;
    trans->SetPosition(isFinished ? TargetPos : Lerp(orignPos, TargetPos, share));
}

// Needs trans, and must run before the first Update, which measures from lastPosition.
void DirectionMoveCheck::Reset() {
    TimeActionBase::Reset();
    lastPosition = trans->Position();
    moveEnd = false;
}

void DirectionMoveCheck::Update() {
    constexpr float MaxStray = 0.5f; // degrees
    if (moveEnd) return;
    const Vec3 moved = trans->Position() - lastPosition;
    // At 0.02 s the limit is 0.0002, a way of about 0.014. Update belongs after the frame's
    // movement, or the node counts as stalled.
    const bool hasStalled = moved.SquaredLength() <= DeltaTime() * 0.01f;
    moveEnd = hasStalled || (EnableDirectionCheck && Angle(Horizontal(moved), moveDirection) >= MaxStray);
    if (moveEnd) trans->SetPosition(lastPosition);
    lastPosition = trans->Position();
}
