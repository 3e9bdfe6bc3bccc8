/*
 * Runs a caller's update on a worker thread and carries the values set there back to the main
 * thread. SetValue stores and marks a value under a mutex; a routine takes the marked ones once a
 * frame and hands them to onChangeValue. Worker, routine and object each hold the same shared
 * state, so it outlasts whichever ends first. Start must come before any SetValue that matters, as
 * it clears the values.
 */
#include "common/time/CVexaSyncThread.h"

#include "base/Log.h"
#include "common/objects/SceneComponents.h"
#include "engine/core/Routine.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

/// What the thread, the routine of the main thread and the object have in common. The callables are called without the
/// lock.
struct CVexaSyncThread::Shared {
    mutable std::mutex mutex;
    std::condition_variable released;
    State state = State::Start;
    bool isSignalled = false;
    bool mIsLoopUpdate = false;
    int starts = 0; // the routine of an earlier start ends by it
    base::Variant mStartupParameter;
    Process onThreadUpdate, onThreadEnd;
    std::function<void(const std::string&, const base::Variant&)> onChangeValue;
    std::map<std::string, CSyncValue> mSyncDatas;
    std::thread mThread;

    void Stop() {
        std::unique_lock lock(mutex);
        if (state == State::Stop) return;
        state = State::Stop;
        onThreadUpdate = nullptr;
        // Taking the callable out under the lock makes it run at most once per Start, whichever
        // thread calls Stop first.
        const Process end = std::exchange(onThreadEnd, nullptr);
        const base::Variant parameter = std::exchange(mStartupParameter, {});
        isSignalled = true; // a loop that is held must see that it's over
        released.notify_all();
        // The end process may call SetValue or ThreadState, which lock this same mutex. It isn't
        // recursive, so holding it here would deadlock.
        lock.unlock();
        if (end) end(parameter);
    }

    void OnExcuteThread() {
        std::unique_lock lock(mutex);
        if (state == State::Stop) return;
        if (!onThreadUpdate) {
            lock.unlock();
            return Stop();
        }
        do {
            state = State::Running;
            // The flag isn't reset after the wait, so a loop runs freely until Pause clears it.
            if (mIsLoopUpdate) released.wait(lock, [this] { return isSignalled; });
            // A copy, because Stop and OnQuit may clear onThreadUpdate while the update runs
            // without the lock.
            const Process update = onThreadUpdate;
            const base::Variant parameter = mStartupParameter;
            lock.unlock();
            if (update) base::Guard("CVexaSyncThread", [&] { update(parameter); });
            lock.lock();
        } while (mIsLoopUpdate && onThreadUpdate && (state == State::Running || state == State::Pause));
    }

    /// The changed values, the last key first, without their marks.
    std::vector<std::pair<std::string, base::Variant>> TakeChanges() {
        // Copying and unmarking under one lock loses no change: a value marked afterwards goes out
        // in the next frame. Several changes to one key between two frames come out as one, with
        // the last value.
        std::lock_guard lock(mutex);
        std::vector<std::pair<std::string, base::Variant>> changes;
        for (auto entry = mSyncDatas.rbegin(); entry != mSyncDatas.rend(); ++entry) {
            if (!entry->second.IsChange()) continue;
            changes.emplace_back(entry->first, entry->second.Value());
            entry->second.EndChange();
        }
        return changes;
    }
    bool IsCurrent(int start) const {
        std::lock_guard lock(mutex);
        // After a restart the state alone would let the old routine go on beside the new one; the
        // start number ends it.
        return start == starts && state != State::Stop;
    }

    static engine::Routine OnSync(std::shared_ptr<Shared> self, int start) {
        while (self->IsCurrent(start)) {
            for (const auto& [key, value] : self->TakeChanges())
                if (self->onChangeValue) base::Guard("onChangeValue", [&] { self->onChangeValue(key, value); });
            co_await engine::NextFrame();
        }
    }
};

CVexaSyncThread::CVexaSyncThread() : shared_(std::make_shared<Shared>()) {}

CVexaSyncThread::~CVexaSyncThread() { OnQuit(); }

void CVexaSyncThread::OnQuit() {
    {
        std::lock_guard lock(shared_->mutex);
        shared_->isSignalled = true;
        shared_->onThreadUpdate = nullptr;
        shared_->state = State::Stop;
    }
    shared_->released.notify_all();
    // The lock is released by now, since the worker needs it to leave its loop and the join would
    // otherwise wait forever.
    std::thread& thread = shared_->mThread;
    if (!thread.joinable()) return;
    // A thread can't join itself, and destroying a joinable std::thread ends the program, so it is
    // detached.
    if (thread.get_id() == std::this_thread::get_id())
        thread.detach();
    else
        thread.join();
}

void CVexaSyncThread::Start(base::Variant startupParameter, Process processUpdate, Process processEnd,
                            bool bLoopUpdate) {
    if (ThreadState() == State::Running) Stop();
    int start;
    {
        std::lock_guard lock(shared_->mutex);
        shared_->onThreadUpdate = std::move(processUpdate);
        shared_->onThreadEnd = std::move(processEnd);
        shared_->onChangeValue = onChangeValue;
        shared_->state = State::Start;
        shared_->mSyncDatas.clear();
        shared_->mIsLoopUpdate = bLoopUpdate;
        shared_->mStartupParameter = std::move(startupParameter);
        shared_->isSignalled = true;
        start = ++shared_->starts;
        // A thread whose function has returned still counts as joinable until it is joined. A new
        // one waits at the mutex until this block ends, so it sees all the fields set above.
        if (!shared_->mThread.joinable())
            shared_->mThread = std::thread([shared = shared_] { shared->OnExcuteThread(); });
    }
    shared_->released.notify_all();
    Common::CoroutineManager::Instance()->StartRoutine(Shared::OnSync(shared_, start));
}

void CVexaSyncThread::Stop() { shared_->Stop(); }

void CVexaSyncThread::Pause(bool bPause) {
    {
        std::lock_guard lock(shared_->mutex);
        shared_->isSignalled = !bPause;
        if (!bPause && shared_->state != State::Stop) shared_->state = State::Running;
    }
    shared_->released.notify_all();
}

CVexaSyncThread::State CVexaSyncThread::ThreadState() const {
    std::lock_guard lock(shared_->mutex);
    return shared_->state;
}

void CVexaSyncThread::SetValue(const std::string& key, base::Variant value, bool markChange) {
    std::lock_guard lock(shared_->mutex);
    CSyncValue& entry = shared_->mSyncDatas[key];
    entry.Set(std::move(value));
    // Without markChange a mark still waiting is removed too: 5 set with it and then 6 without it,
    // before the routine looks again, reports nothing.
    markChange ? entry.Sign() : entry.EndChange();
}

base::Variant CVexaSyncThread::GetValue(const std::string& key) const {
    std::lock_guard lock(shared_->mutex);
    const auto found = shared_->mSyncDatas.find(key);
    return found == shared_->mSyncDatas.end() ? base::Variant() : found->second.Value();
}
