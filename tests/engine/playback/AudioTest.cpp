/*
 * Checks how long a source sounds and where in its clip it stands while Frame::Step moves time on
 * by half seconds. The fixture gives each test one source with a clip of 2 seconds. The tests then
 * change what may stop or hold the sound: the pitch, a pause, the node, the clip itself or its
 * loading.
 */
#include "engine/playback/Audio.h"

#include "support/engine/EngineTest.h"

using namespace engine;

namespace {

class AudioTest : public EngineTest {
protected:
    // Members are set up before this body runs, though they are declared below it, so both
    // pointers are valid here.
    AudioTest() {
        clip->length = 2;
        source->SetClip(clip);
    }
    AudioClip* clip = NewAsset<AudioClip>();
    AudioSource* source = Node::Create("sound")->Add<AudioSource>();
};

} // namespace

TEST_F(AudioTest, ASourcePlaysForTheLengthOfItsClip) {
    const struct {
        const char* what;
        float pitch, timeScale;
        bool loop;
        float start;
        // The pitch multiplies the step, the game's time scale doesn't. A loop folds the position
        // back into the clip: 1.7 + 0.5 = 2.2 becomes 0.2.
        std::vector<float> positions; // after each half second; 0 once it is silent
        bool playing;
    } cases[] = {
        {"once", 1, 1, false, 0, {0.5f, 1, 1.5f, 0}, false},
        {"in a pause of the game", 1, 0, false, 0, {0.5f, 1}, true},
        {"twice as fast", 2, 1, false, 0, {1, 0}, false},
        {"around and around", 1, 1, true, 1.2f, {1.7f, 0.2f, 0.7f}, true},
        {"from beyond the end", 1, 1, false, 9, {0}, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        source->Stop();
        source->pitch = c.pitch;
        source->loop = c.loop;
        Time::SetScale(c.timeScale);
        source->Play();
        // Has to follow Play, which begins at 0. A start beyond the end still counts as playing
        // until the next frame.
        source->SetPosition(c.start);
        EXPECT_TRUE(source->IsPlaying());
        for (const float position : c.positions) {
            Frame::Step(0.5f);
            EXPECT_NEAR(source->Position(), position, 1e-5f);
        }
        EXPECT_EQ(source->IsPlaying(), c.playing);
    }
}

TEST_F(AudioTest, WhatSilencesASource) {
    source->Play();
    Frame::Step(0.5f);
    source->Pause();
    Frame::Step(0.5f);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    Frame::Step(0.5f);
    EXPECT_FLOAT_EQ(source->Position(), 1); // went on
    source->Play();
    EXPECT_EQ(source->Position(), 0); // one that plays begins again

    source->GetNode()->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    source->GetNode()->SetActive(true);
    EXPECT_TRUE(source->IsPlaying()); // by itself
    EXPECT_EQ(source->Position(), 0);

    DestroyNow(clip);
    Frame::Step(0.5f);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, AClipOnTheWayHoldsTheSource) {
    clip->LoadUntilFrame(Time::FrameCount() + 3);
    source->Play();
    // Two frames pass without moving the position, and the source counts as playing all the while;
    // in the third the whole half second counts.
    Frame::Step(0.5f);
    Frame::Step(0.5f);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(source->Position(), 0);
    Frame::Step(0.5f);
    EXPECT_FLOAT_EQ(source->Position(), 0.5f);
}
