/*
 * Leads callers to the managers without including the classes of the higher floors. Introduce
 * stores a table of functions; the generated accessors fetch an object from the framework by its
 * number and let that table cast it. Net, Localization, AI and Res come straight from the table,
 * so Introduce has to run before them. The remaining accessors ask a singleton for its instance.
 */
#include "common/framework/Man.h"

#include "base/Error.h"
#include "common/framework/EventManager.h"
#include "common/framework/Framework.h"
#include "common/framework/GlobleMessage.h"
#include "common/objects/SceneComponents.h"
#include "common/time/PerfMonitorManager.h"

namespace {

const Man::Upstairs* upstairs = nullptr;

const Man::Upstairs& Above() { return base::Deref(upstairs, "registration of the local world"); }

/// Null, too, for an object of another class in that place.
template<class Manager, ManagerType Type>
Manager* Find(Manager* (*Man::Upstairs::*cast)(LogicObject*)) {
    // Each pair of Manager and Type has its own two statics, so the accessors don't share a cache.
    // Only a successful cast fills them: a manager that isn't there yet is looked up again at the
    // next call.
    static base::Ref<LogicObject> known; // spares the test of the class
    static Manager* manager = nullptr;
    if (known) return manager;
    LogicObject* found = Man::Use(Type);
    manager = found ? (Above().*cast)(found) : nullptr;
    if (manager) known = found;
    return manager;
}

} // namespace

void Man::Introduce(const Upstairs& parts) { upstairs = &parts; }

LogicObject* Man::Use(ManagerType type) { return Framework::Instance().Manager(type); }

// The row (RoleManager, 8, Roles) becomes Man::Roles(), which calls Find with
// ManagerType::RoleManager and the table's member Roles.
#define MAN_ACCESSOR(Manager, type, accessor)                                                                          \
    Manager* Man::accessor() { return Find<Manager, ManagerType::Manager>(&Upstairs::accessor); }
LOCAL_MANAGERS(MAN_ACCESSOR)
#undef MAN_ACCESSOR

EventManager& Man::Event() { return EventManager::Instance(); }
GlobleMessage& Man::Message() { return GlobleMessage::Instance(); }
NetworkManager& Man::Net() { return Above().Net(); }
LocalizationManager& Man::Localization() { return Above().Localization(); }
PerfMonitorManager& Man::PerfMonitor() { return PerfMonitorManager::Instance(); }
AIManager& Man::AI() { return Above().AI(); }
ResManager* Man::Res() { return Above().Res(); }
base::Ref<Common::CoroutineManager> Man::Coroutine() { return Common::CoroutineManager::Instance(); }
