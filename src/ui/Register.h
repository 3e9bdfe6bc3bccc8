#pragma once

namespace script {
class State;
}

/// Names the panels and widgets of the client to the class registry. Safe to repeat.
void RegisterUi();
/// What scripts do with them.
void RegisterUiScripts(script::State& state);

// Its parts.
void RegisterBaseUIScripts(script::State& state);
void RegisterPanelManagerScripts(script::State& state);
void RegisterUICharacterScripts(script::State& state);
void RegisterWidgetScripts(script::State& state);
