// Stand-in: the settings and their effects wait for the managers that they act on.
#include "engine/core/Time.h"
#include "platform/SystemSetting.h"

void SystemSetting::RegisterSettings() {}
void SystemSetting::SetFrameRate(int frameRate) { engine::Time::SetTargetFrameRate(frameRate); }
void SystemSetting::ApplySceneCameraValue() {}
void SystemSetting::ApplyResolutionRate() {}
void SystemSetting::EnableFunction(bool) {}
void SystemSetting::OnMusicMute(bool) {}
void SystemSetting::OnSoundMute(bool) {}
void SystemSetting::StartPowerSavingMode(bool isOpen) { m_IsSavePower = isOpen; }
