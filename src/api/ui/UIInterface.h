#pragma once

#include "script/binding/Value.h"

namespace engine {
class Button;
class Dropdown;
class InputField;
class Node;
class Slider;
class Toggle;
} // namespace engine

namespace LuaInterfaces {

/// How the scripts of the screens listen to their widgets. What listened to the same event before hears no more, except
/// where it says "too". A missing widget or function changes nothing.
struct UIInterface {
    using Params = script::ExtraArguments;
    /// The function gets the button.
    static void AddClick(engine::Button* button, const script::LuaFunction& luafunc, const Params& params);
    /// The toggle.
    static void Toggle_OnValueChanged(engine::Toggle* toggle, const script::LuaFunction& lua_func, const Params& sound);
    /// The slider and its value.
    static void Slider_OnValueChanged(engine::Slider* slider, const script::LuaFunction& lua_func, const Params& sound);
    /// The dropdown; others too.
    static void Dropdown_OnValueChanged(engine::Dropdown* dropdown, const script::LuaFunction& lua_func,
                                        const Params& sound);
    /// The field; others too.
    static void InputField_OnValueChanged(engine::InputField* input, const script::LuaFunction& lua_func);
    /// The field.
    static void OnEndEdit(engine::InputField* input, const script::LuaFunction& lua_func);
    static void SetActive(engine::Node* node, bool active);
};

} // namespace LuaInterfaces
