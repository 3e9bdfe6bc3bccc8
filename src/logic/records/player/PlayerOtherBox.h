/*
 * Declares the counters, reward flags and times of the player's daily and weekly activities,
 * grouped into small records that DPlayerOtherBox holds by value. Each record lists its fields
 * once, in Fields, where a visitor gets them by name. A reset enters at the box and goes to those
 * parts that have a method for that period. The daily and weekly resets touch different fields, so
 * their order doesn't matter, but neither stands in for the other.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

class GambUnit : public Record<GambUnit> {
public:
    // Zeroed by the daily and the festival reset alike, so it counts from whichever came last.
    uint32_t BuyCount = 0;

    void OnDailyReset() { BuyCount = 0; }
    void OnFestivalReset() { BuyCount = 0; }

    template<class V>
    void Fields(V& v) {
        v("BuyCount", BuyCount);
    }
};

/// The lottery.
class GambData : public Record<GambData> {
public:
    CArrayEx<GambUnit, 8> GambUnitList;
    // Counts over the week: OnDailyReset reaches only the units and leaves this as it is.
    uint32_t GambCount = 0;
    uint32_t LuckNum = 0; // outlasts the week
    CustomBitArray<24> RewardList;

    void OnDailyReset();
    void OnWeekReset();

    template<class V>
    void Fields(V& v) {
        v("GambUnitList", GambUnitList);
        v("GambCount", GambCount);
        v("LuckNum", LuckNum);
        v("RewardList", RewardList);
    }
};

class GambUnitNormal : public Record<GambUnitNormal> {
public:
    uint32_t GambCount = 0;
    // Not cleared by OnWeekReset, which empties the count and the rewards beside it.
    uint32_t LuckNum = 0;
    CustomBitArray<24> RewardList;

    void OnWeekReset();

    template<class V>
    void Fields(V& v) {
        v("GambCount", GambCount);
        v("LuckNum", LuckNum);
        v("RewardList", RewardList);
    }
};

class GambDataEx : public Record<GambDataEx> {
public:
    // Each of the four units keeps its own count, luck and rewards; the weekly reset visits them
    // one by one.
    CArrayEx<GambUnitNormal, 4> GambNormalList;

    void OnWeekReset();

    template<class V>
    void Fields(V& v) {
        v("GambNormalList", GambNormalList);
    }
};

/// Money charged, in all, today and on days in a row, and the rewards taken for it.
class AccMoneyData : public Record<AccMoneyData> {
public:
    int32_t AccCount = 0;
    // Goes with the overall AccCount, so the daily reset leaves both alone.
    CustomBitArray<32> AccFlag;
    uint32_t AccTimeout = INVALID_ID;
    int32_t DailyAccCount = 0;
    CustomBitArray<3> DailyAccFlag;
    uint32_t LastContDailyAccTime = 0;
    // Length of the run of days. OnDailyReset doesn't judge whether the run was broken and leaves
    // the count, its time and its flags as they are.
    uint8_t ContDailyAccCount = 0;
    CustomBitArray<4> ContDailyAccFlag;
    // Starts at 0 each day, unlike the count of days above.
    int32_t ContDailyAccMoney = 0;

    void OnDailyReset();

    template<class V>
    void Fields(V& v) {
        v("AccCount", AccCount);
        v("AccFlag", AccFlag);
        v("AccTimeout", AccTimeout);
        v("DailyAccCount", DailyAccCount);
        v("DailyAccFlag", DailyAccFlag);
        v("LastContDailyAccTime", LastContDailyAccTime);
        v("ContDailyAccCount", ContDailyAccCount);
        v("ContDailyAccFlag", ContDailyAccFlag);
        v("ContDailyAccMoney", ContDailyAccMoney);
    }
};

/// Money spent, today and on days in a row, and the rewards taken for it. The server alone resets it.
class AccCostData : public Record<AccCostData> {
public:
    uint32_t UpdateTime = 0;
    int32_t DailyAccCount = 0;
    CustomBitArray<3> DailyAccFlag;
    uint32_t LastContDailyAccTime = 0;
    uint8_t ContDailyAccCount = 0;
    CustomBitArray<4> ContDailyAccFlag;
    int32_t ContDailyAccMoney = 0;

    template<class V>
    void Fields(V& v) {
        v("UpdateTime", UpdateTime);
        v("DailyAccCount", DailyAccCount);
        v("DailyAccFlag", DailyAccFlag);
        v("LastContDailyAccTime", LastContDailyAccTime);
        v("ContDailyAccCount", ContDailyAccCount);
        v("ContDailyAccFlag", ContDailyAccFlag);
        v("ContDailyAccMoney", ContDailyAccMoney);
    }
};

/// When each function that starts afresh did so last.
class ResetFuncData : public Record<ResetFuncData> {
public:
    CArray<uint32_t, 15> LastResetFuncTime{INVALID_ID};

    template<class V>
    void Fields(V& v) {
        v("LastResetFuncTime", LastResetFuncTime);
    }
};

/// Honour kills of today and of the day before.
class HonorKillData : public Record<HonorKillData> {
public:
    CustomBitArray<1> FlagList; // today's reward is taken
    // Overwritten with KillCount at each daily reset: after 12 kills today the reset leaves 12
    // here and 0 in KillCount. A second reset with no kills between makes both 0.
    int32_t LastKillCount = 0;
    int32_t KillCount = 0;

    void OnDailyReset();

    template<class V>
    void Fields(V& v) {
        v("FlagList", FlagList);
        v("LastKillCount", LastKillCount, Kept());
        v("KillCount", KillCount, Kept());
    }
};

class FortuneData : public Record<FortuneData> {
public:
    // Outlasts the day and the week; of the three resets here only OnReset reaches it.
    uint32_t Score = 0;
    uint32_t DayAccCount = 0;
    uint32_t DayAccMoney = 0;
    CArray<uint32_t, 2> WeekAccCount;
    CArray<uint32_t, 2> WeekAccMoney;
    uint32_t WeekTotalCostMoney = 0;
    uint32_t WeekTotalScore = 0;
    // Cleared in the same weekly step as LotteryList, so the count and the marks start over
    // together.
    uint32_t LotteryCount = 0;
    CustomBitArray<128> LotteryList;

    void OnDailyReset();
    void OnWeekReset();
    // Cleans the whole record, Score included, where the other two resets pick out fields.
    void OnReset() { CleanUp(); }

    template<class V>
    void Fields(V& v) {
        v("Score", Score);
        v("DayAccCount", DayAccCount);
        v("DayAccMoney", DayAccMoney);
        v("WeekAccCount", WeekAccCount);
        v("WeekAccMoney", WeekAccMoney);
        v("WeekTotalCostMoney", WeekTotalCostMoney);
        v("WeekTotalScore", WeekTotalScore);
        v("LotteryCount", LotteryCount);
        v("LotteryList", LotteryList);
    }
};

/// An offer that is open for a while.
class TimeGift : public Record<TimeGift> {
public:
    uint16_t ID = INVALID_ID;
    uint32_t Timeout = INVALID_ID;
    uint32_t OpenTime = INVALID_ID;
    uint32_t BuyCount = 0;
    uint32_t OfferRewardTimeout = INVALID_ID;
    CustomBitArray<1> FlagList;

    // The ID alone decides; Timeout and OpenTime aren't looked at, so a gift whose time is over
    // still counts as valid.
    bool IsValid() const { return ID != INVALID_ID; }
    // Compares nothing but the ID, so a gift with only its ID set can serve as a search key, as in
    // FindGift.
    bool Equals(const TimeGift& other) const { return ID == other.ID; }

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("Timeout", Timeout);
        v("OpenTime", OpenTime);
        v("BuyCount", BuyCount);
        v("OfferRewardTimeout", OfferRewardTimeout);
        v("FlagList", FlagList);
    }
};

class TimeGiftData : public Record<TimeGiftData> {
public:
    // Holds up to 100 gifts, told apart by ID.
    CustomArray<TimeGift, 100> GiftList;

    /// A gift that is not valid when there is none with that id.
    const TimeGift& FindGift(uint16_t wish_id) const { return GiftList.FindItem({.ID = wish_id}); }

    template<class V>
    void Fields(V& v) {
        v("GiftList", GiftList);
    }
};

/// The main player's counters and flags of daily and weekly activities.
class DPlayerOtherBox : public Record<DPlayerOtherBox> {
public:
    CArray<int32_t, 7> FightList;
    CustomBitArray<7> DailyFightRewarded;
    GambData Gamb;
    GambDataEx GambEx;
    AccMoneyData AccMoney;
    // Has no reset method, so the box's own resets pass it over.
    AccCostData AccCost;
    ResetFuncData ResetFunc;
    HonorKillData HonorKill;
    FortuneData Fortune;
    TimeGiftData TimeGiftInfo;
    uint8_t RefundFlag = 0;

    void OnDailyReset();
    // Doesn't include the daily reset: BuyCount in the Gamb units and the Day fields of Fortune
    // keep their values here. When a new week is also a new day, both methods have to be called.
    void OnWeekReset();

    template<class V>
    void Fields(V& v) {
        v("FightList", FightList);
        v("DailyFightRewarded", DailyFightRewarded);
        v("Gamb", Gamb);
        v("GambEx", GambEx);
        v("AccMoney", AccMoney);
        v("AccCost", AccCost);
        v("ResetFunc", ResetFunc);
        v("HonorKill", HonorKill);
        v("Fortune", Fortune);
        v("TimeGiftInfo", TimeGiftInfo);
        v("RefundFlag", RefundFlag);
    }
};

} // namespace ClientLogic
