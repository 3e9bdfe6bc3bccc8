#pragma once

#include "engine/core/Operation.h"

#include <coroutine>
#include <cstdint>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

class Component;

// What a routine can wait for, beside an operation.
struct NextFrame {};
struct EndOfFrame {};
/// Game time; at least until the next frame.
struct GameSeconds {
    float seconds;
};

/// A C++20 coroutine that runs across frames, started with Component::StartRoutine:
///
///     Routine Copy() {
///         auto request = Web::Get(url);
///         co_await request;
///         co_await GameSeconds{0.5f};
///     }
///
/// g++ 12 miscompiles some forms. So let `co_await` stand alone as a statement, name an operation or a lambda before
/// waiting for it, and pass parameters by value.
class Routine {
public:
    struct promise_type {
        enum class Wait : std::uint8_t { NextFrame, EndOfFrame, Time, Operation };
        Wait wait = Wait::NextFrame;
        double until = 0;
        std::shared_ptr<const Operation> operation; // kept here: what is awaited owns nothing

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() noexcept;

        template<class T>
        std::suspend_always await_transform(T&& awaited) {
            static_assert(std::is_lvalue_reference_v<T> || std::is_trivially_destructible_v<std::remove_cvref_t<T>>,
                          "name the operation before waiting for it: g++ 12 destroys such temporaries twice");
            WaitFor(awaited);
            return {};
        }

    private:
        void WaitFor(NextFrame) { wait = Wait::NextFrame; }
        void WaitFor(EndOfFrame) { wait = Wait::EndOfFrame; }
        void WaitFor(GameSeconds time);
        void WaitFor(const std::shared_ptr<const Operation>& awaited);
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    ~Routine() {
        if (handle_) handle_.destroy();
    }

private:
    friend class Routines;
    explicit Routine(Handle handle) : handle_(handle) {}
    Handle handle_;
};

/// Names a started routine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const;
    /// Nothing happens when it has ended. A routine may stop itself: it then ends at its next wait.
    void Stop();

private:
    friend class Routines;
    explicit RoutineHandle(std::uint64_t id) : id_(id) {}
    std::uint64_t id_ = 0;
};

} // namespace engine
