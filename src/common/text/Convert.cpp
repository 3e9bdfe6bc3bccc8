/*
 * Turns loose values, meaning texts, table cells and event arguments, into numbers, enum entries,
 * colours and vectors. The vector and colour getters handle a missing cell first and then pass the
 * printed value through one shared number reader, which throws on bad text. The scalar getters log
 * the trouble and give 0 instead. Everything about missing cells rests on the address of one
 * static object.
 */
#include "common/text/Convert.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "logic/support/Debug.h"

namespace Utility {

using base::Variant;
using ClientLogic::Debug;

namespace {

// Only its address counts: a value is the missing cell when it refers to this very object, so
// there must be just one.
DBNull theNull;

/// The numbers between the commas of a text without its brackets.
template<std::size_t N>
std::array<float, N> ReadNumbers(const Variant& value, std::string_view name = {}) {
    // "RGBA(1, 0.5, 0, 1)" loses its name here and its brackets below, which leaves four pieces
    // for N = 4.
    const std::string text = base::Replace(value.Print(), name, "");
    std::string plain;
    std::copy_if(text.begin(), text.end(), std::back_inserter(plain), [](char c) { return c != '(' && c != ')'; });
    const auto pieces = base::SplitAny(plain, ",", true);
    std::array<float, N> numbers;
    // Only the first N pieces are read, so "(1,2,3)" asked for two numbers gives 1 and 2. Too few
    // pieces end in the same error as a piece that is no number.
    for (std::size_t i = 0; i < N; ++i) {
        const auto number = i < pieces.size() ? base::ParseFloat(pieces[i]) : std::nullopt;
        if (!number) throw base::FormatError("'" + text + "' does not hold " + std::to_string(N) + " numbers");
        numbers[i] = *number;
    }
    return numbers;
}

} // namespace

Variant DBNull::Value() { return base::ObjectRef(&theNull, nullptr, {}, nullptr); }
bool DBNull::Is(const Variant& value) {
    return value.GetKind() == Variant::Kind::Object && value.ToObject().Get() == &theNull;
}

int Convert::ToInt(std::string_view str) { return base::ParseInt32(str).value_or(0); }

float Convert::ToFloat(std::string_view str) {
    // This word counts as a plain zero, so it brings no warning.
    if (str == "FALSE") return 0;
    const auto number = base::ParseFloat(str);
    if (!number) Debug::LogWarning(str, "Can't Convert to float!");
    return number.value_or(0.0f);
}

std::uint64_t Convert::ToUlong(std::string_view str) {
    const auto number = base::ParseUInt64(str);
    if (!number) Debug::LogWarning(str, "Can't Convert to int!");
    return number.value_or(0);
}

bool Convert::IsEnumDefined(const base::EnumInfo& etype, std::string_view index) {
    return etype.ValueOf(index).has_value();
}
bool Convert::IsEnumDefined(const base::EnumInfo& etype, std::int64_t index) { return !etype.NameOf(index).empty(); }

bool Convert::TryGetIndexByEnum(const base::EnumInfo& etype, std::string_view name, int& ret) {
    const auto value = etype.ValueOf(name);
    // An entry may itself have the value -1, so only the returned bool tells whether the name was
    // found.
    ret = static_cast<int>(value.value_or(-1));
    return value.has_value();
}

bool Convert::TryGetEnumByIndex(const base::EnumInfo& etype, int index, std::string& ret) {
    ret = etype.NameOf(index);
    return !ret.empty();
}

base::Color Convert::GetColor(const Variant& obj) {
    // A missing cell gives opaque white, where the vectors give their default value.
    if (DBNull::Is(obj)) return {1, 1, 1, 1};
    const auto [r, g, b, a] = ReadNumbers<4>(obj, "RGBA");
    return {r, g, b, a};
}

base::Vec2 Convert::GetVector2(const Variant& obj) {
    if (DBNull::Is(obj)) return {};
    const auto [x, y] = ReadNumbers<2>(obj);
    return {x, y};
}

base::Vec3 Convert::GetVector3(const Variant& obj) {
    if (obj.IsNone() || DBNull::Is(obj)) return {};
    // A vector is taken as it is; going through its printed text would depend on how it is
    // printed.
    if (obj.GetKind() == Variant::Kind::Vector) return obj.ToVector();
    const auto [x, y, z] = ReadNumbers<3>(obj);
    return {x, y, z};
}

base::Vec4 Convert::GetVector4(const Variant& obj) {
    if (DBNull::Is(obj)) return {};
    const auto [x, y, z, w] = ReadNumbers<4>(obj);
    return {x, y, z, w};
}

bool Convert::IsKnown(const Variant& obj, const char* target) {
    // A missing cell is normal and stays silent, while no value at all is logged as an error. Both
    // make the caller use its fallback.
    if (DBNull::Is(obj)) return false;
    if (obj.IsNone()) Debug::LogError("Try convert unknow type ! Empty => ", target);
    return !obj.IsNone();
}

float Convert::GetSingle(const Variant& obj) {
    if (!IsKnown(obj, "Single")) return 0;
    // The error thrown for a text that is no number is caught right here, so callers get 0 and a
    // line in the log.
    try {
        if (!obj.IsText()) return obj.ToFloat();
        if (const auto number = base::ParseFloat(obj.ToText())) return *number;
        throw base::FormatError("'" + obj.ToText() + "' is no number");
    } catch (const base::Error& error) {
        Debug::LogException(error);
        return 0;
    }
}

void Convert::LogNoObject(const Variant& obj) {
    Debug::LogException(base::InvalidCast("'" + obj.Print() + "' is no object of the class"));
}

} // namespace Utility
