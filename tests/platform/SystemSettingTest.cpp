/*
 * Runs the player's settings against a small quality table, a device level and the preferences
 * store, and reads the outcome from the frame rate, the volumes, the stored numbers and event 284.
 * Each test calls Init before other methods of the settings, since it loads or creates the stored
 * values and applies the quality. Stored state is therefore prepared before Init. Power saving
 * lays its own frame rate and silence over the chosen settings until it ends.
 */
#include "platform/SystemSetting.h"

#include "base/Statics.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/device/Input.h"
#include "engine/device/Preferences.h"
#include "engine/render/Lighting.h"
#include "media/sound/MediaManager.h"
#include "platform/DeviceSettings.h"
#include "presentation/characters/CharacterManager.h"
#include "support/game/UiTest.h"
#include "ui/panels/UICamera.h"

using namespace engine;

namespace {

/// On a device of the level "high".
class SystemSettingTest : public UiTest {
protected:
    // The device level has to be set before Init picks a quality by it. In DeviceControl, entry 2
    // is the one that acts on this device: 25 frames at 90 percent are 22.5, rounded to 23.
    SystemSettingTest() {
        tables.Add("QualitySetting", R"(
            INT FLOAT          INT  INT              SET
            ID  ResolutionRate Fram MonsterAvatarNum DeviceControl
            0   0.7            25   3                2=0(100,100,90);1=0(100,100,10)
            1   0.8            30   6                2=0(1,1)
            2   0.9            45   12               -)");
        DeviceSettings::Instance().SetDeviceLevel(DEVICE_LEVEL::High);
        Hear({284});
    }
    // Lists FX, VOICE, MUSIC and UI in this order, so "0 0 0.5 0 " is music alone at one half.
    static std::string Volumes() {
        std::string volumes;
        for (const SOUND_TYPE channel : {SOUND_TYPE::FX, SOUND_TYPE::VOICE, SOUND_TYPE::MUSIC, SOUND_TYPE::UI})
            volumes += base::NumberText(Man::Media()->GetVolumeSetting(channel)) + " ";
        return volumes;
    }

    SystemSetting& settings = SystemSetting::Instance();
    Preferences& store = Preferences::Get();
};

TEST_F(SystemSettingTest, ANewPlayerGetsTheQualityOfTheDeviceAndOnlyWhatDiffersIsStored) {
    settings.Init();
    EXPECT_EQ(Said(), "284(2,true,false) 284(2,false,true)");
    EXPECT_EQ(Time::TargetFrameRate(), 45);
    EXPECT_EQ(Client::CharacterManager::Instance().GetMonsterViewCount(), 12);
    // -1 is also the fallback passed to GetInt below, so those rows say that the key isn't stored.
    const std::pair<const char*, int> stored[]{
        {"Saved", 2},          {"AvatarAmount", 10},    {"ShowOthersTitle", 1}, {"ShowOthersFashion", 1},
        {"ShowOthersWing", 1}, {"ShowOthersExpPet", 1}, {"Quality", -1},        {"ResolutionRate", -1},
        {"MonsterAmount", -1}, {"SoundVolume", -1},     {"ShowOthersHalo", -1}};
    for (const auto& [name, value] : stored) EXPECT_EQ(store.GetInt(std::string("SysSet_") + name, -1), value) << name;
}

TEST_F(SystemSettingTest, ALowerQualityActsAtOnce) {
    settings.Init();
    Said();
    settings.LowerQuality();
    EXPECT_EQ(Time::TargetFrameRate(), 30) << "two numbers for the device are none";
    // The first call reaches the lowest row, 0; the second finds nothing lower and sends no event.
    for (int i = 0; i < 2; i++) settings.LowerQuality();
    EXPECT_EQ(Said(), "284(1,false,true) 284(0,false,true)");
    EXPECT_EQ(Time::TargetFrameRate(), 23);
    EXPECT_EQ(Quality::Get().shaderLodMaximum, 700);
    EXPECT_EQ(Client::CharacterManager::Instance().GetMonsterViewCount(), 3);
    settings.SetRenderQuality(77);
    EXPECT_EQ(Time::TargetFrameRate(), 23);
}

TEST_F(SystemSettingTest, ChoicesOutliveTheProgramAndADamagedOneGivesItsDefault) {
    settings.Init();
    settings.SetMusicVolume(0.5f);
    // False silences the channels other than music, and the volume set next is kept until true
    // brings it back.
    settings.SetMuteSound(false);
    settings.SetSoundVolume(0.25f);
    EXPECT_EQ(Volumes(), "0 0 0.5 0 ");
    EXPECT_EQ(store.GetInt("SysSet_MusicVolume"), 5000);
    store.SetText("SysSet_AutoCurePecent", "much");
    Step();

    Preferences next; // reads the file
    EXPECT_EQ(next.GetInt("SysSet_SoundVolume"), 2500);
    // Moves the live volume away, so that the 0.5 afterwards can only come from the store.
    Man::Media()->SetGlobeVolume(SOUND_TYPE::MUSIC, 1);
    settings.Init();
    EXPECT_EQ(Volumes(), "0 0 0.5 0 ");
    EXPECT_EQ(settings.AutoCurePecent(), 60);
    settings.SetMuteSound(true);
    EXPECT_EQ(Volumes(), "0.25 0.25 0.5 0.25 ");
}

TEST_F(SystemSettingTest, AStoredQualityThatTheTableLacksGivesWayToTheDevices) {
    // Marks the store as filled by an earlier run; quality 7 then has no row and is replaced by
    // the device's, 2.
    store.SetInt("SysSet_Saved", 2);
    store.SetInt("SysSet_Quality", 7);
    settings.Init();
    EXPECT_EQ(settings.RenderQuality(), RENDER_QUALITY::HIGH);
    EXPECT_EQ(store.GetInt("SysSet_Quality"), RENDER_QUALITY::HIGH);
    EXPECT_EQ(Time::TargetFrameRate(), 45);
}

TEST_F(SystemSettingTest, AStoredQualityOutlivesAStartWithoutTheTable) {
    ClientLogic::LogicClientConfig::CleanUp();
    store.SetInt("SysSet_Saved", 2);
    store.SetInt("SysSet_Quality", RENDER_QUALITY::LOW);
    settings.Init();
    EXPECT_EQ(store.GetInt("SysSet_Quality"), RENDER_QUALITY::LOW);
    // Row 0 gives 25 frames; the stored LOW was kept while no table was there, and now it takes
    // effect.
    tables.Add("QualitySetting", "INT INT\nID Fram\n0 25\n2 45");
    settings.OnTablesLoaded();
    EXPECT_EQ(settings.RenderQuality(), RENDER_QUALITY::LOW);
    EXPECT_EQ(Time::TargetFrameRate(), 25);
}

TEST_F(SystemSettingTest, ADeviceThatTheTableLacksHasAFrameRateToo) {
    DeviceSettings::Instance().SetDeviceLevel(DEVICE_LEVEL::Highest);
    settings.Init();
    settings.RecoverFrameRate(); // as after each load of a map
    EXPECT_EQ(Time::TargetFrameRate(), 30);
}

TEST_F(SystemSettingTest, PowerSavingEndsWithATouchOrItsSwitch) {
    settings.Init();
    settings.SetMusicVolume(0.5f);
    settings.StartPowerSavingMode(true);
    EXPECT_EQ(Time::TargetFrameRate(), 20);
    EXPECT_EQ(Volumes(), "0 0 0 0 ");
    EXPECT_EQ(Quality::Get().lodBias, 0.1f);
    Tap({5, 5});
    EXPECT_FALSE(settings.IsSavePower());
    EXPECT_EQ(Time::TargetFrameRate(), 45);
    EXPECT_EQ(Volumes(), "1 1 0.5 1 ");

    settings.StartPowerSavingMode(true);
    // Chosen while saving is on; its 30 frames show at the end, after the switch has ended the
    // mode and refuses a new start.
    settings.SetRenderQuality(RENDER_QUALITY::MEDIUM);
    settings.SetPowerSavingMode(false);
    EXPECT_FALSE(UICamera::Current()->IsFade());
    settings.StartPowerSavingMode(true);
    EXPECT_FALSE(settings.IsSavePower());
    EXPECT_EQ(Time::TargetFrameRate(), 30);
}

TEST_F(SystemSettingTest, WhoeverHoldsAFingerIsThere) {
    settings.Init();
    settings.StartPowerSavingMode(true);
    Input& input = Input::Get();
    input.TouchDown(0, {5, 5});
    Step(2);
    EXPECT_FALSE(settings.IsSavePower()) << "he steers, and sees nothing";
    // The second finger comes down before the first goes up, so one is always held and 400 steps
    // don't count as idle. Without a finger the same 400 steps lower the rate from 45 to 30.
    input.TouchDown(1, {50, 50});
    Step(2);
    input.TouchUp(0, {5, 5});
    Step(400);
    EXPECT_EQ(Time::TargetFrameRate(), 45);
    input.TouchUp(1, {50, 50});
    Step(2);
    Tap({5, 5});
    Step(400);
    EXPECT_EQ(Time::TargetFrameRate(), 30);
}

} // namespace
