#pragma once

#include "base/ClassRegistry.h"

#include <functional>
#include <nlohmann/json.hpp>
#include <string>

namespace engine {

class Object;

using Json = nlohmann::ordered_json;

/// Parses a text of an asset file; FormatError for bad or all too deeply nested ones.
Json ParseJson(std::string_view text);

/// Described members in asset files: an object with their names; vectors, rotations and colours are arrays of numbers,
/// enumerators names or numbers, and an engine object is a name that `resolve` knows. Members that are left out keep
/// the value that their class gives them.
struct JsonReader {
    /// Throws when there is no such object of the class.
    std::function<Object*(const std::string& name, const base::ClassInfo* type)> resolve;
    /// Whether a member that the class does not have is an error, else it is passed over.
    bool isStrict = true;

    void ReadFields(const std::vector<base::FieldInfo>& fields, void* object, const Json& json) const;
    void Read(const base::TypeInfo& type, void* member, const Json& json) const;
};

struct JsonWriter {
    std::function<std::string(const Object& object)> nameOf;

    Json WriteFields(const std::vector<base::FieldInfo>& fields, const void* object) const;
    Json Write(const base::TypeInfo& type, const void* member) const;
};

} // namespace engine
