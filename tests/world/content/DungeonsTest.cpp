/*
 * Plays the special stages of a level, in which the player commands a substitute, mans a turret or
 * rides a mount, and checks that he, the camera and the input come back afterwards. The fixture
 * fills the tables with roles, skills and marks; a test loads a stage from a row of JSON fields,
 * steers it by events such as Active, Pause and Disactive, and lets time pass in steps before it
 * looks. Later suites repeat the same interruptions for several kinds of stage. Trials of the
 * vehicle skills, apart from any stage, close the file.
 */
#include "api/player/PlayerFacades.h"
#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "media/effects/EffectManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "script/binding/State.h"
#include "support/game/HeardEvents.h"
#include "support/game/Joystick.h"
#include "support/game/LevelFight.h"
#include "support/game/LocalTables.h"
#include "support/game/TestScene.h"
#include "support/game/Trials.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/BaseAI.h"
#include "world/battle/Battle.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi2.h"
#include "world/content/dungeons/CheckpointXiagulieche_paotai.h"
#include "world/input/InputManager.h"
#include "world/level/CheckpointManager.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/Player.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/SceneObject.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using base::Vec3;
using enum RoleStateValue;

namespace {

// The JSON rows below repeat these numbers as literals, for example 50 in SubstitudeID, HorseSID
// and targetStaticID and 51 in ClearMonsterID, so a change has to be made in both places.
constexpr int Vehicle = 50, Boss = 51;                       // rows of the role table
// These too stand as literals in the rows: 201 as a skillID and RushSkillID, 203 as JumpSkillID
// and JumpbackSkillID, 60 as magYindao.
constexpr int Shot = 201, Duel = 202, Jump = 203, Beam = 60; // skills, and a magic object

// Kept without braces, so that one test can append an endMessage and the trial at the end can
// replace the opponent through MergeFields.
const std::string DuelRow = R"("targetStaticID": 50, "magYindao": 60, "magYindao2": 60, "effPrefix": 9101,
    "effPrefixTimer": 0.2, "effFull": 9101, "totalTime": 1.2, "deltaHarmTime": 0.5, "defendBuffID": 900,
    "startPauseTime": 0.2, "startDuiboRate": 0.5, "pauseTime": 0.2, "pauseTimescale": 0.5, "battalAForce": 0.2,
    "battalBForce": 0.6, "battleTime": 1, "calcPoint": 0.5, "calcTime": 1.2, "calcChongjiSpeed": 5)";

// Shared by the fixture and by the vehicle trials, which run without the fixture and would
// otherwise lack the object that magYindao names.
void AddBeam() {
    Fight::AddScript<MagicObjectConfig>(Beam, "MagicLine", R"("connectCostTime": 0.2, "lineEffect": 9101)");
}

/// The camera looks down on (0, 0, 10) from each platform.
const std::string Shooting = R"("SubstitudeID": 50, "PlayerPos": [-20, 0, 0], "CameraFov": 60, "CameraFar": 500,
    "Energy": 100, "EffLineIndicator": 9101, "EffAirIndicator": 9101, "EffGroundIndicator": 9101,
    "Skills": [{"fuwenID": 1, "isYindao": true}, {"fuwenID": 2}, {"fuwenID": 1}, {"fuwenID": 1}], "JumpSkillID": 203,
    "JumpFourPoints": [[10, 0, 0], [0, 0, 0], [0, 0, 0]], "KillMonstersMessage": [$], )";
// Looking down at 45 degrees from a height of 10, the line of sight falls 10 while it goes 10
// forward, and so meets the ground at z 10.
const std::string Eye = R"({"PosY": 10, "RotX": 45})";
// StartEnergy is 50 of at most 100. The platforms lie at x 0, 20 and 30, while the first point of
// JumpFourPoints is at 10, so the x of a landing tells which jump brought the substitute there.
const std::string ThreePlatforms = Shooting + R"("StartEnergy": 50, "JumpbackSkillID": 203,
    "SubstitudeTran": [{}, {"PosX": 20}, {"PosX": 30}], "JumpEndMessage": [{"EndMessage": [$]}],
    "CameraTran": [)" + Eye + "," + Eye +
                                   "," + Eye + "]";
// CameraTran is a single object here, not a list as for the stage with platforms. KillMonsters 2
// is the count that the test of the kills relies on.
const std::string OnePlatform = Shooting + R"("KillMonsters": 2, "JumpbackSkillID": 203, "CameraTran": )" + Eye;
// The numbers 1 to 6 are the marks that the fixture sets out. A magazine holds 3 bullets of 10
// harm, 0.2 seconds apart, and takes 2 seconds to refill; the cannonball does 500 and needs 9.
const std::string Turret = R"("Paotai": 1, "RoleMounter": 2, "PaotaiKou": 3, "PaotaiKouPoint": 4, "PaotaiKouRender": 5,
    "QiangKou1": 6, "WeaponID": 9003, "RoleEndPos": [-5, 0, 0], "PaotaiHP": 500, "TouchWeep": 0.05,
    "CamHorizontal": [-30, 30], "CamVertical": [-10, 10], "CamHorizontalSpeed": 100, "CamVerticalSpeed": 100,
    "BulletID": 61, "BulletHurt": 10, "BulletCount": 3, "BulletInterval": 0.2, "BulletCDTime": 2, "BulletClipTu": 0.1,
    "CannonballID": 61, "CannonballHurt": 500, "CannonballCount": 1, "CannonballCDTime": 9, "CannonballCameraGO": 7,
    "CannonballSlowFactor": 0.5, "CannonballSlowTime": 0.2)";
// Of the SceneObjectID entries, 1 is a mark of the fixture and 77 is not among those it sets out,
// so the stage also has to cope with an id that finds nothing.
const std::string Flight = R"("HorseSID": 50, "HorsePos": {"PosY": 5}, "SceneObjectID": [1, 77], "RushSkillID": 201,
    "ClearMonsterID": [51], "weaponEffect": 9101, "BindCameraEffect": 9101)";

// Common ground of the tests: tables, marks and ways to drive a stage. The parameterised suites
// further down derive from it and so start from the same world.
class DungeonsTest : public testing::Test, protected LevelFight {
protected:
    // Runs anew for each test. It fills the tables before any stage is loaded, because the stage
    // rows refer to these roles, skills and objects by number.
    DungeonsTest() {
        AddRoleRow({.hp = HP, .attack = Attack}, Vehicle);
        AddRoleRow({.hp = HP, .attack = Attack}, Boss);
        // The cool-down of 4 seconds is what the stages are expected to report, and what some
        // waits below have to outlast.
        AddSkill(Shot, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 9, "attackAngle": 90)",
                 R"("coolDownTime": 4)");
        AddSkill(Duel, "SkillVehicleYindao2", DuelRow, R"("hasAnimation": false)");
        AddSkill(Jump, "SkillVehicleJump", R"("JumpHeight": 3)", R"("targetType": 1)");
        // Choice 1 fires Shot at a cost of 30 energy, and choice 2 leads to Jump with no cost
        // given. The Skills lists of the stages refer to these ids.
        AddToTable<SkillConfig>(
            R"({"fuWenData2": {"1": {"id": 1, "skillID": 201, "cost": 30}, "2": {"id": 2, "skillID": 203}}})");
        AddBeam();
        // Gun and cannon both fire this object. At speed 50 it crosses its whole 20 in 0.4
        // seconds, which is the time the turret test waits for the last bullet.
        AddScript<MagicObjectConfig>(61, "MagicBullet", R"("maxMoveLength": 20, "moveSpeed": 50, "radiusuCorrect": 0.3,
            "hitTargetDestroy": true, "bulletID": 9101)");
        // Six marks at height 1 stand for the parts of the turret. Mark 2, the seat, lies 2 behind
        // the others, so a player who has been seated can be told from one at the origin.
        for (int id = 1; id <= 6; ++id) Mark(id, {0, 1, id == 2 ? -2.0f : 0});
    }
    // Adds a condition to every test of the fixture: whatever it did, no errors may have been
    // gathered by its end.
    ~DungeonsTest() override { EXPECT_EQ(TakeErrors(), std::vector<std::string>()); }

    /// Until its role has been born.
    void Start(const std::string& kind, const std::string& row) {
        // The stage must be loaded before it can hear Active. The time after that is for the birth
        // of the substitute or mount, which the tests then fetch without asking whether it exists.
        Load(kind, row);
        Tell("Active");
        Step(1.5f);
    }
    /// What the buttons of the screen do.
    static std::string Press(const std::string& text) {
        // Each call gets a fresh script state, so nothing a script stores is there for the next.
        // Results come back as text with a blank after each value, which is why the tests compare
        // with strings such as "10 True ".
        script::State scripts;
        LuaInterfaces::Facade::BindPVEInterface(scripts);
        std::string printed;
        for (const base::Variant& value : scripts.RunText("local PVE = LuaInterfaces.PVEInterface; " + text))
            printed += value.Print() + " ";
        return printed;
    }
    // The step between down and up gives the game a frame in which the key is held; the step after
    // it lets the release be noticed before another key follows.
    void PressKey(int key) {
        engine::Input::Get().KeyDown(key);
        Step();
        engine::Input::Get().KeyUp(key);
        Step();
    }
    // Sends the level's own message of a revival and gives it a frame. It does not raise a dead
    // player: tests in which he has died call Resurrection on him first.
    void Revive() {
        Man::Event().Send("MapCopy(3)");
        Step();
    }

    /// Kinds with their rows, whose ids count from 1.
    using Stages = std::vector<std::pair<std::string, std::string>>;
    // Puts several stages into one map, so that they can overlap. Unlike a single stage loaded by
    // Start, they are told apart by number, through TellStage.
    static void LoadAll(const Stages& stages) {
        Names rows;
        for (const auto& [kind, row] : stages) {
            // Counted from the rows gathered so far: the first stage gets 1, the second 2. These
            // are the numbers that TellStage expects.
            const std::string id = std::to_string(rows.size() + 1);
            // The class name is the kind with _ConfigItem behind it. Dropping the "$" leaves the
            // message lists empty, so these stages send no signal.
            rows.push_back(R"({"Name": ")" + id + R"(", "ID": )" + id + R"(, "class": ")" + kind +
                           R"(_ConfigItem", "cpType": ")" + kind + "\", " + base::Replace(row, "$", "") + "}");
        }
        AddToTable<CheckpointConfig>(R"({"dataList": [{"mapID": 1, "Name": "level", "checkpoints": [)" +
                                     base::Join(rows, ",") + "]}]}");
        Man::Checkpoint()->LoadMapCp(MapID);
    }
    // Builds the event for one stage, for example Stage(2,Active), and gives it 0.3 seconds to
    // take effect before the next one is sent.
    void TellStage(int stage, const char* operation) {
        Man::Event().Send("Stage(" + std::to_string(stage) + "," + operation + ")");
        Step(0.3f);
    }
};

} // namespace

// Follows one stage from its start through a shot, a pause and a revival to the death of the
// substitute and the end.
TEST_F(DungeonsTest, ThePlayerCommandsASubstitute) {
    Role& enemy = AddMonster({0, 0, 5});
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    const base::Ref<Role> substitute = stage.Substitute();
    // The player himself is parked at PlayerPos, invincible and out of control, while the input
    // goes to the substitute.
    EXPECT_TRUE(IsNear(Caster().Position(), {-20, 0, 0}, 0.2f));
    EXPECT_TRUE(Caster().GetStateValue(Invincible) && Caster().GetStateValue(Under_Control));
    EXPECT_EQ(Man::Input()->CurrentControlObject().As<Role>(), substitute.Get());
    // One effect for each of the three indicators in the row: line, air and ground.
    EXPECT_EQ(Man::Effect()->LiveCount(), 3);

    // Choice 1 takes 30 of the starting 50 energy and leaves 20. Choice 77 is not in the row and
    // must neither cost anything nor disturb the choice made before.
    stage.OnClickFuwen(1);
    stage.OnClickFuwen(77);
    EXPECT_EQ(stage.Energy(), 20);
    EXPECT_EQ(stage.FuwenSkillCD, 4);
    stage.OnClickSkillDown(1);
    EXPECT_TRUE(IsNear(substitute->Data().CurrentSkillTargetPoint, {0, 0, 10}, 0.2f));
    Step(1.2f);
    EXPECT_EQ(HitsOn(&enemy), 1);
    // After 1.2 seconds the cool-down of 4 is still running, and the 20 energy left would not pay
    // the 30 either. A button without a skill is reported as available.
    EXPECT_FALSE(stage.IsSpellAvalible(1));
    EXPECT_TRUE(stage.IsSpellAvalible(77));

    Tell("Pause");
    EXPECT_EQ(substitute->Group(), GroupType::Neutral);
    // The revival comes during the pause, so it must undo that as well: HP from 1 to full, energy
    // from 20 to 100, and the group back from neutral to the player's.
    substitute->Attribute().SetHP(1);
    Revive();
    EXPECT_EQ(substitute->HP(), HP);
    EXPECT_EQ(stage.Energy(), 100);
    EXPECT_EQ(substitute->Group(), GroupType::Player);

    // A substitute that falls takes the player with him, although he was invincible where he
    // waited.
    substitute->Die();
    EXPECT_TRUE(Caster().IsDead());
    Tell("Disactive");
    EXPECT_EQ(CheckpointLonghaihuangdi1::Instance(), nullptr);
}

TEST_F(DungeonsTest, AHeldButtonFiresWheneverItsSkillIsReady) {
    Role& enemy = AddMonster({0, 0, 5});
    // With no stage running the interface must still answer, and does so with stand-by values: a
    // cool-down of 10 and an available skill.
    EXPECT_EQ(Press("PVE.StartSkill(1, 1); return PVE.SkillCDTime(1), PVE.IsSpellAvalible(1, 1)"), "10 True ");
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    EXPECT_EQ(Press("PVE.StartSkill(1, 1); return PVE.SkillCDTime(1), PVE.IsSpellAvalible(1, 1)"), "4 False ");
    EXPECT_EQ(stage.Energy(), 20);
    Press("PVE.StopSkill(1, 1)");
    // From here button 0 is held down; the nine seconds that follow must bring shots without
    // another press.
    Press("PVE.StartSkill(1, 0)");
    Step(9);
    const int hits = HitsOn(&enemy);
    // At a cool-down of 4 seconds, nine seconds would have room for about three shots. More than
    // five means that the held button fires without waiting for it.
    EXPECT_GT(hits, 5) << "the cool-down doesn't count";
    // The first hit belongs to the shot that was paid for with 30 energy and brings nothing back;
    // each later hit earns 5. Seven hits, for instance, would give 20 + 5 * 6 = 50.
    EXPECT_EQ(stage.Energy(), 20 + 5 * (hits - 1));
    Press("PVE.StopSkill(1, 0)");
    Step(5);
    EXPECT_EQ(HitsOn(&enemy), hits);
    Press("PVE.OnBossFullEnergy()");
    Step();
    EXPECT_TRUE(Signalled());
}

// The aim can be set from outside as well as by the stick, and the indicators can be hidden and
// shown again while the stage goes on.
TEST_F(DungeonsTest, TheGuideMovesTheAimAndHidesIt) {
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    stage.IndicatorMoveHere({3, 0, 12});
    stage.OnClickFuwen(1);
    stage.OnClickSkillDown(1);
    // The skill takes its target from the place of the indicator at the press, no longer from the
    // spot the camera looks at.
    EXPECT_TRUE(IsNear(stage.Substitute()->Data().CurrentSkillTargetPoint, {3, 0, 12}, 0.1f));
    stage.SetYinDaoControlShowIndicator(false);
    Step(0.1f);
    EXPECT_EQ(Man::Effect()->LiveCount(), 0);
    stage.SetYinDaoControlShowIndicator(true);
    Step(0.1f);
    EXPECT_EQ(Man::Effect()->LiveCount(), 3);
}

TEST_F(DungeonsTest, TestKeysDriveTheStages) {
    Start("CheckpointLonghaihuangdi2", OnePlatform);
    auto& stage = base::Deref(CheckpointLonghaihuangdi2::Instance());
    for (int choices = 0; choices < 3; ++choices) stage.OnClickFuwen(1);
    PressKey('I');
    EXPECT_EQ(stage.Energy(), 30);
    PressKey('O');
    EXPECT_TRUE(IsUsing(*stage.Substitute(), Shot));
    // Remembered because the target is written when a shot is fired. Moving the aim shows up only
    // in the second shot, which is compared with this one.
    const float aim = stage.Substitute()->Data().CurrentSkillTargetPoint.x;
    engine::Input::Get().KeyDown('D');
    Step(0.5f);
    engine::Input::Get().KeyUp('D');
    // Together with the half second of steering this makes 4.5 seconds, past the cool-down of 4,
    // so the second O can fire again.
    Step(4);
    PressKey('O');
    EXPECT_GT(stage.Substitute()->Data().CurrentSkillTargetPoint.x, aim + 0.5f);
}

// B begins the flight, N pauses it and on the next press lets it go on, and M ends it. The
// player's group tells the pause, the mount's presence the flight.
TEST_F(DungeonsTest, TestKeysDriveTheFlight) {
    Load("CheckpointTiankongzhicheng", Flight);
    PressKey('B');
    EXPECT_EQ(RolesOf(Vehicle).size(), 1u);
    PressKey('N');
    EXPECT_EQ(Caster().Group(), GroupType::Neutral);
    PressKey('N');
    EXPECT_EQ(Caster().Group(), GroupType::Player);
    PressKey('M');
    EXPECT_TRUE(RolesOf(Vehicle).empty());
}

// The automatic play has to rest while a flight holds the player and resume after it, also a
// second time and also when a story has come in between.
TEST_F(DungeonsTest, AfterEachFlightThePlayerFightsOnByHimself) {
    AddScript<AIConfigX>(100, "AIPlayerFight", R"("findTargetDis": 20, "lostTargetDis": 30)");
    auto& hero = static_cast<MainPlayer&>(Caster());
    hero.Skill()->AddNormalAttack(Shot);
    Role& enemy = AddMonster({0, 0, 3});
    Load("CheckpointTiankongzhicheng", Flight);
    hero.SetAutoGame(true);
    for (int flight = 0; flight < 2; ++flight) {
        // True as soon as one more hit lands, false when the seconds run out. It counts from the
        // hits so far, so earlier fights don't matter.
        const auto strikes = [&](float seconds) {
            const int before = HitsOn(&enemy);
            return StepUntil([&] { return HitsOn(&enemy) > before; }, seconds);
        };
        EXPECT_TRUE(strikes(9));
        Tell("Active");
        Step(1);
        if (flight == 1) Man::Story()->StartStory(404); // whose end sets free whom it has held
        // No hit within 6 seconds counts as silence, while outside the flight the hero gets up to
        // 9 seconds to find and strike the enemy.
        EXPECT_FALSE(strikes(6));
        Tell("Disactive");
        EXPECT_TRUE(strikes(9)) << flight;
    }
}

// Event 173 carries the share of the substitute's HP and the state of the boss's bar, with -1 for
// the one that is not meant.
TEST_F(DungeonsTest, TheScriptsHearOfBothBarsOfAShootingStage) {
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    HeardEvents events;
    base::Deref(CheckpointLonghaihuangdi1::Instance()).Substitute()->Attribute().SetHP(HP / 2);
    Tell("Pause");
    Tell("Continue");
    // Half the HP gives 0.5. The text has to match as a whole, so the pause and its end may not
    // add a second event.
    EXPECT_EQ(events.Take(), "173(0.5,-1)");
    Tell("UpdateAddPercentState_OnEvent,2");
    EXPECT_EQ(events.Take(), "173(-1,2)");
}

// UseJumpSkill leads to a point of JumpFourPoints by its index, Jumpback to the next platform.
TEST_F(DungeonsTest, TheSubstituteJumpsAwayAndOnToTheNextPlatform) {
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    Tell("Jumpback");
    // The row has three points, so index 3 finds none. Neither this nor a Jumpback from the first
    // platform may count a platform or cost energy.
    Tell("UseJumpSkill,3");
    EXPECT_EQ(stage.CurPlatform(), 0);
    EXPECT_EQ(stage.Energy(), 50);

    Tell("UseJumpSkill,0");
    EXPECT_TRUE(StepUntil(Signalled));
    EXPECT_TRUE(IsNear(stage.Substitute()->Position(), {10, 0, 0}, 1));
    EXPECT_EQ(stage.Energy(), 0);
    EXPECT_EQ(Man::Effect()->LiveCount(), 0) << "no aim from there";
    Step(2);
    // Two more platforms follow, at 20 and 30. The third pass finds none left and must land on the
    // last one again instead of running past the list.
    for (const float x : {20.0f, 30.0f, 30.0f}) {
        // Puts the substitute back to the jump point, so that each Jumpback really has a way to
        // go, the last one included.
        stage.Substitute()->SetPosition({10, 0, 0});
        Step();
        Tell("Jumpback");
        Step(4);
        EXPECT_NEAR(stage.Substitute()->Position().x, x, 1);
    }
}

// Whatever breaks off a jump, the stage must not be left waiting for a landing: the substitute
// gets to the goal, or the message of the landing is sent without him.
TEST_F(DungeonsTest, AJumpThatIsCutShortArrivesAllTheSame) {
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    // Starts a jump, lets the interruption happen after the given time, and then waits 5 seconds,
    // long enough for the stage to put things right before the caller looks.
    const auto isCutShort = [&](const std::string& operation, float after, auto happens) {
        Tell(operation);
        Step(after);
        happens(*stage.Substitute());
        Step(5);
    };
    const auto blow = [](Role& role) { role.Ele<RoleBattle>()->HurtBehaviour(HitType::Hit_Down, 0, 0, {1, 0, 0}); };
    isCutShort("UseJumpSkill,0", 1, blow);
    EXPECT_TRUE(IsNear(stage.Substitute()->Position(), {10, 0, 0}, 1));
    EXPECT_TRUE(Signalled());
    // Story mode for half a second during the jump to the second platform; afterwards he must be
    // at x 20 all the same.
    isCutShort("Jumpback", 2.2f, [&](Role& role) {
        role.SetStoryMod(true);
        Step(0.5f);
        role.SetStoryMod(false);
    });
    EXPECT_TRUE(IsNear(stage.Substitute()->Position(), {20, 0, 0}, 1));
    EXPECT_FALSE(Signalled()) << "that was for the other landing";

    // If he dies on the way, the message is still due, so that a level that waits for it can go
    // on. With nobody there to jump, the next order sends it at once.
    isCutShort("UseJumpSkill,0", 1, [](Role& role) { role.Die(); });
    EXPECT_TRUE(Signalled());
    Tell("UseJumpSkill,0");
    EXPECT_TRUE(Signalled()) << "nobody can jump before the revival";
    Caster().Resurrection();
    Revive();
    Step(1.5f);
    // The end of the stage is the exception: a jump that it cuts off sends no message.
    isCutShort("UseJumpSkill,0", 1, [&](Role&) { Tell("Disactive"); });
    EXPECT_FALSE(Signalled());
}

// The count of platforms must agree with where the substitute stands, also when he dies between a
// jump and the way back, or when the order comes while there is no substitute.
TEST_F(DungeonsTest, ARevivalAfterAJumpLosesNoPlatform) {
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    // The player is raised first, then the level hears of the revival; the 1.5 seconds are for the
    // birth of the new substitute.
    const auto revive = [&] {
        Caster().Resurrection();
        Revive();
        Step(1.5f);
    };
    Tell("UseJumpSkill,0");
    Step(5);
    stage.Substitute()->Die();
    Step(1);
    revive();
    // He died at the jump point, which is no platform, so the new one starts on the platform
    // reached so far, the first.
    EXPECT_TRUE(IsNear(stage.Substitute()->Position(), {}, 1));
    Tell("Jumpback");
    Step(5);
    EXPECT_TRUE(IsNear(stage.Substitute()->Position(), {20, 0, 0}, 1));
    Tell("Jumpback");
    EXPECT_EQ(stage.CurPlatform(), 1) << "it is there";

    Tell("UseJumpSkill,0");
    Step(5);
    stage.Substitute()->Die();
    // Waits until the fallen one is gone, so that the following Jumpback meets a stage without a
    // substitute.
    ASSERT_TRUE(StepUntil([&] { return !stage.Substitute(); }));
    Tell("Jumpback");
    revive();
    // The order given in his absence has counted: the new substitute appears on the third
    // platform, at 30, not on the second.
    EXPECT_TRUE(IsNear(stage.Substitute()->Position(), {30, 0, 0}, 1));
}

// An order to jump that comes while the substitute lies on the ground or is using a skill must be
// kept, not dropped. Both causes are tried with both kinds of jump.
TEST_F(DungeonsTest, WhoeverIsBusyJumpsAsSoonAsHeIsFree) {
    Start("CheckpointLonghaihuangdi2", OnePlatform);
    Role& substitute = *CheckpointLonghaihuangdi2::Instance()->Substitute();
    const std::function<void()> causes[] = {
        [&] {
            substitute.Ele<RoleBattle>()->HurtBehaviour(HitType::Hit_Down, 0, 0, {1, 0, 0});
        },
        [&] { EXPECT_TRUE(Use(substitute, Shot, nullptr)); }};
    for (const auto& keepBusy : causes) {
        for (const auto& [operation, goal] : {std::pair("UseJumpSkill,0", Vec3(10, 0, 0)), {"Jumpback", Vec3()}}) {
            keepBusy();
            // A short moment for the blow or skill to take hold, so that the order meets somebody
            // who really is busy.
            Step(0.1f);
            Tell(operation);
            EXPECT_TRUE(StepUntil([&] { return IsNear(substitute.Position(), goal, 1); })) << operation;
            // Lets the landing and what follows it run out; otherwise the next cause would strike
            // in the middle of this jump.
            Step(5);
        }
    }
}

// The same duel twice: with taps the boss must lose HP, without them the substitute, and in both
// cases the other one stays unharmed.
TEST_F(DungeonsTest, TappingWinsTheDuelOfBeams) {
    const base::Ref<Role> boss = Man::Roles()->CreatRole(Boss, {0, 0, 10}, {}, true);
    AddBuff(900, "BuffLoopEffect", {60});
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    Role& substitute = *stage.Substitute();
    // Buff 900 is the defendBuffID of the duel's row; the substitute has it before the boss
    // begins.
    Battle::AddBuff(BuffInfo(900), {&substitute});
    for (const bool taps : {true, false}) {
        // Taken anew for each duel, because the second one starts with what the first has left.
        const float own = substitute.HP(), others = boss->HP();
        ASSERT_TRUE(Use(*boss, Duel, &substitute));
        // Being untargetable marks that the duel has begun. The state has to be gone again at the
        // end, whoever wins.
        ASSERT_TRUE(StepUntil([&] { return substitute.GetStateValue(Not_Targetable); }));
        ASSERT_TRUE(StepUntil([&] {
            // Runs each time the condition is asked, so the button is tapped throughout until the
            // boss stops using the skill.
            if (taps) stage.OnClickSkillDown(0);
            return !IsUsing(*boss, Duel);
        }));
        stage.OnClickSkillUp(0);
        EXPECT_EQ(boss->HP() < others, taps);
        EXPECT_EQ(substitute.HP() < own, !taps);
        EXPECT_FALSE(substitute.GetStateValue(Not_Targetable));
        Step(1);
    }
}

// The endMessage must come exactly once if the duel runs its course or the substitute dies in it,
// and not at all if the stage itself is ended.
TEST_F(DungeonsTest, TheLevelHearsOfTheEndOfADuelWhateverEndsIt) {
    constexpr int ToldDuel = 204;
    // A skill of its own rather than a change to Duel, so that the message is sent in this test
    // alone.
    AddSkill(ToldDuel, "SkillVehicleYindao2", DuelRow + R"(, "endMessage": [")" + Signal + R"("])",
             R"("hasAnimation": false)");
    AddBuff(900, "BuffLoopEffect", {60});
    const base::Ref<Role> boss = Man::Roles()->CreatRole(Boss, {0, 0, 10}, {}, true);
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    // Fetches the substitute and gives him the buff each time, because after the death in the
    // second part another one has taken his place.
    const auto begin = [&] {
        Role& substitute = *CheckpointLonghaihuangdi1::Instance()->Substitute();
        Battle::AddBuff(BuffInfo(900), {&substitute});
        ASSERT_TRUE(Use(*boss, ToldDuel, &substitute));
        ASSERT_TRUE(StepUntil([&] { return substitute.GetStateValue(Not_Targetable); }));
        EXPECT_FALSE(Signalled());
    };
    begin();
    EXPECT_TRUE(StepUntil(Signalled));
    // One more second in which a repeated message would show.
    Step(1);
    EXPECT_FALSE(Signalled());

    begin();
    CheckpointLonghaihuangdi1::Instance()->Substitute()->Die();
    Step(0.1f);
    EXPECT_TRUE(Signalled());
    Step(3);
    // Restores the stage for the third duel, which needs a living substitute.
    Caster().Resurrection();
    Revive();
    Step(1.5f);

    begin();
    Tell("Disactive");
    Step(3);
    EXPECT_FALSE(Signalled()) << "the level has ended the stage";
}

// The variant in which the enemies fly: the row adds isKongzhan and a guide with a lesson to the
// usual fields.
TEST_F(DungeonsTest, InTheAirTheAimSnapsToEnemiesAndTheBossCharges) {
    AddMonster({0, 0, 9});
    Start("CheckpointLonghaihuangdi1",
          ThreePlatforms + R"(, "isKongzhan": true, "IsUseYindao": true, "MonsterDelta": 0.5,
        "LessUI1Timer": 0.5, "LessUI2Timer": 0.5)");
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    // Two indicators instead of three, as the one for the ground has no use in the air.
    EXPECT_EQ(Man::Effect()->LiveCount(), 2) << "no mark on the ground";
    EXPECT_EQ(stage.BossCharge(), 0) << "the guide starts it";
    Tell("UpdateAddPercentState_OnEvent,2");
    stage.OnClickFuwen(1);
    stage.OnClickSkillDown(1);
    // The usual aim lies on the ground at height 0. A target above 0.5 shows that it has moved up
    // to the body of the enemy at z 9.
    EXPECT_GT(stage.Substitute()->Data().CurrentSkillTargetPoint.y, 0.5f);
    Step(1.2f);
    EXPECT_EQ(stage.Energy(), 100) << "the lesson has filled it up";
    Tell("UpdateAddPercentState_OnEvent,0");
    Step(2);
    EXPECT_EQ(stage.BossCharge(), 2);
    Tell("OnBossFullEnergy");
    Step();
    EXPECT_TRUE(Signalled());
}

// The kills must be the substitute's own. With KillMonsters at 2, his first is not enough, the
// player's doesn't count, his second sends the signal, and a third sends no other.
TEST_F(DungeonsTest, TheSecondStageCountsTheKillsOfItsSubstitute) {
    Start("CheckpointLonghaihuangdi2", OnePlatform);
    auto& stage = base::Deref(CheckpointLonghaihuangdi2::Instance());
    const auto kill = [&](Role* killer) {
        Strike(killer, AddMonster({0, 0, 5}), 2 * HP);
        Step(0.1f);
        return Signalled();
    };
    EXPECT_FALSE(kill(stage.Substitute()));
    EXPECT_FALSE(kill(&Caster()));
    EXPECT_TRUE(kill(stage.Substitute()));
    EXPECT_FALSE(kill(stage.Substitute()));

    stage.OnClickFuwen(1);
    stage.OnClickSkillDown(1);
    Step(0.1f);
    EXPECT_TRUE(IsUsing(*stage.Substitute(), Shot));
    // Letting the button go breaks the skill off, though it began just 0.1 seconds before.
    stage.OnClickSkillUp(1);
    EXPECT_FALSE(IsUsing(*stage.Substitute(), Shot));

    // Ending the stage removes the substitute without the consequence that his death in battle
    // has.
    Tell("Disactive");
    EXPECT_TRUE(RolesOf(Vehicle).empty());
    EXPECT_FALSE(Caster().IsDead()) << "this death is not the player's";
}

// Checks the harm as a running sum: 30 from a full magazine, 530 with the cannonball, 540 after
// one bullet more.
TEST_F(DungeonsTest, TheTurretFiresByItsMagazines) {
    Role& enemy = AddMonster({0, 0, 8});
    Start("CheckpointXiagulieche_paotai", Turret);
    auto& turret = base::Deref(CheckpointXiagulieche_paotai::Instance());
    const auto holdTrigger = [&](float seconds) {
        // The condition pulls the trigger and then yields false through the comma, so it's called
        // again until the seconds are over. The wait after that is for bullets still in the air.
        StepUntil([&] { return turret.GunCallback(), false; }, seconds);
        Step(0.4f);
    };
    EXPECT_EQ(Press("PVE.StartAttack(); return PVE.SkillCDTime(0)"), "0 ");
    holdTrigger(1.5f);
    // Three bullets of 10 are out after 0.4 seconds and refilling takes 2, so the rest of the 1.5
    // seconds adds nothing.
    EXPECT_EQ(HarmOn(&enemy), 30);
    Step(1);
    Press("PVE.StartBombSkill()");
    // The cannonball slows time to its CannonballSlowFactor while the camera follows it; pulling
    // the trigger meanwhile must have no effect.
    EXPECT_EQ(engine::Time::Scale(), 0.5f);
    holdTrigger(1);
    EXPECT_EQ(HarmOn(&enemy), 530) << "no gun while the camera flies";
    Step(2);
    // A tenth of a second is shorter than the BulletInterval of 0.2 and so lets a single bullet
    // go.
    holdTrigger(0.1f);
    EXPECT_EQ(HarmOn(&enemy), 540);

    Tell("Disactive");
    // After the end the trigger does nothing more, and the player stands at RoleEndPos.
    holdTrigger(1);
    EXPECT_EQ(HarmOn(&enemy), 540);
    EXPECT_TRUE(IsNear(Caster().Position(), {-5, 0, 0}, 0.2f));
}

// While a cannonball flies, the camera leaves its place in the rig. A story, a pause and the end
// of the stage must each bring it back at once.
TEST_F(DungeonsTest, AStoryAndTheEndOfTheTurretEndTheFlightBesideItsCannonball) {
    Load("CheckpointXiagulieche_paotai", Turret);
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 300, "storyType": 3, "cameraType": 1, "vRot": {"_y": 77}}]})");
    const Engine::Camera::GameCamera& camera = *CamerasManager::Current();
    // The flight shows as an offset of the camera inside its rig, so an offset of zero means that
    // it is over or has not begun.
    const auto isStraight = [&] { return IsNear(camera.CameraTrans()->LocalPosition(), {}, 0.1f); };
    for (const char* happens : {"Story(300)", "Stage(1,Pause)", "Stage(1,Disactive)"}) {
        SCOPED_TRACE(happens);
        Tell("Active");
        // Longer than the CannonballCDTime of 9, so that the cannon can fire again on each pass.
        Step(10);
        base::Deref(CheckpointXiagulieche_paotai::Instance()).BombCallback();
        Step(0.1f);
        EXPECT_FALSE(isStraight());
        Man::Event().Send(happens);
        Step(0.5f);
        EXPECT_TRUE(isStraight());
        if (Man::Story()->IsRuning()) {
            // The turret must not turn the view back to its barrel while the story shows its own
            // angle of 77.
            EXPECT_NEAR(camera.GetRigAngle().y, 77, 0.1f) << "not that of the barrel";
        }
    }
    Tell("Active");
    Step(0.5f);
    // A view frozen from elsewhere likewise goes before that of the barrel, though the turret is
    // still manned.
    CamerasManager::Current()->FrozenCamera({5, 5, 5}, {0, 90, 0});
    Step(0.1f);
    EXPECT_NEAR(camera.GetRigAngle().y, 90, 0.1f) << "for a screen";
}

// Steers frame by frame and compares where mark 3, the barrel, points.
TEST_F(DungeonsTest, TheBarrelTurnsWithinItsLimits) {
    Start("CheckpointXiagulieche_paotai", Turret);
    auto& turret = base::Deref(CheckpointXiagulieche_paotai::Instance());
    const auto steer = [&](base::Vec2 stick, int frames) {
        while (frames-- > 0) turret.Steer(stick);
        return Marked(3).Forward();
    };
    const auto turned = [](float pitch, float yaw) { return base::Quat::Euler({pitch, yaw, 0}) * Vec3::Forward; };
    // Half a stick at 100 degrees a second gives 10 degrees in 10 frames of 0.02 seconds. The tiny
    // share of 0.02 on the other axis is expected to turn nothing.
    EXPECT_TRUE(IsNear(steer({0.5f, 0.02f}, 10), turned(0, 10)));
    // Full stick upwards for two frames gives 4 degrees, negative because a barrel that rises has
    // a negative pitch. The yaw stays at the 10 reached before.
    EXPECT_TRUE(IsNear(steer({0.06f, 1}, 2), turned(-4, 10)));
    // A hundred frames would turn it by 120 degrees each way, so it must come to rest at the
    // limits, 10 and -30.
    EXPECT_TRUE(IsNear(steer({-0.6f, -0.6f}, 100), turned(10, -30)));
}

// A normal attack would make the player leave his place, so the button must not start one while he
// sits in the turret.
TEST_F(DungeonsTest, TheGunnerKeepsHisSeatWhateverButtonIsTapped) {
    AddMonster({0, 0, 5});
    Caster().Skill()->AddNormalAttack(Shot);
    const Client::MainPlayerCommand& buttons = Client::Command();
    const auto attack = [&] {
        buttons.UseAttack(ClientLogic::SP_SKILL1, ClientLogic::INVALID_ID, true);
        Step(0.2f);
        // Either state means that the button was obeyed: he strikes, or he runs towards the enemy
        // first.
        return Caster().Behavior().IsCurrentState<AttackSpell>() || Caster().Behavior().IsCurrentState<Rush>();
    };
    Start("CheckpointXiagulieche_paotai", Turret);
    EXPECT_FALSE(attack());
    EXPECT_TRUE(IsNear(Caster().Position(), Marked(2).Position(), 0.1f));
    Tell("Disactive");
    // The same tap has to work again afterwards; otherwise the first result would prove nothing.
    EXPECT_TRUE(attack());
}

// Leftover speed from a push or a throw must neither carry him off his seat nor act on him once he
// leaves it.
TEST_F(DungeonsTest, AGunnerWhoIsThrownAsHeBoardsTakesHisSeatAndStandsAfterwards) {
    Load("CheckpointXiagulieche_paotai", MergeFields(Turret, R"("RoleEndPos": [-5, 1, 0])"));
    for (const bool isPushed : {false, true}) {
        Caster().SetPosition({3, 0, 3});
        isPushed ? Caster().Motion().AddForceSpeed({9, 0, 0}) : Caster().Motion().AddFlyForceSpeed({3, 9, 0}, 0, 0);
        Step(0.1f);
        Tell("Active");
        // Looks for two seconds for a moment in which he is away from the seat, and must find
        // none.
        EXPECT_FALSE(StepUntil([&] { return !IsNear(Caster().Position(), Marked(2).Position(), 0.1f); }, 2));
        Tell("Disactive");
        Step(0.1f);
        // RoleEndPos lies at height 1 here, but he is expected at 0, that is, on the ground and
        // not hanging in the air.
        EXPECT_TRUE(IsNear(Caster().Position(), {-5, 0, 0}, 0.05f));
    }
}

// The player shares the turret's fate in proportion: a blow of 50 against a PaotaiHP of 500 costs
// him a tenth, and another 450 bring both down.
TEST_F(DungeonsTest, ThePlayerFallsWithTheTurret) {
    Start("CheckpointXiagulieche_paotai", Turret);
    auto& body = base::Deref(Marked(1).Get<PaotaiRole>());
    const auto hit = [&](float attack) {
        // A blank harm with nothing but an attack value, so that no attacker's attributes mix into
        // the sum.
        const HarmInfo::Ptr harm = HarmInfo::CreatBlank();
        harm->attackerAtt.attack = attack;
        body.Hurt(*harm);
    };
    hit(50);
    EXPECT_FLOAT_EQ(Caster().HP(), 0.9f * HP);
    hit(450);
    EXPECT_TRUE(Caster().IsDead());
    EXPECT_FALSE(body.IsTargetAvailable());
    Step(3);
    Caster().Resurrection();
    Revive();
    // The revival mans the turret again: player in his seat, HP full, and the body open to attack
    // as before.
    EXPECT_TRUE(IsNear(Caster().Position(), Marked(2).Position(), 0.1f)) << "back at the turret";
    EXPECT_EQ(Caster().HP(), HP);
    EXPECT_TRUE(body.IsTargetAvailable());
}

// Goes through a whole flight: the mount carries rider and scenery, survives blows at 1 HP, is
// revived, rushes, and is struck once more after the map is won.
TEST_F(DungeonsTest, TheMountCarriesThePlayerAndCannotDie) {
    const base::Ref<Role> boss = Man::Roles()->CreatRole(Boss, {0, 0, 30}, {}, true);
    Start("CheckpointTiankongzhicheng", Flight);
    const base::Ref<Role> mount = RolesOf(Vehicle).at(0);
    mount->SetPosition({0, 5, 8});
    Step(0.1f);
    EXPECT_TRUE(IsNear(Caster().Position(), mount->Position(), 2.5f));
    // Mark 1 is among the SceneObjectID entries and travels along: the mount went 8 forward, so it
    // goes from z 0 to 8 and keeps its height.
    EXPECT_TRUE(IsNear(Marked(1).Position(), {0, 1, 8}, 0.1f));

    HeardEvents events;
    // Ten times its HP leaves the mount at 1 and puts the rider in the neutral group. Event 114
    // may come for the first blow alone, or the way to a revival would open twice.
    for (int blows = 0; blows < 2; ++blows) {
        Strike(boss.Get(), *mount, 10 * HP);
        EXPECT_EQ(mount->HP(), 1);
        EXPECT_EQ(Caster().Group(), GroupType::Neutral);
        EXPECT_EQ(events.Take().starts_with("114("), blows == 0) << "the way to a revival, once";
    }
    Revive();
    EXPECT_EQ(mount->HPPecent(), 1);
    EXPECT_EQ(Caster().Group(), GroupType::Player);

    int deaths = 0;
    // Counts the deaths of the boss, because being swept away must look to others like one
    // ordinary death and not like two or none.
    boss->AddEvent(EventNotify::Death, [&](auto&&...) { ++deaths; });
    Step(1.5f);
    // Shot is the RushSkillID of the row, and the boss stands 30 away, far beyond its range of 9.
    // He vanishes because ClearMonsterID names him, not because he was hit.
    ASSERT_TRUE(Use(*mount, Shot, nullptr));
    Step(1.5f);
    EXPECT_FALSE(boss) << "the rush has swept it away";
    EXPECT_EQ(deaths, 1) << "its wave goes on without it";

    // Once the map is finished, a deadly blow still leaves 1 HP but must no longer offer a
    // revival.
    Man::Copy()->FinshCopyMap();
    events.Take();
    Strike(nullptr, *mount, 10 * HP);
    EXPECT_EQ(mount->HP(), 1);
    EXPECT_EQ(events.Take().find("114("), std::string::npos) << "the map is won";
}

// The row of this mount is weak on purpose, 50 HP and an attack of 7, so that values equal to the
// rider's can't have come from it.
TEST_F(DungeonsTest, TheMountIsAsStrongAsItsRiderAndUpThereThoughItsModelComesLate) {
    constexpr int WeakMount = 52, LateModel = 9077;
    AddModel(LateModel, TestAssets::Late);
    AddRoleRow({.hp = 50, .attack = 7, .row = R"("mModel": 9077)"}, WeakMount);
    Start("CheckpointTiankongzhicheng", MergeFields(Flight, R"("HorseSID": 52)"));
    const base::Ref<Role> mount = RolesOf(WeakMount).at(0);
    // The model arrives after the flight has begun. Its late arrival must not reset the HP, the
    // attack or the height of 5 given by HorsePos.
    assets.Deliver(LateModel);
    ASSERT_TRUE(StepUntil([&] { return mount->IsRender(); }, 1));
    Step(0.1f);
    EXPECT_EQ(mount->HP(), HP);
    EXPECT_EQ(mount->Attribute().GetAttrByIndex(EnumComAttr_ATTACK), Attack);
    EXPECT_NEAR(mount->Position().y, 5, 0.01f);
}

// What flies along with the mount, a scene object and a spawn trigger, must start from its
// original place each time, not from where the last flight left it.
TEST_F(DungeonsTest, EachFlightBeginsWithItsCompanyInItsPlace) {
    engine::Node* nest = engine::Node::Create("nest");
    nest->SetPosition({0, 0, 9});
    engine::Node::Create("point", nest);
    auto& wave = *nest->Add<MobSpawnTrigger>();
    wave.ID = 12;
    // The trigger must be known to the manager before the stage is loaded, since the row names it
    // by its id 12.
    SceneObjectManager::Instance().Regist(wave);
    Load("CheckpointTiankongzhicheng", Flight + R"(, "SpawnMonsterID": [12])");
    for (int flights = 0; flights < 3; ++flights) {
        Tell("Active");
        Step(0.1f);
        EXPECT_TRUE(IsNear(Marked(1).Position(), {0, 1, 0}, 0.1f));
        EXPECT_TRUE(IsNear(wave.GetPointsAncher().positions.at(0), {0, 0, 9}, 0.1f));
        RolesOf(Vehicle).at(0)->SetPosition({0, 5, 8});
        Step(0.1f);
        EXPECT_TRUE(IsNear(Marked(1).Position(), {0, 1, 8}, 0.1f));
        // The mount moves by 8, so the point goes from 9 to 17. Without a return, the second
        // flight would begin at 17 and fail the check above.
        EXPECT_TRUE(IsNear(wave.GetPointsAncher().positions.at(0), {0, 0, 17}, 0.1f));
        Tell("Disactive");
    }
}

// Event 114 announces the panel of a death and 115 takes it back. Going on and ending the flight
// must each send the second one.
TEST_F(DungeonsTest, NoPanelOfADeathOutlivesTheFlight) {
    HeardEvents events;
    Load("CheckpointTiankongzhicheng", Flight);
    for (const char* operation : {"Continue", "Disactive"}) {
        SCOPED_TRACE(operation);
        Tell("Active");
        Strike(nullptr, *RolesOf(Vehicle).at(0), 10 * HP);
        EXPECT_TRUE(events.Take().starts_with("114("));
        Tell(operation);
        EXPECT_EQ(events.Take(), "115()");
    }
}

// Removes one part after the other and fires both weapons. The stage must run without any of them,
// and a weapon falls silent only if its own muzzle is gone.
TEST_F(DungeonsTest, ATurretDoesWithoutAPartThatItsMapLacks) {
    constexpr int CannonMuzzle = 4, GunMuzzle = 6;
    Role& enemy = AddMonster({0, 0, 8});
    Load("CheckpointXiagulieche_paotai", Turret);
    for (int part = 1; part <= 6; ++part) {
        SCOPED_TRACE(part);
        Unload();
        // Read before the part is destroyed, because it's put back at the same place at the end of
        // the pass. Each pass thus lacks just one part.
        const Vec3 place = Marked(part).Position();
        engine::DestroyNow(&Marked(part));
        Man::Checkpoint()->LoadMapCp(MapID);
        Tell("Active");
        const float before = HarmOn(&enemy);
        auto& turret = base::Deref(CheckpointXiagulieche_paotai::Instance());
        turret.BombCallback();
        Step(3);
        turret.Steer({1, 1});
        turret.GunCallback();
        Step(1);
        // A cannonball and one bullet do 510 harm. Without mark 4 it's 10, without mark 6 it's
        // 500, and the loss of the other parts changes nothing.
        EXPECT_EQ(HarmOn(&enemy) - before, (part == CannonMuzzle ? 0 : 500) + (part == GunMuzzle ? 0 : 10));
        Mark(part, place);
    }
}

// Here the lists have a single entry each, one button and one platform, so Jumpback has no next
// platform and must return to the only one.
TEST_F(DungeonsTest, AStageOfOnePlatformGoesOnThere) {
    const std::string oneButton = base::Replace(Shooting, R"(, {"fuwenID": 2}, {"fuwenID": 1}, {"fuwenID": 1})", "");
    Start("CheckpointLonghaihuangdi1",
          oneButton + R"("JumpbackSkillID": 203, "SubstitudeTran": [{}], "CameraTran": [)" + Eye + "]");
    const Role& substitute = *base::Deref(CheckpointLonghaihuangdi1::Instance()).Substitute();
    for (const auto& [operation, goal] : {std::pair("UseJumpSkill,0", Vec3(10, 0, 0)), {"Jumpback", Vec3()}}) {
        Tell(operation);
        EXPECT_TRUE(StepUntil([&] { return IsNear(substitute.Position(), goal, 1); })) << operation;
        Step(3);
    }
}

// Both stages answer to the same Instance. When the first ends after the second has begun, it must
// leave alone what now belongs to the second: substitute, input and player.
TEST_F(DungeonsTest, AStageThatEndsTakesNothingFromTheNextOfItsKind) {
    // The second stage parks the player at height 9, without gravity. If the first one gave him
    // his gravity back on ending, he would fall.
    const std::string aloft = base::Replace(ThreePlatforms, "[-20, 0, 0]", "[-20, 9, 0]");
    LoadAll({{"CheckpointLonghaihuangdi1", ThreePlatforms}, {"CheckpointLonghaihuangdi1", aloft}});
    for (const auto& [stage, operation] : {std::pair(1, "Active"), {2, "Active"}, {1, "Disactive"}})
        TellStage(stage, operation);
    ASSERT_TRUE(CheckpointLonghaihuangdi1::Instance());
    const Role* substitute = CheckpointLonghaihuangdi1::Instance()->Substitute();
    EXPECT_EQ(Man::Input()->CurrentControlObject().As<Role>(), substitute);
    EXPECT_EQ(RolesOf(Vehicle), std::vector<base::Ref<Role>>{const_cast<Role*>(substitute)});
    EXPECT_FALSE(Caster().Motion().UseGravity());
    TellStage(2, "Disactive");
    EXPECT_FALSE(CheckpointLonghaihuangdi1::Instance());
    EXPECT_EQ(Man::Input()->CurrentControlObject().As<Role>(), &Caster());
    EXPECT_TRUE(Caster().Motion().UseGravity());
}

// Tries each ordered pair of the three kinds. The second stage must show the view it has when it
// runs alone, although the first ends after it.
TEST_F(DungeonsTest, TheNextStageKeepsTheCameraWhenTheOneBeforeItEnds) {
    // A lens of its own for the second kind, so that fov and far distance tell whose camera
    // settings are in force.
    const std::string lens = R"("CameraFov": 60, "CameraFar": 500)", other = R"("CameraFov": 40, "CameraFar": 900)";
    LoadAll({{"CheckpointLonghaihuangdi1", ThreePlatforms},
             {"CheckpointLonghaihuangdi2", base::Replace(OnePlatform, lens, other)},
             {"CheckpointXiagulieche_paotai", Turret}});

    auto& camera = *CamerasManager::Current();
    camera.SetTarget(&Caster());
    camera.SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, true);
    // Neither 500 nor 900, the values of the stages, so a far distance of 700 at the end can only
    // be the one set here.
    camera.SetFar(700);
    // Position, angle, fov and far distance in one text, so a single comparison covers them and a
    // failure prints both views.
    const auto view = [&] {
        return camera.GetRigPosition().ToString() + camera.GetRigAngle().ToString() + " " +
               std::to_string(camera.GetFov()) + " " + std::to_string(camera.GetOrignFar());
    };
    Caster().SetPosition({0, 0, 30});
    Step(1);
    for (int second = 1; second <= 3; ++second) {
        TellStage(second, "Active");
        // Recorded while the stage runs with no other before it; this is the measure for the pairs
        // that follow.
        const std::string own = view();
        TellStage(second, "Disactive");
        for (int first = 1; first <= 3; ++first) {
            if (first == second) continue;
            SCOPED_TRACE(std::to_string(first) + " before " + std::to_string(second));
            TellStage(first, "Active");
            TellStage(second, "Active");
            TellStage(first, "Disactive");
            Step(1);
            EXPECT_EQ(view(), own);
            TellStage(second, "Disactive");
            // Moves the player after both stages have ended. The rig reaches z 30 only if the
            // camera follows him again.
            Caster().SetPosition({0, 0, 30});
            Step(2);
            EXPECT_TRUE(IsNear(camera.GetRigPosition(), {0, 0, 30}, 0.5f));
            EXPECT_EQ(camera.GetOrignFar(), 700);
        }
    }
}

namespace {

/// With a joystick that goes 100 pixels far.
class SteeredStages : public DungeonsTest {
protected:
    // The stick is added first and given time to appear; after that the panel is told to show the
    // controls.
    SteeredStages() {
        AddJoystick(*this);
        Step(0.2f);
        PanelManager::Current()->ShowControl(true);
    }
    /// For half a second, so many pixels to the right.
    void Push(float pixels) {
        // Goes through touches like a real finger: down at the middle of the stick, a move, half a
        // second of holding, and up. ThumbWay turns the wanted direction into one on the screen.
        engine::Input& fingers = engine::Input::Get();
        fingers.TouchDown(1, {150, 120});
        Step();
        fingers.TouchMove(1, base::Vec2(150, 120) + ThumbWay({pixels, 0}));
        Step(0.5f);
        fingers.TouchUp(1, {150, 120});
        Step();
    }
};

// A shot of the turret: the fields that change its row, how far the enemy must be pushed, and
// whether he is thrown into the air.
struct Blow {
    std::string row;
    Vec3 push;
    bool throws = false;
};
class TurretShots : public DungeonsTest, public testing::WithParamInterface<Blow> {};

// A kind of stage with its row. What it may leave behind after an unload is listed in stays,
// normally nothing.
struct Special {
    std::string kind, row;
    Names stays = {};
};

// For rules that hold for each of the four kinds, where the suite below is limited to the two
// stages that have a substitute.
class InterruptedDungeons : public DungeonsTest, public testing::WithParamInterface<Special> {};
class SubstituteStages : public DungeonsTest, public testing::WithParamInterface<Special> {};

} // namespace

TEST_F(SteeredStages, TheAimMovesAsFarAsTheStickIsPushed) {
    Start("CheckpointLonghaihuangdi1", ThreePlatforms);
    auto& stage = base::Deref(CheckpointLonghaihuangdi1::Instance());
    const auto moveBy = [&](float pixels) {
        // Both pushes start from the same place, so that the x read afterwards is the distance
        // moved.
        stage.IndicatorMoveHere({0, 0, 10});
        Push(pixels);
        stage.OnClickFuwen(1);
        stage.OnClickSkillDown(1);
        return stage.Substitute()->Data().CurrentSkillTargetPoint.x;
    };
    const float full = moveBy(300);
    EXPECT_GT(full, 1);
    // The stick goes 100 pixels far, so 300 count as full and 40 as 0.4 of it.
    EXPECT_NEAR(moveBy(40) / full, 0.4f, 0.05f);
}

TEST_F(SteeredStages, TheBarrelTurnsAsFarAsTheStickIsPushed) {
    // At 100 degrees a second, half a second turns 50 degrees, which the usual limit of 30 would
    // cut off and so spoil the ratio. Even with the 20 degrees of the second push it stays below
    // 90.
    Load("CheckpointXiagulieche_paotai", MergeFields(Turret, R"("CamHorizontal": [-90, 90])"));
    const auto turnBy = [&](float pixels) {
        Tell("Active");
        const float before = Marked(3).EulerAngles().y;
        Push(pixels);
        return Marked(3).EulerAngles().y - before;
    };
    const float full = turnBy(300);
    EXPECT_GT(full, 40);
    EXPECT_NEAR(turnBy(40) / full, 0.4f, 0.05f);
}

// The enemy stands at z 8 and the shots come from the origin, so a push of 2 must leave him at z
// 10.
TEST_P(TurretShots, PushWhomTheyHit) {
    Load("CheckpointXiagulieche_paotai", MergeFields(Turret, GetParam().row));
    Role& enemy = AddMonster({0, 0, 8});
    Tell("Active");
    Step(0.5f);
    auto& turret = base::Deref(CheckpointXiagulieche_paotai::Instance());
    // The row itself tells which weapon to fire: its first field begins with Cannon or with
    // Bullet.
    GetParam().row.starts_with("\"Cannon") ? turret.BombCallback() : turret.GunCallback();
    ASSERT_TRUE(StepUntil([&] { return HitsOn(&enemy) > 0; }));
    Step(0.1f);
    // Asked shortly after the hit, while he would still be in the air; his place is checked 3
    // seconds later, when he has come to rest.
    EXPECT_EQ(enemy.GetStateValue(Hit_Flying), GetParam().throws);
    Step(3);
    EXPECT_TRUE(IsNear(enemy.Position(), Vec3(0, 0, 8) + GetParam().push, 0.5f)) << enemy.Position().ToString();
}

INSTANTIATE_TEST_SUITE_P(Content, TurretShots,
                         testing::Values(Blow{R"("BulletHurtDis": 0)", {}}, Blow{R"("BulletHurtDis": 2)", {0, 0, 2}},
                                         Blow{R"("BulletHurtDis": 2, "BulletHurtHeight": 3)", {0, 0, 2}, true},
                                         Blow{R"("CannonballHurtDis": 2)", {0, 0, 2}},
                                         Blow{
                                             R"("CannonballHurtDis": 2, "CannonballHurtHeight": 3)", {0, 0, 2}, true}));

// Runs twice, the second time with the stage paused after the fall, and must give the same result.
TEST_P(SubstituteStages, ARevivalBringsANewSubstitute) {
    Start(GetParam().kind, GetParam().row);
    for (const bool isPaused : {false, true}) {
        SCOPED_TRACE(isPaused);
        const base::Ref<Role> fallen = RolesOf(Vehicle).at(0);
        fallen->Die();
        if (isPaused) Tell("Pause");
        EXPECT_TRUE(Caster().IsDead());
        Step(4);
        HeardEvents events;
        // A second revival follows at once. It must not add another substitute, so exactly one is
        // expected below.
        for (int revivals = 0; revivals < 2; ++revivals) {
            Caster().Resurrection();
            Revive();
            Step(1.5f);
        }
        // The listener was created after the fall, so a share of 1 can only come from the
        // revivals.
        EXPECT_NE(events.Take().find("173(1,"), std::string::npos) << "the bar is full again";
        ASSERT_EQ(RolesOf(Vehicle).size(), 1u);
        const Role& risen = *RolesOf(Vehicle)[0];
        EXPECT_TRUE(IsNear(risen.Position(), {}, 0.5f));
        EXPECT_EQ(risen.HP(), HP);
        EXPECT_EQ(risen.Group(), GroupType::Player);
        EXPECT_EQ(Man::Input()->CurrentControlObject().As<Role>(), &risen);
        EXPECT_TRUE(IsNear(Caster().Position(), {-20, 0, 0}, 0.2f)) << "where he waits";
    }
    Tell("Disactive");
    EXPECT_FALSE(Caster().IsDead());
}

// Each kind occurs once in the list, so it can serve as the name of its test.
INSTANTIATE_TEST_SUITE_P(Content, SubstituteStages,
                         testing::ValuesIn(std::vector<Special>{{"CheckpointLonghaihuangdi1", ThreePlatforms},
                                                                {"CheckpointLonghaihuangdi2", OnePlatform}}),
                         [](const auto& info) { return info.param.kind; });

// A story's shot must stay undisturbed by a stage, whether that begins during the story or before
// it. Afterwards the view of the stage appears.
TEST_P(InterruptedDungeons, ShowTheirOwnViewAfterAStorysShot) {
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 300, "storyType": 3, "cameraType": 1, "vPos": {"_x": 70}}]})");
    const Engine::Camera::GameCamera& camera = *CamerasManager::Current();
    Start(GetParam().kind, GetParam().row);
    // Recorded from a first run, after which the stage is unloaded and the rig moved away, so that
    // the view can't just be a remnant.
    const Vec3 own = camera.GetRigPosition();
    Unload();
    Step(4);
    CamerasManager::Current()->SetRigPosition({0, 0, 9});
    Man::Checkpoint()->LoadMapCp(MapID);
    for (const bool hasBegun : {false, true}) {
        Man::Event().Send("Story(300)");
        Step(0.2f);
        // In the first pass the stage begins during the shot; in the second it has been running
        // since then.
        if (!hasBegun) Tell("Active");
        EXPECT_EQ(camera.GetRigPosition(), Vec3(70, 0, 0));
        Step(3);
        // The flight sets no camera place of its own here, so the rig returns to where it was put
        // before, z 9.
        EXPECT_EQ(camera.GetRigPosition(), GetParam().kind == "CheckpointTiankongzhicheng" ? Vec3(0, 0, 9) : own);
    }
}

// The camera may be in other hands when a stage ends. The stage must not tear it away, yet once
// it's released the camera must be back with the player, with its old lens.
TEST_P(InterruptedDungeons, GiveTheCameraBack) {
    auto& camera = *CamerasManager::Current();
    camera.SetTarget(&Caster());
    camera.SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, true);
    camera.SetFar(700);
    const float fov = camera.GetFov();
    engine::Node& film = *engine::Node::Create("film");
    engine::Node::Create("Camera001", &film);
    Load(GetParam().kind, GetParam().row);
    // Pairs of taking the camera and giving it back: nobody at all, a frozen view, a shot and an
    // animation.
    const std::pair<std::function<void()>, std::function<void()>> others[] = {
        {[] {}, [] {}},
        {[&] {
             camera.FrozenCamera({0, 0, -50}, {});
         },
         [&] { camera.StartRecover(); }},
        {[&] {
             camera.ShowShot({0, 0, -50}, {});
         },
         [&] { camera.EndShot(); }},
        {[&] {
             camera.StartAnimation(film, {0, 0, -50}, {});
         },
         [&] { camera.ResetToDefautMod(); }}};
    for (const auto& [take, giveBack] : others) {
        Tell("Active");
        Step(1);
        take();
        // The stage ends while the other still holds the camera, which is the order that could
        // bring back the wrong settings.
        Tell("Disactive");
        Caster().SetPosition({0, 0, 30});
        Step(2);
        giveBack();
        Step(2);
        EXPECT_TRUE(IsNear(camera.GetRigPosition(), {0, 0, 30}, 0.5f));
        EXPECT_EQ(camera.GetFov(), fov);
        EXPECT_EQ(camera.GetOrignFar(), 700);
    }
    // A camera that is turned freely has an angle worth keeping: it must be the same after a stage
    // has come and gone.
    camera.SetCameraMod(Engine::Camera::CAMERA_MOD::FREE, true);
    camera.SetRigAngle({30, 120, 0});
    for (const char* operation : {"Active", "Disactive"}) Tell(operation);
    EXPECT_TRUE(IsNear(camera.GetRigAngle(), {30, 120, 0}, 0.1f));
}

// The first pass notes where the stage puts the player; the second does it again while a film has
// carried him off to around x 40.
TEST_P(InterruptedDungeons, TakeThePlayerOutOfTheFilmOfAQuickTimeEvent) {
    engine::Node::Create("Camera001", assets.Template(600, "rig"));
    AddToTable<QTEConfig>(R"({"data": {"1": {"class": "QTEBoss1000ConfigItem", "ID": 1, "scriptType": "QTEBoss1000",
        "cameraID": 600, "startCenterPos": {"_x": 40}, "stepStartClip": "attack", "endRolePosition": {"_x": 7}}}})");
    Load(GetParam().kind, GetParam().row);
    Vec3 place;
    for (const bool isInEvent : {false, true}) {
        if (isInEvent) {
            ASSERT_TRUE(Caster().QTE()->PlayQte(1, &AddMonster({0, 0, 3})));
            // Waits until he is really on the film's place; the stage would otherwise begin before
            // there was anything to interrupt.
            ASSERT_TRUE(StepUntil([&] { return Caster().Position().x > 30; }));
        }
        Tell("Active");
        Step(1);
        if (!isInEvent) place = Caster().Position();
        EXPECT_TRUE(IsNear(Caster().Position(), place, 0.1f));
        Tell("Disactive");
        Step(1);
    }
    EXPECT_LT(Caster().Position().x, 10) << "nor does he come back to the film's place";
}

// As before, the first pass gives the place to compare with. In the second he is tied to a mount
// at z 30, whose hold must yield to that of the stage.
TEST_P(InterruptedDungeons, HoldAlsoARiderWhereTheyPutHim) {
    Load(GetParam().kind, GetParam().row);
    Role& mount = AddMonster({0, 0, 30});
    Vec3 place;
    for (const bool rides : {false, true}) {
        if (rides) {
            mount.Body().AttachRole(Caster(), CHILD_EFFECT_POINT::TOP, {}, {});
            Caster().Motion().SetUseGravity(false);
            Step(0.5f);
        }
        Tell("Active");
        Step(1);
        if (!rides) place = Caster().Position();
        EXPECT_TRUE(IsNear(Caster().Position(), place, 0.1f));
        Tell("Disactive");
        Step(1);
    }
}

// Unloads each kind of stage in different conditions, some of them without the Disactive that
// would have ended it, and checks that the player is as he was.
TEST_P(InterruptedDungeons, GiveThePlayerBack) {
    const engine::Node* parent = Caster().GetTrans()->Parent();
    // Notes the state before the stage is loaded; LeftBehind later names what differs from it.
    Remember();
    Load(GetParam().kind, GetParam().row);
    for (const Names& operations : {Names{"Active"},
                                    {"Active", "Pause"},
                                    {"Active", "Pause", "Active"},
                                    {"Active", "Disactive", "Active", "Pause", "Continue"}}) {
        // Shows in a failure message which series of operations led to it.
        SCOPED_TRACE(testing::PrintToString(operations));
        for (const std::string& operation : operations) {
            Tell(operation);
            Step(0.2f);
        }
        Unload();
        Step(8);
        EXPECT_EQ(LeftBehind(), GetParam().stays);
        EXPECT_EQ(Caster().GetTrans()->Parent(), parent);
        EXPECT_TRUE(Caster().Motion().UseGravity());
        EXPECT_EQ(Caster().Group(), GroupType::Player);
        EXPECT_FALSE(Caster().IsDead());
        // The unload has removed the stage, so the next series needs it loaded again.
        Man::Checkpoint()->LoadMapCp(MapID);
    }
}

// The flight is allowed to leave its entry in the input behind; the other kinds must leave
// nothing.
INSTANTIATE_TEST_SUITE_P(Content, InterruptedDungeons,
                         testing::ValuesIn(std::vector<Special>{{"CheckpointLonghaihuangdi1", ThreePlatforms},
                                                                {"CheckpointLonghaihuangdi2", OnePlatform},
                                                                {"CheckpointXiagulieche_paotai", Turret},
                                                                {"CheckpointTiankongzhicheng", Flight, {"input"}}}),
                         [](const auto& info) { return info.param.kind; });

// The opponent of a beam is found by its row; that of the player is 9000.
TRIALS(VehicleSkills,
       SkillCase{.script = "SkillVehicleJump",
                 .row = R"("JumpHeight": 3, "ShakeDelayTime": 0.2)",
                 .prepare =
                     [](Fight& fight) {
                         // The jump goes to the target point and not to an enemy, so the point has
                         // to be set before the skill starts.
                         fight.Caster().Data().CurrentSkillTargetPoint = fight.OnGround({8, 0, 0});
                     },
                 .hits = {0, 0},
                 .endsAt = {{8, 0, 0}}},
       SkillCase{.script = "SkillVehicleYindao",
                 .row = Fight::Stages(1, 1, R"("targetStaticID": 9000, "magYindao": 60, "totalTime": 2.9)"),
                 .base = R"("hasAnimation": false)",
                 .prepare = [](Fight&) { AddBeam(); },
                 .hits = {2, 0},
                 .takes = 2.9f},
       SkillCase{.script = "SkillVehicleYindao",
                 .variant = "WithoutItsOpponent",
                 .row = Fight::Stages(1, 1, R"("targetStaticID": 51, "magYindao": 60, "totalTime": 2.9)"),
                 .hits = {0, 0},
                 .takes = 0},
       SkillCase{.script = "SkillVehicleYindao2",
                 .row = MergeFields(DuelRow, R"("targetStaticID": 9000)"),
                 .base = R"("hasAnimation": false)",
                 .prepare = [](Fight&) { AddBeam(); },
                 .hits = {2, 0},
                 .takes = 1.6f},
       SkillCase{.script = "SkillVehicleZhuanHua",
                 .row = Fight::Stages(1, 0, R"("maxCount": 1, "maxHPPercen": 0.1, "hitRange": 5)"),
                 .byPlayer = true,
                 .prepare = [](Fight& fight) { fight.Caster().Attribute().SetHP(Fight::HP / 2); },
                 .hits = {0, 0},
                 .check =
                     [](Fight& fight) {
                         // Both enemies are gone, but maxCount 1 lets a single one take their
                         // place: with the caster that makes two roles. His HP rises by
                         // maxHPPercen, from 0.5 to 0.6.
                         EXPECT_FALSE(fight.enemies[0] || fight.enemies[1]);
                         EXPECT_EQ(Man::Roles()->Roles().size(), 2u) << "there was room for one";
                         EXPECT_FLOAT_EQ(fight.Caster().HP(), 0.6f * Fight::HP);
                     },
                 .stays = {"roles"}});

// One skill runs throughout while the stick changes, so each step continues from the state the
// last one left.
TEST(SkillTiankongFly, FollowsTheStickButNotDuringABurst) {
    Fight fight;
    Role& bird = fight.AddMonster({0, 10, 0});
    // Without this it would sink by itself, and the first check, that an idle stick moves nothing,
    // would fail.
    bird.Motion().SetUseGravity(false);
    Fight::AddSkill(Shot, "SkillTiankongFly", R"("flyNormalSpeed": 2, "flyForwardSpeed": 10, "flyForwardTime": 1)",
                    R"("hasAnimation": false, "targetType": 1)");
    ASSERT_TRUE(Fight::Use(bird, Shot, nullptr));
    // Holds the stick one way for some seconds and returns the distance covered, so the results
    // don't depend on where the flight has got to.
    const auto fly = [&](Vec3 stick, float seconds) {
        const Vec3 from = bird.Position();
        bird.Data().CurrentDirection = stick;
        fight.Step(seconds);
        return bird.Position() - from;
    };
    EXPECT_TRUE(IsNear(fly({}, 0.5f), {}, 0.1f));
    // The stick's length doesn't matter, only its direction: (-3, 4) has length 5, which gives
    // (-0.6, 0.8), and at speed 2 this is (-1.2, 1.6) in a second.
    EXPECT_TRUE(IsNear(fly({-3, 4, 0}, 1), {-1.2f, 1.6f, 0}, 0.1f));
    // A push along z starts the burst: half a second at speed 10 gives 5.
    EXPECT_TRUE(IsNear(fly({0, 0, 1}, 0.5f), {0, 0, 5}, 0.3f));
    // The burst has half a second left, which brings another 5 along z whatever the stick says.
    // The other half runs at speed 2 and gives 1 along x.
    EXPECT_TRUE(IsNear(fly({1, 0, 0}, 1), {1, 0, 5}, 0.3f));
}
