#pragma once

#include "engine/core/Component.h"

namespace Com::Base {

/// Base of the client's own components. The engine's notifications are the virtual hooks of engine::Component.
class BaseKemoBehaviour : public engine::Component {
public:
    virtual bool IsActive() const { return IsActiveAndEnabled(); }
    /// By itself or with its node.
    bool IsDestroyed() const { return IsEnded(); }
};

} // namespace Com::Base
