#pragma once

#include "world/motion/Turners.h"
#include "world/roles/RoleElement.h"

/// Turns a role smoothly about the vertical axis.
class RoleRotation final : public RoleElement {
public:
    /// The speed is the share of the remaining angle per second. A zero direction changes nothing.
    void StartRotate(base::Vec3 direction, float speed);
    void StopRotate() { enable = false; }
    /// Also when the turn is done.
    bool Enable() const { return enable; }

    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnBodyChanged() override;

private:
    SmoothRotateToward smoothRotate;
    bool enable = false;
};
