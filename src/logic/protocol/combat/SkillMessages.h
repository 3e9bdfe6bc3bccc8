/*
 * Declares the data that skill use, the skill list, rune slots and cool-downs put on the wire.
 * Every message holds its fields with defaults and a Fields template that hands them, by name, to
 * a visitor; the shared record code sizes, reads and writes through that one list. The order of
 * the calls in Fields is thus the order on the wire, and both ends must agree on it. Whole
 * collections such as the skill list have messages of their own, beside others that change one
 * position.
 */
#pragma once

#include "logic/records/combat/SkillRecords.h"
#include "logic/records/player/Positions.h"

namespace ClientLogic {

// The use of skills, the main player's skills with their slots and runes, and cool-downs.

/// 559
class PDUseSkill : public Message<PDUseSkill> {
public:
    uint32_t SkillID = INVALID_ID;
    uint32_t ObjID = INVALID_ID; // the caster
    uint32_t TargetID = INVALID_ID;
    POS TargetPos;
    POS SrcPos;
    float Dir = 0;

    // A field left out of this list would keep its default on the receiving side, because nothing
    // else sends it.
    template<class V>
    void Fields(V& v) {
        v("SkillID", SkillID);
        v("ObjID", ObjID);
        v("TargetID", TargetID);
        v("TargetPos", TargetPos);
        v("SrcPos", SrcPos);
        v("Dir", Dir);
    }
};

/// 560
class PDUseSkillResult : public Message<PDUseSkillResult> {
public:
    uint32_t CasterID = INVALID_ID;
    uint32_t SkillID = INVALID_ID;
    uint8_t LogicCount = 0;
    uint32_t TargetID = INVALID_ID;
    POS TargetPos;
    uint32_t LoadingTime = INVALID_ID;
    POS GotoPos; // where the caster moves meanwhile

    template<class V>
    void Fields(V& v) {
        // The caster goes first here, while PDUseSkill sends the skill first. Both are uint32_t,
        // so a mix-up would still decode, with the two ids swapped.
        v("CasterID", CasterID);
        v("SkillID", SkillID);
        v("LogicCount", LogicCount);
        v("TargetID", TargetID);
        v("TargetPos", TargetPos);
        v("LoadingTime", LoadingTime);
        v("GotoPos", GotoPos);
    }
};

/// 561
class PDBreakSkill : public Message<PDBreakSkill> {
public:
    uint32_t CasterID = INVALID_ID;
    uint32_t SkillID = INVALID_ID;
    int32_t Reason = 0;
    uint8_t BreakType = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CasterID", CasterID);
        v("SkillID", SkillID);
        v("Reason", Reason);
        v("BreakType", BreakType);
    }
};

/// 562: a skill is charged.
class PDSkillLoadSuccess : public Message<PDSkillLoadSuccess> {
public:
    uint32_t CasterID = INVALID_ID;
    uint32_t SkillID = INVALID_ID;
    uint32_t TargetID = INVALID_ID;
    POS TargetPos;

    template<class V>
    void Fields(V& v) {
        v("CasterID", CasterID);
        v("SkillID", SkillID);
        v("TargetID", TargetID);
        v("TargetPos", TargetPos);
    }
};

/// 585
class PDGetSkillsResult : public Message<PDGetSkillsResult> {
public:
    PlayerDBSkill Skills;

    template<class V>
    void Fields(V& v) {
        v("Skills", Skills);
    }
};

/// 586
class PDDeleteSkill : public Message<PDDeleteSkill> {
public:
    // One byte, and a position rather than a skill id: sender and receiver must hold the skills in
    // the same order, or the wrong one goes.
    uint8_t Pos = INVALID_ID; // in the list of skills

    template<class V>
    void Fields(V& v) {
        v("Pos", Pos);
    }
};

/// 587
class PDSkillChange : public Message<PDSkillChange> {
public:
    uint8_t Pos = INVALID_ID;
    // The whole entry travels, not a difference, so the receiver needs nothing of the old one to
    // fill it.
    SkillInfo Skill;

    template<class V>
    void Fields(V& v) {
        v("Pos", Pos);
        v("Skill", Skill);
    }
};

// One line of PDSkillLevelUp. It derives from Record without IPacket, so it can't be sent alone.
class SkillLevelUp_Info : public Record<SkillLevelUp_Info> {
public:
    uint32_t SkillID = INVALID_ID;
    uint16_t Level = 255;

    // Goes by the id alone: an entry with a SkillID and the default Level still counts as valid.
    bool IsValid() const { return SkillID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("SkillID", SkillID);
        v("Level", Level);
    }
};
/// 588
class PDSkillLevelUp : public Message<PDSkillLevelUp> {
public:
    // Room for 4 entries; a fifth level-up needs a second message.
    CustomArray<SkillLevelUp_Info, 4> LevelUpList;

    template<class V>
    void Fields(V& v) {
        v("LevelUpList", LevelUpList);
    }
};

/// 589
class PDMountRune : public Message<PDMountRune> {
public:
    uint8_t SlotPos = INVALID_ID;
    uint8_t SpreadPos = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("SlotPos", SlotPos);
        v("SpreadPos", SpreadPos);
    }
};

/// 590: the rune of a slot was spread.
class PDSpreadRune : public Message<PDSpreadRune> {
public:
    // Without a SpreadPos, which PDMountRune and PDEquipRune carry, the message names the slot and
    // nothing finer.
    uint8_t SlotPos = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("SlotPos", SlotPos);
    }
};

/// 591: what the main player's death has changed. Both lists hold 4 values.
class PDDieRewardSpread : public Message<PDDieRewardSpread> {
public:
    CustomArrayValue<uint32_t, 4> OldList;
    CustomArrayValue<uint32_t, 4> NewList;

    template<class V>
    void Fields(V& v) {
        v("OldList", OldList);
        v("NewList", NewList);
    }
};

/// 592
class PDEquipRune : public Message<PDEquipRune> {
public:
    uint8_t SlotPos = INVALID_ID;
    uint8_t SpreadPos = INVALID_ID;
    uint32_t RuneID = INVALID_ID; // the invalid id takes the present one out

    template<class V>
    void Fields(V& v) {
        v("SlotPos", SlotPos);
        v("SpreadPos", SpreadPos);
        v("RuneID", RuneID);
    }
};

/// 593
class PDResetRune : public Message<PDResetRune> {
public:
    uint8_t SlotPos = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("SlotPos", SlotPos);
    }
};

/// 594
class PDSkillSlotChange : public Message<PDSkillSlotChange> {
public:
    uint8_t Slot = INVALID_ID;
    SkillSlotInfo Skill;

    // Cleans the slot record at once, so a fresh message starts from what CleanUp sets, not from
    // SkillSlotInfo's own defaults.
    PDSkillSlotChange() { Skill.CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("Slot", Slot);
        v("Skill", Skill);
    }
};

/// 595
class PDGetSkillSlotResult : public Message<PDGetSkillSlotResult> {
public:
    PlayerDBSkillSlot SkillSlot;

    // Same need as in PDSkillSlotChange, here for the whole set of slots.
    PDGetSkillSlotResult() { SkillSlot.CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("SkillSlot", SkillSlot);
    }
};

/// 596: a cool-down starts, or starts anew.
class PDCDInfo : public Message<PDCDInfo> {
public:
    int32_t ID = 65535;
    // Read it together with TimerType: 5000 means 5 seconds when TimerType is 0, but 5000 seconds
    // when it is 1.
    uint32_t TotalTime = 0;
    uint8_t TimerType = 0; // 1: seconds of server time; else milliseconds of the clock

    bool IsValid() const { return ID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("TotalTime", TotalTime);
        v("TimerType", TimerType);
    }
};

/// 597: what is left of a running one.
class PDCDInfoUpdate : public Message<PDCDInfoUpdate> {
public:
    int32_t ID = 65535;
    // No TimerType comes along, so the unit can't be told from this message alone.
    uint32_t RemainTick = 0;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("RemainTick", RemainTick);
    }
};

/// 598
class PDCDList : public Message<PDCDList> {
public:
    // The entries are full PDCDInfo records, so a field added to that message changes this layout
    // too. At most 32 fit.
    CustomArray<PDCDInfo, 32> CdList;

    template<class V>
    void Fields(V& v) {
        v("CdList", CdList);
    }
};

/// 599
class PDUpdateRuneEnergy : public Message<PDUpdateRuneEnergy> {
public:
    uint8_t RuneEnergyType = INVALID_ID;
    uint8_t RuneEnergyPercent = 0;
    uint8_t AddType = INVALID_ID; // 1: without notice

    template<class V>
    void Fields(V& v) {
        v("RuneEnergyType", RuneEnergyType);
        v("RuneEnergyPercent", RuneEnergyPercent);
        v("AddType", AddType);
    }
};

/// 600: a kill sets a ball of rune energy free.
class PDNotifyRuneBall : public Message<PDNotifyRuneBall> {
public:
    uint32_t KillerID = INVALID_ID;
    uint32_t DierID = INVALID_ID;
    // Sends the same pair of type and percent as PDUpdateRuneEnergy, but with killer and victim
    // instead of AddType.
    uint8_t RuneEnergyType = INVALID_ID;
    uint8_t RuneEnergyPercent = 0;

    template<class V>
    void Fields(V& v) {
        v("KillerID", KillerID);
        v("DierID", DierID);
        v("RuneEnergyType", RuneEnergyType);
        v("RuneEnergyPercent", RuneEnergyPercent);
    }
};

} // namespace ClientLogic
