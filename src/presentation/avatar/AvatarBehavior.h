#pragma once

#include "presentation/avatar/AvatarLogicComponent.h"
#include "world/actions/ActionBase.h"

#include <unordered_map>

namespace Engine {

/// Turns what the avatar does (idle, run, die) into the action stage that its present style has for it, and idles
/// whenever no main stage runs. Styles 0 and 1 are the weapon stances of its row; mounts and vehicles bring their own.
class AvatarBehavior final : public AvatarLogicComponent, public Com::GameAction::IActionEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }

    /// Before the avatar has its row, this waits for it.
    void PlayAction(ACTION_TYPE type, float time);
    void PlayAction(int type, float time) { PlayAction(ACTION_TYPE{type}, time); }
    /// A run or a death that is under way goes on. A stage of layer 0 plays beside the behaviour.
    void PlayAction(ACTION_TYPE type, int actionID, float time);
    /// Always from the beginning.
    void PlayOtherAction(int actionID, float /*time*/) { PlayAction(ACTION_TYPE::OTHER, actionID, 0); }
    void PlayDieAction(int type, float time);
    void StopAction();
    /// 0 where the present style has none.
    int GetActionID(int actionType) const;

    ACTION_TYPE CurrenActionType() const { return m_CurrentActionType; }
    bool IsRuning() const { return m_CurrentActionType != ACTION_TYPE::NONE; }
    /// Or will as soon as it has its row.
    bool IsDying() const { return m_CurrentActionType == ACTION_TYPE::DIE || wish_.dieType != 0; }
    bool IsInRunAction() const { return m_CurrentActionType == ACTION_TYPE::RUN; }

    /// The chosen one, also while a temporary one is in effect.
    int CurrentStyle() const { return m_CurrentStyle; }
    void SwichStyle(int stype);
    void SwitchTempStyle(int style);
    void RecoverStyle();
    /// Puts the style into effect and plays the running behaviour again in it.
    void SwitchBevStyle(int style);
    bool HaveStyle(int style) const { return m_Actions.contains(style); }
    /// From entries of type and stage. Nothing happens for none.
    void AddStyle(const ClientLogic::DBCList& styleData, int style);
    void AddOtherStyle(const ClientLogic::DBCList& styleData, int style) { AddStyle(styleData, style); }

    /// The stages that the model plays all the time.
    void DoStartBev();
    void StopStartBev();

    void OnStartTick() override { DoStartBev(); }
    void Tick(float delta) override;
    void OnSetLoacalRow(const ClientLogic::RowPtr& row) override { InitActionData(row); }
    void Clear() override;

private:
    using Style = std::array<int, static_cast<std::size_t>(ACTION_TYPE::NUM)>;

    /// What it was asked for before there was a row to say how.
    struct Wish {
        ACTION_TYPE type = ACTION_TYPE::NONE;
        float time = 0;
        int dieType = 0;
    };

    void InitActionData(const ClientLogic::RowPtr& row);
    void OnActionEvent(Com::GameAction::ActionBase::EVENT_TYPE type, Com::GameAction::ActionBase* action) override;

    std::unordered_map<int, Style> m_Actions;
    const Style* m_CurrentStyleAction = nullptr;
    int m_CurrentStyle = 0;
    bool m_InTempStyle = false;
    int m_CurrenAction = 0;
    ACTION_TYPE m_CurrentActionType = ACTION_TYPE::NONE;
    Wish wish_;
    std::unordered_map<int, int> m_DieAction;
    std::vector<int> m_StartBev;
    bool m_StartBevActive = false;
};

} // namespace Engine
