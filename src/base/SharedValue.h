#pragma once

#include "base/Statics.h"

#include <memory>
#include <mutex>
#include <utility>

namespace base {

/// A process-wide setting that the main thread replaces while other threads read it. Statics::Reset brings back its
/// first value.
template<class T>
class SharedValue {
public:
    explicit SharedValue(T initial) : initial_(std::move(initial)), value_(initial_) {}

    T Get() const {
        const std::lock_guard lock(mutex_);
        return value_;
    }
    SharedValue& operator=(T value) {
        const std::lock_guard lock(mutex_);
        value_ = std::move(value);
        if (!std::exchange(isChanged_, true)) Statics::OnReset(ResetStage::Base, [this] { Restore(); });
        return *this;
    }
    friend bool operator==(const SharedValue& a, const T& b) { return a.Get() == b; }

private:
    void Restore() {
        const std::lock_guard lock(mutex_);
        value_ = initial_;
        isChanged_ = false;
    }

    mutable std::mutex mutex_;
    const T initial_;
    T value_;
    bool isChanged_ = false;
};

} // namespace base
