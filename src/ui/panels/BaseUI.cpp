#include "ui/panels/BaseUI.h"

#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/canvas/Widgets.h"
#include "logic/support/Debug.h"
#include "ui/panels/PanelInstance.h"

using namespace engine;

void BaseUI::OnAdded() {
    Initialize();
    if (const RectTransform* rect = GetNode()->GetRect()) orignSize = rect->SizeDelta();
}

void BaseUI::Spwan() {
    if (RectTransform* rect = GetNode()->GetRect()) rect->SetSizeDelta(orignSize);
}

Node* BaseUI::Find(std::string_view key) const {
    const std::size_t end = key.starts_with('/') ? key.find('/', 1) : std::string_view::npos;
    return GetNode()->FindChild(end == std::string_view::npos ? key : key.substr(end + 1));
}

Component* BaseUI::GetObjComponent(const std::string& key, std::string_view typeName) {
    std::string place = key;
    place += typeName;
    const auto known = ComponentList.find(place);
    if (known != ComponentList.end()) return known->second.Get();
    const Node* node = Find(key);
    if (!node) return nullptr;
    Component* component = node->Get(typeName);
    ComponentList.emplace(std::move(place), component);
    return component;
}

Node* BaseUI::GetGameObject(const std::string& key) const { return Find(key); }
Button* BaseUI::GetButton(const std::string& key) { return GetObjComponent<Button>(key); }
Toggle* BaseUI::GetToggle(const std::string& key) { return GetObjComponent<Toggle>(key); }
Text* BaseUI::GetText(const std::string& key) { return GetObjComponent<Text>(key); }
InputField* BaseUI::GetInputField(const std::string& key) { return GetObjComponent<InputField>(key); }
Image* BaseUI::GetImage(const std::string& key) { return GetObjComponent<Image>(key); }
Dropdown* BaseUI::GetDropdown(const std::string& key) { return GetObjComponent<Dropdown>(key); }
Slider* BaseUI::GetSlider(const std::string& key) { return GetObjComponent<Slider>(key); }
ScrollRect* BaseUI::GetScrollRect(const std::string& key) { return GetObjComponent<ScrollRect>(key); }
RectTransform* BaseUI::GetRectTransform(const std::string& key) { return GetObjComponent<RectTransform>(key); }

void BaseUI::AddGameObject(const std::string& key, Node* node) {
    auto& present = wizardObjects_[key];
    if (!present) present = node;
}
Node* BaseUI::GetWizardObject(const std::string& key) const {
    const auto found = wizardObjects_.find(key);
    return found == wizardObjects_.end() ? nullptr : found->second.Get();
}

void BaseUI::SetRender(bool isShow) {
    GetNode()->SetActive(isShow);
    isRender = isShow;
}

void BaseUI::DestroyUI() {
    if (kind_)
        kind_->DestroyPanel(*this);
    else
        Destroy(GetNode());
}

void BaseUI::PlayTween() {
    for (UITweener* tween : GetNode()->AllBelow<UITweener>()) {
        tween->ResetToBeginning();
        tween->PlayForward();
    }
    for (UIPlayTween* tweens : GetNode()->AllBelow<UIPlayTween>()) tweens->Play(true);
}

void BaseUI::SetActive(Node* node, bool active) {
    if (node) node->SetActive(active);
}

void BaseUI::AddChild(Node* node, Node* parent) {
    if (!node || !parent) return ClientLogic::Debug::LogWarning(node ? node->Name() : std::string(), "is null!");
    node->SetParent(parent, false);
    const auto spread = [layer = parent->Layer()](const auto& self, Node& top) -> void {
        top.SetLayer(layer);
        for (Node* child : top.Children()) self(self, *child);
    };
    spread(spread, *node);
}

void BaseUI::RemoveChild(Node* node) { Destroy(node); }

void BaseUI::RemoveAllChild(Node* parent) {
    if (!parent) return;
    for (Node* child : parent->Children()) Destroy(child);
}

void BaseUI::SetPosition(Node* node, float x, float y) {
    if (node && node->GetRect()) node->GetRect()->SetAnchoredPosition({x, y});
}
void BaseUI::SetPosition3D(Node* node, float x, float y, float z) {
    if (node && node->GetRect()) node->GetRect()->SetAnchoredPosition3D({x, y, z});
}
void BaseUI::SetSizeDelta(Node* node, float w, float h) {
    if (node && node->GetRect()) node->GetRect()->SetSizeDelta({w, h});
}
