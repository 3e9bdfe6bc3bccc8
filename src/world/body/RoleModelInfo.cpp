/*
 * Works on the parts that a model names: it finds the animator, keeps and restores the local pose
 * of the ragdoll's bones, hands one sorting order to the renderers and swaps the weapon sets of a
 * display model. KeepPose and RestorePose belong together as a pair and share the kept list, where
 * empty means that no pose is held.
 */
#include "world/body/RoleModelInfo.h"

#include "common/nodes/NodeTools.h"
#include "logic/support/Debug.h"

void RoleModelInfo::OnAdded() {
    orignScale = GetNode()->LocalScale().x;
    UpdateRenderOrder();
}

engine::Animator* RoleModelInfo::GetAnimator() {
    if (!_animator) _animator = GetNode()->Get<engine::Animator>();
    if (!_animator) ClientLogic::Debug::LogError(Name(), " Animator is Null!");
    return _animator.Get();
}

void RoleModelInfo::SetAnimatorController(engine::Object* obj) {
    if (engine::Animator* animator = GetAnimator())
        animator->SetController(dynamic_cast<engine::AnimatorController*>(obj));
}

void RoleModelInfo::KeepPose() {
    // A second call before RestorePose leaves the first pose in place, so bones that have moved
    // since can't replace it.
    if (!pose_.empty()) return;
    for (const auto& body : ragdollRigibodys)
        if (engine::Node* bone = body ? body->GetNode() : nullptr)
            pose_.push_back({bone, bone->LocalPosition(), bone->LocalRotation()});
}

void RoleModelInfo::RestorePose() {
    // The exchange empties the list, so a repeated call does nothing and KeepPose can record
    // again.
    for (const BonePose& kept : std::exchange(pose_, {})) {
        if (!kept.bone) continue;
        kept.bone->SetLocalPosition(kept.position);
        kept.bone->SetLocalRotation(kept.rotation);
    }
}

void RoleModelInfo::SetRenderOrder(int order) {
    sortingOrder = order;
    UpdateRenderOrder();
}

void RoleModelInfo::UpdateRenderOrder() {
    for (const auto& renderer : allRenderers)
        if (renderer) renderer->sortingOrder = sortingOrder;
}

void ModelComponent::ChangeWeapon(int weaponIndex, bool playAni) {
    if (weaponIndex != 0 && weaponIndex != 1) return;
    const bool isFirst = weaponIndex == 0;
    for (const auto& weapon : {LeftWeapon_1, RightWeapon_1}) Utility::NodeTools::SetActive(weapon, isFirst);
    for (const auto& weapon : {LeftWeapon_2, RightWeapon_2}) Utility::NodeTools::SetActive(weapon, !isFirst);
    if (playAni) PlayAnimation(isFirst ? Weapon_Ani_1 : Weapon_Ani_2);
}

void ModelComponent::PlayAnimation(const std::string& aniName) {
    if (ModelAnimator) ModelAnimator->CrossFade(aniName, 0.1f);
}
