#pragma once

#include "presentation/objects/BodyLoader.h"
#include "presentation/objects/CsObj.h"
#include "presentation/objects/PrefabInstance.h"
#include "render/effects/ShaderData.h"

class SoundPlayer;

namespace Engine::Scene::CsObject {

/// A scene object that is nothing but a body, which it has from UpdateAppearance on.
class CsSimpleObj : public CsObj {
public:
    void Spwan() override;
    void Recycle() override;
    void Release() override;
    virtual void DrawGizmos() {}

    void SetModelID(int id) override { m_ModelID = id; }
    void UpdateAppearance(std::uint32_t unique_id) override;
    void UpdateAppearance() { UpdateAppearance(GetUniqueID()); }
    void SetBody(std::unique_ptr<PrefabInstance> prefab);
    PrefabInstance* GetPrefabInstance() const { return m_GO.get(); }

    using CsObj::SetPosition;
    using CsObj::SetStartScale;
    base::Vec3 GetPosition() const override { return Body().Position(); }
    void SetPosition(base::Vec3 pos) override { Body().SetPosition(pos); }
    base::Vec3 GetEulerAngle() const override { return Body().EulerAngles(); }
    void SetEulerAngles(base::Vec3 angle) override { Body().SetEulerAngles(angle); }
    void SetStartScale(base::Vec3 scale) override;
    engine::Node* GetTransParent() const override { return m_ParentTrans.Get(); }
    /// Null for its home.
    void SetTransParent(engine::Node* parent);
    void SetOrignTransParent(engine::Node* parent) override;

protected:
    /// For each body that it gets.
    virtual void ApplyBody(PrefabInstance& ins);
    /// At the end of each life.
    virtual void Clear();

    base::Vec3 m_StartScale = base::Vec3::One;

private:
    engine::Node& Body() const { return base::Deref(base::Deref(m_GO, "body").Trans(), "body"); }
    void DestroyGO(std::unique_ptr<PrefabInstance> instance);

    int m_ModelID = 0;
    BodyLoader m_Loader{{this, &CsSimpleObj::SetBody}};
    base::Ref<engine::Node> m_OrignParentTrans, m_ParentTrans;
    std::unique_ptr<PrefabInstance> m_GO;
};

/// Scenery, with the light maps that its row has for its renderers.
class CsStaticObj final : public CsSimpleObj {
public:
    SCENE_OBJ_TYPE GetObjType() const override { return SCENE_OBJ_STATIC; }
    void LoadSceneRow(const ClientLogic::RowPtr& sceneRow) override;

private:
    void ApplyBody(PrefabInstance& ins) override;
    void Clear() override;

    PrefabInstance::LightMaps m_LightMapData;
};

/// A sound that loops at a place of the map.
class CsSceneSound final : public CsSimpleObj {
public:
    SCENE_OBJ_TYPE GetObjType() const override { return SCENE_OBJ_SOUND; }
    void LoadRow(const ClientLogic::RowPtr& row) override;
    void UpdateAppearance(std::uint32_t unique_id) override;
    using CsSimpleObj::SetPosition;
    void SetPosition(base::Vec3 pos) override;
    using CsSimpleObj::SetStartScale;
    /// The sound is heard as many times as far.
    void SetStartScale(base::Vec3 scale) override;

private:
    void Clear() override;

    int m_SoundID = -1;
    base::Ref<SoundPlayer> player_;
    float minDistance_ = 0, maxDistance_ = 0; // at a scale of 1
};

} // namespace Engine::Scene::CsObject
