/*
 * Checks how rankings of players and guilds reach scripts, how long they are kept and which
 * requests ask for them. The fixture tells the session three rankings before each test: 3 and 30
 * with a player and 21 with a guild. The tests read them through the facade, add rewards or
 * praise, and step the session's time to see lists dropped after the window closes. The update
 * times told here matter as well, since a later request for the same ranking carries them.
 */
#include "logic/modules/activities/RankLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "support/game/FacadeTest.h"

using namespace ClientLogic;

namespace {

/// The rankings of OtherInterface.
class RankingsTest : public FacadeTest {
protected:
    // Uses Mira, which is declared further down but is already initialised, as members are set up
    // before the constructor body runs.
    RankingsTest() {
        Run("Other = OtherInterface");
        Tell<PDPlayerRankResult>("{RankType = 3, LastUpdateTime = 77, RankData = {" + Mira + "}}");
        Tell<PDPlayerRankResult>("{RankType = 30, RankData = {" + Mira + "}}");
        Tell<PDGuildRankResult>(R"({RankType = 21, LastUpdateTime = 78, RankData = {{CharName = 'Tom',
            GuildName = 'Owls', TotalFighting = 1, GuildLevel = 2, MemberNum = 3, RankData = {UniqueID = 4294967301,
            RankType = 21, Ranking = 6, SortData = 4294967303, SubSortData = -8}}}})");
    }

    // Several numbers exceed 32 bits so that cutting shows: SortData is 2 ^ 32 + 12 and reads as
    // 12, while UniqueID, 2 ^ 32 + 10, has to stay whole in a ranking line.
    const std::string Mira = R"({CharName = 'Mira', Role = 1, Sex = 2, Branch = 3, Level = 4, StimulateTimes = 5,
        CampID = 6, HonorLevel = 7, UpdateFlag = {0, 1, 2, 3}, Fight = 8, GuildID = 4294967305, GuildName = 'Owls',
        RankData = {UniqueID = 4294967306, RankType = 3, Ranking = 11, SortData = 4294967308, SubSortData = -13}})";
};

} // namespace

TEST_F(RankingsTest, LinesOfPlayersAndGuilds) {
    // The ranking type is cut to one byte, so -235 means 21 and finds the guilds. GetRankList
    // appends to the table it is given: behind 'a', 'b' and 'c' come Mira at 4 and Tom at 5, and
    // ranking 19 adds nothing. Type 30 does hold a line for GetPlayerRankList, yet GetRankListSize
    // reports 0 for it.
    Expect({
        {"return Other.GetPlayerRankListSize(3), Other.GetPlayerRankListSize(4), Other.GetTeamRankListSize(21)",
         "1|0|1"},
        {"return Other.GetRankListSize(3), Other.GetRankListSize(21), Other.GetRankListSize(30), "
         "Other.GetRankListSize(43), Other.GetRankListSize(-235)",
         "1|1|0|0|1"},
        {"list = {'a', 'b', 'c'} Other.GetRankList(3, list) Other.GetRankList(21, list) Other.GetRankList(19, list) "
         "return #list",
         "5"},
        {"return #filled(Other.GetPlayerRankList, 30), #filled(Other.GetTeamRankList, 21), "
         "#filled(Other.GetTeamRankList, 3)",
         "1|1|0"},
        {"return got(Other.GetRankData, list[4])",
         "{Branch=3,CampID=6,CharName=Mira,Fight=8,GuildID=4294967305,GuildName=Owls,HonorLevel=7,Level=4,RankType=3,"
         "Ranking=11,Role=1,Sex=2,SortData=12,StimulateTimes=5,SubSortData=-13,UniqueID=4294967306,"
         "UniqueIDUL=4294967306}"},
        {"return got(Other.GetGuildRankData, list[5])",
         "{CharName=Tom,GuildLevel=2,GuildName=Owls,MemberNum=3,RankType=21,Ranking=6,SortData=7,SubSortData=-8,"
         "TotalFighting=1,ULUniqueID=4294967301,UniqueID=4294967301}"},
        {"return filled(Other.FindRankData, 3, int64.New('4294967306')).CharName, "
         "filled(Other.FindRankData, 3, uint64.New('4294967306')).CharName, got(Other.FindRankData, 3, uint64.New(1))",
         "Mira|Mira|{}"},
        {"return filled(Other.FindGuildRankData, 21, uint64.New('4294967301')).GuildName, got(Other.GetRankData, nil)",
         "Owls|{}"},
    });
}

TEST_F(RankingsTest, Rewards) {
    tables.Add("RankReward", "INT INT\nID RankType\n1 3");
    Tell<PDGetRankRewardResult>("{RankType = 5, LastUpdateTime = 79, RankData = {{RewardTime = 4, Ranking = 2, "
                                "Rewarded = 1}, {RewardTime = 5}}}");
    Put(session.Get<BaseLogic>().GetOtherBox(), "{DailyFightRewarded = {6}}");
    // Reward lines are keyed from 0, so the second one is shown first, as Lua's element 1, and the
    // first one under the key 0. A Ranking left out of the message reads as 65535.
    Expect({
        {"return got(Other.GetRankReward2, 5), got(Other.GetRankReward2, 6)",
         "{{Ranking=65535,RewardTime=5,Rewarded=0},0={Ranking=2,RewardTime=4,Rewarded=1}}|{}"},
        {"return Other.GetEveryDayRankRewardState(6), Other.GetEveryDayRankRewardState(5), "
         "Other.GetEveryDayRankRewardState(7), Other.GetRankRowDate(99, 1)",
         "True|False|False|"},
    });
}

TEST_F(RankingsTest, Praise) {
    // Before any praise is told, the first ID is -1, which as unsigned 64 bits is
    // 18446744073709551615.
    EXPECT_EQ(Run("return got(Other.GetPraiseInfo)"),
              "{FirstUniqueID=-1,FirstUniqueIDUL=18446744073709551615,IsPraise=false,PraiseEndTime=0}");
    Tell<PDPlayerRankPraiseResult>("{IsPraise = true, PraiseEndTime = 9, PlayerClientList = {" + Mira +
                                   "}, PraiseList = {{UniqueID = 4294967306, Times = 6}}}");
    // The 6 in times comes from the PraiseList entry with Mira's UniqueID. The equipment and
    // fashion tables are replaced by whether they exist, to keep the text short.
    Expect({
        {"return got(Other.GetPraiseInfo)",
         "{FirstUniqueID=10,FirstUniqueIDUL=4294967306,IsPraise=true,PraiseEndTime=9}"},
        {"local t = filled(Other.GetPraiseData, 0) t.EquipList, t.FashionInfoList = t.EquipList ~= nil, "
         "t.FashionInfoList ~= nil return show(t)",
         "{Branch=3,CharName=Mira,EquipList=true,FashionInfoList=true,Fight=8,GuildID=4294967305,GuildName=Owls,Level="
         "4,"
         "RankType=3,Ranking=11,Role=1,Sex=2,SortData=12,SubSortData=-13,UniqueID=10,UniqueIDUL=4294967306,times=6}"},
        {"return got(Other.GetPraiseData, 1), got(Other.GetPraiseData, 18)", "{}|{}"},
    });
    // With praise at hand nothing is requested; CleanRank drops it, so the next request goes out.
    ExpectRequests(
        {{"Other.OnRankPraise_Request()", ""}, {"Other.CleanRank() Other.OnRankPraise_Request()", "rank 1:"}});
}

TEST_F(RankingsTest, EachRequestSendsItsMessage) {
    // Types -1 and 42 send nothing. Ranking 3 sends its type and then the update time it was told,
    // 77, as 4D with the lowest byte first; ranking 4 was never told, so its time is 0.
    ExpectRequests({{"Other.Rank_Request(-1) Other.Rank_Request(42)", ""},
                    {"Other.Rank_Request(3)", "711:034D000000"},
                    {"Other.Rank_Request(4)", "711:0400000000"},
                    {"Other.RankReward_Request(41)", "867:2900000000"},
                    {"Other.GetRankReward_Request(200)", "player 16: 200"},
                    {"Other.GetRankReward(9) Other.GetRankReward(17)", ""},
                    {"Other.GetRankReward(10)", "player 5: 10"},
                    {"Other.RankPraiseVote(int64.New(-5))", "player 12: -5"}});
}

TEST_F(RankingsTest, OutliveTheWindowForAWhile) {
    // Ranking 3 is exempt from cleaning. The others are still there 14999 after closing and gone
    // at 15999.
    Run("Other.AddDontCleanUpRankType(3, false) Other.RankUIClose()");
    session.Step(14999);
    EXPECT_EQ(Run("return Other.GetTeamRankListSize(21)"), "1");
    session.Step(1000);
    EXPECT_EQ(Run("return Other.GetTeamRankListSize(21), Other.GetPlayerRankListSize(30), "
                  "Other.GetPlayerRankListSize(3)"),
              "0|0|1");
    session.Sent();
    // The lines of ranking 3 were kept, but its update time was not: the request now carries 0
    // instead of 77.
    ExpectRequests({{"Other.Rank_Request(3)", "711:0300000000"}});

    // RankUICleanUp after closing calls off the pending cleaning, so even 20000 later the list is
    // there without any exemption.
    Run("Other.ClearDontCleanUpRankType() Other.RankUIClose() Other.RankUICleanUp()");
    session.Step(20000);
    EXPECT_EQ(Run("return Other.GetPlayerRankListSize(3)"), "1") << "the window is open again";
    // Adding the type again with true takes the exemption back, and ranking 3 is gone 15001 after
    // closing.
    Run("Other.AddDontCleanUpRankType(3, false) Other.AddDontCleanUpRankType(3, true) Other.RankUIClose()");
    session.Step(15000);
    session.Step(1);
    EXPECT_EQ(Run("return Other.GetPlayerRankListSize(3)"), "0");
}
