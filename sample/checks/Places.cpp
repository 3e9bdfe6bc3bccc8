/*
 * Compares the noted places with the ground of their maps, once both are complete.
 */
#include "sample/checks/Places.h"

#include "base/Format.h"

namespace sample {

void Places::Check(Mistakes& mistakes) const {
    // On ground 2 high, a height of 1.95 still passes and 1.8 is told, so small differences don't
    // matter.
    constexpr float Sunk = 0.1f;
    for (const auto& [file, what, map, x, z, height] : uses_) {
        const auto ground = grounds_.find(map);
        if (ground == grounds_.end()) continue;
        if (!ground->second.IsOpen(x, z))
            mistakes.Add(file, base::Format("{0}: in map {1}, ({2}, {3}) lies in a wall", what, map, x, z));
        else if (height && ground->second.HeightAt(x, z) > *height + Sunk)
            mistakes.Add(file,
                         base::Format("{0}: in map {1}, ({2}, {3}) lies in a hill at that height", what, map, x, z));
    }
}

} // namespace sample
