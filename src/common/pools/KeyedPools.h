#pragma once

#include "base/Delegate.h"
#include "common/pools/IPoolObject.h"
#include "engine/core/Time.h"
#include "logic/support/TimeAPI.h"

#include <algorithm>
#include <vector>

namespace Common {

/// What the pools by id share: the idle objects of all ids, oldest first, and the factory and callbacks of the owner.
template<class T>
class KeyedPool {
public:
    using HandleCreatByID = base::Delegate<Pooled<T>(int id)>;

    /// Makes new objects; the pool has no other way.
    void SetCreatMethod(HandleCreatByID m) { OnCreat = std::move(m); }

    base::Delegate<void(T&)> OnRecycle, OnSpawn, OnRelease;

protected:
    explicit KeyedPool(int max) : maxCount(std::max(max, 0)) {}

    struct Idle {
        int id;
        float life; // seconds; of the timed pool
        Pooled<T> object;
    };
    using Entry = typename std::vector<Idle>::iterator;

    Entry FindFirst(int id) {
        return std::find_if(queueLst.begin(), queueLst.end(), [id](const Idle& idle) { return idle.id == id; });
    }
    Pooled<T> TakeOut(Entry entry) {
        Pooled<T> object = std::move(entry->object);
        queueLst.erase(entry);
        return object;
    }
    /// The idle object, or a new one where `entry` is the end or its object was destroyed by others.
    Pooled<T> HandOut(Entry entry, int id) {
        Pooled<T> object = entry == queueLst.end() ? nullptr : TakeOut(entry);
        if (!object) return OnCreat(id);
        object->Spwan();
        OnSpawn(*object);
        return object;
    }
    void PutAway(Pooled<T> object, float life) {
        const int id = object->ID();
        object->Recycle();
        OnRecycle(*object);
        queueLst.push_back({id, life, detail::EndLife<T>(std::move(object))});
    }
    void RealeaseObj(Pooled<T> object) {
        if (!object) return;
        T& dropped = *object; // its memory stays until the end of the frame
        detail::Drop<T>(std::move(object));
        OnRelease(dropped);
    }

    std::vector<Idle> queueLst;
    int maxCount;
    HandleCreatByID OnCreat;
};

/// Reusable objects by id with one capacity over all ids. When it is full, the one that has waited longest goes.
template<class T>
class CustomIDObjectPool : public KeyedPool<T> {
public:
    explicit CustomIDObjectPool(int max) : KeyedPool<T>(max) {}

    int Count() const { return static_cast<int>(this->queueLst.size()); }
    void SetMaxCount(int count) {
        this->maxCount = std::max(count, 0);
        while (Count() > this->maxCount) RemoveOldest();
    }
    /// The one of that id that has waited longest, or a new one.
    Pooled<T> Create(int id) { return this->HandOut(this->FindFirst(id), id); }
    void Release(Pooled<T> obj) {
        if (!obj) return;
        if (this->maxCount == 0) return this->RealeaseObj(std::move(obj));
        if (Count() >= this->maxCount) RemoveOldest();
        this->PutAway(std::move(obj), 0);
    }
    /// Empties the list.
    void Release(std::vector<Pooled<T>>& lst) {
        for (auto& obj : lst) Release(std::move(obj));
        lst.clear();
    }
    /// Makes or drops objects until `num` of that id wait, as far as the pool has room. A full pool stays as it is.
    void Prewarm(int id, int num) {
        const int room = this->maxCount - Count();
        if (room == 0) return;
        const auto have = static_cast<int>(std::count_if(this->queueLst.begin(), this->queueLst.end(),
                                                         [id](const auto& idle) { return idle.id == id; }));
        const int target = std::clamp(num, 0, room);
        for (int i = have; i > target; --i) this->RealeaseObj(this->TakeOut(this->FindFirst(id)));
        for (int i = have; i < target; ++i)
            if (auto object = this->OnCreat(id)) this->queueLst.push_back({id, 0, std::move(object)});
    }
    void Clear() {
        while (Count() > 0) RemoveOldest();
    }
    /// For an owner who has a use for what would have to make room for the next one; null while there is room.
    Pooled<T> TakeSurplus() {
        return Count() > 0 && Count() >= this->maxCount ? this->TakeOut(this->queueLst.begin()) : nullptr;
    }

private:
    void RemoveOldest() { this->RealeaseObj(this->TakeOut(this->queueLst.begin())); }
};

/// Reusable objects by id that are dropped when they have waited too long. When the pool is full, one of the id that
/// was given back least recently goes.
template<class T>
class CustomTimerIDObjectPool : public KeyedPool<T> {
public:
    using CheckDeleteCondition = base::Delegate<bool()>;

    explicit CustomTimerIDObjectPool(int max) : KeyedPool<T>(max) {}

    /// Seconds of game time, for objects that bring none; 20 at first. Ignored unless above 0.
    void SetMaxLife(float life) {
        if (life > 0) maxLife = life;
    }
    /// Nothing ages while the condition is false.
    void SetDeleteCondition(CheckDeleteCondition condition) { deleteCondition = std::move(condition); }
    /// What is above the new capacity waits on.
    void SetMaxCount(int count) { this->maxCount = std::max(count, 0); }
    int PoolCount() const { return static_cast<int>(this->queueLst.size()); }
    /// The objects of that id in use: always 0, as the pool doesn't count them.
    int GetLivingCount(int /*id*/) const { return 0; }

    /// For the owner, once per frame: ages what waits by the length of the frame in game time.
    void Tick() {
        if (deleteCondition && !deleteCondition()) return;
        auto& idle = this->queueLst;
        // What an object does while it is dropped may change the list.
        for (std::size_t i = idle.size(); i-- > 0;)
            if (i < idle.size() && (idle[i].life -= engine::Time::Delta()) <= 0) DropOut(idle.begin() + Offset(i));
    }
    /// The one of that id that came back last, or a new one.
    Pooled<T> Create(int id) {
        auto& idle = this->queueLst;
        const auto last = std::find_if(idle.rbegin(), idle.rend(), [id](const auto& i) { return i.id == id; });
        Pooled<T> object = this->HandOut(last == idle.rend() ? idle.end() : last.base() - 1, id);
        ForgetIfGone(id);
        return object;
    }
    /// A negative life stands for the pool's own.
    void Release(Pooled<T> obj, float lifeTime = -1) {
        if (!obj) return;
        if (this->maxCount == 0) return this->RealeaseObj(std::move(obj));
        if (PoolCount() >= this->maxCount) RemoveOldest();
        const int id = obj->ID();
        const auto known = FindRelease(id);
        const auto now = static_cast<std::int32_t>(ClientLogic::TimeAPI::GetTick());
        if (known == collectionReleaseTime.end())
            collectionReleaseTime.push_back({id, now});
        else
            known->tick = now;
        this->PutAway(std::move(obj), lifeTime < 0 ? maxLife : lifeTime);
    }
    /// Nothing is made ahead: it would only age.
    void Prewarm(int /*id*/, int /*num*/) {}
    void Clear() {
        while (PoolCount() > 0) DropOut(this->queueLst.end() - 1);
    }

private:
    struct LastRelease {
        int id;
        std::int32_t tick;
    };

    static std::ptrdiff_t Offset(std::size_t index) { return static_cast<std::ptrdiff_t>(index); }
    auto FindRelease(int id) {
        return std::find_if(collectionReleaseTime.begin(), collectionReleaseTime.end(),
                            [id](const LastRelease& release) { return release.id == id; });
    }
    void ForgetIfGone(int id) {
        const auto known = FindRelease(id);
        if (known != collectionReleaseTime.end() && this->FindFirst(id) == this->queueLst.end())
            collectionReleaseTime.erase(known);
    }
    void DropOut(typename KeyedPool<T>::Entry entry) {
        const int id = entry->id;
        Pooled<T> object = this->TakeOut(entry);
        ForgetIfGone(id);
        this->RealeaseObj(std::move(object));
    }
    /// Nothing goes when all ids came back in this very millisecond.
    void RemoveOldest() {
        const auto oldest = std::min_element(collectionReleaseTime.begin(), collectionReleaseTime.end(),
                                             [](const auto& a, const auto& b) { return a.tick < b.tick; });
        if (oldest != collectionReleaseTime.end() &&
            oldest->tick < static_cast<std::int32_t>(ClientLogic::TimeAPI::GetTick()))
            DropOut(this->FindFirst(oldest->id));
    }

    std::vector<LastRelease> collectionReleaseTime; // of the ids that have idle objects
    float maxLife = 20;
    CheckDeleteCondition deleteCondition;
};

} // namespace Common
