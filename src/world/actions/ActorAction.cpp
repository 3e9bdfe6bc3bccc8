/*
 * Takes an action from its type number to its start. CreatActionScript makes the kind, Load reads
 * the parameters and SetController ties it to a row. Active then starts it only if the parameters
 * were usable and the actor has the part it needs; otherwise it breaks off.
 */
#include "world/actions/ActorAction.h"

#include "logic/config/ConfigTable.h"
#include "logic/support/Debug.h"
#include "world/actions/ActionInstance.h"
#include "world/actions/ActionStage.h"

namespace Com::GameAction {

void ActorAction::Load(int stageID, const ClientLogic::DBCList& dbc) {
    StageID = stageID;
    // Set before LoadDBC, which may clear it again through Require or Refuse.
    isUsable_ = true;
    LoadDBC(dbc);
}

bool ActorAction::Require(const ClientLogic::DBCList& dbc, std::size_t count) {
    if (dbc.size() >= count) return true;
    LogParamError();
    Refuse();
    return false;
}

void ActorAction::LogParamError() const {
    ClientLogic::Debug::LogWarningFormat("action参数错误，action类型{0},stageID:{1}", KindName, StageID);
}

void ActorAction::SetController(ActionInstance* instance) {
    m_Controller = instance;
    // The player is reached through the row's stage, so the stage must have its player before this
    // is called.
    m_ActionController = base::Deref(instance->Controller()).Controller();
}

void ActorAction::Active() {
    if (isUsable_ && HasActor())
        ActionBase::Active();
    else
        BreakMySelf();
}

void ActorAction::ResetAction(float time) {
    DeActive();
    Active();
    SetPlayTime(time);
}

void ActorAction::Add() {
    isAdded_ = true;
    OnAdd();
}

void ActorAction::Remove() {
    m_IsLoopActive = false;
    if (std::exchange(isAdded_, false)) OnRemove(); // the stage may end before the pass has quite begun
}

void ActorAction::ClearRefrence() {
    ActionBase::ClearRefrence();
    m_Controller = nullptr;
    m_ActionController = nullptr;
}

std::unique_ptr<ActorAction> ActionCreator::CreatActionScript(int type) {
    for (const auto family : {AvatarKinds(), ControlKinds(), EffectKinds(), MoveKinds()}) {
        // The first family that lists the number wins, so numbers must be unique across families.
        const auto kind = std::ranges::find(family, type, &Kind::type);
        if (kind == family.end()) continue;
        auto action = kind->make();
        action->Type = type;
        action->KindName = kind->name;
        return action;
    }
    return nullptr;
}

} // namespace Com::GameAction
