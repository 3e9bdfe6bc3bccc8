/*
 * Moves values of nodes over time. While a tween is enabled, OnFrame advances factor_, the even
 * share of the way, and Sample clamps and eases it before OnSample writes the value to the node or
 * a component beside it. forward_ tells which end it heads for. PlaceAtRest and ScaleAtRest work
 * out where nodes will be once their running tweens have ended.
 */
#include "engine/canvas/Tween.h"

#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"

namespace engine {

namespace {

/// Goes on beyond the ends, as some easings do.
template<class T>
T Between(T from, T to, float factor) {
    return from + (to - from) * factor;
}

} // namespace

void UITweener::SetOnFinished(WidgetEvent<>::Listener listener) {
    onFinished = {};
    if (listener) onFinished.Add(std::move(listener));
}

void UITweener::Rewind() {
    factor_ = forward_ ? 0.0f : 1.0f;
    waited_ = 0;
}

// Keeps factor_, so a tween turned round at 0.3 goes back from there. The delay is waited for
// anew.
void UITweener::Play(bool forward) {
    forward_ = forward;
    waited_ = 0;
    SetEnabled(true);
}

void UITweener::ResetToBeginning() {
    Rewind();
    Sample(factor_, false);
}

void UITweener::Restart() {
    // Must come first: Rewind goes to the end at which forward_ begins, which would be 1 after a
    // reverse run.
    Play(true);
    ResetToBeginning();
}

void UITweener::Sample(float factor, bool isFinished) {
    OnSample(Ease(easing, 0, 1, base::Clamp01(factor)), isFinished);
}

void UITweener::OnFrame() {
    const float seconds = ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta();
    if (waited_ < delay) {
        waited_ += seconds;
        if (waited_ < delay) return;
    }
    // The frame that ends the delay counts in full. Without a duration one step covers the whole
    // way.
    const float step = duration > 0 ? seconds / duration : 1;
    factor_ += forward_ ? step : -step;
    constexpr float Rounding = 1e-5f; // of the sum of the steps
    const bool isOver = forward_ ? factor_ >= 1 - Rounding : factor_ <= Rounding;
    // Keeps what went too far: 1.2 becomes 0.2, and -0.2 on the way back becomes 0.8.
    if (isOver && style == Style::Loop) factor_ -= std::floor(factor_);
    if (isOver && style == Style::PingPong) {
        // Mirrored at the end: 1.2 becomes 0.8. The clamp is for steps longer than the whole way.
        factor_ = base::Clamp01(forward_ ? 2 - factor_ : -factor_);
        forward_ = !forward_;
    }
    if (!isOver || style != Style::Once) return Sample(factor_, false);
    factor_ = forward_ ? 1.0f : 0.0f;
    Sample(factor_, true);
    // Before the listeners, or it would stop a run that one of them has just started.
    SetEnabled(false);
    onFinished.Raise();
}

Vec3 TweenPosition::PlaceAtRest(const Node& node, Vec3 point) {
    Vec3 place = point;
    bool isLed = false;
    for (const Node* each = &node; each; each = each->Parent()) {
        const auto* tween = each->Get<TweenPosition>();
        // The ends of a tween in world space are no local places, so the present one counts.
        const Vec3 at = tween && !tween->worldSpace ? tween->AtRest(each->LocalPosition()) : each->LocalPosition();
        const Vec3 scale = TweenScale::ScaleAtRest(*each);
        isLed |= at != each->LocalPosition() || scale != each->LocalScale();
        place = at + each->LocalRotation() * base::Scale(place, scale);
    }
    return isLed ? place : node.TransformPoint(point);
}

Vec3 TweenScale::ScaleAtRest(const Node& node) {
    const auto* tween = node.Get<TweenScale>();
    if (!tween) return node.LocalScale();
    // From 0 to 1 and playing back, this gives 1, not 0.
    const bool isPutAway = tween->IsEnabled() && tween->style == Style::Once && !tween->IsForward() &&
                           tween->from.SquaredLength() < tween->to.SquaredLength();
    return isPutAway ? tween->to : tween->AtRest(node.LocalScale());
}

void TweenPosition::OnSample(float factor, bool) {
    const Vec3 position = Between(from, to, factor);
    worldSpace ? GetNode()->SetPosition(position) : GetNode()->SetLocalPosition(position);
}

void TweenRotation::OnSample(float factor, bool) { GetNode()->SetLocalEulerAngles(Between(from, to, factor)); }
void TweenScale::OnSample(float factor, bool) { GetNode()->SetLocalScale(Between(from, to, factor)); }

void TweenAlpha::OnSample(float factor, bool) {
    const float alpha = Between(from, to, factor);
    if (auto* group = GetNode()->Get<CanvasGroup>()) return group->SetAlpha(alpha);
    if (auto* graphic = GetNode()->Get<Graphic>()) {
        base::Color color = graphic->GetColor();
        color.a = alpha;
        graphic->SetColor(color);
    }
}

void TweenColor::OnSample(float factor, bool) {
    if (auto* graphic = GetNode()->Get<Graphic>()) graphic->SetColor(Lerp(from, to, factor));
}

void TweenSlider::OnSample(float factor, bool) {
    const float value = Between(from, to, factor);
    if (auto* slider = GetNode()->Get<Slider>()) return slider->SetValue(value);
    if (auto* image = GetNode()->Get<Image>()) image->SetFillAmount(value);
}

void UIPlayTween::Play(bool forward) {
    const Node& target = tweenTarget ? *tweenTarget : *GetNode();
    const std::vector<UITweener*> tweens = target.AllBelow<UITweener>(true);
    // Play doesn't rewind, so each tween goes on from its own factor.
    for (UITweener* tween : tweens)
        if (tween->tweenGroup == tweenGroup && (includeChildren || tween->GetNode() == &target)) tween->Play(forward);
}

} // namespace engine
