/*
 * Links a rider and the monster that carries it by their ids, so that either may appear first. The
 * vehicle's side calls SetVehicle on the user's avatar; that looks up the monster, reads the seat
 * from its "Horse" row and hangs itself on the carrier's body. Both sides try again when they get
 * a body. LevelVehicle undoes it: it detaches the rider, stands it on the ground and brings its
 * own mount back.
 */
#include "presentation/avatar/AvatarVehicle.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientMonster.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarSoul.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/characters/Character.h"
#include "presentation/scene/CsScene.h"

namespace Engine {

using Characters::CsCharacterManager;
using Scene::CsObject::CsAvatar;

namespace {

CsAvatar* AvatarOf(std::uint32_t id) {
    // Id 0 means nobody. A character that has no avatar bound gives null as well.
    const auto* character = id == 0 ? nullptr : CsCharacterManager::Instance().FindCharacter(id);
    return character ? character->BoundAvatar() : nullptr;
}

/// Null when the monster names none.
ClientLogic::RowPtr SeatRowOf(ClientLogic::ClientMonster& monster) {
    const ClientLogic::RowPtr config = monster.GetConfig();
    const ClientLogic::DBCPtr entry = config ? config->GetSubDBC("ExtConfig", "[使用载具参数]") : nullptr;
    const int id = entry ? entry->GetArg(1, 0) : 0;
    return id == 0 ? nullptr : ClientLogic::Config().GetRow("Horse", id);
}

} // namespace

void AvatarVehicleUser::SetVehicle(std::uint32_t vehicleID) {
    // The id stays even if the vehicle can't be found yet, so that a later ApplyVehicle can still
    // seat the avatar.
    m_VehicleID = vehicleID;
    ApplyVehicle();
}

bool AvatarVehicleUser::ApplyVehicle() {
    if (m_VehicleID == 0) return true;
    const auto* vehicle = dynamic_cast<Client::Character*>(CsCharacterManager::Instance().FindCharacter(m_VehicleID));
    CsAvatar* carrier = vehicle ? vehicle->BoundAvatar() : nullptr;
    const auto monster = carrier ? base::DynamicCast<ClientLogic::ClientMonster>(vehicle->GetLogicObj()) : nullptr;
    // An avatar can't carry itself, as its node would become its own ancestor.
    if (!monster || carrier == &Avatar()) {
        if (IsSeated()) Avatar().SetTransParent(nullptr); // or it would go along with a body that the vehicle changes
        return false;
    }

    if (Avatar().IsWaitMove()) Avatar().Behavior().StopAction(); // a leap would go on from the seat
    const ClientLogic::RowPtr row = SeatRowOf(*monster);
    // Removes only the model of the rider's own mount and keeps its id, from which StandUp
    // restores it.
    Avatar().Horse().DestroyHorseObject();
    if (row) m_RiderActions = row->GetDBCList("RiderAction");
    seat_ = row ? Seat::Of(row) : Seat();
    seat_.Take(Avatar(), *carrier);
    // This also makes IsSeated true, so it has to follow the taking of the seat.
    RenderOtherComponent(false);
    Avatar().Behavior().AddOtherStyle(m_RiderActions, RidingStyle);
    Avatar().Behavior().SwitchTempStyle(RidingStyle);
    return true;
}

void AvatarVehicleUser::TakeSeat() {
    CsAvatar* carrier = IsSeated() ? AvatarOf(m_VehicleID) : nullptr;
    if (carrier) seat_.Take(Avatar(), *carrier);
}

void AvatarVehicleUser::LevelVehicle() {
    // Has to be read before ResetController, which shows the other components again and so makes
    // IsSeated false.
    const bool isSeated = IsSeated();
    if (std::exchange(m_VehicleID, 0) == 0) return;
    ResetController();
    // An avatar that only waited for its vehicle was never carried, and stays where it is.
    if (isSeated) StandUp();
}

void AvatarVehicleUser::StandUp() {
    CsAvatar& avatar = Avatar();
    base::Vec3 place = avatar.GetBasePosition();
    AvatarScene().GetTerrainHeight(place);
    const base::Vec3 angles{0, avatar.GetEulerAngle().y, 0};
    avatar.SetPosition(place);
    avatar.SetEulerAngles(angles);
    // Comes after the new position and angles, because the mount is built at the place where the
    // rider is then.
    avatar.Horse().RestoreHorse();
    auto* user = dynamic_cast<Client::Character*>(CsCharacterManager::Instance().FindCharacter(avatar.GetUniqueID()));
    // Another avatar may bear the same id without being the one bound to the character, and must
    // not move it.
    if (!user || user->BoundAvatar() != &avatar) return;
    user->SetPosition(place, true, false);
    user->SetEulerAngles(angles, true);
    user->BringObjectAlong();
    if (user->IsDie()) user->SetDieAnimation(); // in the seat there may be none
}

bool AvatarVehicleUser::IsUseVehicle() const { return m_VehicleID != 0 && m_VehicleID != CsAvatar::NoID; }

// Unlike LevelVehicle it leaves out StandUp: the avatar is neither put on the ground nor given its
// mount back.
void AvatarVehicleUser::Stop() {
    if (std::exchange(m_VehicleID, 0) != 0) ResetController();
    m_RiderActions = {};
}

void AvatarVehicleUser::ResetController() {
    Avatar().SetTransParent(nullptr);
    RenderOtherComponent(true);
    Avatar().Behavior().RecoverStyle();
}

void AvatarVehicleUser::RenderOtherComponent(bool isRender) {
    // ApplyVehicle runs again with each new body. Acting on a change only keeps one call that
    // hides matched by one that shows.
    if (std::exchange(othersShown_, isRender) == isRender) return;
    Avatar().EnableAttachRender(isRender);
    Avatar().Soul().ActiveRender(isRender);
    Avatar().Wing().ActiveRender(isRender);
}

void AvatarVehicle::SetVehicleUser(std::uint32_t userID) {
    m_VehiclerID = userID;
    ApplyVehicleUser();
}

// Runs again when the vehicle gets a new body, since the user has to be hung on that one.
void AvatarVehicle::ApplyVehicleUser() {
    if (CsAvatar* user = AvatarOf(m_VehiclerID)) user->SetVehicle(Avatar().GetUniqueID());
}

void AvatarVehicle::RemoveVehicleUser() {
    // The id is cleared before the call, so a second removal finds nobody.
    if (CsAvatar* user = AvatarOf(std::exchange(m_VehiclerID, 0))) user->LevelVehicle();
}

} // namespace Engine
