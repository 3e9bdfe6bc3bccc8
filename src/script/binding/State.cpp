/*
 * Builds a Lua state, feeds it source texts and closes it. The constructor opens the libraries and
 * the binding's own types, then puts FindModule among the finders of `require`, so that `require`
 * and RunFile both draw on the one loader. Methods that work inside the state reach it through
 * Open(), which throws once the state is gone. Closing waits while frames are in use.
 */
#include "base/Log.h"
#include "base/Text.h"
#include "script/binding/Core.h"

namespace script {

namespace {

// Scripts print into the log.
constexpr std::string_view prelude = R"(
local write = print
function print(...)
    local texts = {...}
    for i = 1, select('#', ...) do texts[i] = tostring(texts[i]) end
    write(table.concat(texts, '\t'))
end
)";

/// Only source texts: the engine does not check compiled ones.
void Load(Stack& stack, std::string_view text, const std::string& name) {
    // The "@" makes Lua show the name as a file name in its messages. On success the compiled
    // function is left on top of the stack, where RunText and FindModule expect it.
    if (luaL_loadbufferx(stack.lua, text.data(), text.size(), ("@" + name).c_str(), "t") != 0)
        throw ScriptError(std::string(stack.ToText(-1)));
}

/// Leaves what `require` has given for that name on the stack; nothing while there is none.
bool FindLoaded(lua_State* lua, const std::string& name) {
    // Two values stay on the stack whatever the answer: the table of loaded modules and, on top,
    // the entry. FindModule can leave them there, because Lua takes only the top value as its
    // result.
    lua_getfield(lua, LUA_REGISTRYINDEX, "_LOADED");
    lua_getfield(lua, -1, name.c_str());
    return lua_toboolean(lua, -1) && !lua_islightuserdata(lua, -1); // the mark of one that is being loaded
}

/// Finds modules for `require`, "Config.DBC.Items" in the folder "Config/DBC". By any spelling of its name a module is
/// the same: it is read once.
int FindModule(Stack& stack, Bound& bound) {
    const std::string name(stack.ToText(1));
    // The ending has to go before the dots are replaced, or it would become a step of the path:
    // "Config.DBC.Items.lua" gives "Config/DBC/Items", not "Config/DBC/Items/lua".
    std::string path = name.substr(0, name.size() - (name.ends_with(".lua") ? 4 : 0));
    std::ranges::replace(path, '.', '/');
    // Each path remembers the spelling it was last asked by. When "UI/Login" follows "UI.Login",
    // the module is looked up under the older name. For an unchanged spelling `require` has
    // already looked by itself, so the text is loaded.
    const std::string known = std::exchange(bound.core->modules[path], name);
    if (known != name && FindLoaded(stack.lua, known)) {
        const auto give = [](lua_State* lua) {
            lua_pushvalue(lua, lua_upvalueindex(1));
            return 1;
        };
        // The closure takes the loaded value off the stack and keeps it. `require` calls it and
        // files the result under the new spelling, so both names give one value.
        lua_pushcclosure(stack.lua, give, 1);
        return 1;
    }
    const auto text = bound.core->loader ? bound.core->loader(path) : std::nullopt;
    if (text)
        Load(stack, *text, path);
    else
        stack.PushText("\n\tno script '" + path + "'");
    return 1;
}

template<class I>
I CheckParsed(std::optional<I> value, std::string_view text) {
    if (!value) throw base::FormatError("'" + std::string(text) + "' is no 64-bit integer");
    return *value;
}

/// What scripts need to make values of the binding themselves.
void AddConstructors(State& state) {
    // A text carries all 64 bits, while a script number is a double: 9007199254740993 written as a
    // number is already 9007199254740992 when it arrives.
    state.GetModule("int64").Function(
        "New", [](std::string_view text) { return CheckParsed(base::ParseInt64(text), text); },
        [](double number) { return base::ToInt64(number); });
    state.GetModule("uint64").Function(
        "New", [](std::string_view text) { return CheckParsed(base::ParseUInt64(text), text); },
        [](double number) { return base::ToUInt64(number); });
    state.GetModule("Vector2").Function("New", [](float x, float y) { return base::Vec2{x, y}; });
    state.GetModule("Vector3").Function("New", [](float x, float y, float z) { return base::Vec3{x, y, z}; });
    state.GetModule("Vector4").Function("New", [](float x, float y, float z, float w) {
        return base::Vec4{x, y, z, w};
    });
    state.GetModule("Quaternion").Function("New", [](float x, float y, float z, float w) {
        return base::Quat{x, y, z, w};
    });
    state.GetModule("Color").Function("New", [](float r, float g, float b, float a) {
        return base::Color{r, g, b, a};
    });
    state.GetModule("Rect").Function("New", [](float x, float y, float width, float height) {
        return base::Rect{x, y, width, height};
    });
}

} // namespace

void Core::Close() {
    if (!main) return;
    closing = true;
    // Finalizers run inside lua_close. By then main is null and closing is set, so Open() refuses
    // whatever they ask for.
    lua_close(std::exchange(main, nullptr)); // what its objects hold of it is dead already
    running = nullptr;
}

State::State() : core_(std::make_shared<Core>()) {
    base::ClassRegistry::Register<LuaTable>("LuaInterface.LuaTable");
    base::ClassRegistry::Register<LuaFunction>("LuaInterface.LuaFunction");

    Core& core = *core_;
    // The core is itself handed to FindModule as its Bound, whose `core` must lead back here.
    core.core = &core;
    core.main = core.running = luaL_newstate();
    if (!core.main) throw base::InvalidOperation("no memory for a script state");
    lua_State* const lua = core.main;
    luaL_openlibs(lua);
    core.OpenIntegers();
    core.OpenParts();
    AddConstructors(*this);
    OpenArrays(*this);

    // Modules come through the loader only: the first finder is for preloaded ones, the rest look for files.
    lua_getglobal(lua, "package");
    lua_getfield(lua, -1, "loaders");
    PushBound(lua, Guarded<FindModule>, core);
    lua_rawseti(lua, -2, 2);
    // `require` stops at the first nil in this list, so the search ends after the loader.
    for (const int place : {3, 4}) {
        lua_pushnil(lua);
        lua_rawseti(lua, -2, place);
    }
    lua_settop(lua, 0);

    lua_pushnil(lua);
    lua_setglobal(lua, "print");
    // This takes one text only. The prelude then keeps it as `write` and puts a `print` for
    // several values over it: print(1, nil, true) logs the three joined by tabs. So it has to be
    // registered before the prelude runs.
    GetModule("_G").Function("print", [](std::string_view text) { base::Log::Info(text); });
    RunText(prelude, "prelude");
}

void State::SetLoader(Loader loader) { Open().loader = std::move(loader); }

base::VariantList State::RunText(std::string_view text, const std::string& name) {
    StackFrame frame(Open());
    Load(frame, text, name);
    return frame.ToFunction(frame.Top()).CallList({});
}

// The name goes to the loader as it stands, without the dots replaced as in FindModule, and the
// result isn't remembered: running a file twice loads it twice.
base::VariantList State::RunFile(const std::string& name) {
    const Loader loader = Open().loader; // it may replace itself
    const auto text = loader ? loader(name) : std::nullopt;
    if (!text) throw ScriptError("no script '" + name + "'");
    return RunText(*text, name);
}

LuaTable State::Globals() {
    StackFrame frame(Open());
    lua_pushvalue(frame.lua, LUA_GLOBALSINDEX);
    return LuaTable(frame);
}

LuaTable State::NewTable() {
    StackFrame frame(Open());
    frame.NewTable();
    return LuaTable(frame);
}

LuaFunction State::GetFunction(std::string_view name) {
    LuaTable table = Globals();
    std::string_view rest = name;
    // For "UI.Login.Show" this steps into UI, then Login, and leaves "Show". A step that finds no
    // table ends the loop with a dead one.
    for (std::size_t dot; table && (dot = rest.find('.')) != std::string_view::npos; rest.remove_prefix(dot + 1))
        table = table.GetLuaTable(rest.substr(0, dot));
    LuaFunction function = table ? table.Get<LuaFunction>(rest) : LuaFunction();
    if (!function) base::Log::Warning("there is no script function " + std::string(name));
    return function;
}

Module State::GetModule(std::string_view path) {
    LuaTable table = Globals();
    for (const std::string& name : base::Split(path, ".")) {
        LuaTable next = table.GetLuaTable(name);
        table = next ? next : table.AddTable(name);
    }
    return Module(Open(), table, std::string(path), nullptr);
}

Module State::OpenClass(const base::ClassInfo* info, std::string_view path) {
    if (!info) throw base::InvalidOperation("the class of " + std::string(path) + " is not registered");
    StackFrame frame(Open());
    ClassRecord& record = frame.core.Record(info);
    lua_rawgeti(frame.lua, LUA_REGISTRYINDEX, record.functions);
    const LuaTable functions(frame);
    const std::size_t dot = path.rfind('.');
    if (!path.empty()) {
        LuaTable parent = dot == std::string_view::npos ? Globals() : GetModule(path.substr(0, dot)).Table();
        // Without a dot, npos + 1 wraps to 0 and the whole path is the key.
        parent.Push(path.substr(dot + 1), functions);
    }
    return Module(frame.core, functions, path.empty() ? info->ShortName() : std::string(path), &record);
}

void State::CollectAll() { GetFunction("collectgarbage").Call(); }

// Closing under a running script would take the state away from it. So the core is only marked,
// and holds itself through `self`, since the State may be destroyed before the script returns.
void State::Close() {
    if (core_->frames == 0) return core_->Close();
    core_->closing = true;
    core_->self = core_;
}

bool State::IsOpen() const { return core_->main && !core_->closing; }

lua_State* State::Raw() const { return core_->running; }

// Only main is tested: while closing is put off, the calls still under way can go on using the
// state.
Core& State::Open() {
    if (!core_->main) throw base::ObjectDisposed("the script state is closed");
    return *core_;
}

} // namespace script
