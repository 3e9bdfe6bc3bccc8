#pragma once

#include "base/Shared.h"
#include "resources/bundles/AssetsLoadManager.h"

#include <set>

struct MusicData;
class SoundPlayer;
class SoundPlayerPro;

/// Plays the music, by its ids in MusicPlayConfig: the background of the place, or a theme in front of it. One piece
/// fades into the next; a prelude hands over to its loop without a gap.
class MusicController : public Common::Singleton<MusicController>,
                        public base::Tracked,
                        public Com::Res::IResourceRequestEvent {
public:
    enum class MusicState { Prelude = 0, CrossToLoop = 1, MainLoop = 2, Stop = 3, CrossToNext = 4 };

    MusicController();
    base::Life Life() const override { return Tracked::Life(); }

    /// During a theme it waits for RecoverBG, unless forced. Nothing happens for the piece that plays or an unknown
    /// one.
    void PlayBG(int musicPlayID, bool force = false);
    void PlayTheme(int musicPlayID);
    /// Ends the theme, also where there is no background to come back to.
    void RecoverBG();
    /// Fades out, and forgets the background.
    void Stop();

    void PlayMusicByData(base::Shared<MusicData> data);
    /// Fades over to the clip of a resource.
    void PlayMusic(int soundID, float volume, bool loop);
    /// Keep the player's clip loaded, or no longer.
    void AddPlayID(const SoundPlayer& player);
    void RemovePlayID(const SoundPlayer& player);

    MusicState State() const { return state; }
    const base::Shared<MusicData>& CurrentMusicData() const { return currentMusicData; }
    void SetCurrentMusicData(base::Shared<MusicData> data) { currentMusicData = std::move(data); }
    // Their ids; 0 for none.
    int CurrentBG() const;
    int Current() const;

private:
    bool IsPlaying(int musicPlayID) const;
    void Update();
    void OnPlayerEnd(SoundPlayer& player);
    void GoOnAfterPrelude();
    bool IsTimeToJump(const SoundPlayer& prelude);
    void JumpOn();
    void StartLoop(const SoundPlayerPro& prelude);
    void HandOverToLoop(SoundPlayerPro* prelude);
    void ClearLoopMusicUse();
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;

    base::Shared<MusicData> currentMusicData, currentBGData;
    MusicState state = MusicState::Stop;
    int currentPlayerid = -1, loopPlayerID = -1;
    float startCrossTime = 0; // where the prelude stood when the loop began in silence
    bool isPlayTheme = false, isPreludeOver = false;
    bool isLedTo = false;     // the present piece follows another
    int wantedBG = 0;         // the background that was asked for while it played already, as a theme say
    std::set<int> passedOver; // since the last piece that wasn't short

    // The loop's clip is held during the prelude.
    Com::Res::AssetsLoadManager::Loader m_LoopLoader;
    int m_LoopUseID = 0;
};
