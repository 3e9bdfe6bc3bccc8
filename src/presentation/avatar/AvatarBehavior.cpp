/*
 * Finds the action stage for a behaviour and keeps a record of the one that runs. A request by
 * type looks up its id in the style in effect; the overload with an id starts the stage and
 * listens for its end, which empties the record again. Requests that come before the row wait in
 * wish_, and InitActionData plays them once the styles are filled. The chosen style and the one in
 * effect are kept apart, so that a temporary style can be undone.
 */
#include "presentation/avatar/AvatarBehavior.h"

#include "logic/config/ConfigTable.h"
#include "presentation/avatar/CsAvatar.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionStage.h"

using Com::GameAction::ActionBase;

namespace Engine {

// Without a row only the last type asked for is kept. DIE keeps the dieType that PlayDieAction
// noted, while another type drops it, so a run asked for after a death cancels that death.
void AvatarBehavior::PlayAction(ACTION_TYPE type, float time) {
    if (Avatar().GetLocalTemplate())
        PlayAction(type, GetActionID(static_cast<int>(type)), time);
    else
        wish_ = {type, time, type == ACTION_TYPE::DIE ? wish_.dieType : 0};
}

void AvatarBehavior::PlayAction(ACTION_TYPE type, int actionID, float time) {
    if (actionID == 0) return;
    if (type == m_CurrentActionType &&
        (type == ACTION_TYPE::DIE || (type == ACTION_TYPE::RUN && actionID == m_CurrenAction)))
        return;
    // This ends the stage before it, which clears the record.
    auto* stage = Avatar().ActionPlayer().PlayStage(actionID, time, 1, nullptr, false);
    if (!stage || stage->Layer() == 0 || !stage->IsRuning()) return;
    stage->AddEvent(this);
    // Sent before the two fields below are set, so a listener that asks for CurrenActionType()
    // does not get the new type yet and has to use the number sent along.
    Avatar().EventCenter().SendEvent(base::ObjectRef(this), AVATAR_EVENT_TYPE::BEHAVIOR_START, static_cast<int>(type));
    if (type != ACTION_TYPE::IDLE) Avatar().SetAnimationEnded(false);
    m_CurrenAction = actionID;
    m_CurrentActionType = type;
}

void AvatarBehavior::OnActionEvent(ActionBase::EVENT_TYPE type, ActionBase* /*action*/) {
    if (type != ActionBase::EVENT_TYPE::END) return;
    m_CurrenAction = 0;
    m_CurrentActionType = ACTION_TYPE::NONE;
    Avatar().SetAnimationEnded(true);
}

void AvatarBehavior::PlayDieAction(int type, float time) {
    if (!Avatar().GetLocalTemplate()) wish_.dieType = type;
    const auto found = m_DieAction.find(type);
    if (found == m_DieAction.end()) return;
    const int actionID = found->second;
    // PlayAction refuses a death while one is recorded. Stopping the other stage first empties the
    // record, so that this death can replace it.
    if (m_CurrenAction != actionID) StopAction();
    PlayAction(ACTION_TYPE::DIE, actionID, time);
}

void AvatarBehavior::StopAction() { Avatar().ActionPlayer().StopAction(m_CurrenAction); }

int AvatarBehavior::GetActionID(int actionType) const {
    const auto index = static_cast<std::size_t>(actionType);
    return m_CurrentStyleAction && index < m_CurrentStyleAction->size() ? (*m_CurrentStyleAction)[index] : 0;
}

void AvatarBehavior::Tick(float delta) {
    if (!Avatar().GetLocalTemplate()) {
        // Waiting counts as playing: a type asked for at time 0 whose row arrives 0.4 seconds
        // later starts at about 0.4.
        if (wish_.type != ACTION_TYPE::DIE) wish_.time += delta; // a birth is not seen late, but a corpse has to lie
        return;
    }
    if (!Avatar().ActionPlayer().IsMainStageExist()) PlayAction(ACTION_TYPE::IDLE, 0.0f);
}

void AvatarBehavior::SwichStyle(int stype) {
    m_CurrentStyle = stype;
    if (!m_InTempStyle) SwitchBevStyle(stype);
}

void AvatarBehavior::SwitchTempStyle(int style) {
    m_InTempStyle = true;
    SwitchBevStyle(style);
}

void AvatarBehavior::RecoverStyle() {
    m_InTempStyle = false;
    SwitchBevStyle(m_CurrentStyle);
}

void AvatarBehavior::SwitchBevStyle(int style) {
    const auto found = m_Actions.find(style);
    // Points into m_Actions. Adding further styles leaves it valid, since an unordered_map does
    // not move its elements, but Clear has to drop it together with the map. For an unknown style
    // it is null, and GetActionID then answers 0.
    m_CurrentStyleAction = found == m_Actions.end() ? nullptr : &found->second;
    Avatar().EventCenter().SendEvent(base::ObjectRef(this), AVATAR_EVENT_TYPE::SWICH_STYLE, m_CurrentStyle);
    // OTHER is left out because its id came from the caller and not from a style. A run that has
    // the same id in both styles goes on unbroken.
    if (IsRuning() && m_CurrentActionType != ACTION_TYPE::OTHER) PlayAction(m_CurrentActionType, 0.0f);
}

void AvatarBehavior::AddStyle(const ClientLogic::DBCList& styleData, int style) {
    if (styleData.empty()) return;
    Style& stages = m_Actions[style] = {};
    for (const ClientLogic::DBCKeyValue& entry : styleData)
        if (entry.KeyInt > 0 && entry.KeyInt < std::ssize(stages) && entry.IntValue != 0)
            base::At(stages, entry.KeyInt) = entry.IntValue;
}

void AvatarBehavior::InitActionData(const ClientLogic::RowPtr& row) {
    const bool wasStarted = m_StartBevActive;
    // Has to come before the list is replaced, because the stages are stopped by the ids in
    // m_StartBev.
    StopStartBev();
    m_StartBev.clear();
    if (const auto start = row->GetSubFirstDBC("StartAction")) m_StartBev = start->IntArray;
    if (wasStarted) DoStartBev();

    m_DieAction.clear();
    for (const ClientLogic::DBCKeyValue& entry : row->GetDBCList("DieAction"))
        if (entry.KeyInt != 0 && entry.IntValue != 0) m_DieAction[entry.KeyInt] = entry.IntValue;

    const ClientLogic::DBCList secondWeapon = row->GetDBCList("Weapon2");
    AddStyle(row->GetDBCList("Weapon1"), 0);
    AddStyle(secondWeapon, 1);
    if (!secondWeapon) m_CurrentStyle = 0;
    if (!m_InTempStyle) SwitchBevStyle(m_CurrentStyle);
    // Only now, as a wish by type needs the style put into effect above. If both parts are set,
    // the death by dieType comes second and replaces the first stage.
    const Wish wish = std::exchange(wish_, {});
    if (wish.type != ACTION_TYPE::NONE) PlayAction(wish.type, wish.time);
    if (wish.dieType != 0) PlayDieAction(wish.dieType, 0);
}

void AvatarBehavior::DoStartBev() {
    if (std::exchange(m_StartBevActive, true)) return;
    for (std::size_t i = 0; i < m_StartBev.size(); ++i) Avatar().ActionPlayer().PlayAction(m_StartBev[i], 0, 1, true);
}

void AvatarBehavior::StopStartBev() {
    if (!std::exchange(m_StartBevActive, false)) return;
    for (std::size_t i = 0; i < m_StartBev.size(); ++i) Avatar().ActionPlayer().StopAction(m_StartBev[i]);
}

void AvatarBehavior::Clear() {
    m_Actions.clear();
    m_DieAction.clear();
    m_StartBev.clear();
    m_CurrentStyleAction = nullptr;
    m_CurrentStyle = m_CurrenAction = 0;
    m_CurrentActionType = ACTION_TYPE::NONE;
    m_StartBevActive = m_InTempStyle = false;
    wish_ = {};
}

} // namespace Engine
