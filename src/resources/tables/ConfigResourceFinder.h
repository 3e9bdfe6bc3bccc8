#pragma once

#include "base/ClassRegistry.h"

#include <vector>

// Marks of the members that name resources by id: v("materialID", materialID, ResourceMark).
/// A number, or an object or a list of objects with such members of their own.
inline const base::FieldMark ResourceMark{"ResourceMark"};
/// A list of numbers.
inline const base::FieldMark ResourceArrayMark{"ResourceArrayMark"};

/// Collects the resources that rows of the configuration name, so that they can be loaded ahead.
class ConfigResourceFinder {
public:
    /// With repeats and zeros.
    static std::vector<int> GetResID(const base::ObjectRef& data);
    /// The last ones first.
    static std::vector<int> RemoveRepeatAndZero(const std::vector<int>& id);
    static void RemoveZero(std::vector<int>& id) { std::erase(id, 0); }
};
