/*
 * Checks ticks, server time, calendar conversions, a period timer and a byte search with a clock
 * that is moved by hand. Ticks are milliseconds and times are seconds; Reset sets the server's
 * time and its offset from UTC without disturbing the ticks. Time is shared state, so the tests
 * that read it make a ManualClock first.
 */
#include "logic/support/TimeAPI.h"

#include "base/Error.h"
#include "support/logic/ManualClock.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(TimeAPI, CountsTicksAndServerTimeApart) {
    ManualClock clock;
    EXPECT_EQ(TimeAPI::GetTick(), 0u);
    clock.Advance(700);
    TimeAPI::Init();
    EXPECT_EQ(TimeAPI::GetTick(), 700u);
    EXPECT_EQ(TimeAPI::GetTime(), 0u);
    EXPECT_EQ(TimeAPI::GetUTCOffset(), 28800);
    TimeAPI::Reset(1000, 3600);
    // Server time becomes 1000 + 1500 / 1000 = 1001 in whole seconds, while the tick runs on: 700
    // + 1500 = 2200.
    clock.Advance(1500);
    EXPECT_EQ(TimeAPI::GetTime(), 1001u);
    EXPECT_EQ(TimeAPI::GetUTCOffset(), 3600);
    EXPECT_EQ(TimeAPI::GetTick(), 2200u);
    EXPECT_EQ(TimeAPI::GetSysTick(), 2200u);
    EXPECT_EQ(TimeAPI::GetTickReset(), 1500u);
    EXPECT_EQ(TimeAPI::GetSysTime(), 1000u);
    TimeAPI::Reset(50, 0);
    // If Reset kept the 500 ms left over, they would make 1499 here and a time of 51.
    clock.Advance(999);
    EXPECT_EQ(TimeAPI::GetTime(), 50u) << "the half second before is forgotten";
    EXPECT_EQ(TimeAPI::GetSysTickReset(), 999u);
}

TEST(TimeAPI, ReadsZeroBeforeItsSetUp) {
    ManualClock clock;
    base::Statics::Reset();
    base::Clock::SetManual(5000, 0);
    clock.Advance(700);
    EXPECT_EQ(TimeAPI::GetTick(), 0u);
    EXPECT_EQ(TimeAPI::GetUTCOffset(), 0);
    // Ticks count from here: the 700 before are left out, so 30 later the tick reads 30.
    TimeAPI::Init();
    clock.Advance(30);
    EXPECT_EQ(TimeAPI::GetTick(), 30u);
    EXPECT_EQ(TimeAPI::GetTickReset(), 0u);
}

TEST(TimeAPI, ConvertsBetweenServerTimes) {
    ManualClock clock;
    EXPECT_EQ(TimeAPI::UTCToLocal(5), 28805u);
    EXPECT_EQ(TimeAPI::LocalToUTC(28801), 1u);
    EXPECT_EQ(TimeAPI::LocalToUTC(28800), 0u);
    EXPECT_EQ(TimeAPI::LocalToUTC(100), 0u);

    constexpr std::uint32_t day = 86400;
    EXPECT_EQ(TimeAPI::GetDaily(day - 1, 0), 0u);
    EXPECT_EQ(TimeAPI::GetDaily(day, 0), 1u);
    EXPECT_EQ(TimeAPI::GetDailyTime(day + 100, 3600), day + 3600);
    // Day 0 is Thursday, 1 January 1970, so day 2 is a Saturday. Weeks change on Sunday at 0:00,
    // and an offset of one day moves that to Monday.
    const std::uint32_t saturday = 2 * day, sunday = 3 * day, monday = 4 * day;
    EXPECT_EQ(TimeAPI::GetWeek(saturday, 0), 0u);
    EXPECT_EQ(TimeAPI::GetWeek(sunday, 0), 1u);
    EXPECT_EQ(TimeAPI::GetWeek(sunday, day), 0u);
    EXPECT_EQ(TimeAPI::GetWeek(monday, day), 1u);
}

TEST(TimeAPI, ReadsDatesInTheZoneOfTheDevice) {
    {
        ManualClock clock;
        EXPECT_EQ(TimeAPI::GetSecondsByTime(1970, 1, 1, 0, 0, 0), 28800u);
        EXPECT_EQ(TimeAPI::GetDateTimeBySeconds(951782400.5), (base::DateTime{2000, 2, 29, 0, 0, 0, 500}));
        EXPECT_THROW(TimeAPI::GetSecondsByTime(2023, 2, 29, 0, 0, 0), base::ArgumentError);
        EXPECT_THROW(TimeAPI::GetSecondsByTime(0, 1, 1, 0, 0, 0), base::ArgumentError);
        EXPECT_EQ(TimeAPI::GetDateTimeBySeconds(253402300799), (base::DateTime{9999, 12, 31, 23, 59, 59}));
        for (const double seconds : {253402300800.0, -1e18, std::nan("")})
            EXPECT_THROW(TimeAPI::GetDateTimeBySeconds(seconds), base::ArgumentError) << seconds;
    }
    // Two hours east, 2:00 on 2 January is second 86400 in UTC, to which the server's 28800 are
    // added.
    ManualClock east(2 * 3600);
    EXPECT_EQ(TimeAPI::GetSecondsByTime(1970, 1, 2, 2, 0, 0), 86400u + 28800u);
}

TEST(TickTimer, TimesOutFromItsStart) {
    ManualClock clock;
    clock.Advance(1000);
    TickTimer timer;
    EXPECT_FALSE(timer.IsTimeout(5999, 5000, true));
    // The start is the clock's 1000, not the 5999 of the first test, so 5010 have passed. The
    // timer restarts at 6010, and 11000 is only 4990 later.
    EXPECT_TRUE(timer.IsTimeout(6010, 5000, true));
    EXPECT_FALSE(timer.IsTimeout(11000, 5000, true)) << "the next period counts from the test, not from the deadline";
    EXPECT_FALSE(timer.IsTimeout(500, 0, false));
    timer.CleanUp();
    EXPECT_FALSE(timer.IsStart());
    EXPECT_FALSE(timer.IsTimeout(0xFFFFFFFF, 0, false));
}

TEST(ByteHelper, FindsAPatternFromAPosition) {
    const std::vector<std::uint8_t> bytes{1, '$', '$', 2, 3, 4, 5, '$', '$', '$'}, marker{'$', '$', '$'};
    EXPECT_EQ(ByteHelper::GetIndexOf(bytes, 0, marker), 7);
    // From 8 only two marks are left, too few for a match, just like the pair at 1 and 2.
    EXPECT_EQ(ByteHelper::GetIndexOf(bytes, 8, marker), -1);
    EXPECT_EQ(ByteHelper::GetIndexOf(bytes, 0, {}), -1);
    EXPECT_EQ(ByteHelper::GetIndexOf({}, 0, marker), -1);
}
