#pragma once

#include "base/Tracked.h"
#include "common/framework/ManagerType.h"

namespace base {
class ClassInfo;
}
class AIManager;
class EventManager;
class GlobleMessage;
class LocalizationManager;
class LogicObject;
class NetworkManager;
class PerfMonitorManager;
class ResManager;
namespace Common {
class CoroutineManager;
}

#define MAN_FORWARD(Manager, ...) class Manager;
LOCAL_MANAGERS(MAN_FORWARD)
#undef MAN_FORWARD

/// The way to everything that the local world is made of: `Man::Roles()->Current()`. A manager is null before the
/// framework has made it.
class Man {
public:
    static LogicObject* Use(ManagerType type);
    /// A manager by its class: always null, as only the number of its type leads there.
    static LogicObject* Use(const base::ClassInfo& /*type*/) { return nullptr; }

#define MAN_ACCESSOR(Manager, type, accessor) static Manager* accessor();
    LOCAL_MANAGERS(MAN_ACCESSOR)
#undef MAN_ACCESSOR

    static EventManager& Event();
    static GlobleMessage& Message();
    static NetworkManager& Net();
    static LocalizationManager& Localization();
    static PerfMonitorManager& PerfMonitor();
    static AIManager& AI();
    /// Null before the start of the client.
    static ResManager* Res();
    /// Null once the program quits.
    static base::Ref<Common::CoroutineManager> Coroutine();

    /// The classes behind these names stand on higher floors, so their registration tells how to reach them.
    struct Upstairs {
#define MAN_CAST(Manager, type, accessor) Manager* (*accessor)(LogicObject*);
        LOCAL_MANAGERS(MAN_CAST)
#undef MAN_CAST
        NetworkManager& (*Net)();
        LocalizationManager& (*Localization)();
        AIManager& (*AI)();
        ResManager* (*Res)();
    };
    /// Kept by reference, for the life of the program.
    static void Introduce(const Upstairs& parts);
};
