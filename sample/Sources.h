#pragma once

#include "base/Files.h"

#include <map>

namespace sample {

/// The files below a folder of a world, by their paths in there; none without the folder. What editors and file
/// managers leave beside them doesn't count.
std::map<std::string, std::string> ReadSources(const base::Path& folder);

} // namespace sample
