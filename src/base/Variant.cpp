/*
 * Converts, prints and compares the value that a `Variant` holds. Numbers and bools are read
 * through one visitor, `NumberAs`, while texts, vectors, lists and objects are given out only
 * under their own kind; a wrong kind ends in `InvalidCast`. Printing calls itself for the elements
 * of a list and for what an object's "ToString" returns.
 */
#include "base/Variant.h"

#include "base/Numbers.h"

namespace base {

namespace {
[[noreturn]] void ThrowKind(const char* wanted) { throw InvalidCast(std::string("the value is no ") + wanted); }

template<class T>
T NumberAs(const auto& value, const char* wanted) {
    return std::visit(
        [wanted](const auto& v) -> T {
            using V = std::decay_t<decltype(v)>;
            if constexpr (std::is_floating_point_v<V> && std::is_same_v<T, std::uint64_t>) {
                // A negative value passes through the signed type and wraps: -1.0 becomes
                // 18446744073709551615.
                return v < 0 ? static_cast<T>(ToInt64(v)) : ToUInt64(v);
            } else if constexpr (std::is_floating_point_v<V> && std::is_integral_v<T>) {
                return ToInt64(v);
            } else if constexpr (std::is_arithmetic_v<V>) {
                return static_cast<T>(v);
            } else {
                ThrowKind(wanted);
            }
        },
        value);
}

/// Scripts know only doubles, so a whole one is mostly an id or an amount, and keeps all its digits.
std::string PrintNumber(double value) {
    // The bound keeps the value within 64 signed bits before it is converted: 5.0 prints as "5",
    // while 1.5, 1e20, infinity and NaN go to NumberText.
    return std::abs(value) < 0x1p63 && value == std::trunc(value) ? std::to_string(ToInt64(value)) : NumberText(value);
}

std::string PrintObject(const ObjectRef& object) {
    // A weakly held object that is gone prints as empty text, not as its class name, though the
    // reference still knows the type.
    if (!object || !object.Type()) return {};
    const auto text = object.Type()->Invoke(object.Get(), "ToString", {});
    return text ? text->Print() : object.Type()->FullName();
}
} // namespace

bool Variant::ToBool() const {
    if (const bool* value = std::get_if<bool>(&value_)) return *value;
    // Compared as a double, so 0.5 is true; converting to an integer first would make it false.
    return NumberAs<double>(value_, "bool") != 0;
}
std::int64_t Variant::ToInt64() const { return NumberAs<std::int64_t>(value_, "number"); }
std::uint64_t Variant::ToUInt64() const { return NumberAs<std::uint64_t>(value_, "number"); }
double Variant::ToDouble() const { return NumberAs<double>(value_, "number"); }

const std::string& Variant::ToText() const& {
    if (const auto* text = std::get_if<std::string>(&value_)) return *text;
    ThrowKind("text");
}
Vec3 Variant::ToVector() const {
    if (const auto* vector = std::get_if<Vec3>(&value_)) return *vector;
    ThrowKind("vector");
}
VariantList& Variant::ToList() const& {
    if (const auto* list = std::get_if<std::shared_ptr<VariantList>>(&value_)) return **list;
    ThrowKind("list");
}
const ObjectRef& Variant::ToObject() const& {
    // Only the kind is checked: the reference given out may already be null.
    if (const auto* object = std::get_if<ObjectRef>(&value_)) return *object;
    ThrowKind("object");
}

std::string Variant::Print() const {
    return std::visit(
        [](const auto& v) -> std::string {
            using V = std::decay_t<decltype(v)>;
            if constexpr (std::is_same_v<V, std::monostate>)
                return {};
            else if constexpr (std::is_same_v<V, bool>)
                return v ? "True" : "False";
            else if constexpr (std::is_same_v<V, float>)
                return NumberText(v);
            else if constexpr (std::is_same_v<V, double>)
                return PrintNumber(AsMeant(v));
            else if constexpr (std::is_integral_v<V>)
                return std::to_string(v);
            else if constexpr (std::is_same_v<V, std::string>)
                return v;
            else if constexpr (std::is_same_v<V, Vec3>)
                return v.ToString();
            else if constexpr (std::is_same_v<V, ObjectRef>)
                return PrintObject(v);
            else {
                std::string text;
                // The comma goes before each element but the first, which is known by its address:
                // 1, none and "a" give "1,,a". Inner lists get no brackets.
                for (const Variant& element : *v) text += (&element == v->data() ? "" : ",") + element.Print();
                return text;
            }
        },
        value_);
}

std::string Variant::PrintExactly() const {
    const double* number = std::get_if<double>(&value_);
    return number ? PrintNumber(*number) : Print();
}

bool operator==(const Variant& a, const Variant& b) {
    // Lists are held by pointer, so the comparison below would only ask whether both are the same
    // list; this one goes through the elements, nested lists included. An Int32 1 and a Double 1.0
    // are unequal, since their kinds differ.
    if (a.GetKind() == Variant::Kind::List && b.GetKind() == Variant::Kind::List) return a.ToList() == b.ToList();
    return a.value_ == b.value_;
}

} // namespace base
