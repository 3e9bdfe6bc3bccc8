/*
 * Runs the frame's controllers in the order they were added, after dropping those no longer live.
 */
#include "presentation/scene/InterfaceCenter.h"

#include "logic/config/ConfigTable.h"

namespace Engine {

ClientLogic::RowPtr TriggerController::CurrentAreaConf() const { return nullptr; }

void InterfaceCenter::Update(float delta) {
    std::erase_if(controllers, [](const Controller& controller) { return !controller.IsLive(); });
    // By index, as a controller may add others meanwhile.
    for (std::size_t i = 0; i < controllers.size(); ++i) controllers[i](delta);
}

void InterfaceCenter::LateUpdate(float /*delta*/) {}

} // namespace Engine
