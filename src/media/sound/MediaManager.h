#pragma once

#include "base/Shared.h"
#include "base/Variant.h"
#include "common/framework/EventDefine.h"
#include "common/framework/LogicObject.h"
#include "common/objects/IDGenerator.h"
#include "media/sound/SoundType.h"

#include <array>
#include <map>
#include <memory_resource>

namespace engine {
class AudioListener;
class Node;
enum class VideoControls;
enum class VideoScaling;
} // namespace engine
class SoundPlayer;
class SoundPlayerPro;
struct SoundPlayData;

/// Plays the sounds of the client, by their ids in SoundPlayConfig: once and forgotten, or on a player that the caller
/// drives. Callers keep the player's key, which finds nothing once the sound has ended. What can't be played is left
/// out in silence.
class MediaManager : public LogicObject {
public:
    static constexpr int INVALID = -1;

    int OnCreate() override;
    /// Ends all sounds and drops the players, with the scene.
    void OnCleanUp();

    /// 0 stands for no sound. The volume holds only until the clip starts; then its row decides.
    void PlaySimpleSound(SOUND_TYPE type, base::Vec3 position, int id, float volume, bool ignoreTime = true);
    void PlaySimpleSound(SOUND_TYPE type, float x, float y, float z, int id, float volume, bool ignoreTime = true) {
        PlaySimpleSound(type, {x, y, z}, id, volume, ignoreTime);
    }

    // The key of a player that waits to be told what to play, or -1. At the limit the oldest sound of the world gives
    // way, if there is one.
    /// Refused for an unknown sound, and at the limit for a 3D one. Nothing is checked for the id -1.
    int CreateSimpleSoundPlayer(SOUND_TYPE type, int play_sound_id, float volume, bool loop, bool autoDestroy,
                                bool ignoreTimeScale);
    int CreateSimpleSoundPlayer(SoundPlayer*& player, SOUND_TYPE type, int play_sound_id, float volume, bool loop,
                                bool autoDestroy, bool ignoreTimeScale);
    /// Refused when none gives way, unless forced.
    int CreateFadeSoundPlayer(SOUND_TYPE type, int play_sound_id, float volume, bool loop, bool autoDestroy,
                              bool ignoreTimeScale, bool forceCreat = false);
    int CreateFadeSoundPlayer(SoundPlayerPro*& player, SOUND_TYPE type, int play_sound_id, float volume, bool loop,
                              bool autoDestroy, bool ignoreTimeScale, bool forceCreat = false);
    /// Null for one that has ended.
    SoundPlayer* GetSoundPlayer(int key_id) const;
    /// Also null for a simple one.
    SoundPlayerPro* GetFadeSoundPlayer(int key_id) const;
    int LiveCount() const { return static_cast<int>(m_SoundPlayerList.size()); }
    int PooledCount() const { return static_cast<int>(simplePlayerPool.size() + proPlayerPool.size()); }

    /// The oldest player of that sound; -1 stops them all.
    void StopSound(int id);
    void PauseSound(SOUND_TYPE type, bool pause);
    /// Takes a player back, without its end callback.
    void Destroy(SoundPlayer* player);

    void SetGlobeVolume(SOUND_TYPE type, float value);
    void ApplyVolume(SOUND_TYPE type);
    /// 0 while muted.
    float GetVolumeSetting(SOUND_TYPE type) const { return base::At(soundGlobeVolume, type) * globleVolume; }
    void Mute(bool mute);
    void SetMaxSoundNum(int num) { MAX_SOUND_NUM = num; }

    /// One of the id's rows; null for silence, and on request when the sound has played too recently.
    base::Shared<SoundPlayData> TryGetSoundData(int id, bool check_play_time);
    static base::Shared<SoundPlayData> GetOrignData(int id);
    /// Null without a main camera.
    engine::AudioListener* Listener();
    static bool PlayMovie(const std::string& path, engine::VideoControls controlMode, engine::VideoScaling scalingMode);

private:
    friend class SoundPlayer;
    using Pool = std::vector<base::Ref<SoundPlayer>>; // oldest first
    static constexpr std::size_t MAX_POOL_AMOUNT = 30;

    SoundPlayer& TakePlayer(bool isFading);
    int HandOut(SoundPlayer& player, SOUND_TYPE type, float volume, bool loop, bool autoDestroy, bool ignoreTimeScale);
    void StopSingleSoundPlayer();
    bool IsFull() const { return LiveCount() >= MAX_SOUND_NUM; }
    /// A copy, for calls that may end players or make new ones.
    std::vector<base::Ref<SoundPlayer>> LivePlayers() const;
    void OnEventPlay(EventDefine eveID, const base::VariantList& param);

    std::pmr::unsynchronized_pool_resource memory_;
    std::pmr::map<int, base::Ref<SoundPlayer>> m_SoundPlayerList{&memory_};
    Pool simplePlayerPool, proPlayerPool;
    Common::IDGenerator keys_;
    std::map<int, float> lastPlayTime; // game time, of sounds with a least interval
    std::array<float, static_cast<std::size_t>(SOUND_TYPE::MAX)> soundGlobeVolume{1, 1, 1, 1};
    float globleVolume = 1;
    int MAX_SOUND_NUM = 20;
    base::Ref<engine::Node> soundCollection;
    base::Ref<engine::AudioListener> listener;
};
