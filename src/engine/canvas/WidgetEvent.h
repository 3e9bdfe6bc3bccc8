#pragma once

#include "base/Delegate.h"
#include "base/Log.h"

#include <memory>
#include <vector>

namespace engine {

/// What a widget tells others. A call reaches those who listened when it began, whatever they do to the event: they may
/// even put a new one in its place (`button.onClick = {}`). A copy has listeners of its own from then on.
template<class... A>
class WidgetEvent {
public:
    using Listener = base::Delegate<void(A...)>;

    void Add(Listener listener) {
        auto longer = listeners_ ? std::make_shared<List>(*listeners_) : std::make_shared<List>();
        longer->push_back(std::move(listener));
        listeners_ = std::move(longer);
    }
    /// The first equal one.
    void Remove(const Listener& listener) {
        if (!listeners_) return;
        auto shorter = std::make_shared<List>(*listeners_);
        const auto found = std::find(shorter->begin(), shorter->end(), listener);
        if (found != shorter->end()) shorter->erase(found);
        listeners_ = std::move(shorter);
    }
    void Clear() { listeners_.reset(); }
    bool IsEmpty() const { return !listeners_ || listeners_->empty(); }

    /// What a listener throws ends the call and reaches the caller.
    void Invoke(A... arguments) const {
        const auto held = listeners_;
        if (!held) return;
        for (const Listener& listener : *held) listener(arguments...);
    }
    /// A listener that throws costs the others nothing.
    void Raise(A... arguments) const {
        const auto held = listeners_;
        if (!held) return;
        for (const Listener& listener : *held) base::Guard("widget event", [&] { listener(arguments...); });
    }

private:
    using List = std::vector<Listener>;
    std::shared_ptr<const List> listeners_; // never changed, only replaced
};

} // namespace engine
