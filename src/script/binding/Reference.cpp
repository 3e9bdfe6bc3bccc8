/*
 * Keeps Lua values for C++ under numbers in the registry, and lets C++ call scripts and use their
 * tables. Copies of a Reference share one Slot, which gives its number back when the last copy
 * goes. Work on the state happens inside a StackFrame, which restores the stack height and, as the
 * last frame of a closing core, closes that core. Script functions and metatables run under
 * lua_pcall: ProtectedCall turns a failure into a ScriptError, while CallReference reports it and
 * returns false.
 */
#include "base/Log.h"
#include "script/binding/Core.h"

namespace script {

namespace {

/// The message handler of every protected call: any error value becomes a text with the innermost traceback.
int AddTraceback(lua_State* lua) {
    const char* text = lua_tostring(lua, 1);
    if (!text) {
        if (luaL_callmeta(lua, 1, "__tostring"))
            text = lua_tostring(lua, -1);
        else
            text = lua_pushfstring(lua, "(the error is a %s)", luaL_typename(lua, 1));
    }
    // An error that passed through an inner protected call already carries its traceback, and a
    // second one would only bury the place of the failure. Level 1 starts a new traceback at the
    // function that failed, leaving out this handler.
    if (text && std::strstr(text, "\nstack traceback:"))
        lua_pushstring(lua, text);
    else
        luaL_traceback(lua, lua, text, 1);
    return 1;
}

/// Memory that each object leaves to the next: most tables and functions that scripts hand over are held for one call
/// only, many in each frame.
template<class T>
struct Reused {
    struct Block {
        Block* next;
    };
    // Each T has its own list, so every block on it has the right size for the next T.
    static inline constinit Block* spare = nullptr; // scripts have one thread

    using value_type = T;
    Reused() = default;
    template<class U>
    Reused(const Reused<U>&) {}

    T* allocate(std::size_t count) {
        if (count != 1 || !spare) return std::allocator<T>().allocate(count);
        return reinterpret_cast<T*>(std::exchange(spare, spare->next));
    }
    // A single object's memory goes to the list and not back to the heap. The link is written into
    // the freed memory itself, so T must be at least as large and as strictly aligned as Block.
    void deallocate(T* memory, std::size_t count) {
        if (count != 1) return std::allocator<T>().deallocate(memory, count);
        spare = new (memory) Block{spare};
    }
    friend bool operator==(const Reused&, const Reused&) = default;
};

// Runs inside a protected call with table, key and value as arguments 1 to 3, because __newindex
// may raise an error.
int SetWithMetatable(lua_State* lua) {
    lua_settable(lua, 1);
    return 0;
}
int GetWithMetatable(lua_State* lua) {
    lua_gettable(lua, 1);
    return 1;
}

} // namespace

// Owns one registry number. It holds the Core object even after the state is closed, so that
// `main` can still be asked; the number is then no longer given back, as its registry is gone.
struct Reference::Slot {
    Slot(std::shared_ptr<Core> c, int n) : core(std::move(c)), number(n) {}
    ~Slot() {
        if (core->main) luaL_unref(core->running, LUA_REGISTRYINDEX, number);
    }
    const std::shared_ptr<Core> core;
    const int number;
};

// luaL_ref pops the value, so the stack is one lower afterwards.
Reference::Reference(Stack& stack)
    : slot_(std::allocate_shared<Slot>(Reused<Slot>(), stack.core.shared_from_this(),
                                       luaL_ref(stack.lua, LUA_REGISTRYINDEX))) {}

bool Reference::IsAlive() const { return slot_ && slot_->core->main; }

Core& Reference::TheCore() const {
    if (!IsAlive()) base::ThrowNullReference("a value of a closed script state, or none");
    return *slot_->core;
}

// The stack must belong to the same state as the slot, since the number means nothing in another
// registry. TheCore is called just for its check.
void Reference::PushTo(Stack& stack) const {
    TheCore();
    lua_rawgeti(stack.lua, LUA_REGISTRYINDEX, slot_->number);
}

const void* Reference::Identity() const {
    StackFrame frame(TheCore());
    PushTo(frame);
    return lua_topointer(frame.lua, frame.Top());
}

// The exception comes before the count goes up: no destructor runs for a frame that failed to
// construct, so `frames` stays balanced.
StackFrame::StackFrame(Core& core, std::size_t values) : Stack(core, core.running), top_(lua_gettop(lua)) {
    if (!lua_checkstack(lua, static_cast<int>(values) + LUA_MINSTACK)) throw base::Overflow("the script stack is full");
    ++core.frames;
}

// If closing is asked for with two frames open, the inner one takes the count from 2 to 1 and
// leaves, and the outer one reaches 0 and closes. `keep` holds the core until Close has returned,
// even if `self` was its last owner.
StackFrame::~StackFrame() {
    lua_settop(lua, top_);
    if (--core.frames > 0 || !core.closing) return;
    const std::shared_ptr<Core> keep = std::move(core.self);
    core.Close();
}

ProtectedCall::ProtectedCall(Core& core, std::size_t arguments) : StackFrame(core, arguments) {
    lua_pushcfunction(lua, AddTraceback);
}

// The handler stands at top_ + 1, the function at top_ + 2, the arguments above. With top_ 5 and
// two arguments, Top() is 9 and 9 - 7 gives the 2 for lua_pcall. Results start where the function
// stood, so three of them end at 9 again and 9 - 7 + 1 gives 3.
int ProtectedCall::Run(int results) {
    const int function = top_ + 2;
    if (lua_pcall(lua, Top() - function, results, top_ + 1) != 0) throw ScriptError(std::string(ToText(-1)));
    return Top() - function + 1;
}

// The order matters: TheCore throws for a dead reference.
bool LuaFunction::IsAlive() const { return Reference::IsAlive() && !TheCore().closing; }

base::VariantList LuaFunction::CallList(const base::VariantList& arguments) const {
    base::VariantList list;
    if (!IsAlive()) return list;
    ProtectedCall call(TheCore(), arguments.size());
    PushTo(call);
    for (const base::Variant& argument : arguments) call.PushVariant(argument);
    const int count = call.Run(LUA_MULTRET);
    // ToVariant leaves the stack height unchanged, so Top() stays a valid end for the loop.
    for (int index = call.Top() - count + 1; index <= call.Top(); ++index) list.push_back(call.ToVariant(index));
    return list;
}

LuaTable LuaTable::AddTable(std::string_view key) {
    StackFrame frame(TheCore());
    PushTo(frame);
    frame.PushText(key);
    frame.NewTable();
    // The reference is taken while the new table is on top, because lua_rawset pops it.
    LuaTable added = frame.ToTable(frame.Top());
    lua_rawset(frame.lua, -3);
    return added;
}

LuaTable LuaTable::AddTable(int key) {
    StackFrame frame(TheCore());
    PushTo(frame);
    frame.NewTable();
    LuaTable added = frame.ToTable(frame.Top());
    frame.SetElement(key);
    return added;
}

// SetOrdinary leaves just the table on top, ready for the next turn. An empty variant writes nil:
// 7, none, true gives [1] = 7, [2] = nil, [3] = true.
void LuaTable::SetPushArgs(const base::VariantList& values) {
    StackFrame frame(TheCore());
    PushTo(frame);
    int number = 0;
    for (const base::Variant& value : values) {
        frame.PushNumber(++number);
        frame.PushVariant(value);
        SetOrdinary(frame);
    }
}

int LuaTable::AddReference(const LuaFunction& function) {
    StackFrame frame(TheCore());
    PushTo(frame);
    function.PushTo(frame);
    return luaL_ref(frame.lua, -2);
}

// Gives true as well when the state is closing or no function stands at the number. The table lies
// at place - 1, the handler at `place` and the function above it.
bool LuaTable::CallReference(int number, const char* handler) const {
    if (TheCore().closing) return true;
    StackFrame frame(TheCore());
    PushTo(frame);
    frame.PushText(handler);
    lua_rawget(frame.lua, LUA_GLOBALSINDEX);
    const bool isHandled = lua_isfunction(frame.lua, -1);
    if (!isHandled) {
        frame.Pop();
        lua_pushcfunction(frame.lua, AddTraceback);
    }
    const int place = frame.Top();
    frame.GetElement(place - 1, number);
    if (!lua_isfunction(frame.lua, -1)) return true;
    const int failure = lua_pcall(frame.lua, 0, 0, place);
    // A script handler has already been told of the error, so it is logged only when there was
    // none or when the handler itself failed.
    if (failure != 0 && (!isHandled || failure == LUA_ERRERR)) base::Log::Error(frame.ToText(frame.Top()));
    return failure == 0;
}

int LuaTable::Length() const {
    StackFrame frame(TheCore());
    PushTo(frame);
    return frame.Length(frame.Top());
}

void LuaTable::SetTop(Stack& stack, int key) { stack.SetElement(key); }

void LuaTable::SetTop(Stack& stack, std::string_view key) {
    stack.PushText(key);
    lua_insert(stack.lua, -2);
    SetOrdinary(stack);
}

// A metatable may run script code, so that way goes through a protected call; a plain table is
// written directly. The indices hold in `call` too, because the callers pass frames and both use
// core.running. In the end only the table is left.
void LuaTable::SetOrdinary(Stack& stack) {
    const int table = stack.Top() - 2;
    if (lua_getmetatable(stack.lua, table)) {
        ProtectedCall call(stack.core);
        lua_pushcfunction(call.lua, SetWithMetatable);
        for (int i = 0; i < 3; ++i) lua_pushvalue(call.lua, table + i);
        call.Run(0);
    } else {
        lua_rawset(stack.lua, table);
    }
    lua_settop(stack.lua, table);
}

void LuaTable::GetTop(Stack& stack, int key) { stack.GetElement(stack.Top(), key); }

void LuaTable::GetTop(Stack& stack, std::string_view key) {
    const int table = stack.Top();
    stack.PushText(key);
    if (!lua_getmetatable(stack.lua, table)) {
        lua_rawget(stack.lua, table);
        return;
    }
    // Drops the metatable, so the key is on top at table + 1.
    lua_settop(stack.lua, table + 1);
    lua_pushnil(stack.lua); // the place of the result
    try {
        ProtectedCall call(stack.core);
        lua_pushcfunction(call.lua, GetWithMetatable);
        lua_pushvalue(call.lua, table);
        lua_pushvalue(call.lua, table + 1);
        call.Run(1);
        // The result must go below the call's own frame, whose destructor cuts the stack back to
        // table + 2. After a failure the nil put there before is what the caller finds.
        lua_replace(call.lua, table + 2);
    } catch (const ScriptError&) {
        // what can't be read is absent
    }
}

} // namespace script
