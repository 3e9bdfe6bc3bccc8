/*
 * Keeps two clocks: a millisecond tick counted from Init, and the server's time in seconds,
 * carried on by the steady clock since the last Reset. Both live in one file-wide state, which
 * goes back to its defaults at the base reset stage. Conversions between UTC and local time use
 * the offset in that state. A tick timer and a byte pattern search stand beside these and work
 * without it.
 */
#include "logic/net/TimeAPI.h"

#include "base/Error.h"
#include "base/Numbers.h"
#include "base/Statics.h"

#include <chrono>

namespace ClientLogic {

namespace {

constexpr std::int32_t DefaultUTCOffset = 8 * 3600;

struct ClockState {
    bool isInit = false;
    std::int64_t startTick = 0;        // steady clock when the tick began
    std::int64_t serverTimeSince = -1; // steady clock when the server time was set; -1 before
    std::uint32_t startTime = 0;
    std::int32_t utcOffset = DefaultUTCOffset;
};
ClockState state;

} // namespace

void TimeAPI::Init() {
    if (state.isInit) return;
    base::Statics::OnReset(base::ResetStage::Base, [] { state = {}; });
    state.isInit = true;
    state.startTick = base::Clock::SteadyMilliseconds();
}

std::uint32_t TimeAPI::GetTick() {
    return state.isInit ? static_cast<std::uint32_t>(base::Clock::SteadyMilliseconds() - state.startTick) : 0;
}

std::uint32_t TimeAPI::GetTime() {
    if (state.serverTimeSince < 0) return state.startTime;
    const auto elapsed = static_cast<std::uint32_t>(base::Clock::SteadyMilliseconds() - state.serverTimeSince);
    // Counts whole seconds only: 2999 ms after a Reset to 1000 the answer is 1002.
    return state.startTime + elapsed / 1000;
}

std::int32_t TimeAPI::GetUTCOffset() { return state.utcOffset; }

bool TimeAPI::Reset(std::uint32_t newServerTime, std::int32_t utcOffset) {
    // Starts the tick if need be; a tick that is already running goes on undisturbed.
    Init();
    state.serverTimeSince = base::Clock::SteadyMilliseconds();
    state.startTime = newServerTime;
    state.utcOffset = utcOffset;
    return true;
}

std::uint32_t TimeAPI::UTCToLocal(std::uint32_t utcTime) {
    // A negative offset works through unsigned wrapping: with -3600, 10000 becomes 6400.
    return utcTime + static_cast<std::uint32_t>(state.utcOffset);
}

std::uint32_t TimeAPI::LocalToUTC(std::uint32_t localTime) {
    // Keeps the subtraction from wrapping below zero: with an offset of 28800, 28000 gives 0 and
    // 30000 gives 1200.
    if (state.utcOffset >= static_cast<std::int32_t>(localTime)) return 0;
    return localTime - static_cast<std::uint32_t>(state.utcOffset);
}

std::uint32_t TimeAPI::GetSecondsByTime(int year, int month, int day, int hour, int minute, int second) {
    const auto within = [](int value, int end) { return value >= 0 && value < end; };
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    // The ranges are checked on the ints, because a chrono month or day can't hold a value like
    // 257 and might turn it into a valid one. ok() then refuses a month or day of 0 and dates such
    // as 30 February.
    if (!within(year, 10000) || !within(month, 13) || !within(day, 32) || !date.ok() || !within(hour, 24) ||
        !within(minute, 60) || !within(second, 60))
        throw base::ArgumentError("no such date");

    const std::int64_t local = base::DateTime{year, month, day, hour, minute, second}.ToUnixMilliseconds();
    // The zone's rules are asked by UTC moment: the first answer leads to the moment that gives the right one.
    const auto toUtc = [local](std::int64_t moment) { return local - base::Clock::ZoneOffsetSeconds(moment) * 1000LL; };
    // Say the zone goes from +1 to +2 hours at 01:00 UTC. For 01:30 local, the inner call asks at
    // 01:30 UTC, gets +2 and yields 23:30; the outer one asks at 23:30, gets +1 and yields the
    // right 00:30. The result is then shifted by the state's offset, not the zone's.
    return UTCToLocal(static_cast<std::uint32_t>(toUtc(toUtc(local)) / 1000));
}

base::DateTime TimeAPI::GetDateTimeBySeconds(double seconds) {
    // Rounding keeps a product that falls just short, such as 1000.9999, from losing a
    // millisecond.
    return base::DateTime::FromUnixMilliseconds(base::ToInt64(std::round(seconds * 1000)));
}

bool TickTimer::IsTimeout(std::uint32_t nowTick, std::uint32_t diff, bool autoReset) {
    // A tick before the start counts as not timed out; the unsigned difference would be huge.
    if (!IsStart() || nowTick < m_Tick || nowTick - m_Tick < diff) return false;
    // The next span starts at the moment of asking, not when the last one ran out: started at 1000
    // with a diff of 500 and asked at 1700, it is next due at 2200.
    if (autoReset) m_Tick = nowTick;
    return true;
}

int ByteHelper::GetIndexOf(std::span<const std::uint8_t> bytes, int offset, std::span<const std::uint8_t> pattern) {
    if (pattern.empty() || offset < 0 || static_cast<std::size_t>(offset) >= bytes.size()) return -1;
    const auto found = std::search(bytes.begin() + offset, bytes.end(), pattern.begin(), pattern.end());
    // The index counts from the start of bytes, not from offset: {2, 3} in {1, 2, 3, 2, 3} from
    // offset 2 is found at 3.
    return found == bytes.end() ? -1 : static_cast<int>(found - bytes.begin());
}

} // namespace ClientLogic
