#pragma once

#include "common/nodes/TransformObject.h"
#include "presentation/objects/CsLogicComponent.h"
#include "presentation/objects/CsObj.h"

namespace Com::GameAction {
class ActionController;
class ActionParam;
} // namespace Com::GameAction

namespace Engine {
class RenderController;
}

namespace Engine::Scene::CsObject {

/// A scene object with a body that it can swap at any time, a player for action stages, and parts that follow both.
/// Without a body it has no place: what is set then is dropped.
class CsLogicObj : public CsObj,
                   public Common::IInterfaceObject,
                   public Common::ITransformObject,
                   public Common::IDynamicObject,
                   public Common::ICameraTarget {
public:
    CsLogicObj();
    ~CsLogicObj() override;
    base::Life Life() const override { return Tracked::Life(); }

    void Init() override;
    void Spwan() override;
    void Recycle() override;
    void Release() override;
    /// Actions and parts may delete the object; the tick ends there.
    void Tick(float delta) override;
    virtual void DrawGizmos() {}

    std::uint32_t GetUniqueID() const override { return CsObj::GetUniqueID(); }
    void LoadRow(const ClientLogic::RowPtr& row) override;
    void LoadSceneRow(const ClientLogic::RowPtr& row) override;

    // The parts.
    /// The one that it has, or a new one that is brought up to date.
    template<class T>
    T* AddComponent(bool temp) {
        if (T* present = GetInterfaceObject<T>()) return present;
        return static_cast<T*>(Adopt(std::make_unique<T>(), temp));
    }
    Com::GameAction::ActionController& ActionPlayer() const { return *m_ActionPlayer; }
    Com::GameAction::ActionParam& ActionParams() const;
    RenderController& RenderCenter() const { return *m_RenderController; }

    // The body.
    /// The new one takes the place of the old one, which goes back to its creator.
    void SetBody(std::unique_ptr<PrefabInstance> prefab);
    bool IsBodyExist() const { return m_GO != nullptr; }
    PrefabInstance* GetPrefabInstance() const { return m_GO.get(); }
    engine::Node* GetTrans() const override;
    /// Of the body's template; 0 for an empty body and for none.
    int GetModelID() const override;

    // Its place.
    using CsObj::SetPosition;
    base::Vec3 GetPosition() const override;
    void SetPosition(base::Vec3 pos) override { OnSetPos(pos); }
    base::Vec3 GetEulerAngle() const override;
    void SetEulerAngles(base::Vec3 angle) override { OnSetAngle(angle); }
    engine::Node* GetTransParent() const override { return m_ParentTrans.Get(); }
    /// Null for its home. It stays where it is in the world.
    void SetTransParent(engine::Node* parent);
    void SetOrignTransParent(engine::Node* parent) override;
    base::Vec3 GetLookTargetPosition() const override { return GetPosition(); }
    base::Vec3 GetLookTargetAngle() const override { return GetEulerAngle(); }
    float GetRadius() const override { return 1; }
    virtual float GetLossyScale() const { return 1; }

    // How it shows.
    /// Counted; for the body, its actions and all parts.
    void ActiveRender(bool active) { m_RenderSwicher.Enable(active); }
    bool IsRenderEnable() const { return m_RenderSwicher.IsEnable(); }
    /// Counted; for the body alone.
    virtual void ActiveBodyRender(bool active);
    void SetRenderLayer(int layer);
    void SetRenderSortingOrder(int order);
    /// Hides the parts whose AVATAR_COMPONENT_TYPE has its bit in the mask, and shows the others.
    void SetAvatarComponentRenderMask(int mask);
    /// A part has changed the set of renderers.
    void SetRenderUpdateDirty() { m_RenderDirty = true; }
    /// Gives a mount, a wing or a soul its layer, order, action mask and keep time.
    void ApplyChildProperty(CsLogicObj& child) const;

    /// Seconds for which its resources stay loaded after use; below 0 their owners choose.
    float ResKeepTime() const { return m_ResKeepTime; }
    void SetResKeepTime(float time);
    /// Of the requests for its body.
    int CreatPriority() const { return m_CreatPriority; }
    void SetCreatPriority(int priority) { m_CreatPriority = priority; }

protected:
    /// Gives a body back to where it came from. By default that is the scene's creator for other models, or that for
    /// empty bodies.
    virtual void DestroyGO(std::unique_ptr<PrefabInstance> instance);
    /// The new body is the present one already.
    virtual void OnChangeBody(PrefabInstance* old, PrefabInstance& newGO);
    virtual void OnSetPos(base::Vec3 pos);
    virtual void OnSetAngle(base::Vec3 angle);
    virtual void OnStartTick();
    Common::LogicScriptBase* InterfacePart(std::size_t index) override;

    bool m_FistTick = false; // it has run
    bool m_RenderDirty = false;

private:
    CsLogicComponent* Adopt(std::unique_ptr<CsLogicComponent> component, bool temp);
    template<class F>
    void EachComponent(F&& call);
    void OnRenderEnable(bool enable);
    void DropBody();

    float m_ResKeepTime = -1;
    int m_CreatPriority = 0;
    std::unique_ptr<PrefabInstance> m_GO;
    std::unique_ptr<Com::GameAction::ActionController> m_ActionPlayer;
    std::unique_ptr<RenderController> m_RenderController;
    Common::Switcher m_RenderSwicher;
    std::vector<std::unique_ptr<CsLogicComponent>> m_Components;
    base::Ref<engine::Node> m_ParentTrans, m_OrignParentTrans;
};

} // namespace Engine::Scene::CsObject
