#pragma once

#include "base/Math.h"
#include "base/Tracked.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace base {

class ClassInfo;

/// An object of a registered class, held weakly (one life of it) or with shared ownership. Scripts, events and object
/// graphs pass objects around in this form.
class ObjectRef {
public:
    ObjectRef() = default;
    /// The object's registered class; its dynamic one where it is polymorphic. A tracked object is held weakly, any
    /// other plainly: then the reference is good for the present call only.
    template<class T>
    explicit ObjectRef(T* object);
    template<class T>
    explicit ObjectRef(const Ref<T>& object) : ObjectRef(object.Get()) {}
    template<class T>
    explicit ObjectRef(std::shared_ptr<T> object);
    ObjectRef(void* object, const ClassInfo* type, base::Life life, std::shared_ptr<void> owner)
        : object_(object), type_(type), life_(life), owner_(std::move(owner)) {}

    /// The object as T, or null: gone, or of a class that is no T.
    template<class T>
    T* As() const;
    /// With shared ownership, where the reference has it.
    template<class T>
    std::shared_ptr<T> AsShared() const;

    void* Get() const { return life_ == base::Life() || life_.IsCurrent() ? object_ : nullptr; }
    const ClassInfo* Type() const { return type_; }
    const std::shared_ptr<void>& Owner() const { return owner_; }
    const base::Life& Life() const { return life_; }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const ObjectRef& a, const ObjectRef& b) { return a.Get() == b.Get(); }

private:
    void* object_ = nullptr;
    const ClassInfo* type_ = nullptr;
    base::Life life_;
    std::shared_ptr<void> owner_;
};

class Variant;
using VariantList = std::vector<Variant>;

/// One value of any kind that crosses a border where types are not known: event arguments, table cells, script values,
/// formatted texts. Reading it as another kind converts where nothing is lost in kind (numbers to numbers), else
/// throws.
class Variant {
public:
    enum class Kind : std::uint8_t {
        None,
        Bool,
        Int8,
        UInt8,
        Int16,
        UInt16,
        Int32,
        UInt32,
        Int64,
        UInt64,
        Float,
        Double,
        Text,
        Vector,
        List,
        Object
    };

    Variant() = default;
    Variant(std::nullptr_t) {}
    template<std::same_as<bool> B> // or else every pointer would do
    Variant(B value) : value_(value) {}
    Variant(std::int8_t value) : value_(value) {}
    Variant(std::uint8_t value) : value_(value) {}
    Variant(std::int16_t value) : value_(value) {}
    Variant(std::uint16_t value) : value_(value) {}
    Variant(std::int32_t value) : value_(value) {}
    Variant(std::uint32_t value) : value_(value) {}
    Variant(std::int64_t value) : value_(value) {}
    Variant(std::uint64_t value) : value_(value) {}
    Variant(long long value) : value_(static_cast<std::int64_t>(value)) {}
    Variant(unsigned long long value) : value_(static_cast<std::uint64_t>(value)) {}
    Variant(float value) : value_(value) {}
    Variant(double value) : value_(value) {}
    Variant(std::string value) : value_(std::move(value)) {}
    Variant(std::string_view value) : value_(std::string(value)) {}
    Variant(const char* value) {
        if (value) value_ = std::string(value);
    }
    Variant(Vec3 value) : value_(value) {}
    Variant(VariantList list) : value_(std::make_shared<VariantList>(std::move(list))) {}
    Variant(ObjectRef object) : value_(std::move(object)) {}
    template<class E, class = std::enable_if_t<std::is_enum_v<E>>, class = void>
    Variant(E value) : Variant(static_cast<std::underlying_type_t<E>>(value)) {}

    Kind GetKind() const { return static_cast<Kind>(value_.index()); }
    bool IsNone() const { return GetKind() == Kind::None; }
    bool IsNumber() const { return GetKind() >= Kind::Int8 && GetKind() <= Kind::Double; }
    bool IsInteger() const { return GetKind() >= Kind::Int8 && GetKind() <= Kind::UInt64; }
    bool IsText() const { return GetKind() == Kind::Text; }

    // Numbers and bools convert to each other; integers keep their low bits. Texts don't convert. InvalidCast
    // otherwise.
    bool ToBool() const;
    std::int32_t ToInt32() const { return static_cast<std::int32_t>(ToInt64()); }
    std::uint32_t ToUInt32() const { return static_cast<std::uint32_t>(ToInt64()); }
    std::int64_t ToInt64() const;
    std::uint64_t ToUInt64() const;
    float ToFloat() const { return static_cast<float>(ToDouble()); }
    double ToDouble() const;
    const std::string& ToText() const&;
    std::string ToText() && { return std::as_const(*this).ToText(); }
    Vec3 ToVector() const;
    /// Shared by all copies of this value.
    VariantList& ToList() const&;
    VariantList ToList() && { return std::as_const(*this).ToList(); }
    const ObjectRef& ToObject() const&;
    ObjectRef ToObject() && { return std::as_const(*this).ToObject(); }
    template<class T>
    T* As() const {
        return GetKind() == Kind::Object ? ToObject().template As<T>() : nullptr;
    }

    /// How the system prints the value: "True", "1.5", "(1.0, 2.0, 3.0)", "" for none. An object answers with its
    /// registered operation "ToString", else with the name of its class.
    std::string Print() const;
    /// The same with all digits of a fraction, so that a file gives back the number that was stored.
    std::string PrintExactly() const;
    /// Same kind and same value.
    friend bool operator==(const Variant& a, const Variant& b);

private:
    std::variant<std::monostate, bool, std::int8_t, std::uint8_t, std::int16_t, std::uint16_t, std::int32_t,
                 std::uint32_t, std::int64_t, std::uint64_t, float, double, std::string, Vec3,
                 std::shared_ptr<VariantList>, ObjectRef>
        value_;
};

} // namespace base

#include "base/ClassRegistry.h" // the templates of ObjectRef need it
