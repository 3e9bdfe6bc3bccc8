/*
 * Dresses the avatar's back with a model taken from a config row. Wear reads the row and remembers
 * its ids and offsets, Show creates the model, and ReBind hangs it on the back point. Wear and the
 * arrival of a body may come in either order: whichever is second finds the other's result and
 * calls Show.
 */
#include "presentation/avatar/AvatarWing.h"

#include "logic/config/LogicClientConfig.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/PrefabInstance.h"
#include "world/actions/ActionTool.h"
#include "world/body/RoleModelInfo.h"

using Com::GameAction::ActionTool;

namespace Engine {

void AvatarBackModel::OnLifeStart() {
    AvatarCompanion::OnLifeStart();
    Avatar().Scale().EventSender().AddEvent(this);
}

void AvatarBackModel::Wear(std::string_view table, int id, int job) {
    // The job isn't compared: the same id with another job keeps the present offsets and scale.
    if (id == rowID_) return;
    TakeOff();
    const ClientLogic::RowPtr row = ClientLogic::Config().GetRow(table, id);
    if (!row) return;
    m_PosOffset = ActionTool::ConvertVector3(row->GetSubDBC("PosOffset", job));
    m_AngleOffset = ActionTool::ConvertVector3(row->GetSubDBC("AngleOffset", job));
    if (const auto scale = row->GetSubDBC("Scale", job)) m_WindScale = ActionTool::ConvertFloat(*scale);
    rowID_ = id;
    modelID_ = row->GetInt("Model", -1);
    if (backPoint_) Show();
}

void AvatarBackModel::TakeOff() {
    if (Model()) Model()->SetTransParent(nullptr);
    DeleteModel();
    // A row id of 0 lets the same row be worn again and keeps OnCatachBody from showing anything.
    rowID_ = modelID_ = 0;
}

void AvatarBackModel::Show() {
    CreateModel(modelID_).Scale().SetScaleOnce(m_WindScale);
    OnScaleChange();
    OnOwnerBehavior(Avatar().Behavior().CurrenActionType());
    ReBind();
}

void AvatarBackModel::ReBind() {
    CsAvatar& model = *Model();
    model.SetTransParent(backPoint_.Get());
    model.SetLocalPosition(m_PosOffset);
    model.SetLocalEulerAngles(m_AngleOffset);
    model.Tick(0); // so that it shows its pose at once
}

void AvatarBackModel::OnCatachBody(PrefabInstance& body) {
    const RoleModelInfo* info = body.OldModelInfo();
    backPoint_ = info ? info->armPoints.Get(CHILD_ARM_POINT::BACK) : nullptr;
    if (!backPoint_)
        TakeOff();
    else if (Model())
        ReBind();
    else if (rowID_ != 0)
        Show();
}

void AvatarBackModel::OnOwnerBehavior(ACTION_TYPE type) {
    // Needs a model, as Show has just made one. Whatever isn't RUN plays as IDLE.
    Model()->PlayActionByType(type == ACTION_TYPE::RUN ? type : ACTION_TYPE::IDLE, 0);
}

void AvatarBackModel::OnScaleChange() {
    if (Model()) Model()->Scale().SetDefaultScale(Avatar().GetLossyScale());
}

void AvatarBackModel::Clear() {
    TakeOff();
    backPoint_ = nullptr;
    m_WindScale = 1;
    AvatarCompanion::Clear();
}

} // namespace Engine
