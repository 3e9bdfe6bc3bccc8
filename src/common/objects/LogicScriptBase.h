#pragma once

namespace Common {

/// Base of the scripts that their owner sets up, ticks and releases: path finders, the camera, avatar parts, weather.
class LogicScriptBase {
public:
    virtual ~LogicScriptBase() = default;
    virtual void Init() = 0;
    virtual void Tick(float delta) = 0;
    virtual void Release() = 0;
    virtual void TmpCleanUp() {}
};

} // namespace Common
