/*
 * Moves thrown magic objects along arcs and handles their landing or explosion. The shell computes
 * its place from the time since birth, the grenade steps a CastMove in fixed updates, and the
 * parabola lets a CastGravityMove carry it to EndPos. Contacts come back through the check that
 * AddCheck sets up, and each class decides in its hit handlers what they cause.
 */
#include "world/magic/bullets/ThrownBullets.h"

#include "base/Random.h"
#include "common/nodes/TransformObject.h"
#include "engine/physics/Physics.h"
#include "world/battle/AttCalculate.h"
#include "world/magic/bullets/MagicCollierCheck.h"
#include "world/motion/MoveFunction.h"

using base::Vec3;

void MagicCastExplode::OnBorn() {
    if (engine::Node* body = Fire(_data->fireEffectID, _data->fireSoundID, _data->bulletID))
        AddCheck(*body, false, _data->checkTarget, true, _data->radiusuCorrect);
    lastStep = bornPos;
}

Vec3 MagicCastExplode::ArcPoint() const {
    return CalculateAlgorithm::CalculatePao(Time() - bornTime, _data->moveSpeed, bornAngle, bornPos);
}

// The physics has to see the whole way, also where frames passed without a step.
void MagicCastExplode::OnFixedUpdate() {
    if (!BulletTrans()) return;
    // OnUpdate may have put the body further along the arc meanwhile. Here it goes back to the end
    // of the last physics step, and lastStep takes the new arc point, to which MovePosition then
    // moves it. With lastStep at 1 and the arc at 3, it is put at 1 and moved to 3.
    BulletTrans()->SetPosition(std::exchange(lastStep, ArcPoint()));
    check->rigidBodyCom->MovePosition(lastStep);
}

void MagicCastExplode::OnUpdate() {
    if (BulletTrans()) BulletTrans()->SetPosition(ArcPoint());
}

void MagicCastExplode::OnHitWall(Vec3 hitPos, Vec3 hitNormal) {
    Explode(hitPos, hitNormal, _data->explodeInGroundEffectID, _data->explodeSoundID, _data->explodeRange);
    Destroy();
}

void MagicCastExplode::OnHitEnterTarget(ITargetable& target, Vec3 hitPos, Vec3) {
    if (!IsValidTarget(&target)) {
        // It flies through him, from where he has stopped it.
        if (target.GetCollider()) engine::Physics::IgnoreCollision(check->colliderCom.Get(), target.GetCollider());
        lastStep = Position();
        return;
    }
    Explode(hitPos, {}, _data->explodeInAirEffectID, _data->explodeSoundID, _data->explodeRange);
    Destroy();
}

void MagicCastTimerExplode::Spwan() {
    WithRow::Spwan();
    force = explodePos = {};
    starWaitTime.reset();
}

void MagicCastTimerExplode::SetTarget(base::Ref<ITargetable> target, Vec3 targetPoint) {
    // A target with feet overrides the given point. The force is reckoned from bornPos, which has
    // to be set by now.
    if (target && target->GetFeetTrans()) targetPoint = target->Position();
    force = MoveFunction::CalculateJumpFoceBetweenPointsAutoHeight(_data->heightScale, _data->castGravity, 0, bornPos,
                                                                   targetPoint);
    move.SetForce(force);
}

void MagicCastTimerExplode::OnBorn() {
    // As a trigger: a solid one would stay stuck in the role that it was aimed at, and never land.
    if (engine::Node* body = Fire(_data->fireEffectID, _data->fireSoundID, _data->bulletID))
        AddCheck(*body, true, true, false, _data->radiusuCorrect);
    move.Reset();
    // Reset comes first; SetValue then brings in the force that SetTarget has stored, or zero if
    // there was none.
    move.SetValue({this, &MagicCastTimerExplode::Move}, force, true);
    move.Gravity = _data->castGravity;
    move.AirDamp = 0;
}

void MagicCastTimerExplode::OnFixedUpdate() {
    if (!starWaitTime) move.FixedUpdate();
}

void MagicCastTimerExplode::Move(Vec3 delta) {
    if (BulletTrans()) check->rigidBodyCom->MovePosition(Position() + delta);
}

void MagicCastTimerExplode::OnHitWall(Vec3 hitPos, Vec3) {
    constexpr float AboveGround = 0.2f;
    starWaitTime = Time();
    explodePos = Position();
    MagicEffect::Play(_data->warningEffect, hitPos + Vec3::Up * AboveGround);
}

void MagicCastTimerExplode::OnUpdate() {
    // Nothing happens before the landing. One at 12 s with a wait of 1.5 s explodes at 13.5 s, at
    // the place stored when it landed.
    if (!starWaitTime || Time() - *starWaitTime < _data->explodeWaitTime) return;
    Explode(explodePos, {}, _data->explodEffect, _data->explodeSoundID, _data->explodeRange);
    Destroy();
}

void MagicParabola::Spwan() {
    WithRow::Spwan();
    EndPos = {};
}

void MagicParabola::OnBorn() {
    constexpr float UsualGravity = 10;
    engine::Node* body = Fire(_data->fireEffectID, _data->fireSoundID, _data->bulletID);
    if (!body) return;
    AddCheck(*body, true, _data->hitWallDestroy, _data->hitTargetDestroy, _data->radiusuCorrect);
    const float gravity = _data->Gravity != 0 ? _data->Gravity : UsualGravity;
    // Range draws from half the gravity up to the whole, 5 to 10 for a row with 0, so throws of
    // the same row fly different arcs. EndPos is handed over here, so SetTarget has to come first.
    Move.emplace(body, bornPos, EndPos, _data->moveSpeed, base::Random::Range(gravity / 2, gravity));
}

void MagicParabola::OnUpdate() {
    if (!BulletTrans()) return;
    Move->Update();
    // Reaching the end doesn't explode it: only the two hit handlers do that, before they call
    // Arrive.
    if (Move->IsFinished()) Arrive(Move->EndPos());
}

void MagicParabola::OnHitWall(Vec3 hitPos, Vec3 hitNormal) {
    if (!_data->hitWallDestroy) return;
    Explode(hitPos, hitNormal, _data->explodeInGroundEffectID, _data->explodeSoundID, _data->explodeRange);
    Arrive(hitPos);
}

void MagicParabola::OnHitEnterTarget(ITargetable& target, Vec3 hitPos, Vec3) {
    if (!_data->hitTargetDestroy || !IsValidTarget(&target)) return;
    Explode(hitPos, {}, _data->explodeInAirEffectID, _data->explodeSoundID, _data->explodeRange);
    Arrive(hitPos);
}

void MagicParabola::Arrive(Vec3 pos) {
    HandleTarget({OwnerTarget()}, pos);
    Destroy();
}
