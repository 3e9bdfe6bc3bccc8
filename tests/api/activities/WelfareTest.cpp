/*
 * Checks the script functions of OtherInterface from both ends: Put fills the C++ boxes from Lua
 * table literals, and Lua snippets handed to Run or Expect read them back as text, several results
 * being joined by a bar. Globals set by one snippet and data left by an earlier Put last for the
 * rest of a test, so the order of statements counts. The last test compares the requests that
 * calls send.
 */
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "support/game/FacadeTest.h"

using namespace ClientLogic;

namespace {

/// Signing in, funds, daily quests and goals, money charged, wishes and games of chance: parts of OtherInterface.
class WelfareTest : public FacadeTest {
protected:
    WelfareTest() { Run("Other = OtherInterface"); }

    OtherLogic& other = session.Get<OtherLogic>();
    const DPlayerOtherBox& counters = session.Get<BaseLogic>().GetOtherBox();
};

} // namespace

TEST_F(WelfareTest, SignInAndWelfare) {
    // Days count from 0, and Put adds flags to those already set, so the rounds leave nothing,
    // then 0 1 2, then 0 1 2 6. With day 6 signed the answer is -1, although 3 to 5 are still
    // open.
    for (const auto& [signedDays, next] : {std::pair{"{}", "0"}, {"{0, 1, 2}", "3"}, {"{6}", "-1"}}) {
        Put(other.GetSignData(), "{SevenSignList = " + std::string(signedDays) + "}");
        EXPECT_EQ(Run("return Other.GetNextSevenThiry()"), next) << signedDays;
    }
    // SevenSignList isn't set here: the expected [0 1 2 6] is what the loop left behind.
    Put(other.GetSignData(), "{ThirtySignList = {29}, ThirtyVipSignList = {8}, FullSignList = {4}, UnlockTime = -1, "
                             "ThirtyResetTime = 12, SevenResetTime = 13}");
    Put(other.GetWelfare(), R"({Level = {SignList = {31}}, Online = {SignList = {1}}, Fight = {SignList = {2}},
        OneDayTime = 4294967295, HangUp = {OfflineTime = 5, Rewarded = 2, MaxOfflineTime = 6, SceneTime = 7}})");
    Expect({
        {"return got(Other.GetSignData)",
         "{FullSignList=[4],SevenResetTime=13,SevenSignList=[0 1 2 6],ThirtyResetTime=12,ThirtySignList=[29],"
         "ThirtyVipSignList=[8],UnlockTime=-1}"},
        {"return got(Other.GetWelfareData)", "{Fight=[2],Level=[31],OnLine=[1],OneDayTime=4294967295}"},
        {"return got(Other.GetHangUpData)", "{MaxOfflineTime=6,OfflineTime=5,Rewarded=true,SceneTime=7}"},
    });
}

TEST_F(WelfareTest, Funds) {
    EXPECT_EQ(Run("return filled(Other.GetFundData).CurFundType"), "255");
    // Types 0 and 2 are flagged and 2 is reported; before that it was 255, since 0 is a type of
    // its own. Reward 5 is in the lists at 0 and 2, so one call answers 2 and the other 0. Reward
    // 30 is in no list and gives -1, as nil does. The first snippet sets the global funds for the
    // next two.
    Put(other.GetWelfare().Fund, "{FundTypeList = {0, 2}, FundList = {{5}, {}, {5, 29}}}");
    Expect({
        {"funds = filled(Other.GetFundData) return funds.CurFundType, show(funds.FundList[2])", "2|[5 29]"},
        {"return Other.GetFundRewardState(funds.FundList, 5), Other.GetLastFundRewardState(funds.FundList, 5)", "2|0"},
        {"return Other.GetFundRewardState(funds.FundList, 30), Other.GetFundRewardState(nil, 5), "
         "Other.GetLastFundRewardState(nil, 5)",
         "-1|-1|-1"},
    });
}

TEST_F(WelfareTest, DailyQuestsAndGoals) {
    tables.Add("DailyQuest", "INT INT\nID Day\n1 2\n2 2");
    Put(other.GetDailyQuest(), R"({CurDay = 3, DayList = {
        {BuyCount = 1, FlagList = {0}, QuestList = {{QuestID = 7, State = 2, FlagList = {30, 40}}, {QuestID = 9}}},
        {BuyCount = 1, BuyCount2 = 5}}})");
    Put(other.GetDailyGoalBox(), R"({CurDay = 4, IsAllReward = 1, RandRewardID = 12, GoalBox = {GoalList = {
        {GoalID = 3, State = 1, FlagList = {1, 2, 3, 4, 5, 6, 7, 8}}}}})");
    // Flag 1 ends up at key 1 of eight flags keyed 0 to 7. The expected text names key 0 at the
    // end because Lua sequences start at 1.
    Put(other.GetRebornBox(), "{GoalUnlockList = {1}, CurPhase = 6}");
    // week[1] is day 0 of DayList, and seven days come back though two were filled. Progress pairs
    // the State of quest 7 with one of its flags: index 1 gives {2,40}, index -1 gives {2,0}, and
    // day 7 gives an empty table.
    Expect({
        {"week = {} today = Other.GetDailyQuest(week) first = week[1] return today, #week, first.Welfare_Get, "
         "first.Discount_Buy_Count, first.Discount_Buy_Count2, got(Other.GetDailyQuestInfo, first.QuestList)",
         "3|7|True|1|0|{{QuestID=7},{QuestID=9}}"},
        {"return got(Other.GetDailyProgress, 0, 7, 1), got(Other.GetDailyProgress, 0, 7, -1), "
         "got(Other.GetDailyProgress, 7, 7, 0)",
         "{2,40}|{2,0}|{}"},
        {"return Other.GetDailyProgressToState(0, 7, 0), Other.GetDailyProgressToState(7, 7, 0), "
         "Other.GetDailyProgressToFlag(0, 7, 0), Other.GetDailyProgressToFlag(0, 7, 2)",
         "2|0|30|0"},
        {"return Other.GetDailyProgressBuyCount(0), Other.GetDailyProgressBuyCount(1), "
         "Other.GetDailyProgressBuyCount(7)",
         "False|True|False"},
        {"return got(Other.GetStrengthenDailyGoalList)",
         "{{FlagList1=1,FlagList2=2,FlagList3=3,FlagList4=4,FlagList5=5,FlagList6=6,FlagList7=7,FlagList8=8,GoalID=3,"
         "State=1}}"},
        {"return got(Other.GetStrengthenData)", "{CurDay=4,IsReward=1,RandRewardID=12}"},
        {"return got(Other.GetRebornData)",
         "{CurPhase=6,GoalUnlockList={true,false,false,false,false,false,false,0=false}}"},
    });
}

TEST_F(WelfareTest, MoneyChargedAndTimedGifts) {
    EXPECT_EQ(Run("return Other.GetKillAwardIsGet(), Other.GetKillCount()"), "True|0");
    // A gift ID of 65535 reads as -1 in the script. Flag 0 of a gift's FlagList becomes
    // OfferRewardGet, so just the second gift shows true.
    Put(counters, R"({
        AccMoney = {AccCount = -5, AccFlag = {31}, AccTimeout = 9, DailyAccCount = 2, DailyAccFlag = {2},
                    ContDailyAccCount = 3, ContDailyAccFlag = {3}},
        TimeGiftInfo = {GiftList = {{ID = 65535, Timeout = 1, BuyCount = 2, OfferRewardTimeout = 3},
                                    {ID = 8, Timeout = 4, BuyCount = 5, OfferRewardTimeout = 6, FlagList = {0}}}},
        HonorKill = {FlagList = {0}, LastKillCount = 4, KillCount = 6}})");
    Expect({
        {"return got(Other.GetCumulativeMoneyData)",
         "{CumulativeMoney_Flag=[31],CumulativeMoney_Num=-5,CumulativeMoney_Time=9}"},
        {"return got(Other.GetEveryMoneyDailyData), got(Other.GetEveryMoneyContinuityData)",
         "{EveryMoneyDaily_Flag=[2],EveryMoneyDaily_Num=2}|{EveryMoneyContinuity_Days=3,EveryMoneyContinuity_Flag=[3]"
         "}"},
        {"return got(Other.GetTimeGiftList)", "{{BuyCount=2,ID=-1,OfferRewardGet=false,OfferRewardTimeout=3,Timeout=1},"
                                              "{BuyCount=5,ID=8,OfferRewardGet=true,OfferRewardTimeout=6,Timeout=4}}"},
        {"return filled(Other.GetTimeGiftByID, 8).Timeout, got(Other.GetTimeGiftByID, 9)", "4|{}"},
        {"return Other.GetLastKillCount(), Other.GetKillCount(), Other.GetKillAwardIsGet()", "4|6|True"},
    });
}

TEST_F(WelfareTest, WishesAndGamesOfChance) {
    Put(session.Get<ItemLogic>().GetWishBox(), R"({WishList = {{WishID = 5, Quality = 2, Star = 3, Bless = 70000}},
        WishSlotList = {{WishID = 5, IsActive = 1}, {WishID = 9}, {WishID = 65535}, {WishID = 7}}})");
    // Flag lists turn into Lua arrays, so bit n lands at n + 1: 23 becomes entry 24 and 127 entry
    // 128. GambNormalList is indexed from 0, which makes 3 the filled entry.
    Put(counters, R"({RefundFlag = 2, Gamb = {GambCount = 1, LuckNum = 2, RewardList = {0}},
        GambEx = {GambNormalList = {{}, {}, {}, {GambCount = 3, LuckNum = 4, RewardList = {23}}}},
        Fortune = {Score = 1, DayAccCount = 2, DayAccMoney = 3, WeekAccCount = {4, 5}, WeekAccMoney = {6, 7},
                   LotteryCount = 8, WeekTotalScore = 9, WeekTotalCostMoney = 10, LotteryList = {0, 127}}})");
    // Lua cuts ... to one value unless it stands last, so the two output tables are appended to
    // the argument list and unpacked with it. The result shows the first table, the size of the
    // second and the places where it holds true.
    Run("function both(operation, ...) local t, t2 = {}, {} local a = {...} a[#a + 1] = t a[#a + 1] = t2 "
        "operation(unpack(a)) local on = {} for i, bit in ipairs(t2) do if bit then on[#on + 1] = i end end "
        "return show(t), #t2, show(on) end");
    // Times 255 and Priority 65535 are the highest values of one and two bytes; GetPDBoard turns
    // both into -1.
    Expect({
        {"return got(Other.GetWishInfo, 5), got(Other.GetWishInfo, 9)", "{Bless=70000,Quility=2,Star=3}|{}"},
        {"return Other.GetWishSlotNUm(), Other.IsSlotInfoActive(0), Other.GetCurSlotIndex_wishID(1), "
         "Other.GetWishSlotIndex(9), Other.GetWishSlotIndex(8)",
         "4|1|9|1|-1"},
        {"return both(Other.GetFortuneData)",
         "{DayAccCount=2,DayAccMoney=3,LotteryCount=8,Score=1,WeekAccCount1=4,WeekAccCount2=5,WeekAccMoney1=6,"
         "WeekAccMoney2=7,WeekTotalCostMoney=10,WeekTotalScore=9}|128|{1,128}"},
        {"return both(Other.GetGambDataInfo)", "{GambCount=1,LuckNum=2}|24|{1}"},
        {"return both(Other.GetGambDataExInfo, 3)", "{GambCount=3,LuckNum=4}|24|{24}"},
        {"return both(Other.GetGambDataExInfo, 4)", "{}|0|{}"},
        {"return Other.GetMyRefundFlag()", "2"},
        {"local board = ClientLogic.PDBoard.New() board.Times = 255 board.Priority = 65535 return "
         "got(Other.GetPDBoard, board)",
         "{BoardID=-1,BoardType=-1,Priority=-1,Times=-1,Words=}"},
    });
}

TEST_F(WelfareTest, EachRequestSendsItsMessage) {
    // Bodies in hex have the low byte first: 258 is 0x0102 and appears as 0201.
    // OnExchangePlayerName sends its flag, as 1 or 0, ahead of the name.
    ExpectRequests({{"Other.Sign_Request(5)", "777:05"},
                    {"Other.FullSign_Request(-2)", "player 10: -2"},
                    {"Other.UnlockSign_Request()", "780"},
                    {"Other.SevenSign_Request()", "781"},
                    {"Other.GetHangUpReward_OnRequest()", "829"},
                    {"Other.DailyQuestSubmit(258)", "834:0201"},
                    {"Other.SweepCarnival(3, 2)", "60/0: 3 2"},
                    {"Other.OnExchangePlayerName('Mira', true)", "world 10: 1 Mira"},
                    {"Other.OnExchangePlayerName('Mira', false)", "world 10: 0 Mira"}});
}
