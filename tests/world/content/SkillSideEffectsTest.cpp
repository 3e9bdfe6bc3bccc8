// What skills do beyond their harm, and when the world doesn't play along.

#include "base/ClassRegistry.h"
#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Node.h"
#include "engine/playback/Animator.h"
#include "engine/playback/Audio.h"
#include "engine/render/Lighting.h"
#include "media/effects/EffectManager.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"
#include "render/paths/GoPathConfig.h"
#include "support/game/HeardEvents.h"
#include "support/game/Trials.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/Register.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/Hits.h"
#include "world/input/InputManager.h"
#include "world/level/LevelTriggers.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/magic/MagicObjectManager.h"
#include "world/scene/EventArguments.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/Skill.h"

namespace {

// Casts skills in staged fights and checks what stays behind besides the harm: sounds, effects,
// hidden bodies, buffs, cool-downs, fog, camera flights and woken monsters. The data comes first,
// as rows of JSON, then the line-up and the cast, and after that time passes just by the steps a
// test makes, so the waits in a test have to fit the times in its rows. A buff made for the tests
// notes the values it is given. The dashes build a new fight for each case, and the last test
// needs no fight, as it walks the registry of classes.
class SkillSideEffectsTest : public testing::Test, public Fight {
protected:
    static constexpr int ID = SkillCase::ID;

    SkillSideEffectsTest() : Fight({{.name = "taunt", .length = 8}}) {}
    bool UseAndEnd(int id) {
        const bool isUsed = Use(Caster(), id, enemies.empty() ? nullptr : &Enemy());
        // The result of the cast is looked at last, so the world is stepped to the end of the
        // skill first and a refused cast still gives false. Without enemies the cast has no
        // target.
        return StepUntil([&] { return !IsUsing(Caster(), id); }) && isUsed;
    }
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }
};

const std::string Sector = R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)";
const std::string AtOnce = R"("hasAnimation": false)";

/// Tells with which values it has begun.
struct NotedBuff : WithValues<4> {
    // Static, because the buff is made by its registered name and the test holds no instance of
    // it. Whoever reads it has to empty it, or an old cast would pass for a new one.
    static inline std::vector<float> values;

    void Active() override {
        BuffBase::Active();
        values.assign(Values().begin(), Values().end());
    }
};

} // namespace

TEST_F(SkillSideEffectsTest, ABossDoesNotChargeWhenTheSearchForItsWayNeverAnswers) {
    AddSkill(ID, "SkillStrongCollision", R"("aniName": "attack", "aniStrong": "run", "aniAttack": "attack",
        "warningTime": 0.5, "chargeDisdent": 10, "chargeSpeed": 10, "hurt": 300)");
    LineUp(false, {{0, 0, 6}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    // Stopped before the first step, while the boss still waits for a way. It then has to give up
    // by itself within the 3 s, without having moved or struck.
    Man::PointFinderMng()->StopAllPath();
    Step(3);
    EXPECT_FALSE(IsUsing(Caster(), ID));
    EXPECT_NEAR(Caster().Position().z, 0, 0.1f);
    EXPECT_EQ(HitsOn(enemies[0]), 0);
}

TEST_F(SkillSideEffectsTest, WhoeverBlinksWhileAFilmHidesItStaysOutOfItAndOfSight) {
    AddSkill(ID, "SkillSkyBlink",
             R"("blinkAni": "attack", "blinkStartTime": 0.2, "dispearTime": 0.5, "blinkPos": [{}])");
    LineUp(false, {{0, 0, 3}});
    for (const float film : {0.4f, 0.6f}) { // it is away from 0.2 to 0.7
        Step(0.1f);
        ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
        Step(film);
        // Two reasons to be hidden overlap here. With 0.4 the film ends at 0.6 and the caster is
        // still away, so it must stay hidden. With 0.6 the caster returns at 0.7 during the film
        // and must not show before the film ends at 0.8.
        Man::Roles()->ActiveMonsterRender(false);
        Step(0.2f);
        EXPECT_TRUE(IsHidden(Caster()));
        Man::Roles()->ActiveMonsterRender(true);
        EXPECT_EQ(IsHidden(Caster()), film < 0.5f);
        EXPECT_TRUE(StepUntil([&] { return !IsUsing(Caster(), ID); }));
        EXPECT_FALSE(IsHidden(Caster()));
    }
}

TEST_F(SkillSideEffectsTest, WhoeverIsCalledBackBeforeItsChargeDoesNotChargeLater) {
    AddSkill(ID, "SkillHuoYanLuJing",
             Stages(3, 2, R"("tpPoint": [{"_x": -4, "_z": 5}], "rushPoint": [{"_x": 4, "_z": 5}],
        "flashEffectIDs": [0, 0, 0], "disappearTime": 0.5, "rushStart": 0.1, "rushEnd": 0.6, "roadEffectID": 9101,
        "width": 4, "totalTime": 2, "harmTime": 1)"));
    LineUp(false, {{0, 0, 5}});
    for (const float when : {0.5f, 1.2f, 2.f}) { // vanishing, away, and just back
        Caster().SetPosition({});
        Step(0.1f);
        ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
        Step(when);
        Caster().Behavior().Start<BeControledState>(); // as a duel does
        // Taken after the interruption, since that may itself bring the caster back. From here on
        // it must not move at all, which is why the places are compared exactly.
        const Vec3 place = Caster().Position();
        EXPECT_FALSE(IsHidden(Caster()));
        // Longer than all the times in the row together, so a charge that was merely put off would
        // show.
        Step(4);
        EXPECT_EQ(Caster().Position(), place) << when;
        EXPECT_EQ(HitsOn(enemies[0]), 0);
        // Ends the controlled state, without which the next pass could not cast.
        Caster().Behavior().Stop(true);
    }

    // A road that burns already is seen to its end.
    Caster().SetPosition({});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    // The road runs from x = -4 to 4 at z = 5, so beyond x = 1 the charge is well under way and
    // its fire is laid.
    ASSERT_TRUE(StepUntil([&] { return Caster().Position().x > 1 && Caster().Position().z > 4; }));
    Caster().Behavior().Start<BeControledState>();
    Step(0.2f);
    // The flash effects in the row are 0, so the one effect alive is the road.
    EXPECT_EQ(Man::Effect()->LiveCount(), 1);
    // 2.7 s after the interruption the totalTime of 2 is over, and the road must have gone without
    // its caster's help.
    Step(2.5f);
    EXPECT_EQ(Man::Effect()->LiveCount(), 0);
}

TEST_F(SkillSideEffectsTest, FiresThatAreThrownBurnAlsoWhenTheCastIsCutShort) {
    const std::string row = Stages(1, 1, R"("effectID": 9101, "areaEffectID": 9101, "explodeEffectID": 9102,
        "fireTime": [0.2], "radius": 4, "areaRadius": 4, "duration": 2.5, "deltaTime": 1, "offsetPos": {"_y": 1})");
    AddSkill(ID, "SkillHuoHai", row);
    // The same row once more without an animation, so that the fires are tried with and without a
    // cast that can be cut short.
    AddSkill(ID + 1, "SkillHuoHai", row, AtOnce);
    LineUp(false, {{0, 0, 6}});
    Step(0.1f);
    // The cast that is cut short comes last, as the caster stays in the controlled state
    // afterwards.
    for (const int id : {ID + 1, ID}) {
        harms.clear();
        ASSERT_TRUE(Use(Caster(), id, &Enemy()));
        // The fire is thrown at 0.2, so at 0.4 it has left the hand, and the interruption must not
        // take it back.
        Step(0.4f);
        if (id == ID) Caster().Behavior().Start<BeControledState>();
        EXPECT_TRUE(StepUntil([&] { return !IsUsing(Caster(), id); }));
        EXPECT_GT(HitsOn(enemies[0]), 0) << id;
    }
}

TEST(Dash, LeavesNobodyInAnybody) {
    // Places where a dash would end in somebody: 4 m lead right onto the enemy at z = 4 or between
    // the two at x = 0.4 and -0.4, and 7 m lead through them towards the wall.
    const std::vector<base::Vec3> crowds[] = {{{0, 0, 4}, {0.9f, 0, 4.4f}, {0, 0, 1.5f}},
                                              {{0.4f, 0, 4}, {-0.4f, 0, 4}},
                                              {{0, 0, 4.4f}, {0, 0, 3.6f}},
                                              {{0, 0, 6.2f}}}; // before the wall
    for (const auto& crowd : crowds)
        for (const float length : {4.f, 7.f}) {
            // A new fight for each case, so nobody stands where an earlier dash has pushed him.
            Fight fight;
            fight.AddWall({0, 0, 7.5f}, 10, 1);
            Fight::AddSkill(1, "SkillShanXianTuXi",
                            Fight::Stages(1, 1, R"("rushStartTime": 0.1, "rushEndTime": 0.5, "harmCount": 1)") +
                                base::Format(R"(, "rushLength": {0})", length));
            fight.LineUp(true, crowd);
            // The enemies must not step aside by themselves, or the distance would prove nothing
            // about the dash.
            for (const auto& enemy : fight.enemies) enemy->AI().ActiveAI(false);
            EXPECT_TRUE(Fight::Use(fight.Caster(), 1, &fight.Enemy()));
            fight.Step(0.6f);
            EXPECT_GT(fight.Caster().Position().z, 2.4f);
            fight.Step(1.4f);
            for (const auto& enemy : fight.enemies)
                EXPECT_GT(base::Distance(fight.Caster().Position(), enemy->Position()), 0.99f) << length;
            // The dash may pass through bodies, and walking may not. 100 steps of 0.02 make 2 m,
            // just the distance set here, so without blocking the caster would end inside the
            // enemy.
            fight.Caster().SetPosition(fight.Enemy().Position() - base::Vec3{0, 0, 2});
            for (int i = 0; i < 100; ++i) fight.Caster().Motion().Move({0, 0, 0.02f});
            EXPECT_GT(base::Distance(fight.Caster().Position(), fight.Enemy().Position()), 0.99f)
                << "walkers block each other again";
        }
}

TEST_F(SkillSideEffectsTest, AChargeDragsAllAlongToOnePoint) {
    AddBuff(900, "BuffDragToTarget", {0.5f, 0, 0, 0, 0, 0, 0});
    AddSkill(ID, "SkillKuangNuChongZhuangDianNeng",
             Stages(1, 1, R"("totalTime": 2, "length": 8, "harmCount": 8, "speedRate": 1, "attackRange": [1],
                 "dragRoleBuffID": 900, "hitBackTime": 0.5, "offset": {"_z": 0.8}, "addSpeed": 500)"));
    LineUp(true, {{0, 0, 3}, {0, 0, 4.5f}, {0.5f, 0, 6}});
    for (const auto& enemy : enemies) enemy->AI().ActiveAI(false);
    ASSERT_TRUE(UseAndEnd(ID));
    EXPECT_NEAR(Caster().Position().z, 8, 0.1f);
    // The caster stops at 8 and the offset adds 0.8, so all three are gathered at 8.8, closer
    // together than bodies may stand.
    for (const auto& enemy : enemies) EXPECT_NEAR(enemy->Position().z, 8.8f, 0.1f);
    Step(2);
    // While the enemies drift apart, the caster must not be the one that gives way.
    EXPECT_NEAR(Caster().Position().z, 8, 0.1f);
    // The first enemy is measured against the caster, the others against the one before them.
    // Bodies keep 1 m, and 0.99 leaves room for rounding.
    for (std::size_t i = 0; i < 3; ++i)
        EXPECT_GT(base::Distance(Enemy(i).Position(), i == 0 ? Caster().Position() : Enemy(i - 1).Position()), 0.99f);
}

TEST_F(SkillSideEffectsTest, AFireIsHeardWhereItBurnsUntilItIsPutOut) {
    constexpr int Crackle = 71;
    AddToTable<SoundPlayConfig>(R"({"dataList": [{"ID": 71, "soundResID": 900, "volume": 1, "loop": true}]})");
    // The sound loops and its clip is longer than the whole test, so a silence at the end can't
    // come from the clip running out.
    assets.Asset<engine::AudioClip>(900)->length = 5;
    AddSkill(ID, "SkillArsonfeast", R"("ContinusTime": 2, "MoveSpeed": 5, "moveAnimName": "run",
        "idleAnimName": "idle", "soundID": 71, "findRadius": 2, "findAngle": 90, "harmInterval": 0.5)");
    LineUp(false, {{0, 0, 6}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    Step(1.5f);
    base::Ref<SoundPlayer> fire;
    // Other players may exist as well, so the fire is known by the sound it plays.
    for (SoundPlayer* player : engine::Node::FindAll<SoundPlayer>())
        if (player->CurrentPlayID() == Crackle) fire = player;
    ASSERT_TRUE(fire);
    EXPECT_EQ(fire->State(), PLAY_STATE::PLAY);
    EXPECT_NEAR(fire->GetNode()->Position().z, Caster().Position().z, 0.2f);
    Step(1);
    // The skill lasts 2 s and 2.5 have passed. The reference turns empty when the player is
    // destroyed, so a player that was merely stopped would fail here.
    EXPECT_FALSE(fire);
}

TEST_F(SkillSideEffectsTest, AnEnemyIsPulledToAPointAheadOfTheCaster) {
    constexpr int Pull = BuffDefine::DragBuff;
    const std::pair<const char*, std::string> skills[] = {
        {"SkillHeJi", Stages(2, 2, R"("fireTimes": [0.2, 0.3, 0.4, 0.6], "harmRadius": 1, "waitTime": 0.1,
            "attackRange": [3, 5], "distance": 1)")},
        {"SkillQiangDunMengJi", Stages(2, 2,
                                       R"("fireTime": [0.4, 0.4], "attackRange": [5, 5], "dragDis": 2, )" +
                                           base::Format(R"("dragBuffID": {0})", Pull))},
        {"SkillRanNuYuanHunFuWen",
         Stages(1, 2, R"("spellAni": "attack", "hitTime": 0.3, "hitPosOffset": [0, 0, 2], "dragRadius": 6,
             "dragTime": [0.1])")}};
    AddBuff(Pull, "BuffDragRole", {0.2f, 0, 0, 0});
    LineUp(false, {{0, 0, 3}});
    // The number is raised before its use, so the three skills get ID + 1 to ID + 3.
    for (int id = ID; const auto& [script, row] : skills) {
        SCOPED_TRACE(script);
        AddSkill(++id, script, row);
        Caster().SetRotationEuler({});
        // Beside the line of sight, so that a pull straight towards the caster would end elsewhere
        // than at the point ahead.
        Enemy().SetPosition({1.5f, 0, 3.5f});
        Step(0.1f);
        EXPECT_TRUE(UseAndEnd(id));
        // Worked out after the cast, because the caster may have turned to the enemy during it.
        const Vec3 ahead = Caster().Position() + Caster().Body().Forward() * 2;
        EXPECT_LT(base::Distance(Enemy().Position(), ahead), 0.3f) << Enemy().Position().ToString();
    }
}

TEST_F(SkillSideEffectsTest, AnAreaTakesItsBuffBackWhenAStoryEndsIt) {
    AddScript<MagicObjectConfig>(705, "MagicEnterExitArea", R"("useRadius": true, "radiusuCorrect": 4, "lifeTime": 9)");
    AddBuff(900, "BuffHarmAdd", {0, 0});
    LineUp(true, {{0, 0, 8}});
    PlaceBuffArea(Enemy(), 705, Caster().Position(), CheckTargetType::Enemy, {BuffInfo(900, Enemy().Owner())});
    Step(0.1f);
    const auto* buffs = Caster().Ele<RoleBuff>();
    EXPECT_TRUE(buffs->GetRunningBuffByID(900));
    // The area would last 9 s and only 0.1 have passed, so it is the clearing that ends it. The
    // buff has to go although its bearer is in story mode at that moment.
    Caster().SetStoryMod(true);
    Man::Magic()->DestroyAllMagicObject();
    Caster().SetStoryMod(false);
    EXPECT_FALSE(buffs->GetRunningBuffByID(900));
}

TEST_F(SkillSideEffectsTest, BuffsTakeTheirValuesFromTheSkillThatGivesThem) {
    constexpr int Buff = 900;
    // The row below names this class by its text, so the name has to be known before the buff is
    // made.
    RegisterBuff<NotedBuff>("NotedBuff");
    AddBuff(Buff, "NotedBuff", {1, 0, 0, 0, 0});
    LineUp(false, {{0, 0, 2}});
    const auto begin = [&](int id, const char* script, const std::string& row) {
        AddSkill(id, script, Stages(1, 1, row + R"(, "buffID": 900)"),
                 R"("attValue": [1.5, 2.5, 1, 1, 1, 30, 0.2, 40, 0.1])");
        // Lets the buff of the last cast run out, so that the next one begins anew. A mere renewal
        // would not pass through Active and would note nothing.
        Step(1.1f);
        EXPECT_TRUE(UseAndEnd(id)) << script;
        // Hands out the noted values and leaves an empty list, so a skill that gives no buff can't
        // pass with the values of the one before.
        return std::exchange(NotedBuff::values, {});
    };
    // The second entry of attValue, 2.5, arrives at index 2. The other values stay as the row of
    // the buff has them.
    EXPECT_EQ(begin(301, "SkillSiWangZuZhou", R"("hitType": [0])"), (std::vector<float>{1, 0, 2.5f, 0, 0}));
    EXPECT_EQ(begin(302, "SkillShiGuangDaoLiu", R"("radius": 3, "HPValue": 250)"),
              (std::vector<float>{1, 250, 0, 0, 0}));
    const std::vector<float> shield = begin(303, "SkillRuneWuDi", R"("bindEffectID": 9102)");
    ASSERT_EQ(shield.size(), 5);
    // Attack times the first entry and 1 + 0.2, then 30 added, and the sum times 1 + 0.1. An
    // Attack of 100 would give (180 + 30) * 1.1 = 231.
    EXPECT_NEAR(shield[3], (Attack * 1.5f * 1.2f + 30) * 1.1f, 0.1f);
    EXPECT_EQ(shield[4], 40);
}

TEST_F(SkillSideEffectsTest, TimeTurnedBackMakesTheOtherSkillsReadyAlsoOnTheButtonsOfAPlayer) {
    constexpr int Slow = 310;
    AddSkill(Slow, "SkillAreaAttack", Sector, R"("coolDownTime": 60)");
    AddSkill(ID, "SkillShiGuangCaoZong", R"("delayTime": 0.5)", AtOnce);
    LineUp(true, {{0, 0, 2}});
    Step(0.1f);
    // The enemy goes first and must cause no message, as buttons belong to the main player alone.
    for (Role* role : {&Enemy(), &Caster()}) {
        RoleSkillInstance& slow = *role->Skill()->AddNormalSkill(Slow);
        slow.SetIndex(2);
        ASSERT_TRUE(Use(*role, Slow, nullptr));
        Step(2);
        // Begins to listen after the slow skill was used, so the message about its own cool-down
        // isn't among those heard.
        HeardEvents heard;
        ASSERT_TRUE(Use(*role, ID, nullptr));
        // The delayTime is 0.5, so at 0.4 nothing may have changed yet, and at 0.6 the slow skill
        // is ready although most of its 60 s were left.
        Step(0.4f);
        EXPECT_FALSE(slow.IsCoolDown());
        Step(0.2f);
        EXPECT_TRUE(slow.IsCoolDown());
        // 2 is the index set above, 0 the time left and 60 the full cool-down.
        EXPECT_EQ(heard.Take(), role->IsMainPlayer() ? "119(2,0,60)" : "");
    }
}

TEST_F(SkillSideEffectsTest, OfTwoAssaultsInARowTheSecondHasItsOwnHarm) {
    AddSkill(ID, "SkillShanXianTuXiR2",
             Stages(1, 2, R"("rushStartTime": 0.1, "rushEndTime": 0.7, "rushLength": 4, "harmCount": 1,
                 "attackRange": [2])"),
             R"("activeCount": 2, "coolDownTime": 5,
                "attValue": [1, 2, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 3])");
    LineUp(true, {{0, 0, 2}});
    Caster().Skill()->AddSpecialSkill(ID)->SetIndex(4);
    Step(0.1f);
    HeardEvents heard;
    for (const float share : {1, 2}) {
        // Take is called at the start of both passes, so it covers the time before the first
        // assault and the time between the two.
        EXPECT_EQ(heard.Take().find("119("), std::string::npos) << "its button shows no cool-down before it has one";
        harms.clear();
        EXPECT_TRUE(UseAndEnd(ID));
        ASSERT_FALSE(harms.empty());
        // The shares are the first two entries of attValue, so the second assault must not repeat
        // the harm of the first.
        EXPECT_NEAR(harms.back().amount, Attack * share, Attack * share * 0.06f);
    }
    // With activeCount 2 the cool-down starts after the second assault: button 4, 5 s left of 5.
    EXPECT_NE(heard.Take().find("119(4,5,5)"), std::string::npos);
    EXPECT_FALSE(Caster().Skill()->IsSpellAvalible(ID));
}

TEST_F(SkillSideEffectsTest, AChainOfAssaultsCoolsDownAfterItsLastOrAPause) {
    AddSkill(ID, "SkillShanXianTuXiR2",
             Stages(1, 2, R"("rushStartTime": 0.1, "rushEndTime": 0.7, "rushLength": 4, "harmCount": 1,
                 "attackRange": [2])"),
             R"("activeCount": 3, "coolDownTime": 5,
                "attValue": [1, 2, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1.5])");
    LineUp(false, {{0, 0, 2}});
    Step(0.1f);
    // Three casts over two stages: the third begins again with the first share.
    for (const float share : {1, 2, 1}) {
        EXPECT_TRUE(UseAndEnd(ID));
        ASSERT_FALSE(harms.empty());
        EXPECT_NEAR(harms.back().amount, Attack * share, Attack * share * 0.06f);
        // Emptied after each assault, so one that hits nobody fails the next check for harm.
        harms.clear();
    }
    // The three casts are used up, so the cool-down of 5 s has begun, and the wait that follows
    // lets it pass.
    EXPECT_FALSE(Use(Caster(), ID, &Enemy()));
    Step(5);
    EXPECT_TRUE(UseAndEnd(ID));
    // One assault alone doesn't use up the count. It is the pause after it that closes the chain
    // and lets the cool-down begin.
    Step(0.8f);
    EXPECT_FALSE(Use(Caster(), ID, &Enemy()));
}

TEST_F(SkillSideEffectsTest, TheFogFallsAndIsLiftedOnceEverybodyStands) {
    constexpr int Return = 302;
    auto* node = engine::Node::Create("trigger");
    node->SetActive(false);
    auto& scene = *node->Add<ActiveTrigger>();
    scene.checkType = TriggerCheckType::ScriptTrigger;
    scene.TriggerId = 8;
    // Switched on after its fields are set, so that it wakes with the right type and ID.
    node->SetActive(true);
    AddSkill(ID, "SkillAnYingLongZhao", R"("sceneObjId": 8)");
    AddSkill(Return, "SkillAnYingEnd", R"("jiangluoAction": "attack", "chaofengAction": "taunt", "radius": 3,
        "fireTime": 0.5, "hitDistance": 1, "miwuTime": 0.5, "sceneObjId": 8)",
             AtOnce);
    LineUp(false, {{0, 0, 2}});
    Step(0.1f);
    ASSERT_TRUE(UseAndEnd(ID));
    // The first skill has called the trigger once, and the count goes on from there in the second.
    EXPECT_EQ(scene.nNowSpawn, 1);
    EXPECT_FLOAT_EQ(engine::RenderSettings::Get().fogDensity, 0.05f);

    const auto isDown = [&] { return Enemy().Behavior().IsState<HitDown>(); };
    ASSERT_TRUE(Use(Caster(), Return, &Enemy()));
    ASSERT_TRUE(StepUntil(isDown, 1));
    Step(0.2f);
    // The enemy still lies on the ground, and the second call has to wait for it.
    EXPECT_EQ(scene.nNowSpawn, 1);
    // The taunt takes 8 s in this fixture, so the enemy is up again before the clip is over and
    // the trigger need not wait for the skill to end.
    ASSERT_TRUE(StepUntil([&] { return !isDown(); }, 7));
    Step(0.1f);
    EXPECT_EQ(scene.nNowSpawn, 2);
    EXPECT_TRUE(StepUntil([&] { return !IsUsing(Caster(), Return); }));
    EXPECT_FLOAT_EQ(engine::RenderSettings::Get().fogDensity, 0.01f);
}

TEST_F(SkillSideEffectsTest, ThePlayerWatchesTheDragonWhileTheCameraFlies) {
    constexpr int Dragon = 703;
    // Shared with the listener, which holds its own reference, so the list lives as long as the
    // listener does, even if that is longer than this test.
    const auto stages = std::make_shared<std::vector<int>>();
    Man::Event().Register(EventDefine::Stage, [stages](EventDefine, const base::VariantList& parameters) {
        stages->push_back(IntArgument(parameters, 0).value_or(-1));
    });
    AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 3, "paths": [
        {"class": "GoTweenConfigItem", "duration": 1, "Positions": [{"_y": 50}, {"_y": 90}]}]}]})");
    LineUp(false, {{0, 0, 2}});
    Man::Roles()->CreatRole(AddRoleRow({}, Dragon), {-10, 0, 0}, {}, true);
    // The raw string needs its own mark, j, because the messages contain a bracket followed by a
    // quote, which would end a plain one.
    AddSkill(ID, "SkillPenTuDuYe", Stages(1, 1, R"j("dragonID": 703, "pendu": "attack", "fireTime": 0.3, "areaNum": 1,
        "duyeEffectID": 9101, "speed": 20, "areaEffectID": 9101, "areaRadius": 1, "duration": 1, "deltaTime": 0.4,
        "radius": 5, "storyID": 3, "cameraMsg": "Stage(5,Active)", "skillFinishMsg": "Stage(6,Active)")j"));
    Step(0.1f);
    const auto watch = [&] {
        ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
        Step(1.5f);
        // The flight lasts 1 s and is still on at 1.5 s after the cast. Until it ends the player
        // has no input and no message is sent.
        EXPECT_FALSE(Man::Input()->IsInputEnabled());
        EXPECT_EQ(*stages, std::vector<int>());
    };
    watch();
    Step(0.8f);
    EXPECT_TRUE(Man::Input()->IsInputEnabled());
    EXPECT_EQ(*stages, std::vector{5});
    ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), ID); }));
    Step(0.1f);
    // The message of the camera comes first, that of the finished skill follows when the skill has
    // run to its end.
    EXPECT_EQ(*stages, (std::vector{5, 6}));

    // Stopping comes before destroying, since a destroyed caster can't cast again.
    for (const bool isGone : {false, true}) {
        stages->clear();
        watch();
        isGone ? Caster().Destroy() : Caster().Skill()->StopSkill(ID);
        Step(0.1f);
        EXPECT_FALSE(Man::Input()->IsInputEnabled()) << "the camera still flies";
        Step(0.8f);
        EXPECT_TRUE(Man::Input()->IsInputEnabled());
        // The flight ends as usual and sends its message, but the skill was cut short, so 6 must
        // not follow.
        EXPECT_EQ(*stages, std::vector{5});
    }
}

TEST_F(SkillSideEffectsTest, ACrystalThatBreaksBreaksThoseNearIt) {
    constexpr int Crystal = 704;
    AddRoleRow({}, Crystal);
    AddSkill(ID, "SkillBingJingYongCu", Stages(1, 1, R"("monsterID": 704, "distance": 1, "explodeRadius": 3,
        "harmRadius": 1, "totalTime": 1, "intervalTime": 0.3, "delayTime": 0.3)"),
             R"("attValue": [1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 30, 100])");
    LineUp(false, {{0, 0, 18}});
    const auto standing = [] {
        auto crystals = Man::Roles()->FindRolesByStaticID(Crystal);
        // Broken crystals may still be found by their ID for a while, so the dead ones are left
        // out of the count.
        std::erase_if(crystals, [](const auto& crystal) { return !crystal || crystal->IsDead(); });
        return crystals;
    };
    Caster().SetPosition({0, 0, 1});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    // The caster moves on once the next crystal stands, so they come up in different places: the
    // first two near each other, the third out of the explodeRadius of 3.
    for (std::size_t count = 1; const float next : {3, 10, 10}) {
        ASSERT_TRUE(StepUntil([&] { return standing().size() == count; }, 3));
        Caster().SetPosition({0, 0, next});
        ++count;
    }
    standing().front()->Die();
    // The delayTime is 0.3. After 0.2 s only the crystal that was killed is missing, after 0.4 its
    // neighbour has followed.
    Step(0.2f);
    EXPECT_EQ(standing().size(), 2);
    Step(0.2f);
    ASSERT_EQ(standing().size(), 1);
    // The one left is the far crystal, which shows that the breaking spreads by distance and
    // doesn't take them all.
    EXPECT_NEAR(standing().front()->Position().z, 8, 0.2f);
}

TEST_F(SkillSideEffectsTest, TheWingsOfAFireBreathShowOnlyWhileItLasts) {
    LineUp(false, {{0, 0, 2}});
    auto* controller = Caster().Body().RoleTrans()->GetBelow<engine::Animator>()->Controller();
    engine::Node* holder = engine::Node::Create("wings", Caster().Body().GetEffectTrans(CHILD_EFFECT_POINT::HEAD));
    auto& wings = *engine::Node::Create("bones", holder)->Add<engine::Animator>();
    // Shares the controller of the caster's body, so that the wings know the states that the row
    // names.
    wings.SetController(controller);
    // Hidden before the cast, so the check after it shows that the skill itself has brought the
    // wings out.
    holder->SetActive(false);
    AddSkill(ID, "SkillPenHuo", Stages(1, 1, R"("stayTime": 1, "fireRate": 0.4, "radius": 1, "spellName": "attack",
        "bindType": 1, "animation": ["idle", "run"])"));
    Step(0.1f);
    for (const bool isBroken : {false, true}) {
        ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
        Step(0.1f);
        EXPECT_TRUE(holder->ActiveSelf());
        EXPECT_EQ(wings.CurrentState(), base::StringHash("idle"));
        // 1.3 s after the cast the stayTime of 1 is over, and the wings have gone on to the second
        // animation of the row.
        Step(1.2f);
        EXPECT_EQ(wings.CurrentState(), base::StringHash("run"));
        // An interrupted breath has to hide the wings just as one that ends by itself.
        if (isBroken) Caster().Skill()->StopAllSkill();
        EXPECT_TRUE(StepUntil([&] { return !IsUsing(Caster(), ID); }));
        EXPECT_FALSE(holder->ActiveSelf());
        Step(0.5f);
    }
}

TEST_F(SkillSideEffectsTest, TheStrikeOfTheBeamsWakesTheSleepers) {
    constexpr int Awake = 5, Sleeper = 701;
    AddScript<AIConfigX>(Awake, "AIEnemyJZ", R"("findTargetDis": 1)");
    AddScript<MagicObjectConfig>(700, "MagicLine", R"("connectCostTime": 0.2, "lineEffect": 9101)");
    AddRoleRow({}, Sleeper);
    AddSkill(ID, "SkillShaoshe", R"("effJiguangID1": 700, "effFanweiID1": 9101, "effJiguangID2": 700, "laserCount": 1,
        "laserRadius": 4, "radius": {"_x": 0.5, "_y": 1}, "randomSpeeds": {"_x": 1, "_y": 2}, "monsterID": 701,
        "monsterAI": 5, "damageDelta": 1, "followTime": 1)",
             AtOnce);
    LineUp(false, {{0, 0, 2}});
    // About 17 m away, far outside the laserRadius of 4, so the sleeper isn't woken by being
    // struck itself.
    Role& sleeper = base::Deref(Man::Roles()->CreatRole(Sleeper, {12, 0, 12}, {}, true), "the sleeper");
    sleeper.SetGroup(GroupType::Neutral);
    // Neutral and out of the fight, so that both have to be undone by the waking, as the checks at
    // the end demand.
    sleeper.SetStateValue(RoleStateValue::IgnorFight, true);
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    EXPECT_TRUE(StepUntil([&] { return sleeper.AI().CurrentAiID() == Awake; }, 5));
    EXPECT_EQ(sleeper.Group(), GroupType::BadGuy);
    EXPECT_FALSE(sleeper.GetStateValue(RoleStateValue::IgnorFight));
}

// The tools that read the rows take no other lists.
TEST_F(SkillSideEffectsTest, RowsHoldTheirListsAsArrays) {
    int rows = 0;
    for (const base::ClassInfo* script : base::ClassRegistry::All()) {
        if (!script->IsA(base::ClassOf<Skill>())) continue;
        // The row of a script is found by its name alone: SkillHuoHai would belong to
        // SkillHuoHaiData. Scripts without such a class are passed over.
        const base::ClassInfo* row = base::ClassRegistry::Find(script->ShortName() + "Data");
        if (!row) continue;
        ++rows;
        for (const base::FieldInfo& field : row->Fields())
            EXPECT_TRUE(field.asArray || field.type->kind != base::TypeKind::List)
                << row->ShortName() << "." << field.name;
    }
    // Guards the loop itself: if the classes were not registered or their names no longer matched,
    // it would find no rows and pass without having checked a field.
    EXPECT_GT(rows, 100);
}
