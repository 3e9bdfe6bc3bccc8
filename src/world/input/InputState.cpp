/*
 * Manages what a scheme controls and the state of its skill buttons. A change of target unloads
 * the old one before the new one is loaded.
 */
#include "world/input/InputState.h"

void InputState::Destroy() {
    SetControlTarget({});
    OnRelease();
}

void InputState::SetControlTarget(const base::ObjectRef& target) {
    // The same living target is left alone, while null always goes on to the unloading. hasTarget
    // remembers that something was loaded even if the reference has since gone empty.
    if (target && target == controlTarget) return;
    if (std::exchange(hasTarget, false)) OnUnloadControlTarget(controlTarget);
    hasTarget = static_cast<bool>(target);
    if (hasTarget) OnLoadControlTarget(target);
    controlTarget = target;
}

void InputState::EnableHandle(bool on) {
    enable = on;
    OnEnable(on);
}

void InputValue::SetAmount(int amount) { buttons.assign(static_cast<std::size_t>(std::max(amount, 0)), {}); }
// Sets both flags. EndPress clears only the first, so a tap that ends within the frame still
// counts as started.
void InputValue::StartPress(int index) { base::At(buttons, index) = {true, true}; }
void InputValue::ResetSkillStartValue() {
    for (Button& button : buttons) button.isStarted = false;
}
void InputValue::Reset() {
    attack = false;
    motion = {};
    // Clears the buttons but keeps their number.
    buttons.assign(buttons.size(), {});
}
