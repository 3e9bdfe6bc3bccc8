/*
 * Starts sounds and music, steps time by hand and compares what can be heard with the expected
 * clip ids. Heard lists only players that play at a volume above 0, while LiveCount also includes
 * those that wait, pause or are silent; the gap between the two is what several tests look at. The
 * first tests deal with single players and with sounds on a time line, the later ones with the
 * MusicController, whose pieces fade into each other. Their moments of checking keep clear of
 * these fades, unless the fade itself is the subject.
 */
#include "base/Format.h"
#include "media/MediaTest.h"
#include "media/sound/MediaManager.h"
#include "media/sound/MusicController.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlay.h"
#include "media/sound/SoundPlayer.h"

namespace {

class SoundTest : public MediaTest {
protected:
    /// By age.
    std::vector<SoundPlayer*> Players() const {
        // Ids rise from INT_MIN + 1, so walking through them gives the players by age. The search
        // stops after 99 ids: players started later in a test would not be found.
        std::vector<SoundPlayer*> players;
        for (int i = 1; i < 100; ++i)
            if (SoundPlayer* player = media.GetSoundPlayer(INT_MIN + i)) players.push_back(player);
        return players;
    }
    /// The clips that can be heard.
    std::vector<int> Heard() const {
        // Muted and faded out players still run, so the volume has to be asked as well as the
        // state.
        std::vector<int> clips;
        for (const SoundPlayer* player : Players())
            if (player->State() == PLAY_STATE::PLAY && player->Volume() > 0)
                clips.push_back(player->CurrentPlaySoundID());
        return clips;
    }
    void Play(int id) { media.PlaySimpleSound(SOUND_TYPE::FX, {}, id, 1); }

    MediaManager& media = *Man::Media();
};
using Clips = std::vector<int>;

TEST_F(SoundTest, KeepsIntervalsAndVolumesAndPoolsItsPlayers) {
    AddTestSound(*assets, 5, 1, R"("volume": 0.5, "minInterval": 0.5)");
    media.SetGlobeVolume(SOUND_TYPE::FX, 0.8f);
    Pass(10);
    Play(5);
    Pass(0.5f);
    Play(5);
    Pass(0.125f);
    // Only 0.125 s after the last start, short of the interval of 0.5 s, so this one is refused.
    // The one before came exactly at the interval and is allowed.
    Play(5);
    ASSERT_EQ(media.LiveCount(), 2);
    // The sound's own volume times that of its type: 0.5 * 0.8 = 0.4.
    for (const SoundPlayer* player : Players()) EXPECT_FLOAT_EQ(player->Volume(), 0.4f);
    media.Mute(true);
    EXPECT_EQ(Heard(), Clips());
    media.Mute(false);
    EXPECT_EQ(Heard(), (Clips{5, 5}));
    // The younger sound started 1.5 s ago by now, so both clips of 1 s are over and their players
    // are back in the pool.
    Pass(1.375f);
    EXPECT_EQ(media.LiveCount(), 0);
    EXPECT_EQ(media.PooledCount(), 2);
}

// Three ways to get no sound: 5 waits for its clip, 6 names a clip that can't be loaded, and 7 has
// no row and so gets no player at all.
TEST_F(SoundTest, APlayerEndsWhenItsClipFailsAndStaysSilentWhenStoppedBeforeIt) {
    AddTestSound(*assets, 5, 1, {}, TestAssets::Late);
    AddToTable<SoundPlayConfig>(R"({"dataList": [{"ID": 6, "soundResID": 404}]})");
    Play(5);
    Play(6);
    Play(7);
    EXPECT_EQ(media.LiveCount(), 2);
    Pass(0.25f);
    ASSERT_EQ(media.LiveCount(), 1);
    EXPECT_EQ(Players()[0]->State(), PLAY_STATE::WAIT_RES);
    // -1 stands for all sounds. The clip that is delivered afterwards must not start the stopped
    // player.
    media.StopSound(-1);
    assets->Deliver(5);
    Pass(0.25f);
    EXPECT_EQ(media.LiveCount(), 0);
}

// The same sound plays under two types. The UI one runs out during the pause, while the paused FX
// one keeps its place and its remaining time.
TEST_F(SoundTest, PausesByType) {
    AddTestSound(*assets, 5);
    Play(5);
    media.PlaySimpleSound(SOUND_TYPE::UI, {}, 5, 1);
    media.PauseSound(SOUND_TYPE::FX, true);
    Pass(3);
    EXPECT_EQ(media.LiveCount(), 1);
    media.PauseSound(SOUND_TYPE::FX, false);
    EXPECT_EQ(Heard(), Clips{5});
    Pass(1.25f);
    EXPECT_EQ(media.LiveCount(), 0);
}

// Silent at 0.25 s, heard at 3.25 s and gone at 6.25 s: the clip would loop on, so its end has to
// come from the time line.
TEST_F(SoundTest, ALoopOnATimeLineStartsOnTimeAndFadesAtTheEnd) {
    AddTestSound(*assets, 5, 1, R"("loop": true, "soundStartTime": 0.5, "soundEndTime": 100)");
    SoundPlayEx sound;
    sound.Init(4, 5, 100, false, nullptr);
    sound.Start();
    Pass(0.25f);
    EXPECT_EQ(Heard(), Clips());
    Pass(3);
    EXPECT_EQ(Heard(), Clips{5});
    Pass(3);
    EXPECT_EQ(media.LiveCount(), 0);
}

// SetTime takes the time in rounds, so 3.5 is the middle of the fourth. The sound must start once
// in each round at its given fraction, whatever the length of a frame, even if no frame falls
// between that point and the end of the round.
TEST_F(SoundTest, ALoopingClipSoundsOnceInEachRoundUntilItsVeryEnd) {
    constexpr float Length = 0.8f;
    int id = 4;
    for (const float start : {0.0f, 0.5f, 0.97f, 1.0f}) {
        AddTestSound(*assets, ++id, 100, base::Format(R"("soundStartTime": {0})", start));
        for (const float frame : {1 / 20.0f, 1 / 30.0f, 1 / 60.0f}) {
            SoundPlay sound;
            sound.Init(id, 1, true, nullptr);
            int sounds = 0;
            for (float time = frame; time < 19.9f * Length; time += frame) {
                sound.SetTime(time / Length);
                sound.Update();
                // Since all sounds are stopped and given time to end after each step, whatever is
                // live here was started by this very Update.
                sounds += media.LiveCount();
                media.StopSound(-1);
                Pass(0.25f);
            }
            // 19.9 rounds contain the starts at 0 and 0.5 twenty times. For 0.97 and 1.0 the
            // twentieth would come at 19.97 or 20, after the end.
            EXPECT_EQ(sounds, start < 0.9f ? 20 : 19) << start << " at " << frame;
        }
    }
}

TEST_F(SoundTest, WhatSoundedBeforeTheFirstTimeSoundsAgainInALaterRoundButNothingWhileItIsSwitchedOff) {
    AddTestSound(*assets, 5, 100);
    for (const bool isOn : {true, false}) {
        SoundPlay sound;
        sound.Init(5, 1, true, nullptr);
        sound.SetEnable(isOn);
        for (const float time : {0.0f, 1.2f, 2.2f}) {
            // The first Update runs without any SetTime before it. What it starts must not keep
            // the sound from starting again in the rounds at 1.2 and 2.2, which makes three. The
            // clip lasts 100 s, so none of them ends in between.
            if (time > 0) sound.SetTime(time);
            if (sound.IsEffective()) sound.Update();
        }
        EXPECT_EQ(media.LiveCount(), isOn ? 3 : 0);
        media.StopSound(-1);
        Pass(0.25f);
    }
}

TEST_F(SoundTest, OnlyLoopsWaitLongForTheirClips) {
    AddTestSound(*assets, 5, 1, {}, TestAssets::Late);
    AddTestSound(*assets, 6, 1, R"("loop": true)", TestAssets::Late);
    SoundPlayer* loop = nullptr;
    media.CreateSimpleSoundPlayer(loop, SOUND_TYPE::FX, 6, 1, false, true, true);
    loop->PlayByPlayID(6);
    // This has to hold before the clip has arrived, since the manager ends players that wait too
    // long unless they loop.
    EXPECT_TRUE(loop->IsLoop()) << "or nobody would end it";
    for (int sound = 0; sound < 20; ++sound) {
        Play(5);
        Pass(1);
    }
    // One sound is started per second and given up after about ten, so at most ten of them and the
    // loop are left out of 21.
    EXPECT_LE(media.LiveCount(), 11);
    Pass(10);
    EXPECT_EQ(media.LiveCount(), 1);
    assets->Deliver(6);
    assets->Deliver(5);
    Pass(0.25f);
    EXPECT_EQ(Heard(), Clips{6});
}

TEST_F(SoundTest, WhoIsToldToFollowAfterItsEndForgetsThatInItsNextLife) {
    AddTestSound(*assets, 5, 1, R"("minInterval": 9)");
    AddTestSound(*assets, 6);
    TransformObject role;
    role.SetPosition({7, 7, 7});
    // The first player is accepted and the second refused by the interval of 9 s, so its player
    // has ended before it is told whom to follow.
    for (int time = 0; time < 2; ++time) { // the second time is refused
        SoundPlayerPro* player = nullptr;
        media.CreateFadeSoundPlayer(player, SOUND_TYPE::FX, 5, 1, false, true, true);
        player->PlayByPlayID(5, 0);
        player->SetFollowParent(&role);
    }
    SoundPlayerPro* next = nullptr;
    media.CreateFadeSoundPlayer(next, SOUND_TYPE::FX, 6, 1, false, true, true);
    next->PlayByPlayID(6, 0);
    // A player taken from the pool must not follow the parent that was set after the end of its
    // last life.
    EXPECT_FALSE(next->Parent());
}

// Piece 1 has a prelude (11) and a loop (12), piece 2 just a loop (21). The clips last 10 s, from
// which the times in the tests are reckoned.
class MusicTest : public SoundTest {
protected:
    MusicTest() {
        for (const int clip : {11, 12, 21}) assets->Asset<engine::AudioClip>(clip)->length = 10;
        AddToTable<MusicPlayConfig>(R"({"data": {
            "1": {"ID": 1, "startMusicRes": 11, "startVolume": 1, "loopMusicRes": 12, "loopVolume": 1},
            "2": {"ID": 2, "loopMusicRes": 21, "loopVolume": 1}}})");
    }
    MusicController& music = MusicController::Instance();
};

TEST_F(MusicTest, APreludeHandsOverToItsLoopAndAThemeGoesInFront) {
    music.PlayBG(1);
    Pass(8);
    EXPECT_EQ(Heard(), Clips{11}) << "the loop runs, but in silence";
    Pass(1.5f);
    // The prelude of 10 s isn't over at 9.5 s, yet only the loop is heard: the change is made
    // before the end of the clip.
    EXPECT_EQ(Heard(), Clips{12});
    music.PlayTheme(2);
    Pass(1);
    // One second into the change both are heard, the older background first.
    EXPECT_EQ(Heard(), (Clips{12, 21}));
    // Asked for during a theme, the background is only remembered. RecoverBG brings it in, and
    // from its prelude on.
    music.PlayBG(1);
    Pass(20);
    EXPECT_EQ(Heard(), Clips{21});
    music.RecoverBG();
    Pass(4);
    EXPECT_EQ(Heard(), Clips{11});
    music.Stop();
    Pass(4);
    EXPECT_EQ(media.LiveCount(), 0);
}

TEST_F(MusicTest, AFrameLongerThanThePreludeStartsTheLoop) {
    music.PlayBG(1);
    Pass(1);
    // A single frame that skips the whole prelude and its change to the loop.
    engine::Frame::Step(12);
    Pass(4);
    EXPECT_EQ(Heard(), Clips{12});
    music.PlayTheme(2);
    music.RecoverBG();
    Pass(1);
    // The controller is in the middle of a change here and must not take the stopped players as a
    // reason to start the next piece.
    media.StopSound(-1);
    Pass(4);
    EXPECT_EQ(Heard(), Clips()) << "whoever ends all sounds wants silence";
}

TEST_F(MusicTest, TheBackgroundComesBackAfterAThemeOfTwoPieces) {
    AddToTable<MusicPlayConfig>(R"({"data": {"3": {"ID": 3, "startMusicRes": 11, "startVolume": 1, "jumpID": 4},
                                             "4": {"ID": 4, "loopMusicRes": 12, "loopVolume": 1}}})");
    music.PlayBG(2);
    Pass(4);
    music.PlayTheme(3);
    Pass(14);
    EXPECT_EQ(Heard(), Clips{12});
    // The state stays like this after the jump to the second piece, so RecoverBG has to work from
    // it, too.
    EXPECT_EQ(music.State(), MusicController::MusicState::CrossToNext);
    music.RecoverBG();
    Pass(4);
    EXPECT_EQ(Heard(), Clips{21});

    music.PlayTheme(3);
    Pass(14);
    // Once a theme has moved on to its second piece, a new background replaces it at once instead
    // of waiting. Clip 11 is now the prelude of piece 1, since the theme was already at 12.
    music.PlayBG(1); // the next place
    Pass(4);
    EXPECT_EQ(Heard(), Clips{11}) << "the theme has ended with its first piece";
}

TEST_F(MusicTest, AThemeEndsWhereThePlaceHasNoMusic) {
    AddToTable<MusicPlayConfig>(R"({"data": {"3": {"ID": 3, "startMusicRes": 11, "startVolume": 1, "jumpID": 4},
                                             "4": {"ID": 4, "loopMusicRes": 12, "loopVolume": 1}}})");
    // The theme is ended as a loop, within its first piece, and after the jump to its second. No
    // background was set, so silence has to follow each time.
    for (const auto& [theme, seconds] : {std::pair{2, 4.0f}, {3, 4.0f}, {3, 14.0f}}) {
        music.PlayTheme(theme);
        Pass(seconds);
        EXPECT_EQ(Heard().size(), 1u);
        music.RecoverBG();
        Pass(4);
        EXPECT_EQ(Heard(), Clips()) << theme << " after " << seconds;
    }
    for (const bool force : {false, true}) {
        music.PlayTheme(2);
        Pass(4);
        const Clips theme = Heard();
        // The pointer is kept to prove that RecoverBG lets the same player go on, rather than
        // starting the piece again.
        const SoundPlayer* player = Players()[0];
        music.PlayBG(2, force);
        EXPECT_EQ(music.CurrentBG(), 0) << "a piece that plays already isn't remembered";
        music.RecoverBG();
        Pass(4);
        EXPECT_EQ(Heard(), theme) << "the place has it, too";
        EXPECT_EQ(Players()[0], player) << "it goes on";
        music.Stop();
        Pass(4);
    }
}

TEST_F(MusicTest, APieceThatPlaysOnceCanBeAskedForAgain) {
    AddToTable<MusicPlayConfig>(R"({"data": {"3": {"ID": 3, "startMusicRes": 11, "startVolume": 1}, "4": {"ID": 4}}})");
    // The three ways of asking must behave alike: no restart while the piece plays, a new start
    // once it is over.
    const std::function<void()> requests[] = {[&] { music.PlayBG(3); }, [&] { music.PlayBG(3, true); },
                                              [&] { music.PlayTheme(3); }};
    for (const auto& ask : requests) {
        ask();
        Pass(6);
        ask();
        Pass(3);
        ASSERT_EQ(Players().size(), 1u);
        // 9 s after the first request; a restart by the second one would have left it at 3 s.
        EXPECT_GT(Players()[0]->CurrentTime(), 8) << "it goes on";
        Pass(2);
        EXPECT_EQ(Heard(), Clips());
        ask();
        Pass(4);
        EXPECT_EQ(Heard(), Clips{11});
        // After all sounds were stopped from outside, asking for the same piece stays without
        // effect. The Stop below clears this for the next way of asking.
        media.StopSound(-1);
        ask();
        Pass(4);
        EXPECT_EQ(Heard(), Clips()) << "whoever ends all sounds wants silence";
        music.Stop();
    }
    music.PlayBG(3);
    Pass(11);
    music.PlayTheme(4);
    // Piece 4 has a row but no clips. Asking for it changes nothing, so the background remembered
    // is still 3.
    music.PlayBG(4);
    EXPECT_EQ(music.CurrentBG(), 3) << "silence is never over";
}

TEST_F(MusicTest, PiecesLeadOnToEachOther) {
    assets->Asset<engine::AudioClip>(13)->length = 2;
    assets->Asset<engine::AudioClip>(14)->length = 5;
    AddToTable<MusicPlayConfig>(R"({"data": {"3": {"ID": 3, "startMusicRes": 11, "startVolume": 1, "jumpID": 4},
                                             "4": {"ID": 4, "startMusicRes": 21, "startVolume": 1, "jumpID": 5},
                                             "5": {"ID": 5, "startMusicRes": 12, "startVolume": 1, "jumpID": 3},
                                             "6": {"ID": 6, "startMusicRes": 13, "startVolume": 1, "jumpID": 7},
                                             "7": {"ID": 7, "startMusicRes": 13, "startVolume": 1, "jumpID": 6}}})");
    // Pieces 3, 4 and 5 lead on in a ring. The checks fall at 4, 10.25, 16.5 and 22.75 s, so each
    // piece gives way well before its 10 s are over.
    const auto hearAll = [this] {
        for (const int clip : {11, 21, 12, 11}) {
            Pass(4);
            EXPECT_EQ(Heard(), Clips{clip});
            Pass(2.25f);
        }
    };
    music.PlayBG(3);
    hearAll();
    music.PlayBG(2);
    Pass(4);
    music.PlayTheme(3);
    hearAll();
    music.RecoverBG();
    Pass(4);
    EXPECT_EQ(Heard(), Clips{21}) << "the background";
    EXPECT_EQ(music.CurrentBG(), 2);

    AddToTable<MusicPlayConfig>(R"({"data": {"8": {"ID": 8, "startMusicRes": 11, "startVolume": 1, "jumpID": 9},
                                             "9": {"ID": 9, "startMusicRes": 13, "startVolume": 1, "jumpID": 10},
                                             "10": {"ID": 10, "startMusicRes": 12, "startVolume": 1, "jumpID": 9}}})");
    music.PlayBG(8);
    Pass(3.75f);
    // Pieces 9 and 10 take turns, but 9 has a clip of just 2 s between two long ones. A check each
    // 6.25 s finds clip 12 alone every time.
    for (int round = 0; round < 3; ++round) {
        Pass(6.25f);
        EXPECT_EQ(Heard(), Clips{12}) << "a short one between two is passed over";
    }
    music.PlayBG(6);
    Pass(20);
    EXPECT_EQ(Heard(), Clips{13}) << "in a circle they take turns, but not in each frame";
    // Both pieces of this ring last 2 s. The bound makes sure that quick changes don't pile up
    // players.
    EXPECT_LE(media.LiveCount(), 4);
    AddToTable<MusicPlayConfig>(R"({"data": {"11": {"ID": 11, "startMusicRes": 14, "startVolume": 1, "jumpID": 12},
                                             "12": {"ID": 12, "startMusicRes": 14, "startVolume": 1, "jumpID": 11}}})");
    music.PlayBG(11);
    // Clips of 5 s are short, but each change must leave room for a full fade in, so over these 20
    // s some player has to reach volume 1.
    float loudest = 0;
    for (int beat = 0; beat < 80; ++beat) {
        Pass(0.25f);
        for (const SoundPlayer* player : Players()) loudest = std::max(loudest, player->Volume());
    }
    EXPECT_EQ(loudest, 1) << "each has the time to fade in";
}

TEST_F(MusicTest, ALongFrameAtTheEndOfThePreludeDoesNotSilenceTheLoop) {
    music.PlayBG(1);
    Pass(8);
    // The frame leads from 8 s, with the loop still silent, to 13 s, past the end of the prelude.
    // The loop must still be faded in afterwards.
    engine::Frame::Step(5);
    Pass(2);
    EXPECT_EQ(Heard(), Clips{12});
}

} // namespace
