/*
 * Enters vector types, tables and row classes in the class registry. This has to run before a
 * table is first asked for, because CLocalConfig finds its table through the registered class and
 * can't do so without one.
 */
#include "resources/tables/Float3.h"
#include "resources/tables/LangConfig.h"
#include "resources/tables/LocalLogicData.h"
#include "resources/tables/RangeValue.h"
#include "resources/tables/Register.h"
#include "resources/tables/ResCacheConfig.h"
#include "resources/tables/SysMessageConfig.h"

void RegisterWorldConfig() {
    using Classes = base::ClassRegistry;
    Classes::Register<Float2>("Float2");
    Classes::Register<Float3>("Float3");
    Classes::Register<Float4>("Float4");
    Classes::Register<RangeValue>("RangeValue");

    // Tables and their rows, under the names that data files give them.
    Classes::Register<ILocalConfig>("ILocalConfig");
    Classes::Register<LocalLogicData>("LocalLogicData");
    // The string, not the C++ name, is what data files refer to, so it has to stay when a class is
    // renamed.
    Classes::Register<ResDisposal::ResCacheConfig>("ResDisposal.ResCacheConfig").Base<ILocalConfig>();
    Classes::Register<LangConfig>("LangConfig").Base<ILocalConfig>();
    Classes::Register<SysMessageConfig>("SysMessageConfig").Base<ILocalConfig>();
    Classes::Register<SysMessageData>("SysMessageData");
}
