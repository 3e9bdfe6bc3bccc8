/*
 * Copies nodes and widgets for scripts, and on destruction lets go of the script's callback and
 * the panel's effects.
 */
#include "ui/panels/BaseLuaBehaviour.h"

#include "engine/canvas/Widgets.h"
#include "engine/core/Instantiate.h"
#include "logic/support/Debug.h"

using namespace engine;

Node* BaseLuaBehaviour::CloneGameObject(Node* source) {
    Node* copy = source ? Instantiate(*source) : nullptr;
    SetActive(copy, true);
    return copy;
}

Node* BaseLuaBehaviour::CloneWidget(Selectable* source, Node* parent, const std::string& name,
                                    const std::string& label) {
    if (!source || !parent) {
        ClientLogic::Debug::LogWarning("source or parent is null!");
        return nullptr;
    }
    Node* copy = CloneGameObject(source->GetNode());
    copy->SetName(name);
    const Node* caption = copy->FindChild("Text");
    // "Text" goes first; only a toggle may have its caption under "Label" instead.
    if (!caption && dynamic_cast<Toggle*>(source)) caption = copy->FindChild("Label");
    if (auto* text = caption ? caption->Get<TextGraphic>() : nullptr) text->SetText(label);
    // `AddChild` also gives the copy the parent's layer and moves it inside the parent's
    // rectangle.
    AddChild(copy, parent);
    return copy;
}

void BaseLuaBehaviour::OnDestroyed() {
    _disableCall.Reset();
    DeleteStaticEffect();
}
