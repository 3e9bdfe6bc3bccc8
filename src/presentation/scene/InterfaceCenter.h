#pragma once

#include "base/Delegate.h"
#include "common/objects/Singleton.h"
#include "presentation/scene/TriggerController.h"

#include <vector>

namespace Engine {

/// Stand-in: gives the objects of the scene their place in the frame.
class InterfaceCenter : public Common::Singleton<InterfaceCenter, base::ResetStage::Presentation> {
public:
    using Controller = base::Delegate<void(float delta)>;

    /// Called in each frame, in this order, for as long as its owner lives.
    void AddController(Controller update) { controllers.push_back(std::move(update)); }
    void Update(float delta);
    void LateUpdate(float delta);
    void DrawGizmos() {}

    TriggerController& Trigger() { return trigger; }

private:
    std::vector<Controller> controllers;
    TriggerController trigger;
};

} // namespace Engine
