#pragma once

#include "base/Variant.h"

#include <string>
#include <string_view>

/// The data files of the configuration: each holds one stored object. Failures are logged.
class ConfigSerializer {
public:
    /// None for what can't be read, and without a word where there is no data at all. An empty file is a damaged one.
    static base::Variant DeserializeObject(std::string_view data);
    static base::Variant DeserializeConfig(const std::string& path);
    /// The content of a table's data file, from its members in the form of asset files (engine/assets/Json.h). A
    /// mistake is a FormatError that names table and member.
    static std::string PackTable(const base::ClassInfo& table, std::string_view json);
    /// For the tools that make the files. A file that can't be written stays as it was.
    static void SerializeConfig(const std::string& itemkey, const base::Variant& item);
};
