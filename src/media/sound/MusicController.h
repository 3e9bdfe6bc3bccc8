#pragma once

#include "common/objects/Singleton.h"

/// Stand-in: which music plays: the background of the place, or a theme in front of it. 0 stands for silence.
class MusicController : public Common::Singleton<MusicController> {
public:
    /// By its id in MusicPlayConfig. Forced, it also ends a theme.
    void PlayBG(int musicPlayID, bool force = false) {
        currentBG = musicPlayID;
        if (force) theme = 0;
    }
    void PlayTheme(int musicPlayID) { theme = musicPlayID; }
    void RecoverBG() { theme = 0; }
    void Stop() { currentBG = theme = 0; }

    int CurrentBG() const { return currentBG; }
    int Current() const { return theme != 0 ? theme : currentBG; }

private:
    int currentBG = 0, theme = 0;
};
