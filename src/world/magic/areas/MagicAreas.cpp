/*
 * Runs the magic objects that hold a place for a time and act on the targets there. CreatArea
 * picks a checker, a sphere or a set of colliders, at once or after a delay; until then checker is
 * null, which IsAreaCreated reports. After that the subclasses strike from OnUpdate, each by its
 * own clock, or just pass on who enters and leaves. OnEnded takes down the timer, the checker and
 * the effects, so an override has to call its base as well.
 */
#include "world/magic/areas/MagicAreas.h"

#include "common/framework/Man.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectManager.h"
#include "world/magic/ColliderArea.h"
#include "world/targeting/TargetCollector.h"

namespace {

/// Seconds from one strike to the next.
float Spacing(float duration, int times) {
    constexpr float WithoutDuration = 0.1f;
    // A duration of 3 with 4 times gives 0.75, so strikes fall at 0, 0.75, 1.5 and 2.25. A zero on
    // either side gives the fixed spacing, which also avoids dividing by zero.
    return duration == 0 || times == 0 ? WithoutDuration : duration / static_cast<float>(times);
}

} // namespace

// With a delay it only starts the timer, which comes back here through CreatAreaDelay with a delay
// of 0 and then builds the area.
void MagicAreaObject::CreatArea(float delay) {
    if (delay > 0) {
        timer =
            Utils::DelayTimer::Create(delay, Utils::Timer::OnTimer::ThisLife(this, &MagicAreaObject::CreatAreaDelay));
        return;
    }
    checker = &colliderArea;
    isBlind = false;
    if (_data->useRadius && !_data->useEffectCollider) checker = &checkArea;
    checker->Start();
    checker->Check = {this, &MagicAreaObject::Accepts};
    checker->OnEnter = {this, &MagicAreaObject::OnTargetEnter};
    checker->OnExit = {this, &MagicAreaObject::OnTargetExit};
    if (_data->useEffectCollider) {
        const auto onBody = EffectManager::CreatHandle::ThisLife(this, &MagicAreaObject::SetEffectCollider);
        areaEffect.Hold(Man::Effect()->CreatEffect(_data->areaEffectID, bornPos, bornAngle, onBody));
        // Blind only if there is an effect to wait for; without one the strikes need not be held
        // back.
        isBlind = areaEffect.Get();
        return;
    }
    areaEffect.Creat(_data->areaEffectID, bornPos, bornAngle);
    if (!_data->useRadius) return colliderArea.SetArea(_data->areaColliderID, bornPos, bornAngle);
    checkArea.CenterPos = bornPos;
    checkArea.Height = _data->checkHeight;
    checkArea.SetCheckRadius(_data->radiusuCorrect, _data->radiusuCorrect * ExitMargin);
}

// The checker destroys the area that it is given, and the effect is used again: so it gets a copy.
void MagicAreaObject::SetEffectCollider(EffectBase& body, const base::Variant&) {
    const auto own = base::DynamicCast<ColliderArea>(body.attachColliderArea);
    // The body of the effect may come after this object has ended, or may have no collider area;
    // in both cases there is nothing to hand over.
    if (!own || IsDead()) return;
    ColliderArea* copy = own->GetNode()->Add<ColliderArea>();
    copy->colliders = own->colliders;
    colliderArea.SetArea(copy);
    areaTimeCount = 0; // they may come late
}

void MagicAreaObject::OnFixedUpdate() {
    const EffectObject* effect = areaEffect.Get();
    // Sight comes in a fixed step and not in SetEffectCollider, since the physics has to run with
    // the new colliders first. An effect that is gone ends the wait too.
    isBlind = isBlind && effect && !effect->EffectCom();
}

void MagicAreaObject::CheckInUpdate() {
    if (checker) checker->CheckInUpdate();
}

void MagicAreaObject::ShowWarning(int effectID) {
    EffectObject* warning = waringEffect.Creat(effectID, bornPos, bornAngle);
    if (!warning) return;
    warning->Scale(Vec3::One * _data->radiusuCorrect);
    warning->SetColor(GetWaringAreaColor());
}

void MagicAreaObject::OnEnded(bool fade) {
    if (timer) std::exchange(timer, nullptr)->Cleanup();
    // The checker is set to null before Close runs, so anything called from there already finds
    // GetInAreaTarget empty.
    if (checker) base::Guard("area", [this] { std::exchange(checker, nullptr)->Close(); });
    areaEffect.End(fade);
    waringEffect.End(fade);
}

// The row sets the number of strikes anew, so SetCheckTimes has to be called after this, and
// before OnBorn, which derives the spacing from it.
void MagicArea::LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) {
    WithRow::LoadConfigFromObject(row);
    _times = _data->checkTimes;
    checkCount = 0;
    areaTimeCount = 0;
}

void MagicArea::SetHarmInfo(HarmInfo::Ptr info) {
    if (info) info->weaponMaterialType = WEAPON_MATERIAL_TYPE::Blade;
    WithRow::SetHarmInfo(std::move(info));
}

void MagicArea::OnBorn() {
    MagicEffect::Play(_data->bornEffect, bornPos, bornAngle);
    CreatArea(_data->areaDelayTime);
    MagicEffect::PlaySound(_data->bornSound, bornPos);
    ShowWarning(_data->warningEffectID);
    DoShake(0, bornPos);
    // This holds seconds between strikes, not strikes per second.
    frequency = Spacing(_data->areaTime, _times);
}

void MagicArea::OnUpdate() {
    if (!IsAreaCreated()) return;
    constexpr float LongestWait = 10; // seconds, for an effect that never comes
    CheckInUpdate();
    areaTimeCount += DeltaTime();
    // While blind it neither strikes nor reaches its end by areaTime. SetEffectCollider sets the
    // count back to 0, so the wait for the effect takes nothing from the area's time.
    if (isBlind && areaTimeCount < LongestWait) return;
    // A long frame is made up for: with a spacing of 0.5 and a count of 1.2, strikes 0, 1 and 2
    // all run in this call. Each asks for the targets afresh, and IsDead is tested each time
    // because a strike may end this object.
    while (!IsDead() && checkCount < _times && areaTimeCount >= static_cast<float>(checkCount) * frequency) {
        const TargetList targets = GetInAreaTarget();
        HandleTarget(targets, bornPos, checkCount++);
        Harm(targets, bornPos);
        DoShake(1, bornPos);
    }
    if (_data->areaTime > 0 && areaTimeCount >= _data->areaTime) Die();
}

void MagicAreaDelayExplode::OnBorn() {
    CreatArea();
    ShowWarning(_data->warningEffectID);
}

void MagicAreaDelayExplode::OnUpdate() {
    // With a delayExplodeTime of 2 and 3 checkTimes, it explodes in the first frame at or after 2
    // seconds and in the two after it.
    if (timeCount < _data->delayExplodeTime) return;
    CheckInUpdate();
    if (checkCount >= _data->checkTimes) return;
    const int index = checkCount++;
    // With nobody near there is no report and no harm, but the shake and the effect below still
    // come and the check still counts.
    if (const TargetList near = TargetsInSphere(bornPos, _data->radiusuCorrect); !near.empty()) {
        const TargetList targets = GetEnemyTarget(GetValidTarget(near));
        HandleTarget(targets, bornPos, index);
        Harm(targets, bornPos);
    }
    DoShake(0, bornPos);
    MagicEffect::Play(_data->triggerEffect, bornPos);
}

void MagicEnterExitArea::OnBorn() {
    CreatArea();
    MagicEffect::PlaySound(_data->bornSound, bornPos);
    ShowWarning(_data->warningEffectID);
}

void MagicEnterExitArea::OnTargetEnter(const TargetList& targets) {
    if (const TargetList valid = GetValidTarget(targets); !valid.empty()) HandleTarget(valid, bornPos, Enter);
}

// Also those that are no targets any more: a story may have taken them out of the fight.
void MagicEnterExitArea::OnTargetExit(const TargetList& targets) { HandleTarget(targets, bornPos, Exit); }

void MagicAreaYuYinChuanSong::OnBorn() {
    WithRow::OnBorn();
    bomb.Creat(_data->bombID, bornPos, bornAngle);
}

void MagicAreaYuYinChuanSong::Explode() {
    MagicEffect::Play(_data->explodeID, bornPos);
    Harm(GetValidTarget(TargetCollector::Instance().FindAreaTarget(bornPos, _data->radiusuCorrect)));
}

void MagicAreaYuYinChuanSong::OnLifeEnd() {
    bomb.End(false);
    Explode();
}

void MagicAreaYuYinChuanSong::OnEnded(bool fade) {
    WithRow::OnEnded(fade);
    // A looping effect would not stop by itself, so it is ended here; another one may play to its
    // end after this object has let go of it.
    if (bomb.Get() && bomb.Get()->IsLoop()) bomb.End(fade);
    bomb = {};
}

// The direction of an earlier life is cleared here, so SetBornForward has to be called after
// Spwan.
void MagicSpreadArea::Spwan() {
    WithRow::Spwan();
    mBornForward = {};
    mTimesCount = 0;
}

void MagicSpreadArea::OnBorn() {
    MagicEffect::Play(_data->bornEffect, bornPos, bornAngle);
    CreatArea(_data->areaDelayTime);
    MagicEffect::PlaySound(_data->bornSound, bornPos);
    DoShake(0, bornPos);
    mTimeEvent.Reset();
    const CallBack step(this, &MagicSpreadArea::DoHarm);
    const auto radii = static_cast<int>(_data->radius.size());
    // The written time points are used only if there is one radius for each step. Otherwise, with
    // 4 checkTimes, 3 radii and a life of 2, the spacing is 0.5 and three steps come at 0, 0.5 and
    // 1.
    if (_data->checkTimes == radii)
        for (const float time : _data->checkTimePoint) mTimeEvent.AddEvent(step, time);
    else
        for (int i = 0; i < std::min(_data->checkTimes, radii); ++i)
            mTimeEvent.AddEvent(step, static_cast<float>(i) * Spacing(_data->lifeTime, _data->checkTimes));
}

void MagicSpreadArea::OnUpdate() {
    if (IsAreaCreated()) mTimeEvent.Update();
}

void MagicSpreadArea::OnEnded(bool fade) {
    WithRow::OnEnded(fade);
    mTimeEvent.Destroy();
}

void MagicSpreadArea::DoHarm() {
    constexpr float Overlap = 1; // with the step before
    const std::size_t step = mTimesCount++;
    TargetList targets = SelectTargets(step, 0);
    // With radii 3 and 5, step 1 searches within 5 and drops those found within 3 - 1 = 2, so a
    // target between 2 and 3 can be struck by both steps. The inner search uses the angle of its
    // own step, so a target beside a narrower earlier sector stays in.
    if (!_data->isInclude && step > 0)
        for (const auto& inner : SelectTargets(step - 1, Overlap)) std::erase(targets, inner);
    Harm(targets);
}

TargetList MagicSpreadArea::SelectTargets(std::size_t step, float inset) const {
    // A step beyond the list of radii finds nobody, and one beyond the list of angles searches all
    // around.
    if (!OwnerTarget() || step >= _data->radius.size()) return {};
    const float angle = step < _data->angle.size() ? _data->angle[step] : TargetCollector::AnyDirection;
    return TargetCollector::Instance().FindEnemy(*OwnerTarget(), bornPos, _data->radius[step] - inset, mBornForward,
                                                 angle, _data->checkHeight, true);
}
