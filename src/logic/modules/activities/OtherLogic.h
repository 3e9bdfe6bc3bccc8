#pragma once

#include "base/OrderedMap.h"
#include "logic/records/activities/GoalRecords.h"
#include "logic/records/activities/VipRecords.h"
#include "logic/records/activities/WelfareRecords.h"
#include "logic/records/social/WisperRecords.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"
#include "logic/support/TimeAPI.h"

#include <array>

namespace ClientLogic {

/// Small features of the main player's account: sign-in and welfare, the VIP membership and purchases, wispers, daily
/// quests and goals, and rebirth. It also passes on what the server has to say about doors and scenarios.
///
/// All of this outlasts the stay in the game, until the answers for the next character replace it.
class OtherLogic : public ClientLogicBase, public IOtherLogic {
public:
    static constexpr int GetLogicType() { return 14; }
    /// How long a month card lasts, by its type.
    static constexpr std::array<int32_t, 3> MONTH_CARD_TYPE_DAY{30, 30, 7};

    void RegisterPacketEventList() override;
    bool Init() override;
    void HeartBeat(uint32_t tick) override;
    void OnPreEnterScene(int flag) override;
    void OnLeaveScene(int flag) override;
    void OnPropertyUpdate_Other(const PDPlayerToClientSC& input) override;

    /// The doors of the scene that the server has spoken of, and whether each is closed.
    const base::OrderedMap<int32_t, bool>& GetObstacles() const { return m_Obstacles; }

    // Sign-in.
    const PlayerDBSignData& GetSignData() const { return m_SignData; }
    void QuerySign_Request();
    void Sign_Request(uint8_t day);
    void UnlockSign_Request();
    void SevenSign_Request();
    void FullSign_Request(int32_t sign_id);
    void FullSignResult(int32_t sign_id) override;

    // Welfare: rewards for time online, level and fighting power, for time offline, and further bag slots.
    PlayerDBWelfare& GetWelfare() override { return m_Welfare; }
    void GetWelfare_OnRequest();
    void SignOnline(uint16_t id);
    void SignLevel(uint16_t id);
    void SignFight(uint16_t id);
    /// Seconds online today.
    uint32_t GetOnlineTime() const;
    void GetHangUpReward_OnRequest();
    const PlayerBagStartInfo& GetBagStartInfo() const { return m_Welfare.BagInfo; }
    void BuyBagSlot(int32_t real_index);
    void SetBagSlotTime(uint16_t slot, uint32_t time) override;
    /// Seconds earned towards the next bag slot.
    int32_t GetCurrentyBagSlotTime() const;
    /// Another character mustn't claim a bag slot on the time of the one before.
    void OnOtherCharacter() { m_Welfare.BagInfo.CleanUp(); }

    // The VIP membership, and what is charged and bought.
    PlayerDBVipBox& GetVipBox() override { return m_VipBox; }
    void GetVipBox_OnRequest();
    /// 0 without a running membership.
    int32_t GetFixVipLevel() const;
    void GetFirstChargeReward_Request();
    void BuyGamb(int32_t gamb_id);
    void BuyFund(int32_t fund_type);
    void GetFundReward(int32_t fund_id);
    void UnlockSituation(int32_t situation_id);
    void GetCumulativeMoney(int32_t conf_id);
    void GetEverydayMoneyDaily(int32_t conf_id);
    void GetEverydayMoneyContinuity(int32_t conf_id);
    void GetFestivalLoginReward(int32_t day);
    void GetFestivalChargeReward(int32_t id);
    void GetFestivalHotReward(int32_t id);
    void GetLimitlChargeReward(int32_t id);
    void SweepCarnival(int32_t carnival_id, int32_t sweep_time);

    // Daily quests and goals, rebirth, wispers.
    PlayerDBDailyQuestBox& GetDailyQuest() override { return m_DailyQuest; }
    void GetDailyQuest_OnRequest();
    void DailyQuestSubmit(uint16_t quest_id);
    void DailyQuestReward_OnRequest(uint8_t day);
    void DailyQuestBuy_OnRequest(uint8_t day);
    const DDailyGoalBox& GetDailyGoalBox() const { return m_DailyGoalBox; }
    void GetDailyGoal_OnRequest();
    const DRebornBox& GetRebornBox() const { return m_RebornBox; }
    void GetReborn_OnRequest();
    const PlayerDBWisper& GetWisperBox() const { return m_Wisper; }
    void GetWispserBox_OnRequest();

private:
    void OnEnterSceneFirst();
    void OnDailyReset_OtherLogic();

    void OnUpdateObstacle(const PDUpdateObstacle& input);
    void OnAllOpenObstacle(const PDOpenDynamicObstacles& input);

    void RegisterWelfare();
    void OnMonthCardUpdate_OnResult(const PDMonthCard& input);
    void OnHangUpUpdate_OnResult(const PDHangUpUpdate& input);
    void HeartBeat_BagSlot(uint32_t tick);

    void RegisterGoals();
    void OnDailyQuestUpdate_OnResult(const PDDailyQuestUpdate& input);
    void OnGetEachDailyQuest_OnResult(const PDGetEachDailyQuest& input);
    void GetDailyGoalUpdate_OnResult(const PDDailyGoalUpdate& input);
    void OnWisperPieceUpdate_OnResult(const PDWisperPieceUpdate& input);
    void OnWisperUpdate_OnResult(const PDWisperUpdate& input);

    base::OrderedMap<int32_t, bool> m_Obstacles;
    PlayerDBSignData m_SignData;
    PlayerDBWelfare m_Welfare;
    PlayerDBVipBox m_VipBox;
    TickTimer m_HeartBeat;
    TickTimer m_HeartBeat_BagSlot; // runs while a claim waits for its answer
    PlayerDBWisper m_Wisper;
    PlayerDBDailyQuestBox m_DailyQuest;
    bool m_LastVipMember = false; // as the presentation was last told
    DDailyGoalBox m_DailyGoalBox;
    DRebornBox m_RebornBox;
};

} // namespace ClientLogic
