#pragma once

#include "common/objects/Singleton.h"
#include "engine/device/Device.h"

namespace Engine {

/// The size of a pixel as a share of the screen, as last calculated.
class EngineValue : public Common::Singleton<EngineValue, base::ResetStage::Presentation> {
public:
    EngineValue() { Init(); }
    void Init() { CalculateScreenSize(); }
    void CalculateScreenSize() {
        screenWidthScale = 1 / static_cast<float>(engine::Screen::Get().width);
        screenHeightScale = 1 / static_cast<float>(engine::Screen::Get().height);
    }
    float ScreenWidthScale() const { return screenWidthScale; }
    float ScreenHeightScale() const { return screenHeightScale; }

private:
    float screenWidthScale = 0, screenHeightScale = 0;
};

} // namespace Engine
