/*
 * Enters three component classes of the script host in the class registry, each under a text name
 * and with its base class, after the foundation's own registration.
 */
#include "common/Register.h"
#include "script/host/LuaLooper.h"
#include "script/host/LuaManager.h"
#include "script/host/Register.h"
#include "script/host/UIEventManager.h"

void RegisterScriptHost() {
    using Classes = base::ClassRegistry;
    Common::RegisterFoundation();
    Classes::Register<LuaManager>("LuaManager").Base<Com::Base::BaseKemoBehaviour>();
    Classes::Register<LuaLooper>("LuaLooper").Base<engine::Component>();
    Classes::Register<Com::Manager::UIEventManager>("Com.Manager.UIEventManager").Base<Com::Base::BaseKemoBehaviour>();
}
