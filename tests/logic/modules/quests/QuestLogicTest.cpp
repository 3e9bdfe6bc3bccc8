/*
 * Checks the quest logic from the offer of a quest to its removal: acceptance rules, progress,
 * needed items, daily and weekly resets, and the requests sent to the server. Each test writes its
 * own Quest table with just the columns it needs, then plays the server by telling the session
 * results and updates. What Tell() returns is the list of graphics calls in order, so the
 * expectations also fix the order in which listeners learn of a change. The quest box and the
 * needed items are read directly afterwards.
 */
#include "logic/modules/quests/QuestLogic.h"

#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/quests/DailyQuestMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct QuestLogicTest : testing::Test {
    LogicSession session;
    ConfigTables tables;
    QuestLogic& quests = session.Get<QuestLogic>();

    QuestLogicTest() {
        tables.Add("Monster", "INT\nID\n30");
        tables.Add("SpecialObj", "INT BYTE\nID Type\n1 0");
        tables.Add("Item", "INT BYTE\nID DefaultBox\n500 2");
        session.EnterScene();
    }
    // The ID column is put in front here, so types and names list the other columns only, and
    // every row starts with its quest ID.
    void AddQuests(const std::string& types, const std::string& names, std::initializer_list<const char*> rows) {
        std::string text = "INT " + types + "\nID " + names;
        for (const char* row : rows) text += std::string("\n") + row;
        tables.Add("Quest", text);
    }

    // The flags are the quest's counters; the third parameter sets the first of them.
    static DBQuest Quest(uint16_t id, uint8_t status = QS_ACCEPTED, int16_t first_flag = 0) {
        DBQuest quest;
        quest.QuestID = id;
        quest.Status = status;
        quest.Flag[0] = first_flag;
        return quest;
    }
    // A result other than 0 stands for a refusal, whatever quest the message carries.
    std::string Accept(const DBQuest& quest, int32_t result = 0) {
        PDAcceptQuestResult message;
        message.Result = result;
        message.Data = quest;
        return session.Tell(message);
    }
    std::string Progress(const DBQuest& quest) {
        PDQuestStatus message;
        message.Data = quest;
        return session.Tell(message);
    }
    std::string Submit(uint16_t quest_id) {
        PDSubmitQuestResult message;
        message.QuestID = quest_id;
        return session.Tell(message);
    }
    // The same message ends a quest that was handed in and one that was given up. Only is_submit
    // tells them apart, and only the first kind counts towards the daily limit.
    std::string Remove(uint16_t quest_id, bool is_submit) {
        PDRemoveQuestResult message;
        message.QuestID = quest_id;
        message.IsSubmit = is_submit;
        return session.Tell(message);
    }
};

TEST_F(QuestLogicTest, AQuestFromItsOfferToItsEnd) {
    // Level 40 or more is required, accepting calls for 12 of item 500, and NPC 30 both gives the
    // quest and takes it back.
    AddQuests("SET SET INT INT", "AcceptCheck DropOnAccepted AcceptNpcID SubmitNpcID", {"7 1=1(40,-1) 500=12 30 30"});
    session.Player().SetLevel(39);
    session.Tell(NewMonster(30, 7, 2));
    const NPCLogic& npcs = session.Get<NPCLogic>();
    EXPECT_EQ(npcs.GetNpcQuestStatus(30), NpcQuestStatus());
    EXPECT_EQ(quests.GetQuestStatus(7), QS_CANNOT_ACCEPT);
    session.Player().SetLevel(40);
    EXPECT_EQ(quests.GetQuestStatus(7), QS_CAN_ACCEPT);

    quests.AcceptQuest_OnRequest(7, 30);
    // The refusal shows the error and leaves the quest on offer, so it can still be accepted by
    // the next message.
    EXPECT_EQ(Accept(Quest(7), 1808), "OnServerError(1808,)");
    EXPECT_EQ(quests.GetQuestStatus(7), QS_CAN_ACCEPT);
    EXPECT_EQ(Accept(Quest(7)), "OnUpdateNpcQuestStatus(30) OnAcceptQuest(7)");
    EXPECT_EQ(quests.GetQuestStatus(7), QS_ACCEPTED);
    EXPECT_EQ(quests.GetNeedItemBox().ItemList.At(500u).TotalNum, 12);

    EXPECT_EQ(Progress(Quest(7, QS_COMPLETE)), "OnUpdateNpcQuestStatus(30) OnUpdateQuest(7)");
    EXPECT_EQ(npcs.GetNpcQuestStatus(30), (NpcQuestStatus{QS_COMPLETE, 7}));
    quests.SubmitQuest_OnRequest(7, 30);
    // The requests to accept and to submit both carry NPC 30 as 1E000000 and quest 7 as 0700.
    // Neither changes the status by itself; that waits for the server's result.
    EXPECT_EQ(session.Sent(), "720:07000000 678:1E0000000700 680:1E0000000700");
    EXPECT_EQ(Submit(7), "OnUpdateNpcQuestStatus(30) OnSubmitQuest(7)");
    EXPECT_EQ(quests.GetQuestStatus(7), QS_SUBMITTED);
    EXPECT_EQ(quests.GetQuestBox().GetDoingQuest(7), nullptr);

    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    // The spaces around the message make sure that a whole one is found among the others sent on
    // entering.
    EXPECT_NE(session.Sent().find(" 818:0400 "), std::string::npos) << "asks for the list";
    quests.AbandonQuest_OnRequest(7);
    quests.AccpetRepeatQuest_OnRequest(3);
    quests.ClientHookEvent_OnRequest(4, 1, -1, 2);
    // The hook's arguments 4, 1, -1 and 2 appear in the order given, the first as a single byte.
    EXPECT_EQ(session.Sent(), "684:0700 769:03 697:0401000000FFFFFFFF02000000");
}

// AcceptCheck is a numbered list of conditions, each a kind with its arguments, and all of them
// must hold. Every row tries one kind, so the list of acceptable IDs shows which kinds are met.
TEST_F(QuestLogicTest, ChecksWhatAQuestAsksFor) {
    AddQuests("INT INT SET", "DesignID PreQuest AcceptCheck",
              {
                  "1  900 -   -",                 // anybody
                  "2  -   -   1=1(10,20)",        // level
                  "3  -   -   1=1(-1,9)",         //
                  "4  -   -   1=2(3,50,60)",      // a property
                  "5  -   -   1=2(77,-1,-1)",     // there are 77 of them
                  "6  -   -   1=3(500,5)",        // items
                  "7  -   -   1=3(501)",          // such items lie in no box
                  "8  -   -   1=4(100)",          // a skill
                  "9  -   -   1=5(40)",           // an effect
                  "10 -   -   1=8(2)",            // the role
                  "11 -   -   1=9(3)",            // the camp
                  "12 -   -   1=6(1)",            // unknown to the client
                  "13 -   -   1=300(1)",          //
                  "14 -   -   1=1(10,-1);1=9(9)", // one of them isn't fulfilled
                  "15 -   900 -",                 // another quest first
                  "16 -   99  -",                 // which doesn't exist
              });
    const auto acceptable = [&] {
        std::string ids;
        for (uint16_t id = 1; id <= 17; ++id)
            if (quests.CanAcceptQuest(id)) ids += std::to_string(id) + " ";
        return ids;
    };
    ClientMainPlayer& player = session.Player();
    player.SetLevel(5);
    // Level 5 suits quest 3, which ends at 9. Quest 16 names a preceding quest that no row has,
    // and such a requirement holds nobody back.
    EXPECT_EQ(acceptable(), "1 3 16 ");

    player.SetLevel(15);
    // Each line from here on meets one condition: property 3 lies between 50 and 60, then come
    // five of item 500, skill 100, effect 40, role 2 and camp 3.
    player.GetPlayerDetail().Detail.BaseProp[3] = 55;
    DItem item;
    item.ItemGUID = 1;
    item.ItemID = 500;
    item.StackCount = 5;
    session.Get<ItemLogic>().DoMoveItem({2, 0}, item);
    PDGetSkillsResult skills;
    SkillInfo skill;
    skill.SkillID = 100;
    skills.Skills.SkillList.Add(skill);
    session.Tell(skills);
    ClientEffectParam effect;
    effect.EffectID = 40;
    player.AddEffectInfo(effect);
    PDPlayerModelInfo model;
    model.Role = 2;
    player.SetModelInfo(model);
    player.SetCampID(3);
    // Opens quest 15, whose PreQuest 900 is the DesignID of quest 1 and not its ID.
    Submit(1);
    // Quests 12 and 13 use kinds the client doesn't know and are refused. 14 has the level but not
    // camp 9, and 17 has no row.
    EXPECT_EQ(acceptable(), "1 2 4 6 8 9 10 11 15 16 ") << "done quests are left to GetQuestStatus";
    EXPECT_EQ(quests.GetQuestStatus(1), QS_SUBMITTED);
    EXPECT_EQ(quests.GetQuestStatus(17), QS_NONE);
}

TEST_F(QuestLogicTest, KnowsWhetherAQuestStillWaits) {
    // Talk once to 30; then use the facilities 1, 2 and 3 in this order.
    AddQuests("SET SET SET", "HookEvent HookEventFunc SubmitCheck",
              {"7 1=1(30);2=2(1,2,3);3=2(9) 1=1(0);2=1(1,0,2);3=1(6) 1=1(0,1);2=1(1,1)", "8 1=1(30) - 1=1(0,1)"});
    // Quest 8 hooks the same talk but has no HookEventFunc, so it doesn't make NPC 30 wait.
    // Otherwise the talk would still be wanted after quest 7 has made its progress.
    Accept(Quest(8));
    Accept(Quest(7));
    ClientMonster npc;
    EXPECT_FALSE(quests.IsTalkConditionQuest(nullptr));
    PDLogicObjBaseInfo info;
    info.TemplateID = 30;
    npc.SetBaseInfoBak(info);
    EXPECT_FALSE(quests.IsTalkConditionQuest(&npc)) << "a monster";
    // The same template counts as an NPC only with this monster type.
    npc.SetMonsterType(2);
    EXPECT_TRUE(quests.IsTalkConditionQuest(&npc));
    // SubmitCheck asks for 1 in counter 0. Once that is reached, the talk is over for quest 7.
    Progress(Quest(7, QS_ACCEPTED, 1));
    EXPECT_FALSE(quests.IsTalkConditionQuest(&npc));

    const RowPtr conf = LogicClientConfig::Instance()->GetRow("Quest", 7);
    // CheckQuestCondition returns the very quest it was given or null, hence the comparison of
    // addresses. The result lists the facilities that would still count.
    const auto waitsFor = [&](const DBQuest& quest) {
        std::string facilities;
        for (int facility = 1; facility <= 4; ++facility)
            if (quests.CheckQuestCondition(conf, quest, QHE_ON_USE_FACILITY, facility) == &quest)
                facilities += std::to_string(facility);
        return facilities;
    };
    DBQuest quest = Quest(7);
    EXPECT_EQ(waitsFor(quest), "1234") << "as long as the first counter is too low";
    // With both counters at 1, facility 1 has had its turn, and 4, which the quest doesn't name,
    // drops out too.
    quest.Flag[1] = quest.Flag[2] = 1;
    EXPECT_EQ(waitsFor(quest), "23");
    EXPECT_EQ(quests.CheckQuestCondition(conf, quest, QHE_ON_USE_FACILITY, -1), nullptr);
}

TEST_F(QuestLogicTest, TakesTheWholeList) {
    // Only real needs count: the amount 0 for item 501 and the item ID -1 leave no entry behind,
    // so the list below has a single item.
    AddQuests("SET INT", "DropOnAccepted DayTotalTimes", {"1 500=5;501=0;-1=3 3", "2 500=3 -", "3 500=9 -"});
    PDNewSpecialObj facility;
    facility.ObjID = 11;
    facility.TemplatelID = 1;
    session.Tell(facility);
    PDQuestList list;
    for (const DBQuest& quest : {Quest(1), Quest(99), Quest(2), Quest(3, QS_COMPLETE)}) list.Data.DoingQuest.Add(quest);
    DItem item;
    item.ItemGUID = 1;
    item.ItemID = 500;
    item.StackCount = 4;
    session.Get<ItemLogic>().DoMoveItem({2, 0}, item);
    // The facility's model is refreshed before the list is announced.
    EXPECT_EQ(session.Tell(list), "OnUpdateFacilityModel(11) OnInitQuest()");
    // The unknown quest 99 keeps its place as an invalid entry, so a loop over DoingQuest has to
    // check IsValid().
    EXPECT_EQ(quests.GetQuestBox().DoingQuest.GetSize(), 4);
    EXPECT_FALSE(quests.GetQuestBox().DoingQuest[1].IsValid()) << "no table knows it";
    const auto& needs = quests.GetNeedItemBox().ItemList;
    ASSERT_EQ(needs.size(), 1u);
    // 5 for quest 1 and 3 for quest 2. The 9 of quest 3 is left out, and the 4 in the bag are
    // counted separately.
    EXPECT_EQ(needs.At(500u).TotalNum, 8) << "complete quests need nothing";
    EXPECT_EQ(needs.At(500u).CurrentNum, 4);

    // The quest is told even if nothing has changed, but the facility is refreshed only when a
    // counter differs.
    EXPECT_EQ(Progress(Quest(2)), "OnUpdateQuest(2)");
    EXPECT_EQ(Progress(Quest(2, QS_ACCEPTED, 1)), "OnUpdateQuest(2) OnUpdateFacilityModel(11)");
    EXPECT_EQ(Progress(Quest(98, QS_ACCEPTED, 1)), "OnUpdateQuest(98)") << "which isn't in progress";

    EXPECT_EQ(Remove(2, false), "OnRemoveQuest(2) OnUpdateFacilityModel(11)");
    EXPECT_EQ(needs.At(500u).TotalNum, 8);
    // Removing quest 1 a second time is announced again, but without is_submit it doesn't add to
    // the daily count, which stays at 1.
    EXPECT_EQ(Remove(1, true) + Remove(1, false) + Remove(3, true),
              "OnRemoveQuest(1) OnUpdateFacilityModel(11)OnRemoveQuest(1) OnUpdateFacilityModel(11)"
              "OnRemoveQuest(3) OnUpdateFacilityModel(11)");
    EXPECT_TRUE(needs.empty());
    EXPECT_EQ(quests.GetQuestBox().GetDaysQuestDayTimes(1), 1);
    EXPECT_EQ(quests.GetQuestBox().GetDaysQuestDayTimes(3), 0) << "it has no daily limit";
    EXPECT_EQ(Remove(99, true) + Submit(99) + Accept(Quest(99)), "") << "no table knows it";

    PDQuestUpdateInfo update;
    update.Data.QuestID = 2;
    update.Data.Doing = Quest(2);
    EXPECT_EQ(session.Tell(update), "OnUpdateQuest(2)");
    // Doing holds the quest as accepted, yet it reads as submitted. With a DoneFlag of 2 below it
    // reads as accepted, so 2 doesn't mean done.
    EXPECT_EQ(quests.GetQuestStatus(2), QS_SUBMITTED) << "done wins over in progress";
    update.Data.DoneFlag = 2;
    session.Tell(update);
    EXPECT_EQ(quests.GetQuestStatus(2), QS_ACCEPTED);
    PDNotifyAcceptQuest offer;
    offer.QuestID = 3;
    EXPECT_EQ(session.Tell(offer), "OnNotifyAcceptQuest(3)");

    session.Client().Stop();
    EXPECT_EQ(quests.GetQuestBox().DoingQuest.GetSize(), 0);
}

TEST_F(QuestLogicTest, StartsAfreshEachDayAndWeek) {
    AddQuests("INT INT", "Type DayTotalTimes", {"1 2 3", "2 10 -", "3 31 -", "4 2 1"});
    // The option in brackets means a weekly reset. Type 1 has it on, 0 and 19 don't, and 2, 20 and
    // 255 have no row at all.
    tables.Add("QuestRepeat", "INT SET\nID OptionSet\n0 -\n1 [周重置]=1\n19 [周重置]=0");
    PDUpdateRepeatQuestTimes times;
    times.QuestID = 2;
    times.DayTimes = times.WeekTimes = 5;
    // The call to the graphics side comes for every type, but 20 is not stored, as its empty entry
    // below shows.
    for (const int type : {0, 1, 2, 19, 20, 255}) {
        times.RepeatType = static_cast<uint8_t>(type);
        EXPECT_EQ(session.Tell(times), "OnUpdateRepestTimes(" + std::to_string(type) + ")");
    }
    // All three are complete with a counter of 9, so a restart shows in both status and counter.
    for (uint16_t id = 1; id <= 3; ++id) Accept(Quest(id, QS_COMPLETE, 9));
    Submit(4);
    Remove(4, true);
    const DPlayerQuestBox& box = quests.GetQuestBox();
    EXPECT_EQ(box.GetDaysQuestDayTimes(4), 1);

    // Quest 2 of type 10 restarts ahead of quest 1, although it was accepted later. Quest 3, with
    // type 31 and no daily limit, is left as it was.
    EXPECT_EQ(session.Tell(PDResetDaily()), "OnUpdateQuest(2) OnUpdateQuest(1) OnResetDaily()");
    EXPECT_EQ(box.GetDaysQuestDayTimes(4), 0);
    EXPECT_EQ(quests.GetQuestStatus(4), QS_CAN_ACCEPT);
    EXPECT_EQ(quests.GetQuestStatus(1), QS_ACCEPTED);
    EXPECT_EQ(box.GetDoingQuest(1)->Flag[0], 0);
    const auto repeats = [&] {
        std::string text;
        for (const int type : {0, 1, 2, 19, 20}) text += box.GetRepeatQuest(type).ToString() + "|";
        return text;
    };
    // Quest, times today, times this week. A new day sets today's number back to 1, not 0, for
    // types 0 and 19, while type 1 keeps its 5 until the week ends and so does type 2, which has
    // no row.
    EXPECT_EQ(repeats(), "2 1 5|2 5 5|2 5 5|2 1 5|65535 0 0|");
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::ResetWeek);
    EXPECT_EQ(repeats(), "2 1 1|2 1 1|2 1 1|2 1 1|65535 0 0|");
}

TEST_F(QuestLogicTest, AListenerMayLeaveTheGame) {
    AddQuests("INT INT", "Type DayTotalTimes", {"1 10 3", "2 10 3"});
    Accept(Quest(1));
    Accept(Quest(2));
    // Stopping the client from inside the first call empties the quest box while the reset is
    // still going through it. Quest 2 must then be neither told nor touched, though the reset
    // itself is still announced.
    session.graphics.onCall = [&](const std::string& call) {
        if (call == "OnUpdateQuest(1)") session.Client().Stop();
    };
    EXPECT_EQ(session.Tell(PDResetDaily()), "OnUpdateQuest(1) OnDisconnect(28) OnResetDaily()");
    EXPECT_EQ(quests.GetQuestBox().GetDoingQuest(2), nullptr);
}
