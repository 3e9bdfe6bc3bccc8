#pragma once

#include <span>
#include <vector>

/// The numbers of one skill of one role, in a fixed layout. What lies outside them reads as 0.
class SkillAttObject {
public:
    static constexpr int HarmBaseValueAmount = 5; // shares of the attack, one for each harm index
    static constexpr int AttackValueIndex = 5, PowerValueIndex = 6, AttackLevelValueindex = 6, ElementValueIndex = 7;
    static constexpr int HarmAddPecentValue = 8;
    static constexpr int BaseValueAmount = 15; // the last six are additions, one for each harm index

    /// An addition is stored as one number: 1000 * skillValue + skilladd.
    struct Addition {
        float skillValue; // fixed
        float skilladd;   // for each level of the skill
    };

    float Item(int index) const { return Has(index) ? values[static_cast<std::size_t>(index)] : 0; }
    float GetHarmPecent(int index) const { return index < HarmBaseValueAmount ? Item(index) : 0; }
    float GetSkillAdd(int index) const;
    Addition GetAddition(int index) const;
    float AttackValue() const { return Item(AttackValueIndex); }
    float PowerValue() const { return Item(PowerValueIndex); }
    float ElementHarm() const { return Item(ElementValueIndex); }
    float HarmAddPecent() const { return Item(HarmAddPecentValue); }
    const std::vector<float>& Values() const { return values; }

    /// Takes the length of the source, too.
    void SetValue(std::vector<float> source) { values = std::move(source); }
    void UpdateValue(int index, float addValue);
    void AddLevelValue(std::span<const float> levelValue, int level);

    int skillID = 0;

private:
    bool Has(int index) const { return index >= 0 && index < std::ssize(values); }

    std::vector<float> values = std::vector<float>(BaseValueAmount);
};
