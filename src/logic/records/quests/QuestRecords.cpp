/*
 * Keeps the player's quest lists in step with what the server reports and what the client does.
 * Quests in progress sit in slots that are emptied in place, done quests are bits by id, repeat
 * quests are indexed by type, and daily counts are searched by id. Most changes to a quest in
 * progress go through GetDoingQuest, which finds its slot.
 */
#include "logic/records/quests/QuestRecords.h"

#include "base/Format.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

void DBQuest::ResetQuestStatus() {
    Flag.CleanUp(0);
    Status = QS_ACCEPTED;
}

const DBQuest* DPlayerQuestBox::GetDoingQuest(uint16_t quest_id) const {
    // Checking IsValid keeps a search for INVALID_ID from returning an empty slot.
    for (const DBQuest& quest : DoingQuest)
        if (quest.IsValid() && quest.QuestID == quest_id) return &quest;
    return nullptr;
}

DBQuest* DPlayerQuestBox::GetDoingQuest(uint16_t quest_id) {
    // Without as_const this would call itself for ever. Casting const away is sound because this
    // object isn't const here.
    return const_cast<DBQuest*>(std::as_const(*this).GetDoingQuest(quest_id));
}

bool DPlayerQuestBox::CanAccept(uint16_t quest_id) const {
    // A full list may still have room, since Remove leaves emptied slots behind.
    return !GetDoingQuest(quest_id) && (!DoingQuest.IsFull() || DoingQuest.FindEmpty() >= 0);
}

void DPlayerQuestBox::Remove(const DBQuest& db) {
    if (DBQuest* quest = GetDoingQuest(db.QuestID)) quest->CleanUp();
}

void DPlayerQuestBox::AbandonQuest(const DBQuest& db, bool inc_day_times) {
    // Counted first, because db may be the very slot that Remove empties, and its QuestID would be
    // lost.
    IncDayTimes(db.QuestID, inc_day_times);
    Remove(db);
}

void DPlayerQuestBox::QuestUpdateInfo_Update(const QuestUpdateInfo& input) {
    if (!input.IsValid()) return;
    // Works both ways: a DoneFlag other than 1 takes the done mark away again.
    SetDoneFlag(input.QuestID, input.DoneFlag == 1);
    // A quest already listed is overwritten even by a Doing that isn't valid; only adding asks for
    // a valid one.
    if (DBQuest* quest = GetDoingQuest(input.QuestID))
        quest->CopyFrom(input.Doing);
    else if (input.Doing.IsValid())
        DoingQuest.Add(input.Doing);
}

void DPlayerQuestBox::QuestUpdate(const DBQuest& input) {
    if (DBQuest* quest = GetDoingQuest(input.QuestID)) quest->CopyFrom(input);
}

void DPlayerQuestBox::IncDayTimes(uint16_t quest_id, bool inc_day_times) {
    if (!inc_day_times) return;
    DBQuestTimes times;
    times.QuestID = quest_id;
    times.DayTimes = 1;
    // Find goes by QuestID, so the new record doubles as the search key. The first call stores 1,
    // the next makes it 2.
    const int32_t index = TimesQuest.Find(times);
    if (index >= 0)
        ++TimesQuest[index].DayTimes;
    else
        TimesQuest.Add(times);
}

const DBQuestTimes* DPlayerQuestBox::GetDaysQuestTimes(uint16_t quest_id) const {
    DBQuestTimes key;
    key.QuestID = quest_id;
    const DBQuestTimes& times = TimesQuest.FindItem(key);
    return times.IsValid() ? &times : nullptr;
}

uint16_t DPlayerQuestBox::GetDaysQuestDayTimes(uint16_t quest_id) const {
    const DBQuestTimes* times = GetDaysQuestTimes(quest_id);
    return times ? times->DayTimes : 0;
}

void DPlayerQuestBox::UpdateRepeatTimes(int32_t repeat_type, uint16_t quest_id, uint16_t day_times,
                                        uint16_t week_times) {
    DBQuestRepeat& repeat = RepeatQuest[repeat_type];
    repeat.QuestID = quest_id;
    repeat.DayTimes = day_times;
    repeat.WeekTimes = week_times;
}

void DPlayerQuestBox::ResetRepeatTimes(uint8_t repeat_type) {
    DBQuestRepeat& repeat = RepeatQuest[repeat_type];
    // Turns the bool into a count: 4 becomes 1 if a quest is recorded, otherwise 0.
    repeat.DayTimes = repeat.IsValid();
}

void DPlayerQuestBox::ResetWeekRepeatTimes(uint8_t repeat_type) {
    DBQuestRepeat& repeat = RepeatQuest[repeat_type];
    repeat.DayTimes = repeat.WeekTimes = repeat.IsValid();
}

std::string DBQuest::ToString() const {
    std::string text = base::Format("{0} {1}\r\n", QuestID, Status);
    for (int32_t i = 0; i < Flag.GetSize(); ++i) text += base::Format("idx:{0}  flag:{1}\r\n", i, Flag[i]);
    return text + base::Format("AcceptTime:{0}\r\n", AcceptTime);
}

std::string DBQuestRepeat::ToString() const { return base::Format("{0} {1} {2}", QuestID, DayTimes, WeekTimes); }

std::string DPlayerQuestBox::ToString() const {
    std::string text = "任务列表\r\n";
    for (const DBQuest& quest : DoingQuest) text += base::Format("{0}status:{1}\r\n", quest.QuestID, quest.Status);
    text += "完成任务\r\n";
    for (int32_t i = 0; i < DoneQuest.GetMaxNum(); ++i)
        if (DoneQuest[i]) text += base::Format("{0},", i);
    text += "循环任务信息\r\n";
    // Goes over all slots, not just the filled ones, as the position is the repeat type.
    for (int32_t i = 0; i < RepeatQuest.GetMaxNum(); ++i) text += RepeatQuest[i].ToString() + ",";
    return text;
}

// DBQuestTimes needs no line of its own, as it derives from DBQuestRepeat and shares that base.
template class Record<DBQuest>;
template class Record<DBQuestRepeat>;
template class Record<QuestUpdateInfo>;
template class Record<DPlayerQuestBox>;

} // namespace ClientLogic
