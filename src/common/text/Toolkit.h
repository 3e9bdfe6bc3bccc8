#pragma once

#include "common/text/Convert.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

/// Items that FindListData groups by one object.
class IListFindCondition {
public:
    virtual ~IListFindCondition() = default;
    virtual base::ObjectRef GetCondition() const = 0;
};

namespace Assets::Scripts::Utility {

#define OBJECT_TYPES(X)                                                                                                \
    X(Empty, 0)                                                                                                        \
    X(Object, 1)                                                                                                       \
    X(DBNull, 2)                                                                                                       \
    X(Boolean, 3)                                                                                                      \
    X(Char, 4)                                                                                                         \
    X(SByte, 5)                                                                                                        \
    X(Byte, 6)                                                                                                         \
    X(Int16, 7)                                                                                                        \
    X(UInt16, 8)                                                                                                       \
    X(Int32, 9)                                                                                                        \
    X(UInt32, 10)                                                                                                      \
    X(Int64, 11)                                                                                                       \
    X(UInt64, 12)                                                                                                      \
    X(Single, 13)                                                                                                      \
    X(Double, 14)                                                                                                      \
    X(Decimal, 15)                                                                                                     \
    X(DateTime, 16)                                                                                                    \
    X(String, 18)                                                                                                      \
    X(Vector2, 19)                                                                                                     \
    X(Vector3, 20)                                                                                                     \
    X(Vector4, 21)                                                                                                     \
    X(Color, 22)                                                                                                       \
    X(SceneNode, 23)                                                                                                   \
    X(VexaEngine_Object, 24)
BASE_ENUM(OBJECT_TYPE, std::int32_t, OBJECT_TYPES)

/// Small tools: searches in lists, parts of paths, stopwatches, kinds of values and of asset files.
class Toolkit {
public:
    /// The items with the very same condition object as another.
    template<class T>
    static std::vector<T> FindListData(const std::vector<T>& mDatas, const T& other) {
        const base::ObjectRef condition = base::Deref(other).GetCondition();
        return FindListDataEX(mDatas, [&](const T& item) { return base::Deref(item).GetCondition() == condition; });
    }
    template<class T, class F>
    static std::vector<T> FindListDataEX(const std::vector<T>& mDatas, F&& match) {
        std::vector<T> found;
        std::copy_if(mDatas.begin(), mDatas.end(), std::back_inserter(found), match);
        return found;
    }
    /// The value that matches under the largest key, or a default one. Missing table cells don't count.
    template<class TKey, class TValue, class F>
    static TValue Find(const std::map<TKey, TValue>& mDatas, F&& match) {
        const auto found = std::find_if(mDatas.rbegin(), mDatas.rend(), [&](const auto& entry) {
            return IsPresent(entry.second) && match(entry.second);
        });
        return found == mDatas.rend() ? TValue() : found->second;
    }
    /// All that match, from the largest key down; no list without any.
    template<class TKey, class TValue, class F>
    static std::optional<std::vector<TValue>> FindAll(const std::map<TKey, TValue>& mDatas, F&& match) {
        std::vector<TValue> found;
        for (auto entry = mDatas.rbegin(); entry != mDatas.rend(); ++entry)
            if (IsPresent(entry->second) && match(entry->second)) found.push_back(entry->second);
        if (found.empty()) return {};
        return found;
    }

    // Parts of paths, which "/" separates.
    static std::string GetExtension(const std::string& path); // with its dot
    static std::string GetFileName(const std::string& path) { return RemovePath(path); }
    static std::string GetFileNameWithoutExtension(const std::string& path);
    static std::string GetDirectoryName(const std::string& path);
    static std::string GetDirectoryNameEx(const std::string& path) { return GetDirectoryName(path) + "/"; }
    static std::string GetFullPath(const std::string& path);
    static std::string GetPathRoot(const std::string& path) { return IsPathRooted(path) ? "/" : ""; }
    static bool HasExtension(const std::string& path) { return !GetExtension(path).empty(); }
    static bool IsPathRooted(const std::string& path) { return path.starts_with('/'); }
    static std::string GetRandomFileName();
    /// Makes the file.
    static std::string GetTempFileName();
    /// "null" when there is none.
    static std::string GetTempPath();
    /// Up to the last dot, in a folder's name too.
    static std::string RemoveExtensionName(const std::string& str) { return str.substr(0, str.rfind('.')); }
    static std::string RemovePath(const std::string& str) { return str.substr(str.rfind('/') + 1); }

    /// In steps of 100 nanoseconds. Stopwatches go by the device's local time, so setting that moves them.
    using Duration = std::int64_t;
    static Duration Start_Stopwatch();
    static Duration Stop_Stopwatch(Duration span);
    static void Start_SimpleStopwatch(const std::string& key);
    /// Since the start under that key, which stays; 0 without one.
    static Duration Stop_SimpleStopwatch(const std::string& key);

    static OBJECT_TYPE OBJ_TYPE_OF(const base::Variant& obj);
    /// The type as OBJ_TYPE_OF has it, but `Empty` for objects of no engine class.
    static OBJECT_TYPE GetObjectType(const base::Variant& obj);
    static OBJECT_TYPE GetObjectTypeByName(std::string_view obj);
    /// The engine class of the asset in a file, by its extension.
    static const base::ClassInfo* GetAssetTypeByPath(const std::string& path);

private:
    template<class T>
    static bool IsPresent(const T& value) {
        if constexpr (std::is_same_v<T, base::Variant>) return !::Utility::DBNull::Is(value);
        return true;
    }
};

} // namespace Assets::Scripts::Utility
