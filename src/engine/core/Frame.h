#pragma once

#include "base/Delegate.h"

namespace engine {

/// Where parts of the engine join in.
enum class FrameStage {
    Deliver,  // first of all: finished web requests and loads, messages from outside, input
    Simulate, // once in each fixed step, after its hooks: physics and its contacts
    Render,   // after the late updates: layout, render hooks
    Count
};

/// The frame loop and the life of the application. A frame runs in this order: clocks; Deliver; routines whose awaited
/// operation is done; first-frame hooks; fixed steps in game time, each with Simulate; first-frame hooks of what these
/// made; updates by priority and then creation; the other routines; clips and sounds, with root motion and IK; late
/// updates; Render; routines that wait for the end of the frame; deferred destruction. Every hook is guarded by itself:
/// an exception is logged and ends that call only.
class Frame {
public:
    /// One frame of the given length. The manual clock, when it is on, moves with it.
    static void Step(float seconds);
    /// One frame by the machine's clock. Game time advances by a third of a second at most.
    static void Step();
    /// Frames at the target rate until someone asks to quit, then Shutdown.
    static void Run();

    /// The work is done in each frame from then on, within its stage in order of joining. Parts of the engine join when
    /// they come to life; Statics::Reset forgets them.
    static void Join(FrameStage stage, base::Delegate<void()> work);

    /// Tells all active components, also when the state is the same. Frames may go on while paused.
    static void SetPaused(bool paused);

    static void RequestQuit();
    static bool IsQuitting();
    /// Quit, disable and destroy hooks of every node while everything else still lives. Statics::Reset begins with it.
    static void Shutdown();
};

} // namespace engine
