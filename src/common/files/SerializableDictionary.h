#pragma once

#include "base/ClassRegistry.h"
#include "base/OrderedMap.h"

#include <string>
#include <utility>
#include <vector>

/// Pairs in two parallel lists, which templates and data files can hold. Look-ups walk the keys.
template<class TKey, class TValue>
class SerializableDictionary {
public:
    using Dictionary = base::OrderedMap<TKey, TValue>;

    SerializableDictionary() = default;
    SerializableDictionary(std::vector<TKey> keys, std::vector<TValue> values)
        : _Keys(std::move(keys)), _Values(std::move(values)) {}
    explicit SerializableDictionary(const Dictionary& values) { AddRange(values); }

    /// The lists may differ in length when they come from a file.
    const std::vector<TKey>& Keys() const { return _Keys; }
    const std::vector<TValue>& Values() const { return _Values; }
    int Count() const { return static_cast<int>(_Keys.size()); }

    /// A default value for a key that is not there.
    TValue Get(const TKey& key) const {
        const std::size_t index = IndexOf(key);
        return index < _Values.size() ? _Values[index] : TValue();
    }
    /// Replaces a value; never adds one.
    void Set(const TKey& key, TValue value) {
        const std::size_t index = IndexOf(key);
        if (index < _Keys.size()) base::At(_Values, index) = std::move(value);
    }
    /// ArgumentError for a key that is there.
    void Add(const TKey& key, TValue value) { Insert(Count(), key, std::move(value)); }
    void Insert(int index, const TKey& key, TValue value) {
        if (ContainsKey(key)) throw base::ArgumentError(base::ToVariant(key).Print() + " is contains!");
        if (index < 0 || index > std::min(std::ssize(_Keys), std::ssize(_Values)))
            base::ThrowIndexOutOfRange(index, _Keys.size());
        _Keys.insert(_Keys.begin() + index, key);
        _Values.insert(_Values.begin() + index, std::move(value));
    }
    /// The place that the pair had, or -1.
    int Remove(const TKey& key) {
        const std::size_t index = IndexOf(key);
        if (index == _Keys.size()) return -1;
        _Keys.erase(_Keys.begin() + static_cast<std::ptrdiff_t>(index));
        if (index < _Values.size()) _Values.erase(_Values.begin() + static_cast<std::ptrdiff_t>(index));
        return static_cast<int>(index);
    }
    void Clear() {
        _Keys.clear();
        _Values.clear();
    }
    bool ContainsKey(const TKey& key) const { return IndexOf(key) < _Keys.size(); }
    bool ContainsValue(const TValue& value) const {
        return std::find(_Values.begin(), _Values.end(), value) != _Values.end();
    }
    /// Replaces what there was.
    void AddRange(const Dictionary& values) {
        Clear();
        for (const auto& [key, value] : values) {
            _Keys.push_back(key);
            _Values.push_back(value);
        }
    }
    /// Throws for a key that is there twice or has no value.
    Dictionary GetDictionary() const {
        Dictionary dictionary;
        for (const auto& [key, value] : *this)
            if (!dictionary.TryAdd(key, value))
                throw base::ArgumentError(base::ToVariant(key).Print() + " is contains!");
        return dictionary;
    }

    /// Walks the pairs in order, also those that are added meanwhile.
    class Iterator {
    public:
        Iterator(const SerializableDictionary* owner, std::size_t index) : owner_(owner), index_(index) {}
        std::pair<const TKey&, const TValue&> operator*() const {
            return {owner_->_Keys[index_], base::At(owner_->_Values, index_)};
        }
        Iterator& operator++() {
            ++index_;
            return *this;
        }
        bool operator!=(const Iterator&) const { return index_ < owner_->_Keys.size(); }

    private:
        const SerializableDictionary* owner_;
        std::size_t index_;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, _Keys.size()}; }

    template<class V>
    void Fields(V& v) {
        v("_Keys", _Keys);
        v("_Values", _Values);
    }

private:
    std::size_t IndexOf(const TKey& key) const {
        return static_cast<std::size_t>(std::find(_Keys.begin(), _Keys.end(), key) - _Keys.begin());
    }

    std::vector<TKey> _Keys;
    std::vector<TValue> _Values;
};

using SerializableDictionaryInt = SerializableDictionary<int, int>;
using SerializableDictionaryIntFloat = SerializableDictionary<int, float>;
using SerializableDictionaryIntString = SerializableDictionary<int, std::string>;
using SerializableDictionaryString = SerializableDictionary<std::string, std::string>;
using SerializableDictionaryStringInt = SerializableDictionary<std::string, int>;
