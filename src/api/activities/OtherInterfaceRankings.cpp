/*
 * Lets scripts ask for rankings and then read what RankLogic holds of them. The request functions
 * return nothing, while the readers fill a table that the script passes in and leave it untouched
 * when the ranking or line they look for is missing. A script can take lines from GetRankList and
 * hand them one by one to GetRankData or GetGuildRankData, which spread the fields into a table.
 * BindRankings ties the functions to their script names.
 */
#include "api/activities/ActivityFacades.h"
#include "logic/modules/activities/RankLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/player/TunnelMessages.h"

// Rankings of players and guilds, their rewards, and the praise for those at the top.

namespace LuaInterfaces::Facade {

namespace {

constexpr int32_t LastPlayerRankType = 18, LastRankType = 42;

RankLogic& Ranks() { return LogicModule<RankLogic>(); }

template<class Ranking>
int32_t SizeOf(const base::Shared<const Ranking>& ranking) {
    return ranking ? ranking->RankData.GetSize() : 0;
}
int32_t GetPlayerRankListSize(uint8_t rank_type) { return SizeOf(Ranks().GetRank(rank_type)); }
int32_t GetTeamRankListSize(uint8_t rank_type) { return SizeOf(Ranks().GetGuildRank(rank_type)); }

int32_t GetRankListSize(int32_t rank_type) {
    // Has to come before the cast below, which keeps the low eight bits: 256 would turn into 0 and
    // give the size of player ranking 0.
    if (rank_type > LastRankType) return 0;
    const bool isOfPlayers = rank_type >= 0 && rank_type <= LastPlayerRankType;
    // Picks the function first and calls it after: 18 is counted among the players, 19 to 42 among
    // the guilds.
    return (isOfPlayers ? GetPlayerRankListSize : GetTeamRankListSize)(static_cast<uint8_t>(rank_type));
}

/// Each line keeps its ranking alive.
template<class Ranking>
void AppendLines(const base::Shared<const Ranking>& ranking, LuaTable& table) {
    if (!ranking) return;
    // The aliasing constructor makes a pointer to the line that shares ownership of the whole
    // ranking, so a script may hold a line after RankLogic has dropped the list. Invalid lines are
    // left out, so the table can be shorter than the size functions say.
    for (const auto& line : ranking->RankData)
        if (line.IsValid()) Append(table, std::shared_ptr<std::remove_reference_t<decltype(line)>>(ranking, &line));
}
void GetPlayerRankList(uint8_t rank_type, LuaTable& table) { AppendLines(Ranks().GetRank(rank_type), table); }
void GetTeamRankList(uint8_t rank_type, LuaTable& table) { AppendLines(Ranks().GetGuildRank(rank_type), table); }

void GetRankList(int32_t rank_type, LuaTable& table) {
    // Types 21, 22 and 23 are read as guild rankings, any other number as a player ranking. Lines
    // of guilds belong in GetGuildRankData, those of players in GetRankData.
    const bool isOfGuilds = rank_type >= 21 && rank_type <= 23;
    (isOfGuilds ? GetTeamRankList : GetPlayerRankList)(static_cast<uint8_t>(rank_type), table);
}

/// What all kinds of lines have.
template<class Line>
void PushPlace(const Line& line, LuaTable& table) {
    table.Push("CharName", line.CharName.GetString());
    table.Push("GuildName", line.GuildName.GetString());
    table.Push("Ranking", line.RankData.Ranking);
    table.Push("RankType", line.RankData.RankType);
    table.Push("SortData", static_cast<int32_t>(line.RankData.SortData));
    table.Push("SubSortData", static_cast<int32_t>(line.RankData.SubSortData));
    table.Push("UniqueID", line.RankData.UniqueID);
}
void PushPlayer(const PlayerRankClientDataBase& line, LuaTable& table) {
    PushPlace(line, table);
    table.Push("Level", line.Level);
    table.Push("UniqueIDUL", static_cast<uint64_t>(line.RankData.UniqueID));
    table.Push("Role", line.Role);
    table.Push("Sex", line.Sex);
    table.Push("Fight", line.Fight);
    table.Push("GuildID", line.GuildID);
    table.Push("Branch", line.Branch);
}
void PushHonour(const PlayerRankClientDataBase& line, LuaTable& table) {
    table.Push("CampID", line.CampID);
    table.Push("HonorLevel", line.HonorLevel);
}
void PushLooks(const PlayerRankClientData& line, LuaTable& table) {
    table.Push("EquipList", line.EquipList);
    table.Push("FashionInfoList", line.FashionInfoList);
}

void GetRankData(const PlayerRankClientDataBase* line, LuaTable& table) {
    if (!line) return;
    PushPlayer(*line, table);
    PushHonour(*line, table);
    table.Push("StimulateTimes", line->StimulateTimes);
}

// Bound under the name GetRankData too, for lines that also carry equipment and fashion.
// StimulateTimes is not among its keys, so a script can't count on it for both kinds of line.
void GetRankDataWithLooks(const PlayerRankClientData& line, LuaTable& table) {
    PushPlayer(line, table);
    PushHonour(line, table);
    PushLooks(line, table);
}

void GetGuildRankData(const GuildRankClientData* line, LuaTable& table) {
    if (!line) return;
    PushPlace(*line, table);
    table.Push("GuildLevel", line->GuildLevel);
    // The key differs from the UniqueIDUL of player lines, so a script that handles both has to
    // ask for the right one.
    table.Push("ULUniqueID", static_cast<uint64_t>(line->RankData.UniqueID));
    table.Push("TotalFighting", line->TotalFighting);
    table.Push("MemberNum", line->MemberNum);
}

void GetPraiseInfo(LuaTable& table) {
    const PDPlayerRankPraiseResult& praise = Ranks().GetPraiseResult();
    table.Push("PraiseEndTime", praise.PraiseEndTime);
    table.Push("IsPraise", praise.IsPraise);
    // The cast keeps the low 32 bits: 4294967301 comes out as 5. FirstUniqueIDUL below has the
    // whole id.
    table.Push("FirstUniqueID", static_cast<int32_t>(praise.PraiseList[0].UniqueID));
    table.Push("FirstUniqueIDUL", praise.PraiseList[0].UniqueID);
}

void GetPraiseData(int32_t index, LuaTable& table) {
    const PDPlayerRankPraiseResult& praise = Ranks().GetPraiseResult();
    // The index goes to the list as it is, so the caller has to stay within PlayerClientList,
    // counting from 0.
    const PlayerRankClientData& line = praise.PlayerClientList[index];
    if (!line.IsValid()) return;
    // The votes are kept in a separate list, PraiseList, so the line's id is put into an otherwise
    // blank entry that serves as the search key.
    RankDataPraise key;
    key.UniqueID = static_cast<uint64_t>(line.RankData.UniqueID);
    table.Push("times", praise.PraiseList.FindItem(key).Times);
    PushPlayer(line, table);
    PushLooks(line, table);
    // Must follow PushPlayer, which stores the id under the same key in its full width.
    table.Push("UniqueID", static_cast<int32_t>(line.RankData.UniqueID)); // a plain number here
}

void GetRankReward2(uint8_t rank_type, LuaTable& table) {
    const auto fill = [](const PDRankRewardInfo& reward, LuaTable& entry) {
        entry.Push("Ranking", reward.Ranking);
        entry.Push("RewardTime", reward.RewardTime);
        entry.Push("Rewarded", reward.Rewarded);
    };
    // Without rewards for this type the table stays as it was; otherwise fill runs for the entries
    // of RewardData, each with a table of its own.
    if (const auto rewards = Ranks().GetRankReward(rank_type)) PushTables(table, rewards->RewardData, fill, 0);
}

} // namespace

void BindRankings(script::Module& facade) {
    // These start something and return nothing. The names need care: GetRankReward sends the daily
    // reward request through RankLogic, GetRankReward_Request goes to BaseLogic, and the rewards
    // are read with GetRankReward2.
    facade.Function("Rank_Request", [](uint8_t rank_type) { Ranks().Rank_Request(rank_type); })
        .Function("RankReward_Request", [](uint8_t rank_type) { Ranks().RankReward_Request(rank_type); })
        .Function("GetRankReward_Request",
                  [](uint8_t rank_type) { LogicModule<BaseLogic>().GetRankReward_Request(rank_type); })
        .Function("GetRankReward", [](uint8_t rank_type) { Ranks().DailyRankReward_Request(rank_type); })
        .Function("OnRankPraise_Request", [] { Ranks().OnRankPraise_Request(); })
        .Function("RankPraiseVote",
                  [](int64_t GUID) {
                      LogicModule<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::RankPraiseVote, {GUID});
                  })
        .Function("CleanRank", [] { Ranks().CleanUp(); })
        .Function("RankUIClose", [] { Ranks().RankUIClose(); })
        .Function("RankUICleanUp", [] { Ranks().RankUICleanUp(); })
        .Function("ClearDontCleanUpRankType", [] { Ranks().ClearDontCleanUpRankType(); })
        .Function("AddDontCleanUpRankType",
                  [](uint8_t type, bool isClear) { Ranks().AddDontCleanUpRankType(type, isClear); });

    facade.Function("GetPlayerRankListSize", &GetPlayerRankListSize)
        .Function("GetTeamRankListSize", &GetTeamRankListSize)
        .Function("GetRankListSize", &GetRankListSize)
        .Function("GetPlayerRankList", &GetPlayerRankList)
        .Function("GetTeamRankList", &GetTeamRankList)
        .Function("GetRankList", &GetRankList)
        .Function("GetRankData", &GetRankData, &GetRankDataWithLooks)
        .Function("GetGuildRankData", &GetGuildRankData)
        .Function("FindRankData", [](uint8_t type, int64_t guid,
                                     LuaTable& table) { GetRankData(Ranks().FindRankData(type, guid), table); })
        .Function("FindGuildRankData",
                  [](uint8_t type, int64_t id, LuaTable& table) {
                      // A null result is dealt with in GetGuildRankData, which then leaves the
                      // table alone.
                      GetGuildRankData(Ranks().FindGuildRankData(type, id), table);
                  })
        .Function("GetPraiseInfo", &GetPraiseInfo)
        .Function("GetPraiseData", &GetPraiseData)
        .Function("GetRankRowDate", [](int rank_type, int id) { return Config().GetRandRewardList(rank_type, id); })
        .Function("GetRankReward2", &GetRankReward2)
        .Function("GetEveryDayRankRewardState",
                  [](int rank_index) { return LogicModule<BaseLogic>().GetOtherBox().DailyFightRewarded[rank_index]; });
}

} // namespace LuaInterfaces::Facade
