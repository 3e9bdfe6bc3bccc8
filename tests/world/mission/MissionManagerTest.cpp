/*
 * Drives the mission manager through a client world with small quest tables and checks what
 * follows when quests are started, progress or are taken away. A test adds its quest tables before
 * it enters the world, gives the player a quest, starts it and reads what came out: events as text
 * such as 187(7), messages to the server, or the hero's position. Reading empties the record, so
 * tests often read once beforehand to drop what the setup left. One fixture plays talks with two
 * NPCs, the other decodes reports of the client's own doings; both feed progress in as server
 * messages.
 */
#include "world/mission/MissionManager.h"

#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "platform/SystemSetting.h"
#include "support/game/LocalTables.h"
#include "support/game/TestWorld.h"
#include "world/scene/ScenesManager.h"
#include "world/story/ChatManager.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {
// Writes straight into the player's quest box, so no accept message passes and nothing that hangs
// on its arrival runs. A test that needs this sends PDAcceptQuestResult instead.
void Accept(int id) {
    DBQuest quest;
    quest.QuestID = static_cast<std::uint16_t>(id);
    quest.Status = QS_ACCEPTED;
    const_cast<DPlayerQuestBox&>(MissionManager::mQuest()->GetQuestBox()).DoingQuest.Add(quest);
}
} // namespace

TEST(MissionManager, WalksToWhereAConditionIsMet) {
    TestWorld world;
    // The 31 in the hook 12(31) is looked up as SourceID, which gives the end of the way: x 12, z
    // 3 on map 10.
    world.Add("Path", "INT INT INT SET SET\nPathID Type SourceID MapID PosSet0\n1 1 31 1=10 0=12;1=0;2=3");
    world.Add("Quest", R"(
        INT INT  SET       SET         SET
        ID  Type HookEvent SubmitCheck SpecOption
        7   0    1=12(31)  1=0(0,5)    -
        8   1    1=12(31)  1=0(0,5)    AUTO_PATHFINDING=1(3))");
    world.Enter();
    for (const int id : {7, 8}) Accept(id);
    Man::Mission()->TryStartMission(8, true);
    EXPECT_EQ(world.Step(20), "29(true)") << "only for members of a higher level";
    EXPECT_EQ(world.Hero().GetPosition(false).x, 2.5f);

    Man::Mission()->TryStartMission(7, true);
    const std::string events = world.Step(100);
    EXPECT_TRUE(events.starts_with("31(7)") && events.find("187(7)") != std::string::npos) << events;
    EXPECT_NEAR(world.Hero().GetPosition(false).x, 12, 2.5f);
}

TEST(MissionManager, TransfersMembersWhoAreFarFromThePath) {
    TestWorld world;
    world.Add("Path", R"(
        INT    INT  INT      SET   SET
        PathID Type SourceID MapID PosSet0
        1      1    31       1=10  0=12;1=0;2=3
        2      1    32       1=10  0=4;1=0;2=3)");
    world.Add("Quest", "INT INT SET SET\nID Type HookEvent SubmitCheck\n7 0 1=12(31) 1=0(0,5)\n8 0 1=12(32) 1=0(0,5)");
    world.Add("Vip", "INT INT\nLevel TransTimes\n0 2");
    world.Enter();
    for (const int id : {7, 8}) Accept(id);
    // So the limit is 5 units. From x 2.5 the end of path 1 at x 12 is 9.5 away, over 90 when
    // squared, and calls for a transfer; the end of path 2 at x 4 is 1.5 away along x, about 2
    // when squared.
    SystemSetting::Instance().NOT_TRANSF_DISTANCE = 25; // squared
    const_cast<PlayerDBVipBox&>(LogicModule<OtherLogic>().GetVipBox()).VipMember.Timeout = INVALID_ID;
    // Tells whether starting the quest made the client ask for a transfer. Earlier messages are
    // thrown away first, so that an old request isn't counted.
    const auto transfer = [&](int quest) {
        world.Sent();
        Man::Mission()->TryStartMission(quest, false);
        const bool asks = std::ranges::count(world.Sent(), MessageId<PDTransmission>) > 0;
        return asks;
    };
    auto& player = const_cast<ClientMainPlayer&>(LogicPlayer());
    player.SetLevel(59);
    EXPECT_FALSE(transfer(7));
    player.SetLevel(60);
    EXPECT_FALSE(transfer(8)) << "it is near";
    const auto place = world.Hero().GetPosition(true);
    PDGotoPos move;
    move.ObjID = TestWorld::PlayerID;
    // In the first pass the server moves him to x 11, and 187(7) comes with that very message
    // while he stays there. In the second its answer shifts him by one, which isn't an arrival,
    // and he walks on to 12.
    for (const bool isRefused : {false, true}) {
        move.Pos = {place.x, place.z};
        world.Tell(move);
        EXPECT_TRUE(transfer(7));
        world.Events();
        move.Pos = {place.x + 1, place.z};
        if (isRefused) EXPECT_EQ(world.Tell(move).find("187"), std::string::npos) << "only a correction";
        EXPECT_EQ(world.Step(isRefused ? 10 : 60).find("187"), std::string::npos) << "the server may move him yet";
        move.Pos = {11, 3};
        if (!isRefused) EXPECT_NE(world.Tell(move).find("187(7)"), std::string::npos);
        EXPECT_EQ(world.Step(160).find("187(7)") != std::string::npos, isRefused) << "he walks there";
        EXPECT_NEAR(world.Hero().GetPosition(true).x, isRefused ? 12 : 11, 0.5f);
    }
    move.Pos = {place.x, place.z};
    world.Tell(move);
    EXPECT_TRUE(transfer(7));
    world.Step(10);
    // Placed near the goal by hand, with no move message to announce it, so the arrival has to be
    // noticed while time runs.
    world.Hero().SetPosition({11, 0, 3}, true, false);
    EXPECT_TRUE(world.Step(160).ends_with("187(7) 298()")) << "he is there, and needn't set out";

    auto& used = const_cast<std::remove_cvref_t<decltype(player.GetSetting())>&>(player.GetSetting()).CustomData[16];
    used = 2;
    EXPECT_FALSE(transfer(7)) << "all transfers are used up";
}

TEST(MissionManager, StartsTheFirstMainQuestThatThisMapShows) {
    TestWorld world;
    world.Add("Scene", R"(
        INT   BOOL        SET         SET
        MapID IsServerMap ClientFiles ExtConfig
        10    1           Path=grid   C_SHOW_DISPLAY_QUEST=1)");
    world.Add("Quest", R"(
        INT INT  SET       SET         SET
        ID  Type HookEvent SubmitCheck MissionMapID
        6   1    1=26      1=0(0,1)    -
        7   0    1=26      1=0(0,1)    1=11
        8   0    1=26      1=0(0,1)    1=10)");
    world.Enter();
    for (const int id : {6, 7, 8}) {
        Accept(id);
        Man::Mission()->GetMission(id);
    }
    world.Events();
    // Quest 6 has another type and names no map, and 7 belongs to map 11, so 8 is left although it
    // comes last.
    Man::Mission()->AutoMission();
    EXPECT_EQ(world.Events(), "308(8)");
}

TEST(MissionManager, AnNpcWithTwoQuestsGivesTheLast) {
    TestWorld world;
    world.Add("Quest", "INT INT INT\nID Type AcceptPreEvent\n7 1 1\n8 1 2");
    world.Enter();
    AddToTable<ChatStoryConfig>(R"({"dataList": [{"id": 1, "sRoleStaticIDs": "31", "sNextIDs": "-1"},
                                                 {"id": 2, "sRoleStaticIDs": "31", "sNextIDs": "-1"}]})");
    using Offers = ClientNpcServiceMenuList::QuestList;
    auto& offers = const_cast<Offers&>(LogicModule<NPCLogic>().GetClientNpcServiceMenuList().GetCurrentQuestList());
    // Both offers come from NPC 31, but each quest has its own line. The 2 that ends event 50
    // therefore shows that quest 8 was picked, and the tap must accept the same one.
    for (const int id : {7, 8}) offers.push_back({31, Config().GetRow("Quest", id)});
    world.Events();
    Man::Mission()->OpenNpcDialog();
    EXPECT_EQ(world.Step(3), "50(,31,,0,0,0,0,0,0,0,0,2)");
    world.Sent();
    Man::Chat()->OnClickNextChat();
    EXPECT_EQ(world.Receive<PDAcceptQuest>().QuestID, 8);
}

TEST(MissionManager, AQuestWithoutATalkIsTakenAtOnce) {
    // All three values mean that there is no line to show, so the accept message goes out without
    // a tap.
    for (const char* none : {"0", "-1", "-"}) {
        SCOPED_TRACE(none);
        TestWorld world;
        world.Add("Quest", "INT INT INT\nID Type AcceptPreEvent\n7 1 " + std::string(none));
        world.Enter();
        using Offers = ClientNpcServiceMenuList::QuestList;
        const_cast<Offers&>(LogicModule<NPCLogic>().GetClientNpcServiceMenuList().GetCurrentQuestList())
            .push_back({31, Config().GetRow("Quest", 7)});
        world.Sent();
        Man::Mission()->OpenNpcDialog();
        world.Step(3);
        EXPECT_EQ(world.Sent(), std::vector<int>{MessageId<PDAcceptQuest>});
    }
}

namespace {

/// A realm with an elder and a smith, whose server does what a player sees.
class Quests : public testing::Test {
protected:
    enum Npc { Elder = 31, Smith = 32 };
    enum Quest { Hunt = 7, SideQuest = 8, HuntByHand = 9, Errand = 10, TwoHunts = 11, Summons = 12 };
    static constexpr int Entry = 900; // of the elder's menu, for his line 3

    Quests() {
        world.Add("Monster", R"(
            INT STRING INT     BYTE STRING INT
            ID  Name   ModelID Rank Title  NPCFuncGroupID
            31  Elder  8       0    -      4
            32  Smith  8       0    -      -
            33  Boar   8       0    -      -)");
        world.Add("NPCService", "INT INT INT INT\nID GroupID Type DataID\n900 4 4 3");
        world.Add("Path", R"(
            INT    INT  INT      SET   SET
            PathID Type SourceID MapID PosSet0
            1      1    31       1=10  0=8;1=0;2=3
            2      1    33       1=10  0=3;1=0;2=12)");
        world.Add("Quest", R"(
            INT INT SET                SET               SET                  INT            INT         SET
            ID  Type HookEvent         SubmitCheck       SpecOption           AcceptPreEvent AcceptNpcID FinshEvent
            7   0   1=12(32);2=1(31,3) 1=0(0,1);2=0(1,1) -                    -              -           1=QHE_ON_OPEN_UI(5)
            8   1   1=12(32)           1=0(0,1)          -                    4              32          -
            9   0   1=12(32);2=1(31,3) 1=0(0,1);2=0(1,1) AUTO_PATHFINDING=0   -              -           -
            10  0   1=1(31,6)          1=0(0,1)          -                    -              -           -
            11  0   1=12(32);2=12(33)  1=0(0,1);2=0(1,1) -                    -              -           -
            12  0   1=1(31,3)          1=0(0,1)          -                    -              31          -)");
        world.Enter({6, 0, 3});
        AddToTable<ChatStoryConfig>(
            R"({"dataList": [{"id": 3, "sRoleStaticIDs": "31", "sNextIDs": "-1", "fNextIDTime": -5},
            {"id": 4, "sRoleStaticIDs": "32", "sNextIDs": "-1", "fNextIDTime": -5}, {"id": 5, "sRoleStaticIDs": "31", "sNextIDs": "-1", "fNextIDTime": -5},
            {"id": 6, "sRoleStaticIDs": "31", "sNextIDs": "-1", "fNextIDTime": -5}]})");
        PDNpcList npcs;
        for (const int id : {Elder, Smith}) {
            NpcInfo npc;
            // Differs from the template on purpose of the lookup: the smith is object 232 but
            // template 32, and the tables and TalkTo use the latter.
            npc.ObjID = 200 + static_cast<std::uint32_t>(id);
            npc.TemplateID = id;
            npc.Pos = {8, 4};
            npcs.NpcList.Add(npc);
        }
        world.Tell(npcs);
    }
    /// From the server.
    std::string Progress(int quest, int first, int second) {
        PDQuestStatus status;
        status.Data.QuestID = static_cast<std::uint16_t>(quest);
        status.Data.Flag[0] = static_cast<std::uint8_t>(first);
        status.Data.Flag[1] = static_cast<std::uint8_t>(second);
        // Flags are 0 or 1 in this fixture, so a sum of 2 means that both conditions are met.
        status.Data.Status = first + second == 2 ? QS_COMPLETE : QS_ACCEPTED;
        return world.Tell(status);
    }
    /// The numbers of the lines that were opened since the last look, and the events 51 and 151.
    std::string Talks(int frames = 3) {
        std::string talks;
        for (const std::string_view event : base::Split(world.Step(frames), " ")) {
            // The line's number is the last argument and keeps its bracket, so
            // 50(,31,,0,0,0,0,0,0,0,0,3) becomes "3) ", the form that the tests compare with.
            if (event.starts_with("50(")) talks += std::string(event.substr(event.rfind(',') + 1)) + " ";
            if (event.starts_with("51(") || event.starts_with("151(")) talks += std::string(event) + " ";
        }
        return talks;
    }
    std::string TalkTo(int npc) {
        MissionManager::OnNpcDialogue(npc);
        return Talks();
    }
    // Drops earlier messages first, so that what a test reads afterwards was caused by this tap.
    std::string Tap() {
        world.Sent();
        Man::Chat()->OnClickNextChat();
        return Talks();
    }

    TestWorld world;
};

} // namespace

TEST_F(Quests, OneIsPlayedFromTheHuntToTheReward) {
    PDAcceptQuestResult accepted;
    accepted.Data.QuestID = Hunt;
    accepted.Data.Status = QS_ACCEPTED;
    world.Tell(accepted);
    EXPECT_EQ(TalkTo(Elder), "") << "he has nothing to say yet";
    Progress(Hunt, 1, 0);
    EXPECT_EQ(Talks(60), "3) ");
    // 151(5) stems from the quest's FinshEvent, QHE_ON_OPEN_UI(5), and has to come before 51().
    EXPECT_EQ(Tap(), "151(5) 51() ");
    const auto gossip = world.Receive<PDGossip>();
    EXPECT_EQ(gossip.MenuID, Entry);
    const std::string reward = Progress(Hunt, 1, 1);
    EXPECT_NE(reward.find("27(7)"), std::string::npos) << reward;
    // The answer to the gossip arrives after the quest is complete, an order in which a late talk
    // could cover the reward.
    PDGossipResult answer;
    answer.NpcID = gossip.ObjID;
    answer.MenuID = gossip.MenuID;
    world.Tell(answer);
    EXPECT_EQ(Talks(), "") << "over the reward";
    PDSubmitQuestResult submitted;
    submitted.QuestID = Hunt;
    world.Tell(submitted);
    EXPECT_EQ(TalkTo(Elder), "");
    EXPECT_EQ(TalkTo(Smith), "4) ");
}

TEST_F(Quests, OnlyTheTalkThatOneAsksForCountsForIt) {
    Accept(HuntByHand);
    Man::Mission()->OnStartMission(HuntByHand);
    Progress(HuntByHand, 1, 0);
    EXPECT_EQ(TalkTo(Smith), "4) ");
    EXPECT_EQ(Tap(), "51() ");
    EXPECT_EQ(world.Sent(), std::vector<int>{MessageId<PDAcceptQuest>});
    Man::Event().Send("Mission_Chat(5)");
    EXPECT_EQ(Talks(), "5) ");
    EXPECT_EQ(Tap(), "51() ");
    EXPECT_EQ(world.Sent(), std::vector<int>());
    EXPECT_EQ(TalkTo(Elder), "3) ") << "also without an automatic way";
}

TEST_F(Quests, TheFirstTalkCountsForAMainQuestThatNobodyHasStarted) {
    Accept(Summons);
    // Accept marks the quest as accepted. Here it is set back to acceptable and no start is
    // called, yet the talk must still lead to the gossip.
    const_cast<DBQuest*>(MissionManager::mQuest()->GetQuestBox().GetDoingQuest(Summons))->Status = QS_CAN_ACCEPT;
    EXPECT_EQ(TalkTo(Elder), "3) ");
    EXPECT_EQ(Tap(), "51() ");
    EXPECT_EQ(world.Receive<PDGossip>().MenuID, Entry);
}

TEST_F(Quests, OneGoesOnAfterTheServerHasSentTheListAgain) {
    Accept(HuntByHand);
    Man::Mission()->OnStartMission(HuntByHand);
    PDQuestList list;
    // Copied from the player's own box, so the list brings the same quest again, and the mission
    // started before has to survive the exchange.
    list.Data.CopyFrom(MissionManager::mQuest()->GetQuestBox());
    world.Tell(list);
    Progress(HuntByHand, 1, 0);
    EXPECT_EQ(TalkTo(Elder), "3) ");
    EXPECT_EQ(Tap(), "51() ");
    EXPECT_EQ(world.Receive<PDGossip>().MenuID, Entry);

    list.Data.DoingQuest.CleanUp();
    world.Tell(list);
    EXPECT_FALSE(Man::Mission()->CurrentMission);
}

TEST_F(Quests, TheTalkOfOneIsShownAlsoWithoutAMenu) {
    Accept(Summons);
    // Set by hand and with nothing put among the NPC's offers, so the line has to come from the
    // quest's own hook 1(31,3).
    Man::Mission()->CurrentMission = Man::Mission()->GetMission(Summons);
    Man::Mission()->OpenNpcDialog();
    EXPECT_EQ(Talks(), "3) ");
    EXPECT_EQ(Tap(), "51() ");
}

TEST_F(Quests, ATalkWithoutAnEntryEndsAllTheSame) {
    Accept(Errand);
    Man::Mission()->OnStartMission(Errand);
    // No NPCService row has DataID 6, so there is no menu number to send. The talk must end with
    // the tap and not wait for an answer.
    EXPECT_EQ(Talks(60), "6) ");
    EXPECT_EQ(Tap(), "51() ");
    EXPECT_EQ(world.Sent(), std::vector<int>());
}

TEST_F(Quests, TheHeroSetsOutAgainWhateverTheScriptsRead) {
    Accept(TwoHunts);
    Man::Mission()->OnStartMission(TwoHunts);
    // Registered before the progress arrives, so the script can read the quest in the midst of the
    // change. That read must not hide the new goal from the mission: the path for 33, which ends
    // at z 12, while he entered at z 3.
    world.scripts.RunText("RegisterEvent(138, function() LuaInterfaces.QuestInterface.GetQuestDesc(11) end)");
    Progress(TwoHunts, 0, 0);
    Progress(TwoHunts, 1, 0);
    world.Step(80);
    EXPECT_NEAR(world.Hero().GetPosition(false).z, 12, 1.1f);
}

namespace {

/// What the server is told of the client's own doings, as "2(10,12,3)".
class ReportedQuests : public testing::Test {
protected:
    enum Quest { Shop = 7, Visit = 8, OtherMap = 9, NoPlace = 10, TwoPlaces = 11, Uncounted = 12 };

    ReportedQuests() {
        // Place hooks hold map, x, y and z: 5(10,12,0,3) is x 12, z 3 on map 10 and is reported as
        // 2(10,12,3), without the height. Screens are reported from HookEventSelected: 7(6,9)
        // becomes 0(6,-1,-1), where -1 fills the unused places.
        world.Add("Quest", R"(
            INT INT  SET                             SET               SET
            ID  Type HookEvent                       SubmitCheck       HookEventSelected
            7   1    1=7(8);2=12(33)                 1=0(0,2);2=0(1,5) 1=7(8,9)
            8   1    1=5(10,12,0,3)                  1=0(0,1)          -
            9   1    1=5(11,12,0,3)                  1=0(0,1)          -
            10  1    1=5(10)                         1=0(0,1)          -
            11  1    1=5(10,12,0,3);2=5(10,12,0,4)   1=0(0,1);2=0(1,1) -
            12  1    1=7(8)                          -                 1=7(6,9))");
        world.Enter({2.5f, 0, 2.5f});
    }
    std::string Told(int frames = 4) {
        world.Step(frames);
        // Must come before the server's record is read, or a report still queued in the client
        // would turn up in a later call.
        world.Logic().GetNetHandler().Flush();
        std::string told;
        const std::string received = world.server.Received();
        for (const std::string_view frame : base::Split(received, " ")) {
            // A frame is its message number, a colon and the body. Other messages that the client
            // sends meanwhile are skipped, so tests see reports alone, joined without a gap.
            if (!frame.starts_with("697:")) continue;
            auto body = Bytes(frame.substr(4));
            PacketStream stream;
            stream.Init(body);
            PDQuestClientHookEvent hook;
            hook.Read(stream);
            told += base::Format("{0}({1},{2},{3})", hook.OptType, hook.Param0, hook.Param1, hook.Param2);
        }
        return told;
    }
    std::string Progress(int quest, int first, int second = 0) {
        PDQuestStatus status;
        status.Data.QuestID = static_cast<std::uint16_t>(quest);
        status.Data.Flag[0] = static_cast<std::uint8_t>(first);
        status.Data.Flag[1] = static_cast<std::uint8_t>(second);
        status.Data.Status = QS_ACCEPTED;
        world.Tell(status);
        return Told();
    }
    // Carries what the client already holds, so a report after it would be a repetition.
    void SendListAgain() {
        PDQuestList list;
        list.Data.CopyFrom(MissionManager::mQuest()->GetQuestBox());
        world.Tell(list);
    }
    std::string Begin(int quest) {
        Accept(quest);
        Man::Mission()->OnStartMission(quest);
        return Told();
    }
    static void GoTo(float x, float z) { TestWorld::Hero().BoundAvatar()->SetPosition({x, 0, z}); }

    TestWorld world;
};

} // namespace

TEST_F(ReportedQuests, AScreenThatWasShownIsToldOnceForEachProgress) {
    EXPECT_EQ(Begin(Shop), "0(8,-1,-1)");
    EXPECT_EQ(Progress(Shop, 0), "") << "or a server that answers each report would be told for ever";
    EXPECT_EQ(Progress(Shop, 0, 3), "") << "that is another condition";
    // The first condition needs Flag[0] to reach 2, so its step from 0 to 1 earns a new report,
    // while Flag[1] belongs to condition 2 and earned none above.
    EXPECT_EQ(Progress(Shop, 1, 3), "0(8,-1,-1)");
    SendListAgain();
    EXPECT_EQ(Progress(Shop, 1, 3), "");
    EXPECT_EQ(Progress(Shop, 2, 3), "0(8,-1,-1)") << "the next condition";

    PDRemoveQuestResult removed;
    removed.QuestID = Shop;
    world.Tell(removed);
    EXPECT_EQ(Begin(Shop), "0(8,-1,-1)") << "taken anew";
    EXPECT_EQ(Begin(Uncounted) + Progress(Uncounted, 0) + Progress(Uncounted, 1), "0(6,-1,-1)0(6,-1,-1)");
}

TEST_F(ReportedQuests, APlaceIsToldOnceThePlayerIsThere) {
    EXPECT_EQ(Begin(Visit), "");
    // Here he is 2.5 short of x 12, which is too far; at 10.5 he is 1.5 short, which is near
    // enough.
    GoTo(9.5f, 3);
    EXPECT_EQ(Told(), "");
    GoTo(10.5f, 3);
    EXPECT_EQ(Told(), "2(10,12,3)");
    EXPECT_EQ(Progress(Visit, 0), "");
    SendListAgain();
    Man::Mission()->OnStartMission(Visit);
    EXPECT_EQ(Told(), "");
    for (const int quest : {OtherMap, NoPlace}) EXPECT_EQ(Begin(quest), "") << quest;
    EXPECT_EQ(Begin(TwoPlaces), "2(10,12,3)") << "he stands there already";
    // From x 10.5, z 3 the second place at x 12, z 4 is about 1.8 away, so it is told without a
    // move as soon as the first is done.
    EXPECT_EQ(Progress(TwoPlaces, 1), "2(10,12,4)");
}

TEST_F(ReportedQuests, WhatWasToldWhileTheConnectionBrokeIsToldAgain) {
    Begin(Shop);
    Begin(Visit);
    GoTo(11.5f, 3);
    EXPECT_EQ(Told(), "2(10,12,3)");
    world.server.Close();
    world.Step(4);
    // Both start again while the line is down, so nothing told now can arrive. It must not count
    // as told, or the reports would be missing after the return.
    Man::Mission()->OnStartMission(Shop);
    Man::Mission()->OnStartMission(Visit);
    world.Step(4);

    // The return has stages: connected, then in the scene, then with the player placed at x 11.5
    // and the entry complete. The place is told again after the last of them, although the
    // missions were started earlier.
    world.Logic().Reconect(RELOGIN_MODE_TYPE2);
    EXPECT_EQ(Told(), "") << "before he is back";
    Man::Mission()->OnStartMission(Shop);
    Man::Mission()->OnStartMission(Visit);
    EXPECT_EQ(Told(), "");
    PDEnterSceneNotify scene;
    scene.SceneID = 0x30000u + 10;
    scene.SceneKey.MapID = 10;
    world.Tell(scene);
    EXPECT_EQ(Told(40), "");
    PDNewPlayer player = TestWorld::PlayerAt(TestWorld::PlayerID, {11.5f, 0, 3});
    player.CharGUID = 1;
    world.Tell(player);
    world.Tell(PDEnterSceneComplete());
    EXPECT_EQ(Told(), "2(10,12,3)");
    SendListAgain();
    Man::Mission()->OnStartMission(Visit);
    EXPECT_EQ(Told(), "");
    // The screen is told again at the first start after his return, and the second start adds
    // nothing.
    for (const char* told : {"0(8,-1,-1)", ""}) {
        Man::Mission()->OnStartMission(Shop);
        EXPECT_EQ(Told(), told);
    }
}

TEST(MissionManager, EachKindOfMissionBeginsInItsWay) {
    TestWorld world;
    // A HookEventSelected decides how a quest starts even when there is a HookEvent: by its 26(1)
    // quest 8 would give 308 like quest 1, but its 27(6) gives 152.
    world.Add("Quest", R"(
        INT INT  SET                   SET       SET
        ID  Type HookEvent             SubmitCheck HookEventSelected
        1   1    1=26(1)               1=0(0,1)  -
        2   1    1=8(500,1)            1=0(0,1)  -
        3   1    1=22(1,100,2,200)     1=0(0,1)  -
        4   1    -                     -         1=7(8,9)
        5   1    -                     -         1=18(44)
        6   1    -                     -         1=20(500)
        7   1    -                     -         1=23(3)
        8   1    1=26(1)               1=0(0,1)  1=27(6)
        9   1    -                     -         1=17(200,1))");
    world.Add("Path", "INT INT INT SET SET\nPathID Type SourceID MapID PosSet0\n200 0 0 1=10 0=4;1=0;2=3");
    world.Enter();
    // Returns the events of the start alone, before a frame is stepped. For quest 2 an empty
    // answer thus means that its story has been put off.
    const auto begin = [&](int id) {
        Accept(id);
        world.Events();
        world.Sent();
        Man::Mission()->OnStartMission(id);
        return world.Events();
    };
    EXPECT_EQ(begin(1), "308(1)");
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 500, "storyType": 2}]})");
    Man::Story()->StartStory(300);
    EXPECT_EQ(begin(2), "");
    EXPECT_TRUE(world.Step(80).starts_with("57(300) 56(500)")) << "after the one that is being told";
    Man::Story()->ExitStory();
    Man::Scene()->SetIsLoading(true);
    EXPECT_EQ(begin(2), "");
    Man::Scene()->SetIsLoading(false);
    EXPECT_TRUE(world.Step().starts_with("56(500)")) << "on the map where he can see it";
    Man::Story()->ExitStory();
    // The arguments of 22 pair a camp with a path, 1 with 100 and 2 with 200, so camp 2 takes path
    // 200, which ends at x 4.
    LogicPlayer().SetCampID(2);
    begin(3);
    world.Step(60);
    EXPECT_NEAR(world.Hero().GetPosition(false).x, 4, 1.1f) << "along the path of its camp";
    EXPECT_EQ(begin(4), "151(8,9,4)");
    begin(5);
    EXPECT_EQ(world.Receive<PDTransmission>().TransmisionID, 44);
    begin(6);
    const auto hook = world.Receive<PDQuestClientHookEvent>();
    EXPECT_EQ(std::tuple(hook.OptType, hook.Param0, hook.Param1), std::tuple(5, 500, -1));
    EXPECT_EQ(begin(7), "154(3)");
    EXPECT_EQ(begin(8), "152(6,8)") << "in place of its condition";
    // This hook names path 200 directly, and the arrival shows as 187(9).
    begin(9);
    EXPECT_NE(world.Step(60).find("187(9)"), std::string::npos);
}
