#pragma once

#include "app/boot/View.h"

namespace engine {
class Selectable;
}

/// A panel that a script drives: it copies widgets for it, and tells it when it is switched off.
class BaseLuaBehaviour : public View {
public:
    /// An active copy at the top of the tree; null without a source.
    static engine::Node* CloneGameObject(engine::Node* source);
    /// An active copy of a button or toggle below the parent, with that name and label. Null, with a warning, without a
    /// source or a parent.
    static engine::Node* CloneWidget(engine::Selectable* source, engine::Node* parent, const std::string& name,
                                     const std::string& label);
    void AddDisableCall(base::Delegate<void()> call) { _disableCall = std::move(call); }

protected:
    void OnDisabled() override { _disableCall(); }
    void OnDestroyed() override;

private:
    base::Delegate<void()> _disableCall;
};
