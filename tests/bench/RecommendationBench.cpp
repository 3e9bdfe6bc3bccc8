/*
 * Times a script call that picks recommended equipment from a full bag. The tables are filled
 * before the bag result is told to the session, and a first call must return ten items before the
 * timed loop starts.
 */
#include "api/Register.h"
#include "base/Format.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/items/ItemMessages.h"
#include "script/binding/State.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/ItemMaker.h"
#include "support/logic/LogicSession.h"

#include <benchmark/benchmark.h>

using namespace ClientLogic;

namespace {

/// Every slot of the bag holds another piece of equipment, each with three properties.
void RecommendFromAFullBag(benchmark::State& state) {
    LogicSession session;
    ConfigTables tables;
    session.EnterScene();
    PDGetBagResult result;
    std::string equipment = "INT BYTE BYTE BYTE SET\nID Type EquipSlot DefaultBox ItemProperty\n";
    for (uint32_t slot = 0; slot < static_cast<uint32_t>(result.Bag.GetMaxNum()); ++slot) {
        // The last digit of the bag slot picks one of ten equipment slots, and property 1 grows
        // with the bag slot: slot 57 holds item 1000058, for equipment slot 7, with property 1 at
        // 57.
        equipment += base::Format("{0} 0 {1} 2 1={2};2=10;3=20\n", 1000001 + slot, slot % 10, slot);
        result.Bag.SetValidTime(slot, INVALID_ID);
        result.Bag.Update(slot, MakeItem(slot + 1, 1000001 + slot));
    }
    tables.Add("Equip", equipment);
    tables.Add("Fighting", "INT INT FLOAT\nID PropID Factor\n1 1 1.5\n2 2 1\n3 3 2");
    session.Tell(result);

    script::State lua;
    RegisterLogicScripts(lua);
    RegisterItemFacades(lua);
    lua.RunText("function Recommend() return #LuaInterfaces.ItemInterface.AddItemToRecommendListFromBag({}) end");
    if (lua.RunText("return Recommend()").at(0).ToDouble() != 10) return state.SkipWithError("not one for each slot");
    const script::LuaFunction recommend = lua.GetFunction("Recommend");
    for (auto _ : state) recommend.Call();
}
BENCHMARK(RecommendFromAFullBag)->Unit(benchmark::kMicrosecond); // aim: under 0.5 ms

} // namespace
