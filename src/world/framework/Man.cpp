/*
 * Gives the rest of the program one static way to its managers. Those of the local world are
 * fetched from the Framework by their type and remembered; the accessors for them are generated
 * from LOCAL_MANAGERS. The others are singletons that are passed through.
 */
#include "world/framework/Man.h"

#include "app/foundation/PerfMonitorManager.h"
#include "app/foundation/SceneComponents.h"
#include "guide/WizardManager.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamerasManager.h"
#include "world/ai/AIManager.h"
#include "world/config/LangConfig.h"
#include "world/framework/EventManager.h"
#include "world/framework/Framework.h"
#include "world/framework/GameObjManeger.h"
#include "world/framework/GlobleMessage.h"
#include "world/framework/InputManager.h"
#include "world/framework/NetworkInterface.h"
#include "world/level/CheckpointManager.h"
#include "world/login/LoginManager.h"
#include "world/magic/MagicObjectManager.h"
#include "world/mission/MissionManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/PointFinderManager.h"
#include "world/scene/ScenesManager.h"
#include "world/skills/SkillManager.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

LogicObject* Man::Use(ManagerType type) { return Framework::Instance().Manager(type); }

namespace {

// Each pair of class and type has its own static reference. A null result isn't kept as an answer:
// the next call asks the Framework again, so calling too early does no lasting harm. A manager of
// another class also gives null.
template<class Manager, ManagerType Type>
Manager* Find() {
    static base::Ref<Manager> known; // spares the test of the class
    if (!known) known = dynamic_cast<Manager*>(Man::Use(Type));
    return known.Get();
}

} // namespace

// The enumerator must bear the name of the class: for RoleManager with the accessor Roles this
// makes Man::Roles(), which calls Find with ManagerType::RoleManager. The cast needs the complete
// class, so a new manager's header must be included above.
#define MAN_ACCESSOR(Manager, type, accessor)                                                                          \
    Manager* Man::accessor() { return Find<Manager, ManagerType::Manager>(); }
LOCAL_MANAGERS(MAN_ACCESSOR)
#undef MAN_ACCESSOR

EventManager& Man::Event() { return EventManager::Instance(); }
GlobleMessage& Man::Message() { return GlobleMessage::Instance(); }
NetworkManager& Man::Net() { return NetworkManager::Instance(); }
LocalizationManager& Man::Localization() { return LocalizationManager::Instance(); }
PerfMonitorManager& Man::PerfMonitor() { return PerfMonitorManager::Instance(); }
AIManager& Man::AI() { return AIManager::Instance(); }
// Returned as a reference that can be empty, unlike its neighbours, so callers have to test it.
base::Ref<Common::CoroutineManager> Man::Coroutine() { return Common::CoroutineManager::Instance(); }
