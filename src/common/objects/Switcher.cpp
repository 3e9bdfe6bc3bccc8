#include "common/objects/Switcher.h"

#include <algorithm>

namespace Common {

void Switcher::Enable(bool enable) {
    const bool wasOn = IsEnable();
    disable = std::max(0, enable ? disable - 1 : disable + 1);
    if (IsEnable() != wasOn) switchFunc(enable);
}

} // namespace Common
