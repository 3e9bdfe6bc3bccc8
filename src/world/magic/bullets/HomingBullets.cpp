/*
 * Steers bullets to a target or a point and ends each with one hit, explosion or report. Spwan
 * clears the last flight, SetTarget names the goal, OnBorn makes the body, and StartHoming hands
 * body and goal to the mover, so the goal must be set before it. OnUpdate drives the mover, which
 * calls OnHitTarget on arrival. Two kinds fly differently first, straight ahead or falling, and
 * hold the homing back until that is done.
 */
#include "world/magic/bullets/HomingBullets.h"

#include "base/Random.h"
#include "common/nodes/TransformObject.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/Character.h"
#include "world/body/RoleBody.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/Role.h"

void MagicHomingBullet::Spwan() {
    MagicProjectile::Spwan();
    SetTarget(nullptr, {});
    move.reset();
}

void MagicHomingBullet::StartHoming(engine::Node& body, float speed, float addSpeed, float rotateScale) {
    move.emplace().SetValue(&body, _target, _targetPoint, speed, addSpeed, rotateScale, 0);
    move->OnHitTarget = {this, &MagicHomingBullet::OnHitTarget};
}

void MagicHomingBullet::OnUpdate() {
    // The mover works on the body's node, so it rests when there is none.
    if (move && BulletTrans()) move->Update();
}

void MagicHomingBullet::Strike(ITargetable* target, int effectID, int soundID) {
    const bool isValid = IsValidTarget(target);
    // Both places are taken before the harm, which can't change them any more. Without a valid
    // target the burst comes where the mover was heading.
    const Vec3 pos = Position(), burst = isValid ? CentreOf(*target) : move->CurrentTargetPos();
    if (isValid) {
        const TargetList targets{target};
        Harm(targets);
        HandleTarget(targets, pos);
    }
    MagicEffect::Play(effectID, burst);
    MagicEffect::PlaySound(soundID, burst);
    DoShake(0, pos);
    Destroy();
}

void MagicTraceBullet::OnBorn() {
    if (engine::Node* body = Fire(_data->fireEffectID, _data->fireSoundID, _data->bulletEffectID))
        StartHoming(*body, _data->speed, _data->addSpeed, _data->angleRotateScale);
}

// Who was aimed at doesn't matter here: the blast looks for its victims round the place of
// arrival.
void MagicTraceExplodeBullet::OnHitTarget(ITargetable*) {
    const Vec3 pos = Position();
    ExplodeAmong(pos, _data->explodeRadius);
    MagicEffect::Play(_data->explodeEffectID, pos);
    MagicEffect::PlaySound(_data->explodeSoundID, pos);
    DoShake(0, pos);
    Destroy();
}

void MagicTraceObject::LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) {
    WithRow::LoadConfigFromObject(row);
    // The row sets the hit point and the straight length anew, so SetHitPos and SetValue only
    // count after loading.
    mHitPos = CHILD_EFFECT_POINT::TOP;
    mMoveForwardLength = _data->linearMotionDis;
    mMoveForward.reset();
}

void MagicTraceObject::OnBorn() {
    engine::Node* body = Fire(_data->fireEffectID, _data->fireSoundID, _data->objectEffectID);
    if (body && mMoveForwardLength > 0)
        mMoveForward.emplace().SetValue(body, _data->speed, _data->addSpeed, mMoveForwardLength);
    else
        SetMoveToTarget();
}

void MagicTraceObject::SetMoveToTarget() {
    // Ends the straight flight, also when called before its full length, so that two movers never
    // push one body. Homing starts from the row's speed again, whatever addSpeed had made of it.
    mMoveForward.reset();
    if (!BulletTrans()) return;
    StartHoming(*BulletTrans(), _data->speed, _data->addSpeed, _data->angleRotateScale);
    Role* role = _target ? _target->OwnerRole() : nullptr;
    // Otherwise the mover keeps the goal that StartHoming gave it.
    if (!role || mHitPos == CHILD_EFFECT_POINT::TOP) return;
    move->SetTargetTrans(&role->Body().GetEffectTransObj(mHitPos));
    move->SetIgnoreY(false);
    move->SetTargetRadius(1);
}

void MagicTraceObject::OnUpdate() {
    if (mMoveForward && BulletTrans()) {
        mMoveForward->Update();
        // Switching before the base update gives the homing its first step in this same frame.
        if (mMoveForward->IsFinished()) SetMoveToTarget();
    }
    WithRow::OnUpdate();
}

void MagicRuneEnergy::SetCharacter(Client::Character* character, Vec3 targetPoint) {
    // The role must go, since AimAtChest and the report would prefer it to the character.
    SetTarget(nullptr, targetPoint);
    m_Character = character;
}

void MagicRuneEnergy::Spwan() {
    WithRow::Spwan();
    m_Character = nullptr;
}

void MagicRuneEnergy::OnBorn() {
    constexpr float Gravity = 20, LowestArc = 2, HighestArc = 3;
    isDropping = true;
    touchGrounPos = PD().GetVector3("groundPos", {});
    if (!bullet.Creat(_data->ballEffect, bornPos, bornAngle)) return;
    const float height = base::Random::Range(LowestArc, HighestArc);
    castToGround.Reset();
    castToGround.SetValue({this, &MagicRuneEnergy::Move},
                          MoveFunction::CalculateJumpFoceBetweenPoints(height, Gravity, 0, bornPos, touchGrounPos),
                          true);
    // Must equal the gravity from which the jump was worked out, or the arc misses touchGrounPos.
    castToGround.Gravity = Gravity;
    castToGround.AirDamp = 0;
    // Ready from the start but idle: OnUpdate returns before the base update while the ball is
    // falling.
    StartHoming(*BulletTrans(), _data->moveSpeed, _data->addSpeed, _data->rotateScale);
    move->IgnoretargetRadius = true;
    AimAtChest();
}

// Tries the role's chest, then the character's, then the character's TOP point. With neither role
// nor avatar the mover keeps to _targetPoint.
void MagicRuneEnergy::AimAtChest() {
    if (Role* role = _target ? _target->OwnerRole() : nullptr)
        return move->SetTargetTrans(&role->Body().GetEffectTransObj(CHILD_EFFECT_POINT::CHEST));
    auto* avatar = m_Character ? m_Character->GetAvatar() : nullptr;
    if (!avatar) return;
    Common::ITransformObject* chest = avatar->Bone().GetEffectTrans(CHILD_EFFECT_POINT::CHEST);
    move->SetTargetTrans(chest ? chest : avatar->Bone().GetEffectTrans(CHILD_EFFECT_POINT::TOP));
}

void MagicRuneEnergy::Move(Vec3 delta) { engine::Translate(*BulletTrans(), delta); }

void MagicRuneEnergy::OnUpdate() {
    engine::Node* ball = BulletTrans();
    // When no ball could be made, OnBorn has set up no movers, and it ends here without a report.
    if (!ball) return Destroy();
    if (isDropping) {
        castToGround.Update();
        if (ball->Position().y > touchGrounPos.y) return;
        isDropping = false;
        // It bounces off towards its collector as steeply as it came down.
        const float rise = 90 - Angle(-Vec3::Up, castToGround.CurrentMoveDirection());
        // Falling 30 degrees off the vertical gives a rise of 60, and a fall straight down gives
        // 90. The turn to the collector is level, so his height doesn't alter the angle.
        ball->SetRotation(base::Quat::Look(Horizontal(_targetPoint - ball->Position())) *
                          base::Quat::Euler(-rise, 0, 0));
    }
    WithRow::OnUpdate();
}

void MagicRuneEnergy::OnHitTarget(ITargetable*) {
    const Vec3 pos = Position();
    // If the collector is gone by now, nothing is reported, but the effect still plays.
    if (_target || m_Character) HandleTarget({_target}, pos);
    MagicEffect::Play(_data->reachTargetEffect, pos, engine::RandomRotation().EulerAngles());
    Destroy();
}
