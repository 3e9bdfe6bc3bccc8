#pragma once

#include "base/Tracked.h"
#include "engine/core/Routine.h"

#include <array>
#include <string>

namespace Assets::Scripts::Utility {

/// Asks a public time service, whose page has lines like "year=2024;" after a first one.
class Clock : public base::Tracked {
public:
    /// Starts GetTime.
    void Get();
    engine::Routine GetTime();
    /// Keeps the numbers of all lines but the first. Throws at a line of another form and at an eighth number; what was
    /// read before stays.
    void Parse(const std::string& response);

    std::array<int, 7> netTime{};
    std::string timeURL = "http://time.example.com/time.asp";
};

} // namespace Assets::Scripts::Utility
