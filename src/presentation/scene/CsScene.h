#pragma once

#include "presentation/avatar/CsAvatar.h"
#include "presentation/scene/SceneCuller.h"
#include "render/effects/GrassController.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace Engine::Scene {

/// Stand-in: the objects of one map and what its row says about it.
class CsScene : public base::Tracked {
public:
    CsScene() = default;
    virtual ~CsScene();
    CsScene(const CsScene&) = delete;
    CsScene& operator=(const CsScene&) = delete;

    /// Reads the row of the map. Then Init, a beat in each frame, and Close.
    virtual void PreInit(int map_id);
    virtual void Init();
    virtual void HeartBeat(std::uint32_t tick);
    virtual void Close();
    virtual void CleanUp() {}
    /// Puts a point on the ground, where the map knows it.
    virtual void GetTerrainHeight(base::Vec3& /*pos*/) {}

    int GetMapID() const { return m_MapID; }
    bool IsServerMap() const { return m_IsServerMap; }
    int GetSceneType() const { return m_SceneType; }
    bool IsForbidAutoCombat() const { return m_ForbidAutoCombat; }
    int GetSceneAvatarComponentMask() const { return m_AvatarComponentMask; }
    const ClientLogic::RowPtr& GetSceneConf() const { return m_SceneConf; }
    int GetClientViewRadius() const {
        return m_CustomClientViewRadius != -1 ? m_CustomClientViewRadius : m_ClientViewRadius;
    }
    /// -1 for that of the map.
    void SetCustomClientViewRadius(int view_radius) { m_CustomClientViewRadius = view_radius; }
    SceneCuller* GetCuller() const { return m_Culler.get(); }
    GrassController& GetGrassController() { return m_GrassController; }

    // The tables that belong to the map: "Obstacle", "Path".
    /// Refuses, with a warning, a name that is empty or taken.
    void AddSceneTable(const std::string& typeName, ClientLogic::TablePtr table);
    /// Null when there is none.
    ClientLogic::TablePtr GetSceneTable(const std::string& typeName) const;
    void RemoveSceneTable(const std::string& typeName) { m_SceneTable.erase(typeName); }

    // Objects.
    CsObject::CsAvatar* CreateAvatar(std::uint32_t unique_id, int model_id, engine::Node* parent = nullptr,
                                     int actionMask = 0, int priority = 0);
    /// One that only this client knows.
    CsObject::CsAvatar* CreateLocalAvatar(int model_id);
    CsObject::CsObj* CreatLocalMagic(int id);
    CsObject::CsObj* CrearTrigger(const ClientLogic::RowPtr& trigger_scene_row);
    CsObject::CsObj* CreatObstacle(const ClientLogic::RowPtr& obstacle_scene_row);
    CsObject::CsObj* CreatObstacle(int scene_id);

    CsObject::CsObj* FindSceneObj(std::uint32_t id) const;
    /// Another object of the new id makes room.
    void ChangeUniqueID(CsObject::CsObj& object, std::uint32_t id);
    CsObject::CsObj* FindSceneObjBySceneID(int sceneID, SCENE_OBJ_TYPE obj_type) const;
    void DeleteSceneObj(CsObject::CsObj* scn_obj);
    void DeleteSceneObj(int scene_id, SCENE_OBJ_TYPE obj_type, bool fade);
    void DeleteSceneObjByUniqueID(std::uint32_t uniqueID, bool fade);
    void SetMagicObjectRenderOrder(std::uint32_t unique_id, int order);

    void ApplySceneCameraValue(float smoothTime);
    void StartWeather(int id) { m_Weather = id; }

    // How many objects of a kind wait to be used again.
    void SetObjCsAvatarCapacity(int) {}
    void SetObjCsMagicCapacity(int) {}
    void SetObjCsStaticObjCapacity(int) {}
    void SetCharGOCreatorCapacity(int) {}
    void SetOtherGOCreatorCapacity(int) {}
    void SetStaticGOCreatorCapacity(int) {}
    void SetDefaultCreatorCapacity(int) {}

private:
    template<class T>
    T* Register(std::unique_ptr<T> object);
    CsObject::CsObj* CreatSceneLogicObj(const char* templates, const ClientLogic::RowPtr& scene_row,
                                        SCENE_OBJ_TYPE obj_type);

    int m_MapID = -1;
    bool m_IsServerMap = true;
    int m_SceneType = 0;
    int m_ClientViewRadius = 4, m_CustomClientViewRadius = -1;
    bool m_ForbidAutoCombat = false;
    int m_AvatarComponentMask = 0;
    int m_Weather = 0;
    ClientLogic::RowPtr m_SceneConf;
    std::unique_ptr<SceneCuller> m_Culler;
    GrassController m_GrassController;
    std::unordered_map<std::string, ClientLogic::TablePtr> m_SceneTable;
    std::unordered_map<std::uint32_t, std::unique_ptr<CsObject::CsObj>> m_AllObjList;
};

} // namespace Engine::Scene
