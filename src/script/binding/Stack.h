#pragma once

#include "base/Numbers.h"
#include "base/Variant.h"

#include <lua.hpp>

namespace script {

struct Core;
class LuaFunction;
class LuaTable;
class Reference;

/// What scripts tell apart.
enum class Kind : std::uint8_t {
    Any,
    Bool,
    Number,
    Text,
    Int64,
    UInt64,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Color,
    Rect,
    Table,
    Function,
    Object
};

/// What an operation takes in one place. Texts, tables, functions and objects may be nil.
struct Parameter {
    Kind kind = Kind::Any;
    bool canMiss = false;                              // may be nil, or left out at the end
    const base::ClassInfo* (*objectClass)() = nullptr; // for Object; without it any object
};

/// The values of one call between the two languages. This is the common ground of all conversions (see Value.h); none
/// of it is a template, which keeps the wrappers of some thousand operations small.
class Stack {
public:
    Stack(Core& core, lua_State* lua) : core(core), lua(lua) {}

    int Top() const { return lua_gettop(lua); }
    void Pop(int count = 1) { lua_settop(lua, -count - 1); }
    bool IsNil(int index) const { return lua_type(lua, index) <= LUA_TNIL; }

    /// Whether a value can be read as the parameter asks. A 64-bit place also takes the other kind of 64-bit integer,
    /// and plain numbers, unless it has to fit exactly.
    bool Fits(int index, const Parameter& parameter, bool exactly = false) const;
    /// Throws ArgumentError unless it fits.
    void Require(int index, const Parameter& parameter, const char* place) const;
    /// "a string", "a Node": for error texts.
    std::string Describe(int index) const;
    static std::string Describe(const Parameter& parameter);

    // Reading what fits.
    bool ToBool(int index) const { return lua_toboolean(lua, index) != 0; }
    double ToNumber(int index) const { return lua_tonumber(lua, index); }
    /// Lives as long as the value stays on the stack; "" for nil.
    std::string_view ToText(int index) const;
    /// The 64 bits of an integer of either kind; a number truncated.
    std::uint64_t ToInteger(int index) const;
    void ToParts(int index, Kind kind, float* parts) const;
    /// Null for nil and for an object that is gone.
    const base::ObjectRef& ToObject(int index) const;
    /// NullReference for these.
    const base::ObjectRef& ToPresentObject(int index) const;
    LuaTable ToTable(int index);
    LuaFunction ToFunction(int index);
    /// Numbers arrive as doubles; tables and functions as objects of the classes LuaTable and LuaFunction.
    base::Variant ToVariant(int index);

    void PushNil() { lua_pushnil(lua); }
    void PushBool(bool value) { lua_pushboolean(lua, value); }
    void PushNumber(double value) { lua_pushnumber(lua, value); }
    void PushText(std::string_view text) { lua_pushlstring(lua, text.data(), text.size()); }
    void PushInt64(std::int64_t value) { PushInteger(static_cast<std::uint64_t>(value), true); }
    void PushUInt64(std::uint64_t value) { PushInteger(value, false); }
    void PushParts(Kind kind, const float* parts);
    /// The script gets what the reference has: shared ownership or one life of the object. An object held plainly is
    /// copied. One object is always the same value.
    void PushObject(const base::ObjectRef& object);
    /// An object inside the one that the call began with, which keeps it alive.
    void PushPart(const base::ObjectRef& part);
    /// Nil for a dead one.
    void PushReference(const Reference& reference);
    void PushVariant(const base::Variant& value);

    // Tables as lists and maps.
    void NewTable(std::size_t count = 0);
    int Length(int index) const { return static_cast<int>(lua_objlen(lua, index)); }
    /// Pushes an element, counted from 1.
    void GetElement(int index, int number);
    /// Takes a value off the stack into the table below it.
    void SetElement(int number) { lua_rawseti(lua, -2, number); }
    /// Takes a key and a value.
    void SetEntry();
    /// From a key (at first nil) to the next key and value; false, with nothing left, at the end.
    bool NextEntry(int index) { return lua_next(lua, index) != 0; }

    Core& core;
    lua_State* const lua;

private:
    void PushInteger(std::uint64_t bits, bool isSigned);
};

} // namespace script
