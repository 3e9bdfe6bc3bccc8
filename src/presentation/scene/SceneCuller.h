#pragma once

#include "engine/core/Bounds.h"
#include "engine/core/Component.h"
#include "presentation/objects/CsObj.h"

#include <deque>

namespace Engine::Camera {
class GameCamera;
}

namespace Engine::Scene {

/// All but NO_CULL are culled alike.
enum class CULL_TYPE { VIEW = 0, NO_CULL = 1, DIS = 2, MIX = 3 };
enum class CULL_STATE { IDLE = 0, WAIT_CREAT = 1, CREATED = 2, WAIT_DELETE = 3 };

/// Something that is there only while the camera is near. Its box doesn't move.
class ICullObject {
public:
    virtual ~ICullObject() = default;
    virtual base::Life Life() const = 0;
    virtual float GetRadius() const = 0;
    virtual base::Vec3 GetPosition() const = 0;
    virtual engine::Bounds GetBounds() const = 0;
    virtual CULL_TYPE GetCullType() const = 0;
    virtual void Enter() = 0;
    virtual void Exit() = 0;

    CULL_STATE GetCullState() const { return m_State; }
    void SetCullState(CULL_STATE state) { m_State = state; }
    bool IsInRange() const { return m_InRange; }
    void SetInRange(bool inRange) { m_InRange = inRange; }

private:
    CULL_STATE m_State = CULL_STATE::IDLE;
    bool m_InRange = false;
};

/// The three columns of a scene row whose names are this one and "X", "Y", "Z".
base::Vec3 ReadVector(const ClientLogic::RowPtr& row, const std::string& name);

/// Stands for a row of the scene's tables "Static" and "Sound", and makes its object when it is needed.
class SceneCullObject final : public base::Tracked, public ICullObject {
public:
    SceneCullObject(CsScene& scene, SCENE_OBJ_TYPE type, const ClientLogic::RowPtr& row);
    base::Life Life() const override { return Tracked::Life(); }

    SCENE_OBJ_TYPE ObjType() const { return m_ObjType; }
    const ClientLogic::RowPtr& SceneRow() const { return m_SceneRow; }
    base::Vec3 Pos() const { return ReadVector(m_SceneRow, "Pos"); }
    base::Vec3 Angle() const { return ReadVector(m_SceneRow, "Angle"); }
    base::Vec3 Scale() const { return ReadVector(m_SceneRow, "Scale"); }
    std::uint32_t SceneObjectID() const { return object_ ? object_->GetUniqueID() : CsObject::CsObj::NoID; }
    /// Its object could not be made, and is not tried again.
    bool Invalid() const { return m_Invalid; }

    float GetRadius() const override { return m_Bound.extents.Length(); }
    base::Vec3 GetPosition() const override { return m_Bound.center; }
    engine::Bounds GetBounds() const override { return m_Bound; }
    CULL_TYPE GetCullType() const override { return CULL_TYPE::DIS; }
    void Enter() override;
    void Exit() override;

private:
    CsScene& m_Scene;
    SCENE_OBJ_TYPE m_ObjType;
    ClientLogic::RowPtr m_SceneRow;
    engine::Bounds m_Bound;
    base::Ref<CsObject::CsObj> object_;
    bool m_Invalid = false;
};

/// Geometry of the map itself, which hides on a layer that no camera draws. Without a box it always shows.
class StaticObj final : public engine::Component, public ICullObject {
public:
    static constexpr int HiddenLayer = 31;

    float m_Radius = 0;
    CULL_TYPE m_CullType = CULL_TYPE::DIS;
    base::Vec3 m_Center, m_BoundMin, m_BoundMax;

    base::Life Life() const override { return Tracked::Life(); }
    float GetRadius() const override { return m_Radius; }
    base::Vec3 GetPosition() const override { return m_Center; }
    engine::Bounds GetBounds() const override { return engine::Bounds::Between(m_BoundMin, m_BoundMax); }
    CULL_TYPE GetCullType() const override { return m_CullType; }
    void Enter() override;
    void Exit() override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("m_Radius", m_Radius);
        v("m_CullType", m_CullType);
        v("m_Center", m_Center);
        v("m_BoundMin", m_BoundMin);
        v("m_BoundMax", m_BoundMax);
    }

private:
    void OnAdded() override;
    void OnFirstFrame() override;

    int m_layer = 0; // while it is hidden
};

/// Brings a map's decoration in and out as a cube around the camera reaches and leaves it: the largest first, and few
/// at a time. What turns back before its turn has come is left as it is.
class SceneCuller final : public Common::LogicScriptBase {
public:
    explicit SceneCuller(CsScene& scene) : m_Scene(scene) {}

    /// 0 to 1: an edge of 50 to 100 units, for all cullers.
    static void SetCullQuality(float quality);
    static float Range() { return m_CullRange; }
    void SetCullCamera(Camera::GameCamera* camera);

    // Objects count from Start on.
    void AddCullObj(ICullObject& cullObj) { m_AllSubstitute.emplace_back(&cullObj); }
    /// The static objects and sounds of the scene's tables.
    void AddSceneTableObj();
    void Start();

    void Init() override {}
    void Tick(float delta) override;
    /// Forgets all objects, as they are.
    void Release() override;
    /// Forgets the objects of the scene's tables, but not the map's own geometry.
    void ForgetRows();
    /// Queues what the cube around that point has reached or left since the last time.
    void UpdateCull(base::Vec3 center);

private:
    static constexpr float RANGE_MIN = 50, RANGE_MAX = 100;
    static constexpr float CREAT_FREQUENCY = 0.05f, CULL_FREQUENCY = 0.1f; // seconds

    /// With a copy of all that the test reads, which runs over thousands.
    struct Culled {
        engine::Bounds bounds;
        bool inRange;
        base::Ref<ICullObject> object;
    };

    void AddSubstitute(const std::string& tableName, SCENE_OBJ_TYPE objType);
    void OnRangeChange(ICullObject& object, bool inRange);

    static inline float m_CullRange = RANGE_MAX;

    CsScene& m_Scene;
    std::deque<SceneCullObject> rows_;
    std::vector<base::Ref<ICullObject>> m_AllSubstitute, m_WaitCreatList, m_WaitDeleteList;
    std::vector<Culled> m_Substitute;
    base::Ref<Camera::GameCamera> m_CullCamera;
    float m_CreatTimeCount = 0, m_CullTimeCount = 0;
    bool isStarted_ = false;
};

} // namespace Engine::Scene
