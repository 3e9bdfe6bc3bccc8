/*
 * Describes the parts of object templates as plain records and exposes them to visitors. Each
 * record hands its members, with their names as text, to whatever visitor its Fields is given, so
 * one listing can serve different uses. The components on the template gather these records in
 * lists by kind, and a derived type adds its own fields after those of its base. Two further
 * components turn engine hooks into delegates that others can subscribe to.
 */
#pragma once

#include "base/Delegate.h"
#include "engine/physics/CharacterController.h"
#include "engine/playback/Animation.h"
#include "engine/playback/Animator.h"
#include "engine/render/Particles.h"

#include <string>
#include <vector>

/// What object templates tell about themselves: their parts as they were made, so that a pooled copy can be put back
/// into that state. All of it is authored; the client only reads it.
namespace KemoComponents {

// Common base of the records that stand for a component. It has no virtual functions, so Fields
// goes by the static type: called through a ComponentInfo, it gives the name alone.
struct ComponentInfo {
    std::string name;

    // A new member has to be listed here as well, or visitors won't see it.
    template<class V>
    void Fields(V& v) {
        v("name", name);
    }
};

struct AnimationInfo : ComponentInfo {
    base::Ref<engine::Animation> animationCom;
    std::string startAnimation, endAnimation;

    template<class V>
    void Fields(V& v) {
        // This Fields hides the inherited one, so without the explicit call the name would be left
        // out.
        ComponentInfo::Fields(v);
        v("animationCom", animationCom);
        v("startAnimation", startAnimation);
        v("endAnimation", endAnimation);
    }
};

// One entry in the stateInfo of an AnimatorInfo. It has a name of its own and is no ComponentInfo.
struct AnimatorStateInfo {
    std::string name;
    int stateID = 0;
    float length = 0; // seconds

    template<class V>
    void Fields(V& v) {
        v("name", name);
        v("stateID", stateID);
        v("length", length);
    }
};

struct AnimatorInfo : ComponentInfo {
    base::Ref<engine::Animator> animatorCom;
    std::string startAnimation, endAnimation;
    std::vector<AnimatorStateInfo> stateInfo;

    template<class V>
    void Fields(V& v) {
        ComponentInfo::Fields(v);
        v("animatorCom", animatorCom);
        v("startAnimation", startAnimation);
        v("endAnimation", endAnimation);
        // Handed over as a whole list; the visitor has to go through the entries and their Fields
        // by itself.
        v("stateInfo", stateInfo);
    }
};

struct ParticleInfo : ComponentInfo {
    base::Ref<engine::ParticleSystem> pareticle;
    int orignAmount = 0;

    template<class V>
    void Fields(V& v) {
        ComponentInfo::Fields(v);
        v("pareticle", pareticle);
        v("orignAmount", orignAmount);
    }
};

// Belongs to a RenderInfo, which holds one for each entry of its materialList.
struct MaterialInfo {
    base::Ref<engine::Material> material;
    int shaderHash = 0;
    // All four parts start at zero, alpha included, until a record fills them.
    base::Color orignFadeColor{0, 0, 0, 0}, orignMainColor{0, 0, 0, 0};
    float orignFadeValue = 0;

    template<class V>
    void Fields(V& v) {
        v("material", material);
        v("shaderHash", shaderHash);
        v("orignFadeColor", orignFadeColor);
        v("orignMainColor", orignMainColor);
        v("orignFadeValue", orignFadeValue);
    }
};

struct RenderInfo : ComponentInfo {
    base::Ref<engine::Renderer> renderCom;
    std::vector<MaterialInfo> materialList;

    template<class V>
    void Fields(V& v) {
        ComponentInfo::Fields(v);
        v("renderCom", renderCom);
        v("materialList", materialList);
    }
};

struct MeshRenderInfo : RenderInfo {
    // Stands beside the inherited renderCom with a narrower type. Nothing here ties the two
    // together, so the record has to fill both.
    base::Ref<engine::MeshRenderer> meshRenderCom;

    template<class V>
    void Fields(V& v) {
        RenderInfo::Fields(v);
        v("meshRenderCom", meshRenderCom);
    }
};

struct SkinnedMeshRenderInfo : RenderInfo {
    base::Ref<engine::SkinnedMeshRenderer> skinnedMeshRenderCom;

    template<class V>
    void Fields(V& v) {
        RenderInfo::Fields(v);
        v("skinnedMeshRenderCom", skinnedMeshRenderCom);
    }
};

struct TrailRenderInfo : RenderInfo {
    base::Ref<engine::TrailRenderer> trailRenderCom;
    float orignTime = 0;
    base::Ref<engine::Node> orignParent;

    template<class V>
    void Fields(V& v) {
        // Goes through two levels: RenderInfo visits the name first, then its renderer and
        // materials.
        RenderInfo::Fields(v);
        v("trailRenderCom", trailRenderCom);
        v("orignTime", orignTime);
        v("orignParent", orignParent);
    }
};

struct TransformInfo : ComponentInfo {
    base::Ref<engine::Node> trans;

    template<class V>
    void Fields(V& v) {
        ComponentInfo::Fields(v);
        v("trans", trans);
    }
};

/// Stands on the root of a template.
class PrefabGOInfo : public engine::Component {
public:
    // Starts at one rather than zero, so that a template without a recorded scale doesn't stand
    // for a size of nothing.
    base::Vec3 orignScale = base::Vec3::One;
    std::vector<TransformInfo> transInfo;
    // The lists hold records by value, so a derived record put in here would be cut down to its
    // RenderInfo part. Trails have a list of their own, which keeps their orignTime and
    // orignParent.
    std::vector<RenderInfo> renderInfo;
    std::vector<TrailRenderInfo> trailRenderInfo;
    std::vector<AnimationInfo> animationInfo;
    std::vector<AnimatorInfo> animatorInfo;
    std::vector<ParticleInfo> particleInfo;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("orignScale", orignScale);
        v("transInfo", transInfo);
        v("renderInfo", renderInfo);
        v("trailRenderInfo", trailRenderInfo);
        v("animationInfo", animationInfo);
        v("animatorInfo", animatorInfo);
        v("particleInfo", particleInfo);
    }
};

// Adds direct references to single parts of a body. The mainAnimator is a reference by itself, not
// a place in animatorInfo, so neither follows when the other changes.
class PrefabCharactorInfo : public PrefabGOInfo {
public:
    base::Ref<engine::Animator> mainAnimator;
    base::Ref<engine::CharacterController> controller;
    base::Ref<engine::Node> targetTrans, heardTrans; // what is aimed at, and the head

    template<class V>
    void Fields(V& v) {
        PrefabGOInfo::Fields(v);
        v("mainAnimator", mainAnimator);
        v("controller", controller);
        v("targetTrans", targetTrans);
        v("heardTrans", heardTrans);
    }
};

/// Tells when its node goes.
class GODestroy : public engine::Component {
public:
    // The node is on its way out when handlers get it, so they shouldn't keep the reference beyond
    // the call.
    base::Delegate<void(engine::Node&)> OnDestroyEvent;

private:
    void OnDestroyed() override { OnDestroyEvent(*GetNode()); }
};

/// Passes on the IK passes of the animator beside it, with the layer.
class AnimatorIK : public engine::Component {
public:
    base::Delegate<void(int)> OnAniIK;

private:
    void OnIkPass(int layer) override { OnAniIK(layer); }
};

struct PrefabInfoTool {
    /// Leaves the lists as they are: templates come with their records.
    static void AutoCreatInfo(PrefabGOInfo& /*infoBox*/, const engine::Node& /*go*/) {}
};

} // namespace KemoComponents
