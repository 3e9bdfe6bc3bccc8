#include "base/ClassRegistry.h"
#include "engine/Register.h"
#include "world/framework/GameObjManeger.h"
#include "world/framework/Register.h"

void RegisterWorldFramework() {
    using Classes = base::ClassRegistry;
    engine::RegisterEngine();
    Classes::Register<LogicObject>("LogicObject");
    Classes::Register<GameObjManeger>("GameObjManeger").Base<LogicObject>();
    Classes::Register<GameObjectData>("GameObjectData");
}
