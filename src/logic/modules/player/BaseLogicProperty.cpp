/*
 * Routes numbered notices to the data they change and keeps the main player's detail up to date. A
 * notice goes through up to three switches on its Type: OnPropertyUpdate, then OnModuleNotice,
 * then OnOtherBoxNotice, and a number unknown to the last one has no effect. What PropID, Val and
 * Val2 mean depends on the Type. Data is stored before the graphic interface is told, so a
 * receiver that reads it back sees the new value. The detail handlers accept messages for the main
 * player alone.
 */
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/records/activities/GoalRecords.h"
#include "logic/records/activities/VipRecords.h"
#include "logic/records/activities/WelfareRecords.h"
#include "logic/records/items/ItemBox.h"
#include "logic/records/social/GuildRecords.h"
#include "logic/session/GameplayModules.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"

namespace ClientLogic {

// Notices by number. What they say of an index that doesn't exist is dropped, and nobody is told.

void BaseLogic::OnPropertyUpdate(const PDPlayerToClientSC& input) {
    const uint16_t id = input.PropID;
    const int32_t val = input.Val, val2 = input.Val2;
    GraphicInterface& graphics = GetGraphicInterface();
    PDPlayerDetail& detail = GetMainPlayer().GetPlayerDetail();
    switch (input.Type) {
    case 0:
        // PropID is unsigned, so the upper bound is the one test needed before indexing.
        if (id >= detail.Detail.BaseProp.GetSize())
            return Debug::LogWarningFormat("UT_TYPE0索引超过最大值{0},{1}", id, val);
        // Val is a difference, not the new value: a property at 100 that receives -30 becomes 70.
        // The graphic interface isn't told from here.
        detail.Detail.BaseProp[id] += val;
        return;
    case 1:
        if (id >= detail.Detail.ExtProp.GetSize())
            return Debug::LogWarningFormat("UT_TYPE1索引超过最大值{0},{1}", id, val);
        detail.Detail.ExtProp[id] += val;
        return;
    case 2:
        return graphics.OnUpdatePropertyNotice(input.Type, id, val, val2);
    case 8:
        return GetMainPlayer().SetAlterCampID(val);
    case 9: {
        DPlayerSetting& setting = GetMainPlayer().GetSetting();
        // The flag is set when Val2 is exactly 1 and cleared otherwise. If Set returns false,
        // CustomData is left alone and no notice goes out.
        if (!setting.CustomDataFlag.Set(id, val2 == 1)) return;
        setting.CustomData[id] = val;
        return graphics.OnPlayerCustomDataUpdate(id);
    }
    case 11:
        return graphics.OnSkillTransmission(val, val2, id);
    case 12:
        m_LoginTime = val;
        return;
    case 13:
        return graphics.OnDisplayBoxPick(val);
    case 15:
        return graphics.OnSkillTransmissionBreak(val, id);
    case 18:
        return graphics.OnPlayerKill(val);
    case 23:
        return graphics.OnDispelEffect(val);
    case 24:
        return graphics.OnImmuneEffect(val, static_cast<uint16_t>(val2));
    case 34:
        return graphics.OnEffectTip(static_cast<uint16_t>(val));
    case 35:
        return graphics.OnSkillTip(val);
    case 46:
        m_CreateTime = val;
        return graphics.OnGetCreateTime(m_CreateTime);
    case 85:
        return graphics.OnRankRewarded(static_cast<uint8_t>(val));
    default:
        // Tested after the cases above and before OnModuleNotice. A case added there or in
        // OnOtherBoxNotice with a number inside one of these ranges, such as 60, would not be
        // reached. Type 123 falls between 120 and 128, so it passes through OnModuleNotice and is
        // handled in OnOtherBoxNotice.
        if (ValueHelper::Between(input.Type, 47, 70))
            GetLogic<ICarnivalLogic>().OnPropertyUpdate_Carnival(input);
        else if (ValueHelper::Between(input.Type, 90, 120))
            GetLogic<IItemLogic>().OnPropertyUpdate_Item(input);
        else if (ValueHelper::Between(input.Type, 128, 158))
            GetLogic<IOtherLogic>().OnPropertyUpdate_Other(input);
        else
            OnModuleNotice(input);
    }
}

/// What other modules keep.
void BaseLogic::OnModuleNotice(const PDPlayerToClientSC& input) {
    const uint16_t id = input.PropID;
    const int32_t val = input.Val, val2 = input.Val2;
    GraphicInterface& graphics = GetGraphicInterface();
    // Finds the day that Val names, or gives null when DayList has no such index. The cases that
    // use it test for null first, then call it again to write.
    const auto day = [&]() -> EachDailyQuest* {
        auto& days = GetLogic<IOtherLogic>().GetDailyQuest().DayList;
        const uint8_t index = static_cast<uint8_t>(val);
        return index < days.GetSize() ? &days[index] : nullptr;
    };
    switch (input.Type) {
    case 4:
        return GetLogic<IItemLogic>().SetSpiritExp(id, val);
    case 5:
        return GetLogic<IItemLogic>().SetSpiritLevel(id, val);
    case 6:
        return GetLogic<IItemLogic>().SetSpiritHeartActive(static_cast<uint8_t>(id), val != 0);
    case 7:
        return GetLogic<IItemLogic>().SetSpiritHeartItem(static_cast<uint8_t>(id), val);
    case 10:
        return GetLogic<IItemLogic>().Shop_CleanUpShopItem(id);
    case 14: {
        VipMemberInfo& member = GetLogic<IOtherLogic>().GetVipBox().VipMember;
        member.Timeout = val;
        // A Val2 other than 1 clears the flag, so one notice can both extend the timeout and
        // withdraw the flag.
        member.FlagList.Set(0, val2 == 1);
        return graphics.OnVipMemberUpdate(member.Timeout);
    }
    case 16: {
        // Val2 picks the box here, while Val is the last slot to open.
        DItemBox* box = GetLogic<IItemLogic>().GetItemBox(val2);
        if (!box) return;
        // Read before the loop and kept, because the notice reports where the new slots begin.
        const int32_t first = box->GetSlotNum();
        // Val is inclusive and capped by the box's maximum. With 20 slots, a maximum of 100 and a
        // Val of 24, slots 20 to 24 are opened, five in number; with a maximum of 22 the loop ends
        // after slot 21.
        for (int32_t slot = first; slot < box->GetMaxNum() && slot <= val; ++slot) box->SetValidTime(slot, INVALID_ID);
        return graphics.OnBuyBagSlot(first, val, val2);
    }
    case 17: {
        IOtherLogic& other = GetLogic<IOtherLogic>();
        other.GetWelfare().BagInfo.BaseTime = val;
        return other.SetBagSlotTime(id, val2);
    }
    case 20: {
        const uint8_t type = static_cast<uint8_t>(val);
        // The result of Set decides on the notice: when it returns false, nothing is announced.
        if (GetLogic<IOtherLogic>().GetWelfare().Fund.FundTypeList.Set(type, true)) graphics.OnBuyFundResult(type);
        return;
    }
    case 21: {
        FundBox& fund = GetLogic<IOtherLogic>().GetWelfare().Fund;
        // Without a fund the reward is told all the same.
        if (fund.FundList[fund.GetCurFundType()].Set(val, true)) graphics.OnGetFundRewardResult(val);
        return;
    }
    case 22: {
        auto& levels = GetLogic<IGuildLogic>().GetPlayerGuildBox().PropLevelList;
        // Val is signed, unlike PropID, so a negative index has to be refused as well.
        if (val < 0 || val >= levels.GetMaxNum()) return;
        levels[val] = static_cast<uint16_t>(val2);
        return graphics.OnGuildSkillPropLevelUp(val, val2);
    }
    case 25: {
        uint32_t& time = GetLogic<IOtherLogic>().GetWelfare().HangUp.MaxOfflineTime;
        // The reference lets one step store the new time and hand back the old. Going from 3600 to
        // 7200, the notice receives 7200 and 3600.
        const uint32_t old = std::exchange(time, val);
        return graphics.OnAddMaxHangUpTime(time, old);
    }
    case 26:
        if (!day()) return;
        day()->FlagList.Set(0, true);
        return graphics.OnDailyRewarded();
    case 28:
        GetLogic<IOtherLogic>().GetDailyQuest().CurDay = static_cast<uint8_t>(val);
        return graphics.OnDailyQuestUpdateDay();
    case 31:
        if (!day()) return;
        day()->BuyCount = static_cast<uint16_t>(val2);
        return graphics.OnDailyBuyCount();
    case 124:
        // Type 124 keeps its own count in BuyCount2; type 31 above writes BuyCount, and neither
        // touches the other.
        if (!day()) return;
        day()->BuyCount2 = static_cast<uint16_t>(val2);
        return graphics.OnDailyBuyCount2();
    case 32:
        return GetLogic<IHorseLogic>().VehicleRideResult(val, val2);
    case 33:
        return GetLogic<IHorseLogic>().VehicleLeaveResult(val);
    case 44:
        return GetLogic<IOtherLogic>().FullSignResult(val);
    case 45:
        return GetLogic<IItemLogic>().OnSuitLevelUp(static_cast<uint8_t>(id), static_cast<uint8_t>(val), val2);
    default:
        OnOtherBoxNotice(input);
    }
}

/// What m_OtherBox keeps.
void BaseLogic::OnOtherBoxNotice(const PDPlayerToClientSC& input) {
    const uint16_t id = input.PropID;
    const int32_t val = input.Val, val2 = input.Val2;
    GraphicInterface& graphics = GetGraphicInterface();
    AccMoneyData& money = m_OtherBox.AccMoney;
    FortuneData& fortune = m_OtherBox.Fortune;
    CustomArray<TimeGift>& gifts = m_OtherBox.TimeGiftInfo.GiftList;
    const auto gift = [&]() -> TimeGift& { return gifts[gifts.Find({.ID = static_cast<uint16_t>(val)})]; };
    // Finds the entry that Val names, or gives null when Val is negative or past the end of the
    // list. The cases that use it test for null before they write.
    const auto gamb = [&]() -> GambUnitNormal* {
        auto& list = m_OtherBox.GambEx.GambNormalList;
        return val >= 0 && val < list.GetSize() ? &list[val] : nullptr;
    };
    // There is no default case, so a Type that none of the three switches knows ends here without
    // a change or a notice.
    switch (input.Type) {
    case 29:
        if (id >= m_OtherBox.FightList.GetSize()) return;
        m_OtherBox.FightList[id] = val;
        return graphics.OnDailyFightUpdate(id, val);
    case 30:
        // The reward is marked first, and the notice goes out just when Set accepts the index.
        if (m_OtherBox.DailyFightRewarded.Set(val, true)) graphics.OnDailyFightRewarded(val);
        return;

    case 37:
        if (money.AccFlag.Set(val, val2 != 0)) graphics.OnAccMoneyFlagUpdate(val);
        return;
    case 38:
        money.AccCount = val;
        return graphics.OnAccMoneyCountUpdate();
    case 39:
        money.DailyAccCount = val;
        return graphics.OnDailyAccMoneyCountUpdate();
    case 40:
        // The count and the time it was last raised come in one notice and are stored together,
        // before the receiver is told.
        money.ContDailyAccCount = static_cast<uint8_t>(val);
        money.LastContDailyAccTime = val2;
        return graphics.OnContDailyAccMoneyCountUpdate();
    case 41:
        if (money.DailyAccFlag.Set(val, val2 != 0)) graphics.OnDailyAccMoneyFlagUpdate(val);
        return;
    case 42:
        if (money.ContDailyAccFlag.Set(val, val2 != 0)) graphics.OnContDailyAccMoneyFlagUpdate(val);
        return;
    case 71:
        money.AccTimeout = val;
        return graphics.OnAccMoneyTimeOut(val);

    case 74:
        m_OtherBox.HonorKill.KillCount = val;
        return graphics.OnHonorKillCountUpdate();
    case 75:
        m_OtherBox.HonorKill.FlagList.Set(0, val == 1);
        return graphics.OnHonorKillRewarded();

    case 76:
        fortune.DayAccCount = static_cast<uint16_t>(val);
        fortune.DayAccMoney = val2;
        return graphics.OnFortuneDayAccMoney();
    case 77:
        // One test serves both lists below, which are written at the same index and have to keep
        // the same length.
        if (id >= fortune.WeekAccCount.GetSize()) return;
        fortune.WeekAccCount[id] = static_cast<uint16_t>(val);
        fortune.WeekAccMoney[id] = val2;
        return graphics.OnFortuneWeekAccMoney(id);
    case 78:
        fortune.Score = val;
        return graphics.OnFortuneScoreUpdate();
    case 79:
        // The count and the list of hits are cleared together, so that the count doesn't outlive
        // the hits it belongs to.
        fortune.LotteryCount = 0;
        fortune.LotteryList.CleanUp();
        return graphics.OnFortuneLotteryReset();
    case 80:
        // A refused index leaves LotteryCount as it was. The count is taken from Val2 and not
        // added up here, so it follows the sender's figure.
        if (!fortune.LotteryList.Set(val, true)) return;
        fortune.LotteryCount = val2;
        return graphics.OnFortuneLotteryHit(val);
    case 81:
        fortune.WeekTotalCostMoney = val;
        return graphics.OnFortuneWeekTotalCoseMoney();
    case 82:
        fortune.WeekTotalScore = val;
        return graphics.OnFortuneWeekTotalScore();

    case 83: {
        // This case has the gift's ID in PropID, while 84, 86 and 87 have it in Val. A gift not
        // yet in the list is added first; one that is there has its times overwritten, so opening
        // it again makes no second entry.
        int32_t place = gifts.Find({.ID = id});
        if (place < 0) place = gifts.Add({.ID = id});
        gifts[place].Timeout = val2;
        gifts[place].OpenTime = val;
        return graphics.OnOpenTimeGift(id);
    }
    case 84:
        gift().BuyCount = val2;
        return graphics.OnBuyTimeGift(static_cast<uint16_t>(val));
    case 86:
        gift().OfferRewardTimeout = val2;
        return graphics.OnTimeGiftOfferRewardBegin(static_cast<uint16_t>(val));
    case 87:
        gift().FlagList.Set(0, true);
        return graphics.OnTimeGiftGetOfferReward(static_cast<uint16_t>(val));

    case 121:
        if (!gamb()) return;
        gamb()->GambCount = val2;
        return graphics.OnGambGambCountUpdate(val);
    case 122:
        if (!gamb()) return;
        gamb()->LuckNum = val2;
        return graphics.OnGambLuckNumUpdate(val);
    case 123:
        if (gamb() && gamb()->RewardList.Set(val2, true)) graphics.OnGambRewardFlagUpdate(val, val2);
        return;

    case 125:
        m_OtherBox.RefundFlag = static_cast<uint8_t>(val);
        return graphics.OnQueryRefundResult();
    case 126:
        // Type 126 sets the flag to 1 whatever Val holds, while type 125 stores the Val it
        // receives.
        m_OtherBox.RefundFlag = 1;
        return graphics.OnRefundSuceess();
    }
}

bool BaseLogic::IsMainPlayer(uint32_t obj_id) const {
    const auto obj = GetObjBox().GetClientObj(obj_id);
    // An object that the box doesn't know counts as not being the main player, so the detail
    // handlers drop messages that arrive for it.
    return obj && obj->IsMainPlayer();
}

void BaseLogic::PlayerShortDetail_OnResult(const PDPlayerShortDetail& input) {
    if (!IsMainPlayer(input.ObjID)) return;
    PDPlayerDetail& detail = GetMainPlayer().GetPlayerDetail();
    // Saved before ToPlayerDetail writes into the live detail. The true passed to the notice tells
    // a short detail from the full one, which passes false.
    m_OldDetail.CopyFrom(detail);
    input.ShortDetail.ToPlayerDetail(detail.Detail);
    detail.ObjID = input.ObjID;
    GetGraphicInterface().OnUpdatePlayerDetail(detail, m_OldDetail, true);
}

void BaseLogic::PlayerDetail_OnResult(const PDPlayerDetail& input) {
    if (!IsMainPlayer(input.ObjID)) return;
    ClientMainPlayer& player = GetMainPlayer();
    PDPlayerDetail& detail = player.GetPlayerDetail();
    m_OldDetail.CopyFrom(detail);
    detail.Detail.CopyChanged(input.Detail);
    detail.ObjID = input.ObjID;

    const auto& before = m_OldDetail.Detail.BaseProp;
    const auto& now = detail.Detail.BaseProp;
    // Compared with the saved copy, since the live detail already holds the new values. A camp
    // going from 1 to 2 calls SetCampID(2); a further message with 2 doesn't call it again. The
    // branch below works the same way.
    if (const int32_t camp = now[PropertyType::CAMP_TID]; camp != before[PropertyType::CAMP_TID])
        player.SetCampID(camp);
    if (const int32_t branch = now[PropertyType::BRANCH_B]; branch != before[PropertyType::BRANCH_B])
        player.SetBranch(static_cast<uint8_t>(branch));
    // Comes last, so that the receiver finds the camp and branch of the player already in line
    // with the detail.
    GetGraphicInterface().OnUpdatePlayerDetail(detail, m_OldDetail, false);
}

void BaseLogic::OnAddExp_OnResult(const PDAddExp& input) {
    GetGraphicInterface().OnExpUp(input.IsAdd == 1, input.Val, input.WorldAdd, input.PropAdd);
}

} // namespace ClientLogic
