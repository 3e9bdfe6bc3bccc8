/*
 * Turns the result codes of the manager hooks into success or a warning that carries the manager's
 * class name.
 */
#include "common/framework/LogicObject.h"

#include "base/ClassRegistry.h"
#include "logic/support/Debug.h"

std::string LogicObject::ClassName() const {
    const std::string name = base::ClassRegistry::NameOf(typeid(*this));
    // A name without a dot stays whole: rfind gives npos, and npos + 1 wraps around to 0.
    return name.substr(name.rfind('.') + 1);
}

bool LogicObject::Succeeded(int code, const char* step) const {
    if (code == 1) return true;
    ClientLogic::Debug::LogWarning(ClassName(), " : ", step, " abnormal return, code : ", code);
    return false;
}
