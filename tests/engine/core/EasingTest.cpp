/*
 * Pins down easing curves and noise by known values and by properties that must hold over a range
 * of inputs. One form of Ease takes start, end and progress, the other takes elapsed time, start,
 * change and duration.
 */
#include "engine/core/Easing.h"

#include "base/Math.h"
#include "engine/core/Noise.h"

using namespace engine;

TEST(Easing, EachNumberNamesItsCurve) {
    struct Case {
        int type;
        float t, value;
    };
    // Type 3 at 0.25 gives 2 * 0.25 * 0.25 = 0.125, so the check expects 11.25 between 10 and 20.
    // Progress above 1 is not cut off, as type 5 at 1.5 shows, and the unlisted number 99 runs in
    // a straight line.
    const Case cases[] = {{0, 0.3f, 0.3f},        {1, 0.5f, 0.25f},      {2, 0.5f, 0.75f},       {3, 0.25f, 0.125f},
                          {5, 0.5f, 0.875f},      {5, 1.5f, 1.125f},     {12, 0.75f, 0.98438f},  {13, 0.5f, 0.29289f},
                          {17, 0.1f, 0.5f},       {20, 0.5f, 0.86603f},  {24, 0.5f, 0.76563f},   {26, 0.5f, -0.08770f},
                          {28, 0.25f, -0.09968f}, {30, 0.15f, 1.35355f}, {32, 0.075f, 0.59460f}, {99, 0.3f, 0.3f}};
    for (const Case& c : cases)
        EXPECT_NEAR(Ease(static_cast<EaseType>(c.type), 10, 20, c.t), 10 + 10 * c.value, 1e-3f) << c.type;

    // The same numbers mean other curves for tweens.
    EXPECT_NEAR(Ease(static_cast<GoEaseType>(1), 1, 10, 10, 2), 12.9289f, 1e-3f);
    EXPECT_NEAR(Ease(GoEaseType::BounceOut, 1, 0, 1, 2), 0.76563f, 1e-4f);
    EXPECT_EQ(Ease(GoEaseType::Step, 0.98f, 10, 10, 2), 10);
    EXPECT_EQ(Ease(GoEaseType::Step, 1, 10, 10, 2), 20);
    // With a duration of 0 the tween is at its end at once, 10 + 10, where dividing 0 by 0 would
    // give no number.
    EXPECT_EQ(Ease(GoEaseType::QuadIn, 0, 10, 10, 0), 20);
}

TEST(Easing, EveryCurveRunsFromStartToEndAndStaysFinite) {
    for (int type = 0; type < 33; ++type) {
        const auto ease = static_cast<EaseType>(type);
        EXPECT_NEAR(Ease(ease, 0, 1, 0), 0, 1e-3f) << type;
        EXPECT_NEAR(Ease(ease, 0, 1, 1), ease == EaseType::punch ? 0 : 1, 1e-3f) << type;
        for (float t = -0.5f; t <= 2; t += 0.01f) EXPECT_TRUE(std::isfinite(Ease(ease, 0, 1, t))) << type << " " << t;
    }
}

TEST(Noise, IsSmoothBoundedAndZeroAtWholeCoordinates) {
    float low = 0, high = 0, previous = PerlinNoise({0, 0.37f, -4.2f});
    for (float x = 0; x < 200; x += 0.01f) {
        const float value = PerlinNoise({x, 0.37f, -4.2f});
        EXPECT_LT(std::abs(value - previous), 0.05f);
        previous = value;
        low = std::min({low, value, PerlinNoise(x)});
        high = std::max({high, value, PerlinNoise(x)});
    }
    EXPECT_GE(low, -1);
    EXPECT_LE(high, 1);
    // Rules out noise that passes the bounds by being almost flat.
    EXPECT_GT(high - low, 1);
    EXPECT_EQ(PerlinNoise({3, -7, 12}), 0);
    EXPECT_EQ(PerlinNoise(-5), 0);
    EXPECT_NE(PerlinNoise({0.5f, 0.5f, 0.25f}), PerlinNoise({0.5f, 0.5f, 0.75f}));
    EXPECT_TRUE(std::isfinite(PerlinNoise({NAN, INFINITY, 1e30f})));
}
