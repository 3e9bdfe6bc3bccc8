#include "render/camera/CamerasManager.h"

#include "engine/core/Time.h"
#include "render/camera/GameCamera.h"

CamerasManager::CamerasManager() = default;
CamerasManager::~CamerasManager() = default;

int CamerasManager::OnCreate() {
    SetUpdate(true);
    SetFixedUpdate(true);
    gameCamera = std::make_unique<Engine::Camera::GameCamera>(engine::Camera::Main());
    return 1;
}

int CamerasManager::OnUpdate() {
    if (gameCamera) gameCamera->Tick(engine::Time::Delta());
    return 1;
}

void CamerasManager::OnRelease() { gameCamera.reset(); }

engine::Camera* CamerasManager::ManCam() const { return gameCamera ? gameCamera->GetCamera() : nullptr; }
