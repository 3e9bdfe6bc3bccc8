#pragma once

#include "base/Tracked.h"

#include <memory>
#include <type_traits>

namespace engine {
class Component;
}

namespace Common {

/// What a pool tells its objects. One that is new is handed out as it is.
class IPoolObject {
public:
    virtual ~IPoolObject() = default;
    /// The object is handed out again.
    virtual void Spwan() {}
    /// The object goes back to its pool and drops what belonged to its last use.
    virtual void Recycle() {}
    /// The object is dropped for good and frees what it holds.
    virtual void Release() {}
    virtual void SetActive(bool /*isactive*/) {}
};

/// An object with a key under which it is pooled. The key must not change meanwhile.
class IStaticIDObject {
public:
    virtual ~IStaticIDObject() = default;
    virtual int ID() const = 0;
};

/// How a pool and its customers hold an object. Components belong to their nodes and may be destroyed with them;
/// anything else belongs to its holder.
template<class T>
using Pooled = std::conditional_t<std::is_base_of_v<engine::Component, T>, base::Ref<T>, std::unique_ptr<T>>;

namespace detail {

/// Ends the life that others refer to and answers the object as its pool keeps it.
template<class T>
Pooled<T> EndLife(Pooled<T> object) {
    if constexpr (std::is_base_of_v<base::Tracked, T> || std::is_same_v<T, IPoolObject>) {
        T* self = &*object;
        if (base::Tracked* tracked = base::TrackedPart(self)) tracked->EndLife();
        if constexpr (std::is_same_v<Pooled<T>, base::Ref<T>>) return self;
    }
    return object;
}

/// Drops an object for good. Its memory stays until the end of the frame, since it may be the object that asks for it.
template<class T>
void Drop(Pooled<T> object) {
    object->Release();
    if constexpr (std::is_same_v<Pooled<T>, std::unique_ptr<T>>) base::Retire(object.release());
}

} // namespace detail

} // namespace Common
