/*
 * Fixes the conventions of the vector and quaternion functions and their answers where the plain
 * formula breaks down: at the poles of the Euler angles, for zero vectors, for opposite
 * directions, for a time step of zero and for NaN. The tests share no state; within the second
 * one, though, the calls hand on the same speed variable, so their order counts.
 */
#include "base/Math.h"

#include <gtest/gtest.h>

using namespace base;

TEST(Quat, EulerAnglesThereAndBack) {
    // The z angle turns first, then x, then y. With {30, 90, 90}, +x goes to (0, 1, 0), then to
    // (0, 0.87, 0.5), then to (0.5, 0.87, 0).
    const struct {
        Vec3 angles;
        Vec3 forward, right; // where +z and +x go
        // The pitch reads back at most 90 degrees from level, so 120 returns as 180 - 120 = 60
        // with yaw and roll half turned.
        Vec3 back;           // as they read back, in [0, 360)
    } cases[] = {
        {{0, 0, 0}, {0, 0, 1}, {1, 0, 0}, {0, 0, 0}},
        {{0, 90, 0}, {1, 0, 0}, {0, 0, -1}, {0, 90, 0}},
        {{90, 0, 0}, {0, -1, 0}, {1, 0, 0}, {90, 0, 0}},  // looks straight down
        {{-90, 0, 0}, {0, 1, 0}, {1, 0, 0}, {270, 0, 0}}, // straight up
        {{90, 50, 0}, {0, -1, 0}, {0.642788f, 0, -0.766044f}, {90, 50, 0}},
        {{90, 50, 20}, {0, -1, 0}, {0.866025f, 0, -0.5f}, {90, 30, 0}},       // at the poles all turning is yaw:
        {{-90, 50, 20}, {0, 1, 0}, {0.342020f, 0, -0.939693f}, {270, 70, 0}}, // less the roll below, more above
        {{0, 0, 90}, {0, 0, 1}, {0, 1, 0}, {0, 0, 90}},
        {{30, 90, 90}, {0.866025f, -0.5f, 0}, {0.5f, 0.866025f, 0}, {30, 90, 90}},
        {{-30, -45, 370}, {-0.612372f, 0.5f, 0.612372f}, {0.757758f, 0.150384f, 0.634970f}, {330, 315, 10}},
        {{120, 0, 0}, {0, -0.866025f, -0.5f}, {1, 0, 0}, {60, 180, 180}}, // pitch beyond the pole
    };
    for (const auto& c : cases) {
        const Quat rotation = Quat::Euler(c.angles);
        EXPECT_LT(Distance(rotation * Vec3::Forward, c.forward), 1e-5f) << c.angles.ToString();
        EXPECT_LT(Distance(rotation * Vec3::Right, c.right), 1e-5f) << c.angles.ToString();
        const Vec3 back = rotation.EulerAngles();
        // Near a pole floats hold the pitch poorly: a sine 1e-7 short of 1 belongs to an angle
        // about 0.026 degrees short of 90.
        EXPECT_LT(Distance(back, c.back), 0.05f) << c.angles.ToString() << back.ToString();
        // An exact 0 can be asked for because Angle takes nearly equal rotations as equal; a tenth
        // of a degree still counts as 0 in the next test.
        EXPECT_EQ(Angle(Quat::Euler(back), rotation), 0) << c.angles.ToString();
        // Adding 360 to a tiny negative angle rounds to 360 itself in floats, which lies outside
        // the range.
        for (float angle : {back.x, back.y, back.z}) EXPECT_TRUE(angle >= 0 && angle < 360) << angle;
    }
}

TEST(Math, ZeroAndNearlyEqualAreSafe) {
    EXPECT_EQ(Vec3{}.Normalized().Length(), 0);
    EXPECT_EQ((Vec3{1e-5f, 0, 0}).Normalized().Length(), 0);
    EXPECT_TRUE(Quat::Look({}) == Quat::Identity);
    EXPECT_NEAR(Angle(Vec3{}, Vec3::Up), 90, 1e-4f);
    EXPECT_EQ(((Quat{0, 0, 0, 0}) * Vec3{1, 2, 3}).z, 3);
    EXPECT_TRUE((Vec3{1, 0, 0}) == (Vec3{1.000009f, 0, 0}));
    EXPECT_FALSE((Vec3{1, 0, 0}) == (Vec3{1.00002f, 0, 0}));
    EXPECT_EQ(Angle(Quat::Identity, Quat::Euler(0, 0.1f, 0)), 0);

    Vec3 speed{1, 2, 3};
    // A step of zero leaves value and speed alone; distance over time would be 0 / 0 here.
    EXPECT_EQ(SmoothDamp(Vec3{}, Vec3::One, speed, 0, 10, 0).x, 0);
    EXPECT_EQ(speed.z, 3);
    float drift = 0;
    for (int i = 0; i < 200; ++i) drift = SmoothDamp(drift, 5, speed.x, 0.1f, 1e6f, 0.02f);
    EXPECT_FLOAT_EQ(drift, 5);
    const float none = std::numeric_limits<float>::quiet_NaN();
    // A NaN would otherwise feed itself from step to step, so the value jumps to the target, and
    // below the speed starts again from zero.
    EXPECT_EQ(SmoothDamp(none, 5, speed.x, 0.1f, 1e6f, 0.02f), 5);
    speed = {0, none, 0};
    EXPECT_EQ(SmoothDamp(Vec3{}, Vec3::One, speed, 0.1f, 1e6f, 0.02f), Vec3::One);
    EXPECT_EQ(speed, Vec3{});
}

TEST(Math, TurnsTheShorterWay) {
    // straight up and straight down: half turns have no shorter way, but an answer
    for (const Vec3 from : {Vec3::Up, Vec3::Right, Vec3::Forward}) {
        EXPECT_LT(Distance(Quat::FromTo(from, -from) * from, -from), 1e-4f);
        // The length is blended along with the direction: halfway between 2 and 4 is 3.
        const Vec3 middle = Slerp(from * 2, -from * 4, 0.5f);
        EXPECT_NEAR(middle.Length(), 3, 1e-4f);
        EXPECT_NEAR(Angle(from, middle), 90, 0.1f);
    }
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
    // From 10 to 350 the shorter way is -20, and half of it ends at 0, not at 180.
    EXPECT_FLOAT_EQ(LerpAngle(10, 350, 0.5f), 0);
    EXPECT_NEAR(Angle(RotateTowards(Quat::Identity, Quat::Euler(0, 90, 0), 30), Quat::Euler(0, 30, 0)), 0, 1e-3f);
}

TEST(Math, OrthoNormalizeAlwaysGivesTwoAxes) {
    const struct {
        Vec3 normal, tangent, axis0, axis1;
    } cases[] = {{{0, 0, 2}, {3, 0, 5}, Vec3::Forward, Vec3::Right},
                 {{0, 5, 0}, {0, 1, 0}, Vec3::Up, Vec3::Right},
                 {{}, {}, Vec3::Right, Vec3::Up}};
    // Taken by value because OrthoNormalize changes both vectors in place. In the first case (3,
    // 0, 5) loses its part along the normal, and (3, 0, 0) becomes Right; in the others nothing is
    // left of the tangent, so a perpendicular axis steps in.
    for (auto c : cases) {
        OrthoNormalize(c.normal, c.tangent);
        EXPECT_TRUE(c.normal == c.axis0 && c.tangent == c.axis1) << c.normal.ToString() << c.tangent.ToString();
    }
}
