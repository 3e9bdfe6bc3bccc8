/*
 * Hands out sound players and keeps each one in use under a key that callers can look up. There
 * are two kinds, simple and fading, each with its own pool. TakePlayer reuses or creates a player
 * and enters it in m_SoundPlayerList, HandOut sets it up, and Destroy takes it off the list and
 * back into its pool. Volumes are held per type and passed to the running players when they
 * change. The PlaySnd event comes in through OnEventPlay, which leads to PlaySimpleSound or to the
 * music controller.
 */
#include "media/sound/MediaManager.h"

#include "base/Numbers.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/playback/Audio.h"
#include "engine/playback/Video.h"
#include "engine/render/Camera.h"
#include "logic/support/TimeAPI.h"
#include "media/sound/MusicController.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"

int MediaManager::OnCreate() {
    SetUpdate(false);
    soundCollection = engine::Node::Create("Sound_Collection");
    soundCollection->KeepAcrossSceneLoads();
    Man::Event().Register(EventDefine::PlaySnd, {this, &MediaManager::OnEventPlay});
    return 1;
}

void MediaManager::OnCleanUp() {
    // Comes before the pools are emptied, since a player given back through Destroy lands in them.
    StopSound(-1);
    for (Pool* pool : {&simplePlayerPool, &proPlayerPool})
        for (const auto& player : std::exchange(*pool, {}))
            if (player) player->DestroyGameObj();
    lastPlayTime.clear();
}

// Fire and forget: no key is returned and the player is set to destroy itself. The minimum
// interval is checked here, so a sound repeated too soon takes no player.
void MediaManager::PlaySimpleSound(SOUND_TYPE type, base::Vec3 position, int id, float volume, bool ignoreTime) {
    const auto row = id == 0 ? nullptr : TryGetSoundData(id, true);
    if (!row) return;
    SoundPlayer* player = nullptr;
    // With INVALID as the id, the row lookup and the test for a full list are skipped. A player
    // therefore always comes back, and the next lines need no null check.
    CreateSimpleSoundPlayer(player, type, INVALID, volume, false, true, ignoreTime);
    player->SetPosition(position);
    player->PlayByPlayData(*row);
}

int MediaManager::CreateSimpleSoundPlayer(SOUND_TYPE type, int play_sound_id, float volume, bool loop, bool autoDestroy,
                                          bool ignoreTimeScale) {
    SoundPlayer* player = nullptr;
    return CreateSimpleSoundPlayer(player, type, play_sound_id, volume, loop, autoDestroy, ignoreTimeScale);
}

// Gives the caller a player but doesn't start it; the id serves only to decide whether there is
// room. When the list is full, a 3D sound is refused, while one that isn't 3D stops the oldest 3D
// sound.
int MediaManager::CreateSimpleSoundPlayer(SoundPlayer*& player, SOUND_TYPE type, int play_sound_id, float volume,
                                          bool loop, bool autoDestroy, bool ignoreTimeScale) {
    player = nullptr;
    if (play_sound_id != INVALID) {
        // The interval is not checked, so asking for a player doesn't use up the sound's next
        // turn.
        const auto row = TryGetSoundData(play_sound_id, false);
        if (!row || (row->is3D && IsFull())) return INVALID;
        StopSingleSoundPlayer();
    }
    player = &TakePlayer(false);
    return HandOut(*player, type, volume, loop, autoDestroy, ignoreTimeScale);
}

int MediaManager::CreateFadeSoundPlayer(SOUND_TYPE type, int play_sound_id, float volume, bool loop, bool autoDestroy,
                                        bool ignoreTimeScale, bool forceCreat) {
    SoundPlayerPro* player = nullptr;
    return CreateFadeSoundPlayer(player, type, play_sound_id, volume, loop, autoDestroy, ignoreTimeScale, forceCreat);
}

int MediaManager::CreateFadeSoundPlayer(SoundPlayerPro*& player, SOUND_TYPE type, int /*play_sound_id*/, float volume,
                                        bool loop, bool autoDestroy, bool ignoreTimeScale, bool forceCreat) {
    player = nullptr;
    // Unlike the simple kind, this makes room first and refuses only if the list is still full
    // afterwards. forceCreat passes even then.
    StopSingleSoundPlayer();
    if (!forceCreat && IsFull()) return INVALID;
    player = &static_cast<SoundPlayerPro&>(TakePlayer(true));
    return HandOut(*player, type, volume, loop, autoDestroy, ignoreTimeScale);
}

SoundPlayer& MediaManager::TakePlayer(bool isFading) {
    Pool& pool = isFading ? proPlayerPool : simplePlayerPool;
    // Drops references whose player was destroyed while it lay in the pool, so the front one below
    // can be used.
    std::erase(pool, nullptr);
    SoundPlayer* player = pool.empty() ? nullptr : pool.front().Get();
    if (player) {
        pool.erase(pool.begin());
        player->Spwan();
    } else {
        player = isFading ? SoundPlayerPro::CreatPro() : SoundPlayer::Create();
        // Needed only for a new player; one from the pool came through Destroy and still has its
        // manager.
        player->manager_ = this;
    }
    // A fresh key for each use keeps a key from an earlier use from reaching the new owner's
    // sound.
    player->SoundKeyID = keys_.GeneratIntID();
    m_SoundPlayerList[player->SoundKeyID] = player;
    return *player;
}

// A reused player still carries its last user's values, so everything set here is set every time.
// CreateTime is what StopSingleSoundPlayer compares to find the oldest.
int MediaManager::HandOut(SoundPlayer& player, SOUND_TYPE type, float volume, bool loop, bool autoDestroy,
                          bool ignoreTimeScale) {
    player.SetTransParent(soundCollection.Get());
    player.SetValue(loop, volume, GetVolumeSetting(type), autoDestroy);
    player.SetToDefaultDis();
    player.CreateTime = ClientLogic::TimeAPI::GetTick();
    player.soundType = type;
    player.ignorTimeScale = ignoreTimeScale;
    player.DestroyOnLoad = false;
    return player.SoundKeyID;
}

// Stops at most one sound, and only when the list is full. Loops and sounds that are not 3D are
// spared, so it may find nothing to stop.
void MediaManager::StopSingleSoundPlayer() {
    if (!IsFull()) return;
    SoundPlayer* oldest = nullptr;
    std::uint32_t since = ClientLogic::TimeAPI::GetTick();
    for (const auto& [key, player] : m_SoundPlayerList) {
        // The search starts from the present tick, so a player made in this same tick is spared.
        // At tick 300, with players from 250 and 100, the one from 100 is chosen.
        if (!player || player->IsLoop() || !player->Is3D() || player->CreateTime >= since) continue;
        oldest = player.Get();
        since = player->CreateTime;
    }
    // Stopped only after the loop, because stopping may take the player off the list being walked.
    if (oldest) oldest->Stop(true);
}

SoundPlayer* MediaManager::GetSoundPlayer(int key_id) const {
    const auto found = m_SoundPlayerList.find(key_id);
    return found == m_SoundPlayerList.end() ? nullptr : found->second.Get();
}

// Null for an unknown key, and also for a key that belongs to a simple player.
SoundPlayerPro* MediaManager::GetFadeSoundPlayer(int key_id) const {
    return dynamic_cast<SoundPlayerPro*>(GetSoundPlayer(key_id));
}

// A copy, so that callers can stop or pause players while these leave the list. Its references can
// become empty on the way and have to be tested.
std::vector<base::Ref<SoundPlayer>> MediaManager::LivePlayers() const {
    std::vector<base::Ref<SoundPlayer>> players;
    for (const auto& [key, player] : m_SoundPlayerList) players.push_back(player);
    return players;
}

void MediaManager::Destroy(SoundPlayer* player) {
    // The erase doubles as a test: a player already given back is no longer listed, so a second
    // call can't put it into the pool twice.
    if (!player || m_SoundPlayerList.erase(player->SoundKeyID) == 0) return;
    Pool& pool = dynamic_cast<SoundPlayerPro*>(player) ? proPlayerPool : simplePlayerPool;
    player->Release();
    // A full pool takes no more, and the player is destroyed instead.
    if (pool.size() >= MAX_POOL_AMOUNT) return player->DestroyGameObj();
    player->SetTransParent(soundCollection.Get()); // its owner's node may go
    player->EndLife();
    pool.emplace_back(player);
}

// With -1 it stops all. With another id it stops just the first player found with that sound, even
// if several are playing it.
void MediaManager::StopSound(int id) {
    auto players = LivePlayers();
    if (id != -1) {
        const auto first =
            std::ranges::find_if(players, [=](const auto& player) { return player && player->CurrentPlayID() == id; });
        if (first != players.end()) (*first)->Stop(true);
        return;
    }
    for (; !players.empty(); players.pop_back())
        if (players.back()) players.back()->Stop(true);
}

void MediaManager::PauseSound(SOUND_TYPE type, bool pause) {
    for (const auto& player : LivePlayers())
        if (player && player->soundType == type) player->Pause(pause);
}

// Reaches the players already running; a new one gets its type's volume in HandOut.
void MediaManager::SetGlobeVolume(SOUND_TYPE type, float value) {
    base::At(soundGlobeVolume, type) = value;
    ApplyVolume(type);
}

void MediaManager::ApplyVolume(SOUND_TYPE type) {
    for (const auto& [key, player] : m_SoundPlayerList)
        if (player && player->soundType == type) player->SettingVolume(GetVolumeSetting(type));
}

// Leaves the volumes set per type untouched, so they hold again after unmuting. A new sound type
// has to join this list, or its running players won't follow.
void MediaManager::Mute(bool mute) {
    globleVolume = mute ? 0.0f : 1.0f;
    for (const SOUND_TYPE type : {SOUND_TYPE::FX, SOUND_TYPE::MUSIC, SOUND_TYPE::UI, SOUND_TYPE::VOICE})
        ApplyVolume(type);
}

base::Shared<SoundPlayData> MediaManager::GetOrignData(int id) { return SoundPlayConfig::Instance().GetRandomData(id); }

// Null means that nothing should play: no row, a row without a resource, or a repeat that comes
// too soon. The interval is counted per id.
base::Shared<SoundPlayData> MediaManager::TryGetSoundData(int id, bool check_play_time) {
    auto row = GetOrignData(id);
    if (!row || row->soundResID == 0) return nullptr;
    if (row->minInterval == 0 || !check_play_time) return row;
    const float now = engine::Time::Now();
    // Enters the present time only if the id has none yet; otherwise the old time stays for the
    // comparison.
    const auto [last, isFirst] = lastPlayTime.try_emplace(id, now);
    // With an interval of 0.5 and a last play at 10.0, a request at 10.3 is refused and one at
    // 10.6 passes. Exactly 0.5 is still too soon.
    if (!isFirst && now - last->second <= row->minInterval) return nullptr;
    // Only a granted request moves the time on, so constant asking doesn't put off the next play.
    last->second = now;
    return row;
}

engine::AudioListener* MediaManager::Listener() {
    // Looked up again once the reference is empty, as when the camera's node has gone. Without a
    // main camera the result is null.
    if (!listener)
        if (const engine::Camera* camera = engine::Camera::Main())
            listener = camera->GetNode()->Get<engine::AudioListener>();
    return listener.Get();
}

// Type, id, then volume and place as far as they are given. The type behind the last kind of sound is music.
void MediaManager::OnEventPlay(EventDefine, const base::VariantList& param) {
    if (param.size() < 2) return;
    const auto number = [&](std::size_t i, float missing) {
        // A missing value and an unreadable one differ: without a volume the sound plays at 1, but
        // text that is no number gives 0.
        return i < param.size() ? base::ParseFloat(param[i].Print()).value_or(0) : missing;
    };
    const auto type = static_cast<SOUND_TYPE>(base::ParseInt32(param[0].Print()).value_or(0));
    const int id = base::ParseInt32(param[1].Print()).value_or(0);
    // For music the third value is a switch, on only at exactly 1. For the other types it is the
    // volume, so 0.5, 10, 0, 4 after the id mean half volume at (10, 0, 4). Types outside the
    // range are ignored.
    if (type == SOUND_TYPE::MAX)
        MusicController::Instance().PlayBG(id, number(2, 0) == 1);
    else if (type >= SOUND_TYPE::FX && type < SOUND_TYPE::MAX)
        PlaySimpleSound(type, number(3, 0), number(4, 0), number(5, 0), id, number(2, 1));
}

// Goes straight to the engine; the running sound players are neither paused nor muted here.
bool MediaManager::PlayMovie(const std::string& path, engine::VideoControls controlMode,
                             engine::VideoScaling scalingMode) {
    return engine::Video::PlayFullScreen(path, {0, 0, 0, 1}, controlMode, scalingMode);
}
