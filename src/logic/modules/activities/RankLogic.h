#pragma once

#include "base/Shared.h"
#include "logic/protocol/activities/RankMessages.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/support/TimeAPI.h"

#include <bitset>
#include <unordered_map>

namespace ClientLogic {

struct PlayerRankData {
    CustomArray<PlayerRankClientDataBase, 100> RankData;
};
struct GuildRankData {
    CustomArray<GuildRankClientData, 100> RankData;
};
struct PlayerRankRewardData {
    CustomArray<PDRankRewardInfo, 10> RewardData;
};

/// The rankings that the player has looked at, by type, and the players who can be praised. A ranking is asked for with
/// the time of the copy kept here; 15 seconds after the window has closed, the copies are dropped.
///
/// Scripts keep the lines of rankings, so these are shared.
class RankLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 7; }
    void RegisterPacketEventList() override;
    void HeartBeat(uint32_t tick) override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    // Null when the server has sent none of that type.
    base::Shared<const PlayerRankData> GetRank(uint8_t rank_type) const { return Find(PlayerRankDataList, rank_type); }
    base::Shared<const GuildRankData> GetGuildRank(uint8_t rank_type) const {
        return Find(GuildRankDataList, rank_type);
    }
    base::Shared<const PlayerRankRewardData> GetRankReward(uint8_t rank_type) const {
        return Find(PlayerRankRewardDataList, rank_type);
    }
    // A line of these; null when there is none.
    const PlayerRankClientDataBase* FindRankData(uint8_t rank_type, int64_t unique_id) const;
    const GuildRankClientData* FindGuildRankData(uint8_t rank_type, int64_t unique_id) const;
    const PDPlayerRankPraiseResult& GetPraiseResult() const { return m_PDPlayerRankPraiseResult; }

    void Rank_Request(uint8_t rank_type);
    void RankReward_Request(uint8_t rank_type);
    void DailyRankReward_Request(uint8_t rank_type);
    void GetRankGuildSubjectReward_OnRequest();
    void OnRankPraise_Request();
    void GuildRankCmd_Request(const PDRankCmd_WorldClient& src);

    // The window.
    void RankUIClose() { m_CloseUITimer.Reset(); }
    void RankUICleanUp() { m_CloseUITimer.CleanUp(); }
    /// Players' rankings of this type outlast the window, or no longer do.
    void AddDontCleanUpRankType(uint8_t rankType, bool isClear) { DontClearRankType.set(rankType, !isClear); }
    void ClearDontCleanUpRankType() { DontClearRankType.reset(); }

private:
    template<class Data>
    using ByType = std::unordered_map<uint8_t, std::shared_ptr<Data>>;
    template<class Data>
    static base::Shared<const Data> Find(const ByType<Data>& list, uint8_t rank_type) {
        const auto found = list.find(rank_type);
        return found == list.end() ? nullptr : found->second;
    }

    void PlayerRank_OnResult(const PDPlayerRankResult& input);
    void PlayerRankReward_OnResult(const PDGetRankRewardResult& input);
    void GuildRank_OnResult(const PDGuildRankResult& input);
    void GuildRankCmd_OnResult(const PDRankCmd_Client& input);
    void Praise_OnResult(const PDPlayerRankPraiseResult& input);

    // by type, as the server has sent them
    CArray<uint32_t, 42> m_UpdateTime;
    CArray<uint32_t, 42> m_UpdateRewardTime;
    ByType<PlayerRankData> PlayerRankDataList;
    ByType<PlayerRankRewardData> PlayerRankRewardDataList;
    ByType<GuildRankData> GuildRankDataList;

    TickTimer m_CloseUITimer; // runs since the window was closed
    std::bitset<256> DontClearRankType;
    PDPlayerRankPraiseResult m_PDPlayerRankPraiseResult;
};

} // namespace ClientLogic
