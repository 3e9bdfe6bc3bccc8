/*
 * Moves tweens on over time. Play lists a tween with the runner, whose frame update calls Advance.
 * That calls the handlers and gives the elapsed time to Seek, which ticks the properties of a
 * tween or passes the time to the items of a chain. SmoothedQuat stands apart and computes its
 * value from the clock when asked.
 */
#include "engine/tween/TweenChain.h"

#include "base/Log.h"
#include "engine/core/Service.h"
#include "engine/core/Time.h"

namespace engine {

/// Holds the tweens that play, and moves them on among the updates of each frame.
class TweenRunner final : public Component {
public:
    TweenRunner() { Wants(EachFrame); }

    void Join(AbstractTween& tween) {
        // The flag keeps a tween that is paused and played again within a frame from being listed,
        // and so advanced, twice.
        if (!std::exchange(tween.isListed_, true)) tweens_.push_back(tween.shared_from_this());
    }

private:
    void OnFrame() override {
        // Those that handlers start wait for the next frame, or tweens that start each other would never let it end.
        for (std::size_t i = 0, count = tweens_.size(); i < count; ++i) {
            // Refers to the tween, not to its place in the list, which may move when a handler
            // starts another one.
            AbstractTween& tween = *tweens_[i];
            if (tween.IsPlaying()) base::Guard("tween", [&] { tween.Advance(Time::Delta()); });
        }
        // Paused tweens leave the list as well; clearing the flag here lets Play list them again.
        std::erase_if(tweens_, [](const TweenPtr& tween) { return !(tween->isListed_ = tween->IsPlaying()); });
    }

    std::vector<TweenPtr> tweens_;
};

bool TweenProperty::Equals(const TweenProperty& other) const {
    // Names decide only if both have one, so two properties of the same class can share a tween
    // under different names.
    if (!propertyName().empty() && !other.propertyName().empty()) return propertyName() == other.propertyName();
    return typeid(*this) == typeid(other);
}

float TweenProperty::EasedFraction(float totalElapsedTime) const {
    return Ease(_ownerTween->EaseCurve(), totalElapsedTime, 0, 1, _ownerTween->Duration());
}

void AbstractTween::Play() {
    if (state_ != State::Paused) return;
    state_ = State::Playing;
    Service<TweenRunner>("Tweens").Join(*this);
}

void AbstractTween::Pause() {
    if (IsPlaying()) state_ = State::Paused;
}

void AbstractTween::Restart() {
    if (IsDestroyed()) return;
    // Play accepts only paused tweens, so a finished one has to pass through this state.
    state_ = State::Paused;
    elapsed_ = 0;
    hasBegun_ = false;
    ++run_;
    Rewind();
    Play();
}

bool AbstractTween::IsArriving() const {
    constexpr float Frames = 2.5f; // two, whatever the rounding of many steps makes of them
    // With frames of 0.02 seconds this holds once less than 0.05 seconds are left.
    return IsPlaying() && duration_ - elapsed_ < Frames * Time::Delta();
}

void AbstractTween::Finish() {
    const TweenPtr kept = shared_from_this(); // its end may let go of it
    // A step of the whole duration reaches the end from anywhere, with the handlers called as
    // usual.
    if (IsPlaying()) base::Guard("tween", [this] { Advance(duration_); });
}

void AbstractTween::Destroy() {
    state_ = State::Destroyed;
    onBegin = onUpdate = onComplete = nullptr;
}

void AbstractTween::Advance(float seconds) {
    // A handler may pause, destroy or restart the tween. After a restart it is playing again, so
    // only the changed run number tells this call to stop.
    const auto goesOn = [this, run = run_] { return IsPlaying() && run == run_; };
    if (!std::exchange(hasBegun_, true)) onBegin(*this);
    if (!goesOn()) return;

    elapsed_ = std::min(elapsed_ + seconds, duration_);
    // Seek fails when a target is gone; the tween then ends without onUpdate or onComplete.
    if (!Seek(elapsed_)) return Destroy();
    onUpdate(*this);
    if (!goesOn() || elapsed_ < duration_) return;

    // Set before the handler runs, so that a Restart from within it isn't overwritten.
    state_ = State::Complete;
    onComplete(*this);
}

bool PropertyTween::Add(std::unique_ptr<TweenProperty> property) {
    if (!target_ || !property->validateTarget(*target_)) {
        base::Log::Warning("a tween's property doesn't fit its target");
        return false;
    }
    if (std::ranges::any_of(properties_, [&](const auto& held) { return held->Equals(*property); })) {
        base::Log::Warning("a tween has that property already");
        return false;
    }
    // Comes after both checks, so a refused property is never tied to this tween.
    property->init(*this);
    properties_.push_back(std::move(property));
    return true;
}

bool PropertyTween::Seek(float elapsed) {
    if (!target_) return false;
    // Waits for the first seek, which in a chain is when the tween's turn comes. All properties
    // are prepared before the first one ticks.
    if (!std::exchange(isPrepared_, true))
        for (const auto& property : properties_) property->prepareForUse();
    for (const auto& property : properties_) property->tick(elapsed);
    return true;
}

void TweenChain::Append(std::shared_ptr<PropertyTween> tween) {
    // The old duration is the start of the new item: tweens of 1 and 2 seconds start at 0 and 1,
    // and the chain lasts 3. The length must be read before the tween is moved away below.
    const float start = std::exchange(duration_, duration_ + tween->Duration());
    items_.push_back({start, std::move(tween)});
}

// The pointers stay owned by the tweens in the chain and are no good after those are gone.
std::vector<TweenProperty*> TweenChain::AllProperties() const {
    std::vector<TweenProperty*> all;
    for (const Item& item : items_)
        for (const auto& property : item.tween->properties_) all.push_back(property.get());
    return all;
}

bool TweenChain::Seek(float elapsed) {
    // Items that were passed are first brought to their exact end. With tweens of 1 and 2 seconds,
    // a step from 0.9 to 1.2 seeks the first to 1 and the second to 0.2. The items' own handlers
    // aren't called, as this goes past their Advance.
    for (; finished_ < items_.size() && items_[finished_].start <= elapsed; ++finished_) {
        const auto& [start, tween] = items_[finished_];
        if (elapsed < start + tween->Duration()) return tween->Seek(elapsed - start);
        if (!tween->Seek(tween->Duration())) return false;
    }
    return true;
}

Quat SmoothedQuat::Value() const {
    constexpr float SmoothingTime = 0.2f;
    // A tenth of a second after the goal was set, the value is halfway there.
    return base::Lerp(start_, goal_, (Time::Now() - startTime_) / SmoothingTime);
}

void SmoothedQuat::SetGoal(Quat goal) {
    // Must be read before the goal and time change, so that a new goal in mid-turn continues from
    // the current value without a jump.
    start_ = Value();
    goal_ = goal;
    startTime_ = Time::Now();
}

} // namespace engine
