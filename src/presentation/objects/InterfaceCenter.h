#pragma once

#include "common/objects/Singleton.h"
#include "presentation/objects/InterfaceController.h"

namespace Engine {

class LodController;
class SteerBehaviourController;
class TriggerController;

/// Gives objects their place in the frame by the interfaces that they have, not by their class: detail, steering, area
/// triggers, tick and late tick, in this order. An exception of one object ends the whole pass.
class InterfaceCenter : public Common::Singleton<InterfaceCenter, base::ResetStage::Presentation> {
public:
    InterfaceCenter() { Init(); }

    /// To each controller that takes such an object.
    void Register(Common::IControlledObject* obj);
    void Deregister(Common::IControlledObject* obj);

    void Update(float delta);
    void LateUpdate(float delta) { lateTicker->LateUpdate(delta); }
    void DrawGizmos();

    Engine::LodController& LodController() const { return *lodController; }
    SteerBehaviourController& SteerController() const { return *steerController; }
    TriggerController& Trigger() const { return *triggerController; }

    /// The live list of the controller for exactly this type; null when there is none.
    template<class T>
    const Common::OutList<base::Ref<T>>* GetInterfaceLst() const {
        for (const auto& controller : controllerLst)
            if (controller->IsMyType(typeid(T))) return &static_cast<InterfaceController<T>&>(*controller).GetObjects();
        return nullptr;
    }
    template<class T>
    T* AddCustomInterfaceController() {
        auto controller = std::make_unique<T>();
        controller->Init();
        return static_cast<T*>(controllerLst.emplace_back(std::move(controller)).get());
    }
    /// One that only lists its objects.
    template<class T>
    void AddNormalInterfaceController() {
        AddCustomInterfaceController<InterfaceController<T>>();
    }

private:
    void Init();

    std::vector<std::unique_ptr<IInterfaceController>> controllerLst;
    Engine::LodController* lodController = nullptr;
    SteerBehaviourController* steerController = nullptr;
    TriggerController* triggerController = nullptr;
    TickLateController* lateTicker = nullptr;
};

} // namespace Engine
