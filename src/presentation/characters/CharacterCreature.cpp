/*
 * Runs the timed checks of a creature against the main player: things to collect, then NPCs or
 * vehicles, then its own head plate. The checks compare distance with a remembered state and raise
 * script events when the two disagree. That state lies elsewhere: the main player holds the ids of
 * the collect object and vehicle it has chosen, and the head plate knows whether an NPC is near.
 * CleanUp forces all three to leave before the base class clears the character.
 */
#include "presentation/characters/CharacterCreature.h"

#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "presentation/characters/CharacterColliderLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/objects/ComScale.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/hud/RoleHeadPanel.h"
#include "world/scene/MapInfo.h"

namespace Client {

using ClientLogic::RowPtr;
using Com::Define::UI_EVENT_TYPE;

namespace {

constexpr std::uint32_t NearInterval = 500, RoleHeadInterval = 1000;

// Falls back to DEFAULT_VEHICLE_CHECK_DIS when the row, its sub-table or the argument is missing.
float VehicleRange(const ClientLogic::ClientMonster& vehicle) {
    constexpr int Usual = CharacterCreature::DEFAULT_VEHICLE_CHECK_DIS;
    const RowPtr& row = vehicle.GetConfig();
    const auto use = row ? row->GetSubDBC("ExtConfig", "[使用载具参数]") : ClientLogic::DBCPtr();
    return static_cast<float>(use ? use->GetArg(0, Usual) : Usual);
}

bool IsOfInterest(const ClientLogic::ClientSpecialObj& object) {
    return LogicModule<ClientLogic::BaseLogic>().IsActiveSpecialObj(&object);
}

} // namespace

std::unique_ptr<Common::ObjLogicBox> CharacterCreature::NewLogicBox() const {
    return std::make_unique<Common::ObjLogicBox>(LOGIC_CHARACTER_CREATURE_END);
}

void CharacterCreature::OnLogicEventRegister() {
    Character::OnLogicEventRegister();
    RegisterLogic<CharacterCreatureColliderCheckLogic>(LOGIC_CHARACTER_CREATURE_COLLIDER_CHECK);
}

void CharacterCreature::Init() {
    Character::Init();
    const auto mirrored = GetLogicObj();
    templateID_ = mirrored ? mirrored->GetTemplateID() : 0;
    RowPtr row;
    if (const auto monster = GetClientMonster()) row = monster->GetConfig();
    // Read second, so the row of a special object would win over that of a monster.
    if (const auto object = GetClientSpecialObj()) row = object->GetConfig();
    const float scale = row ? row->GetFloat("Scale", 0) : 0;
    // A missing or zero Scale leaves the avatar's size as it is.
    if (scale > 0 && BoundAvatar()) BoundAvatar()->Scale().SetScaleOnce(scale);
}

// The forced leaves must come first, because they still need this object's id, its kind and its
// head plate to find out whether the player was near.
void CharacterCreature::CleanUp() {
    CheckCollectObj(true);
    CheckNearNpc(true);
    CheckNearVehicle(true);
    Character::CleanUp();
}

void CharacterCreature::HeartBeat(std::uint32_t tick) {
    // Events raised in one step can end this character, so each later step runs only while the
    // life taken here is still current.
    const base::Life life = Life();
    Character::HeartBeat(tick);
    if (life.IsCurrent()) HeartBeat_CollectObj(tick);
    if (life.IsCurrent()) HeartBeat_Npc(tick);
    if (life.IsCurrent()) HeartBeat_RoleHead(tick);
}

void CharacterCreature::HeartBeat_CollectObj(std::uint32_t tick) {
    if (m_CollectTimer.IsTimeout(tick, NearInterval, true)) CheckCollectObj(false);
}

void CharacterCreature::HeartBeat_Npc(std::uint32_t tick) {
    if (!m_NpcNearTimer.IsTimeout(tick, NearInterval, true)) return;
    if (IsNpc())
        CheckNearNpc(false);
    else
        CheckNearVehicle(false);
}

void CharacterCreature::HeartBeat_RoleHead(std::uint32_t tick) {
    auto* avatar = BoundAvatar();
    if (!m_RoleHeadTimer.IsTimeout(tick, RoleHeadInterval, true) || !avatar || !(IsMonster() || IsDisplayBox())) return;
    // Only a monster's plate is taken away here; a display box merely gets one if it has none. As
    // this is polled, a change in IsShowHeadPanel, such as a new target, shows at the next
    // timeout.
    if (IsMonster() && !IsShowHeadPanel())
        avatar->RecycleHeadPanel(true);
    else if (!avatar->HeadPanel())
        avatar->LoadHeadUI();
}

bool CharacterCreature::IsNear(const Character& other, float range) const {
    // Compares squares, which spares the root; a distance equal to the range still counts as near.
    return SqrDistance(GetPosition(true), other.GetPosition(true)) <= Square(range);
}

void CharacterCreature::Tell(UI_EVENT_TYPE event) const {
    Com::Manager::UIEventManager::Raise(event, GetUniqueID(), templateID_);
}

// Raises enter until the player's collect id is this object's, and leave as long as it is while
// the player is out of reach. The id itself is not changed here, so an event that nobody acts on
// is raised again at the next check.
void CharacterCreature::CheckCollectObj(bool trigger_force_leave) {
    const auto& player = MainCharacter();
    if (!IsCollectObj() || !player) return;
    const auto object = GetClientSpecialObj();
    if (!object && !trigger_force_leave) return;
    const bool isOver = trigger_force_leave || player->IsDie();
    // The player's delay holds back leaving as well as entering, but neither force nor the
    // player's death waits for it.
    if (!isOver && ClientLogic::TimeAPI::GetTime() < player->GetDelayCollectTimer()) return;
    const RowPtr row = object ? object->GetConfig() : RowPtr();
    // Radius is in hundredths: 300 lets the player collect up to a distance of 3, and a missing
    // row gives 0.
    const float range = row ? static_cast<float>(row->GetSubDBC_Int("ClientOption", "Radius", 0)) * 0.01f : 0;
    // True only without force, and then the test above has ensured that object is not null, so the
    // enter branch may dereference it.
    const bool isAtHand = !isOver && IsNear(*player, range) && !IsDie();
    if (player->GetCollectObjID() == GetUniqueID()) {
        if (!isAtHand) Tell(UI_EVENT_TYPE::UI_EVENT_COLLECT_LEAVE);
    } else if (isAtHand && player->IsArrived() && IsOfInterest(*object)) {
        Tell(UI_EVENT_TYPE::UI_EVENT_COLLECT_ENTER);
    }
}

void CharacterCreature::CheckNearNpc(bool force_leave) {
    constexpr float Range = 20;
    const auto npc = IsNpc() ? GetClientMonster() : nullptr;
    if (!npc || !MainCharacter()) return;
    const bool isAtHand = !force_leave && IsNear(*MainCharacter(), Range);
    // The plate's IsByNear stands for "already entered". Without a plate there is nothing to
    // leave, and the enter event is raised at each check while the player is at hand.
    if (const RoleHeadPanel* plate = HeadPanel(); !plate || !plate->IsByNear()) {
        if (isAtHand) DoEvent(CHARACTGER_EVENT::UI_EVENT_NPC_ENTER);
    } else if (!isAtHand || !LogicModule<ClientLogic::QuestLogic>().IsTalkConditionQuest(npc.Get())) {
        // Reached also with the player still at hand, once IsTalkConditionQuest no longer holds
        // for this NPC.
        DoEvent(CHARACTGER_EVENT::UI_EVENT_NPC_LEAVE);
        Tell(UI_EVENT_TYPE::UI_EVENT_NPC_LEAVE);
    }
}

void CharacterCreature::CheckNearVehicle(bool force_leave) {
    const auto vehicle = IsVehicle() ? GetClientMonster() : nullptr;
    // Without force a monster that is no vehicle ends here; with force it goes on with a null
    // vehicle, which counts as out of reach.
    if (!IsMonster() || !MainCharacter() || (!vehicle && !force_leave)) return;
    // A vehicle that has a rider is left alone, even under force.
    if (vehicle && vehicle->GetVehicleData().IsValid()) return;
    // A lambda rather than a value, because the enter event can change the player's choice, or
    // remove the player, before the second use.
    const auto isChosen = [this] { return MainCharacter() && MainCharacter()->GetVehicleObjID() == GetUniqueID(); };
    const bool isAtHand = vehicle && !MainCharacter()->IsDie() && IsNear(*MainCharacter(), VehicleRange(*vehicle));
    if (isAtHand && !isChosen()) Tell(UI_EVENT_TYPE::UI_EVENT_VEHICLE_ENTER); // scripts may choose it at once
    if ((force_leave || !isAtHand) && isChosen()) Tell(UI_EVENT_TYPE::UI_EVENT_VEHICLE_LEAVE);
}

// For a monster one reason suffices, and each forbidding flag cancels only the permanent flag it
// is paired with. An NPC with C_FORBID_NAME_SHOW therefore keeps its plate, as does the current
// target.
bool CharacterCreature::IsShowHeadPanel() const {
    if (GetModelID() == 0) return false;
    if (const auto monster = GetClientMonster()) {
        const auto& player = MainCharacter();
        return StageManager::Instance().GetSceneType() == SCENE_COPY ||
               monster->GetMonsterType() == ClientLogic::MONSTER_NPC ||
               (player && player->CombatLogic().GetCurrentTargetID() == GetUniqueID()) ||
               (HasClientConfig("C_FOREVER_NAME_SHOW") && !HasClientConfig("C_FORBID_NAME_SHOW")) ||
               (HasClientConfig("C_FOREVER_HP_SHOW") && !HasClientConfig("C_FORBID_HP_SHOW"));
    }
    if (const auto object = GetClientSpecialObj()) {
        const RowPtr& row = object->GetConfig();
        return IsOfInterest(*object) || (row && row->GetSubDBC_BOOL("ClientOption", "[显示倒计时]", false));
    }
    return IsDisplayBox();
}

bool CharacterCreature::IsForbidStoryHide() const { return HasClientConfig("C_FORBID_STORY_HIDDEN"); }

void CharacterCreature::UpdateAvator() {
    const auto object = GetClientLogicObj();
    // Replaces a model only where the character already has one and the server's object names a
    // valid one.
    if (object && object->GetModelID() > 0 && GetModelID() != 0)
        CharacterUpdateAvator(object->GetModelID(), GetIsShowHead());
}

void CharacterCreature::ApplyVehicleUser() {
    if (!IsVehicle() || !BoundAvatar()) return;
    const auto& data = GetClientMonster()->GetVehicleData();
    if (data.IsValid()) BoundAvatar()->SetVehicleUser(data.UseObjID);
}

// Works on the rider's avatar, not the vehicle's own, and does nothing if the rider is not found
// among the characters.
void CharacterCreature::RemoveVehicleUser() {
    const Character* user = IsVehicle() ? FindChar(GetClientMonster()->GetVehicleData().UseObjID) : nullptr;
    if (user && user->BoundAvatar()) user->BoundAvatar()->LevelVehicle();
}

} // namespace Client
