/*
 * Checks the carnival facade, and the lists of draw wins next to it, against data with known
 * numbers. Put fills a structure of the logic straight from a Lua table, while Tell delivers such
 * a table as a server message, so both stored state and the handling of news are covered. Expect
 * then compares what scripts read, and ExpectRequests what the facade sends. Many cases ask for an
 * index just beyond a list, a negative one or an unknown ID, because each getter has its own
 * answer for these.
 */
#include "base/Format.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "support/game/FacadeTest.h"

using namespace ClientLogic;

namespace {

class CarnivalsTest : public FacadeTest {
protected:
    // 65535 stands in the tests as an ID that no activity has.
    CarnivalsTest() { Run("Carnival, none = CarnivalInterface, 65535"); }

    // Initialised before the constructor body runs, from the session that the base class already
    // holds.
    CarnivalLogic& carnivals = session.Get<CarnivalLogic>();
};

} // namespace

TEST_F(CarnivalsTest, WhereThePlayerStands) {
    tables.Add("Carnival", "INT\nID\n1");
    // CarnivalID packs two numbers: 2 ^ 32 * 5 + 1 is activity 1 in the low half and 5 in the high
    // half, which GetCarnivalTime(1) returns. LivenessReward = {9} names the flag that is set,
    // whereas CarnivalFlag = {7, 8} lists values by position, counted from 0, so that
    // GetCarnivalFlag(1, 1) is 8. The empty first entry of CarnivalThingList puts the filled one
    // at index 1, the ID of its activity.
    Put(carnivals.CarnivalBox(), R"({CarnivalLiveness = 70, LivenessReward = {9},
        CarnivalList = {{}, {CarnivalID = 2 ^ 32 * 5 + 1, FinishCount = 2, CompleteState = 3, CarnivalFlag = {7, 8}},
                        {CarnivalID = 2 ^ 32 * 5 + 2, CarnivalFlag = {7}}},
        CarnivalThingList = {{}, {FirstActiveTime = 11, FinishCount = 12}}})");
    // One stored ActiveTime of -1 is read in two ways: GetMainPlayerActivityStartTime gives it as
    // unsigned, 4294967295, while GetActiveTime gives 0.
    Put(carnivals.CarnivalStatusList(), R"({{}, {CarnivalID = {m_CarnivalID = 1}, ActiveTime = -1, CloseTime = 14,
        StatusFlag = {0}, ClientStatus = 4}})");
    // An unknown activity yields 0 or False, except for the client status, which is 255. Activity
    // 2 has progress but neither a table row nor a status, and its flag reads as 0 although its
    // list holds 7.
    Expect({
        {"return Carnival.GetMainPlayerActiveValue(), Carnival.IsMainPlayerLivenessReward(9), "
         "Carnival.IsMainPlayerLivenessReward(-1), Carnival.IsMainPlayerLivenessReward(10)",
         "70|True|False|False"},
        {"return Carnival.IsMainPlayerActivityActive(1), Carnival.IsMainPlayerActivityActive(2), "
         "Carnival.IsMainPlayerActivityActive(none)",
         "True|False|False"},
        {"return Carnival.GetMainPlayerActivityStartTime(1), Carnival.GetActiveTime(1), Carnival.GetCloseTime(1), "
         "Carnival.GetCarnivalClientStatus(1)",
         "4294967295|0|14|4"},
        {"return Carnival.GetMainPlayerActivityStartTime(none), Carnival.GetActiveTime(none), "
         "Carnival.GetCloseTime(2), Carnival.GetCarnivalClientStatus(none)",
         "0|0|0|255"},
        {"return Carnival.GetMainPlayerActivityFinishCount(1), Carnival.GetMainPlayerActivityCompleteState(1), "
         "Carnival.GetMainPlayerActivityFinishCount(3), Carnival.GetMainPlayerActivityCompleteState(none)",
         "2|3|0|0"},
        {"return Carnival.GetCarivalFirstActiveTime(1), Carnival.GetCarnivalFinishCount(1), "
         "Carnival.GetCarivalFirstActiveTime(none), Carnival.GetCarnivalFinishCount(256)",
         "11|12|0|0"},
        {"return Carnival.GetCarnivalFlag(1, 1), Carnival.GetCarnivalFlag(1, 10), Carnival.GetCarnivalFlag(1, -1), "
         "Carnival.GetCarnivalFlag(2, 0)",
         "8|0|0|0"},
        {"return Carnival.GetCarnivalTime(1), Carnival.GetCarnivalTime(none), Carnival.GetCarnivalTime(3)", "5|0|0"},
    });
}

TEST_F(CarnivalsTest, WaysToARandomMap) {
    // The row has nothing but an ID, and both ways of asking answer -1.
    tables.Add("RandCopyMap", "INT\nID\n1");
    Expect({{"return Carnival.GetTransmissionID(5), Carnival.GetTransmissionID_Carnival(5, 39, 1)", "-1|-1"}});
}

TEST_F(CarnivalsTest, News) {
    // ArgInt64 names the arguments to be handed over in 64 bits, here 0 and 3. So 2 ^ 40 arrives
    // whole and the last -1 becomes 18446744073709551615, while the two between are cut to 32
    // bits: 2 ^ 32 + 5 becomes 5 and -1 stays -1.
    Tell<PDCarnivalNotifyMsgList>(R"({ParamList = {{ArgInt64 = {0, 3}, ArgList = {2 ^ 40, 2 ^ 32 + 5, -1, -1},
        KillMsgList = {{CharGUID = 7, CreateTime = 8}, {CharGUID = 9, CreateTime = 10}}}}})");
    // A single notice goes to the index it names, far behind the one entry of the list above. The
    // indices between, 1 to 199, have to read as empty instead of failing.
    Tell<PDCarnivalNotifyMsg>(
        "{Index = 200, Param = {ArgList = {4, 5, 6, 7}, KillMsgList = {{CharGUID = 3, CreateTime = 4}}}}");
    const std::string record = "{CharGUID = 7, CreateTime = 8, MsgParam = {2 ^ 40, 3}}";
    Tell<PDCarnivalNotifyKillBossRecordMsgList>("{ParamList = {" + record + "}}");
    // MsgType chooses the list: 0 fills the one read by GetCarnivalBossHurtRank, with two records,
    // and 1 the one read by GetCarnivalBossHurtRank2, with one.
    Tell<PDCarnivalNotifyKillBossCombatMsgList>("{MsgType = 0, ParamList = {" + record + ", " + record + "}}");
    Tell<PDCarnivalNotifyKillBossCombatMsgList>("{MsgType = 1, ParamList = {{CharGUID = 9}}}");
    const std::string duel = "{Info = {CreateTime = 1, IsWin = 1, SrcGUID = 3, TarGUID = 4, SrcRank = 5, OldSrcRank = "
                             "6, TarRank = 7}, SrcName = 'Mira', TarName = 'Tom'}";
    // The four record lists get different update times, 20 to 23, so that the requests at the end
    // show whether each sends back the time of its own list.
    Tell<PDCarnival1v1RecordMsgList>("{UpdateTime = 20, RecordList = {" + duel + "}}");
    Tell<PDCarnival1v1AllRecordMsgList>("{UpdateTime = 21, RecordList = {" + duel + ", " + duel + "}}");
    const std::string kill =
        "{Info = {CreateTime = 1, KillerGUID = 3, TarGUID = 4}, SrcName = 'Mira', TarName = 'Tom'}";
    Tell<PDKillHonorRecordMsgList>("{UpdateTime = 22, RecordList = {" + kill + "}}");
    Tell<PDDieHonorRecordMsgList>("{UpdateTime = 23, RecordList = {" + kill + "}}");
    // Fields appear in the order of their names, not in that of the message, and Info and the
    // names beside it are merged into one flat table.
    constexpr const char* shownDuel =
        "{{CreateTime=1,IsWin=1,OldSrcRank=6,SrcGUID=3,SrcName=Mira,SrcRank=5,TarGUID=4,TarName=Tom,TarRank=7}}";
    constexpr const char* shownKill = "{{CreateTime=1,KillerGUID=3,SrcName=Mira,TarGUID=4,TarName=Tom}}";
    // The strings built for c_str() are temporaries that live until the end of this whole
    // statement, so the pointers hold during the call but must not be moved into variables before
    // it.
    Expect({
        {"notice = filled(Carnival.GetCarnivalNotifyMsg, 0) return notice[1] == uint64.New('1099511627776'), "
         "notice[2], "
         "notice[3], notice[4] == uint64.New('18446744073709551615'), #notice",
         "True|5|-1|True|4"},
        {"return got(Carnival.GetCarnivalBossKillList, 0), got(Carnival.GetCarnivalBossKillList, 1), "
         "got(Carnival.GetCarnivalNotifyMsg, -1)",
         "{{GUID=7,Time=8},{GUID=9,Time=10}}|{}|{}"},
        {"return filled(Carnival.GetCarnivalNotifyMsg, 200)[2], got(Carnival.GetCarnivalBossKillList, 200), "
         "got(Carnival.GetCarnivalNotifyMsg, 250)",
         "5|{{GUID=3,Time=4}}|{}"}, // told by itself, behind the list
        {"return got(Carnival.GetCarnivalNotifyMsg, 1), got(Carnival.GetCarnivalNotifyMsg, 199)", "{}|{}"},
        {"return got(Carnival.GetCarnivalBossItemRecordList), #filled(Carnival.GetCarnivalBossHurtRank), "
         "got(Carnival.GetCarnivalBossHurtRank2)",
         "{{GUID=7,MsgParam={1099511627776,3}}}|2|{{GUID=9,MsgParam={}}}"},
        {"local record = ClientLogic.PDKillBossRecordMsg.New() record.CharGUID = uint64.New(5) record.CreateTime = 6 "
         "record.MsgParam:Add(int64.New(7)) return got(Carnival.GetKillBossRecordMsg, record)",
         "{CharGUID=5,CreateTime=6,MsgParam={7}}"},
        {"return got(Carnival.GetCarnival1v1RecordList)", shownDuel},
        {"local all = filled(Carnival.GetCarnival1v1AllRecordList) return #all, show({all[2]})",
         ("2|" + std::string(shownDuel)).c_str()},
        {"return got(Carnival.GetKillHonorRecordList)", shownKill},
        {"return got(Carnival.GetDieHonorRecordList)", shownKill},
    });
    // The name is used twice, for the type that the script creates and, with 2Lua behind it, for
    // the function that converts it. A mismatch between the two therefore fails under the name of
    // the type.
    for (const char* name :
         {"PDCarnival1v1RecordMsg", "PDCarnival1v1AllRecordMsg", "PDKillHonorRecordMsg", "PDDieHonorRecordMsg"})
        EXPECT_EQ(Run(base::Format("local r = ClientLogic.{0}.New() r.TarName:SetString('Tom') "
                                   "return filled(Carnival.{0}2Lua, r).TarName",
                                   std::string(name))),
                  "Tom")
            << name;
    // Where bytes are shown, numbers go lowest byte first: -2 takes eight bytes, FE and seven
    // times FF, and one more byte, 02, follows. The world requests show their arguments as plain
    // numbers instead.
    ExpectRequests({{"Carnival.Carnival1v1Record_OnRequest()", "world 8: 20"},
                    {"Carnival.Carnival1v1AllRecord_OnRequest()", "world 9: 21"},
                    {"Carnival.KillHonorRecord_OnRequest()", "world 11: 22"},
                    {"Carnival.DieHonorRecord_OnRequest()", "world 12: 23"},
                    {"Carnival.GetOwnerList_OnRequest()", "751:00"},
                    {"Carnival.CarnivalReward_OnRequest(-2)", "755:FEFFFFFFFFFFFFFF02"},
                    {"Carnival.JoinRandPvp(6)", "world 7: 6"},
                    {"Carnival.GetWorldRollCountRequest()", "player 13:"}});
}

TEST_F(CarnivalsTest, WinsOfTheDraws) {
    const std::string win = "{{CharGUID = 1, CharName = 'Mira', ItemID = 2, SkillID = 3, ItemGUID = 4}}";
    // The message reaches the list of other players' wins, while list 1, filled directly, is read
    // as the player's own extra list. Using the same win for both shows that neither leaks into
    // the getters of the other.
    Tell<PDGambItemMsgList>("{ItemList = " + win + "}");
    Put(*session.Get<ItemLogic>().GetGambItemList(1), win);
    Run("Other = OtherInterface");
    constexpr const char* shown = "{{CharName=Mira,ItemGUID=4,ItemID=2,SkillID=3}}";
    Expect({
        {"return got(Other.GetOtherGambItemList), got(Other.GetOtherGambItemExList, 1), "
         "got(Other.GetOtherGambItemExList, 4)",
         (shown + std::string("|{}|{}")).c_str()},
        {"return got(Other.GetMyGambItemList), filled(Other.GetMyGambItemExList, 1)[1].ItemID", "{}|2"},
        {"local goal = ClientLogic.CommonGoal.New() goal.GoalID = 5 local gift = ClientLogic.TimeGift.New() gift.ID = "
         "6 "
         "return filled(Other.CommonGoal2Lua, goal).GoalID, filled(Other.GetTimeGiftData, gift).ID",
         "5|6"},
    });
}

TEST_F(CarnivalsTest, TheFestival) {
    // The numbers differ almost throughout, so that a getter reading the wrong field shows up by
    // its value. Six empty days come before the filled one in WeekData, which puts it at index 6,
    // the last of the week; index 7 then has to give an empty table.
    Put(carnivals.GetFestivalBox(), R"({
        SignInfo = {FlagList = {31}}, AccMoney = {FlagList = {1}, AccMoneyCount = 2},
        AccMoney2 = {FlagList = {3}, AccMoneyCount = 4}, GambBox = {RollCount = 5, PoolIndex = 6},
        HotSpotBox = {RewardFlagList = {7}, HotSpotList = {{HotSpotID = 0, State = 2, FlagList = {8, 9}}, {HotSpotID = 5, State = 1}}},
        FirstAccMoney = {FirstWeekData = {WeekAccMoneyCount = 10, WeekRewardList = {19},
                                          DayDataList = {{AccMoneyCount = 11, RewardList = {0}}}},
                         WeekData = {WeekAccMoneyCount = 12, DayDataList = {{}, {}, {}, {}, {}, {},
                                                                            {AccMoneyCount = 13, RewardList = {1}}}}},
        Raffle = {RaffleCount = 14, RaffleFlag = {23}, RaffleList = {1, 2, 3, 4, 5}, RaffleAccRewardFlag = {0}}})");
    // Gives the length of a reward table and the positions that are true. Lua counts from 1 here
    // while the flags count from 0, so flag 19 appears as 20 and flag 0 as 1.
    Run("function rewards(t) local on = {} for i = 1, 20 do if t[i] then on[#on + 1] = i end end "
        "return #t, show(on) end");
    // Hot spots are found by their HotSpotID and not by position: 5 finds the second entry, while
    // 1 finds nothing. The second argument is an index into FlagList, so (0, 1) gives state 2 with
    // 9, and (0, 2), beyond the end, gives 0 in its place. The raffle list tells its two kinds of
    // bad index apart: 5, just past the end, gives 255 and -1 gives 0.
    Expect({
        {"return got(Carnival.GetFestivalCarnivalData)",
         "{ChargeData=[1],ChargeData2=[3],ChargeMoney=2,ChargeMoney2=4,GambPoolIndex=6,GambRollCount=5,"
         "HotSpotRewardFlagList=[7],SignData=[31]}"},
        {"return got(Carnival.GetFestivalCarnivalHotSpotProgress, 0, 1), "
         "got(Carnival.GetFestivalCarnivalHotSpotProgress, 0, 2), got(Carnival.GetFestivalCarnivalHotSpotProgress, 1, "
         "0), got(Carnival.GetFestivalCarnivalHotSpotProgress, -1, 0), "
         "got(Carnival.GetFestivalCarnivalHotSpotProgress, 5, 0)",
         "{2,9}|{2,0}|{}|{}|{1,0}"},
        {"return got(Carnival.GetFestivalGambData), got(Carnival.GetCurDay), Carnival.GetFestivalCarnivalId(0)",
         "{}|{outCurDay=-1,outDelayDay=-1}|-1"},
        {"local t = filled(Carnival.GetFirstWeekFestivalWeekRewardList) return t.WeekAccMoneyCount, rewards(t)",
         "10|20|{20}"},
        {"local t = filled(Carnival.GetFirstWeekFestivalDayRewardList, 0) return t.AccMoneyCount, rewards(t)",
         "11|20|{1}"},
        {"local t = filled(Carnival.GetWeekFestivalDayRewardList, 6) return t.AccMoneyCount, rewards(t)", "13|20|{2}"},
        {"return filled(Carnival.GetWeekFestivalWeekRewardList).WeekAccMoneyCount, "
         "got(Carnival.GetWeekFestivalDayRewardList, 7), got(Carnival.GetFirstWeekFestivalDayRewardList, -1)",
         "12|{}|{}"},
        {"local t = filled(Carnival.FestivalFirstAccMoneyWeekData2Lua, Carnival.GetFirstWeekAccData()) return "
         "t.WeekAccMoneyCount, rewards(t.WeekRewardList)",
         "10|20|{20}"},
        {"return filled(Carnival.GetFirstWeekAccData).WeekAccMoneyCount, filled(Carnival.GetWeekAccData)."
         "WeekAccMoneyCount, got(Carnival.FestivalFirstAccMoneyWeekData2Lua, nil)",
         "10|12|{}"},
        {"return Carnival.GetFestivalRaffleCount(), Carnival.GetFestivalRaffleFlag(23), "
         "Carnival.GetFestivalRaffleFlag(24), Carnival.GetFestivalRaffleAccRewardFlag(0), "
         "Carnival.GetFestivalRaffleAccRewardFlag(-1)",
         "14|True|False|True|False"},
        {"return Carnival.GetFestivalRaffleListSize(), Carnival.GetFestivalRaffleList(4), "
         "Carnival.GetFestivalRaffleList(5), Carnival.GetFestivalRaffleList(-1)",
         "5|5|255|0"},
    });
}

TEST_F(CarnivalsTest, WhatCanBeRetrieved) {
    const std::string info = "{RetrieveID = 9, LastFreeCount = 1, LastAccCount = 2, TotalLastFreeCount = 3, "
                             "TotalLastAccCount = 4, FlagList = {0}}";
    // Entry 9 has flag 0 alone and entry 5 has flags 0 and 1. Since just entry 5 counts as active,
    // it is flag 1 that decides; an ID that is not in the list is inactive.
    Put(carnivals.CarnivalBox(),
        "{RetrieveDays = 6, RetrieveList = {" + info + ", {RetrieveID = 5, FlagList = {0, 1}}}}");
    constexpr const char* shown =
        "{LastAccCount=2,LastFreeCount=1,RetrieveID=9,TotalLastAccCount=4,TotalLastFreeCount=3}";
    Expect({
        {"return got(Carnival.GetRetrieveInfoList), Carnival.GetRetrieveDays()", "{9,5}|6"},
        {"return got(Carnival.GetRetrieveInfo, 9)", shown},
        {"return got(Carnival.GetRetrieveInfo, 8), got(Carnival.GetRetrieveUpdate, nil)", "{}|{}"},
        {"return Carnival.IsRetrieveActive(9), Carnival.IsRetrieveActive(5), Carnival.IsRetrieveActive(8)",
         "False|True|False"},
        {"local update = ClientLogic.PDRetrieveUpdate.New() update.Info.RetrieveID = 9 "
         "return filled(Carnival.GetRetrieveUpdate, update).RetrieveID",
         "9"},
    });
}
