#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// A horse that the player owns.
class HorseInfo : public Record<HorseInfo> {
public:
    int32_t HorseID = INVALID_ID;
    uint32_t Timeout = INVALID_ID; // invalid: it stays for good
    uint8_t Star = 0;
    int32_t Exp = 0;
    uint32_t TotalTime = 0; // prolongs it

    bool IsValid() const { return HorseID != INVALID_ID; }
    bool Equals(const HorseInfo& other) const { return HorseID == other.HorseID; }
    uint32_t GetRealTimeout() const { return Timeout != INVALID_ID ? Timeout + TotalTime : Timeout; }
    bool IsTimeout(uint32_t cur_time) const { return Timeout != INVALID_ID && cur_time >= Timeout + TotalTime; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("HorseID", HorseID);
        v("Timeout", Timeout);
        v("Star", Star);
        v("Exp", Exp);
        v("TotalTime", TotalTime);
    }
};

/// How often a slot was used.
class HorseSlotInfo : public Record<HorseSlotInfo> {
public:
    uint32_t TotalTimes = 0;
    uint32_t DailyTimes = 0;

    static bool IsValid() { return true; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("TotalTimes", TotalTimes);
        v("DailyTimes", DailyTimes);
    }
};

/// How far a type of horse has grown.
class HorseIntensify : public Record<HorseIntensify> {
public:
    uint16_t HorseID = INVALID_ID; // the one that stands for the type
    uint8_t Star = 0;
    int32_t Bless = 0;
    int32_t UseHorseID = INVALID_ID;    // the one that is ridden; for type 0 only
    int32_t TransferHorse = INVALID_ID; // the one whose looks the type has taken
    int32_t Exp = 0;
    CustomArray<HorseSlotInfo, 3> SlotList;

    bool IsValid() const { return HorseID != INVALID_ID; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("HorseID", HorseID);
        v("Star", Star);
        v("Bless", Bless);
        v("UseHorseID", UseHorseID);
        v("TransferHorse", TransferHorse);
        v("Exp", Exp);
        v("SlotList", SlotList);
    }
};

class DHorseBox : public Record<DHorseBox> {
public:
    CustomArray<HorseInfo, 200> HorseList;
    CustomArray<HorseIntensify, 5> IntensifyList; // by type
    int64_t HorseEffectInsID = INVALID_ID;
    uint32_t SkillID = INVALID_ID;

    /// An invalid one when the player doesn't own it.
    const HorseInfo& FindHorseInfo(int32_t horse_id) const;
    /// The player's mount, to be changed, or null.
    HorseInfo* GetOwned(int32_t horse_id);
    int32_t AddHorseInfo(const HorseInfo& src) { return HorseList.Add(src); }
    void RemoveHorseInfo(int32_t horse_id);
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("HorseList", HorseList);
        v("IntensifyList", IntensifyList);
        v("HorseEffectInsID", HorseEffectInsID);
        v("SkillID", SkillID);
    }
};

} // namespace ClientLogic
