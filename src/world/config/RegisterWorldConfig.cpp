/*
 * Enters the value types, tables and row types of the world's data in the class registry. The
 * strings are the lookup keys, so a class renamed in C++ must keep its string, or data that names
 * it no longer finds it.
 */
#include "resources/bundles/ResCacheConfig.h"
#include "world/behaviour/BornRuleConfig.h"
#include "world/config/Float3.h"
#include "world/config/LangConfig.h"
#include "world/config/LocalLogicData.h"
#include "world/config/RangeValue.h"
#include "world/config/Register.h"
#include "world/config/SysMessageConfig.h"

void RegisterWorldConfig() {
    using Classes = base::ClassRegistry;
    Classes::Register<Float2>("Float2");
    Classes::Register<Float3>("Float3");
    Classes::Register<Float4>("Float4");
    Classes::Register<RangeValue>("RangeValue");

    // Tables and their rows, under the names that data files give them.
    Classes::Register<ILocalConfig>("ILocalConfig");
    Classes::Register<LocalLogicData>("LocalLogicData");
    // The key spells the namespace with a dot. Base ties the table to ILocalConfig, which has its
    // own entry above.
    Classes::Register<ResDisposal::ResCacheConfig>("ResDisposal.ResCacheConfig").Base<ILocalConfig>();
    Classes::Register<LangConfig>("LangConfig").Base<ILocalConfig>();
    Classes::Register<SysMessageConfig>("SysMessageConfig").Base<ILocalConfig>();
    Classes::Register<SysMessageData>("SysMessageData");
    Classes::Register<BornRuleConfig>("BornRuleConfig").Base<ILocalConfig>();
    Classes::Register<BornRule>("BornRule");
}
