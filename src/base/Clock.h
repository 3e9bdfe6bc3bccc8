#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace base {

/// The two clocks of the machine, both of which a test can take over.
class Clock {
public:
    /// Steady milliseconds, unaffected by the wall clock. They go on while the device sleeps.
    static std::int64_t SteadyMilliseconds();
    static double SteadySeconds();
    /// Wall clock: milliseconds since 1970-01-01 UTC.
    static std::int64_t UtcMilliseconds();
    /// What the device's zone adds to UTC at that moment, in seconds.
    static int ZoneOffsetSeconds(std::int64_t utcMilliseconds);

    /// From here on both clocks stand still and move by Advance only.
    static void SetManual(std::int64_t steadyMilliseconds, std::int64_t utcMilliseconds, int zoneOffsetSeconds = 0);
    static void Advance(std::int64_t milliseconds);
    static void SetAutomatic();
    static bool IsManual();
};

/// Calendar fields without a zone.
struct DateTime {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;

    static DateTime FromUnixMilliseconds(std::int64_t milliseconds);
    static DateTime LocalNow();
    std::int64_t ToUnixMilliseconds() const;
    int DayOfWeek() const; // 0 = Sunday
    /// By a pattern of y (year), M (month), d (day), H and h (hour of 24 and of 12), m (minute), s (second) and
    /// f (fraction), each as often as it has digits: "yyyy-MM-dd HH:mm:ss". Other characters stand for themselves.
    std::string Format(std::string_view pattern) const;
    /// 100-nanosecond steps since year 1.
    std::int64_t Ticks() const;
    friend bool operator==(const DateTime&, const DateTime&) = default;
};

} // namespace base
