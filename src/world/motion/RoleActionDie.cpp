/*
 * Plays out the death of a role, either as a clip followed by a short rest or as a thrown ragdoll.
 * RoleRagdollDie has no physics of its own: it forwards Active and Update to the
 * RoleActionRagdollFly of the same role and waits for that to finish. The fly collects its bodies
 * in Active, throws them in its first Update, and from then on moves the role along with the root
 * body.
 */
#include "world/motion/RoleActionDie.h"

#include "engine/core/Layers.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/roles/Role.h"

using base::Vec3;

void RoleActionRagdollFly::Init(Role& role) {
    RoleAction::Init(role);
    const RoleModelInfo* info = role.Body().BodyInfo();
    rootRigibody = info ? info->ragdollRoot : nullptr;
}

void RoleActionRagdollFly::Reset() {
    RoleAction::Reset();
    timeCount = 0;
}

void RoleActionRagdollFly::Active() {
    RoleAction::Active();
    RoleBody& body = _role->Body();
    _role->Animation().SetUpdate(false);
    _role->Animation().Stop();
    _role->Motion().SetUpdate(false);
    body.EnableRagdoll(true);
    body.EnableCollider(false);
    bodies_.clear();
    if (!body.BodyInfo()) return;
    for (const auto& bone : body.BodyInfo()->ragdollRigibodys) {
        if (!bone) continue;
        bone->GetNode()->SetLayer(static_cast<int>(engine::Layer::Ragdoll));
        bodies_.push_back({bone});
    }
    // The root may be missing from the bone list, but its mass has to count in Throw and its place
    // has to be kept in Follow.
    if (rootRigibody && std::ranges::find(bodies_, rootRigibody, &Part::body) == bodies_.end())
        bodies_.push_back({rootRigibody});
    // A body below another one in the node tree is carried along when the upper one is put back,
    // so Follow needs to place just the topmost ones.
    for (Part& part : bodies_)
        part.hangsOnAnother = std::ranges::any_of(
            bodies_, [&](const Part& other) { return part.body->GetNode()->IsBelow(other.body->GetNode()); });
}

/// No joint holds the bodies together: they fly as one because they are equally fast.
void RoleActionRagdollFly::Throw() {
    float mass = 0;
    for (const Part& part : bodies_)
        if (part.body) mass += part.body->Mass();
    // With Force 50 and a total mass of 10, a body of mass 2 gets 10 and one of mass 8 gets 40:
    // both accelerate by 5.
    for (const Part& part : bodies_)
        if (part.body) part.body->AddForce(Force * (part.body->Mass() / mass));
}

/// The role travels with its ragdoll, which hangs below it and must stay where it is.
void RoleActionRagdollFly::Follow(Vec3 position) {
    // All places are read before the role moves, because SetPosition shifts the nodes below it.
    for (Part& part : bodies_)
        if (part.body) part.place = part.body->Position();
    _role->SetPosition(position);
    for (const Part& part : bodies_)
        if (part.body && !part.hangsOnAnother) part.body->GetNode()->SetPosition(part.place);
}

void RoleActionRagdollFly::Update() {
    constexpr float stopSpeed = 0.00001f; // the squared way between two checks
    constexpr float checkTime = 0.2f, MostTime = 8, FreeSpin = 100000;
    if (!IsEffective() || isFinished) return;
    const Vec3 position = rootRigibody->Position();
    if (!std::exchange(isStarted, true)) {
        rootRigibody->SetMaxAngularVelocity(FreeSpin);
        Throw();
        starAddForceTime = Time();
        lastPos = position;
    }
    Follow(position);

    isFinished = Time() - starAddForceTime >= MostTime;
    if ((timeCount += DeltaTime()) < checkTime) return;
    timeCount = 0;
    // The root counts as resting when it has moved no more than about 0.003 units since the last
    // check. This only ever sets isFinished, so the time limit above stays in force.
    if ((position - std::exchange(lastPos, position)).SquaredLength() <= stopSpeed) isFinished = true;
}

void RoleActionDie::Reset() {
    RoleAction::Reset();
    timeCount = 0;
    state = STATE::ACT;
}

void RoleAnimationDie::Active() {
    RoleActionDie::Active();
    _role->Animation().PlayAnimation("die", 0, 1, false);
    _role->Motion().SetUpdate(false);
    _role->Body().EnableCollider(false);
}

void RoleAnimationDie::Update() {
    constexpr float StayTime = 2;
    if (!IsEffective() || isFinished) return;
    switch (state) {
    case STATE::ACT:
        if (_role->Animation().IsVEnding("die")) state = STATE::STAY;
        break;
    case STATE::STAY:
        if ((timeCount += DeltaTime()) > StayTime) state = STATE::END;
        break;
    case STATE::END:
        isFinished = true;
    }
}

void RoleRagdollDie::Init(Role& role) {
    RoleActionDie::Init(role);
    fly = &role.GetAction<RoleActionRagdollFly>();
}

void RoleRagdollDie::Active() {
    RoleActionDie::Active();
    // Count changes the shared number only when isCounted flips, so DeActive followed by the
    // destructor subtracts once.
    Count(true);
    fly->Active();
}

void RoleRagdollDie::Update() {
    if (!IsEffective() || isFinished) return;
    // END is set in one update and reported in the next, so the ragdoll is already off when the
    // action finishes.
    isFinished = state == STATE::END;
    if (isFinished) return;
    fly->Update();
    if (!fly->IsFinished()) return;
    _role->Body().EnableRagdoll(false);
    state = STATE::END;
}

void RoleRagdollDie::DeActive() {
    RoleActionDie::DeActive();
    Count(false);
}
