#pragma once

#include "base/Delegate.h"
#include "common/objects/ICleanup.h"

#include <ranges>
#include <utility>

/// Starts and stops runners, timers, tweens and marked objects through any kind of pointer, and through lists and maps
/// of such pointers. Nothing happens for null.
class CleanupFunc {
public:
    static void Active(const base::Delegate<void()>& callback) { callback(); }
    template<class T>
    static void Active(const T& held) {
        Each(held, [](auto& runner) { runner.Active(); });
    }

    /// Leaves the pointer null and the collection empty; it is so already while the runners stop.
    template<class T>
    static void Cleanup(T& held) {
        CleanupKept(std::exchange(held, T()));
    }
    static void Cleanup(base::Delegate<void()>& callback) { callback.Reset(); }
    /// The holder keeps what it has.
    template<class T>
    static void CleanupKept(const T& held) {
        Each(held, [](auto& runner) { runner.Cleanup(); });
    }

private:
    /// Keys and values that are no runners are passed over.
    template<class T, class F>
    static void Each(const T& held, const F& call) {
        if constexpr (requires { (*held).Cleanup(); }) {
            if (held) call(*held);
        } else if constexpr (requires { held.second; }) {
            Each(held.first, call);
            Each(held.second, call);
        } else if constexpr (std::ranges::range<T>) {
            for (const auto& element : held) Each(element, call);
        }
    }
};
