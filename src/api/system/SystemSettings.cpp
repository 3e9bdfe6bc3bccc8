// The player's settings, and what scripts ask about the device.
#include "api/system/SystemGroups.h"
#include "app/boot/MainClient.h"
#include "platform/DeviceSettings.h"
#include "platform/SystemSetting.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/RelationTexts.h"
#include "script/binding/Module.h"

namespace LuaInterfaces {

namespace {

// Fetched at each use, so the functions registered below hold no reference to the settings
// themselves.
SystemSetting& Settings() { return SystemSetting::Instance(); }
DeviceSettings& Device() { return DeviceSettings::Instance(); }

// Ties a getter and a setter of SystemSetting to two script names. The member pointers are
// template arguments, so the lambdas capture nothing and each pair gets functions of its own. The
// type a script must pass to the writer is taken from what the getter returns, and the setter has
// to accept that type. Neither member may be overloaded, because the compiler could not tell which
// one is meant.
template<auto Get, auto Set>
void Setting(script::Module& facade, const char* reader, const char* writer) {
    using Value = std::invoke_result_t<decltype(Get), SystemSetting>;
    // The settings are read when the script calls, not when the function is registered. The lambda
    // returns by value, so a script gets a copy even where the getter returns a reference.
    facade.Function(reader, [] { return (Settings().*Get)(); });
    // A result of the setter is dropped; a script that wants to know what was stored has to call
    // the reader.
    facade.Function(writer, [](Value value) { (Settings().*Set)(value); });
}

// Writes both fields straight away, without a setter between. They change as a pair, so a script
// that wants to alter one has to pass the present value of the other as well.
void SetAvatarAmountLimit(int limit, int reduce) {
    Settings().AvatarAmountLimit = limit;
    Settings().AvatarAmountReduce = reduce;
}

// The first number is the cycle shadow and the second the real one; both are plain ints, so a
// swapped call would compile and run unnoticed.
void SetShadowResId(int cycle_id, int real_id) {
    Settings().CYCLE_SHADOW_ID = cycle_id;
    Settings().REAL_SHADOW_ID = real_id;
}

// Stores the two limits as given, minimum first, with no check of their order. It does not apply
// them: ApplySceneCameraValue is a separate call, which scripts reach as "ApplyCameraValue".
void SetCameraVerticalAngle(float min_angle, float max_angle) {
    Settings().CameraVerticalMinAngle = min_angle;
    Settings().CameraVerticalMaxAngle = max_angle;
}

} // namespace

// The texts are the names that scripts call, looked up while the game runs, so the compiler
// notices neither a misspelt one nor a renamed one. Renaming a member of SystemSetting is harmless
// to scripts as long as its text stays.
void RegisterSystemSettings(script::Module& facade) {
    using S = SystemSetting;
    Setting<&S::RenderQuality, &S::SetRenderQuality>(facade, "RenderQuality", "SetRenderQuality");
    Setting<&S::ViewType, &S::SetViewType>(facade, "ViewType", "SetViewType");
    // Readers follow no single pattern: some carry "Get", as here, and others are the bare name of
    // the setting. Copy the text from the line in question and don't derive it.
    Setting<&S::Enable3DCamera, &S::SetEnable3DCamera>(facade, "GetEnable3DCamera", "SetEnable3DCamera");
    Setting<&S::AvatarAmount, &S::SetAvatarAmount>(facade, "AvatarAmount", "SetAvatarAmount");
    Setting<&S::MaxFrameRate, &S::SetMaxFrameRate>(facade, "MaxFrameRate", "SetMaxFrameRate");
    Setting<&S::ShowOthersTitle, &S::SetShowOthersTitle>(facade, "ShowOthersTitle", "SetShowOthersTitle");
    Setting<&S::ShowOthersFashion, &S::SetShowOthersFashion>(facade, "ShowOthersFashion", "SetShowOthersFashion");
    Setting<&S::ShowOthersWing, &S::SetShowOthersWing>(facade, "ShowOthersWing", "SetShowOthersWing");
    Setting<&S::ShowOthersHalidom, &S::SetShowOthersHalidom>(facade, "ShowOthersHalidom", "SetShowOthersHalidom");
    Setting<&S::ShowOthersGuard, &S::SetShowOthersGuard>(facade, "ShowOthersGuard", "SetShowOthersGuard");
    Setting<&S::ShowOthersExpPet, &S::SetShowOthersExpPet>(facade, "ShowOthersExpPet", "SetShowOthersExpPet");
    Setting<&S::ShowOthersHalo, &S::SetShowOthersHalo>(facade, "ShowOthersHalo", "SetShowOthersHalo");
    Setting<&S::ShowOthersBaby, &S::SetShowOthersBaby>(facade, "ShowOthersBaby", "SetShowOthersBaby");
    Setting<&S::ShowOthersAttend, &S::SetShowOthersAttend>(facade, "ShowOthersAttend", "SetShowOthersAttend");
    Setting<&S::ShowOthersFootprint, &S::SetShowOthersFootprint>(facade, "ShowOthersFootprint",
                                                                 "SetShowOthersFootprint");
    Setting<&S::ShowOthersSkill, &S::SetShowOthersSkill>(facade, "ShowOthersSkill", "SetShowOthersSkill");
    Setting<&S::SoundVolume, &S::SetSoundVolume>(facade, "SoundVolume", "SetSoundVolume");
    Setting<&S::MusicVolume, &S::SetMusicVolume>(facade, "GetMusicVolume", "SetMusicVolume");
    Setting<&S::MuteMusic, &S::SetMuteMusic>(facade, "MuteMusic", "SetMuteMusic");
    Setting<&S::MuteSound, &S::SetMuteSound>(facade, "MuteSound", "SetMuteSound");
    Setting<&S::ShowPlayerDetail, &S::SetShowPlayerDetail>(facade, "GetShowPlayerDetail", "SetShowPlayerDetail");
    Setting<&S::EnableBloom, &S::SetEnableBloom>(facade, "GetEnableBloom", "SetEnableBloom");
    Setting<&S::ShowName, &S::SetShowName>(facade, "ShowName", "SetShowName");
    // The script names differ from the members on both sides: the reader gains "Set" and the
    // writer loses "Is".
    Setting<&S::IsDieActionDisabled, &S::SetIsDieActionDisabled>(facade, "IsSetDieActionDisabled",
                                                                 "SetDieActionDisabled");
    Setting<&S::ShowTitle, &S::SetShowTitle>(facade, "ShowTitle", "SetShowTitle");
    Setting<&S::EnableSystemMSG, &S::SetEnableSystemMSG>(facade, "EnableSystemMSG", "SetEnableSystemMSG");
    // Scripts know this setting without the "First" of its members.
    Setting<&S::AutoPlayerFirst, &S::SetAutoPlayerFirst>(facade, "GetAutoPlayer", "SetAutoPlayer");
    Setting<&S::PowerSavingMode, &S::SetPowerSavingMode>(facade, "GetPowerSavingMode", "SetPowerSavingMode");

    // What follows does not fit the pattern of a getter with its setter. "IsOpenRecharge" answers
    // false whatever the settings say. "SystemIsPause" tests the main client before asking it, so
    // it answers false while there is none instead of reading through a null pointer.
    // "SetNotTransDistance" assigns its field directly, like the helpers above.
    facade.Function("LowerRenderQuality", [] { Settings().LowerQuality(); })
        .Function("SetCloseLowerRenderQuality", [](bool is_val) { Settings().SetCloseLowerRenderQuality(is_val); })
        .Function("SetAvatarAmountLimit", &SetAvatarAmountLimit)
        .Function("StartPowerSavingMode", [](bool isOpen) { Settings().StartPowerSavingMode(isOpen); })
        .Function("SetShadowResId", &SetShadowResId)
        .Function("SetNotTransDistance", [](float distance) { Settings().NOT_TRANSF_DISTANCE = distance; })
        .Function("SetCameraVerticalAngle", &SetCameraVerticalAngle)
        .Function("ApplyCameraValue", [] { Settings().ApplySceneCameraValue(); })
        .Function("Show_Name", [] { return ""; })
        .Function("GetDeviceLevel", [] { return Device().DeviceLevel(); })
        .Function("SetDeviceLevel", [](DEVICE_LEVEL level) { Device().SetDeviceLevel(level); })
        .Function("IsiPhoneX", [] { return Device().IsiPhoneX(); })
        .Function("GetScreenOrientation", [] { return Device().CurrentScreenOrientation(); })
        .Function("GetDeviceUniqueID", &AssetsPath::GetDeviceUniqueID)
        .Function("IsOpenRecharge", [] { return false; })
        .Function("SystemIsPause", [] { return MainClient::Instance() && MainClient::Instance()->GetIsPause(); })
        .Function("RelationSetting", &RelationTexts::RelationSetting)
        .Function("GetRelation", &RelationTexts::GetRelation);
}

} // namespace LuaInterfaces
