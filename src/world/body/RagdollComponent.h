#pragma once

#include "engine/core/Bounds.h"
#include "engine/core/Component.h"
#include "engine/render/GizmoDrawer.h"

#include <deque>
#include <string>
#include <vector>

namespace engine {
class CharacterJoint;
}

/// Gives the bones of a humanoid model the colliders, bodies and joints of a ragdoll. Name the bones, then call
/// RefreshSetup and BuildRagdoll.
class RagdollComponent final : public engine::Component, public engine::GizmoDrawer {
    using Vec3 = base::Vec3;
    using NodeRef = base::Ref<engine::Node>;

public:
    NodeRef root; // the pelvis
    NodeRef leftHips, leftKnee, leftFoot, rightHips, rightKnee, rightFoot;
    NodeRef leftArm, leftElbow, rightArm, rightElbow;
    NodeRef middleSpine, head;
    float totalMass = 20, strength = 0;
    Vec3 right = Vec3::Right, up = Vec3::Up, forward = Vec3::Forward; // the model's, as the root sees them
    Vec3 worldRight = Vec3::Right, worldUp = Vec3::Up, worldForward = Vec3::Forward;
    bool flipForward = false;
    std::string errorString, helpString;

    void RefreshSetup();
    /// On the bones of the last RefreshSetup. It fails at the first one that is missing.
    void BuildRagdoll();
    /// The first problem with the bones; empty without any.
    std::string CheckConsistency();
    /// Takes all joints, bodies and colliders from the bones.
    void Cleanup();

    void OnDrawGizmos() override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("root", root);
        v("leftHips", leftHips);
        v("leftKnee", leftKnee);
        v("leftFoot", leftFoot);
        v("rightHips", rightHips);
        v("rightKnee", rightKnee);
        v("rightFoot", rightFoot);
        v("leftArm", leftArm);
        v("leftElbow", leftElbow);
        v("rightArm", rightArm);
        v("rightElbow", rightElbow);
        v("middleSpine", middleSpine);
        v("head", head);
        v("totalMass", totalMass);
        v("strength", strength);
        v("right", right);
        v("up", up);
        v("forward", forward);
        v("worldRight", worldRight);
        v("worldUp", worldUp);
        v("worldForward", worldForward);
        v("flipForward", flipForward);
    }

private:
    /// How a bone may move against its parent. Axes are the world's, limits in degrees.
    struct Limits {
        Vec3 axis, normalAxis;
        float minLimit = 0, maxLimit = 0, swingLimit = 0;
    };
    struct BoneInfo {
        std::string name;
        NodeRef anchor;
        Limits limits = {};
        float radiusScale = 0; // of its capsule, by its length; 0 for a bone without one
        float density = 0;
        BoneInfo* parent = nullptr;
        std::vector<BoneInfo*> children = {};
        base::Ref<engine::CharacterJoint> joint = {};
    };

    void PrepareBones();
    void AddJoint(BoneInfo bone, const std::string& parent);
    void AddMirroredJoint(const BoneInfo& left, const NodeRef& rightAnchor, const std::string& parent);
    void CalculateAxes();
    void BuildCapsules();
    engine::Bounds GetBreastBounds(const engine::Node& relativeTo) const;
    engine::Bounds Clip(engine::Bounds box, const engine::Node& relativeTo, const engine::Node& clipTransform,
                        bool below) const;
    void AddBreastColliders();
    void AddHeadCollider();
    void BuildBodies();
    void BuildJoints();
    void CalculateMass();

    std::deque<BoneInfo> bones; // the root first
};
