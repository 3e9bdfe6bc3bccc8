#pragma once

#include "base/Tracked.h"

#include <array>
#include <cstring>
#include <memory>
#include <vector>

namespace base {

template<class Sig>
class Delegate;

/// A callable that can be compared: equal to another with the same object and operation; a lambda equals only its own
/// copies. It does nothing (and returns a default value) when it is empty or its tracked object was destroyed; bound
/// with ThisLife, also once that object has gone back to its pool. Bind timers, path results and end handlers so.
template<class R, class... A>
class Delegate<R(A...)> {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template<class T, class C, class... P>
    Delegate(T* object, R (C::*operation)(P...)) : Delegate(object, operation, Watch::Existence) {}
    template<class T, class C, class... P>
    Delegate(const T* object, R (C::*operation)(P...) const)
        : Delegate(const_cast<T*>(object), operation, Watch::Existence) {}
    template<class T, class Op>
    static Delegate ThisLife(T* object, Op operation) {
        return Delegate(object, operation, Watch::Life);
    }

    Delegate(R (*function)(A...)) {
        if (!function) return;
        Store(function);
        stub_ = [](const Delegate& self, A... args) -> R {
            return self.template Load<R (*)(A...)>()(std::forward<A>(args)...);
        };
    }

    /// Any other callable; move-only ones too. Copies of the delegate share it.
    template<class F,
             class = std::enable_if_t<std::is_class_v<std::decay_t<F>> && !std::is_same_v<std::decay_t<F>, Delegate> &&
                                      std::is_invocable_r_v<R, std::decay_t<F>&, A...>>>
    Delegate(F&& callable) : callable_(std::make_shared<std::decay_t<F>>(std::forward<F>(callable))) {
        stub_ = [](const Delegate& self, A... args) -> R {
            return (*static_cast<std::decay_t<F>*>(self.callable_.get()))(std::forward<A>(args)...);
        };
    }

    /// Binds the callable's effect to an owner: nothing happens once that life of the owner has ended.
    template<class T, class F>
    static Delegate Guarded(T* owner, F&& callable) {
        Delegate result(std::forward<F>(callable));
        result.WatchObject(owner, Watch::Life);
        return result;
    }

    /// Works on a copy: the callable may replace or drop the delegate that holds it.
    R operator()(A... args) const {
        if (!stub_ || !OwnerLives()) return R();
        if (!callable_) return stub_(*this, std::forward<A>(args)...);
        const Delegate held(*this);
        return held.stub_(held, std::forward<A>(args)...);
    }

    explicit operator bool() const { return stub_ != nullptr; }
    /// False once the call would do nothing.
    bool IsLive() const { return stub_ && OwnerLives(); }
    void Reset() { *this = Delegate(); }

    friend bool operator==(const Delegate& a, const Delegate& b) {
        return a.object_ == b.object_ && a.callable_ == b.callable_ && a.operation_ == b.operation_ &&
               !a.stub_ == !b.stub_ && a.IsOrphan() == b.IsOrphan();
    }
    friend bool operator==(const Delegate& a, std::nullptr_t) { return !a.stub_; }

private:
    enum class Watch : std::uint8_t { Nothing, Existence, Life };
    using Stub = R (*)(const Delegate&, A...);

    /// Keeps the address that the operation's own class has, which is the same through whatever class the object came.
    template<class T, class C, class F>
    Delegate(T* object, F C::*operation, Watch watch) : object_(static_cast<C*>(object)) {
        if (!object) ThrowNullReference("delegate without object");
        Store(operation);
        stub_ = [](const Delegate& self, A... args) -> R {
            return (static_cast<C*>(self.object_)->*self.template Load<F C::*>())(std::forward<A>(args)...);
        };
        WatchObject(object, watch);
    }

    template<class T>
    void WatchObject(T* object, Watch watch) {
        if constexpr (requires { object->Life(); }) {
            owner_ = object->Life();
            watch_ = watch;
        }
    }
    /// Its object was destroyed, and another one may have the address by now.
    bool IsOrphan() const { return watch_ != Watch::Nothing && !owner_.Exists(); }
    bool OwnerLives() const {
        return watch_ == Watch::Nothing || (watch_ == Watch::Life ? owner_.IsCurrent() : owner_.Exists());
    }
    template<class Op>
    void Store(Op operation) {
        static_assert(sizeof(Op) <= sizeof(operation_));
        std::memcpy(operation_.data(), &operation, sizeof operation);
    }
    template<class Op>
    Op Load() const {
        Op operation;
        std::memcpy(&operation, operation_.data(), sizeof operation);
        return operation;
    }

    Stub stub_ = nullptr;
    void* object_ = nullptr;
    std::array<std::uintptr_t, 2> operation_{};
    Life owner_;
    Watch watch_ = Watch::Nothing;
    std::shared_ptr<void> callable_;
};

/// Handlers called in order of registration. A handler may add or remove handlers while it runs: added ones are
/// reached by the same call, removed ones are skipped. One that throws does not keep the others from their call.
template<class... A>
class EventList {
public:
    using Handler = Delegate<void(A...)>;

    void Add(Handler handler) {
        if (depth_ == 0 && handlers_.size() == handlers_.capacity()) Compact();
        handlers_.push_back(std::move(handler));
    }
    /// Removes the first equal handler. Those whose owner has ended count as removed.
    bool Remove(const Handler& handler) {
        for (auto& present : handlers_) {
            if (!present.IsLive() || !(present == handler)) continue;
            present.Reset();
            if (depth_ == 0) Compact();
            return true;
        }
        return false;
    }
    void Clear() {
        for (auto& handler : handlers_) handler.Reset();
        if (depth_ == 0) handlers_.clear();
    }
    bool IsEmpty() const {
        for (const auto& handler : handlers_)
            if (handler.IsLive()) return false;
        return true;
    }
    void Raise(A... args);

private:
    void Compact() {
        std::erase_if(handlers_, [](const Handler& h) { return !h.IsLive(); });
    }

    std::vector<Handler> handlers_;
    int depth_ = 0;
};

/// Logs the exception being handled; defined with the log.
void LogCaughtException(const char* where) noexcept;

template<class... A>
void EventList<A...>::Raise(A... args) {
    if (handlers_.empty()) return;
    ++depth_;
    for (std::size_t i = 0; i < handlers_.size(); ++i) {
        if (!handlers_[i]) continue;
        const Handler handler = handlers_[i];
        try {
            handler(args...);
        } catch (...) {
            LogCaughtException("event handler");
        }
    }
    if (--depth_ == 0) Compact();
}

} // namespace base
