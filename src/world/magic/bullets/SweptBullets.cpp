/*
 * Flies bullets that sweep a sphere along each step and harm, report or explode at what it meets.
 * For the straight ones, Launch creates the body and prepares the sweep, OnBorn sets handlers and
 * starts it, and Fly uses up leftMoveVec frame by frame until moveEnd is set. The returning bullet
 * hands its two legs to a KemoMove instead, and each step comes back through OnMoveCheck.
 */
#include "world/magic/bullets/SweptBullets.h"

#include "engine/core/Layers.h"
#include "media/effects/EffectObject.h"
#include "world/roles/FightTools.h"

using base::Vec3;

void MagicSweptBullet::Spwan() {
    WithRow::Spwan();
    moveDirection = leftMoveVec = {};
    moveEnd = false;
    enbaleMotion = true;
}

void MagicSweptBullet::SetBulletPos(Vec3 position) {
    if (engine::Node* body = BulletTrans()) body->SetPosition(position);
}

void MagicSweptBullet::Launch(float reach) {
    check.SetData(Fire(_data->fireEffectID, _data->fireSoundID, _data->bulletID), _data->radiusuCorrect, reach);
    check.HitWallStop = _data->hitWallDestroy;
    check.HitTargetStop = _data->hitTargetDestroy;
    check.Check = {this, &MagicSweptBullet::Accepts};
}

void MagicSweptBullet::SetPathFromRow() {
    moveDirection = base::Quat::Euler(bornAngle) * Vec3::Forward;
    leftMoveVec = moveDirection * _data->maxMoveLength;
}

void MagicSweptBullet::Fly(float speed) {
    Vec3 step = moveDirection * (DeltaTime() * speed);
    // The last step is cut to what is left, so that the subtraction below gives exactly zero,
    // which is what moveEnd tests. With 0.4 left and a step of 1, it takes 0.4, unless the sweep
    // stops it earlier.
    if (step.SquaredLength() >= leftMoveVec.SquaredLength()) step = leftMoveVec;
    // Kept for StopPoint, which falls back on it when the sweep was stopped at distance 0.
    stepStart_ = Position();
    step = check.CheckTargetMove(step, step.Length());
    leftMoveVec -= step;
    moveEnd = leftMoveVec.SquaredLength() == 0;
    if (engine::Node* body = BulletTrans()) engine::Translate(*body, step);
}

void MagicFlashBullet::OnBorn() {
    Launch();
    SetPathFromRow();
    MoveSpeed = _data->moveSpeed;
    check.OnHitTarget = {this, &MagicFlashBullet::HitTarget};
    check.Start();
}

void MagicFlashBullet::OnUpdate() {
    if (!enbaleMotion || !BulletTrans()) return;
    if (moveEnd) return Die();
    Fly(MoveSpeed);
    if (!check.IsStop()) return;
    MagicEffect::PlayOn(_data->collisonEffectID, StopPoint(), check.LastStopHit.normal);
    moveEnd = true;
}

void MagicFlashBullet::HitTarget(const TargetList& met) {
    const Vec3 pos = Position();
    TargetList targets = met;
    if (_data->hitTargetDestroy) { // the nearest one ends it
        const auto gap = [pos](const auto& target) { return FightTools::GetTargetDistanceXZ(pos, *target); };
        // Those that it touches from the start come in any order.
        if (check.LastStopHit.distance <= 0) std::ranges::nth_element(targets, targets.begin(), {}, gap);
        // Keeps the front one. For touching targets at distances 3, 1 and 2, nth_element has just
        // brought the one at 1 there; otherwise the order of the sweep stands.
        targets.resize(1);
    }
    if (_harmInfo) _harmInfo->harmSoureTrans = BulletTrans();
    Harm(targets, pos);
    HandleTarget(targets, pos);
}

void MagicFlashExplodeBullet::OnBorn() {
    Launch();
    SetPathFromRow();
    // Has to follow Launch, which sets Accepts here. With IsStoppedBy, a target for which
    // SendTargetMsg returns true doesn't stop the bullet, nor does one that isn't valid.
    check.Check = {this, &MagicFlashExplodeBullet::IsStoppedBy};
    check.Start();
}

void MagicFlashExplodeBullet::OnUpdate() {
    if (!enbaleMotion || !BulletTrans()) return;
    if (moveEnd) return _data->autoExplode ? Explode(Position()) : Die();
    Fly(_data->moveSpeed);
    if (check.IsStop()) Explode(StopPoint());
}

void MagicFlashExplodeBullet::Explode(Vec3 pos) {
    MagicEffect::Play(_data->collisonEffectID, pos);
    ExplodeAmong(pos, _data->explodeRadius);
    Destroy();
}

void MagicLateFlashExplodeBullet::OnBorn() {
    m_timer = 0;
    Launch(_data->radiusuCorrect);
    SetPathFromRow();
    check.SetCheckLayer(engine::CoverLayers);
    check.Start();
}

void MagicLateFlashExplodeBullet::OnUpdate() {
    // m_timer runs on through the flight, so once it is past the delay each frame goes to the base
    // class.
    if ((m_timer += DeltaTime()) > _data->delaytimer) WithRow::OnUpdate();
}

void MagicLateFlashExplodeBullet::Explode(Vec3 pos) {
    DoShake(0, pos);
    WithRow::Explode(pos);
}

void MagicDelayMoveBullet::LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) {
    WithRow::LoadConfigFromObject(row);
    mMoveSpeed = _data->moveSpeed;
}

void MagicDelayMoveBullet::SetData(float length, Vec3 direction) {
    moveDirection = direction;
    leftMoveVec = direction * length;
}

void MagicDelayMoveBullet::OnBorn() {
    mIsStart = false;
    mTimeCount = 0;
    // The path isn't set here: SetData has to give it after Spwan, which clears it. Without one,
    // the first Fly ends at once and the linger begins.
    Launch();
    check.OnHitTarget = {this, &MagicDelayMoveBullet::HitTarget};
    check.Start();
}

void MagicDelayMoveBullet::OnUpdate() {
    if (!mIsStart) {
        mIsStart = (mTimeCount += DeltaTime()) >= _data->startDelayTime;
        // One counter serves both waits, so it starts again from 0 for the second. The frame that
        // ends the first wait doesn't fly yet.
        if (mIsStart) mTimeCount = 0;
    } else if (!BulletTrans()) {
        return;
    } else if (!moveEnd) {
        Fly(mMoveSpeed);
    } else if ((mTimeCount += DeltaTime()) >= _data->endDelayTime) {
        Die();
    }
}

void MagicReturnBullet::OnBorn() {
    isFollow = false;
    EffectObject* body = bullet.Creat(_data->bulletID, bornPos, bornAngle);
    if (!body) return;
    check.SetData(body->Trans(), _data->radiusuCorrect, _data->radiusuCorrect);
    check.Check = {this, &MagicReturnBullet::Accepts};
    check.OnHitTarget = {this, &MagicReturnBullet::OnHitTarget};
    bulletMove = body->AddKemoComponent<KemoMove>();
    const auto out = std::make_shared<MoveForwardMaxLength>();
    out->SetValue(body->Trans(), _data->moveSpeed, 0, _data->maxMoveLength);
    AddMove(out, &MagicReturnBullet::SwitchToFollow);
}

void MagicReturnBullet::OnUpdate() {
    if (isFollow && !OwnerTarget()) Die(); // who has left the world
}

void MagicReturnBullet::SwitchToFollow() {
    constexpr float CatchDistance = 0.2f;
    if (IsDead()) return;
    if (!OwnerTarget() || !bulletMove) return Die();
    isFollow = true;
    const auto back = std::make_shared<FollowTargetMove>();
    back->SetValue(BulletTrans(), _data->moveSpeed, CatchDistance);
    back->target = OwnerTarget();
    back->ReachEnd = true;
    AddMove(back, &MagicReturnBullet::ReachTarget);
}

void MagicReturnBullet::AddMove(std::shared_ptr<MoveLogic> move, void (MagicReturnBullet::*onFinish)()) {
    // Each leg starts the sweep anew. It meets a collider once, so without this a target hit on
    // the way out would be spared on the way back.
    check.Start();
    move->HandleDelta = base::Delegate<Vec3(Vec3)>::ThisLife(this, &MagicReturnBullet::OnMoveCheck);
    bulletMove->AddMove(std::move(move), CallBack::ThisLife(this, onFinish));
}

Vec3 MagicReturnBullet::OnMoveCheck(Vec3 delta) {
    if (BulletTrans()) check.CheckTargetMove(delta, delta.Length());
    // A hit doesn't shorten the step. But it may have ended the bullet, and then there is no body
    // left to move.
    return BulletTrans() ? delta : Vec3::Zero;
}

void MagicReturnBullet::OnHitTarget(const TargetList& targets) {
    HandleTarget(targets, Position());
    Harm(targets);
}

void MagicReturnBullet::OnEnded(bool fade) {
    // Emptied before ClearMove, so that a nested end finds no move to clear a second time. The
    // moves go before the body they push.
    if (bulletMove) std::exchange(bulletMove, nullptr)->ClearMove();
    WithRow::OnEnded(fade);
}
