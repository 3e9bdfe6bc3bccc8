/*
 * Brings objects onto the stage, keeps their look and head plates in step with the logic client,
 * and takes them off again. The arrival of the main player is the longest path: TakeMainPlayer
 * settles or creates his character, then transmission, camera, route and waiting news follow in a
 * fixed order. Others pass through the character budget, display boxes excepted. Updates compare
 * old and new info so that only what differs is redrawn. Handlers run in between, so character and
 * world are tested again before further use.
 */
#include "common/framework/Man.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/bridge/Raise.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/scene/TriggerController.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/ShadowManager.h"
#include "ui/hud/RoleHeadPanel.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

namespace Client {

using namespace ClientLogic;
using Engine::ACTION_TYPE;

namespace {

/// The one that came along from another line of the map, or a new one.
base::Ref<CharacterMainPlayer> TakeMainPlayer(StageWorld& world, int model_id) {
    ClientMainPlayer& logic = LogicPlayer();
    if (const auto player = MainCharacter()) {
        CharacterManager::Instance().ReturnMainPlayer(logic.GetObjID());
        // Ties the character that came along to the present logic object before the next step
        // builds its avatar from that.
        world.Settle(*player, logic);
        LogicGraphicInterface::UpdateCharModelInfo(&logic, player.Get(), LogicGraphicInterface::UPDATE_AVATOR_INFO);
        // Its plate has gone with the panels of the old line, or knows it by the id that it had there.
        if (auto* avatar = player ? player->BoundAvatar() : nullptr)
            avatar->HeadPanel() ? avatar->SetHeadUI(avatar->HeadPanel(), logic.GetObjID()) : avatar->LoadHeadUI();
    } else {
        logic.GetEffectIDList().CleanUp(); // the figure that showed them has gone; the server names those that last
        // With the initial model 101, a current model of 205 means that he arrives transformed and
        // is created as 205. A current model of 0, -1 or 101 creates him as 101, without the
        // event.
        const bool isTransformed = logic.GetModelID() > 0 && logic.GetModelID() != model_id;
        world.CreatePlayer(logic.GetObjID(), isTransformed ? logic.GetModelID() : model_id, CCHAR_MAIN_PLAYER, logic);
        if (isTransformed) Raise(UI_EVENT_MODEL_CHANGE, true);
    }
    Engine::InterfaceCenter::Instance().Trigger().Update(0); // whoever hears of the new player may ask for its area
    // Looked up anew, since the steps above may have run handlers; the result may be empty.
    return MainCharacter();
}

void Follow(const CharacterMainPlayer& player) {
    auto* avatar = player.BoundAvatar();
    if (!avatar) return;
    // Comes before the look at the camera, so the shadows follow him even if there is none.
    Engine::Render::ShadowManager::Instance()->SetFollowTrans(avatar);
    auto* camera = CamerasManager::Current();
    if (!camera) return;
    camera->SetTarget(avatar);
    const base::Vec3 angle = player.GetEulerAngles();
    // Turns the camera only in its free state: the pitch is the camera's own for arrivals, the
    // other two angles are the player's.
    if (camera->IsFreeState()) camera->SetRigAngle({camera->ArrivalPitch, angle.y, angle.z});
}

/// On a map of the client's own the player is seen as its role, which keeps the weapon that it has chosen there.
void DressRole() {
    MainPlayer* role = CurrentRole();
    if (!role) return;
    // The equipment must be in the role's data before the next line draws from it.
    role->Data().SetEquip(LogicPlayer().GetModelInfo());
    role->UpdatePlayerRender();
}

/// What was drawn once is drawn anew.
void ShowNewName(const Character* character) {
    RoleHeadPanel* plate = character ? character->HeadPanel() : nullptr;
    if (!plate) return;
    // Without this the plate would take its name as already set, and the update would leave the
    // old one standing.
    plate->ResetRoleNameIsSet();
    plate->UpdatData();
}

void UpdatePlate(std::uint32_t obj_id, bool withName) {
    auto* avatar = FindAvatar(obj_id);
    if (!avatar) return;
    // `withName` is for callers who know that the name, too, may differ; otherwise the name that
    // is drawn stays.
    if (withName && avatar->HeadPanel()) avatar->HeadPanel()->ResetRoleNameIsSet();
    avatar->UpdateHeadUI();
}

/// All that a head plate shows of a player beside its name.
auto PlateOf(const PDPlayerModelInfo& info) {
    // As one tuple the fields can be compared in a single step. Whatever else the plate is to show
    // must be added here, or a change of it alone would not renew the plate.
    return std::tuple(info.GuildPosition, info.GuildID, info.GuildName.GetString(), info.TitleID, info.TeamID,
                      info.GroupID, info.IsTeamLeader(0), info.IsTeamLeader(1), info.VipLevel, info.PVPLevel,
                      info.SocialData.Relation.Relation, info.SocialData.Relation.RelationCharGUID);
}

/// Nothing shows of what somebody out of sight has cast.
void AddCastObject(const ClientSpecialObj& object, CCHAR_TYPE type) {
    // An object without a master is always let in. With one, it gets no character at all unless
    // the master has his.
    if (World() && (object.GetTopMasterID() == INVALID_ID || FindChar(object.GetTopMasterID())))
        World()->GetCharacterBudget().AddSpecialObj(object, type);
}

} // namespace

void LogicGraphicInterface::UpdateCharModelInfo(const ClientLogicObj* logic_obj, Character* cur_char,
                                                MODEL_INFO_UPDATE_TYPE update_type) {
    if (!logic_obj || !cur_char) return;
    if (update_type == UPDATE_AVATOR_INFO) {
        const int model = cur_char->GetModelID();
        // Held by a Ref and tested again below, because the player may go while his avatar is
        // rebuilt.
        const base::Ref<CharacterPlayer> player = dynamic_cast<CharacterPlayer*>(cur_char);
        // Has to come before the avatar is replaced, as horse and wings hang on the old one.
        if (player) player->HorseAndWingDestroy();
        cur_char->UpdateAvator();
        // If the model was 101 and still is, the clothes must be put on here. If it went from 101
        // to 205, that has already been done.
        if (player && player->GetModelID() == model) player->UpdateModelList(); // only another model dresses itself
        return;
    }
    const auto* player = dynamic_cast<const ClientPlayer*>(logic_obj);
    // A transformed player is not dressed: with the initial model 101, a current 205 returns here,
    // while 101 or -1 goes on. What is no player returns as well.
    if (!player || (player->GetModelID() != -1 && player->GetModelID() != player->GetInitModelID())) return;
    cur_char->UpdateModelList();
    if (cur_char->IsMainPlayer()) UpdateRoleModelList();
}

void LogicGraphicInterface::UpdateRoleModelList() {
    if (MainPlayer* role = CurrentRole()) role->UpdatePlayerRender(LogicPlayer());
}

void LogicGraphicInterface::OnNewMainPlayerModel(const ClientPlayer& player) {
    Raise(UI_EVENT_NEW_MAIN_PLAYER);
    // Whoever revives elsewhere hears of it on the way, if at all.
    if (!player.IsDie() && std::exchange(isDeathTold_, false)) Raise(UI_EVENT_PVE_DIE_CLOSE);
    if (RoleManager* roles = Man::Roles()) roles->UpdateMainPlayer(LogicPlayer());
    // Held by a Ref, because the handlers that run below may end the world; each later use tests
    // it again.
    const base::Ref<StageWorld> world = World();
    if (!world) return;
    if (!IsServerMap()) { // here no character arrives that would end it, or walk on
        world->GetRouteManager().WorldRoute_CleanUp();
        world->ClearTransmission();
        // In a dungeon whoever follows another player fights by himself.
        if (MainPlayer* role = CurrentRole()) role->SetAutoGame(Command().IsOpenAutoCombat());
        return TellNewState();
    }
    // Passes the initial model; whether he is transformed is found out in TakeMainPlayer.
    const auto character = TakeMainPlayer(*world, player.GetInitModelID());
    if (character) character->AutoCombatLogic().OnTeamUpdate(); // on the way nobody heard of changes
    // Whoever arrives by a transmission ends it here. The event comes before the clearing, as it
    // still needs the transmission's id and type.
    if (character && world && world->IsInTransmission()) {
        character->DoEvent(CHARACTGER_EVENT::CHARACTER_TRANSMISSION_END, base::ObjectRef(&LogicPlayer()),
                           world->GetTransmissionID(), static_cast<std::uint64_t>(world->GetTransmissionType()));
        if (world) world->ClearTransmission();
    }
    if (character) {
        // Must come before Follow, which takes the camera's angle from the way the player faces.
        character->SetDirection(player.GetDir(), true);
        Follow(*character);
    }
    // The route goes on only now that there is a character to walk it.
    if (world) world->GetRouteManager().Resume(true);
    Raise(UI_EVENT_MAIN_PLAYER_TRANSMISSION_END);
    // Taken out before it is used, so that it cannot be told twice. If he arrives alive, the old
    // death is simply dropped.
    const auto tellDeath = std::exchange(tellDeath_, {});
    if (tellDeath && character && character->IsDie()) tellDeath();
    TellNewState();
}

void LogicGraphicInterface::TellNewState() {
    PDLogicObjBaseInfo before;
    // A copy, so that what TellState is given holds still, whatever becomes of toldState_ or the
    // live info meanwhile.
    before.CopyFrom(toldState_ ? *toldState_ : *LogicPlayer().GetBaseInfo());
    TellState(LogicPlayer(), before);
}

void LogicGraphicInterface::OnNewPlayerModel(const ClientPlayer& player) {
    // A player whom the budget does not take raises no event.
    if (World() && World()->GetCharacterBudget().AddPlayer(player)) Raise(UI_EVENT_NEW_PLAYER, player.GetObjID());
}

void LogicGraphicInterface::OnUpdatePlayerModel(const ClientPlayer& player, const PDPlayerModelInfo& old_info) {
    const std::uint32_t id = player.GetObjID();
    Character* character = FindInWorld(id);
    // Without a character the main player is shown by his role, if at all, so that is what gets
    // the new clothes.
    if (!character && player.IsMainPlayer()) DressRole();
    if (!character) return;
    const PDPlayerModelInfo& info = player.GetModelInfo();
    const bool ridesOther = info.HorseList.HorseList[0].HorseID != old_info.HorseList.HorseList[0].HorseID;
    const bool isRenamed = info.CharName.GetString() != old_info.CharName.GetString();
    // Worked out before the model is touched. A new name makes the plate stale too, though PlateOf
    // leaves names out.
    const bool isPlateStale = isRenamed || PlateOf(info) != PlateOf(old_info);
    // An old info that is not valid gives nothing to compare with, so it does not lead to
    // dressing.
    if (old_info.IsValid() && (ridesOther || info.ModelVersion != old_info.ModelVersion))
        UpdateCharModelInfo(&player, character, UPDATE_PLAYER_MODEL_INFO);
    if (ridesOther) Raise(UI_EVENT_HORSE_RIDE_UPDATE);
    if (isPlateStale) UpdatePlate(id, isRenamed);
}

void LogicGraphicInterface::OnNewMonsterModel(const ClientMonster& mon) {
    if (StageWorld* world = World()) world->GetCharacterBudget().AddMonster(mon);
}

void LogicGraphicInterface::OnUpdateMonsterModel(const ClientMonster& mon, const PDMonsterModelInfo& old_info) {
    Character* character = FindChar(mon.GetObjID());
    if (!character) return;
    character->PlayInterlude(mon.GetModelInfo().ActionInfo);
    // From here on it is all about the owner; the interlude above is played in either case.
    if (mon.GetModelInfo().OwnerGUID == old_info.OwnerGUID) return;
    UpdatePlate(mon.GetObjID(), true);
    Raise(UI_EVENT_UPDATE_MONSTER_RELATION, mon.GetObjID());
}

void LogicGraphicInterface::OnNewFacilityModel(const ClientSpecialObj& obj) {
    if (StageWorld* world = World()) world->GetCharacterBudget().AddSpecialObj(obj, CCHAR_COLLECT_OBJ);
}

void LogicGraphicInterface::OnUpdateFacilityModel(const ClientSpecialObj& spec_obj) {
    if (auto* avatar = FindAvatar(spec_obj.GetObjID())) avatar->UpdateHeadRender();
}

void LogicGraphicInterface::OnNewForceField(const ClientSpecialObj& obj) { AddCastObject(obj, CCHAR_FORCE_FIELD); }
void LogicGraphicInterface::OnNewSpecialObjModel(const ClientSpecialObj& obj) { AddCastObject(obj, CCHAR_SPECIAL_OBJ); }

void LogicGraphicInterface::OnUpdateForceField(const ClientSpecialObj& spec_obj) {
    constexpr int Spent = 3;
    // Removes the field as soon as it is spent, without waiting for a notice that deletes it.
    if (spec_obj.GetStatus() == Spent) OnDeleteObj(spec_obj);
}

void LogicGraphicInterface::OnNewDisplayBoxModel(const ClientDisplayBox& obj) {
    StageWorld* world = World();
    // The box may not come about, without a world for instance; there is then nothing to show.
    Character* box =
        world ? world->CreateDisplayBox(obj.GetObjID(), obj.GetModelID(), CCHAR_DISPLAY_BOX, obj) : nullptr;
    if (!box) return;
    box->ShowBody(true);
    box->SetMotion_Template(ACTION_TYPE::BORN, 0);
}

void LogicGraphicInterface::OnDisplayBoxPick(int obj_id) {
    constexpr std::uint32_t Flight = 3000;
    Character* box = FindChar(static_cast<std::uint32_t>(obj_id));
    if (!box) return;
    box->SetDieAnimation();
    // Destroyed with a delay, or the animation that has just begun would never be seen.
    box->DelayDestroy(Flight);
}

void LogicGraphicInterface::OnDeleteObj(const ClientObj& obj) {
    StageWorld* world = World();
    if (!world) return;
    const std::uint32_t id = obj.GetObjID();
    // Comes before the event, so its handlers run when the budget has let go of the object. The
    // event is raised also for an object that had no character.
    world->GetCharacterBudget().Remove(id);
    Raise(UI_EVENT_DELETE_OBJ, id);
}

void LogicGraphicInterface::OnUpdateMainPlayerCharName() {
    ShowNewName(MainCharacter().Get());
    Raise(UI_EVENT_EXCHANGEMAINPLAYERNAMESUCCED);
}

void LogicGraphicInterface::OnUpdatePlayerCharName(uint64_t char_guid) {
    if (const auto player = LogicObjects().GetClientPlayerByGUID(char_guid)) ShowNewName(FindChar(player->GetObjID()));
    ShowNewName(MainCharacter().Get()); // its plate may name a spouse
}

void LogicGraphicInterface::OnCampUpdate(uint32_t obj_id) {
    const Character* character = FindInWorld(obj_id);
    if (!character) return;
    // The mark on the main player's target is renewed even when somebody else has changed camp.
    if (MainCharacter()) MainCharacter()->SelectLogic().UpdateMark();
    UpdatePlate(obj_id, false);
    const auto player = LogicObjects().GetClientPlayer(obj_id);
    const std::uint64_t team = LogicModule<TeamLogic>().GetPriorTeamID();
    // Comes after UpdatePlate, so that the redrawn plate of a team mate ends up without its health
    // bar. Without a team the id is INVALID_ID, and nobody counts as a mate.
    if (player && character->HeadPanel() && team != INVALID_ID && player->GetModelInfo().TeamID == team)
        character->HeadPanel()->ShowHP(false);
}

void LogicGraphicInterface::OnSelectCampResult(const PDSelectCampResult& input) {
    OnCampUpdate(LogicPlayer().GetObjID());
    Raise(UI_EVENT_CAMP_OPEN, static_cast<int>(input.Camp));
}

void LogicGraphicInterface::OnPlayerUpdateHorse(uint32_t obj_id, bool is_update) {
    if (!World() || !is_update) return;
    if (Character* character = FindChar(obj_id)) character->UpdateModelList(); // one who comes later brings his horse
    Raise(UI_EVENT_HORSE_RIDE_UPDATE);
}

void LogicGraphicInterface::OnVehicleRide(uint32_t opt_obj_id, uint32_t vehicle_obj_id) {
    Raise(UI_EVENT_VEHICLE_RIDE, opt_obj_id, vehicle_obj_id);
    if (Character* rider = FindChar(opt_obj_id)) {
        // Drops the main player's planned route, or it would lead him on while he rides.
        if (rider->IsMainPlayer() && World()) World()->GetRouteManager().WorldRoute_CleanUp();
        rider->MoveLogic().MoveEnd(); // also one that waits for the end of a cast
        // Compares with the main player's target: whoever he is fighting has got on a vehicle, so
        // his automatic fight ends.
        if (LogicPlayer().GetMainTargetID() == opt_obj_id) Command().StopAutoCombat();
    }
    // The avatar is looked up by id instead of through the character above, as stopping the move
    // and the fight may have changed the stage.
    if (auto* rider = FindAvatar(opt_obj_id)) rider->SetVehicle(vehicle_obj_id);
    if (auto* vehicle = FindAvatar(vehicle_obj_id)) vehicle->SetVehicleUser(opt_obj_id);
}

void LogicGraphicInterface::OnVehicleLeave(uint32_t opt_obj_id, uint32_t vehicle_obj_id) {
    const Character* rider = FindChar(opt_obj_id);
    // Asked before Halt, after which he would no longer count as under way.
    const bool wasWalking = rider && rider->IsMainPlayer() && !rider->IsArrived();
    if (rider) rider->MoveLogic().Halt(); // or he would cut his way's next corner
    if (auto* avatar = FindAvatar(opt_obj_id)) avatar->LevelVehicle();
    if (auto* vehicle = FindAvatar(vehicle_obj_id)) vehicle->RemoveVehicleUser();
    // Sent only after he has left the vehicle, so that the server hears of the place where he now
    // stands. One who was not walking has no move to end.
    if (wasWalking && MainCharacter()) MainCharacter()->SendMoveEnd(); // where he has got off
    Raise(UI_EVENT_VEHICLE_UNRIDE, opt_obj_id, vehicle_obj_id);
}

} // namespace Client
