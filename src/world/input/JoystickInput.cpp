/*
 * Turns the joystick, or the keys in the editor, into a walking direction for the controlled role.
 * The direction is stored in the role's own data, where RoleControl also reads whether the role is
 * already moving. Losing input or the target sets it to zero. Both the role and the joystick can
 * be missing, so they are tested before use.
 */
#include "world/input/JoystickInput.h"

#include "common/geometry/VectorTools.h"
#include "common/gestures/TouchAndMouseInput.h"
#include "engine/device/Application.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "render/camera/CamerasManager.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using base::Vec2;
using base::Vec3;

void JoystickInput::OnInit() {
    joyStickUI = PanelManager::ControlIfAny();
    if (joyStickUI) joyStickUI->Touch().SetEffectiveArea(0, 0, StickWidth, StickHeight);
}

void JoystickInput::OnEnable(bool on) {
    if (on) return;
    if (joyStickUI) {
        joyStickUI->ResetControl();
        joyStickUI->FadeOut();
    }
    // Updates stop while input is off, so nothing else here would clear the last direction.
    if (controlRole) controlRole->Data().CurrentDirection = {};
}

void JoystickInput::OnLoadControlTarget(const base::ObjectRef& target) {
    Role* role = target.As<Role>();
    if (!role) return;
    controlRole = role;
    OnLoadRole(*role);
}

void JoystickInput::OnUnloadControlTarget(const base::ObjectRef&) {
    // Emptied before the hook runs. A role that is already gone gives null, and then there is
    // nothing to stop.
    const auto role = std::exchange(controlRole, nullptr);
    if (!role) return;
    role->Data().CurrentDirection = {};
    OnUnloadRole(*role);
}

bool JoystickInput::UsesKeys() const {
    return engine::Application::Get().isEditor && joyStickUI && !joyStickUI->Touch().IsInTouch();
}

// Without a camera the result is zero, which RoleControl takes as standing still.
Vec3 JoystickInput::WorldDirection(Vec2 direction) {
    const engine::Camera* camera = CamerasManager::ManCam();
    if (!camera) return {};
    return Utility::VectorTools::GetInputWorldDirction(camera->GetNode(),
                                                       Vec3{direction.x, direction.y, 0}.Normalized());
}

void PlayerTownInput::OnUpdate() {
    if (UsesKeys()) {
        currrentMoveDirection = engine::Input::Get().KeyAxes();
        currentDis = currrentMoveDirection.Length();
    } else {
        currrentMoveDirection = joyStickUI ? joyStickUI->GetCurrentDirection() : Vec2();
        // Without a joystick the distance is 0, so a role at rest stays there.
        currentDis = joyStickUI ? joyStickUI->GetCurrentDistance() : 0;
    }
    if (controlRole && !controlRole->GetStateValue(RoleStateValue::Under_Control)) RoleControl();
}

void PlayerTownInput::RoleControl() {
    constexpr float DeadZone = 0.2f;
    Vec3& direction = controlRole->Data().CurrentDirection;
    // A finger that slides through the middle doesn't stop a role that moves.
    const bool isSliding = joyStickUI && joyStickUI->Touch().CurrentTouchPhase() == engine::TouchPhase::Moved;
    // Starting takes more than keeping on: a role at rest stays put at 0.2 and starts at 0.21,
    // while a moving one goes on at 0.2, and even at 0.1 as long as the finger slides.
    const bool moves = direction == Vec3::Zero ? currentDis > DeadZone : currentDis >= DeadZone || isSliding;
    // Writes through the reference into the role's data, from which TryMove reads it.
    direction = moves ? WorldDirection(currrentMoveDirection) : Vec3::Zero;
    // A busy role still gets its new direction; just the start of the move is held back.
    if (!controlRole->GetStateValue(RoleStateValue::Busy)) TryMove();
}

bool PlayerTownInput::TryMove() {
    if (controlRole->Data().CurrentDirection == Vec3::Zero) return false;
    controlRole->AI().StartDirectionMove();
    return true;
}
