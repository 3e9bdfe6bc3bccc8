#pragma once

/// Something that can end in two ways.
class ILifeObject {
public:
    virtual ~ILifeObject() = default;
    /// With its ending, which may take a while.
    virtual void Die() = 0;
    /// At once.
    virtual void Destroy() = 0;
};
