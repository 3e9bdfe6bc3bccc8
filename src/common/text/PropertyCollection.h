/*
 * Stores values by name in one map for each kind, so the same name can hold an int and a vector at
 * once. Setters overwrite what was there, and getters give the caller's default when the name is
 * absent from the map of that kind. The lookup is shared by all kinds.
 */
#pragma once

#include "base/ClassRegistry.h"

#include <string>
#include <unordered_map>

/// Named values that an object carries without a field for each. Every kind of value has names of its own.
class PropertyCollection {
public:
    void SetInt(const std::string& name, std::int32_t value) { intValue[name] = value; }
    void SetUint(const std::string& name, std::uint32_t value) { uintValue[name] = value; }
    void SetUshort(const std::string& name, std::uint16_t value) { ushortValues[name] = value; }
    void SetVector3(const std::string& name, base::Vec3 value) { vecValues[name] = value; }
    void SetProperty(const std::string& name, base::ObjectRef obj) { objectValues[name] = std::move(obj); }

    std::int32_t GetInt(const std::string& name, std::int32_t defaultValue) const {
        return Get(intValue, name, defaultValue);
    }
    std::uint32_t GetUint(const std::string& name, std::uint32_t defaultValue) const {
        return Get(uintValue, name, defaultValue);
    }
    std::uint16_t GetUshort(const std::string& name, std::uint16_t defaultValue) const {
        return Get(ushortValues, name, defaultValue);
    }
    base::Vec3 GetVector3(const std::string& name, base::Vec3 defaultValue) const {
        return Get(vecValues, name, defaultValue);
    }
    /// Null without an object; InvalidCast for one of another class.
    template<class T>
    T* GetProperty(const std::string& name) const {
        // An absent name yields an empty reference, which turns into a null pointer.
        return base::FromVariant<T*>(Get(objectValues, name, {}));
    }

    // Assigning a fresh collection empties all five maps at once, so a map added later is covered
    // too.
    void ClearProperty() { *this = {}; }

private:
    template<class V>
    using Values = std::unordered_map<std::string, V>;

    template<class V>
    static V Get(const Values<V>& values, const std::string& name, const V& defaultValue) {
        // A lookup with find adds no entry for an unknown name. A stored 0 is returned as 0 and
        // not replaced by the default.
        const auto found = values.find(name);
        return found == values.end() ? defaultValue : found->second;
    }

    Values<std::uint32_t> uintValue;
    Values<std::int32_t> intValue;
    Values<std::uint16_t> ushortValues;
    Values<base::Vec3> vecValues;
    Values<base::ObjectRef> objectValues;
};
