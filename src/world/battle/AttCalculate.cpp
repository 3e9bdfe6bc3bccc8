/*
 * Turns a Blow into harm by multiplying skill harm, defence ratio and, if the roll hits, a
 * critical factor, then applying a random spread; a separate function places thrown things on
 * their arc.
 */
#include "world/battle/AttCalculate.h"

#include "base/Random.h"

float AttCalculate::CalculateHurtValue(const Blow& blow) {
    return SkillHarmValue(blow.attack, blow.skillvalue, blow.skilladd, blow.skillLevel, blow.skillRate) *
           DefenseValue(blow.attack, blow.armbreak, blow.arm);
}

float AttCalculate::CalculateCritHurtValue(const Blow& blow) {
    return CalculateHurtValue(blow) * CalculateCritValue(blow.critHarm, blow.critesistHarm);
}

float AttCalculate::CalculateTotalHurtValue(bool& isCrit, const Blow& blow) {
    const bool isSure = blow.crit == std::numeric_limits<float>::infinity(); // whatever the resistance
    // Infinite crit over infinite resistance is NaN, which compares false, so isSure has to be
    // asked as well.
    isCrit = base::Random::Value() < CalculateCritRate(blow.crit, blow.critresist) || isSure;
    return isCrit ? CalculateCritHurtValue(blow) : CalculateHurtValue(blow);
}

float AttCalculate::CalculateSkillHarmValue(bool& isCrit, const Blow& blow) {
    const float total = CalculateTotalHurtValue(isCrit, blow) + CalculateElementValue();
    const float harm = total * base::Random::Range(0.95f, 1.05f);
    // With attack, armour and armour break all 0 the defence ratio is 0 / 0, and that NaN ends
    // here as 0.
    return std::isfinite(harm) ? harm : 0;
}

base::Vec3 CalculateAlgorithm::CalculatePao(float t, float rate, float pitch, float circle, base::Vec3 startPos) {
    constexpr float Gravity = 9.8f;
    const float p = pitch * base::DegToRad, c = circle * base::DegToRad;
    const float ahead = std::cos(p) * rate * t / 100;
    // At rate 1000, pitch 0 and t = 1 this gives 10 ahead and 0.049 below the start.
    const float up = (std::sin(p) * rate * t - 0.5f * Gravity * t * t) / 100;
    return startPos + base::Vec3{ahead * std::sin(c), up, ahead * std::cos(c)};
}
