/*
 * Hands out objects by runtime class, an idle one before a new one, and passes heartbeats and
 * clearing on to each class's free list.
 */
#include "common/pools/AbstractPool.h"

#include "logic/support/Debug.h"

namespace Common {

std::unique_ptr<IPoolObject> AbstractPool::Create(const base::ClassInfo& type) {
    if (!type.IsA(base::ClassOf<IPoolObject>())) {
        ClientLogic::Debug::LogErrorFormat("该类型需要继承IPoolObject,类型:{0}", type.FullName());
        return nullptr;
    }
    if (auto object = Single(type.TypeId()).Take()) return object;
    return std::unique_ptr<IPoolObject>(
        static_cast<IPoolObject*>(type.CastTo(base::ClassOf<IPoolObject>(), type.New())));
}

void AbstractPool::HeartBeat(std::uint32_t tick) {
    for (auto& [type, single] : pool) single.HeartBeat(tick);
}

void AbstractPool::Clear() {
    // The map is emptied first, so an object returned during the drop lands in a new list.
    for (auto& [type, single] : std::exchange(pool, {})) single.DropFromNewest();
}

} // namespace Common
