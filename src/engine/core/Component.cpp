/*
 * Drives a component's life from its own flags and those of its node. SetEnabled and End both go
 * through Sync, which runs OnAdded once, tells OnEnabled or OnDisabled when the wanted state
 * differs from the last one told, and moves the component into or out of the frame loop's lists.
 * Destruction then adds OnDestroyed and ends the routines.
 */
#include "engine/core/Component.h"

#include "base/Log.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/core/Routines.h"

namespace engine {

const std::string& Component::Name() const { return base::Deref(node_, "component without node").Name(); }
void Component::SetName(std::string name) { base::Deref(node_, "component without node").SetName(std::move(name)); }

void Component::SetEnabled(bool enabled) {
    if (enabled == enabled_) return;
    enabled_ = enabled;
    if (node_) Sync();
}

bool Component::IsActiveAndEnabled() const { return enabled_ && !IsEnded() && node_ && node_->active_; }

RoutineHandle Component::StartRoutine(Routine routine) {
    if (IsEnded()) throw base::InvalidOperation("a destroyed component can't start a routine");
    hasRoutines_ = true;
    return FrameLoop::Get().routines.Start(this, std::move(routine));
}

std::optional<base::Variant> Component::Call(std::string_view operation, const base::VariantList& arguments) {
    const base::ObjectRef self(this);
    return self.Type() ? self.Type()->Invoke(self.Get(), operation, arguments) : std::nullopt;
}

// The hooks may change component and node again, and so call Sync inside Sync. Each call compares what is with what
// should be, so the outer one finds its work done.
void Component::Sync() {
    if (node_->active_ && !IsEnded()) {
        // A Sync from inside OnAdded stops here; the outer call then reads the flags anew, so
        // OnEnabled can't overtake OnAdded.
        if (creation_ == Creation::Running) return;
        if (creation_ == Creation::Waiting) {
            creation_ = Creation::Running;
            base::Guard("OnAdded", [this] { OnAdded(); });
            // OnAdded may have destroyed the component, and Destroyed must stand.
            if (creation_ == Creation::Running) creation_ = Creation::Done;
        }
    }
    const bool on = IsActiveAndEnabled() && creation_ != Creation::Destroyed;
    if (on == on_) return;
    on_ = on;
    if (on) {
        JoinFrame();
        base::Guard("OnEnabled", [this] { OnEnabled(); });
    } else {
        LeaveFrame();
        base::Guard("OnDisabled", [this] { OnDisabled(); });
    }
}

void Component::JoinFrame() {
    FrameLoop& loop = FrameLoop::Get();
    // FrameLoop::Start calls OnFirstFrame and then this method again, which gets past here.
    if (!started_) {
        loop.toStart.push_back(this);
        return;
    }
    // Bit and list share a number: EachFixedStep is 4, or 1 << 2, so it joins lists[2].
    for (std::size_t kind = 0; kind < loop.lists.size(); ++kind)
        if (wanted_ & 1 << kind) loop.lists[kind].Add(this);
}

void Component::LeaveFrame() {
    if (started_)
        for (FrameList& list : FrameLoop::Get().lists) list.Remove(this);
}

void Component::RunDestroyHook() {
    // Waiting means that OnAdded never ran; Destroyed keeps the hook from coming twice.
    if (creation_ == Creation::Waiting || creation_ == Creation::Destroyed) return;
    creation_ = Creation::Destroyed;
    base::Guard("OnDestroyed", [this] { OnDestroyed(); });
}

void Component::End() {
    // Comes first, so that a due OnDisabled precedes OnDestroyed.
    Sync();
    RunDestroyHook();
    std::erase(node_->components_, this);
    Retire();
}

void Component::Retire() {
    if (hasRoutines_) FrameLoop::Get().routines.EndOf(this);
    RetireThis();
}

} // namespace engine
