#pragma once

#include "base/Delegate.h"
#include "common/objects/Singleton.h"
#include "engine/core/Node.h"
#include "engine/core/Routine.h"

class FPSBehaviour;

/// The node of the debug displays, and the tidying up after a map.
class PerfMonitorManager : public Common::Singleton<PerfMonitorManager> {
public:
    using CallBack = base::Delegate<void()>;

    /// Makes the node, below the root when there is one.
    void Initialize(base::Ref<engine::Node> root);
    /// Shows the frame rate, and at the next call hides it.
    void ShowFPS();
    /// Lets unused assets and dead script objects go, then calls back. A new call takes the place of a running one,
    /// whose callback never comes.
    void StartGC(CallBack callback);
    void PrintCollection(int /*index*/) {}
    /// The node for pools of debug components; null, as the client has none.
    engine::Node* PoolRoot() const { return nullptr; }

    /// What collects dead objects: the scripts' own collector, all others go with their owners.
    CallBack collect;

private:
    base::Ref<FPSBehaviour> FPS;
    base::Ref<engine::Node> mOperateRoot;
    engine::RoutineHandle running_;
};
