/*
 * Ties two stages to what they use: login registers its handler on entry and takes it off on exit,
 * while the game stage passes exit and release on to its mission controller.
 */
#include "presentation/stages/AutoStageController.h"

#include "presentation/stages/EventManager.h"

namespace Client {

void AutoStageLogin::Enter() {
    AutoStage::Enter();
    EventManager::Instance().Register(GLOBAL_EVENT_TYPE::GAME_STAGE_ENTER, {this, &AutoStageLogin::OnEnterGameStage});
}

void AutoStageLogin::Exit() {
    AutoStage::Exit();
    EventManager::Instance().Deregister(GLOBAL_EVENT_TYPE::GAME_STAGE_ENTER, {this, &AutoStageLogin::OnEnterGameStage});
}

void AutoStageGame::Exit() {
    AutoStage::Exit();
    // Null until Init has run, so a stage that leaves earlier has nothing to stop.
    if (m_MissionController) m_MissionController->Stop();
}

void AutoStageGame::Release() {
    AutoStage::Release();
    if (m_MissionController) m_MissionController->Release();
}

} // namespace Client
