#include "script/binding/Core.h"

namespace script {

namespace {

/// The type that fits a kind without a closer look; -2 where there is none.
constexpr int TypeOfKind(Kind kind) {
    switch (kind) {
    case Kind::Number:
        return LUA_TNUMBER;
    case Kind::Bool:
        return LUA_TBOOLEAN;
    case Kind::Text:
        return LUA_TSTRING;
    case Kind::Function:
        return LUA_TFUNCTION;
    default:
        return -2;
    }
}

// Out of line, which keeps the way of a sound call short.
[[gnu::cold, noreturn]] void ThrowWrongCount(int given) {
    throw base::ArgumentError("no overload for method takes '" + std::to_string(given) + "' arguments");
}
[[gnu::cold, noreturn]] void ThrowBadArgument(const Stack& stack, const Operation& operation, int number) {
    const Parameter& parameter = operation.overloads.front().parameters[number - 1];
    throw base::ArgumentError("bad argument #" + std::to_string(number) + " to '" + operation.name + "' (" +
                              Stack::Describe(parameter) + " expected, got " + stack.Describe(number) + ")");
}
[[gnu::cold, noreturn]] void ThrowNoOverload(const Operation& operation) {
    throw base::ArgumentError(
        (operation.constructor ? "invalid arguments to ctor method: " : "invalid arguments to method: ") +
        operation.name);
}

/// Whether an argument is at once seen to fit; most are.
bool FitsPlainly(const Stack& stack, int given, int index, const Parameter& parameter) {
    if (index > given) return parameter.canMiss;
    if (parameter.kind != Kind::Object) return lua_type(stack.lua, index) == TypeOfKind(parameter.kind);
    const auto* box = BoxAt<ObjectBox>(stack.lua, index);
    return box && parameter.objectClass && box->object.Type() == parameter.objectClass();
}

const Overload& ChooseOverload(const Operation& operation, const Stack& stack, int given) {
    // First as they are; then plain numbers pass for 64-bit ones; then the two kinds of those for each other.
    for (int pass = 0; pass < 3; ++pass) {
        const auto fits = [&](int index, const Parameter& parameter) {
            return FitsPlainly(stack, given, index, parameter) ||
                   stack.Fits(index, parameter, pass == 0 || (pass == 1 && lua_type(stack.lua, index) != LUA_TNUMBER));
        };
        for (const Overload& overload : operation.overloads) {
            if (!overload.Takes(given)) continue;
            int i = 0;
            while (i < overload.count && fits(i + 1, overload.parameters[i])) ++i;
            if (i == overload.count) return overload;
        }
    }
    ThrowNoOverload(operation);
}

} // namespace

int Operation::Run(Stack& stack) const {
    const Overload& first = overloads.front();
    const int given = stack.Top();
    if (overloads.size() > 1 || constructor) {
        const Overload& chosen = ChooseOverload(*this, stack, given);
        return chosen.run(stack, chosen);
    }
    if (!first.Takes(given)) ThrowWrongCount(given);
    for (int i = 0; i < first.count; ++i) {
        const Parameter& parameter = first.parameters[i];
        if (!FitsPlainly(stack, given, i + 1, parameter) && !stack.Fits(i + 1, parameter))
            ThrowBadArgument(stack, *this, i + 1);
    }
    return first.run(stack, first);
}

static int RunOperation(Stack& stack, Bound& bound) { return static_cast<Operation&>(bound).Run(stack); }

int CallOperation(lua_State* lua) { return Guarded<RunOperation>(lua); }

int KeepError(Core& core) {
    try {
        throw;
    } catch (const std::exception& error) {
        core.error = error.what();
        return -1;
    } catch (...) {
        return -2; // the script engine's own (out of memory); its text is on the stack
    }
}

int RaiseError(lua_State* lua, int failure) {
    if (failure == -1) {
        const std::string& text = static_cast<Bound*>(lua_touserdata(lua, lua_upvalueindex(1)))->core->error;
        // the error of another script tells its place already
        luaL_where(lua, text.find("\nstack traceback:") == std::string::npos ? 1 : 0);
        lua_pushlstring(lua, text.data(), text.size());
        lua_concat(lua, 2);
    }
    return lua_error(lua);
}

void PushBound(lua_State* lua, lua_CFunction function, Bound& bound) {
    lua_pushlightuserdata(lua, &bound);
    lua_pushcclosure(lua, function, 1);
}

} // namespace script
