#include "base/Clock.h"

#include <ctime>
#include <sys/syscall.h>
#include <unistd.h>

namespace {
std::time_t slept = 0; // seconds
}

/// Stands in for the device's clocks after a sleep, which only the one since the boot has counted.
extern "C" int clock_gettime(clockid_t clock, std::timespec* time) noexcept {
    const auto result = static_cast<int>(syscall(SYS_clock_gettime, clock, time));
    if (clock == CLOCK_BOOTTIME) time->tv_sec += slept;
    return result;
}

TEST(Clock, GoesOnWhileTheDeviceSleeps) {
    const std::int64_t before = base::Clock::SteadyMilliseconds();
    const double secondsBefore = base::Clock::SteadySeconds();
    slept = 120;
    EXPECT_GE(base::Clock::SteadyMilliseconds() - before, 120'000);
    EXPECT_GE(base::Clock::SteadySeconds() - secondsBefore, 120);
    slept = 0;
}
