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

[[gnu::cold, noreturn]] void ThrowBadArgument(const Stack& stack, const Operation& operation, int number) {
    const Parameter& parameter = operation.overloads.front().parameters[number - 1];
    throw base::ArgumentError("bad argument #" + std::to_string(number) + " to '" + operation.name + "' (" +
                              Stack::Describe(parameter) + " expected, got " + stack.Describe(number) + ")");
}

} // namespace

int Operation::Run(Stack& stack) const {
    const Overload& overload = Choose(stack);
    return overload.run(stack, overload);
}

const Overload& Operation::Choose(const Stack& stack) const {
    const int given = stack.Top();
    if (overloads.size() == 1 && !constructor) {
        const Overload& only = overloads.front();
        if (!only.Takes(given))
            throw base::ArgumentError("no overload for method takes '" + std::to_string(given) + "' arguments");
        for (int i = 0; i < only.count; ++i) {
            const Parameter& parameter = only.parameters[i];
            if (lua_type(stack.lua, i + 1) == TypeOfKind(parameter.kind)) continue; // most are numbers and texts
            if (!stack.Fits(i + 1, parameter)) ThrowBadArgument(stack, *this, i + 1);
        }
        return only;
    }
    for (const bool exactly : {true, false}) {
        for (const Overload& overload : overloads) {
            if (!overload.Takes(given)) continue;
            int i = 0;
            while (i < overload.count && stack.Fits(i + 1, overload.parameters[i], exactly)) ++i;
            if (i == overload.count) return overload;
        }
    }
    throw base::ArgumentError((constructor ? "invalid arguments to ctor method: " : "invalid arguments to method: ") +
                              name);
}

int RunGuarded(lua_State* lua, BoundFunction function) {
    Bound& bound = *static_cast<Bound*>(lua_touserdata(lua, lua_upvalueindex(1)));
    Core& core = *bound.core;
    lua_State* const before = std::exchange(core.running, lua);
    int results;
    try {
        Stack stack(core, lua);
        results = function(stack, bound);
    } catch (const std::exception& error) {
        core.error = error.what();
        results = -1;
    } catch (...) {
        results = -2; // the script engine's own (out of memory); its text is on the stack
    }
    core.running = before;
    return results;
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
