#pragma once

#include <cstdint>

namespace ClientLogic {

/// A turned rectangle on the ground and its bounds. It travels as it lies in memory; in a CArray the
/// area that is all zero marks a free slot.
struct DynamicArea {
    float CenterX = 0, CenterZ = 0;
    float Radian = 0;
    float Width = 0, Length = 0;
    uint32_t BoundMinX = 0, BoundMinZ = 0, BoundMaxX = 0, BoundMaxZ = 0;

    friend bool operator==(const DynamicArea&, const DynamicArea&) = default;
};
static_assert(sizeof(DynamicArea) == 36);

} // namespace ClientLogic
