#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// A small task of one day.
class DailyQuest : public Record<DailyQuest> {
public:
    uint16_t QuestID = INVALID_ID;
    uint8_t State = INVALID_ID;
    CArray<int32_t, 2> FlagList;

    bool IsValid() const { return QuestID != INVALID_ID; }
    bool IsComplete() const { return State == 1 || State == 2; }
    bool Equals(const DailyQuest& other) const { return QuestID == other.QuestID; }

    template<class V>
    void Fields(V& v) {
        v("QuestID", QuestID);
        v("State", State);
        v("FlagList", FlagList);
    }
};

class EachDailyQuest : public Record<EachDailyQuest> {
public:
    CustomArray<DailyQuest, 20> QuestList;
    CustomBitArray<2> FlagList; // 0: the day's reward is taken
    uint16_t BuyCount = 0;
    uint16_t BuyCount2 = 0;

    static bool IsValid() { return true; }
    /// An invalid one when there is none.
    const DailyQuest& FindQuest(uint16_t quest_id) const;

    template<class V>
    void Fields(V& v) {
        v("QuestList", QuestList);
        v("FlagList", FlagList);
        v("BuyCount", BuyCount);
        v("BuyCount2", BuyCount2);
    }
};

/// The days of a week. Its size counts every day as an empty one, whatever travels.
class PlayerDBDailyQuestBox : public Record<PlayerDBDailyQuestBox> {
public:
    CArrayEx<EachDailyQuest, 7> DayList;
    uint8_t CurDay = INVALID_ID;

    /// Nothing: the server sends the new day.
    void OnDailyReset() {}

    template<class V>
    void Fields(V& v) {
        v("DayList", DayList);
        v("CurDay", CurDay);
    }
};

class CommonGoal : public Record<CommonGoal> {
public:
    uint16_t GoalID = INVALID_ID;
    uint8_t State = 0;
    CArray<int32_t, 8> FlagList;

    bool IsValid() const { return GoalID != INVALID_ID; }
    bool Equals(const CommonGoal& other) const { return GoalID == other.GoalID; }

    template<class V>
    void Fields(V& v) {
        v("GoalID", GoalID);
        v("State", State);
        v("FlagList", FlagList);
    }
};

class CommonGoalBox : public Record<CommonGoalBox> {
public:
    CustomArray<CommonGoal, 8> GoalList;

    /// An invalid one when there is none.
    const CommonGoal& FindGoal(uint16_t piece_id) const;

    template<class V>
    void Fields(V& v) {
        v("GoalList", GoalList);
    }
};

class DDailyGoalBox : public Record<DDailyGoalBox> {
public:
    uint8_t CurDay = INVALID_ID;
    uint8_t IsAllReward = 0; // 1: the reward for all goals is taken
    CommonGoalBox GoalBox;
    uint16_t RandRewardID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CurDay", CurDay);
        v("IsAllReward", IsAllReward);
        v("GoalBox", GoalBox);
        v("RandRewardID", RandRewardID);
    }
};

/// The goals on the way to the player's next rebirth.
class DRebornBox : public Record<DRebornBox> {
public:
    CustomBitArray<8> GoalUnlockList;
    uint8_t CurPhase = 0;

    template<class V>
    void Fields(V& v) {
        v("GoalUnlockList", GoalUnlockList);
        v("CurPhase", CurPhase);
    }
};

} // namespace ClientLogic
