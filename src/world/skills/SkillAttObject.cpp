/*
 * Reads and raises the numbers of one skill, treating an index outside the list as 0 or as nothing
 * to change.
 */
#include "world/skills/SkillAttObject.h"

#include <algorithm>
#include <cmath>

// First is 9, so indices 0 to 5 read items 9 to 14.
float SkillAttObject::GetSkillAdd(int index) const {
    constexpr int First = HarmAddPecentValue + 1;
    return index >= 0 && index < BaseValueAmount - First ? Item(First + index) : 0;
}

// A packed 25003 gives a skillValue of 25 and a skilladd of 3.
SkillAttObject::Addition SkillAttObject::GetAddition(int index) const {
    const float packed = GetSkillAdd(index);
    return {std::floor(packed / 1000), std::fmod(packed, 1000.0f)};
}

void SkillAttObject::UpdateValue(int index, float addValue) {
    if (Has(index)) values[static_cast<std::size_t>(index)] += addValue;
}

void SkillAttObject::AddLevelValue(std::span<const float> levelValue, int level) {
    if (level <= 0) return;
    // Level 3 with an entry of 2 adds 6; surplus entries of the longer list are ignored.
    for (std::size_t i = 0; i < std::min(values.size(), levelValue.size()); ++i)
        values[i] += static_cast<float>(level) * levelValue[i];
}
