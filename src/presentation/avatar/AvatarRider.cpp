/*
 * Puts the avatar on a mount: a row of "Horse" gives the model, the seat and the rider's actions,
 * and the rider's body then hangs under the mount's. CreatHorse and DestroyHorse act at once or,
 * while a lent mount is out, only note in own_ what shall show afterwards. m_HouseID is the row
 * that is wanted and can outlive the model, so that a mount which gave way to a vehicle can be
 * built again. Tick and OnOwnerBehavior pass the rider's motion on to the mount.
 */
#include "presentation/avatar/AvatarRider.h"

#include "logic/config/LogicClientConfig.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/AvatarVehicle.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/Character.h"
#include "presentation/objects/ComScale.h"
#include "presentation/scene/CsScene.h"
#include "presentation/stages/WorldAccess.h"
#include "world/actions/ActionParam.h"
#include "world/actions/ActionTool.h"

using base::Vec3;
using Com::GameAction::ActionTool;

namespace Engine {

using Scene::CsObject::CsAvatar;

Seat Seat::Of(const ClientLogic::RowPtr& horse) {
    const ClientLogic::DBCList info = horse->GetDBCList("BindInfo");
    if (info.size() < 3) return {};
    return {CHILD_EFFECT_POINT{info[0].IntValue}, ActionTool::ConvertVector3(info[1]),
            ActionTool::ConvertVector3(info[2])};
}

// The parent comes first, because the offset and the angles are local to it. Where no point is
// found the parent stays as it is, and the offsets still apply.
void Seat::Take(CsAvatar& rider, CsAvatar& carrier) const {
    if (const auto* point = EffectPointOrTop(carrier.Bone(), m_BindPos)) rider.SetTransParent(point->GetTrans());
    if (engine::Node* body = rider.GetTrans()) {
        body->SetLocalPosition(m_BindPosOffset);
        body->SetLocalEulerAngles(m_BindAngleOffset);
    }
}

void AvatarRider::CreatHorse(int horseID, int type) {
    if (loans_ > 0)
        own_ = {horseID, type};
    else
        Mount(horseID, type);
}

void AvatarRider::DestroyHorse() {
    if (loans_ > 0)
        own_ = {};
    else
        Dismount();
}

void AvatarRider::LendHorse(int horseID, int type) {
    // Only the first loan saves the rider's own mount; a second would save the lent one in its
    // place. With own row 5, then loans of 8 and 9, own_ stays at 5: the first TakeHorseBack
    // leaves 9 in place, the second brings 5 back.
    if (loans_++ == 0) own_ = {m_HouseID, jobType_};
    // Mount returns early for an id that is already set, so a loan of the very row that waits
    // without a model would never appear.
    if (!HaveHorse()) m_HouseID = 0; // it may wait beside a vehicle
    Mount(horseID, type);
}

void AvatarRider::TakeHorseBack() {
    if (loans_ == 0 || --loans_ > 0) return;
    auto* seat = Avatar().GetInterfaceObject<AvatarVehicleUser>();
    const bool isSeated = seat && seat->IsSeated();
    if (m_HouseID == own_.horseID && !isSeated) return;
    Dismount();
    // A vehicle still carries the rider, so its own mount is only noted for RestoreHorse. Dismount
    // may have moved the rider and ended its temporary style, hence the seat is taken anew.
    if (isSeated) {
        m_HouseID = own_.horseID; // it waits until he gets off
        jobType_ = own_.jobType;
        seat->ApplyVehicle();
    } else {
        // Without a mount of its own the id is 0, which Dismount has just put into m_HouseID, so
        // Mount returns at once.
        Mount(own_.horseID, own_.jobType);
    }
    // As off his own horse. What the server has a dead body do beside that ends in the same way.
    CsAvatar& avatar = Avatar();
    Client::Character* rider = Client::FindChar(avatar.GetUniqueID());
    const bool lies = rider && rider->IsDie() && rider->GetActionType() == Client::ACTION_DEATH;
    if (lies && rider->BoundAvatar() == &avatar) rider->SetDieAnimation();
}

void AvatarRider::Mount(int horseID, int type) {
    if (horseID == m_HouseID) return;
    const ClientLogic::RowPtr row = ClientLogic::Config().GetRow("Horse", horseID);
    // An unknown row leaves the present mount as it is, since nothing has been changed up to here.
    if (!row) return;
    CsAvatar& rider = Avatar();
    Vec3 pos = rider.GetBasePosition();
    AvatarScene().GetTerrainHeight(pos);
    const Vec3 angle = rider.GetEulerAngle();
    // Place and angles are read before this, because it detaches the rider from the old mount.
    DestroyHorseObject();

    CsAvatar& horse = CreateModel(row->GetInt("Model", -1));
    horse.Behavior().PlayAction(rider.Behavior().CurrenActionType(), 0.0f);
    horse.SetPosition(pos);
    horse.SetEulerAngles(angle);
    horse.SetRiderUniqueID(rider.GetUniqueID());
    if (const auto scale = row->GetSubDBC("Scale", type)) horse.Scale().SetScaleOnce(ActionTool::ConvertFloat(*scale));
    seat_ = Seat::Of(row);
    m_LookAtOffset = ActionTool::ConvertVector3(row->GetSubFirstDBC("CameraPos"));
    m_HouseID = horseID;
    jobType_ = type;

    rider.Behavior().AddOtherStyle(row->GetDBCList("RiderAction"), MountedStyle);
    rider.Behavior().SwitchTempStyle(MountedStyle);
    HideAttachments(true);
    ApplyHorse();
}

void AvatarRider::ApplyHorse() {
    if (!HaveHorse()) return;
    // The offsets mean nothing without their point, as on the empty body that the mount wears at first.
    (Horse()->Bone().GetEffectTrans(seat_.m_BindPos) ? seat_ : Seat()).Take(Avatar(), *Horse());
}

void AvatarRider::Dismount() {
    // Cleared even when there is no model, or RestoreHorse would bring back a mount that the rider
    // has left meanwhile.
    m_HouseID = 0;
    if (!HaveHorse()) return;
    const Vec3 pos = Horse()->GetPosition();
    // Only the yaw is kept, so that the rider stands upright after a mount that was tilted.
    const float yaw = Horse()->GetEulerAngle().y;
    DestroyHorseObject();
    if (pos.x != 0 && pos.z != 0) Avatar().SetPosition(pos);
    Avatar().SetEulerAngles({0, yaw, 0});
    Avatar().Behavior().RecoverStyle();
}

void AvatarRider::DestroyHorseObject() {
    // The rider lets go before the model is deleted, as its body hangs under the mount's.
    // m_HouseID is not touched, which is what lets RestoreHorse work.
    if (HaveHorse()) Avatar().SetTransParent(nullptr);
    DeleteModel();
    HideAttachments(false);
}

// The id is taken out first, or Mount would see the same id and build nothing.
void AvatarRider::RestoreHorse() { Mount(std::exchange(m_HouseID, 0), jobType_); }

/// Twice, so that they stay hidden when somebody shows them who never hid them.
void AvatarRider::HideAttachments(bool hide) {
    // Acts on a change only, so that the two calls that hide are matched by two that show, however
    // often a mount is replaced.
    if (std::exchange(m_AttachHide, hide) == hide) return;
    Avatar().EnableAttachRender(!hide);
    Avatar().EnableAttachRender(!hide);
}

Vec3 AvatarRider::GetHorseLookAtPos() const {
    const engine::Node* horse = HaveHorse() ? Horse()->GetTrans() : nullptr;
    return horse ? horse->TransformPoint(m_LookAtOffset) : Avatar().GetPosition();
}

void AvatarRider::OnOwnerBehavior(ACTION_TYPE type) { Horse()->PlayActionByType(type, 0); }

void AvatarRider::Tick(float /*delta*/) {
    if (!HaveHorse()) return;
    Horse()->ActionParams().TargetDirection = Avatar().ActionParams().TargetDirection;
    Horse()->ActionParams().MoveSpeed = Avatar().ActionParams().MoveSpeed;
}

void AvatarRider::Clear() {
    DestroyHorseObject();
    // own_ may keep old values: it is read only when a loan ends, and the first loan writes it
    // afresh.
    m_HouseID = loans_ = 0;
    AvatarCompanion::Clear();
}

} // namespace Engine
