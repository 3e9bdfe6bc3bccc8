#pragma once

#include "base/Delegate.h"
#include "engine/core/Easing.h"
#include "engine/core/Object.h"

#include <memory>
#include <vector>

namespace engine {

class PropertyTween;

/// Writes one value of a tween's target. It is asked `validateTarget` and told `init` when it joins its tween,
/// `prepareForUse` once before its first tick, and `tick` in every update.
class TweenProperty {
public:
    virtual ~TweenProperty() = default;

    /// A tween holds no two equal properties. Named ones are equal by their names, the others by their classes.
    virtual bool Equals(const TweenProperty& other) const;
    virtual bool validateTarget(Object& /*target*/) { return true; }
    virtual void init(PropertyTween& owner) { _ownerTween = &owner; }
    virtual void prepareForUse() = 0;
    virtual void tick(float totalElapsedTime) = 0;
    /// Of the target's member that it writes; empty when its class says which.
    virtual std::string_view propertyName() const { return {}; }

protected:
    explicit TweenProperty(bool isRelative) : _isRelative(isRelative) {}

    /// From 0 to 1 along the owner's curve, which may overshoot.
    float EasedFraction(float totalElapsedTime) const;

    bool _isRelative;
    PropertyTween* _ownerTween = nullptr;
};

/// Something that plays for a while in game time. The engine holds it while it plays, so whoever doesn't need it again
/// may let it go. One whose target was destroyed ends without completing. Handlers may destroy or restart it.
class AbstractTween : public std::enable_shared_from_this<AbstractTween> {
public:
    using Handler = base::Delegate<void(AbstractTween&)>;

    virtual ~AbstractTween() = default;

    Handler onBegin;    // before the first values of a run are written
    Handler onUpdate;   // after the values of each frame, the last one's too
    Handler onComplete; // after that

    float Duration() const { return duration_; }
    float Elapsed() const { return elapsed_; }
    bool IsPlaying() const { return state_ == State::Playing; }
    bool IsDestroyed() const { return state_ == State::Destroyed; }

    /// Goes on from where it stands, with the next update. A completed one needs Restart.
    void Play();
    void Pause();
    void Restart();
    /// It has no more than two frames left. Timers come before tweens in a frame: one of the same length is up by then.
    bool IsArriving() const;
    /// Plays what is left of it at once.
    void Finish();
    /// For good; no handler is called any more.
    void Destroy();

    // As the owner of timers and level scripts says it.
    void Active() { Play(); }
    void Cleanup() { Destroy(); }

protected:
    explicit AbstractTween(float duration) : duration_(duration > 0 ? duration : 0) {}

    /// Writes the values of that moment. False when the target is gone.
    virtual bool Seek(float elapsed) = 0;
    virtual void Rewind() {}

    float duration_;

private:
    friend class TweenRunner;
    enum class State { Paused, Playing, Complete, Destroyed };

    void Advance(float seconds);

    State state_ = State::Paused;
    float elapsed_ = 0;
    unsigned run_ = 0; // counts restarts
    bool hasBegun_ = false;
    bool isListed_ = false; // by the runner
};

/// Drives the properties of one target. It is made paused.
class PropertyTween final : public AbstractTween {
public:
    /// With `isFrom` it plays from the end values to the start values.
    PropertyTween(Ref<Object> target, float duration, GoEaseType ease = GoEaseType::Linear, bool isFrom = false)
        : AbstractTween(duration), target_(target), ease_(ease), isFrom_(isFrom) {}

    /// False, with a warning, when the property refuses the target or the tween has an equal one.
    bool Add(std::unique_ptr<TweenProperty> property);

    Object* Target() const { return target_.Get(); }
    GoEaseType EaseCurve() const { return ease_; }
    bool IsFrom() const { return isFrom_; }

private:
    friend class TweenChain;

    bool Seek(float elapsed) override;

    Ref<Object> target_;
    GoEaseType ease_;
    bool isFrom_;
    bool isPrepared_ = false;
    std::vector<std::unique_ptr<TweenProperty>> properties_;
};

/// Tweens and pauses, one after another. It is made paused; only its own handlers are called.
class TweenChain final : public AbstractTween {
public:
    TweenChain() : AbstractTween(0) {}

    void Append(std::shared_ptr<PropertyTween> tween);
    void AppendDelay(float seconds) { duration_ += seconds > 0 ? seconds : 0; }
    /// The properties of all its tweens, in order.
    std::vector<TweenProperty*> AllProperties() const;

private:
    bool Seek(float elapsed) override;
    void Rewind() override { finished_ = 0; }

    struct Item {
        float start;
        std::shared_ptr<PropertyTween> tween;
    };
    std::vector<Item> items_;
    std::size_t finished_ = 0; // so many have written their end values
};

using TweenPtr = std::shared_ptr<AbstractTween>;
using TweenChainPtr = std::shared_ptr<TweenChain>;

/// A rotation that reaches its goal 0.2 game seconds after the goal was set.
class SmoothedQuat {
public:
    explicit SmoothedQuat(Quat value = {}) : start_(value), goal_(value) {}

    Quat Value() const;
    void SetGoal(Quat goal);

private:
    Quat start_, goal_;
    float startTime_ = 0;
};

} // namespace engine
