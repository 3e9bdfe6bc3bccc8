#pragma once

#include "common/pools/IPoolObject.h"
#include "logic/support/TimeAPI.h"

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace Common {

/// The idle objects of a pool, up to its capacity. The one that came back last goes out first. Beaten by its owner, it
/// drops those that have waited for 30 seconds.
template<class T>
class FreeList {
public:
    explicit FreeList(int max) : maxCount(std::max(max, 0)) {}

    int Count() const { return static_cast<int>(poolLst.size()); }
    /// Drops the oldest ones where there are more.
    void SetMaxCount(int count) {
        maxCount = std::max(count, 0);
        Shrink(maxCount);
    }
    void HeartBeat(std::uint32_t tick) {
        // What an object does while it is dropped may change the list.
        for (std::size_t i = poolLst.size(); i-- > 0;)
            if (i < poolLst.size() && poolLst[i].expiry < tick) DropAt(i);
    }

protected:
    /// Empty when nothing is idle.
    Pooled<T> Take() {
        if (poolLst.empty()) return nullptr;
        Pooled<T> object = std::move(poolLst.back().object);
        poolLst.pop_back();
        object->Spwan();
        return object;
    }
    /// False when there was no room and the object was dropped.
    bool Put(Pooled<T> object) {
        if (Count() >= maxCount) {
            detail::Drop<T>(std::move(object));
            return false;
        }
        object->Recycle();
        Append(detail::EndLife<T>(std::move(object)));
        return true;
    }
    /// Makes objects, or drops the oldest ones, until `count` of them wait.
    template<class Make>
    void Fill(int count, Make&& make) {
        count = std::clamp(count, 0, maxCount);
        Shrink(count);
        while (Count() < count) {
            Pooled<T> object = make();
            if (!object) return;
            Append(std::move(object));
        }
    }
    void Shrink(int count) {
        while (Count() > count) DropAt(0);
    }
    void DropFromNewest() {
        while (!poolLst.empty()) DropAt(poolLst.size() - 1);
    }

private:
    static constexpr std::uint32_t m_TimerInterval = 30000;

    void Append(Pooled<T> object) {
        poolLst.push_back({std::move(object), ClientLogic::TimeAPI::GetTick() + m_TimerInterval});
    }
    void DropAt(std::size_t index) {
        Pooled<T> object = std::move(poolLst[index].object);
        poolLst.erase(poolLst.begin() + static_cast<std::ptrdiff_t>(index));
        detail::Drop<T>(std::move(object));
    }

    struct Idle {
        Pooled<T> object;
        std::uint32_t expiry; // a tick
    };
    std::vector<Idle> poolLst; // oldest first
    int maxCount;
};

} // namespace Common
