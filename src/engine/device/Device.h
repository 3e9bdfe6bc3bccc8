#pragma once

#include <cstdint>
#include <string>

namespace engine {

/// The machine as the client describes it in reports and uses it to choose its quality. Set once at start, before any
/// other thread reads it; a test sets what it needs.
struct Device {
    std::string name = "device";
    std::string model = "headless";
    std::string operatingSystem = "Android OS 12";
    std::string graphicsName = "none";
    std::string processorType = "ARM64";
    int processorCount = 8;
    int processorMegahertz = 2000;
    int memoryMegabytes = 4096;

    static Device& Get();
    /// Bytes in use on the heap, and bytes that the heap holds from the system.
    static std::int64_t UsedHeap();
    static std::int64_t ReservedHeap();
};

struct Screen {
    int width = 1280;
    int height = 720;
    float dpi = 320; // 0 when the device does not tell
    /// 0 unknown, 1 portrait, 2 portrait upside down, 3 landscape left, 4 landscape right.
    int orientation = 3;
    /// Seconds until the screen goes dark; -1 never, -2 as the device is set.
    int sleepTimeout = -2;
    bool fullScreen = true;

    static Screen& Get();
    void SetResolution(int newWidth, int newHeight, bool full);
};

} // namespace engine
