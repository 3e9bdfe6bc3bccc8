#pragma once

#include "base/Error.h"

#include <algorithm>
#include <type_traits>
#include <utility>
#include <vector>

namespace Common {

/// Reusable lists, which keep their memory.
template<class T>
class ListTPool {
public:
    explicit ListTPool(int max) : maxCount(std::max(max, 0)) {}

    /// An empty list.
    std::vector<T> Create() {
        if (poolLst.empty()) return {};
        std::vector<T> list = std::move(poolLst.back());
        poolLst.pop_back();
        return list;
    }
    void Release(std::vector<T> obj) {
        if (std::ssize(poolLst) >= maxCount) return;
        obj.clear();
        poolLst.push_back(std::move(obj));
    }
    void PreWarm(int count) { poolLst.resize(static_cast<std::size_t>(std::clamp(count, 0, maxCount))); }
    void SetMaxCount(int count) {
        maxCount = std::max(count, 0);
        if (std::ssize(poolLst) > maxCount) PreWarm(maxCount);
    }
    void Clear() { poolLst.clear(); }

private:
    std::vector<std::vector<T>> poolLst;
    int maxCount;
};

/// Lets others read a list of its owner, who points it there:
///
///     for (ActionStage* stage; stages.ForeachMember(stage);) …
///
/// That walk goes from the last member to the first, so the one just given may be removed from the list. A list of
/// unique pointers is read as plain ones.
template<class T>
class OutList {
public:
    template<class E>
    void SetList(const std::vector<E>& lst) {
        list = &lst;
        count = [](const void* l) { return static_cast<const std::vector<E>*>(l)->size(); };
        at = [](const void* l, int index) -> T {
            const E& member = base::At(*static_cast<const std::vector<E>*>(l), index);
            if constexpr (std::is_convertible_v<const E&, T>)
                return member;
            else
                return member.get();
        };
    }
    void Clear() { list = nullptr; }

    int Count() const { return list ? static_cast<int>(count(list)) : 0; }
    /// A default value without a list.
    T operator[](int index) const { return list ? at(list, index) : T(); }

    /// False, and a default value, at the end; the next call starts again. So does one after BreakForeach: whoever
    /// leaves a walk without it goes on with it later.
    bool ForeachMember(T& t) {
        t = T();
        if (!list) return false;
        if (!std::exchange(startForeach, true)) currentIndex = Count();
        if (currentIndex == 0) return startForeach = false;
        t = (*this)[--currentIndex];
        return true;
    }
    void BreakForeach() { startForeach = false; }

private:
    const void* list = nullptr;
    std::size_t (*count)(const void* list) = nullptr;
    T (*at)(const void* list, int index) = nullptr;
    bool startForeach = false;
    int currentIndex = 0;
};

} // namespace Common
