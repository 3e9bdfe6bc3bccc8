/*
 * Checks the NPC logic: which NPCs the scene holds, which quest mark each template gets, what a
 * conversation shows, and how service commands and their results are handled. Server messages are
 * handed to the session, whose Tell() returns the graphics calls they caused, and the state is
 * then read from the NPC, item or quest modules. One small set of monsters, services and quests
 * serves all the tests, so the expected marks and menus follow from the tables in the fixture.
 */
#include "logic/modules/quests/NPCLogic.h"

#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct NPCLogicTest : testing::Test {
    LogicSession session;
    ConfigTables tables;
    NPCLogic& npcs = session.Get<NPCLogic>();

    NPCLogicTest() {
        tables.Add("Monster", "INT INT\nID NPCFuncGroupID\n30 4\n31 -");
        // Both talks of group 4 are of type 4; the shop of type 23 is there to be left out of the
        // conversation.
        tables.Add("NPCService", R"(
            INT INT     INT  INT    STRING
            ID  GroupID Type DataID Msg
            1   4       23   900    shop
            2   4       4    901    hello
            3   4       4    902    bye)");
        // 30 gives 1 and 2 and takes back 1 and 3; 31 gives 3 and takes back nothing.
        tables.Add("Quest", R"(
            INT INT      INT         INT         SET       INT
            ID  DesignID AcceptNpcID SubmitNpcID NextQuest PreQuest
            1   1        30          30          a=2       -
            2   2        30          -           -         1
            3   3        31          30          -         -)");
        session.EnterScene();
    }

    // With QS_NONE the quest is reported as not in progress, which the message expresses by an
    // invalid ID in Doing. Whether it is done is a separate flag.
    std::string TellQuest(uint16_t quest_id, uint8_t status, bool isDone = false) {
        PDQuestUpdateInfo update;
        update.Data.QuestID = quest_id;
        update.Data.DoneFlag = isDone;
        update.Data.Doing.QuestID = status == QS_NONE ? uint16_t{INVALID_ID} : quest_id;
        update.Data.Doing.Status = status;
        return session.Tell(update);
    }
    static NpcInfo Npc(uint32_t obj_id, int32_t template_id, float x = 0) {
        NpcInfo npc;
        npc.ObjID = obj_id;
        npc.TemplateID = template_id;
        npc.Pos.X = x;
        return npc;
    }
    // As the tests use it, opt 0 and 2 add an NPC or replace the one with its object ID, while 1
    // and 3 remove it.
    std::string TellNpc(uint8_t opt, const NpcInfo& npc) {
        PDNpcInfo message;
        message.Opt = opt;
        message.Info = npc;
        return session.Tell(message);
    }
    std::string Ids(int32_t template_id) const {
        std::string ids;
        for (const NpcInfo& npc : npcs.GetNPC(template_id)) ids += std::to_string(npc.ObjID) + " ";
        return ids;
    }
    // Each argument is set at the current size of the list, which appends it.
    std::string TellResult(uint8_t service_type, std::initializer_list<uint32_t> args) {
        PDNpcServiceResult result;
        result.ServiceType = service_type;
        for (const uint32_t arg : args) result.ResultArg.Set(result.ResultArg.GetSize(), arg);
        return session.Tell(result);
    }
};

TEST_F(NPCLogicTest, KeepsTheNpcsOfTheScene) {
    PDNpcList list;
    for (const NpcInfo& npc : {Npc(9, 31, 4), Npc(5, 30), Npc(3, 31, 2), Npc(4, 77)})
        list.NpcList.Update(list.NpcList.GetSize(), npc);
    EXPECT_EQ(session.Tell(list), "OnNpcListUpdated()");
    EXPECT_EQ(Ids(31) + "|" + Ids(30) + "|" + Ids(77), "9 3 |5 |") << "no table knows 77";
    // NPC 3 is at x 2 and NPC 9 at x 4. Once 9 moves to x 1 below, it becomes the nearest, though
    // its place in the list stays the same.
    EXPECT_EQ(npcs.GetNpcInfo(31)->ObjID, 3u) << "the nearest";
    EXPECT_EQ(npcs.GetNpcInfo(77), nullptr);

    TellNpc(2, Npc(9, 31, 1));
    TellNpc(2, Npc(8, 31, 5));
    TellNpc(0, Npc(2, 30));
    // A template without a table row changes nothing: NPC 2 stays listed under 30.
    TellNpc(2, Npc(2, 77));
    EXPECT_EQ(Ids(31) + "|" + Ids(30), "9 3 8 |5 2 ");
    EXPECT_EQ(npcs.GetNpcInfo(31)->ObjID, 9u);
    TellNpc(1, Npc(3, 31));
    TellNpc(3, Npc(5, 30));
    // NPC 3 was removed under template 31 just before, so this removal finds nothing and must
    // leave the others alone.
    TellNpc(1, Npc(3, 30));
    EXPECT_EQ(Ids(31) + "|" + Ids(30), "9 8 |2 ");
    // A list replaces the whole scene, so an empty one clears it.
    EXPECT_EQ(session.Tell(PDNpcList()), "OnNpcListUpdated()");
    EXPECT_EQ(Ids(31) + Ids(30), "");
}

TEST_F(NPCLogicTest, SendsCommands) {
    PDNpcService command;
    command.ServiceType = NPC_SERVICE_CREATE_GUILD;
    // Only the second argument is set. The first is filled with -1, so the message carries two
    // arguments, FFFFFFFFFFFFFFFF and FEFFFFFFFFFFFFFF, before the text with its length of 2.
    command.SetArg(1, -2);
    command.CmdStrArg.SetString("Us");
    npcs.SendNpcServiceCmd(command);
    npcs.SendNpcServiceCmd(NPC_SERVICE_SHOP, 3, {5});
    EXPECT_EQ(session.Sent(), "610:FFFFFFFF1F0002FFFFFFFFFFFFFFFFFEFFFFFFFFFFFFFF025573 "
                              "610:FFFFFFFF170301050000000000000000");
}

TEST_F(NPCLogicTest, ServiceResultsChangeItems) {
    ItemLogic& items = session.Get<ItemLogic>();
    // A reference into the data box, so it shows the outcome of every result below without being
    // fetched again.
    const DItem& shown = npcs.GetNpcServiceDataBox().VirtualItem;
    DItem item;
    item.ItemGUID = 77;
    // Filling place 3 makes the item's property count 4, which tells its own properties apart from
    // the single rolled one.
    item.ExtProp.SetPropertyValue(3, 9, 9, 1);
    items.DoMoveItem({2, 4}, item);

    // a roll for the item at 2/4: property 1 with 30, marked 5
    EXPECT_EQ(TellResult(24, {2, 4, 261, 30}), "OnServiceResult()");
    EXPECT_EQ(shown.ItemGUID, 77u);
    EXPECT_EQ(shown.ExtProp.IDList[0], 1);
    EXPECT_EQ(shown.ExtProp.ValList[0], 30);
    EXPECT_EQ(shown.ExtProp.PercentList[0], 5);
    EXPECT_EQ(shown.ExtProp.GetPropMaxNum(), 1);
    EXPECT_EQ(items.GetItem(2, 4)->ExtProp.GetPropMaxNum(), 4) << "its own are kept";
    // There is no item at 9999, so the box is emptied and doesn't go on showing the earlier roll.
    EXPECT_EQ(TellResult(24, {2, 9999, 261, 30}), "OnServiceResult()");
    EXPECT_FALSE(shown.IsValid());

    // of the spirits' heart: place 39, in force at once, and then only shown
    DBSpiritHeartBox& heart = items.GetPlayerDBSpiritBox().SpiritHeartBox;
    TellResult(15, {39, 0, 0, 0x200, 40});
    EXPECT_EQ(heart.PropList[39].ValList[0], 40);
    // The 50 goes to the data box alone, with the place 39 as its item ID, and the 40 in force
    // stays.
    TellResult(14, {39, 1, 0, 0x200, 50});
    EXPECT_EQ(heart.PropList[39].ValList[0], 40);
    EXPECT_EQ(shown.ItemID, 39u);
    EXPECT_EQ(shown.ExtProp.ValList[0], 50);
    TellResult(27, {2, 900});
    EXPECT_EQ(heart.InsetGemList[2], 900u);

    // of an equipment slot
    TellResult(45, {0, 9, 2, 0, 0x200, 60});
    EXPECT_EQ(items.GetPlayerEquipBox().GetExtProp(9)->ValList[0], 60);
    // The first argument is widened with its sign, so 0xFFFFFFFE becomes -2 in 64 bits.
    TellResult(45, {0xFFFFFFFE, 8, 1, 0, 0x200, 70});
    EXPECT_EQ(shown.ItemGUID, 0xFFFFFFFFFFFFFFFEu);
    EXPECT_EQ(shown.ItemID, 8u);

    // Indexes that are too large, or negative when read as signed, are tried in the first three
    // arguments. The result must still be told to the graphics side, as must one without
    // arguments.
    for (const uint8_t service : {14, 15, 24, 27, 45, 71, 255})
        for (const uint32_t index : {40u, 0x7FFFFFFFu, 0x80000000u, 0xFFFFFFFFu}) {
            EXPECT_EQ(TellResult(service, {index, index, 0, 0, 0x200, 1}), "OnServiceResult()") << +service;
            EXPECT_EQ(TellResult(service, {index, 0, index, 0, 0x200, 1}), "OnServiceResult()") << +service;
        }
    EXPECT_EQ(TellResult(15, {}), "OnServiceResult()");
    npcs.CleanNpcServiceDataBox();
    EXPECT_FALSE(shown.IsValid());
}

// A mark is a status and a quest ID, with 65535 for no quest. Marks are kept per template, and a
// change is told only for templates that were asked about before.
TEST_F(NPCLogicTest, MarksNpcsByTheirQuests) {
    const auto mark = [&](int32_t npc) {
        const NpcQuestStatus now = npcs.GetNpcQuestStatus(npc);
        return std::to_string(now.Status) + "," + std::to_string(now.QuestID);
    };
    EXPECT_EQ(TellQuest(1, QS_NONE), "OnUpdateQuest(1)") << "no NPC was met yet";
    npcs.UpdateNpcQuestStatus(30);
    npcs.UpdateNpcQuestStatus(31);
    EXPECT_EQ(session.graphics.Take(), "OnUpdateNpcQuestStatus(30) OnUpdateNpcQuestStatus(31)");
    npcs.UpdateNpcQuestStatus(30);
    EXPECT_EQ(session.graphics.Take(), "") << "the same as before";
    EXPECT_EQ(mark(30), "4,1");
    // 31 gives quest 3, which is open, and still gets no mark.
    EXPECT_EQ(mark(31), "0,65535") << "it takes back no quest";

    TellQuest(1, QS_ACCEPTED);
    EXPECT_EQ(mark(30), "3,1");
    // A quest ready to be handed in outranks one in progress, so 3 replaces 1. The NPC's mark is
    // told before the quest itself.
    EXPECT_EQ(TellQuest(3, QS_COMPLETE), "OnUpdateNpcQuestStatus(30) OnUpdateQuest(3)");
    EXPECT_EQ(mark(30), "5,3");
    TellQuest(3, QS_NONE, true);
    EXPECT_EQ(mark(30), "3,1") << "done quests don't count";
    TellQuest(1, QS_NONE, true);
    EXPECT_EQ(mark(30), "4,2") << "the next quest is open";

    // Until now no NPC 30 was in the scene and the tables alone decided. Once one is there, its
    // service flags count too, and without the flag for accepting quests the mark disappears.
    NpcInfo silent = Npc(5, 30);
    TellNpc(0, silent);
    npcs.UpdateNpcQuestStatus(30);
    EXPECT_EQ(mark(30), "0,65535") << "this one offers no quests";
    silent.ServiceFlag.Set(NPC_SERVICE_CAN_ACCEPT_QUEST, true);
    TellNpc(2, silent);
    session.graphics.Take();
    // An empty quest list takes back everything done so far, so quest 1 is on offer again.
    EXPECT_EQ(session.Tell(PDQuestList()), "OnUpdateNpcQuestStatus(30) OnInitQuest()");
    EXPECT_EQ(mark(30), "4,1");

    // Leaving clears the mark but not the link between the template and its quests, so the next
    // quest message restores it without another UpdateNpcQuestStatus.
    session.Client().GetLogicBox().OnLeaveScene(0);
    EXPECT_EQ(mark(30), "0,65535");
    EXPECT_EQ(TellQuest(1, QS_ACCEPTED), "OnUpdateNpcQuestStatus(30) OnUpdateQuest(1)") << "its quests are remembered";
    EXPECT_EQ(mark(30), "3,1");
}

TEST_F(NPCLogicTest, TalksWithNpcs) {
    const ClientNpcServiceMenuList& menu = npcs.GetClientNpcServiceMenuList();
    // Reads the list anew on each call, since quest messages change it while the menu is open.
    const auto shown = [&] {
        std::string ids;
        for (const auto& [npc, quest] : menu.GetCurrentQuestList()) ids += std::to_string(quest->Key()) + " ";
        return ids;
    };
    // With menu -1 the conversation opens from the tables alone and nothing is sent. The last
    // argument gives the template, as NPC 5 is not in the scene.
    npcs.Gossip(5, -1, INVALID_ID, 30);
    EXPECT_EQ(session.graphics.Take(), "OnNpcGossipShow()");
    EXPECT_EQ(session.Sent(), "");
    ASSERT_EQ(menu.GetTextList().size(), 2u) << "only talks";
    EXPECT_EQ(menu.GetTextList()[0].Msg, "hello");
    EXPECT_EQ(menu.GetMenuID(902), 3);
    EXPECT_EQ(menu.GetMenuID(900), -1);
    EXPECT_EQ(shown(), "1 ");
    TellQuest(1, QS_ACCEPTED);
    TellQuest(3, QS_COMPLETE);
    // Quest 3 is given by 31 but handed in at 30, so it appears once complete. Quest 2 still waits
    // for quest 1.
    EXPECT_EQ(shown(), "1 3 ");

    npcs.Gossip(5, 3, 8, 30);
    // NPC 5, menu 3 in two bytes, then 8 in four.
    EXPECT_EQ(session.Sent(), "730:05000000030008000000");
    PDGossipResult result;
    result.NpcID = 5;
    result.MenuID = 3;
    EXPECT_EQ(session.Tell(result), "OnNpcGossipShow()");
    EXPECT_EQ(menu.GetCurrentNpcMenuID(), 3);
    EXPECT_EQ(menu.GetTextList().size(), 2u) << "the menu stays";
    // Without a template the NPC and its quests are dropped from the menu, while the menu ID of
    // the answer is still taken over.
    result.NpcID = 6; // out of sight, and nobody knows its template
    EXPECT_EQ(session.Tell(result), "OnNpcGossipShow()");
    EXPECT_EQ(menu.GetNpcID(), INVALID_ID);
    EXPECT_EQ(menu.GetCurrentNpcMenuID(), 3);
    EXPECT_EQ(shown(), "");
}

TEST_F(NPCLogicTest, SomeNpcsHaveNothingToSay) {
    ClientMonster npc;
    PDLogicObjBaseInfo info;
    info.TemplateID = 31;
    npc.SetBaseInfoBak(info);
    // Services 18 and 19 by themselves count only as long as the NPC has a quest to offer. 4 and
    // 70 are enough whatever the quests are.
    const auto canTalk = [&](std::initializer_list<int> services) {
        CustomBitArray<NPC_SERVICE_NUM> flags;
        for (const int service : services) flags.Set(service, true);
        npc.SetNpcServiceFlag(flags);
        return npcs.CanTalk(&npc);
    };
    EXPECT_FALSE(npcs.CanTalk(nullptr));
    EXPECT_FALSE(canTalk({}));
    EXPECT_TRUE(canTalk({4}));
    EXPECT_TRUE(canTalk({18, 19})) << "its quest is open";
    TellQuest(3, QS_NONE, true);
    EXPECT_FALSE(canTalk({18, 19}));
    EXPECT_TRUE(canTalk({18, 70}));
}
