/*
 * Times single operations between Lua and native code: each benchmark puts another body into the
 * same Lua loop, and BareFunction, a raw Lua function, is the yardstick for the bound ones. Loop
 * registers the class, the functions and the globals before the script text is run, as that text
 * reads them into locals.
 */
#include "script/binding/State.h"

#include <benchmark/benchmark.h>

using namespace script;

namespace {

struct Item {
    int ID = 5;
    template<class V>
    void Fields(V& v) {
        // The name by which a script reaches the field, as in item.ID.
        v("ID", ID);
    }
    int GetID() const { return ID; }
};

int BareAdd(lua_State* lua) {
    lua_pushnumber(lua, luaL_checknumber(lua, 1) + luaL_checknumber(lua, 2));
    return 1;
}

/// The time of one run of a loop's body. An operation with two numbers may take twice as long as the bare function.
void Loop(benchmark::State& state, const std::string& body) {
    base::ClassRegistry::Register<Item>("Bench.Item");
    State lua;
    lua.GetClass<Item>().Function("GetID", &Item::GetID);
    lua.GetModule("Bench")
        .Function("Add", [](double a, double b) { return a + b; })
        .Function("Guid", [](std::uint64_t id) { return id; })
        .Function("Fill", [](LuaTable& table) { table.Push("id", 1); });
    lua.Globals().Push("item", std::make_shared<Item>());
    // Above 2^53, the limit up to which a double holds every whole number.
    lua.Globals().Push("guid", std::uint64_t(1) << 60);
    lua_pushcfunction(lua.Raw(), BareAdd);
    lua_setglobal(lua.Raw(), "bareAdd");

    // Locals keep global lookups out of the loop for these names; Bench.Guid and Bench.Fill are
    // still looked up in each round.
    lua.RunText("local add, bare, item, guid, t = Bench.Add, bareAdd, item, guid, {}\n"
                "function loop(n) for i = 1, n do " +
                body + " end end");
    const LuaFunction loop = lua.GetFunction("loop");
    constexpr int rounds = 1000;
    for (auto _ : state) loop.Call(rounds);
    // One iteration runs the body 1000 times, so the item rate counts bodies.
    state.SetItemsProcessed(state.iterations() * rounds);
}

} // namespace

BENCHMARK_CAPTURE(Loop, BareFunction, "bare(i, 2)");
BENCHMARK_CAPTURE(Loop, Operation, "add(i, 2)");
BENCHMARK_CAPTURE(Loop, Method, "item:GetID()");
BENCHMARK_CAPTURE(Loop, Field, "local id = item.ID");
BENCHMARK_CAPTURE(Loop, WideInteger, "Bench.Guid(guid)");
BENCHMARK_CAPTURE(Loop, ResultTable, "Bench.Fill(t)");
