/*
 * Keeps started coroutines in a list and resumes those whose wait is over. An await only notes in
 * the promise what is awaited; Run checks that note against the turn, the clock or the operation,
 * and Resume lets the body go on to its next wait. End empties an entry but leaves it in the list,
 * and Run drops the empty ones after its pass, so indexes keep their meaning while bodies start
 * and stop others.
 */
#include "engine/core/Routine.h"

#include "base/Log.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Time.h"

namespace engine {

void Routine::promise_type::unhandled_exception() noexcept { base::LogCaughtException("routine"); }

void Routine::promise_type::WaitFor(GameSeconds time) {
    wait = Wait::Time;
    // At 10.0 a wait of 0.5 ends at 10.5. A wait of 0 is over at once, but the frame check in Run
    // still holds it until the next frame.
    until = FrameLoop::Get().now + time.seconds;
}

void Routine::promise_type::WaitFor(const std::shared_ptr<const Operation>& awaited) {
    base::Deref(awaited, "routine waits for no operation");
    wait = Wait::Operation;
    operation = awaited;
}

bool RoutineHandle::IsRunning() const { return id_ != 0 && FrameLoop::Get().routines.IsRunning(id_); }
void RoutineHandle::Stop() {
    if (id_ != 0) FrameLoop::Get().routines.Stop(id_);
}

Routines::~Routines() {
    for (Entry& entry : entries_) End(entry);
}

RoutineHandle Routines::Start(Component* owner, Routine routine) {
    const std::uint64_t id = ++lastId_;
    entries_.push_back({id, owner, std::exchange(routine.handle_, nullptr), false, false});
    // The body runs up to its first wait before the caller gets the handle, so a short routine may
    // have ended by then.
    Resume(entries_.size() - 1);
    return RoutineHandle(id);
}

bool Routines::IsRunning(std::uint64_t id) const {
    for (const Entry& entry : entries_)
        if (entry.id == id) return entry.handle && !entry.stopped;
    return false;
}

void Routines::Stop(std::uint64_t id) {
    for (Entry& entry : entries_)
        if (entry.id == id) return End(entry);
}

void Routines::EndOf(const Component* owner) {
    // Goes by index because locals destroyed in End may start a routine, and the growing list
    // would break an iterator.
    for (std::size_t i = 0; i < entries_.size(); ++i)
        if (entries_[i].owner == owner) End(entries_[i]);
}

void Routines::End(Entry& entry) {
    entry.stopped = true;
    if (entry.resumed) return; // it ends itself: Resume frees it
    // its locals may start and stop routines as they go
    if (const Routine::Handle handle = std::exchange(entry.handle, nullptr)) handle.destroy();
}

void Routines::Resume(std::size_t index) {
    const Routine::Handle handle = entries_[index].handle;
    // While this is set, End only marks the entry: a coroutine must not be destroyed while it
    // runs.
    entries_[index].resumed = true;
    entries_[index].frame = Time::FrameCount();
    handle.promise().operation.reset();
    handle.resume();
    Entry& entry = entries_[index]; // routines started meanwhile may have moved the list
    entry.resumed = false;
    if (entry.stopped || handle.done()) End(entry);
}

void Routines::Run(Turn turn) {
    using Wait = Routine::promise_type::Wait;
    const std::size_t count = entries_.size(); // what starts meanwhile has had its turn
    for (std::size_t i = 0; i < count; ++i) {
        if (!entries_[i].handle) continue;
        const Routine::promise_type& promise = entries_[i].handle.promise();
        if ((promise.wait == Wait::EndOfFrame) != (turn == Turn::EndOfFrame)) continue;
        if (turn == Turn::Delivered && promise.wait != Wait::Operation) continue;
        if (turn == Turn::Frame && entries_[i].frame == Time::FrameCount()) continue; // ran earlier in this frame
        if (promise.wait == Wait::Time && FrameLoop::Get().now < promise.until) continue;
        if (promise.wait == Wait::Operation && !promise.operation->IsDone()) continue;
        Resume(i);
    }
    std::erase_if(entries_, [](const Entry& entry) { return !entry.handle; });
}

} // namespace engine
