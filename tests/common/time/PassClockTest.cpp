/*
 * Checks the clock that turns a running time into the position within a repeated clip. Advance()
 * takes the absolute time, not a step, and reports the end of a pass through its first callback
 * before the second one announces the new pass. Things due near the end rely on that order,
 * because a frame seldom falls exactly on the end.
 */
#include "common/time/PassClock.h"

#include <array>
#include <gtest/gtest.h>

TEST(PassClockTest, WhatIsDueInAClipComesOnceInEachPassWhateverItsLength) {
    constexpr std::array Due{0.0f, 0.5f, 0.97f, 1.0f}; // as shares of the length
    for (const float length : {1.0f, 0.8f, 0.6f, 0.3f}) {
        for (const float frame : {1 / 20.0f, 1 / 30.0f, 1 / 60.0f}) {
            PassClock clock;
            clock.Start(length, true);
            std::array<bool, Due.size()> hasCome{};
            std::array<int, Due.size()> count{};
            // Counts each due point once until hasCome is cleared. As Advance() calls it at the
            // end of a pass, even the share 1.0 is met when frames jump over the end.
            const auto look = [&] {
                for (std::size_t i = 0; i < Due.size(); ++i)
                    if (!hasCome[i] && clock.Now() >= Due[i] * length) hasCome[i] = true, ++count[i];
            };
            // Time is multiplied out instead of summed, so rounding errors don't pile up. 20.5
            // lengths hold 21 starts and 20 ends, which gives the counts below.
            for (int i = 0; static_cast<float>(i) * frame < 20.5f * length; ++i) {
                const auto before = count;
                clock.Advance(static_cast<float>(i) * frame, look, [&] { hasCome = {}; });
                look();
                for (std::size_t due = 0; due < Due.size(); ++due)
                    EXPECT_LE(count[due], before[due] + 1) << length << " at " << frame;
            }
            EXPECT_EQ(count[0], 21) << length << " at " << frame;
            EXPECT_EQ(count[3], 20) << length << " at " << frame;
        }
    }
}

TEST(PassClockTest, WhoeverComesInALaterPassMissesTheOnesBefore) {
    PassClock clock;
    clock.Start(1, true);
    int finished = 0;
    // The first call lands in the sixth pass without reporting the five before it. 5.9 is in the
    // same pass, and 6.2 crosses one end and leaves 0.2.
    for (const float time : {5.3f, 5.9f, 6.2f})
        clock.Advance(
            time, [&] { ++finished; }, [] {});
    EXPECT_EQ(finished, 1);
    EXPECT_NEAR(clock.Now(), 0.2f, 1e-4f);
}

TEST(PassClockTest, TheEndOfAPassMayBeTheStartOfTheNext) {
    for (const bool isEndNextStart : {false, true}) {
        PassClock clock;
        clock.Start(2, true, isEndNextStart);
        std::vector<float> times, ends;
        for (const float time : {0.0f, 1.0f, 2.0f, 3.0f, 4.0f, 8.0f}) {
            clock.Advance(
                time, [&] { ends.push_back(clock.Now()); }, [] {});
            times.push_back(clock.Now());
        }
        // With a length of 2, time 2 reads as 0 if the end is the next start, and as 2 otherwise.
        EXPECT_EQ(times,
                  isEndNextStart ? (std::vector<float>{0, 1, 0, 1, 0, 0}) : (std::vector<float>{0, 1, 2, 1, 2, 2}));
        // The position reads 2 inside the callback. The jump from 4 to 8 reports one end, not two:
        // the ends come at 2, 4 and 8, or at 3 and 8 plus none at 4 if the end still belongs to
        // its pass.
        EXPECT_EQ(ends, std::vector<float>(isEndNextStart ? 3 : 2, 2));
    }
}
