#pragma once

#include <cstdint>

/// In which order the client's parts get their calls within a frame, lower ones first. What the table leaves out has 0
/// and comes by age.
enum class FramePriority : std::int16_t {
    Timers = -40,
    TextEvents = -30,
    LocalWorld = -20,
    Default = 0,
};
