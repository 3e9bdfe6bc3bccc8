#pragma once

namespace script {
class State;
}

/// Gives a new script state everything that scripts may use. Each group adds a line here.
void RegisterScripts(script::State& state);

// Over the logic's modules; they follow its classes.
void RegisterPlayerFacades(script::State& state);
void RegisterItemFacades(script::State& state);
void RegisterSocialFacades(script::State& state);
void RegisterActivityFacades(script::State& state);

// The other groups.
void RegisterEngineScripts(script::State& state);
void RegisterCanvasScripts(script::State& state); // a part of the first
void RegisterLogicScripts(script::State& state);
void RegisterFacades(script::State& state);
void RegisterApi(script::State& state);
