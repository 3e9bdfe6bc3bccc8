#pragma once

#include "base/Delegate.h"
#include "common/pools/FreeList.h"

namespace Common {

/// Reusable objects of one class.
template<class T>
class GeneralPool : public FreeList<T> {
public:
    using FreeList<T>::FreeList;

    std::unique_ptr<T> Create() {
        auto object = this->Take();
        return object ? std::move(object) : std::make_unique<T>();
    }
    void Release(std::unique_ptr<T> obj) {
        if (obj) this->Put(std::move(obj));
    }
    /// Empties the list.
    void Release(std::vector<std::unique_ptr<T>>& lst) {
        for (auto& obj : lst) Release(std::move(obj));
        lst.clear();
    }
    void PreWarm(int count) {
        this->Fill(count, [] { return std::make_unique<T>(); });
    }
    void Clear() { this->Shrink(0); }
};

/// Reusable objects of one class, with a factory and callbacks of the pool's owner.
template<class T>
class CustomObjectPool : public FreeList<T> {
public:
    using HandleCreat = base::Delegate<Pooled<T>()>;

    using FreeList<T>::FreeList;
    void SetCreatMethod(HandleCreat m) { OnCreat = std::move(m); }

    base::Delegate<void(T&)> OnRecycle, OnSpawn;

    /// Empty when nothing is idle and there is no factory.
    Pooled<T> Create() {
        Pooled<T> object = this->Take();
        if (!object) return OnCreat();
        OnSpawn(*object);
        return object;
    }
    void Release(Pooled<T> obj) {
        if (!obj) return;
        T& object = *obj;
        if (this->Put(std::move(obj))) OnRecycle(object);
    }
    /// Empties the list, the last one first.
    void Release(std::vector<Pooled<T>>& lst) {
        while (!lst.empty()) {
            Release(std::move(lst.back()));
            lst.pop_back();
        }
    }
    void PreWarm(int count) {
        if (OnCreat) this->Fill(count, OnCreat);
    }
    void Clear() { this->DropFromNewest(); }

private:
    HandleCreat OnCreat;
};

} // namespace Common
