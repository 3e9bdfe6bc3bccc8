/*
 * Runs each body on its own thread and joins that thread from the owner's Stop or from the
 * shutdown reset. Worker, token and thread share one WorkerState, which lives until the last of
 * them lets go. Runs lists the states that still need a join, so the reset also reaches a thread
 * whose Worker is gone.
 */
#include "engine/core/Worker.h"

#include "base/Log.h"
#include "base/Statics.h"

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <pthread.h>
#include <thread>
#include <vector>

namespace engine {

/// One run of a worker.
struct WorkerState {
    std::mutex mutex;
    std::condition_variable asked;
    std::atomic<bool> isStopped{false}, isRunning{true};
    std::mutex threadMutex; // its owner and the reset may both wait for it
    std::thread thread;

    void Ask() {
        // The flag changes under the mutex, or a Sleep between its test and its wait would miss
        // the wake-up.
        const std::lock_guard lock(mutex);
        isStopped = true;
        asked.notify_all();
    }
    void Join() {
        const std::lock_guard lock(threadMutex);
        if (thread.joinable()) thread.join();
    }
};

namespace {

using StatePtr = std::shared_ptr<WorkerState>;

thread_local const WorkerState* ownState = nullptr;

/// The runs that nobody has waited for yet.
class Runs {
public:
    static Runs& Get() {
        static auto* runs = new Runs;
        return *runs;
    }
    void Add(StatePtr state) {
        const std::lock_guard lock(mutex_);
        states_.push_back(std::move(state));
        // The flag keeps this to one registration until StopAll has run and cleared it.
        if (!std::exchange(isKnownToReset_, true))
            base::Statics::OnReset(base::ResetStage::Shutdown, [this] { StopAll(); });
    }
    void Remove(const StatePtr& state) {
        const std::lock_guard lock(mutex_);
        std::erase(states_, state);
    }

private:
    void StopAll() {
        std::unique_lock lock(mutex_);
        while (!states_.empty()) { // one that ends may still start others
            const std::vector<StatePtr> states = std::exchange(states_, {});
            // Unlocked while joining, since a body that starts or stops another worker needs this
            // mutex to come to its end.
            lock.unlock();
            // All are asked before the first join, so they wind down side by side.
            for (const StatePtr& state : states) state->Ask();
            for (const StatePtr& state : states) state->Join();
            lock.lock();
        }
        isKnownToReset_ = false;
    }

    std::mutex mutex_;
    std::vector<StatePtr> states_;
    bool isKnownToReset_ = false;
};

} // namespace

bool StopToken::IsStopped() const { return state_ && state_->isStopped; }

bool StopToken::Sleep(int milliseconds) const {
    const std::chrono::milliseconds time(milliseconds);
    if (!state_) {
        std::this_thread::sleep_for(time);
        return true;
    }
    std::unique_lock lock(state_->mutex);
    return !state_->asked.wait_for(lock, time, [this] { return IsStopped(); });
}

void Worker::Start(std::string name, Body body) {
    Stop();
    state_ = std::make_shared<WorkerState>();
    // Held until the thread is set: a reset that finds the state in the list before that waits in
    // Join instead of seeing nothing to join.
    const std::lock_guard lock(state_->threadMutex);
    Runs::Get().Add(state_);
    state_->thread = std::thread([state = state_, name = std::move(name), body = std::move(body)] {
        constexpr std::size_t longestName = 15;
        ownState = state.get();
        // Linux takes at most 15 characters and refuses a longer name, so it is cut here; the log
        // gets the whole one.
        pthread_setname_np(pthread_self(), name.substr(0, longestName).c_str());
        base::Guard(name.c_str(), [&] { body(StopToken(state)); });
        state->isRunning = false;
    });
}

void Worker::AskToStop() {
    if (state_) state_->Ask();
}

void Worker::Stop() {
    AskToStop();
    // A thread can't join itself. The state stays, so a later Stop from outside still waits for
    // the end.
    if (!state_ || state_.get() == ownState) return;
    state_->Join();
    Runs::Get().Remove(std::exchange(state_, nullptr));
}

bool Worker::IsRunning() const { return state_ && state_->isRunning; }

} // namespace engine
