/*
 * Plays a dungeon to its end, with the player fighting by himself or the game doing it for him, at
 * 20 and at 60 frames a second. After each frame CheckFeet measures how high the roles stand above
 * the ground and adds up how long each has been too high or too low. The frame length comes from
 * the parameter and drives the steps as well as these times, so the limits mean the same at both
 * rates.
 */
#include "client/SampleTest.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/physics/Physics.h"
#include "world/body/RoleMotion.h"
#include "world/roles/RoleManager.h"

namespace {

using base::Vec3;
using sample::Realm;

/// A dungeon with slopes, stairs, ledges, a door and a lift, and a squire who follows the player.
class RidgeTest : public SampleTest, public testing::WithParamInterface<std::tuple<int, bool>> {
protected:
    // The program is already started here, but the test has not stepped a frame yet, so the player
    // still arrives on this map.
    RidgeTest() : SampleTest(sample::Station::Home) { Server().firstMap = sample::Ridge; }

    /// Tells of whoever hangs in the air or stands in the hill for some time.
    void CheckFeet() {
        constexpr float Deepest = -0.05f, Highest = 0.25f; // on the lift
        constexpr float Patience = 0.3f;
        for (const auto& role : Man::Roles()->Roles()) {
            const Vec3 feet = role->Position();
            const float radius = role->Motion().GetRadius();
            // The sphere starts with its lowest point 1 m above the feet, so on level ground a
            // distance of 1 means height 0, and 1.2 means 0.2. If nothing is hit, the height
            // becomes -1, which counts as astray.
            const auto ground = engine::Physics::SphereCast(feet + Vec3::Up * (1 + radius), radius, -Vec3::Up, 50,
                                                            engine::GroundLayers);
            const float height = ground ? ground.distance - 1 : -1;
            float& time = astray_[role.Get()];
            const bool isAstray = height < Deepest || height > Highest;
            // One good frame, death or flight sets the time back to 0. At 20 frames a second it
            // takes about seven bad frames in a row to fail.
            time = isAstray && !role->IsDead() && !role->Motion().IsFly() ? time + frameLength : 0;
            if (time > Patience)
                ADD_FAILURE() << "role " << role->StaticID() << " stands " << height << " m above the ground at "
                              << feet.ToString();
        }
    }

private:
    std::map<const Role*, float> astray_; // how long
};

TEST_P(RidgeTest, IsWonWithAllFeetOnTheGround) {
    constexpr int Squire = 41;
    constexpr float LongestFight = 150;
    const auto [framesPerSecond, isAutomatic] = GetParam();
    frameLength = 1 / static_cast<float>(framesPerSecond);
    world.Player().Habits().fights = !isAutomatic;
    ASSERT_TRUE(Tells("is in the world"));
    // The button belongs to the panel of the world, so it can be tapped only after the arrival.
    if (isAutomatic) world.Player().Say("@HudPanel/Auto");
    float height = 0; // of the squire
    for (float time = 0; time < LongestFight && Server().CryptResults().empty(); time += frameLength) {
        Step();
        // Keeps the last height known, in case the squire cannot be found at the end.
        if (const Role* squire = Man::Roles()->FindRoleByStaticID(Squire)) height = squire->Position().y;
        CheckFeet();
        if (HasFailure()) break;
    }
    // Just one result is allowed. An empty list means that the time ran out or the feet failed
    // first.
    EXPECT_EQ(Server().CryptResults(), std::vector{Realm::Won});
    EXPECT_NEAR(height, 2.1f, 0.3f) << "he was left behind below the lift";
    EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>());
    EXPECT_EQ(log.Texts(base::LogType::Exception), std::vector<std::string>());
}

// Two rates, each with and without automatic play, make four runs.
INSTANTIATE_TEST_SUITE_P(FramesPerSecond, RidgeTest, testing::Combine(testing::Values(20, 60), testing::Bool()));

} // namespace
