#pragma once

#include "engine/canvas/Widgets.h"

/// Lets the device's own dialog fill the input field of its node, in place of the keyboard. On Android only.
class UIAndroidInput final : public engine::Component, public engine::PointerHandler {
public:
    /// The one that waits for its text; null while none does.
    static inline base::Ref<UIAndroidInput> instance;

    void OnInputResult(const std::string& result);

    /// Shows the dialog without a field. The callback hears of every text until there is another one.
    static void ShowEdit(const std::string& text, base::Delegate<void(const std::string& result)> callback);
    static void ShowEdit_End(const std::string& result);

    bool Handles(engine::PointerKind kind) const override { return kind == engine::PointerKind::Click; }
    void OnPointer(engine::PointerKind kind, engine::PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("m_Input", m_Input);
        v("m_MeshTextInput", m_MeshTextInput);
    }

protected:
    void OnAdded() override;

private:
    void FindFields();
    /// The one that takes the text; the plain one comes first.
    engine::InputField* Field() const;

    base::Ref<engine::InputField> m_Input; // none: that of its node
    base::Ref<engine::MeshInputField> m_MeshTextInput;
};
