/*
 * Runs the game's frames and keeps its clocks. A frame moves time forward, then runs stage work,
 * fixed steps, per-frame hooks, routines and drawing in a set order, and last destroys what is
 * doomed. Both forms of Frame::Step end in FrameLoop::Step, one with a given length, the other
 * with the measured one; Run repeats the latter until quitting is asked for, then shuts down. Time
 * reads and sets the same FrameLoop, which lives in one static slot.
 */
#include "engine/core/Frame.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "engine/Register.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/render/GizmoDrawer.h"

#include <chrono>
#include <thread>

namespace engine {

namespace {
// One long frame must not be followed by a flood of fixed steps, which would make the next one long too.
constexpr double LongestGameFrame = 1.0 / 3;
// For the same reason.
constexpr float HighestScale = 100, ShortestFixedStep = 1e-4f;

base::StaticSlot<FrameLoop, base::ResetStage::Engine> slot;
} // namespace

FrameLoop& FrameLoop::Get() { return slot.Get(); }

FrameLoop::FrameLoop() : realStart(base::Clock::SteadySeconds()) { RegisterEngine(); }

void FrameLoop::NeedShutdown() {
    if (shutdownRegistered) return;
    shutdownRegistered = true;
    base::Statics::OnReset(base::ResetStage::Shutdown, &Frame::Shutdown);
}

void FrameLoop::RunStage(FrameStage stage) {
    auto& joined = stages[static_cast<std::size_t>(stage)];
    // By index and with the size read anew, since work that joins this stage meanwhile may move
    // the vector; it still runs in this pass.
    for (std::size_t i = 0; i < joined.size(); ++i) {
        const auto work = joined[i]; // it may let others join
        base::Guard("frame stage", work);
    }
}

void FrameLoop::Start() {
    for (std::size_t i = 0; i < toStart.size(); ++i) {
        Component* component = toStart[i].Get();
        // A component switched off and on again before its start stands here twice; started_ skips
        // the second entry, on_ those that are off by now.
        if (!component || component->started_ || !component->on_) continue;
        component->started_ = true;
        base::Guard("OnFirstFrame", [=] { component->OnFirstFrame(); });
        // OnFirstFrame may have disabled it. With started_ set, JoinFrame now adds it to the lists
        // it wants.
        if (component->on_) component->JoinFrame();
    }
    toStart.clear();
}

void FrameLoop::DestroyDoomed() {
    std::size_t kept = 0;
    // hooks may doom further objects, which go in the same frame
    for (std::size_t i = 0; i < doomed.size(); ++i) {
        // A copy, because a hook that dooms more objects may move the vector.
        const Doomed entry = doomed[i];
        if (entry.due <= now)
            DestroyNow(entry.object);
        else
            doomed[kept++] = entry;
    }
    // Entries not yet due were shifted to the front in their order: of due, later, due, later the
    // two later ones stay.
    doomed.resize(kept);
}

void FrameLoop::Step(double seconds, double gameSeconds) {
    if (inFrame) throw base::InvalidOperation("a frame can't run inside a frame");
    inFrame = true;
    ++frameCount;
    unscaledDelta = seconds;
    unscaledNow += seconds;
    // Only game time is scaled; unscaledNow takes the full length.
    delta = gameSeconds * scale;
    now += delta;

    RunStage(FrameStage::Deliver);
    routines.Run(Routines::Turn::Delivered);
    Start();
    // What is left over waits for the next frame: with steps of 0.02 and now at 0.05, steps run
    // for 0.02 and 0.04, and 0.01 remains.
    while (fixedNow + fixedDelta <= now) {
        fixedNow += fixedDelta;
        // Makes Time::Delta return the fixed step to hooks and stage work.
        inFixedStep = true;
        lists[2].Run(&Component::OnFixedStep, "OnFixedStep");
        RunStage(FrameStage::Simulate);
        inFixedStep = false;
    }
    // Again, for components enabled during the fixed steps, so that OnFirstFrame precedes their
    // first OnFrame.
    Start();
    lists[0].Run(&Component::OnFrame, "OnFrame");
    routines.Run(Routines::Turn::Frame);
    lists[3].Run(&Component::OnAnimate, "OnAnimate");
    lists[1].Run(&Component::OnLateFrame, "OnLateFrame");
    RunStage(FrameStage::Render);
    GizmoDrawer::DrawAll();
    routines.Run(Routines::Turn::EndOfFrame);
    DestroyDoomed();
    // After the destruction, so that what this frame retired goes too.
    base::FreeRetired();
    inFrame = false;
}

void Frame::Step(float seconds) {
    if (!std::isfinite(seconds) || seconds < 0) throw base::ArgumentError("a frame can't have that length");
    FrameLoop& loop = FrameLoop::Get();
    if (base::Clock::IsManual()) {
        // The manual clock takes whole milliseconds, and the rest is carried over: three frames of
        // 1/60 s advance it by 16, 17 and 17. The 1e-3 makes up for rounding, as 0.01f * 1000 lies
        // just below 10 and would count as 9.
        loop.manualRemainder += static_cast<double>(seconds) * 1000;
        const double whole = std::floor(loop.manualRemainder + 1e-3);
        base::Clock::Advance(static_cast<std::int64_t>(whole));
        loop.manualRemainder -= whole;
    }
    loop.Step(seconds, seconds);
}

void Frame::Step() {
    FrameLoop& loop = FrameLoop::Get();
    const double real = base::Clock::SteadySeconds();
    // A negative lastReal means that no frame was measured yet, so this one has no length.
    const double seconds = loop.lastReal < 0 ? 0 : real - loop.lastReal;
    loop.lastReal = real;
    // After a stall of 2 seconds unscaled time gains 2, but game time a third of a second before
    // scaling.
    loop.Step(seconds, std::min(seconds, LongestGameFrame));
}

void Frame::Run() {
    using namespace std::chrono;
    auto next = steady_clock::now();
    while (!IsQuitting()) {
        Step();
        const int rate = Time::TargetFrameRate();
        if (rate <= 0) continue;
        // A late frame moves the schedule to the present, so lost time isn't made up by a burst of
        // frames without sleep.
        next = std::max(next + nanoseconds(1'000'000'000 / rate), steady_clock::now());
        std::this_thread::sleep_until(next);
    }
    Shutdown();
}

void Frame::Join(FrameStage stage, base::Delegate<void()> work) {
    FrameLoop::Get().stages[static_cast<std::size_t>(stage)].push_back(std::move(work));
}

void Frame::SetPaused(bool paused) { Node::NotifyAll(&Component::OnPaused, paused); }

void Frame::RequestQuit() { FrameLoop::Get().quitting = true; }
bool Frame::IsQuitting() { return FrameLoop::Get().quitting; }

// Quitting is set first, so hooks that run during the teardown can see it. Nodes end before the
// adopted objects, whose set is read anew each round because destroying one may change it.
void Frame::Shutdown() {
    FrameLoop& loop = FrameLoop::Get();
    loop.quitting = true;
    Node::EndAll();
    while (!loop.adopted.empty()) DestroyNow(*loop.adopted.begin());
    loop.shutdownRegistered = false; // for what the clearing of other statics makes
    base::FreeRetired();
}

float Time::Now() { return static_cast<float>(FrameLoop::Get().now); }
float Time::Delta() {
    const FrameLoop& loop = FrameLoop::Get();
    return static_cast<float>(loop.inFixedStep ? loop.fixedDelta : loop.delta);
}
float Time::UnscaledNow() { return static_cast<float>(FrameLoop::Get().unscaledNow); }
float Time::UnscaledDelta() { return static_cast<float>(FrameLoop::Get().unscaledDelta); }
float Time::Real() { return static_cast<float>(base::Clock::SteadySeconds() - FrameLoop::Get().realStart); }
float Time::FixedNow() { return static_cast<float>(FrameLoop::Get().fixedNow); }
float Time::FixedDelta() { return static_cast<float>(FrameLoop::Get().fixedDelta); }
void Time::SetFixedDelta(float seconds) {
    if (!std::isfinite(seconds) || seconds < ShortestFixedStep)
        throw base::ArgumentError("a fixed step can't have that length");
    FrameLoop::Get().fixedDelta = seconds;
}
float Time::Scale() { return static_cast<float>(FrameLoop::Get().scale); }
void Time::SetScale(float scale) {
    // Written this way round, the test rejects NaN as well.
    if (!(scale >= 0)) throw base::ArgumentError("the time scale can't be negative");
    FrameLoop::Get().scale = std::min(scale, HighestScale);
}
int Time::FrameCount() { return FrameLoop::Get().frameCount; }
int Time::TargetFrameRate() { return FrameLoop::Get().targetFrameRate; }
void Time::SetTargetFrameRate(int framesPerSecond) { FrameLoop::Get().targetFrameRate = framesPerSecond; }
void Time::SetNow(float seconds) {
    FrameLoop& loop = FrameLoop::Get();
    // Both move together; if now alone jumped from 0 to 100, the next frame would run 5000 fixed
    // steps of 0.02.
    loop.now = loop.fixedNow = seconds;
}

} // namespace engine
