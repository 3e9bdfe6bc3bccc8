#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "common/time/FramePriority.h"
#include "engine/core/Component.h"

#include <string>

using CallBack = base::Delegate<void()>;

/// Gives a plain object a place in the frame: a node that forwards the engine's calls to it, for the life of the
/// program.
class KemoUpdate final : public engine::Component {
public:
    /// The node above all hosts. It survives scene loads.
    static engine::Node& Top();
    /// Callbacks that are not needed stay empty.
    static KemoUpdate* Creat(CallBack update, std::string name, CallBack OnLate = {}, CallBack OnFixed = {},
                             CallBack onRelease = {}, FramePriority priority = FramePriority::Default);

private:
    void OnFrame() override { OnUpdate(); }
    void OnLateFrame() override { OnLateUpdate(); }
    void OnFixedStep() override { OnFixedUpdate(); }
    void OnDisabled() override { OnRelease(); }

    CallBack OnUpdate, OnLateUpdate, OnFixedUpdate, OnRelease;
};

/// Reports what enters and leaves the trigger of its node.
class KemoTrigger final : public engine::Component {
public:
    base::Delegate<void(engine::Collider&)> OnEnter, OnExit;

private:
    void OnTriggerEnter(engine::Collider& other) override { OnEnter(other); }
    void OnTriggerExit(engine::Collider& other) override { OnExit(other); }
};

/// A message for a node that is not there yet.
struct KemoMessageData {
    std::string funcName;
    base::Variant value;
    bool isChildMessage = false; // for the nodes below, too
};
