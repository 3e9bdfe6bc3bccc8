/*
 * Runs movement in different phases of the frame: MoveObject updates a list of timed moves in each
 * frame, Parabola integrates its own arc in fixed steps, and LateMove makes one controller move
 * late in the frame. MoveObject's throws first solve a launch velocity, then build the move that
 * flies it and pass it to AddMove. A Parabola stays still until StartParabola, which derives the
 * speed from the values of SetParams, so these must be set before.
 */
#include "world/motion/Movers.h"

#include "engine/core/NodeMoves.h"
#include "engine/physics/CharacterController.h"
#include "logic/support/Debug.h"
#include "world/actions/CastMoves.h"
#include "world/motion/PhysicsMoves.h"

using base::Vec3;

void MoveObject::AddMove(std::shared_ptr<TimeActionBase> move, CallBack endCall) {
    // A move added later gets the pace that SetLocalTimeScale gave the others.
    base::Deref(move).SetLocalTimeScale(localTimeScale);
    moveActions.push_back({std::move(move), std::move(endCall)});
}

void MoveObject::AddBezier3MoveMove(Vec3 start, Vec3 middle, Vec3 end, float speed) {
    auto move = std::make_shared<Bezier3Move>();
    move->trans = GetNode();
    move->SetValue(start, middle, end, speed);
    AddMove(std::move(move));
}

void MoveObject::AddRigidbodyCastMoveByHeight(Vec3 start, Vec3 end, float height, float gravity) {
    AddThrow(MoveFunction::CalculateJumpFoceBetweenPoints(height, gravity, 0, start, end), gravity);
}

void MoveObject::AddRigidbodyCastMoveAutoHeight(Vec3 start, Vec3 end, float heightValue, float gravity) {
    AddThrow(MoveFunction::CalculateJumpFoceBetweenPointsAutoHeight(heightValue, gravity, 0, start, end), gravity);
}

void MoveObject::AddThrow(Vec3 force, float gravity) {
    auto move = std::make_shared<RigidbodyCastMove>(*GetNode());
    move->SetValue(force, true);
    move->Gravity = gravity;
    // The callers solved for a damp of 0; another value here would make the throw miss its end.
    move->AirDamp = 0;
    AddMove(std::move(move));
}

void MoveObject::AddControllerPhyscisMove(Vec3 start, Vec3 end, float time, float gravity, float ariDamp,
                                          CallBack endCall) {
    auto move = std::make_shared<ControllerMovePhysics>(
        GetNode()->Get<engine::CharacterController>(),
        MoveFunction::CalculateJumpFoceBetweenPointsByTime(time, gravity, ariDamp, start, end), true);
    move->Gravity = gravity;
    move->AirDamp = ariDamp;
    AddMove(std::move(move), std::move(endCall));
}

void MoveObject::SetLocalTimeScale(float scale) {
    localTimeScale = scale;
    for (const Entry& entry : moveActions) entry.move->SetLocalTimeScale(scale);
}

// Callbacks may change the list during the walk. The entry is copied, then erased by identity
// before its callback runs, so the callback may add or clear moves. Unless others were removed,
// one added then lands behind the index and waits for the next frame.
void MoveObject::OnFrame() {
    for (std::size_t i = moveActions.size(); i-- > 0;) {
        if (i >= moveActions.size()) continue; // a callback has cleared them
        const Entry entry = moveActions[i];
        entry.move->Update();
        if (!entry.move->IsFinished()) continue;
        std::erase_if(moveActions, [&](const Entry& other) { return other.move == entry.move; });
        entry.finishCall();
    }
    // An empty list is enough, even if no move was ever added.
    if (moveActions.empty() && endDestroy) engine::Destroy(this);
}

Parabola* Parabola::CreateParabola(engine::Node* target, Vec3 startPos, Vec3 endPos) {
    if (!target) {
        ClientLogic::Debug::LogWarning("Parabola target is null!");
        return nullptr;
    }
    Parabola* parabola = target->Add<Parabola>();
    parabola->startPoint = startPos;
    parabola->endPoint = endPos;
    return parabola;
}

void Parabola::SetParams(float fTime, float gSpeed) {
    flyTime = fTime;
    gravitySpeed = gSpeed;
}

void Parabola::AddHandle(ParabolaHandle OnHandle, base::VariantList par) {
    onCallBack = std::move(OnHandle);
    pars = std::move(par);
}

void Parabola::StartParabola(bool autoDestroy) {
    isAutoDestroy = autoDestroy;
    GetNode()->SetPosition(flyTime > 0 ? startPoint : endPoint);
    // Solves end = start + speed * t + gravity * t² / 2: with the defaults of 3 s and -10, a level
    // flight starts upwards at 15.
    speed = flyTime > 0 ? (endPoint - startPoint) / flyTime - Vec3::Up * (0.5f * gravitySpeed * flyTime) : Vec3();
    dTime = 0;
    isFlying = true;
}

void Parabola::OnFixedStep() {
    constexpr float CloseEnough = 0.1f;
    if (!isFlying) return;
    const float step = engine::Time::FixedDelta();
    dTime += step;
    engine::TranslateSelf(*GetNode(), (speed + Vec3::Up * (gravitySpeed * dTime)) * step);
    // Lands near the end or once the time is over, whichever comes first; a flyTime of 0 or less
    // lands in the first step.
    if (Distance(GetNode()->Position(), endPoint) >= CloseEnough && dTime <= flyTime) return;
    // Cleared before the callback, so that the callback may start another flight.
    isFlying = false;
    onCallBack(*this, base::VariantList(pars));
    if (isAutoDestroy) engine::Destroy(GetNode());
}

void LateMove::OnLateFrame() {
    // Taken out even without a controller, so one SetDelta serves one frame at most.
    const Vec3 delta = std::exchange(_delta, {});
    if (delta != Vec3::Zero && controller) controller->Move(delta);
}
