/*
 * Fills casts and harm records from the parallel lists of one row, picked by stage or by hit.
 * LoadConfigFromObject must have stored a row of the right class first, since the other methods
 * dereference it untested.
 */
#include "world/skills/SKillLogicBase.h"

#include "world/skills/RoleSkillInstance.h"

using base::At;

void SKillLogicBase::LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& localData) {
    _baseLogicData = std::dynamic_pointer_cast<const SkillLogicBaseData>(localData);
}

// The cast is shared, so each new stage replaces what the last one set.
SpellStage SKillLogicBase::Stage(int index) {
    SetSpellAnimationData(Spell(), index);
    return {*this, Spell()};
}

void SKillLogicBase::SetSpellAnimationData(RoleActionSpellAnimation& spell, int index) const {
    const SkillLogicBaseData& row = *_baseLogicData;
    spell.ClearTempData();
    spell.animationName = ClipOf(index);
    spell.SetEffect(At(row.effectPlay, index), At(row.soundPlay, index), At(row.shakePlay, index),
                    At(row.timeEventID, index));
}

void SKillLogicBase::SetSpellAnimationData(RoleActionSpellAnimation& spell) {
    SetSpellAnimationData(spell, 0);
    SpellStage(*this, spell).Turning(*_baseLogicData);
}

// The two indices are independent: several hits of the row can use the same harm index.
HarmInfo::Ptr SKillLogicBase::CreatSkillHarmInfo(int effectIndex, int harmIndex) const {
    const SkillLogicBaseData& row = *_baseLogicData;
    const int i = effectIndex;
    HarmInfo::Ptr info = CreatSkillHarmInfo(harmIndex, controller->Att());
    // Braces evaluate in order, so hitType is read first, and a row without any hits fails with
    // that name in the error.
    SetHit(*info, {static_cast<HitType>(Entry("hitType", row.hitType, i)), At(row.hitDistance, i), At(row.vDis, i),
                   At(row.hitTimeScale, i), At(row.timeLength, i), At(row.hitShakeID, i)});
    return info;
}
