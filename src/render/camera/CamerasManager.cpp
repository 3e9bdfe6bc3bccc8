/*
 * Makes the world's GameCamera, feeds it the settings from the tables and ticks it. The static
 * functions find it through Man::Cameras(), so they work from anywhere but have to reckon with a
 * missing manager or camera. OnCreate comes before all else, since the settings and the listeners
 * need the finished camera.
 */
#include "render/camera/CamerasManager.h"

#include "app/boot/AppFacade.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "logic/config/ConfigTable.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CameraManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/ShadowManager.h"
#include "resources/tables/GameTable.h"
#include "ui/panels/UICamera.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"
#include "world/story/StoryManager.h"

using Engine::Camera::GameCamera;

CamerasManager::CamerasManager() = default;
CamerasManager::~CamerasManager() = default;

GameCamera* CamerasManager::Current() {
    const CamerasManager* cameras = Man::Cameras();
    return cameras ? cameras->Cam() : nullptr;
}

GameCamera& CamerasManager::Camera() { return base::Deref(Current(), "camera"); }

engine::Camera* CamerasManager::ManCam() {
    const GameCamera* camera = Current();
    return camera ? camera->EngineCamera() : nullptr;
}

bool CamerasManager::IsQting() const {
    const Role* player = Client::CurrentRole();
    return player && player->QTE() && player->QTE()->IsRealQting();
}

// Only hiding is refused during a story; showing passes, so a camera hidden before can come back.
// The far plane of 1 goes through SetFarTemp because SetFar wouldn't go below 300.
void CamerasManager::ShowGameCamera(bool enabled) {
    GameCamera* camera = Current();
    if (!camera || (!enabled && StoryManager::IsTelling())) return;
    const auto shadows = Engine::Render::ShadowManager::Instance();
    if (enabled) {
        camera->RecoverFar();
        camera->RecoverSkyCameraFar();
        shadows->RecoverFar();
    } else {
        camera->SetFarTemp(1);
        camera->SetSkyCameraFarTemp(1);
        shadows->SetFarTemp(1);
    }
}

int CamerasManager::OnCreate() {
    const CameraManager* screen = AppFacade::Instance().CameraMgr();
    gameCamera = std::make_unique<GameCamera>();
    // Comes before the depth line, which needs an engine camera. InitCamera makes one of its own
    // if it gets null.
    gameCamera->InitCamera(screen ? screen->gameCamera->camera.Get() : engine::Camera::Main());
    gameCamera->EngineCamera()->depth = 1;
    gameCamera->Init();
    ReadSettings();
    SetUpdate(true);
    ListenToMoves();
    return 1;
}

// Runs on each update but fetches the row only after the tables have changed. Without a row the
// sensitivities stay as they are. They go to the free state, which exists only after
// GameCamera::Init.
void CamerasManager::ReadSettings() {
    const ClientLogic::RowPtr row =
        tables_.HaveChanged() ? GameTable::Instance().GetRow("ClientSetting", 1) : ClientLogic::RowPtr();
    if (!row) return;
    gameCamera->SetRotateSensitivity(row->GetFloat("RSA", 6), row->GetFloat("RSI", 6));
    gameCamera->SetRotateSmoothSensitivity(row->GetFloat("RS", 0.2f), row->GetFloat("RMT", 0.18f));
}

void CamerasManager::ListenToMoves() {
    // The camera is looked up once, here, so the handlers belong to this object and it must exist
    // by now.
    const auto listen = [camera = Cam()](Client::GLOBAL_EVENT_TYPE type, void (GameCamera::*operation)()) {
        const auto handle = [=](const base::ObjectRef&, Com::Event::EventParam&) { (camera->*operation)(); };
        Client::EventManager::Instance().Register(type, Com::Event::EventHandle::Guarded(camera, handle));
    };
    listen(Client::GLOBAL_EVENT_TYPE::PLAYER_STOP_RUN, &GameCamera::StopFollowBack);
    listen(Client::GLOBAL_EVENT_TYPE::PLAYER_START_PATH, &GameCamera::StartFollowBack);
}

int CamerasManager::OnUpdate() {
    if (!gameCamera) return 1;
    ReadSettings();
    gameCamera->Tick(engine::Time::Delta());
    return 1;
}
