#pragma once

#include "common/objects/LogicScriptBase.h"
#include "common/objects/Switcher.h"
#include "common/pools/IPoolObject.h"
#include "logic/config/ConfigFwd.h"

namespace Engine::Scene::CsObject {
class CsLogicObj;
}

namespace Engine {

class PrefabInstance;

/// The parts that a render mask can hide, each by the bit of its number.
enum AVATAR_COMPONENT_TYPE {
    COMPONENT_TYPE_NONE = 0,
    COMPONENT_TYPE_WING = 1,
    COMPONENT_TYPE_SOUL = 2,
    COMPONENT_TYPE_BAG = 3
};

/// A part of a logic object that follows its body, rows, rendering and tick. It shows while its counted switch is on
/// and no mask hides it. Its life ends with each life of its owner.
class CsLogicComponent : public base::Tracked, public Common::LogicScriptBase, public Common::IPoolObject {
public:
    using CsLogicObj = Scene::CsObject::CsLogicObj;

    CsLogicComponent() = default;
    CsLogicComponent(const CsLogicComponent&) = delete;
    CsLogicComponent& operator=(const CsLogicComponent&) = delete;

    virtual void InitController(CsLogicObj* avatar) { m_BaseController = avatar; }
    CsLogicObj& BaseController() const { return base::Deref(m_BaseController); }
    /// A temporary part goes when its owner is recycled; the others wait for its next life.
    bool IsTemp() const { return m_IsTempComponent; }
    void SetTemp(bool temp) { m_IsTempComponent = temp; }

    void Init() override { OnLifeStart(); }
    void Spwan() override;
    void Tick(float /*delta*/) override {}
    void Recycle() override;
    void Release() override;
    /// Drops what belongs to this life of the owner.
    virtual void Clear() {}

    /// Counted.
    void ActiveRender(bool active) { m_RenderSwicher.Enable(active); }
    void SetComponentRender(bool canRender);
    bool IsRenderSwitchEnable() const { return m_RenderSwicher.IsEnable(); }
    bool IsRenderComponent() const { return m_ComponentRender; }
    bool IsRenderEnable() const { return IsRenderComponent() && IsRenderSwitchEnable(); }
    virtual AVATAR_COMPONENT_TYPE GetAvatarComponentType() const { return COMPONENT_TYPE_NONE; }

    // What the owner tells all its parts.
    virtual void OnStartTick() {}
    virtual void OnCatachBody(PrefabInstance& /*body*/) {}
    virtual void OnLoseBody(PrefabInstance& /*body*/) {}
    virtual void OnSetLoacalRow(const ClientLogic::RowPtr& /*row*/) {}
    virtual void OnSetSceneRow(const ClientLogic::RowPtr& /*row*/) {}
    virtual void SetRenderLayer(int /*layer*/) {}
    virtual void SetRenderSortingOrder(int /*order*/) {}
    virtual void SetResKeepTime(float /*time*/) {}

protected:
    /// At Init and at each Spwan: the place to listen to the owner, who drops all listeners when it is recycled.
    virtual void OnLifeStart() {}
    virtual void OnRenderEnable(bool /*enable*/) {}

private:
    void OnRenderSwitch(bool enable);

    CsLogicObj* m_BaseController = nullptr;
    bool m_IsTempComponent = false;
    bool m_ComponentRender = true;
    Common::Switcher m_RenderSwicher{{this, &CsLogicComponent::OnRenderSwitch}};
};

} // namespace Engine
