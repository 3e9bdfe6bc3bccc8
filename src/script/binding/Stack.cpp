/*
 * Checks, reads and writes single Lua values for the binding. Vectors, colors and the like are
 * tables marked by one metatable per kind, which OpenParts creates and whose addresses MarkOf
 * compares; 64-bit integers are userdata shared through a table for each signedness. Fits decides
 * whether a value suits a parameter, and Require turns a no into an ArgumentError worded by
 * Describe. ToVariant and PushVariant carry values whose kind is known only at run time, using the
 * other conversions. OpenParts has to run before any marked table is pushed or recognized.
 */
#include "script/binding/Core.h"

namespace script {

namespace {

struct PartNames {
    const char* names[4];
    int count;
};
// Stands in the order of Kind from Vector2 on, because NamesOf uses the distance from Vector2 as
// the index: Vector3 is one further and finds x, y, z.
constexpr PartNames partNames[Core::partKinds] = {{{"x", "y"}, 2},           {{"x", "y", "z"}, 3},
                                                  {{"x", "y", "z", "w"}, 4}, {{"x", "y", "z", "w"}, 4},
                                                  {{"r", "g", "b", "a"}, 4}, {{"x", "y", "width", "height"}, 4}};
const PartNames& NamesOf(Kind kind) { return partNames[static_cast<int>(kind) - static_cast<int>(Kind::Vector2)]; }

/// The number of the marked kind that a table is, or -1.
int MarkOf(const Core& core, lua_State* lua, int index) {
    // Only the identity of the metatable counts, not the fields: a plain table with x and y gives
    // -1. The stack is left as it was.
    if (!lua_getmetatable(lua, index)) return -1;
    const void* metatable = lua_topointer(lua, -1);
    lua_settop(lua, -2);
    for (int i = 0; i < Core::partKinds; ++i)
        if (core.partMarks[static_cast<std::size_t>(i)] == metatable) return i;
    return -1;
}

// Gives no result for anything but a marked table, since a script can call the function with
// whatever it likes. Two parts a and b become "(a, b)".
int PrintParts(Stack& stack, Bound&) {
    const int mark = stack.Top() > 0 && lua_istable(stack.lua, 1) ? MarkOf(stack.core, stack.lua, 1) : -1;
    if (mark < 0) return 0;
    const Kind kind = static_cast<Kind>(static_cast<int>(Kind::Vector2) + mark);
    float parts[4];
    stack.ToParts(1, kind, parts);
    std::string text;
    for (int i = 0; i < NamesOf(kind).count; ++i) text += (i ? ", " : "(") + base::NumberText(parts[i]);
    stack.PushText(text + ")");
    return 1;
}

} // namespace

void Core::OpenParts() {
    for (std::size_t i = 0; i < partKinds; ++i) {
        lua_newtable(running);
        PushBound(running, Guarded<PrintParts>, *this);
        lua_setfield(running, -2, "__tostring");
        // The address is noted before luaL_ref pops the metatable. The registry then keeps the
        // metatable alive, so no other table can get the same address while the state is open.
        partMarks[i] = lua_topointer(running, -1);
        partMetatables[i] = luaL_ref(running, LUA_REGISTRYINDEX);
    }
}

// The names must stand in the order of Kind, whose number is the index.
const char* KindName(Kind kind) {
    static const char* const names[] = {"value",  "boolean", "number",  "string",   "int64",
                                        "uint64", "Vector2", "Vector3", "Vector4",  "Quaternion",
                                        "Color",  "Rect",    "table",   "function", "object"};
    return names[static_cast<int>(kind)];
}

// With `exactly` a value must be of the kind itself; without it, 64-bit parameters also take plain
// numbers and integers of the other signedness. Lua's own conversions don't count: the text "5" is
// no number here.
bool Stack::Fits(int index, const Parameter& parameter, bool exactly) const {
    const int type = lua_type(lua, index);
    // A missing argument has type -1 and nil has 0, so this covers both.
    if (type <= LUA_TNIL && parameter.canMiss) return true;
    switch (parameter.kind) {
    case Kind::Number:
        return type == LUA_TNUMBER;
    case Kind::Bool:
        return type == LUA_TBOOLEAN;
    case Kind::Text:
        return type == LUA_TSTRING || type == LUA_TNIL;
    case Kind::Any:
        return true;
    case Kind::Int64:
    case Kind::UInt64: {
        // For an Int64 parameter, a number or a uint64 box fits loosely but not exactly; an int64
        // box fits both ways.
        if (type == LUA_TNUMBER) return !exactly;
        const auto* box = BoxAt<IntegerBox>(lua, index);
        return box && (!exactly || box->isSigned == (parameter.kind == Kind::Int64));
    }
    case Kind::Table:
        // Marked tables are refused, so that a Vector3 isn't mistaken for a script's ordinary
        // table.
        return type == LUA_TNIL || (type == LUA_TTABLE && MarkOf(core, lua, index) < 0);
    case Kind::Function:
        return type == LUA_TNIL || type == LUA_TFUNCTION;
    case Kind::Object: {
        if (type == LUA_TNIL) return true;
        // Without an objectClass any object will do; otherwise its class must be that one or
        // derive from it.
        const auto* box = BoxAt<ObjectBox>(lua, index);
        // one that is gone still has its class
        return box && (!parameter.objectClass || box->object.Type()->IsA(parameter.objectClass()));
    }
    default:
        // The kinds left are the marked tables. Nil fits them only through canMiss above, as there
        // is no empty vector.
        return type == LUA_TTABLE &&
               MarkOf(core, lua, index) == static_cast<int>(parameter.kind) - static_cast<int>(Kind::Vector2);
    }
}

// Checks loosely. A text where a number is wanted reads "result of a script function: number
// expected, got string" when LuaFunction::Call asks.
void Stack::Require(int index, const Parameter& parameter, const char* place) const {
    if (!Fits(index, parameter))
        throw base::ArgumentError(std::string(place) + ": " + Describe(parameter) + " expected, got " +
                                  Describe(index));
}

// The binding's own kinds come first, because Lua would call them just userdata or table. An index
// beyond the top gives Lua's "no value".
std::string Stack::Describe(int index) const {
    if (const auto* integer = BoxAt<IntegerBox>(lua, index)) return integer->isSigned ? "int64" : "uint64";
    if (const auto* object = BoxAt<ObjectBox>(lua, index)) return object->object.Type()->ShortName();
    const int mark = lua_type(lua, index) == LUA_TTABLE ? MarkOf(core, lua, index) : -1;
    if (mark >= 0) return KindName(static_cast<Kind>(static_cast<int>(Kind::Vector2) + mark));
    return lua_typename(lua, lua_type(lua, index));
}

std::string Stack::Describe(const Parameter& parameter) {
    // The class may be unknown, and then the name of the kind has to do.
    if (parameter.objectClass)
        if (const base::ClassInfo* info = parameter.objectClass()) return info->ShortName();
    return KindName(parameter.kind);
}

// The view points into Lua's memory and is good only while the string stays reachable there. A
// number is turned into text in its place on the stack; other kinds give an empty view.
std::string_view Stack::ToText(int index) const {
    std::size_t size = 0;
    const char* text = lua_tolstring(lua, index, &size);
    return text ? std::string_view(text, size) : std::string_view();
}

std::uint64_t Stack::ToInteger(int index) const {
    if (const auto* box = BoxAt<IntegerBox>(lua, index)) return box->bits;
    const double number = ToNumber(index);
    // Negative numbers go through the signed type to keep their bit pattern, so -1 gives 64 set
    // bits. The others go the unsigned way, which leaves room for values from 2^63 up.
    return number < 0 ? static_cast<std::uint64_t>(base::ToInt64(number)) : base::ToUInt64(number);
}

// Looks for an existing box first, so that equal values of one signedness are the same userdata as
// long as the table holds it, and work as table keys in scripts. Signed and unsigned boxes have
// separate tables.
void Stack::PushInteger(std::uint64_t bits, bool isSigned) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, core.integers[isSigned]);
    // Small ones are keys as numbers, the others as their bytes.
    const auto pushKey = [&] {
        // A double holds every integer below 2^53 exactly; above that, neighbours would share a
        // key. A signed -1 has all bits set and so goes by its 8 bytes. Number and string keys
        // can't collide.
        if (bits < 1ull << 53)
            lua_pushnumber(lua, static_cast<double>(bits));
        else
            lua_pushlstring(lua, reinterpret_cast<const char*>(&bits), sizeof bits);
    };
    pushKey();
    lua_rawget(lua, -2);
    if (lua_isnil(lua, -1)) {
        lua_settop(lua, -2);
        new (lua_newuserdata(lua, sizeof(IntegerBox))) IntegerBox{IntegerBox::theMark, bits, isSigned};
        lua_rawgeti(lua, LUA_REGISTRYINDEX, core.integerMetatable);
        lua_setmetatable(lua, -2);
        pushKey();
        lua_pushvalue(lua, -2);
        // The stack is now table, box, key, box: -4 is the table, and one box stays on top of it.
        lua_rawset(lua, -4);
    }
    lua_remove(lua, -2);
}

// The index must be positive, as the pushed name would shift one counted from the top. `parts`
// needs room for up to four values. A missing part reads as 0.
void Stack::ToParts(int index, Kind kind, float* parts) const {
    const PartNames& names = NamesOf(kind);
    for (int i = 0; i < names.count; ++i) {
        lua_pushstring(lua, names.names[i]);
        lua_rawget(lua, index);
        parts[i] = static_cast<float>(lua_tonumber(lua, -1));
        lua_settop(lua, -2);
    }
}

void Stack::PushParts(Kind kind, const float* parts) {
    const PartNames& names = NamesOf(kind);
    lua_createtable(lua, 0, names.count);
    for (int i = 0; i < names.count; ++i) {
        lua_pushstring(lua, names.names[i]);
        lua_pushnumber(lua, parts[i]);
        lua_rawset(lua, -3);
    }
    const int mark = static_cast<int>(kind) - static_cast<int>(Kind::Vector2);
    // This metatable is what makes the table a value of its kind for MarkOf.
    lua_rawgeti(lua, LUA_REGISTRYINDEX, core.partMetatables[static_cast<std::size_t>(mark)]);
    lua_setmetatable(lua, -2);
}

// The copy pushed here is popped by the constructor, so the stack keeps its height. Nil gives a
// dead reference instead of one to nil.
LuaTable Stack::ToTable(int index) {
    if (IsNil(index)) return {};
    lua_pushvalue(lua, index);
    return LuaTable(*this);
}

LuaFunction Stack::ToFunction(int index) {
    if (IsNil(index)) return {};
    lua_pushvalue(lua, index);
    return LuaFunction(*this);
}

// Asks Reference::IsAlive even when given a LuaFunction, so a function still goes across while the
// state is closing.
void Stack::PushReference(const Reference& reference) {
    if (reference.IsAlive())
        reference.PushTo(*this);
    else
        PushNil();
}

base::Variant Stack::ToVariant(int index) {
    switch (lua_type(lua, index)) {
    case LUA_TBOOLEAN:
        return ToBool(index);
    case LUA_TNUMBER:
        return ToNumber(index);
    case LUA_TSTRING:
        return ToText(index);
    case LUA_TFUNCTION:
        return base::ObjectRef(std::make_shared<LuaFunction>(ToFunction(index)));
    case LUA_TTABLE:
        // Of the marked tables only Vector3 becomes a value; the others, such as Color, are kept
        // as a LuaTable.
        if (Fits(index, {Kind::Vector3})) return Value<base::Vec3>::Read(*this, index);
        return base::ObjectRef(std::make_shared<LuaTable>(ToTable(index)));
    case LUA_TUSERDATA:
        if (const auto* object = BoxAt<ObjectBox>(lua, index)) return object->object;
        if (const auto* box = BoxAt<IntegerBox>(lua, index))
            return box->isSigned ? base::Variant(static_cast<std::int64_t>(box->bits)) : base::Variant(box->bits);
        break;
    case LUA_TNIL:
    case LUA_TNONE:
        return {};
    }
    // Reached by userdata that is neither box, and by types without a case, such as coroutines.
    throw base::InvalidCast("a script's " + Describe(index) + " has no meaning outside it");
}

void Stack::PushVariant(const base::Variant& value) {
    using VariantKind = base::Variant::Kind;
    switch (value.GetKind()) {
    case VariantKind::None:
        return PushNil();
    case VariantKind::Bool:
        return PushBool(value.ToBool());
    case VariantKind::Int64:
        return PushInt64(value.ToInt64());
    case VariantKind::UInt64:
        return PushUInt64(value.ToUInt64());
    case VariantKind::Text:
        return PushText(value.ToText());
    case VariantKind::Vector:
        return Value<base::Vec3>::Push(*this, value.ToVector());
    case VariantKind::List:
        return Value<base::VariantList>::Push(*this, value.ToList());
    case VariantKind::Object:
        return PushObject(value.ToObject());
    default:
        return PushNumber(value.ToDouble());
    }
}

void Stack::NewTable(std::size_t count) {
    // Nested lists keep their outer tables on the stack, so each level asks for its own room
    // instead of relying on what the call started with.
    if (!lua_checkstack(lua, 8)) throw base::Overflow("the lists are nested too deeply");
    lua_createtable(lua, static_cast<int>(count), 0);
}

void Stack::GetElement(int index, int number) {
    if (!lua_checkstack(lua, 8)) throw base::Overflow("the lists are nested too deeply");
    lua_rawgeti(lua, index, number);
}

// Expects table, key, value on top. Lua would raise its own error for a nil or NaN key, so both
// are caught before as an ArgumentError. The type check keeps a text key such as "nan" from being
// converted.
void Stack::SetEntry() {
    const bool isNaN = lua_type(lua, -2) == LUA_TNUMBER && std::isnan(lua_tonumber(lua, -2));
    if (isNaN || lua_isnil(lua, -2)) throw base::ArgumentError("no table has such a key");
    lua_rawset(lua, -3);
}

// Takes everything from the index to the top: with index 3 and five arguments, those at 3, 4 and
// 5.
ExtraArguments Value<ExtraArguments>::Read(Stack& stack, int index) {
    if (index > stack.Top()) return {};
    base::VariantList list;
    for (; index <= stack.Top(); ++index) list.push_back(stack.ToVariant(index));
    return list;
}

void Value<ExtraArguments>::Push(Stack& stack, const ExtraArguments& arguments) {
    Value<std::optional<base::VariantList>>::Push(stack, arguments);
}

} // namespace script
