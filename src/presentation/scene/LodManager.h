#pragma once

#include "common/objects/Singleton.h"

namespace Engine {

/// Stand-in: how finely the scene is drawn: the player's setting times a factor of the moment.
class LodManager : public Common::Singleton<LodManager, base::ResetStage::Presentation> {
public:
    void SettingLod(float value);
    void SetGlobalLod(float value);
    void SetCurrentLodBias() const;
    void SetMediumLodBias() const;
    void SetLowLodBias() const;

private:
    float global = 1, setting = 1;
};

} // namespace Engine
