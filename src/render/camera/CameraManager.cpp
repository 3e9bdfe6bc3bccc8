/*
 * Creates, updates and tears down the world camera and the panel camera, and converts world points
 * to canvas points by way of screen pixels.
 */
#include "render/camera/CameraManager.h"

#include "engine/core/Node.h"
#include "engine/core/RectTransform.h"
#include "ui/panels/UICamera.h"

void CameraManager::OnAdded() {
    uiCamera = std::make_shared<UICamera>();
    uiCamera->Init();
    gameCamera = std::make_shared<Com::Cameras::GameCamera>();
    gameCamera->Init();
}

void CameraManager::OnFrame() {
    gameCamera->Update();
    uiCamera->Update();
}

void CameraManager::OnDestroyed() {
    // Either camera is still null if OnAdded has not run.
    if (gameCamera) gameCamera->OnDestroy();
    if (uiCamera) uiCamera->OnDestroy();
}

base::Vec2 CameraManager::WorldToUIPoint(base::Vec3 worldPos, engine::Camera* cam) const {
    if (!cam) cam = gameCamera->camera.Get();
    const engine::RectTransform* canvas = uiCamera->CanvasTrans ? uiCamera->CanvasTrans->GetRect() : nullptr;
    if (!cam || !canvas) return {};
    const base::Vec3 point = cam->WorldToScreen(worldPos);
    // The screen point is read back through the panels' own camera; where that gives no point, the
    // result is zero.
    return canvas->ScreenToLocal({point.x, point.y}, uiCamera->camera.Get()).value_or(base::Vec2());
}
