#pragma once

namespace Utility {

/// Tests on masks of any kind: layers, cells of the map, flags of characters.
class VexaLayerExpand {
public:
    /// Whether the bit of that number, modulo 32, is set.
    static constexpr bool ContainsLayer(int layerM, int layerS) { return layerM >> (layerS & 31) & 1; }
    /// Whether every bit of the second mask is set in the first.
    static constexpr bool ContainsLayerCalculated(int layerM, int layerS) { return (layerS & ~layerM) == 0; }
};

} // namespace Utility
