#pragma once

#include "base/Variant.h"
#include "common/framework/LogicObject.h"
#include "common/objects/Switcher.h"
#include "logic/config/TableWatch.h"

#include <memory>

class InputState;
class MSGArgs;

/// Decides which scheme turns touches into actions, what the player controls, and whether input counts at all.
class InputManager : public LogicObject {
public:
    InputManager();
    ~InputManager() override;

    /// The scheme of a row of the table "InputController"; it begins without a target. An id without a row changes
    /// nothing, nor does a row without a scheme, which is an InvalidOperation.
    void SetCurrentInput(int id);
    void ChangeInputState(std::unique_ptr<InputState> next);
    void ClearInput();
    InputState* CurrentInputState() const { return currentInputState.get(); }

    void SetControlObject(const base::ObjectRef& obj);
    // Without telling the scheme: while the player steers something else, and afterwards.
    void SetTempControlTarget(const base::ObjectRef& target) { currentControlTarget = target; }
    void RecoverPlayerTarget();
    const base::ObjectRef& CurrentControlObject() const { return currentControlTarget; }

    /// Every false needs one true, or the entry into a scene.
    void EnableInput(bool enable) { enableSwitch.Enable(enable); }
    bool IsInputEnabled() const { return enableSwitch.IsEnable(); }

    int OnCreate() override;
    int OnUpdate() override;

private:
    void OnEnableInput(bool enable);
    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);

    base::ObjectRef currentControlTarget;
    std::unique_ptr<InputState> currentInputState;
    int currentID = 0;
    ClientLogic::TableWatch tables_;
    Common::Switcher enableSwitch{{this, &InputManager::OnEnableInput}};
};
