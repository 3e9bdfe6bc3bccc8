/*
 * Gives skill scripts shared means to find targets, add buffs, aim bullets, show effects and
 * repeat a call. The searches start from the caster's present position, and the lists they return
 * can go straight to AddBuff. The helpers read the state of the present use, such as the caster
 * and the current target, at the moment they are called. Repeated calls run on a timer that asks
 * at each tick whether the use is still running.
 */
#include "world/content/skills/extended/ExtendedSkill.h"

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/magic/MagicObject.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"
#include "world/targeting/TargetCollector.h"

using Utils::Timer;

float ExtendedSkill::SkillValue(int index) const { return controller->Att()->Item(index); }

TargetList ExtendedSkill::EnemiesInStrip(Vec3 direction, float halfWidth, float length, float maxHeight) const {
    return TargetCollector::Instance().FindEnemyTargetByRect(*_role, Position(), direction, halfWidth, length,
                                                             maxHeight);
}

TargetList ExtendedSkill::FriendsAndSelf(float radius, float maxHeight) const {
    TargetList friends =
        TargetCollector::Instance().FindTarget(_role->Owner(), _role->Group(), Position(), CheckTargetType::Friend,
                                               nullptr, radius, {}, TargetCollector::AnyDirection, maxHeight, false);
    // Added whatever the search finds, so the list is never empty.
    friends.emplace_back(_role.Get());
    return friends;
}

void ExtendedSkill::AddBuff(int buffID, const TargetList& targets) const {
    if (buffID > 0) Battle::AddBuff(CreatBuffInfo(buffID), targets);
}

void ExtendedSkill::ShootAtTarget(int bulletID, Vec3 from, Vec3 targetPoint, HarmInfo::Ptr harm, Vec3 moreAngles) {
    // Aims from the muzzle and not from the caster's feet, so an offset fire point still points at
    // the target. The extra angles are added in both cases.
    const Vec3 aim = currentTarget ? AnglesOf(currentTarget->Position() - from) : Angles();
    if (MagicObject* bullet = Shoot(bulletID, from, aim + moreAngles, std::move(harm)))
        bullet->SetTarget(currentTarget, targetPoint);
}

int ExtendedSkill::ShowEffect(int effectID, Vec3 position, Vec3 angles) {
    return Man::Effect()->CreatEffect(effectID, position, angles);
}

int ExtendedSkill::BindEffect(Role& role, int effectID, const BodyPlace& place) {
    // An id of 0 stands for no effect and leaves the body untouched.
    if (effectID == 0) return EffectManager::INVALID;
    return role.Body().BindEffect(effectID, static_cast<CHILD_EFFECT_POINT>(place.bindType), Vec3(place.offsetPos),
                                  Vec3(place.offsetRot));
}

void ExtendedSkill::Repeat(float interval, float life, CallBack call, CallBack onEnd) {
    // After a long frame it catches up, also when one of the calls has ended the use.
    const auto step = [this](CallBack what) {
        // Guarded ties the call to this object, and IsRunning to the use.
        return Timer::OnTimer::Guarded(this, [this, what](Timer&) {
            if (IsRunning()) Attempt(what);
        });
    };
    const auto timer = TimerCollection.GetTimer<Utils::IntervalSafeTimer>(interval, step(std::move(call)));
    timer->SetTime(interval, life);
    // onEnd goes through the same test, so it is left out when the use ends before the timer's
    // life does.
    if (onEnd) timer->OnLifeEnd = step(std::move(onEnd));
    timer->Active();
}
