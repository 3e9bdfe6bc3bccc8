/*
 * Plays sounds at places of a map through players that are looked up by id at each use, as there
 * may be none by then. SceneSound steps from Delay to Playing to Pause and back to Playing, frame
 * by frame.
 */
#include "world/scene/SceneSounds.h"

#include "common/framework/Man.h"
#include "common/nodes/GizmosDrawFunction.h"
#include "engine/core/Time.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"

SoundPlayer* SceneSoundBase::Player() const { return Man::Media() ? Man::Media()->GetSoundPlayer(playerid) : nullptr; }

void SceneSoundBase::StartPlayer(bool loop) {
    OnRelease();
    playerid = base::Deref(Man::Media()).CreateSimpleSoundPlayer(SOUND_TYPE::FX, soundID, volume, loop, false, true);
    SoundPlayer* player = Player();
    if (!player) return;
    player->DestroyOnLoad = false;
    player->SetFollowParent(this);
    player->PlayByPlayID(soundID);
    player->SetDistance(minDistance, maxDistance);
}

void SceneSoundBase::OnRelease() {
    if (SoundPlayer* player = Player()) player->Stop(true);
    playerid = -1;
}

void SceneSoundBase::OnDrawGizmos() {
    for (const float radius : {minDistance, maxDistance})
        GizmosDrawFunction::Draw2DShpereLine(GetNode()->Position(), base::Vec3::Up, radius);
}

void SceneSound::OnReset() {
    state = StartActive ? State::Delay : State::Idle;
    timeCount = 0;
    OnRelease();
}

void SceneSound::OnFrame() {
    if (state == State::Delay || state == State::Pause) {
        // timeCount runs against startDelay before the first sound and against idleTime after it:
        // with a startDelay of 2 and a drawn pause of 5, the sound starts after 2 seconds and
        // again 5 seconds after its end was noticed.
        if ((timeCount += engine::Time::Delta()) < (state == State::Delay ? startDelay : idleTime)) return;
        timeCount = 0;
        state = State::Playing;
        StartPlayer(false); // that of the time before went back to the others at its end
    }
    // A player that couldn't be made counts as finished, so the next try comes after a pause.
    if (state != State::Playing || (Player() && Player()->IsInPlaying())) return;
    state = State::Pause;
    idleTime = idleRange.GetRandomValue();
}
