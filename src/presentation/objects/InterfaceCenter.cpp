/*
 * Builds a fixed set of controllers and hands them objects and frame calls. An object goes to each
 * controller whose interface a cast finds in it, so one object may stand in several lists.
 */
#include "presentation/objects/InterfaceCenter.h"

#include "presentation/objects/LodController.h"
#include "presentation/objects/SteerBehaviourController.h"
#include "presentation/scene/TriggerController.h"

namespace Engine {

void InterfaceCenter::Init() {
    lodController = AddCustomInterfaceController<Engine::LodController>();
    // Its objects are still listed and cleared of ended ones, but no detail check runs until
    // someone enables the updates.
    lodController->SetEnableUpdate(false);
    steerController = AddCustomInterfaceController<SteerBehaviourController>();
    triggerController = AddCustomInterfaceController<TriggerController>();
    AddCustomInterfaceController<TickController>();
    lateTicker = AddCustomInterfaceController<TickLateController>();
}

void InterfaceCenter::Register(Common::IControlledObject* obj) {
    for (const auto& controller : controllerLst)
        if (controller->IsMyBoy(obj)) controller->Register(obj);
}

void InterfaceCenter::Deregister(Common::IControlledObject* obj) {
    for (const auto& controller : controllerLst)
        if (controller->IsMyBoy(obj)) controller->Deregister(obj);
}

void InterfaceCenter::Update(float delta) {
    // Goes by index, which stays good if an update adds a controller and the vector moves its
    // storage.
    for (std::size_t i = 0; i < controllerLst.size(); ++i) controllerLst[i]->Update(delta);
}

void InterfaceCenter::DrawGizmos() {
    for (const auto& controller : controllerLst) controller->DrawGizmos();
}

} // namespace Engine
