#pragma once

#include "base/Variant.h"
#include "common/framework/CSScriptBase.h"
#include "common/objects/Switcher.h"

#include <vector>

struct MapInfo;

/// A way to turn touches into actions: the fight, the town, a mount. Its class stands in a row of the table
/// "InputController".
class InputState : public CSScriptBase {
public:
    virtual void OnSceneEnter(const MapInfo& /*info*/) {}
    virtual void OnSceneExit(const MapInfo& /*info*/) {}

    void Init() { OnInit(); }
    /// Lets go of what it controls; the scheme is of no use afterwards.
    void Destroy();
    /// Null only lets go.
    void SetControlTarget(const base::ObjectRef& target);

    bool IsEnable() const { return enable; }
    void EnableInput(bool on) {
        if (on != enable) EnableHandle(on);
    }
    void UpdateInput() {
        if (enable) OnUpdate();
    }

protected:
    virtual void OnInit() {}
    virtual void OnUpdate() {}
    virtual void OnEnable(bool /*on*/) {}
    virtual void OnRelease() {}
    virtual void OnLoadControlTarget(const base::ObjectRef& /*target*/) {}
    /// The target may be gone by now.
    virtual void OnUnloadControlTarget(const base::ObjectRef& /*target*/) {}

    Common::Switcher enableSwitch{{this, &InputState::EnableHandle}}; // for the scheme's own use

private:
    void EnableHandle(bool on);

    base::ObjectRef controlTarget;
    bool hasTarget = false; // also when it has died
    bool enable = true;
};

/// What the player does in a frame, by skill button.
class InputValue {
public:
    bool attack = false;
    base::Vec3 motion;
    bool chuJue = false; // the finisher

    void SetAmount(int amount);
    void StartPress(int index);
    void EndPress(int index) { base::At(buttons, index).isPressed = false; }
    bool IsPress(int index) const { return base::At(buttons, index).isPressed; }
    /// Whether a press has started since the last reset.
    bool IsPressTrigged(int index) const { return base::At(buttons, index).isStarted; }
    void ResetSkillStartValue();
    /// All but the finisher.
    void Reset();

private:
    struct Button {
        bool isPressed = false, isStarted = false;
    };
    std::vector<Button> buttons;
};
