/*
 * Checks the sound, music and cleanup calls that scripts reach through MediaInterface. Sounds and
 * music start or stop over the following frames, so the tests step the game before they look at
 * the managers' state.
 */
#include "common/framework/Man.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/DefaultControls.h"
#include "engine/device/Application.h"
#include "media/sound/MediaManager.h"
#include "media/sound/MusicController.h"
#include "media/sound/SoundConfig.h"
#include "support/game/LocalTables.h"
#include "support/game/TestAssets.h"
#include "support/game/UiTest.h"

using namespace engine;

namespace {

using MediaInterfaceTest = UiTest;

// A click sound belongs to the tap and not to its listeners: two handlers run, the node's own one
// first, yet a single sound is live.
TEST_F(MediaInterfaceTest, AClickMakesOneSoundHoweverManyListen) {
    TestAssets assets;
    // The clip is long enough to be still playing when the sounds are counted.
    assets.Asset<AudioClip>(70)->length = 60;
    AddToTable<SoundPlayConfig>(R"({"dataList": [{"ID": 17, "soundResID": 70, "volume": 1}]})");
    Give("node", Place(DefaultControls::Image(), {100, 100, 100, 100}));
    Run("Media = LuaInterfaces.MediaInterface; Media.InitDefineSound(17)"
        "UI.AddClick(node, function() say('f') end) UI.AddOwnClick(node, function() say('g') end)");
    Step();
    Tap({150, 150});
    EXPECT_EQ(Said(), "g() f()");
    const MediaManager& media = *Man::Media();
    EXPECT_EQ(media.LiveCount(), 1);
    Run("UI.RemoveClick(node)");
    Tap({150, 150});
    EXPECT_EQ(Said(), "");

    Run("Media.PlaySimpleSound(3, -1) Media.PlaySimpleSound(0, 17, 1, 2, 3, 0.5) Media.PlaySimpleSound(0, 0) "
        "Media.StopSoundByType(3)");
    Step();
    EXPECT_EQ(media.LiveCount(), 3);
    // Type -1 stops the sounds of every type.
    Run("Media.StopSoundByType(-1)");
    Step();
    EXPECT_EQ(media.LiveCount(), 0);

    // A missing parameter and -1 both fall back to a sound, and a list is judged by its first
    // element. Zero, text and an empty list stay silent.
    for (const auto& [params, sounds] :
         {std::pair{"", 1}, {"17", 1}, {"-1", 1}, {"{17, 'a'}", 1}, {"0", 0}, {"'a'", 0}, {"{0}", 0}, {"{}", 0}}) {
        EXPECT_EQ(Run(std::string("Media.StopSoundByType(-1) UI.PlayClickSound(") + params + ")"), "");
        Step();
        EXPECT_EQ(media.LiveCount(), sounds) << params;
    }
}

TEST_F(MediaInterfaceTest, AThemeCoversTheMusicOfThePlace) {
    TestAssets assets;
    for (const int clip : {21, 22}) assets.Asset<AudioClip>(clip)->length = 60;
    AddToTable<MusicPlayConfig>(R"({"data": {"12": {"ID": 12, "loopMusicRes": 21, "loopVolume": 1},
                                             "13": {"ID": 13, "loopMusicRes": 22, "loopVolume": 1}}})");
    // Steps on before reading the current music, because a request doesn't show at once.
    const auto playing = [&](const std::string& call) {
        EXPECT_EQ(Run("LuaInterfaces.MediaInterface." + call), "");
        Step(2);
        return MusicController::Instance().Current();
    };
    EXPECT_EQ(playing("MusicControllerPlayMusic(12)"), 12);
    EXPECT_EQ(playing("PlayThemeMusic(13)"), 13);
    // Music 12 is requested while theme 13 plays, so it has to wait until RecoverBGMusic ends the
    // theme.
    EXPECT_EQ(playing("MusicControllerPlayMusic(12)"), 13) << "the place waits for the end of the theme";
    EXPECT_EQ(playing("RecoverBGMusic()"), 12);
    playing("MusicControllerStop()");
    EXPECT_EQ(MusicController::Instance().State(), MusicController::MusicState::Stop);
}

// DelectDir removes only .prof files lying directly in the given folder. Other files and
// subfolders stay, even a subfolder whose own name ends in .prof.
TEST_F(MediaInterfaceTest, OnlyDumpsInTheClientsOwnFoldersAreDeleted) {
    const base::Path own = Application::Get().persistentFolder = storage / "own", other = storage / "other";
    for (const base::Path& file : {own / "a.prof", own / "a.txt", own / "sub.prof/b.prof", other / "c.prof"})
        base::WriteFile(file, "");
    const auto clear = [&](const base::Path& folder) {
        return Run("LuaInterfaces.MediaInterface.DelectDir('" + folder.string() + "')");
    };
    EXPECT_EQ(clear(own), "");
    EXPECT_NE(clear(own / "missing"), "");
    // The path begins with the permitted folder but leads out of it, so it must be refused with an
    // error.
    EXPECT_NE(clear(own / "../other"), "");
    EXPECT_FALSE(exists(own / "a.prof"));
    EXPECT_TRUE(exists(own / "a.txt") && exists(own / "sub.prof/b.prof") && exists(other / "c.prof"));
}

} // namespace
