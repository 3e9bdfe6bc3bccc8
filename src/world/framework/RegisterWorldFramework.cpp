/*
 * Enters the classes of the world's framework in the class registry under their names, together
 * with their base classes. Code that knows a class only by a string can then find it, as
 * InputManager does with the scheme named in a table row.
 */
#include "engine/Register.h"
#include "guide/WizardManager.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamerasManager.h"
#include "world/framework/GameObjManeger.h"
#include "world/framework/InputManager.h"
#include "world/framework/InputState.h"
#include "world/framework/ManagerType.h"
#include "world/framework/Register.h"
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

void RegisterWorldFramework() {
    using Classes = base::ClassRegistry;
    engine::RegisterEngine();
    Classes::Register<LogicObject>("LogicObject");
// The name is made from the class itself, so renaming a manager also changes the string it is
// found by. RoleManager is entered as "RoleManager" with LogicObject as its base.
#define REGISTER_MANAGER(Manager, ...) Classes::Register<Manager>(#Manager).Base<LogicObject>();
    LOCAL_MANAGERS(REGISTER_MANAGER)
#undef REGISTER_MANAGER
    Classes::Register<GameObjectData>("GameObjectData");
    Classes::Register<CSScriptBase>("CSScriptBase");
    // Bases are entered ahead of the classes that refer to them, here as with LogicObject and
    // Role.
    Classes::Register<InputState>("InputState").Base<CSScriptBase>();
    Classes::Register<Role>("Role");
    Classes::Register<Player>("Player").Base<Role>();
}
