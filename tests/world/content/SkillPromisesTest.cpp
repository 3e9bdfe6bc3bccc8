// Where skills turn and pull, and how long they last, when something else happens meanwhile.

#include "base/Format.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lighting.h"
#include "media/effects/EffectManager.h"
#include "support/game/RoleChecks.h"
#include "support/game/Trials.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/level/LevelTriggers.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"

using base::Vec3;

namespace {

// Stages small fights and disturbs a skill or buff while it runs: the target is moved, the player
// steers, the caster dies or a second cast follows. Begin lines the roles up with the enemies' AI
// off, so that what moves an enemy is the skill or the test itself, and Ends steps the world until
// the caster no longer uses ID. The rows below repeat these numbers as plain text (701, 900), so a
// constant and the JSON that names it have to change together.
constexpr int ID = SkillCase::ID, Buff = 900, Other = 701;
const std::string Far = R"("spellDistance": 20)";

class SkillPromisesTest : public testing::Test, public Fight {
protected:
    // The taunt of 0.6 s is much shorter than the miwuTime of 2 in the fog tests, so the clip is
    // over while the fog still clears.
    SkillPromisesTest() : Fight({{.name = "loop", .loop = true}, {.name = "taunt", .length = 0.6f}}) {}
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    // The AI goes off before the first step, so no enemy gets a frame in which to walk or strike
    // by itself. The short step then lets the line-up settle.
    void Begin(bool byPlayer, const std::vector<Vec3>& places) {
        LineUp(byPlayer, places);
        for (const auto& enemy : enemies) enemy->AI().ActiveAI(false);
        Step(0.1f);
    }
    // Gives false if the skill still runs after the given seconds. It asks about ID alone, so a
    // test with other skill numbers needs its own StepUntil.
    bool Ends(float seconds = 10) {
        return StepUntil([&] { return !IsUsing(Caster(), ID); }, seconds);
    }
};

} // namespace

TEST_F(SkillPromisesTest, EachDragBeginsSlowlyAndHoldsWhomItHasReached) {
    AddBuff(Buff, "BuffDragToTarget", {1, 0, 0, 0, 0, 0, 0});
    Begin(true, {{0, 0, 8}, {12, 0, 0}});
    BuffInfo drag(Buff, Caster().Owner());
    // The buff takes its numbers as floats, which hold whole numbers exactly only up to
    // 16,777,216. So the ID travels in two parts, at index 1 and 6: 123,456,789 would become 123
    // and 456,789.
    constexpr std::uint32_t Split = 1'000'000;
    drag.allValue = {1.5f, static_cast<float>(Caster().ID() / Split), 0, 0, 1,
                     20,   static_cast<float>(Caster().ID() % Split)};
    // The second pass shows that a later drag starts from rest again and doesn't inherit the speed
    // of the first.
    for (int time = 0; time < 2; ++time) {
        Enemy().SetPosition({0, 0, 8});
        Battle::AddBuff(drag, {enemies[0]});
        Step(0.2f);
        // From rest with the 20 given above as acceleration, 0.2 s cover 0.5 * 20 * 0.04 = 0.4 m,
        // and 8 - 0.4 is 7.6. At a steady speed of 20 it would be 4 m.
        EXPECT_NEAR(Enemy().Position().z, 7.6f, 0.1f);
        Step(1);
        Battle::AddBuff(drag, {enemies[0]});
        Caster().SetPosition({3, 0, 0});
        Step(0.04f);
        // The caster has jumped 3 m aside only 0.04 s ago. A drag that began anew would have
        // covered about 0.016 m by now, so being there already means that the hold outlived the
        // renewal.
        EXPECT_TRUE(IsAt(Enemy(), {3, 0, 1})) << "a renewed one doesn't let go";
        Caster().SetPosition({});
        // Long enough for the renewed drag to run out, so that the next pass adds a new one
        // instead of renewing again.
        Step(2);
    }

    // Two that drag the same one by turns.
    BuffInfo other(Buff, Enemy(1).Owner());
    other.allValue = drag.allValue;
    // Index 1 stays as copied from the first drag, which is right as long as both IDs lie in the
    // same million.
    other.allValue[6] = static_cast<float>(Enemy(1).ID() % Split);
    Battle::AddBuff(drag, {enemies[0]});
    Step(1);
    for (const BuffInfo* next : {&other, &drag, &other}) {
        const Vec3 before = Enemy().Position();
        Battle::AddBuff(*next, {enemies[0]});
        Step(0.1f);
        // The two draggers stand far apart, so an enemy that kept its hold on the wrong one would
        // jump by many metres. Starting from rest it moves about 0.1 m in this time.
        EXPECT_TRUE(IsAt(Enemy(), before, 1));
    }
}

TEST_F(SkillPromisesTest, PartsThatComeHomeLateAreTakenInToo) {
    AddScript<MagicObjectConfig>(Other, "MagicParabola", R"("lifeTime": 3, "moveSpeed": 20, "bulletID": 9101)");
    // The same number is used in two tables: as bulletID it names the flying object, as monsterID
    // the role that stands where it lands.
    AddRoleRow({}, Other);
    AddSkill(ID, "SkillSplit", Stages(1, 1, R"("boomdelayTimer": 0.3, "bulletID": 701, "bulletdelayTimer": 0.8,
        "bulletCount": 4, "monsterID": 701, "areaRadius": 12, "totalTimer": 3)"),
             R"("attValue": [0])");
    Begin(false, {{0, 0, 18}});
    const auto parts = [] { return Man::Roles()->FindRolesByStaticID(Other).size(); };
    // The pass that destroys the caster has to be the last, as there is nobody left to cast after
    // it.
    for (const bool isGone : {false, true}) {
        // The second cast begins while parts of the first are still out, as the check at the end
        // of the pass makes sure. So parts of two casts have to vanish together.
        for (int use = 0; use < 2; ++use) {
            ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
            ASSERT_TRUE(Ends(1.2f));
            Step(0.7f); // until they have landed
            EXPECT_GT(parts(), 1u);
        }
        if (isGone) Caster().Destroy();
        // Without a caster the parts have nobody to return to, and still none may be left behind.
        EXPECT_TRUE(StepUntil([&] { return parts() == 0; })) << isGone;
    }
}

TEST_F(SkillPromisesTest, APiercingShotIsCriticalAgainstAnyResistance) {
    AddScript<MagicObjectConfig>(Other, "MagicTraceObject",
                                 R"("objectEffectID": 9101, "speed": 10, "angleRotateScale": 5,
        "lifeTime": 2)");
    AddSkill(ID, "SkillChuanCiDaJi", Stages(1, 1, R"("bulletID": 701)"));
    Begin(true, {{0, 0, 2}});
    // No resistance, one far beyond any chance of a critical hit, and a negative one must all give
    // the same harm.
    for (const float resistance : {0.0f, 1e6f, -100.0f}) {
        Enemy().Attribute().SetBaseAttr(EnumComAttr_CRITRESIST, resistance);
        harms.clear();
        ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
        Step(1.5f);
        // 61 is 5 percent of 1200 and one more, so the harm may scatter a little, but a blow
        // without the critical share would fall outside.
        EXPECT_NEAR(HarmOn(enemies[0]), 1200, 61) << resistance;
    }
}

TEST_F(SkillPromisesTest, ASteeredChargePushesEnemiesAlongItsNewWay) {
    AddBuff(Buff, "BuffDragRole", {0, 0, 0, 0});
    AddSkill(ID, "SkillKuangNuChongZhuang", Stages(1, 1, R"("totalTime": 2, "length": 8, "harmCount": 4, "speedRate": 1,
        "attackRange": [2], "rotateSpeed": 60, "dragRoleBuffID": 900, "hitBackDis": 2, "hitBackTime": 0.8)"));
    Begin(true, {{0, 0, 2}});
    int pushes = 0;
    // Counts buffs that are newly added. The charge has a harmCount of 4, yet one is expected,
    // since later hits renew the buff that the enemy already carries. The listener stays for the
    // second charge too, whose count is not looked at.
    Enemy().AddEvent(EventNotify::BuffAdd, [&](EventNotify, Role&, const RoleEventParam*) { ++pushes; });
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    ASSERT_TRUE(Ends());
    EXPECT_EQ(pushes, 1) << "straight on, it is renewed";

    // Outlasts the hitBackTime of 0.8, so no push of the first charge moves the enemy after it has
    // been put back.
    Step(1);
    Caster().SetPosition({});
    Caster().SetRotationEuler({});
    Enemy().SetPosition({0, 0, 2});
    // No target is given, so that the direction set next is what steers the charge.
    ASSERT_TRUE(Use(Caster(), ID, nullptr));
    Caster().Data().CurrentDirection = Vec3::Right;
    ASSERT_TRUE(Ends());
    // The enemy started at x = 0 straight ahead, so a push along the first heading would have
    // changed z and left x alone.
    EXPECT_GT(Enemy().Position().x, 2);
}

TEST_F(SkillPromisesTest, ABlinkGoesItsWholeWayHoweverTheCameraLooksDown) {
    AddSkill(ID, "SkillMagicshanxian", Stages(1, 1, R"("shanxianDis": 6)"));
    Begin(true, {{0, 0, 9}});
    Caster().Data().CurrentDirection = {0.5f, -0.8f, 0};
    ASSERT_TRUE(Use(Caster(), ID, nullptr));
    // Only the flat part of the direction may count, and at full length: (0.5, -0.8, 0) becomes
    // (1, 0, 0), times 6. Dropping y without scaling up again would end at x = 3.
    EXPECT_TRUE(IsAt(Caster(), {6, 0, 0}));
}

TEST_F(SkillPromisesTest, AChargeIsSteeredAndThenFollowsItsTargetAgain) {
    AddSkill(ID, "SkillKuangNuChongZhuang", Stages(1, 1, R"("totalTime": 2, "length": 12, "harmCount": 4,
        "speedRate": 1, "attackRange": [1], "rotateSpeed": 360)"));
    Begin(true, {{0, 0, 20}});
    for (const bool hasTarget : {true, false}) {
        Step(0.1f);
        Caster().SetPosition({});
        Caster().SetRotationEuler({});
        ASSERT_TRUE(Use(Caster(), ID, hasTarget ? &Enemy() : nullptr));
        Step(0.5f);
        // A length of 12 in 2 s makes 6 m a second, so half a second of straight running ends at z
        // = 3.
        EXPECT_TRUE(IsAt(Caster(), {0, 0, 3}, 0.3f));
        Caster().Data().CurrentDirection = Vec3::Right;
        Step(0.5f);
        EXPECT_GT(Caster().Position().x, 1.5f);
        // At 360 degrees a second the quarter turn takes 0.25 s, so the new heading is reached
        // well within the 0.5 s.
        EXPECT_GT(Caster().Body().Forward().x, 0.99f);
        // An empty direction means that the stick is let go. With a target the charge turns back
        // towards z, without one it keeps the heading along x, which the two checks at the end
        // tell apart.
        Caster().Data().CurrentDirection = {};
        ASSERT_TRUE(Ends());
        EXPECT_EQ(Caster().Body().Forward().z > 0.9f, hasTarget) << Caster().Body().Forward().ToString();
        EXPECT_EQ(Caster().Body().Forward().x > 0.99f, !hasTarget);
    }
}

TEST_F(SkillPromisesTest, ABlessingGrowsInEvenSteps) {
    for (const float own : {1.0f, 2.0f}) {
        // Set before the monster is made from this model, so that it is born with this scale.
        AddModel(OtherModel)->Get<RoleModelInfo>()->relativeScale = own;
        caster = &AddMonster({}, R"("mModel": 9002)");
        AddSkill(ID, "SkillSWLZCiFu", Stages(1, 1, R"("animationName": ["loop"], "perScale": 0.1, "perTime": 0.2,
            "perInterval": 0.2, "scaleTimes": 3, "percent": 0.5, "duration": 1)"));
        Step(0.1f);
        const float before = Caster().Body().BodyScale();
        ASSERT_TRUE(Use(Caster(), ID, nullptr));
        ASSERT_TRUE(Ends());
        // Three steps of 0.1 each are added to the first size: 1 + 3 * 0.1 = 1.3. Steps that build
        // on each other would give 1.1 * 1.1 * 1.1 = 1.331, which the bound of 0.001 rejects.
        // Dividing by the size before makes the result independent of the model's own scale.
        EXPECT_NEAR(Caster().Body().BodyScale() / before, 1.3f, 0.001f) << own;
        Caster().Destroy();
    }
}

TEST_F(SkillPromisesTest, ACurseLastsItsTimeThoughItsCasterIsGone) {
    AddScript<MagicObjectConfig>(Other, "MagicBullet", R"("maxMoveLength": 10, "radiusuCorrect": 0.3, "bulletID": 9101,
        "moveSpeed": 20, "hitTargetDestroy": true, "isTrigger": true)");
    AddRoleRow({.hp = HP}, Other);
    AddSkill(ID, "SkillZhouShu", Stages(1, 1, R"("bulletID": 701, "firePointOffset": {"_y": 0.5}, "monsterID": 701,
        "distance": -4, "lifeTime": 3, "effectID": 9101)"));
    enum { InTime, PuppetGone, CursedDies };
    for (const int end : {InTime, PuppetGone, CursedDies}) {
        SCOPED_TRACE(end);
        // Each pass lines up a new enemy, and Enemy() has to mean that one.
        enemies.clear();
        Begin(false, {{0, 0, 5}});
        ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
        ASSERT_TRUE(StepUntil([&] { return Enemy().Partner().Puppet(); }, 2));
        // Held apart from the partner, because the enemy no longer names its puppet once the curse
        // is over, while the test still asks what became of it.
        const base::Ref<Role> puppet = Enemy().Partner().Puppet();
        Caster().Destroy();
        Step(1);
        ASSERT_TRUE(puppet);
        harms.clear();
        // Nobody is given as the striker, and the harm dealt to the puppet must show up on the
        // cursed enemy.
        Strike(nullptr, *puppet, 300);
        EXPECT_NEAR(HarmOn(enemies[0]), 300, 16);
        EXPECT_TRUE(Man::Effect()->GetEffectByID(LoopingEffect));
        // With the second waited above this makes 3.1 s, just over the lifeTime of 3.
        if (end == InTime) Step(2.1f);
        if (end == PuppetGone) puppet->Destroy();
        if (end == CursedDies) Enemy().Die();
        // In the two other cases no step lies in between, so the tie has to be cut at once and not
        // in the next frame.
        EXPECT_FALSE(Enemy().Partner().Puppet());
        EXPECT_TRUE(!puppet || puppet->IsDead());
        Step(3);
        EXPECT_FALSE(Man::Effect()->GetEffectByID(LoopingEffect));
    }
}

TEST_F(SkillPromisesTest, ALeapIntoTheBlueLooksAheadOrWhereItStillHasToGo) {
    AddSkill(ID, "SkillWeiJingTiaoYue", Stages(2, 2, R"("speed": 10, "effectID": 9101, "rotateType": 2,
        "rotateFollowType": 3, "rotateSpeed": 720)"),
             R"("spellDistance": 8)");
    // The one enemy stands behind the caster, so looking ahead can't be mistaken for turning to
    // it.
    Begin(true, {{0, 0, -9}});
    auto* hill = engine::Node::Create("hill");
    hill->SetLayer(static_cast<int>(engine::Layer::Ground));
    hill->Add<engine::BoxCollider>()->SetSize({2, 2, 2}); // 1 m high
    // The first three values serve as heights in metres as well. Held is a mere mark and is played
    // on the level.
    enum { OnTheLevel = 0, FromAHill = 2, FromAHighHill = 4, Held };
    for (const int how : {OnTheLevel, FromAHill, FromAHighHill, Held}) {
        const bool isHeld = how == Held;
        const float height = isHeld ? 0 : static_cast<float>(how);
        hill->SetActive(height > 0);
        // The box reaches 1 m above its centre, so a scale of 2 puts its top at y = 2, where the
        // caster is set. For a height of 0 the hill is switched off instead of being pressed flat.
        hill->SetLocalScale({1, height, 1});
        Caster().SetPosition({0, height, 0});
        Caster().SetRotationEuler({});
        Step(0.1f);
        ASSERT_TRUE(Use(Caster(), ID, nullptr));
        // Held fast, the caster still has its whole way before it when the effect appears, and the
        // effect must look along that way.
        if (isHeld) Caster().SetStateValue(RoleStateValue::Static, true);
        const EffectObject* carrier = nullptr;
        ASSERT_TRUE(StepUntil([&] { return (carrier = Man::Effect()->GetEffectByID(LoopingEffect)); }, 3));
        EXPECT_GT(carrier->GetNode()->Forward().z, 0.99f) << carrier->GetNode()->Forward().ToString();
        if (isHeld) Caster().SetStateValue(RoleStateValue::Static, false);
        ASSERT_TRUE(Ends());
        EXPECT_TRUE(IsAt(Caster(), {0, 0, 8}, 0.5f));
        // The effect would otherwise be found again in the next pass, before the new leap has made
        // its own.
        Man::Effect()->DestroyEffect(Man::Effect()->GetEffectByID(LoopingEffect));
        Step(0.1f);
    }
}

TEST_F(SkillPromisesTest, HeroesTurnToTheirTarget) {
    const std::string turns = R"("rotateType": 2, "rotateFollowType": 3, "rotateSpeed": 720)";
    AddSkill(1, "SkillWHLZhiLi", Stages(2, 2, turns));
    AddSkill(2, "SkillWHLZhiLiR2", Stages(2, 2, turns));
    AddSkill(3, "SkillZhongFuTouZhi", Stages(1, 1, turns + R"(, "effectID": 9102, "effectAni": ["out"], "flyTime": 0.5,
        "aniLength": [0.5], "moveLength": 4, "moveWidth": 1, "fireTime": [0.2])"));
    // The enemy stands at a right angle to the first heading, so a skill that doesn't turn ends
    // with x near 0.
    Begin(true, {{2.5f, 0, 0}});
    for (const int skill : {1, 2, 3}) {
        Caster().SetRotationEuler({});
        harms.clear();
        ASSERT_TRUE(Use(Caster(), skill, &Enemy()));
        ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), skill); }));
        EXPECT_GT(Caster().Body().Forward().x, 0.99f) << skill;
        if (skill != 2) EXPECT_EQ(HitsOn(enemies[0]), 1) << skill;
    }
}

TEST_F(SkillPromisesTest, ASlowFrameLeadsToTheNextBlow) {
    AddSkill(ID, "SkillWHLZhiLi", Stages(3, 2));
    Begin(true, {{0, 0, 2}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    Step(0.5f);
    // One single frame of 0.8 s, which jumps over moments that a normal run passes one by one.
    // Both blows still have to land, each of them once.
    engine::Frame::Step(0.8f);
    ASSERT_TRUE(Ends());
    EXPECT_EQ(HitsOn(enemies[0]), 2);
}

TEST_F(SkillPromisesTest, ASecondPullEndsAtItsPointAsWell) {
    // The 0.5 is longer than the 0.3 between two entries of dragTime, so the next pull comes while
    // the last one still runs.
    AddBuff(BuffDefine::DragBuff, "BuffDragRole", {0.5f, 0, 0, 0});
    AddSkill(ID, "SkillRanNuYuanHunFuWen", Stages(1, 2, R"("spellAni": "attack", "hitTime": 0.3,
        "hitPosOffset": [0, 0, 2], "dragRadius": 9, "dragTime": [0.1, 0.4, 0.7])"));
    Begin(true, {{0, 0, 7}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    Step(2);
    EXPECT_TRUE(IsAt(Enemy(), {0, 0, 2}, 0.2f));

    // Whom nothing can move any more ends the pull that has him.
    Enemy().SetPosition({0, 0, 7});
    ASSERT_TRUE(Ends());
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    Step(0.3f);
    Enemy().SetStateValue(RoleStateValue::BaTi, true);
    Step(2);
    EXPECT_TRUE(IsAt(Enemy(), {0, 0, 2}, 0.2f));
}

TEST_F(SkillPromisesTest, TheWhirlwindOfARoarPullsWhomItHasStunned) {
    AddScript<MagicObjectConfig>(Other, "MagicEnterExitArea",
                                 R"("useRadius": true, "radiusuCorrect": 6, "lifeTime": 1)");
    AddBuff(Buff, "BuffDaze", {3});
    AddBuff(Buff + 1, "BuffCyclone", {1, 4, 0, 0, 0});
    AddSkill(ID, "SkillNuHouZhenJi", Stages(2, 2, R"("hitTimes": 2, "fireTime": [0.4, 0.4], "areaID": 701,
        "attackRange": [6, 6], "dizzyBuffID": 900, "cycloneBuffID": 901)"),
             R"("attValue": [1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2])");
    Begin(true, {{0, 0, 5}, {5, 0, 0}});
    // Both stand within the range of 6, but this one can't be moved and serves as the counterpart.
    Enemy(1).SetStateValue(RoleStateValue::BaTi, true);
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    ASSERT_TRUE(Ends());
    Step(1);
    EXPECT_TRUE(Enemy().Behavior().IsState<Daze>());
    EXPECT_TRUE(Enemy().GetStateValue(RoleStateValue::Static));
    // From 5 to below 2 although Static is set: the stun stops the enemy's own steps, yet must not
    // stop the pull.
    EXPECT_LT(Enemy().Position().z, 2);
    EXPECT_TRUE(IsAt(Enemy(1), {5, 0, 0}));
    Step(3);
    // Daze and whirlwind have to take back the states they set, or the enemy would stay locked
    // after both are over.
    EXPECT_EQ(SetCounters(Enemy()), "");
    EXPECT_TRUE(Enemy().Animation().IsPlaying("idle"));
}

TEST_F(SkillPromisesTest, TheFogClearsAndTheTriggerComesHoweverShortTheTaunt) {
    auto* node = engine::Node::Create("trigger");
    // Switched off while it is filled in, so that the trigger finds its type and its ID when it
    // wakes.
    node->SetActive(false);
    auto& scene = *node->Add<ActiveTrigger>();
    scene.checkType = TriggerCheckType::ScriptTrigger;
    scene.TriggerId = 8;
    node->SetActive(true);
    AddSkill(ID, "SkillAnYingEnd", R"("jiangluoAction": "attack", "chaofengAction": "taunt", "radius": 3,
        "fireTime": 0.5, "hitDistance": 1, "miwuTime": 2, "sceneObjId": 8)");
    AddSkill(1, "SkillNormalOnceAttack", Stages(1, 1));
    enum { GoesOn, Dies, IsTakenAway };
    for (const int boss : {GoesOn, Dies, IsTakenAway}) {
        enemies.clear();
        Begin(false, {{0, 0, 2}});
        // Set by hand, so that each pass starts in thick fog and the values checked below must
        // have been put there by the skill.
        engine::RenderSettings::Get().fogDensity = 0.05f;
        engine::RenderSettings::Get().fogMode = engine::FogMode::ExponentialSquared;
        scene.nNowSpawn = 0;
        ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
        Step(1.8f);
        EXPECT_TRUE(IsUsing(Caster(), ID)) << "the taunt is over";
        if (boss == Dies) Caster().Die();
        if (boss == IsTakenAway) Caster().Destroy();
        if (boss == GoesOn) {
            Enemy().SetPosition({0, 0, 2});
            ASSERT_TRUE(Use(Caster(), 1, &Enemy()));
            Step(0.9f);
            EXPECT_TRUE(IsUsing(Caster(), 1)) << "nobody else steps its clip";
            ASSERT_TRUE(Ends());
        }
        EXPECT_EQ(Enemy().Behavior().IsState<HitDown>(), boss != GoesOn);
        // A death still calls the trigger, a removal of the caster does not. The fog has to clear
        // in all three cases, and for these two at once, since no step lies between.
        EXPECT_EQ(scene.nNowSpawn, boss == IsTakenAway ? 0 : 1);
        EXPECT_FLOAT_EQ(engine::RenderSettings::Get().fogDensity, 0.01f);
        EXPECT_EQ(engine::RenderSettings::Get().fogMode, engine::FogMode::Linear);
        // The reference is empty if this pass has already taken the caster away.
        if (caster) Caster().Destroy();
    }
}

TEST_F(SkillPromisesTest, TheNextFogComesWhileTheLastOneClears) {
    AddSkill(ID, "SkillAnYingEnd",
             R"("jiangluoAction": "attack", "chaofengAction": "taunt", "radius": 3, "miwuTime": 2)");
    AddSkill(1, "SkillAnYingLongZhao", "");
    Begin(false, {{0, 0, 9}});
    ASSERT_TRUE(Use(Caster(), ID, nullptr));
    Step(1.8f);
    // At 1.8 s the first skill still clears its fog. The second sets its own meanwhile, and the
    // first must not write over it when it ends.
    ASSERT_TRUE(Use(Caster(), 1, nullptr));
    Step(4);
    EXPECT_FALSE(IsUsing(Caster(), ID) || IsUsing(Caster(), 1));
    // These are the thick values of the second skill. The clear ones would be 0.01 and Linear, as
    // in the test before.
    EXPECT_FLOAT_EQ(engine::RenderSettings::Get().fogDensity, 0.05f);
    EXPECT_EQ(engine::RenderSettings::Get().fogMode, engine::FogMode::ExponentialSquared);
    EXPECT_TRUE(Caster().GetStateValue(RoleStateValue::Not_Targetable));
}
