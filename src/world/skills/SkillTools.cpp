// What scripts of skills use to find, place and time things.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/motion/Ground.h"
#include "world/roles/Role.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"
#include "world/skills/SpellStage.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

float Skill::SkillValue(int index) const { return base::Deref(controller).Att()->Item(index); }

Vec3 Skill::Position() const { return _role->Position(); }
Vec3 Skill::Angles() const { return _role->RotationEuler(); }
Vec3 Skill::Forward() const { return _role->Body().Forward(); }

// Without a target these are the role's own angles, and the starting point plays no part.
Vec3 Skill::AnglesToTarget(Vec3 from) const {
    return currentTarget ? base::Quat::Look(currentTarget->Position() - from).EulerAngles() : Angles();
}

// Gives angles that follow the ground towards the target, by replacing the pitch with that of the
// slope. They stay the role's angles plus the offset when there is no target, no rise or no
// horizontal distance, which would mean a division by zero below.
Vec3 Skill::AnglesOverGround(Vec3 offset) const {
    Vec3 angles = Angles() + offset;
    if (!currentTarget) return angles;
    const Vec3 way = Horizontal(currentTarget->Position() - Position());
    const float rise = GroundRise(*_role, *currentTarget);
    if (rise == 0 || way == Vec3::Zero) return angles;
    // The rise per unit of way, lessened by how far the role faces away from the target. With the
    // target 10 ahead and 2 higher it is 2 * 10 / 100 = 0.2, so the pitch becomes the offset's
    // minus about 11.3 degrees. With the target exactly to the side the product is 0, and only the
    // offset is left.
    const float slope = rise * Dot(base::Quat::Euler(0, angles.y, 0) * Vec3::Forward, way) / way.SquaredLength();
    angles.x = offset.x - std::atan(slope) * base::RadToDeg; // those on four feet stand aslant already
    return angles;
}

Vec3 Skill::FirePoint(int pointType, Float3 offset) const {
    return _role->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(pointType)).TransformPoint(Vec3(offset));
}

TargetList Skill::EnemiesAhead(float radius, float angle, float maxHeight) const {
    return TargetCollector::Instance().FindEnemy(*_role, radius, Forward(), angle, maxHeight);
}

TargetList Skill::EnemiesAround(Vec3 centre, float radius, float maxHeight) const {
    return TargetCollector::Instance().FindEnemy(*_role, centre, radius, maxHeight);
}

TargetList Skill::EnemiesInStrip(Vec3 direction, float halfWidth, float length, float maxHeight) const {
    return TargetCollector::Instance().FindEnemyTargetByRect(*_role, Position(), direction, halfWidth, length,
                                                             maxHeight);
}

TargetList Skill::EnemiesInSphere(Vec3 centre, float radius) const {
    return TargetCollector::Instance().FindTargetBySphere(*_role, centre, radius, CheckTargetType::Enemy);
}

TargetList Skill::FriendsAndSelf(float radius, float maxHeight) const {
    TargetList friends =
        TargetCollector::Instance().FindTarget(_role->Owner(), _role->Group(), Position(), CheckTargetType::Friend,
                                               nullptr, radius, {}, TargetCollector::AnyDirection, maxHeight, false);
    // The role is added after the search, so the list is never empty.
    friends.emplace_back(_role.Get());
    return friends;
}

// As FriendsAndSelf, but without limits of distance or height.
TargetList Skill::AllFriendsAndSelf() const {
    TargetList friends = TargetCollector::Instance().FindTargetByGroup(*_role, CheckTargetType::Friend);
    friends.emplace_back(_role.Get());
    return friends;
}

void Skill::AddBuff(int buffID, const TargetList& targets) const {
    // An id of 0 or less means no buff, so callers can pass a cell of a row without checking it.
    if (buffID > 0) Battle::AddBuff(CreatBuffInfo(buffID), targets);
}

void Skill::CureSelf(float hp) const {
    // A cure must not reach a role that has died during its own skill.
    if (!_role->IsDead()) Battle::Cure(hp, {_role});
}

void Skill::RaiseStates(std::initializer_list<RoleStateValue> states) {
    // Goes through ValueChanger and not straight to the role, so that a state raised twice is
    // counted once and can be taken back.
    for (const RoleStateValue raised : states) ValueChanger.SetStateValue(raised, true);
}

RoleActionSpellAnimation& Skill::Spell() const { return _role->GetAction<RoleActionSpellAnimation>(); }

SpellStage Skill::Cast(std::string_view clip) {
    RoleActionSpellAnimation& spell = Spell();
    // Clearing comes before the name is set, as the action is the role's shared one and may still
    // hold the settings of an earlier cast. Nothing plays until Start is called on the result.
    spell.ClearTempData();
    spell.animationName = clip;
    return {*this, spell};
}

void Skill::SetHit(HarmInfo& info, const HitSettings& hit) const { hit.Set(info, *_role); }

HarmInfo::Ptr Skill::CreatSkillHarmInfo(const HitSettings& hit) const {
    HarmInfo::Ptr info = CreatSkillHarmInfo();
    SetHit(*info, hit);
    return info;
}

// Runs the call through Attempt, whereas Later calls it directly.
Utils::Timer::OnTimer Skill::OnTimer(CallBack call) {
    return Utils::Timer::OnTimer::Guarded(this, [this, call = std::move(call)](Utils::Timer&) { Attempt(call); });
}

// The timer comes from the skill's TimerCollection and is already active when it's returned. Later
// makes one outside that collection, for what has to happen whether or not this use is still
// running.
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

// Makes the call at each interval for the given life, then onEnd if there is one. Both pass
// through the same check, so a use that ends early gets neither another call nor onEnd.
void Skill::Repeat(float interval, float life, CallBack call, CallBack onEnd) {
    // It may have several calls to catch up with, and one of them ends the use.
    const auto step = [this](CallBack what) {
        return Utils::Timer::OnTimer::Guarded(this, [this, what = std::move(what)](Utils::Timer&) {
            if (IsRunning()) Attempt(what);
        });
    };
    const auto timer = TimerCollection.GetTimer<Utils::IntervalSafeTimer>(interval, step(std::move(call)));
    timer->SetTime(interval, life);
    // Set only for a real callback, since the wrapper around an empty one would still try to call
    // it.
    if (onEnd) timer->OnLifeEnd = step(std::move(onEnd));
    timer->Active();
}

std::shared_ptr<Utils::Timer> Skill::Later(float seconds, CallBack call) {
    // Its errors are none of whatever use runs by then.
    return Utils::DelayTimer::Create(
        seconds, Utils::Timer::OnTimer::Guarded(this, [call = std::move(call)](Utils::Timer&) { call(); }));
}

// Hands the id back, so that it can be wrapped around the call that creates the effect. The
// handler captures the id alone and not the script.
int Skill::FadeAtEnd(int uniqueID) {
    AtEnd([uniqueID] { EndEffect(uniqueID); });
    return uniqueID;
}

void Skill::DestroyEffectObject(base::Ref<EffectObject>& effect, bool fade) {
    EffectManager::DestroyEffect(effect, fade);
}

void Skill::DestroyPathFinder(base::Ref<Finder>& finder) {
    // Cleared before the manager is called, so a second call finds null and does nothing.
    if (const Finder* search = std::exchange(finder, nullptr).Get()) Man::PointFinderMng()->DestroyPathFinder(search);
}
