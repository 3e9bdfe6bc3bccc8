#pragma once

#include "common/objects/Singleton.h"

/// Stand-in: the player's settings. Each has its default; none are stored or applied yet.
class SystemSetting : public Common::Singleton<SystemSetting> {
public:
    static void Init() {}

    int RenderQuality = 2;                // 0 to 3
    bool CloseLowerRenderQuality = false; // nobody watches the frame rate

    /// While the player is away.
    void StartPowerSavingMode(bool isOpen) { m_IsSavePower = isOpen; }
    bool IsSavePower() const { return m_IsSavePower; }

private:
    bool m_IsSavePower = false;
};
