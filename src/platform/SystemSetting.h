#pragma once

#include "base/OrderedMap.h"
#include "common/objects/Singleton.h"
#include "logic/config/ConfigFwd.h"
#include "platform/SettingGeneral.h"
#include "resources/storage/GameConst.h"

#include <string_view>

// Plain numbers with names: tables and scripts give them as numbers, also ones that have no name.
struct RENDER_QUALITY {
    enum : int { LOW = 0, MEDIUM = 1, HIGH = 2, HIGHEST = 3 };
};
struct VIEW_TYPE {
    enum : int { FREE = 0, LOCK = 1 };
};

/// The settings that are read and written by the name in their key: `ShowName()` and `SetShowName(true)` for
/// "SysSet_ShowName". The two "Mute" switches are true while the sound is on.
#define SYSTEM_SETTING_PROPERTIES(X)                                                                                   \
    X(int, Int, ViewType)                                                                                              \
    X(int, Int, AvatarAmount)                                                                                          \
    X(int, Int, MaxFrameRate)                                                                                          \
    X(bool, Bool, ShowOthersTitle)                                                                                     \
    X(bool, Bool, ShowOthersFashion)                                                                                   \
    X(bool, Bool, ShowOthersWing)                                                                                      \
    X(bool, Bool, ShowOthersHalidom)                                                                                   \
    X(bool, Bool, ShowOthersGuard)                                                                                     \
    X(bool, Bool, ShowOthersExpPet)                                                                                    \
    X(bool, Bool, ShowOthersHalo)                                                                                      \
    X(bool, Bool, ShowOthersBaby)                                                                                      \
    X(bool, Bool, ShowOthersAttend)                                                                                    \
    X(bool, Bool, ShowOthersFootprint)                                                                                 \
    X(bool, Bool, ShowOthersSkill)                                                                                     \
    X(float, Float, SoundVolume)                                                                                       \
    X(float, Float, MusicVolume)                                                                                       \
    X(bool, Bool, MuteMusic)                                                                                           \
    X(bool, Bool, MuteSound)                                                                                           \
    X(bool, Bool, EnableBloom)                                                                                         \
    X(bool, Bool, ShowName)                                                                                            \
    X(bool, Bool, ShowTitle)                                                                                           \
    X(bool, Bool, EnableSystemMSG)                                                                                     \
    X(bool, Bool, IsDieActionDisabled)                                                                                 \
    X(bool, Bool, AutoPlayerFirst)                                                                                     \
    X(int, Int, AutoCurePecent)                                                                                        \
    X(bool, Bool, ShowPlayerDetail)                                                                                    \
    X(bool, Bool, PowerSavingMode)                                                                                     \
    X(bool, Bool, FilterSummonObj)

/// The player's settings, and those that follow from the chosen quality. A change acts at once and is kept in the
/// preferences where the setting is one to keep. Before `Init` reads give their fallback and writes do nothing.
class SystemSetting : public Common::Singleton<SystemSetting> {
public:
#define SYSTEM_SETTING_KEY(type, Kind, Name) static constexpr std::string_view SystemSetting_##Name = "SysSet_" #Name;
    SYSTEM_SETTING_PROPERTIES(SYSTEM_SETTING_KEY)
#undef SYSTEM_SETTING_KEY
    static constexpr std::string_view SystemSetting_Saved = "SysSet_Saved";
    static constexpr std::string_view SystemSetting_Quality = "SysSet_Quality";
    static constexpr std::string_view SystemSetting_ResolutionRate = "SysSet_ResolutionRate";
    static constexpr std::string_view ObjCsAvatarCapacityNum = "SysSet_ObjCSAcap";
    static constexpr std::string_view ObjCsMagicCapacityNum = "SysSet_ObjCSMcap";
    static constexpr std::string_view ObjCsStaticObjCapacityNum = "SysSet_ObjCSScap";
    static constexpr std::string_view CharGOCreatorCapacityNum = "SysSet_Charcap";
    static constexpr std::string_view OtherGOCreatorCapacityNum = "SysSet_Othercap";
    static constexpr std::string_view StaticGOCreatorCapacityNum = "SysSet_Staticcap";
    static constexpr std::string_view DefaultCreatorCapacityNum = "SysSet_Defacap";

    /// Reads the settings, gives a new player the first values, and applies each once.
    void Init();
    /// The table of the qualities may be among those that come late.
    void OnTablesLoaded();

    // By key. An unknown one gives the fallback and takes nothing.
    int GetInt(std::string_view name, int default_value) const;
    bool GetBool(std::string_view name, bool default_value) const;
    float GetFloat(std::string_view name, float default_value) const;
    void SetInt(std::string_view name, int new_val);
    void SetBool(std::string_view name, bool new_val);
    void SetFloat(std::string_view name, float new_val);
    /// Applies a setting again.
    void SettingDo(std::string_view name);
    void SaveAll();

#define SYSTEM_SETTING_PROPERTY(type, Kind, Name)                                                                      \
    type Name() const { return Get##Kind(SystemSetting_##Name, {}); }                                                  \
    void Set##Name(type value) { Set##Kind(SystemSetting_##Name, value); }
    SYSTEM_SETTING_PROPERTIES(SYSTEM_SETTING_PROPERTY)
#undef SYSTEM_SETTING_PROPERTY

    /// See RENDER_QUALITY; high before `Init`.
    int RenderQuality() const { return m_RenderQuality ? m_RenderQuality->GetInt() : RENDER_QUALITY::HIGH; }
    void SetRenderQuality(int quality) { SetInt(SystemSetting_Quality, quality); }
    void LowerQuality();
    bool Enable3DCamera() const { return ViewType() == VIEW_TYPE::FREE; }
    void SetEnable3DCamera(bool enable) { SetViewType(enable ? VIEW_TYPE::FREE : VIEW_TYPE::LOCK); }

    // What the quality has chosen.
    int CsAvatarCapacityNum() const { return GetInt(ObjCsAvatarCapacityNum, 0); }
    int CsMagicCapacityNum() const { return GetInt(ObjCsMagicCapacityNum, 0); }
    int CsStaticObjCapacityNum() const { return GetInt(ObjCsStaticObjCapacityNum, 0); }
    int CsCharGOCreatorCapacityNum() const { return GetInt(CharGOCreatorCapacityNum, 0); }
    int CsOtherGOCreatorCapacityNum() const { return GetInt(OtherGOCreatorCapacityNum, 0); }
    int CsStaticGOCreatorCapacityNum() const { return GetInt(StaticGOCreatorCapacityNum, 0); }
    int CsDefaultCreatorCapacityNum() const { return GetInt(DefaultCreatorCapacityNum, 0); }
    float ResolutionRate() const { return GetFloat(SystemSetting_ResolutionRate, 0); }
    /// By the level of the device.
    static float GetDefaultResolution();

    void SetFrameRate(int frameRate);
    void RecoverFrameRate() { SetFrameRate(m_CurrentFram); }
    /// Lets the free camera take the two angles below.
    void ApplySceneCameraValue();
    /// Gives the screen the stored share of its size.
    void ApplyResolutionRate();
    /// The details of monsters and the footsteps of the player.
    void EnableFunction(bool enable);
    // The channels get their volume, or silence; the stored switches stay.
    void OnMusicMute(bool is_open);
    void OnSoundMute(bool is_bool);

    /// Silent, dim and slow while the player is away. It starts only where the player allows it; else this ends it.
    void StartPowerSavingMode(bool isOpen);
    bool IsSavePower() const { return m_IsSavePower; }

    // Set by the scripts, and not kept.
    float CameraVerticalMaxAngle = 60, CameraVerticalMinAngle = -30;
    float NOT_TRANSF_DISTANCE = 0; // a quest that is nearer offers no transfer
    int CYCLE_SHADOW_ID = 0, REAL_SHADOW_ID = 0;
    int AvatarAmountLimit = 0, AvatarAmountReduce = 0; // floor and reduction of the number of players shown
    bool IsOpenCreateAllPlayer = false;                // however many are near
    bool CloseLowerRenderQuality = false;              // nobody watches the frame rate
    void SetCloseLowerRenderQuality(bool is_val) { CloseLowerRenderQuality = is_val; }

private:
    static int DeviceLevel();
    void CheckFirstSetting();
    void RegisterSettings();
    void LoadSetting();
    void OnQualityChange(int current);
    void OnQualitySetting(const ClientLogic::RowPtr& data);

    base::OrderedMap<std::string, SettingGeneral> m_SettingList;
    void CheckQuality();

    const SettingGeneral* m_RenderQuality = nullptr;
    bool m_HasQualities = false;                  // the table is there
    int m_CurrentFram = GameConst::GameFrameRate; // until a quality has another
    bool m_IsSavePower = false;
};
