/*
 * Serves steady time, wall time and zone offset from the system, or from shared atomics once
 * SetManual has switched the clock over. DateTime turns Unix milliseconds into calendar fields and
 * back by counting days from 1970-01-01, and builds text, weekday and ticks from those fields.
 * Only LocalNow reads the clock; the other conversions depend on their input alone.
 */
#include "base/Clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>

namespace base {

namespace {
std::atomic<bool> manual{false};
std::atomic<std::int64_t> manualSteady{0};
std::atomic<std::int64_t> manualUtc{0};
std::atomic<int> manualZone{0};

// Days since 1970-01-01 of a date in the proleptic Gregorian calendar, and back.
std::int64_t DaysFromCivil(std::int64_t year, int month, int day) {
    return std::chrono::sys_days(std::chrono::year(static_cast<int>(year)) / month / day).time_since_epoch().count();
}

/// The steady clock of the standard library stands still while the device sleeps.
std::chrono::nanoseconds SinceBoot() {
    std::timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return std::chrono::seconds(now.tv_sec) + std::chrono::nanoseconds(now.tv_nsec);
}
} // namespace

std::int64_t Clock::SteadyMilliseconds() {
    if (manual) return manualSteady;
    return std::chrono::duration_cast<std::chrono::milliseconds>(SinceBoot()).count();
}

double Clock::SteadySeconds() {
    if (manual) return static_cast<double>(manualSteady) / 1000;
    return std::chrono::duration<double>(SinceBoot()).count();
}

std::int64_t Clock::UtcMilliseconds() {
    if (manual) return manualUtc;
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int Clock::ZoneOffsetSeconds(std::int64_t utcMilliseconds) {
    if (manual) return manualZone;
    const std::time_t seconds = utcMilliseconds / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    return static_cast<int>(local.tm_gmtoff);
}

void Clock::SetManual(std::int64_t steadyMilliseconds, std::int64_t utcMilliseconds, int zoneOffsetSeconds) {
    manualSteady = steadyMilliseconds;
    manualUtc = utcMilliseconds;
    manualZone = zoneOffsetSeconds;
    // Set last, so that a thread which sees the switch also sees the three values stored before
    // it.
    manual = true;
}

// Moves both clocks by the same amount and leaves the zone offset alone. The sums show only in
// manual mode, and the next SetManual overwrites them.
void Clock::Advance(std::int64_t milliseconds) {
    manualSteady += milliseconds;
    manualUtc += milliseconds;
}

void Clock::SetAutomatic() { manual = false; }
bool Clock::IsManual() { return manual; }

DateTime DateTime::FromUnixMilliseconds(std::int64_t milliseconds) {
    using namespace std::chrono;
    const sys_time<std::chrono::milliseconds> moment{std::chrono::milliseconds(milliseconds)};
    // Rounds towards the past, which keeps the time of day positive before 1970: -1 becomes
    // 1969-12-31 23:59:59.999.
    const auto day = floor<days>(moment);
    const year_month_day date(day);
    const hh_mm_ss time(moment - day);
    return {static_cast<int>(date.year()),
            static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day())),
            static_cast<int>(time.hours().count()),
            static_cast<int>(time.minutes().count()),
            static_cast<int>(time.seconds().count()),
            static_cast<int>(time.subseconds().count())};
}

DateTime DateTime::LocalNow() {
    const std::int64_t now = Clock::UtcMilliseconds();
    // The offset is added before the split, so the fields hold local time; ToUnixMilliseconds on
    // them gives a count shifted by that offset, not UTC.
    return FromUnixMilliseconds(now + Clock::ZoneOffsetSeconds(now) * 1000LL);
}

std::int64_t DateTime::ToUnixMilliseconds() const {
    const std::int64_t seconds = DaysFromCivil(year, month, day) * 86400 + hour * 3600LL + minute * 60LL + second;
    return seconds * 1000 + millisecond;
}

int DateTime::DayOfWeek() const {
    const std::int64_t days = DaysFromCivil(year, month, day);
    // Day 0 was a Thursday, hence the 4. The second step lifts negative remainders: day -5 gives
    // -1, then 6, a Saturday.
    return static_cast<int>(((days + 4) % 7 + 7) % 7);
}

std::string DateTime::Format(std::string_view pattern) const {
    std::string text;
    for (std::size_t i = 0; i < pattern.size();) {
        const char letter = pattern[i];
        // A run of one letter is one field. At the end of the pattern the search returns npos,
        // which min cuts to the length.
        const std::size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
        const std::size_t width = end - i;
        std::string digits;
        switch (letter) {
        case 'y':
            // One or two letters keep the last two digits: 2005 gives 5, which the padding below
            // turns into 05 for "yy".
            digits = std::to_string(width < 3 ? year % 100 : year);
            break;
        case 'M':
            digits = std::to_string(month);
            break;
        case 'd':
            digits = std::to_string(day);
            break;
        case 'H':
            digits = std::to_string(hour);
            break;
        case 'h':
            // Maps 0 to 12, 12 to 12 and 13 to 1.
            digits = std::to_string((hour + 11) % 12 + 1);
            break;
        case 'm':
            digits = std::to_string(minute);
            break;
        case 's':
            digits = std::to_string(second);
            break;
        case 'f':
            // Adding 1000 keeps leading zeros: 7 becomes 1007, then "007". The resize cuts without
            // rounding or appends zeros, so "ff" gives "00".
            digits = std::to_string(1000 + millisecond).substr(1);
            digits.resize(width, '0');
            break;
        default:
            text.append(width, letter);
        }
        // Literal characters leave digits empty and must get no zeros. Numbers wider than their
        // field stay whole.
        if (!digits.empty() && digits.size() < width) text.append(width - digits.size(), '0');
        text += digits;
        i = end;
    }
    return text;
}

std::int64_t DateTime::Ticks() const {
    constexpr std::int64_t unixEpochTicks = 621355968000000000;
    // A millisecond has 10000 steps of 100 nanoseconds.
    return unixEpochTicks + ToUnixMilliseconds() * 10000;
}

} // namespace base
