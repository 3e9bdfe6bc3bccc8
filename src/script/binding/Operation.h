#pragma once

#include "script/binding/Array.h"

#include <array>

namespace script {

/// What every function of the binding finds in its first upvalue.
struct Bound {
    Core* core = nullptr;
};

/// One C++ function behind an operation's name.
struct Overload {
    int (*run)(Stack& stack, const Overload& overload) = nullptr;
    const Parameter* parameters = nullptr;
    std::uint8_t count = 0;  // of parameters
    std::uint8_t needed = 0; // those that can't be left out
    bool takesMore = false;
    std::array<std::uintptr_t, 2> function{}; // a plain or member function pointer

    template<class F>
    F Function() const {
        F result;
        std::memcpy(&result, function.data(), sizeof result);
        return result;
    }
    bool Takes(int given) const { return given >= needed && (takesMore || given <= count); }
};

/// An operation that scripts call by one name.
struct Operation : Bound {
    std::string name; // "LuaInterfaces.BaseInterface.GetTick"
    std::vector<Overload> overloads;
    bool constructor = false;

    /// Picks an overload by number and kind of the arguments and runs it. Gives the number of results.
    int Run(Stack& stack) const;
};

/// As the result of an operation: an object that lies inside the operation's first argument, and stays where it is as
/// long as that one lives. The script gets the object itself, not a copy; nil for none.
template<class T>
struct Part {
    explicit Part(const T& part) : object(const_cast<T*>(&part)) {}
    explicit Part(const T* part) : object(const_cast<T*>(part)) {}
    T* object;
};

namespace detail {

/// One argument, kept until the call is over. Values passed by reference then go back to the script.
template<class A>
struct Argument {
    using T = std::remove_cvref_t<A>;

    Argument(Stack& stack, int index) : value(Value<T>::Read(stack, index)) {}
    A Get() { return static_cast<A&&>(value); }
    int GiveBack(Stack& stack) const {
        constexpr bool isReturned = std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>>;
        if constexpr (isReturned) Value<T>::Push(stack, value);
        return isReturned;
    }
    T value;
};
template<class A>
    requires(std::is_lvalue_reference_v<A> && ObjectClass<std::remove_reference_t<A>>)
struct Argument<A> {
    using T = std::remove_cvref_t<A>;

    Argument(Stack& stack, int index) : object(stack.ToPresentObject(index).template As<T>()) {}
    A Get() { return *object; }
    int GiveBack(Stack&) const { return 0; }
    T* object;
};

/// What a member function gives of its object lives as long as that one.
template<class F, class R>
inline constexpr bool isPart = false;
template<class F, class T>
inline constexpr bool isPart<F, T*> = std::is_member_pointer_v<F> && ObjectClass<T> && !Weak<T>;
template<class F, class T>
inline constexpr bool isPart<F, T&> = isPart<F, T*> && !std::is_const_v<T>;

template<class R>
inline constexpr bool isNamedPart = false;
template<class T>
inline constexpr bool isNamedPart<Part<T>> = true;
template<class R>
inline constexpr bool isSpan = false;
template<class T>
inline constexpr bool isSpan<std::span<T>> = true;

template<class F, class R>
void PushResult(Stack& stack, R&& result) {
    if constexpr (isNamedPart<R>)
        stack.PushPart(base::ObjectRef(result.object));
    else if constexpr (isSpan<R>)
        stack.PushObject(
            base::ObjectRef(std::make_shared<Array<typename R::element_type>>(result, stack.ToPresentObject(1))));
    else if constexpr (!isPart<F, R>)
        Value<std::decay_t<R>>::Push(stack, result);
    else if constexpr (std::is_pointer_v<R>)
        stack.PushPart(base::ObjectRef(const_cast<std::remove_const_t<std::remove_pointer_t<R>>*>(result)));
    else
        stack.PushPart(base::ObjectRef(&result));
}

template<class R, class F, class... A>
int Invoke(Stack& stack, F function, Argument<A>... arguments) {
    int results = 0;
    if constexpr (std::is_void_v<R>) {
        std::invoke(function, arguments.Get()...);
    } else {
        PushResult<F, R>(stack, std::invoke(function, arguments.Get()...));
        results = 1;
    }
    ((results += arguments.GiveBack(stack)), ...);
    return results;
}

template<class A>
inline constexpr bool isExtra = std::is_same_v<std::remove_cvref_t<A>, ExtraArguments>;

/// What is the same for all functions of one signature. A member function's object is its first argument.
template<class F, class R, class... A>
struct Signature {
    static constexpr std::size_t count = sizeof...(A) - (0 + ... + isExtra<A>);
    static constexpr auto parameters = [] {
        std::array<Parameter, sizeof...(A) + 1> list{};
        std::size_t i = 0;
        ((list[i++] = Value<std::remove_cvref_t<A>>::parameter), ...);
        return list;
    }();

    static int Run(Stack& stack, const Overload& overload) {
        return RunWith(stack, overload.Function<F>(), std::index_sequence_for<A...>());
    }
    template<std::size_t... I>
    static int RunWith(Stack& stack, F function, std::index_sequence<I...>) {
        return Invoke<R, F, A...>(stack, function, Argument<A>(stack, static_cast<int>(I) + 1)...);
    }
    static Overload Make(F function) {
        static_assert(sizeof(F) <= sizeof(Overload::function));
        Overload overload{&Run, parameters.data(), count, count, count < sizeof...(A)};
        while (overload.needed > 0 && parameters[overload.needed - 1u].canMiss) --overload.needed;
        std::memcpy(overload.function.data(), &function, sizeof function);
        return overload;
    }
};

/// Reads and writes a variable (T*) or a member (T C::*).
template<class P>
struct Place;
template<class T>
    requires(!std::is_function_v<T>)
struct Place<T*> {
    struct Get {
        T* place;
        const T& operator()() const { return *place; }
    };
    struct Set {
        T* place;
        void operator()(T value) const { *place = std::move(value); }
    };
    static Overload Getter(T* place) { return Signature<Get, const T&>::Make({place}); }
    static Overload Setter(T* place) { return Signature<Set, void, T>::Make({place}); }
};
template<class T, class C>
    requires(!std::is_function_v<T>)
struct Place<T C::*> {
    struct Set {
        T C::*place;
        void operator()(C& object, T value) const { object.*place = std::move(value); }
    };
    static Overload Getter(T C::*place) { return Signature<T C::*, T&, C&>::Make(place); }
    static Overload Setter(T C::*place) { return Signature<Set, void, C&, T>::Make({place}); }
};

} // namespace detail

template<class R, class... A>
Overload MakeOverload(R (*function)(A...)) {
    return detail::Signature<R (*)(A...), R, A...>::Make(function);
}
template<class R, class C, class... A>
Overload MakeOverload(R (C::*function)(A...)) {
    return detail::Signature<R (C::*)(A...), R, C&, A...>::Make(function);
}
template<class R, class C, class... A>
Overload MakeOverload(R (C::*function)(A...) const) {
    return detail::Signature<R (C::*)(A...) const, R, const C&, A...>::Make(function);
}
/// A lambda without captures.
template<class F>
    requires requires(F function) { +function; }
Overload MakeOverload(F function) {
    return MakeOverload(+function);
}

/// Picks one of several functions of a name: Over<int(int, bool)>(&ItemInterface::GetItemNum).
template<class F>
Overload Over(F* function) {
    return MakeOverload(function);
}
template<class F, class C>
Overload Over(F C::*function) {
    return MakeOverload(function);
}
inline Overload MakeOverload(const Overload& overload) { return overload; }

} // namespace script
