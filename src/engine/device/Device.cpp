/*
 * Keeps the one Device and the one Screen in slots of the Base reset stage, and reads the heap's
 * figures from malloc.
 */
#include "engine/device/Device.h"

#include "base/Statics.h"

#include <malloc.h>

namespace engine {

Device& Device::Get() {
    static base::StaticSlot<Device, base::ResetStage::Base> slot;
    return slot.Get();
}

std::int64_t Device::UsedHeap() {
    const auto info = mallinfo2();
    // Blocks mapped on their own aren't counted in uordblks: 3 MB there and 1 MB mapped make 4 MB.
    return static_cast<std::int64_t>(info.uordblks + info.hblkhd);
}

std::int64_t Device::ReservedHeap() {
    const auto info = mallinfo2();
    return static_cast<std::int64_t>(info.arena + info.hblkhd);
}

Screen& Screen::Get() {
    static base::StaticSlot<Screen, base::ResetStage::Base> slot;
    return slot.Get();
}

void Screen::SetResolution(int newWidth, int newHeight, bool full) {
    width = newWidth;
    height = newHeight;
    fullScreen = full;
}

} // namespace engine
