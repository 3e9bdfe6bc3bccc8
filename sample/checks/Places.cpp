#include "sample/checks/Places.h"

#include "base/Format.h"

namespace sample {

void Places::Check(Mistakes& mistakes) const {
    for (const auto& [file, what, map, x, z] : uses_) {
        const auto ground = grounds_.find(map);
        if (ground != grounds_.end() && !ground->second.IsOpen(x, z))
            mistakes.Add(file, base::Format("{0}: in map {1}, ({2}, {3}) lies in a wall", what, map, x, z));
    }
}

} // namespace sample
