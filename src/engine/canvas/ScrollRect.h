#pragma once

#include "engine/canvas/Widgets.h"

namespace engine {

/// A window on content that fingers move. It tells of every new position, also when code has moved the content. That
/// ends a glide.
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
    void StopMovement() { velocity = {}; }
    /// Of the place of the content in the next frame, though it may be that of before.
    void TellAgain() { isNews_ = true; }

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
    float Normalized(int axis) const;
    /// How far the content has to go to cover the view again, were it moved first.
    Vec2 ReturnWay(Vec2 moved) const;
    void MoveTo(Vec2 position);
    void Glide(float seconds);

    Vec2 lastPosition_, lastTold_;
    Vec2 contentStart_; // when the finger came
    Vec2 ownPlace_;     // of the content, where the view itself put it last
    bool dragging_ = false;
    bool hasTold_ = false; // those two places are known
    bool isNews_ = false;
};

} // namespace engine
