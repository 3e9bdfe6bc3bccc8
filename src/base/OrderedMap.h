#pragma once

#include "base/Error.h"

#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace base {

namespace detail {
template<class K>
struct KeyHash : std::hash<K> {};
/// Texts are looked up by view, without a copy.
template<>
struct KeyHash<std::string> {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
} // namespace detail

/// A hash map that is walked in the order in which its keys were added. Entries stay where they are in memory until
/// they are removed, and iterators to other entries survive adding and removing.
template<class K, class V>
class OrderedMap {
public:
    using value_type = std::pair<const K, V>;
    using iterator = typename std::list<value_type>::iterator;
    using const_iterator = typename std::list<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        for (const auto& [key, value] : entries) Set(key, value);
    }
    OrderedMap(const OrderedMap& other) {
        for (const auto& [key, value] : other) Set(key, value);
    }
    OrderedMap(OrderedMap&&) noexcept = default;
    OrderedMap& operator=(OrderedMap other) noexcept {
        list_.swap(other.list_);
        index_.swap(other.index_);
        return *this;
    }

    iterator begin() { return list_.begin(); }
    iterator end() { return list_.end(); }
    const_iterator begin() const { return list_.begin(); }
    const_iterator end() const { return list_.end(); }
    std::size_t size() const { return list_.size(); }
    bool empty() const { return list_.empty(); }
    void clear() {
        index_.clear();
        list_.clear();
    }

    /// The value of a key, or null.
    template<class Q>
    V* Find(const Q& key) {
        auto found = index_.find(key);
        return found == index_.end() ? nullptr : &found->second->second;
    }
    template<class Q>
    const V* Find(const Q& key) const {
        return const_cast<OrderedMap*>(this)->Find(key);
    }
    template<class Q>
    bool Contains(const Q& key) const {
        return index_.find(key) != index_.end();
    }
    /// The value of a key that must be there.
    template<class Q>
    V& At(const Q& key) {
        if (V* value = Find(key)) return *value;
        throw InvalidOperation("the key is not in the map");
    }
    template<class Q>
    const V& At(const Q& key) const {
        return const_cast<OrderedMap*>(this)->At(key);
    }
    V& operator[](const K& key) {
        if (V* value = Find(key)) return *value;
        return Insert(key, V());
    }
    /// Adds or replaces; a replaced key keeps its place.
    V& Set(const K& key, V value) {
        if (V* present = Find(key)) return *present = std::move(value);
        return Insert(key, std::move(value));
    }
    /// InvalidOperation when the key is there already.
    V& Add(const K& key, V value) {
        if (Contains(key)) throw InvalidOperation("the key is in the map already");
        return Insert(key, std::move(value));
    }
    /// False, and nothing changed, when the key is there already.
    bool TryAdd(const K& key, V value) {
        if (Contains(key)) return false;
        Insert(key, std::move(value));
        return true;
    }
    template<class Q>
    bool Remove(const Q& key) {
        auto found = index_.find(key);
        if (found == index_.end()) return false;
        auto entry = found->second;
        index_.erase(found);
        list_.erase(entry);
        return true;
    }
    iterator Erase(iterator entry) {
        index_.erase(index_.find(entry->first));
        return list_.erase(entry);
    }

private:
    V& Insert(const K& key, V value) {
        auto entry = list_.emplace(list_.end(), key, std::move(value));
        index_.emplace(key, entry);
        return entry->second;
    }

    std::list<value_type> list_;
    std::unordered_map<K, iterator, detail::KeyHash<K>, std::equal_to<>> index_;
};

} // namespace base
