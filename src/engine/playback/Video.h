#pragma once

#include "base/Math.h"

#include <string>
#include <vector>

namespace engine {

enum class VideoControls { Full = 0, Minimal = 1, CancelOnInput = 2, Hidden = 3 };
enum class VideoScaling { None = 0, AspectFit = 1, AspectFill = 2, Fill = 3 };

/// Full-screen video. Without a screen it ends at once; what was asked for is kept.
class Video {
public:
    struct Playback {
        std::string path;
        base::Color background;
        VideoControls controls;
        VideoScaling scaling;
    };
    static bool PlayFullScreen(std::string path, base::Color background, VideoControls controls, VideoScaling scaling);
    static std::vector<Playback>& Played();
};

} // namespace engine
