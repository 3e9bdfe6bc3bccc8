#pragma once

#include "common/objects/Singleton.h"

namespace Engine {

/// How finely the scene is drawn: the player's setting times a factor of the moment, or a preset for a while.
class LodManager : public Common::Singleton<LodManager, base::ResetStage::Presentation> {
public:
    float CalculateLodValue() const { return m_GlobalLod * m_SettingLod; }
    void SettingLod(float value);
    void SetGlobalLod(float value);
    /// Back from a preset.
    void SetCurrentLodBias() const { SetBias(CalculateLodValue()); }

    void SetLowLodBias() const { SetBias(0.1f); }
    void SetMediumLodBias() const { SetBias(0.5f); }
    void SetHighLodBias() const { SetBias(1); }

private:
    static void SetBias(float bias);

    float m_GlobalLod = 1, m_SettingLod = 1;
};

} // namespace Engine
