/*
 * Fetches rankings and their rewards on request and keeps them by type. A request carries the
 * update time of the copy held here, so times and copies have to be dropped together. Results
 * store the time and the lines before the notice goes out, and listeners then read them through
 * the getters. Closing the window starts a timer, and HeartBeat empties the store when it runs
 * out, unless a new result stops it first. Praise data is apart from this: it is fetched once,
 * corrected by single commands, and lasts until CleanUp.
 */
#include "logic/modules/activities/RankLogic.h"

#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/records/RecordKey.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

namespace {

// Which types are which.
constexpr bool IsPlayerRank(uint8_t rank_type) { return rank_type <= 17 || rank_type == 30; }
// No type is both a players' and a guild ranking, which lets both kinds share m_UpdateTime without
// overwriting each other's times.
constexpr bool IsGuildRank(uint8_t rank_type) { return rank_type == 21 || rank_type == 22; }
constexpr bool HasDailyReward(uint8_t rank_type) { return rank_type >= 10 && rank_type <= 16; }

/// The place for a ranking of that type. A further one replaces the lines in it.
template<class Data>
Data& PlaceOf(std::unordered_map<uint8_t, std::shared_ptr<Data>>& list, uint8_t rank_type) {
    // Looking up a new type inserts a null pointer, which the next line fills. An existing object
    // is reused, so whoever shares it sees the new lines as well.
    std::shared_ptr<Data>& data = list[rank_type];
    if (!data) data = std::make_shared<Data>();
    return *data;
}

// Searches line by line and skips invalid ones, whose id means nothing. The pointer returned leads
// into the ranking itself, so it holds only as long as that ranking is alive, and its line may
// change with the next result.
template<class Data>
auto FindLine(const base::Shared<const Data>& data, int64_t unique_id) -> decltype(data->RankData.begin()) {
    if (!data) return nullptr;
    for (const auto& line : data->RankData)
        if (line.IsValid() && line.RankData.UniqueID == unique_id) return &line;
    return nullptr;
}

} // namespace

void RankLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&RankLogic::PlayerRank_OnResult);
    RegisterPacketEvent(&RankLogic::PlayerRankReward_OnResult);
    RegisterPacketEvent(&RankLogic::GuildRank_OnResult);
    RegisterPacketEvent(&RankLogic::GuildRankCmd_OnResult);
    RegisterPacketEvent(&RankLogic::Praise_OnResult);
}

void RankLogic::OnLeaveScene(int flag) {
    // Other ways of leaving a scene keep the rankings, so they needn't be fetched again.
    if (flag == 1) CleanUp();
}

void RankLogic::CleanUp() {
    // A time of 0 goes with having no copy. If an old time stayed behind, the next request would
    // claim a copy that is gone.
    m_UpdateTime.CleanUp(0);
    m_UpdateRewardTime.CleanUp(0);
    PlayerRankDataList.clear();
    PlayerRankRewardDataList.clear();
    GuildRankDataList.clear();
    DontClearRankType.reset();
    m_PDPlayerRankPraiseResult.CleanUp();
}

void RankLogic::HeartBeat(uint32_t tick) {
    // The timer is started by RankUIClose. It isn't restarted by the check, and is stopped by hand
    // at the end, so one closing leads to one clearing.
    if (!m_CloseUITimer.IsTimeout(tick, 15000, false)) return;
    // All times go, even those of rankings that are kept, so the next request for a kept one also
    // asks with 0.
    m_UpdateTime.CleanUp(0);
    m_UpdateRewardTime.CleanUp(0);
    // Rankings whose bit is set in DontClearRankType stay. This covers players' rankings only;
    // those of guilds are all dropped.
    std::erase_if(PlayerRankDataList, [this](const auto& ranking) { return !DontClearRankType[ranking.first]; });
    GuildRankDataList.clear();
    m_CloseUITimer.CleanUp();
}

const PlayerRankClientDataBase* RankLogic::FindRankData(uint8_t rank_type, int64_t unique_id) const {
    return FindLine(GetRank(rank_type), unique_id);
}
const GuildRankClientData* RankLogic::FindGuildRankData(uint8_t rank_type, int64_t unique_id) const {
    return FindLine(GetGuildRank(rank_type), unique_id);
}

void RankLogic::Rank_Request(uint8_t rank_type) {
    // Guards the index below: with 42 entries, type 41 is still sent and 42 is not.
    if (rank_type >= m_UpdateTime.GetSize()) return;
    Request<PDRank> request;
    request->RankType = rank_type;
    request->LastUpdateTime = m_UpdateTime[rank_type];
    SendPacket(std::move(request));
}

void RankLogic::RankReward_Request(uint8_t rank_type) {
    if (rank_type >= m_UpdateRewardTime.GetSize()) return;
    Request<PDGetRankReward> request;
    request->RankType = rank_type;
    request->LastUpdateTime = m_UpdateRewardTime[rank_type];
    SendPacket(std::move(request));
}

void RankLogic::DailyRankReward_Request(uint8_t rank_type) {
    // Only types 10 to 16 have a daily reward, and for others nothing is sent.
    if (HasDailyReward(rank_type))
        GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::DailyRankReward, {rank_type});
}

void RankLogic::GetRankGuildSubjectReward_OnRequest() {
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::GetRankGuildSubjectReward, {});
}

void RankLogic::OnRankPraise_Request() {
    // The list is asked for only while it is empty, since GuildRankCmd_OnResult keeps the counts
    // of a loaded one up to date. An empty answer leaves the way open for another try.
    if (!m_PDPlayerRankPraiseResult.PlayerClientList.IsEmpty()) return;
    PDRankCmd_WorldClient command;
    command.Cmd = PDRankCmd_WorldClient::GetPraise;
    GuildRankCmd_Request(command);
}

void RankLogic::GuildRankCmd_Request(const PDRankCmd_WorldClient& src) {
    Request<PDRankCmd_WorldClient> request;
    request->CopyFrom(src);
    SendPacket(std::move(request));
}

void RankLogic::PlayerRank_OnResult(const PDPlayerRankResult& input) {
    // A result shows that rankings are in use again, so the pending clearing is called off. This
    // happens even if the type is turned down below.
    m_CloseUITimer.CleanUp();
    // This also keeps the index in range, as the highest type accepted is 30 and m_UpdateTime has
    // 42 entries.
    if (!IsPlayerRank(input.RankType)) return;
    m_UpdateTime[input.RankType] = input.LastUpdateTime;
    PlaceOf(PlayerRankDataList, input.RankType).RankData.CopyFrom(input.RankData);
    GetGraphicInterface().OnRankUpdate(input.RankType);
}

void RankLogic::GuildRank_OnResult(const PDGuildRankResult& input) {
    if (!IsGuildRank(input.RankType)) return;
    m_UpdateTime[input.RankType] = input.LastUpdateTime;
    // Guild lines have their own map, so FindGuildRankData finds them and FindRankData doesn't.
    PlaceOf(GuildRankDataList, input.RankType).RankData.CopyFrom(input.RankData);
    GetGraphicInterface().OnRankUpdate(input.RankType);
}

void RankLogic::PlayerRankReward_OnResult(const PDGetRankRewardResult& input) {
    m_CloseUITimer.CleanUp();
    m_UpdateRewardTime[input.RankType] = input.LastUpdateTime; // not kept for types that can't be asked for
    PlaceOf(PlayerRankRewardDataList, input.RankType).RewardData.CopyFrom(input.RankData);
    GetGraphicInterface().OnRankRewardUpdate(input.RankType);
}

void RankLogic::Praise_OnResult(const PDPlayerRankPraiseResult& input) {
    m_PDPlayerRankPraiseResult.CopyFrom(input);
    GetGraphicInterface().OnRankPraiseInfo();
}

void RankLogic::GuildRankCmd_OnResult(const PDRankCmd_Client& input) {
    m_CloseUITimer.CleanUp();
    // The arguments carry ids as signed numbers, and they must be converted before they are
    // compared with a character's GUID.
    const uint64_t char_guid = ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0));
    switch (input.Cmd) {
    case PDRankCmd_Client::PraiseTimes: {
        const uint64_t praising_guid = ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(2));
        // The check for INVALID_ID comes first so that a missing id can't match a main player who
        // has no valid GUID yet.
        if (praising_guid != INVALID_ID && praising_guid == GetMainPlayer().GetCharGUID())
            m_PDPlayerRankPraiseResult.IsPraise = true;
        auto& praises = m_PDPlayerRankPraiseResult.PraiseList;
        const int32_t index = praises.Find(KeyOf(&RankDataPraise::UniqueID, char_guid));
        // Argument 1 is the new total, not a step, so it replaces the count. A player who isn't in
        // the list is skipped, but the notice still goes out because IsPraise may have changed.
        if (index >= 0) praises[index].Times = static_cast<uint16_t>(input.GetArg(1));
        return GetGraphicInterface().OnRankPraiseUpdate();
    }
    // The winner is only passed on; nothing about it is kept here.
    case PDRankCmd_Client::PraiseWinner:
        return GetGraphicInterface().OnRankPraiseWin(char_guid, input.GetArg(1), input.StrArg.GetString());
    }
}

} // namespace ClientLogic
