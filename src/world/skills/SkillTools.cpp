// What scripts of skills use to find, place and time things.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/roles/Role.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/SpellStage.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

Vec3 Skill::Position() const { return _role->Position(); }
Vec3 Skill::Forward() const { return _role->Body().Forward(); }

Vec3 Skill::FirePoint(int pointType, Float3 offset) const {
    return _role->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(pointType)).TransformPoint(Vec3(offset));
}

TargetList Skill::EnemiesAhead(float radius, float angle, float maxHeight) const {
    return TargetCollector::Instance().FindEnemy(*_role, radius, Forward(), angle, maxHeight);
}

TargetList Skill::EnemiesAround(Vec3 centre, float radius, float maxHeight) const {
    return TargetCollector::Instance().FindEnemy(*_role, centre, radius, maxHeight);
}

RoleActionSpellAnimation& Skill::Spell() const { return _role->GetAction<RoleActionSpellAnimation>(); }

SpellStage Skill::Cast(std::string_view clip) {
    RoleActionSpellAnimation& spell = Spell();
    spell.ClearTempData();
    spell.animationName = clip;
    return {*this, spell};
}

void Skill::SetHit(HarmInfo& info, const HitSettings& hit) const {
    info.hitType = hit.hitType;
    info.hitDis = hit.hitDistance;
    info.hitHeight = hit.vDis;
    info.timeScale = hit.hitTimeScale;
    info.timeLength = hit.timeLength;
    info.shakeID = hit.hitShakeID;
    info.weaponMaterialType = _role->WeaponMaterialType();
    info.harmSourcePoint = Position();
}

HarmInfo::Ptr Skill::CreatSkillHarmInfo(const HitSettings& hit) const {
    HarmInfo::Ptr info = CreatSkillHarmInfo();
    SetHit(*info, hit);
    return info;
}

Utils::Timer::OnTimer Skill::OnTimer(CallBack call) {
    return Utils::Timer::OnTimer::Guarded(this, [this, call = std::move(call)](Utils::Timer&) { Attempt(call); });
}

std::shared_ptr<Utils::Timer> Skill::After(float seconds, CallBack call) {
    const auto timer = TimerCollection.GetTimer<Utils::DelayTimer>(seconds, OnTimer(std::move(call)));
    timer->Active();
    return timer;
}

std::shared_ptr<Utils::Timer> Skill::Every(float seconds, CallBack call) {
    const auto timer = TimerCollection.GetTimer<Utils::IntervalTimer>(seconds, OnTimer(std::move(call)));
    timer->Active();
    return timer;
}

std::shared_ptr<Utils::Timer> Skill::Later(float seconds, CallBack call) {
    // Its errors are none of whatever use runs by then.
    return Utils::DelayTimer::Create(
        seconds, Utils::Timer::OnTimer::Guarded(this, [call = std::move(call)](Utils::Timer&) { call(); }));
}

int Skill::FadeAtEnd(int uniqueID) {
    AtEnd([uniqueID] { EndEffect(uniqueID); });
    return uniqueID;
}

void Skill::EndEffect(int uniqueID, bool fade) {
    base::Ref<EffectObject> effect = Man::Effect()->GetEffectByUniqueID(uniqueID);
    DestroyEffectObject(effect, fade);
}

void Skill::DestroyEffectObject(base::Ref<EffectObject>& effect, bool fade) {
    if (EffectObject* ended = std::exchange(effect, nullptr).Get()) fade ? ended->Die() : ended->Destroy();
}

void Skill::DestroyPathFinder(base::Ref<Finder>& finder) {
    if (const Finder* search = std::exchange(finder, nullptr).Get()) Man::PointFinderMng()->DestroyPathFinder(search);
}
