#pragma once

#include "base/Statics.h"

#include <vector>

namespace engine {

/// The components of one kind that are enabled on active nodes, in the order in which they became so. They enter and
/// leave it in their own hooks.
template<class T>
std::vector<T*>& EnabledList() {
    static base::StaticSlot<std::vector<T*>, base::ResetStage::Engine> slot;
    return slot.Get();
}

} // namespace engine
