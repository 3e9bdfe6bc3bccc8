#pragma once

#include "script/host/UIEventManager.h"

// For the source files that tell the scripts of the server's messages.

namespace Client {

using Com::Define::UI_EVENT_TYPE;
using enum UI_EVENT_TYPE;

/// A value as scripts may keep it: a message goes back to its pool and a record changes, so they get copies.
template<class T>
decltype(auto) ToKeep(const T& value) {
    if constexpr (requires(T & copy) { copy.CopyFrom(value); }) {
        auto copy = std::make_shared<T>();
        copy->CopyFrom(value);
        return base::ObjectRef(std::move(copy));
    } else {
        return value;
    }
}

/// Nothing is copied while nobody listens.
template<class... A>
void Raise(UI_EVENT_TYPE event, const A&... args) {
    auto* events = Com::Manager::UIEventManager::Current();
    if (events && events->IsHandled(event)) events->OnGameEvent(event, ToKeep(args)...);
}

} // namespace Client
