#pragma once

#include "base/Shared.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

/// A rune: a skill that is paid for with rune energy. A row of SkillConfig.
struct FuWenData {
    /// Of `useType`. Every other value makes the skill a common one, for a single use.
    enum UseType { ReplacesSkill = 1, NotOffered = 2, NotOfferedEither = 3 };

    int id = 0;
    int index = 0;
    int effectType = 0;
    int useType = 0;
    std::string icon, name, des;
    int cost = 0; // energy
    int jopType = 0;
    int weaponType = 0;
    int skillIndex = 0; // the skill of the weapon that it replaces, from 1
    int skillID = 0;
    std::vector<int> valueIndex;
    std::vector<float> valueBase, valueLevel, valueStage;
    float basePower = 0;
    int NewSkillID = 0; // the skill of the game server that it belongs to

    /// From the cells of a text row; an error for one that is missing or no number.
    void ReadData(std::span<const std::string> lines);

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("index", index);
        v("effectType", effectType);
        v("useType", useType);
        v("icon", icon);
        v("name", name);
        v("des", des);
        v("cost", cost);
        v("jopType", jopType);
        v("weaponType", weaponType);
        v("skillIndex", skillIndex);
        v("skillID", skillID);
        v("valueIndex", valueIndex);
        v("valueBase", valueBase);
        v("valueLevel", valueLevel);
        v("valueStage", valueStage);
        v("basePower", basePower);
        v("NewSkillID", NewSkillID);
    }
};

/// A place for a rune.
struct FuWenInfo {
    int fuWenID = 0, index = 0, level = 0;
};

/// A rune as the game server knows it.
struct ClientSkillRuneInfo {
    std::uint32_t uiSkillRuneID = 0;
    std::uint16_t uiSkillRuneLevel = 0;
    std::uint8_t uiSkillRuneQuality = 0, uiSkillRuneStar = 0;
};

/// A rune as a role holds it.
struct ClientFuWenData {
    int id = 0, level = 0, starLevel = 0, quality = 0;
    bool isActive = false;
    base::Shared<FuWenData> data;

    void SetInfo(const ClientSkillRuneInfo& info);
};

struct FuWenCostData {
    int costItemType = 0, costBaseAmount = 0, costLevelAmount = 0;
};

struct FuWenStageData {
    std::string description;
    std::vector<int> changeAttType;
    std::vector<float> changeAttBaseValue, changeAttLevelValue;
    int skillID = 0;
};

/// How a rune grows, as a text table gives it.
struct SkillFuWenData {
    int ID = 0, index = 0, orignSkillID = 0;
    std::string name;
    int icon = 0;
    std::vector<FuWenCostData> costData;
    std::vector<int> levelUpData;
    FuWenStageData stageData[2];

    void ReadData(std::span<const std::string> columns);
};
