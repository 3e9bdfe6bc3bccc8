/*
 * Hands the editing of text to the device's dialog and brings the result back. A click sends the
 * field's text there and makes this component the receiver, while ShowEdit makes a callback the
 * receiver. Each of the two clears the other, so a text reaches only the one that asked last.
 */
#include "ui/widgets/UIAndroidInput.h"

#include "base/Statics.h"
#include "engine/device/Application.h"
#include "platform/ImeSdk.h"
#include "ui/text/InputText.h"

using namespace engine;

namespace {
base::StaticSlot<base::Delegate<void(const std::string&)>, base::ResetStage::Scripts> m_EditCallback;
}

void UIAndroidInput::OnAdded() {
    FindFields();
    if (Application::Get().platform != Platform::Android) return SetEnabled(false);
    // The field would otherwise answer the click itself, beside the dialog.
    if (m_Input) m_Input->interactable = false;
    if (m_MeshTextInput) m_MeshTextInput->interactable = false;
}

void UIAndroidInput::FindFields() {
    if (!m_MeshTextInput) m_MeshTextInput = GetNode()->Get<MeshInputField>();
    if (m_Input) return;
    auto* field = GetNode()->Get<InputField>();
    // A MeshInputField is an InputField as well, so the lookup may return it; it must not pass for
    // the plain one.
    if (!dynamic_cast<MeshInputField*>(field)) m_Input = field;
}

InputField* UIAndroidInput::Field() const { return m_Input ? m_Input.Get() : m_MeshTextInput.Get(); }

void UIAndroidInput::OnPointer(PointerKind, PointerEventData&) {
    const InputField* field = Field();
    if (!field) return;
    instance = this;
    m_EditCallback.Get() = {}; // or it would take the text of a field that has gone meanwhile
    ImeSdk::Instance().ShowIme(InputText::TextToKeyboard(field->GetText()));
}

void UIAndroidInput::OnInputResult(const std::string& result) {
    FindFields();
    if (InputField* field = Field()) field->SetText(result);
}

void UIAndroidInput::ShowEdit(const std::string& text, base::Delegate<void(const std::string&)> callback) {
    // Without a callback no dialog opens, and the earlier receiver stays.
    if (!callback) return;
    instance = nullptr; // a field whose dialog was dismissed would take this text
    m_EditCallback.Get() = std::move(callback);
    ImeSdk::Instance().ShowIme(text);
}

void UIAndroidInput::ShowEdit_End(const std::string& result) { m_EditCallback.Get()(result); }
