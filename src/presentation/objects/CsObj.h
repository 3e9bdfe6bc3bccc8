#pragma once

#include "base/Enums.h"
#include "common/objects/ObjectInterfaces.h"
#include "common/pools/IPoolObject.h"
#include "logic/config/ConfigFwd.h"

namespace engine {
class Node;
}

namespace Engine::Scene {

class CsScene;

#define SCENE_OBJ_TYPES(X)                                                                                             \
    X(SCENE_OBJ_AVATAR, 0)                                                                                             \
    X(SCENE_OBJ_LOGIC_OBJ, 1)                                                                                          \
    X(SCENE_OBJ_TIME_OBJ, 2)                                                                                           \
    X(SCENE_OBJ_OBSTACLE, 3)                                                                                           \
    X(SCENE_OBJ_MAGIC, 4)                                                                                              \
    X(SCENE_OBJ_TRIGGER, 5)                                                                                            \
    X(SCENE_OBJ_STATIC, 6)                                                                                             \
    X(SCENE_OBJ_SOUND, 7)                                                                                              \
    X(SCENE_OBJ_MAX_NUM, 8)
BASE_PLAIN_ENUM(SCENE_OBJ_TYPE, int, SCENE_OBJ_TYPES)

} // namespace Engine::Scene

namespace Engine::Scene::CsObject {

/// Something that stands in a scene, which owns and pools it. Init runs once, before its first life, and builds its
/// parts; Spwan begins each further life and must leave it as Init did.
class CsObj : public base::Tracked, public Common::IPoolObject, public virtual Common::IControlledObject {
public:
    static constexpr std::uint32_t NoID = 0xFFFFFFFF;

    CsObj() = default;
    CsObj(const CsObj&) = delete;
    CsObj& operator=(const CsObj&) = delete;

    virtual void Init();
    void Spwan() override;
    void Recycle() override { LeaveScene(); }
    void Release() override { LeaveScene(); }
    bool Inited() const { return m_Inited; }
    /// False while it lies in the pool.
    bool Valid() const { return m_IsValid; }

    void InitScene(CsScene* scn);
    CsScene* GetScene() const { return m_Scene.Get(); }

    // Who it is.
    virtual SCENE_OBJ_TYPE GetObjType() const { return SCENE_OBJ_LOGIC_OBJ; }
    int GetObjTypeValue() const { return GetObjType(); }
    virtual std::uint32_t GetUniqueID() const { return m_UniqueID; }
    /// The scene finds it by the new id only after CsScene::ChangeUniqueID.
    void SetUniqueID(std::uint32_t id) { m_UniqueID = id; }
    /// Of its template.
    int GetStaticID() const { return m_StaticID; }
    void SetStaticID(int id) { m_StaticID = id; }
    /// Of the row that placed it in the scene.
    int GetSceneID() const { return m_SceneID; }
    void SetSceneID(int id) { m_SceneID = id; }
    std::uint32_t GetMasterID() const { return m_MasterID; }
    void SetMasterID(std::uint32_t id) { m_MasterID = id; }
    std::uint32_t GetTopMasterID() const { return m_TopMasterID; }
    void SetTopMasterID(std::uint32_t id) { m_TopMasterID = id; }
    /// Local objects go when the map closes.
    bool GetIsLocal() const { return m_IsLocal; }
    void SetIsLocal(bool local) { m_IsLocal = local; }
    bool IsMainPlayerObj() const { return m_IsMainPlayerObj; }
    void SetIsMainPlayerObj(bool is) { m_IsMainPlayerObj = is; }
    const std::string& GetName() const { return m_Name; }
    void SetName(std::string name) { m_Name = std::move(name); }

    // How the scene dresses it: model, rows, and last the id, with which the body is made.
    virtual int GetModelID() const { return -1; }
    virtual void SetModelID(int /*id*/) {}
    const ClientLogic::RowPtr& GetLocalTemplate() const { return m_Tempalate; }
    virtual void LoadRow(const ClientLogic::RowPtr& row) { m_Tempalate = row; }
    virtual void LoadSceneRow(const ClientLogic::RowPtr& row);
    virtual void UpdateAppearance(std::uint32_t unique_id) { m_UniqueID = unique_id; }

    virtual void Create() {}
    virtual void Tick(float /*delta*/) {}
    /// Leaves the scene; kinds with a way of dying take their time.
    virtual void Die() { DestroyMyself(); }
    void DestroyMyself();

    // Where it is.
    virtual base::Vec3 GetPosition() const { return {}; }
    virtual void SetPosition(base::Vec3 /*pos*/) {}
    /// At its present height.
    void SetPosition(float x, float z) { SetPosition({x, GetPosition().y, z}); }
    virtual base::Vec3 GetEulerAngle() const { return {}; }
    virtual void SetEulerAngles(base::Vec3 /*angle*/) {}
    /// In the space of the parent that it was given; without one in the world.
    void SetLocalPosition(base::Vec3 pos);
    void SetLocalEulerAngles(base::Vec3 angle);
    virtual engine::Node* GetTransParent() const { return nullptr; }
    /// Where its body hangs while it has no other parent.
    virtual void SetOrignTransParent(engine::Node* /*parent*/) {}
    virtual void SetStartScale(base::Vec3 /*scale*/) {}
    void SetStartScale(float scale) { SetStartScale(base::Vec3::One * scale); }

private:
    void Reset();
    void LeaveScene();

    base::Ref<CsScene> m_Scene;
    std::uint32_t m_UniqueID = NoID, m_TopMasterID = NoID, m_MasterID = NoID;
    int m_StaticID = 0, m_SceneID = 0;
    std::string m_Name;
    bool m_IsLocal = false, m_Inited = false, m_IsValid = true, m_IsMainPlayerObj = false;
    ClientLogic::RowPtr m_Tempalate;
};

class CsTimeObj final : public CsObj {
public:
    SCENE_OBJ_TYPE GetObjType() const override { return SCENE_OBJ_TIME_OBJ; }
};

} // namespace Engine::Scene::CsObject
