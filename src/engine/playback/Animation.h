#pragma once

#include "base/Enums.h"
#include "engine/core/Component.h"
#include "engine/playback/AnimationClip.h"

#include <memory>

namespace engine {

#define ENGINE_WRAP_MODES(X) X(Default, 0) X(Once, 1) X(Loop, 2) X(PingPong, 4) X(ClampForever, 8)
BASE_ENUM(WrapMode, int, ENGINE_WRAP_MODES)

/// One clip of an Animation component, with its own clock.
class AnimationState : public base::Tracked {
public:
    explicit AnimationState(Ref<AnimationClip> clip) : clip_(clip) {}

    bool enabled = false; // it plays
    float time = 0;       // seconds; goes on past the length in a loop
    float speed = 1;
    WrapMode wrapMode = WrapMode::Default; // as the clip itself says

    /// That of its clip, without folders.
    std::string_view Name() const;
    AnimationClip* Clip() const { return clip_.Get(); }
    float Length() const { return clip_ ? clip_->length : 0; }
    float Progress() const { return Length() > 0 ? time / Length() : 1; }
    void SetProgress(float progress) { time = progress * Length(); }

private:
    friend class Animation;
    void Advance(float seconds);
    /// Within the clip.
    float PoseTime() const;
    WrapMode Mode() const;

    Ref<AnimationClip> clip_;
    bool ended_ = false; // by itself
};

/// Plays clips by their names, without states between them: the older of the two ways to animate. A clip ends after its
/// length, unless it loops or holds its end.
class Animation : public Component {
public:
    Animation() { Wants(EachAnimation); }

    std::vector<Ref<AnimationClip>> clips;
    Ref<AnimationClip> defaultClip;
    bool playAutomatically = true;

    const std::vector<std::unique_ptr<AnimationState>>& States() const;
    /// Null when there is no clip of the name.
    AnimationState* State(std::string_view name) const;

    /// Ends the others, and goes on with this one from where it stands; from its start when it has ended. False when
    /// there is no clip of the name.
    bool Play(std::string_view name);
    bool Play();
    bool CrossFade(std::string_view name, float /*seconds*/ = 0.3f) { return Play(name); }
    /// Ends all, and puts them back to their start.
    void Stop();
    bool IsPlaying() const;
    /// Puts the nodes where the playing clips have them now.
    void Sample();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("clips", clips);
        v("defaultClip", defaultClip);
        v("playAutomatically", playAutomatically);
    }

protected:
    void OnEnabled() override;
    void OnAnimate() override;

private:
    bool Play(AnimationState* wanted);
    mutable std::vector<std::unique_ptr<AnimationState>> states_;
};

} // namespace engine
