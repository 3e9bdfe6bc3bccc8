#include "logic/support/TimeAPI.h"

#include "base/Error.h"
#include "base/Numbers.h"
#include "base/Statics.h"

#include <chrono>
#include <optional>

namespace ClientLogic {

namespace {

constexpr std::int32_t DefaultUTCOffset = 8 * 3600;

/// Steady milliseconds since its start, of which it tells the low 32 bits; 0 while it stands.
class Stopwatch {
public:
    void Start() { since_ = base::Clock::SteadyMilliseconds(); }
    bool IsRunning() const { return since_.has_value(); }
    std::uint32_t Elapsed() const {
        return since_ ? static_cast<std::uint32_t>(base::Clock::SteadyMilliseconds() - *since_) : 0;
    }

private:
    std::optional<std::int64_t> since_;
};

struct ClockState {
    BaseDef def;
    Stopwatch watch;      // of the tick: never restarted
    Stopwatch watchReset; // of the server time
};
ClockState clocks;

} // namespace

const BaseDef& TimeAPI::GetBaseDef() { return clocks.def; }

void TimeAPI::Init() {
    if (clocks.watch.IsRunning()) return;
    base::Statics::OnReset(base::ResetStage::Base, [] { clocks = {}; });
    clocks.watch.Start();
    clocks.def = {.LocalUTCOffset = DefaultUTCOffset, .StartTick = GetSysTick(), .StartTickReset = GetSysTickReset()};
}

std::uint32_t TimeAPI::GetSysTick() { return clocks.watch.Elapsed(); }
std::uint32_t TimeAPI::GetTick() { return GetSysTick() - clocks.def.StartTick; }
std::uint32_t TimeAPI::GetSysTickReset() { return clocks.watchReset.Elapsed(); }
std::uint32_t TimeAPI::GetTickReset() { return GetSysTickReset() - clocks.def.StartTickReset; }

std::uint32_t TimeAPI::GetSysTime() { return clocks.def.StartTime; }
std::uint32_t TimeAPI::GetTime() { return GetSysTime() + GetTickReset() / 1000; }
std::int32_t TimeAPI::GetUTCOffset() { return clocks.def.LocalUTCOffset; }

bool TimeAPI::Reset(std::uint32_t newServerTime, std::int32_t utcOffset) {
    Init(); // a later set-up would forget the server time
    clocks.watchReset.Start();
    clocks.def.StartTime = newServerTime;
    clocks.def.LocalUTCOffset = utcOffset;
    return true;
}

std::uint32_t TimeAPI::UTCToLocal(std::uint32_t utcTime) {
    return utcTime + static_cast<std::uint32_t>(GetUTCOffset());
}

std::uint32_t TimeAPI::LocalToUTC(std::uint32_t localTime) {
    if (GetUTCOffset() >= static_cast<std::int32_t>(localTime)) return 0;
    return localTime - static_cast<std::uint32_t>(GetUTCOffset());
}

std::uint32_t TimeAPI::GetSecondsByTime(int year, int month, int day, int hour, int minute, int second) {
    const auto within = [](int value, int end) { return value >= 0 && value < end; };
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    if (year < 1 || year > 9999 || !within(month, 13) || !within(day, 32) || !date.ok() || !within(hour, 24) ||
        !within(minute, 60) || !within(second, 60))
        throw base::ArgumentError("no such date");

    const std::int64_t local = base::DateTime{year, month, day, hour, minute, second}.ToUnixMilliseconds();
    // The zone's rules are asked by UTC moment: the first answer leads to the moment that gives the right one.
    const auto toUtc = [local](std::int64_t moment) { return local - base::Clock::ZoneOffsetSeconds(moment) * 1000LL; };
    return UTCToLocal(static_cast<std::uint32_t>(toUtc(toUtc(local)) / 1000));
}

base::DateTime TimeAPI::GetDateTimeBySeconds(double seconds) {
    constexpr double year1 = -62'135'596'800'000, year10000 = 253'402'300'800'000;
    const double milliseconds = std::round(seconds * 1000);
    if (!(milliseconds >= year1 && milliseconds < year10000)) throw base::ArgumentError("no such date");
    return base::DateTime::FromUnixMilliseconds(base::ToInt64(milliseconds));
}

bool TickTimer::IsTimeout(std::uint32_t nowTick, std::uint32_t diff, bool autoReset) {
    if (!IsStart() || nowTick < m_Tick || nowTick - m_Tick < diff) return false;
    if (autoReset) m_Tick = nowTick;
    return true;
}

int ByteHelper::GetIndexOf(std::span<const std::uint8_t> bytes, int offset, std::span<const std::uint8_t> pattern) {
    if (pattern.empty() || offset < 0 || static_cast<std::size_t>(offset) >= bytes.size()) return -1;
    const auto found = std::search(bytes.begin() + offset, bytes.end(), pattern.begin(), pattern.end());
    return found == bytes.end() ? -1 : static_cast<int>(found - bytes.begin());
}

} // namespace ClientLogic
