/*
 * Models the player's state in the parts of a festival as records. Each record's Fields hands its
 * members by name to the visitor it is given, and DFestivalBox does so with the parts, so one
 * visit can descend from the box to single counts and flags. A part's OnReset cleans that part
 * alone and leaves its neighbours in the box as they are.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

// A festival is made of parts that the server switches on and off one by one. Each has a record, which OnReset empties
// when the part begins anew.

class FestivalSign : public Record<FestivalSign> {
public:
    CustomBitArray<32> FlagList;

    // The caller keeps idx within 0 to 31, as the list has 32 bits.
    void SetFlag(int32_t idx, bool is_bo) { FlagList.Set(idx, is_bo); }
    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("FlagList", FlagList);
    }
};

/// Money charged, and the rewards taken for it.
class FestivalAccMoney : public Record<FestivalAccMoney> {
public:
    CustomBitArray<30> FlagList;
    int32_t AccMoneyCount = 0;

    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("FlagList", FlagList);
        v("AccMoneyCount", AccMoneyCount);
    }
};

class FestivalHotSpot : public Record<FestivalHotSpot> {
public:
    uint16_t HotSpotID = INVALID_ID;
    uint8_t State = INVALID_ID;
    CArray<int32_t, 2> FlagList;

    bool IsValid() const { return HotSpotID != INVALID_ID; }
    // States 1 and 2 both count as complete. A new record holds 255 here and so doesn't.
    bool IsComplete() const { return State == 1 || State == 2; }
    // Compares the ids alone: entries with one id but different states are equal, and so are two
    // that name nothing.
    bool Equals(const FestivalHotSpot& other) const { return HotSpotID == other.HotSpotID; }

    template<class V>
    void Fields(V& v) {
        v("HotSpotID", HotSpotID);
        v("State", State);
        v("FlagList", FlagList);
    }
};

class FestivalHotSpotBox : public Record<FestivalHotSpotBox> {
public:
    CustomArray<FestivalHotSpot, 30> HotSpotList;
    CustomBitArray<10> RewardFlagList;

    /// An invalid one when there is none.
    const FestivalHotSpot& FindQuest(uint16_t quest_id) const;
    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("HotSpotList", HotSpotList);
        v("RewardFlagList", RewardFlagList);
    }
};

class FestivalGambBox : public Record<FestivalGambBox> {
public:
    uint16_t RollCount = 0;
    uint8_t PoolIndex = 0;

    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("RollCount", RollCount);
        v("PoolIndex", PoolIndex);
    }
};

class FestivalGuildSubject : public Record<FestivalGuildSubject> {
public:
    CustomBitArray<1> FlagList; // the reward is taken

    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("FlagList", FlagList);
    }
};

class FestivalFirstAccMoneyDayData : public Record<FestivalFirstAccMoneyDayData> {
public:
    uint32_t AccMoneyCount = 0;
    CustomBitArray<20> RewardList;

    // A day carries no id that could be missing, so one with nothing charged is valid too.
    static bool IsValid() { return true; }

    template<class V>
    void Fields(V& v) {
        v("AccMoneyCount", AccMoneyCount);
        v("RewardList", RewardList);
    }
};

class FestivalFirstAccMoneyWeekData : public Record<FestivalFirstAccMoneyWeekData> {
public:
    CArrayEx<FestivalFirstAccMoneyDayData, 7> DayDataList;
    // Stored apart from the daily counts: changing a day's AccMoneyCount doesn't change this one.
    uint32_t WeekAccMoneyCount = 0;
    CustomBitArray<20> WeekRewardList;

    // Cleans the days, the week's count and its rewards together. Called on WeekData, it leaves
    // FirstWeekData untouched.
    void OnResetWeek() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("DayDataList", DayDataList);
        v("WeekAccMoneyCount", WeekAccMoneyCount);
        v("WeekRewardList", WeekRewardList);
    }
};

/// Money charged in the first seven days, and in the week after them that is running.
class FestivalFirstAccMoney : public Record<FestivalFirstAccMoney> {
public:
    FestivalFirstAccMoneyWeekData FirstWeekData;
    FestivalFirstAccMoneyWeekData WeekData;

    // Empties both weeks, where OnResetWeek empties just the one it is called on.
    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("FirstWeekData", FirstWeekData);
        v("WeekData", WeekData);
    }
};

class FestivalRaffle : public Record<FestivalRaffle> {
public:
    uint32_t RaffleCount = 0;
    CustomBitArray<24> RaffleFlag; // the places hit
    // Has room for 24 values, as many as RaffleFlag has bits.
    CustomArrayValue<uint8_t, 24> RaffleList;
    CustomBitArray<24> RaffleAccRewardFlag;
    uint32_t AccMoneyCount = 0;

    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("RaffleCount", RaffleCount);
        v("RaffleFlag", RaffleFlag);
        v("RaffleList", RaffleList);
        v("RaffleAccRewardFlag", RaffleAccRewardFlag);
        v("AccMoneyCount", AccMoneyCount);
    }
};

class DFestivalBox : public Record<DFestivalBox> {
public:
    FestivalSign SignInfo;
    FestivalAccMoney AccMoney;
    FestivalHotSpotBox HotSpotBox;
    FestivalGambBox GambBox;
    // Has the type of AccMoney but a state of its own: resetting one keeps the other's count and
    // rewards.
    FestivalAccMoney AccMoney2;
    FestivalGuildSubject GuildSubjectInfo;
    FestivalFirstAccMoney FirstAccMoney;
    FestivalRaffle Raffle;

    template<class V>
    void Fields(V& v) {
        v("SignInfo", SignInfo);
        v("AccMoney", AccMoney);
        v("HotSpotBox", HotSpotBox);
        v("GambBox", GambBox);
        v("AccMoney2", AccMoney2);
        v("GuildSubjectInfo", GuildSubjectInfo);
        v("FirstAccMoney", FirstAccMoney);
        v("Raffle", Raffle);
    }
};

} // namespace ClientLogic
