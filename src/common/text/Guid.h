#pragma once

#include "base/Random.h"

#include <string>

namespace Utility {

/// 32 hexadecimal digits by chance, in five groups.
std::string NewGuid(std::uint64_t (*draw)() = &base::Random::Next);

} // namespace Utility
