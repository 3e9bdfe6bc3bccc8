/*
 * Ties a use of a skill to the cast of its role and settles what happens when either ends. The
 * steps report when a clip is over; if the role leaves its cast too early, OutlastsCast decides
 * whether the use is broken. Finishing and breaking both end in TidyUp.
 */
#include "world/content/skills/staged/StagedSkill.h"

#include "world/content/skills/Visuals.h"
#include "world/targeting/TargetCollector.h"

void StagedSkill::OnFinish() {
    // Raised before anything else, so that callbacks made by InThisUse are already dead while the
    // use is being wound up.
    ++uses_;
    SKillLogicBase::OnFinish();
    TidyUp();
}

void StagedSkill::OnBreak() {
    ++uses_;
    SKillLogicBase::OnBreak();
    TidyUp();
}

void StagedSkill::OnAnimationSpellEnd() {
    SKillLogicBase::OnAnimationSpellEnd();
    if (!animationOverEnd && !OutlastsCast()) Break();
}

bool StagedSkill::StepCast() {
    UpdateAction(Spell(), false);
    return enable && Spell().AnimationOver();
}

bool StagedSkill::StepLastCast() {
    // spellFinished makes this true just once, and keeps the role's next clip from being stepped.
    if (spellFinished || !StepCast()) return false;
    return spellFinished = true;
}

bool StagedSkill::HasPlayed(float share) const { return ClipProgress(*_role) >= std::min(share, 1.0f); }

// The order of the angles outranks distance: an enemy in the first sector wins over a closer one
// found only in the second.
ITargetable* StagedSkill::ClosestEnemy(float radius, base::Vec3 direction, std::initializer_list<float> angles) const {
    for (const float angle : angles)
        if (auto* enemy = TargetCollector::Instance().FindClosestTargetableEnemy(*_role, radius, direction, angle, 0))
            return enemy;
    return nullptr;
}
