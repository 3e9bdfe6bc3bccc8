/*
 * Reports events from the logic side to the presentation through virtual methods with empty
 * bodies, so a listener overrides the ones it needs and the others do nothing. The class keeps no
 * data: a call carries its news in the arguments. Some methods pass the new and old record
 * together, some an index or id, and some nothing at all, so that the listener learns that
 * something changed but not what. A presentation takes these in through GraphicInterface, which
 * joins this class with the other notice groups.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"
#include "logic/wire/CustomArray.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

// Forward declarations are enough because the methods take these types by reference. An override
// that reads a record's members must include the header that defines it.
class CommonGoal;
class DailyQuest;
class DKeyValue;
class HangUpReward;
class WishInfo;
class WisperPiece;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: wishes, goals, rankings, rewards and purchases.
class ActivityNotices {
public:
    // Wishes, goals, rebirth and first charge
    virtual void OnGetWishBox() {}
    // New record first, old second, and both of one type: swapping them in an override still
    // compiles but turns the comparison round. OnDailyGoalUpdate, OnHangUpUpdate and
    // OnDailyQuestUpdate keep the same order.
    virtual void OnWishInfoUpdate(const WishInfo& new_info, const WishInfo& old_info) {}
    virtual void OnWishSlotUnlock(int wish_slot_idx) {}
    virtual void OnWishWear(int wish_slot_idx, uint16_t wish_id) {}
    virtual void OnSuitActiveLevelUpdate(uint8_t active_level) {}
    virtual void OnGetDailyGoalBox() {}
    virtual void OnDailyGoalUpdate(const CommonGoal& new_goal, const CommonGoal& old_goal) {}
    virtual void OnDailyGoalReward() {}
    virtual void OnEquipBoxRandCountUpdate(int slot_idx) {}
    virtual void OnSpiritHeartRandCountUpdate(int slot_idx) {}
    virtual void OnGetRebornBox() {}
    virtual void OnUnlockRebornGoal(int goal_index) {}
    virtual void OnDoReborn() {}
    virtual void OnHangUpEnterSceneTime() {}
    virtual void OnHangUpResetSceneTime() {}
    virtual void OnFirstCharge() {}
    virtual void OnFirstChargeReward(uint32_t reward_index, uint32_t reward_day) {}
    virtual void OnUseItemSuccess(uint32_t item_id, int use_count) {}

    // Ranks and daily fights
    virtual void OnStarReward() {}
    // rank_type is a uint8_t, which std::ostream prints as a character: 65 comes out as A. Convert
    // it to int before logging it.
    virtual void OnRankUpdate(uint8_t rank_type) {}
    virtual void OnRankRewardUpdate(uint8_t rank_type) {}
    virtual void OnRankPraiseInfo() {}
    virtual void OnRankPraiseUpdate() {}
    virtual void OnRankPraiseWin(uint64_t char_guid, int prase_num, const std::string& char_name) {}
    virtual void OnDailyFightUpdate(int fight_type, int fight_value) {}
    virtual void OnDailyFightRewarded(int fight_type) {}

    // Personal data, settings, donations, achievements and mall
    virtual void OnGetOtherBox() {}
    virtual void OnWizardID(const CustomArray<DKeyValue>& list) {}
    virtual void OnInitWizardData() {}
    virtual void OnGetSettingData() {}
    virtual void OnClientDataFlag(int idx, bool flag) {}
    virtual void OnGetDonateResult(const PDGetDonateResult& input) {}
    virtual void OnAchieveTitleResult() {}
    virtual void OnAchieveTitleUpdate(uint8_t update_type, int title_id, uint32_t update_time) {}
    virtual void OnGetAchieveResult() {}
    virtual void OnAchieveUpdate(const PDAchieveUpdate& input) {}
    virtual void OnMallOpenResult(bool is_update) {}
    virtual void OnMallItemListUpdate() {}

    // Sign-in, welfare, hang-up, VIP, charging and board
    virtual void OnFullSignUpdate(int sign_id) {}
    virtual void OnGetSigns() {}
    virtual void OnSignUpdate() {}
    virtual void OnGetWelfare() {}
    virtual void OnBagSlotTimeUpdate() {}
    virtual void OnHangUpUpdate(const HangUpReward& new_info, const HangUpReward& old_info) {}
    // New time comes before old, so the change is new_time - old_time. Both are unsigned: for 7200
    // and 3600 that gives 3600, but with the two swapped it wraps to 4294963696 instead of giving
    // -3600.
    virtual void OnAddMaxHangUpTime(uint32_t new_time, uint32_t old_time) {}
    virtual void OnGetVipBox() {}
    virtual void OnVipBoxUpdate() {}
    virtual void OnMonthCardUpdate(const PDMonthCard& input) {}
    virtual void OnChargeFlagUpdate(const PDChargeFlag& input) {}
    virtual void OnChargedFlagUpdate(const PDChargedFlag& input) {}
    virtual void OnChargeResult(const PDChargeResult& input) {}
    virtual void OnVipMemberUpdate(uint32_t timeout) {}
    virtual void OnBoard(const PDBoard& input) {}

    // Whispers, daily quests, refunds, funds, gambling, payment rewards, fortune, time gifts and rank rewards
    virtual void OnGetWisperResult(const PDGetWisperResult& input) {}
    // Pairs the whole update message with the earlier piece, so the new values have to be taken
    // from input.
    virtual void OnWisperPieceUpdate(const PDWisperPieceUpdate& input, const WisperPiece& old_info) {}
    virtual void OnWisperUpdate(const PDWisperUpdate& input) {}
    virtual void OnGetDailyQuest() {}
    virtual void OnDailyQuestUpdateDay() {}
    virtual void OnDailyQuestUpdate(uint8_t day, const DailyQuest& new_quest, const DailyQuest& old_quest) {}
    virtual void OnDailyRewarded() {}
    virtual void OnDailyBuyCount() {}
    // A method of its own, not an overload of OnDailyBuyCount; a listener interested in both must
    // override both.
    virtual void OnDailyBuyCount2() {}
    virtual void OnQueryRefundResult() {}
    virtual void OnRefundSuceess() {}
    virtual void OnGetFundRewardResult(int fund_id) {}
    virtual void OnBuyFundResult(uint8_t fund_type) {}
    virtual void OnGambGambCountUpdate(int gamb_type) {}
    virtual void OnGambLuckNumUpdate(int gamb_type) {}
    virtual void OnGambRewardFlagUpdate(int gamb_type, int reward_index) {}
    virtual void OnGambRollCountUpdate(int gamb_id, uint16_t buy_count) {}
    // Has the same parameter names as OnGambRollCountUpdate, but buy_count is uint8_t here and
    // uint16_t there. A method declared with the wrong width overrides nothing and this empty body
    // still runs; the override keyword makes the compiler reject it.
    virtual void OnGambPoolIndexUpdate(int gamb_id, uint8_t buy_count) {}
    virtual void OnGetWorldRollCount(int roll_count, int roll_index) {}
    virtual void OnAccMoneyCountUpdate() {}
    virtual void OnAccMoneyFlagUpdate(int acc_type) {}
    virtual void OnAccMoneyTimeOut(uint32_t timeout) {}
    virtual void OnDailyAccMoneyCountUpdate() {}
    virtual void OnDailyAccMoneyFlagUpdate(int acc_type) {}
    virtual void OnContDailyAccMoneyCountUpdate() {}
    virtual void OnContDailyAccMoneyFlagUpdate(int acc_type) {}
    virtual void OnContDailyAccMoneyReset() {}
    virtual void OnHonorKillCountUpdate() {}
    virtual void OnHonorKillRewarded() {}
    virtual void OnFortuneDayAccMoney() {}
    virtual void OnFortuneWeekAccMoney(int index) {}
    virtual void OnFortuneScoreUpdate() {}
    virtual void OnFortuneLotteryReset() {}
    virtual void OnFortuneLotteryHit(int hit_index) {}
    virtual void OnFortuneWeekTotalCoseMoney() {}
    virtual void OnFortuneWeekTotalScore() {}
    virtual void OnOpenTimeGift(uint16_t gift_id) {}
    virtual void OnBuyTimeGift(uint16_t gift_id) {}
    virtual void OnTimeGiftOfferRewardBegin(uint16_t gift_id) {}
    virtual void OnTimeGiftGetOfferReward(uint16_t gift_id) {}
    virtual void OnRankRewarded(uint8_t rank_type) {}

protected:
    // Protected and not virtual, so outside code can't delete a listener through a pointer to this
    // part. Deletion goes through GraphicInterface, whose destructor is virtual.
    ~ActivityNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
