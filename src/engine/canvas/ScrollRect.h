#pragma once

#include "engine/canvas/Widgets.h"

#include <array>
#include <optional>

namespace engine {

/// A window on content that one finger at a time moves, or a scroll bar. It tells of every new position, also when code
/// has moved the content. That ends a glide.
class ScrollRect : public Component, public PointerHandler {
public:
    enum class Movement { Unrestricted = 0, Elastic = 1, Clamped = 2 };

    WidgetEvent<Vec2> onValueChanged; // the normalised position
    Ref<RectTransform> content;
    Ref<RectTransform> viewport; // none: the own rectangle
    bool horizontal = true, vertical = true;
    Movement movementType = Movement::Elastic;
    float elasticity = 0.1f; // seconds to come back
    bool inertia = true;
    float decelerationRate = 0.135f; // what a second leaves of the speed
    float scrollSensitivity = 1;     // units for each step of the wheel
    Ref<Scrollbar> horizontalScrollbar, verticalScrollbar;
    Vec2 velocity;

    ScrollRect() { Wants(EachLateFrame); }

    /// 0 at the left and at the bottom, 1 at the right and at the top.
    Vec2 NormalizedPosition() const { return {Normalized(0), Normalized(1)}; }
    void SetNormalizedPosition(Vec2 position);
    void StopMovement();
    /// Listeners hear of the content's place in the next frame, even if it is the same as before.
    void TellAgain() { isNews_ = true; }
    /// Lays the content out as it will be in the next frame: with what has come, and without what was destroyed.
    void LayOutContent();
    /// Scrolls along one axis to the end of the content, which is laid out for that. Items of a list may go or get
    /// another size in this frame and the next one: the view follows the end then, unless it has been moved or the list
    /// has got more items since. `fit` is called each time, and may size the content.
    void ScrollToEnd(int axis, base::Delegate<void()> fit = {});

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("content", content);
        v("viewport", viewport);
        v("horizontal", horizontal);
        v("vertical", vertical);
        v("movementType", movementType);
        v("elasticity", elasticity);
        v("inertia", inertia);
        v("decelerationRate", decelerationRate);
        v("scrollSensitivity", scrollSensitivity);
        v("horizontalScrollbar", horizontalScrollbar);
        v("verticalScrollbar", verticalScrollbar);
    }

protected:
    void OnEnabled() override;
    void OnLateFrame() override;

private:
    struct Span {
        float low, high;
        float Length() const { return high - low; }
    };
    RectTransform& View() const;
    /// Of the view, and of the content in the view's space.
    Span ViewSpan(int axis) const;
    Span ContentSpan(int axis) const;
    /// False in a panel that has hardly begun to grow: places are reckoned by way of the world, and lie too close to
    /// each other there.
    bool CanTellPlaces() const;
    float Normalized(int axis) const;
    /// How far the content has to go to a normalised position; not at all where it fits the view.
    float WayTo(int axis, float normalized) const;
    /// How far the content has to go to cover the view again, were it moved first.
    Vec2 ReturnWay(Vec2 moved) const;
    void MoveTo(Vec2 position);
    /// Where somebody else has moved the content that a finger holds, the finger goes on from there.
    void KeepUnderFinger();
    void Glide(float seconds);
    void StayAtEnd();
    Scrollbar* BarOf(int axis) const { return (axis ? verticalScrollbar : horizontalScrollbar).Get(); }
    /// Tells whether the bar was moved, by a finger say, and the content went with it.
    bool FollowBar(int axis);
    void ShowInBar(int axis, float normalized, bool isNews);

    struct End {
        int axis;
        base::Delegate<void()> fit;
        Vec2 place;
        std::ptrdiff_t items;
        int frame; // in which it was sent there
    };
    std::optional<End> end_;
    Vec2 lastPosition_, lastTold_;
    Vec2 contentStart_;         // when the finger came
    Vec2 ownPlace_;             // of the content, where the view itself put it last
    std::optional<int> finger_; // that drags it
    struct KnownBar {
        Ref<Scrollbar> bar;
        int moves = 0;
        bool isShown = false; // the bar already shows where the content is
    };
    std::array<KnownBar, 2> bars_;
    bool hasTold_ = false; // those two places are known
    bool isNews_ = false;
};

} // namespace engine
