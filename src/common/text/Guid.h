#pragma once

#include <string>

namespace Utility {

/// 32 hexadecimal digits by chance, in five groups.
std::string NewGuid();

} // namespace Utility
