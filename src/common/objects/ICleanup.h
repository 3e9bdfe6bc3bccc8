#pragma once

/// Something that its owner starts and stops: a timer, a step of a level script, a tween.
class ICleanup {
public:
    virtual ~ICleanup() = default;
    virtual void Cleanup() = 0;
    virtual void Active() = 0;
};
