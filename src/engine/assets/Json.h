#pragma once

#include "base/ClassRegistry.h"

#include <functional>
#include <nlohmann/json.hpp>
#include <string>

namespace engine {

class Object;

using Json = nlohmann::ordered_json;

/// Parses a text of an asset file, which may have comments; FormatError for bad or all too deeply nested ones.
Json ParseJson(std::string_view text);

/// Described members in asset files: an object with their names. Members that are left out keep the value that their
/// class gives them.
///
///     [1, 2, 3]                     a vector, rotation or colour; or all members of a small record, in their order
///     "Idle"                        an enumerator, which may also be a number
///     "#attack"                     for a 32-bit integer or key: the StringHash of the text
///     {"class": "SkillRushData"}    an object of a class derived from the member's
///     "Icons/Hero"                  an engine object, by a name that `resolve` knows
///     {"length": 2}                 an asset that nobody else refers to, in place; it may have a "name"
struct JsonReader {
    /// Throws when there is no such object of the class.
    std::function<Object*(const std::string& name, const base::ClassInfo* type)> resolve;
    /// A new asset of the class, for one that stands in place. Without this there can be none.
    std::function<Object*(const base::ClassInfo& type)> make;
    /// Whether a member that the class does not have, or the name of an unknown class, is an error.
    bool isStrict = true;

    void ReadFields(const std::vector<base::FieldInfo>& fields, void* object, const Json& json) const;
    void Read(const base::TypeInfo& type, void* member, const Json& json) const;

private:
    void ReadPlain(const base::TypeInfo& type, void* member, const Json& json) const;
    void ReadInOrder(const std::vector<base::FieldInfo>& fields, void* object, const Json& json) const;
    void ReadObject(const base::TypeInfo& type, void* member, const Json& json) const;
    void ReadChoice(const base::TypeInfo& type, void* member, const Json& json) const;
};

struct JsonWriter {
    std::function<std::string(const Object& object)> nameOf;

    Json WriteFields(const std::vector<base::FieldInfo>& fields, const void* object) const;
    Json Write(const base::TypeInfo& type, const void* member) const;
};

} // namespace engine
