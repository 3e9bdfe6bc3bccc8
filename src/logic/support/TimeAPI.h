#pragma once

#include "base/Clock.h"

#include <cstdint>
#include <span>

namespace ClientLogic {

/// What the process clock counts from.
struct BaseDef {
    std::int32_t LocalUTCOffset = 0;  // seconds that the server's local time is ahead of UTC
    std::uint32_t StartTick = 0;      // what GetSysTick read at the set-up
    std::uint32_t StartTickReset = 0; // and what GetSysTickReset did
    std::uint32_t StartTime = 0;      // the server time as it was last announced
    std::int32_t TimeOffset = 0;      // only scripts look at it
};

/// The process clock: a steady millisecond tick that drives every beat, timer and time-out, and the server time in
/// whole seconds, as the game server last announced it and carried forward by the steady clock.
/// "Local" means the server's local time: UTC plus the offset that the server announced. Sums wrap at 32 bits.
class TimeAPI {
public:
    /// Where times in seconds count from.
    static constexpr base::DateTime m_BaseDateTime{1970, 1, 1};
    static const BaseDef& GetBaseDef();

    /// Starts the tick; until then every reading is 0. Later calls change nothing.
    static void Init();
    static std::uint32_t GetTick();
    /// Milliseconds since the server time was last set; 0 before.
    static std::uint32_t GetTickReset();
    // The two stopwatches behind these ticks.
    static std::uint32_t GetSysTick();
    static std::uint32_t GetSysTickReset();

    /// Seconds since 1970; 0 until the server has announced its time.
    static std::uint32_t GetTime();
    /// The server time as it was last announced.
    static std::uint32_t GetSysTime();
    static std::int32_t GetUTCOffset();
    static bool Reset(std::uint32_t newServerTime, std::int32_t utcOffset);

    static std::uint32_t UTCToLocal(std::uint32_t utcTime);
    static std::uint32_t LocalToUTC(std::uint32_t localTime);

    /// Days since 1970 of a time shifted back by `offset` seconds.
    static std::uint32_t GetDaily(std::uint32_t time, std::uint32_t offset) { return (time - offset) / 86400; }
    static std::uint32_t GetDaily(std::uint32_t offset) { return GetDaily(GetTime(), offset); }
    /// The start of the time's day plus `offset`.
    static std::uint32_t GetDailyTime(std::uint32_t time, std::uint32_t offset) { return time + offset - time % 86400; }
    /// Weeks begin on Sunday; with an offset of 86400 on Monday.
    static std::uint32_t GetWeek(std::uint32_t time, std::uint32_t offset) { return (GetDaily(time, offset) + 4) / 7; }
    static std::uint32_t GetWeek(std::uint32_t offset) { return GetWeek(GetTime(), offset); }

    /// Reads the date as the device's own local time and answers the server's local seconds. ArgumentError for a date
    /// that does not exist.
    static std::uint32_t GetSecondsByTime(int year, int month, int day, int hour, int minute, int second);
    /// To the nearest millisecond. ArgumentError outside the years 1 to 9999.
    static base::DateTime GetDateTimeBySeconds(double seconds);
};

/// A start tick with a time-out test. A new timer runs.
class TickTimer {
public:
    TickTimer() { Reset(); }
    void Reset() { m_Tick = TimeAPI::GetTick(); }
    void CleanUp() { m_Tick = Stopped; }
    bool IsStart() const { return m_Tick != Stopped; }
    /// With `autoReset` the next period counts from `nowTick`, not from the old deadline.
    bool IsTimeout(std::uint32_t nowTick, std::uint32_t diff, bool autoReset);

private:
    static constexpr std::uint32_t Stopped = 0xFFFFFFFF;
    std::uint32_t m_Tick;
};

class ByteHelper {
public:
    /// The first position at or after `offset` at which `pattern` occurs, or -1; also for an empty pattern.
    static int GetIndexOf(std::span<const std::uint8_t> bytes, int offset, std::span<const std::uint8_t> pattern);
};

} // namespace ClientLogic
