#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace base {

/// Names and values of an enumeration whose names are data. Declare such an enumeration from one list:
///
///     #define STAGES(X) X(STAGE_LOGO, 1) X(STAGE_LOGIN, 2)
///     BASE_ENUM(StageType, int, STAGES)
///
/// which declares `enum class StageType : int { STAGE_LOGO = 1, … }` and lets EnumOf<StageType>() answer its names.
/// The list may give each name further columns for its owner.
class EnumInfo {
public:
    struct Entry {
        std::string_view name;
        std::int64_t value;
    };
    constexpr EnumInfo(std::string_view name, std::span<const Entry> entries) : name_(name), entries_(entries) {}

    std::string_view Name() const { return name_; }
    std::span<const Entry> Entries() const { return entries_; }
    /// Empty for a value without a name; of several names the first.
    std::string_view NameOf(std::int64_t value) const;
    std::optional<std::int64_t> ValueOf(std::string_view name, bool ignoreCase = false) const;
    /// A trimmed name, or a decimal number, also one that no name has.
    std::optional<std::int64_t> Parse(std::string_view text, bool ignoreCase = false) const;
    /// The name, or the number where there is none.
    std::string Print(std::int64_t value) const;

private:
    std::string_view name_;
    std::span<const Entry> entries_;
};

/// Found by argument-dependent look-up: BASE_ENUM declares it beside the enumeration.
template<class E>
const EnumInfo& EnumOf() {
    return DescribeEnum(static_cast<E*>(nullptr));
}
template<class E>
concept NamedEnum = requires {
    DescribeEnum(static_cast<E*>(nullptr));
};

#define BASE_ENUM_MEMBER(name, value, ...) name = value,
#define BASE_ENUM_ENTRY(name, value, ...) {#name, static_cast<std::int64_t>(value)},
#define BASE_ENUM_BODY(Type, LIST)                                                                                     \
    inline const ::base::EnumInfo& DescribeEnum(const Type*) {                                                         \
        static constexpr ::base::EnumInfo::Entry entries[] = {LIST(BASE_ENUM_ENTRY)};                                  \
        static constexpr ::base::EnumInfo info(#Type, entries);                                                        \
        return info;                                                                                                   \
    }
/// For a scoped enumeration.
#define BASE_ENUM(Type, Width, LIST)                                                                                   \
    enum class Type : Width { LIST(BASE_ENUM_MEMBER) };                                                                \
    BASE_ENUM_BODY(Type, LIST)
/// For one whose names stand in the enclosing namespace.
#define BASE_PLAIN_ENUM(Type, Width, LIST)                                                                             \
    enum Type : Width { LIST(BASE_ENUM_MEMBER) };                                                                      \
    BASE_ENUM_BODY(Type, LIST)

} // namespace base
