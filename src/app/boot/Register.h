#pragma once

namespace script {
class State;
}

/// Names the components of the boot to the class registry, with what the device's native side calls. Safe to repeat.
void RegisterBoot();
/// What scripts do with the game manager.
void RegisterBootScripts(script::State& state);
