/*
 * Starts and stops one sound as the time of its owner passes. Init picks the shape from the first
 * row of the id, SetTime moves the clock, and Update compares it with the row's start and end.
 * Each shape has its own slot with the key of its player, and letting go of a player first resets
 * that key. SoundPlayEx drives the same steps from timers.
 */
#include "media/sound/SoundPlay.h"

#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"

namespace {

constexpr float LoopFadeTime = 0.2f, EffectKeepTime = 60; // seconds

SoundPlayer* PlayerOf(int key) { return key != -1 && Man::Media() ? Man::Media()->GetSoundPlayer(key) : nullptr; }

} // namespace

void SoundPlay::Init(int playID, float length, bool loop, base::Ref<Common::ITransformObject> soundRoot) {
    RootObj = soundRoot;
    clock_.Start(length, loop);
    shape = Shape::Nothing;
    const auto* rows = playID == 0 ? nullptr : SoundPlayConfig::Instance().GetData(playID);
    if (!rows) return;
    if (rows->front()->loop) {
        shape = Shape::Loop;
        loopPlay.isStartPlay = loopPlay.isEndPlay = false;
        loopPlay.playData = rows->front();
    } else {
        shape = Shape::Once;
        // Comes before the new row is stored, because LetGoOnce reads endDestroy from the row that
        // the old player was started with.
        LoopEnd();
        oncePlay.playData = rows->front();
    }
}

void SoundPlay::LoopEnd() {
    oncePlay.isStartPlay = false;
    LetGoOnce();
}

void SoundPlay::SetTime(float t, bool autoLoop) {
    if (!autoLoop) return clock_.SetNow(t);
    const auto playDue = [this] {
        if (IsEffective()) Update();
    };
    clock_.Advance(t, playDue, [this] {
        LoopEnd();
        // A loop that hasn't been cut sounds on into the next pass; only one that was cut may
        // start again.
        if (loopPlay.isEndPlay) loopPlay.isStartPlay = loopPlay.isEndPlay = false;
    });
}

void SoundPlay::Update() {
    const float time = clock_.Now();
    if (shape == Shape::Once && !oncePlay.isStartPlay && time >= oncePlay.playData->soundStartTime) StartOnce();
    if (shape != Shape::Loop || loopPlay.isEndPlay) return;
    const SoundPlayData& row = *loopPlay.playData;
    // A row from 1 to 4 on a length of 10 is cut at 4; with an end of 0, or of 10 and more, it
    // goes on until End. The end is tested before the start, so a step from 0.5 to 5 plays
    // nothing.
    if (row.soundEndTime > row.soundStartTime && row.soundEndTime < clock_.Length() && time >= row.soundEndTime) {
        loopPlay.isEndPlay = true;
        if (auto* player = static_cast<SoundPlayerPro*>(PlayerOf(loopPlay.playerid))) player->Stop(LoopFadeTime, false);
    } else if (!loopPlay.isStartPlay && time >= row.soundStartTime) {
        StartLoop();
    }
}

void SoundPlay::StartOnce() {
    // Set before the attempt, so that a refused sound isn't tried again in each frame.
    oncePlay.isStartPlay = true;
    LetGoOnce();
    if (!Man::Media()) return;
    const int id = oncePlay.playData->ID;
    SoundPlayer* player = nullptr;
    oncePlay.playerid = Man::Media()->CreateSimpleSoundPlayer(player, SOUND_TYPE::FX, id, 1, true, false, true);
    if (!player) return;
    player->ResKeepTime = EffectKeepTime;
    player->SetFollowParent(RootObj);
    player->PlayByPlayID(id);
}

void SoundPlay::StartLoop() {
    loopPlay.isStartPlay = true;
    LetGoLoop();
    if (!Man::Media()) return;
    const int id = loopPlay.playData->ID;
    SoundPlayerPro* player = nullptr;
    loopPlay.playerid = Man::Media()->CreateFadeSoundPlayer(player, SOUND_TYPE::FX, id, 1, true, false, true);
    if (!player) return;
    player->ResKeepTime = EffectKeepTime;
    player->SetFollowParent(RootObj);
    player->PlayByPlayID(id, LoopFadeTime);
}

void SoundPlay::LetGoOnce() {
    SoundPlayer* player = PlayerOf(std::exchange(oncePlay.playerid, -1));
    if (!player) return;
    // Created without autoDestroy while the owner held its key; from here on nobody does, so the
    // player has to go by itself.
    player->autoDestroy = true;
    player->SetFollowParent(nullptr);
    if (oncePlay.playData->endDestroy) player->Stop();
}

void SoundPlay::LetGoLoop() {
    auto* player = static_cast<SoundPlayerPro*>(PlayerOf(std::exchange(loopPlay.playerid, -1)));
    if (!player) return;
    player->SetFollowParent(nullptr);
    player->Stop(LoopFadeTime, true);
}

void SoundPlay::End() {
    shape = Shape::Nothing;
    RootObj = nullptr;
    LetGoOnce();
    LetGoLoop();
}

void SoundPlay::DestroySound() {
    // The keys are reset here, so End finds no player left to fade and only clears the rest.
    for (Slot* slot : {&oncePlay, &loopPlay})
        if (SoundPlayer* player = PlayerOf(std::exchange(slot->playerid, -1))) Man::Media()->Destroy(player);
    End();
}

void SoundPlayEx::Init(float totalTime, int playID, float length, bool loop,
                       base::Ref<Common::ITransformObject> soundRoot) {
    // A sound still running is ended with its timers before new ones replace them, and Start works
    // again afterwards.
    Stop();
    SoundPlay::Init(playID, length, loop, soundRoot);
    timer1 = Utils::IntervalTimer::Create(DeltaTime(), {this, &SoundPlayEx::OnStep}, false);
    timer2 =
        totalTime > 0 ? Utils::IntervalTimer::Create(totalTime, {this, &SoundPlayEx::InternalEnd}, false) : nullptr;
}

void SoundPlayEx::OnStep(Utils::Timer& timer) {
    SetTime(timer.Elapse());
    Update();
}

void SoundPlayEx::Start() {
    if (std::exchange(State, SoundPlayExState::Running) == SoundPlayExState::Running) return;
    for (const auto& timer : {timer1, timer2})
        if (timer) timer->Active();
}

void SoundPlayEx::Stop() {
    if (State != SoundPlayExState::Running) return;
    // Changed before End, so that a further Stop returns at once.
    State = SoundPlayExState::Ending;
    End();
    StopTimers();
}

void SoundPlayEx::StopTimers() {
    // The timers call back into this object, which is why the destructor comes here too.
    for (const auto& timer : {timer1, timer2})
        if (timer) timer->Cleanup();
}
