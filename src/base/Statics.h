#pragma once

#include <functional>
#include <memory>

namespace base {

/// What is cleared first when the program ends or a test starts afresh. Shutdown runs the last hooks of the scene,
/// while everything else still lives.
enum class ResetStage { Shutdown, Scripts, World, Presentation, Resources, Logic, Engine, Base };

/// Everything process-wide registers how it is cleared, when it first comes to life. Nothing is left to the
/// destruction of statics.
class Statics {
public:
    /// The call is made once, at the next Reset, and then forgotten. Within a stage the latest comes first. From any
    /// thread.
    static void OnReset(ResetStage stage, std::function<void()> clear);
    static void Reset();
};

/// A process-wide object, created on first use and destroyed by Statics::Reset.
template<class T, ResetStage Stage>
class StaticSlot {
public:
    template<class... A>
    T& Get(A&&... args) {
        if (!object_) {
            Statics::OnReset(Stage, [this] { object_.reset(); });
            object_ = std::make_unique<T>(std::forward<A>(args)...);
        }
        return *object_;
    }
    T* Peek() const { return object_.get(); }
    /// Hands the object over; the next use makes a new one.
    std::unique_ptr<T> Take() { return std::move(object_); }

private:
    std::unique_ptr<T> object_;
};

} // namespace base
