#pragma once

#include "base/Math.h"

#include <vector>

namespace engine {

enum class TouchPhase { Began = 0, Moved = 1, Stationary = 2, Ended = 3, Canceled = 4 };

struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    base::Vec2 position; // pixels from the lower left corner
    base::Vec2 delta;    // movement since the last frame
};

/// Touches, mouse and keys. The device (or a test) reports what happens at any time; the client sees it from the next
/// frame on. No change gets lost: a finger that goes down, moves and goes up between two frames begins in one, and has
/// moved and ended in the next.
class Input {
public:
    static Input& Get();

    // Reported by the device. Keys are upper-case ASCII letters, digits and ' '; mouse buttons are the keys 0 to 2.
    void TouchDown(int fingerId, base::Vec2 position) { Report(Fingers, fingerId, TouchPhase::Began, position); }
    void TouchMove(int fingerId, base::Vec2 position) { Report(Fingers, fingerId, TouchPhase::Moved, position); }
    void TouchUp(int fingerId, base::Vec2 position) { Report(Fingers, fingerId, TouchPhase::Ended, position); }
    void TouchCancel(int fingerId, base::Vec2 position) { Report(Fingers, fingerId, TouchPhase::Canceled, position); }
    void KeyDown(int key) { Report(Keys, key, TouchPhase::Began, {}); }
    void KeyUp(int key) { Report(Keys, key, TouchPhase::Ended, {}); }
    void MouseMove(base::Vec2 position) { newMousePosition_ = position; }
    void MouseWheel(float steps) { newWheel_ += steps; }

    /// In the order in which the fingers went down.
    const std::vector<Touch>& Touches() const { return shown_[Fingers]; }
    bool IsKeyHeld(int key) const;
    bool WasKeyPressed(int key) const;
    bool WasKeyReleased(int key) const;
    /// -1, 0 or 1 on each axis, from the keys A and D, S and W.
    base::Vec2 KeyAxes() const;
    base::Vec2 MousePosition() const { return mousePosition_; }
    /// Steps turned since the last frame.
    float Wheel() const { return wheel_; }

    Input();

private:
    // A key is a finger that doesn't move.
    enum Source { Fingers, Keys };
    struct Event {
        Source source;
        Touch touch;
    };
    void Report(Source source, int id, TouchPhase phase, base::Vec2 position) {
        reported_.push_back({source, {id, phase, position, {}}});
    }
    void BeginFrame();
    bool Apply(const Event& event);
    const Touch* Key(int key) const;

    std::vector<Event> reported_;
    std::vector<Touch> shown_[2];
    base::Vec2 mousePosition_, newMousePosition_;
    float wheel_ = 0, newWheel_ = 0;
};

} // namespace engine
