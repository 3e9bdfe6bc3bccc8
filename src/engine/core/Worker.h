#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

struct WorkerState;

/// What the body of a worker knows of it: whether it has been asked to end.
class StopToken {
public:
    /// One that nobody can ask, for work that also runs without a worker.
    StopToken() = default;
    explicit StopToken(std::shared_ptr<WorkerState> state) : state_(std::move(state)) {}

    bool IsStopped() const;
    /// Real time. False, and at once, when the worker is asked to end.
    bool Sleep(int milliseconds) const;

private:
    std::shared_ptr<WorkerState> state_;
};

/// A thread that runs one body at a time, until that returns. What the body throws is logged. It hands over plain
/// values only: no Ref, no pooled object, nothing of a script.
///
/// The end of the object, and Statics::Reset before it clears anything else of the game, ask the body to end and wait
/// for it. So declare a worker behind the members that its body uses. The object itself belongs to one thread.
class Worker {
public:
    using Body = std::function<void(const StopToken& stop)>;

    Worker() = default;
    ~Worker() { Stop(); }
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    /// Stops the body before, if there is one. The name shows in the log and in debuggers.
    void Start(std::string name, Body body);
    /// Doesn't wait.
    void AskToStop();
    /// Asks and waits. Inside the body it only asks.
    void Stop();
    /// From Start until the body has returned.
    bool IsRunning() const;

private:
    std::shared_ptr<WorkerState> state_;
};

} // namespace engine
