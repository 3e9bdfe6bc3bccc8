#include "base/ClassRegistry.h"
#include "engine/Node.h"
#include "engine/Register.h"

namespace engine {

void RegisterEngine() { RegisterCore(); }

void RegisterCore() {
    using Classes = base::ClassRegistry;
    Classes::Register<Object>("engine.Object");
    Classes::Register<Asset>("engine.Asset").Base<Object>();
    Classes::Register<Node>("engine.Node").Base<Object>();
    Classes::Register<Component>("engine.Component").Base<Object>();
}

} // namespace engine
