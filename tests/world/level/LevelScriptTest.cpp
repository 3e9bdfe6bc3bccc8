/*
 * Plays level scripts in a small arena and checks what becomes of doors, monsters and the player.
 * Checkpoints are given as JSON rows, and marked objects, triggers and waves are placed as nodes;
 * text events such as "Stage(1,Active)" connect them. A test sets up tables and nodes, sends an
 * event or moves the player, lets time pass with Step and looks at the result, often a marker that
 * a message has hidden. Objects have to be placed and tables filled before the checkpoint is
 * loaded or the event sent. Further tests leave the map at awkward moments and look for what it
 * leaves behind.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/assets/Assets.h"
#include "engine/core/Frame.h"
#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lighting.h"
#include "media/sound/MusicController.h"
#include "media/sound/SoundConfig.h"
#include "resources/tables/OtherConfig.h"
#include "support/game/Fight.h"
#include "support/game/HeardEvents.h"
#include "support/game/RoleChecks.h"
#include "support/game/TestScene.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/PlayerBattle.h"
#include "world/behaviour/DieRuleConfig.h"
#include "world/body/RoleBody.h"
#include "world/input/InputManager.h"
#include "world/level/CheckpointConfig.h"
#include "world/level/CheckpointManager.h"
#include "world/level/LevelTriggers.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/level/NPCControl.h"
#include "world/level/SpawnMonsters.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/SceneTriggers.h"
#include "world/scene/ScenesManager.h"
#include "world/scene/TriggerManager.h"
#include "world/skills/PlayerSkill.h"
#include "world/story/ChatManager.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using base::Vec3;
using engine::Node;

namespace {

/// A gate that opens a door, and a wave of monsters two seconds later.
constexpr const char* Dungeon = R"json(
    {"class": "CheckpointTriggerActionConfigItem", "cpType": "CheckpointTriggerAction", "ID": 1, "Name": "gate",
     "trigger": 3, "doneActive": {"actives": [
        {"delay": 1, "actives": [{"ID": 4, "isActive": false}], "messages": ["Stage(2,Active)"]}]}},
    {"class": "CheckpointTimelineConfigItem", "cpType": "CheckpointTimeline", "ID": 2, "Name": "wave",
     "timeline": {"frames": [{"timePoint": 2, "messages": ["SceneObject(12,Active)"]}]}})json";

class LevelScript : public testing::Test {
protected:
    LevelScript() {
        arena.session.EnterScene();
        // Map 1 uses stage 7, the mapID under which AddScript files its checkpoints, so
        // LoadMapCp(1) finds them and LoadMapCp(2) finds none.
        AddToTable<OtherConfig>(R"({"StageMap": {"1": 7}})");
    }
    // The text is pasted between the brackets of a list, so it has to be one JSON object or
    // several with commas between them.
    static void AddScript(const std::string& checkpoints) {
        AddToTable<CheckpointConfig>(R"({"dataList": [{"mapID": 7, "Name": "dungeon", "checkpoints": [)" + checkpoints +
                                     "]}]}");
    }
    /// Its components are set up before their hooks run.
    template<class SetUp>
    static Node* Place(Vec3 position, SetUp setUp) {
        Node* node = Node::Create("placed");
        node->SetActive(false);
        node->SetPosition(position);
        setUp(*node);
        node->SetActive(true);
        return node;
    }
    // The box is 2 wide, so at height 1 it stands on the ground and at x 5 it reaches from 4 to 6.
    // A player put at x 5 is inside, one at the origin is not.
    static Node* Mark(int id, Vec3 position) {
        return Place(position, [id](Node& node) {
            node.Add<engine::BoxCollider>()->SetSize({2, 2, 2});
            node.Add<MarkSceneObject>()->ID = id;
        });
    }
    void AddSpawnTrigger() { AddSpawnTrigger(arena.AddRoleRow()); }
    static void AddSpawnTrigger(int row) {
        Place({0, 0, 10}, [row](Node& node) {
            // The points lie evenly around the middle, so the x of three monsters, one on each,
            // add up to 0 in whatever order they come.
            for (const float x : {-3.0f, 0.0f, 3.0f}) Node::Create("point", &node)->SetLocalPosition({x, 0, 0});
            auto& wave = *node.Add<MobSpawnTrigger>();
            wave.ID = 12;
            // Tests take this message as the victory: it counts the waves that are over.
            wave.AllDeadMessage = {"MapCopy(2)"};
            MobSpawnData& entry = wave.MobRoles.emplace_back();
            entry.RoleStaticID = row;
            entry.MinCount = entry.MaxCount = 3;
        });
    }
    // Returns a new list of those who are neither players nor dead, so NPCs count too. A test can
    // kill while it loops over the list, and Monsters()[0] is somebody else once the first has
    // died.
    static RoleManager::RoleList Monsters() {
        RoleManager::RoleList list = Man::Roles()->Roles();
        std::erase_if(list, [](const auto& role) { return !role || role->IsPlayer() || role->IsDead(); });
        return list;
    }

    Fight arena;
};

} // namespace

TEST_F(LevelScript, PlaysADungeonToItsEndAndPutsItBack) {
    Mark(3, {5, 1, 0});
    Node* door = Mark(4, {-9, 1, 0});
    AddSpawnTrigger();
    AddScript(Dungeon);
    MainPlayer& player = arena.SpawnPlayer();
    Man::Checkpoint()->LoadMapCp(1);
    arena.Step(0.1f);
    player.SetPosition({5, 0, 0});
    // The gate acts 1 s after he enters and the wave comes 2 s after that. So the door is there at
    // 0.9 s and gone at 1.2 s, nobody has come at 2.9 s, and three are there by 3.3 s.
    arena.Step(0.9f);
    EXPECT_TRUE(door->ActiveSelf());
    arena.Step(0.3f);
    EXPECT_FALSE(door->ActiveSelf());
    arena.Step(1.7f);
    EXPECT_TRUE(Monsters().empty());
    ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 3; }, 0.4f));
    for (const auto& monster : Monsters()) EXPECT_NEAR(monster->Position().z, 10, 0.01f);
    EXPECT_NEAR(Monsters()[0]->Position().x + Monsters()[1]->Position().x + Monsters()[2]->Position().x, 0, 0.01f);

    // He leaves the gate and enters it again. 4 s would be enough for a second wave, which takes 3
    // s.
    player.SetPosition({});
    arena.Step(0.2f);
    player.SetPosition({5, 0, 0});
    arena.Step(4);
    EXPECT_EQ(Monsters().size(), 3u) << "the gate works once";
    // What was sent until now is taken out, so that the text read below holds just what the
    // victory sends.
    arena.session.Sent();
    for (const auto& monster : Monsters()) monster->Die();
    arena.Step(5);
    const std::string sent = arena.session.Sent();
    // Splitting gives one piece more than there are matches, so two pieces mean a single request.
    EXPECT_EQ(base::Split(sent, ":A2860100").size(), 2u) << "one request 100002 in " << sent;
    EXPECT_EQ(Man::Copy()->GetCopyState(), MapCopyManager::CopyState::Finsh);

    // The script has hidden the door, and unloading has to undo that.
    Man::Checkpoint()->UnloadMapCp();
    EXPECT_TRUE(door->ActiveSelf());
    base::LogRecorder log;
    // The event is sent twice but may be reported once: after the first report the deleted stage
    // must no longer listen.
    for (int i = 0; i < 2; ++i) Man::Event().Send("Stage(1,Active)");
    arena.Step(0.1f);
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"关卡被强制删除,id:1"});
}

TEST_F(LevelScript, GoesOnWithoutItsMarkersRowsAndClasses) {
    // A third checkpoint of an unknown kind must not keep the two before it from loading.
    AddScript(std::string(Dungeon) + R"(, {"cpType": "CheckpointOfNoKind", "ID": 3, "Name": "odd"})");
    base::LogRecorder log;
    Man::Checkpoint()->LoadMapCp(2); // it has none
    Man::Checkpoint()->LoadMapCp(1);
    EXPECT_TRUE(Node::Find("_CheckpointMgr_1/dungeon/wave"));
    // None of the markers and waves named by the script has been placed here. The events call
    // stages without their objects, an operation that does not exist, and a stage without any
    // argument.
    for (const char* event :
         {"Stage(1,Active)", "Stage(2,Active)", "Stage(3,Active)", "Stage(1,Fly)", "Stage()", "MarkObj(4,SetActive,0)"})
        Man::Event().Send(event);
    arena.Step(4);
    EXPECT_TRUE(log.Contains("scene objcet not find id:4"));
    Man::Checkpoint()->UnloadMapCp();
    EXPECT_FALSE(Node::Find("_CheckpointMgr_1/dungeon"));
}

class LeftMap : public LevelScript, public testing::WithParamInterface<int> {};

// The parameter is the number of frames after which the map is left: while it loads, in its story, its dialogue, its
// fight.
TEST_P(LeftMap, LeavesNothingBehind) {
    const std::string wolf = std::to_string(arena.AddRoleRow());
    arena.tables.Add("Scene", "INT INT\nMapID SubType\n1 2\n2 1");
    Man::Scene()->OnCreate();
    // The scene comes after a delay, so that the smallest parameters leave while it is still
    // loading.
    arena.assets.Add(1,
                     engine::BundleWriter().File("1.Scene.json", R"([{"name": "Crypt", "children": [{"name": "point"}],
        "components": [{"class": "MobSpawnTrigger", "fields": {"ID": 12, "MobRoles": [{"RoleStaticID": )" +
                                                                     wolf + R"(,
        "MinCount": 2, "MaxCount": 2, "MinTime": 0.5, "MaxTime": 0.5}]}}]}])"),
                     TestAssets::Soon);
    arena.assets.Add(2, engine::BundleWriter().File("2.Scene.json", R"([{"name": "Town"}])"), TestAssets::Soon);
    // The story starts at 0.1 s, the dialogue and the wave at 1.5 s, so the later parameters fall
    // into each of them.
    AddScript(R"json({"class": "CheckpointTimelineConfigItem", "cpType": "CheckpointTimeline", "ID": 2, "Name": "all",
        "timeline": {"frames": [{"timePoint": 0.1, "messages": ["Story(100)"]},
            {"timePoint": 1.5, "messages": ["Chat_TXT_Delay(1,0)", "SceneObject(12,Active)"]}]}})json");
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 100, "storyType": 4, "storyTime": 1, "int_0": )" + wolf + "}]}");
    AddToTable<ChatStoryConfig>(
        R"({"dataList": [{"id": 1, "sRoleStaticIDs": "-1", "sNextIDs": "1", "fNextIDTime": 0.2}]})");
    HeardEvents events;
    // Waiting for the end of the loading is not enough, as the map could still be the old one; so
    // the ID is asked too.
    const auto goToTown = [&] {
        Man::Scene()->LoadMap(2);
        return arena.StepUntil([] { return !Man::Scene()->IsLoading() && Man::Scene()->mapInfo.ID == 2; });
    };
    TriggerManager::Instance(); // these two listen from their first use on
    SceneObjectManager::Instance();
    // The state to compare with is taken in the town after 4 s of rest. Later the town is entered
    // again, so that whatever differs must come from the map in between.
    ASSERT_TRUE(goToTown());
    arena.Step(4);
    arena.Remember();

    Man::Scene()->LoadMap(1);
    bool isStarted = false;
    for (int frame = 0; frame < GetParam(); ++frame) {
        arena.Step();
        // The stage is started once, in the first frame after the loading. The exchange is reached
        // only when nothing loads any more, so the flag stays false until then.
        if (!Man::Scene()->IsLoading() && !std::exchange(isStarted, true)) Man::Event().Send("Stage(2,Active)");
    }
    // This and the next check make sure that the numbers of frames still hit the moments that they
    // are meant for.
    if (GetParam() == 40) {
        EXPECT_TRUE(Man::Story()->IsRuning());
    }
    if (GetParam() == 140) {
        // Two of them come from the wave and one from the story, which carries the same row.
        EXPECT_EQ(Monsters().size(), 3u);
    }
    ASSERT_TRUE(goToTown());
    // Events of the change itself are allowed and thrown away here; in the 4 s that follow there
    // must be none.
    events.Take();
    arena.Step(4);
    EXPECT_EQ(arena.LeftBehind(), std::vector<std::string>());
    EXPECT_EQ(events.Take(), "");
    EXPECT_EQ(Man::Scene()->LoadError(), "");
    EXPECT_TRUE(Node::Find("Town"));
    EXPECT_FALSE(Node::Find("Crypt"));
    EXPECT_TRUE(Monsters().empty());
    EXPECT_FALSE(Man::Story()->IsRuning());
}

INSTANTIATE_TEST_SUITE_P(AtAnyMoment, LeftMap, testing::Values(0, 1, 2, 4, 6, 8, 40, 100, 140));

TEST_F(LevelScript, WhatAMapWantedToTellEndsWithItAndWhatTheServerTellsWaitsForTheNext) {
    arena.tables.Add("Scene", "INT INT\nMapID SubType\n2 1");
    Man::Scene()->OnCreate();
    AddToTable<ChatStoryConfig>(R"({"dataList": [{"id": 1, "sRoleStaticIDs": "-1", "sNextIDs": "-1"}]})");
    Man::Chat()->OnCreate();
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 404, "storyType": 2}]})");
    HeardEvents events;
    // Each event is sent once before the change of map and once during it, and both belong to the
    // map that ends. Neither may be heard in the new one.
    for (const char* event : {"Story(404)", "Chat_TXT_Delay(1,0)"}) {
        Man::Event().Send(event);
        Man::Scene()->LoadMap(2);
        Man::Event().Send(event);
        ASSERT_TRUE(arena.StepUntil([] { return !Man::Scene()->IsLoading(); }));
        arena.Step(2);
        EXPECT_EQ(events.Take(), "") << event;
    }
    Man::Scene()->LoadMap(2);
    arena.Step();
    // The dialogue is now asked for by a direct call and not by an event of the map. It has to
    // wait for the end of the loading and then appear within half a second.
    Man::Chat()->ShowChatStory(1, 0);
    arena.StepUntil([] { return !Man::Scene()->IsLoading(); });
    EXPECT_EQ(events.Take().find("52("), std::string::npos) << "nobody would see it";
    arena.Step(0.5f);
    EXPECT_NE(events.Take().find("52("), std::string::npos);

    Man::Scene()->LoadMap(2);
    arena.Step();
    // The same holds for a story: it does not run at once, but starts when the loading is over,
    // and then takes the input away.
    Man::Story()->StartWhenFree(404);
    EXPECT_FALSE(Man::Story()->IsRuning());
    ASSERT_TRUE(arena.StepUntil([] { return Man::Story()->IsRuning(); }));
    EXPECT_FALSE(Man::Scene()->IsLoading() || Man::Input()->IsInputEnabled());
}

TEST_F(LevelScript, VolumesHurtRepeatAndKill) {
    Mark(3, {5, 1, 0});
    Mark(4, {-5, 1, 0});
    Node* lamp = Mark(5, {0, 1, 9});
    // Stage 1 hurts players at marker 3 once a second, stage 2 kills at marker 4, and stage 3
    // repeats a second in which the lamp goes out at 0.2 and on again at 0.7.
    AddScript(R"json(
        {"class": "CheckpointAddIntervalHurtConfigItem", "cpType": "CheckpointAddIntervalHurt", "ID": 1, "Name": "fire",
         "activeData": {"objID": 3, "interval": 1, "hurtPoint": {"harm": 100}, "hurtGroup": "Player"}},
        {"class": "CheckpointTriggerDieConfigItem", "cpType": "CheckpointTriggerDie", "ID": 2, "Name": "pit", "trigger": 4},
        {"class": "CheckpointTimelineRecycleConfigItem", "cpType": "CheckpointTimelineRecycle", "ID": 3, "Name": "blink",
         "timeline": {"totalTime": 1, "frames": [{"timePoint": 0.2, "messages": ["MarkObj(5,SetActive,0)"]},
                                                 {"timePoint": 0.7, "messages": ["MarkObj(5,SetActive,1)"]}]}})json");
    MainPlayer& player = arena.SpawnPlayer();
    Man::Checkpoint()->LoadMapCp(1);
    Man::Event().Send("Stage(1,Active)");
    Man::Event().Send("Stage(3,Active)");
    player.SetPosition({5, 0, 0});
    for (int half = 0; half < 5; ++half) {
        arena.Step(0.5f);
        // The checks come at 0.5, 1, 1.5, 2 and 2.5 s. Halfway through a second the lamp is out,
        // at its end it is on, so it is on at the odd numbers.
        EXPECT_EQ(lamp->ActiveSelf(), half % 2 == 1) << half;
    }
    // The tolerance of 30 is well below one hurt of 100, so the same check further down would
    // notice a single hurt after the stage was switched off.
    EXPECT_NEAR(player.HP(), 700, 30);
    Man::Event().Send("Stage(1,Disactive)");
    arena.Step(2);
    EXPECT_NEAR(player.HP(), 700, 30);
    player.SetPosition({-5, 0, 0});
    arena.Step(0.2f);
    EXPECT_TRUE(player.IsDead());
}

/// Pads of either layer. They send on whoever enters, and their message hides the lamp.
class Pads : public LevelScript, public testing::WithParamInterface<const char*> {
protected:
    Pads() {
        // Both pads have to work for each layer name that the parameter gives. It is set before
        // the checkpoints are loaded.
        for (Node* pad : {Mark(3, {5, 1, 0}), Mark(4, {-5, 1, 0})})
            pad->Get<MarkSceneObject>()->triggerLayer = GetParam();
        Fight::AddSkill(201, "SkillDeliver", R"("animationName": ["attack"], "timeEventID": [0], "effectPlay": [0],
                                                "soundPlay": [0], "shakePlay": [0])",
                        R"("targetType": 1)");
        // The pads differ in their filterGroup. The player belongs to group 1, so the one at
        // marker 4 takes him and the one at marker 3 does not. Both use skill 201 and the same
        // message.
        AddScript(R"json(
            {"class": "CheckpointTriggerDeliverConfigItem", "cpType": "CheckpointTriggerDeliver", "ID": 1,
             "Name": "theirs", "trigger": 3, "filterGroup": 2, "SkillID": 201, "messages": ["MarkObj(5,SetActive,0)"]},
            {"class": "CheckpointTriggerDeliverConfigItem", "cpType": "CheckpointTriggerDeliver", "ID": 2,
             "Name": "ours", "trigger": 4, "filterGroup": 1, "SkillID": 201, "tran": {"PosZ": -12, "RotY": 90},
             "messages": ["MarkObj(5,SetActive,0)"]})json");
        Man::Checkpoint()->LoadMapCp(1);
    }
    // The pad's tran names just PosZ and RotY, so the other coordinates of the target are 0.
    bool IsThere() const { return Distance(player.Position(), Vec3(0, 0, -12)) < 0.2f; }

    // The lamp and the player are made before the body of the constructor, so both are there when
    // it loads the checkpoints.
    Node* lamp = Mark(5, {0, 1, 9});
    MainPlayer& player = arena.SpawnPlayer();
};
INSTANTIATE_TEST_SUITE_P(OfLayers, Pads, testing::Values("Player", "Hurt", ""));

TEST_P(Pads, SendOnThoseOfTheirGroup) {
    Man::Event().Send("Stage(2,Active)"); // nobody has entered yet
    arena.Step(0.1f);
    // He stands on the pad of the other group, which must neither move him nor send its message.
    player.SetPosition({5, 0, 0});
    arena.Step(1.5f);
    EXPECT_NEAR(player.Position().x, 5, 0.1f);
    EXPECT_TRUE(lamp->ActiveSelf());

    player.SetPosition({-5, 0, 0});
    arena.Step(1.5f);
    EXPECT_TRUE(IsThere());
    EXPECT_NEAR(player.RotationEuler().y, 90, 1);
    EXPECT_FALSE(lamp->ActiveSelf());
}

TEST_P(Pads, SendOnAlsoAfterTheServerHasReportedWhatThePlayerHasLearned) {
    for (int time = 0; time < 2; ++time) {
        player.SetPosition({});
        arena.Step(0.1f);
        player.SetPosition({-5, 0, 0});
        EXPECT_TRUE(arena.StepUntil([&] { return IsThere(); }, 3)) << time;
        arena.Step(1);
        // The report renews his skills, and in the second round the pad has to work with what is
        // left of them.
        player.Ele<PlayerSkill>()->UpdateLocalSkill();
    }
}

TEST_P(Pads, LeaveTheirSkillToNobody) {
    Fight::AddScript<AIConfigX>(100, "AIPlayerFight", R"("findTargetDis": 9, "lostTargetDis": 9, "choseTargetDis": 5)");
    arena.Step(0.1f);
    player.SetPosition({-5, 0, 0});
    ASSERT_TRUE(arena.StepUntil([&] { return IsThere(); }, 3));
    arena.Step(1);
    player.SetPosition({});
    // With so much health the monster outlasts the 12 s, so the AI has to choose among his skills
    // again and again.
    arena.SpawnMonster({0, 0, 2}, {.hp = 1e6f});
    player.Data().CurrentDirection = {}; // as the stick tells
    player.SetAutoGame(true);
    // Being at the pad's target would show that the AI has used skill 201 after the pad was done
    // with it.
    EXPECT_FALSE(arena.StepUntil([&] { return IsThere(); }, 12));
}

TEST_P(Pads, WaitForWhoeverIsBusyWhileHeStandsThere) {
    const auto beStruck = [&] { player.PlayerBattle().HurtBehaviour(HitType::Hit_Down, 0, 0, {0, 0, 1}); };
    arena.Step(0.1f);
    // He is knocked down before he comes to the pad, so he cannot be sent on at once. The pad has
    // to wait and watch whether he stays.
    beStruck();
    player.SetPosition({-5, 0, 0});
    arena.Step(0.3f);
    // He is taken away while he still lies there. In the 4 s he gets up, and the pad must have let
    // go of him by then.
    player.SetPosition({});
    arena.Step(4);
    EXPECT_TRUE(IsNear(player.Position(), {}, 1));
    EXPECT_TRUE(lamp->ActiveSelf()) << "he has left";

    beStruck();
    player.SetPosition({-5, 0, 0});
    // This time he stays. The message waits as he does: after 0.3 s the lamp is on, and when he
    // has arrived it is off.
    arena.Step(0.3f);
    EXPECT_TRUE(lamp->ActiveSelf());
    EXPECT_TRUE(arena.StepUntil([&] { return IsThere(); }));
    EXPECT_FALSE(lamp->ActiveSelf());

    Node* pad = Man::Checkpoint()->getSceneObject(4)->GetNode();
    beStruck();
    player.SetPosition({-5, 0, 0});
    arena.Step(0.3f);
    // The pad is hidden while he waits on it and he leaves before it comes back, so it cannot
    // notice him going. His next entry has to count as a new one.
    pad->SetActive(false);
    arena.Step(0.1f);
    player.SetPosition({});
    arena.Step(4);
    pad->SetActive(true);
    player.SetPosition({-5, 0, 0});
    EXPECT_TRUE(arena.StepUntil([&] { return IsThere(); })) << "also after it was hidden";

    player.SetPosition({});
    lamp->SetActive(true);
    beStruck();
    // He is at the origin and not on the pad. It still knows him from his earlier visits, unlike
    // in the test where the event comes before anybody has entered.
    Man::Event().Send("Stage(2,Active)");
    arena.Step(0.3f);
    EXPECT_TRUE(lamp->ActiveSelf());
    EXPECT_TRUE(arena.StepUntil([&] { return IsThere(); })) << "an event sends him on from anywhere";
    EXPECT_FALSE(lamp->ActiveSelf());
}

TEST_P(Pads, SendOnWhomAStoryOrABlowHasHeldUp) {
    // Both incidents interrupt him after the pad has started to send him on.
    const std::function<void()> incidents[] = {
        [&] {
            player.PlayerBattle().HurtBehaviour(HitType::Hit_Down, 1, 0, {0, 0, 1});
        },
        [] { Man::Story()->StartStory(404); }};
    // Both ways of being sent are tried, by entering and by an event, each with both incidents. On
    // the second way he is not on the pad at all.
    for (const bool isCalled : {false, true})
        for (const auto& happens : incidents) {
            SCOPED_TRACE(isCalled);
            player.SetPosition(isCalled ? Vec3() : Vec3(-5, 0, 0));
            if (isCalled) Man::Event().Send("Stage(2,Active)");
            arena.Step(0.1f);
            EXPECT_FALSE(lamp->ActiveSelf()) << "the level hears of it at once";
            // The message has hidden the lamp. It is lit again to show whether the repeated
            // attempt sends the message a second time.
            lamp->SetActive(true);
            happens();
            EXPECT_TRUE(arena.StepUntil([&] { return IsThere(); }));
            // He has to stay where he was sent: a further try would start from there.
            arena.Step(3);
            EXPECT_TRUE(IsThere());
            EXPECT_TRUE(lamp->ActiveSelf()) << "and only once";
        }
}

TEST_F(LevelScript, APadLetsWhoeverHasLandedGo) {
    Mark(4, {-5, 1, 0});
    Fight::AddSkill(202, "SkillVehicleJump", R"("JumpHeight": 3)", R"("targetType": 1)");
    AddScript(R"json({"class": "CheckpointTriggerDeliverConfigItem", "cpType": "CheckpointTriggerDeliver", "ID": 1,
        "Name": "pad", "trigger": 4, "SkillID": 202, "tran": {"PosZ": 12}})json");
    Man::Checkpoint()->LoadMapCp(1);
    MainPlayer& player = arena.SpawnPlayer();
    // The pad's skill is still in use for a while after he has touched the ground.
    const auto jumps = [&] { return Fight::IsUsing(player, 202); };
    const auto lands = [&] {
        player.SetPosition({-5, 0, 0});
        // Two conditions in turn: first the skill has to begin, then he has to be on the ground
        // beyond z 11, close to the 12 that the pad names.
        return arena.StepUntil(jumps) &&
               arena.StepUntil([&] { return player.Position().z > 11 && player.Position().y < 0.1f; });
    };
    for (const bool isStruck : {false, true}) {
        SCOPED_TRACE(isStruck);
        ASSERT_TRUE(lands());
        // A blow after the landing breaks off the rest of the skill. The pad must not take that
        // for a failed jump and send him again.
        if (isStruck) player.PlayerBattle().HurtBehaviour(HitType::Hit_Down, 1, 0, {0, 0, 1});
        ASSERT_TRUE(arena.StepUntil([&] { return !jumps(); }));
        // 4 s without another jump show that the pad is done with him.
        EXPECT_FALSE(arena.StepUntil(jumps, 4));
    }
}

TEST_F(LevelScript, TriggersFireAtTheirMomentsAsOftenAsTheyMay) {
    Node* door = Mark(4, {-9, 1, 0});
    // The plate fires once when he steps on it, and its message calls the lever by the TriggerId
    // 8.
    Place({5, 0.5f, 0}, [](Node& node) {
        auto& plate = *node.Add<ScriptTrigger>();
        plate.checkType = TriggerCheckType::TriggerEnter;
        plate.SpawnCount = 1;
        plate.SendMessage = {"Trigger(8)"};
    });
    ActiveTrigger* lever = nullptr;
    // The lever does not look for anybody; it waits for the event. It may act three times, 1 s
    // apart, and each time it handles marker 4, the door.
    Place({}, [&](Node& node) {
        lever = node.Add<ActiveTrigger>();
        lever->checkType = TriggerCheckType::ScriptTrigger;
        lever->TriggerId = 8;
        lever->SpawnCount = 3;
        lever->IntervalTime = 1;
        lever->goList = {{.sceneObjId = 4}};
    });
    Place({0, 1, 5}, [](Node& node) {
        node.Add<engine::BoxCollider>()->SetTrigger(true);
        node.SetLayer(static_cast<int>(engine::Layer::ColAll));
        auto& harm = *node.Add<RadiationAreaTrigger>();
        // Just monsters are named, so the player would be spared here. A dose of 100 is more than
        // the 90 health of the wolf below.
        harm.TargetTypes = {RoleType::MONSTER};
        harm.RadiationHP = 100;
    });
    MainPlayer& player = arena.SpawnPlayer();
    // The reference tells whether the wolf is gone, as his corpse may have been removed by the
    // time of the check.
    const base::Ref<Role> wolf = &arena.SpawnMonster({0, 0, 5}, {.hp = 90});
    arena.Step(0.5f);
    EXPECT_TRUE(!wolf || wolf->IsDead());
    EXPECT_TRUE(door->ActiveSelf());
    player.SetPosition({5, 0, 0});
    arena.Step(1.3f);
    EXPECT_FALSE(door->ActiveSelf());
    // 6.3 s would be enough for six actions, so a count of 3 shows that the limit holds.
    arena.Step(5);
    EXPECT_EQ(lever->nNowSpawn, 3);
}

TEST_F(LevelScript, ARadiantAreaKillsAlsoWhoTakesNoPartInTheFight) {
    Place({0, 1, 5}, [](Node& node) {
        node.Add<engine::BoxCollider>()->SetTrigger(true);
        node.SetLayer(static_cast<int>(engine::Layer::ColAll));
        auto& harm = *node.Add<RadiationAreaTrigger>();
        harm.TargetTypes = {RoleType::NPC};
        harm.RadiationHP = 100;
    });
    const int row = arena.AddRoleRow({.row = R"("mRoleType": 2)"});
    // The type 2 in the row makes him an NPC, which the next line makes sure of, as the area asks
    // for that type.
    const base::Ref<Role> guide = Man::Roles()->CreatRole(row, {0, 0, 5}, {}, true);
    ASSERT_EQ(guide->Type(), RoleType::NPC);
    arena.Step(1);
    EXPECT_FALSE(guide) << "nor does it stay as a corpse";
}

TEST_F(LevelScript, AHiddenObjectIsPutBackToo) {
    Node* door = Mark(4, {1, 1, 0});
    // The marker gets a moment at its first place before it is moved; that place is the one to
    // which it has to return.
    arena.Step(0.1f);
    door->SetPosition({5, 1, 0});
    // The object is hidden first, so the second event has to reach one that is no longer active.
    // It has to restore both that and the position.
    for (const char* event : {"MarkObj(4,SetActive,0)", "MarkObj(4,Cleanup)"}) Man::Event().Send(event);
    arena.Step(0.1f);
    EXPECT_TRUE(door->ActiveSelf());
    EXPECT_EQ(door->Position(), Vec3(1, 1, 0));
}

TEST_F(LevelScript, ATriggerKeepsItsPaceHoweverOftenItIsFired) {
    std::vector<TriggerBase*> triggers;
    Place({5, 0.5f, 0}, [&](Node& node) {
        auto& bell = *node.Add<ScriptTrigger>();
        bell.SendMessage = {"Nonsense"};
        // The second trigger sits on a node below the first. Both listen to the same ID, so that
        // one event fires the two kinds.
        triggers = {&bell, Node::Create("lever", &node)->Add<ActiveTrigger>()};
        for (TriggerBase* trigger : triggers) {
            trigger->TriggerId = 8;
            trigger->checkType = TriggerCheckType::ScriptTrigger;
            trigger->IntervalTime = 1;
        }
    });
    // Each trigger is fired three times within its interval of 1 s. If each firing began a series
    // of its own, there would be about three times as many actions.
    for (int firings = 0; firings < 3; ++firings) {
        Man::Event().Send("Trigger(8)");
        arena.Step(0.25f);
    }
    arena.Step(3.5f);
    // 4.25 s have passed since the first event. That makes 4 or 5 actions, depending on whether
    // the first comes at once, and the tolerance allows both.
    for (const TriggerBase* trigger : triggers) EXPECT_NEAR(trigger->nNowSpawn, 4.5f, 0.6f);
}

TEST_F(LevelScript, WhoeverChangesHisBodyInAnAreaHasNotLeftIt) {
    ScriptTrigger* gate = nullptr;
    Place({5, 0.5f, 0}, [&](Node& node) {
        gate = node.Add<ScriptTrigger>();
        gate->checkType = TriggerCheckType::TriggerEnter;
    });
    MainPlayer& player = arena.SpawnPlayer();
    // The 0.3 s give the gate time to notice that he came or left.
    const auto walkTo = [&](float x) {
        player.SetPosition({x, 0, 0});
        arena.Step(0.3f);
    };
    walkTo(5);
    EXPECT_EQ(gate->nNowSpawn, 1);
    // A new body brings new colliders to the same place. To the gate that must not look like
    // leaving and entering.
    for (const int body : {Arena::OtherModel, Arena::Model}) {
        player.ChangeBody(body);
        arena.Step(0.3f);
    }
    for (const int body : {Arena::OtherModel, Arena::Model}) {
        player.ChangeBody(body);
        for (int frames = 0; frames < 3; ++frames) engine::Frame::Step(0.25f); // on a poor phone
    }
    for (const bool isThere : {false, true}) { // the next body comes a frame later
        // For one long frame he has no active body at all, as when the next one is not there yet.
        // This too must not count as a second visit.
        player.GetTrans()->SetActive(isThere);
        engine::Frame::Step(0.25f);
    }
    EXPECT_EQ(gate->nNowSpawn, 1);
    // Now he really leaves, so his return has to count.
    walkTo(0);
    walkTo(5);
    EXPECT_EQ(gate->nNowSpawn, 2);
    // The change and the leaving come together here; patience with a missing body must not hide
    // that he has gone.
    player.ChangeBody(Arena::OtherModel);
    walkTo(0);
    walkTo(5);
    EXPECT_EQ(gate->nNowSpawn, 3);
    // The gate is hidden while he walks away, so it has to forget him when it is switched off.
    gate->GetNode()->SetActive(false);
    walkTo(0);
    gate->GetNode()->SetActive(true);
    walkTo(5);
    EXPECT_EQ(gate->nNowSpawn, 4) << "it could not see him leave";
}

TEST_F(LevelScript, AnNpcDoesAsItIsToldAndAWaveTellsOfItsDeath) {
    arena.SpawnPlayer({6, 0, 0});
    Role& npc = arena.SpawnMonster();
    arena.Step(1);
    for (const NPCControl type :
         {NPCControl::MoveTo, NPCControl::PlayAnimation, NPCControl::WaitForPlayer, NPCControl::RotateTo}) {
        // The same settings serve the four orders: a point to walk to, a clip to play and a
        // direction to turn to.
        NPCControlConfigItemFunc control({type, {{3, 0, 0}}, {"attack"}, {}, {{0, 0, -1}}});
        int ends = 0;
        control.SetRole(&npc);
        // The end has to be told within 2 s and exactly once for each order.
        control.SetOnEnd([&] { ++ends; });
        control.Active();
        arena.Step(2);
        EXPECT_EQ(ends, 1) << static_cast<int>(type);
    }
    EXPECT_NEAR(npc.Position().x, 3, 0.6f);
    // Turning is the last order, so its result is still there: the direction {0, 0, -1} means 180
    // degrees.
    EXPECT_NEAR(npc.RotationEuler().y, 180, 2);

    SpawnMonsterCircleConfigItemFunc wave(
        {.MonsterID = arena.AddRoleRow(), .Center = {0, 0, 10}, .Radius = 3, .Count = {4, 4}});
    int deaths = 0;
    wave.SetOnAllDeath([&] { ++deaths; });
    wave.Active();
    arena.Step(0.1f);
    ASSERT_EQ(wave.GetAllRoles().size(), 4u);
    // The loop runs over a copy, since the wave may drop its members as they die.
    for (const auto& role : std::vector(wave.GetAllRoles())) {
        // The circle has a radius of 3, and 4 leaves some room for where a monster really stands.
        EXPECT_LT((role->Position() - Vec3(0, 0, 10)).Length(), 4);
        role->Die();
    }
    // No time passes after the last death, so the wave has to tell of it at once and not at each
    // of the four deaths.
    EXPECT_EQ(deaths, 1);
}

TEST_F(LevelScript, AMapPlaysItsMusicAlsoWhenItsSceneIsMissing) {
    // Row 12 of the music plays this clip, and the row of the map names 12 as its BgSound.
    arena.assets.Asset<engine::AudioClip>(21)->length = 10;
    AddToTable<MusicPlayConfig>(R"({"data": {"12": {"ID": 12, "loopMusicRes": 21, "loopVolume": 1}}})");
    arena.tables.Add("Scene", "INT INT INT\nMapID SubType BgSound\n2 1 12");
    Man::Scene()->OnCreate();
    Man::Scene()->LoadMap(2);
    ASSERT_TRUE(arena.StepUntil([] { return !Man::Scene()->IsLoading(); }));
    // No scene was added for map 2, so the loading fails, but the map has to be entered with its
    // music.
    EXPECT_NE(Man::Scene()->LoadError(), "");
    EXPECT_EQ(MusicController::Instance().CurrentBG(), 12);
    Man::Scene()->LoadMap(2);
    // No frame has passed since the call, so the music has to end as soon as the change begins.
    EXPECT_EQ(MusicController::Instance().CurrentBG(), 0);
}

TEST_F(LevelScript, TheFogOfAnEventGivesWayToThatOfTheMapAgain) {
    arena.tables.Add("Scene", "INT INT\nMapID SubType\n2 1");
    Man::Scene()->OnCreate();
    Man::Scene()->LoadMap(2);
    ASSERT_TRUE(arena.StepUntil([] { return !Man::Scene()->IsLoading(); }));
    // The four values are compared together, because after the event not just the switch but also
    // the mode and the distances have to be back.
    const auto fog = [] {
        const engine::RenderSettings& now = engine::RenderSettings::Get();
        return std::tuple(now.fog, now.fogMode, now.fogStartDistance, now.fogEndDistance);
    };
    const auto ofTheMap = fog();
    // The map itself has no fog, so the one that follows can come from the event alone.
    EXPECT_FALSE(std::get<0>(ofTheMap));
    Man::Event().Send("FogSetting(1,10,80)");
    arena.Step(0.1f);
    EXPECT_EQ(fog(), std::tuple(true, engine::FogMode::Linear, 10.0f, 80.0f));
    Man::Event().Send("FogSetting(0)");
    arena.Step(0.1f);
    EXPECT_EQ(fog(), ofTheMap);
}

TEST_F(LevelScript, OfTheMapsAskedForDuringAChangeTheLastFollows) {
    arena.tables.Add("Scene", "INT INT\nMapID SubType\n2 1\n3 1\n4 1");
    Man::Scene()->OnCreate();
    // Map 2 is begun at once. 3 is asked for meanwhile and replaced by 4, and 99, which has no
    // row, must not replace anything.
    for (const int map : {2, 3, 4, 99}) Man::Scene()->LoadMap(map);
    std::vector<int> entered;
    ASSERT_TRUE(arena.StepUntil([&] {
        const int map = Man::Scene()->mapInfo.ID;
        // The map of the arena, from which the change starts, is left out, and each map is noted
        // once although it is current for many frames.
        if (map > Arena::MapID && std::ranges::count(entered, map) == 0) entered.push_back(map);
        return !Man::Scene()->IsLoading();
    }));
    EXPECT_EQ(entered, (std::vector{2, 4}));
    EXPECT_EQ(Man::Scene()->Progress(), 1);
}

TEST_F(LevelScript, AWaveAroundThePlayerWaitsForThoseThatItSummons) {
    Node* halfway = Mark(4, {-20, 1, 0});
    Node* door = Mark(5, {-25, 1, 0});
    Place({}, [row = arena.AddRoleRow()](Node& node) {
        auto& wave = *node.Add<MobSpawnTrigger>();
        wave.ID = 12;
        // The second death hides marker 4 and the last one marker 5, so the two markers show how
        // the wave counts.
        wave.DeadedCount = 2;
        wave.DeadedMessage = "MarkObj(4,SetActive,0)";
        wave.AllDeadMessage = {"MarkObj(5,SetActive,0)"};
        MobSpawnData& entry = wave.MobRoles.emplace_back();
        entry.RoleStaticID = row;
        entry.MinCount = entry.MaxCount = 2;
        // There are no points below this node; the entry places its monsters relative to the
        // player instead.
        entry.RoundRole = "0,0,3";
    });
    const MainPlayer& player = arena.SpawnPlayer({10, 0, 0});
    Man::Event().Send("SceneObject(12,Active)");
    ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 2; }, 0.2f));
    // The list is kept because Monsters() leaves out the dead, and the places in it would shift.
    const RoleManager::RoleList wave = Monsters();
    for (const auto& monster : wave) EXPECT_LT(Distance(monster->Position(), player.Position()), 4.5f);
    Role& summoned = arena.SpawnMonster({0, 0, 9});
    // As a partner of a member, the summoned one joins the count: the wave now has three to lose.
    wave[0]->Partner().AddChild(summoned, true);

    // It is the first death of three. The next one reaches the DeadedCount of 2, and the third
    // ends the wave.
    summoned.Die();
    arena.Step(0.1f);
    EXPECT_TRUE(halfway->ActiveSelf());
    wave[0]->Die();
    arena.Step(0.1f);
    EXPECT_FALSE(halfway->ActiveSelf());
    EXPECT_TRUE(door->ActiveSelf());
    wave[1]->Die();
    arena.Step(0.1f);
    EXPECT_FALSE(door->ActiveSelf());

    door->SetActive(true);
    Man::Event().Send("SceneObject(12,Active)");
    ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 2; }, 0.2f));
    // A new round has two members and gets a third by summoning. Then another round begins while
    // the three are alive, which makes five.
    Role& late = arena.SpawnMonster({0, 0, 9});
    Monsters()[0]->Partner().AddChild(late, true);
    const RoleManager::RoleList earlier = Monsters();
    Man::Event().Send("SceneObject(12,Active)");
    ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 5; }, 0.2f));
    for (const auto& monster : earlier) monster->Die();
    // The three of the earlier round are dead, and this is the first of the two new ones. The wave
    // must wait for the other.
    Monsters()[0]->Die();
    arena.Step(0.1f);
    EXPECT_TRUE(door->ActiveSelf()) << "only those of this round count";
    Monsters()[0]->Die();
    arena.Step(0.1f);
    EXPECT_FALSE(door->ActiveSelf());
}

TEST_F(LevelScript, EventsCallAnyOperationOfAWave) {
    AddSpawnTrigger();
    MobSpawnTrigger& wave = *SceneObjectManager::Instance().GetMobSpawnTrigger(12);
    arena.SpawnPlayer({30, 0, 0});
    // Sends an operation by its name, gives it a moment and returns how many the wave has counted
    // since its last reset.
    const auto tell = [&](const char* operation) {
        Man::Event().Send(std::string("SceneObject(12,") + operation + ")");
        arena.Step(0.1f);
        return wave.TotalRoleCount;
    };
    // Three names start the wave in the same way. The reset clears the count but leaves the
    // monsters, so nine are there after three rounds.
    for (const char* operation : {"Active", "OnActive", "OnSpawn"}) {
        EXPECT_EQ(tell(operation), 3) << operation;
        EXPECT_EQ(tell("OnReset"), 0);
    }
    EXPECT_EQ(Monsters().size(), 9u);
    // Now the monsters come after half a second. They are counted at once, though none is there
    // yet.
    wave.MobRoles[0].MinTime = wave.MobRoles[0].MaxTime = 0.5f;
    EXPECT_EQ(tell("OnSpawn"), 3);
    // The three who are on their way are called off before their half second is over. Then the
    // wave is locked, and a further start brings nobody.
    tell("OnRelease");
    tell("SetCanUse,0");
    tell("OnSpawn");
    arena.Step(1);
    EXPECT_EQ(Monsters().size(), 9u) << "those who were coming stay away";
}

TEST_F(LevelScript, AWaveCountsEverybodyWhoIsGoneForGood) {
    // The rule lets the body stay as a ragdoll, so one who has died is still there to be raised.
    AddToTable<DieRuleConfig>(R"({"dataList": [{"id": 5, "allowRagdoll": true}]})");
    AddSpawnTrigger(arena.AddRoleRow({.row = R"("DieRule": 5)"}));
    int victories = 0;
    Man::Event().Register(EventDefine::MapCopy, [&](EventDefine, const base::VariantList&) { ++victories; });
    arena.SpawnPlayer({30, 0, 0});
    Man::Event().Send("SceneObject(12,Active)");
    ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 3; }, 2));
    const RoleManager::RoleList wave = Monsters();
    wave[0]->Die();
    // A short wait leaves him dead for some frames, but not gone, before he is raised.
    arena.Step(0.2f);
    wave[0]->Resurrection();
    wave[1]->Die();
    // The three go in different ways: one dies and is raised, one dies, one perishes. The last two
    // count and the first must not.
    wave[2]->Perish();
    arena.Step(0.5f);
    EXPECT_EQ(victories, 0) << "one of them was raised";
    ASSERT_TRUE(wave[0]);
    const Vec3 place = wave[0]->Position();
    // He has to be fully alive again, able to walk more than 1 in 0.4 s, and not just missing from
    // the dead.
    wave[0]->AI().MoveToPoint(place + Vec3{3, 0, 0});
    arena.Step(0.4f);
    EXPECT_GT(base::Distance(wave[0]->Position(), place), 1);
    // His second death is the one that counts, and it ends the wave.
    wave[0]->Die();
    arena.Step(0.5f);
    EXPECT_EQ(victories, 1);
}

TEST_F(LevelScript, AWaveThatIsStartedTwiceAtOnceEndsWithItsLastMonster) {
    AddSpawnTrigger();
    MobSpawnData& entry = SceneObjectManager::Instance().GetMobSpawnTrigger(12)->MobRoles[0];
    // With a delay of 0.5 s and the starts 0.3 s apart, the second start comes before the monsters
    // of the first.
    entry.MinTime = entry.MaxTime = 0.5f;
    int victories = 0;
    Man::Event().Register(EventDefine::MapCopy, [&](EventDefine, const base::VariantList&) { ++victories; });
    arena.SpawnPlayer({30, 0, 0});
    for (int starts = 0; starts < 2; ++starts) {
        Man::Event().Send("SceneObject(12,Active)");
        arena.Step(0.3f);
    }
    arena.Step(1);
    ASSERT_EQ(Monsters().size(), 6u);
    // One is killed at a time, and before each death the wave must not be over yet. So the single
    // message has to come with the sixth.
    while (!Monsters().empty()) {
        EXPECT_EQ(victories, 0);
        Monsters()[0]->Die();
        arena.Step(0.1f);
    }
    EXPECT_EQ(victories, 1);
}

TEST_F(LevelScript, AWaveDoesNotWaitForRidersWhoAreGoneWithTheWillOfTheirFliers) {
    const int rider = arena.AddRoleRow({.hp = 50});
    // Each flier brings a rider from the row of qishouID, so three fliers make six monsters.
    Fight::AddScript<AIConfigX>(7, "AIFlyMonster", R"("flyidleAction": "run", "qishouID": )" + std::to_string(rider));
    AddSpawnTrigger(arena.AddRoleRow({.row = R"("AIRule": 7)"}));
    int victories = 0;
    Man::Event().Register(EventDefine::MapCopy, [&](EventDefine, const base::VariantList&) { ++victories; });
    arena.SpawnPlayer({30, 0, 0});
    Man::Event().Send("SceneObject(12,Active)");
    ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 6; }, 2));
    // Stopping the AI of a flier makes his rider disappear, perhaps one further on in this list,
    // hence the check for null.
    for (const auto& monster : Monsters())
        if (monster && monster->StaticID() != rider) monster->AI().Stop();
    arena.Step(0.1f);
    EXPECT_EQ(Monsters().size(), 3u);
    // The riders went without dying. The deaths of the three fliers have to be enough to end the
    // wave.
    for (const auto& monster : Monsters()) monster->Die();
    arena.Step(0.5f);
    EXPECT_EQ(victories, 1);
}

TEST_F(LevelScript, NobodyDiesWhenTheVictoryClearsTheMap) {
    Fight::AddScript<AIConfigX>(7, "AIFlyMonster",
                                R"("flyidleAction": "run", "qishouID": )" + std::to_string(arena.AddRoleRow()));
    AddSpawnTrigger(arena.AddRoleRow({.row = R"("AIRule": 7)"}));
    MobSpawnTrigger& wave = *SceneObjectManager::Instance().GetMobSpawnTrigger(12);
    // A single death would send the message, so even one removal that was taken for a death would
    // show.
    wave.DeadedCount = 1;
    wave.DeadedMessage = "MapCopy(2)";
    int messages = 0;
    Man::Event().Register(EventDefine::MapCopy, [&](EventDefine, const base::VariantList&) { ++messages; });
    arena.SpawnPlayer({30, 0, 0});
    Man::Event().Send("SceneObject(12,Active)");
    ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 6; }, 2));
    // Everybody is removed at once, among them riders and fliers who depend on each other.
    Man::Roles()->ClearRole();
    arena.Step(0.1f);
    EXPECT_TRUE(Monsters().empty());
    EXPECT_EQ(messages, 0);
}

TEST_F(LevelScript, WhoeverHasNoModelComesInThePlaceholder) {
    // The placeholder itself comes with a delay, and the monster's own model 404 was not added.
    arena.AddModel(RoleBody::DEFAULT_BODY, TestAssets::Soon);
    const base::Ref<Role> monster =
        Man::Roles()->CreatRole(arena.AddRoleRow({.row = R"("mModel": 404)"}), {0, 0, 5}, {}, true);
    EXPECT_TRUE(arena.StepUntil([&] { return monster->IsTargetAvailable(); }, 5));
}

TEST_F(LevelScript, WhoeverIsKilledBeforeHisModelComesIsGone) {
    // This model comes when the test delivers it, so the monster dies for certain without a body.
    arena.AddModel(9077, TestAssets::Late);
    AddToTable<DieRuleConfig>(R"({"dataList": [{"id": 5, "allowEffect": true}]})");
    const base::Ref<Role> monster =
        Man::Roles()->CreatRole(arena.AddRoleRow({.row = R"("mModel": 9077, "DieRule": 5)"}), {0, 0, 5}, {}, true);
    arena.Step(0.1f);
    monster->Die();
    // The model arrives after the death. The role must not stay on because of it.
    arena.assets.Deliver(9077);
    arena.Step(3);
    EXPECT_FALSE(monster);
}

TEST_F(LevelScript, ADeadBystanderIsGone) {
    const base::Ref<Role> npc = Man::Roles()->CreatRole(arena.AddRoleRow({.row = R"("mRoleType": 2)"}), true);
    ASSERT_TRUE(npc);
    // The event names its victims by the text of their cluster, so he has to carry the number that
    // this text turns into.
    npc->Data().ClusterID = RoleManager::StringToClusterID("crowd");
    Man::Event().Send("DeleteRole(crowd)");
    arena.Step(0.1f);
    EXPECT_FALSE(npc);
}

TEST_F(LevelScript, WhoeverWakesInAStoryIsInItUntilItsEnd) {
    arena.SpawnPlayer();
    arena.AddModel(9077, TestAssets::Soon);
    Man::Story()->StartStory(404);
    // Both come after the story has begun. The first has his body quickly, the other wakes later,
    // and both have to be kept out of fights.
    const Role& npc = *Man::Roles()->CreatRole(arena.AddRoleRow({.row = R"("mRoleType": 2)"}), true);
    const Role& late = *Man::Roles()->CreatRole(arena.AddRoleRow({.row = R"("mModel": 9077, "BornBaTi": true)"}), true);
    arena.Step(0.5f);
    for (const Role* role : {&npc, &late}) EXPECT_TRUE(role->GetStateValue(RoleStateValue::IgnorFight));
    ASSERT_TRUE(arena.StepUntil([] { return !Man::Story()->IsRuning(); }));
    arena.Step(3);
    // What the story has set must be taken back exactly once, so that no counter stays.
    EXPECT_EQ(SetCounters(npc), "");
    // This one is from his own row, through BornBaTi, and the end of the story must leave it to
    // him.
    EXPECT_EQ(SetCounters(late), "BaTi");
}

TEST_F(LevelScript, AnEventEndsAllWaves) {
    Place({}, [row = arena.AddRoleRow()](Node& node) {
        auto& wave = *node.Add<MobSpawnTrigger>();
        wave.ID = 12;
        // One monster comes at once and one after a second, so at 0.5 s the wave is half done.
        for (const float delay : {0.0f, 1.0f}) {
            MobSpawnData& entry = wave.MobRoles.emplace_back();
            entry.RoleStaticID = row;
            entry.MinCount = entry.MaxCount = 1;
            entry.RoundRole = "0,0,3";
            entry.MinTime = entry.MaxTime = delay;
        }
    });
    arena.SpawnPlayer({10, 0, 0});
    Man::Event().Send("SceneObject(12,Active)");
    arena.Step(0.5f);
    // The second monster is still to come and has to stay away. The wave also refuses the start
    // that follows, so the count stays at 1.
    Man::Event().Send("StopCreatRole");
    arena.Step(2);
    Man::Event().Send("SceneObject(12,Active)");
    arena.Step(2);
    EXPECT_EQ(Monsters().size(), 1u) << "the first one stays";
}

TEST_F(LevelScript, AWaveToWhichChanceSendsNobodyIsOver) {
    // An entry of a wave and what is expected: isKnown tells whether its role has a row, and
    // isOver whether the wave may end when nobody has come.
    struct Case {
        int minCount, maxCount;
        bool isRandom;
        bool isKnown, isOver;
    };
    const int row = arena.AddRoleRow();
    // In the first two cases chance may send nobody, and then the wave is over. In the third
    // nobody is wanted and in the fourth the role is unknown; neither counts as a wave that has
    // been won.
    for (const Case& wave : {Case{0, 1, false, true, true},
                             {1, 1, true, true, true},
                             {0, 0, false, true, false},
                             {0, 1, false, false, false}}) {
        SCOPED_TRACE(testing::Message() << wave.minCount << ' ' << wave.maxCount << ' ' << wave.isRandom);
        Node* door = Mark(4, {-25, 1, 0});
        Node* place = Place({}, [&](Node& node) {
            Node::Create("point", &node);
            auto& trigger = *node.Add<MobSpawnTrigger>();
            trigger.ID = 12;
            trigger.AllDeadMessage = {"MarkObj(4,SetActive,0)"};
            MobSpawnData& entry = trigger.MobRoles.emplace_back();
            entry.RoleStaticID = wave.isKnown ? row : 5;
            entry.MinCount = wave.minCount;
            entry.MaxCount = wave.maxCount;
            entry.IsRandom = wave.isRandom;
        });
        // With one in two, 20 tries without an empty wave happen about once in a million runs. In
        // the last two cases the door stays and all 20 tries are made.
        for (int tries = 0; tries < 20 && door->ActiveSelf(); ++tries) { // one in two comes where each is drawn
            Man::Event().Send("SceneObject(12,Active)");
            arena.Step(0.1f);
            const bool isOver = !door->ActiveSelf();
            EXPECT_EQ(isOver, wave.isOver && Monsters().empty());
            // They are removed before the next try, so that an empty list again means that nobody
            // has come.
            for (const auto& monster : Monsters()) monster->Destroy();
        }
        // The next case uses the IDs 4 and 12 again, so the old nodes have to be gone at once.
        for (Node* node : {door, place}) engine::DestroyNow(node);
    }
}

TEST_F(LevelScript, AnAreaIsDoneWithTheWavesThatItHasPicked) {
    Node* door = Mark(4, {-9, 1, 0});
    Node* area = Place({0, 0, 10}, [row = arena.AddRoleRow()](Node& node) {
        for (const int id : {11, 12, 13}) {
            Node* place = Node::Create("wave", &node);
            Node::Create("point", place);
            auto& wave = *place->Add<MobSpawnTrigger>();
            wave.ID = id;
            // The entry keeps its default counts, with which a single monster comes.
            wave.MobRoles.emplace_back().RoleStaticID = row;
        }
        auto& group = *node.Add<MobTriggerArea>();
        // Of the three waves below it, the area picks exactly two.
        group.minCount = group.maxCount = 2;
        group.AreaAllDeadMessage = {"MarkObj(4,SetActive,0)"};
    });
    std::vector<MobSpawnTrigger*> picked = area->AllBelow<MobSpawnTrigger>();
    // The area has set its handler on the waves that it picked, and that is how they are told from
    // the third.
    std::erase_if(picked, [](const MobSpawnTrigger* wave) { return !wave->OnAllDead; });
    ASSERT_EQ(picked.size(), 2u);
    // The second round shows that the area begins to count anew after it has sent its message.
    for (int rounds = 0; rounds < 2; ++rounds) {
        door->SetActive(true);
        // The first wave is beaten twice before the other. Two victories of the same wave must not
        // pass for two waves.
        for (MobSpawnTrigger* wave : {picked[0], picked[0], picked[1]}) { // the first one comes again
            EXPECT_TRUE(door->ActiveSelf());
            wave->Active();
            ASSERT_TRUE(arena.StepUntil([] { return Monsters().size() == 1; }, 0.2f));
            Monsters()[0]->Die();
            arena.Step(0.1f);
        }
        EXPECT_FALSE(door->ActiveSelf());
    }
}

TEST_F(LevelScript, AChainOfBubblesSendsItsMessageUnlessTheMapIsLeft) {
    Node* door = Mark(4, {-9, 1, 0});
    AddToTable<ChatStoryConfig>(R"json({"dataList": [
        {"id": 1, "sRoleStaticIDs": "-1", "fNextIDTime": 1, "sNextIDs": "2", "message": "NULL"},
        {"id": 2, "sRoleStaticIDs": "-1", "fNextIDTime": 1, "sNextIDs": "-1", "message": "MarkObj(4,SetActive,0)"}]})json");
    Man::Event().Send("Chatbubble_TXT_Delay(1,0)");
    // Each bubble lasts 1 s and the message belongs to the second, so it is due at 2 s: not yet at
    // 1.8 s, but done by 2.3 s.
    arena.Step(1.8f);
    EXPECT_TRUE(door->ActiveSelf());
    arena.Step(0.5f);
    EXPECT_FALSE(door->ActiveSelf());

    door->SetActive(true);
    Man::Event().Send("Chatbubble_TXT_Delay(1,0)");
    // After 1.5 s the second bubble is showing. The map is left at that moment, and the half
    // second that was missing must not bring the message in the next one.
    arena.Step(1.5f);
    arena.LeaveMap();
    arena.EnterMap();
    arena.Step(2);
    EXPECT_TRUE(door->ActiveSelf());
}
