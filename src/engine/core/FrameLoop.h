#pragma once

#include "engine/core/Frame.h"
#include "engine/core/FrameList.h"
#include "engine/core/Routines.h"

#include <array>
#include <unordered_set>
#include <vector>

namespace engine {

/// The state behind Frame, Time and Destroy. For the sources of the core only.
class FrameLoop {
public:
    FrameLoop();
    static FrameLoop& Get();

    void Step(double seconds, double gameSeconds);
    /// Sees to it that the next Statics::Reset begins with the hooks of what was made.
    void NeedShutdown();
    void RunStage(FrameStage stage);
    void Start();
    void DestroyDoomed();

    // seconds; sums are kept in double
    double now = 0, delta = 0;
    double unscaledNow = 0, unscaledDelta = 0;
    double fixedNow = 0, fixedDelta = 0.02f;
    double scale = 1;
    double realStart;
    double lastReal = -1;       // of the last frame by the machine's clock
    double manualRemainder = 0; // what the manual clock is behind by, in milliseconds
    int frameCount = 0;
    int targetFrameRate = 60;
    bool inFixedStep = false;
    bool inFrame = false;

    bool quitting = false;
    bool shutdownRegistered = false;

    // in the order of Component::FrameHooks
    std::array<FrameList, 5> lists{FrameList(0), FrameList(1), FrameList(2), FrameList(3), FrameList(4)};
    std::vector<Ref<Component>> toStart;
    Routines routines;

    struct Doomed {
        Ref<Object> object;
        double due;
    };
    std::vector<Doomed> doomed;
    std::unordered_set<Object*> adopted;

    std::array<std::vector<base::Delegate<void()>>, static_cast<std::size_t>(FrameStage::Count)> stages;

    int scene = 0; // the one that new nodes belong to
};

} // namespace engine
