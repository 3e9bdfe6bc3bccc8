#pragma once

#include "base/Math.h"

/// The formula of harm by skills:
///
///     (attack * rate + add * level + value) * attack / (attack + armour - armour break) * critical * spread
class AttCalculate {
public:
    static float SkillHarmRate(float skillRate) { return skillRate; }
    static float SkillHarmAddedValue(float skillvalue, float skilladd, float skilllevel) {
        return skilladd * skilllevel + skillvalue;
    }
    static float SkillHarmPlus() { return 0; }
    static float SkillHarmValue(float attack, float skillvalue, float skilladd, float skilllevel, float skillRate) {
        return attack * SkillHarmRate(skillRate) + SkillHarmAddedValue(skillvalue, skilladd, skilllevel) +
               SkillHarmPlus();
    }
    static float DefenseValue(float attack, float armbreak, float arm) { return attack / (attack + arm - armbreak); }
    // Neither has an upper bound.
    static float CalculateCritRate(float crit, float critesist) { return crit / (critesist + 50) * 0.15f + 0.02f; }
    static float CalculateCritValue(float critHarm, float critesistHarm) {
        return critHarm / (critesistHarm + 50) * 0.5f + 1.2f;
    }
    /// The elements do no harm of their own.
    static float CalculateElementValue() { return 0; }

    /// What goes into one harm.
    struct Blow {
        float attack = 0, armbreak = 0, crit = 0, critHarm = 0;
        float skillLevel = 1, skillRate = 0, skillvalue = 0, skilladd = 0;
        float arm = 0, critresist = 0, critesistHarm = 0;
    };
    static float CalculateHurtValue(const Blow& blow);
    static float CalculateCritHurtValue(const Blow& blow);
    /// One of the two, by chance.
    static float CalculateTotalHurtValue(bool& isCrit, const Blow& blow);
    /// The total, give or take 5 %. What comes out as no finite number counts as 0.
    static float CalculateSkillHarmValue(bool& isCrit, const Blow& blow);
};

/// The paths of things that are thrown.
class CalculateAlgorithm {
public:
    /// The place at time t. Angles are in degrees; a positive pitch goes up, and distances are in hundredths.
    static base::Vec3 CalculatePao(float t, float rate, float pitch, float circle, base::Vec3 startPos);
    static base::Vec3 CalculatePao(float t, float rate, base::Vec3 angle, base::Vec3 startPos) {
        return CalculatePao(t, rate, -angle.x, angle.y, startPos);
    }
};
