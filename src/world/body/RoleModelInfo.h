#pragma once

#include "common/files/SerializableDictionary.h"
#include "common/nodes/BodyPoints.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Rigidbody.h"
#include "engine/playback/Animator.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "world/roles/RoleTypes.h"

using SerializableDictionaryEffectPointTransform = SerializableDictionary<CHILD_EFFECT_POINT, base::Ref<engine::Node>>;
using SerializableDictionaryArmPointTransform = SerializableDictionary<CHILD_ARM_POINT, base::Ref<engine::Node>>;

/// Stands on the root of a weapon's model.
class WeaponInfo : public engine::Component {
public:
    WEAPON_MATERIAL_TYPE type = WEAPON_MATERIAL_TYPE::NONE;
    base::Ref<engine::Node> weaponTop;

    void Lost() {}

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("type", type);
        v("weaponTop", weaponTop);
    }
};

/// The data sheet on the root of a body's model. Every model of a role names at least its controller, its hurt collider
/// and its renderers.
class RoleModelInfo : public engine::Component {
    template<class T>
    using Ref = base::Ref<T>;

public:
    bool Is4FootAnimal = false;
    BODY_MATREIAL_TYPE materialType = BODY_MATREIAL_TYPE::FRESH_MEAT;
    WEAPON_MATERIAL_TYPE weaponMaterialType = WEAPON_MATERIAL_TYPE::Blade; // of the body's own weapon
    base::Color BloodColor{1, 0, 0, 1};
    bool IsWaterBody = true;
    Ref<engine::CharacterController> controller;
    Ref<engine::CapsuleCollider> hurtCollider;
    std::vector<Ref<engine::SphereCollider>> otherHurtCollider;
    float orignScale = 1; // the node's when it was made
    int sortingOrder = 0;
    Ref<engine::Rigidbody> ragdollRoot;
    float relativeScale = 1; // among the other models
    std::vector<Ref<engine::Rigidbody>> ragdollRigibodys;
    Ref<engine::Node> targetTrans;   // what attacks aim at
    Ref<engine::Node> topTrans;      // the top of the head
    Ref<engine::Node> bindRolePoint; // for other roles
    std::vector<Ref<engine::Node>> leftFootTrans, rightFootTrans;
    std::vector<Ref<engine::SkinnedMeshRenderer>> allSkinMeshRenderers;
    std::vector<Ref<engine::Renderer>> allRenderers;
    std::vector<Ref<engine::ParticleSystem>> particles;
    Ref<WeaponInfo> rightWeapon, leftWeapon;
    SerializableDictionaryEffectPointTransform effectPoints;
    SerializableDictionaryArmPointTransform armPoints;

    /// The one named here, else the node's own. Null, with an error in the log, when there is neither.
    engine::Animator* GetAnimator();
    /// Any other asset leaves the animator without a controller.
    void SetAnimatorController(engine::Object* obj);

    float OrignScale() const { return orignScale; }
    void SetSacal(float sacal) { GetNode()->SetLocalScale(base::Vec3::One * sacal); }
    /// Null for a point that the model doesn't name.
    engine::Node* GetEffectPoint(CHILD_EFFECT_POINT type) const { return effectPoints.Get(type).Get(); }
    engine::Node* GetArmPoint(CHILD_ARM_POINT type) const { return armPoints.Get(type).Get(); }
    void SetRenderOrder(int order);
    void UpdateRenderOrder();

    // Its bones as they are before they fall, for the next body that the model serves.
    void KeepPose();
    void RestorePose();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("Is4FootAnimal", Is4FootAnimal);
        v("materialType", materialType);
        v("weaponMaterialType", weaponMaterialType);
        v("BloodColor", BloodColor);
        v("IsWaterBody", IsWaterBody);
        v("controller", controller);
        v("hurtCollider", hurtCollider);
        v("otherHurtCollider", otherHurtCollider);
        v("orignScale", orignScale);
        v("sortingOrder", sortingOrder);
        v("_animator", _animator);
        v("ragdollRoot", ragdollRoot);
        v("relativeScale", relativeScale);
        v("ragdollRigibodys", ragdollRigibodys);
        v("targetTrans", targetTrans);
        v("topTrans", topTrans);
        v("bindRolePoint", bindRolePoint);
        v("leftFootTrans", leftFootTrans);
        v("rightFootTrans", rightFootTrans);
        v("allSkinMeshRenderers", allSkinMeshRenderers);
        v("allRenderers", allRenderers);
        v("particles", particles);
        v("rightWeapon", rightWeapon);
        v("leftWeapon", leftWeapon);
        v("effectPoints", effectPoints);
        v("armPoints", armPoints);
    }

private:
    struct BonePose {
        Ref<engine::Node> bone;
        base::Vec3 position;
        base::Quat rotation;
    };

    void OnAdded() override;

    Ref<engine::Animator> _animator;
    std::vector<BonePose> pose_;
};

/// Stands on the display models of the login and character screens, which hold two sets of weapons.
class ModelComponent : public engine::Component {
public:
    base::Ref<engine::Animator> ModelAnimator;
    std::string Idle_Ani = "chuchang_01", Weapon_Ani_1 = "chuchang_02", Create_Ani = "chuchang_03",
                Weapon_Ani_2 = "chuchang_04", Create_Ani_2 = "chuchang_05";
    base::Ref<engine::Node> LeftWeapon_1, LeftWeapon_2, RightWeapon_1, RightWeapon_2;

    /// Shows the set 0 or 1 and hides the other.
    void ChangeWeapon(int weaponIndex, bool playAni);
    void PlayAnimation(const std::string& aniName);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("ModelAnimator", ModelAnimator);
        v("Idle_Ani", Idle_Ani);
        v("Weapon_Ani_1", Weapon_Ani_1);
        v("Create_Ani", Create_Ani);
        v("Weapon_Ani_2", Weapon_Ani_2);
        v("Create_Ani_2", Create_Ani_2);
        v("LeftWeapon_1", LeftWeapon_1);
        v("LeftWeapon_2", LeftWeapon_2);
        v("RightWeapon_1", RightWeapon_1);
        v("RightWeapon_2", RightWeapon_2);
    }

private:
    void OnAdded() override { ChangeWeapon(0, false); }
};
