// Which settings there are, and what each of them does to the running client.
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/render/Lighting.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "platform/DeviceSettings.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/objects/LodManager.h"
#include "presentation/scene/KemoObj.h"
#include "presentation/scene/SceneCuller.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "render/effects/GrassController.h"
#include "render/effects/WaterRefraction.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/bundles/SceneNodeManager.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICamera.h"
#include "world/battle/ClientDamageManager.h"

#include <cmath>

using Client::CharacterManager;
using Engine::Characters::CsCharacterManager;
using Engine::Scene::CsScene;

namespace {

using Setting = const SettingGeneral&;
using Handler = SettingGeneral::Handler;
using S = SystemSetting;

// Those that only the quality writes.
constexpr std::string_view MonsterAmount = "SysSet_MonsterAmount", ParticleAmount = "SysSet_ParticleAmount",
                           MaxMemory = "SysSet_MaxMemory", ObjQuality = "SysSet_ObjQuality",
                           ObjEffectNum = "SysSet_ObjEffectNum", ObjSoundNum = "SysSet_ObjSoundNum",
                           CharShowTime = "SysSet_CharShowTime", LimitModelNum = "SysSet_LimitModelNum",
                           HurtEffectMask = "SysSet_HurtEffectMask", StartShake = "SysSet_StartShake",
                           QualityAmount = "SysSet_QualityAmount", Lod = "SysSet_Lod", CamFar = "SysSet_CamFar",
                           QualityDist = "SysSet_QualityDist";

/// How much of a kind the scene keeps for another use.
struct Capacity {
    std::string_view key;
    // Column of the "QualitySetting" row from which the number comes.
    const char* column;
    // The setting's handler calls this on the current scene with the new number.
    void (CsScene::*set)(int);
};
// Read in two places: RegisterSettings makes a setting of each entry, and OnQualityChange fills it
// from its column. Both loop over the table, so neither needs a change for a new entry.
constexpr Capacity Capacities[]{
    {S::ObjCsAvatarCapacityNum, "ObjCsacNum", &CsScene::SetObjCsAvatarCapacity},
    {S::ObjCsMagicCapacityNum, "ObjCsmcNum", &CsScene::SetObjCsMagicCapacity},
    {S::ObjCsStaticObjCapacityNum, "ObjCsscNum", &CsScene::SetObjCsStaticObjCapacity},
    {S::CharGOCreatorCapacityNum, "CharGocreCapNum", &CsScene::SetCharGOCreatorCapacity},
    {S::OtherGOCreatorCapacityNum, "OthGoCapNum", &CsScene::SetOtherGOCreatorCapacity},
    {S::StaticGOCreatorCapacityNum, "StaOthGocreCapNum", &CsScene::SetStaticGOCreatorCapacity},
    {S::DefaultCreatorCapacityNum, "DefalcreCapNum", &CsScene::SetDefaultCreatorCapacity}};

// What isn't there yet asks for its settings when it comes.
CsScene* CurrentScene() { return Client::StageManager::Instance().GetScene(); }
CharacterManager& Characters() { return CharacterManager::Instance(); }

void SetVolume(std::initializer_list<SOUND_TYPE> channels, float volume) {
    if (MediaManager* media = Man::Media())
        for (const SOUND_TYPE channel : channels) media->SetGlobeVolume(channel, volume);
}

// Makes a handler that ignores the setting's value and just tells the world to refresh. The world
// is looked up at each call and not captured, so the handler outlives a change of world and does
// nothing while there is none.
Handler InWorld(void (Client::StageWorld::*refresh)()) {
    return [refresh](Setting) {
        if (Client::StageWorld* world = Client::World()) (world->*refresh)();
    };
}

// Takes the two known numbers and passes over others: 0 starts the free camera and returns at the
// second test, 1 starts the following camera and goes on to the scene, 5 would do neither.
void OnViewTypeChange(Setting setting) {
    auto* camera = CamerasManager::Current();
    if (!camera) return;
    if (setting.GetInt() == VIEW_TYPE::FREE) camera->StartFreeSetting();
    if (setting.GetInt() != VIEW_TYPE::LOCK) return;
    camera->StartFollowOneSetting();
    if (CsScene* scene = CurrentScene()) scene->ApplySceneCameraValue(1);
}

void OnBloomEnable(Setting setting) {
    if (auto* camera = CamerasManager::Current()) camera->Bloom().EnableEffectGloble(setting.GetBool());
}

void OnCamFarChange(Setting setting) {
    if (auto* camera = CamerasManager::Current()) camera->SetFarQuality(setting.GetFloat());
}

// Details on gives a mask of 0, details off gives 6, binary 110, so the two bits go on and off
// together.
void OnPlayerDetailChange(Setting setting) {
    constexpr int WithoutDetails = 6; // two bits of MODEL_MASK
    Characters().SetModelMask(setting.GetBool() ? 0 : WithoutDetails);
}

// One number, from the column "Particles", drives both the effects and the culling of the scene.
// The culling gets it even while there is no effect manager.
void OnSetEffectQuality(Setting setting) {
    if (EffectManager* effects = Man::Effect()) effects->SetEffectQuality(setting.GetFloat());
    Engine::Scene::SceneCuller::SetCullQuality(setting.GetFloat());
}

// Belongs to "SysSet_ObjQuality", a fraction from the column "Quality". The quality level that the
// player picks is another setting, handled by OnQualityChange.
void OnSetQuality(Setting setting) {
    Engine::SceneKemoObjManager::Instance().SetQuality(setting.GetFloat());
    Characters().RefreshModelShadow();
}

void OnSetLimitEffectNum(Setting setting) {
    if (EffectManager* effects = Man::Effect()) effects->SetLimitEffectNum(setting.GetInt());
}

void OnSetMaxSoundNum(Setting setting) {
    if (MediaManager* media = Man::Media()) media->SetMaxSoundNum(setting.GetInt());
}

void OnSetResolutionRate(Setting setting) {
    if (UICamera* camera = UICamera::Current()) camera->SetScreenReslution(setting.GetFloat(), false);
}

void ApplyDetail(int level) {
    // The level is a plain number from the preferences or a caller and serves as an index below;
    // one outside 0 to 3 leaves the details as they were.
    if (level < RENDER_QUALITY::LOW || level > RENDER_QUALITY::HIGHEST) return;
    // One entry for each level from LOW to HIGHEST, so a further level needs an entry here as well
    // as a wider test above. Level 1 gets 800 and details on monsters, but no swinging grass and
    // no refraction; levels 2 and 3 are treated alike here.
    constexpr int ShaderDetail[]{700, 800, 1000, 1000};
    const bool isHigh = level >= RENDER_QUALITY::HIGH;
    Engine::GrassController::EnableGrassSwing = isHigh;
    Characters().EnableMonsterDetail(level != RENDER_QUALITY::LOW);
    engine::Quality::Get().shaderLodMaximum = ShaderDetail[level];
    WaterRefraction::EnableWaterRefraction(isHigh);
}

} // namespace

// Fills the list without running any handler; Init does that later. Handlers can therefore rely on
// finding the other settings, whatever their place in the list.
void SystemSetting::RegisterSettings() {
    enum Keep : bool { ForThisRun, Saved };
    // The type of default_val picks the constructor, so fractions need a float literal: 1.0f is
    // kept as 10000, while a plain 1 would be kept as 1 and read by GetFloat as 0.0001. Settings
    // for this run also look into the preferences first, but don't write there.
    const auto add = [this](std::string_view key, auto default_val, Keep keep, Handler handler = {}) {
        m_SettingList.Set(std::string(key), SettingGeneral(std::string(key), default_val, keep, std::move(handler)));
    };
    const Handler OnRefeshOthersModel = InWorld(&Client::StageWorld::RefeshOthersModel);
    // Shared by the volume and its switch. It ignores the setting passed in and reads both from
    // the list, where a new number already stands when the handler runs. With the switch false and
    // a volume of 0.5 the channels get 0, and 0.5 stays stored for later.
    const Handler OnSound = [this](Setting) { OnSoundMute(MuteSound()); };
    const Handler OnMusic = [this](Setting) { OnMusicMute(MuteMusic()); };

    // They are applied in this order.
    add(SystemSetting_Saved, 1, Saved);
    // Has to stand before the settings that OnQualityChange fills. Those of this run start with
    // placeholders such as 0; at the quality's turn they get the numbers of its row, and at their
    // own turn they are applied with them. Further down, the placeholders would be applied first.
    add(SystemSetting_Quality, DeviceLevel(), Saved, [this](Setting s) {
        OnQualityChange(s.GetInt());
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_GAME_QUALITY_CHANGE, s.GetInt(), false,
                                            true);
    });
    add(SystemSetting_ViewType, int{VIEW_TYPE::FREE}, Saved, OnViewTypeChange);
    // The count is cut to 16 bits: -1 would arrive as 65535, and 65536 as 0.
    add(SystemSetting_AvatarAmount, 50, Saved,
        [](Setting s) { Characters().SetPlayerViewCount(static_cast<std::uint16_t>(s.GetInt())); });
    add(SystemSetting_MaxFrameRate, 0, Saved);
    add(SystemSetting_ShowOthersTitle, false, Saved, InWorld(&Client::StageWorld::RefeshOthersTitle));
    for (const std::string_view part :
         {SystemSetting_ShowOthersFashion, SystemSetting_ShowOthersWing, SystemSetting_ShowOthersHalidom,
          SystemSetting_ShowOthersGuard, SystemSetting_ShowOthersExpPet, SystemSetting_ShowOthersHalo})
        add(part, false, Saved, OnRefeshOthersModel);
    // Without a handler a change is just stored, and takes effect when someone next reads the
    // value.
    add(SystemSetting_ShowOthersBaby, false, Saved);
    add(SystemSetting_ShowOthersAttend, false, Saved);
    add(SystemSetting_ShowOthersFootprint, false, Saved, OnRefeshOthersModel);
    add(SystemSetting_ShowOthersSkill, false, Saved, InWorld(&Client::StageWorld::RefeshOthersEffect));
    add(MonsterAmount, 50, ForThisRun,
        [](Setting s) { Characters().SetMonsterViewCount(static_cast<std::uint16_t>(s.GetInt())); });
    add(SystemSetting_SoundVolume, 1.0f, Saved, OnSound);
    add(SystemSetting_MusicVolume, 1.0f, Saved, OnMusic);
    add(SystemSetting_MuteMusic, true, Saved, OnMusic);
    add(SystemSetting_MuteSound, true, Saved, OnSound);
    add(SystemSetting_EnableBloom, false, Saved, OnBloomEnable);
    add(SystemSetting_ShowName, true, Saved);
    add(SystemSetting_ShowTitle, true, Saved);
    add(SystemSetting_EnableSystemMSG, true, Saved);
    add(SystemSetting_IsDieActionDisabled, false, ForThisRun);
    add(SystemSetting_AutoPlayerFirst, false, Saved);
    add(SystemSetting_AutoCurePecent, 60, Saved);
    add(SystemSetting_ShowPlayerDetail, true, Saved, OnPlayerDetailChange);
    // Switching this off also ends a saving mode that is running: the setting already reads false
    // when StartPowerSavingMode asks for it.
    add(SystemSetting_PowerSavingMode, true, Saved,
        [this](Setting s) { s.GetBool() ? UICamera::ResetPowerSavingMode() : StartPowerSavingMode(false); });
    for (const Capacity& capacity : Capacities) {
        // Copies the member pointer out of the entry and looks the scene up at each change, so a
        // number set while there is no scene stays in the list alone.
        add(capacity.key, 0, ForThisRun, [set = capacity.set](Setting s) {
            if (CsScene* scene = CurrentScene()) (scene->*set)(s.GetInt());
        });
    }
    add(ParticleAmount, 0.0f, ForThisRun, OnSetEffectQuality);
    add(MaxMemory, 0.0f, ForThisRun);
    add(ObjQuality, 0.0f, ForThisRun, OnSetQuality);
    add(ObjEffectNum, 0, ForThisRun, OnSetLimitEffectNum);
    add(ObjSoundNum, 0, ForThisRun, OnSetMaxSoundNum);
    // The stored rate, or the device's default, lasts until a quality row is read; OnQualityChange
    // then writes the row's rate over it.
    add(SystemSetting_ResolutionRate, GetDefaultResolution(), Saved, OnSetResolutionRate);
    add(CharShowTime, 0, ForThisRun, [](Setting s) { CsCharacterManager::Instance().SetModelShowTime(s.GetInt()); });
    add(LimitModelNum, 0, ForThisRun, [](Setting s) { CsCharacterManager::Instance().SetLimitModelNum(s.GetInt()); });
    add(HurtEffectMask, 0, ForThisRun,
        [](Setting s) { ClientDamageManager::Instance().SetHurtEffectMask(s.GetInt()); });
    add(StartShake, true, ForThisRun);
    add(QualityAmount, 5, ForThisRun, [](Setting s) { Characters().SetHighQualityAmount(s.GetInt()); });
    add(Lod, 1.0f, ForThisRun, [](Setting s) { Engine::LodManager::Instance().SettingLod(s.GetFloat()); });
    add(CamFar, 1.0f, ForThisRun, OnCamFarChange);
    add(QualityDist, 5, ForThisRun, [](Setting s) { Characters().SetHighQualityDist(s.GetInt()); });
    add(SystemSetting_FilterSummonObj, false, Saved);
}

// Runs as the handler of the quality, first with what needs only the level, then with the row.
// Each Set below calls that setting's own handler, but just where the number differs from the
// last; the second argument of each read stands in for a value the row doesn't give.
void SystemSetting::OnQualityChange(int current) {
    engine::Quality::Get().level = current;
    if (auto* camera = CamerasManager::Current()) camera->SetCameraQuality(current);
    ApplyDetail(current);
    const ClientLogic::RowPtr row = ClientLogic::Config().GetRow("QualitySetting", current);
    // Ends here while the table hasn't come or has no such level; the settings below then keep
    // their numbers. OnTablesLoaded runs the handler again once the table is there.
    if (!row) return;
    // The one stored setting among those filled here, so the rate of the row also goes to the
    // preferences, 0.8 as 8000.
    SetFloat(SystemSetting_ResolutionRate, row->GetFloat("ResolutionRate", 0.8f));
    // 0 is the number from before any row was read, and -1 that of a row without the column; the
    // scene is given either as it stands.
    for (const Capacity& capacity : Capacities) SetInt(capacity.key, row->GetInt(capacity.column, -1));
    SetFloat(ParticleAmount, row->GetFloat("Particles", 1));
    // Kept in ten-thousandths like the other fractions: 50 becomes 500000, and the largest that
    // fits an int is about 214748.
    SetFloat(MaxMemory, row->GetFloat("MaxMemory", 50));
    SetFloat(ObjQuality, row->GetFloat("Quality", 1));
    SetInt(ObjEffectNum, row->GetInt("MaxEffect", 50));
    SetInt(ObjSoundNum, row->GetInt("MaxSound", 30));
    SetInt(CharShowTime, row->GetInt("CharShowTime", 3));
    SetInt(LimitModelNum, row->GetInt("LimitModelNum", 5));
    SetInt(HurtEffectMask, row->GetInt("HurtEffectMask", 1));
    SetBool(StartShake, row->GetBool("StartShake", false));
    SetInt(QualityAmount, row->GetInt("HighQualityAmount", 5));
    SetFloat(Lod, row->GetFloat("Lod", 1));
    SetFloat(CamFar, row->GetFloat("CamFarQuality", 1));
    SetInt(QualityDist, row->GetInt("HighQualityDist", 15));
    SetInt(MonsterAmount, row->GetInt("MonsterAvatarNum", 10));
    // Comes outside the comparison with the last number, so these values are handed over at each
    // run of the handler, even for the same level.
    OnQualitySetting(row);
}

// Hands the rest of the row straight to the managers. None of it is kept as a setting, so it can't
// be read back by name, and a manager reached by pointer that isn't there gets nothing from this
// call.
void SystemSetting::OnQualitySetting(const ClientLogic::RowPtr& data) {
    using namespace Com::Res;
    ResourceManager& resources = ResourceManager::Instance();
    PanelManager* panels = PanelManager::Current();
    if (EffectManager* effects = Man::Effect()) effects->SetLimitPoolNum(data->GetInt("MaxPoolEffect", 100));
    resources.SetOnceLoadAmount(data->GetInt("LoadNum", 20));
    resources.SetLoadFrequency(data->GetFloat("LoadRate", 0.3f));
    if (auto* camera = CamerasManager::Current()) camera->SetMaxFar(data->GetFloat("CamFarMaxValue", 300));
    EngineObjectManager::Instance().SetDelayTime(data->GetFloat("ResMinDelay", 30), data->GetFloat("ResMaxDelay", 60));
    Characters().SetModelMaskGloble(data->GetInt("ModelMask", 0));
    GORequestManager::Instance().SetOneFramCreatCount(data->GetInt("GORate", 1));
    if (panels) {
        panels->SetUICloneNum(data->GetInt("UICloneNum", 1));
        panels->SetCloneRate(data->GetFloat("UICloneRate", 1));
    }

    // What this device is given of the loads, the copies of panels and the frames, in per cent.
    int framePercent = 100;
    const ClientLogic::DBCPtr device = data->GetSubDBC("DeviceControl", DeviceLevel());
    // All three numbers or none: a shorter list leaves the two dynamic rates as they were and the
    // frames at 100 per cent. With 50, 80 and 90 the loads get 0.5, the panels 0.8, and the frame
    // rate 90 per cent.
    if (device && device->IntArray.size() >= 3) {
        resources.SetDynamicLoadNum(static_cast<float>(device->IntArray[0]) / 100);
        if (panels) panels->SetDynamicUICloneRate(static_cast<float>(device->IntArray[1]) / 100);
        framePercent = device->IntArray[2];
    }
    Characters().SetQualityData(data->GetDBCList("QualityDynamicSet"));
    // Rounds up, so 75 per cent of 30 is 22.5 and gives 23. Multiplying before dividing keeps
    // whole results whole: 7 per cent of 100 is 700 / 100 = 7, whereas 0.07 * 100 comes out
    // slightly above 7 and would give 8. The member keeps the rate for RecoverFrameRate and for
    // the end of the saving mode.
    m_CurrentFram = base::ToInt32(std::ceil(static_cast<double>(framePercent) * data->GetInt("Fram", 30) / 100));
    SetFrameRate(m_CurrentFram);
}

void SystemSetting::SetFrameRate(int frameRate) { engine::Time::SetTargetFrameRate(frameRate); }

void SystemSetting::ApplySceneCameraValue() {
    if (auto* camera = CamerasManager::Current()) camera->SetCameraVerticalAngle();
}

// Builds a passing setting that reads the rate from the preferences and not from the list, so this
// also works before Init. Do applies it without a comparison, and with false for saving nothing is
// written.
void SystemSetting::ApplyResolutionRate() {
    SettingGeneral(std::string(SystemSetting_ResolutionRate), GetDefaultResolution(), false, OnSetResolutionRate).Do();
}

// ApplyDetail sets the same switch for monsters, so the later call wins, and a change of quality
// decides it anew.
void SystemSetting::EnableFunction(bool enable) {
    Characters().EnableMonsterDetail(enable);
    Characters().EnablePlayerFootStep(enable);
}

// True means that the music is heard. The argument comes from the caller and the switch isn't
// written, which lets the saving mode silence the channel and bring it back.
void SystemSetting::OnMusicMute(bool is_open) { SetVolume({SOUND_TYPE::MUSIC}, is_open ? MusicVolume() : 0); }

void SystemSetting::OnSoundMute(bool is_bool) {
    SetVolume({SOUND_TYPE::UI, SOUND_TYPE::FX, SOUND_TYPE::VOICE}, is_bool ? SoundVolume() : 0);
}

// Both starts and ends the mode. Each step below sets one value for saving and another for normal
// running, so a step added here needs its way back as well.
void SystemSetting::StartPowerSavingMode(bool isOpen) {
    constexpr int SavingFrameRate = 20, RadiusOfTheMap = -1;
    // A start that the player's switch forbids counts as an end: with isOpen true and the switch
    // false, saves is false and the steps below restore normal running.
    const bool saves = m_IsSavePower = isOpen && PowerSavingMode();
    // When the mode ends, the channels come back only where the player's own switches have them
    // on.
    OnMusicMute(!saves && MuteMusic());
    OnSoundMute(!saves && MuteSound());
    const Engine::LodManager& detail = Engine::LodManager::Instance();
    saves ? detail.SetLowLodBias() : detail.SetCurrentLodBias();
    // Returns to the rate worked out by OnQualitySetting, or to the initial one of the game if no
    // row has been read.
    SetFrameRate(saves ? SavingFrameRate : m_CurrentFram);
    if (UICamera* camera = UICamera::Current()) camera->FadeAutoMask(saves);
    if (CsScene* scene = CurrentScene()) scene->SetCustomClientViewRadius(saves ? 0 : RadiusOfTheMap);
    ClientDamageManager::Instance().EnableGloble(!saves);
}
