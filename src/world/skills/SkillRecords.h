#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

class RoleSkillInstance;

/// A skill of a weapon.
struct ClientSkillInfo {
    static constexpr std::uint32_t NormalSkill = 1; // of uiSkillType

    std::uint32_t uiSkillType = 0;
    std::uint8_t uiSkillPos = 0; // from 1
    std::uint16_t uiWeaponType = 0, uiWeaponID = 0;
    std::uint32_t uiSkillID = 0, uiSkillLevel = 0;
};

/// A skill as the screens show it.
struct SkillUIInfo {
    SkillUIInfo() = default;
    explicit SkillUIInfo(const RoleSkillInstance& instance) { SetFromData(instance); }
    void SetFromData(const RoleSkillInstance& instance);

    int id = 0, index = 0, level = 0;
    float energyCost = 0;
    std::string description;
    std::vector<float> values, nextLevelValues;
};

// Rows of the text tables about the growth of skills. A cell that is no number is an error; ReadLine is false, and
// changes nothing, when there are too few.

struct SkillLevelUpData {
    int id = 0;
    std::vector<float> values;

    void Read(std::span<const std::string> columns);
};

struct RoleSkillFightData {
    int ID = 0;
    float LevelUp = 0, FLevelUp = 0, FStarUp = 0, FqualityUp = 0;

    bool ReadLine(std::span<const std::string> columns);
};

struct RoleSkillInfoData {
    int id = 0, attribute = 0, initiative = 0, index = 0;
    std::vector<int> valueIndex;
    int fuwen = 0, startSkill = 0, requestLevel = 0;

    bool ReadLine(std::span<const std::string> columns);
};

struct RoleSkillUpgrade {
    int level = 0, coin = 0, itemID = 0, num = 0;

    bool ReadLine(std::span<const std::string> columns);
};
