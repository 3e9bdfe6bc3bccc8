#pragma once

#include "base/Math.h"
#include "common/objects/Singleton.h"

/// The sounds that the screens play. They may name one of them the default, which the id -1 stands for.
class PlaySoundManager : public Common::Singleton<PlaySoundManager> {
public:
    static constexpr int DefaultSound = -1;

    void InitDefineSound(int soundId) { m_DefineSound = soundId; }
    /// The type is a SOUND_TYPE.
    void PlaySimpleSound(int type, base::Vec3 pos, int soundId, float volume, bool ignoreTime) const;
    /// On the channel of the screens; 0 is silence.
    void PlayClick(int soundId = DefaultSound) const;

private:
    int Resolve(int soundId) const { return soundId == DefaultSound ? m_DefineSound : soundId; }
    int m_DefineSound = 0;
};
