/*
 * Brings the player's settings up at the start and gives access to them by name. Init fills the
 * list, writes the first values where the marker isn't the current one, checks the quality against
 * its table and then runs the handlers in the order of the list. Reads and writes go through
 * m_SettingList, so a change reaches its handler and the preferences inside SettingGeneral. When
 * the quality table comes after Init, OnTablesLoaded makes up for the check.
 */
#include "platform/SystemSetting.h"

#include "engine/device/Preferences.h"
#include "logic/config/LogicClientConfig.h"
#include "platform/DeviceSettings.h"
#include "script/host/UIEventManager.h"

namespace {
/// What "SysSet_Saved" holds once the player has the first values.
constexpr int CurrentMarker = 2;
} // namespace

int SystemSetting::DeviceLevel() { return static_cast<int>(DeviceSettings::Instance().DeviceLevel()); }

// Whether a quality is stored is asked first, as LoadSetting may store one. m_RenderQuality points
// into the list and so waits until the list is filled.
void SystemSetting::Init() {
    CheckFirstSetting();
    RegisterSettings();
    m_RenderQuality = m_SettingList.Find(SystemSetting_Quality);
    LoadSetting();
    CheckQuality();
    for (const auto& [name, setting] : m_SettingList) setting.Do();
}

void SystemSetting::CheckQuality() {
    m_HasQualities = ClientLogic::Config().GetTable("QualitySetting") != nullptr;
    // Such as one of an older version.
    if (m_HasQualities && !ClientLogic::Config().GetRow("QualitySetting", RenderQuality()))
        SetRenderQuality(DeviceLevel());
}

void SystemSetting::OnTablesLoaded() {
    if (m_HasQualities) return;
    CheckQuality();
    // During Init the quality's handler had no row to read, and SetInt passes over an unchanged
    // number, hence the explicit call.
    if (m_HasQualities) SettingDo(SystemSetting_Quality);
}

void SystemSetting::CheckFirstSetting() {
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_GAME_QUALITY_CHANGE, DeviceLevel(), true,
                                        engine::Preferences::Get().Has(SystemSetting_Quality));
}

void SystemSetting::LoadSetting() {
    // A new player has 1 here from RegisterSettings, not 2, so the values below are written once
    // and the next start returns at this line.
    if (GetInt(SystemSetting_Saved, 0) == CurrentMarker) return;
    SetInt(SystemSetting_Saved, CurrentMarker);
    SetRenderQuality(DeviceLevel());
    SetViewType(VIEW_TYPE::FREE);
    // Registered with 50, so for a new player 10 is a change and is applied and stored; a number
    // equal to the one already held is neither.
    SetAvatarAmount(10);
    SetMaxFrameRate(0);
    SetShowOthersTitle(true);
    SetShowOthersFashion(true);
    SetShowOthersWing(true);
    SetShowOthersHalidom(false);
    SetShowOthersGuard(false);
    SetShowOthersExpPet(true);
    SetShowOthersHalo(false);
    SetShowOthersBaby(false);
    SetShowOthersAttend(false);
    SetShowOthersFootprint(false);
    SetShowOthersSkill(false);
    SetSoundVolume(1);
    SetMusicVolume(1);
    SetMuteMusic(true);
    SetMuteSound(true);
    SetEnableBloom(false);
    SetShowName(true);
    SetShowTitle(true);
    SetEnableSystemMSG(true);
    SetAutoPlayerFirst(false);
    SetAutoCurePecent(60);
    SetPowerSavingMode(true);
    SetShowPlayerDetail(true);
}

int SystemSetting::GetInt(std::string_view name, int default_value) const {
    const SettingGeneral* setting = m_SettingList.Find(name);
    return setting ? setting->GetInt() : default_value;
}
bool SystemSetting::GetBool(std::string_view name, bool default_value) const {
    const SettingGeneral* setting = m_SettingList.Find(name);
    return setting ? setting->GetBool() : default_value;
}
float SystemSetting::GetFloat(std::string_view name, float default_value) const {
    const SettingGeneral* setting = m_SettingList.Find(name);
    return setting ? setting->GetFloat() : default_value;
}

void SystemSetting::SetInt(std::string_view name, int new_val) {
    if (SettingGeneral* setting = m_SettingList.Find(name)) setting->SetInt(new_val);
}
void SystemSetting::SetBool(std::string_view name, bool new_val) {
    if (SettingGeneral* setting = m_SettingList.Find(name)) setting->SetBool(new_val);
}
void SystemSetting::SetFloat(std::string_view name, float new_val) {
    if (SettingGeneral* setting = m_SettingList.Find(name)) setting->SetFloat(new_val);
}

void SystemSetting::SettingDo(std::string_view name) {
    if (const SettingGeneral* setting = m_SettingList.Find(name)) setting->Do();
}

// Also writes the numbers that no one has changed, which SetInt leaves out.
void SystemSetting::SaveAll() {
    for (const auto& [name, setting] : m_SettingList) setting.Save();
}

void SystemSetting::LowerQuality() {
    // The quality is a stored setting, so the lower one still holds at the next start.
    if (RenderQuality() > RENDER_QUALITY::LOW) SetRenderQuality(RenderQuality() - 1);
}

float SystemSetting::GetDefaultResolution() {
    switch (DeviceSettings::Instance().DeviceLevel()) {
    case DEVICE_LEVEL::Low:
        return 0.7f;
    case DEVICE_LEVEL::Medium:
        return 0.8f;
    case DEVICE_LEVEL::High:
        return 0.9f;
    default:
        return 1;
    }
}
