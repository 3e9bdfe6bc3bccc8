#pragma once

#include "common/objects/ObjectInterfaces.h"
#include "common/pools/IPoolObject.h"
#include "world/actions/ActionBase.h"

namespace Com::GameAction {

class ActionStage;
class ActorAction;

/// One row of a stage: its timing, and the action that it runs between "Start" and "End" of each pass.
class ActionInstance final : public ActionBase, public Common::IPoolObject {
public:
    ActionInstance();
    ~ActionInstance() override;

    void SetData(const ClientLogic::RowPtr& row);
    /// Of its stage.
    int ID() const { return m_ActionID; }
    /// 0 for no limit.
    float Length() const { return m_Lengh; }
    bool IsMain() const { return m_IsMain; }
    bool Loop() const { return m_Loop; }
    int ActionType() const { return m_ActionType; }
    int Layer() const { return m_Layer; }
    /// Null for a type that has no kind.
    ActorAction* Action() const { return m_Action.get(); }

    ActionStage* Controller() const { return m_Controller; }
    void SetController(ActionStage* stage);
    void SetActor(Common::IInterfaceObject* actor);
    void EnableVisual(bool enable);
    /// Starts an endless effect that has only lacked detail.
    void MakeUpForDetail();
    void ControllerTimeScaleChange(float scale) override;

    void Recycle() override;
    void Release() override { Recycle(); }
    void ClearRefrence() override;

private:
    void OnActive() override;
    void OnTick() override;
    void OnDeActive() override;
    bool OnSetPlayTime(float t) override;
    /// In the pass that runs when the row has played for so long; none when it has ended by then.
    std::optional<float> TimeInPass(float t) const;
    /// Once in a pass, unless masks, visibility or detail keep the action from it.
    void ActiveAction();
    void NextPass();

    ActionStage* m_Controller = nullptr;
    std::unique_ptr<ActorAction> m_Action;
    int m_ActionID = 0, m_ActionType = -1, m_Layer = 0, m_Mask = 0;
    float m_Lengh = 0, m_StartTime = 0, m_EndTime = 0;
    bool m_IsMain = false, m_Loop = false, m_AutoEnd = false;
    int m_LoopCount = -1, m_CurrentLoopCount = 0;
    bool m_Started = false; // or skipped
    bool m_LacksDetail = false;
};

} // namespace Com::GameAction
