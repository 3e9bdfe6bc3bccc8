#pragma once

#include "media/sound/MediaManager.h"
#include "world/level/LevelRunner.h"

class MarkSceneObject;
namespace engine {
class Animation;
class Animator;
class Collider;
} // namespace engine

// The smallest items of a level script: a sound, an effect, a clip.

struct SoundPairConfigItem {
    int ID = 0;
    SOUND_TYPE soundtype = SOUND_TYPE::FX; // all play as effects
    Float3 position;
    float volumne = 0;
    bool loop = false;
    float fadeInTime = 0, fadeOutTime = 0;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("soundtype", soundtype);
        v("position", position);
        v("volumne", volumne);
        v("loop", loop);
        v("fadeInTime", fadeInTime);
        v("fadeOutTime", fadeOutTime);
    }
};

class SoundPairConfigItemFunc final : public LevelRunner {
public:
    explicit SoundPairConfigItemFunc(const SoundPairConfigItem& data) : Data(data) {}

    void Active() override;
    /// Lets it fade.
    void Disactive() { Stop(Data.fadeOutTime); }
    void Cleanup() override { Stop(0); }

private:
    void Stop(float fadeTime);

    SoundPairConfigItem Data;
    std::vector<int> playerids; // of all its starts
};

struct EffectPairConfigItem {
    int ID = 0;
    Float3 position, rotation;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("position", position);
        v("rotation", rotation);
    }
};

class EffectPairConfigItemFunc : public LevelRunner {
public:
    explicit EffectPairConfigItemFunc(const EffectPairConfigItem& data) : Data(data) {}

    void Active() override;
    void Cleanup() override;

    /// Makes a collider one that notices the roles inside it.
    static void TriggerCollide(engine::Collider& trig);

private:
    EffectPairConfigItem Data;
    std::vector<int> effectids; // of all its starts
};

struct AnimationPairConfigItem {
    int animationID = 0; // of a marked object
    std::string clipName;

    template<class V>
    void Fields(V& v) {
        v("animationID", animationID);
        v("clipName", clipName);
    }
};

/// Spent after `Cleanup`, which restores its object.
class AnimationPairConfigItemFunc final : public LevelRunner {
public:
    explicit AnimationPairConfigItemFunc(const AnimationPairConfigItem& data);

    /// Never called when the object or its clip is missing.
    void SetOnEnd(CallBack callback) { onEnd = std::move(callback); }
    /// Known once it plays.
    float Duration() const { return duration; }
    void Active() override;
    void Cleanup() override;

private:
    AnimationPairConfigItem Data;
    base::Ref<MarkSceneObject> anim;
    CallBack onEnd;
    float duration = 0;
};

/// Plays clips in either of the engine's two ways, with callbacks along the clip.
class AnimationWrap final : public LevelRunner {
public:
    explicit AnimationWrap(engine::Animation* anim);
    explicit AnimationWrap(engine::Animator* anim);

    /// Drops the time points of the clip before. False, and nothing changed, when there is no such clip.
    bool CrossFade(const std::string& clipName, float fadeLength);
    void AddTimePoint(float length, CallBack pcallback) { After(length, std::move(pcallback)); }
    void Active() override {}
    void Cleanup() override { StopTimers(); }

private:
    base::Ref<engine::Animation> animation;
    base::Ref<engine::Animator> animator;
};
