#pragma once

#include "engine/core/Component.h"
#include "script/binding/Reference.h"

namespace script {
class State;
}

/// Gives the scripts their beats. They listen with `UpdateBeat:Add(func, self)`, the same for `LateUpdateBeat` and
/// `FixedUpdateBeat`, or let a thread of theirs wait (see Beats in the source).
class LuaLooper final : public engine::Component {
public:
    LuaLooper() { Wants(EachFrame | EachLateFrame | EachFixedStep); }

    /// Defines the beats; before the first script runs.
    static void Define(script::State& state);
    void SetState(script::State& state);

private:
    void OnFrame() override;
    void OnLateFrame() override { late_.Call(); }
    void OnFixedStep() override;

    script::LuaFunction update_, late_, fixed_;
};
