/*
 * Enters the shared base classes and helper components in the class registry, with each base ahead
 * of the classes built on it.
 */
#include "app/foundation/FPSBehaviour.h"
#include "app/foundation/IPoolObject.h"
#include "app/foundation/KemoUpdate.h"
#include "app/foundation/Register.h"
#include "app/foundation/SceneComponents.h"
#include "app/foundation/TimerManager.h"
#include "engine/Register.h"

namespace Common {

void RegisterFoundation() {
    using Classes = base::ClassRegistry;
    // Goes first because it brings engine::Component, the base of most classes below; Base throws
    // InvalidOperation for an unregistered one.
    engine::RegisterEngine();
    Classes::Register<IPoolObject>("Common.IPoolObject");
    // Has to stand above CoroutineManager and FPSBehaviour, which name it as their base.
    Classes::Register<Com::Base::BaseKemoBehaviour>("Com.Base.BaseKemoBehaviour").Base<engine::Component>();
    Classes::Register<CoroutineManager>("Common.CoroutineManager").Base<Com::Base::BaseKemoBehaviour>();
    Classes::Register<MarkObject>("Common.MarkObject").Base<engine::Component>();
    Classes::Register<TempFlag>("Common.TempFlag").Base<engine::Component>();
    Classes::Register<Utils::TimerManager>("Utils.TimerManager").Base<engine::Component>();
    Classes::Register<FPSBehaviour>("FPSBehaviour").Base<Com::Base::BaseKemoBehaviour>();
    Classes::Register<KemoUpdate>("KemoUpdate").Base<engine::Component>();
    Classes::Register<KemoTrigger>("KemoTrigger").Base<engine::Component>();
}

} // namespace Common
