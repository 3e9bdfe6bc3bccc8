#pragma once

#include "common/nodes/BodyPoints.h"
#include "common/nodes/TransformObject.h"
#include "engine/core/Easing.h"
#include "world/roles/RoleElement.h"
#include "world/roles/RoleTypes.h"

#include <array>

class EffectObject;
class FadeValue;
class MaterialAdder;
class RoleModelInfo;
enum class MaterialFadetype;
namespace engine {
class Animator;
class CharacterController;
class Renderer;
} // namespace engine

/// Owns the model of a role and all that hangs on it: effects, overlays, colliders, other roles. The place of the role
/// is kept here, also while it has no model. Whatever comes from the model is null then.
class RoleBody final : public RoleElement {
    using Vec3 = base::Vec3;
    using Node = engine::Node;

public:
    /// The model that is shown until the role's own is there.
    static constexpr int DEFAULT_BODY = -1108704572;

    RoleBody();
    ~RoleBody() override;

    // The model. A node without a RoleModelInfo that names its controller and hurt collider goes back to the pool.
    void SetBody(Node* node);
    void SetBody(Vec3 position, Vec3 angle, Node* node);
    /// With the start effects of another row, too.
    void SetNewBody(const RoleLocalData& data, Node* node);
    /// Gives it back to the pool.
    void DestroyBody();
    /// Lets go of it; the caller sees to the rest.
    void LoseBody();
    void SetActive(bool _active) override;

    Node* RoleTrans() const { return roleTrans.Get(); }
    Node* TargetTrans() const { return currentTargetTransObj.GetTrans(); }
    Node* BindRoleTrans() const;
    RoleModelInfo* BodyInfo() const { return bodyInfo.Get(); }
    engine::CharacterController* RoleController() const { return controller.Get(); }
    engine::Animator* Animation() const;
    int OrignBodyID() const;
    bool Is4FootBody() const;

    // Its place. References to the holders last until the role's object is used again.
    TransformObject& TransObj() { return currentTranObj; }
    TransformObject& TargetTransObj() { return currentTargetTransObj; }
    Vec3 Position() const { return currentTranObj.Position(); }
    void SetPosition(Vec3 position) { currentTranObj.SetPosition(position); }
    Vec3 RotationEuler() const { return currentTranObj.EulerAngles(); }
    void SetRotationEuler(Vec3 angles) { currentTranObj.SetEulerAngles(angles); }
    Vec3 Forward() const { return currentTranObj.Forward(); }
    Vec3 HeadPosition() const;
    /// The chest.
    Node* HurtPos() const;

    // Its points; the root of the model stands in for those that it lacks.
    Node* GetEffectTrans(CHILD_EFFECT_POINT type) const;
    Node* GetArmTrans(CHILD_ARM_POINT type) const;
    TransformObject& GetEffectTransObj(CHILD_EFFECT_POINT type);

    // Effects; each form gives the unique id, or an invalid one. Those on a point end with the model, and are hidden
    // with it; those on a node (null: the root) are the caller's concern.
    int BindEffect(EffectObject* effect, Node* p, Vec3 posOffset = {}, Vec3 elurOffset = {});
    int BindEffect(EffectObject* effect, CHILD_EFFECT_POINT parentType, Vec3 posOffset = {}, Vec3 elurOffset = {});
    int BindEffect(int id, Node* p, Vec3 posOffset = {}, Vec3 elurOffset = {});
    int BindEffect(int id, CHILD_EFFECT_POINT parentType, Vec3 posOffset = {}, Vec3 elurOffset = {});
    int BindEffect(base::Ref<EffectObject>& outEffect, int id, Node* p, Vec3 posOffset = {}, Vec3 elurOffset = {});
    int BindEffect(base::Ref<EffectObject>& outEffect, int id, CHILD_EFFECT_POINT parentType, Vec3 posOffset = {},
                   Vec3 elurOffset = {});
    /// The effect goes on playing where it is.
    void DetachEffect(EffectObject* deleteEffect);
    void DetachEffect(int effectID);

    // Overlays. A stay time of 0 lasts until the overlay is removed.
    void AddMaterial(int materialID, float staytime, float fadeInTime, float fadeOutTime);
    void AddMaterial(MaterialFadetype fadeType, const std::string& name, int materialID, float staytime,
                     float fadeInTime, float fadeOutTime, float min, float max);
    void RemoveMaterial(int materialID, float time);
    BODY_MATREIAL_TYPE BodyMaterialType() const { return materialType; }
    void SetBodyMaterial(BODY_MATREIAL_TYPE type) { materialType = type; }
    void RecoverBodyMaterial();

    /// The controller and the hurt colliders.
    void EnableCollider(bool enable);
    void EnableHurtCollider(bool enable);
    /// Colliders and renderers.
    void EnableBody(bool enable);
    void EnableRagdoll(bool enable);
    /// On the node, or else standing on it.
    void SetControllerCenter(bool center);

    // Its size.
    void SetScale(float scale);
    void ScaleBody(float targetScale, float costTime, engine::EaseType easyType = engine::EaseType::linear);
    float BodyScale() const { return roleTrans ? roleTrans->LocalScale().x : size.orignScale; }
    float BodyHeight() const { return size.height * size.relativeScale; }
    /// The controller's height as it was authored.
    float HeightScale() const { return size.heightScale; }
    float RelativeScale() const { return size.relativeScale; }
    float RelativeScaleBaseOrign() const { return size.relativeScaleBaseOrign; }
    float RoleRaduis() const { return size.radius; }

    // Layer and tag hold for later models, too.
    void SetLayer(int layer);
    void SetTag(std::string tag);
    void ChangeLayTemp(int layer);
    void RecoverLayer() { ChangeLayTemp(currentLayer); }
    /// Its skin goes on moving out of sight.
    void AlwaysRender(bool enable);
    using RendererList = std::vector<base::Ref<engine::Renderer>>;
    const RendererList& Renderers() const { return renderers; }
    void AddRenderers(const RendererList& more);
    void RemoveRenderers(const RendererList& fewer);
    void AddPart(Node& part) { part.SetParent(RoleTrans()); }

    // What it hangs under, with later models too. It doesn't ride any more.
    void SetParent(Node* parent, Vec3 _posOffset, Vec3 _angleOffset);
    /// The model stays where it is in the world, and on whoever holds it at the moment, until ResetParent.
    void SetParent(Node* parent);
    void SetOrignParent(Node* parent);
    /// Back under that, for whoever has put the model elsewhere for a while.
    void ResetParent();
    void RecoverOrignParent() { SetParent(orignParent.Get()); }
    /// Back under its own parent. False for one that belongs under another than that by now.
    bool LeaveParent(const Node* parent);
    /// By a platform, a mount, or whatever else it hangs under instead of its own parent.
    bool IsCarried() const { return currentParent != orignParent; }
    void AttachRole(Role& role, CHILD_EFFECT_POINT point, Vec3 posOffset, Vec3 angleOffset);
    void DetachRole(Role& role);
    /// Back on its seat. False for one that doesn't ride.
    bool SitDown();
    /// Also one that a blink or a film has taken from its seat.
    bool HasMount() const;
    /// Null unless it has one.
    Role* Mount() const { return HasMount() ? mount_.Get() : nullptr; }
    /// On its seat, where nothing moves it but its mount.
    bool Rides() const;
    void ClearAttachRole();
    /// The living ones get down; who died on it stays.
    void ThrowRiders();

    void OnSpwan() override;
    void OnSetRenderLayer(int layer) override;
    void OnRelease() override;
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override { SetUpdate(bIsRender); }
    void OnRenderActive(bool on) override;

private:
    void SetCurrentBody(Node& node, RoleModelInfo& info);
    void InitHurtPart(RoleModelInfo& info);
    void InitTransObject(const RoleModelInfo& info);
    void ApplyAlwaysRender();
    void ReAttachRole();
    void CreatStartEffect(const std::vector<int>& effectID, const std::vector<int>& effectPosType);
    /// Ends the effects that are bound to points in that way; the start effects go at once.
    void EndEffects(void (EffectObject::*end)());
    /// Nothing on the model leads back to the role afterwards, and nothing of the role to the model.
    void Disconnect();

    struct AttachRoleInfo {
        CHILD_EFFECT_POINT attachPoint;
        base::Ref<Role> attachRole;
        Vec3 attachPosOffset, attachAngleOffset;
    };
    void Hang(Node* parent, Vec3 _posOffset, Vec3 _angleOffset);
    void Hang(Node* parent);
    void Carry(const AttachRoleInfo& rider);
    /// The rider stands on its own feet again, unless it has left already.
    void LetDown(Role& rider) const;

    struct Size {
        float orignScale = 1;       // the model's, times that of the row
        float currentScale = 1;     // on top of it
        float orignConfigScale = 1; // of the model among the others
        float relativeScale = 1;    // where the last fade has ended
        float relativeScaleBaseOrign = 1;
        float height = 0.5f, heightScale = 0, radius = 0;
    };

    TransformObject currentTranObj, currentTargetTransObj;
    Size size;
    base::Ref<Node> roleTrans;
    base::Ref<RoleModelInfo> bodyInfo;
    base::Ref<engine::CharacterController> controller;
    base::Ref<MaterialAdder> materialAdder;
    RendererList renderers;
    std::array<TransformObject, static_cast<std::size_t>(CHILD_EFFECT_POINT::NUM)> effectTransObject;
    std::vector<int> effectCollection, startEffect; // unique ids
    std::unique_ptr<FadeValue> scaleFade;

    int currentLayer = 0;
    std::string currentTag;
    bool active = true, alwaysRender = false, isBodyOff_ = false;
    BODY_MATREIAL_TYPE materialType = BODY_MATREIAL_TYPE::FRESH_MEAT;
    base::Ref<Node> orignParent, currentParent;
    Vec3 posOffset, angleOfffset;
    std::vector<AttachRoleInfo> attachRoleList;
    base::Ref<Role> mount_; // that it rides on
};
