/*
 * Runs skill scripts in small simulated fights and checks hits, buffs, summoned roles, health,
 * position, camera and the time a cast takes. Table-like trials pair a script with a JSON row, and
 * With puts the shared magic objects, buff and roles into the tables ahead of the trial's own
 * preparation. Longer tests build a Fight by hand: fill the tables, line up the roles, add the
 * skill, use it, then step the clock and look. Time moves only as the fight is stepped, so an
 * expectation belongs to the sum of the steps before it. The JSON fragments and step makers at the
 * top are shared by both kinds.
 */
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "support/game/Trials.h"
#include "world/battle/Battle.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/BuffAreas.h"
#include "world/input/InputManager.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"

// The scripts that step their casts themselves.

namespace {

using base::Vec3;

// Rows name these by their numbers.
enum Magic {
    // The JSON rows below repeat these values as plain digits, such as "areaHitId": 504 for
    // Burning or "bulletID": 502 for Arrow. The compiler can't tie the two together, so a changed
    // value here must be changed in the strings as well.
    Bullet = 501,
    Arrow = 502,
    Burning = 504,
    Charge = 506,
    Strip = 508,
    Part = 509,
    Splash = 510,
    Line = 511
};
// Mark appears in rows as 900, Summon as 701 and OtherBody as 702. Dragon has no row from
// AddProps; AddDragonAt adds it, so a trial can also run with no dragon about.
enum Other { Mark = 900, Summon = 701, OtherBody = 702, Dragon = 703 };

// Must run before a cast whose row names one of these numbers. Nothing is used or created on the
// field here, the tables are only filled.
void AddProps(Fight& fight) {
    const auto add = &Fight::AddScript<MagicObjectConfig>;
    // Shared start of the two round areas. It ends in a comma because more fields are always
    // appended to it.
    const std::string area = R"("useRadius": true, "radiusuCorrect": 1, "areaEffectID": 9101, "checkTimes": 1, )";
    add(Bullet, "MagicTraceBullet", R"("lifeTime": 2, "speed": 20, "angleRotateScale": 100, "bulletEffectID": 9101)");
    add(Arrow, "MagicFlashBullet",
        R"("lifeTime": 2, "moveSpeed": 20, "maxMoveLength": 8, "radiusuCorrect": 1, "bulletID": 9101)");
    add(Burning, "MagicArea", area + R"("lifeTime": 0.5, "areaTime": 0.5)");
    add(Charge, "MagicAreaDelayExplode", area + R"("lifeTime": 0.5, "delayExplodeTime": 0.2)");
    add(Strip, "MagicRectArea", R"("lifeTime": 0.5, "checkTimes": 1, "areaEffectID": 9101)");
    add(Part, "MagicParabola", R"("lifeTime": 3, "moveSpeed": 20, "bulletID": 9101)");
    // Splash names Line by its number, 511, so the two entries belong together and must keep
    // matching.
    add(Splash, "MagicSputtering", R"("lifeTime": 3, "radius": 5, "magicLineID": 511, "sputteringTimes": 1)");
    add(Line, "MagicLine", R"("lifeTime": 1, "connectCostTime": 0.1, "lineEffect": 9101)");
    Fight::AddBuff(Mark, "BuffOneEffect", {2});
    fight.AddRoleRow({}, Summon);
    // This role differs from the plain Summon row by its model, which gives the caster another
    // body to change into.
    fight.AddRoleRow({.row = R"("mModel": 9002)"}, OtherBody);
}

/// The case, with the magic objects, the buff and the other roles in the tables.
SkillCase With(SkillCase trial) {
    // The old prepare is copied into the lambda before the member is overwritten; calling
    // trial.prepare from inside would make the lambda call itself. The shared tables come first,
    // so the trial's own step can build on them.
    trial.prepare = [more = trial.prepare](Fight& fight) {
        AddProps(fight);
        // A trial without a preparation of its own leaves an empty function, and calling that
        // would throw.
        if (more) more(fight);
    };
    return trial;
}

/// Who has the buff after that time: the caster, and then each enemy.
FightStep MarkedAfter(float seconds, std::vector<bool> expected) {
    return [=](Fight& fight) {
        const auto isMarked = [](Role& role) { return role.Ele<RoleBuff>()->GetRunningBuffByID(Mark) != nullptr; };
        fight.Step(seconds);
        // The list grows to one entry more than there are enemies, and the vectors are compared
        // whole. An expectation such as {true, false, false} therefore also demands exactly two
        // enemies.
        std::vector<bool> marked{isMarked(fight.Caster())};
        for (const auto& enemy : fight.enemies) marked.push_back(isMarked(*enemy));
        EXPECT_EQ(marked, expected);
    };
}
FightStep SummonsAfter(float seconds, std::size_t count) {
    return [=](Fight& fight) {
        // Counted just before the step, so roles that already stand there, the caster and enemies
        // among them, don't matter. It is the net change: a role that goes in the same span would
        // hide one that comes.
        const std::size_t before = Man::Roles()->Roles().size();
        fight.Step(seconds);
        EXPECT_EQ(Man::Roles()->Roles().size(), before + count);
    };
}
/// For a use that goes on until it is stopped.
FightStep StopAfter(float seconds) {
    return [=](Fight& fight) {
        fight.Step(seconds);
        // Checked before the stop, since a use that had already ended by itself would make the
        // stop meaningless.
        EXPECT_TRUE(Fight::IsUsing(fight.Caster(), SkillCase::ID));
        fight.Caster().Skill()->StopAllSkill();
    };
}
FightStep HealthIs(float health, float within = 1) {
    return [=](Fight& fight) { EXPECT_NEAR(fight.Caster().HP(), health, within); };
}
// Half health leaves room for a cure to show as a gain.
void Wound(Fight& fight) { fight.Caster().Attribute().SetHP(Fight::HP / 2); }
FightStep AddDragonAt(float x) {
    return [x](Fight& fight) {
        // The row is added and the role created from it in one go, so the step needs no entry for
        // Dragon beforehand. Skills find it by the number 703 in their rows.
        Man::Roles()->CreatRole(fight.AddRoleRow({}, Dragon), fight.OnGround({x, 0, 0}), {}, true);
    };
}

// The shortest kind of row, with 1 for both leading arguments of Stages. Scripts with more stages
// call Stages directly.
std::string One(const std::string& more) { return Fight::Stages(1, 1, more); }
// Fifteen fixed numbers go in front, so the first value given lands at index 15 and the next at
// 16. OwnValues("3, 0.5") thus puts 3 at 15 and 0.5 at 16.
std::string OwnValues(const std::string& values) {
    return R"("attValue": [1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, )" + values + "]";
}
const std::string Far = R"("spellDistance": 20)";
// One enemy within reach and one 12 behind the caster, so that a hit or a buff on the second shows
// a range that is too wide.
const std::vector<Vec3> NearAndFar{{0, 0, 2}, {0, 0, -12}};

// These fragments are bare fields without braces or a comma at either end. Whoever adds new fields
// with + must begin with a comma; where a key is already present, MergeFields is used to give it
// another value.
const std::string RushAndShot = R"("rushDistance": 8, "rushStartTime": 0.1, "rushEndTime": 0.5, "rushFireTime": 0.6,
    "hitTime": [0.3, 0.6], "shotEffectID": 9102, "shotEffectOffset": [[0, 0, 0], [0, 0, 0], [0, 0, 0]],
    "shotEffectRot": [[0, 0, 0], [0, 0, 0], [0, 0, 0]])";
const std::string Volley = R"("totalTimes": 2, "fireTime": 0.2, "ActionT": 0.5, "pentuEffectID": 9102, "areaRadius": 1,
    "bloodEffectID": 9101, "horizontalSpeed": 4, "gravity": 10, "yujingEffectID": 9101, "boomEffectID": 9102)";
// Two rushes with two harms each account for the four hits that the trials of this row expect.
const std::string Dash =
    R"("rushAction": "attack", "backAction": "attack", "rushEffectTime": 0.3, "backEffectTime": 0.3,
    "endRushTime": 0.5, "endBackTime": 0.5, "maxLength": 5, "rushLength": 2, "stopTime": 0.1, "rushTimes": 2,
    "effectLifeTime": 0.4, "harmTimes": 2, "radius": 3, "chuanciEffectID": 9101)";
// Built from Dash, so it must stay below it: globals in one file are initialised in the order in
// which they are written.
const std::string Bonds = Dash + R"(, "jinguEffectID": 9101, "jinguTime": 3)";
// At most three Arrows to a volley, which is where the three hits in the trials come from.
const std::string Rain = R"("offset": [0, 6, 0], "areaR": 0.1, "bulletID": 502, "bulletMaxCount": 3,
    "skillEffectID": 9102, "delayBulletTimer": [0.3, 0.8], "delayBulletfloattimer": 0.2)";
// Names two magic objects, Burning and Charge, both placed 2 ahead of the caster. Each can hit
// once, which gives two hits on an enemy standing there.
const std::string Areas = R"("spellAni": "attack", "hitTime": 0.3, "areaHitId": 504, "exportAreaHitId": 506,
    "hitPosOffset": [0, 0, 2])";

} // namespace

TEST(RushAndShotSkill, IsInvincibleOnlyInItsRushAndThenStrikesTwiceAndShootsThrice) {
    Fight fight;
    // The enemy stands at 10 and the rush covers 8, so the caster stops 2 short of him and his
    // strikes, with the attackRange below, can still reach.
    fight.LineUp(true, {{0, 0, 10}});
    Fight::AddSkill(SkillCase::ID, "SkillGaoNengSheJi",
                    Fight::Stages(4, 3, RushAndShot + R"(, "attackRange": [0.1, 3, 3])"));
    fight.Step(0.1f);
    // Taken before the use, so that the six seconds at the end cover the whole cast.
    const float start = engine::Time::Now();
    ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, nullptr));

    // The samples lie at 0.5 and 1.1 seconds after the use: the first falls in the rush and the
    // second after it, when the caster has also covered his 8.
    fight.Step(0.5f);
    EXPECT_TRUE(fight.Caster().GetStateValue(RoleStateValue::Invincible));
    fight.Step(0.6f);
    EXPECT_FALSE(fight.Caster().GetStateValue(RoleStateValue::Invincible));
    EXPECT_NEAR(fight.Caster().Position().z, 8, 0.3f);
    fight.Step(1);
    // Only the two strikes of hitTime have landed 2.1 seconds in. The three shots come later and
    // bring the total to 5.
    EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 2);
    ASSERT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), SkillCase::ID); }));
    EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 5);
    EXPECT_NEAR(engine::Time::Now() - start, 6, 0.3f);
}

TEST(StagedSkills, TheBondsOfADashLeaveTheCameraToOthers) {
    Fight fight;
    AddProps(fight);
    fight.LineUp(true, {{0, 0, 2}});
    // The bonds last 5 seconds instead of 3, so the use runs on well after the dash and leaves
    // time to change the camera in between.
    Fight::AddSkill(SkillCase::ID, "SkillGuiYingDaJiJinGu", One(MergeFields(Bonds, R"("jinguTime": 5)")));
    fight.Step(0.1f);
    ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, &fight.Enemy()));
    // Waits until the caster's body is out of the casting state. The next line then proves that
    // the skill itself still runs, without which the end of the use could not disturb the camera
    // at all.
    ASSERT_TRUE(fight.StepUntil([&] { return !fight.Caster().Behavior().IsState<SkillSpell>(); }));
    ASSERT_TRUE(Fight::IsUsing(fight.Caster(), SkillCase::ID));
    auto& camera = *CamerasManager::Current();
    camera.SetCameraMod(Engine::Camera::CAMERA_MOD::MULTI, true); // a level script
    ASSERT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), SkillCase::ID); }));
    // Only the mode is compared: the end of the use must not put back a mode it remembered from
    // before the dash.
    EXPECT_EQ(camera.GetCameraMod(), Engine::Camera::CAMERA_MOD::MULTI);
}

TEST(StagedSkills, ADashLeavesAFrozenCameraWhereItIs) {
    Fight fight;
    AddProps(fight);
    fight.LineUp(true, {{0, 0, 2}});
    Fight::AddSkill(SkillCase::ID, "SkillGuiYingDaJi", One(Dash));
    auto& camera = *CamerasManager::Current();
    camera.SetTarget(&fight.Caster());
    // Two rounds in the same fight: the camera is frozen before the dash begins, then in the next
    // round half a second into it.
    for (const bool isFrozenBefore : {true, false}) {
        // Brings the camera back to the normal mode for each round, and the second after it lets
        // it settle.
        camera.SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, true);
        fight.Step(1);
        // The fight takes place near x 0, so a rig at x 50 shows at once if anything pulls it back
        // to the roles.
        const auto freeze = [&] { camera.FrozenCamera({50, 0, 0}, {}); }; // as a screen does that opens in a fight
        if (isFrozenBefore) freeze();
        ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, &fight.Enemy()));
        fight.Step(0.5f);
        if (!isFrozenBefore) freeze();
        ASSERT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), SkillCase::ID); }));
        // One more second after the use, to catch a camera that only starts to drift once the dash
        // has let go of it.
        fight.Step(1);
        EXPECT_EQ(camera.GetRigPosition().x, 50);
        // Ending the freeze must lead back to the mode from before, so the dash may not have left
        // one of its own behind.
        camera.StartRecover();
        EXPECT_EQ(camera.GetCameraMod(), Engine::Camera::CAMERA_MOD::AUTO);
    }
}

TEST(StagedSkills, ADashLeavesTheViewThatALevelChoosesBeforeItOrOnItsWay) {
    using Engine::Camera::CAMERA_MOD, Engine::Camera::CAMERA_STATE;
    // The lambdas ask for the current camera when they run, because they are made before any Fight
    // of the loop exists.
    const auto look = [](Fight& fight) { CamerasManager::Current()->StartLookAt(&fight.Enemy(), {}); };
    const auto free = [](Fight&) { CamerasManager::Current()->SetCameraMod(CAMERA_MOD::FREE, true); };
    const auto none = [](Fight&) {};
    // Each row holds what happens before the use, what happens half a second into it, and the
    // state expected at the end. The first row is the control: nobody chooses a view, so the
    // camera must be following one role again.
    const std::tuple<FightStep, FightStep, CAMERA_STATE> cases[] = {{none, none, CAMERA_STATE::FOLLOW_ONE},
                                                                    {look, none, CAMERA_STATE::LOOK_TARGET},
                                                                    {none, look, CAMERA_STATE::LOOK_TARGET},
                                                                    {free, none, CAMERA_STATE::FREE_CONTROL},
                                                                    {none, free, CAMERA_STATE::FREE_CONTROL}};
    for (const auto& [before, onTheWay, view] : cases) {
        Fight fight;
        AddProps(fight);
        fight.LineUp(true, {{0, 0, 2}});
        Fight::AddSkill(SkillCase::ID, "SkillGuiYingDaJi", One(Dash));
        // Set before the level's choice; the other way round it would wipe that choice out.
        CamerasManager::Current()->SetCameraMod(CAMERA_MOD::AUTO, true);
        before(fight);
        fight.Step(0.1f);
        ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, &fight.Enemy()));
        fight.Step(0.5f);
        onTheWay(fight);
        ASSERT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), SkillCase::ID); }));
        // The number of the state is printed because the five cases share this line and a failure
        // would not tell which one it was.
        EXPECT_TRUE(CamerasManager::Current()->IsInState(view)) << static_cast<int>(view);
    }
}

TEST(StagedSkills, AMonstersDashLeavesThePlayerHisCamera) {
    Fight fight;
    AddProps(fight);
    // The false makes the caster a monster, so the dash is not the player's own and must leave the
    // zoom as it is.
    fight.LineUp(false, {{0, 0, 2}});
    Fight::AddSkill(SkillCase::ID, "SkillGuiYingDaJi", One(Dash));
    fight.Step(0.1f);
    const auto& camera = *CamerasManager::Current();
    // Exact equality is meant below: not even a small change of zoom is allowed, either during the
    // dash or a second after it.
    const float zoom = camera.Zoom().CurrentZoom();
    ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, &fight.Enemy()));
    fight.Step(0.5f);
    EXPECT_EQ(camera.Zoom().CurrentZoom(), zoom);
    ASSERT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), SkillCase::ID); }));
    fight.Step(1);
    EXPECT_EQ(camera.Zoom().CurrentZoom(), zoom);
}

TEST(StagedSkills, StayWithinWallsThatNobodySees) {
    Fight fight;
    AddProps(fight);
    fight.LineUp(true, {{0, 0, 2}});
    // The wall stands at z 4 and is moved to the layer of invisible walls, so a check that looks
    // only at visible ones would miss it. Both rows below allow more than that, with a maxLength
    // of 5 and a distance of 12.
    fight.AddWall({0, 0, 4}, 20, 1)->SetLayer(static_cast<int>(engine::Layer::InvisibleWall));
    fight.Step(0.1f);
    // Two numbers in place of SkillCase::ID, since the caster has both skills in one fight.
    Fight::AddSkill(301, "SkillGuiYingDaJi", One(Dash));
    Fight::AddSkill(302, "SkillSiWangQiShi", One(R"("totalTime": 2, "fireTime": 0.3, "monsterNums": 12,
        "monsterId": 701, "distance": 12, "roleRadius": 0.5)"),
                    OwnValues("12, 0.5"));

    ASSERT_TRUE(Fight::Use(fight.Caster(), 301, &fight.Enemy()));
    const EffectObject* blades = nullptr;
    // Steps until the effect exists and keeps the pointer in the same expression; a null pointer
    // counts as false and lets the stepping go on.
    ASSERT_TRUE(fight.StepUntil([&] { return (blades = Man::Effect()->GetEffectByID(Arena::LoopingEffect)); }));
    EXPECT_NEAR(blades->Trans()->Position().z, 3, 0.1f);
    ASSERT_TRUE(fight.StepUntil([&] { return !Fight::IsUsing(fight.Caster(), 301); }));

    // The dash has moved the caster, so he goes back to the origin before the knights are called.
    fight.Caster().SetPosition({});
    fight.Step(0.5f);
    ASSERT_TRUE(Fight::Use(fight.Caster(), 302, &fight.Enemy()));
    fight.Step(1.5f);
    const auto knights = Man::Roles()->FindRolesByStaticID(Summon);
    // Counted first, because the loop below would pass on an empty list. Twelve are wanted even
    // though the wall takes away part of the space.
    EXPECT_EQ(knights.size(), 12);
    for (const auto& knight : knights) EXPECT_LT(knight->Position().z, 3.6f);
}

TRIALS(StagedBodyAndSummonSkills,
       With({.script = "SkillWangZheFuShen",
             .row = One(R"("totalTime": 1, "monsterId": 702, "effectID": 9102, "effectBackID": 9102, "buffID": 900)"),
             .byPlayer = true,
             .play = MarkedAfter(0.5f, {true, false, false}),
             .hits = {0, 0}}),
       With({.script = "SkillJuShiFuShen",
             .row = Fight::Stages(2, 1, R"("totalTime": 1, "monsterId": 702, "buffID": [900], "areaRadius": 3,
                 "effectFuShiID": 9101, "hitTimeCount": 0.4, "areaHitRadius": 3, "camDistance": 5, "camSpeed": 1)"),
             .base = OwnValues("0, 0.5"),
             .byPlayer = true,
             .enemies = NearAndFar,
             .play = MarkedAfter(0.6f, {true, false, false}),
             .hits = {3, 0},
             .harm = 2000}),
       With({.script = "SkillWangZheShiJieSiShen",
             .row = One(R"("roleID": 701, "roleRadius": 0.5, "roleNum": 3, "fireTime": 0.3, "distance": 4)"),
             .base = OwnValues("2, 0.5"),
             .play = SummonsAfter(1, 3),
             .hits = {0, 0},
             .takes = 2}),
       With({.script = "SkillJuLongHaoJiao",
             .row = One(R"("callCount": 2, "dragonID": 701, "dragonLifetime": 1, "attackRange": [5])"),
             .play = SummonsAfter(1, 2),
             .hits = {0, 0}}),
       With({.script = "SkillSiWangQiShi",
             .row = One(R"("totalTime": 2, "fireTime": 0.3, "monsterNums": 4, "monsterId": 701, "distance": 4,
                 "delayTime": 0.1, "deceleBuffID": 900)"),
             .base = OwnValues("3, 0.5"),
             .play =
                 [](Fight& fight) {
                     // The row says four monsters and the own values say three, and three come:
                     // the value at index 15 wins. The steps add up, so the buff is looked for 1.2
                     // seconds after the start.
                     SummonsAfter(0.9f, 3)(fight);
                     MarkedAfter(0.3f, {false, true, true})(fight);
                 },
             .hits = {0, 0},
             .takes = 2}),
       With({.script = "SkillSplit",
             .row = One(R"("boomeffectID": 9102, "collapsarAreaID": 504, "boomdelayTimer": 0.3, "bulletID": 509,
                 "bulletdelayTimer": 0.1, "bulletCount": 2, "monsterID": 701, "areaRadius": 12, "totalTimer": 3,
                 "neweffectID": 9101)"),
             .base = R"("attValue": [0.25])", // of its own health, for each part that is killed
             .enemies = {{0, 0, 18}},
             .play =
                 [](Fight& fight) {
                     // Both bullets must have become parts before one can be killed. One dead part
                     // costs the caster a quarter of his health and the other stays alive, hence
                     // the expected 0.75 of the full value.
                     Vanishes(fight);
                     const auto parts = Man::Roles()->FindRolesByStaticID(Summon);
                     ASSERT_EQ(parts.size(), 2);
                     parts.front()->Die();
                 },
             .hits = {0},
             .check = HealthIs(Fight::HP * 0.75f)}),
       With({.script = "SkillSplit",
             .variant = "UnderProtection",
             .row = One(R"("collapsarAreaID": 504, "bulletID": 509, "bulletCount": 1, "monsterID": 701,
                 "areaRadius": 6, "totalTimer": 2)"),
             .enemies = {{0, 0, 18}},
             .prepare = [](Fight& fight) { fight.Caster().SetStateValue(RoleStateValue::Invincible, true); },
             .hits = {0}}));

TRIALS(StagedAreaSkills,
       With({.script = "SkillWangZheShiJie",
             .row = One(R"("fireTime": 0.3, "totalTime": 1, "triggerTimes": 4, "distance": 0.5, "magicID": 504)"),
             .enemies = {{0, 0, 3}, {0, 0, -3}},
             .hits = {2, 2}}),
       With({.script = "BossMFJLMoNengZhiWo",
             .row = One(R"("loopAni": "attack", "endAni": "attack", "loopTime": 0.8, "followEffectTime": 0.2,
                 "handLoopEffect": 9101, "followEffectID": 9101, "followSpeed": 2, "explodeRadius": 1.5)"),
             .hits = {1, 0},
             .takes = 1.8f}),
       With({.script = "SkillXieLongPenHuo",
             .row = One(R"("yujingEffectID": 9101, "startPos": [-8, 0, -8], "endPos": [8, 0, 8], "count": 4,
                 "animationPenHuo": "attack", "magicAreaID": 508)"),
             .hits = {1, 0},
             .takes = 2}),
       With({.script = "SkillWuShiCure",
             .row = One(R"("duration": 1, "spellName": "attack", "effectID": 9101, "cureTimes": 4, "HPValue": 100)"),
             .prepare = Wound,
             .hits = {0, 0},
             .takes = 2,
             .check = HealthIs(Fight::HP / 2 + 400)}),
       With({.script = "SkillAreaBuffNoAni",
             .row = One(R"("effectID": 9102, "bind": true, "buffID": 900)"),
             .play = MarkedAfter(0.1f, {true, false, false}),
             .hits = {0, 0}}),
       With({.script = "SkillCreatBuffArea",
             .row = One(R"("targetType": 1, "buffID": 900, "areaRange": 3, "areaLife": 1.5, "areaEffect": 9101)"),
             .enemies = NearAndFar,
             .play = MarkedAfter(1.2f, {false, true, false}),
             .hits = {0, 0}}),
       With({.script = "SkillLightAttack",
             .row = One(R"("length": 5, "radius": 1, "effectID": 9102, "fireTime": 0.3)"),
             .enemies = NearAndFar,
             .hits = {1, 0},
             .takes = 1}),
       With({.script = "SkillMiWuTuXi",
             .row = One(R"("yujingEffectID": 9101, "time": 0.5, "rectLength": 10, "rectWidth": 2, "fireEffectID": 9101,
                 "shaojiaoEffectID": 9101, "speed": 8, "perTime": 0.5, "totalTime": 1.2)"),
             .hits = {2, 0},
             .takes = 1.7f}),
       With({.script = "SkillMiWuZhuaJi",
             .row = One(R"("yujingEffectID": 9101, "yujingTime": 0.5, "rectLength": 6, "rectWidth": 2, "distance": 3,
                 "zhuaziEffectID": 9102, "time": 0.3)"),
             .hits = {1, 0},
             .takes = 0.8f}),
       With({.script = "SkillRanNuYuanHunFuWen", .row = Fight::Stages(1, 2, Areas), .hits = {2, 0}}),
       With({.script = "SkillRanNuYuanHunFuWen",
             .variant = "WithoutCharge",
             .row = Fight::Stages(1, 2,
                                  MergeFields(Areas, R"("exportAreaHitId": 0, "dragRadius": 5, "dragTime": [-1, 2])")),
             .prepare =
                 [](Fight&) {
                     // The drag buff is not among the shared props, so this variant adds it
                     // itself. With exportAreaHitId 0 there is no Charge, which leaves one hit,
                     // while the second enemy is not hit but pulled close to the caster.
                     Fight::AddBuff(BuffDefine::DragBuff, "BuffDragRole", {1, 0, 0, 0});
                 },
             .hits = {1, 0},
             .takes = 2,
             .check = [](Fight& fight) { EXPECT_NEAR(fight.Enemy(1).Position().z, -1, 0.1f) << "up to the caster"; }}),
       With({.script = "SkillSiWangZhiMen",
             .row = Fight::Stages(1, 2, Areas + R"(, "startTime": 0.1, "totalTime": 0.2, "timeScale": 0.5)"),
             .byPlayer = true,
             .hits = {2, 0}}),
       With({.script = "SkillRuanNiYu",
             .row = One(R"("buffID": 900, "areaID": 504, "areaDelayTimer": 0.3)"),
             .enemies = {{0, 0, 1.1f}, {0, 0, -12}},
             .play = MarkedAfter(0.9f, {false, true, false}),
             .hits = {1, 0}}),
       With({.script = "SkillSiWangGeZhe",
             .row = One(R"("spellAni": "attack", "hitTime": 0.3, "areaId": 504, "posOffset": [0, 0, 2])"),
             .prepare = Wound,
             .hits = {1, 0},
             .takes = 1,
             .check = HealthIs(Fight::HP / 2 + Fight::Attack, 60)}));

TRIALS(
    StagedShootingSkills,
    With({.script = "SkillFireBulletMultiple",
          .row = Fight::Stages(1, 2, R"("fireBulletTime": [0.2, 0.5], "firePointType": [0, 0],
                 "posOffset": [[0, 1, 0], [0, 1, 0]], "fireAngleOffset": [0, 5], "fireBulletID": [501, 501])"),
          .hits = {2, 0},
          .takes = 1}),
    With({.script = "SkillSkyFireBullet", .row = One(R"("bulletID": 501)"), .hits = {1, 0}}),
    With({.script = "SkillFuHuaZhiXue",
          .row = Fight::Stages(3, 1, Volley + R"(, "delayTime": 0.5)"),
          .hits = {2, 0},
          .takes = 3.6f}),
    With({.script = "SkillFuHuaZhiYuan",
          .row = Fight::Stages(3, 1, Volley + R"(, "zuandiAction": "attack", "zuanchuAction": "attack",
                 "totalTime": 0.5, "positions": [[0, 0, 0], [4, 0, 0]])"),
          .hits = {2, 0},
          .endsAt = Vec3{4, 0, 0}}),
    With({.script = "SkillJianYu", .row = One(Rain), .enemies = {{0, 0, 3}}, .play = StopAfter(2), .hits = {3}}),
    With({.script = "SkillJianYuJiZhong",
          .row = One(Rain),
          .base = R"("attValue": [1, 2, 1, 1, 1])",
          .enemies = {{0, 0, 3}},
          .play = StopAfter(2),
          .hits = {3},
          .harm = 6000}),
    With({.script = "SkillJianYuChiXu", .row = One(Rain), .enemies = {{0, 0, 3}}, .play = StopAfter(2), .hits = {6}}),
    With({.script = "SkillPenHuo",
          .row = One(R"("effectID": 9101, "stayTime": 1, "fireRate": 0.4, "radius": 1.5, "distance": 5,
                 "spellName": "attack", "height": 1, "bindType": -1)"),
          .enemies = {{0, 0, 2}, {-3, 0, 0}},
          .hits = {0, 2}, // the first interval is twice as long
          .takes = 2}),
    With({.script = "SkillPenTuDuYe",
          .row = One(R"("dragonID": 703, "pendu": "attack", "fireTime": 0.3, "yujingEffectID": 9101, "areaNum": 1,
                 "duyeEffectID": 9101, "speed": 20, "areaEffectID": 9101, "areaRadius": 1, "duration": 1,
                 "deltaTime": 0.4, "radius": 5)"),
          .enemies = NearAndFar,
          .prepare = AddDragonAt(-10),
          .hits = {2, 0}}),
    With({.script = "SkillPenTuDuYe", .variant = "WithoutDragon", .row = One(""), .hits = {0, 0}, .takes = 1}));

TRIALS(StagedMovingSkills,
       With({.script = "SkillGaoNengSheJi", .row = Fight::Stages(4, 3, RushAndShot), .byPlayer = true, .hits = {6, 0}}),
       With({.script = "SkillGaoNengSheJiJianShe",
             .row = Fight::Stages(4, 4, RushAndShot + R"(, "magicObjectID": 510, "jiansheBuff": [900])"),
             .byPlayer = true,
             .enemies = {{0, 0, 2}, {3, 0, 0}},
             .hits = {9, 3}}),
       With({.script = "SkillGuiYingDaJi", .row = One(Dash), .byPlayer = true, .hits = {4, 0}, .takes = 2.2f}),
       With({.script = "SkillGuiYingDaJiJinGu", .row = One(Bonds), .byPlayer = true, .hits = {4, 0}, .takes = 3}),
       With({.script = "SkillGuiYingDaJiR2",
             .row = One(Bonds + R"(, "buffID": 900)"),
             .byPlayer = true,
             .play = MarkedAfter(0.5f, {false, true, false}),
             .hits = {4, 0},
             .takes = 3}),
       With({.script = "SkillGuiYingDaJiLieYan",
             .row = Fight::Stages(1, 2, Dash + R"(, "explodeRadius": 4, "explodeEffectID": 9102, "delayTime": 0.1)"),
             .byPlayer = true,
             .prepare = [](Fight& fight) { fight.Enemy().Attribute().SetHP(1); },
             .hits = {1, 1},
             .check = [](Fight& fight) { EXPECT_EQ(fight.Caster().Ele<RoleBattle>()->KillCount(), 1); }}),
       With({.script = "SkillDeliver",
             .row = One(""),
             .prepare =
                 [](Fight& fight) {
                     // This script takes its goal from CurrentSkillTargetPoint, so it must be set
                     // before the cast; the caster should end up exactly there.
                     fight.Caster().Data().CurrentSkillTargetPoint = fight.OnGround({6, 0, 0});
                 },
             .hits = {0, 0},
             .takes = 1,
             .endsAt = Vec3{6, 0, 0}}),
       With({.script = "SkillMonsterFlyToPoint",
             .row = One(R"("speed": 12)"),
             .prepare =
                 [](Fight& fight) {
                     // Here the goal is CurrentTargetPos, another field than the one used by
                     // SkillDeliver. At speed 12 the 6 units take the expected half second.
                     fight.Caster().Data().CurrentTargetPos = fight.OnGround({6, 0, 0});
                 },
             .hits = {0, 0},
             .takes = 0.5f,
             .endsAt = Vec3{6, 0, 0}}),
       With({.script = "SkillMonsterFlyToTarget",
             .row = One(R"("dragonID": 703, "distance": [3, 3])"),
             .prepare = AddDragonAt(-6),
             .hits = {0, 0},
             .check = [](Fight& fight) { EXPECT_NEAR(std::abs(fight.Caster().Position().x + 6), 3, 0.3f); }}),
       With({.script = "SkillSkyBomber",
             .row = One(R"("maxTime": 2, "rushSpeed": 10, "rotateScale": 100, "explodeEffect": 9102)"),
             .base = Far,
             .enemies = {{0, 0, 6}},
             .prepare = [](Fight& fight) { fight.Caster().Motion().SetUseGravity(false); },
             .hits = {1},
             .check = [](Fight& fight) { EXPECT_TRUE(!fight.caster || fight.Caster().IsDead()); }}));

TEST(StagedSkillsTest, ACastThatIsCutOffDoesNotComeTrueWithTheNextClip) {
    // A number of its own, so that the skill played afterwards does not replace the one under
    // test.
    constexpr int Harmless = 302;
    // Nothing here may take effect before the cut at half a second. So hitTime is raised from 0.3
    // to 0.7, and two rows leave out the fireTime of 0.3 that they have in the trials.
    const std::pair<const char*, std::string> skills[]{
        {"SkillFuHuaZhiXue", Fight::Stages(3, 1, Volley)},
        {"SkillPenTuDuYe", One(R"("dragonID": 703, "pendu": "attack", "areaNum": 1, "duyeEffectID": 9101, "speed": 20,
            "areaEffectID": 9101, "areaRadius": 1, "duration": 1, "deltaTime": 0.4, "radius": 5)")},
        {"SkillWangZheShiJie", One(R"("totalTime": 1, "triggerTimes": 4, "distance": 0.5, "magicID": 504)")},
        {"SkillRanNuYuanHunFuWen", Fight::Stages(1, 2, MergeFields(Areas, R"("hitTime": 0.7)"))},
        {"SkillSiWangZhiMen", Fight::Stages(1, 2, MergeFields(Areas, R"("hitTime": 0.7)"))}};
    for (const auto& [script, row] : skills) {
        SCOPED_TRACE(script);
        Fight fight;
        AddProps(fight);
        // The first pair of brackets makes the step and the second runs it on this fight.
        // SkillPenTuDuYe needs the dragon; the other scripts pay it no heed.
        AddDragonAt(-10)(fight);
        fight.LineUp(false, {{0, 0, 2}});
        Fight::AddSkill(SkillCase::ID, script, row);
        Fight::AddSkill(Harmless, "SkillAreaAttack", R"("animationName": "attack")");
        fight.Step(0.1f);
        ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, &fight.Enemy()));
        fight.Step(0.5f);
        // The daze cuts the cast off in the middle and is then stopped, so that the caster is free
        // to use the next skill.
        fight.Caster().Behavior().Start<Daze>();
        fight.Step(0.1f);
        fight.Caster().Behavior().Stop(false);
        // Three uses of a skill that does no harm itself, 1.2 seconds each, which is longer than
        // the 0.7 still pending from the cut cast. Anything left over would fire in one of these
        // clips.
        for (int clip = 0; clip < 3; ++clip) {
            EXPECT_TRUE(Fight::Use(fight.Caster(), Harmless, &fight.Enemy()));
            fight.Step(1.2f);
            // A cast that locks the player's input must give it back even when it never reaches
            // its own end.
            EXPECT_TRUE(Man::Input()->IsInputEnabled());
        }
        // Covers the whole fight, from the first cast to the last clip, so one late hit on anyone
        // fails the script.
        EXPECT_TRUE(fight.harms.empty());
    }
}

TEST(StagedSkillsTest, TheMudHoldsWhoStandsInItAndNobodyForEver) {
    enum { Mud = 503, Slow = 905, Endless = 906 };
    Fight fight;
    // Two checks over a life of 6 seconds, with a radius that covers the enemy at 2. The steps
    // below are timed against these checks.
    Fight::AddScript<MagicObjectConfig>(Mud, "MagicArea", R"("useRadius": true, "radiusuCorrect": 3,
        "areaEffectID": 9101, "checkTimes": 2, "lifeTime": 6, "areaTime": 6)");
    // Both buffs share a type and a class, so isSlow sees either of them. Slow lasts 0.5 seconds,
    // while Endless has 0 and does not run out by itself.
    for (const int buff : {Slow, Endless})
        Fight::AddBuff(buff, "BuffOneEffect", {buff == Slow ? 0.5f : 0}, R"("type": 905, "classType": 1)");
    fight.LineUp(true, {{0, 0, 2}});
    Fight::AddSkill(SkillCase::ID, "SkillRuanNiYu", One(R"("buffID": 906, "areaID": 503, "areaDelayTimer": 0.3)"));
    RoleBuff& buffs = *fight.Enemy().Ele<RoleBuff>();
    const auto isSlow = [&] { return buffs.GetRunningBuffByClassType(1) != nullptr; };
    // Gives the short buff and waits 0.7 seconds, longer than its 0.5. If the enemy is still slow
    // afterwards, something other than this buff holds him.
    const auto slowShortly = [&] {
        Battle::AddBuff(BuffInfo(Slow, fight.caster->Owner()), {fight.enemies[0]});
        EXPECT_TRUE(isSlow());
        fight.Step(0.7f);
    };
    const auto layMud = [&] {
        ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, nullptr));
        // Long enough for the mud to lie, since it comes 0.3 seconds into the cast, and short
        // enough to stay ahead of its second check.
        fight.Step(1.2f);
    };
    fight.Step(0.1f);
    // The first round lays one mud and the second lays two on the same spot, to show that
    // overlapping ones neither hold longer nor let go early.
    for (int muds = 1; muds <= 2; ++muds) {
        SCOPED_TRACE(muds);
        for (int mud = 0; mud < muds; ++mud) layMud(); // over the one before
        slowShortly();
        EXPECT_TRUE(isSlow());
        // For a single mud the clock now stands at about 4.4 seconds after the use, from 1.2 + 0.7
        // + 2.5, past the second check but within the life of 6.
        fight.Step(2.5f);
        EXPECT_FALSE(isSlow()) << "the second check has taken it";
        slowShortly();
        EXPECT_FALSE(isSlow());
        // Lets the rest of the mud run out, so that the next round begins with clean ground.
        fight.Step(4);
    }
    const BuffInfo same(Endless, fight.caster->Owner());
    // The same endless buff from an area, given before the mud and taken away after it. Both
    // sources share one buff, so leaving the area removes it although the mud still lies there.
    EnterBuffArea(same, {fight.enemies[0]});
    layMud();
    LeaveBuffArea(same, {fight.enemies[0]});
    EXPECT_FALSE(isSlow()) << "an area that gives the same takes it along";
    fight.Step(6);
    layMud();
    slowShortly();
    // Moves the caster rather than the enemy, so the new mud lies out of the enemy's reach and
    // only the end of the old one can free him.
    fight.Caster().SetPosition({0, 0, -20});
    layMud(); // elsewhere, which ends this one
    EXPECT_FALSE(isSlow());
    fight.Caster().SetPosition({});
    fight.Step(6);
    // Who has left in time keeps it, but no mud holds him any more.
    layMud();
    fight.Enemy().SetPosition({0, 0, 20});
    // The second check passes while he is away, so it does not find him and the buff stays on him.
    fight.Step(4);
    EXPECT_TRUE(isSlow());
    // The short buff takes the place of the one he kept and then runs out. No mud renews it, so he
    // is free at last.
    slowShortly();
    EXPECT_FALSE(isSlow());
}

TEST(StagedSkillsTest, AGiantIsHimselfAgainWhateverTakesHisLastClip) {
    Fight fight;
    AddProps(fight);
    fight.LineUp(true, {{0, 0, 2}});
    Fight::AddSkill(SkillCase::ID, "SkillJuShiFuShen",
                    Fight::Stages(2, 1, R"("totalTime": 1, "monsterId": 702, "hitTimeCount": 9)"));
    fight.Step(0.1f);
    // A copy of the name, as the transform behind it is exchanged while the skill runs.
    const std::string own(fight.Caster().GetTrans()->Name());
    ASSERT_TRUE(Fight::Use(fight.Caster(), SkillCase::ID, nullptr));
    fight.Step(1.7f);
    // Proves that the caster is in the other body at the moment of the cut; otherwise getting his
    // own back would show nothing.
    ASSERT_NE(fight.Caster().GetTrans()->Name(), own);
    // Interrupts the clip late in the use, so the change back cannot rely on that clip reaching
    // its end.
    fight.Caster().Behavior().Start<Daze>();
    fight.Step(0.1f);
    fight.Caster().Behavior().Stop(false);
    fight.Step(1.5f);
    EXPECT_EQ(fight.Caster().GetTrans()->Name(), own);
    // The body and the state must both be restored: a caster who looks like himself but is still
    // marked as under control would not be free.
    EXPECT_FALSE(fight.Caster().GetStateValue(RoleStateValue::Under_Control));
}
