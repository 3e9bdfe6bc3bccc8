#include "presentation/scene/CsScene.h"

#include "common/framework/Man.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "logic/support/EventBox.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"

#include <algorithm>

using ClientLogic::Debug;
using ClientLogic::ObjMgr;
using ClientLogic::RowPtr;

namespace Engine::Scene {

using CsObject::CsAvatar;
using CsObject::CsObj;

CsScene::~CsScene() {
    for (auto& [id, object] : m_AllObjList) base::Retire(object.release());
}

void SceneCuller::SetCullQuality(float quality) { range_ = 50 + 50 * std::clamp(quality, 0.0f, 1.0f); }

void CsScene::PreInit(int map_id) {
    m_MapID = map_id;
    m_IsServerMap = false;
    m_ForbidAutoCombat = false;
    m_ClientViewRadius = 4;
    const auto table = ClientLogic::LogicClientConfig::Instance()->GetTable("Scene");
    m_SceneConf = table ? table->GetRow(map_id) : nullptr;
    if (!m_SceneConf) return;
    m_ClientViewRadius = m_SceneConf->GetSubDBC_Int("ExtConfig", "C_CLIENT_VIEW_ZONE_RADIUS", 4);
    if (m_ClientViewRadius == -1) m_ClientViewRadius = m_SceneConf->GetSubDBC_Int("ExtConfig", "C_VIEW_ZONE_RADIUS", 4);
    m_IsServerMap = m_SceneConf->GetBool("IsServerMap", false);
    m_SceneType = m_SceneConf->GetInt("Type", 0);
    m_ForbidAutoCombat = m_SceneConf->GetSubDBC_BOOL("ClientExtConfig", "禁用自动战斗", false);
    m_AvatarComponentMask = m_SceneConf->GetSubDBC_Int("ClientExtConfig", "[角色挂件屏蔽]", 0);
}

void CsScene::Init() { m_Culler = std::make_unique<SceneCuller>(); }

void CsScene::HeartBeat(std::uint32_t /*tick*/) {}

void CsScene::Close() {
    if (m_Culler) m_Culler->Release();
    m_AvatarComponentMask = 0;
    std::vector<std::uint32_t> local;
    for (const auto& [id, object] : m_AllObjList)
        if (ObjMgr::IsClientObjID(id)) local.push_back(id);
    for (const std::uint32_t id : local) DeleteSceneObjByUniqueID(id, false);
    m_MapID = -1;
    m_IsServerMap = false;
    m_SceneTable.clear();
}

void CsScene::AddSceneTable(const std::string& typeName, ClientLogic::TablePtr table) {
    if (typeName.empty() || !m_SceneTable.try_emplace(typeName, std::move(table)).second)
        Debug::LogWarning("The scene has a table ", typeName, " already");
}

ClientLogic::TablePtr CsScene::GetSceneTable(const std::string& typeName) const {
    const auto found = m_SceneTable.find(typeName);
    return found == m_SceneTable.end() ? nullptr : found->second;
}

template<class T>
T* CsScene::Register(std::unique_ptr<T> object) {
    T* added = object.get();
    std::unique_ptr<CsObj>& place = m_AllObjList[added->GetUniqueID()];
    base::Retire(place.release());
    place = std::move(object);
    return added;
}

CsAvatar* CsScene::CreateAvatar(std::uint32_t unique_id, int model_id, engine::Node* parent, int /*actionMask*/,
                                int /*priority*/) {
    CsAvatar* avatar = Register(std::make_unique<CsAvatar>(unique_id, model_id));
    if (parent) avatar->SetTransParent(parent);
    return avatar;
}

CsAvatar* CsScene::CreateLocalAvatar(int model_id) { return CreateAvatar(ObjMgr::GetInstance().NewObjID(), model_id); }

CsObj* CsScene::CreatSceneLogicObj(const char* templates, const RowPtr& scene_row, SCENE_OBJ_TYPE obj_type) {
    const auto table = ClientLogic::LogicClientConfig::Instance()->GetTable(templates);
    const RowPtr row = table && scene_row ? table->GetRow(scene_row->GetInt("TemplateID", -1)) : nullptr;
    if (!row) return nullptr;
    CsObj* object = Register(std::make_unique<CsObj>(obj_type, ObjMgr::GetInstance().NewObjID(), templates));
    object->LoadRow(row);
    object->LoadSceneRow(scene_row);
    const auto vector = [&](const char* x, const char* y, const char* z) {
        return base::Vec3(scene_row->GetFloat(x, 0), scene_row->GetFloat(y, 0), scene_row->GetFloat(z, 0));
    };
    object->SetPosition(vector("PosX", "PosY", "PosZ"));
    object->SetEulerAngles(vector("AngleX", "AngleY", "AngleZ"));
    return object;
}

CsObj* CsScene::CrearTrigger(const RowPtr& trigger_scene_row) {
    return CreatSceneLogicObj("AreaTrigger", trigger_scene_row, SCENE_OBJ_TRIGGER);
}

CsObj* CsScene::CreatObstacle(const RowPtr& obstacle_scene_row) {
    return CreatSceneLogicObj("WallObj", obstacle_scene_row, SCENE_OBJ_OBSTACLE);
}

CsObj* CsScene::CreatObstacle(int scene_id) {
    const auto table = GetSceneTable("Obstacle");
    return table ? CreatObstacle(table->GetRow(scene_id)) : nullptr;
}

CsObj* CsScene::CreatLocalMagic(int id) {
    const auto table = ClientLogic::LogicClientConfig::Instance()->GetTable("MagicObj");
    const RowPtr row = table ? table->GetRow(id) : nullptr;
    if (!row) return nullptr;
    CsObj* object = Register(std::make_unique<CsObj>(SCENE_OBJ_MAGIC, ObjMgr::GetInstance().NewObjID(), "magic"));
    object->LoadRow(row);
    return object;
}

CsObj* CsScene::FindSceneObj(std::uint32_t id) const {
    const auto found = m_AllObjList.find(id);
    return found == m_AllObjList.end() ? nullptr : found->second.get();
}

CsObj* CsScene::FindSceneObjBySceneID(int sceneID, SCENE_OBJ_TYPE obj_type) const {
    for (const auto& [id, object] : m_AllObjList)
        if (object->GetObjType() == obj_type && object->GetSceneRow() && object->GetSceneRow()->Key() == sceneID)
            return object.get();
    return nullptr;
}

void CsScene::ChangeUniqueID(CsObj& object, std::uint32_t id) {
    const auto entry = m_AllObjList.find(object.GetUniqueID());
    if (entry == m_AllObjList.end() || entry->second.get() != &object || id == object.GetUniqueID()) return;
    std::unique_ptr<CsObj> owned = std::move(entry->second);
    m_AllObjList.erase(entry);
    owned->SetUniqueID(id);
    Register(std::move(owned));
}

void CsScene::DeleteSceneObj(CsObj* scn_obj) {
    if (scn_obj && FindSceneObj(scn_obj->GetUniqueID()) == scn_obj) {
        const auto found = m_AllObjList.find(scn_obj->GetUniqueID());
        base::Retire(found->second.release());
        m_AllObjList.erase(found);
    }
}

void CsScene::DeleteSceneObj(int scene_id, SCENE_OBJ_TYPE obj_type, bool /*fade*/) {
    DeleteSceneObj(FindSceneObjBySceneID(scene_id, obj_type));
}

void CsScene::DeleteSceneObjByUniqueID(std::uint32_t uniqueID, bool /*fade*/) {
    DeleteSceneObj(FindSceneObj(uniqueID));
}

void CsScene::SetMagicObjectRenderOrder(std::uint32_t unique_id, int order) {
    if (CsObj* object = FindSceneObj(unique_id); object && object->GetObjType() == SCENE_OBJ_MAGIC)
        object->SetRenderSortingOrder(order);
}

void CsScene::ApplySceneCameraValue(float /*smoothTime*/) {
    const CamerasManager* cameras = Man::Cameras();
    Camera::GameCamera* camera = cameras ? cameras->Cam() : nullptr;
    if (!camera || !camera->IsFollowState() || !m_SceneConf) return;
    const auto read = [&](const char* key, void (Camera::GameCamera::*set)(base::Vec3)) {
        const auto hundredths = m_SceneConf->GetSubIntArray("CameraType", key);
        if (hundredths.size() < 3) return;
        const auto value = [&](std::size_t i) { return static_cast<float>(hundredths[i]) * 0.01f; };
        (camera->*set)({value(0), value(1), value(2)});
    };
    read("Angle", &Camera::GameCamera::SetRigAngle);
    read("Dis", &Camera::GameCamera::SetDistance);
}

} // namespace Engine::Scene
