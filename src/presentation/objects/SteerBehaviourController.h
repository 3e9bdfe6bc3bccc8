#pragma once

#include "common/objects/Switcher.h"
#include "presentation/objects/InterfaceController.h"

namespace Engine {

/// Keeps walkers apart: turns the velocity that each wants into one that is pushed away from its neighbours.
class SteerBehaviourController final : public InterfaceController<Common::ISteerObject> {
public:
    /// Counted. While it is off, everybody gets the velocity that it wants.
    void Enable(bool enable) { switcher.Enable(enable); }

private:
    /// An available object as it stood when the pass began.
    struct Walker {
        const Common::ISteerObject* object;
        base::Vec3 feet;
        float radius;
    };

    void OnUpdate(float delta) override;
    void Calculate();
    void ChangeSpeed(Common::ISteerObject& object) const;
    base::Vec3 Push(const Common::ISteerObject& object, float speed) const;

    std::vector<Walker> walkers_;
    Common::Switcher switcher;
};

} // namespace Engine
