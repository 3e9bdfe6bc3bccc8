#pragma once

#include "world/input/InputState.h"

class ControlPanel;
class Role;

/// A scheme that steers a role by the joystick. Targets that are no roles are ignored.
class JoystickInput : public InputState {
public:
    /// On the screen: x to the right, y up.
    base::Vec2 CurrentMoveDirection() const { return currrentMoveDirection; }

protected:
    /// The joystick's corner of the screen, in shares of it.
    static constexpr float StickWidth = 0.22f, StickHeight = 0.35f;

    void OnInit() override;
    /// Without input nobody runs on.
    void OnEnable(bool on) override;
    void OnLoadControlTarget(const base::ObjectRef& target) final;
    void OnUnloadControlTarget(const base::ObjectRef& target) final;
    virtual void OnLoadRole(Role& /*role*/) {}
    /// Not for a role that was released: that has forgotten its listeners.
    virtual void OnUnloadRole(Role& /*role*/) {}

    /// In the editor the keys stand in for a joystick that nobody touches.
    bool UsesKeys() const;
    /// Where a direction on the screen points for the camera of the local world, however long it is.
    static base::Vec3 WorldDirection(base::Vec2 direction);

    base::Ref<Role> controlRole;
    base::Ref<ControlPanel> joyStickUI;
    base::Vec2 currrentMoveDirection;
};

/// Only walks.
class PlayerTownInput final : public JoystickInput {
public:
    void OnClickRole(Role* /*role*/) {}

private:
    void OnUpdate() override;
    void RoleControl();
    bool TryMove();

    float currentDis = 0; // 0 at rest, 1 at the rim
};

/// While the player rides a mount that a level script steers.
class PlayerSkyRiderInput final : public InputState {};
