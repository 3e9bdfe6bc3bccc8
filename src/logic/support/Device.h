#pragma once

#include "base/Math.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace ClientLogic {

/// What the logic side needs of the device. The shell sets it once at start, before anything else logs; from then on
/// any thread may ask.
class Device {
public:
    virtual ~Device() = default;

    virtual std::string DeviceName() const { return {}; }
    virtual std::string DeviceModel() const { return {}; }
    virtual std::string OperatingSystem() const { return {}; }
    virtual std::string GraphicsDeviceName() const { return {}; }

    using Form = std::vector<std::pair<std::string, std::string>>;
    /// Starts an HTTP form post and returns at once. The answer is not read, and a failure must not be logged: the log
    /// itself goes this way.
    virtual void PostForm(const std::string& /*url*/, const Form& /*fields*/) {}

    // The developer's view of a running client.
    struct Line {
        base::Vec3 start, end;
        base::Color colour{1, 1, 1, 1};
        float duration = 0; // seconds; 0 shows it for one frame
        bool depthTest = true;
    };
    virtual void DrawLine(const Line& /*line*/) {}
    /// Pauses the engine.
    virtual void Break() {}
    /// Stops in the debugger.
    virtual void DebugBreak() {}
    virtual void ClearDeveloperConsole() {}
    bool isDebugBuild = false;
    bool developerConsoleVisible = false;

    static const std::shared_ptr<Device>& Get();
    static void Set(std::shared_ptr<Device> device);
};

} // namespace ClientLogic
