/*
 * Builds a ragdoll on a humanoid skeleton: capsules on the limbs, boxes on the trunk, a sphere on
 * the head, then bodies, joints and masses. RefreshSetup fills the list of bones from the named
 * nodes and finds the root's axes; BuildRagdoll then goes over that list in fixed steps. Sizes
 * come from the distances between the nodes, so the pose at that moment counts.
 */
#include "world/body/RagdollComponent.h"

#include "base/Format.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Graphics.h"

using base::Vec3;
using engine::Bounds;
using engine::Node;

namespace {

float& Along(Vec3& v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }
float Part(Vec3 v, int axis) { return Along(v, axis); }
Vec3 OnAxis(int axis, float distance) {
    Vec3 v;
    Along(v, axis) = distance;
    return v;
}

/// The first of equals wins.
template<class Beats>
int BestAxis(Vec3 v, Beats beats) {
    int best = 0;
    for (const int axis : {1, 2})
        if (beats(std::abs(Part(v, axis)), std::abs(Part(v, best)))) best = axis;
    return best;
}
int Largest(Vec3 v) { return BestAxis(v, std::greater()); }
int Smallest(Vec3 v) { return BestAxis(v, std::less()); }
// Snaps to the nearest signed axis: (0.2, -0.9, 0.1) becomes (0, -1, 0). A zero vector ends up as
// (-1, 0, 0).
Vec3 DirectionAxis(Vec3 v) { return OnAxis(Largest(v), Part(v, Largest(v)) > 0 ? 1 : -1); }

Vec3 SeenFrom(const Node& frame, const Node& node) { return frame.InverseTransformPoint(node.Position()); }

void Enclose(Bounds& box, Vec3 point) {
    Vec3 min = box.Min(), max = box.Max();
    for (const int axis : {0, 1, 2}) {
        Along(min, axis) = std::min(Part(min, axis), Part(point, axis));
        Along(max, axis) = std::max(Part(max, axis), Part(point, axis));
    }
    box = Bounds::Between(min, max);
}

void EncloseAllBelow(Bounds& box, const Node& frame, const Node& node) {
    for (const Node* child : node.Children()) {
        Enclose(box, SeenFrom(frame, *child));
        EncloseAllBelow(box, frame, *child);
    }
}

void AddBox(Node& node, const Bounds& box) {
    auto* collider = node.Add<engine::BoxCollider>();
    collider->SetCenter(box.center);
    collider->SetSize(box.Size());
}

template<class T>
void RemoveAll(Node& node) {
    while (T* component = node.Get<T>()) engine::DestroyNow(component);
}

} // namespace

void RagdollComponent::RefreshSetup() {
    errorString = CheckConsistency();
    CalculateAxes();
    helpString = errorString.empty()
                     ? "1:确保你的角色保持T字姿势\n2:确保蓝色轴和角色的朝向一致\n3:使用flipForward翻转方向"
                     : "拖动所有骨骼到对应的插槽中,确保角色保持T字姿势\n";
}

void RagdollComponent::BuildRagdoll() {
    // Bodies precede joints, because a joint looks up the body of its parent bone. The masses come
    // last, as they are set on those bodies.
    Cleanup();
    BuildCapsules();
    AddBreastColliders();
    AddHeadCollider();
    BuildBodies();
    BuildJoints();
    CalculateMass();
}

std::string RagdollComponent::CheckConsistency() {
    PrepareBones();
    for (auto bone = bones.begin(); bone != bones.end(); ++bone) {
        // Looks only at the bones before this one. Unset bones don't count as duplicates of each
        // other; the second loop reports them.
        const auto earlier = std::ranges::find(bones.begin(), bone, bone->anchor, &BoneInfo::anchor);
        if (bone->anchor && earlier != bone)
            return base::Format("{0} and {1} 分配了相同的骨骼！", bone->name, earlier->name);
    }
    for (const BoneInfo& bone : bones)
        if (!bone.anchor) return base::Format("{0} 没有被分配！\n", bone.name);
    return {};
}

void RagdollComponent::Cleanup() {
    for (const BoneInfo& bone : bones) {
        if (!bone.anchor) continue;
        RemoveAll<engine::CharacterJoint>(*bone.anchor);
        RemoveAll<engine::Rigidbody>(*bone.anchor);
        RemoveAll<engine::Collider>(*bone.anchor);
    }
}

void RagdollComponent::OnDrawGizmos() {
    if (!root) return;
    const std::pair<Vec3, base::Color> rays[]{{right, {1, 0, 0, 1}}, {up, {0, 1, 0, 1}}, {forward, {0, 0, 1, 1}}};
    for (const auto& [direction, color] : rays) {
        engine::Gizmos::SetColor(color);
        engine::Gizmos::DrawLine(root->Position(), root->Position() + root->TransformDirection(direction));
    }
}

void RagdollComponent::PrepareBones() {
    if (root) {
        worldRight = root->TransformDirection(right);
        worldUp = root->TransformDirection(up);
        worldForward = root->TransformDirection(forward);
    }
    bones.clear();
    // Parents come before their children, as AddJoint looks them up. The numbers are lowest and
    // highest twist, swing, radius scale and density: a knee twists from -80 to 0 and doesn't
    // swing.
    bones.push_back({"Root", root, {}, 0, 2.5f});
    AddMirroredJoint({"Hips", leftHips, {worldRight, worldForward, -20, 70, 30}, 0.3f, 1.5f}, rightHips, "Root");
    AddMirroredJoint({"Knee", leftKnee, {worldRight, worldForward, -80, 0, 0}, 0.25f, 1.5f}, rightKnee, "Hips");
    AddJoint({"Middle Spine", middleSpine, {worldRight, worldForward, -20, 20, 10}, 0, 2.5f}, "Root");
    AddMirroredJoint({"Arm", leftArm, {worldUp, worldForward, -70, 10, 50}, 0.25f, 1}, rightArm, "Middle Spine");
    AddMirroredJoint({"Elbow", leftElbow, {worldForward, worldUp, -90, 0, 0}, 0.2f, 1}, rightElbow, "Arm");
    AddJoint({"Head", head, {worldRight, worldForward, -40, 25, 25}, 0, 1}, "Middle Spine");
}

void RagdollComponent::AddJoint(BoneInfo bone, const std::string& parent) {
    // "Left Knee" under "Hips" finds "Left Hips", while "Left Hips" under "Root" finds "Root"
    // itself. One of the two names must be in the list already.
    const std::string ofSameSide = (bone.name.starts_with("Left") ? "Left " : "Right ") + parent;
    bone.parent = &*std::ranges::find_if(
        bones, [&](const BoneInfo& other) { return other.name == parent || other.name == ofSameSide; });
    // The deque doesn't move its elements when one is added at the end, so the pointers between
    // parents and children hold.
    BoneInfo& added = bones.emplace_back(std::move(bone));
    added.parent->children.push_back(&added);
}

void RagdollComponent::AddMirroredJoint(const BoneInfo& left, const NodeRef& rightAnchor, const std::string& parent) {
    AddJoint({"Left " + left.name, left.anchor, left.limits, left.radiusScale, left.density}, parent);
    AddJoint({"Right " + left.name, rightAnchor, left.limits, left.radiusScale, left.density}, parent);
}

void RagdollComponent::CalculateAxes() {
    // Up is settled first, because the elbow's height along it is taken out to find right. Right
    // (1, 0, 0) and up (0, 1, 0) give forward (0, 0, 1).
    if (root && head) up = DirectionAxis(SeenFrom(*root, *head));
    if (root && rightElbow) right = DirectionAxis(base::ProjectOnPlane(SeenFrom(*root, *rightElbow), up.Normalized()));
    forward = base::Cross(right, up) * (flipForward ? -1.f : 1.f);
}

void RagdollComponent::BuildCapsules() {
    for (const BoneInfo& bone : bones) {
        if (bone.radiusScale == 0) continue;
        Node& node = *bone.anchor;
        // Hips and arms have one next bone and reach to it. Knees and elbows have none, so their
        // end is guessed by going on as far again from the parent: a hip at height 1 and a knee at
        // 0.5 put it at 0.
        const bool hasNext = bone.children.size() == 1;
        const Vec3 end = node.InverseTransformPoint(hasNext ? bone.children.front()->anchor->Position()
                                                            : node.Position() * 2 - bone.parent->anchor->Position());
        const int axis = Largest(end);
        float length = Part(end, axis);
        if (!hasNext && !node.Children().empty()) {
            // With nodes below, the guess only gives axis and direction, and the length reaches to
            // the farthest of them on that side.
            Bounds limb;
            EncloseAllBelow(limb, node, node);
            length = Part(length > 0 ? limb.Max() : limb.Min(), axis);
        }
        auto* capsule = node.Add<engine::CapsuleCollider>();
        capsule->SetDirection(axis);
        // The sign of the length places the capsule: -0.4 with a scale of 0.25 gives a centre at
        // -0.2, a height of 0.4 and a radius of 0.1.
        capsule->SetCenter(OnAxis(axis, length / 2));
        capsule->SetHeight(std::abs(length));
        capsule->SetRadius(std::abs(length * bone.radiusScale));
    }
}

Bounds RagdollComponent::GetBreastBounds(const Node& relativeTo) const {
    Bounds box;
    for (const NodeRef& corner : {leftHips, rightHips, leftArm, rightArm}) Enclose(box, SeenFrom(relativeTo, *corner));
    // Hips and arms lie nearly in one plane, so the box is given a depth: extents (0.2, 0.3, 0.01)
    // become (0.2, 0.3, 0.15).
    Along(box.extents, Smallest(box.extents)) = Part(box.extents, Largest(box.extents)) / 2;
    return box;
}

// Cuts the box along its longest axis at `clipTransform`. `below` names the part that goes, so
// true keeps the upper one. That axis may point down in the world, so the corner to move is chosen
// by world height.
Bounds RagdollComponent::Clip(Bounds box, const Node& relativeTo, const Node& clipTransform, bool below) const {
    const int axis = Largest(box.extents);
    Vec3 min = box.Min(), max = box.Max();
    const bool isMaxHigher =
        base::Dot(worldUp, relativeTo.TransformPoint(max)) > base::Dot(worldUp, relativeTo.TransformPoint(min));
    Along(below == isMaxHigher ? min : max, axis) = Part(SeenFrom(relativeTo, clipTransform), axis);
    return Bounds::Between(min, max);
}

void RagdollComponent::AddBreastColliders() {
    if (!middleSpine) return AddBox(*root, GetBreastBounds(*root));
    AddBox(*root, Clip(GetBreastBounds(*root), *root, *middleSpine, false));
    AddBox(*middleSpine, Clip(GetBreastBounds(*middleSpine), *middleSpine, *middleSpine, true));
}

void RagdollComponent::AddHeadCollider() {
    RemoveAll<engine::Collider>(*head);
    // Arms 0.4 apart give a radius of 0.1. The centre lies one radius away from the root's side,
    // so with the root below, the sphere sits on top of the head's node.
    const float radius = base::Distance(leftArm->Position(), rightArm->Position()) / 4;
    auto* sphere = head->Add<engine::SphereCollider>();
    sphere->SetRadius(radius);
    sphere->SetCenter(DirectionAxis(SeenFrom(*head, *root)) * -radius);
}

void RagdollComponent::BuildBodies() {
    for (const BoneInfo& bone : bones) bone.anchor->Add<engine::Rigidbody>()->SetMass(bone.density);
}

void RagdollComponent::BuildJoints() {
    for (BoneInfo& bone : bones) {
        if (!bone.parent) continue;
        bone.joint = bone.anchor->Add<engine::CharacterJoint>();
        engine::CharacterJoint& joint = *bone.joint;
        // The limits' axes are the world's; they are turned into the bone's space and snapped to
        // its nearest local axis.
        joint.axis = DirectionAxis(bone.anchor->InverseTransformDirection(bone.limits.axis));
        joint.swingAxis = DirectionAxis(bone.anchor->InverseTransformDirection(bone.limits.normalAxis));
        joint.connectedBody = bone.parent->anchor->Get<engine::Rigidbody>();
        joint.lowTwistLimit = bone.limits.minLimit;
        joint.highTwistLimit = bone.limits.maxLimit;
        joint.swing1Limit = bone.limits.swingLimit;
        joint.swing2Limit = 0;
    }
}

void RagdollComponent::CalculateMass() {
    // Shares out totalMass by density. The eleven bones add up to 16, so with a total of 20 the
    // root gets 2.5 * 20 / 16 = 3.125.
    float sum = 0;
    for (const BoneInfo& bone : bones) sum += bone.density;
    for (const BoneInfo& bone : bones) bone.anchor->Get<engine::Rigidbody>()->SetMass(bone.density * totalMass / sum);
}
