#pragma once

#include "common/objects/Switcher.h"
#include "common/pools/IPoolObject.h"

class Role;
struct MapInfo;
struct RoleLocalData;
namespace ClientLogic {
class ClientObj;
}

/// One concern of a role. It lasts as long as the role's object, through the pool, but its life ends with each life of
/// the role: what is bound with ThisLife, and every Ref, is gone after a release.
///
/// A new role is handed out without OnSpwan, so members begin as that hook leaves them.
class RoleElement : public base::Tracked, public Common::IPoolObject {
public:
    RoleElement() = default;
    RoleElement(const RoleElement&) = delete;
    RoleElement& operator=(const RoleElement&) = delete;

    Role& GetRole() const { return *_Role; }

    // For the role.
    void Initialize(Role& role);
    void Build() { flags = {}; }
    void Create() { flags.create = OnCreate(); }
    void Update() {
        if (flags.update) OnUpdate();
    }
    void FixedUpdate() {
        if (flags.fixedUpdate) OnFixedUpdate();
    }
    void LateUpdate() {
        if (flags.lateUpdate) OnLateUpdate();
    }
    void Spwan() override;
    void Recycle() override { Release(); }
    void Release() override;
    /// The hook runs with the old flag still in place.
    void SetRender(bool bIsRender);
    void SetRenderLayer(int layer);
    void Resurrection() { OnResurrection(); }
    void UpdateBody(const RoleLocalData& localData) { OnUpdateBody(localData); }
    void UpdateRender(const ClientLogic::ClientObj& clientObj) { OnUpdateRender(clientObj); }
    void Reset() { OnReset(); }
    void SetLODLevel(int lodLevel, int min, int max);

    void SetUpdate(bool on) { flags.update = on; }
    void SetFixedUpdate(bool on) { flags.fixedUpdate = on; }
    void SetLateUpdate(bool on) { flags.lateUpdate = on; }
    /// Every false needs one true.
    void ActiveRender(bool active) { renderSwitcher.Enable(active); }
    /// Keeps the element shown, whoever hides it, until the call with false.
    void ForceRender(bool on) { renderSwitcher.Force(on); }
    bool RenderEnable() const { return renderSwitcher.IsEnable(); }
    int CurrentRenderLayer() const { return currentRenderLayer; }

    bool IsInitialize() const { return flags.initialize; }
    bool IsCreate() const { return flags.create; }
    bool IsUpdate() const { return flags.update; }
    bool IsFixedUpdate() const { return flags.fixedUpdate; }
    bool IsLateUpdate() const { return flags.lateUpdate; }
    bool IsRelease() const { return flags.release; }
    bool IsRender() const { return flags.render; }

    // The hooks. OnCreate runs while the role is constructed: only the elements before this one are there.
    virtual void OnSpwan() {}
    virtual void OnSetRenderLayer(int /*layer*/) {}
    virtual void DestroyRender() {}
    virtual void OnRelease() {}
    virtual void OnDie() {}
    virtual bool OnCreate() { return true; }
    virtual bool OnFixedUpdate() { return true; }
    virtual bool OnUpdate() { return true; }
    virtual bool OnLateUpdate() { return true; }
    virtual void OnReset() {}
    virtual void OnRender(bool /*bIsRender*/) {}
    virtual void OnUpdateBody(const RoleLocalData& /*localData*/) {}
    virtual void OnUpdateRender(const ClientLogic::ClientObj& /*clientObj*/) {}
    virtual void OnLODChange(int /*lodLevel*/, int /*min*/, int /*max*/) {}
    virtual void OnRoleVisible(bool /*bIsVisible*/) {}
    /// The type is SceneLeft or SceneEntered.
    virtual void OnScene(const MapInfo& /*mapData*/, int /*type*/) {}
    virtual void OnBeforeBodyChange() {}
    virtual void OnBodyChanged() {}
    virtual void OnResurrection() {}
    /// The render switch has flipped.
    virtual void OnRenderActive(bool /*active*/) {}
    virtual void OnChangeNewBody() {}

    static constexpr int SceneLeft = 0, SceneEntered = 1;

protected:
    Role* _Role = nullptr;
    int MaxLOD = 0, MinLOD = 0, CurrentLOD = 0;

private:
    struct Flags {
        bool initialize = false, create = false, update = false, fixedUpdate = false, lateUpdate = false,
             release = false, render = false;
    } flags;
    int currentRenderLayer = 0;
    Common::Switcher renderSwitcher{{this, &RoleElement::OnRenderActive}};
};
