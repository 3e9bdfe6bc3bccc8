#pragma once

#include "engine/assets/Assets.h"
#include "engine/core/Component.h"

namespace engine {

enum class Rolloff { Logarithmic = 0, Linear = 1 };

/// Plays one clip at a time. Nothing is heard, but the position in the clip moves on in real time, whatever the time
/// scale, and the source falls silent at the clip's end. It waits for a clip whose data is still on the way.
class AudioSource : public Component {
public:
    AudioSource() { Wants(EachAnimation); }

    bool loop = false;
    float pitch = 1; // also the speed
    bool playOnAwake = true;

    // Recorded only.
    float volume = 1;
    float spatialBlend = 0; // 0 everywhere the same, 1 from the node's place
    float minDistance = 1, maxDistance = 500;
    float spread = 0;
    Rolloff rolloff = Rolloff::Logarithmic;

    AudioClip* Clip() const { return clip_.Get(); }
    /// Another clip begins with a silent source.
    void SetClip(AudioClip* clip);

    /// From the start, or from where it was paused. Nothing happens without a clip or on a source that is switched off.
    void Play();
    void Pause();
    /// Also done when the source is switched off.
    void Stop();
    bool IsPlaying() const { return playing_; }

    /// Seconds in the clip.
    float Position() const { return position_; }
    void SetPosition(float seconds);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("clip", clip_);
        v("loop", loop);
        v("pitch", pitch);
        v("playOnAwake", playOnAwake);
        v("volume", volume);
        v("spatialBlend", spatialBlend);
        v("minDistance", minDistance);
        v("maxDistance", maxDistance);
        v("spread", spread);
        v("rolloff", rolloff);
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    void OnAnimate() override;

private:
    Ref<AudioClip> clip_;
    bool playing_ = false;
    float position_ = 0;
};

/// Where the sounds are heard: beside the main camera.
class AudioListener : public Component {};

#define ENGINE_REVERB_PRESETS(X)                                                                                       \
    X(Off, 0)                                                                                                          \
    X(Generic, 1) X(PaddedCell, 2) X(Room, 3) X(Bathroom, 4) X(Livingroom, 5) X(Stoneroom, 6) X(Auditorium, 7)         \
        X(Concerthall, 8) X(Cave, 9) X(Arena, 10) X(Hangar, 11) X(CarpetedHallway, 12) X(Hallway, 13)                  \
            X(StoneCorridor, 14) X(Alley, 15) X(Forest, 16) X(City, 17) X(Mountains, 18) X(Quarry, 19) X(Plain, 20)    \
                X(ParkingLot, 21) X(SewerPipe, 22) X(Underwater, 23) X(Drugged, 24) X(Dizzy, 25) X(Psychotic, 26)      \
                    X(User, 27)
BASE_ENUM(ReverbPreset, int, ENGINE_REVERB_PRESETS)

/// The echo of the source on the same node. With the preset User its values count; levels are in millibels.
class ReverbFilter : public Component {
public:
    ReverbPreset preset = ReverbPreset::User;
    float dryLevel = 0;
    float room = 0, roomHF = 0, roomLF = 0;
    float decayTime = 1, decayHFRatio = 0.5f;
    float reflectionsLevel = -10000, reflectionsDelay = 0;
    float reverbLevel = 0, reverbDelay = 0.04f;
    float hfReference = 5000, lfReference = 250;
    float diffusion = 100, density = 100;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("preset", preset);
        v("dryLevel", dryLevel);
        v("room", room);
        v("roomHF", roomHF);
        v("roomLF", roomLF);
        v("decayTime", decayTime);
        v("decayHFRatio", decayHFRatio);
        v("reflectionsLevel", reflectionsLevel);
        v("reflectionsDelay", reflectionsDelay);
        v("reverbLevel", reverbLevel);
        v("reverbDelay", reverbDelay);
        v("hfReference", hfReference);
        v("lfReference", lfReference);
        v("diffusion", diffusion);
        v("density", density);
    }
};

/// The echo of a place, for all that is heard there.
class ReverbZone : public Component {
public:
    ReverbPreset preset = ReverbPreset::Generic;
    float minDistance = 10, maxDistance = 15;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("preset", preset);
        v("minDistance", minDistance);
        v("maxDistance", maxDistance);
    }
};

} // namespace engine
