/*
 * Eases the reported slide toward the latest delta with SmoothDamp, whose speed carries over
 * between ticks.
 */
#include "common/gestures/SmoothSlide.h"

void SmoothSlideTouch::Reset() {
    SmoothSlideBase::Reset();
    m_CurrentMoveDelta = m_CurrentMoveSpeed = {};
}

void SmoothSlideTouch::Tick(float delta) {
    constexpr float MinTime = 0.01f, MaxSpeed = 10000;
    const base::Vec3 wanted{m_CurrentDelta.x, m_CurrentDelta.y, 0};
    const float gap = Distance(m_CurrentMoveDelta, wanted);
    // With a SmoothValue of 0.2, a gap of 50 gives 0.1 seconds and one of 10 the maximum.
    const float time = base::Clamp(gap != 0 ? 1 / (gap * SmoothValue) : 0, MinTime, SmoothMaxTime);
    m_CurrentMoveDelta = SmoothDamp(m_CurrentMoveDelta, wanted, m_CurrentMoveSpeed, time, MaxSpeed, delta);
}
