/*
 * Feeds title and achievement messages to AchieveLogic and reads back its two boxes, the
 * presentation calls and the requests sent. Titles are changed by a kind and an ID, achievements
 * are written to the place the server names. Stopping the client separates the two: titles are
 * dropped, achievements stay.
 */
#include "logic/modules/activities/AchieveLogic.h"

#include "logic/protocol/activities/AchieveMessages.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct AchieveLogicTest : testing::Test {
    LogicSession session;
    // Taken from the session, which therefore has to be declared first.
    AchieveLogic& achievements = session.Get<AchieveLogic>();

    AchieveLogicTest() { session.EnterScene(); }

    std::string TellTitle(int type, int title, uint32_t end = 0) {
        PDTitleUpdate update;
        // 0 gives a title with its end, 1 takes one away and 2 chooses the one shown. Taking away
        // the shown title leaves -1 as shown.
        update.UpdateType = static_cast<uint8_t>(type);
        update.TitleID = title;
        update.UpdateTime = end;
        return session.Tell(update);
    }
    /// The title shown, and the owned ones with their ends.
    std::string Titles() const {
        const DPlayerTitleBox& box = achievements.GetTitleBox();
        std::string text = std::to_string(box.NowTitleID) + ":";
        for (const TitleInfo& title : box.TitleList)
            text += " " + std::to_string(title.TitleID) + "-" + std::to_string(title.EndTime);
        return text;
    }
    std::string TellAchieve(int index, uint16_t id, uint8_t state) {
        PDAchieveUpdate update;
        update.Index = static_cast<uint16_t>(index);
        update.Info.AchieveID = id;
        update.Info.State = state;
        return session.Tell(update);
    }
};

TEST_F(AchieveLogicTest, TitlesComeAndGo) {
    PDTitleResult result;
    result.AchieveTitle.NowTitleID = 2;
    for (const int title : {1, 2, 3}) result.AchieveTitle.InsertTitle(title, 9);
    EXPECT_EQ(session.Tell(result), "OnAchieveTitleResult()");
    EXPECT_EQ(Titles(), "2: 1-9 2-9 3-9");
    EXPECT_EQ(TellTitle(2, 1), "OnAchieveTitleUpdate(2,1,0)");
    EXPECT_EQ(TellTitle(1, 2), "OnAchieveTitleUpdate(1,2,0)");
    EXPECT_EQ(Titles(), "1: 1-9 -1-4294967295 3-9") << "another one stays shown";
    EXPECT_EQ(TellTitle(0, 3, 20), "OnAchieveTitleUpdate(0,3,20)");
    EXPECT_EQ(Titles(), "1: 1-9 3-20 -1-4294967295") << "once, in the first free place";
    TellTitle(1, 1);
    EXPECT_EQ(TellTitle(3, 5, 6), "OnAchieveTitleUpdate(3,5,6)") << "an unknown kind of change";
    TellTitle(1, 77);
    EXPECT_EQ(Titles(), "-1: -1-4294967295 3-20 -1-4294967295");
    // Title 3 still holds one of the 128 places, so 127 of these 200 fit, 100 to 226, and the rest
    // are dropped.
    for (int title = 100; title < 300; ++title) TellTitle(0, title);
    EXPECT_EQ(achievements.GetTitleBox().TitleList.GetSize(), 128);
    EXPECT_FALSE(achievements.GetTitleBox().HasTitle(299));
}

TEST_F(AchieveLogicTest, AchievementsOutlastTheLogout) {
    PDGetAchieveResult result;
    AchieveInfo first;
    first.AchieveID = 3;
    result.AchieveBox.AchieveList.Add(first);
    EXPECT_EQ(session.Tell(result), "OnGetAchieveResult()");
    // 1199 is the last place an update may write. It doesn't raise the count, which stays at 1,
    // yet a search by ID still finds the record.
    EXPECT_EQ(TellAchieve(1199, 70, 2), "OnAchieveUpdate()");
    EXPECT_EQ(TellAchieve(1200, 71, 2), "");
    const PlayerDBAchieveBox& box = achievements.GetAchieveBox();
    EXPECT_EQ(box.AchieveList.GetSize(), 1);
    EXPECT_EQ(box.GetAchieve(70)->State, 2) << "beyond the count, but there";
    EXPECT_FALSE(box.GetAchieve(71)->IsValid());
    EXPECT_EQ(box.GetAchieve(INVALID_ID), nullptr);

    achievements.SubmitAchieve_OnRequest(INVALID_ID);
    achievements.AddNewAchieveTitle_OnRequest(5);
    achievements.SubmitAchieve_OnRequest(0);
    achievements.SetNowAchieveTitle_OnRequest(5);
    // Only the last two calls send anything: an invalid ID and the request for a new title are
    // both silent. Numbers are written with the low byte first, so title 5 reads 05000000.
    EXPECT_EQ(session.Sent(), "742:0000 736:05000000");

    TellTitle(0, 1);
    session.Client().Stop();
    EXPECT_EQ(Titles(), "-1:");
    EXPECT_TRUE(box.GetAchieve(3)->IsValid());
}
