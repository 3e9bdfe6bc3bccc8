#pragma once

#include "presentation/objects/InterfaceController.h"

namespace engine {
class Camera;
}

namespace Engine {

/// Hides what is farther from the camera than its cut distance, and shows it again within nine tenths of that.
class LodController final : public InterfaceController<Common::ILodObject> {
public:
    /// For objects without a distance of their own.
    void SetLodDis(float dis) { disMax = dis; }
    void SetData(engine::Camera* main);
    bool EnableLOD() const { return enable; }
    /// Switching it off shows everything.
    void SetEnableLOD(bool value);

private:
    void OnUpdate(float delta) override;
    void CalculateLod(Common::ILodObject& lodObj, base::Vec3 camera) const;
    static bool InRange(base::Vec3 center, float r, const Common::ILodObject& lodObj);

    bool enable = false;
    base::Ref<engine::Camera> MainCamera;
    float disMax = 20;
};

} // namespace Engine
