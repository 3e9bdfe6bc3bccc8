/*
 * Turns the touches of engine::Input into holds with start, hold and end callbacks. A poll runs
 * Adopt, which takes up a finger while none is held, and then Follow, which reports its position
 * and ends the hold once it lifts or vanishes, so a finger that lands is followed in the same
 * poll. TouchAndMouseDouble drives two such readers with areas of its own. Callbacks run in the
 * middle of these steps and may end the hold.
 */
#include "common/gestures/TouchAndMouseInput.h"

#include "engine/canvas/Pointer.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"

#include <algorithm>

using base::Vec2;
using engine::Touch;
using engine::TouchPhase;

namespace {

Vec2 ShareOfScreen(Vec2 pos) {
    const engine::Screen& screen = engine::Screen::Get();
    return {pos.x / static_cast<float>(screen.width), pos.y / static_cast<float>(screen.height)};
}

} // namespace

bool ScreenCycleArea::Contains(Vec2 pos) const {
    return (ShareOfScreen(pos) - _center).SquaredLength() <= _radius * _radius;
}

bool ScreenRectArea::Contains(Vec2 pos) const {
    const Vec2 share = ShareOfScreen(pos);
    return share.x >= _left && share.x <= _right && share.y >= _bottom && share.y <= _top;
}

void TouchAndMouseInput::SetEffectiveArea(Vec2 center, float radius) {
    effectiveArea = std::make_unique<ScreenCycleArea>(center, radius);
}

void TouchAndMouseInput::SetEffectiveArea(float left, float bottom, float width, float heigh) {
    effectiveArea = std::make_unique<ScreenRectArea>(left, bottom, width, heigh);
}

void TouchAndMouseInput::SetIgnoredArea(float left, float bottom, float width, float heigh) {
    // This fills the same slot as SetEffectiveArea, so the latest call of either replaces the one
    // before.
    effectiveArea = std::make_unique<ScreenRestArea>(left, bottom, width, heigh);
}

bool TouchAndMouseInput::IsTouchOverUI(int touchID) { return engine::Pointers::IsOverUi(touchID); }

const Touch* TouchAndMouseInput::GetTouchByID(int id) {
    for (const Touch& touch : engine::Input::Get().Touches())
        if (touch.fingerId == id) return &touch;
    return nullptr;
}

template<class Accepts>
void TouchAndMouseInput::Adopt(Accepts accepts) {
    if (IsInTouch()) return;
    for (const Touch& touch : engine::Input::Get().Touches()) {
        if (touch.phase != TouchPhase::Began && !enableContinueCheck) continue;
        if (!accepts(touch) || (ignorUI && IsTouchOverUI(touch.fingerId))) continue;
        // Set before OnStart runs, because a callback that ends the hold clears the ID again.
        touchID = touch.fingerId;
        return SwithchToHold(touch.position);
    }
}

void TouchAndMouseInput::Follow(bool keepsDelta) {
    if (!IsInTouch()) return;
    const Touch* touch = GetTouchByID(touchID);
    // A finger that vanished or was cancelled ends at its last known position, without another
    // OnHold.
    if (!touch || touch->phase == TouchPhase::Canceled) return ExitHold(holdPos);

    holdTime = engine::Time::UnscaledNow() - startHoldTime;
    currentPhase = touch->phase;
    // With keepsDelta a lift leaves the last movement in place, and ExitHold doesn't clear it, so
    // it can still be read until the next hold starts.
    if (!keepsDelta || currentPhase == TouchPhase::Moved || currentPhase == TouchPhase::Stationary)
        lastDelta = touch->position - holdPos;
    holdPos = touch->position;
    OnHold(holdPos, lastDelta);
    // OnHold may have ended the hold already; without asking again, OnEnd would run twice.
    if (IsInTouch() && currentPhase == TouchPhase::Ended) ExitHold(holdPos);
}

void TouchAndMouseInput::UpdateInput() {
    Adopt([this](const Touch& touch) { return !effectiveArea || effectiveArea->Contains(touch.position); });
    Follow(false);
}

void TouchAndMouseInput::SwithchToHold(Vec2 pos) {
    state = InputState::Hold;
    startHoldTime = engine::Time::UnscaledNow();
    holdTime = 0;
    holdPos = pos;
    lastDelta = {};
    OnStart(pos);
}

void TouchAndMouseInput::ExitHold(Vec2 pos) {
    // First, so that a callback which resets the reader doesn't hear of the same end again.
    state = InputState::None;
    OnEnd(pos);
    // Cleared only after OnEnd, so that the callback can still read the phase and the hold time.
    currentPhase = TouchPhase::Canceled;
    startHoldTime = holdTime = 0;
    touchID = 0;
}

void TouchAndMouseInput::Reset() {
    // ExitHold calls OnEnd without asking whether anything is held, so the check is made here.
    if (IsInTouch()) ExitHold(holdPos);
}

void TouchAndMouseDouble::AddEffectiveArea(Vec2 center, float radius) {
    m_EffectiveArea.push_back(std::make_unique<ScreenCycleArea>(center, radius));
}

void TouchAndMouseDouble::AddEffectiveArea(float left, float bottom, float width, float heigh) {
    m_EffectiveArea.push_back(std::make_unique<ScreenRectArea>(left, bottom, width, heigh));
}

bool TouchAndMouseDouble::ContainsPoint(Vec2 pos) const {
    return m_EffectiveArea.empty() ||
           std::ranges::any_of(m_EffectiveArea, [&](const auto& area) { return area->Contains(pos); });
}

void TouchAndMouseDouble::UpdateInMobile() {
    for (int index : {0, 1}) {
        TouchAndMouseInput& finger = fingers[index];
        const TouchAndMouseInput& other = fingers[1 - index];
        // Copied at each poll, so that changes to the pair's settings reach both readers.
        finger.enableContinueCheck = enableContinueCheck;
        finger.ignorUI = ignorUI;
        finger.Adopt([&](const Touch& touch) {
            // An idle reader's touchID is 0, so the number counts only while that reader holds a
            // finger.
            const bool isTaken = other.IsInTouch() && other.touchID == touch.fingerId;
            // Relies on the enum placing Ended after the phases of a finger that is down. With
            // enableContinueCheck a finger could otherwise be taken up as it lifts.
            return !isTaken && touch.phase < TouchPhase::Ended && ContainsPoint(touch.position);
        });
        finger.Follow(true);
    }
}

void TouchAndMouseDouble::SwithchToHold(Vec2 pos, int index) {
    if (index == 0 || index == 1) fingers[index].SwithchToHold(pos);
}

void TouchAndMouseDouble::ExitHold(Vec2 pos, int index) {
    if (index == 0 || index == 1) fingers[index].ExitHold(pos);
}

void TouchAndMouseDouble::Reset() {
    for (TouchAndMouseInput& finger : fingers) finger.Reset();
}

void TouchAndMouseDouble::Enable(bool on) {
    // The flag gates UpdateInput alone; UpdateInMobile doesn't look at it.
    enable = on;
    if (!on) Reset();
}
