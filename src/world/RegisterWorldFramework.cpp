/*
 * Enters the local world's managers and records in the class registry, and hands Man the functions
 * that give access to them. The registrations of the engine, the configuration, media, checkpoints
 * and stories run first, then the accessors are installed, and the world's own types follow. One
 * list, LOCAL_MANAGERS, feeds both the accessor table and the registry, so an entry there gets its
 * cast and its class together.
 */
#include "app/boot/AppFacade.h"
#include "common/framework/GameObjManeger.h"
#include "common/framework/Man.h"
#include "common/framework/ManagerType.h"
#include "engine/Register.h"
#include "guide/WizardManager.h"
#include "media/Register.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamerasManager.h"
#include "resources/tables/LangConfig.h"
#include "resources/tables/Register.h"
#include "world/Register.h"
#include "world/ai/AIManager.h"
#include "world/battle/Register.h"
#include "world/content/Register.h"
#include "world/content/checkpoints/Register.h"
#include "world/input/InputManager.h"
#include "world/input/InputState.h"
#include "world/level/CheckpointManager.h"
#include "world/login/LoginManager.h"
#include "world/login/NetworkInterface.h"
#include "world/magic/MagicObjectManager.h"
#include "world/magic/Register.h"
#include "world/mission/MissionManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/PointFinderManager.h"
#include "world/scene/ScenesManager.h"
#include "world/skills/SkillManager.h"
#include "world/story/ChatManager.h"
#include "world/story/Register.h"
#include "world/story/StoryManager.h"

namespace {

// Each cast gives null for an object of another class. Designated initializers must follow the
// order of the members of Man::Upstairs, so the list has to keep that order too.
const Man::Upstairs upstairs{
#define MANAGER_CAST(Manager, type, accessor)                                                                          \
    .accessor = [](LogicObject* manager) { return dynamic_cast<Manager*>(manager); },
    LOCAL_MANAGERS(MANAGER_CAST)
#undef MANAGER_CAST
        .Net = []() -> NetworkManager& { return NetworkManager::Instance(); },
    .Localization = []() -> LocalizationManager& { return LocalizationManager::Instance(); },
    .AI = []() -> AIManager& { return AIManager::Instance(); },
    .Res = [] { return AppFacade::Instance().ResMgr(); },
};

} // namespace

void RegisterWorldFramework() {
    using Classes = base::ClassRegistry;
    engine::RegisterEngine();
    RegisterWorldConfig();
    RegisterMedia();
    RegisterCheckpoints();
    RegisterStories();
    Man::Introduce(upstairs);
    // Both lambdas ask at the time of the call; without a scene manager nothing counts as loading.
    EffectManager::TheMap() = {.IsLoading = [] { return Man::Scene() && Man::Scene()->IsLoading(); },
                               .IsServerMap = [] { return Client::StageManager::Instance().IsServerMap(); }};
    // Comes ahead of the managers, which name it as their base.
    Classes::Register<LogicObject>("LogicObject");
#define REGISTER_MANAGER(Manager, ...) Classes::Register<Manager>(#Manager).Base<LogicObject>();
    // The registry key is the spelling of the type in the list, so renaming a class there changes
    // its key.
    LOCAL_MANAGERS(REGISTER_MANAGER)
#undef REGISTER_MANAGER
    Classes::Register<GameObjectData>("GameObjectData");
    Classes::Register<CSScriptBase>("CSScriptBase");
    Classes::Register<InputState>("InputState").Base<CSScriptBase>();
    RegisterInputSchemes();
    RegisterRoles();
    RegisterFighting();
    RegisterMagic();
    RegisterContent();
}
