/*
 * Follows a finisher from the blow that leaves a monster waiting, through the fighter's run
 * towards it, to the strike and what comes after. Tables written at the start link the monster's
 * row to a wait and the wait to a player behaviour, so they have to be in place before the roles
 * are made. A blow strong enough to kill then leaves the monster just below its threshold, and a
 * short step lets it begin to wait before anyone can be sent to it. Single tests cover distance,
 * shields, walls and frost; the trials at the end run two finisher scripts through the same
 * checks.
 */
#include "base/Text.h"
#include "common/framework/TimeController.h"
#include "engine/core/Time.h"
#include "engine/playback/Animator.h"
#include "support/game/Trials.h"
#include "world/ai/AttackStates.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/ChuJueConfig.h"
#include "world/battle/ChuJueController.h"
#include "world/battle/ChuJueStates.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/buffs/BuffInfo.h"
#include "world/roles/RoleUIElement.h"

namespace {

// Links a monster to row 1, which AddWait writes.
const std::string MayBeFinished = R"("ChuJueID": 1)";

// The wait begins below 0.3 of the HP and is certain, as triggerRate is 1. It names behaviour 5
// for the player, so the scripts in these tests are added under that id. Effect 2 takes a
// hundredth of the HP within 5 m.
void AddWait(float stayTime) {
    AddToTable<ChuJueConfig>(R"({"data": {"1": {"id": 1, "scriptType": "ChuJueWaitNormal", "lowBloodRate": 0.3,
        "triggerRate": 1, "clipName": "xuanyun", "playerChuJueBev": {"0": 5}, "stayTime": )" +
                             std::to_string(stayTime) + R"(}},
        "mEffectData": {"2": {"ID": 2, "HarmValue": 0.01, "Radius": 5}}})");
}

/// The first enemy is the victim; the second stands in the way.
Trial Finisher(const std::string& script, const std::string& row, FightStep play = {}) {
    return {.name = script,
            .prepare =
                [=](Fight& fight) {
                    AddWait(2);
                    // The fields that both scripts share are given here, and the row of the trial
                    // adds its own.
                    Fight::AddScript<BehaviourConfig>(
                        5, script,
                        MergeFields(R"("useWeapon": 2, "rushSpeed": 10, "stopDis": 2, "playerAni": "attack",
                            "chujueEffectID": 2)",
                                    row));
                    fight.LineUp(true, {});
                    // Only the first monster has the ChuJueID, so the nearer one is never offered
                    // as a victim although it is closer.
                    fight.enemies = {&fight.AddMonster({0, 0, 6}, MayBeFinished), &fight.AddMonster({0, 0, 2})};
                },
            .start =
                [](Fight& fight) {
                    // A blow of the full HP does not kill, because the certain wait holds the
                    // monster above 0. The step lets it start waiting; before that there would be
                    // no role to hand to StartChuJue.
                    Fight::Strike(nullptr, fight.Enemy(), Fight::HP);
                    fight.Step(0.1f);
                    EXPECT_TRUE(fight.Caster().AI().StartChuJue(ChuJueController::Instance().ClosetAvailableRole()));
                },
            .isOver = [](Fight& fight) { return !fight.caster || !fight.caster->Behavior().IsState<ChuJue>(); },
            .stop = [](Fight& fight) { fight.Caster().Behavior().Stop(false); },
            .play = std::move(play),
            .checkAfter =
                [](Fight& fight) {
                    EXPECT_TRUE(!fight.enemies[0] || fight.Enemy().IsDead());
                    // The bystander loses 0.01 of its HP, which is the HarmValue of effect 2, and
                    // is hit once.
                    EXPECT_EQ(fight.HarmOn(fight.enemies[1]), Fight::HP / 100);
                    // The victim is at 6 and stopDis is 2, so the run ends at 4, past the one who
                    // stood in the way at 2.
                    EXPECT_NEAR(fight.Caster().Position().z, 4, 0.3f);
                },
            .settles = 5,
            .staysAfterBreak = {"value handlers"}}; // it is sure to wait only once
}

/// The player begins with that script to finish off a monster 4 m before him.
Role& Finish(Fight& fight, const char* script, const std::string& row) {
    // Nine seconds, so that the wait does not run out while a slow finisher is still on its way.
    AddWait(9);
    Fight::AddScript<BehaviourConfig>(5, script, row);
    fight.LineUp(true, {});
    Role& monster = fight.AddMonster({0, 0, 4}, MayBeFinished);
    Fight::Strike(nullptr, monster, Fight::HP);
    fight.Step(0.1f);
    EXPECT_TRUE(fight.Caster().AI().StartChuJue(&monster));
    // The monster may be destroyed later on; tests that go beyond its death keep a Ref instead.
    return monster;
}

} // namespace

TEST(FinisherTest, AMonsterThatIsSureToWaitCannotBeKilledBefore) {
    Fight fight;
    AddWait(3);
    Fight::AddBuff(900, "BuffHarmAbility", {10, 0.5f});
    Role& player = fight.AddPlayer();
    Role& monster = fight.SpawnMonster({0, 0, 8.4f}, {.hp = 1000, .row = MayBeFinished});
    const auto strike = [&] {
        const HarmInfo::Ptr info = player.CreatHarmInfo();
        info->harm = 900;
        info->attachBuff = {BuffInfo(900, base::ObjectRef(&player))};
        Battle::Harm(info, {&monster});
        return monster.HP();
    };
    // The buff halves the very blow that brings it: 1000 - 450 = 550.
    EXPECT_EQ(strike(), 550) << "the buff lands before the harm";
    // 550 - 450 would leave 100, but the HP stop at 299, one below the threshold of 0.3 * 1000.
    EXPECT_EQ(strike(), 299);

    const ChuJueController& waiting = ChuJueController::Instance();
    fight.Step(0.04f);
    EXPECT_TRUE(monster.Behavior().IsState<ChuJueWait>());
    EXPECT_EQ(waiting.ClosetAvailableRole(), &monster);
    // From 8.4 m to 8.6 m takes the player out of reach. The monster still waits, so ClosetRole
    // finds it while ClosetAvailableRole does not.
    player.SetPosition({0, 0, -0.2f});
    fight.Step();
    EXPECT_EQ(waiting.ClosetAvailableRole(), nullptr);
    EXPECT_EQ(waiting.ClosetRole(), &monster);
    Fight::Strike(nullptr, monster, 50);
    // While it waits, blows take nothing from it.
    EXPECT_EQ(monster.HP(), 299);

    // The stayTime of 3 has passed. The protection ends with the wait and does not come back, so
    // 50 more are taken in full.
    fight.Step(3.04f);
    EXPECT_FALSE(waiting.HaveWaitRole());
    Fight::Strike(nullptr, monster, 50);
    EXPECT_EQ(monster.HP(), 249);
    EXPECT_EQ(fight.TakeErrors(), Names());
}

TEST(FinisherTest, AMonsterWithManyMillionsOfHPFallsBelowItsThresholdToo) {
    Fight fight;
    AddWait(3);
    // Large HP strain the floats: 0.3 * 60,000,000 is 18,000,000, and one less than that rounds
    // back to 18,000,000. Taking away a single point would leave the monster on its threshold and
    // not below it.
    for (const float hp : {1'000.0f, 59'244'000.0f, 60'000'000.0f, 850'000'000.0f}) {
        Role& monster = fight.SpawnMonster({0, 0, 8}, {.hp = hp, .row = MayBeFinished});
        Fight::Strike(nullptr, monster, hp);
        // The tolerance lets the smallest case pass, where 299 of 1000 is 0.001 below the
        // threshold.
        EXPECT_NEAR(monster.HPPecent(), 0.3, 0.00101) << hp;
        fight.Step(0.04f);
        EXPECT_TRUE(monster.Behavior().IsState<ChuJueWait>()) << hp;
        monster.Destroy();
    }
}

TEST(FinisherTest, AShieldStandsBeforeTheThreshold) {
    struct Case {
        const char* shield;
        std::vector<float> values;
        std::string row;
        // The first shield takes in 1000: the first blow is swallowed whole, the second meets the
        // 100 that are left and costs 800. That leaves 200, lower than the 299 at which an
        // unshielded blow would stop.
        std::vector<float> left; // after each blow of 900
    };
    const Case cases[] = {{"BuffLieYanZhiLi", {0.5f, 1000, 0}, "", {1000, 200}},
                          {"BuffIgnoreHarm", {0.5f, 3}, "", {1000}},
                          {"BuffIgnorCertainSKill", {0.5f}, R"("reserveValueArry": [7])", {1000, 1000}}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.shield);
        Fight fight;
        AddWait(3);
        Fight::AddBuff(900, each.shield, each.values, each.row);
        Role& monster = fight.SpawnMonster({0, 0, 8}, {.hp = 1000, .row = MayBeFinished});
        Battle::AddBuff(BuffInfo(900, base::ObjectRef(&monster)), {&monster});
        for (const float left : each.left) {
            // The last argument is the skill, 7, which is the one that the third shield is told to
            // ignore.
            Fight::Strike(nullptr, monster, 900, 7);
            EXPECT_EQ(monster.HP(), left);
        }
        // Refilled before the next step, so that the last blow starts from full HP again. The step
        // of 0.6 then outlasts the shield's 0.5 seconds.
        monster.Ele<RoleBattle>()->SetHp(1000);
        fight.Step(0.6f);
        Fight::Strike(nullptr, monster, 900, 7);
        EXPECT_EQ(monster.HP(), 299) << "the shield is gone";
    }
}

TEST(FinisherTest, AFighterWalksUpToAMonsterThatWaitsAndEndsIt) {
    Fight fight;
    AddWait(9);
    Fight::AddScript<BehaviourConfig>(
        5, "ChuJueBevExplodeTarget",
        R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack", "targetPlayAnimationTime": 0.2,
            "targetPlayAnimation": "shouji", "explodeTime": 0.5, "explodeEffect": 9102)");
    fight.LineUp(true, {});
    Role& monster = fight.AddMonster({0, 0, 20}, MayBeFinished);
    AiStateMachine& mind = fight.Caster().AI().StateMachine();
    // This state walks the fighter up to the waiting monster and starts the finisher by itself, so
    // StartChuJue is not called here.
    auto& finish = mind.AddSate("finish", std::make_unique<AiStateGoChuJue>(), false);
    Fight::Strike(nullptr, monster, Fight::HP);
    fight.Step(0.1f);
    EXPECT_TRUE(mind.ChangeState("finish"));
    ASSERT_TRUE(fight.StepUntil([&] { return fight.Caster().Behavior().IsState<ChuJue>(); }, 9));
    // The walk has to end at the reach of the controller, from where the finisher's own run takes
    // over.
    EXPECT_NEAR(GroundGap(fight.Caster().Position(), monster), ChuJueController::Reach, 0.3f);
    // The state must not be left when the finisher begins, only when it is over; otherwise the
    // mind would choose something else in the middle of the strike.
    EXPECT_FALSE(finish.Exited());
    EXPECT_TRUE(fight.StepUntil([&] { return finish.Exited(); }, 9));
    EXPECT_FALSE(ChuJueController::Instance().HaveWaitRole());
    EXPECT_EQ(fight.TakeErrors(), Names());
}

TEST(FinisherTest, AFighterWhoFindsNobodyToFinishOffWaits) {
    Fight fight;
    fight.LineUp(true, {});
    AiStateMachine& mind = fight.Caster().AI().StateMachine();
    auto& finish = mind.AddSate("finish", std::make_unique<AiStateGoChuJue>(), false);
    fight.Step(0.1f);
    EXPECT_TRUE(mind.ChangeState("finish"));
    fight.Step(1);
    // With nobody waiting, the state neither ends nor gives way to another.
    EXPECT_FALSE(finish.IsEnd());
    EXPECT_FALSE(finish.Exited());
}

TEST(FinisherTest, WhoeverStandsTooCloseKeepsHisPlaceUntilTheStrikeIsDone) {
    Fight fight;
    const Role& monster = Finish(fight, "ChuJueBevExplodeTarget",
                                 R"("rushSpeed": 10, "stopDis": 0.6, "playerAni": "attack", "explodeTime": 2)");
    fight.Step(1);
    // 4 - 0.6 = 3.4, which is so close that the bodies would push each other apart. The place must
    // hold, as the strike only comes after 2 seconds.
    EXPECT_NEAR(fight.Caster().Position().z, 3.4f, 0.05f);
    EXPECT_TRUE(fight.Caster().Behavior().IsState<ChuJue>());
    fight.Step(2);
    // Once the strike is done the two are moved apart again.
    EXPECT_GT(base::Distance(fight.Caster().Position(), monster.Position()), 0.99f);
}

TEST(FinisherTest, WhoeverComesSlowlyStrikesOnceHeIsThere) {
    for (const char* script : {"ChuJueBevExplodeTarget", "ChuJueLieCheZhan"}) {
        Fight fight;
        // The Ref turns empty if the monster is destroyed, which the condition below asks first.
        const base::Ref<Role> monster =
            &Finish(fight, script, R"("rushSpeed": 0.5, "stopDis": 2, "playerAni": "attack")");
        fight.StepUntil([&] { return !monster || monster->IsDead(); }, 9);
        // 2 m at a speed of 0.5 take about 4 seconds. The fighter has to be there when the monster
        // dies, so the strike may not go by the time since the start.
        EXPECT_NEAR(fight.Caster().Position().z, 2, 0.1f) << script;
    }
}

TEST(FinisherTest, ABurstingVictimHarmsOthersOnlyWithAnEffectOfItsOwn) {
    for (const int id : {0, 2}) {
        Fight fight;
        // A row with the id 0 does exist, which shows that a chujueEffectID of 0 means no effect
        // and is not looked up.
        AddToTable<ChuJueConfig>(R"({"mEffectData": {"0": {"ID": 0, "HarmValue": 0.01, "Radius": 5}}})");
        Finish(fight, "ChuJueBevExplodeTarget",
               R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack", "explodeTime": 0.5, "chujueEffectID": )" +
                   std::to_string(id));
        // About 2.8 m from the victim, well within the effect's radius of 5.
        const base::Ref<Role> witness = &fight.AddMonster({2, 0, 2});
        ASSERT_TRUE(fight.StepUntil([&] { return !fight.Caster().Behavior().IsState<ChuJue>(); }, 9));
        EXPECT_EQ(fight.HitsOn(witness), id == 0 ? 0 : 1);
    }
}

TEST(FinisherTest, WhoeverIsRaisedAfterwardsHasHisPlate) {
    Fight fight;
    Role& monster =
        Finish(fight, "ChuJueLieCheZhan", R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack", "effectID": -1)");
    ASSERT_TRUE(fight.StepUntil([&] { return !fight.Caster().Behavior().IsState<ChuJue>(); }, 9));
    ASSERT_TRUE(monster.IsDead());
    // The plate is hidden by the finisher, so coming back to life has to show it again.
    EXPECT_FALSE(monster.UI().RenderEnable());
    monster.Resurrection();
    EXPECT_TRUE(monster.UI().RenderEnable());
}

TEST(FinisherTest, WhoeverStepsBackAfterTheGrabGetsAway) {
    Fight fight;
    // Movement in the clip counts only with this flag, and the clips are changed before the attack
    // is played.
    AnimationConfig::Instance().GetData(base::StringHash("attack"))->hasMove = true;
    Finish(fight, "ChuJueLieCheZhan",
           R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack", "effectID": -1, "diePoint": 0.9,
               "matchPosOffset": {"_z": -1}, "grapTimePoint": 0.4)");
    for (const auto& state : fight.Caster().Body().Animation()->Controller()->states)
        if (state.name == "attack") state.clip->rootMovement = {0, 0, -5};
    ASSERT_TRUE(fight.StepUntil([&] { return fight.Caster().Animation().IsPlaying("attack"); }));
    fight.Step(0.4f);
    // The run stops at 2, then the grab pulls the fighter to 1 m before the monster, 4 - 1 = 3.
    EXPECT_NEAR(fight.Caster().Position().z, 3, 0.2f);
    fight.Step(0.6f);
    // From then on the clip moves him back at 5 m/s: 3 - 0.6 * 5 = 0. The grab must not hold him
    // at its place.
    EXPECT_NEAR(fight.Caster().Position().z, 0, 0.2f);
}

TEST(FinisherTest, AFrostEndsNeitherTheWaitNorTheFinisher) {
    Fight fight;
    Fight::AddBuff(6, "BuffFrozen", {1});
    Fight::AddBuff(7, "BuffJuShiBingShuang", {5, -0.2f, 2, 1});
    AddWait(9);
    Fight::AddScript<BehaviourConfig>(5, "ChuJueBevExplodeTarget",
                                      R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack", "explodeTime": 0.5)");
    fight.LineUp(true, {});
    const base::Ref<Role> monster = &fight.AddMonster({0, 0, 4}, MayBeFinished);
    fight.Step(0.1f);
    const auto freezeBoth = [&] {
        for (const int buff : {6, 7, 7}) Battle::AddBuff(BuffInfo(buff, monster->Owner()), {fight.caster, monster});
    };
    // Frozen already when the blow falls, so the wait has to begin in spite of the frost.
    Battle::AddBuff(BuffInfo(6, monster->Owner()), {monster}); // by the blow that makes it wait
    Fight::Strike(nullptr, *monster, Fight::HP);
    fight.Step(0.1f);
    for (int blow = 0; blow < 5; ++blow) {
        // Renewed five times, since a fresh frost could also break a wait that has already begun.
        Battle::AddBuff(BuffInfo(6, monster->Owner()), {monster});
        fight.Step(0.2f);
        EXPECT_TRUE(monster->Behavior().IsState<ChuJueWait>()) << blow;
    }
    EXPECT_TRUE(fight.Caster().AI().StartChuJue(monster.Get()));
    // Both are frozen anew before each step until the monster dies. The loop also ends if the
    // finisher breaks off, and the last check then finds the monster alive. The Ref is asked first
    // because freezeBoth uses it.
    while (monster && !monster->IsDead() && fight.Caster().Behavior().IsState<ChuJue>()) {
        freezeBoth();
        fight.Step();
    }
    EXPECT_TRUE(!monster || monster->IsDead());
}

TEST(FinisherTest, AWallOnTheWayHoldsNobodyForEver) {
    for (const char* script : {"ChuJueBevExplodeTarget", "ChuJueLieCheZhan"}) {
        Fight fight;
        AddWait(9);
        Fight::AddScript<BehaviourConfig>(5, script, R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack")");
        // The wall at 3 keeps the fighter from ever reaching his stopping place at 4.
        fight.AddWall({0, 0, 3}, 4, 1);
        fight.LineUp(true, {});
        const base::Ref<Role> monster = &fight.AddMonster({0, 0, 6}, MayBeFinished);
        Fight::Strike(nullptr, *monster, Fight::HP);
        fight.Step(0.1f);
        EXPECT_TRUE(fight.Caster().AI().StartChuJue(monster.Get()));
        // The run has to give up by itself, and the monster must not be left waiting for a strike
        // that never comes.
        EXPECT_TRUE(fight.StepUntil([&] { return !fight.Caster().Behavior().IsState<ChuJue>(); }, 9)) << script;
        EXPECT_TRUE(!monster || monster->IsDead()) << script;
    }
}

TRIALS(Finishers, Finisher("ChuJueBevExplodeTarget", R"("targetPlayAnimationTime": 0.2, "targetPlayAnimation": "shouji",
           "explodeTime": 0.5, "explodeEffect": 9102)"),
       Finisher("ChuJueLieCheZhan", R"("targetAnimation": "shouji", "grapTimePoint": 0.2, "diePoint": 0.7,
           "effectID": -1, "timePoints": [0.3], "stayTime": [0.5], "timeScale": [0.2], "touchType": [4])",
                [](Fight& fight) {
                    // The row asks for a slowing to 0.2, which has to come and also go again by
                    // itself.
                    EXPECT_TRUE(fight.StepUntil([] { return engine::Time::Scale() == 0.2f; }, 2));
                    EXPECT_TRUE(fight.StepUntil([] { return engine::Time::Scale() == 1; }, 2));
                    EXPECT_TRUE(TimeController::Instance().ChangeTimeScale(0.01f, 0.5f, 1)) << "others may slow it";
                }));
