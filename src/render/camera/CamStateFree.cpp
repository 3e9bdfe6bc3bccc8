/*
 * Turns finger movements into the angle and distance of the camera rig. The touch handlers only
 * store the latest state of both fingers; Tick polls the input first, then lets the slide state
 * decide who turns the rig: the finger, the slow drift behind the target or the timed glide. The
 * distance is handled apart from that state: every source changes m_TargetDis, and Tick eases the
 * rig towards it. Enter and Exit switch the rig's helpers and the pivot limits on and off as a
 * pair.
 */
#include "render/camera/CamStateFree.h"

#include "common/nodes/VexaExpand.h"
#include "engine/device/Application.h"
#include "engine/device/Input.h"
#include "platform/SystemSetting.h"
#include "render/camera/RigComponents.h"

using base::Quat;
using base::Vec2;
using base::Vec3;

namespace Engine::Camera {

namespace {

constexpr float DEFAULT_ANGLE_X = 20;
constexpr float MinDis = -25, MaxDis = -5;

bool InEditor() { return engine::Application::Get().isEditor; }

/// -1 for a finger that moves towards the other, 1 for one that moves away, else 0.
int Opening(Vec2 slide, Vec2 toOther) {
    if (slide == Vec2()) return 0;
    const float angle = Angle(Vec3{toOther.x, toOther.y, 0}, Vec3{slide.x, slide.y, 0});
    // With the other finger to the right, a slide to the right has an angle of 0 and gives -1, one
    // to the left has 180 and gives 1, and one straight up has 90 and gives 0.
    return angle < 60 ? -1 : angle > 120 ? 1 : 0;
}

} // namespace

void CamStateFree::Init() {
    // All but the corner of the joystick.
    m_Touch.ignorUI = true;
    m_Touch.AddEffectiveArea(0.25f, 0, 0.75f, 1);
    m_Touch.AddEffectiveArea(0, 0.4f, 1, 0.6f);
    m_Touch.OnHold = [this](Vec2 position, Vec2 delta) { first_ = {true, position, delta}; };
    m_Touch.OnEnd = [this](Vec2) { first_ = {}; };
    m_Touch.OnHoldSecond = [this](Vec2 position, Vec2 delta) { other_ = {true, position, delta}; };
    m_Touch.OnEndSecond = [this](Vec2) { other_ = {}; };

    Cam().SetPivotRestrict(MinDis, MaxDis);
    m_TargetDis = StartDis;
    Cam().DisController().SetBaseDis({0, 0, m_TargetDis});
}

void CamStateFree::Enter() {
    GameCamera& camera = Cam();
    camera.SetPivotRestrict(MinDis, MaxDis);
    // The angle left by the previous state may lie outside the player's limits.
    SetAngleWithinLimits(camera.GetRigAngle());
    camera.ResetPosToTarget();
    camera.ResetCameraFatherTrans();
    camera.DisController().SetBaseDis({0, 0, m_TargetDis});
    camera.SmoothFollow().Active();
    camera.ThirdListener().Active();
    camera.CheckCollider().Active();

    // Fingers and smoothing from before the state was entered must not turn the camera now.
    m_Touch.Reset();
    first_ = other_ = {};
    m_SlideState = SLIDE_STATE::NONE;
    m_SmoothSlide.Reset();
}

void CamStateFree::Exit() {
    GameCamera& camera = Cam();
    camera.SmoothFollow().DeActive();
    camera.ThirdListener().DeActive();
    camera.CheckCollider().DeActive();
    camera.SetPivotNoRestrict();
}

void CamStateFree::Tick(float deltaTime) {
    m_Touch.UpdateInput(); // also while it is off, or it would take another finger for the one that has gone
    if (!m_enabled) return;

    const bool isWaiting = m_SlideState == SLIDE_STATE::NONE || m_SlideState == SLIDE_STATE::AUTO_FOLLOW;
    // A second finger means zooming, so it keeps a slide from starting, except in the editor,
    // where the wheel zooms. RECOVER is not among the waiting states because its own update looks
    // for the finger.
    if (isWaiting && Cam().Target() && first_.isHeld && (!other_.isHeld || InEditor())) {
        m_SlideState = SLIDE_STATE::SLIDE;
        m_SmoothSlide.Reset();
    }
    if (m_SlideState == SLIDE_STATE::SLIDE) {
        UpdateSlide(deltaTime);
    } else if (m_SlideState == SLIDE_STATE::AUTO_FOLLOW) {
        if (!Cam().Target()) return StopAutoFollow();
        UpdateAutoFollow(deltaTime);
    } else if (m_SlideState == SLIDE_STATE::RECOVER) {
        UpdateStateRecover(deltaTime);
    }

    constexpr float SmoothTime = 0.2f;
    // Distances are negative, so a positive speed brings the camera nearer: from -20, a speed of
    // 100 over 0.02 seconds leads to -18.
    m_TargetDis = base::Clamp(m_TargetDis + ZoomSpeed() * deltaTime, MinDis, MaxDis);
    CamDistance& distance = Cam().DisController();
    distance.SetBaseDis(SmoothDamp(distance.GetBaseDis(), {0, 0, m_TargetDis}, m_DisSpeed, SmoothTime,
                                   std::numeric_limits<float>::infinity(), deltaTime));
}

void CamStateFree::UpdateSlide(float deltaTime) {
    const bool isResting = first_.isHeld && m_Touch.CurrentTouchPhase() == engine::TouchPhase::Stationary;
    // A finger that rests counts as a slide of zero, so the turn dies down while it is still held.
    m_SmoothSlide.SetCurrentVec(isResting ? Vec2() : first_.slide);
    m_SmoothSlide.Tick(deltaTime);
    // While the finger is down, only a second one ends the slide; after it is lifted, the slide
    // runs on until the smoothing has come to rest.
    if (first_.isHeld ? other_.isHeld : !m_SmoothSlide.IsMoving()) m_SlideState = SLIDE_STATE::NONE;

    constexpr float MouseFactor = 5;
    const Vec2 turn =
        m_SmoothSlide.GetCurrentMoveDelta() * (m_RotateSensitivity * (InEditor() ? MouseFactor : 1) * deltaTime);
    SetAngleWithinLimits(Cam().GetRigAngle() + Vec3{0, turn.x, 0}, -turn.y);
}

void CamStateFree::UpdateAutoFollow(float deltaTime) {
    constexpr float SharePerSecond = 0.2f;
    const Quat behind = Quat::Euler(DEFAULT_ANGLE_X, Cam().Target()->GetLookTargetAngle().y, 0);
    // Each frame covers a share of what is left, 0.4% at 0.02 seconds, so the drift slows down as
    // it gets closer. The roll that the blend may bring in is dropped below.
    const Vec3 angle = Slerp(Cam().GetRigRotation(), behind, SharePerSecond * deltaTime).EulerAngles();
    SetAngleWithinLimits({angle.x, angle.y, 0});
}

void CamStateFree::UpdateStateRecover(float deltaTime) {
    if (first_.isHeld) {
        m_SlideState = SLIDE_STATE::SLIDE;
        return;
    }
    constexpr float RecoverTime = 0.3f;
    m_RecoverTimeCount += deltaTime;
    // The cap at 1 keeps a long frame from overshooting the goal. After 0.1 of the 0.3 seconds the
    // progress is already 1 - (2/3)^3, about 0.70.
    const float progress =
        engine::Ease(engine::EaseType::easeOutCubic, 0, 1, std::min(m_RecoverTimeCount / RecoverTime, 1.0f));
    Cam().SetRigRotation(Lerp(m_RecoverStartAngle, m_RecoverTargetAngle, progress));
    if (progress >= 1) m_SlideState = SLIDE_STATE::NONE;
}

float CamStateFree::ZoomSpeed() const {
    constexpr float PerWheelStep = 1000, PerCentimetre = 200;
    if (InEditor()) return engine::Input::Get().Wheel() * PerWheelStep;
    if (!first_.isHeld || !other_.isHeld) return 0;

    // One moving finger is enough to zoom. When both slide the same way along the line between
    // them, one gives 1 and the other -1, and the zoom stays at 0.
    const int opening = Opening(first_.slide, other_.position - first_.position) +
                        Opening(other_.slide, first_.position - other_.position);
    using Unit = Utility::VexaExpand::DistanceUnit;
    // The difference of the slides is what counts: 5 pixels each in opposite directions make 10.
    // Centimetres keep the speed independent of the screen's pixel density.
    const float centimetres =
        Utility::VexaExpand::Convert(Distance(first_.slide, other_.slide), Unit::Pixels, Unit::Centimeters);
    return static_cast<float>(std::clamp(opening, -1, 1)) * PerCentimetre * centimetres;
}

void CamStateFree::SetAngleWithinLimits(Vec3 degrees, float pitchChange) {
    const SystemSetting& settings = SystemSetting::Instance();
    // Angles from 180 up are taken as negative before the change is added, so 350 with a change of
    // -5 becomes -15. Clamped as it stands, 350 would count as a large positive pitch.
    const float pitch = (degrees.x >= 180 ? degrees.x - 360 : degrees.x) + pitchChange;
    degrees.x = base::Clamp(pitch, settings.CameraVerticalMinAngle, settings.CameraVerticalMaxAngle);
    Cam().SetRigAngle(degrees);
}

void CamStateFree::SetRotateSmoothSensitivity(float sensitivity, float maxTime) {
    m_SmoothSlide.SmoothValue = sensitivity;
    m_SmoothSlide.SmoothMaxTime = maxTime;
}

void CamStateFree::ResetAngle() {
    if (Cam().Target()) SetAngleWithinLimits(Cam().GetRigAngle());
}

void CamStateFree::SwitchToAutoFollow() {
    if (!first_.isHeld) m_SlideState = SLIDE_STATE::AUTO_FOLLOW;
}

void CamStateFree::StopAutoFollow() {
    if (m_SlideState == SLIDE_STATE::AUTO_FOLLOW) m_SlideState = SLIDE_STATE::NONE;
}

void CamStateFree::SwitchToRecover() {
    if (first_.isHeld) return;
    const Vec3 look = Cam().Target() ? Cam().Target()->GetLookTargetAngle() : Vec3();
    m_SlideState = SLIDE_STATE::RECOVER;
    m_RecoverStartAngle = Cam().GetRigRotation();
    m_RecoverTargetAngle = Quat::Euler(DEFAULT_ANGLE_X, look.y, look.z);
    m_RecoverTimeCount = 0;
    // The distance isn't part of the timed glide; the damping in Tick brings it back at its own
    // pace.
    m_TargetDis = StartDis;
}

Vec3 CamStateFree::WantedAngle() const {
    return m_SlideState == SLIDE_STATE::RECOVER ? m_RecoverTargetAngle.EulerAngles() : Cam().GetRigAngle();
}

} // namespace Engine::Camera
