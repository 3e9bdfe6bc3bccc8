/*
 * Declares a skill that runs at a target handed to it beforehand, with the row that gives its
 * clip, speed and effect.
 */
#pragma once

#include "world/skills/Skill.h"

struct SkillRushData : LocalLogicData {
    std::string animationName;
    float rushSpeed = 0;
    int rushEffect = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName);
        v("rushSpeed", rushSpeed);
        v("rushEffect", rushEffect);
    }
};

/// Runs at its target, or at where that has died.
class SkillRush : public WithRow<SkillRushData, Skill> {
public:
    // Keeps the target and drops the direction.
    void SetTarget(ITargetable* target, base::Vec3) override { currentTarget = target; }

    // Not part of the row: it stays 0 unless whoever uses the skill sets it.
    float stopDis = 0; // from its middle

protected:
    void Active() override;
    void OnUpdate() override;
    void OnBreak() override;

    base::Vec3 targetPos;
    int effectid = -1;
};
