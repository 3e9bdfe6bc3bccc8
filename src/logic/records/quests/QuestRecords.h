#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// Where the player stands with a quest. The server names those in progress; the client finds out the others.
enum QUEST_STATUS : uint8_t {
    QS_NONE = 0, // there is no such quest
    QS_CANNOT_ACCEPT = 1,
    QS_ACCEPTED = 3,
    QS_CAN_ACCEPT = 4,
    QS_COMPLETE = 5, // ready to hand in
    QS_SUBMITTED = 6,
    QS_FAILED = 7,
    QS_NUM = 8,
};

enum QUEST_TYPE : int32_t {
    QT_MAIN = 0,
    QT_BRANCH = 1,
    QT_DAILY = 2,
    QT_COPY = 3,
    QT_GUILD = 4,
    QT_TEST = 5,
    QT_CHAPTER = 6,
    QT_LIMIT_TIM = 7,
    QT_EPIC = 8,
    // those that can be done again
    QT_REPEAT_BEGIN = 10,
    QT_REPEAT_0 = QT_REPEAT_BEGIN,
    QT_REPEAT_1 = 11,
    QT_REPEAT_END = 30,
    QT_NUM = 31,
};

/// What a quest may wait for. The server counts these events; only for the first two the client can tell by itself
/// whether a quest still waits.
enum QUEST_HOOK_EVENT : int32_t {
    QHE_NONE = 0,
    QHE_ON_GOSSIP_WITH_NPC = 1,
    QHE_ON_USE_FACILITY = 2,
    QHE_ON_NEED_LEVEL,
    QHE_ON_ITEM_CHANGED,
    QHE_ENTER_SCENE,
    QHE_ON_USE_ITEM,
    QHE_ON_OPEN_UI,
    QHE_ON_TRIGGER_SCENARIO,
    QHE_ON_COMPLETE_SCENE,
    QHE_ON_USER_GUIDE = 10,
    QHE_ON_FIND_NPC_WITH_TEMPLATE,
    QHE_ON_KILL_OBJ_REWARD,
    QHE_ON_SET_NEW_CAMP,
    QHE_ON_PVP_COMPLETE,
    QHE_ON_SUBMIT_QUEST_END,
    QHE_ON_ENTER_AREA,
    QHE_ON_USE_PATH_ORUTE,
    QHE_ON_TRANSMISSION,
    QHE_ON_CLIENT_TALK,
    QHE_ON_PRE_TRIGGER_SCENARIO = 20,
    QHE_ON_PAYMENT_ITEM,
    QHE_ON_CAMP_PATH_ORUTE,
    QHE_ON_MATCH_CARNIVAL_ID,
    QHE_ON_KICK_CAMP,
    QHE_ON_UPDATE_CLIENT_PACK,
    QHE_ON_SCRIPT_EVENT,
    QHE_ON_OPEN_TRANSFER,
    QHE_EQUIP_SLOT_LEVELUP,
    QHE_RUNE_LEVEL,
    QHE_HORSE_QUALITY = 30,
    QHE_INSTALL_SPIRIT,
    QHE_FRIEND_COUNT,
    QHE_LIVENESS_COUNT,
    QHE_ON_SUBMIT_REPEAT_QUEST_END,
    QHE_ON_EQUIP_CHANGED,
    QHE_ON_DONATE_ITEM,
    QHE_ON_BRAVE_REWARD,
    QHE_ON_ACCEPT_QUEST,
    QHE_NUM = 39,
};

/// A quest in progress.
class DBQuest : public Record<DBQuest> {
public:
    uint8_t Status = 0;
    uint16_t QuestID = INVALID_ID;
    CArray<int16_t, 7> Flag; // counts towards the goals
    uint32_t AcceptTime = INVALID_ID;

    bool IsValid() const { return QuestID != INVALID_ID; }
    bool Equals(const DBQuest& other) const { return QuestID == other.QuestID; }
    void ResetQuestStatus();
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("Status", Status);
        v("QuestID", QuestID);
        v("Flag", Flag);
        v("AcceptTime", AcceptTime);
    }
};

/// How often quests of a repeatable type were taken, and the last of them.
class DBQuestRepeat : public Record<DBQuestRepeat> {
public:
    uint16_t QuestID = INVALID_ID;
    uint16_t DayTimes = 0;
    uint16_t WeekTimes = 0;

    bool IsValid() const { return QuestID != INVALID_ID; }
    bool Equals(const DBQuestRepeat& other) const { return QuestID == other.QuestID; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("QuestID", QuestID);
        v("DayTimes", DayTimes);
        v("WeekTimes", WeekTimes);
    }
};
/// How often a quest with a daily limit was handed in today.
class DBQuestTimes : public DBQuestRepeat {};

/// News of one quest. A clean one says "done".
class QuestUpdateInfo : public Record<QuestUpdateInfo> {
public:
    uint16_t QuestID = INVALID_ID;
    uint8_t DoneFlag = 1; // done only if 1
    DBQuest Doing;

    bool IsValid() const { return QuestID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("QuestID", QuestID);
        v("DoneFlag", DoneFlag);
        v("Doing", Doing);
    }
};

/// All that the server keeps of the player's quests. Quests with ids of 6144 and above are never done.
class DPlayerQuestBox : public Record<DPlayerQuestBox> {
public:
    CustomArray<DBQuest, 50> DoingQuest;
    CustomBitArray<6144> DoneQuest;             // by quest
    CustomArray<DBQuestRepeat, 20> RepeatQuest; // by repeat type, whatever the count
    CustomArray<DBQuestTimes, 60> TimesQuest;

    bool IsDone(uint16_t quest_id) const { return DoneQuest[quest_id]; }
    void SetDoneFlag(uint16_t quest_id, bool is_done) { DoneQuest.Set(quest_id, is_done); }
    void SubmitQuest(uint16_t quest_id) { SetDoneFlag(quest_id, true); }

    /// Null when the quest isn't in progress.
    DBQuest* GetDoingQuest(uint16_t quest_id);
    const DBQuest* GetDoingQuest(uint16_t quest_id) const;
    /// Whether there is room for it.
    bool CanAccept(uint16_t quest_id) const;
    void Remove(const DBQuest& db);
    void AbandonQuest(const DBQuest& db, bool inc_day_times);
    void QuestUpdateInfo_Update(const QuestUpdateInfo& input);
    /// Changes a quest in progress, and adds none.
    void QuestUpdate(const DBQuest& input);

    void IncDayTimes(uint16_t quest_id, bool inc_day_times);
    /// Null when the quest wasn't handed in today.
    const DBQuestTimes* GetDaysQuestTimes(uint16_t quest_id) const;
    uint16_t GetDaysQuestDayTimes(uint16_t quest_id) const;
    void ResetDaysTimes() { TimesQuest.CleanUp(); }

    // Repeat types are 0 to 19. For others there is an empty record, and nothing is stored.
    const DBQuestRepeat& GetRepeatQuest(int32_t repeat_type) const { return RepeatQuest[repeat_type]; }
    void UpdateRepeatTimes(int32_t repeat_type, uint16_t quest_id, uint16_t day_times, uint16_t week_times);
    /// The quest last taken counts for the new day, or week, too.
    void ResetRepeatTimes(uint8_t repeat_type);
    void ResetWeekRepeatTimes(uint8_t repeat_type);

    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("DoingQuest", DoingQuest);
        v("DoneQuest", DoneQuest);
        v("RepeatQuest", RepeatQuest);
        v("TimesQuest", TimesQuest);
    }
};

} // namespace ClientLogic
