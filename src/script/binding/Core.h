#pragma once

// The inside of the binding; only its source files include this.

#include "script/binding/Operation.h"
#include "script/binding/State.h"

#include <deque>

namespace script {

/// What scripts find under a name of an object or a variable of a module.
struct Member {
    const Operation* get = nullptr;
    const Operation* set = nullptr;
    const base::FieldInfo* field = nullptr;  // else a described member,
    const base::ClassInfo* holder = nullptr; // whose place counts from the start of this class
};

/// What a state knows of a registered class.
struct ClassRecord : Bound {
    const base::ClassInfo* info = nullptr;
    ClassRecord* parent = nullptr;
    const Operation* print = nullptr; // "__tostring"
    Member item;                      // object[index]
    // registry references
    int metatable = LUA_NOREF;
    int functions = LUA_NOREF;  // by name; also what scripts see under the class's name
    int properties = LUA_NOREF; // name to Member
    int objects = LUA_NOREF;    // weak: address to userdata
};

/// All that belongs to one script state. References share it, so it may outlive the state itself.
struct Core : Bound, std::enable_shared_from_this<Core> {
    lua_State* main = nullptr;    // null once closed
    lua_State* running = nullptr; // the thread that scripts run on now
    int frames = 0;               // those in use on the C++ side
    bool closing = false;         // Close waits for them
    std::shared_ptr<Core> self;   // while it waits

    std::string error; // the text of an exception on its way to the calling script
    State::Loader loader;
    std::unordered_map<std::string, std::string> modules; // the name under which each was last required, by its path
    std::deque<Operation> operations;
    std::deque<Member> members;
    std::unordered_map<const base::ClassInfo*, std::unique_ptr<ClassRecord>> classes;

    // registry references, and what tells a marked table
    static constexpr int partKinds = static_cast<int>(Kind::Rect) - static_cast<int>(Kind::Vector2) + 1;
    std::array<int, partKinds> partMetatables{};
    std::array<const void*, partKinds> partMarks{};
    int integerMetatable = LUA_NOREF;
    std::array<int, 2> integers{}; // weak: value to userdata, for unsigned and signed ones

    ~Core() { Close(); }
    void Close();
    ClassRecord& Record(const base::ClassInfo* info);
    /// The metatables of 64-bit integers and of vectors, colours and the like.
    void OpenIntegers();
    void OpenParts();
};

/// The content of userdata, told apart by size and mark.
struct IntegerBox {
    static constexpr std::uint64_t theMark = 0x8ac7f5d3e1b24961;
    std::uint64_t mark = theMark;
    std::uint64_t bits;
    bool isSigned;
};
struct ObjectBox {
    static constexpr std::uint64_t theMark = 0x9d1b60c7a85e3f27;
    std::uint64_t mark = theMark;
    base::ObjectRef object;
};
/// The box at an index, or null.
template<class Box>
Box* BoxAt(lua_State* lua, int index) {
    auto* box = static_cast<Box*>(lua_touserdata(lua, index));
    return box && lua_objlen(lua, index) == sizeof(Box) && box->mark == Box::theMark ? box : nullptr;
}

/// Names the arrays of Array.h to scripts.
void OpenArrays(State& state);

/// Also the name of the table that makes such values.
const char* KindName(Kind kind);
/// Keeps a new table in the registry; a mode makes it weak.
int NewTableReference(lua_State* lua, const char* mode = nullptr);

// Functions of the binding that scripts call. An exception inside ends up as a script error, raised when no C++ object
// of the call is left.
using BoundFunction = int (*)(Stack& stack, Bound& bound);
/// Keeps the text of the exception being handled, and gives what RaiseError has to know of it.
int KeepError(Core& core);
int RaiseError(lua_State* lua, int failure);
template<BoundFunction Function>
int Guarded(lua_State* lua) {
    Bound& bound = *static_cast<Bound*>(lua_touserdata(lua, lua_upvalueindex(1)));
    Core& core = *bound.core;
    lua_State* const before = std::exchange(core.running, lua);
    int results;
    try {
        Stack stack(core, lua);
        results = Function(stack, bound);
    } catch (...) {
        results = KeepError(core);
    }
    core.running = before;
    return results >= 0 ? results : RaiseError(lua, results);
}
/// Runs the operation that the first upvalue names.
int CallOperation(lua_State* lua);
/// Pushes such a function with its first upvalue.
void PushBound(lua_State* lua, lua_CFunction function, Bound& bound);

} // namespace script
