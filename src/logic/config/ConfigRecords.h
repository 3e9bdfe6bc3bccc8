#pragma once

#include <cstdint>

namespace ClientLogic {

/// Where a skill stands on the skill bar.
struct SkillSlotPosConf {
    std::uint32_t SkillID = 0; // not filled: the record is reached through its skill
    std::uint8_t SlotPos = 0;
    std::uint8_t Branch = 0; // 255 for the skills that both branches share
    std::uint8_t SkillPos = 0;
};

/// What one level of one arena rank asks and gives.
class PvpLevelConfig {
public:
    PvpLevelConfig(std::int32_t levelUpExp, std::int32_t rewardItem)
        : m_LevelUpExp(levelUpExp), m_RewardItem(static_cast<std::uint32_t>(rewardItem)) {}

    std::int32_t LevelUpExp() const { return m_LevelUpExp; }
    std::uint32_t RewardItem() const { return m_RewardItem; }

private:
    std::int32_t m_LevelUpExp;
    std::uint32_t m_RewardItem;
};

enum CAMP_RELATION_TYPE : std::int32_t { CAMP_ENEMY = -1, CAMP_NEUTRAL = 0, CAMP_FRIEND = 1 };

} // namespace ClientLogic
