/*
 * Turns wishes such as tapping a widget or steering over the ground into touches of two thumbs,
 * which go to the engine's Input. The right thumb makes one stroke at a time: Begin puts it down,
 * and Step moves it and lifts it, so a stroke ends only if Step keeps being called once per frame.
 * The left thumb holds the stick from one frame to the next, until ReleaseStick.
 */
#include "sample/player/Hands.h"

#include "common/gestures/TouchAndMouseInput.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/RectTransform.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"

namespace sample {

using base::Vec2;
using base::Vec3;
using engine::Input;

namespace {

enum Thumb { Left, Right };

Vec2 OnScreen(float x, float y) {
    const auto& screen = engine::Screen::Get();
    return {x * static_cast<float>(screen.width), y * static_cast<float>(screen.height)};
}
Vec2 StickPlace() { return OnScreen(0.18f, 0.3f); }

/// Where the widget is on the screen, at that share of its width. None for a null one, or one that is out of sight.
std::optional<Vec2> PointOn(const engine::Node* node, float across) {
    const auto* rectangle = node ? node->Get<engine::RectTransform>() : nullptr;
    if (!rectangle) return {};
    const auto corners = rectangle->WorldCorners(); // clockwise from the lower left
    // Halfway from corner 0 to 1 is the middle of the left edge, and from 3 to 2 that of the right
    // edge. So 0.3 means 30 percent of the way to the right, at half the height.
    Vec3 point = Lerp(Lerp(corners[0], corners[1], 0.5f), Lerp(corners[3], corners[2], 0.5f), across);
    const engine::Camera* camera = nullptr;
    // The walk goes on to the root, so the outermost canvas decides. Without a camera there, the
    // corners are taken as screen points already.
    for (; node; node = node->Parent())
        if (const auto* canvas = node->Get<engine::Canvas>()) camera = canvas->worldCamera.Get();
    if (camera) point = camera->WorldToScreen(point);
    if (camera && point.z < 0) return {}; // behind it, where a story keeps the other panels
    return Vec2{point.x, point.y};
}

bool IsOnScreen(Vec2 point) {
    const Vec2 size = OnScreen(1, 1);
    return point.x >= 0 && point.y >= 0 && point.x < size.x && point.y < size.y;
}

} // namespace

engine::Node* Hands::See(std::string_view widget) {
    engine::Node* node = engine::Node::Find(widget);
    return node && node->ActiveInHierarchy() ? node : nullptr;
}

std::string Hands::Obstacle(const std::string& widget) {
    const engine::Node* node = See(widget);
    const auto point = PointOn(node, 0.5f);
    if (!point) return "there is no " + widget + " on the screen";
    if (!IsOnScreen(*point)) return widget + " lies off the screen";
    const engine::Node* met = engine::Canvas::HitAt(*point).node;
    if (!met) return "nothing of " + widget + " takes a tap, as an Image would";
    // A hit on something below the widget counts as well, such as the label of a button.
    return met == node || met->IsBelow(node) ? "" : met->Parent()->Name() + "/" + met->Name() + " lies over " + widget;
}

// True means that the touch has begun. Whether something lies over the widget is asked only by
// Obstacle.
bool Hands::Tap(std::string_view widget, float across) {
    const auto point = PointOn(See(widget), across);
    const bool isInReach = point && IsOnScreen(*point);
    if (isInReach) TapAt(*point);
    return isInReach;
}

// Down now, still in the first Step, lifted in the second.
void Hands::TapAt(Vec2 point) { Begin({point, {}, 2}); }

void Hands::Swipe(Vec2 direction) {
    constexpr int Frames = 5;
    // Five Steps move the thumb and the sixth lifts it. On a screen 1000 high each goes 60,
    // together 300.
    Begin({OnScreen(0.5f, 0.5f), direction * (OnScreen(0, 0.3f).y / Frames), Frames + 1});
}

void Hands::Begin(Stroke stroke) {
    // An unfinished stroke is lifted where it has got to, since the same finger can't go down
    // twice.
    if (stroke_) Input::Get().TouchUp(Right, stroke_->point);
    stroke_ = stroke;
    Input::Get().TouchDown(Right, stroke.point);
}

void Hands::Step() {
    if (!stroke_) return;
    if (--stroke_->framesLeft == 0) return Input::Get().TouchUp(Right, std::exchange(stroke_, std::nullopt)->point);
    if (stroke_->step != Vec2()) Input::Get().TouchMove(Right, stroke_->point = stroke_->point + stroke_->step);
}

void Hands::Steer(Vec3 direction) {
    // Once something has hidden or reset the stick, it knows nothing of a thumb that is down already.
    PanelManager* panels = PanelManager::Current();
    const ControlPanel* stick = panels ? panels->Control() : nullptr;
    if (!stick || !stick->isRender || (holdsStick_ && !stick->Touch().IsInTouch())) return ReleaseStick();
    // The first call only puts the thumb down in the middle; the direction counts from the next
    // one on.
    if (!std::exchange(holdsStick_, true)) return Input::Get().TouchDown(Left, StickPlace());
    const engine::Camera* camera = engine::Camera::Main();
    const float yaw = camera ? camera->GetNode()->EulerAngles().y : 0;
    // Taking back the camera's yaw turns a direction on the map into one as seen on the screen.
    const Vec3 seen = base::Quat::Euler({0, -yaw, 0}) * Horizontal(direction).Normalized();
    Input::Get().TouchMove(Left, StickPlace() + Vec2{seen.x, seen.z} * OnScreen(0, 0.15f).y);
}

void Hands::ReleaseStick() {
    if (std::exchange(holdsStick_, false)) Input::Get().TouchUp(Left, StickPlace());
}

void Hands::Type(std::string_view text) { engine::InputField::Type(text); }

} // namespace sample
