/*
 * Skills, attacks and weapon changes go one of two ways: on a server map to the main player's
 * character or a logic module, elsewhere to the acting role. Changes of automatic combat run
 * through SetAutoCombat, apart from one case in ReleaseAutoCombat. While holds are counted, a
 * change lands in the held kind instead of the active one, and the last release puts it into
 * force. The place of return is kept in step with the kind and with the joystick.
 */
#include "presentation/characters/MainPlayerCommand.h"

#include "common/framework/Man.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/items/HorseLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "media/sound/MediaManager.h"
#include "presentation/characters/CharacterHorseLogic.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleWeapon.h"
#include "world/mission/MissionManager.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"

namespace Client {

void MainPlayerCommand::ControlFadeIn() {
    m_ControlFadeIn = true;
    if (StageWorld* world = World()) {
        // He chooses his way himself. One that is to begin after a dungeon waits for the end of it.
        if (IsServerMap()) world->GetRouteManager().ClearPrePathInfo();
        world->GetRouteManager().WorldRoute_CleanUp();
    }
    if (const auto& player = MainCharacter())
        player->DoEvent(CHARACTGER_EVENT::CHARACTER_CLEAR_RECORD_SKILL, base::ObjectRef(player));
}

// Moves the place of return to where the joystick was let go, or the fight would still be tied to
// the old spot. During a hold the active kind is off, so no place is taken here.
void MainPlayerCommand::ControlFadeOut() {
    m_ControlFadeIn = false;
    const auto& player = MainCharacter();
    // Who fights wherever he is has no place to return to.
    if (player && IsOpenAutoCombat() && m_AutoCombatType != AUTO_COMBAT_MOVE && IsServerMap())
        m_MainPlayerPosition = player->GetPosition(true);
}

// The result means different things: on a server map it tells whether the skill was accepted,
// elsewhere it is true even if there was no role to use it. The target and `needRecord` count on a
// server map alone; a role gets the direction of the joystick instead.
bool MainPlayerCommand::UseSkill(std::uint32_t skill_id, std::uint32_t target_obj_id, bool needRecord) const {
    if (IsServerMap()) {
        const auto& player = MainCharacter();
        return player && player->UseSkillLogic().StartUseSkill(skill_id, target_obj_id, false, needRecord);
    }
    if (Player* role = ActingRole(); role && role->Skill())
        role->Skill()->TryUseSkill(static_cast<int>(skill_id), m_MotionDirection);
    return true;
}

bool MainPlayerCommand::UseAttack(ClientLogic::SKILL_POS skill_pos, std::uint32_t target_obj_id,
                                  bool needRecord) const {
    if (IsServerMap()) {
        // A position without a slot fails here, before any skill is asked for.
        const auto* slot = LogicModule<ClientLogic::CombatLogic>().GetSkillSlotBySkillPos(skill_pos);
        return slot && UseSkill(slot->SkillID, target_obj_id, needRecord);
    }
    Player* role = ActingRole();
    if (!role || !role->Skill()) return true;
    RoleSkill& skills = *role->Skill();
    // The roll goes where the role faces, not where the joystick points, unlike the other two
    // branches.
    if (skill_pos == ClientLogic::SP_SKILL2)
        skills.TryUseSkill(skills.RollSkillID(), role->Body().Forward());
    else if (skill_pos == ClientLogic::SP_SKILL1)
        skills.TryAttack(m_MotionDirection);
    else
        skills.UseSkillByIndex(skill_pos, m_MotionDirection);
    return true;
}

void MainPlayerCommand::ChangeWeapon() const {
    constexpr int Sound = 1980613125;
    if (IsServerMap()) return LogicModule<ClientLogic::BaseLogic>().ChangeBranch_OnRequest();
    Player* role = ActingRole();
    // Nothing is changed or heard while the role is busy or forbidden to change, or has no other
    // weapon available.
    if (!role || !role->Weapons().WeaponChangeAvailable() || role->GetStateValue(RoleStateValue::Busy) ||
        role->GetStateValue(RoleStateValue::ForbiddenChangeWeapon))
        return;
    const base::Vec3 place = role->Position(); // scripts hear of the change, and may end the role
    role->Weapons().ChangeWeapon();
    if (Man::Media()) Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, place, Sound, 1);
}

void MainPlayerCommand::Ride() const {
    if (const auto& player = MainCharacter()) player->HorseLogic().Ride();
}

void MainPlayerCommand::Dismount() const { LogicModule<ClientLogic::HorseLogic>().UnUseHorse(); }

// Can be nested. With kind 1 active, the first call switches it off and keeps 1 with a count of 1;
// a second call reads the kept 1 again and raises the count to 2.
void MainPlayerCommand::HoldAutoCombat() {
    const AUTO_COMBAT_TYPE kept = GetWantedAutoCombat();
    // The count must be zero during the stop. Otherwise SetAutoCombat would take this for a change
    // during a hold and leave the fight running. The kept kind is written after the stop for the
    // same reason: it has to outlast it.
    const int holds = std::exchange(autoCombatHolds_, 0);
    StopAutoCombat();
    heldAutoCombat_ = kept;
    autoCombatHolds_ = holds + 1;
}

// A release without a hold does nothing, and one that leaves others open just lowers the count. A
// local fight resumes around the place where the player stands now, since the stop cleared the old
// one.
void MainPlayerCommand::ReleaseAutoCombat() {
    if (autoCombatHolds_ == 0 || --autoCombatHolds_ > 0) return;
    // SetAutoCombat gives up on a server map without a character, which would lose the following.
    // That one case is therefore set by hand below, event included.
    if (!World() || !IsServerMap() || MainCharacter() || heldAutoCombat_ != AUTO_COMBAT_FOLLOW)
        return SetAutoCombat(heldAutoCombat_);
    m_AutoCombatType = AUTO_COMBAT_FOLLOW; // a change of map has ended the story, and doesn't end the following
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_AUTO_COMBAT_UPDATE,
                                        static_cast<int>(m_AutoCombatType));
}

void MainPlayerCommand::SetAutoCombat(AUTO_COMBAT_TYPE type) {
    if (!World()) return;
    // The kind is stored unchecked; the ban of an area is applied when the last release brings it
    // through here again.
    if (autoCombatHolds_ > 0) {
        heldAutoCombat_ = type;
        return;
    }
    const auto& player = MainCharacter();
    if (IsServerMap()) {
        if (!player) return;
        if (player->ContainsAreaMask(AREA_NO_AUTO_COMBAT)) type = AUTO_COMBAT_INVALID;
    }
    // Setting the same kind again raises no event and keeps the place of return, so a local fight
    // doesn't shift its centre.
    if (type == m_AutoCombatType) return;
    m_AutoCombatType = type;
    // Reads the new kind, so it must come after the assignment.
    if (!IsOpenAutoCombat()) World()->GetRouteManager().EndStep();
    if (IsServerMap())
        m_MainPlayerPosition = type == AUTO_COMBAT_LOCAL ? player->GetPosition(true) : base::Vec3();
    else if (Player* role = CurrentRole())
        role->SetAutoGame(IsOpenAutoCombat());
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_AUTO_COMBAT_UPDATE,
                                        static_cast<int>(type));
}

// During a hold this also clears the kept kind, and nothing resumes at the last release. The route
// and the move end even if the fight was already off.
void MainPlayerCommand::StopAutoCombat() {
    SetAutoCombat(AUTO_COMBAT_INVALID);
    if (StageWorld* world = World()) world->GetRouteManager().WorldRoute_CleanUp();
    if (const auto& player = MainCharacter()) player->MoveLogic().MoveEnd();
}

void MainPlayerCommand::SetAutoCombatByArea(const ClientLogic::RowPtr& area_data) {
    if (!area_data || !StageManager::Instance().GetScene()) return;
    const int type = area_data->GetSubDBC_Int("ClientExtendOption", "C_AUTO_COMBAT", -1);
    // A row without the entry yields -1 and falls out here, so the fight stays as it is; 0
    // switches it off.
    if (type >= AUTO_COMBAT_INVALID && type < AUTO_COMBAT_END) SetAutoCombat(static_cast<AUTO_COMBAT_TYPE>(type));
}

// Asks for the wanted kind, so a following that is merely held also survives leaving the scene.
// Kinds 0 to 3 give true, 4 gives false.
bool MainPlayerCommand::CanAutoCombatAction(int action_id) const {
    return action_id == ACA_LEAVE_SCENE && GetWantedAutoCombat() >= AUTO_COMBAT_INVALID &&
           GetWantedAutoCombat() < AUTO_COMBAT_FOLLOW;
}

void MainPlayerCommand::SetAutoQuest(std::uint16_t quest_id) {
    m_AutoQuestID = quest_id;
    if (Man::Mission() && Man::Mission()->IsKillMonsterCondition(quest_id)) SetAutoCombat(AUTO_COMBAT_INVALID);
}

} // namespace Client
