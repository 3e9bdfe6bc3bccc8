/*
 * Stores the new count and force, then calls back if IsEnable flipped.
 */
#include "common/objects/Switcher.h"

namespace Common {

void Switcher::Set(int count, bool force) {
    const bool wasOn = IsEnable();
    disable = count;
    isForced = force;
    if (IsEnable() != wasOn) switchFunc(!wasOn);
}

} // namespace Common
