/*
 * Launches bullets, areas, lines and other magic objects from the caster of a Fight and checks
 * whom they harm, how many targets they report and that they end once. Cases has a row for each
 * script with its expected numbers; every row becomes a Trial and runs in two suites with
 * different life times. The tests after it look at single scripts where frames, late assets, walls
 * or server maps matter. Most go the same way: a config row under ID, enemies lined up, Launch,
 * some steps, then the counts.
 */
#include "base/Format.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "engine/core/Layers.h"
#include "logic/objects/ClientMonster.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "media/effects/EffectBodies.h"
#include "media/effects/EffectManager.h"
#include "support/game/Trials.h"
#include "world/body/RoleBody.h"
#include "world/magic/ColliderArea.h"
#include "world/magic/MagicObjectManager.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/magic/areas/MagicLine.h"
#include "world/magic/areas/RectStrikes.h"
#include "world/magic/bullets/SlowBullets.h"
#include "world/magic/bullets/SweptBullets.h"
#include "world/scene/ScenesManager.h"

using base::Vec3;

namespace {

// ID + 1 is the row of a line, which the tables spell out as 701 in magicLineID.
constexpr int ID = 700;

// The handlers of Launch share it by pointer, so one that is called late still finds it. reports
// counts targets, not calls.
struct Heard {
    int reports = 0, ends = 0;
};

/// The caster's, against its enemies.
MagicObject& Launch(Fight& fight, Vec3 position, Vec3 angles, const std::shared_ptr<Heard>& heard) {
    // Harm, group and handlers are all set before the object has its first step, or it could
    // strike without harm and unheard. The harm is moved in, so a test that wants to change it
    // goes through GetHarmInfo.
    MagicObject& object = base::Deref(Man::Magic()->CreatMagicObject(&fight.Caster(), ID, position, angles));
    HarmInfo::Ptr harm = fight.Caster().CreatHarmInfo();
    harm->harm = 100;
    object.SetCheckValue(fight.Caster().Group(), CheckTargetType::Enemy);
    object.SetHarmInfo(std::move(harm));
    object.AddTargetHandle([heard](MagicObject&, const EventMagicObjHandleTarget& event, const base::VariantList&) {
        heard->reports += static_cast<int>(event.targets.size());
    });
    object.AddEndHandle([heard](MagicObject&, const base::VariantList&) { ++heard->ends; });
    return object;
}

/// What bullets take for a wall; its near face is at that z.
void AddWall(Fight& fight, float z) {
    // The centre lies half the depth behind the face: for z 4.5 it is at 4.75, and the wall
    // reaches from 4.5 to 5.
    fight.AddWall({0, 0, z + 0.25f}, 6, 0.5f)->SetLayer(static_cast<int>(engine::Layer::Ground));
}

// The JSON of the tests spells this out as 9110.
constexpr int Zone = 9110;

/// The template of an effect with a sphere that areas can take. It loops.
EffectParticle& AddZone(Fight& fight, TestAssets::When when = TestAssets::AtOnce) {
    // The particles point to the collider area, and the area lists the sphere; both links are
    // needed for the sphere to be found from the effect. The result lets a test change how long
    // the effect fades.
    fight.AddEffect(Zone);
    engine::Node& body = *fight.assets.Template(Zone, "zone", when);
    auto* particles = body.Add<EffectParticle>();
    auto* colliders = body.Add<ColliderArea>();
    colliders->colliders = {body.Add<engine::SphereCollider>()};
    particles->attachColliderArea = colliders;
    return *particles;
}

/// Made by a monster, aimed at the first enemy. A friend stands in the way.
struct MagicCase {
    std::string script;
    std::string row;
    Vec3 from = {0, 1, 0};
    // Two ahead, and one behind who betrays a strike in the wrong direction. hits needs one number
    // for each enemy, in this order, so a case with enemies of its own has a list of that length.
    std::vector<Vec3> enemies = {{0, 0, 4}, {0, 0, 7}, {0, 0, -5}};
    std::function<void(MagicObject&, Fight&)> setUp = {};
    std::vector<int> hits;
    // Without a number the count is compared with itself, which leaves it open.
    std::optional<int> reports = {};
    float lifeTime = 3; // unless its row has one

    // The functions keep copies of the case, since the one that is converted may be gone when the
    // trial runs. What start and check have in common lives behind pointers that both hold.
    operator Trial() const {
        const auto heard = std::make_shared<Heard>();
        const auto friendly = std::make_shared<base::Ref<Role>>();
        return {.name = script,
                .prepare =
                    [*this, friendly](Fight& fight) {
                        // Fields of the row win over those before it: Round keeps its lifeTime of
                        // 1.2 whatever the case says.
                        Fight::AddScript<MagicObjectConfig>(
                            ID, script, MergeFields(base::Format(R"("lifeTime": {0})", lifeTime), row));
                        // The row that MagicSputtering names for its lines.
                        Fight::AddScript<MagicObjectConfig>(ID + 1, "MagicLine",
                                                            R"("connectCostTime": 0.1, "lineEffect": 9101)");
                        fight.LineUp(false, enemies);
                        *friendly = &fight.AddMonster({0.8f, 0, 2.5f});
                    },
                .start =
                    [*this, heard](Fight& fight) {
                        *heard = {};
                        const Vec3 way =
                            fight.Enemy().Position() - fight.Caster().Position(); // on a hillside up or down
                        // A positive pitch looks down, hence the minus: an enemy 4 ahead and 3
                        // higher gives -36.9 degrees. There is no yaw, so a homing object has to
                        // turn by itself to the enemy at x 3.
                        const float pitch = -std::atan2(way.y, std::hypot(way.x, way.z)) * base::RadToDeg;
                        MagicObject& object = Launch(fight, from, {pitch, 0, 0}, heard);
                        object.SetTarget(fight.enemies.front(), fight.Enemy().Position());
                        if (setUp) setUp(object, fight);
                    },
                .isOver = [](Fight&) { return Man::Magic()->Count() == 0; },
                .stop = [](Fight&) { Man::Magic()->DestroyAllMagicObject(); },
                .checkAfter =
                    [*this, heard, friendly](Fight& fight) {
                        std::vector<int> counted;
                        for (const auto& enemy : fight.enemies) counted.push_back(fight.HitsOn(enemy));
                        EXPECT_EQ(counted, hits);
                        EXPECT_EQ(fight.HitsOn(*friendly) + fight.HitsOn(fight.caster), 0);
                        EXPECT_EQ(heard->ends, 1);
                        EXPECT_EQ(heard->reports, reports.value_or(heard->reports));
                    },
                .settles = 1,
                .startsAgain = true,
                .isPooled = true};
    }
};

// Long enough for both enemies ahead: 10 at a speed of 10 takes 1 s, so the length ends the flight
// before a life of 3 s does. These strings must stay above Cases, because globals of one file are
// set up in their order.
const std::string Straight = R"("bulletID": 9101, "radiusuCorrect": 0.5, "moveSpeed": 10, "maxMoveLength": 10)";
const std::string Homing = R"("speed": 10, "angleRotateScale": 5)";
// A radius of 5 takes the enemy at 4 and not the one at 7. One at -5 would stand on the rim, so
// the cases that strike all around with it bring enemies without him.
const std::string Round =
    R"("useRadius": true, "radiusuCorrect": 5, "areaEffectID": 9101, "areaTime": 1, "lifeTime": 1.2)";
// The shell bursts at the enemy at 4; the next one is 3 further on, beyond the range of 2.
const std::string Thrown = R"("bulletID": 9101, "radiusuCorrect": 0.2, "explodeRange": 2)";

// The hits follow from the rows. A flash bullet with hitTargetDestroy ends at 4 and spares 7; a
// burst of 4.5 there reaches 7 as well, but not -5. The late one bursts at the end of its 10 with
// a radius of 4, so 7 is in and 4 is out. The returning bullet meets both enemies twice. The
// spreading area strikes with radius 5, then 8, so the nearer enemy gets two hits and the next
// one; its angle leaves out the one behind. No hits but a number of reports means touched without
// harm.
const std::vector<MagicCase> Cases{
    MagicCase{.script = "MagicBullet", .row = Straight + R"(, "isTrigger": true)", .hits = {1, 1, 0}},
    MagicCase{.script = "MagicFlashBullet", .row = Straight + R"(, "hitTargetDestroy": true)", .hits = {1, 0, 0}},
    MagicCase{.script = "MagicFlashExplodeBullet",
              .row = Straight + R"(, "hitTargetDestroy": true, "explodeRadius": 4.5)",
              .hits = {1, 1, 0}},
    MagicCase{.script = "MagicLateFlashExplodeBullet",
              .row = Straight + R"(, "delaytimer": 0.5, "autoExplode": true, "explodeRadius": 4)",
              .hits = {0, 1, 0}},
    MagicCase{.script = "MagicDelayMoveBullet",
              .row = Straight + R"(, "startDelayTime": 0.2, "endDelayTime": 0.2)",
              .setUp =
                  [](MagicObject& object, Fight& fight) {
                      // Taken with its height, so that it follows a hillside. A length of 5 passes
                      // the enemy at 4 and falls short of the one at 7, hence one report.
                      const Vec3 way = fight.Enemy().Position() - fight.Caster().Position();
                      dynamic_cast<MagicDelayMoveBullet&>(object).SetData(5, way.Normalized());
                  },
              .hits = {0, 0, 0},
              .reports = 1},
    MagicCase{.script = "MagicReturnBullet", .row = Straight, .hits = {2, 2, 0}},
    MagicCase{
        .script = "MagicSlowAreaBullet",
        .row = MergeFields(Straight, R"("maxMoveLength": 4, "checkFreuency": 1, "speedSlowScale": 0, "lifeTime": 2.8)"),
        .hits = {2, 0, 0}},
    MagicCase{.script = "MagicSlowExplodeBullet",
              .row = MergeFields(Straight, R"("moveSpeed": 0.1, "checkFreuency": 1, "radius": 4, "lifeTime": 1)"),
              .hits = {0, 0, 0}},
    MagicCase{.script = "MagicTraceBullet",
              .row = Homing + R"(, "bulletEffectID": 9101)",
              .enemies = {{3, 0, 4}, {0, 0, 7}},
              .hits = {1, 0},
              .reports = 1},
    MagicCase{.script = "MagicTraceExplodeBullet",
              .row = Homing + R"(, "bulletEffectID": 9101, "explodeRadius": 4.5)",
              .hits = {1, 1, 0}},
    MagicCase{.script = "MagicTraceObject",
              .row = Homing + R"(, "objectEffectID": 9101, "linearMotionDis": 1)",
              .enemies = {{3, 0, 4}},
              .hits = {1}},
    MagicCase{.script = "MagicRuneEnergy",
              .row = R"("ballEffect": 9101, "moveSpeed": 10, "rotateScale": 5)",
              .hits = {0, 0, 0},
              .reports = 1},
    MagicCase{
        .script = "MagicCastExplode", .row = Thrown + R"(, "moveSpeed": 800, "checkTarget": true)", .hits = {1, 0, 0}},
    MagicCase{.script = "MagicCastTimerExplode",
              .row = Thrown + R"(, "castGravity": 20, "explodeWaitTime": 0.5)",
              .hits = {1, 0, 0}},
    MagicCase{
        .script = "MagicParabola", .row = Thrown + R"(, "moveSpeed": 6, "hitTargetDestroy": true)", .hits = {1, 0, 0}},
    MagicCase{.script = "MagicAreaObject", .row = Round, .hits = {0, 0, 0}},
    MagicCase{.script = "MagicArea",
              .row = Round + R"(, "checkTimes": 3)",
              .enemies = {{0, 0, 4}, {0, 0, 7}},
              .hits = {3, 0},
              .reports = 3},
    MagicCase{.script = "MagicAreaDelayExplode",
              .row = Round + R"(, "checkTimes": 1, "delayExplodeTime": 0.5)",
              .enemies = {{0, 0, 4}, {0, 0, 7}},
              .hits = {1, 0}},
    MagicCase{
        .script = "MagicEnterExitArea", .row = Round, .enemies = {{0, 0, 4}, {0, 0, 7}}, .hits = {0, 0}, .reports = 2},
    MagicCase{.script = "MagicAreaYuYinChuanSong",
              .row = Round + R"(, "bombID": 9102, "explodeID": 9102)",
              .enemies = {{0, 0, 4}},
              .hits = {1}},
    MagicCase{
        .script = "MagicSpreadArea",
        .row =
            Round +
            R"(, "checkTimes": 2, "checkTimePoint": [0, 0.5], "radius": [5, 8], "angle": [90, 90], "isInclude": true)",
        .setUp = [](MagicObject& object,
                    Fight&) { dynamic_cast<MagicSpreadArea&>(object).SetBornForward(Vec3::Forward); },
        .hits = {2, 1, 0}},
    MagicCase{.script = "MagicRectArea",
              .row = R"("checkTimes": 2, "length": 5, "width": 2, "lifeTime": 1)",
              .hits = {2, 0, 0}},
    MagicCase{.script = "MagicHand",
              .row = R"("rectDis": 5, "length": 4, "width": 2, "harmTime": 0.5, "lifeTime": 1, "handEffectID": 9101)",
              .hits = {0, 1, 0}},
    MagicCase{.script = "MagicLine",
              .row = R"("connectCostTime": 0.2, "lineEffect": 9101, "lifeTime": 1)",
              .hits = {0, 0, 0}},
    MagicCase{
        .script = "MagicSputtering",
        .row = R"("radius": 4, "magicLineID": 701, "sputteringTimes": 1)",
        .setUp = [](MagicObject& object,
                    Fight& fight) { dynamic_cast<MagicSputtering&>(object).SetCurrentTarget(fight.enemies.front()); },
        .hits = {1, 1, 0}},
    MagicCase{
        .script = "MagicWeatherLighting",
        .row =
            R"("lightEffectID": [9102], "pos": [{}], "angle": [{}], "shakeID": [0], "isLoop": true, "lightingLoopTime": 0.5, "lifeTime": 3)",
        .hits = {0, 0, 0}}};

std::vector<Trial> WithLifeTime(float seconds) {
    std::vector<Trial> trials;
    // A copy, so that the table keeps its own values; push_back turns it into a Trial.
    for (MagicCase object : Cases) {
        object.lifeTime = seconds;
        trials.push_back(object);
    }
    return trials;
}

} // namespace

// A row with a lifeTime of its own runs the same in both suites. The others must come to a single
// end with 3 and with 0 alike.
INSTANTIATE_TEST_SUITE_P(MagicObjects, Trials, testing::ValuesIn(WithLifeTime(3)), Trials::NameOf);
INSTANTIATE_TEST_SUITE_P(EndlessMagicObjects, Trials, testing::ValuesIn(WithLifeTime(0)), Trials::NameOf);

TEST(MagicSputtering, EndsWithALinkThatNeverArrives) {
    Fight fight;
    Fight::AddScript<MagicObjectConfig>(ID, "MagicSputtering",
                                        R"("radius": 9, "magicLineID": 701, "sputteringTimes": 5)");
    // The empty row gives the line neither a time to connect nor an effect. The sputtering must
    // still end within 1 s, and Count shows that no line stays behind either.
    Fight::AddScript<MagicObjectConfig>(ID + 1, "MagicLine", "");
    fight.LineUp(false, {{0, 0, 4}, {0, 0, 7}});
    fight.Step(0.1f);
    const auto heard = std::make_shared<Heard>();
    dynamic_cast<MagicSputtering&>(Launch(fight, {}, {}, heard)).SetCurrentTarget(fight.enemies.front());
    fight.Step(1);
    EXPECT_EQ(heard->ends, 1);
    EXPECT_EQ(Man::Magic()->Count(), 0);
}

TEST(MagicEnterExitArea, LeavesTheCollidersOfItsEffectBehind) {
    Fight fight;
    // Each area lives for 1 s but its effect fades for 60, so the sphere of the first may still be
    // at x 20 when the second is launched at 40. An enemy who steps to 20 then must not be
    // reported.
    AddZone(fight).maxParticleTime = 60; // in which it fades
    Fight::AddScript<MagicObjectConfig>(ID, "MagicEnterExitArea",
                                        R"("lifeTime": 1, "useEffectCollider": true, "areaEffectID": 9110)");
    fight.LineUp(false, {{0, 0, 9}});
    fight.Step(0.1f);
    const auto reports = [&](Vec3 area, Vec3 enemy) {
        const auto heard = std::make_shared<Heard>();
        Launch(fight, area, {}, heard);
        // The area gets 0.2 s before the enemy steps in. The number is taken before he leaves, so
        // that leaving can't add to it, and the last second outlives the area, so the next call
        // starts without it.
        fight.Step(0.2f);
        fight.Enemy().SetPosition(enemy);
        fight.Step(0.3f);
        const int entered = heard->reports;
        fight.Enemy().SetPosition({0, 0, 9});
        fight.Step(1);
        return entered;
    };
    EXPECT_EQ(reports({20, 1, 0}, {20, 0, 0}), 1);
    EXPECT_EQ(reports({40, 1, 0}, {20, 0, 0}), 0) << "in the one that fades";
    EXPECT_EQ(reports({60, 1, 0}, {60, 0, 0}), 1);
}

TEST(MagicArea, StrikesAsOftenWithTheCollidersOfItsEffectHoweverLateTheyCome) {
    // Three strikes are due even if the area's time is shorter than a frame or its collider comes
    // after 0.7 s.
    for (const auto when : {TestAssets::AtOnce, TestAssets::Soon, TestAssets::Late})
        for (const float areaTime : {0.01f, 1.0f}) {
            SCOPED_TRACE(testing::Message() << when << " for " << areaTime);
            Fight fight;
            AddZone(fight, when);
            Fight::AddScript<MagicObjectConfig>(
                ID, "MagicArea",
                base::Format(R"("useEffectCollider": true, "areaEffectID": 9110, "areaTime": {0}, "checkTimes": 3)",
                             areaTime));
            fight.LineUp(false, {{0, 0, 5}, {0, 0, 9}});
            fight.Step(0.1f);
            for (int use = 1; use <= 2; ++use) {
                const auto heard = std::make_shared<Heard>();
                Launch(fight, {0, 1, 5}, {}, heard);
                fight.Step(0.7f);
                // The late asset is delivered by hand in the middle of the first use. For the
                // second it is there already.
                if (when == TestAssets::Late && use == 1) fight.assets.Deliver(Zone);
                fight.Step(1.2f);
                EXPECT_EQ(heard->reports, 3);
                EXPECT_EQ(heard->ends, 1);
                // Hits add up over the uses: 3, then 6.
                EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 3 * use);
            }
            EXPECT_EQ(fight.HitsOn(fight.enemies[1]), 0);
        }
}

TEST(MagicArea, StrikesWhereTheEffectOfTheLastOneWas) {
    constexpr float QuickFrame = 0.01f; // not each has a step of the physics
    Fight fight;
    AddZone(fight);
    Fight::AddScript<MagicObjectConfig>(ID, "MagicArea",
                                        R"("useEffectCollider": true, "areaEffectID": 9110, "checkTimes": 1)");
    fight.LineUp(false, {{0, 0, 5}});
    fight.Step(0.1f);
    for (int use = 1; use <= 4; ++use) {
        MagicObject& area = Launch(fight, {0, 1, 5}, {}, std::make_shared<Heard>());
        // The count of frames grows from 11 to 14, so the launches fall on different points
        // between two steps of the physics. The area is destroyed by hand and the next comes to
        // the same place at once; each must strike exactly once.
        for (int frame = 0; frame < 10 + use; ++frame) engine::Frame::Step(QuickFrame);
        area.Destroy();
        EXPECT_EQ(fight.HitsOn(fight.enemies[0]), use);
    }
}

TEST(MagicArea, EndsOnTimeWithoutAColliderOrAnEffect) {
    // Neither a missing effect nor one without colliders may hold up the end, which is due at 0.5
    // s.
    for (const int effect : {0, static_cast<int>(Arena::LoopingEffect)}) {
        Fight fight;
        Fight::AddScript<MagicObjectConfig>(
            ID, "MagicArea",
            base::Format(R"("useEffectCollider": true, "areaEffectID": {0}, "areaTime": 0.5, "checkTimes": 2)",
                         effect));
        fight.LineUp(false, {{0, 0, 5}});
        const auto heard = std::make_shared<Heard>();
        Launch(fight, {0, 1, 5}, {}, heard);
        fight.Step(0.6f);
        EXPECT_EQ(heard->ends, 1);
    }
    Fight fight;
    // This effect is asked for but not delivered. The area must give up waiting and end once
    // within the 11 s.
    AddZone(fight, TestAssets::Late);
    Fight::AddScript<MagicObjectConfig>(ID, "MagicArea",
                                        R"("useEffectCollider": true, "areaEffectID": 9110, "areaTime": 0.5)");
    fight.LineUp(false, {{0, 0, 5}});
    const auto heard = std::make_shared<Heard>();
    Launch(fight, {0, 1, 5}, {}, heard);
    fight.Step(11);
    EXPECT_EQ(heard->ends, 1) << "of one that never comes";
}

TEST(MagicSlowExplodeBullet, ExplodesWhateverItsBodyIsMadeOfButForMapsOfTheServer) {
    // Packs both counts into one number: 1 is one hit on the nearer enemy and none on the other,
    // 10 the reverse. After 0.5 s the bullet is near z 1.5, so the enemy at 4 is within the radius
    // of 4 and the one at 9 is not.
    const auto hits = [](auto add, bool isServerMap) {
        Fight fight;
        fight.AddEffect(Zone);
        add(*fight.assets.Template(Zone, "body"));
        Fight::AddScript<MagicObjectConfig>(
            ID, "MagicSlowExplodeBullet",
            R"("bulletID": 9110, "moveSpeed": 1, "maxMoveLength": 9, "radius": 4, "explodeEffectID": 9102)");
        fight.LineUp(false, {{0, 0, 4}, {0, 0, 9}});
        fight.Step(0.1f);
        auto& bullet = dynamic_cast<MagicSlowExplodeBullet&>(Launch(fight, {0, 1, 1}, {}, std::make_shared<Heard>()));
        fight.Step(0.5f);
        // Set after the flight, so that only the explosion feels the kind of map, and set back
        // before the counts are returned.
        Man::Scene()->mapInfo.IsServerMap = isServerMap;
        bullet.BulletExplode();
        // The second call must add no hit, or the result would be 2.
        bullet.BulletExplode();
        EXPECT_EQ(Man::Effect()->GetEffectByID(Arena::ShortEffect) != nullptr, !isServerMap);
        Man::Scene()->mapInfo.IsServerMap = false;
        return fight.HitsOn(fight.enemies[0]) + 10 * fight.HitsOn(fight.enemies[1]);
    };
    EXPECT_EQ(hits([](engine::Node&) {}, false), 1);
    EXPECT_EQ(hits([](engine::Node& body) { body.Add<EffectBase>(); }, false), 1);
    EXPECT_EQ(hits([](engine::Node& body) { body.Add<EffectSimple>(); }, false), 1);
    EXPECT_EQ(hits([](engine::Node& body) { body.Add<EffectParticle>()->maxParticleTime = 1; }, false), 1);
    EXPECT_EQ(hits([](engine::Node& body) { body.Add<EffectParticle>()->maxParticleTime = 1; }, true), 0);
}

TEST(MagicFlashBullet, HarmsOnlyTheNearestThatEndsItHoweverLongTheStep) {
    for (const auto& [speed, start] : {std::pair(10.0f, 0.0f), {400.0f, 0.0f}, {10.0f, 3.0f}}) {
        SCOPED_TRACE(testing::Message() << speed << " from " << start);
        Fight fight;
        Fight::AddScript<MagicObjectConfig>(
            ID, "MagicFlashBullet",
            MergeFields(Straight,
                        base::Format(R"("hitTargetDestroy": true, "radiusuCorrect": 2.5, "moveSpeed": {0})", speed)));
        // They are lined up from far to near, so whoever takes the first of the list harms the
        // wrong one. With a radius of 2.5 the bullet touches several at once: from z 3 it reaches
        // 5.5 at its birth, and at a speed of 400 a step of 0.02 s covers 8, past all three.
        fight.LineUp(false, {{0, 0, 7}, {0, 0, 5.5f}, {0, 0, 4}});
        fight.Step(0.1f);
        const auto heard = std::make_shared<Heard>();
        Launch(fight, {0, 1, start}, {}, heard);
        fight.Step(1.5f);
        EXPECT_EQ(heard->reports, 1);
        EXPECT_EQ(fight.HitsOn(fight.enemies[0]) + fight.HitsOn(fight.enemies[1]), 0);
        EXPECT_EQ(fight.HitsOn(fight.enemies[2]), 1);
    }
}

TEST(MagicDelayMoveBullet, FliesOnPastAWallAndMeetsWhoStandsBehind) {
    for (const float speed : {10.0f, 200.0f, 800.0f})
        for (const float height : {1.0f, 0.3f}) { // the lower one touches the ground all the way
            SCOPED_TRACE(testing::Message() << speed << " at " << height);
            Fight fight;
            // hitWallDestroy is set, and yet the flight goes on for the 9 of SetData, past the
            // wall at 4.5, so both enemies are reported. At a height of 0.3 a radius of 0.5
            // reaches into the ground, which must not stop it either.
            Fight::AddScript<MagicObjectConfig>(
                ID, "MagicDelayMoveBullet",
                MergeFields(Straight, base::Format(R"("hitWallDestroy": true, "moveSpeed": {0})", speed)));
            fight.LineUp(false, {{0, 0, 3}, {0, 0, 7}});
            AddWall(fight, 4.5f);
            fight.Step(0.1f);
            const auto heard = std::make_shared<Heard>();
            dynamic_cast<MagicDelayMoveBullet&>(Launch(fight, {0, height, 0}, {}, heard)).SetData(9, Vec3::Forward);
            fight.Step(1.5f);
            EXPECT_EQ(heard->reports, 2);
        }
}

TEST(MagicBullet, PushesWhoeverItHitsAheadHoweverFastItIs) {
    // At a speed of 100 a step of 0.02 s covers 2, say from z 4 to 6, so the bullet can be beyond
    // the enemy at 4.7 when the hit is dealt with. The push must follow the flight all the same: 2
    // ahead ends near 6.7, 2 back near 2.7.
    for (const float speed : {10.0f, 50.0f, 100.0f})
        for (const bool ends : {false, true}) {
            SCOPED_TRACE(testing::Message() << speed << ends);
            Fight fight;
            Fight::AddScript<MagicObjectConfig>(
                ID, "MagicBullet",
                MergeFields(Straight, base::Format(R"("isTrigger": true, "radiusuCorrect": 0.1, "moveSpeed": {0},
                    "hitTargetDestroy": {1})",
                                                   speed, ends ? "true" : "false")));
            fight.LineUp(false, {{0, 0, 4.7f}}); // between two steps
            fight.Step(0.1f);
            MagicObject& bullet = Launch(fight, {0, 1, 0}, {}, std::make_shared<Heard>());
            // Launch sets the harm alone; the kind of hit and its distance give the push.
            bullet.GetHarmInfo()->hitType = HitType::Normal;
            bullet.GetHarmInfo()->hitDis = 2;
            fight.Step(1.5f);
            EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 1);
            EXPECT_GT(fight.Enemy().Position().z, 6);
        }
}

TEST(MagicFlashBullet, HarmsTheEnemiesOnItsWayStopsAtTheWallAndComesAgain) {
    Fight fight;
    Fight::AddScript<MagicObjectConfig>(
        ID, "MagicFlashBullet",
        MergeFields(Straight, R"("moveSpeed": 20, "hitWallDestroy": true, "collisonEffectID": 9102)"));
    fight.LineUp(false, {{0, 0, 3.2f}, {0, 0, 6.2f}});
    const base::Ref<Role> friendly = &fight.AddMonster({0, 0, 4.7f});
    AddWall(fight, 8.2f);
    fight.Step(0.1f);
    const auto heard = std::make_shared<Heard>();
    // Both pointers are used after the bullet has ended. The pools keep what they take back, so
    // the addresses can be compared with what they give out later.
    MagicObject* const bullet = &Launch(fight, {0, 1, 0}, {}, heard);
    const HarmInfo* const record = bullet->GetHarmInfo();

    std::string story;
    // At a speed of 20 a frame of 0.05 s covers 1 m. The limit of 20 frames ends the loop if the
    // wall doesn't.
    for (int frame = 0; !bullet->IsDead() && frame < 20; ++frame) {
        const Vec3 before = bullet->Position();
        engine::Frame::Step(0.05f);
        // One digit for each frame, the reports so far. In the expected story the first enemy
        // comes in the third frame, the second in the sixth, and the ninth is the bullet's last.
        story += std::to_string(heard->reports);
        if (bullet->IsDead()) {
            // Before its last frame the bullet already rests at the wall, its centre a radius of
            // 0.5 short of the face at 8.2. The effect of the collision sits on the face itself.
            EXPECT_NEAR(before.z, 7.7f, 0.05f);
        }
    }
    EXPECT_EQ(story, "001112222");
    // A product of 1 needs exactly one hit on each.
    EXPECT_EQ(fight.HitsOn(fight.enemies[0]) * fight.HitsOn(fight.enemies[1]), 1);
    EXPECT_EQ(fight.HitsOn(friendly), 0);
    EXPECT_NEAR(base::Deref(Man::Effect()->GetEffectByID(Arena::ShortEffect)).Trans()->Position().z, 8.2f, 0.05f);
    EXPECT_EQ(heard->ends, 1);

    std::vector<HarmInfo::Ptr> pooled;
    // All records are held, so the pool gives one out twice only if it was put back twice. That of
    // the bullet must come exactly once: it was returned, and not doubly.
    for (int i = 0; i < 30; ++i) pooled.push_back(HarmInfo::Creat());
    EXPECT_EQ(std::ranges::count(pooled, record, &HarmInfo::Ptr::get), 1);
    engine::Frame::Step(0.05f);
    // One frame after that the pool hands out the same bullet again.
    EXPECT_EQ(&Launch(fight, {}, {}, heard), bullet);
}

TEST(FastBullets, HitRolesAndWallsAtAnyFrameRate) {
    for (const char* script : {"MagicFlashBullet", "MagicBullet"})
        for (const float rate : {15.0f, 30.0f, 60.0f}) {
            SCOPED_TRACE(testing::Message() << script << " at " << rate);
            Fight fight;
            Fight::AddScript<MagicObjectConfig>(
                ID, script,
                R"("bulletID": 9101, "radiusuCorrect": 0.05, "moveSpeed": 60, "maxMoveLength": 30, "hitWallDestroy": true)" +
                    std::string(script == std::string("MagicBullet") ? R"(, "isTrigger": true)" : ""));
            fight.LineUp(false, {{0, 0, 5.4f}, {0, 0, 9.9f}, {0, 0, 15}});
            AddWall(fight, 12.3f);
            fight.Step(0.1f);
            Launch(fight, {0, 1, 0}, {}, std::make_shared<Heard>());
            // As many frames as the rate make one second, twice the time that the full 30 m would
            // take.
            for (float frames = rate; frames > 0; --frames) engine::Frame::Step(1 / rate);
            EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 1);
            EXPECT_EQ(fight.HitsOn(fight.enemies[1]), 1);
            EXPECT_EQ(fight.HitsOn(fight.enemies[2]), 0);
            EXPECT_EQ(Man::Magic()->Count(), 0);
        }
}

TEST(MagicBullet, EndsWithItsLastStepAndMeetsWhatLiesThere) {
    Fight fight;
    // 1.5 is no multiple of 0.2: after its birth and seven moves the bullet is at 1.4 and still
    // lives. The next step takes it to its full length and ends it, and the enemy must have been
    // hit by then.
    Fight::AddScript<MagicObjectConfig>(
        ID, "MagicBullet", MergeFields(Straight, R"("isTrigger": true, "radiusuCorrect": 0.1, "maxMoveLength": 1.5)"));
    fight.LineUp(false, {{0, 0, 2.05f}});
    fight.Step(0.1f);
    const auto heard = std::make_shared<Heard>();
    Launch(fight, {0, 1, 0}, {}, heard);
    for (int steps = 0; steps <= 7; ++steps) { // its birth, and 0.2 m in each
        EXPECT_EQ(Man::Magic()->Count(), 1);
        engine::Frame::Step(engine::Time::FixedDelta());
    }
    EXPECT_EQ(heard->ends, 0);
    engine::Frame::Step(engine::Time::FixedDelta());
    EXPECT_EQ(heard->ends, 1);
    EXPECT_EQ(Man::Magic()->Count(), 0);
    EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 1);
}

TEST(MagicCastExplode, IsOnItsArcInEveryFrameAndFliesThroughFriends) {
    for (const float rate : {30.0f, 50.0f, 144.0f}) {
        SCOPED_TRACE(rate);
        Fight fight;
        // A moveSpeed of 1500 makes 15 m/s along z here.
        Fight::AddScript<MagicObjectConfig>(ID, "MagicCastExplode", Thrown + R"(, "moveSpeed": 1500)");
        fight.LineUp(false, {{0, 0, 12}});
        fight.AddMonster({0, 0, 4});
        fight.Step(0.1f);
        const MagicObject& shell = Launch(fight, {0, 1, 0}, {}, std::make_shared<Heard>());
        engine::Frame::Step(1 / rate);
        // The clock starts after the frame of its birth, from which the shell has not moved yet.
        const float start = engine::Time::Now();
        // After 0.7 s the shell is at 10.5, past the friend at 4 and short of the enemy at 12. At
        // 144 frames a second some frames have no step of the physics, and its place must be right
        // in those too.
        while (engine::Time::Now() - start < 0.7f) {
            engine::Frame::Step(1 / rate);
            ASSERT_NEAR(shell.Position().z, 15 * (engine::Time::Now() - start), 0.001f);
        }
        fight.Step(0.3f);
        EXPECT_EQ(fight.HitsOn(fight.enemies[0]), 1);
    }
}

TEST(MagicRectArea, ShowsAWarningForEachPlaceThatItIsGiven) {
    Fight fight;
    Fight::AddScript<MagicObjectConfig>(ID, "MagicRectArea", R"("lifeTime": 9, "warningEffectID": 9101)");
    fight.LineUp(false, {{0, 0, 9}});
    auto& area = dynamic_cast<MagicRectArea&>(Launch(fight, {}, {}, std::make_shared<Heard>()));
    // Counted after the launch, so the two that are added belong to the two squares of 4 by 4. The
    // warning of the second must not replace that of the first.
    const int before = Man::Effect()->LiveCount();
    for (const float x : {0.0f, 20.0f}) area.SetRectPosition(x, 0, x, 4, x + 4, 4, x + 4, 0);
    EXPECT_EQ(Man::Effect()->LiveCount(), before + 2);
}

TEST(MagicBullet, TellsTheServerOnItsMapsWhomItTouches) {
    enum { Wolf = 7, Shell = 11, Stranger = 99 };
    Fight fight;
    fight.tables.Add("Monster", "INT INT\nID ModelID\n700 " + std::to_string(fight.AddRoleRow()));
    fight.AddPlayer({0, 0, -5});
    // It wants to hear of touched monsters there.
    fight.tables.Add("SpecialObj", "INT BYTE SET\nID Type AIActionArg\n104 5 0=3(9);1=10(" +
                                       std::to_string(ClientLogic::OBJ_MONSTER) + ")");
    ClientLogic::PDNewSpecialObj shell;
    shell.ObjID = Shell;
    shell.TemplatelID = 104;
    fight.session.Tell(shell);
    // Flies one bullet at the wolf and returns what the client sent meanwhile. Sent is also called
    // before the flight, to throw away older messages.
    const auto touches = [&](EnumMapType mapType, std::uint32_t owner) {
        Man::Scene()->mapInfo.MapType = mapType;
        MagicObject& bullet = base::Deref(Man::Magic()->CreatMagicObject(nullptr, ID, {0, 1, 0}, {}));
        // The bullet has no caster; the owner given here decides whether this client tells of the
        // touch.
        bullet.SetObjBaseInfo(Shell, 10, owner);
        fight.session.Sent();
        fight.Step(1.5f);
        return fight.session.Sent();
    };
    Fight::AddScript<MagicObjectConfig>(ID, "MagicBullet", Straight + R"(, "isTrigger": true)");
    fight.session.Tell(NewMonster(700, Wolf));
    Man::Scene()->mapInfo.IsServerMap = true;
    Man::Roles()->CreatMonster(*fight.session.Objects().GetClientMonster(Wolf))->SetPosition({0, 0, 4});
    const std::uint32_t hero = Man::Roles()->Current()->ID();

    // A touch is told in exactly one message. None goes out when the bullet belongs to the one it
    // touches, when a stranger owns it on a PVP_3v3Top map, or when the map is not the server's.
    const std::string news = "677:070000000B000000";
    EXPECT_EQ(touches({}, Stranger), news);
    EXPECT_EQ(touches({}, Wolf), "") << "its own";
    EXPECT_EQ(touches(EnumMapType_PVP_3v3Top, Stranger), "") << "another client tells of it";
    EXPECT_EQ(touches(EnumMapType_PVP_3v3Top, hero), news);
    Man::Scene()->mapInfo.IsServerMap = false;
    EXPECT_EQ(touches({}, Stranger), "");
}
