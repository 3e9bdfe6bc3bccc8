#pragma once

#include "engine/canvas/WidgetEvent.h"
#include "engine/core/Node.h"

#include <limits>
#include <memory>
#include <vector>

namespace engine {

class Camera;

/// What can happen to a node through a finger, the mouse or the selection; scripts know the numbers.
enum class PointerKind {
    Enter = 0,
    Exit = 1,
    Down = 2,
    Up = 3,
    Click = 4,
    Drag = 5,
    Drop = 6,
    Scroll = 7,
    UpdateSelected = 8,
    Select = 9,
    Deselect = 10,
    Move = 11,
    InitializeDrag = 12, // a finger went down that may begin to drag
    BeginDrag = 13,
    EndDrag = 14,
    Submit = 15,
    Cancel = 16
};

/// One finger, or the mouse, from when it is first seen until it is gone.
class PointerEventData : public base::Tracked {
public:
    int pointerId = 0;
    Vec2 position;      // pixels
    Vec2 delta;         // since the last frame
    Vec2 pressPosition; // where it went down
    Vec2 scrollDelta;   // steps of the wheel
    Ref<Node> hit;      // what lies under it
    Ref<Camera> camera; // through which `hit` is seen; null on an overlay canvas
    Ref<Camera> pressCamera;
    Ref<Node> pressed;  // got the Down
    Ref<Node> clicking; // gets the Click when the finger goes up over it
    Ref<Node> dragged;
    bool down = false;
    bool dragging = false;
    int landed = std::numeric_limits<int>::max(); // the frame in which it went down; a click without a finger is new

    template<class V>
    void Fields(V& v) {
        v("pointerId", pointerId);
        v("position", position);
        v("delta", delta);
        v("pressPosition", pressPosition);
        v("scrollDelta", scrollDelta);
        v("hit", hit);
        v("pressed", pressed);
        v("dragged", dragged);
        v("dragging", dragging);
    }
};

/// A component that pointer events reach. Each kind goes to the nearest node, at or above what was hit, that has a
/// handler for it, and there to all of its enabled handlers.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    virtual bool Handles(PointerKind kind) const = 0;
    virtual void OnPointer(PointerKind kind, PointerEventData& data) = 0;

protected:
    template<class... K>
    static constexpr bool IsOneOf(PointerKind kind, K... kinds) {
        return ((kind == kinds) || ...);
    }
};

/// Turns what the device reports into pointer events, at the start of each frame. It wakes with the first canvas.
class Pointers {
public:
    static Pointers& Get();
    Pointers();

    /// Whether the finger lies on something that takes hits; without a number the mouse.
    static bool IsOverUi(int fingerId = Mouse);

    /// Where the first finger is or was last, or the mouse since.
    Vec2 Position() const { return position_; }

    static Node* HandlerOf(Node* node, PointerKind kind);
    /// Calls the enabled handlers on this very node, each guarded by itself.
    static bool Execute(Node* node, PointerKind kind, PointerEventData& data);
    /// A click on this very node, as if it had been tapped.
    static void Click(Node* node);

    /// The node that typed text and commands go to.
    Node* Selected() const { return selected_.Get(); }
    void Select(Node* node);

    static constexpr int Mouse = -1;

private:
    struct State {
        int id;
        bool down, isNew, gone, isTakenAway;
        Vec2 position;
        float wheel;
    };
    void Update();
    void Process(const State& state);
    PointerEventData* Find(int id) const;
    static void Hover(PointerEventData& data, Node* hit);
    void Press(PointerEventData& data);
    void Drag(PointerEventData& data);
    void Release(PointerEventData& data);

    std::vector<std::unique_ptr<PointerEventData>> pointers_;
    Ref<Node> selected_;
    Vec2 position_, mouse_;
    bool mouseSeen_ = false;
};

/// One callback for one kind of event; lists of them are edited directly.
struct TriggerEntry {
    PointerKind kind = PointerKind::Enter;
    WidgetEvent<PointerEventData&> callback;
};
using TriggerList = std::vector<std::shared_ptr<TriggerEntry>>;

/// Hands every kind of event to the entries of that kind, in order. So it keeps them all from the nodes above.
class EventTrigger : public Component, public PointerHandler {
public:
    TriggerList triggers;

    bool Handles(PointerKind) const override { return true; }
    void OnPointer(PointerKind kind, PointerEventData& data) override;
};

} // namespace engine
