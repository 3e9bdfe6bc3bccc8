/*
 * Runs an Animation component's clips, each through a state with its own clock. States() builds
 * the state list on demand from the clips and the default clip, and nearly every other method goes
 * through it. In each frame OnAnimate advances the enabled states and poses the node with them. A
 * one-shot state switches itself off at its border and marks itself as ended, which Play reads to
 * decide on a restart.
 */
#include "engine/playback/Animation.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"

namespace engine {

std::string_view AnimationState::Name() const {
    const std::string_view name = clip_->Name();
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole name stays; "a/run"
    // gives "run".
    return name.substr(name.rfind('/') + 1);
}

WrapMode AnimationState::Mode() const {
    if (wrapMode != WrapMode::Default) return wrapMode;
    return clip_ && clip_->loop ? WrapMode::Loop : WrapMode::Once;
}

void AnimationState::Advance(float seconds) {
    time += seconds * speed;
    if (Mode() == WrapMode::Loop || Mode() == WrapMode::PingPong) return;
    // Running backward ends at 0. With length 2, a step from 1.9 to 2.1 is clamped to 2;
    // ClampForever then stays enabled there.
    const bool atEnd = speed < 0 ? time <= 0 : time >= Length();
    time = base::Clamp(time, 0, Length());
    if (!atEnd || Mode() != WrapMode::Once) return;
    enabled = false;
    ended_ = true;
}

float AnimationState::PoseTime() const {
    if (Mode() == WrapMode::Loop && Length() > 0) return base::Repeat(time, Length());
    if (Mode() == WrapMode::PingPong && Length() > 0)
        return Length() - std::abs(base::Repeat(time, Length() * 2) - Length());
    return time;
}

const std::vector<std::unique_ptr<AnimationState>>& Animation::States() const {
    const auto add = [this](const Ref<AnimationClip>& clip) {
        const auto isOf = [&](const auto& state) { return state->clip_ == clip; };
        if (clip && std::none_of(states_.begin(), states_.end(), isOf))
            states_.push_back(std::make_unique<AnimationState>(clip));
    };
    // States are held by pointer, so those handed out survive growth of the list but not the loss
    // of their clip.
    std::erase_if(states_, [](const auto& state) { return !state->clip_; });
    for (const Ref<AnimationClip>& clip : clips) add(clip);
    add(defaultClip);
    return states_;
}

AnimationState* Animation::State(std::string_view name) const {
    for (const auto& state : States())
        if (state->Name() == name) return state.get();
    return nullptr;
}

bool Animation::Play(std::string_view name) { return Play(State(name)); }

bool Animation::Play() {
    for (const auto& state : States())
        if (state->clip_ == defaultClip) return Play(state.get());
    return false;
}

bool Animation::Play(AnimationState* wanted) {
    if (!wanted) return false;
    for (const auto& state : states_) {
        if (state.get() == wanted) continue;
        state->enabled = false;
        state->time = 0;
    }
    const bool atBorder = wanted->time <= 0 || wanted->time >= wanted->Length();
    // A state that ended restarts only if its time still stands at a border; a time set in between
    // is kept.
    if (std::exchange(wanted->ended_, false) && atBorder) wanted->time = wanted->speed < 0 ? wanted->Length() : 0;
    wanted->enabled = true;
    return true;
}

void Animation::Stop() {
    for (const auto& state : States()) {
        state->enabled = false;
        state->time = 0;
    }
}

bool Animation::IsPlaying() const {
    return std::any_of(States().begin(), States().end(), [](const auto& state) { return state->enabled; });
}

void Animation::Sample() {
    for (const auto& state : States())
        if (state->enabled) state->clip_->Pose(*GetNode(), state->PoseTime());
    GetNode()->Notify(false, &Component::OnAnimationApplied);
}

void Animation::OnEnabled() {
    if (playAutomatically) Play();
}

void Animation::OnAnimate() {
    for (const auto& state : States()) {
        if (!state->enabled) continue;
        // A state that ends in this step is still posed below, so the nodes reach the final pose.
        state->Advance(Time::Delta());
        state->clip_->Pose(*GetNode(), state->PoseTime());
    }
}

} // namespace engine
