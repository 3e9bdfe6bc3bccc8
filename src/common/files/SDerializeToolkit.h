#pragma once

#include "base/Variant.h"

#include <string>
#include <string_view>

namespace GameFormatters {

/// Stored object graphs in files and in Base64 texts. What can't be stored or read is an exception.
class SDerializeToolkit {
public:
    static void SerializeToFile(const std::string& fileName, const base::Variant& obj);
    static base::Variant DeserializeToObject(const std::string& fileName);
    static void SerializeToStringFile(const std::string& fileName, const base::Variant& obj);
    static std::string SerializeToString(const base::Variant& obj);
    static base::Variant DeserializeStringToObject(std::string_view filedata);
    static std::string BytesToString(std::string_view obj);
    static std::string StringToBytes(std::string_view filedata);
};

} // namespace GameFormatters
