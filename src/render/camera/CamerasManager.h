#pragma once

#include "common/framework/LogicObject.h"

#include <memory>

namespace engine {
class Camera;
}
namespace Engine::Camera {
class GameCamera;
}

/// Stand-in: keeps the camera that shows the world.
class CamerasManager : public LogicObject {
public:
    CamerasManager();
    ~CamerasManager() override;

    /// Null before the world is created.
    Engine::Camera::GameCamera* Cam() const { return gameCamera.get(); }
    /// The engine's camera of it, or null.
    engine::Camera* ManCam() const;

    int OnCreate() override;
    int OnUpdate() override;
    void OnRelease() override;

private:
    std::unique_ptr<Engine::Camera::GameCamera> gameCamera;
};
