/*
 * Starts states on a monster's behaviour machine, steps the arena, and measures how long each
 * state lasts, where the role ends up, which clip plays and which state flags are set. A state is
 * handed its parameters at the start and then ends by itself, is replaced by another, or is
 * stopped. The later tests go through whole births and deaths, where rows added to the config
 * tables decide what happens, so those rows are added before the role that uses them is spawned or
 * dies. Time is the game's own, so the expected seconds follow from the speeds and clip lengths,
 * give or take a few frames.
 */
#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/physics/Rigidbody.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "support/game/Fight.h"
#include "support/game/RoleChecks.h"
#include "support/game/TestMedia.h"
#include "world/behaviour/BornRuleConfig.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/DieRuleConfig.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/motion/EffectPlayRole.h"
#include "world/motion/RoleActionDie.h"
#include "world/roles/HurtRuleConfig.h"
#include "world/roles/RoleDataElement.h"

using base::ClassOf;
using base::Ref;
using base::Vec3;
using Value = RoleStateValue;

namespace {

// The member order matters: the arena has to exist before it can spawn the role, and the role
// before its machine can be bound. The role is therefore already there when the constructor body
// adds the player, who is put far off in a corner.
class BehaviourTest : public testing::Test {
protected:
    BehaviourTest() {
        arena.SpawnPlayer({-15, 0, -15});
        arena.Step(0.1f);
        // Added after the first steps, so the log holds nothing of what the role went through
        // while it was spawned.
        machine.OnStateChange.Add(
            [this](StateKind before, StateKind next) { changes += Name(before) + ">" + Name(next) + " "; });
    }
    // A null kind stands for no state and becomes empty text, so it can be logged and compared
    // like the others.
    static std::string Name(StateKind kind) { return kind ? std::string(kind->ShortName()) : ""; }
    /// Seconds until then; a great many when it doesn't come.
    float TimeUntil(const std::function<bool()>& isDone) {
        const float start = engine::Time::Now();
        // 1e9 fails an upper bound as well as a nearness check, so a state that doesn't end needs
        // no assertion of its own. A lower bound alone would let it through, which is why one is
        // paired with an upper bound.
        return arena.StepUntil(isDone) ? engine::Time::Now() - start : 1e9f;
    }
    // The state has to be current already, as the wait is over as soon as the machine is in
    // another one. A derived state doesn't count as its base here; IsBaseState is for that.
    template<class State>
    float TimeIn() {
        return TimeUntil([&] { return !machine.IsState<State>(); });
    }
    bool Is(Value value) const { return role.GetStateValue(value); }
    bool Plays(const char* clip) const { return role.Animation().IsPlaying(clip); }

    // Declared before the arena and so destroyed after it: a state change while the arena is torn
    // down still has a string to write to.
    std::string changes;
    Arena arena;
    Monster& role = arena.SpawnMonster();
    RoleBehaviour& machine = role.Behavior();
};

} // namespace

TEST_F(BehaviourTest, ADeathGivesWayOnlyToForceOrAnotherDeath) {
    RoleBevSate* death = machine.Start<LayDownDie>();
    // Start returns the state that is current afterwards, so a refused request gives back the
    // death that stayed.
    EXPECT_EQ(machine.Start<Idle>(), death);
    machine.Stop(false);
    EXPECT_TRUE(machine.IsBaseState<DieState>());
    machine.Start<WaitAnimationOverDie>();
    EXPECT_TRUE(machine.IsState<WaitAnimationOverDie>());
    machine.Stop(true);
    EXPECT_TRUE(machine.Empty());
    // What a state sets on the role it has to take back when it is left, by force too; empty text
    // means that nothing is still set.
    EXPECT_EQ(SetCounters(role), "");
}

TEST_F(BehaviourTest, SomeStatesBeginAnewAndOthersGoOn) {
    machine.Start<Idle>();
    changes.clear();
    // Idle goes on as it was and logs nothing, while the second HitFly below replaces the first
    // and is logged as a change to itself.
    machine.Start<Idle>();
    machine.Start<HitFly>(HitFly::CreatParam(0, Vec3::Forward, 1));
    machine.Start<HitFly>(HitFly::CreatParam(0, Vec3::Forward, 1));
    EXPECT_EQ(changes, "Idle>HitFly HitFly>HitFly ");
    EXPECT_TRUE(machine.IsBaseState<HitState>());
}

TEST_F(BehaviourTest, AFinishedStateIsLeftBeforeItsCallerHears) {
    int calls = 0;
    const CallBack onFinish = [&] {
        ++calls;
        EXPECT_TRUE(machine.Empty());
        // Starting a state from within the callback works only because the finished one has been
        // left by then. Were the machine cleared after the call, this Idle would be lost.
        machine.Start<Idle>();
    };
    machine.Start(onFinish, ClassOf<PlayAnimation>(), PlayAnimation::CreatParam("attack", 0, 0, 0, false));
    changes.clear();
    EXPECT_NEAR(TimeIn<PlayAnimation>(), 1, 0.05);
    EXPECT_EQ(changes, "PlayAnimation>Idle ");
    machine.Start(onFinish, ClassOf<PlayAnimation>(), PlayAnimation::CreatParam("attack", 0, 0, 0, true));
    arena.Step(2);
    EXPECT_TRUE(machine.IsState<PlayAnimation>()) << "its end is held";
    // Stopping isn't finishing: the callback isn't called for it, and the count stays at the 1 of
    // the first clip.
    machine.Stop(false);
    EXPECT_EQ(calls, 1);
}

TEST_F(BehaviourTest, ALaunchedRoleFliesLandsLiesAndGetsUp) {
    // At 12.5 upward against 25 the flight takes 2 * 12.5 / 25 = 1 second. Half a second in, the
    // role is at the top, 12.5 * 0.5 - 25 * 0.25 / 2 = 3.125 high, with 1.5 of its 3 behind it.
    // Landing, lying and getting up then take about a second each.
    machine.Start<HitUp>(HitUp::CreatParam(3, Vec3::Forward));
    EXPECT_TRUE(Is(Value::Hit_Flying));
    EXPECT_TRUE(Plays("fukong"));
    arena.Step(0.5f);
    EXPECT_TRUE(IsAt(role, {0, 3.125f, 1.5f}, 0.3f)) << "12.5 m/s upward against a gravity of 25";
    EXPECT_NEAR(TimeUntil([&] { return Is(Value::Hit_FlyTouchGround); }), 0.5, 0.07);
    EXPECT_TRUE(IsAt(role, {0, 0, 3}, 0.2f));
    EXPECT_TRUE(Plays("luodi"));
    EXPECT_NEAR(TimeUntil([&] { return Plays("daodi"); }), 1, 0.05);
    EXPECT_TRUE(Is(Value::Lay_Down));
    EXPECT_NEAR(TimeUntil([&] { return Plays("qishen"); }), 1, 0.05);
    EXPECT_NEAR(TimeIn<HitUp>(), 1, 0.05);
    EXPECT_EQ(SetCounters(role), "");
}

TEST_F(BehaviourTest, HitsPushAsFarAsTheySayAndLeaveNothingBehind) {
    // A push over no distance still holds the role for the second that the hit lasts.
    machine.Start<HitBack>(HitBack::CreatParam(0, Vec3::Forward));
    EXPECT_NEAR(TimeIn<HitBack>(), 1, 0.05);
    EXPECT_TRUE(IsAt(role, {}));
    machine.Start<HitBack>(HitBack::CreatParam(2, Vec3::Right));
    EXPECT_LT(TimeIn<HitBack>(), 2);
    EXPECT_TRUE(IsAt(role, {2, 0, 0}, 0.3f));
    EXPECT_TRUE(role.Body().Forward().x < -0.99f) << "it faces the attacker";
    machine.Start<HitDown>(HitDown::CreatParam(2, Vec3::Right));
    ASSERT_TRUE(arena.StepUntil([&] { return Is(Value::Lay_Down); }));
    // Struck again while it lies, and with no distance, so it stays near the 2 + 2 = 4 of the
    // pushes before and still has to get up in time.
    machine.Start<HitDown>(HitDown::CreatParam(0, Vec3::Right));
    EXPECT_LT(TimeIn<HitDown>(), 5);
    EXPECT_TRUE(IsAt(role, {4, 0, 0}, 0.5f));
    machine.Start<HitFly>(HitFly::CreatParam(1, Vec3::Right, 2));
    arena.Step(0.9f);
    EXPECT_GT(role.Position().y, 1.5f);
    EXPECT_LT(TimeIn<HitFly>(), 6);
    EXPECT_NEAR(role.Position().y, 0, 0.1);
    EXPECT_EQ(SetCounters(role), "");
}

TEST_F(BehaviourTest, APushInTheAirIsAFlightAndThenADrop) {
    const auto launch = [&] {
        // Back to the origin, as the places expected below count from there and the second launch
        // would otherwise begin where the first has landed.
        role.SetPosition({});
        machine.Start<HitUp>(HitUp::CreatParam(4, Vec3::Right));
        arena.Step(0.4f);
        // The last argument is 0, so the push adds no height of its own. It covers its 3 in a
        // second, hence 1.5 after half of it, and the drop begins only then.
        machine.Start<HitFly>(HitFly::CreatParam(3, Vec3::Forward, 0));
        return role.Position();
    };
    const Vec3 struck = launch();
    arena.Step(0.5f);
    EXPECT_TRUE(IsAt(role, struck + Vec3{0, 0, 1.5f})) << "it keeps its height";
    ASSERT_TRUE(arena.StepUntil([&] { return Is(Value::Hit_FlyTouchGround); }));
    EXPECT_TRUE(IsAt(role, {struck.x, 0, 3}));
    EXPECT_LT(TimeIn<HitFly>(), 4);
    EXPECT_TRUE(IsAt(role, {struck.x, 0, 3})) << "it lies where it has landed";

    launch();
    arena.Step(0.2f);
    // The flight is cut short in mid-air. The state that follows doesn't bring the role down as
    // part of a push, so its fall must not depend on the flight reaching its end.
    machine.Start<BeControledState>();
    arena.Step(1);
    EXPECT_NEAR(role.Position().y, 0, 0.01) << "whoever takes it over doesn't leave it there";
}

TEST_F(BehaviourTest, AWallStopsAPush) {
    arena.AddWall({2, 0, 0}, 1, 10);
    // Unhindered, a push of 6 would end far beyond the wall at x = 2; the role has to stay on the
    // near side.
    machine.Start<HitBack>(HitBack::CreatParam(6, Vec3::Right));
    arena.Step(1.5f);
    EXPECT_LT(role.Position().x, 1.1f);
}

TEST_F(BehaviourTest, PlayersLieLongerTheFartherTheyFly) {
    // The first two distances stand on either side of a limit: 5 itself still belongs to the
    // shortest rest, 5.01 no longer does. Each round starts while the role is getting up from the
    // last, which PlayerHitUp allows because it begins anew.
    for (const auto& [distance, seconds] : {std::pair{5.f, 0.2}, {5.01f, 0.5}, {10.5f, 0.8}}) {
        machine.Start<PlayerHitUp>(PlayerHitUp::CreatParam(distance, Vec3::Forward));
        ASSERT_TRUE(arena.StepUntil([&] { return Plays("daodi"); }));
        EXPECT_NEAR(TimeUntil([&] { return Plays("qishen"); }), seconds, 0.05);
    }
}

TEST_F(BehaviourTest, RunsAsLongAsADirectionIsWanted) {
    role.Data().CurrentDirection = Vec3::Right;
    // The leading colons are needed: within a test, plain Run would find the member of
    // testing::Test before the state.
    machine.Start<::Run>();
    arena.Step(1);
    EXPECT_TRUE(Plays("run"));
    EXPECT_TRUE(IsAt(role, {Arena::Speed, 0, 0}, 0.3f));
    EXPECT_GT(role.Body().Forward().x, 0.99f);
    // An empty direction ends the run within a few frames, and the check after it shows that no
    // speed is left over.
    role.Data().CurrentDirection = {};
    EXPECT_LT(TimeIn<::Run>(), 0.05);
    const Vec3 stop = role.Position();
    arena.Step(0.5f);
    EXPECT_TRUE(IsAt(role, stop, 0.01f));
}

TEST_F(BehaviourTest, FindsItsWayRoundAWall) {
    // The wall lies across the straight way from z = 0 to z = 8, so the role can arrive only by a
    // detour.
    arena.AddWall({0, 0, 4}, 6, 1);
    machine.Start<RunToPoint>(RunToPoint::CreatParam({0, 0, 8}));
    const float seconds = TimeIn<RunToPoint>();
    EXPECT_GT(seconds, 2);
    EXPECT_LT(seconds, 3.5f);
    EXPECT_TRUE(IsAt(role, {0, 0, 8}, 0.5f));
}

TEST_F(BehaviourTest, ChasesATargetUntilItDies) {
    Monster& prey = arena.SpawnMonster({0, 0, 15});
    machine.Start<RunToTarget>(RunToTarget::CreatParam(&prey));
    arena.Step(1);
    EXPECT_GT(role.Position().z, 4);
    prey.Die();
    EXPECT_LT(TimeIn<RunToTarget>(), 0.05);
}

TEST_F(BehaviourTest, FleesFromAPoint) {
    // The point is at x = -1 and the role at the origin, so away from it is toward positive x.
    machine.Start<FleeFromPoint>(FleeFromPoint::CreatParam({-1, 0, 0}, 5));
    EXPECT_LT(TimeIn<FleeFromPoint>(), 3);
    EXPECT_GT(role.Position().x, 3);
}

TEST_F(BehaviourTest, AStorysWalkFollowsItsGoalAndEndsInIdle) {
    machine.Start<RunToPointAfterIdle>(RunToPointAfterIdle::CreatParam({0, 0, 10}));
    arena.Step(0.4f);
    // The second start comes in the middle of the first walk, and the role has to end at the new
    // goal and not at (0, 0, 10).
    machine.Start<RunToPointAfterIdle>(RunToPointAfterIdle::CreatParam({5, 0, 2}));
    ASSERT_TRUE(arena.StepUntil([&] { return machine.IsState<Idle>(); }));
    EXPECT_TRUE(IsAt(role, {5, 0, 2}, 0.5f));
}

TEST_F(BehaviourTest, TurnsToADirectionAndFollowsATarget) {
    // The height in the direction has to be dropped: with it, the forward x would be 1 / sqrt(26),
    // about 0.2, and not nearly 1.
    machine.Start<RotateBySpeed>(RotateBySpeed::CreatParam({1, 5, 0}, nullptr));
    EXPECT_LT(TimeIn<RotateBySpeed>(), 1);
    EXPECT_GT(role.Body().Forward().x, 0.99f);
    Monster& other = arena.SpawnMonster({0, 0, -5});
    // With a target in place of a direction the state has no end of its own; it goes on following,
    // so it is still current after 2 seconds.
    machine.Start<RotateBySpeed>(RotateBySpeed::CreatParam({}, other.GetFeetTrans()));
    arena.Step(2);
    EXPECT_TRUE(machine.IsState<RotateBySpeed>());
    EXPECT_LT(role.Body().Forward().z, -0.99f);
}

TEST_F(BehaviourTest, WaitsASecondForTheServer) {
    // No answer comes here, so it is the time limit that ends the wait.
    machine.Start<IdleWaitResponse>();
    EXPECT_TRUE(Is(Value::Busy));
    EXPECT_NEAR(TimeIn<IdleWaitResponse>(), 1, 0.05);
}

TEST_F(BehaviourTest, IsBornByItsRule) {
    AddToTable<BornRuleConfig>(R"({"dataList": [{"id": 3, "TotalTime": 1.5, "AnimName": "qishen"}]})");
    Monster& young = arena.SpawnMonster({3, 0, 0}, {.row = R"("BornRule": 3)"});
    EXPECT_TRUE(young.GetStateValue(Value::Busy));
    arena.Step(0.1f);
    EXPECT_TRUE(young.Animation().IsPlaying("qishen"));
    // 0.1 of the 1.5 seconds has passed in the step above, which leaves 1.4.
    EXPECT_NEAR(TimeUntil([&] { return !young.Behavior().IsState<Born>(); }), 1.4, 0.05);
    EXPECT_EQ(SetCounters(young), "");
}

TEST_F(BehaviourTest, EffectSoundAndBodyOfABirthComeInTheirTime) {
    AddTestSound(arena.assets, 70, 5);
    AddToTable<EffectPlayConfig>(R"({"dataList": [[{"id": 8, "effectID": 9101, "isBind": true}]]})");
    AddToTable<BornRuleConfig>(R"({"dataList": [{"id": 4, "TotalTime": 1, "Effect": 8, "EffectStartTime": 0.2,
        "FxSound": 70, "FxSoundStartTime": 0.4, "BornStarttime": 0.6}]})");
    Monster& young = arena.SpawnMonster({3, 0, 0}, {.row = R"("BornRule": 4)"});
    std::string seen;
    // Looks at 0.1, 0.3, 0.5, 0.7, 0.9 and 1.1 seconds. The changes are due at 0.2, 0.4, 0.6 and
    // 1, between two looks, so a frame more or less doesn't alter the text.
    for (int tenth = 1; tenth < 12; tenth += 2) {
        arena.Step(tenth == 1 ? 0.1f : 0.2f);
        seen += Man::Effect()->LiveCount() > 0 ? "e" : "-";
        seen += Man::Media()->LiveCount() > 0 ? "s" : "-";
        seen += IsHidden(young) ? "- " : "b ";
    }
    EXPECT_EQ(seen, "--- e-- es- esb esb -sb ") << "a single sound ends by itself";
}

TEST_F(BehaviourTest, TheEffectOfABirthLiesWhereTheNewbornStands) {
    constexpr int LateModel = 9077;
    arena.AddModel(LateModel, TestAssets::Soon);
    AddToTable<EffectPlayConfig>(R"({"dataList": [[{"id": 9, "effectID": 9101}]]})");
    AddToTable<BornRuleConfig>(R"({"dataList": [{"id": 5, "TotalTime": 1, "Effect": 9}]})");
    // One model is there at once and the other comes later, and with both the effect has to lie on
    // the ground although the role is created at a height of 2.
    for (const int model : {int{Arena::Model}, LateModel}) {
        const Ref<Role> young = Man::Roles()->CreatRole(
            arena.AddRoleRow({.row = R"("BornRule": 5, "mModel": )" + std::to_string(model)}), {3, 2, 0}, {}, true);
        ASSERT_TRUE(arena.StepUntil([&] { return Man::Effect()->LiveCount() > 0; }, 1));
        EXPECT_NEAR(Man::Effect()->GetEffectByID(Arena::LoopingEffect)->Trans()->Position().y, 0, 0.05f) << model;
        young->Destroy();
        // Lets the effect of this round go, as the next one waits for the live count to rise above
        // 0.
        arena.Step(1);
    }
}

TEST_F(BehaviourTest, RuleAndChanceChooseAMonstersDeath) {
    AddToTable<ImpactConfig>(R"({"elementDataList": [{"id": 1, "dieExplodeEffect": 9101}]})");
    constexpr std::string_view Gone = "";
    const auto diesAs = [&](int rule, double draw, bool isFrozen = false) {
        // The Ref becomes empty once the role is gone, which is how a death without a lasting
        // state is told from one that has a state to name.
        const Ref<Role> victim = &arena.SpawnMonster({5, 0, 0}, {.row = R"("DieRule": )" + std::to_string(rule)});
        arena.Step();
        victim->SetStateValue(Value::Frozen, isFrozen);
        // Set right before the death, so that spawning and stepping can't use up the draws. The
        // first one chooses the kind of death.
        base::Random::SetNext({draw, 0.9, 0.0});
        victim->Die();
        return victim ? Name(victim->Behavior().CurrentStateType()) : "";
    };
    AddToTable<DieRuleConfig>(R"({"dataList": [{"id": 1, "allowRagdoll": true, "allowEffect": true, "allowHitUp": true,
        "effectDieEffectID": [9101]}, {"id": 2, "allowHitUp": true}, {"id": 3}]})");
    // The results fit three equal shares: 0.1 * 3 = 0.3 falls in the first, 0.4 * 3 = 1.2 in the
    // second and 0.9 * 3 = 2.7 in the third.
    EXPECT_EQ(diesAs(1, 0.1), "RagdollDie");
    EXPECT_EQ(Man::Effect()->LiveCount(), 0);
    EXPECT_EQ(diesAs(1, 0.4), Gone);
    EXPECT_EQ(Man::Effect()->LiveCount(), 1) << "it bursts";
    EXPECT_EQ(diesAs(1, 0.9), "HitUpDie");
    // The draw of 0.1 gave a ragdoll before, so being frozen outweighs both the rule and chance.
    EXPECT_EQ(diesAs(1, 0.1, true), Gone);
    EXPECT_EQ(Man::Effect()->LiveCount(), 2) << "so do the frozen, of ice";
    // Ways that a rule doesn't allow take no share: with one left, 0.5 chooses it, and with none
    // the role goes at once.
    EXPECT_EQ(diesAs(2, 0.5), "HitUpDie");
    EXPECT_EQ(diesAs(3, 0.5), Gone);
}

TEST_F(BehaviourTest, AThrownRagdollFliesAsOne) {
    const auto fly = [&](int limbs) {
        Monster& victim = arena.SpawnMonster({5, 0, 0});
        RoleModelInfo& model = *victim.Body().BodyInfo();
        std::vector<engine::Node*> bones;
        for (int i = 0; i <= limbs; ++i) {
            // A chain, and one that hangs on the model itself.
            engine::Node* bone = engine::Node::Create("bone", i == 0 || i == limbs ? model.GetNode() : bones.back());
            bone->SetPosition(Vec3{5, 1, 0} + Vec3::Up * (0.2f * static_cast<float>(i)));
            bone->Add<engine::Rigidbody>()->SetMass(i == 0 ? 4 : 8);
            bones.push_back(bone);
            if (limbs > 0) // in any order, such as from the hands inward
                model.ragdollRigibodys.insert(model.ragdollRigibodys.begin(), bone->Get<engine::Rigidbody>());
        }
        victim.Body().EnableRagdoll(false);
        model.ragdollRoot = bones.front()->Get<engine::Rigidbody>();
        // Init comes after the root and the list are filled in, since it can take up only the
        // bones that are there.
        victim.GetAction<RoleActionRagdollFly>().Init(victim);
        victim.Die(DieInfo(DieType::Ragdoll, 0, Vec3::Forward, false));
        arena.Step(0.5f);
        // The distances between the bones are those they were built with, so the push hasn't torn
        // the limbs from the root.
        for (int i = 1; i <= limbs; ++i)
            EXPECT_LT(Distance(bones[i]->Position() - bones[0]->Position(), Vec3::Up * (0.2f * static_cast<float>(i))),
                      0.05f);
        const float way = bones.front()->Position().z;
        victim.Destroy();
        arena.Step();
        return way;
    };
    const float alone = fly(0); // as a root without others
    // A force of 8000 over a frame of 0.02 seconds gives a mass of 4 a speed of 40, and half a
    // second of that is 20.
    EXPECT_NEAR(alone, 8000 * 0.02f / 4 * 0.5f, 2);
    // With three limbs of 8 the same push moves 4 + 3 * 8 = 28, so the way shrinks to a seventh,
    // about 2.9 where it was 20.
    EXPECT_NEAR(fly(3), alone * 4 / 28, 0.5f);
}

TEST_F(BehaviourTest, EachDeathEndsWithTheRoleInItsPool) {
    AddToTable<DieRuleConfig>(
        R"({"dataList": [{"id": 1, "allowAnimator": true}, {"id": 2, "effectDestroyStartTime": 0.5}]})");
    const auto lasts = [&](int rule, DieType type) {
        const Ref<Role> victim = &arena.SpawnMonster({5, 0, 0}, {.row = R"("DieRule": )" + std::to_string(rule)});
        arena.Step();
        victim->Die(DieInfo(type, 0, {0, 0, 3}, false));
        // A role in its pool is still an object in memory; the empty Ref tells that it has gone.
        return TimeUntil([&] { return !victim; });
    };
    EXPECT_NEAR(lasts(1, DieType::Animation), 2, 0.1);
    // The row's 0.5 takes the place of the 2 seconds that the same kind of death lasts under the
    // first rule.
    EXPECT_NEAR(lasts(2, DieType::Animation), 0.5, 0.05);
    EXPECT_NEAR(lasts(1, DieType::HitUp), 4, 0.1);
    EXPECT_LT(lasts(1, DieType::LieDown), 10);
    EXPECT_LT(lasts(1, DieType::Ragdoll), 10);
    EXPECT_LT(lasts(1, DieType::None), 0.05);
}
