#pragma once

#include "base/Shared.h"
#include "common/nodes/TransformObject.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "engine/playback/Audio.h"
#include "media/sound/SoundType.h"
#include "media/visuals/FadeValue.h"
#include "resources/bundles/AssetsLoadManager.h"

class MediaManager;
struct SoundPlayData;

enum class PLAY_STATE { IDLE = 0, WAIT_RES = 1, PLAY = 2, PAUSE = 3, WAIT_DECAY = 4, END = 5, DIE = 6 };

/// Plays one sound on a node of its own, and goes back to the media manager when that has ended, can't be had, or
/// hasn't been named within ten seconds; nor may the clip of a single sound take longer. So any call may be the
/// player's last.
class SoundPlayer : public Com::Base::BaseKemoBehaviour,
                    public Common::IPoolObject,
                    public Com::Res::IResourceRequestEvent {
public:
    SoundPlayer() { Wants(EachFrame); }
    base::Life Life() const override { return Tracked::Life(); }

    void PlayByPlayID(int playID);
    void PlayByPlayID(int playID, base::Vec3 position);
    void PlayByPlayData(const SoundPlayData& data);
    /// The clip of a resource.
    void Play(int id, float volume);
    void Play(engine::AudioClip* clip, float volume);
    /// The clip that it has.
    void Play();
    /// Going on counts as another start.
    virtual void Pause(bool pause);
    void Stop() { EndPlay(); }
    void Stop(bool autoDestroySound);

    PLAY_STATE State() const { return state; }
    bool IsDead() const { return state == PLAY_STATE::DIE; }
    bool IsInPlaying() const { return state != PLAY_STATE::END; }
    int CurrentPlayID() const { return currentPlayID; }
    /// The resource of its clip.
    int CurrentPlaySoundID() const { return currentPlaySoundID; }
    bool IsLoop() const { return audioSource->loop; }
    engine::AudioSource& Source() const { return *audioSource; }

    // What is heard is the sound's own volume times that of its type.
    void SetValue(bool loop, float volume, float settingVolume, bool autodestroy);
    virtual void SettingVolume(float volume);
    virtual void SetVolumeMax() { SetVolume(MaxVoume()); }
    virtual void SetSilent(bool value);
    bool IsSlient() const { return isSilent; }
    float Volume() const { return audioSource->volume; }
    void SetVolume(float volume) { audioSource->volume = base::Clamp01(volume); }
    float MaxVoume() const { return isSilent ? 0 : orignVolume * currentVolume; }
    float OrignVolume() const { return orignVolume; }
    void SetOrignVolume(float volume) { orignVolume = volume; }

    void SetPosition(base::Vec3 position) { GetNode()->SetPosition(position); }
    /// Takes its position from now on; null for none.
    void SetFollowParent(base::Ref<Common::ITransformObject> targetParent);
    Common::ITransformObject* Parent() const { return parent.Get(); }
    void SetTransParent(engine::Node* targetParent, bool autoZero = true);
    void SetParentEmpty() { GetNode()->SetParent(nullptr); }
    void SetDistance(float min, float max);
    void SetToDefaultDis();
    float CurrentMinDis() const { return audioSource->minDistance; }
    float CurrentMaxDis() const { return audioSource->maxDistance; }
    bool Is3D() const { return audioSource->spatialBlend != 0; }
    void SetIs3D(bool value);

    // Seconds; 0 without a clip.
    float GetLength() const;
    float Lengh() const { return GetLength(); }
    float CurrentTime() const { return audioSource->Position(); }
    void SetCurrentTime(float seconds);
    engine::ReverbPreset GetRverbType() const {
        return reverbFilter ? reverbFilter->preset : engine::ReverbPreset::Off;
    }

    void Spwan() override;
    void Recycle() override { Release(); }
    void Release() override;

    int SoundKeyID = 0;
    base::Delegate<void(SoundPlayer&)> OnPlayStart, OnPlayEnd;
    bool DestroyOnLoad = true, autoDestroy = false; // the owner's marks; they change nothing
    float ResKeepTime = -1;                         // seconds that the clip stays loaded afterwards
    SOUND_TYPE soundType = SOUND_TYPE::FX;
    bool ignorTimeScale = true; // else the pitch follows the game's time
    std::uint32_t CreateTime = 0;

protected:
    template<class Player>
    static Player* CreateOnNode();
    /// Null when the player has ended instead.
    base::Shared<SoundPlayData> RowOrEnd(int playID);
    void TakeRow(const SoundPlayData& data);
    /// False when the player has ended instead.
    bool TakeClip(engine::AudioClip* clip, float volume);
    virtual void OnClip(engine::AudioClip* clip, float volume) { Play(clip, volume); }
    void StartPlay();
    void EndPlay();
    /// A frame in the state PLAY.
    virtual void StepPlay();
    bool IsSounding() const;

    PLAY_STATE state = PLAY_STATE::IDLE;
    bool isSilent = false, currentPlayLoop = false;
    float orignVolume = 1, currentVolume = 1;

private:
    friend class MediaManager;
    static SoundPlayer* Create();
    void DestroyGameObj();
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;
    void OnFrame() final;
    void OnDestroyed() override;
    void ClearSound();
    void Follow();
    void TryStartDecay();
    float CalDecayLevel() const;

    base::Ref<MediaManager> manager_;
    base::Ref<engine::AudioSource> audioSource;
    base::Ref<Common::ITransformObject> parent;
    Com::Res::AssetsLoadManager::Loader m_Loader;
    int m_UseID = 0;
    int currentPlayID = 0, currentPlaySoundID = 0;
    float currentPlayVolume = 1; // while the clip loads
    bool currentPlay3D = false;
    float idleTimeCount = 0;

    // Far sounds echo.
    base::Ref<engine::ReverbFilter> reverbFilter;
    float decayMinDis = 0, decayMaxDis = 0, decayTimeCount = 0;
    bool isDecaying = false;
};

/// A player that fades in and out, and has a further volume that can be moved; all in real time. It never echoes.
class SoundPlayerPro final : public SoundPlayer {
public:
    SoundPlayerPro() { crossFade.useRealTime = adjustFade.useRealTime = true; }

    using SoundPlayer::Play;
    using SoundPlayer::PlayByPlayID;
    using SoundPlayer::Stop;
    void PlayByPlayID(int playID, float fadeInTime);
    void Play(int id, float volume, float fadeInTime, float startTime);
    void Play(int id, bool loop, float volume, float fadeInTime, float startTime);
    void Play(engine::AudioClip* clip, float volume, float startTime, float fadeInTime);
    /// The clip that it has, from its start and from the present volume.
    void Play(float fadeTime);
    /// The time is that from full volume. One that doesn't sound yet ends at once.
    void Stop(float fadeTime, bool autoDestroySound);
    void Pause(bool pause) override;

    void AdjustVolume(float volume, float time);
    /// How far it is faded in, 0 to 1.
    float GetCurrentVolumeScale() const;
    void SettingVolume(float volume) override;
    void SetVolumeMax() override;
    void SetSilent(bool value) override;
    void SetFadeEasingType(engine::EaseType inType, engine::EaseType outType);

    void Spwan() override;

private:
    friend class MediaManager;
    static SoundPlayerPro* CreatPro();
    void OnClip(engine::AudioClip* clip, float volume) override;
    void StepPlay() override;
    void FadeInFrom(float scale, float fadeTime);

    FadeValue crossFade, adjustFade;
    float currentAdjustVolume = 1;
    float currentPlayFadeInTime = 0, currentPlayStartTime = 0; // while the clip loads
};
