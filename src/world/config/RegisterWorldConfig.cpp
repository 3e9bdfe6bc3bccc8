#include "base/ClassRegistry.h"
#include "world/config/Float3.h"
#include "world/config/Register.h"

void RegisterWorldConfig() {
    using Classes = base::ClassRegistry;
    Classes::Register<Float2>("Float2");
    Classes::Register<Float3>("Float3");
    Classes::Register<Float4>("Float4");
}
