/*
 * Ties the life of the scene to a state machine that loads the map and then runs it. Init,
 * HeartBeat, Close and CleanUp let the base class act first and then pass the call on to the
 * machine, whose callback reports the finished load to the scripts.
 */
#include "presentation/stages/Scene.h"

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "media/sound/MediaManager.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/stages/StageManager.h"
#include "script/host/UIEventManager.h"
#include "world/scene/ScenesManager.h"

namespace Client {

using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

Scene::Scene() : m_SceneState(*this, {this, &Scene::CallBack_Init}) { m_SceneState.Init(); }
Scene::~Scene() = default;

void Scene::Init() {
    CsScene::Init();
    // Starts in PREPARE at once instead of waiting for the next beat.
    m_SceneState.ChangeStateImmediately(SceneStateMachine::PREPARE, true);
}

void Scene::HeartBeat(std::uint32_t tick) {
    CsScene::HeartBeat(tick);
    m_SceneState.Tick(engine::Time::Delta());
}

void Scene::Close() {
    // Raised before the base class closes, so that the map ID is still the one being left.
    UIEventManager::Raise(UI_EVENT_SCENE_CLOSE, GetMapID());
    CsScene::Close();
    m_SceneState.Stop();
    if (MediaManager* media = Man::Media(); media && !ScenesManager::StaysOnMap()) media->OnCleanUp();
}

void Scene::CleanUp() {
    CsScene::CleanUp();
    m_SceneState.Release();
}

void Scene::GetTerrainHeight(base::Vec3& pos) {
    // Only y is written; x and z choose the spot and stay as they are.
    pos.y = base::Deref(StageManager::Instance().GetPathFinder()).GetMapY(pos);
}

void Scene::DoLuaEvent(const base::VariantList& args) { UIEventManager::Raise(UI_EVENT_SCENE_DO, args); }
void Scene::CallBack_Init() { UIEventManager::Raise(UI_EVENT_SCENE_LOAD, GetMapID()); }

} // namespace Client
