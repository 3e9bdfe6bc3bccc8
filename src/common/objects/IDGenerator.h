#pragma once

#include <cstdint>
#include <limits>

namespace Common {

/// Hands out ids that are unique within one owner. 0 is never among them, nor is -1.
class IDGenerator {
public:
    /// Counts up from the lowest number.
    std::int32_t GeneratIntID() {
        intCurrent = intCurrent == -2 ? 1 : intCurrent + 1; // wraps
        if (intCurrent == Lowest) ++intCurrent;
        return intCurrent;
    }
    std::uint32_t GenerateUintID() {
        if (++uintCurrent == 0) ++uintCurrent;
        return uintCurrent;
    }
    /// The next id is 1.
    void ResetIntID() { intCurrent = 0; }
    void ResetUintID() { uintCurrent = 0; }

private:
    static constexpr std::int32_t Lowest = std::numeric_limits<std::int32_t>::min();
    std::uint32_t uintCurrent = 0;
    std::int32_t intCurrent = Lowest;
};

} // namespace Common
