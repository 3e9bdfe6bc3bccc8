#pragma once

#include "base/Error.h"
#include "logic/support/Debug.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace Utility {

/// Keeps the smallest item on top, by the items' operator<. Looking for an item puts all of them in ascending order,
/// which is a heap as well.
template<class T>
class BinaryHeap {
public:
    int Count() const { return static_cast<int>(_data.size()); }
    int Capacity() const { return _capacity; }
    /// Not below the number of items.
    void SetCapacity(int capacity) {
        _capacity = std::max(capacity, Count());
        _data.reserve(static_cast<std::size_t>(_capacity));
    }

    /// The smallest item, a default value when there is none.
    T Peek() const { return _data.empty() ? T() : _data.front(); }
    void Add(T item) {
        if (Count() == _capacity) SetCapacity(std::max(2 * _capacity, DEFAULT_SIZE));
        _sorted = false;
        _data.push_back(item);
        std::size_t i = _data.size() - 1;
        for (; i > 0 && item < _data[(i - 1) / 2]; i = (i - 1) / 2) _data[i] = std::move(_data[(i - 1) / 2]);
        _data[i] = std::move(item);
    }
    /// Takes the smallest item, a default value when there is none.
    T Remove() {
        if (_data.empty()) return T();
        _sorted = false;
        T item = std::exchange(_data.back(), T());
        _data.pop_back();
        if (_data.empty()) return item;
        T smallest = std::move(_data.front());
        std::size_t i = 0;
        for (std::size_t child = 1; child < _data.size(); child = 2 * i + 1) {
            if (child + 1 < _data.size() && !(_data[child] < _data[child + 1])) ++child;
            if (!(_data[child] < item)) break;
            _data[i] = std::move(_data[child]);
            i = child;
        }
        _data[i] = std::move(item);
        return smallest;
    }
    /// One item that equals this one.
    bool Remove(const T& item) {
        const auto found = Find(item);
        if (found == _data.end()) return false;
        _data.erase(found);
        return true;
    }
    bool Contains(const T& item) { return Find(item) != _data.end(); }
    void Clear() { _data.clear(); }
    BinaryHeap Copy() const {
        BinaryHeap copy(*this);
        copy._capacity = Count();
        return copy;
    }
    /// In ascending order; valid until the heap changes.
    const std::vector<T>& Items() {
        if (!std::exchange(_sorted, true)) std::sort(_data.begin(), _data.end());
        return _data;
    }

private:
    static constexpr int DEFAULT_SIZE = 4;

    auto Find(const T& item) {
        Items();
        const auto found = std::lower_bound(_data.begin(), _data.end(), item);
        return found == _data.end() || item < *found ? _data.end() : found;
    }

    std::vector<T> _data;
    int _capacity = DEFAULT_SIZE;
    bool _sorted = false;
};

/// A smaller heap that logs whenever its list isn't ascending as a whole, which a heap need not be.
template<class T>
class BinaryHeapMin {
public:
    int nSize() const { return static_cast<int>(list.size()); }
    void Enqueue(T _obj) {
        list.push_back(std::move(_obj));
        std::push_heap(list.begin(), list.end(), Greater);
        Check("Enqueue");
    }
    /// The smallest item, a default value when there is none.
    T FindMin() const { return list.empty() ? T() : list.front(); }
    T DequeueMin() {
        if (list.empty()) return T();
        std::pop_heap(list.begin(), list.end(), Greater);
        T smallest = std::move(list.back());
        list.pop_back();
        Check("DequeueMin");
        return smallest;
    }
    std::string ToString() const {
        std::string text;
        for (const T& item : list) text += base::ToVariant(item).Print() + "\n";
        return text;
    }

private:
    static bool Greater(const T& a, const T& b) { return b < a; }
    void Check(const char* operation) const {
        if (!std::is_sorted(list.begin(), list.end())) ClientLogic::Debug::Log(operation, ToString());
    }

    std::vector<T> list;
};

} // namespace Utility
