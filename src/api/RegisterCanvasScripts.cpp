/*
 * Describes the canvas classes to scripts in four groups: rectangles, graphics, controls and
 * tweens. Most variables pair a getter with a setter of the class, so a write from a script runs
 * the class's own code. Where a class takes only the whole, as with anchors, ranges, text styles
 * and dropdown options, the present value is read, one part is changed and the whole is set again.
 */
#include "api/Register.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "ui/ScriptValues.h"

using namespace engine;

namespace {

/// A described part whose change has to show. Whoever gets it may write into it, so the whole is marked then: it is
/// brought up to date at the end of the frame.
template<class W, auto Get, auto Set>
base::ObjectRef Changeable(W& widget) {
    // The decay strips the const and the reference from the type, so the setter gets a fresh copy
    // and not a reference into the widget that it is about to change.
    const auto& part = (widget.*Get)();
    (widget.*Set)(std::decay_t<decltype(part)>(part));
    // The reference was taken before the set and is used after it. This relies on the setter
    // writing into the same member, so that the part given out is still the widget's own.
    return PartOf(widget, part);
}

// The plain auto returns a copy of the field, so nobody can write into the style this way and pass
// by SetStyle.
template<auto Member>
auto StyleValue(TextGraphic& text) {
    return text.Style().*Member;
}
// Works on a copy of the style, because SetStyle takes the whole. With fontSize set to 30, the
// copy keeps its alignment and all else, and differs from the old style in the size alone.
template<class T, T TextStyle::*Member>
void SetStyleValue(TextGraphic& text, T value) {
    TextStyle style = text.Style();
    style.*Member = value;
    text.SetStyle(style);
}

// SetAnchors takes both corners, so each anchor is written together with the other as it stands.
// With anchors at (0, 0) and (0.5, 0.5), setting anchorMin to (1, 1) passes (1, 1) and (0.5, 0.5),
// until anchorMax is set as well.
void RegisterRectangles(script::State& state) {
    state.GetClass<RectTransform>("RectTransform")
        .Variable("anchorMin", &RectTransform::AnchorMin,
                  [](RectTransform& rect, Vec2 anchor) { rect.SetAnchors(anchor, rect.AnchorMax()); })
        .Variable("anchorMax", &RectTransform::AnchorMax,
                  [](RectTransform& rect, Vec2 anchor) { rect.SetAnchors(rect.AnchorMin(), anchor); })
        .Variable("pivot", &RectTransform::Pivot, &RectTransform::SetPivot)
        .Variable("sizeDelta", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta)
        .Variable("anchoredPosition", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition)
        .Variable("anchoredPosition3D", &RectTransform::AnchoredPosition3D, &RectTransform::SetAnchoredPosition3D)
        .Variable("offsetMin", &RectTransform::OffsetMin, &RectTransform::SetOffsetMin)
        .Variable("offsetMax", &RectTransform::OffsetMax, &RectTransform::SetOffsetMax)
        .Variable("rect", &RectTransform::GetRect);
    state.GetClass<CanvasGroup>("CanvasGroup")
        .Variable("alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha)
        .Variable("interactable", &CanvasGroup::Interactable, &CanvasGroup::SetInteractable)
        .Variable("blocksRaycasts", &CanvasGroup::BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts);
    state.GetClass<Canvas>("Canvas").Variable("scaleFactor", &Canvas::ScaleFactor);

    // The padding is given out as a reference to a part of its group, and has a class name of its
    // own in the registry for that.
    base::ClassRegistry::Register<LayoutGroup::Padding>("engine.Padding");
    // Scripts can change the padding in two ways: by writing into the part that the getter gives,
    // or by assigning a whole padding through SetPadding. Both preferred sizes come from one
    // method that takes the axis, 0 for the width and 1 for the height.
    state.GetClass<LayoutGroup>("LayoutGroup")
        .Variable("padding", &Changeable<LayoutGroup, &LayoutGroup::GetPadding, &LayoutGroup::SetPadding>,
                  &LayoutGroup::SetPadding)
        .Variable("preferredWidth", [](LayoutGroup& group) { return group.PreferredSize(0); })
        .Variable("preferredHeight", [](LayoutGroup& group) { return group.PreferredSize(1); });
}

void RegisterGraphics(script::State& state) {
    // Alpha is one field of the renderer's colour and is written in place, so red, green and blue
    // stay as they are.
    state.GetClass<CanvasRenderer>("CanvasRenderer")
        .Function("GetAlpha", [](CanvasRenderer& renderer) { return renderer.color.a; })
        .Function("SetAlpha", [](CanvasRenderer& renderer, float alpha) { renderer.color.a = alpha; });
    state.GetClass<Graphic>("Graphic")
        .Variable("color", &Graphic::GetColor, &Graphic::SetColor)
        .Variable("material", &Graphic::GetMaterial, &Graphic::SetMaterial)
        .Variable("rectTransform", [](Graphic& graphic) { return graphic.GetNode()->GetRect(); })
        .Function("SetVerticesDirty", &Graphic::SetVerticesDirty)
        .Function("SetAllDirty", &Graphic::SetAllDirty)
        .Function("CrossFadeAlpha", &Graphic::CrossFadeAlpha)
        .Function("CrossFadeColor", &Graphic::CrossFadeColor);
    base::ClassRegistry::Register<TextStyle>("engine.TextStyle");
    // Getting `style` already counts as a change, since Changeable sets the style once on the way
    // out. Getting fontSize or alignment leaves the text alone, so these are the cheaper ones for
    // a script that only wants to look.
    state.GetClass<TextGraphic>("TextGraphic")
        .Variable("text", &TextGraphic::GetText, &TextGraphic::SetText)
        .Variable("style", &Changeable<TextGraphic, &TextGraphic::Style, &TextGraphic::SetStyle>,
                  &TextGraphic::SetStyle)
        .Variable("fontSize", &StyleValue<&TextStyle::fontSize>, &SetStyleValue<int, &TextStyle::fontSize>)
        .Variable("alignment", &StyleValue<&TextStyle::alignment>, &SetStyleValue<TextAnchor, &TextStyle::alignment>)
        .Variable("preferredWidth", &TextGraphic::PreferredWidth)
        .Variable("preferredHeight", &TextGraphic::PreferredHeight);
    state.GetClass<MeshText>("MeshText").Function("SetGradient", &MeshText::SetGradient);
    state.GetClass<Image>("Image")
        .Variable("sprite", &Image::GetSprite, &Image::SetSprite)
        .Variable("fillAmount", &Image::FillAmount, &Image::SetFillAmount)
        .Function("SetNativeSize", &Image::SetNativeSize);
    state.GetClass<RawImage>("RawImage").Variable("texture", &RawImage::GetTexture, &RawImage::SetTexture);
}

void RegisterControls(script::State& state) {
    // The argument list is part of an event's type, so each list that the controls use has a line
    // and a class name here. An event with another list needs a line of its own.
    RegisterWidgetEvent<>(state, "engine.PlainEvent");
    RegisterWidgetEvent<bool>(state, "engine.BoolEvent");
    RegisterWidgetEvent<int>(state, "engine.IntEvent");
    RegisterWidgetEvent<float>(state, "engine.FloatEvent");
    RegisterWidgetEvent<Vec2>(state, "engine.PointEvent");
    RegisterWidgetEvent<const std::string&>(state, "engine.TextEvent");

    // Events have a getter and no setter: a script works with the event that the control holds,
    // and can't put another in its place.
    state.GetClass<Button>("Button").Variable("onClick", &EventOf<Button, &Button::onClick>);
    state.GetClass<Toggle>("Toggle")
        .Variable("isOn", &Toggle::IsOn, &Toggle::SetOn)
        .Variable("group", &Toggle::GetGroup, &Toggle::SetGroup)
        .Variable("onValueChanged", &EventOf<Toggle, &Toggle::onValueChanged>);
    state.GetClass<ToggleGroup>("ToggleGroup")
        .Function("ActiveToggle", &ToggleGroup::ActiveToggle)
        .Function("SetAllTogglesOff", &ToggleGroup::SetAllOff);
    // Both ends of the range are set together, so the order of two writes matters. From 0 to 1,
    // setting minValue to 5 first passes 5 and 1, a range upside down; setting maxValue to 10
    // first passes 0 and 10, and minValue then 5 and 10.
    state.GetClass<Slider>("Slider")
        .Variable("value", &Slider::Value, &Slider::SetValue)
        .Variable("normalizedValue", &Slider::NormalizedValue)
        .Variable("minValue", &Slider::MinValue,
                  [](Slider& slider, float min) { slider.SetRange(min, slider.MaxValue()); })
        .Variable("maxValue", &Slider::MaxValue,
                  [](Slider& slider, float max) { slider.SetRange(slider.MinValue(), max); })
        .Variable("onValueChanged", &EventOf<Slider, &Slider::onValueChanged>);
    state.GetClass<Scrollbar>("Scrollbar")
        .Variable("value", &Scrollbar::Value, &Scrollbar::SetValue)
        .Variable("size", &Scrollbar::Size, &Scrollbar::SetSize)
        .Variable("onValueChanged", &EventOf<Scrollbar, &Scrollbar::onValueChanged>);
    state.GetClass<ScrollRect>("ScrollRect")
        .Variable("normalizedPosition", &ScrollRect::NormalizedPosition, &ScrollRect::SetNormalizedPosition)
        .Variable("velocity", &ScrollRect::velocity)
        .Variable("onValueChanged", &EventOf<ScrollRect, &ScrollRect::onValueChanged>)
        .Function("StopMovement", &ScrollRect::StopMovement);
    base::ClassRegistry::Register<Dropdown::Option>("engine.DropdownOption");
    state.GetClass<Dropdown>("Dropdown")
        .Variable("value", &Dropdown::Value, &Dropdown::SetValue)
        .Variable("onValueChanged", &EventOf<Dropdown, &Dropdown::onValueChanged>)
        .Function("ClearOptions", [](Dropdown& dropdown) { dropdown.SetOptions({}); })
        .Function("AddOptions",
                  [](Dropdown& dropdown, const std::vector<std::string>& texts) {
                      // SetOptions replaces the list, so the present options are copied and the
                      // new ones go behind them. Two options and three texts make five; no texts
                      // at all set the same two again.
                      std::vector<Dropdown::Option> options = dropdown.Options();
                      for (const std::string& text : texts) options.push_back({text, {}});
                      dropdown.SetOptions(std::move(options));
                  })
        .Function("Show", &Dropdown::Show)
        .Function("Hide", &Dropdown::Hide);
    state.GetClass<InputField>("InputField")
        .Variable("text", &InputField::GetText, &InputField::SetText)
        .Variable("isFocused", &InputField::IsFocused)
        .Variable("onValueChanged", &EventOf<InputField, &InputField::onValueChanged>)
        .Variable("onEndEdit", &EventOf<InputField, &InputField::onEndEdit>)
        .Function("ActivateInputField", &InputField::Activate)
        .Function("DeactivateInputField", &InputField::Deactivate);
}

void RegisterTweens(script::State& state) {
    state.GetClass<UITweener>("UITweener")
        .Variable("tweenFactor", &UITweener::Factor)
        .Variable("onFinished", &EventOf<UITweener, &UITweener::onFinished>)
        .Function("SetOnFinished", &UITweener::SetOnFinished)
        .Function("Play", &UITweener::Play)
        .Function("PlayForward", &UITweener::PlayForward)
        .Function("PlayReverse", &UITweener::PlayReverse)
        .Function("ResetToBeginning", &UITweener::ResetToBeginning)
        .Function("Sample", &UITweener::Sample);
    // These two are bound to the fields themselves, like the velocity of a ScrollRect, so no
    // method of the class runs when a script uses them.
    state.GetClass<TweenSlider>("TweenSlider")
        .Variable("origin_from", &TweenSlider::origin_from)
        .Variable("isActive", &TweenSlider::isActive);
    state.GetClass<UIPlayTween>("UIPlayTween").Function("Play", &UIPlayTween::Play);
}

} // namespace

void RegisterCanvasScripts(script::State& state) {
    RegisterRectangles(state);
    RegisterGraphics(state);
    RegisterControls(state);
    RegisterTweens(state);
}
