/*
 * Puts each listed skill script through one trial: a SkillCase gives the script, its row of
 * settings, where the enemies stand, and the hits, harm, duration or end place to expect. The
 * strings hold the rows that are long or shared; they are JSON fields without outer braces, so
 * that a case can append more. The functions of a case add what the skill needs, interfere while
 * it runs, or look at what is left. A script that is tried again carries a variant to tell its
 * cases apart.
 */
#include "engine/core/Time.h"
#include "support/game/Trials.h"
#include "world/magic/MagicObjectConfig.h"

namespace {

// A quarter circle of radius 3. Its single hit is expected to do 1000 harm, which is the measure
// for the harm of the other rows.
const std::string Sector = R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)";

// Blows at 0.2, 0.4 and 0.6 seconds. The second reaches 1 instead of 3 and the third goes all
// round, which accounts for the expected hits: the first enemy takes the first and third blow, the
// second enemy the third alone. Two hits of 1000 make the harm of 2000.
const std::string ThreeHits = R"("animationName": "attack", "attackTime": [0.2, 0.4, 0.6], "attackRange": [3, 1, 3],
    "attackAngle": [90, 90, 360], "hitShakeID": [0, 0, 0], "hitTimeScaleTemp": [0, 0, 0], "timeLengthTemp": [0, 0, 0],
    "hitDistance": [0, 0, 0], "hitHeightTemppppppp": [0, 0, 0], "hitTypeTemp": [0, 0, 0])";

// The stages carry harm of their own, 100 and 250, hence the expected total of 350. The lists run
// in parallel, one entry for each stage.
const std::string TwoStages = R"("animationName": ["attack", "attack"], "effectID": [0, 0], "soundID": [0, 0],
    "shakeID": [0, 0], "rotateType": [0, 0], "rotateFollowType": [0, 0], "rotateSpeed": [0, 0],
    "startRotateTime": [0, 0], "endRotateTime": [0, 0], "attackRange": [3, 3], "attackAngle": [90, 90],
    "harmTemp": [100, 250], "hitShakeIDTemp": [0, 0], "hitTimeLengthTemp": [0, 0], "hitTimeScaleTemp": [0, 0],
    "hitTypeTemp": [0, 0], "hitDistanceTemp": [0, 0], "hitHeightTemp": [0, 0])";

// The run ends at striking distance: an enemy at 6.5 less the harmRange of 2.5 leaves 4, within
// the rushMaxLength of 6. Whoever is within reach already is struck without a run, so WithinReach
// ends at the origin.
const std::string RushThenStrike = R"("rushAnimation": "run", "attackAnimation": "attack", "rushSpeed": 10,
    "rushMaxLength": 6, "harmRange": 2.5, "harmAngle": 90)";

// The hurt of 300 is the harm expected of a collision. In BehindAnother the enemy at 3 stands in
// the path and still must not be hit.
const std::string Charge = R"("aniName": "attack", "aniStrong": "run", "aniAttack": "attack", "warningTime": 0.5,
    "chargeDisdent": 10, "chargeSpeed": 10, "hurt": 300)";

} // namespace

// The numbers in hits follow the order of the enemies. Places are chosen for easy sums: SkillRush
// covers 8 at speed 10, so it takes 0.8, and SkillNormalRoll has its enemy on the x axis, so the
// caster ends at a yaw of 90.
TRIALS(ClassicSkills, SkillCase{.script = "SkillAreaAttack", .row = Sector, .hits = {1, 0}, .harm = 1000, .takes = 1},
       SkillCase{.script = "SkillAreaAttack",
                 .variant = "KnocksBack",
                 .row = Sector + R"(, "hitType": 1, "hitDistance": 2)",
                 .hits = {1, 0},
                 .check = [](Fight& fight) { EXPECT_NEAR(fight.Enemy().Position().z, 4, 0.3f); }},
       SkillCase{.script = "SkillAreaAttackEx", .row = Sector, .byPlayer = true, .hits = {1, 0}, .harm = 1000},
       SkillCase{.script = "SkillDestruct",
                 .row = R"("animationName": "attack", "findRadius": 3, "EffectID": 9102)",
                 .enemies = {{0, 0, 2}, {0, 0, -2}, {6, 0, 0}},
                 .play =
                     [](Fight& fight) {
                         // A blow in the middle of the skill must cost the caster nothing,
                         // although he is gone at the end. The findRadius of 3 takes in the
                         // enemies at 2 and -2 but not the one at 6.
                         Fight::Strike(nullptr, fight.Caster(), 10);
                         EXPECT_EQ(fight.Caster().HP(), Fight::HP);
                     },
                 .hits = {1, 1, 0},
                 .takes = 0.4f,
                 .check = [](Fight& fight) { EXPECT_FALSE(fight.caster); }},
       SkillCase{.script = "SkillFireBulletOnce",
                 .row = R"("animationName": "attack", "bulletID": 1, "firePos": {"_y": 1})",
                 .enemies = {{0, 0, 6}, {0, 0, -2}},
                 .prepare =
                     [](Fight&) {
                         // The bulletID 1 of the row refers to this object, so it has to be in the
                         // table before the skill fires.
                         Fight::AddScript<MagicObjectConfig>(
                             1, "MagicFlashBullet",
                             R"("maxMoveLength": 10, "radiusuCorrect": 0.3, "moveSpeed": 20, "bulletID": 9101)");
                     },
                 .hits = {1, 0},
                 .harm = 1000},
       SkillCase{.script = "SKillMultipleAttack", .row = ThreeHits, .hits = {2, 1}, .harm = 2000, .takes = 1},
       SkillCase{.script = "SKillMultipleAttackPro",
                 .row = ThreeHits + R"(, "class": "SKillMultipleAttackData", "timeScaleStartTime": 0.1,
                     "timeScaleChange": 0.5, "timeScaleStay": 0.4, "pullTime": [0.1], "pullValue": [2],
                     "pullCostTime": [0.1], "pullRcoverTime": [0.7])",
                 .play =
                     [](Fight& fight) {
                         // This moment lies after the start at 0.1 and before 0.1 + 0.4 = 0.5,
                         // when the stay is over, so the slowed time must be in force.
                         fight.Step(0.25f);
                         EXPECT_EQ(engine::Time::Scale(), 0.5f);
                     },
                 .hits = {2, 1}},
       SkillCase{.script = "SkillMultipleStageAttack", .row = TwoStages, .hits = {2, 0}, .harm = 350, .takes = 1.8f},
       SkillCase{.script = "SkillRush",
                 .row = R"("animationName": "run", "rushSpeed": 10)",
                 .enemies = {{0, 0, 8}},
                 .play = [](Fight& fight) { fight.Enemy().Destroy(); }, // it goes on to where that stood
                 .hits = {0},
                 .takes = 0.8f,
                 .endsAt = {{0, 0, 8}}},
       SkillCase{.script = "SkillRush",
                 .variant = "BehindAnother",
                 .row = R"("animationName": "run", "rushSpeed": 10)",
                 .enemies = {{0, 0, 8}, {0, 0, 4}},
                 .hits = {0, 0}},
       SkillCase{.script = "SkillRushAttack",
                 .row = R"("rushAnimation": "attack", "rushLength": 4, "startRushTime": 0.1, "endRushTime": 0.5,
                     "harmTime": 0.6, "harmRange": 2.5, "harmAngle": 90)",
                 .enemies = {{0, 0, 6.5f}, {0, 0, -2}},
                 .hits = {1, 0},
                 .takes = 1,
                 .endsAt = {{0, 0, 4}}},
       SkillCase{.script = "SkillRushToTargetAttack",
                 .row = RushThenStrike,
                 .enemies = {{6.5f, 0, 0}, {0, 0, 2}},
                 .hits = {1, 0},
                 .endsAt = {{4, 0, 0}}},
       SkillCase{.script = "SkillRushToTargetAttack",
                 .variant = "BehindAnother",
                 .row = RushThenStrike,
                 .enemies = {{6.5f, 0, 0}, {2, 0, 0}},
                 .hits = {1, 0}},
       SkillCase{.script = "SkillRushToTargetAttack",
                 .variant = "WithinReach",
                 .row = RushThenStrike,
                 .hits = {1, 0},
                 .takes = 1,
                 .endsAt = {{0, 0, 0}}},
       SkillCase{.script = "SkillStrongCollision",
                 .row = Charge,
                 .enemies = {{0, 0, 6}},
                 .hits = {1},
                 .harm = 300,
                 .settles = 6},
       SkillCase{.script = "SkillStrongCollision",
                 .variant = "BehindAnother",
                 .row = Charge,
                 .enemies = {{0, 0, 6}, {0, 0, 3}},
                 .hits = {1, 0},
                 .harm = 300,
                 .settles = 6},
       SkillCase{.script = "SkillStrongCollision",
                 .variant = "Dodged",
                 .row = Charge,
                 .enemies = {{0, 0, 6}},
                 .play =
                     [](Fight& fight) {
                         // Five to the side takes the enemy off the line of the charge, which then
                         // runs on past z 6, where he stood, to 8.2.
                         fight.Enemy().SetPosition(fight.OnGround({5, 0, 6}));
                     },
                 .hits = {0},
                 .endsAt = {{0, 0, 8.2f}},
                 .settles = 6},
       SkillCase{.script = "SkillNormalRoll",
                 .row = R"("animationName": "attack", "rollLengthScale": 1)",
                 .byPlayer = true,
                 .enemies = {{5, 0, 0}},
                 .hits = {0},
                 .takes = 1,
                 .check = [](Fight& fight) { EXPECT_NEAR(fight.Caster().RotationEuler().y, 90, 1); }});
