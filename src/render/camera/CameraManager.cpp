#include "render/camera/CameraManager.h"

base::Vec2 CameraManager::WorldToUIPoint(base::Vec3 /*worldPos*/, engine::Camera* /*cam*/) const { return {}; }
