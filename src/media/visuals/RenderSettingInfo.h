#pragma once

#include "engine/render/Lighting.h"

/// Remembers how the scene is lit, so that a map can change that for a while.
class RenderSettingInfo {
public:
    static void ResetAmbientColor() {
        auto& settings = engine::RenderSettings::Get();
        settings.ambientEquatorColor = settings.ambientGroundColor = settings.ambientSkyColor = {1, 1, 1, 1};
    }
    /// Makes the ambient colours white first.
    void SaveRenderSettings() {
        ResetAmbientColor();
        saved_ = engine::RenderSettings::Get();
    }
    /// Nothing happens when nothing was saved.
    void RevertRenderSettings() const {
        if (saved_) engine::RenderSettings::Get() = *saved_;
    }

private:
    std::optional<engine::RenderSettings> saved_;
};
