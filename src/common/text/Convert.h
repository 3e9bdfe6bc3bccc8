#pragma once

#include "base/ClassRegistry.h"

#include <string>
#include <string_view>

namespace Utility {

/// The value that stands for a missing cell of a table, where none at all means something else.
struct DBNull {
    static base::Variant Value();
    static bool Is(const base::Variant& value);
};

/// Loose values to what the game needs: cells of tables, arguments of events. What doesn't convert gives 0, mostly with
/// a line in the log; only the texts of colours and vectors are strict.
class Convert {
public:
    static int ToInt(std::string_view str);
    static float ToFloat(std::string_view str);
    static std::uint64_t ToUlong(std::string_view str);

    static bool IsEnumDefined(const base::EnumInfo& etype, std::string_view index);
    static bool IsEnumDefined(const base::EnumInfo& etype, std::int64_t index);
    /// -1 for a name that is none.
    static bool TryGetIndexByEnum(const base::EnumInfo& etype, std::string_view name, int& ret);
    static bool TryGetEnumByIndex(const base::EnumInfo& etype, int index, std::string& ret);

    // From texts like "RGBA(1, 0.5, 0, 1)" and "(1,2,3)". FormatError for a piece that is no number or is missing.
    static base::Color GetColor(const base::Variant& obj);
    static base::Vec2 GetVector2(const base::Variant& obj);
    static base::Vec3 GetVector3(const base::Variant& obj);
    static base::Vec4 GetVector4(const base::Variant& obj);

    /// A float, an object by pointer, or the value itself as a Variant.
    template<class T>
    static T Get(const base::Variant& obj) {
        if constexpr (std::is_same_v<T, float>) {
            return GetSingle(obj);
        } else if constexpr (std::is_same_v<T, base::Variant>) {
            return IsKnown(obj, "Object") ? obj : base::Variant();
        } else {
            static_assert(std::is_pointer_v<T>);
            if (!IsKnown(obj, "Object")) return nullptr;
            T object = obj.As<std::remove_pointer_t<T>>();
            if (!object) LogNoObject(obj);
            return object;
        }
    }

private:
    static float GetSingle(const base::Variant& obj);
    static bool IsKnown(const base::Variant& obj, const char* target);
    static void LogNoObject(const base::Variant& obj);
};

} // namespace Utility
