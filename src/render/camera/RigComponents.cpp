/*
 * These components move the rig of nodes and its lens a little with each tick. Those that change
 * the distance or sway the camera don't write to the nodes themselves: each holds a vector
 * instance of a sum, and CamDistance or CamTransEffect places the node by that sum. So a zoom and
 * a base distance, or several sways, can run side by side. The others write to the rig, the waggle
 * node or the lens through the controller. CamDistance must have gone through Init before anyone
 * sets or reads the base distance.
 */
#include "render/camera/RigComponents.h"

#include "engine/core/Node.h"
#include "engine/core/Noise.h"
#include "engine/physics/Physics.h"
#include "render/camera/GameCamera.h"

using base::Vec3;
using engine::Ease;
using engine::EaseType;

namespace Engine::Camera {

namespace {

// Leaves SmoothDamp without a top speed, so that only its smoothing time sets the pace.
constexpr float AnySpeed = std::numeric_limits<float>::infinity();

} // namespace

void CamDistance::Init() {
    m_BaseDis = CreatDistance();
    m_BaseDis->ForceSet = true;
}

void CamDistance::Release() {
    m_DisList.Clear();
    m_BaseDis = nullptr;
}

// The controller limits the sum, not its parts: a base of (0, 0, -8) and a zoom of 3 arrive there
// as (0, 0, -5).
void CamDistance::Apply(Vec3 sum) { m_Controller->SetDistance(sum); }

void CamTransEffect::OnPosChange(Vec3 sum) { m_Controller->CameraEffectTrans()->SetLocalPosition(sum); }
void CamTransEffect::OnAngleChange(Vec3 sum) { m_Controller->CameraEffectTrans()->SetLocalEulerAngles(sum); }

int CamZoom::StartZoom(float zDis, float zTime, EaseType easyType) {
    // Counts also while the component is disabled, so an older id no longer matches in End.
    ++zooms;
    if (!ComEnable()) return zooms;
    if (!zoomDisInstance) zoomDisInstance = m_Controller->DisController().CreatDistance();
    isZooming = true;
    startDis = currentZoom;
    zoomDis = zDis;
    zoomTime = zTime;
    timeCount = 0;
    easeType_ = easyType;
    return zooms;
}

void CamZoom::OnTick(float delta) {
    if (!isZooming) return;
    // Held at zoomTime, so a long frame ends exactly on zoomDis: with 0.2 s to go, a frame of 0.3
    // s gives a progress of 1.
    timeCount = std::min(timeCount + delta, zoomTime);
    currentZoom = zoomTime != 0 ? Ease(easeType_, startDis, zoomDis, timeCount / zoomTime) : zoomDis;
    isZooming = currentZoom != zoomDis && timeCount < zoomTime;
    zoomDisInstance->SetVec({0, 0, currentZoom});
}

void CamZoom::OnComEnable(bool enable) {
    if (enable) return;
    isZooming = false;
    if (zoomDisInstance) zoomDisInstance->SetVec({});
}

void CamSmoothDis::SetValue(Vec3 dis, float time) {
    // Must come before SetValue and SetToTarget only in so far as the ticks read it: the shorter
    // overload keeps whatever time is stored here.
    m_Time = time;
    SetValue(dis);
    if (time <= 0) SetToTarget();
}

void CamSmoothDis::SetValue(Vec3 dis) {
    m_TargetPos = dis;
    OnActive();
}

void CamSmoothDis::SetToTarget() { m_Controller->DisController().SetBaseDis(m_TargetPos); }

// Also runs on activation: the move then begins anew from the present base distance and takes its
// full time again.
void CamSmoothDis::OnActive() {
    m_StartPos = m_Controller->DisController().GetBaseDis();
    m_TimeCount = 0;
}

void CamSmoothDis::OnTick(float delta) {
    if (m_Time <= 0) return SetToTarget();
    m_TimeCount += delta;
    m_Controller->DisController().SetBaseDis(Lerp(m_StartPos, m_TargetPos, m_TimeCount / m_Time));
}

void CamSmoothFOV::StartCross(float targetFov, float time) {
    m_Time = time;
    m_TimeCount = 0;
    m_TargetFov = targetFov;
    m_StartFov = m_Controller->GetFov();
    m_IsFading = true;
}

void CamSmoothFOV::StartCrossBySpeed(float targetFov, float speed) {
    // The time follows from the way to go: from 60 to 45 degrees at 30 per second takes 0.5 s. The
    // easing makes that speed an average.
    StartCross(targetFov, speed > 0 ? std::abs(m_Controller->GetFov() - targetFov) / speed : 0);
}

void CamSmoothFOV::OnTick(float delta) {
    if (!m_IsFading) return;
    m_TimeCount += delta;
    // The curve rises steeply beyond its end: a long frame after a short fade would leave the lens anywhere.
    const float progress = m_Time > 0 ? std::min(m_TimeCount / m_Time, 1.0f) : 1;
    m_Controller->SetFov(Ease(EaseType::easeOutCubic, m_StartFov, m_TargetFov, progress));
    m_IsFading = progress < 1;
}

void CamSmoothFollow::OnTick(float delta) {
    const Common::ICameraTarget* target = m_Controller->Target();
    if (!target) return;
    m_Controller->SetRigPosition(SmoothDamp(m_Controller->GetRigPosition(), target->GetLookTargetPosition(),
                                            m_RefVelocity, m_SmoothTime, AnySpeed, delta));
}

void CamAngleRotate::SetRotateAngle(Vec3 angle, float time) {
    m_TargetRotation = base::Quat::Euler(angle);
    m_Time = time;
    // The speed comes from the angle still to turn: 90 degrees in 2 s give 45 per second, so a
    // tick of 0.1 s turns 4.5. It stays 0 when the rig is already there, and OnTick then sets the
    // target outright.
    PickSpeed();
    if (time <= 0) m_Controller->SetRigRotation(*m_TargetRotation);
}

void CamAngleRotate::PickSpeed() {
    if (m_TargetRotation)
        m_RotateSpeed = m_Time > 0 ? Angle(m_Controller->GetRigRotation(), *m_TargetRotation) / m_Time : 0;
}

void CamAngleRotate::OnTick(float delta) {
    if (!m_TargetRotation) return;
    const base::Quat now = m_Controller->GetRigRotation();
    m_Controller->SetRigRotation(m_RotateSpeed > 0 ? RotateTowards(now, *m_TargetRotation, m_RotateSpeed * delta)
                                                   : *m_TargetRotation);
}

void CamListenerReverb::OnCameraCreat() {
    m_Zone = m_Controller->CameraTrans()->Add<engine::ReverbZone>(); // where the listener is
    StopEffect();
}

void CamListenerReverb::StartEffect(engine::ReverbPreset preset) {
    if (!m_Zone) return;
    m_Zone->preset = preset;
    m_Zone->SetEnabled(true);
}

void CamListenerReverb::StopEffect() {
    if (m_Zone) m_Zone->SetEnabled(false);
}

// Without this the camera would keep the offset from the last wall, as nothing else here brings it
// back.
void CamCheckCollider::OnDeactive() {
    if (engine::Node* waggle = m_Controller->CameraWaggle()) waggle->SetLocalPosition({});
}

bool CamCheckCollider::PullIn(float delta) {
    constexpr float LookHeight = 1.3f, Radius = 0.3f, Clearance = 0.6f, SmoothTime = 0.02f;

    const Vec3 origin = m_Controller->GetRigPosition() + Vec3::Up * LookHeight;
    // Measured to the parent of the waggle node, which pulling in doesn't move. Measured to the
    // waggle itself, the cast would shorten with each pull and lose the wall.
    const Vec3 way = m_Controller->CameraEffectTrans()->Position() - origin;
    engine::RayHit hit = engine::Physics::SphereCast(origin, Radius, way, way.Length(), engine::CoverLayers);
    if (hit && hit.distance <= 0) {
        // What the sphere touches from its start has no point to stand in front of; a wall behind that has.
        const auto all = engine::Physics::SphereCastAll(origin, Radius, way, way.Length(), engine::CoverLayers);
        const auto next = std::ranges::find_if(all, [](const engine::RayHit& other) { return other.distance > 0; });
        hit = next == all.end() ? engine::RayHit() : *next;
    }
    if (!hit) return false;
    engine::Node& waggle = *m_Controller->CameraWaggle();
    waggle.SetPosition(SmoothDamp(waggle.Position(), hit.point + hit.normal * Clearance, m_currentVelocity, SmoothTime,
                                  AnySpeed, delta));
    return true;
}

void CamCheckCollider::OnTick(float delta) {
    const bool hitWall = PullIn(delta);
    engine::Node& waggle = *m_Controller->CameraWaggle();
    if (m_State == STATE::HIT && !hitWall) {
        m_State = STATE::RECOVER;
        m_TimeCount = 0;
        m_StartPos = waggle.LocalPosition();
    }
    // The offset shrinks to nothing within a second, quickly at first: after half a second about
    // 13% of it is left.
    if (m_State == STATE::RECOVER) {
        m_TimeCount += delta;
        waggle.SetLocalPosition(m_TimeCount < 1 ? m_StartPos * Ease(EaseType::easeOutCirc, 1, 0, m_TimeCount) : Vec3());
        if (m_TimeCount >= 1) m_State = STATE::NORMAL;
    }
    // Comes last so that a new hit breaks off a recovery, whatever state the steps above have set.
    if (hitWall) m_State = STATE::HIT;
}

void CamSwayEffect::StartFade(STATE fade, float time, float speed, float range) {
    m_State = fade;
    m_FadeTime = time;
    m_FadeTimeCount = 0;
    // Fading from the present values lets a new fade interrupt a running one without a jump.
    m_StartSpeed = m_Speed;
    m_StartRange = m_Range;
    m_TargetSpeed = speed;
    m_TargetRange = range;
}

void CamSwayEffect::OnTick(float delta) {
    if (m_State == STATE::STOP) return;
    if (m_State != STATE::PLAY) {
        m_FadeTimeCount += delta;
        // The comparison also covers a fade time of 0, which gives 1 at once instead of a division
        // by zero.
        const float progress = m_FadeTimeCount < m_FadeTime ? m_FadeTimeCount / m_FadeTime : 1;
        m_Speed = Ease(EaseType::easeOutCubic, m_StartSpeed, m_TargetSpeed, progress);
        m_Range = Ease(EaseType::easeOutCubic, m_StartRange, m_TargetRange, progress);
        if (progress >= 1) m_State = m_State == STATE::FADE_IN ? STATE::PLAY : STATE::STOP;
    }
    if (m_State == STATE::STOP) {
        m_TimeCount = 0;
        return m_Offset->SetVec({});
    }
    m_Offset->SetVec(Offset(engine::PerlinNoise(m_TimeCount / 2) / 2, engine::PerlinNoise(m_TimeCount)) * m_Range);
    // The speed is added up over time rather than multiplied with it, so the sway stays continuous
    // while the speed fades.
    m_TimeCount += m_Speed * delta;
}

// The kind of instance decides what the noise does: this one shifts the effect node, the boat's
// turns it. The base class uses m_Offset without checking it, so Init must come before ticks and
// deactivation.
void CamAirEffect::Init() { m_Offset = m_Controller->TransEffect().CreatPosIstance(); }
void CamBoatEffect::Init() { m_Offset = m_Controller->TransEffect().CreatAngleIstance(); }

} // namespace Engine::Camera
