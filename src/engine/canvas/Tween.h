#pragma once

#include "engine/canvas/WidgetEvent.h"
#include "engine/core/Easing.h"
#include "engine/core/Node.h"

namespace engine {

/// Leads some value of its node from a beginning to an end while it is enabled. At the end it disables itself and tells
/// so; a listener may start it again.
class UITweener : public Component {
public:
    enum class Style { Once = 0, Loop = 1, PingPong = 2 };

    Style style = Style::Once;
    EaseType easing = EaseType::linear;
    float duration = 1, delay = 0; // seconds
    int tweenGroup = 0;
    bool ignoreTimeScale = true;
    WidgetEvent<> onFinished;

    /// In place of all earlier listeners.
    void SetOnFinished(WidgetEvent<>::Listener listener);

    void Play(bool forward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    /// Back to where its direction begins; the value follows at once.
    virtual void ResetToBeginning();
    /// Forward from its beginning, whatever way it went last.
    void Restart();
    /// Shows the value at a share of the way.
    void Sample(float factor, bool isFinished);
    float Factor() const { return factor_; }

    /// The node's tween of this kind, added when it is missing, from its beginning on. Callers set the ends.
    template<class T>
    static T* Begin(Node* node, float duration) {
        T* tween = node->GetOrAdd<T>();
        tween->duration = duration;
        tween->forward_ = true;
        tween->Rewind();
        tween->SetEnabled(true);
        return tween;
    }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("style", style);
        v("easing", easing);
        v("duration", duration);
        v("delay", delay);
        v("tweenGroup", tweenGroup);
        v("ignoreTimeScale", ignoreTimeScale);
    }

protected:
    UITweener() { Wants(EachFrame); }
    bool IsForward() const { return forward_; }
    void OnFrame() override;
    virtual void OnSample(float factor, bool isFinished) = 0;

private:
    void Rewind();

    float factor_ = 0;
    float waited_ = 0;
    bool forward_ = true;
};

/// Goes from one value to another.
template<class T>
class TweenBetween : public UITweener {
public:
    T from, to;

    template<class V>
    void Fields(V& v) {
        UITweener::Fields(v);
        v("from", from);
        v("to", to);
    }

protected:
    TweenBetween(T first, T last) : from(first), to(last) {}
    /// The value that there will be when it has ended. One that rests, or goes on for ever, leaves the present one.
    T AtRest(T now) const { return !IsEnabled() || style != Style::Once ? now : IsForward() ? to : from; }
};

class TweenPosition : public TweenBetween<Vec3> {
public:
    TweenPosition() : TweenBetween({}, {}) {}
    bool worldSpace = false;

    /// Where in the world a point of the node will be when the tweens of place and scale on it and above have ended.
    static Vec3 PlaceAtRest(const Node& node, Vec3 point = {});

    template<class V>
    void Fields(V& v) {
        TweenBetween::Fields(v);
        v("worldSpace", worldSpace);
    }

protected:
    void OnSample(float factor, bool isFinished) override;
};

/// Euler angles.
class TweenRotation : public TweenBetween<Vec3> {
public:
    TweenRotation() : TweenBetween({}, {}) {}

protected:
    void OnSample(float factor, bool isFinished) override;
};

class TweenScale : public TweenBetween<Vec3> {
public:
    TweenScale() : TweenBetween(Vec3::One, Vec3::One) {}
    /// The local scale that the node will have when its tween has ended. One that shrinks on the way back is only put
    /// away until it is shown again: its full scale counts.
    static Vec3 ScaleAtRest(const Node& node);

protected:
    void OnSample(float factor, bool isFinished) override;
};

/// Of the canvas group beside it, else of the graphic.
class TweenAlpha : public TweenBetween<float> {
public:
    TweenAlpha() : TweenBetween(1, 1) {}

protected:
    void OnSample(float factor, bool isFinished) override;
};

class TweenColor : public TweenBetween<base::Color> {
public:
    TweenColor() : TweenBetween({1, 1, 1, 1}, {1, 1, 1, 1}) {}

protected:
    void OnSample(float factor, bool isFinished) override;
};

/// The value of the slider beside it, else the fill of the image.
class TweenSlider : public TweenBetween<float> {
public:
    TweenSlider() : TweenBetween(0, 1) {}
    float origin_from = 0; // what the present run was asked to begin with
    bool isActive = false;

protected:
    void OnSample(float factor, bool isFinished) override;
};

/// Plays the tweens of a group on a node together.
class UIPlayTween : public Component {
public:
    Ref<Node> tweenTarget; // none: its own node
    int tweenGroup = 0;
    bool includeChildren = false;

    void Play(bool forward);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("tweenTarget", tweenTarget);
        v("tweenGroup", tweenGroup);
        v("includeChildren", includeChildren);
    }
};

} // namespace engine
