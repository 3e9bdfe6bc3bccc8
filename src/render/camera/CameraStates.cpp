/*
 * Turns ways of steering the camera into pairs of Enter and Exit that switch the rig's components
 * on and off, with a Tick where a state moves nodes itself. CameraStateM makes the states and
 * hands them out by type, so that GameCamera can give them targets or an animated object before it
 * changes to them. What Enter or a setter has put in place is dropped in Exit, or it would reach
 * into the next state.
 */
#include "render/camera/CameraStates.h"

#include "engine/playback/Animation.h"
#include "render/camera/CamStateFree.h"
#include "render/camera/RigComponents.h"
#include "render/effects/CamPostEffects.h"

using base::Vec3;

namespace Engine::Camera {

namespace {

constexpr float FogFadeTime = 0.2f;

/// Anywhere, but at least so far behind the rig.
void StayBehind(GameCamera& camera, float distance) {
    // In effect no limit for x and y. With a distance of 5 the pivot's z may lie between -1000 and
    // -5, so a z of -2 ends up at -5.
    constexpr float Far = 1000;
    camera.SetPivotRestrict({-Far, -Far, -Far}, {Far, Far, -distance});
}

} // namespace

template<class T>
void CameraStateM::Add() {
    auto state = std::make_unique<T>(*this);
    state->Init();
    AddState(std::move(state));
}

template<class T>
T& CameraStateM::Get(CAMERA_STATE type) const {
    // The cast is unchecked: the type asked for must be the one that T's constructor passes to its
    // base. A state that Init hasn't added is an error, not a null.
    return static_cast<T&>(base::Deref(GetState(static_cast<int>(type)), "camera state"));
}

void CameraStateM::Init() {
    Add<CamStateFollowOne>();
    Add<CamStatePointMove>();
    Add<CamStateAnimation>();
    Add<CamStateFollowTwo>();
    Add<CamStateLookTarget>();
    Add<CamStateIdle>();
    Add<CamStateFree>();
    Add<CamStateFollow>();
}

CamStatePointMove& CameraStateM::PointMoveState() const { return Get<CamStatePointMove>(CAMERA_STATE::POINT_MOVE); }
CamStateAnimation& CameraStateM::AnimationState() const { return Get<CamStateAnimation>(CAMERA_STATE::ANIMATION); }
CamStateFollowTwo& CameraStateM::FollowTwoState() const { return Get<CamStateFollowTwo>(CAMERA_STATE::FOLLOW_TWO); }
CamStateLookTarget& CameraStateM::LookTargetState() const { return Get<CamStateLookTarget>(CAMERA_STATE::LOOK_TARGET); }
CamStateFree& CameraStateM::FreeControl() const { return Get<CamStateFree>(CAMERA_STATE::FREE_CONTROL); }

// GameCamera::Init starts the zoom active, so Exit has to give it back to the states that follow.
void CamStateIdle::Enter() { Cam().Zoom().DeActive(); }
void CamStateIdle::Exit() { Cam().Zoom().Active(); }

void CamStateFollowOne::Enter() {
    GameCamera& camera = Cam();
    camera.ResetPosToTarget();
    camera.ResetCameraFatherTrans();
    camera.SmoothFollow().Active();
    camera.ThirdListener().Active();
    camera.SmoothDis().Active();
    camera.AngleRotate().Active();
    StayBehind(camera, 5);
}

void CamStateFollowOne::Exit() {
    GameCamera& camera = Cam();
    camera.SmoothFollow().DeActive();
    camera.ThirdListener().DeActive();
    camera.SmoothDis().DeActive();
    camera.AngleRotate().DeActive();
    // Left on, the restriction would stop a later SetDistance({}), as in FrozenCamera, at -5.
    camera.SetPivotNoRestrict();
}

void CamStateFollow::Enter() {
    CamStateFollowOne::Enter();
    Cam().DarkBorder().StartEffect(FogFadeTime);
}

void CamStateFollow::Exit() {
    CamStateFollowOne::Exit();
    Cam().DarkBorder().StopEffect(FogFadeTime);
}

// Needs both targets; the callers check. Targets 30 apart put the camera 30 behind their middle,
// targets 8 apart still 20.
Vec3 CamStateFollowTwo::Frame() {
    constexpr float LeastDistance = 20;
    const Vec3 a = m_TargetA->GetLookTargetPosition(), b = m_TargetB->GetLookTargetPosition();
    Cam().DisController().SetBaseDis({0, 0, -std::max(Distance(a, b), LeastDistance)});
    return (a + b) / 2;
}

void CamStateFollowTwo::Enter() {
    Cam().ResetCameraFatherTrans();
    Cam().AngleRotate().Active();
    // Speed left from an earlier run would disturb the first SmoothDamp.
    m_Speed = {};
    if (!m_TargetA || !m_TargetB) return;
    Cam().SetRigPosition(Frame());
    StayBehind(Cam(), 2);
}

void CamStateFollowTwo::Tick(float deltaTime) {
    if (!m_TargetA || !m_TargetB) return;
    // The smoothing time is as long as the step itself, so the lag shrinks with the frame time.
    Cam().SetRigPosition(SmoothDamp(Cam().GetRigPosition(), Frame(), m_Speed, deltaTime,
                                    std::numeric_limits<float>::infinity(), deltaTime));
}

void CamStateFollowTwo::Exit() {
    Cam().AngleRotate().DeActive();
    // PresentView reads these targets in whatever state the camera is, so old ones would be framed
    // again later.
    SetTarget(nullptr, nullptr);
    Cam().SetPivotNoRestrict();
}

void CamStateLookTarget::Enter() {
    Cam().SmoothDis().Active();
    Cam().SmoothFollow().Active();
    Cam().SetPivotNoRestrict();
}

void CamStateLookTarget::Tick(float /*deltaTime*/) {
    if (m_Tartet) Cam().CameraRig()->LookAt(m_Tartet->GetLookTargetPosition() + m_Offset);
}

void CamStateLookTarget::Exit() {
    Cam().SmoothDis().DeActive();
    Cam().SmoothFollow().DeActive();
    m_Offset = {};
    m_Tartet = nullptr;
}

void CamStateAnimation::SetObj(engine::Node& obj, Vec3 position, Vec3 rotation, Vec3 euler) {
    _transform = obj.FindChild("Camera001");
    if (!_transform) _transform = obj.FindChild("Camera002");
    _target = obj.FindChild("Camera001.Target");
    _animation = obj.Get<engine::Animation>();
    obj.SetPosition(position);
    obj.SetEulerAngles(rotation);
    _CameraEuler = euler;
}

void CamStateAnimation::Play(const std::string& clip, float fov) {
    if (!_animation) return;
    Cam().SetFov(fov);
    Cam().CancleMaxFarTemp();
    _animation->Play(clip);
}

void CamStateAnimation::Enter() {
    engine::Node& father = base::Deref(Cam().CameraFatherTrans());
    // Outside the rig the father can follow the film freely, but it also loses the rig's
    // protection across scene loads and needs its own.
    father.SetParent(nullptr);
    father.KeepAcrossSceneLoads(); // the camera hangs on it
    oldFov = Cam().GetFov();
    // GetFar wouldn't do: it gives the plane after quality and cap, and SetFar applies both again.
    // At quality 0.5 a far of 800 makes a plane of 400, and giving back 400 would end at 200.
    oldFar = Cam().GetOrignFar();
}

// A look point wins over the node's own rotation, and _CameraEuler then has no effect. The object
// may have just one of the two nodes, so the position has its own check.
void CamStateAnimation::Tick(float /*deltaTime*/) {
    if (_target)
        Cam().FatherLookAt(*_target);
    else if (_transform)
        Cam().SetFatherRotation(_transform->Rotation() * base::Quat::Euler(_CameraEuler));
    if (_transform) Cam().CameraFatherTrans()->SetPosition(_transform->Position());
}

void CamStateAnimation::Exit() {
    Cam().SetFov(oldFov);
    Cam().SetFar(oldFar);
    Cam().ResetCameraFatherTrans();
    _transform = _target = nullptr;
    _animation = nullptr;
}

void CamStatePointMove::Enter() {
    CameraState::Enter();
    Cam().SmoothFollow().Active();
}

void CamStatePointMove::Exit() {
    CameraState::Exit();
    Cam().ResetCameraFatherTrans();
    Cam().SmoothFollow().DeActive();
}

// The default state is the one that SetCameraMod or StartSetting has set last.
int CamStatePointMove::CheckTransition() {
    return IsRunning() ? Com::State::INVALID_STATE : m_Controller->DefaultState();
}

void CamStatePointMove::HandleEnd() {
    if (!m_Enter) Cam().ResetCameraFatherTrans();
}

} // namespace Engine::Camera
