#pragma once

#include "app/foundation/Singleton.h"

/// The background music.
class MusicController : public Common::Singleton<MusicController> {
public:
    /// By its id in MusicPlayConfig. Forced, it also ends a theme.
    void PlayBG(int musicPlayID, bool /*force*/ = false) { currentBG = musicPlayID; }
    void Stop() { currentBG = 0; }
    /// 0 for silence.
    int CurrentBG() const { return currentBG; }

private:
    int currentBG = 0;
};
