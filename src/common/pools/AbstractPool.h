#pragma once

#include "base/ClassRegistry.h"
#include "common/pools/FreeList.h"

#include <typeindex>
#include <unordered_map>

namespace Common {

/// Reusable objects of a family of classes, one free list for each class.
class AbstractPool {
public:
    /// The capacity of free lists that come later; 10 at first.
    void SetDefaultSingleMax(int max) { defaultSingleMax = max; }
    template<class T>
    void SetSingleCount(int count) {
        pool.try_emplace(typeid(T), count).first->second.SetMaxCount(count);
    }

    template<class T>
    std::unique_ptr<T> Create() {
        auto object = Single(typeid(T)).Take();
        return object ? std::unique_ptr<T>(static_cast<T*>(object.release())) : std::make_unique<T>();
    }
    /// An object of a class known by its registration. Empty, with an error in the log, when the class is no
    /// IPoolObject; it has to be registered as one.
    std::unique_ptr<IPoolObject> Create(const base::ClassInfo& type);

    /// By the object's own class, whatever T is.
    template<class T>
    void ReleaseT(std::unique_ptr<T> obj) {
        if (obj) Single(typeid(*obj)).Put(std::move(obj));
    }
    template<class T>
    void PreWarm(int count) {
        Single(typeid(T)).Fill(count, [] { return std::make_unique<T>(); });
    }
    void HeartBeat(std::uint32_t tick);
    /// Forgets the capacities, too.
    void Clear();

private:
    struct SinglePool : FreeList<IPoolObject> {
        using FreeList::DropFromNewest;
        using FreeList::Fill;
        using FreeList::FreeList;
        using FreeList::Put;
        using FreeList::Take;
    };
    SinglePool& Single(const std::type_info& type) { return pool.try_emplace(type, defaultSingleMax).first->second; }

    std::unordered_map<std::type_index, SinglePool> pool;
    int defaultSingleMax = 10;
};

} // namespace Common
