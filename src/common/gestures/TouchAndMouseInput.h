#pragma once

#include "base/Delegate.h"
#include "engine/device/Input.h"

#include <optional>

/// A part of the screen, in shares of its width and height from the lower left corner.
class ScreenArea {
public:
    virtual ~ScreenArea() = default;
    /// The position is in pixels. Borders count.
    virtual bool Contains(base::Vec2 pos) const = 0;
};

/// An ellipse on screens that aren't square.
class ScreenCycleArea final : public ScreenArea {
public:
    ScreenCycleArea(base::Vec2 center, float radius) : _center(center), _radius(radius) {}
    bool Contains(base::Vec2 pos) const override;

private:
    base::Vec2 _center;
    float _radius;
};

class ScreenRectArea final : public ScreenArea {
public:
    ScreenRectArea(float left, float bottom, float width, float height)
        : _left(left), _bottom(bottom), _right(left + width), _top(bottom + height) {}
    bool Contains(base::Vec2 pos) const override;

private:
    float _left, _bottom, _right, _top;
};

/// All but a rectangle.
class ScreenRestArea final : public ScreenArea {
public:
    ScreenRestArea(float left, float bottom, float width, float height) : _without(left, bottom, width, height) {}
    bool Contains(base::Vec2 pos) const override { return !_without.Contains(pos); }

private:
    ScreenRectArea _without;
};

/// Follows one finger from where it lands until it lifts. Its owner polls it in each frame; callbacks may reset it.
class TouchAndMouseInput {
public:
    enum class InputState { None = 0, Hold = 1 };

    base::Delegate<void(base::Vec2 position)> OnStart, OnEnd;
    base::Delegate<void(base::Vec2 position, base::Vec2 delta)> OnHold; // in each frame, the first and the last too
    bool enableContinueCheck = false;                                   // it takes up fingers that are down already
    bool ignorUI = true;                                                // it leaves those alone that land on a widget

    // Where a touch may begin; anywhere at first.
    void SetEffectiveArea(base::Vec2 center, float radius);
    void SetEffectiveArea(float left, float bottom, float width, float heigh);
    void SetIgnoredArea(float left, float bottom, float width, float heigh);

    void UpdateInput();
    void SwithchToHold(base::Vec2 pos);
    void ExitHold(base::Vec2 pos);
    /// Ends a hold where it is.
    void Reset();
    void InterruptTouch() { ExitHold(holdPos); }

    InputState CurrentState() const { return state; }
    bool IsInTouch() const { return state != InputState::None; }
    /// Canceled while nothing is held.
    engine::TouchPhase CurrentTouchPhase() const { return currentPhase; }
    /// Seconds of real time.
    float HoldTime() const { return holdTime; }

    static bool IsTouchOverUI(int touchID);
    /// Null for a finger that isn't on the screen.
    static const engine::Touch* GetTouchByID(int id);

private:
    friend class TouchAndMouseDouble;

    template<class Accepts>
    void Adopt(Accepts accepts);
    /// On request a finger that lands or lifts reports its movement before that.
    void Follow(bool keepsDelta);

    std::unique_ptr<ScreenArea> effectiveArea;
    InputState state = InputState::None;
    engine::TouchPhase currentPhase = engine::TouchPhase::Canceled;
    int touchID = 0;
    base::Vec2 holdPos, lastDelta;
    float startHoldTime = 0, holdTime = 0;
};

/// Follows two fingers, as TouchAndMouseInput does one. The second is any other one.
class TouchAndMouseDouble {
    TouchAndMouseInput fingers[2];

public:
    decltype(TouchAndMouseInput::OnStart)& OnStart = fingers[0].OnStart;
    decltype(TouchAndMouseInput::OnHold)& OnHold = fingers[0].OnHold;
    decltype(TouchAndMouseInput::OnEnd)& OnEnd = fingers[0].OnEnd;
    decltype(TouchAndMouseInput::OnStart)& OnStartSecond = fingers[1].OnStart;
    decltype(TouchAndMouseInput::OnHold)& OnHoldSecond = fingers[1].OnHold;
    decltype(TouchAndMouseInput::OnEnd)& OnEndSecond = fingers[1].OnEnd;
    bool enableContinueCheck = false, ignorUI = true;

    // Where a touch may begin; anywhere without an area.
    void AddEffectiveArea(base::Vec2 center, float radius);
    void AddEffectiveArea(float left, float bottom, float width, float heigh);
    void ClearArea() { m_EffectiveArea.clear(); }
    bool ContainsPoint(base::Vec2 pos) const;

    void UpdateInput() {
        if (enable) UpdateInMobile();
    }
    void UpdateInMobile();
    // For the finger 0 or 1.
    void SwithchToHold(base::Vec2 pos, int index);
    void ExitHold(base::Vec2 pos, int index);
    void Reset();
    /// Switching it off ends both holds.
    void Enable(bool on);

    const TouchAndMouseInput& First() const { return fingers[0]; }
    const TouchAndMouseInput& Second() const { return fingers[1]; }
    engine::TouchPhase CurrentTouchPhase() const { return fingers[0].currentPhase; }
    base::Vec2 LastDelta() const { return fingers[0].lastDelta; }
    base::Vec2 LastDeltaSecond() const { return fingers[1].lastDelta; }

private:
    std::vector<std::unique_ptr<ScreenArea>> m_EffectiveArea;
    bool enable = true;
};
