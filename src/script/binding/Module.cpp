/*
 * Binds functions, variables, indexers and enumerations to the table or class that a Module stands
 * for. Functions and values go straight into the table. Variables go into a separate table that
 * the __index and __newindex handlers consult, or into the class's properties when the getter
 * takes an object. Lua calls those handlers only for keys absent from the table itself, so a name
 * must be free in both places.
 */
#include "script/binding/Core.h"

namespace script {

namespace {

/// The member under the key at index 2, from the table in the second upvalue.
const Member* FindVariable(Stack& stack) {
    lua_pushvalue(stack.lua, 2);
    // A key without a variable gives nil here, which lua_touserdata turns into null.
    lua_rawget(stack.lua, lua_upvalueindex(2));
    const auto* member = static_cast<const Member*>(lua_touserdata(stack.lua, -1));
    stack.Pop();
    return member;
}

int ReadVariable(Stack& stack, Bound&) {
    const Member* member = FindVariable(stack);
    // Operation::Run counts arguments by the stack's height, so table and key must go before a
    // getter that takes none.
    lua_settop(stack.lua, 0);
    return member ? member->get->Run(stack) : 0;
}

int WriteVariable(Stack& stack, Bound&) {
    const Member* member = FindVariable(stack);
    if (!member) {
        // FindVariable left the stack as it was, so key and value are on top; the raw write stores
        // them without calling this handler again.
        lua_rawset(stack.lua, 1);
        return 0;
    }
    if (!member->set) throw base::InvalidOperation("'" + std::string(stack.ToText(2)) + "' is read-only");
    // Moves the value over the table and then drops the key, so the setter sees exactly one
    // argument.
    lua_replace(stack.lua, 1);
    lua_settop(stack.lua, 1);
    return member->set->Run(stack);
}

Operation& NewOperation(Core& core, std::string name, std::vector<Overload> overloads) {
    // Closures and members keep this address, so the container must not move its elements when it
    // grows.
    Operation& operation = core.operations.emplace_back();
    operation.core = &core;
    operation.name = std::move(name);
    operation.overloads = std::move(overloads);
    return operation;
}

/// Gives the table at the top a metatable that answers for variables, and pushes the table of these.
void PushVariables(Core& core, lua_State* lua) {
    // Either way the metatable stays on the stack below the variables table, two values in all.
    if (lua_getmetatable(lua, -1)) {
        lua_getfield(lua, -1, "variables");
        return;
    }
    lua_newtable(lua);
    lua_newtable(lua);
    const std::pair<const char*, lua_CFunction> handlers[] = {{"__index", Guarded<ReadVariable>},
                                                              {"__newindex", Guarded<WriteVariable>}};
    for (const auto& [name, function] : handlers) {
        // The first upvalue has to be a Bound pointer because RaiseError reads it to find the
        // error text; the second is the table that FindVariable searches.
        lua_pushlightuserdata(lua, static_cast<Bound*>(&core));
        lua_pushvalue(lua, -2);
        lua_pushcclosure(lua, function, 2);
        lua_setfield(lua, -3, name);
    }
    lua_pushvalue(lua, -1);
    lua_setfield(lua, -3, "variables");
    lua_pushvalue(lua, -2);
    lua_setmetatable(lua, -4);
}

} // namespace

/// In the table at the top.
void Module::RequireFree(Stack& stack, std::string_view name) const {
    stack.PushText(name);
    lua_rawget(stack.lua, -2);
    if (!lua_isnil(stack.lua, -1)) throw base::InvalidOperation(path_ + "." + std::string(name) + " is taken");
    stack.Pop();
}

// Expects the value at the top and leaves it there with the table above it.
void Module::AddValue(Stack& stack, std::string_view name) {
    table_.PushTo(stack);
    RequireFree(stack, name);
    if (luaL_getmetafield(stack.lua, -1, "variables")) {
        RequireFree(stack, name);
        stack.Pop();
    }
    stack.PushText(name);
    lua_pushvalue(stack.lua, -3);
    lua_rawset(stack.lua, -3);
}

void Module::AddFunction(std::string_view name, std::vector<Overload> overloads, bool constructor) {
    StackFrame frame(core_);
    Operation& operation = NewOperation(core_, path_ + "." + std::string(name), std::move(overloads));
    // Makes Operation::Run choose among overloads even when there is just one, so a mismatch is
    // reported as a constructor's.
    operation.constructor = constructor;
    if (record_ && name == "__tostring") record_->print = &operation;
    PushBound(frame.lua, CallOperation, operation);
    // Lua looks for __eq in the metatable, not among the class's functions, so the closure goes
    // there as well.
    if (record_ && name == "__eq") {
        lua_rawgeti(frame.lua, LUA_REGISTRYINDEX, record_->metatable);
        lua_pushvalue(frame.lua, -2);
        lua_setfield(frame.lua, -2, "__eq");
        frame.Pop();
    }
    AddValue(frame, name);
}

void Module::AddVariable(std::string_view name, const Overload& get, const Overload& set) {
    StackFrame frame(core_);
    const auto operation = [&](const Overload& overload) {
        return overload.run ? &NewOperation(core_, path_ + "." + std::string(name), {overload}) : nullptr;
    };
    Member& member = core_.members.emplace_back(Member{operation(get), operation(set)});
    // A getter with one parameter takes the object, so "Show.size" style access belongs to
    // instances; one without parameters reads from the class table itself.
    if (record_ && get.count == 1) {
        lua_rawgeti(frame.lua, LUA_REGISTRYINDEX, record_->properties);
    } else {
        table_.PushTo(frame);
        RequireFree(frame, name);
        PushVariables(core_, frame.lua);
    }
    RequireFree(frame, name);
    frame.PushText(name);
    lua_pushlightuserdata(frame.lua, &member);
    lua_rawset(frame.lua, -3);
}

void Module::AddIndexer(const Overload& get, const Overload& set) {
    record_->item.get = &NewOperation(core_, path_ + ".Item", {get});
    // Without a setter the field stays as it is, and writing by index goes on to look for one in
    // the base classes.
    if (set.run) record_->item.set = &NewOperation(core_, path_ + ".Item", {set});
}

void Module::AddEnum(std::string_view name, const base::EnumInfo& info) {
    StackFrame frame(core_);
    frame.NewTable();
    for (const auto& entry : info.Entries()) {
        frame.PushText(entry.name);
        frame.PushNumber(static_cast<double>(entry.value));
        frame.SetEntry();
    }
    // The table is bound only once filled, so a taken name raises an error and leaves the earlier
    // value in place.
    AddValue(frame, name);
}

} // namespace script
