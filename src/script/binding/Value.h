#pragma once

#include "base/Delegate.h"
#include "base/OrderedMap.h"
#include "script/binding/Reference.h"

#include <functional>
#include <map>
#include <optional>

namespace ClientLogic {
class PacketStream;
}

namespace script {

// Value<T> says how T crosses: `parameter` is what a script must give, `Read` takes a value that fits it, `Push` gives
// one to the script. Types that are none of those below are objects; a type of another kind gets its own specialisation
// beside its class.

/// A stream only points at its bytes, so a copy would outlive them: it reaches a script as a Lent or not at all.
template<class T>
inline constexpr bool mustBeLent =
    std::is_same_v<std::remove_cv_t<std::remove_pointer_t<T>>, ClientLogic::PacketStream>;

namespace detail {

template<class T>
constexpr Kind NumberKind() {
    if constexpr (std::is_enum_v<T>)
        return NumberKind<std::underlying_type_t<T>>();
    else if constexpr (std::is_same_v<T, bool>)
        return Kind::Bool;
    else if constexpr (std::is_integral_v<T> && sizeof(T) == 8)
        return std::is_signed_v<T> ? Kind::Int64 : Kind::UInt64;
    else
        return Kind::Number;
}

template<class T>
concept Weak = requires(const T& object) {
    object.Life();
};

/// An object that knows its owners is shared with the script; any other is held weakly or plainly.
template<class T>
base::ObjectRef Hold(T* object) {
    if constexpr (requires { object->weak_from_this(); }) {
        if (auto owner = object->weak_from_this().lock())
            return base::ObjectRef(std::shared_ptr<T>(std::move(owner), object));
    }
    return base::ObjectRef(object);
}

} // namespace detail

/// Booleans, numbers and enumerations. Whole numbers are truncated toward zero to 32 bits, of which narrower types keep
/// the low ones; 64 bits cross as values of their own, because a script number would lose some.
template<class T>
requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) struct Value<T> {
    static constexpr Parameter parameter{detail::NumberKind<T>()};

    static T Read(const Stack& stack, int index) {
        if constexpr (parameter.kind == Kind::Bool)
            return static_cast<T>(stack.ToBool(index));
        else if constexpr (parameter.kind != Kind::Number)
            return static_cast<T>(stack.ToInteger(index));
        else if constexpr (std::is_floating_point_v<T>)
            return static_cast<T>(stack.ToNumber(index));
        else if constexpr (static_cast<T>(-1) > static_cast<T>(0) && sizeof(T) == 4)
            return static_cast<T>(base::ToUInt32(stack.ToNumber(index)));
        else
            return static_cast<T>(base::ToInt32(stack.ToNumber(index)));
    }
    static void Push(Stack& stack, T value) {
        if constexpr (parameter.kind == Kind::Bool)
            stack.PushBool(static_cast<bool>(value));
        else if constexpr (parameter.kind == Kind::Int64)
            stack.PushInt64(static_cast<std::int64_t>(value));
        else if constexpr (parameter.kind == Kind::UInt64)
            stack.PushUInt64(static_cast<std::uint64_t>(value));
        else
            stack.PushNumber(static_cast<double>(value));
    }
};

template<class T>
requires(std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>) struct Value<T> {
    static constexpr Parameter parameter{Kind::Text};
    static T Read(const Stack& stack, int index) { return T(stack.ToText(index)); }
    static void Push(Stack& stack, std::string_view text) { stack.PushText(text); }
};
template<>
struct Value<const char*> {
    static void Push(Stack& stack, const char* text) { text ? stack.PushText(text) : stack.PushNil(); }
};

/// Nil, or left out at the end of the arguments, is none.
template<class T>
struct Value<std::optional<T>> {
    static constexpr Parameter parameter{Value<T>::parameter.kind, true, Value<T>::parameter.objectClass};
    static std::optional<T> Read(Stack& stack, int index) {
        if (stack.IsNil(index)) return {};
        return Value<T>::Read(stack, index);
    }
    static void Push(Stack& stack, const std::optional<T>& value) {
        value ? Value<T>::Push(stack, *value) : stack.PushNil();
    }
};

namespace detail {
/// Vectors, rotations, colours and rectangles are tables that the binding marks.
template<class T, Kind K>
struct PartsValue {
    static constexpr Parameter parameter{K};
    static T Read(const Stack& stack, int index) {
        T value;
        stack.ToParts(index, K, reinterpret_cast<float*>(&value));
        return value;
    }
    static void Push(Stack& stack, const T& value) { stack.PushParts(K, reinterpret_cast<const float*>(&value)); }
};
} // namespace detail
template<>
struct Value<base::Vec2> : detail::PartsValue<base::Vec2, Kind::Vector2> {};
template<>
struct Value<base::Vec3> : detail::PartsValue<base::Vec3, Kind::Vector3> {};
template<>
struct Value<base::Vec4> : detail::PartsValue<base::Vec4, Kind::Vector4> {};
template<>
struct Value<base::Quat> : detail::PartsValue<base::Quat, Kind::Quaternion> {};
template<>
struct Value<base::Color> : detail::PartsValue<base::Color, Kind::Color> {};
template<>
struct Value<base::Rect> : detail::PartsValue<base::Rect, Kind::Rect> {};

template<>
struct Value<LuaTable> {
    static constexpr Parameter parameter{Kind::Table};
    static LuaTable Read(Stack& stack, int index) { return stack.ToTable(index); }
    static void Push(Stack& stack, const LuaTable& table) { stack.PushReference(table); }
};
template<>
struct Value<LuaFunction> {
    static constexpr Parameter parameter{Kind::Function};
    static LuaFunction Read(Stack& stack, int index) { return stack.ToFunction(index); }
    static void Push(Stack& stack, const LuaFunction& function) { stack.PushReference(function); }
};

template<>
struct Value<base::Variant> {
    static constexpr Parameter parameter{Kind::Any};
    static base::Variant Read(Stack& stack, int index) { return stack.ToVariant(index); }
    static void Push(Stack& stack, const base::Variant& value) { stack.PushVariant(value); }
};
template<>
struct Value<base::ObjectRef> {
    static constexpr Parameter parameter{Kind::Object};
    static base::ObjectRef Read(const Stack& stack, int index) { return stack.ToObject(index); }
    static void Push(Stack& stack, const base::ObjectRef& object) { stack.PushObject(object); }
};

/// A list is a table with the keys 1 to n.
template<class T>
struct Value<std::vector<T>> {
    static constexpr Parameter parameter{Kind::Table};
    static std::vector<T> Read(Stack& stack, int index) {
        std::vector<T> list;
        if (stack.IsNil(index)) return list;
        const int count = stack.Length(index);
        list.reserve(static_cast<std::size_t>(count));
        for (int number = 1; number <= count; ++number) {
            stack.GetElement(index, number);
            const int element = stack.Top();
            stack.Require(element, Value<T>::parameter, "element of a list");
            list.push_back(Value<T>::Read(stack, element));
            stack.Pop();
        }
        return list;
    }
    static void Push(Stack& stack, const std::vector<T>& list) {
        stack.NewTable(list.size());
        int number = 0;
        for (const auto& element : list) {
            Value<T>::Push(stack, element);
            stack.SetElement(++number);
        }
    }
};
/// A shared list, where none differs from empty.
template<class T>
struct Value<base::SharedArray<T>> {
    static constexpr Parameter parameter{Kind::Table};
    static base::SharedArray<T> Read(Stack& stack, int index) {
        if (stack.IsNil(index)) return {};
        return std::make_shared<std::vector<T>>(Value<std::vector<T>>::Read(stack, index));
    }
    static void Push(Stack& stack, const base::SharedArray<T>& list) {
        list ? Value<std::vector<T>>::Push(stack, *list) : stack.PushNil();
    }
};

namespace detail {
template<class M, class K, class V>
struct MapValue {
    static constexpr Parameter parameter{Kind::Table};
    static M Read(Stack& stack, int index) {
        M map;
        if (stack.IsNil(index)) return map;
        stack.PushNil();
        while (stack.NextEntry(index)) {
            const int value = stack.Top();
            stack.Require(value - 1, Value<K>::parameter, "key of a map");
            stack.Require(value, Value<V>::parameter, "value of a map");
            map[Value<K>::Read(stack, value - 1)] = Value<V>::Read(stack, value);
            stack.Pop();
        }
        return map;
    }
    static void Push(Stack& stack, const M& map) {
        stack.NewTable();
        for (const auto& [key, value] : map) {
            Value<K>::Push(stack, key);
            Value<V>::Push(stack, value);
            stack.SetEntry();
        }
    }
};
} // namespace detail
template<class K, class V>
struct Value<std::map<K, V>> : detail::MapValue<std::map<K, V>, K, V> {};
template<class K, class V>
struct Value<std::unordered_map<K, V>> : detail::MapValue<std::unordered_map<K, V>, K, V> {};
template<class K, class V>
struct Value<base::OrderedMap<K, V>> : detail::MapValue<base::OrderedMap<K, V>, K, V> {};

/// Lends an object to scripts while this stands, usually for one call. Whoever uses it later gets a script error.
template<class T>
class Lent : private base::Tracked {
public:
    explicit Lent(T& object) : object_(&object) {}
    operator base::ObjectRef() const { return {object_.Get(), object_.Type(), Life(), nullptr}; }

private:
    base::ObjectRef object_;
};
template<class T>
struct Value<Lent<T>> {
    static void Push(Stack& stack, const Lent<T>& object) { stack.PushObject(object); }
};

/// Any other class: an object. A script gets engine objects, roles and the like weakly, a share of world
/// objects, everything else as a copy of its own; return a shared pointer where it has to see later changes.
template<class T>
struct Value {
    static_assert(std::is_class_v<T>, "no conversion for this type");
    using Object = T;
    static constexpr Parameter parameter{Kind::Object, false, &base::ClassOf<T>};

    static T Read(const Stack& stack, int index) { return *stack.ToPresentObject(index).template As<T>(); }
    static void Push(Stack& stack, const T& object) {
        static_assert(!mustBeLent<T>, "hand it over as a script::Lent");
        if constexpr (detail::Weak<T> || std::is_polymorphic_v<T> || !std::is_copy_constructible_v<T>)
            stack.PushObject(detail::Hold(const_cast<T*>(&object)));
        else
            stack.PushObject(base::ObjectRef(std::make_shared<T>(object)));
    }
};
template<class T>
concept ObjectClass = requires {
    typename Value<std::remove_cv_t<T>>::Object;
};

/// Pointers are null for nil and for an object that is gone.
template<class T>
struct Value<T*> {
    using Target = std::remove_cv_t<T>;
    static constexpr Parameter parameter{Kind::Object, false, &base::ClassOf<Target>};
    static T* Read(const Stack& stack, int index) { return stack.ToObject(index).template As<Target>(); }
    static void Push(Stack& stack, T* object) {
        static_assert(!mustBeLent<T>, "hand it over as a script::Lent");
        object ? stack.PushObject(detail::Hold(const_cast<Target*>(object))) : stack.PushNil();
    }
};
template<class T>
struct Value<base::Ref<T>> : Value<T*> {
    static base::Ref<T> Read(const Stack& stack, int index) { return Value<T*>::Read(stack, index); }
    static void Push(Stack& stack, const base::Ref<T>& object) { Value<T*>::Push(stack, object.Get()); }
};
template<class T>
struct Value<std::shared_ptr<T>> {
    using Target = std::remove_cv_t<T>;
    static constexpr Parameter parameter{Kind::Object, false, &base::ClassOf<Target>};
    static std::shared_ptr<T> Read(const Stack& stack, int index) {
        const base::ObjectRef& object = stack.ToObject(index);
        auto shared = object.AsShared<Target>();
        if (object && !shared) throw base::InvalidCast("the object can't be shared");
        return shared;
    }
    static void Push(Stack& stack, const std::shared_ptr<T>& object) {
        object ? stack.PushObject(base::ObjectRef(std::const_pointer_cast<Target>(object))) : stack.PushNil();
    }
};
template<class T>
struct Value<base::Shared<T>> : Value<std::shared_ptr<T>> {
    static base::Shared<T> Read(const Stack& stack, int index) { return Value<std::shared_ptr<T>>::Read(stack, index); }
};

namespace detail {
/// An argument on its way from C++ to a script function. Objects that it may change, and those that can't be copied,
/// are lent for the call.
template<class A>
decltype(auto) ForScript(std::remove_reference_t<A>& argument) {
    using T = std::remove_cvref_t<A>;
    if constexpr (ObjectClass<T> && !Weak<T> && (std::is_same_v<A, T&> || !std::is_copy_constructible_v<T>))
        return Lent<T>(const_cast<T&>(argument));
    else
        return (argument);
}

/// A script function as a callable; nil as an empty one.
template<class F>
struct CallableValue;
template<template<class> class F, class R, class... A>
struct CallableValue<F<R(A...)>> {
    static constexpr Parameter parameter{Kind::Function};
    static F<R(A...)> Read(Stack& stack, int index) {
        if (stack.IsNil(index)) return {};
        return [function = stack.ToFunction(index)](A... arguments) {
            return function.Call<R>(ForScript<A>(arguments)...);
        };
    }
};
} // namespace detail
template<class F>
struct Value<base::Delegate<F>> : detail::CallableValue<base::Delegate<F>> {};
template<class F>
struct Value<std::function<F>> : detail::CallableValue<std::function<F>> {};

/// Takes the rest of the arguments as one list; none when there are no more.
class ExtraArguments : public std::optional<base::VariantList> {
public:
    using std::optional<base::VariantList>::optional;
};
template<>
struct Value<ExtraArguments> {
    static constexpr Parameter parameter{Kind::Any, true};
    static ExtraArguments Read(Stack& stack, int index);
    static void Push(Stack& stack, const ExtraArguments& arguments);
};

} // namespace script
