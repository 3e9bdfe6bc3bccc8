/*
 * Settles on a sky camera once, when the component is added: the one set in the field, else the
 * one on the child "Camera", else a new one.
 */
#include "world/scene/SkyCamera.h"

#include "engine/core/Layers.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"

void SkyCamera::OnAdded() {
    if (const engine::Node* child = skyCamera ? nullptr : GetNode()->FindChild("Camera"))
        skyCamera = child->Get<engine::Camera>();
    if (!skyCamera) {
        engine::Node* node = engine::Node::Create("Camera", GetNode());
        node->SetLayer(static_cast<int>(engine::Layer::SkyCamera));
        skyCamera = node->Add<engine::Camera>();
        // A camera made here draws the sky layer alone; one found in the map keeps its own mask.
        skyCamera->cullingMask = engine::LayerMask({engine::Layer::SkyCamera});
    }
    if (auto* camera = CamerasManager::Current()) camera->SetSkyCamera(skyCamera.Get());
}
