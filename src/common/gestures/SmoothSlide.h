#pragma once

#include "base/Math.h"
#include "common/objects/LogicScriptBase.h"

/// Smooths how far a finger slides in each frame: SetCurrentVec, Tick, then read.
class SmoothSlideBase : public Common::LogicScriptBase {
public:
    void SetCurrentVec(base::Vec2 vec) { m_CurrentDelta = vec; }
    virtual base::Vec2 GetCurrentMoveDelta() const { return {}; }
    virtual bool IsMoving() const { return false; }
    virtual void Reset() { m_CurrentDelta = {}; }

    void Init() override {}
    void Tick(float /*delta*/) override {}
    void Release() override {}

protected:
    base::Vec2 m_CurrentDelta;
};

/// Follows a large change quickly and a small one slowly.
class SmoothSlideTouch final : public SmoothSlideBase {
public:
    float SmoothValue = 0.2f;
    float SmoothMaxTime = 0.18f; // seconds

    base::Vec2 GetCurrentMoveDelta() const override { return {m_CurrentMoveDelta.x, m_CurrentMoveDelta.y}; }
    bool IsMoving() const override { return m_CurrentMoveDelta.x != 0 || m_CurrentMoveDelta.y != 0; }
    void Reset() override;
    void Tick(float delta) override;

private:
    base::Vec3 m_CurrentMoveDelta, m_CurrentMoveSpeed; // without depth
};
