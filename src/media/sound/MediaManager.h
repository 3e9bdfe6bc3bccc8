#pragma once

#include "base/Enums.h"
#include "base/Math.h"
#include "common/framework/LogicObject.h"

#include <array>

#define SOUND_TYPES(X) X(FX, 0) X(VOICE, 1) X(MUSIC, 2) X(UI, 3) X(MAX, 4)
BASE_ENUM(SOUND_TYPE, int, SOUND_TYPES)

/// Stand-in: the volumes of the local world's sounds, by kind, and how many may play at once. Nothing plays yet:
/// requests for sounds are taken and forgotten.
class MediaManager : public LogicObject {
public:
    int OnCreate() override;

    /// 0 stands for no sound.
    void PlaySimpleSound(SOUND_TYPE type, base::Vec3 position, int id, float volume, bool ignoreTime = true);
    void PlaySimpleSound(SOUND_TYPE type, float x, float y, float z, int id, float volume, bool ignoreTime = true) {
        PlaySimpleSound(type, {x, y, z}, id, volume, ignoreTime);
    }
    /// -1 stops them all.
    void StopSound(int id);
    void OnCleanUp();

    void Mute(bool mute) { globleVolume = mute ? 0.0f : 1.0f; }
    void SetGlobeVolume(SOUND_TYPE type, float value) { base::At(soundGlobeVolume, type) = value; }
    /// 0 while muted.
    float GetVolumeSetting(SOUND_TYPE type) const { return base::At(soundGlobeVolume, type) * globleVolume; }
    void SetMaxSoundNum(int num) { MAX_SOUND_NUM = num; }

private:
    std::array<float, static_cast<std::size_t>(SOUND_TYPE::MAX)> soundGlobeVolume{1, 1, 1, 1};
    float globleVolume = 1;
    int MAX_SOUND_NUM = 20;
};
