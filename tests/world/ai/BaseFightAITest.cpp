/*
 * Checks how a role's AI finds enemies, walks, attacks and obeys commands, in a small staged
 * battle. The first tests run a whole script, Brawler, which Think starts and whose states decide
 * the next step frame by frame. Others put a single state into the role's state machine through
 * Enter or call the controller's commands directly. The player's tests have no script and build a
 * battle of their own. Nearly all results are places, times or hits, so they rest on the distances
 * in the fixture's skill and script.
 */
#include "world/ai/BaseFightAI.h"

#include "engine/core/Time.h"
#include "presentation/stages/WorldAccess.h"
#include "support/game/Trials.h"
#include "world/ai/ActionStates.h"
#include "world/ai/AttackStates.h"
#include "world/ai/PositionStates.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/buffs/BuffInfo.h"
#include "world/roles/RoleDataElement.h"

using base::Vec3;

namespace {

/// Attacks whenever it has rested, and else faces its enemy.
struct Brawler : BaseFightAI {
    using BaseFightAI::AddHPEvent, BaseFightAI::SetDeadEvent;

    void OnStart() override {
        BaseFightAI::OnStart();
        InitAttack(std::array{101});
        // The state names are shared with Attack and StartBehaviour below, which change to them by
        // name. While it watches, the role tries Attack again on each update, and that is how it
        // gets from resting to striking.
        AddState<AiStateGoUseSkill>("spell");
        AddState<AiStateFocusTarget>("watch").AddUpdateTransitionInfo(Bind(&Brawler::Attack));
    }
    void OnUpdate() override {
        if (fails) throw base::Error("no idea");
        // Reached HP events are delivered here, not at the moment of the blow, so they arrive with
        // the next frame.
        UpdateHPEvent();
    }
    bool StartBehaviour() override { return HaveTarget() && (Attack() || ChangeState("watch")); }
    // The order matters: the skill isn't even tried before the rest is over.
    bool Attack() { return ReachAttackTime() && TryUseSkill(101, "spell"); }

    bool fails = false;
};

class AITest : public testing::Test, public Fight {
protected:
    AITest() {
        base::ClassRegistry::Register<Brawler>("Test.Brawler").Base<BaseAI>();
        for (const int id : {101, 102})
            AddSkill(id, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)",
                     R"("isNormalAttack": true, "spellDistance": 2, "spellAngle": 20)");
        // An enemy is found within 10, kept up to 15 and given up for another one within 3. Both
        // limits of the random rest are 1, which makes the times of the blows predictable.
        AddScript<AIConfigX>(5, "Test.Brawler", R"("class": "BaseFightAIData", "findTargetDis": 10,
            "lostTargetDis": 15, "choseTargetDis": 3, "randomAttackTimeMin": 1, "randomAttackTimeMax": 1)");
        LineUp(false, {{0, 0, 8}}, R"("AttackID": [101, 102])");
    }
    // Errors collected during a test make it fail here, so a test that provokes one has to take it
    // out itself.
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    RoleBahaviourController& AI() { return Caster().AI(); }
    Brawler& Think() {
        AI().Play(5);
        return dynamic_cast<Brawler&>(*AI().CurrentAI());
    }
    float Gap() { return GroundGap(Caster().Position(), Enemy()); }
    /// Without a script.
    template<class State, class... A>
    State& Enter(A... arguments) {
        AI().SetCurrentTarget(&Enemy());
        AI().CurrentMoveTarget = &Enemy();
        // The name is used again and again, so the former state is removed first. A reference
        // returned by an earlier call must not be used after that.
        AI().StateMachine().RemoveState("test");
        auto& state = AI().StateMachine().AddSate("test", std::make_unique<State>(arguments...), false);
        EXPECT_TRUE(AI().StateMachine().ChangeState("test"));
        return static_cast<State&>(state);
    }
};

} // namespace

TEST_F(AITest, WalksUpStrikesAndRestsBetweenItsBlows) {
    Think();
    ASSERT_TRUE(StepUntil([&] { return harms.size() == 2; }));
    EXPECT_NEAR(Gap(), 2, 0.15f);
    // Of the 7.5 between the two, 5.5 are to be walked before the skill's distance of 2 is
    // reached. That is allowed 1.1 s, and the blow another 0.4 s to land.
    EXPECT_NEAR(harms[0].time, 1.1f + 0.4f, 0.15f);
    EXPECT_NEAR(harms[1].time - harms[0].time, 2, 0.1f);

    // Puts the enemy behind the role's back, outside the skill's angle of 20.
    Enemy().SetPosition(Caster().Position() + Vec3{0, 0, -2});
    EXPECT_TRUE(StepUntil([&] { return harms.size() == 3; }, 3)) << "it has turned round";
}

TEST_F(AITest, KeepsItsEnemyUntilThatIsLostOrABetterOneComes) {
    // Keeps the role at its place, or it would walk up and spoil the distances set below.
    Caster().SetStateValue(RoleStateValue::Static, true);
    Think();
    const auto targetWith = [&](Role& role, float z) {
        role.SetPosition({0, 0, z});
        // Long enough for the script to have looked for targets again.
        Step(1.1f);
        return AI().CurrentTarget();
    };
    EXPECT_EQ(targetWith(Enemy(), 12), nullptr);
    EXPECT_EQ(targetWith(Enemy(), 9), &Enemy());
    // 14 is too far to be found but not yet lost, unlike the 12 above, where there was no target
    // to keep.
    EXPECT_EQ(targetWith(Enemy(), 14), &Enemy());
    Role& other = AddAlly({0, 0, 30});
    EXPECT_EQ(targetWith(other, -6), &Enemy());
    EXPECT_EQ(targetWith(other, -3), &other);
    other.Destroy();
    // The enemy is beyond both limits, so with the other one gone nobody is left to fall back on.
    EXPECT_EQ(targetWith(Enemy(), 17), nullptr);
}

TEST_F(AITest, LeavesAFriendAloneWhoWasItsEnemy) {
    Think();
    ASSERT_TRUE(StepUntil([&] { return harms.size() == 1; }));
    Caster().SetGroup(GroupType::Player);
    // As long as the usual time between two blows, so a further attack would have begun by now.
    Step(2);
    EXPECT_EQ(AI().CurrentTarget(), nullptr);
    EXPECT_FALSE(IsUsing(Caster(), 101));
    Caster().SetGroup(GroupType::BadGuy);
    EXPECT_TRUE(StepUntil([&] { return harms.size() == 2; }, 4));
}

TEST_F(AITest, WhoeverIsSwitchedOnDuringAStoryFightsAfterIt) {
    Think();
    Caster().SetStoryMod(true);
    AI().ActiveAI(true); // for somebody who wasn't there when the others were switched off
    Step(1);
    EXPECT_EQ(harms.size(), 0u);
    Caster().SetStoryMod(false);
    EXPECT_TRUE(StepUntil([&] { return harms.size() == 1; }, 5));
}

TEST_F(AITest, RestsWhileItIsPausedOrDazed) {
    AddBuff(BuffDefine::DazzyBuff, "BuffDaze", {1});
    Think();
    AI().ActiveAI(false);
    Step(1);
    EXPECT_NEAR(Gap(), 7.5f, 0.01f);
    AI().ActiveAI(true);
    Step(0.4f);
    Battle::AddBuff(BuffInfo(BuffDefine::DazzyBuff), {caster});
    const float gap = Gap();
    EXPECT_LT(gap, 7);
    // Still within the buff's 1 s, so the role must not have moved; afterwards it takes up its
    // attack again.
    Step(0.9f);
    EXPECT_NEAR(Gap(), gap, 0.01f);
    EXPECT_TRUE(StepUntil([&] { return !harms.empty(); }, 3));
}

TEST_F(AITest, HoldsItsHPAtAThresholdUntilTheEventHasBeenDelivered) {
    Brawler& script = Think();
    std::string calls;
    script.AddHPEvent(0.3f, true, false, 1, [&](const base::Variant&) { calls += "low "; });
    script.SetDeadEvent(true, 1, [&](const base::Variant&) { calls += "saved "; });
    // This would leave 10000 of 100000, but the event at 0.3 holds the HP at 30000. The next blow
    // of 100 takes nothing either, as the event is still waiting for the update.
    Strike(nullptr, Caster(), HP * 0.9f);
    Strike(nullptr, Caster(), 100);
    EXPECT_EQ(Caster().HP(), 30000);
    EXPECT_EQ(calls, "");
    Step();
    // The first event is done and no longer holds anything. Now the dead event keeps the last
    // point, and once it is delivered too the next blow kills.
    Strike(nullptr, Caster(), HP);
    EXPECT_EQ(Caster().HP(), 1);
    Step();
    EXPECT_EQ(calls, "low saved ");
    Strike(nullptr, Caster(), 1);
    EXPECT_TRUE(Caster().IsDead());
}

TEST_F(AITest, AScriptThatIsStoppedOrFailsLeavesNothingBehind) {
    Step(0.1f);
    // Taken after a first step, so that what the battle itself sets up isn't counted as left
    // behind by the script.
    Remember();
    Think().AddHPEvent(0.5f, true, false, 1, [](const base::Variant&) {});
    Step(0.5f);
    AI().Stop();
    Step(0.1f);
    EXPECT_EQ(LeftBehind(), Names());
    EXPECT_FALSE(AI().StateMachine().ContainsState("spell"));

    Think().fails = true;
    Step(0.5f);
    // One error in half a second of frames: the first failure ends the script, so it isn't updated
    // again.
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(AI().CurrentAI(), nullptr);
    EXPECT_TRUE(Caster().Behavior().IsState<Idle>());
}

TEST_F(AITest, AScriptTakesEveryNameAlongThatItHasAskedFor) {
    auto& machine = AI().StateMachine();
    // The name is already there when the script adds its own state under it. Stopping the script
    // removes it all the same.
    machine.AddSate("watch", std::make_unique<AiStateFocusTarget>(), true);
    Think();
    AI().Stop();
    EXPECT_FALSE(machine.ContainsState("watch"));
    EXPECT_TRUE(AI().StartIdle()) << "which it hasn't";
}

TEST_F(AITest, AStateThatIsBegunAnewWhenItHasSucceededIsNotOver) {
    auto& walk = Enter<AiStateRunToPoint>(0.5f); // it is there
    int ends = 0;
    walk.AddSuccessTransitionInfo([&] {
        Caster().Data().CurrentTargetPos = {0, 0, -3};
        // Begins the same state anew from within its own success, with a goal 3 away that can't be
        // reached in 0.3 s. The finish check must therefore not run, and returning false leaves
        // the change to this call.
        if (ends == 0) AI().StateMachine().ChangeState("test");
        return false;
    });
    walk.AddFinishTransitionInfo([&] { return ++ends > 0; });
    Step(0.3f);
    EXPECT_EQ(ends, 0);
    EXPECT_FALSE(walk.Exited());
}

TEST_F(AITest, ObeysCommandsAndCallsBackWhenItHasArrived) {
    // The wall stands right between start and goal, so only a path around it leads there.
    AddWall({3, 0, 0}, 1, 4);
    int arrivals = 0;
    EXPECT_TRUE(AI().MoveToPoint({6, 0, 0}, [&] { ++arrivals; }));
    Step(4);
    EXPECT_EQ(arrivals, 1);
    EXPECT_LT(base::Distance(Caster().Position(), {6, 0, 0}), 0.4f);

    // Without a path the role goes to the very point, within 0.01, whereas the walk above may end
    // up to 0.4 away.
    EXPECT_TRUE(AI().MoveToPointWithoutPath({6, 0, 3.33f}));
    Step(1.5f);
    EXPECT_LT(Horizontal(Caster().Position() - Vec3{6, 0, 3.33f}).Length(), 0.01f);
    Caster().SetStateValue(RoleStateValue::ForbiddenMove, true);
    EXPECT_FALSE(AI().MoveToPoint({}));
}

TEST_F(AITest, GoesThroughItsChainOfAttacksOnce) {
    auto& combo = Enter<AIStateGoUseComboAttack>(0.0f);
    EXPECT_TRUE(StepUntil([&] { return combo.Exited(); }, 4));
    // One hit for each of the two skills in AttackID; a chain that began again would give more.
    EXPECT_EQ(HitsOn(enemies[0]), 2);
}

TEST_F(AITest, KeepsItsDistancesToOthers) {
    Enter<AiStateFocusKeepDis>(3.0f, 3.0f, 5.0f);
    Step(2);
    EXPECT_NEAR(Gap(), 3, 0.15f);

    auto& flight = Enter<AIStateFlee>(6.0f);
    EXPECT_TRUE(StepUntil([&] { return flight.Exited(); }, 2));
    EXPECT_NEAR(Gap(), 6, 0.15f);

    auto& follow = Enter<AiStateFollowSomone>(2.0f, 4.0f);
    Step(2);
    EXPECT_NEAR(Gap(), 2, 0.15f);
    // The gap grows from 2 to 3. Following starts again only beyond 4, which keeps the role from
    // twitching after each small move.
    Enemy().SetPosition(Enemy().Position() + Vec3::Forward);
    Step(1);
    EXPECT_NEAR(Gap(), 3, 0.15f) << "not far enough to set off again";
    Enemy().Destroy();
    Step();
    EXPECT_TRUE(follow.Exited());
}

TEST_F(AITest, TurnsOnCommand) {
    EXPECT_TRUE(AI().RotateToTargetDirection({1, 0, 0}));
    Step(1.5f);
    EXPECT_NEAR(Caster().RotationEuler().y, 90, 1);
}

TEST(PlayerAITest, RollsTheWayItIsTold) {
    constexpr int Roll = 103;
    Fight fight;
    Fight::AddSkill(Roll, "SkillRushAttack",
                    R"("rushAnimation": "attack", "rushLength": 3, "endRushTime": 1, "harmTime": 0.5)");
    // The player's row names the skill that StartRoll uses, so RollID has to match the one added
    // above.
    Role& player = fight.SpawnPlayer({}, {.row = R"("RollID": 103)"});
    fight.Step(0.1f);
    EXPECT_TRUE(player.AI().StartRoll(nullptr, {1, 0, 0}));
    fight.Step(0.1f);
    EXPECT_TRUE(Fight::IsUsing(player, Roll));
    fight.Step(4);
    EXPECT_NEAR(player.Position().x, 3, 0.2f);
    player.SetStateValue(RoleStateValue::ForbiddenRoll, true);
    EXPECT_FALSE(player.AI().StartRoll(nullptr, {1, 0, 0}));
}

TEST(PlayerAITest, DodgesWhereHeFacesHoweverHeSwingsHisChest) {
    constexpr int Roll = 103;
    Fight fight;
    Fight::AddSkill(Roll, "SkillNormalRoll", R"("animationName": "attack")", R"("targetType": 4)");
    Role& player = fight.SpawnPlayer({}, {.yaw = 90, .row = R"("RollID": 103)"});
    fight.Step(0.1f);
    // The body faces 90 and the chest is turned 50 further. A roll that took its direction from
    // the chest would end up at about 140.
    player.Body().RoleTrans()->FindChild("chest")->SetLocalRotation(base::Quat::Euler(20, 50, 0));
    EXPECT_TRUE(Client::Command().UseAttack(ClientLogic::SP_SKILL2, 0, true));
    fight.Step(0.1f);
    EXPECT_TRUE(Fight::IsUsing(player, Roll));
    EXPECT_NEAR(player.RotationEuler().y, 90, 0.1f);
}

TEST(PlayerAITest, StrikesAheadWhenItsTargetDiesDuringTheRush) {
    Fight fight;
    Fight::AddSkill(1, "SkillAreaAttack",
                    R"("animationName": "attack", "attackRange": 3, "attackAngle": 90, "rotateType": 1,
                       "rotateFollowType": 1, "endRotateTime": 0.3)");
    Fight::AddSkill(2, "SkillRush", R"("animationName": "run", "rushSpeed": 10)");
    Role& player = fight.SpawnPlayer({}, {.attacks = {1}, .row = R"("RushSkillID": 2)"});
    Role &target = fight.AddMonster({0, 0, 6}), &next = fight.AddMonster({1, 0, 6});
    fight.Step(0.1f);
    // A first blow, struck backwards and without a target, so that a direction kept from it would
    // send the later blow the wrong way.
    EXPECT_TRUE(player.AI().StartSpell(1, nullptr, -Vec3::Forward));
    fight.Step(1.5f);
    player.LookAt(target.Position());
    EXPECT_TRUE(player.AI().StartRushAttack(1, &target));
    fight.Step(0.1f);
    // After 0.1 s at speed 10 the rush has covered about 1 of 6, so the target dies on the way.
    // The blow still has to come, ahead, where the neighbour stands 1 to the side.
    target.Die();
    fight.Step(2);
    EXPECT_EQ(fight.HitsOn(&next), 1);
}
