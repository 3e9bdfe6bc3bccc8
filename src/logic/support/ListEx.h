#pragma once

#include "base/Error.h"
#include "logic/support/Debug.h"

#include <array>
#include <memory>
#include <vector>

namespace ClientLogic {

/// A list that is filled again every frame, as for meshes, without allocating: its storage stays, ToArray gives the
/// same array while the length does not change, and its enumerators come from a pool of five.
template<class T>
class ListEx {
public:
    /// Follows the list while it grows; a Clear ends the enumeration at its next step.
    class ABEnumerator {
    public:
        bool MoveNext() {
            if (next_ < 0 || next_ >= list_->Count()) {
                next_ = -1;
                return false;
            }
            current_ = list_->items_[next_++];
            return true;
        }
        const T& Current() const { return current_; }
        void Reset() { next_ = 0; }
        /// Back to the pool, where the next enumeration starts to look.
        void Dispose() {
            list_->isLent_[id_] = false;
            list_->mayBeIdle_ = id_;
        }

    private:
        friend ListEx;
        ListEx* list_ = nullptr;
        int id_ = 0;
        int next_ = 0;
        T current_{};
    };
    struct Disposer {
        void operator()(ABEnumerator* enumerator) const { enumerator->Dispose(); }
    };
    using Enumeration = std::unique_ptr<ABEnumerator, Disposer>;

    ListEx() {
        items_.reserve(10);
        for (int id = 0; id < PoolSize; ++id) {
            enumerators_[id].list_ = this;
            enumerators_[id].id_ = id;
        }
    }
    ListEx(const ListEx&) = delete;
    ListEx& operator=(const ListEx&) = delete;

    int Count() const { return static_cast<int>(items_.size()); }
    void Add(T element) { items_.push_back(std::move(element)); }
    void Set(int index, T element) {
        if (index < 0 || index >= Count())
            throw base::InvalidOperation("the list has no element " + std::to_string(index));
        items_[index] = std::move(element);
    }
    void Clear() { items_.clear(); }
    /// Good until the list changes or the next call.
    const std::vector<T>& ToArray() {
        if (!array_ || array_->size() != items_.size()) array_ = std::make_unique<std::vector<T>>(items_.size());
        std::copy(items_.begin(), items_.end(), array_->begin());
        return *array_;
    }
    /// At most five at a time; each goes back when its holder lets go of it.
    Enumeration GetEnumerator() {
        for (int i = 0; i < PoolSize; ++i) {
            const int id = (mayBeIdle_ + i) % PoolSize;
            if (isLent_[id]) continue;
            isLent_[id] = true;
            mayBeIdle_ = (mayBeIdle_ + 1) % PoolSize;
            enumerators_[id].Reset();
            return Enumeration(&enumerators_[id]);
        }
        Debug::LogError("use too much enumerators");
        throw base::IndexOutOfRange("use too much enumerators");
    }

private:
    static constexpr int PoolSize = 5;
    std::vector<T> items_;
    std::unique_ptr<std::vector<T>> array_;
    std::array<ABEnumerator, PoolSize> enumerators_;
    std::array<bool, PoolSize> isLent_{};
    int mayBeIdle_ = 0;
};

} // namespace ClientLogic
