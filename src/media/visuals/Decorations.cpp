/*
 * Runs three kinds of small components from their frame hooks: some turn their node to the camera,
 * one moves and turns its node between targets, and one starts an animation at a random point. The
 * tween steps towards a target in each frame and chooses the next when it arrives.
 */
#include "media/visuals/Decorations.h"

#include "base/Random.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/playback/Animation.h"
#include "engine/render/Camera.h"

using base::Vec3;

namespace {

Vec3 Axis(TweenAxisType axis) {
    using enum TweenAxisType;
    return axis == X ? Vec3::Right : axis == Y ? Vec3::Up : axis == Z ? Vec3::Forward : Vec3::Zero;
}

// Compares squared lengths, so points less than about 0.1 apart count as equal.
bool PosCompare(Vec3 a, Vec3 b) { return (a - b).SquaredLength() < 0.010000001f; }

} // namespace

// The camera's node is looked up only while camTrans is null, and kept after that.
void LookAtCamera::OnFrame() {
    if (!camTrans)
        if (const engine::Camera* camera = engine::Camera::Main()) camTrans = camera->GetNode();
    if (camTrans) Face(camTrans->Position());
}

void LookAtCamera::Face(Vec3 camera) { GetNode()->LookAt(camera); }
// Puts the camera at the node's own height, so the node turns but doesn't tilt.
void LookAtCameraY::Face(Vec3 camera) { GetNode()->LookAt({camera.x, GetNode()->Position().y, camera.z}); }

// With isMoveLoop a Distance of 2 turns to -2 and back; without it, it doubles to 4, 8 and so on.
// While isStart is set, the call from OnAdded already makes such a change.
void TransformTween::SetPositon() {
    if (isStart) Distance *= isMoveLoop ? -1.0f : 2.0f;
    Pos = Axis(moveType) * Distance;
}

void TransformTween::SetRotation() {
    if (isStart && isRotLoop) {
        Angle = -Angle;
    } else if (isStart) {
        const float step = Angle > 0 ? 1.0f : -1.0f;
        // Without a loop the target runs ahead by one degree: 90, 91, up to 359, then 1 instead of
        // 360. A negative Angle runs the other way.
        Angle += step;
        if (std::abs(Angle) >= 360) Angle = step;
    }
    Quat = base::Quat::Euler(Axis(rotType) * Angle);
}

void TransformTween::OnFrame() {
    if (!isStart) return;
    engine::Node& node = *GetNode();
    if (moveType != AxisType::None) {
        // Pos is zero on the other two axes, so an offset that the node had there is drawn to zero
        // as well.
        node.SetLocalPosition(MoveTowards(node.LocalPosition(), Pos, engine::Time::Delta() * moveSpeed));
        if (PosCompare(node.LocalPosition(), Pos)) SetPositon();
    }
    if (rotType != AxisType::None) {
        node.SetLocalRotation(RotateTowards(node.LocalRotation(), Quat, engine::Time::Delta() * rotateSpeed));
        if (node.LocalRotation() == Quat) SetRotation();
    }
}

// The state is fetched only after Play has succeeded, so a missing component or clip leaves the
// node as it is.
void AnimationRandomStartTime::OnFirstFrame() {
    if (!animationCom || !animationCom->Play(animationName)) return;
    engine::AnimationState& state = *animationCom->State(animationName);
    state.wrapMode = engine::WrapMode::Loop;
    state.SetProgress(base::Random::Value());
}
