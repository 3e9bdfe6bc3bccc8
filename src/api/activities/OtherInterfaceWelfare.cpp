/*
 * Gives scripts the player's state for signing in, funds, daily quests, goals and charged money,
 * and passes their requests on to OtherLogic. Readers put fields from the boxes of OtherLogic and
 * BaseLogic into a table that the script passes in; many requests go through Ask, which drops
 * whatever the module returns. Some readers work on objects that another one has handed out, such
 * as the fund list. BindWelfare registers the functions, with two helpers for daily quests and
 * charged money.
 */
#include "api/activities/ActivityFacades.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/player/BaseLogic.h"

// Signing in, funds, daily quests and goals, and the rewards for money charged.

namespace LuaInterfaces::Facade {

// Outside the unnamed namespace because OtherInterfaceWishes.cpp calls Other and Counters too.
OtherLogic& Other() { return LogicModule<OtherLogic>(); }
const DPlayerOtherBox& Counters() { return LogicModule<BaseLogic>().GetOtherBox(); }

namespace {

using FundList = decltype(FundBox::FundList);
using QuestList = decltype(EachDailyQuest::QuestList);

/// Binds a request of the module that takes one number.
template<auto Request, class Argument>
void Ask(Argument argument) {
    (Other().*Request)(argument);
}

/// Scripts get these times as signed numbers.
int32_t Signed(uint32_t time) { return static_cast<int32_t>(time); }

void GetSignData(LuaTable& table) {
    const PlayerDBSignData& signs = Other().GetSignData();
    table.Push("FullSignList", Live(signs.FullSignList));
    // An unsigned 4294967295 reaches the script as -1, and times up to 2147483647 stay as they
    // are.
    table.Push("UnlockTime", Signed(signs.UnlockTime));
    table.Push("ThirtyResetTime", Signed(signs.ThirtyResetTime));
    table.Push("SevenResetTime", Signed(signs.SevenResetTime));
    table.Push("ThirtySignList", Live(signs.ThirtySignList));
    table.Push("ThirtyVipSignList", Live(signs.ThirtyVipSignList));
    table.Push("SevenSignList", Live(signs.SevenSignList));
}

void GetWelfareData(LuaTable& table) {
    const PlayerDBWelfare& welfare = Other().GetWelfare();
    table.Push("Level", Live(welfare.Level.SignList));
    table.Push("OnLine", Live(welfare.Online.SignList));
    table.Push("Fight", Live(welfare.Fight.SignList));
    table.Push("OneDayTime", welfare.OneDayTime);
}

void GetFundData(LuaTable& table) {
    const FundBox& funds = Other().GetWelfare().Fund;
    table.Push("CurFundType", funds.GetCurFundType());
    table.Push("FundList", Live(funds.FundList));
}

/// The highest fund below `end` of which a reward has been taken, or -1.
int32_t HighestFund(const FundList* funds, int32_t fund_id, int32_t end) {
    // Goes down from end - 1 so that the first flag found is the highest. The null check is part
    // of the condition, so a missing list falls through to -1, as does an end of 0 or below.
    for (int32_t fund = end - 1; funds && fund >= 0; --fund)
        if ((*funds)[fund][fund_id]) return fund;
    return -1;
}
// Starts at the last fund, so the whole list is searched: with the flags of funds 0, 1 and 3 set
// for this fund_id, the answer is 3.
int32_t GetFundRewardState(const FundList* funds, int32_t fund_id) {
    return HighestFund(funds, fund_id, FundList::GetSize());
}
// The second highest one, found by searching again below the highest: flags at 0, 1 and 3 give 1.
// With one flag or none the answer is -1; for none the end is itself -1 and the loop doesn't run.
int32_t GetLastFundRewardState(const FundList* funds, int32_t fund_id) {
    return HighestFund(funds, fund_id, GetFundRewardState(funds, fund_id));
}

void GetHangUpData(LuaTable& table) {
    const HangUpReward& reward = Other().GetWelfare().HangUp;
    table.Push("MaxOfflineTime", Signed(reward.MaxOfflineTime));
    table.Push("OfflineTime", Signed(reward.OfflineTime));
    table.Push("Rewarded", reward.Rewarded != 0);
    table.Push("SceneTime", Signed(reward.SceneTime));
}

uint8_t GetDailyQuest(LuaTable& table) {
    const PlayerDBDailyQuestBox& box = Other().GetDailyQuest();
    PushTables(table, box.DayList, [](const EachDailyQuest& day, LuaTable& entry) {
        entry.Push("Welfare_Get", day.FlagList[0]);
        entry.Push("Discount_Buy_Count", day.BuyCount);
        entry.Push("Discount_Buy_Count2", day.BuyCount2);
        entry.Push("QuestList", Live(day.QuestList));
    });
    return box.CurDay;
}

// Takes a list such as GetDailyQuest puts under QuestList, so a script calls that one first. A
// null list adds nothing.
void GetDailyQuestInfo(const QuestList* quest_list, LuaTable& table) {
    if (quest_list)
        PushTables(table, *quest_list,
                   [](const DailyQuest& quest, LuaTable& entry) { entry.Push("QuestID", quest.QuestID); });
}

// Null beyond the week. A quest that the day lacks is an invalid one.
const EachDailyQuest* DayAt(int32_t day) {
    const auto& days = Other().GetDailyQuest().DayList;
    // Days count from 0, so a list of seven takes 0 to 6. Both ends are checked here for the
    // functions below, which then have to test for null alone.
    return day >= 0 && day < days.GetSize() ? &days[day] : nullptr;
}
const DailyQuest* QuestAt(int32_t day, uint16_t quest_id) {
    // FindQuest returns a reference, so null here means a day out of range and nothing else. A
    // quest missing from a valid day still gives a pointer, to an invalid quest whose fields are
    // read like any other.
    return DayAt(day) ? &DayAt(day)->FindQuest(quest_id) : nullptr;
}

void GetDailyProgress(int32_t day, uint16_t quest_id, int32_t idx, LuaTable& table) {
    // The table gets two values in this order, state and flag. The caller has to keep idx within
    // FlagList; a day out of range adds nothing.
    if (const DailyQuest* quest = QuestAt(day, quest_id))
        PushValues(table, std::array<int32_t, 2>{quest->State, quest->FlagList[idx]});
}

void BindDailyQuests(script::Module& facade) {
    facade.Function("GetDailyQuest", &GetDailyQuest)
        .Function("GetDailyQuestInfo", &GetDailyQuestInfo)
        .Function("GetDailyProgress", &GetDailyProgress)
        .Function("GetDailyProgressToState",
                  [](int day, uint16_t quest_id, int /*idx*/) {
                      // The idx is accepted but not used, so scripts can pass the same three
                      // arguments as to GetDailyProgressToFlag. A 0 is also the answer for a day
                      // out of range.
                      const DailyQuest* quest = QuestAt(day, quest_id);
                      return quest ? quest->State : 0;
                  })
        .Function("GetDailyProgressToFlag",
                  [](int day, uint16_t quest_id, int idx) {
                      const DailyQuest* quest = QuestAt(day, quest_id);
                      return quest ? quest->FlagList[idx] : 0;
                  })
        .Function("GetDailyProgressBuyCount",
                  [](int day) {
                      // Gives yes or no instead of a count. Counts of 1 and 3 give true, 2 and 0
                      // give false, and so does a day out of range.
                      const EachDailyQuest* quests = DayAt(day);
                      return quests && quests->BuyCount != 0 && quests->BuyCount2 != 0;
                  })
        .Function("GetDailyQuestList",
                  [](int day, LuaTable& table) {
                      if (const RowList* rows = Config().GetDailyQuestList(day)) PushValues(table, *rows);
                  })
        .Function("DailyQuestWelfareGet", &Ask<&OtherLogic::DailyQuestReward_OnRequest, uint8_t>)
        .Function("DailyQuestDiscountGet", &Ask<&OtherLogic::DailyQuestBuy_OnRequest, uint8_t>)
        .Function("DailyQuestSubmit", &Ask<&OtherLogic::DailyQuestSubmit, uint16_t>);
}

// The first three functions read counters from AccMoney; the last three only sound like readers.
// They go through Ask, so they send their number to OtherLogic and return nothing.
void BindMoneyCharged(script::Module& facade) {
    facade
        .Function("GetCumulativeMoneyData",
                  [](LuaTable& table) {
                      table.Push("CumulativeMoney_Time", Signed(Counters().AccMoney.AccTimeout));
                      table.Push("CumulativeMoney_Flag", Live(Counters().AccMoney.AccFlag));
                      table.Push("CumulativeMoney_Num", Counters().AccMoney.AccCount);
                  })
        .Function("GetEveryMoneyDailyData",
                  [](LuaTable& table) {
                      table.Push("EveryMoneyDaily_Flag", Live(Counters().AccMoney.DailyAccFlag));
                      table.Push("EveryMoneyDaily_Num", Counters().AccMoney.DailyAccCount);
                  })
        .Function("GetEveryMoneyContinuityData",
                  [](LuaTable& table) {
                      table.Push("EveryMoneyContinuity_Flag", Live(Counters().AccMoney.ContDailyAccFlag));
                      table.Push("EveryMoneyContinuity_Days", Counters().AccMoney.ContDailyAccCount);
                  })
        .Function("GetCumulativeMoney", &Ask<&OtherLogic::GetCumulativeMoney, int>)
        .Function("GetEverydayMoneyDaily", &Ask<&OtherLogic::GetEverydayMoneyDaily, int>)
        .Function("GetEverydayMoneyContinuity", &Ask<&OtherLogic::GetEverydayMoneyContinuity, int>);
}

// Bound by itself and also used to fill entries for GetTimeGiftList and GetTimeGiftByID, so a key
// renamed here changes in all three.
void GetTimeGiftData(const TimeGift& gift, LuaTable& table) {
    table.Push("ID", OrMinusOne(gift.ID));
    table.Push("Timeout", Signed(gift.Timeout));
    table.Push("BuyCount", Signed(gift.BuyCount));
    table.Push("OfferRewardTimeout", Signed(gift.OfferRewardTimeout));
    table.Push("OfferRewardGet", gift.FlagList[0]);
}

void GetTimeGiftByID(int32_t id, LuaTable& table) {
    const auto& gifts = Counters().TimeGiftInfo.GiftList;
    // Searches from the front and takes the first match; without one the table stays as it is.
    const auto found = std::ranges::find(gifts, id, &TimeGift::ID);
    if (found != gifts.end()) GetTimeGiftData(*found, table);
}

void CommonGoal2Lua(const CommonGoal& goal, LuaTable& table) {
    table.Push("GoalID", goal.GoalID);
    table.Push("State", goal.State);
    // The names count from 1, so flag 0 goes under FlagList1 and flag 2 under FlagList3, as plain
    // keys beside GoalID.
    for (int32_t i = 0; i < goal.FlagList.GetSize(); ++i)
        table.Push("FlagList" + std::to_string(i + 1), goal.FlagList[i]);
}

void GetStrengthenData(LuaTable& table) {
    const DDailyGoalBox& goals = Other().GetDailyGoalBox();
    table.Push("CurDay", goals.CurDay);
    table.Push("IsReward", goals.IsAllReward);
    table.Push("RandRewardID", goals.RandRewardID);
}

void GetRebornData(LuaTable& table) {
    table.Push("CurPhase", Other().GetRebornBox().CurPhase);
    // The bits get a table of their own inside the script's, apart from CurPhase.
    LuaTable goals = table.AddTable("GoalUnlockList");
    PushBits(goals, Other().GetRebornBox().GoalUnlockList, 0);
}

} // namespace

void BindWelfare(script::Module& facade) {
    // The type given to Ask fixes what number a script's argument is turned into: uint8_t for
    // Sign_Request, int for FullSign_Request. Requests without a number need a lambda.
    facade.Function("GetSignData", &GetSignData)
        .Function("GetNextSevenThiry", [] { return Other().GetSignData().GetNextSevenThiry(); })
        .Function("Sign_Request", &Ask<&OtherLogic::Sign_Request, uint8_t>)
        .Function("FullSign_Request", &Ask<&OtherLogic::FullSign_Request, int>)
        .Function("UnlockSign_Request", [] { Other().UnlockSign_Request(); })
        .Function("SevenSign_Request", [] { Other().SevenSign_Request(); })
        .Function("GetWelfareData", &GetWelfareData)
        .Function("Online_Sign_Request", &Ask<&OtherLogic::SignOnline, uint8_t>)
        .Function("Level_Sign_Request", &Ask<&OtherLogic::SignLevel, uint8_t>)
        .Function("Fight_Sign_Request", &Ask<&OtherLogic::SignFight, uint8_t>)
        .Function("GetOnlineTime", [] { return Other().GetOnlineTime(); });

    // Both fund state functions take a list like the one GetFundData puts under FundList, so a
    // script calls that one first.
    facade.Function("GetFundData", &GetFundData)
        .Function("GetFundRewardState", &GetFundRewardState)
        .Function("GetLastFundRewardState", &GetLastFundRewardState)
        .Function("GetHangUpData", &GetHangUpData)
        .Function("GetHangUpReward_OnRequest", [] { Other().GetHangUpReward_OnRequest(); });

    BindDailyQuests(facade);
    BindMoneyCharged(facade);

    facade
        .Function("GetTimeGiftList",
                  [](LuaTable& table) { PushTables(table, Counters().TimeGiftInfo.GiftList, GetTimeGiftData); })
        .Function("GetTimeGiftData", &GetTimeGiftData)
        .Function("GetTimeGiftByID", &GetTimeGiftByID)
        .Function(
            "GetStrengthenDailyGoalList",
            [](LuaTable& table) { PushTables(table, Other().GetDailyGoalBox().GoalBox.GoalList, CommonGoal2Lua); })
        .Function("CommonGoal2Lua", &CommonGoal2Lua)
        .Function("GetStrengthenData", &GetStrengthenData)
        .Function("GetRebornData", &GetRebornData)
        .Function("GetLastKillCount", [] { return Counters().HonorKill.LastKillCount; })
        .Function("GetKillCount", [] { return Counters().HonorKill.KillCount; })
        .Function("GetKillAwardIsGet", [] { return Counters().HonorKill.FlagList[0]; });
}

} // namespace LuaInterfaces::Facade
