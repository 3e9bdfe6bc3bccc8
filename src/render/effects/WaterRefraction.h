#pragma once

#include "engine/core/Component.h"

/// Lets the shader of a water show what lies below it. All waters share one copy of the screen, which the main camera
/// takes after the opaque things.
class WaterRefraction final : public engine::Component {
public:
    WaterRefraction() { Wants(EachRender); }

    /// The quality setting's switch.
    static void EnableWaterRefraction(bool enable);
    static bool IsEnabled();

private:
    void OnAdded() override;
    void OnWillRender() override;
    void OnDestroyed() override;
};
