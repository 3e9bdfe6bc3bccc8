/*
 * Runs the played world while its stage is active: it loads and closes maps, beats the characters,
 * the budget and the jobs, and refreshes other players when display settings change. ChangeMap
 * closes the present map before it prepares the scene for the next. Map data goes with each map,
 * whereas the transmission is reset only by CleanUp within this code. The scene belongs to the
 * stage manager and is closed here, not destroyed.
 */
#include "presentation/stages/StageWorld.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "common/framework/Man.h"
#include "common/geometry/ClientTools.h"
#include "guide/WizardManager.h"
#include "logic/modules/player/SceneLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/scene/TriggerController.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "resources/bundles/ResourceManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/PanelManager.h"
#include "update/ResUpdateManager.h"
#include "world/login/NetworkInterface.h"
#include "world/scene/ScenesManager.h"

namespace Client {

using Com::Manager::UIEventManager;

namespace {

// Walks a copy of the near players' ids and looks each one up again. The refresh may therefore add
// or remove players: one who is gone by his turn is skipped, as is one without a logic object.
template<class F>
void ForOtherPlayers(F&& refresh) {
    const CharacterManager& characters = CharacterManager::Instance();
    for (const std::uint32_t id : CharacterManager::IDSet(characters.GetNearPlayerList()))
        if (Character* other = characters.FindChar(id); other && other->GetLogicObj()) refresh(*other);
}
// For refreshes that need a figure. Model 0 has none, so such players are passed over here.
template<class F>
void ForShownPlayers(F&& refresh) {
    ForOtherPlayers([&](Character& other) {
        if (other.GetModelID() != 0) refresh(other);
    });
}

} // namespace

void StageWorld::CleanUp() {
    StageCommon::CleanUp();
    ClearTransmission();
    CleanUp_Data();
}

// Kept apart from CleanUp because CloseMap needs it too, and a change of map must not forget the
// transmission that the main player is in.
void StageWorld::CleanUp_Data() {
    m_CurMapID = -1;
    budget_.Clear();
    m_CurSceneKey.CleanUp();
    m_RuneDataList.clear();
}

void StageWorld::OnOpen() {
    UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_STAGE_ENTER, GetStageTypeValue());
    CleanUp();
    GameManager* game = AppFacade::Instance().GameMgr();
    // Once the remaining download is complete there is nothing to start, and both fields of the
    // game manager stay as they are.
    if (!game || ResUpdateManager::Instance().TailDownLoadComplete) return;
    game->EnterGameWord = true;
    game->TailPackStartWaitTime = 5;
}

void StageWorld::OnClose() {
    StageCommon::OnClose();
    if (WizardManager* guide = Man::Wizard()) guide->InitAllWizard(); // none begins elsewhere
    m_RouteManager.WorldRoute_CleanUp();
    if (ScenesManager* scenes = Man::Scene()) scenes->IsEnterLineScene = false; // no character stays
    CloseMap(true);
}

void StageWorld::HeartBeat(std::uint32_t tick) {
    const base::Life life = Life(); // scripts may leave the world in the middle of it
    CharacterManager::Instance().HeartBeat(tick);
    // The budget and the jobs belong to this stage, so life is asked again before each of them. If
    // the characters' beat ends the stage, both are skipped.
    if (life.IsCurrent()) budget_.HeartBeat_CharacterDataBuffered(tick);
    if (life.IsCurrent()) m_JobsManager.HeartBeat(tick);
}

base::Vec3 StageWorld::GetClientPosition(float fx, float sz) const {
    return {fx, base::Deref(StageManager::Instance().GetPathFinder()).GetMapY({fx, 0, sz}), sz};
}

void StageWorld::ChangeMap(int map_id, bool is_change_scene, int /*flag*/) {
    CloseMap(false);
    // Has to follow CloseMap, which sets the id back to -1. The id is kept even when there is no
    // scene to load.
    m_CurMapID = map_id;
    Scene* scene = GetScene();
    if (!scene) return;
    scene->PreInit(map_id);
    scene->SetChangeSceneValue(ClientLogic::LogicPlayer().GetSceneID(), is_change_scene);
    scene->Init();
    CharacterManager::Instance().SetScene(scene);
}

void StageWorld::CloseMap(bool /*is_force*/) {
    CleanUp_Data();
    // The characters go before the scene that they stand in is closed.
    CharacterManager::Instance().DestroyAllChars();
    if (PanelManager* panels = PanelManager::Current(); panels && !ScenesManager::StaysOnMap()) panels->DelUIAllRole();
    Com::Res::ResourceManager::Instance().UnLoadFalseNumCleanUp();
    if (Scene* scene = GetScene()) scene->Close();
}

int StageWorld::GetTransAreaID(base::Vec3 pos, float radius) const {
    const int area = Engine::InterfaceCenter::Instance().Trigger().GetTransAreaID(pos, radius);
    // The trigger controller answers 0 for no area, while callers here expect -1: 0 becomes -1 and
    // 7 stays 7.
    return area == 0 ? -1 : area;
}

bool StageWorld::TransmissionTargetMap(std::uint16_t map_id) {
    // Without a map m_CurMapID is -1, which no 16-bit id equals, so the search for a door goes on.
    if (map_id == m_CurMapID) return false;
    const auto* scene = ClientLogic::FindLogicModule<ClientLogic::SceneLogic>();
    const int door = scene ? scene->GetNewMapTransmission(map_id) : -1;
    if (door == -1) return false;
    CharacterManager::Instance().StopMainPlayer();
    NetworkManager::Instance().NetInterface.Transmission_Request(door);
    // True tells that the request was handed to the network, not that the player has arrived.
    return true;
}

void StageWorld::DestroyCharactor(std::uint32_t unique_id) {
    CharacterManager::Instance().DestroyChar(unique_id, true);
}

void StageWorld::RefeshOthersTitle() {
    // In a crowd some players have no figure, but still show their names.
    ForOtherPlayers([](Character& other) {
        if (auto* avatar = other.BoundAvatar()) avatar->UpdateHeadUI();
    });
}
void StageWorld::RefeshOthersModel() {
    ForShownPlayers([](Character& other) { other.UpdateModelList(); });
}
void StageWorld::RefeshOthersEffect() {
    ForShownPlayers([](Character& other) { other.GetAvatar()->TryActiveEffect(); });
}

} // namespace Client
