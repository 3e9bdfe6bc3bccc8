/*
 * Describes the messages about repeatable quests, daily quests, daily goals and the reborn box.
 * Each class passes its members to a visitor through Fields in the order of their declaration, so
 * that order is part of the format. Some messages bring a whole box (832, 861, 865), while 833 and
 * 862 carry a single entry of such data.
 */
#pragma once

#include "logic/records/activities/GoalRecords.h"

namespace ClientLogic {

// Quests and goals that come back by the day or the week.

/// 769: the next quest of a repeatable type.
class PDAcceptRepeatQuest : public Message<PDAcceptRepeatQuest> {
public:
    uint8_t RepeatType = 0;

    template<class V>
    void Fields(V& v) {
        // A new message holds 0 here, but ResetTo names INVALID_ID, so a message that was reset
        // differs from one just built.
        v("RepeatType", RepeatType, base::ResetTo(INVALID_ID));
    }
};
/// 770: how often it was done.
class PDUpdateRepeatQuestTimes : public Message<PDUpdateRepeatQuestTimes> {
public:
    uint8_t RepeatType = INVALID_ID;
    uint16_t QuestID = INVALID_ID;
    uint16_t DayTimes = 0;
    uint16_t WeekTimes = 0;

    template<class V>
    void Fields(V& v) {
        v("RepeatType", RepeatType);
        v("QuestID", QuestID);
        v("DayTimes", DayTimes);
        v("WeekTimes", WeekTimes);
    }
};

/// 832: the quests of seven days.
class PDGetDailyQuestResult : public Message<PDGetDailyQuestResult> {
public:
    PlayerDBDailyQuestBox DailyQuestBox;

    template<class V>
    void Fields(V& v) {
        v("DailyQuestBox", DailyQuestBox);
    }
};
/// 833
class PDDailyQuestUpdate : public Message<PDDailyQuestUpdate> {
public:
    // Goes with QuestInfo, as the message carries one quest and not its whole day.
    uint8_t day = INVALID_ID;
    DailyQuest QuestInfo;

    template<class V>
    void Fields(V& v) {
        v("day", day);
        v("QuestInfo", QuestInfo);
    }
};
/// 834
class PDDailyQuestSubmit : public Message<PDDailyQuestSubmit> {
public:
    // No day comes with it, so the receiver has to find the quest by this ID alone.
    uint16_t QuestID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("QuestID", QuestID);
    }
};
/// 835: a new day has come, with these quests.
class PDGetEachDailyQuest : public Message<PDGetEachDailyQuest> {
public:
    uint8_t CurDay = INVALID_ID;
    EachDailyQuest EachDay;

    template<class V>
    void Fields(V& v) {
        v("CurDay", CurDay);
        v("EachDay", EachDay);
    }
};

/// 861
class PDGetDailyGoalBoxResult : public Message<PDGetDailyGoalBoxResult> {
public:
    DDailyGoalBox DailyGoal;

    template<class V>
    void Fields(V& v) {
        v("DailyGoal", DailyGoal);
    }
};
/// 862
class PDDailyGoalUpdate : public Message<PDDailyGoalUpdate> {
public:
    // One goal, although the member of the same name in 861 is the whole box.
    CommonGoal DailyGoal;

    template<class V>
    void Fields(V& v) {
        v("DailyGoal", DailyGoal);
    }
};
/// 865
class PDGetRebornBoxResult : public Message<PDGetRebornBoxResult> {
public:
    DRebornBox RebornBox;

    template<class V>
    void Fields(V& v) {
        v("RebornBox", RebornBox);
    }
};

} // namespace ClientLogic
