/*
 * Checks the stored records for activities, welfare, goals, titles and VIP cards: first the bytes
 * of new ones, then the lookups. Those lookups report a miss in different ways, as a null pointer,
 * an invalid entry or a special number, and the tests fix which one applies where. Entries have
 * fixed places, so a count says little about what can be reached, and a freed place is used again.
 */
#include "logic/records/activities/AchieveRecords.h"
#include "logic/records/activities/CarnivalRecords.h"
#include "logic/records/activities/FestivalRecords.h"
#include "logic/records/activities/GoalRecords.h"
#include "logic/records/activities/VipRecords.h"
#include "logic/records/activities/WelfareRecords.h"
#include "logic/records/items/RuneMineRecords.h"
#include "logic/records/social/WisperRecords.h"
#include "support/logic/ManualClock.h"
#include "support/logic/RecordLayout.h"

using namespace ClientLogic;

TEST(ActivityRecords, Layouts) {
    EXPECT_LAYOUT(CarnivalKey, 8, "FF*8");
    EXPECT_LAYOUT(CarnivalInfo, 20, "FF*9 00*11");
    EXPECT_LAYOUT(CarnivalThing, 8, "FF*4 00*4");
    EXPECT_LAYOUT(CarnivalStatus, 18, "FF*8 00*9 FF");
    // The two sevens are eight-byte numbers, each written as 07 and seven zeros; 6 + 2 + 4 + 1 + 8
    // + 8 + 4 makes 33.
    EXPECT_LAYOUT(RetrieveInfo, 33, "FF*6 00*2 FF*4 00  07 00*7 07 00*7  00*4");
    EXPECT_LAYOUT(DCarnivalBox, 22, "FF*4 00*2 00*6 FF*8 00*2");
    EXPECT_LAYOUT(Carnival1v1RecordInfo, 27, "FF*4 00 FF*22");
    EXPECT_LAYOUT(KillHonorRecordInfo, 20, "FF*20");

    EXPECT_LAYOUT(FestivalHotSpot, 11, "FF*3 00*8");
    EXPECT_LAYOUT(FestivalFirstAccMoneyWeekData, 56, "00*56");
    EXPECT_LAYOUT(DFestivalBox, 154, "00*154");

    EXPECT_LAYOUT(RuneMinerInfo, 8, "FF*8");
    EXPECT_LAYOUT(DPlayerRuneMineBox, 1417, "FF 00*1416");

    EXPECT_LAYOUT(PlayerDBSignData, 22, "00*10 FF*4 00*8");
    EXPECT_LAYOUT(LevelSign, 4, "00*4");
    EXPECT_LAYOUT(PlayerBagStartInfo, 10, "00*10", "FF*6 00*4");
    EXPECT_LAYOUT(HangUpReward, 13, "00*13");
    EXPECT_LAYOUT(FundBox, 17, "00*17");
    EXPECT_LAYOUT(PlayerDBWelfare, 56, "00*16 FF*6 00*34");

    EXPECT_LAYOUT(MonthCardInfo, 12, "00*12", "00*4 FF*8");
    EXPECT_LAYOUT(FirstChargeInfo, 12, "FF*12");
    EXPECT_LAYOUT(VipMemberInfo, 9, "00*9");
    // The three month cards in the box carry the second of the MonthCardInfo patterns, not the
    // zeros of a new one. 3 + 3 * 12 + 1 + 12 + 25 gives 77.
    EXPECT_LAYOUT(PlayerDBVipBox, 77, "00*3" + Times(3, " 00*4 FF*8") + "00 FF*12 00*25");

    EXPECT_LAYOUT(DailyQuest, 11, "FF*3 00*8");
    EXPECT_LAYOUT(EachDailyQuest, 6, "00*6");
    EXPECT_LAYOUT(PlayerDBDailyQuestBox, 43, "00*42 FF");
    EXPECT_LAYOUT(CommonGoal, 35, "FF*2 00*33");
    EXPECT_LAYOUT(DDailyGoalBox, 5, "FF 00*2 FF*2");
    EXPECT_LAYOUT(DRebornBox, 2, "00*2");

    EXPECT_LAYOUT(WisperPiece, 24, "FF*4 00*20");
    EXPECT_LAYOUT(WisperInfo, 3, "FF*3");
    EXPECT_LAYOUT(PlayerDBWisper, 2, "00*2");

    EXPECT_LAYOUT(AchieveInfo, 11, "FF*2 00*9");
    EXPECT_LAYOUT(PlayerDBAchieveBox, 2, "00*2");
    EXPECT_LAYOUT(TitleInfo, 8, "FF*8");
    EXPECT_LAYOUT(DPlayerTitleBox, 5, "FF*4 00");
}

TEST(CarnivalRecords, PlacesAreThereWhateverTheCount) {
    DCarnivalBox box;
    // Place numbers run up to 255. Within them an empty box still returns an entry, which is just
    // not valid; null means that the number is out of range. FindRetrieve takes an id instead and
    // answers a miss with an invalid entry.
    EXPECT_EQ(box.FindCarnival(256), nullptr);
    ASSERT_NE(box.FindCarnival(255), nullptr);
    EXPECT_FALSE(box.FindCarnival(255)->IsValid());
    EXPECT_FALSE(box.FindRetrieve(3).IsValid());

    RetrieveInfo retrieve;
    box.RetrieveList.Add(retrieve);
    retrieve.RetrieveID = 3;
    EXPECT_EQ(box.RetrieveList.Add(retrieve), 1) << "an entry that names nothing keeps its place";
    EXPECT_EQ(&box.FindRetrieve(3), &box.RetrieveList[1]);
}

TEST(WelfareRecords, LastSignedDayDecides) {
    // Puts seven signed days into the first byte, bit 0 being the first day.
    const auto next = [](uint8_t signedDays) {
        PlayerDBSignData data;
        data.SevenSignList.GetData()[0] = signedDays;
        return data.GetNextSevenThiry();
    };
    EXPECT_EQ(next(0), 0);
    EXPECT_EQ(next(0b000'0001), 1);
    // Days 0 and 2 are signed, and the answer is 3, not the gap at 1: what counts is the highest
    // set bit plus one. Once bit 6 is set there is no next day, and the result is -1.
    EXPECT_EQ(next(0b000'0101), 3);
    EXPECT_EQ(next(0b010'0000), 6);
    EXPECT_EQ(next(0b100'0001), -1);

    FundBox fund;
    // 255 stands for no fund at all; otherwise the highest set type wins, here 2 over 0.
    EXPECT_EQ(fund.GetCurFundType(), 255);
    fund.FundTypeList.Set(0, true);
    fund.FundTypeList.Set(2, true);
    EXPECT_EQ(fund.GetCurFundType(), 2);
}

TEST(VipRecords, MembershipEndsOnTheServerClock) {
    ManualClock clock;
    // The server clock is set to 1000. A membership that ends at exactly 1000 is over, and one
    // ending at 1001 has one second left. A timeout in the past leaves 0 instead of wrapping round
    // below zero. 0xFFFFFFFF means no end and is returned as it is, without taking off the 1000.
    TimeAPI::Reset(1000, 0);
    const struct {
        uint32_t timeout;
        bool member;
        uint32_t left;
    } cases[] = {{0, false, 0}, {1000, false, 0}, {1001, true, 1}, {0xFFFFFFFF, true, 0xFFFFFFFF}};
    for (const auto& c : cases) {
        VipMemberInfo info;
        info.Timeout = c.timeout;
        EXPECT_EQ(info.IsVipMember(), c.member) << c.timeout;
        EXPECT_EQ(info.GetLeftTime(), c.left) << c.timeout;
    }
}

TEST(GoalRecords, SizeOfTheWeekIgnoresItsQuests) {
    PlayerDBDailyQuestBox box;
    DailyQuest quest;
    quest.QuestID = 7;
    box.DayList[2].QuestList.Add(quest);
    // The reported size stays at 43 although the quest is written with 11 bytes more, so it must
    // not be taken for the length of the output. Written returns two characters for a byte, hence
    // the division.
    EXPECT_EQ(box.GetPacketSize(), 43u);
    EXPECT_EQ(Written(box).size() / 2, 43u + 11);
    // The search covers one day: the quest of day 2 is found there in place, while day 3 answers
    // with an invalid entry.
    EXPECT_EQ(&box.DayList[2].FindQuest(7), &box.DayList[2].QuestList[0]);
    EXPECT_FALSE(box.DayList[3].FindQuest(7).IsValid());
}

TEST(AchieveRecords, TitlesTakeTheFirstFreePlace) {
    DPlayerTitleBox box;
    for (int32_t title : {1, 2, 3}) box.InsertTitle(title, 100);
    // Removing a title frees its place without moving the others. The next insertion takes that
    // place, index 1, even though title 3 is already in the list; the lookup then gives the entry
    // that ends at 200, and the size stays at 3.
    box.RemoveTitle(2);
    EXPECT_FALSE(box.HasTitle(2));
    box.InsertTitle(3, 200);
    EXPECT_EQ(box.TitleList[1].TitleID, 3);
    EXPECT_EQ(box.GetTitleInfo(3).EndTime, 200u);
    EXPECT_EQ(box.TitleList.GetSize(), 3);

    PlayerDBAchieveBox achievements;
    // The entry is put straight into place 1199 without Add, and the search still reaches it. An
    // unknown id gives an invalid entry, but 0xFFFF, the id of an unused entry, gives null, so
    // callers have to check for both.
    achievements.AchieveList[1199].AchieveID = 5;
    EXPECT_EQ(achievements.GetAchieve(5), &std::as_const(achievements).AchieveList[1199]);
    EXPECT_FALSE(achievements.GetAchieve(6)->IsValid());
    EXPECT_EQ(achievements.GetAchieve(0xFFFF), nullptr);
}
