#pragma once

namespace script {
class Module;
class State;
} // namespace script

namespace LuaInterfaces {

/// What scripts can do with the object that "LuaHelper.GetResManager" gives.
void RegisterResManager(script::State& state);

// Groups of "SystemInterface".
void RegisterSystemSettings(script::Module& facade);
void RegisterSystemTuning(script::Module& facade);
void RegisterSystemValues(script::Module& facade);

// Groups of "OtherInterface".
void RegisterOtherValues(script::Module& facade);
void RegisterOtherSession(script::Module& facade);
void RegisterOtherConsole(script::Module& facade);

} // namespace LuaInterfaces
