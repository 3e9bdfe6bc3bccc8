/*
 * Runs boss, mount and vehicle skill scripts in small staged fights and checks hits, buffs,
 * health, positions and spawned roles. A case is a SkillCase holding a script name, a JSON row and
 * the outcome it expects; With puts the setup of the shared magic objects, buff and summon row in
 * front of the case's own prepare step. The steps are functions that take the Fight, so helpers
 * such as AimAt, MarkedAfter and HealthIs build them from values and cases plug them in as
 * prepare, play or check. The rows refer to the props by number, so the enums, AddProps and the
 * JSON text have to agree. One test outside the tables drives a Fight by hand, because it destroys
 * the caster midway.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/playback/Animator.h"
#include "support/game/Trials.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RoleBody.h"
#include "world/buffs/RoleBuff.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/scene/SceneObject.h"

// The scripts of bosses, mounts and vehicles.

namespace {

using base::Vec3;

// Rows name these by their numbers.
enum Magic { Homing = 501, Breath = 502, Straight = 503, Burning = 504, Field = 505, Charge = 506, Line = 507 };
// Mark is the buff the tests look for, and the other three are role rows. AddProps adds the row
// for Summon alone; cases that need Boss or Dragon add those rows themselves before creating the
// roles.
enum Other { Mark = 900, Summon = 701, Boss = 702, Dragon = 703 };

// Has to run before a skill row that names these numbers is used. The objects share two groups of
// fields: the flying ones live 2 s at speed 20, and the area ones share a radius setting and an
// effect. The timing fields then differ per object, so a changed lifetime here shifts the hit
// counts and waits of the cases below.
void AddProps(Fight& fight) {
    // A plain function pointer, called without a Fight, so these entries don't go through the
    // fight passed in. Default arguments aren't available through such a pointer, which means
    // every call has to spell out all three.
    const auto add = &Fight::AddScript<MagicObjectConfig>;
    // Ends in a comma and a space because each script appends its own last field; the area string
    // below does the same.
    const std::string flight = R"("lifeTime": 2, "speed": 20, "angleRotateScale": 100, )";
    const std::string area = R"("useRadius": true, "radiusuCorrect": 1, "areaEffectID": 9101, )";
    add(Homing, "MagicTraceBullet", flight + R"("bulletEffectID": 9101)");
    add(Breath, "MagicTraceObject", flight + R"("objectEffectID": 9101)");
    add(Straight, "MagicTraceBullet", flight + R"("bulletEffectID": 9101)");
    add(Burning, "MagicArea", area + R"("lifeTime": 0.5, "areaTime": 0.5, "checkTimes": 1)");
    add(Field, "MagicEnterExitArea", area + R"("lifeTime": 2, "areaTime": 2)");
    add(Charge, "MagicAreaDelayExplode", area + R"("lifeTime": 0.5, "delayExplodeTime": 0.2, "checkTimes": 1)");
    add(Line, "MagicLine", R"("connectCostTime": 0.2, "lineEffect": 9101)");
    Fight::AddBuff(Mark, "BuffOneEffect", {2});
    fight.AddRoleRow({}, Summon);
}

// The pointer found turns into true, and null into false.
bool IsMarked(Role& role) { return role.Ele<RoleBuff>()->GetRunningBuffByID(Mark); }
// Counts whatever roles the manager holds, the fighters included, so it is useful as a difference
// between two moments and not as an absolute number.
int RoleCount() { return static_cast<int>(Man::Roles()->Roles().size()); }
// Sets health to a share of Fight::HP instead of taking some away, so repeated calls don't add up:
// 0.5 twice still leaves one half.
void Wound(Role& role, float share) { role.Attribute().SetHP(Fight::HP * share); }

/// The case, with the magic objects, the buff and the summon in the tables.
SkillCase With(SkillCase trial) {
    // The old step is copied into the capture before the member is overwritten; reading
    // trial.prepare inside the lambda instead would refer to a local that is gone by the time the
    // step runs. The props come first so that the case's own step can already use them, as
    // AddTrigger does with the Summon row. A case without a prepare step leaves this empty, hence
    // the test before the call.
    trial.prepare = [more = trial.prepare](Fight& fight) {
        AddProps(fight);
        if (more) more(fight);
    };
    return trial;
}

// Builds a step that sets the point the vehicle skills aim at, separately from the enemy they are
// used on. The values are captured by copy since the step runs after this function has returned.
// Health is written even when not given: the default of 1 puts the caster at the full Fight::HP.
FightStep AimAt(Vec3 point, float health = 1) {
    return [=](Fight& fight) {
        fight.Caster().Data().CurrentSkillTargetPoint = fight.OnGround(point);
        Wound(fight.Caster(), health);
    };
}
/// Who has the buff after that time: the caster, and then each enemy.
FightStep MarkedAfter(float seconds, std::vector<bool> expected) {
    // The comparison covers length as well as content, so the list needs one entry for the caster
    // plus one for each entry in fight.enemies, including friends that a prepare step appended.
    // With two enemies, {false, true, false} means that the first enemy alone has the buff. Each
    // enemy is dereferenced, so this suits fights where they all still exist at that time.
    return [=](Fight& fight) {
        fight.Step(seconds);
        std::vector<bool> marked{IsMarked(fight.Caster())};
        for (const auto& enemy : fight.enemies) marked.push_back(IsMarked(*enemy));
        EXPECT_EQ(marked, expected);
    };
}
// The tolerance is one health point, not a share, which absorbs rounding of the float product.
FightStep HealthIs(float share) {
    return [=](Fight& fight) { EXPECT_NEAR(fight.Caster().HP(), Fight::HP * share, 1); };
}
/// The clip "rush" carries the caster at 10 m/s.
void LetRush(Fight& fight) {
    // The case has to supply a clip named "rush" through its clips field, as RushClip does,
    // because the result of the lookup is used without a check. The flag in the animation data and
    // the movement in the clip are set together.
    AnimationConfig::Instance().GetData(base::StringHash("rush"))->hasMove = true;
    const auto* animator = fight.Caster().Body().RoleTrans()->GetBelow<engine::Animator>();
    // The state is const here but the clip it points to is not, so the change lands in the clip
    // the animator's controller refers to.
    for (const auto& state : animator->Controller()->states)
        if (state.name == "rush") state.clip->rootMovement = {0, 0, 10};
}
/// Trigger 1 spawns a summon.
void AddTrigger(Fight&) {
    // The node stays inactive until the ID, the spawn point and the spawn entry are filled in, so
    // the trigger never becomes active with half its data. Activating it has to remain the last
    // step.
    engine::Node* node = engine::Node::Create("trigger");
    node->SetActive(false);
    engine::Node::Create("point", node)->SetLocalPosition({6, 0, 6});
    auto& trigger = *node->Add<MobSpawnTrigger>();
    trigger.ID = 1;
    MobSpawnData& entry = trigger.MobRoles.emplace_back();
    entry.RoleStaticID = Summon;
    entry.MinCount = entry.MaxCount = 1;
    node->SetActive(true);
}
// Waits for the running use to end, leaves a gap of 0.1 s and starts another on the first enemy,
// without waiting for that one to finish. A failed ASSERT_TRUE returns from this helper only, so
// the calling step goes on after it.
void UseAgain(Fight& fight) {
    ASSERT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), SkillCase::ID); }));
    fight.Step(0.1f);
    EXPECT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, &fight.Enemy()));
}

// Shorthand for the many rows with a single stage; the text is a list of JSON fields without outer
// braces.
std::string One(const std::string& more) { return Fight::Stages(1, 1, more); }
/// The first of a script's own values is 0.1.
const std::string Heals = R"("attValue": [1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0.1])";
// For cases that place their target farther away than the usual enemies, up to 18 m in this file.
const std::string Far = R"("spellDistance": 20)";
const std::vector<ArenaClip> Loop{{.name = "loop", .loop = true}};
// Carries its trailing comma, so it must stand in front of at least one more field.
const std::string Loops = R"("animationName": ["loop"], )";

// Shared by the case with the boss and dragon present and by the WithoutActors variant. The IDs
// 702 and 703 must match Boss and Dragon, which the first of those cases creates in its prepare
// step.
const std::string CutIn = Fight::Stages(2, 0, R"("skillDelay": 0.2, "delayTime": 0.2, "buffID": 900, "magicLineID": 502,
    "dragonID": 703, "bossID": 702, "fireTime": 0.4, "explodeEffectID": 9102, "explodeDelayTime": 0.1)");
// Four animation names for the four stages of the rows that use it, with "rush" as the second. It
// has no trailing comma, so a row that extends it begins its addition with one.
const std::string Rush =
    R"("animationName": ["attack", "rush", "attack", "attack"], "rushMaxTime": 1, "rotateTargetSpeed": 90)";
const std::vector<ArenaClip> RushClip{{.name = "rush", .loop = true}};
const std::string Cluster = One(R"("firstBulletID": 501, "firstBulletPos": [0, 2, 8], "explodeRadius": 0.6,
    "bulletID": 503, "fireCount": 5, "attackRange": [5])");
// Ends in a comma for the effectAni field that both cases append. Length 10 and width 2 decide who
// is hit: enemies straight ahead at 2 and 9 are, while one at 12 is too far and one at x = 3 is
// too far aside.
const std::string Throw =
    R"("effectID": 9101, "luodiEffectID": 9102, "flyTime": 0.5, "aniLength": [0.8, 0.6], "shakeTime": 0.1,
    "moveLength": 10, "moveWidth": 2, "fireTime": [0.2, 0.3], )";

} // namespace

// The parentheses of With keep the commas of each case together inside the macro call. The fields
// are designated initializers, so they have to follow the order in which SkillCase declares them.
// The hits list has one number per enemy, in the order of the enemies, and cases that share a
// script are told apart by variant.
TRIALS(
    BossSummonSkills,
    With({.script = "SkillSWLZZhaoHuan",
          .row = One(R"("cureBulletID": 501, "callMonsterID": [701], "callMonsterAmount": [3])"),
          .base = Heals,
          .prepare = AimAt({}, 0.5f),
          .play =
              [](Fight& fight) {
                  // Taken while the first use is under way. Across the rest of that use and the
                  // start of the second the count may rise by 3, one callMonsterAmount, and not by
                  // 6. The health check agrees with this: from 0.5 to 0.8 is three cures of 0.1.
                  const int before = RoleCount();
                  UseAgain(fight);
                  EXPECT_EQ(RoleCount(), before + 3);
              },
          .hits = {0, 0},
          .check = HealthIs(0.8f),
          .stays = {"roles", "role listeners"}}),
    With({.script = "SkillSWLZShengMingZhiXi",
          .row = CutIn,
          .prepare =
              [](Fight& fight) {
                  // The script looks for these two by ID, so both rows and roles must exist before
                  // the skill starts. They stand on either side at x = 5 and x = -5 and join the
                  // player's group. With them the skill takes 2.3 s; the variant without them ends
                  // after 0.2 s.
                  for (const auto [id, x] : {std::pair(Boss, 5.0f), {Dragon, -5.0f}})
                      Man::Roles()
                          ->CreatRole(fight.AddRoleRow({}, id), fight.OnGround({x, 0, 5}), {}, true)
                          ->SetGroup(GroupType::Player);
              },
          .play =
              [](Fight& fight) {
                  // Half a second is well inside the 2.3 s of the skill. The blow of 10 has no
                  // attacker, and the exact comparison demands that none of it gets through.
                  fight.Step(0.5f);
                  Fight::Strike(nullptr, fight.Caster(), 10);
                  EXPECT_EQ(fight.Caster().HP(), Fight::HP);
              },
          .hits = {0, 0},
          .takes = 2.3f}),
    With(
        {.script = "SkillSWLZShengMingZhiXi", .variant = "WithoutActors", .row = CutIn, .hits = {0, 0}, .takes = 0.2f}),
    With({.script = "SkillSWLZCiFu",
          .row = One(Loops +
                     R"("effectID": 9101, "scaleDelay": 0.2, "perScale": 0.1, "perTime": 0.1, "perInterval": 0.2,
              "scaleTimes": 3, "percent": 0.3, "duration": 2, "camDis": 2)"),
          .clips = Loop,
          .prepare = AimAt({}, 0.1f),
          .play =
              [](Fight& fight) {
                  // Health starts at 0.1 and two steps bring it to 0.6, so one step is worth 0.25.
                  // Four of them would reach 1.1, and the final check expects 1, the upper limit.
                  // The wait has to fall between the second and the third step.
                  fight.Step(1.2f);
                  HealthIs(0.6f)(fight); // two of four steps
              },
          .hits = {0, 0},
          .takes = 2,
          .check =
              [](Fight& fight) {
                  // The growth is separate from the healing: three scale steps of 0.1 make 1.3.
                  HealthIs(1)(fight);
                  EXPECT_NEAR(fight.Caster().Body().RelativeScaleBaseOrign(), 1.3f, 0.01f);
              },
          .staysAfterBreak = {"effects"}}),
    With({.script = "SkillSWLZHeiAnZhiDun",
          .row = One(R"("buffID": 900)"),
          .play = MarkedAfter(0.5f, {true, false, false}),
          .hits = {0, 0},
          .takes = 1}),
    With({.script = "SkillSWLZXuRuo",
          .row = One(Loops + R"("stayTime": 2.5)"),
          .clips = Loop,
          .hits = {0, 0},
          .takes = 2.5f}),
    With({.script = "SkillTiErZhiLi",
          .row = One(R"("buffID": [], "areaBuffID": [900], "deltaTime": 0.5, "totalTime": 1.2)"),
          .prepare =
              [](Fight& fight) {
                  // They are appended behind the two standard enemies, so they take the last two
                  // places in the marks and in the hits. The friend at 2 m gets the area buff and
                  // the one at 6 m does not.
                  for (const float x : {2.0f, 6.0f}) fight.enemies.push_back(&fight.AddMonster({x, 0, 0})); // friends
              },
          .play = MarkedAfter(1, {false, false, false, true, false}),
          .hits = {0, 0, 0, 0},
          .takes = 1.6f}));

// Distances here follow from speed and time. LetRush moves the caster at 10 m/s and rushMaxTime is
// 1, so a rush covers at most 10 m: it gets to the enemy at 8, striking the one at 4 on its way,
// while in FallsShort the enemy at 15 is out of reach and the caster stops near z = 10. The leap
// case waits for the buff on its target instead of a fixed time.
TRIALS(
    BossChargeSkills,
    With(
        {.script = "SkillSWLZTiaoYue",
         .row = Fight::Stages(
             5, 1,
             R"("animationName": ["attack", "attack", "loop", "loop", "attack"], "jumpHeight": 2, "areaID": 505, "buffID": 900, "warningEffectID": 9102)"),
         .base = Far,
         .clips = Loop,
         .enemies = {{0, 0, 8}, {0, 0, -2}},
         .play = [](Fight& fight) { EXPECT_TRUE(fight.StepUntil([&] { return IsMarked(fight.Enemy()); })); },
         .hits = {1, 0}}),
    With({.script = "SkillSWLZRushTarget",
          .row = Fight::Stages(4, 2, Rush),
          .base = Far,
          .clips = RushClip,
          .enemies = {{0, 0, 8}, {0, 0, 4}, {0, 0, -3}},
          .prepare = LetRush,
          .hits = {2, 1, 0},
          .takes = 2.7f}),
    With({.script = "SkillSWLZRushTarget",
          .variant = "FallsShort",
          .row = Fight::Stages(4, 2, Rush),
          .base = Far,
          .clips = RushClip,
          .enemies = {{0, 0, 15}},
          .prepare = LetRush,
          .hits = {0},
          .takes = 3,
          .check = [](Fight& fight) { EXPECT_NEAR(fight.Caster().Position().z, 10, 0.6f); }}),
    With({.script = "SkillSWLZRunThenRush",
          .row = Fight::Stages(4, 2, Rush + R"(, "runAni": "run", "runSpeed": 10, "targetPos": [6.25, 0, 0.25])"),
          .clips = RushClip,
          .hits = {0, 0},
          .endsAt = Vec3{6.25f, 0, 0.25f}}),
    With(
        {.script = "SkillSWLZHeiAnZhuanHua",
         .row = One(
             Loops +
             R"("stayTime": 2, "stayPoint": [5.25, 0, 0.25], "runSpeed": 10, "line": 507, "overEffect": 9102, "connectRoleID": 702)"),
         .clips = Loop,
         .prepare =
             [](Fight& fight) {
                 // The row names role 702 as the far end of the line, so the role must be there
                 // before the skill starts.
                 Man::Roles()->CreatRole(fight.AddRoleRow({}, Boss), fight.OnGround({5, 0, 5}), {}, true);
             },
         .play =
             [](Fight& fight) {
                 // At speed 10 the way of about 5.25 m takes roughly half a second, and the stay
                 // lasts 2 s. A look at 1.5 s therefore falls within the stay, while the line
                 // should be up.
                 fight.Step(1.5f);
                 EXPECT_TRUE(Man::Magic()->GetFirstMagicObjectByID(Line));
             },
         .hits = {0, 0},
         .endsAt = Vec3{5.25f, 0, 0.25f}}));

// Placement decides the results here. Of the two marked points, (0, 0, 2) catches the first enemy
// and (5, 0, 5) catches nobody, so one buff is expected. In the whirl case speed 3 for 0.7 s makes
// 2.1 m, so the creatLengh of 2 fits into the way once.
TRIALS(
    BossAreaSkills,
    With(
        {.script = "SkillSWLZBuSiYiZhi",
         .row = One(
             R"("totalCount": 2, "buffID": 900, "points": [[0, 0, 2], [5, 0, 5]], "radius": 1, "deltaTime": 0.2, "explodeTime": 0.8, "yujingEffect": 9101, "explodeEffect": 9102)"),
         .play = MarkedAfter(1.6f, {false, true, false}),
         .hits = {0, 0},
         .settles = 4}),
    With(
        {.script = "SkillSWLZHeiAnFuHua",
         .row = One(
             R"("areaID": [504, 504], "areaPos": [[0, 0, -2], [0, 0, 2]], "areaAngle": [[0, 0, 0], [0, 0, 0]], "warningEffectID": [9102, 9102], "delayCreatAreaTime": 1)"),
         .play =
             [](Fight& fight) {
                 // Together with the use made by the case itself this makes three. The first two
                 // each take an entry of areaID, one area behind the caster and one in front, so
                 // each enemy is hit once. The third use must still be accepted, since UseAgain
                 // expects that, but it adds no hit.
                 UseAgain(fight);
                 UseAgain(fight); // there is no third area
             },
         .hits = {1, 1}}),
    With(
        {.script = "SkillSWLZMinJieXuanFeng",
         .row = Fight::Stages(
             3, 1,
             R"("animationName": ["attack", "loop", "attack"], "loopTime": 0.7, "loopEffect": 9101, "creatLengh": 2, "areaID": 504, "moveSpeed": 3)"),
         .clips = Loop,
         .enemies = {{0, 0, 2}, {0, 0, -6}},
         .hits = {2, 0},
         .takes = 2.7f}));

// These cases check movement by where the caster ends up and attacks by which places are struck.
// The side cases put one enemy on each side: sideType 1 strikes the one at x = 2, while the push
// strikes the one at x = -2. In the rush bomb cases the caster is used up by its own explosion, so
// the check expects it to be gone.
TRIALS(
    SkyMountSkills,
    With({.script = "SkillTiankongMove",
          .row = One(Loops + R"("moveSpeed": 4)"),
          .clips = Loop,
          .prepare =
              [](Fight& fight) {
                  // Gives the skill a direction from its very start; the play step sets it again
                  // once the skill is running.
                  fight.Caster().Data().CurrentDirection = {1, 0, 0};
              },
          .play =
              [](Fight& fight) {
                  fight.Caster().Data().CurrentDirection = {1, 0, 0};
                  fight.Step(1);
                  // Clearing the direction ends the movement: one second at speed 4 leaves the
                  // caster at x = 4, which endsAt checks.
                  fight.Caster().Data().CurrentDirection = {};
              },
          .hits = {0, 0},
          .endsAt = Vec3{4, 0, 0}}),
    With({.script = "SkillTianKongAreaAttack",
          .row = One(R"("attackTime": [0.2, 0.5])"),
          .enemies = {{0, 0, 2}, {0, 0, -2}, {6, 0, 0}},
          .hits = {2, 2, 0},
          .takes = 1}),
    With({.script = "SkillTiankongRangeFire",
          .row = One(R"("harmTime": 0.5)"),
          .enemies = {{0, 0, 2}, {6, 0, 0}},
          .hits = {1, 0},
          .takes = 1}),
    With(
        {.script = "SkillTiankongBullet",
         .row = Fight::Stages(
             1, 2,
             R"("fireBulletTime": [0.2, 0.5], "firePointType": [0, 0], "posOffset": [[0, 0, 0], [0, 0, 0]], "fireAngleOffset": [0, 20], "fireBulletID": [501, 501])"),
         .base = Far,
         .enemies = {{0, 0, 8}, {0, 0, -2}},
         .hits = {2, 0}}),
    With({.script = "SkillTiankongRush",
          .row = One(R"("rushStartTime": 0.2, "rushEndTime": 0.6, "rushLength": 5)"),
          .enemies = {},
          .hits = {},
          .takes = 1,
          .endsAt = Vec3{0, 0, 5}}),
    With({.script = "SkillTiankongRushBomb",
          .row = One(Loops + R"("explodeEffect": 9102, "rushSpeed": 10)"),
          .base = Far,
          .clips = Loop,
          .enemies = {{0, 0, 8}, {0, 0, -2}},
          .hits = {1, 0},
          .check = [](Fight& fight) { EXPECT_FALSE(fight.caster); }}),
    With({.script = "SkillTiankongRushBomb",
          .variant = "AgainstAWall",
          .row = One(Loops + R"("explodeEffect": 9102, "rushSpeed": 10)"),
          .base = Far,
          .clips = Loop,
          .enemies = {{0, 0, 8}},
          .prepare =
              [](Fight& fight) {
                  // The wall stands between the caster and the enemy at 8 m. The caster must still
                  // blow up in the end, after 2.4 s, but without reaching the enemy.
                  fight.AddWall({0, 0, 5}, 6, 1);
              },
          .hits = {0},
          .takes = 2.4f,
          .check = [](Fight& fight) { EXPECT_FALSE(fight.caster); }}),
    With({.script = "SkillTiankongRushBomb",
          .variant = "HeldUpForAMoment",
          .row = One(Loops + R"("explodeEffect": 9102, "rushSpeed": 10)"),
          .base = Far,
          .clips = Loop,
          .enemies = {{0, 0, 18}},
          .prepare =
              [](Fight& fight) {
                  // Placed close in front, so the caster is stopped almost at once and spends most
                  // of the wait against the wall.
                  fight.AddWall({0, 0, 2}, 6, 1);
              },
          .play =
              [](Fight& fight) {
                  // Has to stay below the 2.4 s after which a caster that remains blocked is gone
                  // in the AgainstAWall case. Once the wall is switched off, the rush must carry
                  // on and reach the enemy at 18 m.
                  fight.Step(1.5f);
                  engine::Node::Find("wall")->SetActive(false);
              },
          .hits = {1}}),
    With(
        {.script = "SkillTiankongSideAttack",
         .row = One(
             R"("sideType": 1, "width": 2, "length": 4, "height": 2, "spellTime": 1.5, "backTime": 0.2, "fireTime": 0.5)"),
         .enemies = {{2, 0, 0}, {-2, 0, 0}},
         .hits = {1, 0},
         .takes = 1.5f}),
    With({.script = "SkillTiankongSidePush",
          .row = Fight::Stages(2, 1, R"("width": 2, "length": 4, "height": 2, "fireTime": 0.5)"),
          .enemies = {{-2, 0, 0}, {2, 0, 0}},
          .hits = {1, 0},
          .takes = 1}));

// Most of these skills act at the point set by AimAt, so enemies around (8, 0, 0) are affected and
// the one at (0, 0, 2) is not. The cure case goes from 0.5 to 0.7, which is 0.1 for each of the
// two enemies struck. The trigger case lists triggers 1 and 2 though AddTrigger makes just the
// first, so an ID without a trigger must do no harm.
TRIALS(VehicleGunSkills,
       With({.script = "SkillVehicleFireBullet",
             .row = One(R"("bulletID": 501)"),
             .prepare = AimAt({8, 0, 0}),
             .play =
                 [](Fight& fight) {
                     // The shell has to be still in flight at this moment, so the wait depends on
                     // the stage timing and on the speed of the Homing object.
                     fight.Step(0.6f);
                     const MagicObject* shell = Man::Magic()->GetFirstMagicObjectByID(Homing);
                     // Stops the step here if there is no shell, because the next line
                     // dereferences it.
                     ASSERT_TRUE(shell);
                     // The skill is used on an enemy but aimed at (8, 0, 0); a position well along
                     // x shows that the shell follows the aim.
                     EXPECT_GT(shell->Position().x, 2);
                 },
             .hits = {0, 0}}),
       With({.script = "SkillVehicleFireMBullet",
             .row = Cluster,
             .base = Far,
             .enemies = {{-2, 0, 8}, {2, 0, 8}, {9, 0, 0}},
             .prepare = AimAt({9, 1, 0}),
             .hits = {1, 1, 3}}),
       With({.script = "SkillVehicleFollowBullet",
             .row = One(R"("bulletID": 501)"),
             .base = Far,
             .enemies = {{0, 0, 8}, {0, 0, -2}},
             .prepare = AimAt({0, 0, 8}),
             .hits = {1, 0}}),
       With({.script = "SkillVehicleAreaHarm",
             .row = One(R"("bulletID": 501, "areaEffectID": 9102)"),
             .enemies = {{0, 0, 2}, {8, 0, 1}, {8, 0, -1}},
             .prepare = AimAt({8, 0, 0}),
             .hits = {0, 1, 1}}),
       With({.script = "SkillVehicleAreaConvert",
             .row = One(R"("bulletID": 501, "callMonsterID": 701, "destroyEnemyEffect": 9102, "curerate": 0.2)"),
             .base = Heals,
             .enemies = {{0, 0, 2}, {8, 0, 1}, {8, 0, -1}},
             .prepare = AimAt({8, 0, 0}, 0.5f),
             .hits = {0, 0, 0},
             .check =
                 [](Fight& fight) {
                     // Two enemies are converted and each gives back the curerate of 0.2, so 0.5
                     // becomes 0.9.
                     HealthIs(0.9f)(fight);
                     // The entries of converted enemies turn false because those roles are gone,
                     // although no hit was counted on them. They must not be dereferenced from
                     // here on.
                     EXPECT_FALSE(fight.enemies[1] || fight.enemies[2]);
                     const Role* ally = Man::Roles()->FindRoleByStaticID(Summon);
                     ASSERT_TRUE(ally);
                     EXPECT_NEAR(ally->HP(), 1100, 1);
                 },
             .stays = {"role listeners"}}),
       With({.script = "SkillVehicleCure",
             .row = One(R"("areaEffect": 9102, "bulletID": 501)"),
             .base = Heals,
             .enemies = {{0, 0, 2}, {8, 0, 1}, {8, 0, -1}},
             .prepare = AimAt({8, 0, 0}, 0.5f),
             .hits = {0, 1, 1},
             .check = HealthIs(0.7f)}),
       With({.script = "SkillVehicleHuDun",
             .row = One(R"("buffId": 900)"),
             .play = MarkedAfter(0.5f, {true, false, false}),
             .hits = {0, 0}}),
       With({.script = "SkillVehicleZhaoHuan",

             .row = One(R"("bulletID": 501, "triggerIdA": [1, 2])"),
             .prepare = AddTrigger,
             .hits = {0, 0},
             .takes = 1,
             .check = [](Fight&) { EXPECT_TRUE(Man::Roles()->FindRoleByStaticID(Summon)); },
             .stays = {"roles", "event listeners", "message listeners"}}),
       With({.script = "SkillVehicleTowerLaser",
             .row = One(R"("harmStayTime": 1, "harmRate": 0.5, "magicLineID": 507)"),
             .base = R"("hasAnimation": false)",
             .hits = {3, 0},
             .takes = 1.25f}));

// Covers the moment between the first shot and its burst, when the firing vehicle disappears. It
// doesn't go through With, so it calls AddProps itself, and it reuses the Cluster row so that the
// burst would be five Straight bullets.
TEST(VehicleGunTest, ACarrierWhoseVehicleIsGoneBurstsIntoNothing) {
    Fight fight;
    AddProps(fight);
    Fight::AddSkill(SkillCase::ID, "SkillVehicleFireMBullet", Cluster, Far);
    fight.LineUp(false, {{-2, 0, 8}, {2, 0, 8}});
    ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, &fight.Enemy()));
    // Makes sure that the carrier is really in the air. Without this the later check for no
    // bullets would also pass if nothing had ever been fired.
    ASSERT_TRUE(fight.StepUntil([] { return Man::Magic()->Count() == 1; }));
    fight.Caster().Destroy();
    // StepUntil gives false when the time runs out. Three seconds outlast the carrier's lifeTime
    // of 2, so a late burst would be seen too.
    EXPECT_FALSE(fight.StepUntil([] { return Man::Magic()->GetFirstMagicObjectByID(Straight); }, 3));
    // The orphaned carrier must also end without logging an error.
    EXPECT_EQ(fight.TakeErrors(), Names());
}

// Three leaps with different timing. In the second, moveMaxLength is 4 while the target stands at
// 8, so the caster lands short of it and the strike still has to connect.
TRIALS(
    LeapSkills,
    With(
        {.script = "SkillWeiJingTiaoYue",
         .row = Fight::Stages(
             2, 2,
             R"("speed": 20, "effectID": 9102, "areaID": 505, "harmBuff": [900], "friendlyBuff": [0], "harmAreaID": 504)"),
         .base = Far,
         .enemies = {{0, 0, 8}, {0, 0, -2}},
         .play =
             [](Fight& fight) {
                 Vanishes(fight);
                 // The helper returns a step, which is called at once; its 1.5 s start where the
                 // line before left off. Only the enemy at the landing place may have the buff,
                 // neither the caster nor the enemy behind.
                 MarkedAfter(1.5f, {false, true, false})(fight);
             },
         .hits = {2, 0}}),
    With({.script = "SkillWeiJinTiaoYue",
          .row = One(R"("startMoveTime": 0.2, "endMoveTime": 0.6, "moveMaxLength": 4)"),
          .base = Far,
          .enemies = {{0, 0, 8}, {0, 0, -12}},
          .hits = {1, 0},
          .takes = 1}),
    With(
        {.script = "SkillWeiJinTiaoYueR1",
         .row = One(
             R"("startMoveTime": 0.2, "endMoveTime": 0.6, "volcanoEffect": 9102, "volcanoFireRate": 0.5, "volcanoFireTime": 1.5, "bulletID": 501, "bulletFireRange": 10)"),
         .base = Far,
         .enemies = {{0, 0, 6}, {8, 0, 6}},
         .play =
             [](Fight& fight) {
                 // A narrow window: it depends on the start of the volcano, its rate of 0.5 and
                 // the bullet speed of 20, so a change to one of them calls for a new time.
                 fight.Step(1.38f); // the second bullet is on its way to the farther enemy
                 const MagicObject* bullet = Man::Magic()->GetFirstMagicObjectByID(Homing);
                 ASSERT_TRUE(bullet);
                 // The nearer enemy stands at x = 0 and the farther one at x = 8, so an x above 1
                 // tells that this bullet is heading for the second.
                 EXPECT_GT(bullet->Position().x, 1);
             },
         .hits = {3, 2},
         .takes = 2.1f}));

// The spinning cases count ticks: with harmRate 0.5 and spellTime 1.2, hits at 0, 0.5 and 1 make
// three. Areas left along the way can add to that, as in the R1 case, where the enemy in front
// takes four.
TRIALS(
    ComboSkills,
    With({.script = "SkillWHLZhiLi",
          .row = Fight::Stages(4, 2, R"("addBuffID": 900, "attackAngle": [90, 360])"),
          .play = MarkedAfter(1, {true, false, false}),
          .hits = {3, 1},
          .takes = 3.4f}),
    With(
        {.script = "SkillWHLZhiLiR2",
         .row = Fight::Stages(
             3, 2,
             R"("debuffID": 900, "weaponEffectID": 9101, "bindEffectID": 9101, "firstBulletID": 504, "lastBulletID": 504)"),
         .byPlayer = true,
         .enemies = {{0, 0, 1.1f}, {0, 0, -4}},
         .play = MarkedAfter(1.9f, {false, true, false}),
         .hits = {2, 0},
         .takes = 2.6f}),
    With(
        {.script = "SkillXuanFengR1",
         .row = One(
             Loops +
             R"("spellTime": 1.2, "moveSpeed": 3, "harmRate": 0.5, "areaID": 504, "areaCreatRate": 0.2, "areaCreatMinLength": 2)"),
         .clips = Loop,
         .enemies = {{0, 0, 1.1f}, {0, 0, -2}},
         .hits = {4, 3},
         .takes = 1.2f}),
    With({.script = "SkillXuanFengR2",
          .row = One(Loops + R"("spellTime": 1.2, "moveSpeed": 3, "harmRate": 0.5, "friendBuffID": 900)"),
          .clips = Loop,
          .prepare =
              [](Fight& fight) {
                  // Comes after the two standard enemies, so it is the last entry in the marks and
                  // in the hits. At 15 m it still gets the buff and takes no harm.
                  fight.enemies.push_back(&fight.AddMonster({15, 0, 0}));
              }, // a friend
          .play = MarkedAfter(0.2f, {true, false, false, true}),
          .hits = {3, 3, 0},
          .takes = 1.2f}));

// Positions are chosen at the edges of each throw. In the Returns variant a second name in
// effectAni brings the weapon back, so those on its path are hit twice; its effect 9103 replaces
// the 9101 of Throw and is prepared with an Animator. In the last case the three bullets all go to
// the third enemy, which was wounded to half, while the first is struck at close range.
TRIALS(
    ThrowSkills,
    With({.script = "SkillZhaYaoZhenLie",
          .row = One(R"("bombCount": 4, "delayTime": 0.5, "exportMgcObjID": 506, "distance": 4)"),
          .enemies = {{0, 0, 2}, {4, 0, 2}, {-4, 0, 2}, {8, 0, 2}, {-8, 0, 2}},
          .hits = {1, 1, 1, 1, 0},
          .takes = 2.4f}),
    With({.script = "SkillZhongFuTouZhi",
          .row = One(Throw + R"("effectAni": ["out"])"),
          .enemies = {{0, 0, 2}, {0, 0, 9}, {0, 0, 12}, {3, 0, 5}},
          .hits = {1, 1, 0, 0},
          .takes = 1.2f}),
    With({.script = "SkillZhongFuTouZhi",
          .variant = "Returns",
          .row = MergeFields(One(Throw + R"("effectAni": ["out", "back"])"), R"("effectID": 9103)"),
          .enemies = {{0, 0, 2}, {0, 0, 9}, {0, 0, 12}, {3, 0, 5}},
          .prepare = [](Fight& fight) { fight.AddEffect(9103)->Add<engine::Animator>(); },
          .hits = {2, 2, 0, 0},
          .takes = 1.8f}),
    With(
        {.script = "SkillZhiZhuNormalMAttack",
         .row = Fight::Stages(
             1, 2,
             R"("attackTime": [0.4], "attackRange": [3, 10], "attackAngle": [90, 360], "fireBulletID": [0, 501], "bulletNum": [3], "firePointType": [0, 0], "posOffset": [[0, 0, 0], [0, 0, 0]], "fireAngleOffset": [[0, 0, 0], [0, 0, 0]])"),
         .enemies = {{0, 0, 2}, {0, 0, -6}, {6, 0, 0}},
         .prepare = [](Fight& fight) { Wound(fight.Enemy(2), 0.5f); },
         .hits = {1, 0, 3}}));
