#pragma once

#include <cstdint>

/// An item that the client recommends to the player.
struct RecommendItem {
    std::uint64_t item_guid = 0;
    std::int32_t item_id = 0;
    std::int32_t item_type = 0;
};
