/*
 * Connects widget events to script functions from native code. Except for the slider, the hookups
 * go through Listen, which drops the event's own value and passes the widget; the slider passes
 * both. Clearing the event first makes a hookup exclusive, while the dropdown and the input field
 * skip that step and gather listeners. The Params arguments are accepted but not used here.
 */
#include "api/ui/UIInterface.h"

#include "engine/canvas/Widgets.h"

namespace LuaInterfaces {

using script::LuaFunction;

namespace {

/// Listeners are called with the value of the widget's event; scripts get the widget itself.
template<class W, class... A>
void Listen(engine::WidgetEvent<A...>& event, W* widget, const LuaFunction& function) {
    // The listener stays in the event after this call, so it owns a copy of the function and a Ref
    // to the widget instead of the raw pointer.
    event.Add([widget = base::Ref<W>(widget), function](A...) { function.Call(widget); });
}

} // namespace

void UIInterface::AddClick(engine::Button* button, const LuaFunction& luafunc, const Params&) {
    if (!button || !luafunc) return;
    // Assigning an empty event drops the earlier listeners; without it a second AddClick would
    // make one click call both functions.
    button->onClick = {};
    Listen(button->onClick, button, luafunc);
}

void UIInterface::Toggle_OnValueChanged(engine::Toggle* toggle, const LuaFunction& lua_func, const Params&) {
    if (!toggle || !lua_func) return;
    toggle->onValueChanged = {};
    Listen(toggle->onValueChanged, toggle, lua_func);
}

void UIInterface::Slider_OnValueChanged(engine::Slider* slider, const LuaFunction& lua_func, const Params&) {
    if (!slider) return;
    slider->onValueChanged = {};
    // Listen would lose the number, so this listener is written out to pass the value behind the
    // slider.
    slider->onValueChanged.Add(
        [slider = base::Ref<engine::Slider>(slider), lua_func](float value) { lua_func.Call(slider, value); });
}

void UIInterface::Dropdown_OnValueChanged(engine::Dropdown* dropdown, const LuaFunction& lua_func, const Params&) {
    if (dropdown && lua_func) Listen(dropdown->onValueChanged, dropdown, lua_func);
}

void UIInterface::InputField_OnValueChanged(engine::InputField* input, const LuaFunction& lua_func) {
    if (input && lua_func) Listen(input->onValueChanged, input, lua_func);
}

void UIInterface::OnEndEdit(engine::InputField* input, const LuaFunction& lua_func) {
    if (!input || !lua_func) return;
    input->onEndEdit = {};
    Listen(input->onEndEdit, input, lua_func);
}

void UIInterface::SetActive(engine::Node* node, bool active) {
    if (node) node->SetActive(active);
}

} // namespace LuaInterfaces
