#pragma once

#include "base/Math.h"
#include "common/objects/BaseKemoBehaviour.h"

#include <memory>

namespace Com::Cameras {
class GameCamera;
}
namespace engine {
class Camera;
}
class UICamera;

/// The two cameras of the client's screen: one for the world, one for its panels.
class CameraManager : public Com::Base::BaseKemoBehaviour {
public:
    CameraManager() { Wants(EachFrame); }

    /// Where a point of the world lies on the canvas of the panels; zero for one that is not seen. Without a camera, as
    /// the game camera sees it.
    base::Vec2 WorldToUIPoint(base::Vec3 worldPos, engine::Camera* cam = nullptr) const;

    std::shared_ptr<Com::Cameras::GameCamera> gameCamera;
    std::shared_ptr<UICamera> uiCamera;

protected:
    void OnAdded() override;
    void OnFrame() override;
    void OnDestroyed() override;
};
