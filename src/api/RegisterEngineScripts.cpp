#include "api/Register.h"
#include "engine/Register.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/canvas/Widgets.h"
#include "script/binding/State.h"

using namespace engine;

/// The engine's objects as scripts handle them. Members that are described for templates are there anyhow; those whose
/// change has to show are replaced here.
void RegisterEngineScripts(script::State& state) {
    RegisterEngine();
    state.GetClass<Object>("Object")
        .Variable("name", &Object::Name, &Object::SetName)
        .Function("GetInstanceID", &Object::InstanceId);
    state.GetClass<Node>("Node")
        .Variable("activeSelf", &Node::ActiveSelf)
        .Variable("activeInHierarchy", &Node::ActiveInHierarchy)
        .Variable("parent", &Node::Parent)
        .Variable("childCount", &Node::ChildCount)
        .Variable("position", &Node::Position, &Node::SetPosition)
        .Variable("localPosition", &Node::LocalPosition, &Node::SetLocalPosition)
        .Variable("localScale", &Node::LocalScale, &Node::SetLocalScale)
        .Function("SetActive", &Node::SetActive)
        .Function("GetChild", &Node::Child)
        .Function("Find", &Node::FindChild)
        .Function("SetParent", [](Node& node, Node* parent,
                                  std::optional<bool> keepWorld) { node.SetParent(parent, keepWorld.value_or(true)); })
        .Function("GetComponent", [](Node& node, std::string_view className) { return node.Get(className); });
    state.GetClass<Component>("Component")
        .Variable("gameObject", &Component::GetNode)
        .Variable("enabled", &Component::IsEnabled, &Component::SetEnabled);
    state.GetClass<RectTransform>("RectTransform")
        .Variable("anchorMin", &RectTransform::AnchorMin,
                  [](RectTransform& rect, Vec2 anchor) { rect.SetAnchors(anchor, rect.AnchorMax()); })
        .Variable("anchorMax", &RectTransform::AnchorMax,
                  [](RectTransform& rect, Vec2 anchor) { rect.SetAnchors(rect.AnchorMin(), anchor); })
        .Variable("pivot", &RectTransform::Pivot, &RectTransform::SetPivot)
        .Variable("sizeDelta", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta)
        .Variable("anchoredPosition", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition)
        .Variable("rect", &RectTransform::GetRect);
    state.GetClass<CanvasGroup>("CanvasGroup")
        .Variable("alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha)
        .Variable("interactable", &CanvasGroup::Interactable, &CanvasGroup::SetInteractable)
        .Variable("blocksRaycasts", &CanvasGroup::BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts);
    state.GetClass<Graphic>("Graphic")
        .Variable("color", &Graphic::GetColor, &Graphic::SetColor)
        .Variable("material", &Graphic::GetMaterial, &Graphic::SetMaterial);
    state.GetClass<TextGraphic>("TextGraphic").Variable("text", &TextGraphic::GetText, &TextGraphic::SetText);
    state.GetClass<Image>("Image")
        .Variable("sprite", &Image::GetSprite, &Image::SetSprite)
        .Variable("fillAmount", &Image::FillAmount, &Image::SetFillAmount);
    state.GetClass<RawImage>("RawImage").Variable("texture", &RawImage::GetTexture, &RawImage::SetTexture);
    state.GetClass<Toggle>("Toggle")
        .Variable("isOn", &Toggle::IsOn, &Toggle::SetOn)
        .Variable("group", &Toggle::GetGroup, &Toggle::SetGroup);
    state.GetClass<Slider>("Slider")
        .Variable("value", &Slider::Value, &Slider::SetValue)
        .Variable("minValue", &Slider::MinValue,
                  [](Slider& slider, float min) { slider.SetRange(min, slider.MaxValue()); })
        .Variable("maxValue", &Slider::MaxValue,
                  [](Slider& slider, float max) { slider.SetRange(slider.MinValue(), max); });
    state.GetClass<Scrollbar>("Scrollbar")
        .Variable("value", &Scrollbar::Value, &Scrollbar::SetValue)
        .Variable("size", &Scrollbar::Size, &Scrollbar::SetSize);
    state.GetClass<ScrollRect>("ScrollRect")
        .Variable("normalizedPosition", &ScrollRect::NormalizedPosition, &ScrollRect::SetNormalizedPosition);
    state.GetClass<Dropdown>("Dropdown").Variable("value", &Dropdown::Value, &Dropdown::SetValue);
    state.GetClass<InputField>("InputField").Variable("text", &InputField::GetText, &InputField::SetText);
}
