#pragma once

#include "base/Math.h"

#include <optional>
#include <string>

namespace engine {
class Node;
}

namespace sample {

/// Two thumbs on the screen, and its keyboard: the only ways into the game that a player has. Widgets are named by
/// their paths, "HudPanel/Bag".
class Hands {
public:
    /// Null unless it shows.
    static engine::Node* See(std::string_view widget);
    /// Why a tap wouldn't reach the widget; empty when it would.
    static std::string Obstacle(const std::string& widget);

    /// With the right thumb, at that share of the widget's width. False when it isn't on the screen.
    bool Tap(std::string_view widget, float across = 0.5f);
    void TapAt(base::Vec2 point);
    /// From the middle of the screen, over some frames; the direction has the length 1.
    void Swipe(base::Vec2 direction);
    bool IsBusy() const { return stroke_.has_value(); }
    /// Holds the stick with the left thumb, so that it steers that way over the ground.
    void Steer(base::Vec3 direction);
    void ReleaseStick();
    /// Into the field that was tapped; '\n' ends the editing.
    static void Type(std::string_view text);

    /// Once per frame: what has begun goes on.
    void Step();

private:
    struct Stroke {
        base::Vec2 point, step;
        int framesLeft;
    };
    void Begin(Stroke stroke);

    std::optional<Stroke> stroke_;
    bool holdsStick_ = false;
};

} // namespace sample
