/*
 * Turns reports that come at any time into touches, keys and mouse values that change only in
 * BeginFrame. Reports wait in a queue; BeginFrame first ages what the last frame showed, then
 * applies the queue in order and keeps what has to wait. Keys take the same path as fingers, so a
 * quick press isn't lost either.
 */
#include "engine/device/Input.h"

#include "base/Statics.h"
#include "engine/core/Frame.h"

namespace engine {

namespace {
bool IsOver(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }
} // namespace

Input& Input::Get() {
    static base::StaticSlot<Input, base::ResetStage::Engine> slot;
    return slot.Get();
}

Input::Input() { Frame::Join(FrameStage::Deliver, {this, &Input::BeginFrame}); }

void Input::BeginFrame() {
    mousePosition_ = newMousePosition_;
    wheel_ = std::exchange(newWheel_, 0.0f);
    for (auto& touches : shown_) {
        // An ended touch has been shown for one frame by now, so it goes before new events are
        // applied.
        std::erase_if(touches, IsOver);
        for (Touch& touch : touches) {
            touch.phase = TouchPhase::Stationary;
            touch.delta = {};
        }
    }
    std::vector<Event> later;
    for (const Event& event : reported_) {
        // Once an event is put off, the later ones of its finger must wait too, or their order
        // would change. For down, move and up between two frames, the down is applied now, the
        // move waits and the up waits behind it.
        const bool followsOne = std::any_of(later.begin(), later.end(), [&](const Event& earlier) {
            return earlier.source == event.source && earlier.touch.fingerId == event.touch.fingerId;
        });
        if (followsOne || !Apply(event)) later.push_back(event);
    }
    reported_.swap(later);
}

/// False when the event has to wait for the next frame, because this one shows an earlier change of the same finger.
bool Input::Apply(const Event& event) {
    auto& touches = shown_[event.source];
    const auto touch = std::find_if(touches.begin(), touches.end(),
                                    [&](const Touch& t) { return t.fingerId == event.touch.fingerId; });
    if (touch == touches.end()) {
        // Moves and ends of an unknown finger are dropped; true means that the event is dealt
        // with.
        if (event.touch.phase == TouchPhase::Began) touches.push_back(event.touch);
        return true;
    }
    // A touch has to be seen first where it landed: a stick has its middle there.
    const bool goesOn = IsOver(event.touch) || event.touch.position != touch->position;
    // A repeated down at the same place passes here without effect, so a held key isn't pressed
    // again. A down after an end waits until the ended touch is gone.
    if (IsOver(*touch) || (goesOn && touch->phase == TouchPhase::Began)) return false;
    // Adds up the moves of a frame: from x 10 to 14 and on to 20 gives 4, then 4 + 20 - 14 = 10.
    touch->delta = touch->delta + event.touch.position - touch->position;
    touch->position = event.touch.position;
    if (IsOver(event.touch))
        touch->phase = event.touch.phase;
    else if (touch->phase == TouchPhase::Stationary && touch->delta != base::Vec2())
        touch->phase = TouchPhase::Moved;
    return true;
}

const Touch* Input::Key(int key) const {
    for (const Touch& touch : shown_[Keys])
        if (touch.fingerId == key) return &touch;
    return nullptr;
}
bool Input::IsKeyHeld(int key) const { return Key(key) && !IsOver(*Key(key)); }
bool Input::WasKeyPressed(int key) const { return Key(key) && Key(key)->phase == TouchPhase::Began; }
bool Input::WasKeyReleased(int key) const { return Key(key) && IsOver(*Key(key)); }

base::Vec2 Input::KeyAxes() const {
    const auto axis = [this](int low, int high) { return static_cast<float>(IsKeyHeld(high) - IsKeyHeld(low)); };
    return {axis('A', 'D'), axis('S', 'W')};
}

} // namespace engine
