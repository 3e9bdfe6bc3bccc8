#pragma once

// "DBCInterface": the tables of the game as scripts read them. A look-up hands out the table's own row, or nil; a
// reader takes a row or nil, and a column by its name or by its id. Whatever is missing reads as the default.

#include "logic/config/LogicClientConfig.h"

namespace script {
class Module;
class State;
} // namespace script

namespace LuaInterfaces::DBCInterface {

using ClientLogic::Config;

void Register(script::State& state);

// Its groups.
void RegisterRows(script::Module& facade);
void RegisterCells(script::Module& facade);
void RegisterResultTables(script::Module& facade);
void RegisterLocalLists(script::Module& facade);
void RegisterValues(script::Module& facade);

using Row = const ClientLogic::RowData*;
using Name = std::string_view;
using Byte = std::uint8_t; // of a script's number, the low 8 bits

/// An operation of the store, called on the one that is in use at the time.
template<auto Operation>
inline constexpr auto Forward = []<class R, class... A>(R (ClientLogic::LogicClientConfig::*)(A...)) {
    return +[](A... arguments) -> R { return (Config().*Operation)(arguments...); };
}(Operation);

} // namespace LuaInterfaces::DBCInterface
