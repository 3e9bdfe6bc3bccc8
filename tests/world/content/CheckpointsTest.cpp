/*
 * Loads level checkpoints of many kinds from short JSON rows into a LevelFight and checks what
 * they do to the player, other roles, scene objects, camera and effects. A test calls Load with a
 * kind and a row, starts it with Tell or by walking into the trigger, lets time pass with Step and
 * looks at the result. The rows refer by number to the scene objects, roles and sounds that the
 * fixture sets up. Signalled reports the message put at `$` and forgets it when asked, so a second
 * call sees only newer ones. The last suites run whole lists of kinds, to start them by key or to
 * cut them short and look for leftovers.
 */
#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/device/Input.h"
#include "engine/physics/Collider.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageWorld.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "support/game/LevelFight.h"
#include "support/game/LocalTables.h"
#include "support/game/TestMedia.h"
#include "support/game/TestScene.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/level/CheckpointManager.h"
#include "world/level/LevelRunner.h"
#include "world/level/MarkSceneObject.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/Player.h"
#include "world/roles/Role.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenePointConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using base::Vec3;
using enum RoleStateValue;

namespace {

// The rows below write these as plain numbers, so a change here must be made there too: in Carry,
// `"enterWall": 2` is the Fence and `"enterTrigger": 4` the Trigger.
constexpr int Platform = 1, Fence = 2, Gate = 3, Trigger = 4;
// Also repeated as plain numbers in the rows, for example as `"npcID": 50` or `"MonsterID": 109`.
constexpr int Imp = 50, Boss = 109; // rows of the role table

// Like most rows here this is a list of fields without the outer braces, which lets MergeFields
// replace single ones. `areaId` 60 is the magic script that the fixture adds.
const std::string Explosion = R"("exploedPoint": [0, 0, 3], "areaRadius": 2, "pointNum": 3, "hitRadius": 0.2,
    "waringEffectId": 9101, "bloodEffectId": 9101, "areaId": 60, "delayTime": 2, "HarmValue": 0.01)";
const std::string Furnace = R"("sceneObjId": 1, "ownerID": 50, "TotalTime": 2.1, "hurtPoint": {"harm": 10})";
const std::string Carry = R"("plate": 1, "enterWall": 2, "exitWall": 3, "enterTrigger": 4, "move": 7, "camera": 7)";
const std::string Elevator = R"("dianti": 1, "walls": [2], "spawnTime": 2, "pointID": 7, "npcID": 50,
    "doneActive": {"actives": [{"messages": [$]}]})";
const std::string Carrier = R"("Huoche": 1, "HuochePoint": 7, "InTime": 1, "OutTime": 1, "DownClip": "down",
    "DownMsg": [$], "CMsg": [$])";
// A complete object, unlike its neighbours, because it becomes an element of the `points` array.
const std::string Spot = R"({"warningTime": 0.5, "effectHurt": {"effect": {"ID": 9101}}})";
// Put together while the program starts, so Spot has to be defined above it. The second wave asks
// for nine points although there are three, which is the case that
// EachWaveFiresNoMorePointsThanThereAre checks.
const std::string Waves = R"("points": [)" + Spot + "," + Spot + "," + Spot + R"(],
    "timeline": [{"time": 1, "maxCount": 2}, {"time": 3, "maxCount": 9}])";
const std::string Flame = R"("activeData": {"effect": {"ID": 9101}})";
const std::string Entrance = R"("playerStartPosition": [3, 0, 3], "onPlane": 1, "bossRelativePosition": [0, 0, 5],
    "plane": {"animationID": 1, "clipName": "down"}, "bossClipName": "attack", "activeFunc": {"actives": [{"delay": 2}]})";
const std::string Break = R"("posuiZoomDeltaTime": 1, "intervalTime": 3, "posuiActive": {"actives": [{}]},
    "fuyuanActive": {"actives": [{"messages": [$]}]})";
// One stretch of 2 s over 10 m with two circles of monsters: a pair and a single one, three in
// all. The signal is due when all three are dead.
const std::string Raft = R"("PlaneID": 1, "NpcData": {"MonsterID": 109, "Trans": [{"Pos": [2, 0, 2]}]},
    "spawnMonsters": [{"duration": 2, "movePoint": [10, 0, 0], "allDeath": $, "spawnMonsters": [
        {"IntervalTime": [0.5, 0.5], "SpawnData": {"MonsterID": 50, "Radius": 3, "Count": [2, 2]}},
        {"IntervalTime": [1, 1], "SpawnData": {"MonsterID": 50, "Radius": 3, "Count": [1, 1]}}]}])";
// Needs its own raw string delimiter, since the text in `"Stage(1,Active2,1)"` contains a closing
// parenthesis followed by a quote, which would end a plain raw string. That message also links the
// parts: when the first is done it starts the part with index 1.
const std::string Guide = R"json("parts": [
    {"controlType": 2, "doneActive": {"actives": [{"messages": ["Stage(1,Active2,1)"]}]}},
    {"controlType": 0, "moveto": {"moveto": [6, 0, 6]}, "doneActive": {"actives": [{"messages": [$]}]}}])json";

// The kinds that any map has.
const std::string GateStep = R"({"delay": 0.5, "actives": [{"ID": 2}], "moves": [{"ID": 1, "pathID": 7}], "camera": 7,
    "effects": [{"ID": 9101}], "sounds": [{"ID": 17, "loop": true}], "anims": [{"animationID": 3, "clipName": "down"}],
    "messages": [$]})";
const std::string Gateway = R"("trigger": 4, "control": true, "doneActive": {"actives": [)" + GateStep + "]}";
const std::string Frames = R"("timeline": {"frames": [{"timePoint": 0.9, "messages": [$]}]})";
// Differs from Frames only by the total time, for the kind that repeats its timeline.
const std::string Rounds = R"("timeline": {"totalTime": 1, "frames": [{"timePoint": 0.9, "messages": [$]}]})";
const std::string Pad = R"("trigger": 4, "SkillID": 201, "messages": [$])";
const std::string Fire = R"("activeData": {"objID": 4, "interval": 0.5, "hurtPoint": {"harm": 10}, "hurtGroup": 1})";

class CheckpointsTest : public testing::Test, protected LevelFight {
protected:
    // Builds the small scene that the rows refer to. Derived suites pass `isOnHill` on to
    // LevelFight; the test places then go through OnGround to fit the terrain.
    explicit CheckpointsTest(bool isOnHill = false) : LevelFight(isOnHill) {
        AddRoleRow({}, Imp);
        AddRoleRow({}, Boss);
        AddScript<MagicObjectConfig>(
            60, "MagicArea",
            R"("useRadius": true, "radiusuCorrect": 5, "checkTimes": 1, "areaTime": 0.2, "lifeTime": 0.3)");
        auto* clip = engine::NewAsset<engine::AnimationClip>();
        clip->SetName("down");
        engine::Node* platform = engine::Node::Create("platform");
        platform->Add<engine::Animation>()->clips = {clip};
        // Has to remain the first child of the platform, because the furnace test reaches it by
        // Child(0).
        engine::Node::Create("flame", platform)->SetPosition({0, 0, -3});
        auto* marked = platform->Add<MarkSceneObject>();
        // The number has to be set before the object is registered, as the rows name it by that
        // number.
        marked->ID = Platform;
        Man::Checkpoint()->RegisterObject(*marked);
        Mark(Fence);
        Mark(Gate);
        // Stands where WalkIn puts the player, at z = 5, and is a trigger so that he can enter it
        // without being pushed out.
        Mark(Trigger, OnGround({0, 1, 5})).GetNode()->Add<engine::BoxCollider>()->SetTrigger(true);
        AddTestSound(assets, 17);
    }
    // Adds a check to each test of this fixture: it fails if errors are still recorded at its end,
    // even when its own expectations hold.
    ~CheckpointsTest() override { EXPECT_EQ(TakeErrors(), std::vector<std::string>()); }

    Role& Spawn(int row, Vec3 place) { return *Man::Roles()->CreatRole(row, OnGround(place), {}, true); }
    // Riding means hanging below the platform in the scene tree, at any depth. A rider on a mount
    // that rides therefore counts too.
    static bool Rides(const Role& role) { return role.GetTrans()->IsBelow(&Marked(Platform)); }
    static int Effects() { return Man::Effect()->LiveCount(); }
    // Sets the player into the trigger in one jump; the step afterwards gives physics and
    // checkpoint the time to notice him.
    void WalkIn() {
        Caster().SetPosition(OnGround({0, 0, 5}));
        Step(0.1f);
    }
};

} // namespace

// Three points with two effects each make the six. Each hit takes 0.01 of the full health, so
// three take 3 * HP / 100.
TEST_F(CheckpointsTest, AnExplosionThrowsItsAreasRoundAfterRound) {
    Load("CheckpointExplosion", Explosion);
    Tell("Active");
    EXPECT_EQ(Effects(), 6);
    Step(1.5f);
    EXPECT_EQ(HitsOn(caster), 3);
    EXPECT_NEAR(HarmOn(caster), 3 * HP / 100, 150);
    // Brings the time to 2.04 s, just past the delay of 2 s, so the second round has been thrown
    // when the stop comes. Its three hits must still land, six in all.
    Step(0.54f);
    Tell("Disactive");
    Step(5);
    EXPECT_EQ(HitsOn(caster), 6) << "the second round was in the air";
}

TEST_F(CheckpointsTest, AnExplosionMakesDoWithThePointsThatFit) {
    const base::LogRecorder log;
    // A hit radius of 3 does not fit several times into an area of radius 2. One point remains,
    // with its two effects, and the shortage is logged once.
    Load("CheckpointExplosion", MergeFields(Explosion, R"("hitRadius": 3)"));
    Tell("Active");
    EXPECT_EQ(Effects(), 2);
    EXPECT_EQ(std::ranges::count(log.Texts(base::LogType::Warning), "伤害区域半径过大，或者爆炸点个数过多！"), 1);
}

TEST_F(CheckpointsTest, AFurnaceBurnsForItsTime) {
    // The row names role 50 as owner, so one has to exist; it stands 20 m away to keep out of the
    // fight.
    Spawn(Imp, {20, 0, 0});
    Load("CheckPointFurnace", Furnace);
    const engine::Node& flame = *Marked(Platform).Child(0);
    EXPECT_FALSE(flame.ActiveSelf());
    Tell("StartFurnace");
    EXPECT_TRUE(flame.ActiveSelf());
    Step(4);
    EXPECT_EQ(HitsOn(caster), 4);
    EXPECT_FALSE(flame.ActiveSelf());
}

TEST_F(CheckpointsTest, ALaserSpinsUpRoundAndDown) {
    Load("CheckpointRotatingLaser", R"("sceneObjId": 1, "startTime": 2, "loopTime": 1, "endTime": 2, "rotSpeed": 4)");
    // Returns the angle turned in a single step. That step is itself part of the time, so the
    // waits of successive calls add up with one step extra for each.
    const auto speedAfter = [&](float seconds) {
        Step(seconds);
        const base::Quat before = Marked(Platform).Rotation();
        Step();
        return Angle(before * Vec3::Forward, Marked(Platform).Forward());
    };
    EXPECT_NEAR(speedAfter(0.1f), 0, 0.1f);
    Tell("StartLaser");
    // The laser begins at half of `rotSpeed`, reaches the full 4 during the loop between 2 and 3
    // s, and falls back to half when the end phase starts. The sample shortly after 3 s lies a
    // little below 2, and after 6 s it stands still.
    EXPECT_NEAR(speedAfter(0), 2, 0.1f);
    EXPECT_NEAR(speedAfter(2.5f), 4, 0.1f);
    EXPECT_NEAR(speedAfter(0.6f), 1.85f, 0.2f);
    EXPECT_NEAR(speedAfter(3), 0, 0.1f);
}

TEST_F(CheckpointsTest, APlateHoldsThePlayerUntilItAndTheCameraHaveArrived) {
    Load("CheckpointCementCarry", Carry);
    // Loading alone already hides the walls; they come up when the player steps on the plate.
    EXPECT_FALSE(Marked(Fence).ActiveSelf());
    WalkIn();
    EXPECT_TRUE(Rides(Caster()) && Caster().GetStateValue(Not_Targetable));
    EXPECT_TRUE(Marked(Fence).ActiveSelf() && Marked(Gate).ActiveSelf());
    Step(2.5f);
    EXPECT_NEAR(Caster().Position().x, 10, 0.3f);
    // On arrival three things must be undone together: his place below the plate, his protection
    // from being targeted, and the wall at the exit.
    EXPECT_FALSE(Rides(Caster()) || Caster().GetStateValue(Not_Targetable) || Marked(Gate).ActiveSelf());
    WalkIn();
    EXPECT_FALSE(Rides(Caster())) << "once only";
}

TEST_F(CheckpointsTest, TheAutomaticFightWaitsWhileTheLevelHoldsThePlayer) {
    Client::StageManager::Instance().ChangeStage(Client::STAGE_WORLD, true);
    Client::MainPlayerCommand& command = Client::Command();
    const auto fights = [&] { return static_cast<MainPlayer&>(Caster()).IsAutoGaming(); };
    Load("CheckpointCementCarry", Carry);
    command.SetAutoCombat(Client::AUTO_COMBAT_LOCAL);
    WalkIn();
    EXPECT_FALSE(fights());
    // A story during the ride is a second reason to wait. Its end must not hand the player back to
    // the automatic fight while the plate still holds him.
    Man::Story()->StartStory(404);
    Step(0.1f);
    EXPECT_FALSE(fights()) << "the level holds him longer than the story";
    Step(2.5f);
    EXPECT_TRUE(fights());
    Unload();
    EXPECT_TRUE(fights());

    // Two holders overlap. `lock` is held twice and released twice, which must not use up the hold
    // of `another`: the fight resumes only when that one lets go as well.
    PlayerLock lock, another;
    for (PlayerLock* each : {&lock, &another, &lock}) each->Hold();
    for (PlayerLock* each : {&lock, &lock}) each->Release();
    EXPECT_FALSE(fights());
    another.Release();
    EXPECT_TRUE(fights());

    Man::Checkpoint()->LoadMapCp(MapID);
    WalkIn();
    EXPECT_FALSE(fights());
    // Unloading in the middle of the ride has to give back the hold of the checkpoint, or the
    // automatic fight would stay blocked for good.
    Unload(); // under him
    EXPECT_TRUE(fights());
    lock.Hold();
    command.StopAutoCombat();
    // Releasing the last hold restores the fight only if it is still switched on; here it was
    // switched off during the hold.
    lock.Release();
    EXPECT_FALSE(fights()) << "he has switched it off meanwhile";
}

TEST_F(CheckpointsTest, APlateWithoutItsPathsHoldsNobody) {
    // Path number 0 stands for no path here. Nothing would ever arrive to release the player, so
    // he must not be taken in the first place.
    Load("CheckpointCementCarry", MergeFields(Carry, R"("move": 0, "camera": 0)"));
    WalkIn();
    EXPECT_FALSE(Rides(Caster()) || Caster().GetStateValue(Not_Targetable) || Marked(Gate).ActiveSelf());
}

TEST_F(CheckpointsTest, AnElevatorTakesThePlayerAndItsCompanion) {
    // A dead role of the same row, so the search for `npcID` 50 has to pass over it and find the
    // living companion.
    Spawn(Imp, {0, 0, 3}).Die();
    const Role& companion = Spawn(Imp, {0, 0, 2});
    Load("CheckpointDianti", Elevator);
    Tell("Active");
    Step(1);
    EXPECT_TRUE(Marked(Fence).ActiveSelf());
    // The ride lasts 2 s and covers 10 m, so half of the way is done after 1 s.
    EXPECT_NEAR(companion.Position().x, 5, 0.3f);
    Step(1.2f);
    EXPECT_NEAR(Caster().Position().x, 10, 0.3f);
    EXPECT_NEAR(Caster().Position().y, 0, 0.1f) << "also without a deck below his feet";
    EXPECT_FALSE(Rides(Caster()) || Rides(companion) || Marked(Fence).ActiveSelf());
    EXPECT_TRUE(Signalled());
}

TEST_F(CheckpointsTest, AnElevatorLeavesThePlayerUpstairs) {
    AddToTable<ScenePointConfig>(R"({"data": {"8": {"ID": 8, "Points": [{}, {"Position": [0, 9, 0]}]}}})");
    Load("CheckpointDianti", base::Replace(Elevator, R"("pointID": 7)", R"("pointID": 8)"));
    Tell("Active");
    // One second more than the ride: he must still be up at 9 m after he was let go, and not have
    // dropped back.
    Step(3);
    EXPECT_FALSE(Rides(Caster()));
    EXPECT_NEAR(Caster().Position().y, 9, 0.3f);
}

namespace {

/// With a deck of 6 m in the square. A short film sends the player far over its edge.
class AfterAFilm : public CheckpointsTest {
protected:
    AfterAFilm() {
        AddToTable<StoryConfig>(R"({"StoryIdList": [
            {"id": 700, "storyType": 4, "storyTime": 0.1, "roleCtrlType": 2, "vPos": {"_z": -15}}]})");
        engine::Node* deck = engine::Node::Create("deck", &Marked(Platform));
        deck->SetLayer(static_cast<int>(engine::Layer::Ground));
        // Centred on the platform, so its edges lie 3 m from the middle; the 3.8 used below is a
        // start just beside it.
        deck->Add<engine::BoxCollider>()->SetSize({6, 0.2f, 6});
    }
    // Returns when the film is over, with the player on his way to z = -15. What the tests look at
    // is whether the platform stops that walk or lets it go on.
    void SetOutFrom(float z) {
        Caster().SetPosition({0, 0, z});
        Step(0.1f);
        Man::Story()->StartStory(700);
        EXPECT_TRUE(StepUntil([] { return !StoryManager::IsTelling(); }));
    }
};

} // namespace

TEST_F(AfterAFilm, ThePlayerStaysOnAnElevatorOnceHeStandsOnIt) {
    AddToTable<ScenePointConfig>(R"({"data": {"8": {"ID": 8, "Points": [{}, {"Position": [0, 9, 0]}]}}})");
    // Stretches the ride to 9 s, long enough for the player to have walked off the deck if nothing
    // held him.
    Load("CheckpointDianti", base::Replace(base::Replace(Elevator, R"("pointID": 7)", R"("pointID": 8)"),
                                           R"("spawnTime": 2)", R"("spawnTime": 9)"));
    for (const float z : {0.0f, 3.8f}) { // there already, and a step before it
        SCOPED_TRACE(z);
        SetOutFrom(z);
        Tell("Active");
        Step(9.5f);
        // 3 m from the middle to the edge and a little tolerance: he may stand anywhere on the
        // deck, but must have come up with it.
        EXPECT_TRUE(IsNear(Caster().Position(), {0, 9, 0}, 3.2f));
        EXPECT_TRUE(Caster().Behavior().IsState<Idle>());
    }
}

TEST_F(AfterAFilm, ThePlayerGetsOffARaftThatHasArrived) {
    Load("CheckpointTriggerRongyanOne", R"("PlaneID": 1, "spawnMonsters": [
        {"duration": 1, "movePoint": [3, 0, 0]}, {"duration": 1, "movePoint": [0, 0, 0]}])");
    Tell("Active");
    Step(1.5f);
    ASSERT_TRUE(Rides(Caster()));
    // The first stretch took 1 s, so the raft lies still, waiting for the next one. In that state
    // it must let him walk away, whereas the moving elevator above keeps him.
    SetOutFrom(0);
    Step(5);
    EXPECT_NEAR(Caster().Position().z, -15, 0.5f);

    Tell("Active2(1)"); // it goes on, and he from there, after a film that is over at once
    Step(1.5f);
    Caster().SetPosition(Marked(Platform).Position());
    Step(0.1f);
    Man::Story()->StartStory(700);
    // Ends the film right after its start, so the walk to z = -15 begins without any time spent in
    // the story.
    Man::Story()->EndStory();
    Step(5);
    EXPECT_NEAR(Caster().Position().z, -15, 0.5f);
}

TEST_F(CheckpointsTest, AMountTakesItsRiderAlong) {
    const engine::Node* roles = Caster().GetTrans()->Parent();
    Load("CheckpointDianti", Elevator);
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        Role& mount = Spawn(Boss, {0, 0, 1});
        Step(1);
        // The player now hangs on the mount, and the elevator has to move him through it, without
        // tearing the two apart.
        mount.Body().AttachRole(Caster(), CHILD_EFFECT_POINT::TOP, {}, {});
        Tell("Active");
        Step(0.5f);
        EXPECT_TRUE(Rides(mount));
        // When the mount dies on the way, its rider still has to arrive with the platform and end
        // up below the common parent of the roles, neither on the corpse nor on the platform.
        if (dies) mount.Die();
        Step(4);
        EXPECT_NEAR(Caster().Position().x, 10, 1);
        EXPECT_FALSE(Rides(Caster()));
        if (dies) {
            EXPECT_EQ(Caster().GetTrans()->Parent(), roles);
        } else {
            EXPECT_NEAR(mount.Position().x, 10, 1);
            EXPECT_TRUE(Caster().GetTrans()->IsBelow(mount.GetTrans()));
            // Frees the player for the next round, which puts a new mount below him.
            mount.Die();
            Step(4);
        }
        Caster().SetPosition({});
    }
}

TEST_F(CheckpointsTest, AQuickTimeEventKeepsNobodyFromARideOrOnIt) {
    engine::Node::Create("Camera001", assets.Template(600, "rig"));
    AddToTable<QTEConfig>(R"({"data": {"1": {"class": "QTEBoss1004ConfigItem", "ID": 1, "scriptType": "QTEBoss1004",
        "cameraID": 600, "stepStartClip": "attack", "step1Clip": "attack", "step2Clip": "attack"}}})");
    const engine::Node* roles = Caster().GetTrans()->Parent();
    Role& boss = AddMonster({0, 0, 9});
    // Runs `happens` while the event has hung the player below the boss, and checks that this bond
    // survives it. The ASSERT macros leave only this lambda, not the test.
    const auto meanwhile = [&](const std::function<void()>& happens) {
        ASSERT_TRUE(Caster().QTE()->PlayQte(1, &boss));
        ASSERT_TRUE(StepUntil([&] { return Caster().GetTrans()->IsBelow(boss.GetTrans()); }));
        happens();
        EXPECT_TRUE(Caster().GetTrans()->IsBelow(boss.GetTrans()));
        ASSERT_TRUE(StepUntil([&] { return !Caster().QTE()->IsQting(); }, 20));
    };
    // For one and a half events.
    Load("CheckpointDianti", base::Replace(Elevator, R"("spawnTime": 2)", R"("spawnTime": 6)"));
    // The ride starts during the event, so it may claim the player only when the event lets go of
    // him. The boss that carried him meanwhile must not be taken along.
    meanwhile([&] { Tell("Active"); });
    EXPECT_TRUE(Rides(Caster()) && !Rides(boss));
    // Here the ride ends during the event. Afterwards he must return to the common parent and not
    // to the platform on which he stood when the event began.
    meanwhile([&] { EXPECT_TRUE(StepUntil(Signalled)); });
    EXPECT_EQ(Caster().GetTrans()->Parent(), roles);
}

TEST_F(CheckpointsTest, APassengerKeepsItsPlaceInANewBody) {
    Load("CheckpointDianti", Elevator);
    Caster().SetPosition({0, 0, 3});
    Tell("Active");
    Step(1);
    Caster().ChangeBody(OtherModel);
    Step(0.1f);
    // After 1.1 s of a ride of 10 m in 2 s the platform is at x = 5.5, and his own offset of z = 3
    // must have survived the change of body.
    EXPECT_TRUE(IsNear(Caster().Position(), {5.5f, 0, 3}, 0.6f));
    EXPECT_TRUE(Rides(Caster()));
}

TEST_F(CheckpointsTest, AnObjectMovesUntilItIsStopped) {
    Load("CheckpointMoveObj", R"("obj": 1, "toPoint": {"PosZ": 10}, "speed": 2)");
    Tell("Active");
    Step(1);
    // At a speed of 2 it has come to z = 2 after one second and must stay there for the next. The
    // remaining 8 m then take 4 s of the 6 given, and the end is met exactly.
    Tell("Disactive");
    Step(1);
    EXPECT_NEAR(Marked(Platform).Position().z, 2, 0.1f);
    Tell("Active");
    Step(6);
    EXPECT_EQ(Marked(Platform).Position(), Vec3(0, 0, 10));
}

TEST_F(CheckpointsTest, ACarrierComesLowersAndGoes) {
    Load("CheckpointXiagulieche_yunzai", Carrier);
    Tell("ComeIn");
    Step(1.8f);
    EXPECT_TRUE(IsNear(Marked(Platform).Position(), {10, 0, 0}));
    // Coming in takes 1 s and the clip about another, so the message is not out at 1.8 s but is at
    // 2.2 s. Leaving needs the same two seconds.
    EXPECT_FALSE(Signalled());
    Step(0.4f);
    EXPECT_TRUE(Signalled());

    Tell("ComeIn");
    Step(1.5f);
    Tell("ComeOut");
    Step(1.8f);
    // Leaving at 1.5 s cuts the lowering short, so its message must not come. The signal that
    // follows is the one of the departure; both share the `$`.
    EXPECT_FALSE(Signalled()) << "it has not finished lowering";
    Step(0.4f);
    EXPECT_TRUE(Signalled());
    EXPECT_TRUE(IsNear(Marked(Platform).Position(), {10, 0, 10}));
}

TEST_F(CheckpointsTest, ACarrierThatIsCalledBackStillTellsOfItsFirstWay) {
    std::string told;
    Man::Event().Register(EventDefine::MapCopy,
                          [&](EventDefine, const base::VariantList& param) { told += param.at(0).Print() + " "; });
    // Gives two orders `seconds` apart, waits until both ways must be over, and returns the
    // messages in the order in which they came, emptying the record for the next call.
    const auto tellsOf = [&](const char* first, float seconds, const char* then) {
        Tell(first);
        Step(seconds);
        Tell(then);
        Step(4);
        return std::exchange(told, {});
    };
    Load("CheckpointXiagulieche_yunzai", R"j("Huoche": 1, "HuochePoint": 7, "InTime": 1, "OutTime": 1,
        "DownClip": "down", "BMsg": ["MapCopy(71)"], "DownMsg": ["MapCopy(72)"], "CMsg": ["MapCopy(73)"])j");
    // 71 and 72 belong to coming in and lowering, 73 to leaving. Called back during the approach,
    // the carrier still completes all of it; called back during the lowering, as in the third
    // case, it leaves out 72.
    EXPECT_EQ(tellsOf("ComeIn", 0.5f, "ComeOut"), "71 72 73 ");
    EXPECT_TRUE(IsNear(Marked(Platform).Position(), {10, 0, 10}));
    EXPECT_EQ(tellsOf("ComeOut", 1.5f, "ComeIn"), "73 71 72 ");
    EXPECT_TRUE(IsNear(Marked(Platform).Position(), {10, 0, 0}));
    EXPECT_EQ(tellsOf("ComeIn", 1.5f, "ComeOut"), "71 73 ") << "it goes before it has lowered";
    EXPECT_EQ(tellsOf("ComeOut", 0.5f, "ComeIn"), "71 73 72 ");
    EXPECT_TRUE(IsNear(Marked(Platform).Position(), {10, 0, 0})) << "it was sent there last";
}

TEST_F(CheckpointsTest, EachWaveFiresNoMorePointsThanThereAre) {
    Load("CheckpointTriggerBossHurt", Waves);
    Tell("Active");
    Step(1.3f);
    // The wave of second 1 warns for 0.5 s and fires at 1.5 s. That gives none at 1.3 s and two at
    // 1.8 s; the wave of second 3 adds the three points there are, although it allows nine.
    EXPECT_EQ(Effects(), 0) << "they warn first";
    Step(0.5f);
    EXPECT_EQ(Effects(), 2);
    Step(2);
    EXPECT_EQ(Effects(), 5);
}

TEST_F(CheckpointsTest, TheKeyOfTheWavesActsOnlyWhereTheLevelBelongsToNoMap) {
    Load("CheckpointTriggerBossHurt", Waves);
    const auto press = [&] {
        engine::Input::Get().KeyDown('M');
        Step(2);
        engine::Input::Get().KeyUp('M');
        return Effects() > 0;
    };
    EXPECT_FALSE(press());
    // The key depends on the name of the node two levels above the checkpoint. Renaming it is
    // enough to make the same loaded checkpoint react.
    engine::Node::Find("first")->Parent()->Parent()->SetName("_CheckpointMgr_");
    EXPECT_TRUE(press());
}

TEST_F(CheckpointsTest, AFlameComesAndGoes) {
    Load("CheckpointTriggerRongyanFlame", Flame);
    for (int round = 0; round < 2; ++round) {
        Tell("Active");
        EXPECT_EQ(Effects(), 1);
        Tell("Disactive");
        Step(2);
        EXPECT_EQ(Effects(), 0);
    }
}

TEST_F(CheckpointsTest, PuttingAFlameOutEndsEveryStart) {
    Load("CheckpointTriggerRongyanFlame", Flame);
    Tell("Active");
    // A second start adds an effect instead of replacing the first, so the stop has to know of
    // both.
    Tell("Active");
    EXPECT_EQ(Effects(), 2);
    Tell("Disactive");
    Step(2);
    EXPECT_EQ(Effects(), 0);
}

TEST_F(CheckpointsTest, ADoorThatTwoEventsOpenStaysOpen) {
    Load("CheckpointTriggerAction", R"("trigger": 4, "control": true, "doneActive": {"actives": [
        {"moves": [{"ID": 1, "pathID": 7}], "camera": 7, "sounds": [{"ID": 17, "loop": true}], "messages": [$]}]})");
    const int quiet = Man::Media()->LiveCount();
    const auto isFlying = [] {
        const auto& camera = *CamerasManager::Current();
        return camera.CameraFatherTrans()->LocalPosition().Length() > 0.1f;
    };
    Tell("Active");
    Step(1.2f);
    Tell("Active");
    Step(1);
    // The second event starts the 2 s path anew: one second later the object is halfway, at 5. Had
    // the first one simply gone on, it would have been at 10 already.
    EXPECT_NEAR(Marked(Platform).Position().x, 5, 0.5f);
    EXPECT_TRUE(isFlying());
    EXPECT_TRUE(Caster().GetStateValue(Invincible)) << "as long as he only watches";
    Step(2);
    EXPECT_NEAR(Marked(Platform).Position().x, 10, 0.1f);
    EXPECT_FALSE(isFlying() || Caster().GetStateValue(Invincible));
    Tell("Disactive");
    Step(0.5f);
    // The looping sound ran twice as well, and the single stop must end both, back to the count
    // from before.
    EXPECT_EQ(Man::Media()->LiveCount(), quiet);
}

TEST_F(CheckpointsTest, ABossEntersWhileThePlayerIsHeld) {
    const Role& boss = Spawn(Boss, {20, 0, 0});
    Load("CheckpointMap3_boss", Entrance);
    Tell("Active");
    // A repeated order before the screen closes must neither start a second entrance nor prolong
    // the hold on the player.
    Tell("Active");
    Tell("ScreenClose");
    EXPECT_TRUE(IsNear(Caster().Position(), {3, 0, 3}, 0.2f));
    EXPECT_TRUE(IsNear(boss.Position(), {0, 0, 5}, 0.2f));
    EXPECT_TRUE(Rides(boss) && Caster().GetStateValue(Invincible));
    Step(4.5f);
    EXPECT_FALSE(Rides(boss) || Caster().GetStateValue(Invincible));
}

TEST_F(CheckpointsTest, ABossEntersAgainAfterAnEntranceWasCleanedUp) {
    const Role& boss = Spawn(Boss, {20, 0, 0});
    Load("CheckpointMap3_boss", Entrance);
    // The short time in the middle breaks an entrance off while the player is still held. The
    // Cleanup must free him and the boss, and the round after it must work like the first.
    for (const float seconds : {4.5f, 0.5f, 4.5f}) {
        Tell("Active");
        Tell("ScreenClose");
        EXPECT_TRUE(Rides(boss) && Caster().GetStateValue(Invincible));
        Step(seconds);
        EXPECT_EQ(Caster().GetStateValue(Invincible), seconds < 1);
        Tell("Cleanup");
        EXPECT_FALSE(Rides(boss) || Caster().GetStateValue(Invincible));
    }
}

TEST_F(CheckpointsTest, ADangerousPointWithoutAnEffectOnlyWarns) {
    Load("CheckpointTriggerBossHurt", R"("timeline": [{"time": 1, "maxCount": 2}], "points": [)" + Spot +
                                          R"(, {"warningTime": 0.5, "actives": {"actives": [{"messages": [$]}]}}])");
    Tell("Active");
    Step(1.2f);
    EXPECT_TRUE(Signalled());
    Step(0.6f);
    // Only the complete Spot leaves an effect. The other point has no `effectHurt` and is done
    // with its message, which comes at the warning.
    EXPECT_EQ(Effects(), 1);
}

TEST_F(CheckpointsTest, AStepOpensTheDoorThatATriggerHasShut) {
    Load("CheckpointTriggerBossHurt",
         R"("startActive": {"actives": [{"anims": [{"animationID": 1, "clipName": "down"}]}]})");
    const auto& clip = base::Deref(base::Deref(Marked(Platform).Get<engine::Animation>()).State("down"));
    // The second round shows that playing backwards leaves the clip usable: the step has to run it
    // to its end again from time 0.
    for (int openings = 0; openings < 2; ++openings) {
        Tell("Active");
        Step(clip.Length() + 0.2f);
        EXPECT_EQ(clip.time, clip.Length());
        Marked(Platform).Get<MarkSceneObject>()->PlayBack("down", engine::WrapMode::Once);
        Step(clip.Length() + 0.2f);
        EXPECT_EQ(clip.time, 0);
    }
}

TEST_F(CheckpointsTest, ABossEntersAlsoInTheFilmOfAQuickTimeEvent) {
    engine::Node::Create("Camera001", assets.Template(600, "rig"));
    AddToTable<QTEConfig>(R"({"data": {"1": {"class": "QTEBoss1000ConfigItem", "ID": 1, "scriptType": "QTEBoss1000",
        "cameraID": 600, "startCenterPos": {"_x": 40}, "stepStartClip": "attack"}}})");
    Load("CheckpointMap3_boss", Entrance);
    ASSERT_TRUE(Caster().QTE()->PlayQte(1, &AddMonster({0, 0, 9})));
    // The event moves the player to about x = 40, and only then does the screen close. The place
    // that the entrance gives him must win over that of the event.
    ASSERT_TRUE(StepUntil([&] { return Caster().Position().x > 30; }));
    Tell("ScreenClose");
    Step(0.5f);
    EXPECT_TRUE(IsNear(Caster().Position(), {3, 0, 3}, 0.2f));
}

TEST_F(CheckpointsTest, TheArenaBreaksAndIsRestoredWithAZoomEach) {
    Load("CheckpointMap3_posui", Break);
    const auto zoomAfter = [&](float seconds) {
        Step(seconds);
        return CamerasManager::Current()->Zoom().CurrentZoom();
    };
    Tell("Active");
    // Breaking zooms to 9 for a short while and is back at 0 by 2.6 s. The restoring follows after
    // the interval of 3 s, so at 3.8 s the zoom is at 9 again and the message is out.
    EXPECT_FLOAT_EQ(zoomAfter(0.6f), 9);
    EXPECT_FLOAT_EQ(zoomAfter(2), 0);
    EXPECT_FALSE(Signalled());
    EXPECT_FLOAT_EQ(zoomAfter(1.2f), 9);
    EXPECT_TRUE(Signalled());
}

TEST_F(CheckpointsTest, AStretchOfTheRaftEndsWithItsLastMonster) {
    Load("CheckpointTriggerRongyanOne", Raft);
    // Neither this, whose index is not a number, nor `Active2,5` below, whose index lies beyond
    // the only stretch, may start or disturb anything.
    Tell("Active2,x");
    EXPECT_FALSE(Rides(Caster()));
    Tell("Active");
    Tell("ActiveNpc");
    Tell("Active2,5");
    Step(2.5f);
    EXPECT_TRUE(Rides(*RolesOf(Boss).at(0)));
    const auto imps = RolesOf(Imp);
    ASSERT_EQ(imps.size(), 3u);
    for (const auto& imp : imps) {
        EXPECT_LT(Distance(imp->Position(), {10, 0, 0}), 4);
        // Asked before each death: the signal must not come while even one of the three lives.
        EXPECT_FALSE(Signalled());
        imp->Die();
        Step(0.1f);
    }
    EXPECT_TRUE(Signalled());
    Tell("OutPlane");
    EXPECT_FALSE(Rides(Caster()));
}

TEST_F(CheckpointsTest, TheRaftWaitsAtEachCrossingAndForNobodyWhereNobodyComes) {
    const auto cross = [&] {
        Tell("Active");
        Step(2.5f);
        return Signalled();
    };
    Load("CheckpointTriggerRongyanOne", Raft);
    // The second crossing shows that the count of the monsters starts afresh and that no signal is
    // left over from the first.
    for (int crossings = 0; crossings < 2; ++crossings) {
        EXPECT_FALSE(cross());
        for (const auto& imp : RolesOf(Imp)) imp->Die();
        Step(0.1f);
        EXPECT_TRUE(Signalled());
    }
}

TEST_F(CheckpointsTest, TheRaftWaitsForThoseWhoAreRaisedAgain) {
    Load("CheckpointTriggerRongyanOne", Raft);
    Tell("Active");
    Step(2.5f);
    const auto imps = RolesOf(Imp); // a pair, and one of a circle of its own
    imps[2]->Die();
    imps[2]->Resurrection();
    imps[2]->Die();
    Step(0.1f);
    EXPECT_FALSE(Signalled());
    // With the deaths below there have been four among three monsters, yet imps[2] is alive again.
    // So the raft has to look at who lives and cannot just count deaths.
    imps[0]->Die();
    imps[2]->Resurrection();
    imps[1]->Die();
    Step(0.1f);
    EXPECT_FALSE(Signalled());
    imps[2]->Die();
    Step(0.1f);
    EXPECT_TRUE(Signalled());
    // A late death in a stretch that is already finished must not send its message again.
    imps[0]->Resurrection();
    imps[0]->Die();
    Step(0.1f);
    EXPECT_FALSE(Signalled()) << "the next stretch has begun";
}

TEST_F(CheckpointsTest, ACircleToWhichChanceSendsNobodyIsOver) {
    const auto circle = [](const char* count) {
        return R"("PlaneID": 1, "spawnMonsters": [{"duration": 0.5, "allDeath": $, "spawnMonsters": [
            {"SpawnData": {"MonsterID": 50, "Count": )" +
               std::string(count) + "}}]}]";
    };
    // The signal must come although nobody is killed, so a draw from [0, 1] has to give 0. Nobody
    // came, nobody has to die, and the stretch must not wait forever. With [0, 0], as in the next
    // test, no monster is planned at all and the message stays away.
    Load("CheckpointTriggerRongyanOne", circle("[0, 1]"));
    Tell("Active");
    Step(1);
    EXPECT_TRUE(Signalled());
}

TEST_F(CheckpointsTest, ACircleOfNobodyStaysSilent) {
    Load("CheckpointTriggerRongyanOne", R"("PlaneID": 1, "spawnMonsters": [{"duration": 0.5, "allDeath": $,
        "spawnMonsters": [{"SpawnData": {"MonsterID": 50, "Count": [0, 0]}}]}])");
    Tell("Active");
    Step(1);
    EXPECT_FALSE(Signalled());
}

TEST_F(CheckpointsTest, AGuideWalksOnAfterWhateverHoldsHimUp) {
    Role& guide = *Man::Roles()->CreatRole(Imp, {}, {}, true);
    guide.SetGroup(GroupType::Player);
    Load("CheckpointTriggerRongyanTwo",
         R"("parts": [{"moveto": {"moveto": [12, 0, 0]}, "doneActive": {"actives": [{"messages": [$]}]}}])");
    const std::pair<const char*, std::function<void()>> incidents[] = {
        {"a line with a clip", [&] { guide.AI().PlayAnimation("attack", 0, 0, 0, false); }},
        {"a blow",
         [&] {
             guide.Ele<RoleBattle>()->HurtBehaviour(HitType::Hit_Down, 1, 0, {1, 0, 0});
         }},
        {"a story", [&] {
             guide.SetStoryMod(true);
             Step(0.5f);
             guide.SetStoryMod(false);
         }}};
    // With this will of his own the guide has other things to do after an incident. The second
    // round checks that he still finds back to his walk.
    AddScript<AIConfigX>(5, "AIEnemyJZ", R"("findTargetDis": 20, "lostTargetDis": 30, "followDis": 2)");
    for (const bool hasWill : {false, true}) {
        SCOPED_TRACE(hasWill);
        if (hasWill) guide.AI().Play(5);
        for (const auto& [what, happens] : incidents) {
            SCOPED_TRACE(what);
            guide.SetPosition({});
            Step();
            Tell("Active,50");
            // He is on his way by now but far from the goal at 12 m, so the incident hits him
            // while walking.
            Step(0.7f);
            happens();
            EXPECT_FALSE(Signalled());
            EXPECT_TRUE(StepUntil(Signalled));
            EXPECT_TRUE(IsNear(guide.Position(), {12, 0, 0}, 1));
        }
    }
}

TEST_F(CheckpointsTest, AGuideWaitsForThePlayerAndWalksOn) {
    Spawn(Imp, {0, 0, 20}).Die();
    const Role& guide = Spawn(Imp, {0, 0, 10});
    Load("CheckpointTriggerRongyanTwo", Guide);
    // Orders that must have no effect: row 51 has no role, and `Active2,1` asks for a part before
    // any guide has been chosen. The dead role above must not be chosen either.
    Tell("Active,51");
    Tell("Active2,1");
    Tell("Active,50");
    Step(2);
    EXPECT_NEAR(guide.Position().x, 0, 0.1f);
    // Brings the player from 10 m to 3 m distance, and only that lets the first part end. Its
    // message then starts the second part, the walk to {6, 0, 6}.
    Caster().SetPosition({0, 0, 7});
    EXPECT_TRUE(StepUntil(Signalled));
    EXPECT_TRUE(IsNear(guide.Position(), {6, 0, 6}, 1));
}

namespace {

// Fields that replace those of Entrance, and the seconds after which the player must be free
// again.
struct Arrival {
    std::string row;
    float seconds;
};

class BossWithoutALine : public CheckpointsTest, public testing::WithParamInterface<Arrival> {};

} // namespace

TEST_P(BossWithoutALine, EntersWithThePlatformAndItsOwnDelay) {
    Spawn(Boss, {20, 0, 0});
    // Empties `activeFunc`, whose delay of 2 s would otherwise hide how long platform and boss
    // take by themselves.
    Load("CheckpointMap3_boss", MergeFields(Entrance, R"("activeFunc": {"actives": []}, )" + GetParam().row));
    Tell("Active");
    Tell("ScreenClose");
    EXPECT_EQ(Caster().GetStateValue(Invincible), GetParam().seconds > 0);
    Step(GetParam().seconds - 0.2f);
    EXPECT_EQ(Caster().GetStateValue(Invincible), GetParam().seconds > 0);
    Step(0.4f);
    EXPECT_FALSE(Caster().GetStateValue(Invincible));
}

// The clip of the platform takes 1 s and the delay of the boss another, which makes 2. Object 2
// has no such clip, so only the delay is left, and without that the player is not held at all.
INSTANTIATE_TEST_SUITE_P(Content, BossWithoutALine,
                         testing::Values(Arrival{R"("bossClipDelayTime": 1)", 2},
                                         Arrival{R"("bossClipDelayTime": 1, "plane": {"animationID": 2})", 1},
                                         Arrival{R"("plane": {"animationID": 2})", 0}));

namespace {

struct TestKey {
    std::string kind, row;
    int key;
};

class CheckpointKeys : public CheckpointsTest, public testing::WithParamInterface<TestKey> {};

} // namespace

TEST_P(CheckpointKeys, Start) {
    // The kinds show their start in different ways: an effect, a rider, a held player, a moved
    // platform or a zoom. One of them is enough.
    const auto hasBegun = [this] {
        return Effects() > 0 || Rides(Caster()) || Caster().GetStateValue(Invincible) ||
               Marked(Platform).Position().x > 5 || CamerasManager::Current()->Zoom().CurrentZoom() > 5;
    };
    Load(GetParam().kind, GetParam().row);
    Step(0.1f);
    EXPECT_FALSE(hasBegun());
    engine::Input::Get().KeyDown(GetParam().key);
    EXPECT_TRUE(StepUntil(hasBegun, 2));
}

// The kind also serves as the name of the test, so it may appear only once in the list.
INSTANTIATE_TEST_SUITE_P(Content, CheckpointKeys,
                         testing::ValuesIn(std::vector<TestKey>{{"CheckpointTriggerSpotIntervalHurt", Flame, 'N'},
                                                                {"CheckpointTriggerRongyanOne", Raft, 'M'},
                                                                {"CheckpointXiagulieche_yunzai", Carrier, 'F'},
                                                                {"CheckpointMap3_posui", Break, 'O'},
                                                                {"CheckpointMap3_boss", Entrance, 'P'}}),
                         [](const auto& info) { return info.param.kind; });

namespace {

struct Interrupted {
    std::string kind, row;
    // Told in this order after the player has walked into the trigger; empty for kinds that the
    // trigger alone starts.
    std::vector<std::string> operations;
    bool isOnHill = false;
};

class InterruptedCheckpoints : public CheckpointsTest, public testing::WithParamInterface<Interrupted> {
protected:
    InterruptedCheckpoints() : CheckpointsTest(GetParam().isOnHill) {}
};

} // namespace

TEST_P(InterruptedCheckpoints, LeaveNothingBehind) {
    const Role& imp = Spawn(Imp, {20, 0, 0});
    const Role& boss = Spawn(Boss, {20, 0, 5});
    const engine::Node* parent = Caster().GetTrans()->Parent();
    Step(2);
    // Taken before the checkpoint is loaded and after the roles have settled for 2 s, as
    // LeftBehind later compares the scene with this state.
    Remember();
    Load(GetParam().kind, GetParam().row);
    for (const float seconds : {0.0f, 0.7f, 1.6f}) {
        SCOPED_TRACE(seconds);
        const base::LogRecorder log;
        WalkIn();
        for (const std::string& operation : GetParam().operations) Tell(operation);
        Step(seconds);
        // Comes 0, 0.7 or 1.6 s after the start, so that the kinds are caught in different phases
        // of their work.
        Unload();
        // Some kinds kill the player, and the checks below and the next round need him alive.
        if (Caster().IsDead()) Caster().Resurrection();
        Man::Effect()->ReleaseData(); // as the map does
        Step(0.1f);
        // Throws away a signal sent before the end. Whatever is heard in the 8 s that follows can
        // then only come from something that outlived the checkpoint.
        Signalled();
        Step(8);
        EXPECT_FALSE(Signalled());
        EXPECT_EQ(LeftBehind(), std::vector<std::string>());
        EXPECT_EQ(OffTheGround(), std::vector<std::string>());
        for (const Role* role : {&imp, &boss, static_cast<const Role*>(&Caster())})
            EXPECT_EQ(role->GetTrans()->Parent(), parent);
        Caster().SetPosition({});
        Step();
        // Loads the same checkpoint again, so the following round also shows that it starts
        // properly after being cut off.
        Man::Checkpoint()->LoadMapCp(MapID);
    }
}

TEST_P(InterruptedCheckpoints, EndByAnEvent) {
    Remember();
    Load(GetParam().kind, GetParam().row);
    WalkIn();
    for (int rounds = 0; rounds < 2; ++rounds) {
        for (const std::string& operation : GetParam().operations) Tell(operation);
        Step(0.7f);
        // Unlike Unload this leaves the checkpoint in place. It must fall silent and be ready for
        // the orders of the second round.
        Tell("Cleanup");
        Step(0.1f);
        Signalled();
        Step(8);
        EXPECT_FALSE(Signalled());
    }
    Unload();
    EXPECT_EQ(LeftBehind(), std::vector<std::string>());
    EXPECT_EQ(OffTheGround(), std::vector<std::string>());
}

static std::vector<Interrupted> OnAHill(std::vector<Interrupted> kinds) {
    // The parameter is a copy, so the list for level ground keeps its entrance.
    std::erase_if(kinds,
                  [](const Interrupted& kind) { return kind.row == Entrance; }); // which names the player's place
    for (Interrupted& kind : kinds) kind.isOnHill = true;
    return kinds;
}

// One entry for each kind, as the kind names the test in both suites. A new kind belongs here with
// a row and the orders that set it going; it is then interrupted on level ground and on the hill
// without further code.
const std::vector<Interrupted> Kinds{
    {"CheckpointTimeline", Frames, {"Active"}},
    {"CheckpointTimelineRecycle", Rounds, {"Active"}},
    {"CheckpointTriggerAction", Gateway, {}},
    {"CheckpointTriggerDie", R"("trigger": 4)", {}},
    {"CheckpointTriggerDeliver", Pad, {"Active"}},
    {"CheckpointAddIntervalHurt", Fire, {"Active"}},
    {"CheckpointExplosion", Explosion, {"Active"}},
    {"CheckPointFurnace", Furnace, {"StartFurnace"}},
    {"CheckpointRotatingLaser", R"("sceneObjId": 1)", {"Active", "StartLaser", "EndLaser"}},
    {"CheckpointCementCarry", Carry, {}},
    {"CheckpointDianti", Elevator, {"Active", "Active"}},
    {"CheckpointMoveObj", R"("obj": 1)", {"Active"}},
    {"CheckpointXiagulieche_yunzai", Carrier, {"ComeIn"}},
    {"CheckpointXiagulieche_oil", R"("OilPos": 7)", {"Active"}},
    {"CheckpointTriggerBossHurt", Waves, {"Active"}},
    {"CheckpointTriggerSpotIntervalHurt", Flame, {"Active"}},
    {"CheckpointTriggerRongyanFlame", Flame, {"Active"}},
    {"CheckpointMap3_boss", Entrance, {"Active", "ScreenClose", "ScreenOpen"}},
    {"CheckpointMap3_posui", Break, {"Active"}},
    {"CheckpointTriggerRongyanOne", Raft, {"Active", "ActiveNpc"}},
    {"CheckpointTriggerRongyanTwo", Guide, {"Active,50"}}};

INSTANTIATE_TEST_SUITE_P(Content, InterruptedCheckpoints, testing::ValuesIn(Kinds),
                         [](const auto& info) { return info.param.kind; });
INSTANTIATE_TEST_SUITE_P(OnAHill, InterruptedCheckpoints, testing::ValuesIn(OnAHill(Kinds)),
                         [](const auto& info) { return info.param.kind; });
