/*
 * Mirrors the state of the world's carnivals and works out what the player can still retrieve from
 * past days and weeks. The first scene entry sends the opening requests, and the handlers
 * registered here then store each answer before telling the interface. Status and player data are
 * indexed by the carnival's row number. Between messages the client acts by itself in two ways:
 * the daily reset empties what belongs to the old day, and a slow heartbeat rolls the retrieval
 * counts over when a new period begins.
 */
#include "logic/modules/activities/CarnivalLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/records/RecordKey.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void CarnivalLogic::RegisterPacketEventList() {
    RegisterCopy(&PDCarnivalResult::CarnivalList, m_CarnivalBox, &GraphicInterface::OnCarnivalResult);
    RegisterPacketEvent(&CarnivalLogic::CarnivalLivenessUpdate_OnResult);
    // The rewards, like the raffle list below, are a part of a larger box and can be replaced
    // without the rest of it.
    RegisterCopy(&PDCarnivalLivenessRewardFlagUpdate::LivenessReward, m_CarnivalBox.LivenessReward,
                 &GraphicInterface::OnCarnivalLivenessRewardFlagUpdate);
    RegisterCopy(&PDCarnivalStatusList::StatusList, m_StatusList, &GraphicInterface::OnCarnivalStatusList);
    RegisterPacketEvent(&CarnivalLogic::CarnivalStatus_OnResult);
    RegisterPacketEvent(&CarnivalLogic::CarnivalPlayerStatus_OnResult);
    RegisterPacketEvent(&CarnivalLogic::RetrieveUpdate_OnResult);
    RegisterNews();
    RegisterCopy(&PDGetFestivalBoxResult::FestivalBox, m_FestivalBox, &GraphicInterface::OnGetFestivalBox);
    RegisterPacketEvent(&CarnivalLogic::OnHotSpotUpdate_OnResult);
    RegisterCopy(&PDRaffleList::RaffleList, m_FestivalBox.Raffle.RaffleList,
                 &GraphicInterface::OnFestivalRaffleListUpdate);
}

bool CarnivalLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &CarnivalLogic::OnEnterSceneFirst);
    RegisterEvent(MainPlayerEvent::ResetDaily, &CarnivalLogic::OnResetDay_Carnival);
    RegisterEvent(MainPlayerEvent::ResetWeek, &CarnivalLogic::OnResetWeek_Carnival);
    return true;
}

void CarnivalLogic::OnEnterSceneFirst() {
    CarnivalListQuery_OnRequest(PDCarnivalQuery::CQT_OWNER_LIST);
    GetFestivalBox_Request();
    GetWorldRollCount_OnRequest();
    // The two honour lists are asked for with the time of the copy held here.
    KillHonorRecord_OnRequest();
    DieHonorRecord_OnRequest();
}

void CarnivalLogic::HeartBeat(uint32_t tick) {
    // The roll-over needs no finer step than a day, so the heartbeat looks at it only at intervals
    // of 3000.
    if (!m_SlowTicker.IsTimeout(tick, 3000, true)) return;
    HeartBeat_RetrieveDay();
    HeartBeat_RetrieveWeek();
}

void CarnivalLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

/// The news of boss fights stay until the server replaces them.
void CarnivalLogic::CleanUp() {
    m_CarnivalBox.CleanUp();
    m_FestivalBox.CleanUp();
    m_StatusList.CleanUp();
    m_ParamList.CleanUp();
    // Goes together with m_ParamList: an index left here would let FindNotice hand out an entry
    // that has been emptied.
    m_SingleNotices.clear();
    for (auto& draws : m_GambItemList) draws.CleanUp();
    m_Carnival1v1RecordList.CleanUp();
    m_Carnival1v1AllRecordList.CleanUp();
    m_KillHonorRecordList.CleanUp();
    m_DieHonorRecordList.CleanUp();
}

void CarnivalLogic::OnResetDay_Carnival() {
    m_CarnivalBox.CarnivalLiveness = 0;
    for (CarnivalInfo& info : m_CarnivalBox.CarnivalList) {
        if (!info.IsValid()) continue;
        const RowPtr row = GetClientConfig()->GetCarnivalConf(static_cast<int32_t>(info.GetCarnivalIndex()));
        // Only carnivals whose configuration sets the reset mode to 1 start each day anew. A
        // missing row or option counts as 0 and keeps the player's data.
        if (row && row->GetSubInt("ServerOption", "OPTION_CARNIVAL_RESET_MODE", 0) == 1) info.CleanUp();
    }
    m_KillHonorRecordList.CleanUp();
    m_DieHonorRecordList.CleanUp();
}

const CarnivalStatus* CarnivalLogic::FindCarnivalStatus(uint16_t carnival_id) const {
    return carnival_id < m_StatusList.GetMaxNum() ? &m_StatusList[carnival_id] : nullptr;
}

void CarnivalLogic::CarnivalListQuery_OnRequest(PDCarnivalQuery::CARNIVAL_QUERY_TYPE query_type) {
    if (query_type != PDCarnivalQuery::CQT_OWNER_LIST) return;
    Request<PDCarnivalQuery> request;
    request->QueryType = query_type;
    SendPacket(std::move(request));
}

void CarnivalLogic::CarnivalOpr_OnRequest(PDCarnivalOpr::CARNIVAL_OPR_TYPE operate_type, uint64_t operate_id) {
    if (operate_type != PDCarnivalOpr::COT_REWARD) return;
    Request<PDCarnivalOpr> request;
    request->OprID = operate_id;
    request->OprType = operate_type;
    SendPacket(std::move(request));
}

void CarnivalLogic::JoinRandPvp(int32_t tran_id) {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::JoinRandPvp, {tran_id});
}

void CarnivalLogic::CarnivalLivenessUpdate_OnResult(const PDCarnivalLivenessUpdate& input) {
    m_CarnivalBox.CarnivalLiveness = input.CarnivalLiveness;
    GetGraphicInterface().OnCarnivalLivenessUpdate();
}

/// A carnival begins when only the new status names one, and ends when only the old one does.
void CarnivalLogic::CarnivalStatus_OnResult(const PDCarnivalStatus& input) {
    const uint32_t before = input.OldStatus.CarnivalID.GetCarnivalIndex();
    const uint32_t now = input.NewStatus.CarnivalID.GetCarnivalIndex();
    const bool isStart = before == INVALID_ID;
    // Leaves when both statuses name a carnival or neither does. From INVALID_ID to 12 passes as a
    // start of 12, and from 12 to INVALID_ID as its end; from 12 to 13 is neither.
    if (isStart == (now == INVALID_ID)) return;
    const uint32_t index = isStart ? now : before;
    if (index >= static_cast<uint32_t>(m_StatusList.GetMaxNum())) return;
    // At an end the new status names no carnival, so the index has to come from the old one.
    // Storing the new status there is what marks the place as no longer held.
    m_StatusList.Update(static_cast<int32_t>(index), input.NewStatus);
    GetGraphicInterface().OnUpdateCarnivalStatus(static_cast<uint16_t>(index), isStart);
}

void CarnivalLogic::CarnivalPlayerStatus_OnResult(const PDCarnivalPlayerStatus& input) {
    // CarnivalID is used directly as the place in the list, so one beyond the capacity is dropped
    // without telling the interface.
    if (input.CarnivalID >= m_CarnivalBox.CarnivalList.GetMaxNum()) return;
    m_CarnivalBox.CarnivalList.Update(input.CarnivalID, input.Data);
    // The screens get state 3 twice.
    if (input.Data.CompleteState == 3) GetGraphicInterface().OnCarnivalUpdate(input.Data);
    GetGraphicInterface().OnCarnivalUpdate(input.Data);
}

// What the player left of an activity in the last days or weeks can still be retrieved. The server sends the counts of
// the present period; when the next one begins, the client brings them forward itself.

void CarnivalLogic::RetrieveUpdate_OnResult(const PDRetrieveUpdate& input) {
    Store(m_CarnivalBox.RetrieveList, input.Info);
    GetGraphicInterface().OnRetrieveUpdate(input);
}

void CarnivalLogic::HeartBeat_RetrieveDay() {
    RollOver(m_CarnivalBox.LastRetrieveTime, m_CarnivalBox.RetrieveDays, TimeAPI::GetDaily(0), "[每日]");
}
void CarnivalLogic::HeartBeat_RetrieveWeek() {
    RollOver(m_CarnivalBox.LastRetrieveWeekTime, m_CarnivalBox.RetrieveWeeks, TimeAPI::GetWeek(86400), "[每周]");
}

// Turns the counts of the period that has ended into what is left to retrieve, for the entries
// whose TimeRange equals time_range. The daily and the weekly call share one list, and this text
// keeps them from touching each other's entries.
void CarnivalLogic::RollOver(uint32_t& last_time, uint8_t& periods, uint32_t now, std::string_view time_range) {
    // INVALID_ID means that there is no period to count from. An equal or earlier one means that
    // nothing new has begun.
    if (last_time == INVALID_ID || now <= last_time) return;
    // At most three periods count: from 100 to 101 gives 1, and from 100 to 105 gives 3.
    periods = static_cast<uint8_t>(std::min(now - last_time, 3u));
    // Moving the time on makes the next heartbeats leave at the check above, so a period is rolled
    // over once.
    last_time = now;
    const auto left = [&](int32_t allowance, int32_t used) {
        // With an allowance of 2 over 3 periods and 1 used, 5 are left. More used than allowed
        // gives 0, where a negative number would wrap in the unsigned result.
        return static_cast<uint16_t>(std::max(0, allowance * periods - used));
    };
    for (RetrieveInfo& info : m_CarnivalBox.RetrieveList) {
        const RowPtr row = info.IsValid() ? GetClientConfig()->GetRetrieveConf(info.RetrieveID) : nullptr;
        const DBCPtr range = row ? row->GetSubFirstDBC("TimeRange") : nullptr;
        if (!range || range->StrValue() != time_range) continue;
        const int32_t free_count = row->GetInt("FreeCount", -1), acc_count = row->GetInt("AccCount", -1);
        // Without both counts configured the entry stays as it is.
        if (free_count == -1 || acc_count == -1) continue;
        info.LastFreeCount = left(free_count, info.FreeCount);
        info.LastAccCount = left(acc_count, info.AccCount);
        // The used counts are cleared only after the leftovers have been taken from them.
        info.FreeCount = info.AccCount = 0;
        // Flag 0 is carried into flag 1, and a flag 1 that is already set stays set.
        if (!info.FlagList[1]) info.FlagList.Set(1, info.FlagList[0]);
    }
}

} // namespace ClientLogic
