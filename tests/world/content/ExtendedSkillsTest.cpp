/*
 * Runs skills from their table rows in a small arena and compares what they do with the hits,
 * harm, duration and end position that a case states. A case passes through With, which makes the
 * shared magic, buff, effect and role rows available before its own preparation runs. The TRIALS
 * tables then hold one case per skill or variant, with hooks to act during the cast (play) or to
 * look at the arena afterwards (check). Ids tie the pieces together: a skill's row names 702 or
 * 900, and AddRows has to have registered that id. The two plain tests at the end cover what a
 * case cannot state, namely a table check and a cast that is broken off and repeated.
 */
#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "media/effects/EffectBodies.h"
#include "resources/tables/ParallelLists.h"
#include "support/game/RoleChecks.h"
#include "support/game/TestMedia.h"
#include "support/game/Trials.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RolePartner.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"

using base::Vec3;

namespace {

// Ids that the raw JSON rows below repeat as plain digits (900, 8000, 9103). Changing one here
// means changing those texts too, since nothing links them.
constexpr int Buff = 900, Summoned = 8000, Fading = 9103;

// Puts the free text last because most callers leave both counts at 1. A row whose lists run over
// several stages has to pass matching counts, as Roar does with three fireTime entries and 3, 3.
std::string Row(const std::string& more, int stages = 1, int hits = 1) { return Fight::Stages(stages, hits, more); }
/// The three values that scripts give a meaning of their own.
std::string OwnValues(const std::string& three) {
    // The text has to supply exactly three comma-separated numbers: fifteen stand here, so "1, 0,
    // 0" fills places 16 to 18 of the list. The result has no outer braces, so a caller can append
    // further fields, as the activeCount case does.
    return R"("attValue": [1, 2, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, )" + three + "]";
}

/// The rows that the skills below name.
void AddRows(Fight& fight) {
    // Takes the address of one instantiation, so that the calls below need no template argument.
    // It needs no Fight object, unlike the effect template and the role row further down.
    const auto add = Fight::AddScript<MagicObjectConfig>;
    // Shared by the straight-flying objects. At a moveSpeed of 10 the maxMoveLength of 8 is
    // covered in 0.8, well inside the lifeTime of 2, so the length is the limit that matters.
    const std::string straight =
        R"("bulletID": 9101, "radiusuCorrect": 0.5, "moveSpeed": 10, "maxMoveLength": 8, "lifeTime": 2)";
    // Shared by the standing areas. Fields appended with a comma must be new ones. To change a
    // field that is already here, go through MergeFields, as 705 does when it widens
    // radiusuCorrect from 1 to 4.
    const std::string round = R"("useRadius": true, "radiusuCorrect": 1, "areaTime": 0.2, "lifeTime": 0.5)";
    add(701, "MagicFlashBullet", straight);
    add(702, "MagicArea", round + R"(, "checkTimes": 1)");
    add(703, "MagicAreaDelayExplode", round + R"(, "checkTimes": 1, "delayExplodeTime": 0.2)");
    add(704, "MagicDelayMoveBullet", straight);
    // The longer areaTime and lifeTime of 1 and the radius of 4 replace the short values of round,
    // so that a role has time to be inside this area.
    add(705, "MagicEnterExitArea", MergeFields(round, R"("radiusuCorrect": 4, "areaTime": 1, "lifeTime": 1)"));
    // Registered before its template is fetched, and before 706 names it as its bulletID 9103.
    AddEffectRow(Fading);
    // Gives the effect a particle time of its own, so its fading takes a known 0.2.
    fight.assets.Template(Fading, "ball")->Add<EffectParticle>()->maxParticleTime = 0.2f;
    // Almost stands still: 0.1 a second over a lifeTime of 2 is a way of 0.2, against a radius of
    // 3. The hits of a case that uses it therefore depend on where it starts, not on its flight.
    add(706, "MagicSlowExplodeBullet",
        MergeFields(straight, R"("bulletID": 9103, "moveSpeed": 0.1, "checkFreuency": 5, "radius": 3)"));
    add(707, "MagicTraceObject", R"("objectEffectID": 9101, "speed": 10, "angleRotateScale": 5, "lifeTime": 2)");
    // The second id comes from BuffDefine and not from a row here. Both get the same plain buff,
    // so a test can look for 900 without other effects on the role.
    for (const int id : {Buff, BuffDefine::DragBuff}) Fight::AddBuff(id, "BuffHarmAdd", {0.5f, 0, 0, 0, 0, 0, 0});
    // Needed by the cases that create or summon role 8000, which look it up by this static id.
    fight.AddRoleRow({}, Summoned);
}

// Relies on the lookup giving something that counts as false when no such buff is running, so a
// buff that has run out reads the same as one that was never given.
bool IsBuffed(const Role& role, int id = Buff) { return role.Ele<RoleBuff>()->GetRunningBuffByID(id); }
// A play hook. It stops stepping as soon as the buff is there, so the rest of the cast still lies
// ahead when it returns, and it fails after 1 second without the buff.
void BuffsTheCaster(Fight& fight) {
    EXPECT_TRUE(fight.StepUntil([&] { return IsBuffed(fight.Caster()); }, 1));
}
// A prepare hook. It adds the rider as a further monster beside the caster, so the rider is a full
// role with its own animation and behaviour, which the cases below kill or stagger.
void CarriesARider(Fight& fight) { fight.Caster().Partner().SetRider(&fight.AddMonster({2, 0, 0})); }
// Waits up to 3 seconds, longer than for the caster, as some of these skills must first reach the
// target. The second check catches a buff that lands on both sides.
void BuffsTheTarget(Fight& fight) {
    EXPECT_TRUE(fight.StepUntil([&] { return IsBuffed(fight.Enemy()); }, 3));
    EXPECT_FALSE(IsBuffed(fight.Caster()));
}

// Wraps the case's own preparation. The lambda holds a copy of the old hook, taken before the
// assignment replaces it. AddRows goes first because a hook may use its rows: the one of
// SkillFlyToOtherSide creates role 8000. The rows are added when the hook runs, since they need a
// live Fight.
SkillCase With(SkillCase skill) {
    skill.prepare = [more = skill.prepare](Fight& fight) {
        AddRows(fight);
        if (more) more(fight);
    };
    return skill;
}

// Differing ranges tell the blows apart. With enemies at 2 and 4.5, the blows at 0.2 and 0.8 reach
// 3 and find the near one, while the one at 0.5 reaches 5 and finds both, hence hits of 3 and 1.
// The break test at the end counts on the same times.
const std::string ThreeHits =
    Row(R"("attackTime": [0.2, 0.5, 0.8], "attackRange": [3, 5, 3], "attackAngle": [360, 360, 360])");
// The rush takes 0.6 for a way of 4. Cases that change a field use MergeFields; those that add one
// append it.
const std::string Dash =
    Row(R"("rushStartTime": 0.1, "rushEndTime": 0.7, "rushLength": 4, "harmCount": 1, "attackRange": [2])", 1, 2);
// The speedRate of 0 keeps the caster on the spot: the first charge case expects him back at the
// origin after the full totalTime of 2, and four hits from there.
const std::string Charge = Row(
    R"("totalTime": 2, "length": 4, "harmCount": 4, "speedRate": 0, "attackRange": [1], "dragRoleBuffID": 900, "hitBackTime": 0.2)");
// Three stages with three fireTime entries, so the counts passed to Row have to change together
// with the list.
const std::string Roar =
    Row(R"("hitTimes": 3, "fireTime": [0.4, 0.4, 0.4], "areaID": 705, "cycloneBuffID": 900)", 3, 3);
// Names buff 900 as the one that drags, which is how BuffsTheTarget can notice that the slam has
// caught someone.
const std::string Slam =
    Row(R"("fireTime": [0.4, 0.4], "dragBuffID": 900, "dragEffectID": 9102, "attackEffectID": 9102)", 2, 2);
// Two firing points and no list of angles to go with them. NeedsNoAnglesForItsShots relies on that
// gap, so do not fill it in here.
const std::string SideShot = R"("bulletID": 701, "firePointOffset": [{}, {}])";

} // namespace

// Places are chosen so that a wrong shape changes the count. The side attack has enemies at x 2
// and x -2, and sideType 1 must hit the first alone. In SkillLianXuDaJi just the middle stage has
// an angle of 360, so the second enemy is hit once while the first is hit three times.
TRIALS(PlainAttackSkills,
       With({.script = "SkillNormalMAttack",
             .row = ThreeHits,
             .enemies = {{0, 0, 2}, {0, 0, 4.5f}},
             .hits = {3, 1},
             .takes = 1}),
       With({.script = "SkillNormalMAttackAddBuff",
             .row = ThreeHits + R"(, "buffID": [0, 900])",
             .play = BuffsTheCaster,
             .hits = {3, 3}}),
       With({.script = "SkillNormalOnceAttack", .row = Row(""), .hits = {1, 0}, .harm = 1000}),
       With({.script = "SkillSideAreaAttack",
             .row = Row(R"("sideType": 1, "width": 2, "length": 4)"),
             .enemies = {{2, 0, 0}, {-2, 0, 0}},
             .hits = {1, 0}}),
       With({.script = "SkillLianXuDaJi",
             .row = Row(R"("fireTime": [0.4, 0.4, 0.4], "attackAngle": [90, 360, 90])", 3, 3),
             .hits = {3, 1},
             .takes = 3}));

// SkillMagicJudge joins two shapes. The radius of 3 takes in the enemies at 2 and -2, the length
// of 6 takes in the one at 5, and the one at -5 is in neither. The enemy at 2 lies in both and
// must still be hit once, giving 1, 1, 1, 0.
TRIALS(MagicSkills, With({.script = "SkillMagicAreaWithAni", .row = Row(R"("magicAreaID": 702)"), .hits = {1, 0}}),
       With({.script = "SkillMagicJudge",
             .row = Row(R"("length": 6, "width": 2, "radius": 3)"),
             .enemies = {{0, 0, 2}, {0, 0, -2}, {0, 0, 5}, {0, 0, -5}},
             .hits = {1, 1, 1, 0}}),
       With({.script = "SkillMagicSword",
             .row = Row(R"("angle": 90, "length": 4, "width": 1)"),
             .enemies = {{0, 0, 2}, {-2, 0, 0}, {0, 0, -2}},
             .hits = {1, 1, 0}}),
       With({.script = "SkillMagicXingshizhuiluo", .row = Row(R"("magicObjID": 702)"), .hits = {1, 0}}),
       With({.script = "SkillMagicshanxian",
             .row = Row(R"("effectID": [9102], "shanxianDis": 8)"),
             .enemies = {{3, 0, 0}},
             .prepare =
                 [](Fight& fight) {
                     // The flash would cover 8, but the wall stands at 5.5 and he must end at 4.5.
                     // Putting the wall on the InvisibleWall layer makes this a test of that layer
                     // and not of ordinary walls.
                     fight.AddWall({0, 0, 5.5f}, 4, 1)->SetLayer(static_cast<int>(engine::Layer::InvisibleWall));
                 },
             .hits = {0},
             .endsAt = {{0, 0, 4.5f}}}));

// In ThroughACrowd three enemies stand in a way of 6, and the caster must still end at z 6, so
// bodies do not hold him up. The enemy at -1.5 is within the attackRange of 2 at the start, yet
// expects no hit because it is behind him.
TRIALS(FlashAssaultSkills, With({.script = "SkillShanXianTuXi", .row = Dash, .hits = {1, 0}, .harm = 1000, .takes = 1}),
       With({.script = "SkillShanXianTuXi",
             .variant = "ThroughACrowd",
             .row = MergeFields(Dash, R"("rushLength": 6, "harmCount": 3, "shakePlay": [])"),
             .enemies = {{0, 0, 1.5f}, {0.3f, 0, 2.6f}, {-0.3f, 0, 3.9f}, {0, 0, -1.5f}},
             .hits = {2, 3, 3, 0},
             .endsAt = {{0, 0, 6}}}),
       With({.script = "SkillShanXianTuXiR1",
             .row = Dash + R"(, "buffID": 900)",
             .play = BuffsTheTarget,
             .hits = {1, 0},
             .settles = 4}),
       With({.script = "SkillShanXianTuXiR2",
             .row = Dash,
             .base = OwnValues("2, 0, 0") + R"(, "activeCount": 3)",
             .enemies = {{0, 0, 2}},
             .hits = {1},
             .harm = 1000}),
       With({.script = "SkillShanXianTuXiKuangLuan",
             .row = MergeFields(Dash, R"("areaID": 702, "attackRange": [1])"),
             .enemies = {{0, 0, 9}, {0, 0, -1.3f}},
             .hits = {0, 2}}));

// Early shows a charge that ends before its totalTime: the length of 1 is used up after 1 second,
// not 2. TooFewClips gives the jump one stage where the working case has four, and expects it to
// be over at once, with a time of 0.
TRIALS(
    ChargeSkills,
    With({.script = "SkillKuangNuChongZhuang", .row = Charge, .hits = {4, 0}, .takes = 2, .endsAt = {{0, 0, 0}}}),
    With({.script = "SkillKuangNuChongZhuang",
          .variant = "Early",
          .row = MergeFields(Charge, R"("speedRate": 4, "attackRange": [2], "length": 1)"),
          .base = OwnValues("1, 0, 1"),
          .hits = {1, 0},
          .takes = 1,
          .endsAt = {{0, 0, 1}}}),
    With({.script = "SkillKuangNuChongZhuangDianNeng", .row = Charge, .play = BuffsTheTarget, .hits = {4, 0}}),
    With(
        {.script = "SkillRushForward",
         .row =
             R"("rushAnimation": "attack", "harmRange": 1, "rushLength": 4, "startRushTime": 0.1, "endRushTime": 0.7, "buffAddTime": 0.5, "buffID": 900)",
         .play = BuffsTheCaster,
         .hits = {1, 0},
         .endsAt = {{0, 0, 4}}}),
    With({.script = "SkillJumpToPoint",
          .row = Row(R"("targetPos": {"_x": 5}, "height": 2)", 4),
          .hits = {0, 0},
          .endsAt = {{5, 0, 0}}}),
    With({.script = "SkillJumpToPoint",
          .variant = "TooFewClips",
          .row = Row(R"("targetPos": {"_x": 5})"),
          .hits = {0, 0},
          .takes = 0}));

// Three hits of the first roar add up to 4000, more than three times the 1000 expected of a single
// plain hit. The second case switches the area off with an id of 0 and empties attackRange, so its
// hits have to come from the bullets.
TRIALS(RoarSkills,
       With({.script = "SkillNuHouZhenJi",
             .row = Roar,
             .base = OwnValues("1, 0, 0"),
             .play = BuffsTheTarget,
             .hits = {3, 3},
             .harm = 4000,
             .takes = 2.45f}),
       With({.script = "SkillNuHouZhenJiDianNeng",
             .row = MergeFields(Roar,
                                R"("hitTimes": 2, "areaID": 0, "attackRange": [], "bulletID": 706, "bulletNum": 3)"),
             .hits = {3, 3}}),
       With({.script = "SkillQiangDunMengJi",
             .row = Slam + R"(, "areaID": 705, "areaBuffID": 900)",
             .play =
                 [](Fight& fight) {
                     // Read before the first step, so the protection has to begin with the skill
                     // itself.
                     EXPECT_TRUE(fight.Caster().GetStateValue(RoleStateValue::Invincible));
                     BuffsTheTarget(fight);
                     // BuffsTheTarget returns at the step where the buff appears, so this asks
                     // that the protection is gone by then, not merely at the end of the skill.
                     EXPECT_FALSE(fight.Caster().GetStateValue(RoleStateValue::Invincible));
                 },
             .hits = {1, 0},
             .takes = 2}),
       With({.script = "SkillQiangDunMengJiCiEr",
             .row = Slam + R"(, "magicAreaID": 702, "distance": 2)",
             .hits = {1, 0},
             .harm = 1000}));

// The Friends variant turns the same script round: a harmTime of -1 with allFriend must give the
// caster the buff and strike nobody. In SkillFuHuo the second enemy changes sides in prepare and
// dies in play, so that the skill has a fallen friend to raise.
TRIALS(
    BuffCastSkills,
    With({.script = "SkillAreaBuffAni",
          .row = Row(R"("buffID": 900, "harmTime": 0.2)"),
          .play = BuffsTheTarget,
          .hits = {1, 1}}),
    With({.script = "SkillAreaBuffAni",
          .variant = "Friends",
          .row = Row(R"("buffID": 900, "harmTime": -1, "allFriend": true)"),
          .play = BuffsTheCaster,
          .hits = {0, 0}}),
    With(
        {.script = "SkillBuffAniPro",
         .row = Row(
             R"("buffID": [900], "effectPointTypes": [1], "offsetPos": [{}], "offsetRot": [{}], "effectID": [9102], "bind": true)"),
         .play = BuffsTheCaster,
         .hits = {0, 0}}),
    With({.script = "SkillFuHuo",
          .row = Row(R"("radius": 8, "HPper": 0.5, "delayTime": 0.3, "cureEffectID": 9101)"),
          .enemies = {{0, 0, 8}, {-5, 0, 0}},
          .prepare = [](Fight& fight) { fight.Enemy(1).SetGroup(fight.Caster().Group()); },
          .play = [](Fight& fight) { fight.Enemy(1).Die(); },
          .hits = {0, 0},
          .check =
              [](Fight& fight) {
                  // Follows from the HPper of 0.5.
                  EXPECT_EQ(fight.Enemy(1).HP(), Fight::HP / 2);
                  // He lay at x -5 and must now be 3 in front of the caster. His height is the
                  // caster's plus 1, held between the ground there and 1 above it. For a caster at
                  // height 0: flat ground gives 1, ground at 2 gives 2, and ground at -3 gives -2.
                  const float ground = fight.GroundAt({0, 0, 3}), above = fight.Caster().Position().y + 1;
                  EXPECT_TRUE(IsAt(fight.Enemy(1), {0, std::clamp(above, ground, ground + 1), 3}, 0.6f))
                      << "above the ground until he moves";
                  // Since he hangs where he was raised until he moves, he is sent off and given a
                  // second before the case goes on.
                  fight.Enemy(1).AI().MoveToPoint(fight.OnGround({0, 0, 5}));
                  fight.Step(1);
              }}),
    With({.script = "SkillSiWangZuZhou", .row = Row(R"("buffID": 900)"), .play = BuffsTheTarget, .hits = {0, 0}}),
    With({.script = "SkillShiGuangDaoLiu",
          .row = Row(R"("buffID": 900, "radius": 5)"),
          .play = BuffsTheCaster,
          .hits = {0, 0}}),
    With({.script = "SkillRuneWuDi",
          .row = Row(R"("buffID": 900, "bindEffectID": 9102)"),
          .play = BuffsTheCaster,
          .hits = {0, 0}}));

// SkillDaFengChe plays a clip of length 5 but must take 1.9, so the spellTime of the row and not
// the clip decides when it ends.
TRIALS(
    StrikeSkills,
    With({.script = "SkillHeJi",
          .row = Row(R"("fireTimes": [0.2, 0.4, 0.4, 0.6], "harmRadius": 1, "waitTime": 0.5, "buffID": 900)", 2, 2),
          .enemies = {{0, 0, 2}, {2.5f, 0, 2.5f}, {0, 0, -2}},
          .play = BuffsTheTarget,
          .hits = {1, 1, 0},
          .takes = 2.5f}),
    With({.script = "SkillChuanCiDaJi", .row = Row(R"("bulletID": 707, "effectID": 9102)"), .hits = {1, 0}}),
    With({.script = "SkillDaFengChe",
          .row = Row(R"("spellTime": 1.9, "harmRate": 0.5, "animationName": ["spin"])"),
          .clips = {{.name = "spin", .length = 5}},
          .hits = {4, 4},
          .takes = 1.9f}),
    With({.script = "SkillDunPaiMengJi",
          .row = Row(R"("magicObjectID": 704, "count": 3, "rushLength": 4, "startTime": 0.1, "endTime": 0.6)"),
          .enemies = {{0, 0, 2.5f}, {0, 0, -3}, {3, 0, 0}, {-3, 0, -3}},
          .hits = {1, 1, 1, 0},
          .endsAt = {{0, 0, 4}}}),
    With(
        {.script = "SkillBingJingYongCu",
         .row = Row(
             R"("monsterID": 8000, "distance": 1, "explodeRadius": 3, "harmRadius": 1, "totalTime": 1, "intervalTime": 0.25, "delayTime": 0.1, "effectID": 9101)"),
         .base = OwnValues("1.5, 100, 0"),
         .enemies = {{0, 0, 5}, {1.2f, 0, -2}},
         .prepare =
             [](Fight& fight) {
                 // The enemies are already in place when prepare runs, so this shifts the caster
                 // alone: the second enemy is now 1.1 to his side and no longer 1.2.
                 fight.Caster().SetPosition(fight.OnGround({0.1f, 0, 0}));
             },
         .hits = {0, 1},
         .takes = 2,
         .settles = 10}));

// The burning road runs from x -4 to x 4 with a width of 4, so it reaches 2 to either side. The
// enemy at z 1.5 is inside and the one at z -7 is far out, which gives the last count of 0.
TRIALS(
    FireSkills,
    With(
        {.script = "SkillHuoHai",
         .row = Row(
             R"("effectID": 9101, "areaEffectID": 9101, "explodeEffectID": 9102, "fireTime": [0.2, 0.3], "radius": 4, "areaRadius": 2, "duration": 2.4, "deltaTime": 1, "offsetPos": {"_y": 3})"),
         .enemies = {{0, 0, 6}, {0, 0, -6}},
         .play =
             [](Fight& fight) {
                 // Fixes the coming random draws before the skill gets time to make them, so the
                 // fire falls in the same places on each run.
                 base::Random::SetNext({0, 0, 0, 0});
                 fight.Step(0.5f);
                 // By now both entries of fireTime, 0.2 and 0.3, have passed. The new place is 1.5
                 // from the old one at z 6, still within an areaRadius of 2 round it, and the
                 // enemy has to collect two hits in total.
                 fight.Enemy().SetPosition(fight.OnGround({0, 0, 7.5f}));
             },
         .hits = {2, 0}}),
    With({.script = "SkillHuoYanJiQiRen", .row = Row(R"("areaHitID": 702, "exportAreaHitID": 703)"), .hits = {2, 2}}),
    With(
        {.script = "SkillHuoYanLuJing",
         .row = Row(
             R"("tpPoint": [{"_x": -4}], "rushPoint": [{"_x": 4}], "flashEffectIDs": [9102, 9102], "disappearTime": 0.5, "rushStart": 0.1, "rushEnd": 0.6, "roadEffectID": 9101, "width": 4, "totalTime": 2, "harmTime": 1)",
             3, 2),
         .enemies = {{2, 0, 0}, {0, 0, 1.5f}, {0, 0, -7}}, // one on the road, one beside it
         .play = Vanishes,
         .hits = {3, 2, 0},
         .takes = 4.5f,
         .endsAt = {{4, 0, 0}}}));

// The rider variants share one script and differ in what becomes of the rider. A dead or
// staggering rider must not shoot, and without a rider the skill must run out quietly after 1
// second.
TRIALS(FlyingSkills,
       With({.script = "SkillFlyMonsterAttack",
             .row = Row(MergeFields(SideShot, R"("bulletID": 707)"), 2),
             .hits = {1, 0}}),
       With({.script = "SkillFlyRiderMonsterAttack",
             .row = Row(MergeFields(SideShot, R"("bulletID": 707)"), 4),
             .prepare = CarriesARider,
             .hits = {1, 0},
             .takes = 1}),
       With({.script = "SkillFlyRiderMonsterAttack",
             .variant = "DeadRider",
             .row = Row(MergeFields(SideShot, R"("bulletID": 707)"), 4),
             .prepare = CarriesARider,
             .play =
                 [](Fight& fight) {
                     // Lets the cast get under way, so the rider dies in the middle of it.
                     fight.Step(0.1f);
                     // Taken before he dies, so the last check does not depend on whom the partner
                     // names afterwards.
                     Role& rider = *fight.Caster().Partner().Rider();
                     rider.Die();
                     fight.Step(1.5f);
                     // The cast's later stages must not replace the dying animation with their
                     // own.
                     EXPECT_TRUE(rider.Animation().IsPlaying("die"));
                 },
             .hits = {0, 0}}),
       With({.script = "SkillFlyRiderMonsterAttack",
             .variant = "StaggeringRider",
             .row = Row(MergeFields(SideShot, R"("bulletID": 707, "animationName": ["0", "0", "attack", "attack"])"),
                        4),
             .prepare = CarriesARider,
             .play =
                 [](Fight& fight) {
                     fight.Step(0.1f);
                     // The stagger befalls the rider, not the caster, and must still end the cast
                     // at once: the expected time of 0.1 is just the step above.
                     fight.Caster().Partner().Rider()->Behavior().Start<HitBack>(HitBack::CreatParam(1, Vec3::Right));
                 },
             .hits = {0, 0},
             .takes = 0.1f}),
       With({.script = "SkillFlyRiderMonsterAttack",
             .variant = "NoRider",
             .row = Row(SideShot, 4),
             .hits = {0, 0},
             .takes = 1}),
       With({.script = "SkillFlyToOtherSide",
             .row = Row(R"("dragonID": 8000, "angleSpeed": 360)"),
             .prepare =
                 [](Fight& fight) {
                     // Without this he would be pulled down while the skill carries him over.
                     fight.Caster().Motion().SetUseGravity(false);
                     // The role that the row's dragonID names, standing 3 away as the middle of
                     // the half circle.
                     Man::Roles()->CreatRole(Summoned, fight.OnGround({3, 0, 0}), {}, true);
                 },
             .play =
                 [](Fight& fight) {
                     // At an angleSpeed of 360 a quarter of a second is a quarter turn, so he is
                     // at the top, 3 up on a radius of 3; the check for 2.5 leaves some slack.
                     // Half a turn then takes 0.5 and ends at x 6.
                     fight.Step(0.25f);
                     EXPECT_GT(fight.Caster().Position().y, 2.5f);
                 },
             .hits = {0, 0},
             .takes = 0.5f,
             .endsAt = {{6, 0, 0}}}));

// In SkillLiChangZhaDan the bomb stands at z 7. The enemy at 2 is 5 away and is hit, the one at 6
// is 1 away and inside the noHarmRange of 2, and the one at -2 is 9 away and beyond the range of
// 6. The harm of 1500 fits 1000 * (1 + 0.1 * 5), so it grows with distance.
TRIALS(
    LastingSkills,
    With(
        {.script = "SkillLiChangZhaDan",
         .row = Row(
             R"("zhadanPos": [{"_z": 7}], "zhadanAngle": [{}], "effectID": 9101, "explodeEffectID": 9102, "explodeTime": 1, "range": 6, "noHarmRange": 2, "harmCoefficient": 0.1)"),
         .enemies = {{0, 0, 2}, {0, 0, 6}, {0, 0, -2}},
         .hits = {1, 0, 0},
         .harm = 1500,
         .takes = 1}),
    With({.script = "SkillMonsterZhaoHuan",
          .row = Row(R"("callID": 8000, "callPos": [{"_x": 5}], "callAngle": [{}])"),
          .play =
              [](Fight& fight) {
                  // The skill lasts as long as the summoned role lives, so the expected time of 3
                  // is the moment of its death here.
                  fight.Step(3);
                  base::Deref(Man::Roles()->FindRoleByStaticID(Summoned)).Die();
              },
          .hits = {0, 0},
          .takes = 3,
          .stays = {"roles", "timers"}}),
    With({.script = "SkillMonsterZhaoHuan",
          .variant = "Fails",
          .row = Row(R"("callID": 404, "callPos": [{}], "callAngle": [{}])"),
          .hits = {0, 0},
          .takes = 1}),
    With({.script = "SkillShiHun",
          .row = Row(R"("magicObjID": 707, "percent": 2, "triggerIDs": [0])"),
          .prepare =
              [](Fight& fight) {
                  // The trigger lists the same static id as the two roles created next, which ties
                  // them to it.
                  engine::Node::Create("trigger")->Add<MobSpawnTrigger>()->MobRoles.emplace_back().RoleStaticID =
                      Summoned;
                  for (const float x : {-4.0f, 4.0f})
                      Man::Roles()->CreatRole(Summoned, fight.OnGround({x, 0, 0}), {}, true);
                  // Leaves room for the cure to show: from 0.5 of his HP he must rise to 0.7.
                  fight.Caster().Attribute().SetHP(Fight::HP / 2);
              },
          .hits = {0, 0},
          .check = [](Fight& fight) { EXPECT_NEAR(fight.Caster().HP(), Fight::HP * 0.7f, 1); },
          .settles = 8}),
    With({.script = "SkillShanXingPenHuo",
          .row = Row(R"("totalTime": 3, "deltaTime": 1, "effectID": 9101, "animationName": ["breath"])"),
          .clips = {{.name = "breath", .length = 5}},
          .hits = {4, 0},
          .takes = 3}));

// A row may leave a list out altogether without being reported as having lists of unequal length.
// Both scripts get their own id, since a table row belongs to one script.
TEST(SkillFlyMonsterAttack, NeedsNoAnglesForItsShots) {
    Fight fight;
    int id = 0;
    for (const char* script : {"SkillFlyMonsterAttack", "SkillFlyRiderMonsterAttack"}) {
        Fight::AddSkill(++id, script, Row(SideShot, 4));
        // Looks at the row as the table has read it, so AddSkill must come first.
        EXPECT_EQ(ShortLists(base::ObjectRef(SkillConfig::Instance().GetData(id))), Names()) << script;
    }
}

// The hit times of 0.2, 0.5 and 0.8 decide the steps here. Hits are counted from the start of the
// fight, across both uses.
TEST(SkillNormalMAttack, ABreakEndsItsHitsAndTheNextUseBeginsAnew) {
    Fight fight;
    Fight::AddSkill(1, "SkillNormalMAttack", ThreeHits);
    fight.LineUp(false, {{0, 0, 2}, {0, 0, 4.5f}});
    const auto hits = [&] { return std::pair(fight.HitsOn(fight.enemies[0]), fight.HitsOn(fight.enemies[1])); };
    fight.Step(0.1f);
    ASSERT_TRUE(Fight::Use(fight.Caster(), 1, &fight.Enemy()));
    // Past the blows at 0.2 and 0.5 but short of the one at 0.8.
    fight.Step(0.6f);
    fight.Caster().Skill()->StopAllSkill();
    // Long enough for the third blow to arrive if the break had left it pending.
    fight.Step(2);
    EXPECT_EQ(hits(), std::pair(2, 1));
    ASSERT_TRUE(Fight::Use(fight.Caster(), 1, &fight.Enemy()));
    // Just the blow at 0.2 fits in. It reaches 3, so the near enemy goes from 2 to 3 and the far
    // one stays at 1. Had the second use gone on with the wide blow, the far count would have
    // changed.
    fight.Step(0.3f);
    EXPECT_EQ(hits(), std::pair(3, 1));
}
