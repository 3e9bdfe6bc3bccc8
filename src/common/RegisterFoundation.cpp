/*
 * Enters the foundation's classes in the class registry, each under a text name and, except for
 * IPoolObject, with its base class.
 */
#include "common/Register.h"
#include "common/objects/SceneComponents.h"
#include "common/pools/IPoolObject.h"
#include "common/time/FPSBehaviour.h"
#include "common/time/KemoUpdate.h"
#include "common/time/TimerManager.h"
#include "engine/Register.h"

namespace Common {

void RegisterFoundation() {
    using Classes = base::ClassRegistry;
    // RegisterClient has made this call before; here it puts the engine's classes ahead of those
    // built on engine::Component.
    engine::RegisterEngine();
    Classes::Register<IPoolObject>("Common.IPoolObject");
    // Stands ahead of CoroutineManager and FPSBehaviour, which name it as their base.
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
