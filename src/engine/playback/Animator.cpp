/*
 * Advances one state per controller layer and poses the node from their clips. Layers() rebuilds
 * the layer list whenever the controller has changed, so the getters, CrossFade and OnAnimate all
 * reach the layers through it first. OnAnimate moves progress on, has MoveRoot work out the root
 * motion of layer 0, and then notifies the components on the node, which can read that motion from
 * the deltas.
 */
#include "engine/playback/Animator.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"

namespace engine {

std::vector<Animator::Layer>& Animator::Layers() const {
    // Without a controller the shortcut is not taken, so old layers are cleared even if both
    // references are empty.
    if (controller_ && running_ == controller_) return layers_;
    running_ = controller_;
    layers_.clear();
    if (!controller_) return layers_;
    for (const AnimatorController::State& state : controller_->states) {
        const auto layer = static_cast<std::size_t>(std::clamp(state.layer, 0, 31));
        if (layers_.size() <= layer) layers_.resize(layer + 1);
        // The first state listed for a layer wins. States in layers 0, 0 and 2 make three layers,
        // the middle one with state 0, which OnAnimate skips.
        if (layers_[layer].state == 0) layers_[layer] = {NameId(state.name), state.clip};
    }
    return layers_;
}

const Animator::Layer& Animator::At(int layer) const {
    // Stands in for any layer out of range, so the getters answer 0 or false there.
    static const Layer none;
    const auto& layers = Layers();
    return layer >= 0 && static_cast<std::size_t>(layer) < layers.size() ? layers[static_cast<std::size_t>(layer)]
                                                                         : none;
}

void Animator::CrossFade(NameId state, float blend, int layer, float progress) {
    const AnimatorController::State* found = controller_ ? controller_->Find(state, layer) : nullptr;
    if (!found) return;
    base::At(Layers(), layer) = {state, found->clip, progress, blend};
    stopped_ = false;
    // A match is measured in the progress of layer 0, so a new state there makes it void.
    if (layer == 0) match_.reset();
}

int Animator::CurrentState(int layer) const { return At(layer).state; }
float Animator::Progress(int layer) const { return At(layer).progress; }
// A state without a clip also ends, since OnAnimate adds a full 1 to its progress.
bool Animator::HasEnded(int layer) const { return !IsLooping(layer) && Progress(layer) >= 1; }
bool Animator::IsLooping(int layer) const {
    const AnimationClip* clip = At(layer).Clip();
    return clip && clip->loop;
}
float Animator::CurrentLength(int layer) const {
    const AnimationClip* clip = At(layer).Clip();
    return clip ? clip->length : 0;
}
float Animator::LastBlend(int layer) const { return At(layer).blend; }

float Animator::GetFloat(NameId parameter) const {
    for (const auto& [id, value] : floats_)
        if (id == parameter) return value;
    return 0;
}

void Animator::SetFloat(NameId parameter, float value) {
    for (auto& [id, present] : floats_)
        if (id == parameter) return void(present = value);
    floats_.emplace_back(parameter, value);
}

void Animator::MatchTarget(Vec3 point, BodyPart part, Vec3 weights, float start, float end) {
    match_ = {point, part, weights, start, end};
}

void Animator::MoveRoot(const AnimationClip& clip, float from, float to) {
    const Node& node = *GetNode();
    // The clip's movement is for its whole length: 2 forward, from progress 0.25 to 0.5, gives
    // 0.5. Looping progress is not wrapped, so the difference holds across the seam.
    deltaPosition_ = node.TransformDirection(Scale(clip.rootMovement, node.LossyScale())) * (to - from);
    deltaRotation_ = Quat::AngleAxis(clip.rootTurn * (to - from), Vec3::Up);
    if (!match_ || to <= match_->start) return;
    const float left = match_->end - std::max(from, match_->start);
    // This is the share of the way still left, not of the whole: with an end of 0.6, a step from
    // 0.3 to 0.4 closes a third of the gap. The last step has share 1.
    const float share = left > 0 ? base::Clamp01((to - std::max(from, match_->start)) / left) : 1;
    deltaPosition_ += Scale(match_->point - node.Position() - deltaPosition_, match_->weights) * share;
    if (to >= match_->end) match_.reset();
}

void Animator::OnAnimate() {
    deltaPosition_ = {};
    deltaRotation_ = {};
    const std::size_t count = Layers().size();
    for (std::size_t i = 0; i < count && !stopped_; ++i) {
        Layer& layer = layers_[i];
        if (!layer.state) continue;
        const AnimationClip* clip = layer.Clip();
        const float from = layer.progress;
        layer.progress += clip && clip->length > 0 ? Time::Delta() * speed / clip->length : 1;
        // The bounds widen to include the old progress, so a state started at 1.5 stays there
        // instead of jumping back to 1.
        if (!clip || !clip->loop)
            layer.progress = std::clamp(layer.progress, std::min(from, 0.0f), std::max(from, 1.0f));
        if (!clip) continue;
        if (i == 0 && applyRootMotion) MoveRoot(*clip, from, layer.progress);
        clip->Pose(*GetNode(), (clip->loop ? base::Repeat(layer.progress, 1) : layer.progress) * clip->length);
    }
    GetNode()->Notify(false, &Component::OnRootMotion);
    // A callback can switch the animator off, so this is asked before each pass.
    for (std::size_t i = 0; i < count && IsActiveAndEnabled(); ++i)
        GetNode()->Notify(false, &Component::OnIkPass, static_cast<int>(i));
}

} // namespace engine
