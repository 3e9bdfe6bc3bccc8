/*
 * Moves, pushes, throws, freezes and stuns roles on slopes and on moving floors, and checks that
 * their height agrees with the ground under them. The fixture registers the skills and buffs,
 * builds floors high above the arena, and offers helpers to give a buff and to throw a role up.
 * Heights are mostly measured against the ground below the role, and against the floor itself
 * where a fall to lower ground has to be noticed. Tests that reuse a place sink the old floor far
 * below before the next round.
 */
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "support/game/Fight.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/skills/RoleSkill.h"

using base::Vec3;

namespace {

/// Who stands on the ground stays on it, wherever it goes. High above the arena, out of reach of its level ground.
class OnTheGroundTest : public testing::Test, public Fight {
protected:
    enum { Blow = 1, Dash = 20, Ice = 5, Stun = 6, Whirl = 7, Shove = 8 };
    static constexpr float High = 30;

    OnTheGroundTest() {
        AddSkill(Blow, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)",
                 R"("spellDistance": 2, "isNormalAttack": true)");
        AddSkill(Dash, "SkillRush", R"("animationName": "run", "rushSpeed": 10)");
        // The first number of the ice and the stun is their duration in seconds: 1 for the ice and
        // 3 for the stun. The waits in the tests are built on these two.
        AddBuff(Ice, "BuffFrozen", {1});
        AddBuff(Stun, "BuffDaze", {3});
        AddBuff(Whirl, "BuffCyclone", {2, 9, 0, High + 9, 0});
        AddBuff(Shove, "BuffDragRole", {1, 0, 0, 3});
    }
    /// Its top is in the middle High above the origin, and falls by so many degrees along z.
    static engine::Node& AddFloor(float slope, float size = 60) {
        engine::Node* floor = engine::Node::Create("floor");
        floor->SetLayer(static_cast<int>(engine::Layer::Ground));
        floor->Add<engine::BoxCollider>()->SetSize({size, 1, size});
        floor->SetEulerAngles({slope, 0, 0});
        // The box is 1 thick, so its centre lies half a unit below the top, measured along its own
        // tilted axis. The angles must be set before this line reads that axis.
        floor->SetPosition(Vec3::Up * High - floor->Up() * 0.5f);
        return *floor;
    }
    Role& AddHero(Vec3 place) {
        Role& hero = SpawnPlayer(place, {.attack = Attack, .attacks = {Blow}, .row = R"("RushSkillID": 20)"});
        Step(0.1f);
        return hero;
    }
    // Relative to the ground under the role, so the result stays near 0 for whoever stands,
    // however the ground slopes or moves.
    static float HeightOf(const Role& role) { return role.Position().y - role.Motion().GetMapHeight(); }
    // The role is named as the source of its own buff, so no second fighter is needed.
    void Give(Role& role, int buff) { Battle::AddBuff(BuffInfo(buff, role.Owner()), {&role}); }
    void Launch(Role& role) {
        role.Behavior().Start<HitUp>(HitUp::CreatParam(1, Vec3::Right));
        Step(0.4f);
        // A failed assertion leaves only this helper, not the test that called it, which then goes
        // on with a role that isn't high enough.
        ASSERT_GT(HeightOf(role), 2);
    }
};

} // namespace

TEST_F(OnTheGroundTest, WhoeverIsMovedDownhillStaysOnTheSlope) {
    for (const float slope : {10.0f, 25.0f}) {
        SCOPED_TRACE(slope);
        engine::Node& hill = AddFloor(slope);
        Role& hero = AddHero({0, High, 0});
        // The ground drops by 8 times the tangent of the slope over these 8 units: about 1.4 at 10
        // degrees and 3.7 at 25. This puts the wolf on the surface from the start.
        Role& wolf = AddMonster({0, High - 8 * std::tan(slope * base::DegToRad), 8});
        Step(0.1f);
        hero.AI().StartRushAttack(Blow, &wolf); // the first move of his life
        ASSERT_TRUE(StepUntil([&] { return hero.Behavior().IsState<AttackSpell>(); }, 3));
        // He must have run at least half of the 8 units downhill before striking, or the height
        // below would say little about the rush.
        EXPECT_GT(hero.Position().z, 4);
        EXPECT_NEAR(HeightOf(hero), 0, 0.1f);
        // Down, up and down again, so that both directions and the change between them are
        // covered.
        for (const Vec3 way : {Vec3::Forward, -Vec3::Forward, Vec3::Forward}) {
            wolf.Behavior().Start<HitBack>(HitBack::CreatParam(4, way));
            Step(1);
            EXPECT_NEAR(HeightOf(wolf), 0, 0.1f);
        }
        // The place is stored once, before the first push. The second round thus sets him back
        // uphill after a slide, where a ground height kept from further down would no longer fit.
        for (const Vec3 place = wolf.Position(); const char* time : {"from there", "and again, put back there"}) {
            wolf.SetPosition(place);
            wolf.Behavior().Start<HitBack>(HitBack::CreatParam(4, Vec3::Forward));
            Step(1);
            EXPECT_NEAR(HeightOf(wolf), 0, 0.1f) << time;
        }
        wolf.SetPosition({5, High, 0});
        // No step follows before the check, so Move itself has to bring him down to the slope.
        wolf.Motion().Move(Vec3::Forward * 2);
        EXPECT_NEAR(HeightOf(wolf), 0, 0.1f) << "at once";
        // Others lift him all the same.
        Give(wolf, Whirl);
        Step(1.5f);
        EXPECT_GT(HeightOf(wolf), 1);
        // Sinks this hill out of the way, since the next round builds a steeper one at the same
        // place.
        hill.SetPosition({0, -100, 0});
        Step(1);
    }
}

TEST_F(OnTheGroundTest, WhoeverStandsOnALiftGoesWithIt) {
    for (const float speed : {1.0f, -1.0f}) {
        SCOPED_TRACE(speed);
        engine::Node& lift = AddFloor(0, 10);
        // The hero stands on the arena's level ground, far to the side of the lift.
        AddHero({50, 0, 0});
        Role& wolf = AddMonster({0, High, 0});
        Role& frozen = AddMonster({3, High, 0});
        Role& above = AddMonster({-3, High, 0});
        Step(0.1f);
        frozen.Behavior().Start<Frozen>();
        // He was spawned on the lift but is now 4 above it. A role put into the air stays there,
        // and the lift, which rises by no more than 3, must neither carry him nor pull him down.
        above.SetPosition({-3, High + 4, 0});
        for (float time = 0; time < 3; time += FrameTime) {
            lift.SetPosition(lift.Position() + Vec3::Up * (speed * FrameTime));
            Step();
        }
        // One more step with the lift at rest lets the roles catch up with its last movement
        // before they are compared.
        Step();
        // Taken from the lift's own top and not from HeightOf, which would also be near 0 for
        // somebody who had dropped to the ground below.
        const float floor = lift.Position().y + 0.5f;
        EXPECT_NEAR(wolf.Position().y, floor, 0.05f);
        EXPECT_NEAR(frozen.Position().y, floor, 0.05f);
        EXPECT_NEAR(above.Position().y, High + 4, 0.05f);
        // Ends the freeze that was started by hand, without a buff that would run out.
        frozen.Behavior().Stop(true);
        lift.SetPosition({0, -100, 0});
    }
}

TEST_F(OnTheGroundTest, ALiftTakesNobodyAlongWhomItHasLeftAndLosesNobodyWhoIsPushed) {
    engine::Node& lift = AddFloor(0, 10);
    AddHero({50, 0, 0});
    Role &left = AddMonster({-4, High, 0}), &pushed = AddMonster({2, High, 0});
    Step(0.1f);
    Give(pushed, Shove);
    for (int frame = 0; frame < 150; ++frame) {
        // The lift drifts sideways as it rises. Standing roles are taken up by it but not along x,
        // so its edge can pass under them.
        lift.SetPosition(lift.Position() + Vec3{1, 3, 0} * FrameTime);
        Step();
    }
    Step();
    EXPECT_NEAR(HeightOf(pushed), 0, 0.05f);
    // He stands at x = -4 and the edge begins at -5. At a pace of 1 it passes him after one
    // second, when the lift has risen by 3, and there he stays.
    EXPECT_NEAR(left.Position().y, High + 3, 0.2f) << "where its edge has passed";
}

TEST_F(OnTheGroundTest, NobodyIsLostOnALiftWhoIsThrownThereOrPushedAgainstOthers) {
    constexpr float Speed = 2;
    AddHero({50, 0, 0});
    Role &wolf = AddMonster({0, High, 0}), &other = AddMonster({0, High, 1.5f});
    for (const float way : {1.0f, -1.0f}) {
        SCOPED_TRACE(way);
        engine::Node& lift = AddFloor(0, 10);
        // Moves the lift before each step, so the roles always meet a floor that has already
        // changed its height.
        const auto ride = [&](float seconds) {
            for (float time = 0; time < seconds; time += FrameTime) {
                lift.SetPosition(lift.Position() + Vec3::Up * (way * Speed * FrameTime));
                Step();
            }
        };
        // The same two roles serve both rounds, so they have to be put back onto the new lift at
        // its starting height.
        wolf.SetPosition({0, High, 0});
        other.SetPosition({0, High, 1.5f});
        ride(0.2f);
        // The other role stands 1.5 away along z. Straight pushes run into him, and the slanted
        // ones slide past his side.
        for (const Vec3 push : {Vec3{0, 0, 1}, Vec3{0, 0, -1}, Vec3{0.3f, 0, 1}, Vec3{-0.3f, 0, -1}, Vec3{0, 0, 1}}) {
            wolf.Behavior().Start<HitBack>(HitBack::CreatParam(3, push.Normalized()));
            ride(0.4f);
            EXPECT_NEAR(HeightOf(wolf), 0, 0.1f) << "pushed to " << push.ToString();
        }
        wolf.Behavior().Start<HitFly>(HitFly::CreatParam(0, Vec3::Forward, 1)); // not as fast as the lift
        ride(5);
        // The rides last 7.2 seconds in all, which moves the lift by about 14 either way. It still
        // ends well above the arena, so a role lost on the way can't be mistaken for one standing
        // on it.
        const float floor = lift.Position().y + 0.5f;
        EXPECT_NEAR(wolf.Position().y, floor, 0.1f) << "thrown";
        EXPECT_NEAR(other.Position().y, floor, 0.1f);
        lift.SetPosition({0, -100, 0});
    }
}

TEST_F(OnTheGroundTest, AFlightRestsInTheIceAndGoesOnAfterIt) {
    AddHero({50, 0, 0});
    Role& wolf = AddMonster({});
    Step(0.1f);
    Launch(wolf);
    const float height = HeightOf(wolf);
    Give(wolf, Ice);
    Step(0.9f);
    // 0.9 seconds lie within the single second of ice, so he has to hang exactly where it caught
    // him.
    EXPECT_NEAR(HeightOf(wolf), height, 0.01f);
    Step(0.4f);
    // The ice is gone for 0.3 seconds here. He is still well off the ground, so the flight was
    // resumed and not replaced by a drop.
    EXPECT_GT(HeightOf(wolf), 1);
    EXPECT_TRUE(StepUntil([&] { return HeightOf(wolf) < 0.1f; }, 1));
    // Whoever can't move at all isn't thrown, and gets up again.
    wolf.Behavior().Stop(true);
    wolf.SetStateValue(RoleStateValue::Static, true);
    wolf.Behavior().Start<HitUp>(HitUp::CreatParam(1, Vec3::Right));
    // The throw takes control of him even though he can't move, so it has to give it back without
    // any landing.
    EXPECT_TRUE(StepUntil([&] { return !wolf.GetStateValue(RoleStateValue::Under_Control); }, 5));
}

TEST_F(OnTheGroundTest, WhoeverIsStunnedInTheAirReelsOnTheGround) {
    AddHero({50, 0, 0});
    Role& wolf = AddMonster({});
    Step(0.1f);
    const auto reels = [&] { return wolf.Behavior().IsState<Daze>(); };
    for (const bool isFrozen : {false, true}) {
        SCOPED_TRACE(isFrozen);
        Launch(wolf);
        Give(wolf, Stun);
        if (isFrozen) {
            Give(wolf, Ice);
            Step(0.9f);
            EXPECT_TRUE(wolf.Behavior().IsState<Frozen>());
        }
        // The stun was given in the air, but the state begins only on landing. The ice of one
        // second delays that, and the limit covers the rest of the fall.
        ASSERT_TRUE(StepUntil(reels, 1.2f));
        EXPECT_NEAR(HeightOf(wolf), 0, 0.1f);
        // The 3 seconds count from when the stun was given, so ice and fall use up part of them.
        // With ice less is left to reel, which is why the wait is 0.5 instead of 2.
        Step(isFrozen ? 0.5f : 2);
        EXPECT_TRUE(reels());
        Step(1);
        EXPECT_TRUE(StepUntil([&] { return !reels(); }, 0.5f)) << "the whole stun lasts as long as ever";
        Step(1);
        Give(wolf, Stun);
        EXPECT_TRUE(reels()) << "at once on the ground";
        // Longer than the stun of 3 seconds, so the next round starts with a free role.
        Step(4);
    }
    // So does whoever has thawed on his way down, and strikes there.
    wolf.Skill()->AddSpecialSkill(Blow);
    for (const bool strikes : {false, true}) {
        SCOPED_TRACE(strikes);
        Launch(wolf);
        Give(wolf, Ice);
        // The ice lasts 1 second, so he has been falling again for about 0.1 when the stun comes.
        Step(1.1f);
        if (strikes) wolf.Behavior().Start<AttackSpell>(AttackSpell::CreatParam(Blow, nullptr, Vec3::Forward));
        EXPECT_EQ(wolf.GetStateValue(RoleStateValue::Busy), strikes);
        Give(wolf, Stun);
        EXPECT_FALSE(wolf.GetStateValue(RoleStateValue::Busy)) << "stopped at once";
        // Stopping the strike at once and reeling are two separate moments: the second still waits
        // for the ground.
        ASSERT_TRUE(StepUntil(reels, 1));
        EXPECT_NEAR(HeightOf(wolf), 0, 0.1f);
        Step(4);
    }
    // Whoever flies by himself is stopped at once, as on the ground.
    wolf.Motion().AddFlyForceSpeed(Vec3::Up * 10, 0, 0);
    Step(0.2f);
    Give(wolf, Stun);
    EXPECT_TRUE(reels());
    Step(4);
    // The blow that stuns somebody doesn't throw him as well.
    wolf.Behavior().Start<HitUp>(HitUp::CreatParam(1, Vec3::Right));
    // No step lies between the throw and the stun, so both belong to the same moment and he hasn't
    // left the ground yet.
    Give(wolf, Stun);
    EXPECT_TRUE(reels());
    Step(0.5f);
    EXPECT_TRUE(reels());
    EXPECT_NEAR(HeightOf(wolf), 0, 0.05f);
}

TEST_F(OnTheGroundTest, WhoeverAFilmSetsALittleHighStandsOnTheGroundAfterIt) {
    Role& hero = AddHero({});
    // Half a unit counts as standing and is corrected once the film ends, while 5 is a real height
    // and is kept.
    for (const float height : {0.5f, 5.0f}) {
        hero.SetStoryMod(true);
        hero.SetPosition(Vec3::Up * height);
        Step(1);
        EXPECT_NEAR(HeightOf(hero), height, 0.01f) << "on his mark";
        hero.SetStoryMod(false);
        Step(0.1f);
        EXPECT_NEAR(HeightOf(hero), height < 1 ? 0 : height, 0.02f);
    }
}
