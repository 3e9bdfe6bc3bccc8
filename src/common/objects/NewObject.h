#pragma once

#include "base/ClassRegistry.h"

namespace Common {

/// A new object of a class that data names; null when there is no such class, or no T can be made of it.
template<class T>
std::unique_ptr<T> NewObject(const base::ClassInfo* type) {
    if (!type || type->IsAbstract() || !type->IsA(base::ClassOf<T>())) return nullptr;
    return std::unique_ptr<T>(static_cast<T*>(type->CastTo(base::ClassOf<T>(), type->New())));
}

} // namespace Common
