#pragma once

#include "base/OrderedMap.h"
#include "common/pools/AbstractPool.h"
#include "logic/config/ConfigTable.h"
#include "presentation/objects/CsObj.h"

#include <array>
#include <functional>

namespace Engine {

class DefaultGoCreator;
class GrassController;
class PrefabInstance;
class PrefabInstanceCreator;
class WeatherController;
class CsLocalAvatar;

} // namespace Engine

namespace Engine::Scene {

class SceneCuller;
class SceneCullObject;
namespace CsObject {
class CsAvatar;
class CsMagic;
class CsObstacle;
class CsSceneSound;
class CsStaticObj;
class CsTrigger;
} // namespace CsObject

/// The objects of one map and what its row says about it. It owns the objects, which come from a pool of all scenes,
/// and lends them their bodies. Keep an object by its id or a Ref.
class CsScene : public base::Tracked {
public:
    using ObjList = base::OrderedMap<std::uint32_t, CsObject::CsObj*>;

    CsScene();
    virtual ~CsScene();
    CsScene(const CsScene&) = delete;
    CsScene& operator=(const CsScene&) = delete;

    /// Reads the row of the map. Then Init, a beat in each frame, and Close; then the next map, or CleanUp.
    virtual void PreInit(int map_id);
    virtual void Init();
    virtual void HeartBeat(std::uint32_t tick);
    /// Deletes the local objects. The avatars of characters stay until these delete them.
    virtual void Close();
    virtual void CleanUp();
    /// Puts a point on the ground, where the map knows it.
    virtual void GetTerrainHeight(base::Vec3& pos);
    /// Drops the idle objects of all scenes.
    static void ClearPool();

    // The map.
    int GetMapID() const { return m_MapID; }
    void SetMapID(int id) { m_MapID = id; }
    bool IsServerMap() const { return m_IsServerMap; }
    void SetIsServerMap(bool is) { m_IsServerMap = is; }
    int GetSceneType() const { return m_SceneType; }
    bool IsForbidAutoCombat() const { return m_ForbidAutoCombat; }
    int GetSceneAvatarComponentMask() const { return m_AvatarComponentMask; }
    const ClientLogic::RowPtr& GetSceneConf() const { return m_SceneConf; }
    int GetClientViewRadius() const {
        return m_CustomClientViewRadius != -1 ? m_CustomClientViewRadius : m_ClientViewRadius;
    }
    /// -1 for that of the map.
    void SetCustomClientViewRadius(int view_radius) { m_CustomClientViewRadius = view_radius; }
    /// Null before the first Init.
    SceneCuller* GetCuller() const { return m_Culler.get(); }
    GrassController& GetGrassController() const { return *m_GrassController; }
    void ApplySceneCameraValue(float smoothTime);
    void ApplyScenePlayerCamera();
    void StartWeather(int id);
    void CrossFadeWeather(int id);

    // The tables that belong to the map: "Obstacle", "Static", "Sound".
    /// Refuses, with a warning, a name that is empty or taken.
    void AddSceneTable(const std::string& typeName, ClientLogic::TablePtr table);
    /// Null when there is none.
    ClientLogic::TablePtr GetSceneTable(const std::string& typeName) const;
    void RemoveSceneTable(const std::string& typeName) { m_SceneTable.erase(typeName); }

    // Objects. Those that need a row of a table are null without it.
    CsObject::CsAvatar* CreateAvatar(std::uint32_t unique_id, int model_id, engine::Node* parent = nullptr,
                                     int actionMask = 0, int priority = 0);
    /// One that only this client knows, and that ticks by itself.
    CsLocalAvatar* CreateLocalAvatar(int model_id);
    CsObject::CsMagic* CreatLocalMagic(int id);
    CsObject::CsTrigger* CrearTrigger(const ClientLogic::RowPtr& trigger_scene_row);
    CsObject::CsObstacle* CreatObstacle(const ClientLogic::RowPtr& obstacle_scene_row);
    CsObject::CsObstacle* CreatObstacle(int scene_id);
    CsObject::CsStaticObj* CreatStatic(const ClientLogic::RowPtr& static_scene_row);
    CsObject::CsSceneSound* CreatSound(const ClientLogic::RowPtr& static_scene_row);
    CsObject::CsObj* CreatLocalSceneObj(const SceneCullObject& substitute);
    template<class T>
    T* CreatLocalLogicObject(int prefabID) {
        return CreatSceneLogicObj<T>(nullptr, nullptr, prefabID);
    }

    CsObject::CsObj* FindSceneObj(std::uint32_t id) const;
    CsObject::CsObj* FindSceneObjBySceneID(int sceneID, SCENE_OBJ_TYPE obj_type) const;
    /// Null for a type that there isn't.
    const ObjList* GetObjList(SCENE_OBJ_TYPE obj_type) const;
    /// Files the object under another id.
    void ChangeUniqueID(CsObject::CsObj& object, std::uint32_t id);
    void SetMagicObjectRenderOrder(std::uint32_t unique_id, int order);

    /// Nothing happens for null, and for an object that was deleted before.
    void DeleteSceneObj(CsObject::CsObj* scn_obj);
    /// With `fade` the object dies in its own way and deletes itself after that.
    void DeleteSceneObj(int scene_id, SCENE_OBJ_TYPE obj_type, bool fade);
    void DeleteSceneObjByUniqueID(std::uint32_t uniqueID, bool fade);

    // Bodies.
    PrefabInstanceCreator& CharGOCreator() const { return *m_CharGOCreator; }
    PrefabInstanceCreator& OtherGOCreator() const { return *m_OtherGOCreator; }
    PrefabInstanceCreator& StaticGOCreator() const { return *m_StaticGOCreator; }
    DefaultGoCreator& DefaultGOCreator() const { return *m_DefaultCreator; }
    /// To the creator, or to that of the empty bodies when it is one.
    void GiveBack(std::unique_ptr<PrefabInstance> body, PrefabInstanceCreator& creator, float lifeTime = -1);

    // How many objects and bodies of a kind may wait to be used again.
    void SetObjCsAvatarCapacity(int pool_amount);
    void SetObjCsMagicCapacity(int pool_amount);
    void SetObjCsStaticObjCapacity(int pool_amount);
    void SetCharGOCreatorCapacity(int poolAmount);
    void SetOtherGOCreatorCapacity(int poolAmount);
    void SetStaticGOCreatorCapacity(int poolAmount);
    void SetDefaultCreatorCapacity(int poolAmount);

private:
    /// An id that is announced twice leads to the later object; the earlier one lives on until it is deleted.
    struct Owned {
        std::unique_ptr<CsObject::CsObj> object;
        std::uint32_t filedAs = CsObject::CsObj::NoID;
    };

    static Common::AbstractPool& ObjPool();
    template<class T>
    T* CrearLogicObj() {
        return static_cast<T*>(Adopt(ObjPool().Create<T>()));
    }
    template<class T>
    T* CreatSceneLogicObj(const ClientLogic::RowPtr& local_row, const ClientLogic::RowPtr& scene_row, int model_id) {
        T* object = CrearLogicObj<T>();
        SetUpLocal(*object, local_row, scene_row, model_id);
        return object;
    }
    CsObject::CsObj* Adopt(std::unique_ptr<CsObject::CsObj> object);
    /// Gives a local object its id, its rows and its body.
    void SetUpLocal(CsObject::CsObj& object, const ClientLogic::RowPtr& local_row, const ClientLogic::RowPtr& scene_row,
                    int model_id);
    void RegisterObj(std::uint32_t unique_id, CsObject::CsObj& obj);
    void File(Owned& owned, std::uint32_t id);
    void Unfile(const Owned& owned);
    void Dismiss(CsObject::CsObj* object, bool fade);
    /// What the scene's tables bring anew, and what others have cast who are gone. Panels still show the rest.
    bool EndsWithLine(const CsObject::CsObj& object) const;
    void DeleteAll(const std::function<bool(const CsObject::CsObj& object)>& leaves);
    void TickDyingObstacles(float delta);
    std::array<Common::LogicScriptBase*, 4> Creators() const;

    int m_MapID = -1;
    bool m_IsServerMap = true;
    int m_SceneType = 0;
    int m_ClientViewRadius = 4, m_CustomClientViewRadius = -1;
    bool m_ForbidAutoCombat = false;
    int m_AvatarComponentMask = 0;
    ClientLogic::RowPtr m_SceneConf;
    std::unordered_map<std::string, ClientLogic::TablePtr> m_SceneTable;

    base::OrderedMap<const CsObject::CsObj*, Owned> owned_;
    std::array<ObjList, SCENE_OBJ_MAX_NUM> m_ObjTypeList;
    std::unordered_map<std::uint32_t, CsObject::CsObj*> m_AllObjList;
    std::array<base::Ref<engine::Node>, SCENE_OBJ_MAX_NUM> m_ObjParent; // only while resources come without packs

    std::unique_ptr<PrefabInstanceCreator> m_CharGOCreator, m_OtherGOCreator, m_StaticGOCreator;
    std::unique_ptr<DefaultGoCreator> m_DefaultCreator;
    std::unique_ptr<SceneCuller> m_Culler;
    std::unique_ptr<GrassController> m_GrassController;
    std::unique_ptr<WeatherController> m_WeatherController;
};

} // namespace Engine::Scene
