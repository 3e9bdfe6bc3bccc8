#pragma once

namespace script {
class State;
}

/// Names the panels of the client to the class registry. Safe to repeat.
void RegisterUi();
/// What scripts do with panels.
void RegisterUiScripts(script::State& state);
