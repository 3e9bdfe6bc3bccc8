/*
 * Follows the player through a copy map by means of copyState, and tells the server when the map
 * is finished or left. Entering goes from EnterCopyMap, which only sends a request, over
 * OnEnterCopyMap to OnCopyMapLoaded. Finishing sends a script request, and FinshReward later
 * freezes the scene for the reward.
 */
#include "world/scene/MapCopyManager.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "guide/WizardManager.h"
#include "logic/config/ConfigTable.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "media/sound/MusicController.h"
#include "resources/tables/GameTable.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleRotation.h"
#include "world/buffs/RoleBuff.h"
#include "world/input/InputManager.h"
#include "world/login/NetworkInterface.h"
#include "world/mission/MissionManager.h"
#include "world/roles/Player.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/SceneObject.h"
#include "world/skills/RoleSkill.h"
#include "world/story/StoryManager.h"

MapCopyManager::MapCopyManager() { Man::Event().Register(EventDefine::MapCopy, {this, &MapCopyManager::OnCopyMapMsg}); }

// The id is a row of the table "Scene"; the request carries that row's TransmissionID, or -1 where
// the column has none. The state doesn't change until OnEnterCopyMap.
void MapCopyManager::EnterCopyMap(int id) {
    const ClientLogic::RowPtr row = GameTable::Instance().GetRow("Scene", id);
    if (!row) return ClientLogic::Debug::Log("========请求进入的副本ID不存在：", id);
    Man::Net().NetInterface.Transmission_Request(row->GetInt("TransmissionID", -1));
}

void MapCopyManager::OnEnterCopyMap(int /*id*/) {
    copyState = CopyState::Entering;
    if (MainPlayer* player = Man::Roles()->Current()) player->Attribute().StartForBattle();
}

void MapCopyManager::OnCopyMapLoaded(bool is_change_status) {
    isRewarded_ = false;
    // Only a load that follows OnEnterCopyMap counts as entering. From any other state, such as
    // Leave or Finsh, the load ends in None.
    copyState = copyState == CopyState::Entering ? CopyState::Entered : CopyState::None;
    if (is_change_status) Man::Mission()->OnMissionTransmission();
}

void MapCopyManager::FinshCopyMap() {
    copyState = CopyState::Finsh;
    Man::Net().NetInterface.ClientScript_Request(ClientLogic::PDClientScript::CopyMapFinished, 0, 0);
}

void MapCopyManager::OnCopyMapMsg(EventDefine /*id*/, const base::VariantList& param) {
    // A missing kind, or one that isn't an integer, becomes 0 and so finishes nothing.
    const std::int32_t kind = !param.empty() && param[0].IsInteger() ? param[0].ToInt32() : 0;
    if (kind == 2 || kind == 4) FinshCopyMap();
}

// The state Reward lasts only for this call, since OnShowReward ends by setting None. Later
// callers have to ask IsRewarded, which holds until the next map is loaded.
void MapCopyManager::FinshReward() {
    isRewarded_ = true;
    copyState = CopyState::Reward;
    Man::Story()->ExitStory();
    Man::Input()->EnableInput(false);
    OnShowReward();
}

void MapCopyManager::OnShowReward() {
    constexpr int VictorySound = 10900403;
    RoleManager& roles = *Man::Roles();
    roles.ClearRole();
    MusicController::Instance().Stop();
    roles.SetMonsterAction(false);
    roles.ShowOtherPlayer(false);
    SceneObjectManager::Instance().SetAllMobSpawnEnable(false);
    Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, {}, VictorySound, 1, true);
    WizardManager::Report(WizardConditionType::OnChapterEnd);
    // There may be no main player; the steps for the scene above are done all the same.
    if (MainPlayer* player = roles.Current()) {
        player->Rotate().StopRotate();
        player->UI().HideHeadUIElement();
        player->Skill()->StopAllSkill();
        player->Skill()->ReleaseAllSkill();
        player->AI().StartIdle();
    }
    copyState = CopyState::None;
}

void MapCopyManager::LeaveCopyMap() {
    copyState = CopyState::Leave;
    if (MainPlayer* player = Man::Roles()->Current()) {
        player->Buff().ClearAllBuff();
    }
    Man::Net().NetInterface.ClientScript_Request(ClientLogic::PDClientScript::LeaveScene, 0, 0);
    // Undoes the hiding of the other players in OnShowReward.
    Man::Roles()->ShowOtherPlayer(true);
}
