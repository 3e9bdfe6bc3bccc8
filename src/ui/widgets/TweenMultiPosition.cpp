/*
 * Moves a node through the points of its path by turning the tween's factor into a stretch and a
 * share of that stretch. Begin prepares a single move from the present place, while PlayPath runs
 * the path as it stands. Each sample sets currentIndex, and From and To follow it.
 */
#include "ui/widgets/TweenMultiPosition.h"

#include "base/Numbers.h"
#include "base/Random.h"

using base::Vec3;

TweenMultiPosition* TweenMultiPosition::Begin(engine::Node& node, float duration, Vec3 point) {
    return Begin(node, duration, point, node.GetOrAdd<TweenMultiPosition>()->worldSpace);
}

TweenMultiPosition* TweenMultiPosition::Begin(engine::Node& node, float duration, Vec3 point, bool worldSpace) {
    auto* tween = UITweener::Begin<TweenMultiPosition>(&node, duration);
    // Before the start is taken, since Value reads the world or the local place by it. The path
    // needs its two points by then, too.
    tween->worldSpace = worldSpace;
    if (tween->Length() < 1) tween->path.resize(2);
    tween->SetStartToCurrentValue();
    tween->To() = point;
    if (duration <= 0) {
        tween->Sample(1, true);
        tween->SetEnabled(false);
    }
    return tween;
}

void TweenMultiPosition::SetValue(Vec3 value) {
    worldSpace ? GetNode()->SetPosition(value) : GetNode()->SetLocalPosition(value);
}

void TweenMultiPosition::SetPathNode(int index, Vec3 point) {
    if (index >= 0 && index <= Length()) base::At(path, index) = point;
}

float TweenMultiPosition::NowFactor(float factor) const {
    return factor * static_cast<float>(Length()) - static_cast<float>(currentIndex);
}

void TweenMultiPosition::PlayPath(bool forward) {
    if (Length() < 1 || To() == GetNode()->Position()) return;
    Play(forward); // first, as the way back begins at the end
    ResetToBeginning();
}

void TweenMultiPosition::ResetToBeginning() {
    UITweener::ResetToBeginning();
    // Drawn once for each run, so that all its samples lie on the same side.
    if (XRandomFlip) realXRandomFlip = base::Random::Range(1, 3) == 1;
}

void TweenMultiPosition::OnSample(float factor, bool) {
    if (Length() < 1) return;
    // With 3 stretches, factor 1 gives 3, clamped to 2; the share is then 3 - 2 = 1, which is the
    // last point.
    currentIndex = std::clamp(base::ToInt32(static_cast<float>(Length()) * factor), 0, Length() - 1);
    const float t = NowFactor(factor);
    Vec3 value = From() * (1 - t) + To() * t;
    if (realXRandomFlip) value.x = -value.x;
    SetValue(value);
}
