/*
 * Covers three helpers that share nothing but this place: the clearing of statics by stages,
 * random numbers that can be planned or seeded, and dates. Plans, seeds and reset callbacks are
 * global, so a test sets what it relies on.
 */
#include "base/Statics.h"

#include "base/Clock.h"
#include "base/Random.h"

#include <gtest/gtest.h>
#include <string>

using namespace base;

TEST(Statics, ClearsStageByStageLatestFirst) {
    std::string order;
    // The name is captured by value because the callback outlives this call; the text outlives
    // both.
    const auto add = [&](ResetStage stage, char name) { Statics::OnReset(stage, [&order, name] { order += name; }); };
    // Registered out of order on purpose: the stages run Scripts, World, Logic, Base, and within
    // World the later 'b' goes before 'c'.
    add(ResetStage::Base, 'e');
    add(ResetStage::World, 'c');
    add(ResetStage::World, 'b');
    Statics::OnReset(ResetStage::Scripts, [&] {
        order += 'a';
        add(ResetStage::Logic, 'd'); // came to life during the clearing
    });
    Statics::Reset();
    EXPECT_EQ(order, "abcde");
    Statics::Reset();
    EXPECT_EQ(order, "abcde") << "once each";
}

TEST(Random, KeepsItsRangesAndTakesPlans) {
    // One planned number from 0 to 1 drives one draw. For whole numbers from 3 up to 6 a 1 would
    // land on 6, so it is held at 5; between the floats 2 and -2, 0.5 lands on 0.
    Random::SetNext({0, 1, 0.5, 1});
    EXPECT_EQ(Random::Range(3, 6), 3);
    EXPECT_EQ(Random::Range(3, 6), 5) << "the upper end stays out";
    EXPECT_EQ(Random::Range(2.0f, -2.0f), 0);
    EXPECT_EQ(Random::Range(0.0f, 4.0f), 4) << "and here it counts";
    EXPECT_EQ(Random::Range(5, 5), 5);
    Random::Seed(7);
    const auto first = Random::Next();
    Random::Seed(7);
    EXPECT_EQ(Random::Next(), first);
    for (int i = 0; i < 1000; ++i) EXPECT_LE(Random::InsideUnitCircle().Length(), 1.0001f);
}

TEST(DateTime, PrintsAndCounts) {
    const DateTime time{2015, 3, 8, 0, 5, 9, 70};
    // "hh" counts twelve hours and prints hour 0 as 12, where "HH" gives 00. "f" cuts 70 ms to
    // whole tenths, 0.
    const struct {
        const char* pattern;
        const char* text;
    } cases[] = {{"yyyy-MM-dd HH:mm:ss", "2015-03-08 00:05:09"},
                 {"yyyymmddhhmmss", "20150508120509"}, // the minute where others write the month
                 {"yy/M/d H.f", "15/3/8 0.0"},
                 {"fff", "070"}};
    for (const auto& [pattern, text] : cases) EXPECT_EQ(time.Format(pattern), text);
    EXPECT_EQ(time.DayOfWeek(), 0);
    EXPECT_EQ(DateTime::FromUnixMilliseconds(time.ToUnixMilliseconds()), time);
    EXPECT_EQ((DateTime{1, 1, 1, 0, 0, 0, 0}).Ticks(), 0);
    // One millisecond before 1970 belongs to the previous year; dividing towards zero would miss
    // that.
    EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).year, 1969);
}
