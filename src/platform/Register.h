#pragma once

namespace script {
class State;
}

/// What scripts do with the publisher's SDK.
void RegisterPlatformScripts(script::State& state);
