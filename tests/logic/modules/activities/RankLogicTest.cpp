/*
 * Checks how RankLogic keeps rankings of players, guilds and rewards by type, asks for them with
 * the time of its last copy, and drops them some time after the window has closed. The helpers
 * build answers of the server with recognizable ids and times, and Kept lists which types are held
 * at the moment. Praises are tested apart: one list that is asked for once and then changed by
 * commands.
 */
#include "logic/modules/activities/RankLogic.h"

#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct RankLogicTest : testing::Test {
    LogicSession session;
    RankLogic& ranks = session.Get<RankLogic>();

    RankLogicTest() { session.EnterScene(); }

    /// A ranking with an empty line and the ids 7 and 8.
    template<class Ranking>
    std::string Tell(uint8_t rank_type) {
        Ranking message;
        message.RankType = rank_type;
        // Each type gets its own time, so a request shows whose time it carries: type 5 has 1005,
        // or 0x03ED, sent as ED030000.
        message.LastUpdateTime = 1000u + rank_type;
        for (const int64_t id : {-1, 7, 8}) {
            const int32_t line = message.RankData.GetSize();
            message.RankData.Update(line, {});
            message.RankData[line].RankData.UniqueID = id;
        }
        return session.Tell(message);
    }
    std::string TellPlayers(uint8_t rank_type) { return Tell<PDPlayerRankResult>(rank_type); }
    std::string TellGuilds(uint8_t rank_type) { return Tell<PDGuildRankResult>(rank_type); }
    std::string TellRewards(uint8_t rank_type) {
        PDGetRankRewardResult message;
        message.RankType = rank_type;
        message.LastUpdateTime = 2000u + rank_type;
        message.RankData.Add({});
        return session.Tell(message);
    }
    std::string TellCommand(uint8_t cmd, std::initializer_list<int64_t> args, const std::string& text = "") {
        PDRankCmd_Client message;
        message.Cmd = cmd;
        // Setting the place just behind the last one appends the argument.
        for (const int64_t arg : args) message.Args.Set(message.Args.GetSize(), arg);
        message.StrArg.SetString(text);
        return session.Tell(message);
    }
    /// The types of rankings that are kept: of players, of guilds, of rewards.
    std::string Kept() const {
        std::string text;
        for (int type = 0; type < 256; ++type)
            if (ranks.GetRank(static_cast<uint8_t>(type))) text += std::to_string(type) + " ";
        text += "| ";
        for (int type = 0; type < 256; ++type)
            if (ranks.GetGuildRank(static_cast<uint8_t>(type))) text += std::to_string(type) + " ";
        text += "| ";
        for (int type = 0; type < 256; ++type)
            if (ranks.GetRankReward(static_cast<uint8_t>(type))) text += std::to_string(type) + " ";
        return text;
    }
};

TEST_F(RankLogicTest, KeepsTheRankingsThatItKnows) {
    // Offers all 256 types. Unknown ones are dropped without a call, while rewards are kept even
    // for type 255.
    for (int type = 0; type < 256; ++type) {
        TellPlayers(static_cast<uint8_t>(type));
        TellGuilds(static_cast<uint8_t>(type));
    }
    EXPECT_EQ(TellPlayers(30), "OnRankUpdate(30)");
    EXPECT_EQ(TellPlayers(18), "");
    EXPECT_EQ(TellRewards(255), "OnRankRewardUpdate(255)");
    EXPECT_EQ(Kept(), "0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 30 | 21 22 | 255 ");

    EXPECT_EQ(ranks.FindRankData(5, 8), &ranks.GetRank(5)->RankData[2]);
    // The id of the empty line must not be found, although a line with it exists.
    EXPECT_EQ(ranks.FindRankData(5, -1), nullptr);
    EXPECT_EQ(ranks.FindRankData(18, 8), nullptr);
    EXPECT_EQ(ranks.FindGuildRankData(21, 7), &ranks.GetGuildRank(21)->RankData[1]);
    EXPECT_EQ(ranks.FindGuildRankData(21, 9), nullptr);

    session.Client().Stop();
    EXPECT_EQ(Kept(), "| | ");
}

TEST_F(RankLogicTest, AsksForWhatIsNewer) {
    ranks.Rank_Request(5);
    // A time of 0 asks for the whole ranking, as there is no copy yet.
    EXPECT_EQ(session.Sent(), "711:0500000000");
    TellPlayers(5);
    TellRewards(5);
    ranks.Rank_Request(5);
    ranks.RankReward_Request(5);
    ranks.Rank_Request(42);
    ranks.RankReward_Request(42);
    // Type 42 sends neither request. Rewards have a time of their own, 2005 or 0x07D5, sent as
    // D5070000.
    EXPECT_EQ(session.Sent(), "711:05ED030000 867:05D5070000");

    // Of these four types only 10 (0A) and 16 (10) send a request; 9 and 17 lie just outside and
    // stay silent.
    for (const uint8_t type : {9, 10, 16, 17}) ranks.DailyRankReward_Request(type);
    ranks.GetRankGuildSubjectReward_OnRequest();
    EXPECT_EQ(session.Sent(), "818:05010A00000000000000 818:05011000000000000000 818:0E00");
}

TEST_F(RankLogicTest, ForgetsSomeTimeAfterTheWindowHasClosed) {
    const auto fill = [&] {
        TellPlayers(3);
        TellPlayers(4);
        TellGuilds(21);
        TellRewards(3);
    };
    const std::string all = "3 4 | 21 | 3 ";
    fill();
    // Spares the players' ranking 3 from the clean-up. Doing it twice must count once, because a
    // single call with true takes it back below.
    ranks.AddDontCleanUpRankType(3, false);
    ranks.AddDontCleanUpRankType(3, false);
    const auto line = ranks.GetRank(4); // as a script keeps it

    ranks.RankUIClose();
    session.Step(14999);
    EXPECT_EQ(Kept(), all);
    session.Step(1);
    // At 15000 ms the players' ranking 4 and the guilds go. Type 3 is spared, and rewards aren't
    // cleaned up at all.
    EXPECT_EQ(Kept(), "3 | | 3 ");
    // The caller's handle has to keep the ranking alive after the logic has dropped it.
    EXPECT_EQ(line->RankData[1].RankData.UniqueID, 7);
    session.Sent();
    ranks.Rank_Request(3);
    ranks.RankReward_Request(3);
    // The time sent is 0 again, even for the rankings of type 3 that are still kept.
    EXPECT_EQ(session.Sent(), "711:0300000000 867:0300000000") << "asks for all of it again";

    // What the open window has asked for stops the clean-up, but for guilds.
    const struct {
        std::function<void()> answer;
        const char* kept;
    } cases[] = {
        {[&] { TellPlayers(18); }, "3 4 | 21 | 3 "},
        {[&] { TellRewards(3); }, "3 4 | 21 | 3 "},
        {[&] { TellCommand(9, {}); }, "3 4 | 21 | 3 "},
        {[&] { ranks.RankUICleanUp(); }, "3 4 | 21 | 3 "},
        {[&] { TellGuilds(21); }, "| | 3 "},
    };
    ranks.AddDontCleanUpRankType(3, true);
    // The answer comes 10 seconds after closing and the check 10 seconds later, past the limit of
    // 15. Even a refused type such as 18 or an unknown command stops the clean-up. A guild ranking
    // doesn't, and then type 3 goes too, being no longer spared.
    for (const auto& [answer, kept] : cases) {
        fill();
        ranks.RankUIClose();
        session.Step(10000);
        answer();
        session.Step(10000);
        EXPECT_EQ(Kept(), kept) << &answer - &cases[0].answer;
    }
}

TEST_F(RankLogicTest, CountsPraises) {
    ranks.OnRankPraise_Request();
    EXPECT_EQ(session.Sent(), "813:0100");
    PDPlayerRankPraiseResult praises;
    praises.PlayerClientList.Add({});
    for (const uint64_t id : {7, 8}) {
        RankDataPraise praise;
        praise.UniqueID = id;
        praises.PraiseList.Add(praise);
    }
    EXPECT_EQ(session.Tell(praises), "OnRankPraiseInfo()");
    // With the list at hand a second request sends nothing.
    ranks.OnRankPraise_Request();
    EXPECT_EQ(session.Sent(), "");

    const PDPlayerRankPraiseResult& kept = ranks.GetPraiseResult();
    // The arguments are the id, its new count and a number that sets IsPraise when it is 1. Id 99
    // isn't in the list, so its count goes nowhere but the flag is still taken. Without arguments
    // nothing changes, though the call is made.
    EXPECT_EQ(TellCommand(1, {8, 5, 2}), "OnRankPraiseUpdate()");
    EXPECT_EQ(kept.PraiseList[1].Times, 5);
    EXPECT_FALSE(kept.IsPraise);
    EXPECT_EQ(TellCommand(1, {99, 6, 1}), "OnRankPraiseUpdate()");
    EXPECT_TRUE(kept.IsPraise);
    EXPECT_EQ(TellCommand(1, {}), "OnRankPraiseUpdate()");
    EXPECT_EQ(kept.PraiseList.GetSize(), 2);
    EXPECT_EQ(TellCommand(2, {8, 70000}, "Fox"), "OnRankPraiseWin(8,70000,Fox)");
    EXPECT_EQ(TellCommand(3, {8}), "");
}
