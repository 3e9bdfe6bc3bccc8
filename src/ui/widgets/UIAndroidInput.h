#pragma once

#include "engine/canvas/Widgets.h"

/// Stand-in: lets the device's own dialog fill the input field of its node.
class UIAndroidInput final : public engine::Component {
public:
    /// The one that waits for its text; null while none does.
    static inline base::Ref<UIAndroidInput> instance;

    void OnInputResult(const std::string& result) {
        if (auto* input = GetNode()->Get<engine::InputField>()) input->SetText(result);
    }
};
