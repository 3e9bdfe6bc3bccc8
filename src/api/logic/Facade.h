#pragma once

// What the facades over the logic's modules share. They are tables of functions without state: each call looks its
// module up, answers with a value or fills the table that it was given, and gives that table back as its last result.

#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/session/LogicClient.h"
#include "script/binding/State.h"

namespace LuaInterfaces::Facade {

using namespace ClientLogic;
using script::LuaFunction;
using script::LuaTable;

/// A facade of which scripts can make an object, too. None of its operations needs one.
template<class T>
script::Module OpenFacadeClass(script::State& state, const char* name) {
    base::ClassRegistry::Register<T>(name);
    return state.GetClass<T>(name).New().Function("__tostring",
                                                  [](const T&) { return base::ClassRegistry::NameOf(typeid(T)); });
}

/// Sends a command to a service, from a clean record.
void NpcService(NPC_SERVICE_TYPE service, uint8_t command, std::initializer_list<int64_t> args = {});

/// Ends before the modules do.
base::Life LifeOfModules();
/// A part of a module that stays in its place as long as the module lives. Scripts get the part itself, and see what
/// the server changes later; of anything else they get a copy.
template<class T>
base::ObjectRef Live(const T& part) {
    const base::ObjectRef plain(const_cast<T*>(&part));
    return {plain.Get(), plain.Type(), LifeOfModules(), nullptr};
}

/// A whole number of a script's table; 0 for anything else.
template<class Key>
int32_t IntAt(const LuaTable& table, Key key) {
    return base::ToInt32(table.GetDouble(key));
}
/// -1 for the invalid id of a narrower type.
template<class T>
int32_t OrMinusOne(T value) {
    return value == INVALID_ID ? -1 : value;
}

/// Behind what the table holds.
template<class T>
void Append(LuaTable& table, const T& value) {
    table.Push(table.Length() + 1, value);
}
inline LuaTable AppendTable(LuaTable& table) { return table.AddTable(table.Length() + 1); }

/// Values at the keys from 1 on.
template<class List>
void PushValues(LuaTable& table, const List& values) {
    int key = 0;
    for (const auto& value : values) table.Push(++key, value);
}
/// A new table for each record, at the keys from `first` on.
template<class List, class Fill>
void PushTables(LuaTable& table, const List& records, Fill fill, int first = 1) {
    for (const auto& record : records) {
        LuaTable entry = table.AddTable(first++);
        fill(record, entry);
    }
}
/// A boolean for each flag.
void PushBits(LuaTable& table, const CustomBitArray<>& bits, int first = 1);

} // namespace LuaInterfaces::Facade
