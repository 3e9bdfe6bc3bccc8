/*
 * Checks the bytes, lookups and bookkeeping of skill, horse and quest records. The layout test
 * pins sizes and byte patterns, and the later tests fill records in memory and read them back
 * through their accessors. Steps within a test build on each other, so moving a call changes what
 * later lines expect. The quest box keeps running quests, done flags, day counters and repeat
 * counters, while QuestNeedItemBox adds up the items that accepted quests ask for.
 */
#include "logic/config/ConfigTable.h"
#include "logic/records/combat/SkillRecords.h"
#include "logic/records/items/HorseRecords.h"
#include "logic/records/quests/QuestNeedItemBox.h"
#include "logic/records/quests/QuestRecords.h"
#include "support/logic/RecordLayout.h"

using namespace ClientLogic;

namespace {

// Sets just the ID and the status; the other fields keep the defaults that the expected texts rely
// on, such as an AcceptTime of 4294967295.
DBQuest MakeQuest(uint16_t id, uint8_t status = QS_ACCEPTED) {
    DBQuest quest;
    quest.QuestID = id;
    quest.Status = status;
    return quest;
}

} // namespace

TEST(SkillRecords, Layouts) {
    EXPECT_LAYOUT(SkillInfo, 12, "FF*4 0100 0100 00*4");
    EXPECT_LAYOUT(PlayerDBSkill, 1, "00");
    EXPECT_LAYOUT(SkillSlotInfo, 20, "00*9 FF*8 00*3", "FF*8 00 FF*8 00 0100");
    // Seventeen slots of 20 bytes and 6 more bytes: 17 * 20 + 6 = 346.
    EXPECT_LAYOUT(PlayerDBSkillSlot, 346, Times(17, "00*9 FF*8 00*3") + "00*6",
                  Times(17, "FF*8 00 FF*8 00 0100") + "00*6");

    EXPECT_LAYOUT(HorseInfo, 17, "FF*8 00*9");
    EXPECT_LAYOUT(HorseSlotInfo, 8, "00*8");
    EXPECT_LAYOUT(HorseIntensify, 20, "FFFF 00*5 FF*8 00*5");
    EXPECT_LAYOUT(DHorseBox, 14, "00*2 FF*12");

    EXPECT_LAYOUT(DBQuest, 21, "00 FFFF 00*14 FF*4");
    EXPECT_LAYOUT(DBQuestTimes, 6, "FFFF 00*4");
    // A two-byte ID and a flag of 1 come before a whole DBQuest: 2 + 1 + 21 = 24.
    EXPECT_LAYOUT(QuestUpdateInfo, 24, "FFFF 01 00 FFFF 00*14 FF*4");
    EXPECT_LAYOUT(DPlayerQuestBox, 771, "00*771");
}

TEST(SkillRecords, UnknownSkillsReadAsInvalidOnesOfLevelOne) {
    PlayerDBSkill skills;
    SkillInfo skill;
    skill.SkillID = 100;
    skill.Level = 7;
    skills.SkillList.Add(skill);
    EXPECT_EQ(skills.GetSkill(100).Level, 7);
    EXPECT_FALSE(skills.IsActiveSkill(101));
    // A miss gives level 1 and not 0, so the level alone doesn't tell whether a skill is known.
    EXPECT_EQ(skills.GetSkill(101).Level, 1);
}

TEST(HorseRecords, TimeIsAddedUnlessAHorseStaysForGood) {
    HorseInfo horse;
    horse.TotalTime = 500;
    // An unset Timeout is left alone: adding 500 to 0xFFFFFFFF would wrap round to 499 and end the
    // horse's time.
    EXPECT_EQ(horse.GetRealTimeout(), 0xFFFFFFFF);
    EXPECT_FALSE(horse.IsTimeout(0xFFFFFFFF));
    horse.Timeout = 1000;
    EXPECT_EQ(horse.GetRealTimeout(), 1500u);
    // The end itself counts as timed out: 1000 + 500 = 1500 is over, 1499 is not.
    EXPECT_FALSE(horse.IsTimeout(1499));
    EXPECT_TRUE(horse.IsTimeout(1500));
}

TEST(QuestRecords, ARemovedQuestLeavesAHole) {
    DPlayerQuestBox box;
    for (uint16_t id = 1; id <= 50; ++id) box.DoingQuest.Add(MakeQuest(id));
    EXPECT_FALSE(box.CanAccept(51));
    box.AbandonQuest(MakeQuest(2), true);
    EXPECT_TRUE(box.CanAccept(51));
    EXPECT_FALSE(box.CanAccept(3));
    EXPECT_EQ(box.DoingQuest.GetSize(), 50);
    // The second quest starts at byte 22, after one byte of count and 21 bytes of the first quest,
    // with two hex digits to a byte. The hole travels as a blank quest.
    EXPECT_EQ(Written(box).substr(2 * 22, 2 * 21), Hex("00 FFFF 00*14 FF*4"));

    QuestUpdateInfo update;
    update.QuestID = 51;
    box.QuestUpdateInfo_Update(update); // done, and nothing to do
    EXPECT_TRUE(box.IsDone(51));
    EXPECT_EQ(box.GetDoingQuest(51), nullptr);
    // A flag of 2 takes the done mark back and puts the quest into the hole at index 1, where
    // quest 2 was.
    update.DoneFlag = 2;
    update.Doing = MakeQuest(51);
    box.QuestUpdateInfo_Update(update);
    EXPECT_FALSE(box.IsDone(51));
    EXPECT_EQ(box.GetDoingQuest(51), &box.DoingQuest[1]);
    // QuestUpdate changes a quest that is held but doesn't add one: 51 turns complete, 52 stays
    // unknown.
    box.QuestUpdate(MakeQuest(51, QS_COMPLETE));
    box.QuestUpdate(MakeQuest(52));
    EXPECT_EQ(box.GetDoingQuest(51)->Status, QS_COMPLETE);
    EXPECT_EQ(box.GetDoingQuest(52), nullptr);

    // Done flags run up to 6143; the next ID is ignored.
    box.SubmitQuest(6143);
    box.SubmitQuest(6144);
    EXPECT_TRUE(box.IsDone(6143));
    EXPECT_FALSE(box.IsDone(6144));
}

TEST(QuestRecords, CountsByDayAndWeek) {
    DPlayerQuestBox box;
    box.IncDayTimes(7, true);
    box.IncDayTimes(7, true);
    // With false nothing is counted, so quest 8 gets no entry.
    box.IncDayTimes(8, false);
    EXPECT_EQ(box.GetDaysQuestDayTimes(7), 2);
    EXPECT_EQ(box.TimesQuest.GetSize(), 1);
    EXPECT_EQ(box.GetDaysQuestTimes(8), nullptr);
    EXPECT_EQ(box.GetDaysQuestTimes(INVALID_ID), nullptr);

    box.UpdateRepeatTimes(3, 7, 5, 9);
    box.UpdateRepeatTimes(20, 7, 5, 9); // there is no such type
    // Resets put the counters of a valid quest to 1, not 0. The daily one leaves the 9 alone, the
    // weekly one doesn't.
    box.ResetRepeatTimes(3);
    EXPECT_EQ(box.GetRepeatQuest(3).ToString(), "7 1 9");
    box.ResetWeekRepeatTimes(3);
    EXPECT_EQ(box.GetRepeatQuest(3).ToString(), "7 1 1");
    box.UpdateRepeatTimes(3, INVALID_ID, 5, 9);
    // Without a valid quest both counters end at 0 instead.
    box.ResetWeekRepeatTimes(3);
    EXPECT_EQ(box.GetRepeatQuest(3).ToString(), "65535 0 0");
    EXPECT_FALSE(box.GetRepeatQuest(20).IsValid());
}

TEST(QuestRecords, DebugTexts) {
    DPlayerQuestBox box;
    box.DoingQuest.Add(MakeQuest(7, QS_FAILED));
    for (uint16_t id : {0, 9}) box.SubmitQuest(id);
    std::string expected = "任务列表\r\n7status:7\r\n完成任务\r\n0,9,循环任务信息\r\n";
    for (int i = 0; i < 20; ++i) expected += "65535 0 0,";
    EXPECT_EQ(box.ToString(), expected);
    EXPECT_EQ(MakeQuest(7).ToString(),
              "7 3\r\nidx:0  flag:0\r\nidx:1  flag:0\r\nidx:2  flag:0\r\nidx:3  flag:0\r\nidx:4  flag:0\r\n"
              "idx:5  flag:0\r\nidx:6  flag:0\r\nAcceptTime:4294967295\r\n");
}

TEST(QuestRecords, ItemNeedsAddUp) {
    const auto drops = [](std::initializer_list<std::pair<int, int>> needs) {
        auto list = std::make_shared<std::vector<DBCKeyValue>>(needs.size());
        for (std::size_t i = 0; i < needs.size(); ++i) {
            (*list)[i].KeyInt = needs.begin()[i].first;
            (*list)[i].IntValue = needs.begin()[i].second;
        }
        return DBCList(list);
    };
    QuestNeedItemBox box;
    EXPECT_TRUE(box.OnAcceptQuest(1, drops({{500, 5}, {501, 0}, {-1, 2}})));
    EXPECT_TRUE(box.OnAcceptQuest(2, drops({{500, 3}})));
    EXPECT_FALSE(box.OnAcceptQuest(2, drops({{500, 3}})));
    EXPECT_FALSE(box.OnAcceptQuest(3, DBCList()));
    // 5 from the first quest and 3 from the second; the refused calls add nothing.
    EXPECT_EQ(box.ItemList.At(500u).TotalNum, 8);
    box.OnItemUpdateNum(500, 4);
    // An item that no quest asks for is not taken into the list.
    box.OnItemUpdateNum(502, 4);
    EXPECT_EQ(box.ToString(), "需要的物品列表:\r\nitemid:500");
    box.OnRemoveQuest(2); // 4 are too few for the first quest
    EXPECT_EQ(box.ItemList.At(500u).TotalNum, 8);
    box.OnRemoveQuest(1);
    EXPECT_TRUE(box.ItemList.empty());
}
