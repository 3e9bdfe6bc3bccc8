/*
 * Keeps the main player's quests in step with the server. The request methods send a packet and
 * leave the stored quests alone; the answers come back to the handlers that
 * RegisterPacketEventList connects. A packet handler that changes a quest writes m_QuestBox first,
 * and m_NeedItemBox where needed items are concerned, then renews the NPC marks and tells the user
 * interface, so that whoever is told finds the new state. Events of the main player bring the
 * rest: changed item counts and the daily and weekly resets.
 */
#include "logic/modules/quests/QuestLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/quests/DailyQuestMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/records/RecordKey.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void QuestLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&QuestLogic::AcceptQuest_OnResult);
    RegisterPacketEvent(&QuestLogic::SubmitQuest_OnResult);
    RegisterPacketEvent(&QuestLogic::OnQuestStatus);
    RegisterPacketEvent(&QuestLogic::OnQuestList);
    RegisterPacketEvent(&QuestLogic::QuestRemove_OnResult);
    RegisterPacketEvent(&QuestLogic::OnQuestUpdateInfo);
    RegisterPacketEvent(&QuestLogic::OnNotifyAcceptQuest);
    RegisterPacketEvent(&QuestLogic::OnRepeatUpdateTimes);
}

bool QuestLogic::Init() {
    // Only the item's id is taken from the event; the handler reads the current number from
    // ItemLogic itself.
    RegisterEvent(MainPlayerEvent::ItemNum, [this](const base::ObjectRef&, int32_t item_id, uint64_t, Args*) {
        OnItemNumUpdate_Quest(static_cast<uint32_t>(item_id));
    });
    RegisterEvent(MainPlayerEvent::ResetDaily, &QuestLogic::OnResetDaily_Quest);
    RegisterEvent(MainPlayerEvent::ResetWeek, &QuestLogic::OnResetWeek_Quest);
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &QuestLogic::OnEnterSceneFirst);
    return true;
}

void QuestLogic::OnLeaveScene(int flag) {
    // Other flags leave both boxes as they are, so quests outlast an ordinary change of scene.
    if (flag == 1) CleanUp();
}

void QuestLogic::CleanUp() {
    m_QuestBox.CleanUp();
    m_NeedItemBox.CleanUp();
}

// The result has to be tested before use: the handlers for accepted, submitted and removed quests
// stop when there is no row.
RowPtr QuestLogic::GetQuestConf(uint16_t quest_id) const { return GetClientConfig()->GetRow("Quest", quest_id); }
void QuestLogic::UpdateNpcMarks(uint16_t quest_id) { GetLogic<NPCLogic>().OnNpcQuestStatusUpdate(quest_id); }
void QuestLogic::UpdateAllSpecialObj() { GetLogic<BaseLogic>().OnUpdateAllSpecialObj(); }

// The order of the tests decides. A quest that is marked as done counts as submitted even if it
// also stands among those in progress, and CanAcceptQuest is asked only when neither applies.
uint8_t QuestLogic::GetQuestStatus(uint16_t quest_id) const {
    if (!GetQuestConf(quest_id)) return QS_NONE;
    if (m_QuestBox.IsDone(quest_id)) return QS_SUBMITTED;
    const DBQuest& quest = m_QuestBox.DoingQuest.FindItem(KeyOf(&DBQuest::QuestID, quest_id));
    if (quest.IsValid()) return quest.Status;
    return CanAcceptQuest(quest_id) ? QS_CAN_ACCEPT : QS_CANNOT_ACCEPT;
}

// Nothing is stored yet: the quest enters the box in AcceptQuest_OnResult, and a refusal leaves no
// trace to undo.
void QuestLogic::AcceptQuest_OnRequest(uint16_t quest_id, uint32_t obj_id) {
    Request<PDAcceptQuest> request;
    request->NpcID = obj_id;
    request->QuestID = quest_id;
    SendPacket(std::move(request));
}
void QuestLogic::AccpetRepeatQuest_OnRequest(uint8_t repeat_type) {
    Request<PDAcceptRepeatQuest> request;
    request->RepeatType = repeat_type;
    SendPacket(std::move(request));
}
void QuestLogic::SubmitQuest_OnRequest(uint16_t quest_id, uint32_t obj_id) {
    Request<PDSubmitQuest> request;
    request->NpcID = obj_id;
    request->QuestID = quest_id;
    SendPacket(std::move(request));
}
// The quest stays in progress until QuestRemove_OnResult takes it out.
void QuestLogic::AbandonQuest_OnRequest(uint16_t quest_id) {
    Request<PDAbandonQuest> request;
    request->QuestID = quest_id;
    SendPacket(std::move(request));
}
void QuestLogic::ClientHookEvent_OnRequest(uint8_t opt_type, int32_t param0, int32_t param1, int32_t param2) {
    Request<PDQuestClientHookEvent> request;
    request->OptType = opt_type;
    request->Param0 = param0;
    request->Param1 = param1;
    request->Param2 = param2;
    SendPacket(std::move(request));
}

void QuestLogic::OnEnterSceneFirst() {
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::QuestEnterScene, {});
}

void QuestLogic::AcceptQuest_OnResult(const PDAcceptQuestResult& input) {
    // A refusal is shown to the player and ends here, before any box is touched.
    if (input.Result != 0) return GetGraphicInterface().OnServerError(input.Result, "");
    const uint16_t quest_id = input.Data.QuestID;
    const RowPtr conf = GetQuestConf(quest_id);
    // Without a row the quest isn't stored at all, because the items that it needs couldn't be
    // looked up.
    if (!conf) return;
    m_QuestBox.DoingQuest.Add(input.Data);
    m_NeedItemBox.OnAcceptQuest(quest_id, conf->GetDBCList("DropOnAccepted"));
    UpdateNpcMarks(quest_id);
    GetGraphicInterface().OnAcceptQuest(quest_id);
    UpdateAllSpecialObj();
}

void QuestLogic::SubmitQuest_OnResult(const PDSubmitQuestResult& input) {
    // An id that the table doesn't know changes nothing and isn't announced.
    if (!GetQuestConf(input.QuestID)) return;
    m_QuestBox.SubmitQuest(input.QuestID);
    m_QuestBox.Remove(KeyOf(&DBQuest::QuestID, input.QuestID));
    UpdateNpcMarks(input.QuestID);
    GetGraphicInterface().OnSubmitQuest(input.QuestID);
}

void QuestLogic::OnQuestStatus(const PDQuestStatus& input) {
    // Has to be worked out before QuestUpdate, which brings in the new counters; afterwards there
    // would be nothing left to compare with. A quest that isn't in the box yet doesn't count as
    // progress.
    const DBQuest* quest = std::as_const(m_QuestBox).GetDoingQuest(input.Data.QuestID);
    const bool isProgress = quest && !quest->Flag.Compare(input.Data.Flag);
    m_QuestBox.QuestUpdate(input.Data);
    UpdateNpcMarks(input.Data.QuestID);
    GetGraphicInterface().OnUpdateQuest(input.Data.QuestID);
    // A change of the status alone doesn't get here; the special objects are renewed only when the
    // counters differ.
    if (isProgress) UpdateAllSpecialObj();
}

void QuestLogic::OnQuestList(const PDQuestList& input) {
    // Takes over the whole list first, since OnLoadQuestData then works on what has been copied.
    m_QuestBox.CopyFrom(input.Data);
    OnLoadQuestData();
    UpdateAllSpecialObj();
    GetGraphicInterface().OnInitQuest();
}

// Makes a freshly copied list usable: quests without a row are emptied, and those still at
// QS_ACCEPTED register the items that they need. Quests in another state register none.
void QuestLogic::OnLoadQuestData() {
    for (DBQuest& quest : m_QuestBox.DoingQuest) {
        if (!quest.IsValid()) continue;
        const RowPtr conf = GetQuestConf(quest.QuestID);
        if (!conf)
            quest.CleanUp();
        else if (quest.Status == QS_ACCEPTED)
            m_NeedItemBox.OnAcceptQuest(quest.QuestID, conf->GetDBCList("DropOnAccepted"));
    }
    // Has to follow the loop above, which fills ItemList. The items may have been in the bag
    // before the list came, and no event would report them now.
    for (const auto& [item_id, need] : m_NeedItemBox.ItemList) OnItemNumUpdate_Quest(item_id);
    UpdateNpcMarks(INVALID_ID);
}

void QuestLogic::QuestRemove_OnResult(const PDRemoveQuestResult& input) {
    const RowPtr conf = GetQuestConf(input.QuestID);
    if (!conf) return;
    // Says whether the removal uses up one of the day's turns. With IsSubmit 1 and DayTotalTimes 3
    // it does; with DayTotalTimes 0, or with no such value, which reads as -1, it doesn't. An
    // abandoned quest, where IsSubmit isn't 1, never does.
    const bool isCounted = input.IsSubmit == 1 && conf->GetInt("DayTotalTimes", -1) > 0;
    m_QuestBox.AbandonQuest(KeyOf(&DBQuest::QuestID, input.QuestID), isCounted);
    m_NeedItemBox.OnRemoveQuest(input.QuestID);
    UpdateNpcMarks(input.QuestID);
    GetGraphicInterface().OnRemoveQuest(input.QuestID);
    UpdateAllSpecialObj();
}

void QuestLogic::OnQuestUpdateInfo(const PDQuestUpdateInfo& input) {
    m_QuestBox.QuestUpdateInfo_Update(input.Data);
    UpdateNpcMarks(input.Data.QuestID);
    GetGraphicInterface().OnUpdateQuest(input.Data.QuestID);
}

// Only passed on: the quest isn't added to the box here.
void QuestLogic::OnNotifyAcceptQuest(const PDNotifyAcceptQuest& input) {
    GetGraphicInterface().OnNotifyAcceptQuest(input.QuestID);
}

void QuestLogic::OnRepeatUpdateTimes(const PDUpdateRepeatQuestTimes& input) {
    m_QuestBox.UpdateRepeatTimes(input.RepeatType, input.QuestID, input.DayTimes, input.WeekTimes);
    // The interface is told the kind of repeat quest, not the single quest.
    GetGraphicInterface().OnUpdateRepestTimes(input.RepeatType);
}

void QuestLogic::OnItemNumUpdate_Quest(uint32_t item_id) {
    // Spares the count for items that no quest has registered. What is handed over is the total
    // from ItemLogic, not a difference, so a repeated call does no harm.
    if (m_NeedItemBox.ItemList.Contains(item_id))
        m_NeedItemBox.OnItemUpdateNum(item_id, GetLogic<ItemLogic>().GetItemNum(item_id));
}

// Who is told here may leave the game, which empties the box: the quests are walked by place.
void QuestLogic::OnResetDaily_Quest() {
    LogicClientConfig& config = *GetClientConfig();
    const TablePtr repeats = config.GetTable("QuestRepeat");
    // Without the table no repeat counter is reset, but the rest of the method still runs.
    for (uint8_t type = 0; repeats && type < m_QuestBox.RepeatQuest.GetMaxNum(); ++type) {
        const RowPtr row = repeats->GetRow(type);
        // Rows with this option keep their count until OnResetWeek_Quest. A row without it falls
        // back to false and is reset daily; a type that has no row is left alone.
        if (row && !row->GetSubDBC_BOOL("OptionSet", "[周重置]", false)) m_QuestBox.ResetRepeatTimes(type);
    }

    auto& doing = m_QuestBox.DoingQuest;
    // The size is read anew in each round, because the notice below can empty the box.
    for (int32_t i = 0; i < doing.GetSize(); ++i) {
        // Copied, so that the notice needs nothing from the slot.
        const uint16_t quest_id = doing[i].QuestID;
        const RowPtr conf = doing[i].IsValid() ? GetQuestConf(quest_id) : nullptr;
        // The upper bound is exclusive, so the 1 added keeps QT_REPEAT_END itself in the range. A
        // row without a type gives -1.
        if (conf && ValueHelper::Between(conf->GetInt("Type", -1), QT_REPEAT_BEGIN, QT_REPEAT_END + 1))
            GetGraphicInterface().OnUpdateQuest(quest_id);
    }

    m_QuestBox.ResetDaysTimes();
    config.TryInitGetFunc(LogicClientConfig::GET_FUNC::GetQuestByDesignID); // fills the list of daily quests, too
    for (const uint16_t quest_id : config.DailyQuestList) {
        // Cleared even when the quest isn't in progress: GetQuestStatus looks at this mark first
        // and would go on reporting the quest as submitted.
        m_QuestBox.SetDoneFlag(quest_id, false);
        DBQuest* quest = m_QuestBox.GetDoingQuest(quest_id);
        if (!quest) continue;
        // Has to come before the notice, after which the pointer may no longer be good.
        quest->ResetQuestStatus();
        GetGraphicInterface().OnUpdateQuest(quest_id);
    }
    UpdateNpcMarks(INVALID_ID);
}

// Goes through all types without asking the table, so those that the daily reset has already
// handled are included.
void QuestLogic::OnResetWeek_Quest() {
    for (uint8_t type = 0; type < m_QuestBox.RepeatQuest.GetMaxNum(); ++type) m_QuestBox.ResetWeekRepeatTimes(type);
}

} // namespace ClientLogic
