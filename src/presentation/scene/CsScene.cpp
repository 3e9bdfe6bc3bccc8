/*
 * Carries a scene through its maps. PreInit copies settings from the map's row, Init uses them to
 * set up culling, action mask and weather, HeartBeat advances the parts, and Close removes what
 * belonged to the map. ScenesManager::StaysOnMap splits both Init and Close: on the same map the
 * culler, the idle bodies and some local objects are kept, otherwise they go. Objects come from a
 * static pool that outlives the scene, while the body creators belong to the scene, which is why
 * CleanUp removes the objects before it empties the creators.
 */
#include "presentation/scene/CsScene.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/scene/CsSimpleObj.h"
#include "presentation/scene/SceneCuller.h"
#include "presentation/scene/WeatherController.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/GrassController.h"
#include "resources/storage/GameConfig.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionTool.h"
#include "world/scene/ScenesManager.h"

using ClientLogic::Debug;
using Com::GameAction::ActionTool;

namespace Engine::Scene {

CsScene::CsScene()
    : m_CharGOCreator(std::make_unique<PrefabInstanceCreator>("char_model")),
      m_OtherGOCreator(std::make_unique<PrefabInstanceCreator>("other_model")),
      m_StaticGOCreator(std::make_unique<PrefabInstanceCreator>("static_model")),
      m_DefaultCreator(std::make_unique<DefaultGoCreator>("empty_model")),
      m_GrassController(std::make_unique<GrassController>()),
      m_WeatherController(std::make_unique<WeatherController>()) {
    // Holders sort the objects by type in the node tree. With packed resources the loop doesn't
    // run and the refs stay empty.
    for (int type = 0; type < SCENE_OBJ_MAX_NUM && !GameConfig::IsPack(); ++type) {
        engine::Node* holder = engine::Node::Create(base::EnumOf<SCENE_OBJ_TYPE>().Print(type));
        holder->KeepAcrossSceneLoads();
        base::At(m_ObjParent, type) = holder;
    }
    const SystemSetting& settings = SystemSetting::Instance();
    SetObjCsAvatarCapacity(settings.CsAvatarCapacityNum());
    SetObjCsMagicCapacity(settings.CsMagicCapacityNum());
    SetObjCsStaticObjCapacity(settings.CsStaticObjCapacityNum());
    SetCharGOCreatorCapacity(settings.CsCharGOCreatorCapacityNum());
    SetOtherGOCreatorCapacity(settings.CsOtherGOCreatorCapacityNum());
    SetStaticGOCreatorCapacity(settings.CsStaticGOCreatorCapacityNum());
    SetDefaultCreatorCapacity(settings.CsDefaultCreatorCapacityNum());
}

CsScene::~CsScene() {
    // release() empties the pointer, so Retire alone decides about the object and the map's own
    // destruction deletes nothing.
    for (auto& [key, owned] : owned_) base::Retire(owned.object.release());
}

Common::AbstractPool& CsScene::ObjPool() {
    static base::StaticSlot<Common::AbstractPool, base::ResetStage::Presentation> m_ObjPool;
    return m_ObjPool.Get();
}

void CsScene::ClearPool() { ObjPool().Clear(); }

// A creator has to be listed here to be ticked, released and cleaned up with the rest; one that
// isn't ticked never lets its idle bodies expire.
std::array<Common::LogicScriptBase*, 4> CsScene::Creators() const {
    return {m_CharGOCreator.get(), m_OtherGOCreator.get(), m_StaticGOCreator.get(), m_DefaultCreator.get()};
}

void CsScene::PreInit(int map_id) {
    m_MapID = map_id;
    // The defaults come before the lookup because a map without a row returns early and has to
    // live with them.
    m_IsServerMap = false;
    m_ForbidAutoCombat = false;
    m_ClientViewRadius = 4;
    m_SceneConf = ClientLogic::Config().GetRow("Scene", map_id);
    if (!m_SceneConf) return;
    m_ClientViewRadius = m_SceneConf->GetSubDBC_Int("ExtConfig", "C_CLIENT_VIEW_ZONE_RADIUS", 4);
    // A client radius of -1 refers to the general one: with -1 and a C_VIEW_ZONE_RADIUS of 6 the
    // result is 6. A missing client entry gives 4 and doesn't get here.
    if (m_ClientViewRadius == -1) m_ClientViewRadius = m_SceneConf->GetSubDBC_Int("ExtConfig", "C_VIEW_ZONE_RADIUS", 4);
    m_IsServerMap = m_SceneConf->GetBool("IsServerMap", false);
    m_SceneType = m_SceneConf->GetInt("Type", 0);
    m_ForbidAutoCombat = m_SceneConf->GetSubDBC_BOOL("ClientExtConfig", "禁用自动战斗", false);
    m_AvatarComponentMask = m_SceneConf->GetSubDBC_Int("ClientExtConfig", "[角色挂件屏蔽]", 0);
}

void CsScene::Init() {
    // Goes with Close, which lets a culler that stays on the map forget only its rows and releases
    // it otherwise.
    if (!m_Culler || !ScenesManager::StaysOnMap()) m_Culler = std::make_unique<SceneCuller>(*this);
    m_Culler->SetCullCamera(CamerasManager::Current());
    // The mask is static and so holds for all action controllers. It depends on m_IsServerMap, so
    // PreInit has to come first.
    Com::GameAction::ActionController::SetGlobleMask(m_IsServerMap ? Com::GameAction::PVP : Com::GameAction::PVE);
    m_GrassController->Init();
    m_WeatherController->InitScene(this);
}

void CsScene::HeartBeat(std::uint32_t tick) {
    // Culling and the creators run on unscaled time and go on while the game is slowed or paused.
    // Grass, weather and dying obstacles below follow the game's time.
    if (m_Culler) m_Culler->Tick(engine::Time::UnscaledDelta());
    ObjPool().HeartBeat(tick);
    for (Common::LogicScriptBase* creator : Creators()) creator->Tick(engine::Time::UnscaledDelta());
    m_GrassController->Tick(engine::Time::Delta());
    m_WeatherController->Tick(engine::Time::Delta());
    TickDyingObstacles(engine::Time::Delta());
}

void CsScene::Close() {
    m_WeatherController->ClearWeather();
    // Asked once, so that culler, objects and creators are all treated by the same answer.
    const bool staysOnMap = ScenesManager::StaysOnMap();
    if (m_Culler) staysOnMap ? m_Culler->ForgetRows() : m_Culler->Release();
    m_AvatarComponentMask = 0;
    // Objects that aren't local stay in either case. Of the local ones all go when the map
    // changes, and on the same map just those that EndsWithLine picks.
    DeleteAll(
        [&](const CsObject::CsObj& object) { return object.GetIsLocal() && (!staysOnMap || EndsWithLine(object)); });
    m_MapID = -1;
    m_IsServerMap = false;
    // The tables go even when the map stays, since AddSceneTable would refuse the same names the
    // next time.
    m_SceneTable.clear();
    if (!staysOnMap) // else whoever stays may be waiting for a body
        for (Common::LogicScriptBase* creator : Creators()) creator->Release();
    m_GrassController->Release();
}

void CsScene::CleanUp() {
    m_WeatherController->Release();
    DeleteAll([](const CsObject::CsObj&) { return true; }); // nothing may outlive the creator of its body
    for (Common::LogicScriptBase* creator : Creators()) {
        // Release destroys the idle bodies first; TmpCleanUp then destroys the node that they were
        // parked under.
        creator->Release();
        creator->TmpCleanUp();
    }
    // The holders go after the objects, which may hang below them.
    for (const auto& holder : m_ObjParent) engine::Destroy(holder);
    m_GrassController->Release();
}

void CsScene::GetTerrainHeight(base::Vec3& pos) {
    // Without a path finder the height stays as the caller gave it.
    if (const auto* finder = Client::StageManager::Instance().GetPathFinder()) pos.y = finder->GetMapY(pos);
}

void CsScene::AddSceneTable(const std::string& typeName, ClientLogic::TablePtr table) {
    // A taken name keeps its first table: try_emplace inserts nothing when the key exists.
    if (typeName.empty())
        Debug::LogWarning("场景配置文件的类型名称是空的，检查scene配置");
    else if (!m_SceneTable.try_emplace(typeName, std::move(table)).second)
        Debug::LogWarningFormat("场景已经加载了这个这个配置，无法重复加入，类型：{0}", typeName);
}

ClientLogic::TablePtr CsScene::GetSceneTable(const std::string& typeName) const {
    // Searches with find, as operator[] would file an empty table under an unknown name.
    const auto found = m_SceneTable.find(typeName);
    return found == m_SceneTable.end() ? nullptr : found->second;
}

void CsScene::ApplySceneCameraValue(float smoothTime) {
    constexpr float Hundredth = 0.01f;
    Camera::GameCamera* camera = CamerasManager::Current();
    if (!camera || !camera->IsViewLocked() || !m_SceneConf) return;
    // The table holds hundredths, so 4500 becomes 45. Angle and distance are checked apart: a list
    // with fewer than three numbers leaves its own setting as it is and doesn't stop the other.
    if (const auto angle = m_SceneConf->GetSubIntArray("CameraType", "Angle"); angle.size() >= 3)
        camera->SetLookAngle(ActionTool::ConvertVector3(angle, Hundredth), smoothTime);
    if (const auto distance = m_SceneConf->GetSubIntArray("CameraType", "Dis"); distance.size() >= 3)
        camera->SetLookDis(ActionTool::ConvertVector3(distance, Hundredth), smoothTime);
}

void CsScene::ApplyScenePlayerCamera() {
    if (Camera::GameCamera* camera = CamerasManager::Current()) camera->SetCameraVerticalAngle();
}

void CsScene::StartWeather(int id) { m_WeatherController->StartWeather(id, 0); }
void CsScene::CrossFadeWeather(int id) { m_WeatherController->CrossFadeWeather(id, 0); }

void CsScene::GiveBack(std::unique_ptr<PrefabInstance> body, PrefabInstanceCreator& creator, float lifeTime) {
    // Id 0 marks an empty body, which goes back to the creator that makes those, whatever creator
    // the caller names. lifeTime is not passed on there, so the creator's own time holds.
    if (body && body->ID() == 0)
        m_DefaultCreator->Destroy(body);
    else
        creator.Destroy(body, lifeTime);
}

// The three object limits act on the static pool, so the latest call from any scene holds for all
// of them. The four body limits below concern this scene's creators alone.
void CsScene::SetObjCsAvatarCapacity(int pool_amount) { ObjPool().SetSingleCount<CsObject::CsAvatar>(pool_amount); }
void CsScene::SetObjCsMagicCapacity(int pool_amount) { ObjPool().SetSingleCount<CsObject::CsMagic>(pool_amount); }
void CsScene::SetObjCsStaticObjCapacity(int pool_amount) {
    ObjPool().SetSingleCount<CsObject::CsStaticObj>(pool_amount);
}
void CsScene::SetCharGOCreatorCapacity(int poolAmount) { m_CharGOCreator->SetPoolCapacity(poolAmount); }
void CsScene::SetOtherGOCreatorCapacity(int poolAmount) { m_OtherGOCreator->SetPoolCapacity(poolAmount); }
void CsScene::SetStaticGOCreatorCapacity(int poolAmount) { m_StaticGOCreator->SetPoolCapacity(poolAmount); }
void CsScene::SetDefaultCreatorCapacity(int poolAmount) { m_DefaultCreator->SetPoolCapacity(poolAmount); }

} // namespace Engine::Scene
