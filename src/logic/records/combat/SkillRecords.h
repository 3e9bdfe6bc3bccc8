#pragma once

#include "logic/config/ConfigFwd.h"
#include "logic/config/TableWatch.h"
#include "logic/wire/Record.h"

namespace ClientLogic {

/// The positions of the skills that every branch has.
constexpr bool IsSkillPosCommonSkill(int32_t pos) { return pos == 0 || pos == 7; }

/// A learned skill, and what the configuration says of it. Its rows are looked up when somebody first asks, and again
/// when the record holds another skill or the tables are others. Without them each question has its own default: mostly
/// 0, no text or no list.
class SkillInfo : public Record<SkillInfo> {
public:
    /// The "SubType" of the templates of runes.
    static constexpr int32_t RuneType = 2;

    uint32_t SkillID = INVALID_ID;
    uint16_t Level = 1;
    uint16_t RuneLevel = 1;
    uint16_t RuneStar = 0;
    uint16_t RuneQuality = 0;

    bool IsValid() const { return SkillID != INVALID_ID; }
    bool Equals(const SkillInfo& other) const { return SkillID == other.SkillID; }
    std::string ToString() const;

    const RowPtr& GetSkillConfig() const;
    const RowPtr& GetSkillTmpConfig() const;
    DBCList GetComposeCost() const;
    /// An entry of the skill's "RuneOption".
    DBCPtr GetSubDBC(std::string_view subKey) const;
    int32_t GetSkillLevelParam() const { return GetRuneOption("SKILL_UP_PARAM"); }
    int32_t GetRuneLevelParam() const { return GetRuneOption("RUNE_LEVEL_UP_PARAM"); }
    int32_t GetRuneStarParam() const { return GetRuneOption("RUNE_STAR_PARAM"); }
    int32_t GetItemID() const { return GetRuneOption("RUNE_ITEMID"); }
    int32_t GetCost() const;
    int32_t GetRuneQuality() const;
    int32_t GetBranch() const { return GetTemplateInt("Branch", 0); }
    int32_t GetPos() const { return GetTemplateInt("Pos", 0); }
    int32_t GetRoleType() const { return GetTemplateInt("Role", 0); }
    int32_t GetIcon() const { return GetTemplateInt("Icon", -1); }
    int32_t GetPriority() const { return GetTemplateInt("Priority", 0); }
    int32_t GetTemplateType() const { return GetTemplateInt("SubType", 0); }
    int32_t GetTemplateID() const;
    std::string_view GetName() const;
    std::string_view GetDescInfo() const;
    std::string_view GetTemplateDesc() const;
    bool IsCommonRune() const;

    template<class V>
    void Fields(V& v) {
        v("SkillID", SkillID);
        v("Level", Level);
        v("RuneLevel", RuneLevel);
        v("RuneStar", RuneStar);
        v("RuneQuality", RuneQuality);
    }

private:
    void FindRows() const;
    int32_t GetRuneOption(std::string_view subKey) const;
    int32_t GetTemplateInt(const char* column, int32_t withoutRow) const;

    // The rows of the skill that they were looked up for, and of the tables of that time.
    mutable TableWatch m_tables;
    mutable uint32_t m_configID = INVALID_ID;
    mutable RowPtr m_skillConfig;
    mutable RowPtr m_template;
};

class PlayerDBSkill : public Record<PlayerDBSkill> {
public:
    CustomArray<SkillInfo, 200> SkillList;

    /// An invalid one, of level 1, when the player hasn't learned it.
    const SkillInfo& GetSkill(uint32_t skill_id) const;
    bool IsActiveSkill(uint32_t skill_id) const { return GetSkill(skill_id).IsValid(); }
    /// Each skill once, in the order of their places. All places are looked at, as what is learned during play may
    /// stand beyond the count.
    std::vector<const SkillInfo*> GetLearned() const;

    template<class V>
    void Fields(V& v) {
        v("SkillList", SkillList);
    }
};

/// A skill slot with its runes. A new one holds zeros and no runes.
class SkillSlotInfo : public Record<SkillSlotInfo> {
public:
    uint32_t SkillID = 0;
    uint32_t RealSkillID = 0; // what the server uses instead, such as a rune's variant
    uint8_t IsActive = 0;
    CArray<uint32_t, 2> RuneIDList{INVALID_ID};
    uint8_t IsSpread = 0;
    uint16_t RuneLevel = 0;

    bool CanUse() const { return IsActive != 0 && SkillID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("SkillID", SkillID, base::ResetTo(INVALID_ID));
        v("RealSkillID", RealSkillID, base::ResetTo(INVALID_ID));
        v("IsActive", IsActive);
        v("RuneIDList", RuneIDList);
        v("IsSpread", IsSpread);
        v("RuneLevel", RuneLevel, base::ResetTo(1));
    }
};

class PlayerDBSkillSlot : public Record<PlayerDBSkillSlot> {
public:
    CArrayEx<SkillSlotInfo, 17> SkillSlotList;
    CArray<uint16_t, 3> RuneEnergy;

    template<class V>
    void Fields(V& v) {
        v("SkillSlotList", SkillSlotList);
        v("RuneEnergy", RuneEnergy);
    }
};

} // namespace ClientLogic
