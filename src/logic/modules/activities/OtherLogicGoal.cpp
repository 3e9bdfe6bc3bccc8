/*
 * Keeps the records of wispers, daily quests, daily goals and rebirth. A request brings back a
 * whole record, which is copied over the member; later messages change single entries in it.
 * Handlers store first and notify second, and most notices carry the former entry too, so that the
 * presentation can compare. Updates whose day lies outside the list are dropped without a notice.
 */
#include "logic/modules/activities/OtherLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/quests/DailyQuestMessages.h"
#include "logic/records/RecordKey.h"

namespace ClientLogic {

void OtherLogic::RegisterGoals() {
    // RegisterCopy takes the field of the message, the member that it overwrites and the notice to
    // send afterwards, so a plain replacement needs no handler of its own.
    RegisterCopy(&PDGetWisperResult::WisperBox, m_Wisper, &GraphicInterface::OnGetWisperResult);
    RegisterPacketEvent(&OtherLogic::OnWisperPieceUpdate_OnResult);
    RegisterPacketEvent(&OtherLogic::OnWisperUpdate_OnResult);
    RegisterCopy(&PDGetDailyQuestResult::DailyQuestBox, m_DailyQuest, &GraphicInterface::OnGetDailyQuest);
    RegisterPacketEvent(&OtherLogic::OnDailyQuestUpdate_OnResult);
    RegisterPacketEvent(&OtherLogic::OnGetEachDailyQuest_OnResult);
    RegisterCopy(&PDGetDailyGoalBoxResult::DailyGoal, m_DailyGoalBox, &GraphicInterface::OnGetDailyGoalBox);
    RegisterPacketEvent(&OtherLogic::GetDailyGoalUpdate_OnResult);
    RegisterCopy(&PDGetRebornBoxResult::RebornBox, m_RebornBox, &GraphicInterface::OnGetRebornBox);
}

void OtherLogic::GetDailyQuest_OnRequest() { SendPacket(Request<PDGetDailyQuest>()); }
void OtherLogic::GetDailyGoal_OnRequest() { SendPacket(Request<PDGetDailyGoal>()); }
void OtherLogic::GetReborn_OnRequest() { SendPacket(Request<PDGetRebornBox>()); }
void OtherLogic::GetWispserBox_OnRequest() { SendPacket(Request<PDGetWisper>()); }
// Nothing is marked as submitted here; the quest list changes only when a message from the server
// says so.
void OtherLogic::DailyQuestSubmit(uint16_t quest_id) {
    Request<PDDailyQuestSubmit> request;
    request->QuestID = quest_id;
    SendPacket(std::move(request));
}

// A list that is full drops what is new, but the presentation hears of it.

void OtherLogic::OnDailyQuestUpdate_OnResult(const PDDailyQuestUpdate& input) {
    // The day indexes the list directly, so this check must come first. With a list of 7 days, day
    // 6 is the last one accepted.
    if (input.day >= m_DailyQuest.DayList.GetSize()) return;
    // Store returns the entry as it was before, which can't be read from the list any more once
    // the new one is in.
    const DailyQuest before = Store(m_DailyQuest.DayList[input.day].QuestList, input.QuestInfo);
    GetGraphicInterface().OnDailyQuestUpdate(input.day, input.QuestInfo, before);
}

void OtherLogic::OnGetEachDailyQuest_OnResult(const PDGetEachDailyQuest& input) {
    if (input.CurDay >= m_DailyQuest.DayList.GetSize()) return;
    // The current day moves only after the check above, so it can't point past the end of the list
    // by this message.
    m_DailyQuest.CurDay = input.CurDay;
    m_DailyQuest.DayList[input.CurDay].CopyFrom(input.EachDay);
    // This is the same notice as for the whole box, so listeners read the day again from the
    // record.
    GetGraphicInterface().OnGetDailyQuest();
}

void OtherLogic::GetDailyGoalUpdate_OnResult(const PDDailyGoalUpdate& input) {
    // An invalid goal neither takes a place in the list nor reaches the presentation.
    if (!input.DailyGoal.IsValid()) return;
    const CommonGoal before = Store(m_DailyGoalBox.GoalBox.GoalList, input.DailyGoal);
    GetGraphicInterface().OnDailyGoalUpdate(input.DailyGoal, before);
}

void OtherLogic::OnWisperPieceUpdate_OnResult(const PDWisperPieceUpdate& input) {
    const WisperPiece before = Store(m_Wisper.PieceList, input.PieceInfo);
    GetGraphicInterface().OnWisperPieceUpdate(input, before);
}

void OtherLogic::OnWisperUpdate_OnResult(const PDWisperUpdate& input) {
    // The former entry is not needed, as this notice carries only the message.
    Store(m_Wisper.WisperList, input.Wisper);
    GetGraphicInterface().OnWisperUpdate(input);
}

} // namespace ClientLogic
