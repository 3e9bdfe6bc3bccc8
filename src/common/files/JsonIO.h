#pragma once

#include "base/ClassRegistry.h"

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>

namespace Utility {

/// Described classes, lists and maps as JSON files.
class JsonIO {
public:
    /// With `inToHex` the file is plain ASCII. An empty pointer or optional only logs a warning.
    template<class T>
    static void SaveJson(const T& obj, const std::string& path, bool inToHex) {
        if constexpr (requires { *obj; }) {
            if (!obj) return LogNull();
            Save(base::TypeOf<std::decay_t<decltype(*obj)>>(), &*obj, path, inToHex);
        } else {
            Save(base::TypeOf<T>(), &obj, path, inToHex);
        }
    }
    /// Nothing for a missing or empty file and for "{}". FormatError for what is no JSON or does not fit; members that
    /// the class lacks are passed over.
    template<class T>
    static std::optional<T> ReadJson(const std::string& path) {
        return ToObject<T>(ReadText(path));
    }
    template<class T>
    static std::optional<T> ToObject(std::string_view jsonStr) {
        if (jsonStr.empty() || jsonStr == "{}") return {};
        std::optional<T> obj(std::in_place);
        Read(base::TypeOf<T>(), &*obj, jsonStr);
        return obj;
    }
    static nlohmann::ordered_json ReadJson(const std::string& path);

private:
    static void LogNull();
    static void Save(const base::TypeInfo& type, const void* obj, const std::string& path, bool inToHex);
    static std::string ReadText(const std::string& path);
    static void Read(const base::TypeInfo& type, void* obj, std::string_view text);
};

} // namespace Utility
