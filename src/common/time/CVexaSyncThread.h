#pragma once

#include "base/Variant.h"

#include <functional>
#include <memory>
#include <string>

/// A value with the mark that it changed.
class CSyncValue {
public:
    bool IsChange() const { return mIsChange; }
    const base::Variant& Value() const { return mValue; }
    void Set(base::Variant value) { mValue = std::move(value); }
    void Sign() { mIsChange = true; }
    void EndChange() { mIsChange = false; }

private:
    base::Variant mValue;
    bool mIsChange = false;
};

/// Runs an update on a thread of its own, once or in a loop that can be held, and reports the values that changed there
/// on the main thread, once per frame. What crosses are plain values: no engine object, nothing of a script.
///
/// There is one thread in the life of an object: once its update has ended, Start runs none again. The destructor waits
/// for an update that is running.
class CVexaSyncThread {
public:
    enum class State { Start = 0, Running = 1, Pause = 2, Stop = 3 };
    using Process = std::function<void(const base::Variant& startupParameter)>;

    CVexaSyncThread();
    virtual ~CVexaSyncThread();
    CVexaSyncThread(const CVexaSyncThread&) = delete;
    CVexaSyncThread& operator=(const CVexaSyncThread&) = delete;

    void Start(base::Variant startupParameter, Process processUpdate, Process processEnd, bool bLoopUpdate);
    /// Calls the end process. The loop ends with the update that is running. From either thread.
    void Stop();
    /// Holds a loop before its next update, or lets it go on.
    void Pause(bool bPause);
    State ThreadState() const;

    // From either thread.
    void SetValue(const std::string& key, base::Variant value, bool markChange);
    /// None for a missing key.
    base::Variant GetValue(const std::string& key) const;

    /// Set it before Start. From the last key to the first.
    std::function<void(const std::string& key, const base::Variant& value)> onChangeValue;

protected:
    /// Ends the thread.
    void OnQuit();

private:
    struct Shared;
    std::shared_ptr<Shared> shared_;
};
