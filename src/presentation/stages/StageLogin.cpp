/*
 * Opens and closes the stages before the game world: logo, login and character choice. On opening,
 * each tells the scripts its type, and the latter two first let the common base send its own
 * event. The logo stage moves on from its heart beat once its flag is set.
 */
#include "presentation/stages/StageLogin.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "common/framework/Man.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "script/host/UIEventManager.h"
#include "world/login/LoginManager.h"

namespace Client {

using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

void StageLogo::OnOpen() {
    UIEventManager::Raise(UI_EVENT_STAGE_ENTER, GetStageTypeValue());
    m_FinishStage = false;
}

void StageLogo::HeartBeat(std::uint32_t /*tick*/) {
    if (m_FinishStage) StageManager::Instance().ChangeStage(STAGE_LOGIN, false);
}

void StageLogin::OnOpen() {
    StageCommon::OnOpen();
    UIEventManager::Raise(UI_EVENT_STAGE_ENTER, GetStageTypeValue());
    const STAGE_DEFINE last = StageManager::Instance().LastStage();
    GameManager* game = AppFacade::Instance().GameMgr();
    // Skipped when no stage came before or when login follows login; coming back from any other
    // stage asks for the update check.
    if (game && last != STAGE_NONE && last != STAGE_LOGIN) game->GameReturnCheckUpdate(false, false);
}

void StageChar::OnOpen() {
    StageCommon::OnOpen();
    UIEventManager::Raise(UI_EVENT_STAGE_ENTER, GetStageTypeValue());
    CharacterManager::Instance().SetScene(nullptr);
    // The roles are refreshed before the scripts are told to update their list.
    if (LoginManager* login = Man::LoginMgr()) login->UpdateRoleList();
    UIEventManager::Raise(UI_EVENT_UPDATE_PLAYER_LIST, GetStageTypeValue());
}

void StageChar::OnClose() {
    StageCommon::OnClose();
    CloseMap();
}

void StageChar::CloseMap() {
    Scene* scene = GetScene();
    if (!scene) return;
    scene->Close();
    m_CurMapID = -1;
}

} // namespace Client
