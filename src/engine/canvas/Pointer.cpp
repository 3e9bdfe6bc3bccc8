/*
 * Turns touches and the mouse into pointer events and delivers them to nodes. Update hands each
 * finger, and the mouse once it has been seen, to Process, which refreshes that pointer's record
 * and then goes through hover, press, drag, scroll and release in this order. HandlerOf climbs the
 * tree to choose the node for an event, and Execute calls the handlers there. A finger's record
 * lasts until the finger is gone, whereas the selected node is shared by all pointers.
 */
#include "engine/canvas/Pointer.h"

#include "base/Statics.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"

namespace engine {

namespace {

base::StaticSlot<Pointers, base::ResetStage::Engine> slot;

/// A finger that moves no further than this between down and up has clicked. On sharper screens the same way has more
/// pixels.
float DragThreshold() {
    constexpr float Pixels = 10, Height = 720;
    // The factor doesn't drop below 1: a screen 1440 pixels high gives 20 pixels, one of 480 still
    // gives 10.
    return Pixels * std::max(static_cast<float>(Screen::Get().height) / Height, 1.0f);
}

} // namespace

Pointers& Pointers::Get() { return slot.Get(); }

Pointers::Pointers() {
    Input::Get(); // has to join the frame first
    Frame::Join(FrameStage::Deliver, {this, &Pointers::Update});
}

// ---- handlers

Node* Pointers::HandlerOf(Node* node, PointerKind kind) {
    // Returns the node, not the component, because Execute then calls all handlers of that kind on
    // it. A null node gives null.
    for (; node; node = node->Parent())
        for (Component* component : node->Components())
            if (component->IsActiveAndEnabled())
                if (const auto* handler = dynamic_cast<PointerHandler*>(component); handler && handler->Handles(kind))
                    return node;
    return nullptr;
}

bool Pointers::Execute(Node* node, PointerKind kind, PointerEventData& data) {
    if (!node || !node->ActiveInHierarchy()) return false; // one that a handler hides still hands it to the others
    bool handled = false;
    // by index: a handler may add or destroy components
    const auto& components = node->Components();
    for (std::size_t i = 0; i < components.size();) {
        Component* component = components[i];
        // Asks IsEnabled, not IsActiveAndEnabled as HandlerOf does: once a handler has hidden the
        // node, the rest would be skipped otherwise.
        auto* handler = component->IsEnabled() ? dynamic_cast<PointerHandler*>(component) : nullptr;
        if (handler && handler->Handles(kind)) {
            handled = true;
            base::Guard("pointer event", [&] { handler->OnPointer(kind, data); });
        }
        // Steps on only if this component still stands at i. If A of A, B, C removes itself, B
        // slides to index 0 and is called there instead of being passed over.
        if (i < components.size() && components[i] == component) ++i;
    }
    return handled;
}

void Pointers::Click(Node* node) {
    // A record of its own that isn't in pointers_, so fingers that are down keep their state. No
    // Down or Up is sent.
    PointerEventData data;
    data.pointerId = Mouse;
    data.hit = data.pressed = node;
    Execute(node, PointerKind::Click, data);
}

void Pointers::Select(Node* node) {
    if (selected_ == node) return;
    PointerEventData data;
    // The new node is in place before the old one hears Deselect, so a handler may already select
    // yet another. The check below then drops the Select that is out of date.
    const Ref<Node> before = std::exchange(selected_, Ref<Node>(node));
    Execute(before.Get(), PointerKind::Deselect, data);
    if (selected_ == node) Execute(node, PointerKind::Select, data);
}

bool Pointers::IsOverUi(int fingerId) {
    const Pointers* pointers = slot.Peek();
    const PointerEventData* data = pointers ? pointers->Find(fingerId) : nullptr;
    return data && data->hit;
}

PointerEventData* Pointers::Find(int id) const {
    for (const auto& data : pointers_)
        if (data->pointerId == id) return data.get();
    return nullptr;
}

// ---- the frame

void Pointers::Update() {
    const Input& input = Input::Get();
    // Comes before the touches, so the node selected so far gets its update before a press in this
    // frame can replace it.
    if (selected_) {
        PointerEventData data;
        Execute(selected_.Get(), PointerKind::UpdateSelected, data);
    }
    for (const Touch& touch : input.Touches()) {
        const bool isTakenAway = touch.phase == TouchPhase::Canceled;
        const bool gone = touch.phase == TouchPhase::Ended || isTakenAway;
        Process({touch.fingerId, !gone, touch.phase == TouchPhase::Began, gone, isTakenAway, touch.position, 0});
    }
    if (std::exchange(mouse_, input.MousePosition()) != mouse_) position_ = mouse_;
    // Set after the mouse, so a touch wins when both report in the same frame.
    if (!input.Touches().empty()) position_ = input.Touches().front().position;
    // a device without a mouse has it in the corner for ever
    mouseSeen_ = mouseSeen_ || input.MousePosition() != Vec2() || input.IsKeyHeld(0);
    // The mouse is never passed as gone, so its record stays once it has been made.
    if (mouseSeen_)
        Process(
            {Mouse, input.IsKeyHeld(0), input.WasKeyPressed(0), false, false, input.MousePosition(), input.Wheel()});
}

void Pointers::Process(const State& state) {
    PointerEventData* data = Find(state.id);
    if (!data) {
        data = pointers_.emplace_back(std::make_unique<PointerEventData>()).get();
        data->pointerId = state.id;
        // A new record starts where the finger is, or its first delta would be the whole way from
        // the origin.
        data->position = state.position;
    }
    data->delta = state.position - data->position;
    data->position = state.position;
    data->scrollDelta = {0, state.wheel};
    const Canvas::Hit hit = Canvas::HitAt(state.position);
    data->camera = hit.camera;
    // Has to precede Press and Release, which look for their handlers from data.hit.
    Hover(*data, hit.node);

    if (state.isNew) Press(*data);
    // A mouse that is pressed and moved in the same frame gets here too, but Press has just set
    // pressPosition, so the way is 0 and no drag begins.
    if (data->delta != Vec2()) Drag(*data);
    if (state.wheel != 0) Execute(HandlerOf(hit.node, PointerKind::Scroll), PointerKind::Scroll, *data);
    if (state.isTakenAway) Hover(*data, nullptr); // by a call, say: it neither clicks nor drops
    // After a cancelled touch the hit is null, so no target for a click or drop is found, but Up
    // and EndDrag still go out.
    if (!state.down && data->down) Release(*data);
    if (!state.gone) return;
    Hover(*data, nullptr);
    // Frees the record, so data must not be used after this.
    std::erase_if(pointers_, [&](const auto& known) { return known.get() == data; });
}

void Pointers::Hover(PointerEventData& data, Node* hit) {
    Node* const before = data.hit.Get();
    if (before == hit) return;
    // All four nodes are looked up before a handler runs and can change the tree. Going from one
    // child of a button to another finds the same handler node before and after, so neither Exit
    // nor Enter is sent.
    const Ref<Node> left = HandlerOf(before, PointerKind::Exit), kept = HandlerOf(hit, PointerKind::Exit);
    const Ref<Node> known = HandlerOf(before, PointerKind::Enter), entered = HandlerOf(hit, PointerKind::Enter);
    data.hit = hit;
    if (left != kept) Execute(left.Get(), PointerKind::Exit, data);
    if (known != entered) Execute(entered.Get(), PointerKind::Enter, data);
}

void Pointers::Press(PointerEventData& data) {
    data.pressPosition = data.position;
    data.pressCamera = data.camera;
    data.down = true;
    data.landed = Time::FrameCount();
    Node* const hit = data.hit.Get();
    // whoever was selected hears of the end before the next one hears of its press
    if (HandlerOf(hit, PointerKind::Select) != selected_.Get()) Select(nullptr);
    // Searched separately because the nodes may differ: an item that handles Down but not Drag
    // gets the press, while the drag goes to the scroll view above it.
    data.pressed = HandlerOf(hit, PointerKind::Down);
    data.clicking = HandlerOf(hit, PointerKind::Click);
    data.dragged = HandlerOf(hit, PointerKind::Drag);
    Execute(data.pressed.Get(), PointerKind::Down, data);
    Execute(data.dragged.Get(), PointerKind::InitializeDrag, data);
}

void Pointers::Drag(PointerEventData& data) {
    if (!data.dragged) return;
    if (!data.dragging) {
        // Measured from the press, not from the last frame, so slow movement adds up: with a
        // threshold of 10, steps of 6 and 6 in one direction begin the drag at the second.
        if ((data.position - data.pressPosition).Length() < DragThreshold()) return;
        data.dragging = true;
        Execute(data.dragged.Get(), PointerKind::BeginDrag, data);
        // the drag takes the finger from what else was pressed
        if (data.clicking != data.dragged) data.clicking = nullptr;
        // This node gets its Up now, and clearing the field keeps Release from sending another.
        if (data.pressed != data.dragged) Execute(std::exchange(data.pressed, nullptr).Get(), PointerKind::Up, data);
    }
    Execute(data.dragged.Get(), PointerKind::Drag, data);
}

void Pointers::Release(PointerEventData& data) {
    // Both targets are found before Up is sent, as its handlers may change what lies under the
    // finger.
    const Ref<Node> clicked = HandlerOf(data.hit.Get(), PointerKind::Click);
    const Ref<Node> under = HandlerOf(data.hit.Get(), PointerKind::Drop);
    Execute(data.pressed.Get(), PointerKind::Up, data);
    // Pressing one node and letting go over another gives no Click. A node that takes both clicks
    // and drags still gets its Click after a drag that ends over it, and then no Drop is sent.
    if (clicked && clicked == data.clicking)
        Execute(clicked.Get(), PointerKind::Click, data);
    else if (data.dragging)
        Execute(under.Get(), PointerKind::Drop, data);
    // EndDrag follows Drop, and the fields are cleared last, so the drop target can still read
    // what was dragged.
    if (data.dragging) Execute(data.dragged.Get(), PointerKind::EndDrag, data);
    data.pressed = data.clicking = data.dragged = nullptr;
    data.dragging = data.down = false;
}

void EventTrigger::OnPointer(PointerKind kind, PointerEventData& data) {
    // Goes by index and copies the shared pointer because a callback may edit the list: the entry
    // being raised stays alive even when it is taken out.
    for (std::size_t i = 0; i < triggers.size(); ++i)
        if (const auto entry = triggers[i]; entry && entry->kind == kind) entry->callback.Raise(data);
}

} // namespace engine
