/*
 * Decides whether a role may use a skill or a normal attack, settles target and direction, and
 * starts the use. Most requests end in UseSkill, which hands a cast to the AI or, for a row
 * without animation, activates the skill instance at once. Normal attacks enter through TryAttack,
 * which walks the chain in normalAttacks with comboCount; a first blow whose target is out of
 * reach becomes a rush instead. The chain depends on lastExitAttackTime, so OnStateChange has to
 * hear of the role's state changes.
 */
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleRotation.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/Skill.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

// How far beyond its reach a use looks for a target.
constexpr float SkillSearch = 5, FirstBlowSearch = 8, NextBlowSearch = 3;
// Stands in where a blow has no row: as the reach in FirstAttack, and as the whole search distance
// in TryAttack.
constexpr float UnknownReach = 5;
constexpr float ComboWindow = 0.8f; // seconds of running or standing after which the chain begins again

} // namespace

// Silence and ForbiddenSkill each suffice to block skills. Neither is asked for normal attacks,
// which have their own ban.
bool RoleSkill::IsSkillAvalible() const {
    return _Role->Attribute().GetAttrByIndex(EnumComAttr_SILENT) <= 0 &&
           !_Role->GetStateValue(RoleStateValue::ForbiddenSkill);
}

bool RoleSkill::IsAttackAvalible() const { return !_Role->GetStateValue(RoleStateValue::ForbiddenAttack); }

// An id of 0 means no skill and fails without a lookup. The row's isNormalAttack picks which ban
// applies, and then the instance itself must agree.
bool RoleSkill::IsSpellAvalible(int id) const {
    const RoleSkillInstance* instance = id != 0 ? GetSkillInstance(id) : nullptr;
    return instance && (instance->BaseData().isNormalAttack ? IsAttackAvalible() : IsSkillAvalible()) &&
           instance->IsSkillAvaiable();
}

bool RoleSkill::TryUseSkill(int id, Vec3 dirction) {
    return IsSpellAvalible(id) && ForceUseSkillByID(id, dirction.Normalized());
}

// Makes no availability checks; TryUseSkill does that first. It still refuses ids of 0 or less,
// skills the role lacks, and passive ones, which count as having no script here.
bool RoleSkill::ForceUseSkillByID(int id, Vec3 dirction) {
    RoleSkillInstance* instance = id > 0 ? GetSkillInstance(id) : nullptr;
    if (!instance) return false;
    const SkillBaseData& row = instance->BaseData();
    Skill* script = row.useType == Skill_Use_Type::Passive ? nullptr : instance->OrignSkill();
    if (!script) return false;

    ITargetable* target = nullptr;
    if (row.targetType != Skill_Target_Type::None) {
        // Without aim the search looks ahead first but may then turn to the full circle. An aimed
        // one stays in front, so that the role doesn't strike behind the player's chosen
        // direction.
        const bool isAimed = dirction != Vec3::Zero;
        const Vec3 ahead = isAimed ? dirction : _Role->Body().Forward();
        if (!base::Guard("target of a skill", [&] { target = script->FindTarget(ahead); })) return false;
        // A Point skill can do without a target, so the general search is only for the others. A
        // spellDistance of 10 searches as far as 10 + 5 = 15.
        if (!target && row.targetType != Skill_Target_Type::Point)
            target = Findtarget(row.spellDistance + SkillSearch, ahead, isAimed, false);
    }
    return UseSkill(id, target, dirction);
}

// Tries narrow angles before wide ones, so an enemy within 60 is preferred to a closer one found
// only at 90. The full circle comes last, and not with onlyForward; useCloset goes straight to it,
// so both flags together find nothing.
ITargetable* RoleSkill::Findtarget(float findDis, Vec3 direction, bool onlyForward, bool useCloset) const {
    const auto within = [&](float angle) {
        return TargetCollector::Instance().FindClosestTargetableEnemy(*_Role, findDis, direction, angle, 0);
    };
    if (!useCloset)
        for (const float angle : {60.0f, 90.0f})
            if (ITargetable* target = within(angle)) return target;
    return onlyForward ? nullptr : within(360);
}

bool RoleSkill::UseSkillByIndex(int pos, ITargetable* target, Vec3 targetDirection) {
    const int id = GetCurrentSkillIDByIndex(pos);
    return IsSpellAvalible(id) && UseSkill(id, target, targetDirection);
}

bool RoleSkill::Attack(int i, ITargetable* target, Vec3 targetDirection) {
    const int id = GetCurrentAttackIDByIndex(i);
    return id > 0 && IsSpellAvalible(id) && UseSkill(id, target, targetDirection);
}

// Bypasses the AI and the target rules of UseSkill: target and direction go to the instance as
// given.
bool RoleSkill::TryUseNoAnimationSkill(int id, ITargetable* target, Vec3 targetDirection) {
    return IsSpellAvalible(id) && ActiveSkill(id, target, targetDirection);
}

// The id must belong to a skill that the role has; the callers here check that first. The row's
// target type then decides which of target and direction survive.
bool RoleSkill::UseSkill(int skillID, ITargetable* target, Vec3 targetDirection) {
    const SkillBaseData& row = base::Deref(GetSkillInstance(skillID)).BaseData();
    Vec3 direction = Horizontal(targetDirection);
    if (row.targetType == Skill_Target_Type::None) {
        target = nullptr;
        direction = {};
    } else if (row.targetType == Skill_Target_Type::Direction) {
        target = nullptr;
        if (direction == Vec3::Zero) direction = _Role->Body().Forward();
    } else if (target) {
        // A target overrides the direction asked for. From (1, 0, 1) to a target at (4, 0, 5) it
        // becomes (3, 0, 4), which is not normalized.
        direction = target->Position() - _Role->Position();
    }
    if (!row.hasAnimation) return ActiveSkill(skillID, target, direction) != nullptr;
    _Role->Rotate().StopRotate();
    return _Role->AI().StartSpell(skillID, target, direction);
}

Skill* RoleSkill::ActiveSkill(int id, ITargetable* target, Vec3 targetDirection) {
    RoleSkillInstance* instance = GetSkillInstance(id);
    return instance ? instance->Active(target, targetDirection) : nullptr;
}

// False means that attacks are forbidden, that the current blow is still busy, or that the first
// blow failed. For a later blow the result is true once the chain has advanced, whatever Attack
// returns.
bool RoleSkill::TryAttack(Vec3 direction) {
    if (!IsAttackAvalible()) return false;
    // FirstAttack takes no argument and reads the direction back from here.
    _Role->Data().CurrentDirection = direction;
    // During a blow, only its waiting or back phase accepts the next one. Outside a blow the chain
    // goes on for ComboWindow: after leaving at 10.0, an attack at 10.7 continues it and one at
    // 10.9 starts it again. A time of 0 means that no blow has been left yet.
    if (const auto* blow = _Role->Behavior().CurrentAs<AttackSpell>()) {
        if (!blow->IsWaiting() && !blow->IsBack()) return false;
    } else if (lastExitAttackTime == 0 || engine::Time::Now() - lastExitAttackTime > ComboWindow) {
        return FirstAttack();
    }
    // With three attacks, a count of 2 becomes 3 and the chain starts over. An empty list also
    // ends up in FirstAttack, which refuses it.
    if (++comboCount >= std::ssize(normalAttacks)) return FirstAttack();
    const SkillBaseData* row = GetSkillBaseData(GetCurrentAttackIDByIndex(comboCount));
    Attack(comboCount, SelectTarget(row ? row->spellDistance + NextBlowSearch : UnknownReach, direction), direction);
    return true;
}

bool RoleSkill::FirstAttack() {
    comboCount = 0;
    if (normalAttacks.empty()) return false;
    const SkillBaseData* row = GetSkillBaseData(normalAttacks[0]);
    const Vec3 direction = _Role->Data().CurrentDirection;
    // The first blow searches farther than the later ones, since the role can rush to close the
    // gap. With a reach of 2 it looks as far as 10, and a target found at 6 is rushed.
    ITargetable* target = SelectTarget((row ? row->spellDistance : 0) + FirstBlowSearch, direction);
    if (target && !FightTools::TargetInRange(_Role->Position(), row ? row->spellDistance : UnknownReach, *target)) {
        _Role->AI().StartRushAttack(normalAttacks[0], target);
        return true;
    }
    return Attack(0, target, direction);
}

// The choice is kept in the role's data between blows. A given direction always searches anew and
// stores even a null result; without one, a target that is still available is kept without testing
// its distance.
ITargetable* RoleSkill::SelectTarget(float distance, Vec3 direction) {
    base::Ref<ITargetable>& target = _Role->Data().CurrentSkillTarget;
    if (direction != Vec3::Zero)
        target = Findtarget(distance, direction, true, false);
    else if (!target || !target->IsTargetAvailable())
        target = Findtarget(distance, _Role->Body().Forward(), false, false);
    return target.Get();
}

// Only a change from an attack to running or standing restarts the combo clock. Other changes
// leave the earlier time as it was.
void RoleSkill::OnStateChange(StateKind before, StateKind next) {
    if (before == base::ClassOf<AttackSpell>() && (next == base::ClassOf<Run>() || next == base::ClassOf<Idle>()))
        lastExitAttackTime = engine::Time::Now();
}
