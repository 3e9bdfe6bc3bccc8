/*
 * Puts single roles on a test arena, starts one movement on them (a hit state, a leap, a rush, a
 * skill, a walk or the automatic hero) and checks that it ends, and where. Most cases follow one
 * path: place the roles, step the world so that they settle, start the move, then step until a
 * state flag, an action or a skill says it is over, and compare positions within a tolerance. The
 * obstacles are edges, walls, static roles, friends and mounts. Skills, AI scripts and changed
 * models have to be registered before the roles that use them.
 */
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "support/game/Fight.h"
#include "support/game/RoleChecks.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueConfig.h"
#include "world/battle/ChuJueController.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/motion/RoleActionPushes.h"
#include "world/motion/RoleActionRushes.h"
#include "world/roles/RoleDataElement.h"
#include "world/scene/PathPoints.h"
#include "world/skills/RoleSkill.h"

using base::Vec3;
using Value = RoleStateValue;

namespace {

/// Moves whose end is in doubt. The ground of the arena ends 100 m from the origin.
class EndsOfMovesTest : public testing::Test, public Fight {
protected:
    // An x that lies 50 m past the edge, so a role put there has no ground below to land on.
    static constexpr float Beyond = 150;

    // The extra fields in row go into the monster's data. The short step lets the role settle
    // before a test moves it or measures from it.
    Role& Dummy(Vec3 position, const std::string& row = {}) {
        Role& role = AddMonster(position, row);
        Step(0.1f);
        return role;
    }
    bool IsFree(const Role& role) { return !role.GetStateValue(Value::Under_Control); }
    // Starts the state with parameters built by its own CreatParam and waits for Under_Control to
    // clear. The answer means something just for states that set this flag when they start. False
    // means that the role was still held when the limit of 8 ran out.
    template<class State, class... Args>
    bool ComesBack(Role& role, Args... args) {
        role.Behavior().Start<State>(State::CreatParam(args...));
        return StepUntil([&] { return IsFree(role); }, 8);
    }
};

} // namespace

// The flier has neither gravity nor ground, so its launches must end at the height where they
// began, 20. The hero starts at x = -99, one metre inside the edge, and is thrown outwards; though
// no ground waits for him there, he has to end at height 0. The second round begins where the
// first one left them, which shows that nothing left over from a launch spoils the next.
TEST_F(EndsOfMovesTest, ALaunchOverNothingEndsAtItsHeight) {
    Role& flier = Dummy({Beyond, 20, 0});
    flier.Motion().SetUseGravity(false);
    MainPlayer& hero = SpawnPlayer({-99, 0, 0});
    Step(0.1f);
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(ComesBack<HitUp>(flier, 2.f, Vec3::Right));
        EXPECT_NEAR(flier.Position().y, 20, 0.1f);
        EXPECT_TRUE(ComesBack<HitFly>(flier, 1.f, -Vec3::Right, 2.f));
        EXPECT_NEAR(flier.Position().y, 20, 0.1f);
        EXPECT_TRUE(ComesBack<PlayerHitUp>(hero, 4.f, -Vec3::Right));
        EXPECT_NEAR(hero.Position().y, 0, 0.1f);
    }
    // Struck again in the air, he still comes down.
    hero.Behavior().Start<PlayerHitUp>(PlayerHitUp::CreatParam(0, -Vec3::Right));
    // Half a second in, the first throw is still to be running, so HitFly takes over from
    // PlayerHitUp in mid-air and has to bring him down from there.
    Step(0.5f);
    EXPECT_TRUE(ComesBack<HitFly>(hero, 0.f, -Vec3::Right, 2.f));
    EXPECT_NEAR(hero.Position().y, 0, 0.1f);
}

// The island's box is 1 m high with its centre at -8.5, so its top is at -8, the height of the
// goal. It reaches from x = 106 to 114, which leaves a gap of 6 m after the arena's edge at 100.
// The wolf leaps from 98, and has to land 8 m lower than it started.
TEST_F(EndsOfMovesTest, ALeapOverAChasmReachesItsLowerFarSide) {
    engine::Node* island = engine::Node::Create("island");
    island->SetLayer(static_cast<int>(engine::Layer::Ground));
    island->SetPosition({110, -8.5f, 0});
    island->Add<engine::BoxCollider>()->SetSize({8, 1, 8});
    Role& wolf = Dummy({98, 0, 0});
    auto& leap = wolf.GetAction<RoleActionJumpToPoint>();
    leap.ClearTempData();
    leap.gravity = 15;
    leap.SetTargetPoint({110, -8, 0}, 2);
    leap.SetAnimation("attack", "attack", "attack", "attack");
    leap.Active();
    // The action is started by hand and not through a skill, so the test itself must call Update
    // once per check. The comma runs Update first and then returns IsFinished.
    EXPECT_TRUE(StepUntil([&] { return leap.Update(), leap.IsFinished(); }, 8));
    EXPECT_TRUE(IsAt(wolf, {110, -8, 0}, 0.5f));
}

// Six giants stand in a ring of radius 1.3 m, 60 degrees apart, so neighbours are 1.3 m from each
// other too. The one at i = 0 stands at (0, 0, 1.3), right in the line of the leap to z = 15. With
// a height of 4 and the centre at 2, their controllers begin at the feet. The model is changed
// before the giants are made from it.
TEST_F(EndsOfMovesTest, ALeapGoesOverTheGiantsAround) {
    auto* body = AddModel(9005)->Get<engine::CharacterController>();
    body->SetHeight(4);
    body->SetCenter(Vec3::Up * 2);
    for (int i = 0; i < 6; ++i)
        Dummy(base::Quat::Euler(0, static_cast<float>(i) * 60, 0) * Vec3{0, 0, 1.3f}, R"("mModel": 9005)");
    Role& wolf = Dummy({});
    auto& leap = wolf.GetAction<RoleActionJumpToPoint>();
    leap.ClearTempData();
    leap.gravity = 15;
    leap.SetTargetPoint({0, 0, 15}, 4);
    leap.SetAnimation("attack", "attack", "attack", "attack");
    leap.Active();
    EXPECT_TRUE(StepUntil([&] { return leap.Update(), leap.IsFinished(); }, 8));
    EXPECT_TRUE(IsAt(wolf, {0, 0, 15}, 1));
}

// Both are put at height 6, and just the flier's row names the AI rule. The wolf has a single step
// of 0.1 s before it is measured. A fall under earth gravity covers about 5 cm in that time, so
// the wolf has to be set on the ground at birth, not drop to it.
TEST_F(EndsOfMovesTest, FliersOfTheRoleTableAreBornInTheAir) {
    AddScript<AIConfigX>(6, "AISkyStandShooter", R"("findTargetDis": 10)");
    Role &flier = Dummy({0, 6, 0}, R"("AIRule": 6)"), &wolf = Dummy({5, 6, 0});
    EXPECT_NEAR(wolf.Position().y, 0, 0.05f);
    EXPECT_NEAR(flier.Position().y, 6, 0.05f);
}

TEST_F(EndsOfMovesTest, WhoeverFallsOnAHeadComesDown) {
    MainPlayer& hero = SpawnPlayer();
    Step(0.1f);
    // The x positions of those he falls on. Exactly below him there is no sideways direction to
    // push him in, at 0.02 there is hardly one, and the pair at -0.5 and 0.5 would push him
    // equally from both sides. The first entry spells out the type, so that the bare braces after
    // it can be read as vectors too.
    for (const std::vector<float>& heads : {std::vector{0.f}, {0.02f}, {-0.5f, 0.5f}}) {
        hero.SetPosition({});
        hero.Behavior().Start<PlayerHitUp>(PlayerHitUp::CreatParam(0, Vec3::Forward));
        // He must already be in the air when the wolves appear below him; otherwise they would be
        // standing around him and not under him.
        Step(0.4f);
        std::vector<base::Ref<Role>> wolves;
        for (const float x : heads) wolves.emplace_back(&AddMonster({x, 0, 0}));
        EXPECT_TRUE(StepUntil([&] { return IsFree(hero); }, 5));
        EXPECT_NEAR(hero.Position().y, 0, 0.1f) << heads.front();
        for (const base::Ref<Role>& wolf : wolves) {
            EXPECT_GT(Distance(hero.Position(), wolf->Position()), 0.9f) << "nobody stays inside anybody";
            wolf->Destroy();
        }
        // Lets the destroyed wolves go before the next round puts new ones in the same place.
        Step(0.1f);
    }
}

// Five static roles 0.9 m apart close the way at z = 5 from x = -1.8 to 1.8, while the one at z =
// 2 can be pushed aside. The goals or lengths of the moves reach to z = 9, so a move that ignored
// the gate would end well past it. Each has to finish although it can't get there, at about z = 4,
// one metre before the gate.
TEST_F(EndsOfMovesTest, ARowOfStaticRolesIsAGate) {
    for (const float x : {-1.8f, -0.9f, 0.f, 0.9f, 1.8f}) Dummy({x, 0, 5}, R"("IsStatic": true)");
    Role &wolf = Dummy({}), &other = Dummy({0, 0, 2});
    // Runs an action without a skill: Active once, then Update before each look at IsFinished. At
    // a speed of 10 the 9 m take 0.9 s, so the limit of 3 is reached just by a move that hangs at
    // the gate.
    const auto drive = [&](RoleAction& action) {
        action.Active();
        return StepUntil([&] { return action.Update(), action.IsFinished(); }, 3);
    };
    auto& glide = wolf.GetAction<RoleActionSmoothMatch>();
    glide.ClearTempData();
    glide.targetPos = {0, 0, 9};
    glide.targetDirection = Vec3::Forward;
    glide.rushSpeed = 10;
    EXPECT_TRUE(drive(glide));
    EXPECT_TRUE(IsAt(wolf, {0, 0, 4}, 0.3f)) << "past who can be moved, up to the gate";

    wolf.SetPosition({});
    auto& chase = wolf.GetAction<RoleActionRushToTarget>();
    chase.ClearTempData();
    chase.targetPos = {0, 0, 9};
    chase.rushSpeed = 10;
    chase.stopDis = 0;
    EXPECT_TRUE(drive(chase));
    EXPECT_LT(wolf.Position().z, 4.2f);

    // The wolf goes back to the start, but the other stays wherever the moves before have pushed
    // it. That is why the check below compares with its present position and not with z = 2.
    wolf.SetPosition({});
    auto& rush = wolf.GetAction<RoleActionRushMove>();
    rush.ClearTempData();
    rush.SetMove(9, 10);
    rush.SetCheck(CheckTargetType::Enemy, 1, 0, true, false, true, {});
    EXPECT_TRUE(drive(rush));
    EXPECT_LT(wolf.Position().z, 4.2f);
    EXPECT_GT(wolf.Position().z, other.Position().z);

    // A ghost goes through others on a layer of its own.
    AddSkill(1, "SkillGuiYingDaJiJinGu", Stages(1, 1, R"("rushAction": "attack", "backAction": "attack",
        "startRushTime": 0.1, "endRushTime": 0.5, "rushLength": 9, "maxLength": 9, "rushTimes": 1)"));
    wolf.SetPosition({});
    ASSERT_TRUE(Use(wolf, 1, nullptr));
    EXPECT_TRUE(StepUntil([&] { return !IsUsing(wolf, 1); }, 3));
    EXPECT_LT(wolf.Position().z, 4.2f);
    EXPECT_GT(wolf.Position().z, other.Position().z);
}

// Attaches the hero to a mount while various movements are running or have just ended, and checks
// that he comes to rest on its TOP point. What moves him by himself must not carry him off the
// seat for good; a film or a story may, as long as it lasts.
TEST_F(EndsOfMovesTest, ARiderKeepsHisSeat) {
    MainPlayer& hero = SpawnPlayer();
    Role &mount = Dummy({0, 0, 6}), &second = Dummy({6, 0, 0});
    Step(0.1f);
    // Waits a second before it looks, so that a move still running has time to drag him away, or
    // the seat to take him back. The point is read after the wait, in case the mount has moved.
    const auto sits = [&](const Role& on) {
        Step(1);
        return IsAt(hero, on.Body().GetEffectTrans(CHILD_EFFECT_POINT::TOP)->Position(), 0.05f);
    };
    // Gravity is switched off along with the attaching, so that it doesn't pull him down from the
    // seat. Detaching from an earlier mount is left to the caller.
    const auto mountUp = [&](Role& on) {
        on.Body().AttachRole(hero, CHILD_EFFECT_POINT::TOP, {}, {});
        hero.Motion().SetUseGravity(false);
    };
    // Leaves him in the state of passing through others, as a rush does, before he mounts.
    hero.Motion().PassOthers();
    mountUp(mount);
    EXPECT_TRUE(sits(mount)) << "out of a rush";
    mount.Body().DetachRole(hero);
    mountUp(second);
    EXPECT_TRUE(sits(second)) << "from another mount";

    AddSkill(1, "SkillRushForward", R"("rushAnimation": "attack", "rushLength": 9, "harmRange": 1, "endRushTime": 1)");
    ASSERT_TRUE(Use(hero, 1, nullptr));
    // The rush is given an endRushTime of 1, so after 0.3 s he mounts in the middle of it.
    Step(0.3f);
    mountUp(mount);
    Step(1);
    EXPECT_TRUE(sits(mount)) << "in a rush";
    hero.Behavior().Start<HitBack>(HitBack::CreatParam(2, Vec3::Forward));
    EXPECT_TRUE(sits(mount)) << "pushed";
    // He goes from one mount to the next with no DetachRole between, so AttachRole alone has to
    // change his seat. The order matters: the loop ends on second, and the checks below expect him
    // there.
    for (Role* next : {&mount, &second}) {
        hero.Behavior().Start<PlayerHitUp>(PlayerHitUp::CreatParam(2, Vec3::Forward));
        Step(0.3f);
        mountUp(*next);
        EXPECT_TRUE(sits(*next)) << "thrown";
    }
    AddSkill(2, "SkillMagicChongfeng", R"("animationName": "attack")");
    ASSERT_TRUE(StepUntil([&] { return IsFree(hero); }));
    ASSERT_TRUE(Use(hero, 2, nullptr));
    ASSERT_TRUE(StepUntil([&] { return !IsUsing(hero, 2); }));
    EXPECT_TRUE(sits(second)) << "back from a blink";
    // In this state the seat has no hold on him: he can be placed at z = -20, and one Move by
    // Forward takes him to -19. Once the state is stopped, he must be back on the seat without
    // being attached again.
    hero.Behavior().Start<BeControledState>();
    hero.SetPosition({0, 0, -20});
    Step(0.1f);
    hero.Motion().Move(Vec3::Forward);
    EXPECT_NEAR(hero.Position().z, -19, 0.1f) << "in a film";
    hero.Behavior().Stop(true);
    EXPECT_TRUE(sits(second)) << "after it";
    hero.SetStoryMod(true);
    hero.SetPosition({0, 0, -20});
    Step(0.1f);
    EXPECT_NEAR(hero.Position().z, -20, 0.1f) << "in a story";
    hero.SetStoryMod(false);
    EXPECT_TRUE(sits(second)) << "after it";

    // Detached while frozen, he still has to reach the ground within a single step of 0.1 s.
    hero.Behavior().Start<Frozen>();
    second.Body().DetachRole(hero);
    Step(0.1f);
    EXPECT_NEAR(hero.Position().y, 0, 0.05f) << "frozen";
}

// The wall at z = 4 stands in the way of a charge meant to cover 10 m, and four roles stand on or
// next to the point where the second skill wants to stay. Neither way can be finished as planned,
// yet both skills have to end within 6.
TEST_F(EndsOfMovesTest, ABossEndsHisWayWhereHeGetsNoFurther) {
    constexpr int Charge = 301, Channel = 302;
    AddSkill(Charge, "SkillStrongCollision", R"("aniName": "attack", "aniStrong": "run", "aniAttack": "attack",
        "warningTime": 0.5, "chargeDisdent": 10, "chargeSpeed": 10, "hurt": 300)");
    AddSkill(Channel, "SkillSWLZHeiAnZhuanHua", Stages(1, 0, R"("stayTime": 1, "stayPoint": [0, 0, -8],
        "runSpeed": 8)"));
    AddWall({0, 0, 4}, 1, 1);
    LineUp(false, {{0, 0, 7}, {0, 0, -8}, {1, 0, -8}, {-1, 0, -8}, {0, 0, -7}});
    for (const int skill : {Charge, Channel}) {
        Caster().SetPosition({});
        ASSERT_TRUE(Use(Caster(), skill, &Enemy()));
        EXPECT_TRUE(StepUntil([&] { return !IsUsing(Caster(), skill); }, 6)) << skill;
        // One more step before the flag is read. A skill that ended early must not leave its
        // caster invincible.
        Step(0.1f);
        EXPECT_FALSE(Caster().GetStateValue(Value::Invincible));
    }
}

// The caster is turned by 90 degrees on the way, so a leap that followed his facing would end far
// from z = 8. The target is destroyed while he is hidden, so the goal has to outlast it.
TEST_F(EndsOfMovesTest, ALeapEndsAtItsGoalThoughItsTargetIsGone) {
    AddSkill(1, "SkillWeiJingTiaoYue", Stages(2, 2, R"("speed": 10, "effectID": 9102)"), R"("spellDistance": 20)");
    LineUp(false, {{20, 0, 0}});
    Role& target = AddAlly({0, 0, 8});
    Step(0.1f);
    ASSERT_TRUE(Use(Caster(), 1, &target));
    Step(0.5f);
    Caster().SetRotationEuler({0, 90, 0}); // a blow has turned it
    ASSERT_TRUE(StepUntil([&] { return IsHidden(Caster()); }));
    // The reference must not be used from here on; the check below therefore names the point
    // itself.
    target.Destroy();
    ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), 1); }));
    EXPECT_TRUE(IsAt(Caster(), {0, 0, 8}, 1));
}

// The enemy stands at 8 m, within the spell distance of 12, so the leap could end right inside it.
// The check comes a second after the skill, and so measures where the caster comes to rest.
TEST_F(EndsOfMovesTest, ALeapEndsBesideItsTargetAndNotInIt) {
    AddSkill(1, "SkillWeiJingTiaoYue", Stages(2, 2, R"("speed": 20, "effectID": 9102)"), R"("spellDistance": 12)");
    LineUp(false, {{0, 0, 8}});
    Step(0.1f);
    ASSERT_TRUE(Use(Caster(), 1, &Enemy()));
    ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), 1); }));
    Step(1);
    EXPECT_GT(base::Distance(Caster().Position(), Enemy().Position()), Caster().GetTargetRadius());
}

TEST_F(EndsOfMovesTest, LeapsStraightAheadAndBlinkingRushesEndAtAClosedDoor) {
    AddSkill(1, "SkillWeiJingTiaoYue", Stages(2, 2, R"("speed": 20, "effectID": 9102)"), R"("spellDistance": 12)");
    AddSkill(2, "SkillMagicChongfeng", R"("animationName": "attack")");
    engine::Node* door = engine::Node::Create("door"); // unknown to the graph
    door->SetLayer(static_cast<int>(engine::Layer::Wall));
    door->SetPosition({0, 1, 6});
    // The box is 1 m thick around z = 6, so its near face is at 5.5. At 40 m wide it leaves no
    // short way round.
    door->Add<engine::BoxCollider>()->SetSize({40, 2, 1});
    LineUp(true, {{0, 0, 12}});
    // Runs the leap and the rush from the origin and expects both to end near z. The tolerance of
    // 1.3 m leaves room to stop short of the enemy at 12. A failed ASSERT leaves just this lambda,
    // and the test goes on.
    const auto expectToEndAt = [&](float z) {
        for (const int skill : {1, 2}) {
            Caster().SetPosition({});
            Caster().Data().CurrentSkillTarget = &Enemy(); // for the rush
            Step(0.1f);
            ASSERT_TRUE(Use(Caster(), skill, nullptr));
            ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), skill); }));
            Step(0.1f);
            EXPECT_TRUE(IsAt(Caster(), {0, 0, z}, 1.3f)) << skill;
        }
    };
    expectToEndAt(5);
    door->SetActive(false);
    expectToEndAt(12);

    // Nobody is held by a giant in whose reach he stands.
    auto* hurt = dynamic_cast<engine::CapsuleCollider*>(AddModel(77)->Get<RoleModelInfo>()->hurtCollider.Get());
    // Set before the giant is made from this model. He will stand 1.5 m behind the origin, so with
    // a radius of 2 the caster starts inside his hurt collider.
    base::Deref(hurt).SetRadius(2);
    Role& giant = Dummy({0, 0, -1.5f}, R"("IsStatic": true, "mModel": 77)");
    expectToEndAt(12);
    Caster().SetPosition({0, 0, -12});
    Caster().Data().CurrentSkillTarget = &giant;
    ASSERT_TRUE(Use(Caster(), 2, nullptr));
    EXPECT_TRUE(StepUntil([&] { return IsAt(Caster(), giant.Position(), 1); })) << "nor kept off by him";
    // The door is still inactive, so now the row of static roles at z = 6 alone has to stop both
    // skills, at the same place as the door did.
    for (const float x : {-1.8f, -0.9f, 0.f, 0.9f, 1.8f}) Dummy({x, 0, 6}, R"("IsStatic": true)");
    expectToEndAt(5);
}

// The enemy walks three sides of a square, 75 frames of 0.12 m or 9 m each: from z = 3 to 12, then
// to x = 9, then back to z = 3. At every corner the caster must be less than 3 m away. The monster
// at (15, 0, 15) stands apart from this way.
TEST_F(EndsOfMovesTest, AChaseGoesOnWhereItsTargetStood) {
    AddSkill(1, "SkillArsonfeast", R"("ContinusTime": 9, "MoveSpeed": 8, "moveAnimName": "run", "idleAnimName": "idle",
        "findRadius": 0.1, "findAngle": 90, "harmInterval": 1)");
    LineUp(false, {{0, 0, 3}});
    AddMonster({15, 0, 15});
    Step(0.1f);
    ASSERT_TRUE(Use(Caster(), 1, &Enemy()));
    for (const Vec3 way : {Vec3::Forward, Vec3::Right, -Vec3::Forward}) {
        for (int frame = 0; frame < 75; ++frame, Step()) Enemy().SetPosition(Enemy().Position() + way * 0.12f);
        EXPECT_LT(base::Distance(Caster().Position(), Enemy().Position()), 3);
    }
}

// The state has to end by itself, and at the target: stopping early would pass the first check but
// fail the second.
TEST_F(EndsOfMovesTest, AWalkAfterSomebodyTellsWhenItReachesHim) {
    LineUp(false, {{0, 0, 5}});
    Step(0.1f);
    Caster().Behavior().Start<RunToTarget>(RunToTarget::CreatParam(&Enemy()));
    Enemy().Body().EnableCollider(false); // or he couldn't stand there
    EXPECT_TRUE(StepUntil([&] { return !Caster().Behavior().IsState<RunToTarget>(); }, 3));
    EXPECT_TRUE(IsAt(Caster(), Enemy().Position(), 0.5f));
}

TEST_F(EndsOfMovesTest, ADashHitsAsBeforeAfterThatOfAGhost) {
    constexpr int Rush = 1, Ghost = 2;
    AddSkill(Rush, "SkillRushForward",
             R"("rushAnimation": "attack", "rushLength": 5, "harmRange": 1, "endRushTime": 1)");
    AddSkill(Ghost, "SkillGuiYingDaJiJinGu", Stages(1, 1, R"("rushAction": "attack", "backAction": "attack",
        "startRushTime": 0.1, "endRushTime": 0.5, "rushLength": 3, "maxLength": 9, "rushTimes": 2)"));
    LineUp(true, {{0, 0, 3}});
    // The ghost dash comes first, so that whatever it left behind would show in the rush after it.
    // The count is compared with a bool: 0 hits after the ghost dash, exactly 1 after the rush.
    for (const int skill : {Ghost, Rush}) {
        Caster().SetPosition({});
        Caster().SetRotationEuler({});
        Step(0.1f);
        ASSERT_TRUE(Use(Caster(), skill, nullptr));
        ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), skill); }));
        EXPECT_EQ(HitsOn(&Enemy()), skill == Rush);
    }
}

// The goal itself is taken, so the walk can't end on it. It has to give up within 6, and no
// further than 4 m away.
TEST_F(EndsOfMovesTest, NobodyCirclesForEverRoundAFriendWhoStandsAtHisGoal) {
    LineUp(false, {{30, 0, 0}});
    AddMonster({0, 0, 8});
    Step(0.1f);
    Caster().Behavior().Start<RunToPoint>({.VecParam = {0, 0, 8}});
    EXPECT_TRUE(StepUntil([&] { return !Caster().Behavior().IsState<RunToPoint>(); }, 6));
    EXPECT_LT(base::Distance(Caster().Position(), {0, 0, 8}), 4);
}

// The point at z = 40 lies past the end of the graph, and a friend stands on the last spot that
// can be reached. At a speed of 10 the 19.5 m take about 2 s, and the stay 1 s more, so a limit of
// 8 is missed just by somebody who keeps circling.
TEST_F(EndsOfMovesTest, NobodyCirclesForEverRoundAFriendAtTheEndOfTheWayToAPointOutOfReach) {
    AddSkill(1, "SkillSWLZHeiAnZhuanHua", Stages(1, 0, R"("stayTime": 1, "stayPoint": [0, 0, 40], "runSpeed": 10)"));
    LineUp(false, {{-30, 0, 0}});
    AddMonster({0, 0, 19.5f}); // the graph ends there
    Step(0.1f);
    ASSERT_TRUE(Use(Caster(), 1, &Enemy()));
    EXPECT_TRUE(StepUntil([&] { return !IsUsing(Caster(), 1); }, 8));
}

// The ghost's rush of 3 m ends exactly where a monster stands, at z = 3. For the blink the enemy
// is at -4 and the distance to it is 1, so the place behind it is -5, which is taken, as are -6
// and -7.
TEST_F(EndsOfMovesTest, NobodyStaysInWhomHeHasDashedOrBlinkedInto) {
    constexpr int Ghost = 301, Blink = 302;
    AddSkill(Ghost, "SkillGuiYingDaJiJinGu", Stages(1, 1, R"("rushAction": "attack", "startRushTime": 0.1,
        "endRushTime": 0.3, "rushLength": 3, "maxLength": 9, "rushTimes": 1)"));
    AddSkill(Blink, "SkillJiaoHuanShan", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90,
        "firstAnimation": "attack", "blinkAnimation": "attack", "blinkTime": 0.5, "blinkStayTime": 0.1,
        "blinkToTargetDis": 1)");
    LineUp(false, {{0, 0, -4}});
    std::vector<base::Ref<Role>> others;
    for (const float z : {3.f, -5.f, -6.f, -7.f}) others.emplace_back(&AddMonster({0, 0, z}));
    Step(0.1f);
    for (const int skill : {Ghost, Blink}) {
        Caster().SetPosition({});
        ASSERT_TRUE(Use(Caster(), skill, skill == Blink ? &Enemy() : nullptr));
        ASSERT_TRUE(StepUntil([&] { return !IsUsing(Caster(), skill); }, 6));
        Step(0.5f);
        // Shows that he has moved at all; a skill that left him at the origin would pass the check
        // on the others.
        EXPECT_GT(Distance(Caster().Position(), {}), 1) << skill;
        for (const base::Ref<Role>& other : others)
            EXPECT_GT(Distance(Caster().Position(), other->Position()), 0.9f)
                << skill << " at " << Caster().Position().ToString();
    }
}

// The one beyond the door is nearer, 8 m against 12, but can't be reached. The hero has to strike
// the wolf first, and when nobody else is left, try for the other and then drop it as a target. He
// must take it up again when it comes to him, and once more when the door is gone.
TEST_F(EndsOfMovesTest, TheAutomaticHeroTurnsToWhomHeCanReach) {
    AddScript<AIConfigX>(100, "AIPlayerFight", R"("findTargetDis": 20, "lostTargetDis": 30, "choseTargetDis": 5)");
    AddSkill(1, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 360)",
             R"("spellDistance": 2, "isNormalAttack": true)");
    MainPlayer& hero = SpawnPlayer({}, {.attacks = {1}});
    engine::Node* door = engine::Node::Create("door"); // unknown to the graph
    door->SetLayer(static_cast<int>(engine::Layer::Wall));
    door->SetPosition({0, 1, 3});
    door->Add<engine::BoxCollider>()->SetSize({90, 4, 1});
    Role &beyond = Dummy({0, 0, 8}), &wolf = Dummy({0, 0, -12});
    ASSERT_TRUE(hero.SetAutoGame(true));
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&wolf) > 0; }, 9));
    EXPECT_EQ(HitsOn(&beyond), 0);
    wolf.Destroy();
    EXPECT_TRUE(StepUntil([&] { return hero.AI().CurrentTarget() == &beyond; }, 9));
    EXPECT_TRUE(StepUntil([&] { return !hero.AI().CurrentTarget(); }, 9));
    beyond.SetPosition(hero.Position() + Vec3{1.2f, 0, 0});
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&beyond) > 0; }, 1)) << "who comes to him";
    beyond.SetPosition({0, 0, 8});
    // Lets a blow that is already under way finish, so that the count taken next grows just by new
    // ones.
    Step(2);
    const int hits = HitsOn(&beyond);
    door->SetActive(false);
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&beyond) > hits; }, 9));
}

/// A hero who fights by himself, and whose way leads to (0, 0, 10).
class AutomaticHeroTest : public EndsOfMovesTest {
protected:
    // The path, the AI script and the attack are there before the hero, whose data names attack 1.
    // Automatic play stays off here: a test switches it on after it has placed the other roles.
    AutomaticHeroTest() {
        auto* path = engine::Node::Create("path")->Add<PathPoints>();
        path->ID = 1;
        path->points = {{0, 0, 0}, {0, 0, 10}};
        PathPoints::SetMainPath(1);
        AddScript<AIConfigX>(100, "AIPlayerFight", R"("findTargetDis": 3, "lostTargetDis": 30, "choseTargetDis": 5)");
        AddSkill(1, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)",
                 R"("spellDistance": 2, "isNormalAttack": true)");
        hero = &SpawnPlayer({}, {.attacks = {1}});
    }
    // The gap says what counts as arrival: 1.3 m for standing next to somebody on the goal, 0.5 m
    // for the goal itself.
    bool Arrives(float gap) {
        return StepUntil([&] { return IsAt(*hero, {0, 0, 10}, gap); });
    }
    base::Ref<MainPlayer> hero;
};

TEST_F(AutomaticHeroTest, WalksTheLastMetreWhenAFriendMakesRoom) {
    Role& ally = AddAlly({0, 0, 10});
    ASSERT_TRUE(hero->SetAutoGame(true));
    ASSERT_TRUE(Arrives(1.3f));
    // Time enough for him to settle into Idle. Having stopped must not make him forget the goal,
    // since he has to walk on when the ally leaves.
    Step(2);
    EXPECT_TRUE(hero->Behavior().IsState<Idle>()) << "he doesn't tread on the spot";
    ally.SetPosition({5, 0, 10});
    EXPECT_TRUE(Arrives(0.5f));
}

// The wolf stands at 2 m, within the spell distance from the start, so no time goes into walking.
// Ten hits in 12 s are one in 1.2 s on average, which leaves little room for pauses after the
// skill without an animation.
TEST_F(AutomaticHeroTest, StrikesOnBetweenSkillsWithoutAnAnimation) {
    constexpr int Frost = 2;
    AddSkill(Frost, "SkillAreaAttack", R"("animationName": "attack")", R"("hasAnimation": false)");
    Role& wolf = Dummy({0, 0, 2});
    hero->Skill()->AddNormalSkill(Frost);
    ASSERT_TRUE(hero->SetAutoGame(true));
    Step(12);
    EXPECT_GE(HitsOn(&wolf), 10);
}

TEST_F(AutomaticHeroTest, GoesOnWhenTheOnlyMonsterToFinishIsOutOfSight) {
    AddToTable<ChuJueConfig>(R"({"data": {"1": {"id": 1, "scriptType": "ChuJueWaitNormal", "lowBloodRate": 0.3,
        "triggerRate": 1, "clipName": "xuanyun", "playerChuJueBev": {"0": 5}, "stayTime": 50}}})");
    AddScript<BehaviourConfig>(5, "ChuJueBevExplodeTarget", R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack")");
    Role& wolf = Dummy({0, 0, -99}, R"("ChuJueID": 1)");
    hero->SetPosition({0, 0, 5});
    // Takes its whole life, which leaves it waiting to be finished off; the check on HaveWaitRole
    // makes sure of that. It is 104 m from the hero, who has to walk the last 5 m of his path and
    // not wait for it.
    Strike(nullptr, wolf, HP);
    Step(0.1f);
    ASSERT_TRUE(ChuJueController::Instance().HaveWaitRole());
    ASSERT_TRUE(hero->SetAutoGame(true));
    EXPECT_TRUE(Arrives(0.5f));
}
