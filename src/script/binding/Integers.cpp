/*
 * Gives scripts arithmetic, ordering, tostring and concatenation on 64-bit integers. Calculations
 * and comparisons turn their stack operands into Integer, a copy of the raw bits with a sign flag,
 * so the same unsigned arithmetic serves both kinds and the flag matters only for division, order,
 * printing and the kind of the result. Core::OpenIntegers puts the handlers into one metatable and
 * keeps it in the registry.
 */
#include "script/binding/Core.h"

// 64-bit integers in scripts: immutable values, one userdata each, signed and unsigned ones apart.

namespace script {

namespace {

struct Integer {
    std::uint64_t bits;
    bool isSigned;

    // A plain number counts as signed, so an unsigned 5 plus the number 1 gives an unsigned 6. The
    // type is tested exactly: the text "12" is refused although Lua could convert it.
    static Integer At(const Stack& stack, int index) {
        if (const auto* box = BoxAt<IntegerBox>(stack.lua, index)) return {box->bits, box->isSigned};
        if (lua_type(stack.lua, index) != LUA_TNUMBER)
            throw base::ArgumentError("a " + stack.Describe(index) + " does not calculate with 64-bit integers");
        return {stack.ToInteger(index), true};
    }
    bool IsNegative() const { return isSigned && static_cast<std::int64_t>(bits) < 0; }
    std::string Print() const {
        return isSigned ? std::to_string(static_cast<std::int64_t>(bits)) : std::to_string(bits);
    }
};

std::uint64_t Divide(Integer a, Integer b, bool isSigned, bool remainder) {
    if (b.bits == 0) throw base::ArgumentError("division by zero");
    if (!isSigned) return remainder ? a.bits % b.bits : a.bits / b.bits;
    const auto dividend = static_cast<std::int64_t>(a.bits), divisor = static_cast<std::int64_t>(b.bits);
    // The lowest number divided by -1 overflows, which is undefined in C++, so this case is
    // settled on unsigned bits before the signed division.
    if (divisor == -1) return remainder ? 0 : -a.bits; // the lowest number has no opposite and stays
    // Rounds towards zero: -7 / 2 gives -3 and -7 % 2 gives -1, where Lua's own % on numbers gives
    // 1.
    return static_cast<std::uint64_t>(remainder ? dividend % divisor : dividend / divisor);
}

/// The result is unsigned as soon as one side is. Sums wrap.
template<char Operator>
int Calculate(Stack& stack, Bound&) {
    const Integer a = Integer::At(stack, 1), b = Integer::At(stack, 2);
    const bool isSigned = a.isSigned && b.isSigned;
    std::uint64_t result = 0;
    if constexpr (Operator == '+') result = a.bits + b.bits;
    if constexpr (Operator == '-') result = a.bits - b.bits;
    if constexpr (Operator == '*') result = a.bits * b.bits;
    if constexpr (Operator == '/') result = Divide(a, b, isSigned, false);
    if constexpr (Operator == '%') result = Divide(a, b, isSigned, true);
    isSigned ? stack.PushInt64(static_cast<std::int64_t>(result)) : stack.PushUInt64(result);
    return 1;
}

int Negate(Stack& stack, Bound&) {
    const Integer a = Integer::At(stack, 1);
    a.isSigned ? stack.PushInt64(static_cast<std::int64_t>(-a.bits)) : stack.PushUInt64(-a.bits);
    return 1;
}

template<bool OrEqual>
int Compare(Stack& stack, Bound&) {
    const Integer a = Integer::At(stack, 1), b = Integer::At(stack, 2);
    // Signs come first because bits can't order a mixed pair: signed -1 has every bit set and
    // would land above unsigned 5.
    if (a.IsNegative() != b.IsNegative())
        stack.PushBool(a.IsNegative());
    else
        stack.PushBool(OrEqual ? a.bits <= b.bits : a.bits < b.bits); // both negative: the bits have the same order
    return 1;
}

int Print(Stack& stack, Bound&) {
    stack.PushText(Integer::At(stack, 1).Print());
    return 1;
}

int Concatenate(Stack& stack, Bound&) {
    std::string text;
    for (const int index : {1, 2}) {
        // Boxes are tested first because lua_isstring knows only texts and plain numbers.
        if (BoxAt<IntegerBox>(stack.lua, index))
            text += Integer::At(stack, index).Print();
        else if (lua_isstring(stack.lua, index))
            text += stack.ToText(index);
        else
            throw base::ArgumentError("attempt to concatenate a " + stack.Describe(index));
    }
    stack.PushText(text);
    return 1;
}

} // namespace

void Core::OpenIntegers() {
    for (int& values : integers) values = NewTableReference(running, "v");
    lua_newtable(running);
    const std::pair<const char*, lua_CFunction> handlers[] = {
        {"__add", Guarded<Calculate<'+'>>}, {"__sub", Guarded<Calculate<'-'>>}, {"__mul", Guarded<Calculate<'*'>>},
        {"__div", Guarded<Calculate<'/'>>}, {"__mod", Guarded<Calculate<'%'>>}, {"__unm", Guarded<Negate>},
        {"__lt", Guarded<Compare<false>>},  {"__le", Guarded<Compare<true>>},   {"__tostring", Guarded<Print>},
        {"__concat", Guarded<Concatenate>}};
    for (const auto& [name, function] : handlers) {
        PushBound(running, function, *this);
        lua_setfield(running, -2, name);
    }
    // With this field set, getmetatable gives scripts false and setmetatable raises an error, so
    // they can't alter the shared handlers.
    lua_pushboolean(running, false);
    lua_setfield(running, -2, "__metatable");
    integerMetatable = luaL_ref(running, LUA_REGISTRYINDEX);
}

} // namespace script
