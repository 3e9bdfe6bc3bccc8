#pragma once

#include "base/Tracked.h"
#include "world/framework/ManagerType.h"

class AIManager;
class EventManager;
class GlobleMessage;
class LocalizationManager;
class LogicObject;
class NetworkManager;
class PerfMonitorManager;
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

#define MAN_ACCESSOR(Manager, type, accessor) static Manager* accessor();
    LOCAL_MANAGERS(MAN_ACCESSOR)
#undef MAN_ACCESSOR

    static EventManager& Event();
    static GlobleMessage& Message();
    static NetworkManager& Net();
    static LocalizationManager& Localization();
    static PerfMonitorManager& PerfMonitor();
    static AIManager& AI();
    /// Null once the program quits.
    static base::Ref<Common::CoroutineManager> Coroutine();
};
