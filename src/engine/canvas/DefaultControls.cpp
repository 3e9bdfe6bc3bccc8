/*
 * Builds small widget trees in code. Make creates a node with a rectangle of a given size on the
 * UI layer, Fill stretches one over its parent, and Label puts centred dark text on a filled node.
 * The builders combine these and then point the control's fields at the graphics and rectangles
 * below it. They keep no state between calls, and the root they return has no parent yet.
 */
#include "engine/canvas/DefaultControls.h"

#include "engine/canvas/Widgets.h"
#include "engine/core/Layers.h"

namespace engine {

namespace {

Node* Make(const char* name, Vec2 size, Node* parent = nullptr) {
    Node* node = Node::Create(name, parent);
    node->SetLayer(static_cast<int>(Layer::UI));
    // Fill and Slider fetch this rectangle through GetRect(), so it has to be added here.
    node->Add<RectTransform>()->SetSizeDelta(size);
    return node;
}

/// Fills its parent.
Node* Fill(const char* name, Node* parent) {
    Node* node = Make(name, {}, parent);
    node->GetRect()->SetAnchors({0, 0}, {1, 1});
    node->GetRect()->SetAnchoredPosition({});
    return node;
}

engine::Text* Label(const char* name, Node* parent, const std::string& text) {
    auto* label = Fill(name, parent)->Add<engine::Text>();
    TextStyle style;
    style.alignment = TextAnchor::MiddleCenter;
    label->SetStyle(style);
    label->SetColor({0.2f, 0.2f, 0.2f, 1});
    label->SetText(text);
    return label;
}

constexpr Vec2 Thick{160, 30}, Thin{160, 20}, Square{100, 100};

} // namespace

Node* DefaultControls::Button(const std::string& label) {
    Node* node = Make("Button", Thick);
    // Qualified with the namespace because inside this struct the plain name finds the member
    // function Image, not the widget class.
    auto* image = node->Add<engine::Image>();
    node->Add<engine::Button>()->targetGraphic = image;
    Label("Text", node, label);
    return node;
}

Node* DefaultControls::Image() {
    Node* node = Make("Image", Square);
    node->Add<engine::Image>();
    return node;
}

Node* DefaultControls::RawImage() {
    Node* node = Make("RawImage", Square);
    node->Add<engine::RawImage>();
    return node;
}

Node* DefaultControls::Text(const std::string& text) {
    Node* node = Make("Text", Thick);
    node->Add<engine::Text>()->SetText(text);
    return node;
}

Node* DefaultControls::InputField() {
    Node* node = Make("InputField", Thick);
    auto* image = node->Add<engine::Image>();
    auto* field = node->Add<engine::InputField>();
    field->targetGraphic = image;
    // Both labels fill the field and so share one rectangle: this one holds the prompt, the other
    // starts empty.
    field->placeholder = Label("Placeholder", node, "Enter text...");
    field->textComponent = Label("Text", node, "");
    return node;
}

Node* DefaultControls::Slider() {
    Node* node = Make("Slider", Thin);
    Fill("Background", node)->Add<engine::Image>();
    auto* slider = node->Add<engine::Slider>();
    Node* fill = Fill("Fill", Fill("Fill Area", node));
    fill->Add<engine::Image>();
    Node* handle = Make("Handle", {20, 0}, Fill("Handle Slide Area", node));
    slider->targetGraphic = handle->Add<engine::Image>();
    // Anchored along the left edge over the full height: the 0 in its size means as high as the
    // slide area, while the width stays 20.
    handle->GetRect()->SetAnchors({0, 0}, {0, 1});
    slider->fillRect = fill->GetRect();
    slider->handleRect = handle->GetRect();
    return node;
}

Node* DefaultControls::Toggle() {
    Node* node = Make("Toggle", Thin);
    auto* toggle = node->Add<engine::Toggle>();
    Node* background = Make("Background", {20, 20}, node);
    toggle->targetGraphic = background->Add<engine::Image>();
    toggle->graphic = Fill("Checkmark", background)->Add<engine::Image>();
    Label("Label", node, "Toggle");
    toggle->SetOn(true);
    return node;
}

} // namespace engine
