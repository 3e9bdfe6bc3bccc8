/*
 * Checks what the script facades for activities, wishes, praise and rewards answer, and which
 * requests they send. The tests first bring the session into a known state, by editing logic data
 * in place, by adding table rows or by telling it a server message. Then they run Lua against the
 * facades and compare the results, joined by "|", with the expected text. In those scripts filled
 * yields a table whose fields can be read, while got yields a table as text. The last test makes
 * random calls instead and looks for crashes.
 */
#include "client/Register.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/activities/RankLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "support/game/FacadeTest.h"
#include "support/game/RandomCalls.h"
#include "support/game/TempStorage.h"

using namespace ClientLogic;

namespace {

class ActivityFacades : public FacadeTest {
protected:
    ActivityFacades() { Run("Other, Carnival = OtherInterface, CarnivalInterface"); }
};

} // namespace

TEST_F(ActivityFacades, FlagsThatScriptsHoldFollowTheServer) {
    // Both tables are fetched before the data changes and kept in globals, so the reads further
    // down prove that they show the present flags and not a snapshot.
    Run("signs, funds = filled(Other.GetSignData), filled(Other.GetFundData)");
    OtherLogic& other = session.Get<OtherLogic>();
    Edit(other.GetSignData()).ThirtySignList.Set(29, true);
    auto& funds = Edit(other.GetWelfare()).Fund.FundList;
    // Flag 1 is set in funds 0 and 2, and these are the numbers the two state calls give for it: 2
    // from GetFundRewardState and 0 from GetLastFundRewardState. Flag 0 is set in neither fund,
    // which gives -1.
    for (const int fund : {0, 2}) funds[fund].Set(1, true);
    Expect({
        {"return signs.ThirtySignList[29], signs.ThirtySignList[28], signs.SevenSignList[0], funds.CurFundType",
         "True|False|False|255"},
        {"return Other.GetFundRewardState(funds.FundList, 1), Other.GetLastFundRewardState(funds.FundList, 1), "
         "Other.GetFundRewardState(funds.FundList, 0)",
         "2|0|-1"},
        {"return got(Other.GetDailyProgress, 0, 1, -1), got(Other.GetDailyProgress, 7, 1, 0)", "{255,0}|{}"},
        {"return filled(Other.GetRebornData).GoalUnlockList[0], #filled(Other.GetDailyQuest)", "False|7"},
        {"return filled(Carnival.GetFestivalCarnivalData).SignData[0], Carnival.GetWeekAccData().WeekAccMoneyCount",
         "False|0"},
        {"return got(Carnival.GetWeekFestivalDayRewardList, 7), #filled(Carnival.GetFirstWeekAccData).DayDataList",
         "{}|7"},
    });
}

TEST_F(ActivityFacades, TellOfWishesAndPraise) {
    auto& slots = Edit(session.Get<ItemLogic>().GetWishBox()).WishSlotList;
    // The slot with 65535 ends the list of open wishes: 5 and 9 are told, but 7 behind it is not.
    for (const uint16_t id : {5, 9, 65535, 7}) {
        WishSlotInfo slot;
        // Updating at the index that equals the present size appends the slot.
        slot.WishID = id;
        slots.Update(slots.GetSize(), slot);
    }
    PDPlayerRankPraiseResult praise;
    PlayerRankClientData line;
    // Does not fit into 32 bits, to tell the two forms of the ID apart: UniqueID keeps the low
    // half, 7, while UniqueIDUL gives the whole 4294967303.
    line.RankData.UniqueID = (int64_t{1} << 32) + 7;
    line.RankData.RankType = 1;
    line.RankData.Ranking = 0;
    line.CharName.SetString("Mira");
    praise.PlayerClientList.Add(line);
    session.Tell(praise);
    Expect({
        {"return got(Other.GetOpenWishList), got(Other.GetWishInfo, 5), Other.IsSlotInfoActive(-1)", "{5,9}|{}|0"},
        {"local t = filled(Other.GetPraiseData, 0) return t.CharName, t.times, t.UniqueID, t.UniqueIDUL",
         "Mira|0|7|4294967303"},
        {"return got(Other.GetPraiseData, 99), got(Other.GetPraiseData, -1), got(Other.GetMyGambItemExList, 4)",
         "{}|{}|{}"},
    });
    // The first argument of RetrieveRewardFree shows up behind the slash and the rest in the body.
    // An empty text means that nothing may be sent; praise is already known here, so it is not
    // asked for again.
    ExpectRequests({{"Carnival.RetrieveRewardFree(2, 1001, 3, 1)", "56/2: 1001 3 1"},
                    {"Other.GetRankReward(9) Other.GetRankReward(17) Other.OnRankPraise_Request()", ""}});
}

TEST_F(ActivityFacades, WhoMayJoinAnActivity) {
    // The first row gives the column types, the second the names. Activity 1 is limited in level
    // and to 3 joins, while the dashes leave activity 2 without limits.
    tables.Add("Carnival", R"(
        INT SET        INT
        ID  JoinLevel  JoinCount
        1   a=0(30,50) 3
        2   -          -)");
    EXPECT_EQ(Run("return Carnival.CanJoin(1, false), Carnival.GetCarnivalClientStatus(1)"), "False|255");
    PDCarnivalStatus status;
    status.NewStatus.CarnivalID.m_CarnivalID = 1;
    status.NewStatus.StatusFlag.Set(0, true);
    session.Tell(status);
    // The status alone is enough when the second argument is false; without that argument the
    // answer stays False while no progress has been told.
    EXPECT_EQ(Run("return Carnival.CanJoin(1), Carnival.CanJoin(1, false)"), "False|True");

    PDCarnivalPlayerStatus progress;
    progress.CarnivalID = 1;
    progress.Data.CarnivalID = 1;
    progress.Data.CompleteState = 1;
    progress.Data.FinishCount = 3;
    session.Tell(progress);
    // FinishCount has reached the JoinCount of 3, so the plain call says False, and a further
    // argument of 1 turns the answer to True.
    EXPECT_EQ(Run("return Carnival.CanJoin(1), Carnival.CanJoin(1, 1), Carnival.CanJoin(1, true, 1)"),
              "False|True|True");
    status.NewStatus.CarnivalID.m_CarnivalID = progress.CarnivalID = progress.Data.CarnivalID = 2;
    session.Tell(status);
    session.Tell(progress);
    EXPECT_EQ(Run("return Carnival.CanJoin(2), Carnival.CanJoin(2, 1)"), "True|True") << "without a limit";
    // The range (30,50) includes its lower bound and excludes its upper one, so the levels on both
    // sides of each bound are tried.
    for (const auto& [level, may] : {std::pair{29, "False"}, {30, "True"}, {49, "True"}, {50, "False"}}) {
        session.Player().SetLevel(static_cast<uint16_t>(level));
        EXPECT_EQ(Run("return Carnival.CanJoin(1, false)"), may) << level;
    }
}

TEST_F(ActivityFacades, EachRewardIsAskedOfItsService) {
    // The number before the slash is the service and the one behind it the request within it, so
    // calls that differ in the latter alone, such as 52/0 and 52/1, are kept apart. Arguments pass
    // unchanged, even -1.
    ExpectRequests({{"Other.Online_Sign_Request(2)", "33/0: 2"},
                    {"Other.Level_Sign_Request(2)", "34/0: 2"},
                    {"Other.Fight_Sign_Request(2)", "35/0: 2"},
                    {"Other.DailyQuestWelfareGet(6)", "52/0: 6"},
                    {"Other.DailyQuestDiscountGet(6)", "52/1: 6"},
                    {"Other.GetCumulativeMoney(-1)", "54/0: -1"},
                    {"Other.GetEverydayMoneyDaily(1)", "55/0: 1"},
                    {"Other.GetEverydayMoneyContinuity(1)", "55/1: 1"},
                    {"Carnival.RetrieveReward(1, 1001, 3)", "56/1: 1001 3"},
                    {"Carnival.SendCarnivalOpenInfo(1, 9)", "58/0: 1 9"},
                    {"Other.GetFestivalLoginReward(4)", "59/0: 4"},
                    {"Other.GetFestivalChargeReward(4)", "59/1: 4"},
                    {"Other.GetFestivalHotReward(4)", "59/2: 4"},
                    {"Other.GetLimitChargeReward(4)", "59/3: 4"}});
}

// Of the item and social facades too. Under the sanitizers this finds what outlives its memory or reaches beyond it.
TEST_F(ActivityFacades, NoRowOfCallsCrashesTheClient) {
    const TempStorage storage; // for recordings
    RegisterClient();
    RandomCalls calls(
        lua, "LuaInterfaces",
        "{TeamInterface.CreateTeamKey(0, 1), Carnival.GetWeekAccData(), filled(Other.GetFundData).FundList}");
    // 40 rounds of 3000 make 120000 calls. Stepping the session after each round lets work that
    // the calls have put off run too, guarded like a frame.
    for (int round = 0; round < 40; ++round) {
        calls.Make(3000);
        base::Guard("frame", [&] { session.Step(1000); });
        session.Sent();
    }
    // Without this bound the test could pass although hardly a call got through to a function.
    EXPECT_GT(calls.ShareReached(), 0.8) << "the share that took a call at all";
}
