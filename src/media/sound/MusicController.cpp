/*
 * Steps the music through a small state machine, with Update registered at KemoUpdate.
 * PlayMusicByData begins a row with its prelude, or straight with its loop if it has none. During
 * a prelude, Update watches how much of the clip is left, then starts the loop in silence and
 * hands over to it, or jumps to the next piece. Players are kept as keys and looked up again at
 * each use, since a sound may have ended in between.
 */
#include "media/sound/MusicController.h"

#include "common/framework/Man.h"
#include "common/time/KemoUpdate.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceManager.h"

using namespace Com::Res;

namespace {

// Seconds; the last three before the end of a prelude.
constexpr float CrossFadeTime = 3, ClipKeepTime = 5;
// In a prelude of 60 seconds a jump comes at 56; a loop starts unheard at 57 and is heard from 59.
// JumpLead exceeds CrossFadeTime, so the old piece has faded before its clip runs out.
constexpr float JumpLead = 4, LoopStartLead = 3, HandOverLead = 1;

SoundPlayerPro* Player(int key) { return key != -1 && Man::Media() ? Man::Media()->GetFadeSoundPlayer(key) : nullptr; }

/// The limit of sounds never refuses music.
int CreatPlayer() {
    if (!Man::Media()) return -1;
    SoundPlayerPro* player = nullptr;
    const int key = Man::Media()->CreateFadeSoundPlayer(player, SOUND_TYPE::MUSIC, -1, 1, true, true, true, true);
    player->SetIs3D(false);
    player->ResKeepTime = ClipKeepTime;
    return key;
}

void FadeOut(int key, float time = CrossFadeTime) {
    if (SoundPlayerPro* player = Player(key)) player->Stop(time, true);
}

bool EndsWithin(const SoundPlayer& player, float seconds) {
    // Without the test for a length, a clip of length 0 would count as ending at once: 0 >= 0 - 3.
    return player.GetLength() > 0 && player.CurrentTime() >= player.GetLength() - seconds;
}

} // namespace

MusicController::MusicController() { KemoUpdate::Creat({this, &MusicController::Update}, "MusicController"); }

int MusicController::CurrentBG() const { return currentBGData ? currentBGData->ID : 0; }
int MusicController::Current() const { return currentMusicData ? currentMusicData->ID : 0; }

/// False for a piece that plays once and is over, so that it can begin anew.
bool MusicController::IsPlaying(int musicPlayID) const {
    if (!currentMusicData || Current() != musicPlayID) return false;
    const MusicData& row = *currentMusicData;
    // A jump counts only during Prelude. In CrossToNext none is to come, so such a piece is over
    // when its prelude is.
    const bool isFollowed = row.loopMusicRes != 0 || (row.jumpID != 0 && state == MusicState::Prelude);
    return !isPreludeOver || isFollowed || row.startMusicRes == 0;
}

void MusicController::PlayBG(int musicPlayID, bool force) {
    if (force) isPlayTheme = false;
    if (IsPlaying(musicPlayID)) {
        wantedBG = musicPlayID; // it may play as a theme, and the place wants it after that, too
        return;
    }
    const auto row = MusicPlayConfig::Instance().GetData(musicPlayID);
    if (!row) return;
    currentBGData = row;
    if (!isPlayTheme) PlayMusicByData(row);
}

void MusicController::PlayTheme(int musicPlayID) {
    const auto row = MusicPlayConfig::Instance().GetData(musicPlayID);
    if (!row || IsPlaying(musicPlayID)) return;
    isPlayTheme = true;
    PlayMusicByData(row);
}

void MusicController::RecoverBG() {
    // Cleared first, or PlayBG below would only note the piece and not play it. After a jump from
    // a theme the flag is already false, and isLedTo stands in for it.
    const bool isOfTheme = std::exchange(isPlayTheme, false) || isLedTo;
    if (currentBGData)
        PlayMusicByData(currentBGData);
    else if (wantedBG != 0)
        PlayBG(wantedBG);
    else if (isOfTheme)
        Stop(); // the place has no music of its own
}

void MusicController::Stop() {
    ClearLoopMusicUse();
    FadeOut(std::exchange(currentPlayerid, -1));
    FadeOut(std::exchange(loopPlayerID, -1));
    isPlayTheme = false;
    wantedBG = 0;
    state = MusicState::Stop;
    currentBGData = currentMusicData = nullptr;
}

void MusicController::PlayMusicByData(base::Shared<MusicData> data) {
    currentMusicData = data;
    isLedTo = false;
    ClearLoopMusicUse();
    if (data->startMusicRes == 0) {
        PlayMusic(data->loopMusicRes, data->loopVolume, true);
        state = MusicState::MainLoop;
        return;
    }
    PlayMusic(data->startMusicRes, data->startVolume, false);
    // Set only after PlayMusic, which reads the old state to see whether the loop of the piece
    // before is still silent.
    state = MusicState::Prelude;
    isPreludeOver = false;
    if (SoundPlayerPro* prelude = Player(currentPlayerid)) prelude->OnPlayEnd = {this, &MusicController::OnPlayerEnd};
    if (data->loopMusicRes != 0) AssetsLoadManager::Instance().StartLoad(m_LoopLoader, data->loopMusicRes, 0, {}, this);
}

void MusicController::PlayMusic(int soundID, float volume, bool loop) {
    if (soundID == 0) return;
    FadeOut(currentPlayerid);
    // In CrossToLoop the loop can't be heard yet, so it needs no fade.
    FadeOut(loopPlayerID, state == MusicState::CrossToLoop ? 0 : CrossFadeTime);
    currentPlayerid = CreatPlayer();
    if (SoundPlayerPro* player = Player(currentPlayerid)) player->Play(soundID, loop, volume, CrossFadeTime, 0);
}

void MusicController::OnResourcePrepare(BaseAssetsLoader*, int, int resID, const base::Variant&) {
    ClearLoopMusicUse();
    engine::AudioClip* clip = nullptr;
    m_LoopUseID = EngineObjectManager::Instance().GetEngineObject(resID, clip);
}

void MusicController::ClearLoopMusicUse() {
    AssetsLoadManager::Instance().Recycle(m_LoopLoader);
    EngineObjectManager::Instance().ReturnEngineObject(m_LoopUseID);
}

/// Of the prelude. Whoever stops it wants silence.
void MusicController::OnPlayerEnd(SoundPlayer& player) {
    // Counts only if the clip ran out by itself: the key rules out a prelude that has been
    // replaced, the length one without a clip, and the source one stopped midway. PlayMusicByData
    // clears the flag again.
    isPreludeOver |= player.SoundKeyID == currentPlayerid && player.GetLength() > 0 && !player.Source().IsPlaying();
}

/// When it was over within a single frame.
void MusicController::GoOnAfterPrelude() {
    if (currentMusicData->loopMusicRes != 0) {
        ClearLoopMusicUse();
        PlayMusic(currentMusicData->loopMusicRes, currentMusicData->loopVolume, true);
        state = MusicState::MainLoop;
    } else if (currentMusicData->jumpID != 0) {
        JumpOn();
    }
}

/// The next piece ends a theme, but the background remains the one to come back to.
void MusicController::JumpOn() {
    const auto before = currentMusicData;
    // Taken before PlayBG overwrites it all. With background 1 and theme 5 leading to 6 and then
    // 7, the first jump is known by isPlayTheme, the second by isLedTo and a background other than
    // 6; both restore 1. If background 1 leads to 2, then 2 becomes the background.
    const bool isOfTheme = isPlayTheme || (isLedTo && currentBGData != before);
    const auto background = currentBGData;
    PlayBG(before->jumpID, true);
    if (isOfTheme) currentBGData = background;
    isLedTo = currentMusicData != before;
    const MusicData& next = *currentMusicData;
    const bool goesOn = next.startMusicRes != 0 && (next.loopMusicRes != 0 || next.jumpID != 0);
    // Prelude stays only for a new piece that itself leads on. Otherwise, as with an unknown
    // jumpID that changed nothing, Update has to rest, or it would try the jump again in each
    // frame.
    if (!isLedTo || !goesOn) state = MusicState::CrossToNext;
}

/// A short piece is left while it has hardly faded in. In a circle of them that happens once, or nothing would be
/// heard.
bool MusicController::IsTimeToJump(const SoundPlayer& prelude) {
    if (!EndsWithin(prelude, JumpLead)) return false;
    const bool isShort = prelude.GetLength() < JumpLead + CrossFadeTime / 2;
    if (!isLedTo || !isShort) passedOver.clear();
    // Short means under 5.5 seconds: a piece of 5 would be left at 1, a third into its fade. If
    // two such pieces lead to each other, each is left early once; the next time insert fails, the
    // piece plays out, and GoOnAfterPrelude makes the jump.
    return !isShort || passedOver.insert(currentMusicData->ID).second;
}

void MusicController::Update() {
    if (state != MusicState::Prelude && state != MusicState::CrossToLoop) return;
    SoundPlayerPro* prelude = Player(currentPlayerid);
    if (state == MusicState::Prelude && isPreludeOver && currentMusicData) return GoOnAfterPrelude();
    if (state == MusicState::Prelude && prelude && currentMusicData) {
        if (currentMusicData->loopMusicRes != 0) {
            if (EndsWithin(*prelude, LoopStartLead)) StartLoop(*prelude);
        } else if (currentMusicData->jumpID != 0 && IsTimeToJump(*prelude)) {
            JumpOn();
        }
    }
    // After a long frame the prelude may be over already.
    if (state == MusicState::CrossToLoop && (!prelude || EndsWithin(*prelude, HandOverLead))) HandOverToLoop(prelude);
}

void MusicController::StartLoop(const SoundPlayerPro& prelude) {
    state = MusicState::CrossToLoop;
    startCrossTime = prelude.CurrentTime();
    loopPlayerID = CreatPlayer();
    ClearLoopMusicUse();
    SoundPlayerPro& loop = *Player(loopPlayerID);
    loop.SetSilent(true);
    loop.Play(currentMusicData->loopMusicRes, true, currentMusicData->loopVolume, 0, 0);
}

void MusicController::HandOverToLoop(SoundPlayerPro* prelude) {
    state = MusicState::MainLoop;
    if (SoundPlayerPro* loop = Player(loopPlayerID)) {
        // Sets the loop by the prelude's clock, not its own: started at 57 and handed over at 59,
        // it goes on from second 2.
        if (prelude && prelude->CurrentTime() > startCrossTime)
            loop->SetCurrentTime(prelude->CurrentTime() - startCrossTime);
        // The loop is heard before the prelude stops below, so no gap opens between them.
        loop->SetSilent(false);
    }
    if (prelude) prelude->Stop();
}

void MusicController::AddPlayID(const SoundPlayer& player) {
    ResourceManager::Instance().SetResStatic(this, player.CurrentPlaySoundID(), true);
}

void MusicController::RemovePlayID(const SoundPlayer& player) {
    ResourceManager::Instance().SetResStatic(this, player.CurrentPlaySoundID(), false);
}
