#pragma once

#include "base/Variant.h"

#include <string>
#include <string_view>

namespace Com::Res {

/// Object graphs as files.
class ObjectSerializer {
public:
    /// Nothing is written for none, or for an object that can't be stored.
    static void SerializeObject(const std::string& path, const base::Variant& item);
    /// None, with a warning that names the file, for bytes that can't be read.
    static base::Variant Deserialize(std::string_view fileName, std::string_view bytes);
};

} // namespace Com::Res
