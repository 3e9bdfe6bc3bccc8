#pragma once

#include "common/framework/LogicObject.h"
#include "logic/config/TableWatch.h"

#include <memory>

namespace engine {
class Camera;
}
namespace Engine::Camera {
class GameCamera;
}

/// Makes the camera of the world, and ticks it.
class CamerasManager : public LogicObject {
public:
    CamerasManager();
    ~CamerasManager() override;

    /// The camera of the local world; null before that is created.
    static Engine::Camera::GameCamera* Current();
    /// The same, for whoever can't do without: an error where there is none.
    static Engine::Camera::GameCamera& Camera();
    Engine::Camera::GameCamera* Cam() const { return gameCamera.get(); }
    /// The engine's camera of it, or null.
    static engine::Camera* ManCam();
    /// A quick-time event of the player has the camera.
    bool IsQting() const;
    /// While panels hide the world, its cameras draw next to nothing. A story isn't hidden.
    static void ShowGameCamera(bool enabled);
    /// Has the camera drift behind the player on path moves. Again after a restart, which forgets all listeners.
    void ListenToMoves();

    int OnCreate() override;
    int OnUpdate() override;

private:
    void ReadSettings();

    std::unique_ptr<Engine::Camera::GameCamera> gameCamera;
    ClientLogic::TableWatch tables_;
};
