#include "render/camera/GameCamera.h"

#include "engine/core/Node.h"

#include <algorithm>

using engine::Node;

namespace Engine::Camera {

GameCamera::GameCamera(engine::Camera* camera) : m_Camera(camera), m_Far(camera ? camera->farPlane : 1000) {
    m_CameraRig = Node::Create("Rig");
    m_CameraRig->KeepAcrossSceneLoads();
    m_CameraPivot = Node::Create("Pivot", m_CameraRig.Get());
    if (!camera) return;
    camera->GetNode()->SetParent(m_CameraPivot.Get(), false);
    camera->GetNode()->SetLocalPosition({});
    camera->GetNode()->SetLocalEulerAngles({});
}

GameCamera::~GameCamera() {
    if (m_Camera) m_Camera->GetNode()->SetParent(nullptr);
    engine::Destroy(m_CameraRig);
}

void GameCamera::Tick(float /*delta*/) {
    if (m_Enable && m_Target && !IsFreeState()) SetRigPosition(m_Target());
}

Node* GameCamera::GetTrans() const { return m_Camera ? m_Camera->GetNode() : nullptr; }

void GameCamera::SetCameraMod(CAMERA_MOD mod) {
    m_CurrentMod = mod;
    m_State = mod == CAMERA_MOD::NONE   ? CAMERA_STATE::IDLE
              : mod == CAMERA_MOD::FREE ? CAMERA_STATE::FREE_CONTROL
                                        : CAMERA_STATE::FOLLOW;
}

void GameCamera::StartFreeSetting() {
    if (m_CurrentMod == CAMERA_MOD::MULTI) m_State = CAMERA_STATE::FREE_CONTROL;
}

void GameCamera::StartFollowOneSetting() {
    if (m_CurrentMod == CAMERA_MOD::MULTI) m_State = CAMERA_STATE::FOLLOW;
}

void GameCamera::FrozenCamera(base::Vec3 pos, base::Vec3 angle) {
    m_State = CAMERA_STATE::IDLE;
    m_Target = {};
    SetRigPosition(pos);
    SetRigAngle(angle);
}

base::Vec3 GameCamera::GetRigPosition() const { return m_CameraRig->Position(); }
void GameCamera::SetRigPosition(base::Vec3 position) { m_CameraRig->SetPosition(position); }
base::Vec3 GameCamera::GetRigAngle() const { return m_CameraRig->EulerAngles(); }
void GameCamera::SetRigAngle(base::Vec3 degrees) { m_CameraRig->SetEulerAngles(degrees); }
void GameCamera::SetDistance(base::Vec3 distance) { m_CameraPivot->SetLocalPosition(distance); }

void GameCamera::SetMaxFar(float maxFar) {
    m_MaxFar = maxFar;
    ApplyFar();
}

void GameCamera::SetFarQuality(float quality) {
    m_FarQuality = quality;
    ApplyFar();
}

void GameCamera::SetFarTemp(float far) {
    m_TempFar = far;
    ApplyFar();
}

void GameCamera::RecoverFar() {
    m_TempFar = 0;
    ApplyFar();
}

void GameCamera::ApplyFar() {
    if (!m_Camera) return;
    const float far = m_TempFar > 0 ? m_TempFar : m_Far * m_FarQuality;
    m_Camera->farPlane = m_MaxFar < 0 ? far : std::min(far, m_MaxFar);
}

} // namespace Engine::Camera
