/*
 * Keeps track of which targets are inside an area and reports those that enter and leave. Start
 * arms the check, CheckInUpdate drops targets that no longer qualify and then runs the CheckOnce
 * of the kind of area, and Close reports the rest as leaving. The sphere measures distances to all
 * collected targets, while the collider area keeps a list of touches fed by trigger events and
 * corrects it at each check. OnEnter and OnExit may close the area, so enableCheck is asked again
 * after them.
 */
#include "world/battle/CheckTargetArea.h"

#include "common/framework/Man.h"
#include "common/time/KemoUpdate.h"
#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "world/magic/ColliderArea.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

/// Of a body the role, who may get another one. Null once it is hidden.
ITargetable* TargetOf(const engine::Collider* collider) {
    ITargetable* part =
        collider && collider->IsActiveAndEnabled() ? FightTools::GetTargetFromCollider(collider) : nullptr;
    // Several bodies of one role all lead to the same target this way.
    Role* role = part ? part->OwnerRole() : nullptr;
    return role ? role : part;
}

} // namespace

bool CheckTargetAreaBase::IsValidTarget(ITargetable* target) const {
    // IsUsefulTarget has to come first, as the rest dereferences the target. Without a Check every
    // battle target is accepted.
    return IsUsefulTarget(target) && target->IsBattleTarget() && (!Check || Check(*target));
}

bool CheckTargetAreaBase::IsInside(const ITargetable& target) const {
    return std::ranges::find(inAreaTarget, &target, &base::Ref<ITargetable>::Get) != inAreaTarget.end();
}

void CheckTargetAreaBase::Start() {
    Clear();
    enableCheck = true;
}

void CheckTargetAreaBase::CheckInUpdate() {
    if (!enableCheck) return;
    TargetList refused;
    // Backwards, so that erasing does not shift the entries still to be seen.
    for (std::size_t i = inAreaTarget.size(); i-- > 0;) {
        ITargetable* target = inAreaTarget[i].Get();
        const bool isUseful = IsUsefulTarget(target);
        if (isUseful && (!Check || Check(*target))) continue;
        // Only a target that is still useful is reported as leaving; the others just drop out of
        // the list.
        if (isUseful) refused.push_back(target);
        inAreaTarget.erase(inAreaTarget.begin() + static_cast<std::ptrdiff_t>(i));
    }
    // Reported after the walk, so that a handler cannot change the list during it.
    if (!refused.empty()) OnExit(refused);
    if (enableCheck) CheckOnce();
}

void CheckTargetAreaBase::Close() {
    // Makes a second Close do nothing, also one called from OnExit below.
    if (!std::exchange(enableCheck, false)) return;
    // The list is emptied before anyone is told, so the handlers already find nobody inside.
    TargetList left = std::exchange(inAreaTarget, {});
    std::erase_if(left, [](const auto& target) { return !IsUsefulTarget(target.Get()); });
    if (!left.empty()) OnExit(left);
    OnClose();
}

void CheckTargetSphereArea::CheckOnce() {
    // Gathered first and reported later, so that no handler runs while the collector's list is
    // being walked.
    TargetList entering, leaving;
    for (const base::Ref<ITargetable>& target : TargetCollector::Instance().Targets()) {
        if (!IsValidTarget(target.Get())) continue;
        if (FightTools::TargetInRange(CenterPos, enterRadius, *target)) {
            // A Height of 2 accepts 2 above and 2 below the centre, and 0 or less turns the band
            // off. Only entering asks for it; leaving goes by range alone.
            const bool isInBand = Height <= 0 || std::abs(CenterPos.y - target->Position().y) <= Height;
            if (isInBand && !IsInside(*target)) entering.push_back(target);
        } else if (IsInside(*target) && !FightTools::TargetInRange(CenterPos, exitRadius, *target)) {
            leaving.push_back(target);
        }
    }
    inAreaTarget.insert(inAreaTarget.end(), entering.begin(), entering.end());
    if (!entering.empty()) OnEnter(entering);
    // If OnEnter has closed the area, Close has already reported those who leave, and going on
    // would report them twice.
    if (leaving.empty() || !enableCheck) return;
    for (const auto& target : leaving) std::erase(inAreaTarget, target);
    OnExit(leaving);
}

void CheckTargetColliderArea::SetArea(ColliderArea* area) {
    using OnContact = base::Delegate<void(engine::Collider&)>;
    // A missing or empty area leaves the present one in place.
    if (!area || area->colliders.empty()) return;
    for (const base::Ref<engine::Collider>& collider : area->colliders) {
        engine::Node& node = *collider->GetNode();
        KemoTrigger& trigger = *node.GetOrAdd<KemoTrigger>();
        // Bound to the present life of this object, so that EndLife in OnClose cuts the handlers
        // off.
        trigger.OnEnter = OnContact::ThisLife(this, &CheckTargetColliderArea::EnterCollider);
        trigger.OnExit = OnContact::ThisLife(this, &CheckTargetColliderArea::ExitCollider);
        collider->SetTrigger(true);
        node.SetLayer(static_cast<int>(engine::Layer::TargetArea));
        // Else it hears of nobody whom an area before it has met in the same place.
        if (collider->IsEnabled()) {
            collider->SetEnabled(false);
            collider->SetEnabled(true);
        }
    }
    checkArea = area;
    // Lets the next CheckOnce nudge the new area once.
    moved = false;
}

void CheckTargetColliderArea::SetArea(ColliderArea& area, Vec3 pos, Vec3 angle) {
    // A world position, which holds only if there is no parent; with one, Attach puts the local
    // position and angles in its place.
    area.GetNode()->SetPosition(pos);
    area.GetNode()->SetEulerAngles(angle);
    SetArea(&area);
    Attach();
}

void CheckTargetColliderArea::SetArea(engine::Collider& collider, Vec3 pos, Vec3 angle) {
    ColliderArea& area = *collider.GetNode()->Add<ColliderArea>();
    area.colliders = {&collider};
    SetArea(area, pos, angle);
}

void CheckTargetColliderArea::SetArea(int areaID, Vec3 pos, Vec3 angle) {
    ColliderArea* area = Man::Magic()->CreatColliderArea(areaID);
    if (!area) return;
    // Remembers that the area came from the magic manager, so that OnClose gives it back there.
    colliderAreaID = areaID;
    SetArea(*area, pos, angle);
}

void CheckTargetColliderArea::SetParent(engine::Node* p, Vec3 pos, Vec3 angle) {
    // Kept for later too: the parent may be set before or after the area is placed, as both paths
    // end in Attach.
    parent = p;
    localPos = pos;
    localAngle = angle;
    Attach();
}

void CheckTargetColliderArea::Attach() {
    if (!checkArea || !parent) return;
    engine::Node& node = *checkArea->GetNode();
    node.SetParent(parent.Get());
    node.SetLocalPosition(localPos);
    node.SetLocalEulerAngles(localAngle);
}

void CheckTargetColliderArea::CheckOnce() {
    // A nudge makes the physics look again at what it touches.
    if (checkArea && !std::exchange(moved, true))
        checkArea->GetNode()->SetPosition(checkArea->GetNode()->Position() + Vec3::Up * 0.0001f);

    // The physics may tell late, or not at all, that a body is hidden or has gone to somebody else.
    std::erase_if(touches, [](const Touch& touch) {
        // Drops a touch whose target is gone or whose collider now leads to another target or
        // none.
        return !touch.target || TargetOf(touch.collider.Get()) != touch.target.Get();
    });
    for (std::size_t i = inAreaTarget.size(); i-- > 0;)
        if (i < inAreaTarget.size() && !Touches(inAreaTarget[i].Get())) LetOut(inAreaTarget[i]);
    // Who was out of the fight may be back.
    for (std::size_t i = 0; i < touches.size(); ++i) TakeIn(touches[i].target.Get());
}

void CheckTargetColliderArea::EnterCollider(engine::Collider& col) {
    ITargetable* target = TargetOf(&col);
    if (!enableCheck || !target) return;
    // Noted even if the target is not valid yet, since CheckOnce goes through the touches again.
    touches.push_back({&col, target});
    TakeIn(target);
}

void CheckTargetColliderArea::ExitCollider(engine::Collider& col) {
    const auto touch = std::ranges::find(touches, &col, [](const Touch& one) { return one.collider.Get(); });
    if (!enableCheck || touch == touches.end()) return;
    touches.erase(touch);
    ITargetable* target = TargetOf(&col);
    // A role with two bodies in the area has two touches, so it leaves only with the second. A
    // body already hidden gives null here, and its target is let out by CheckOnce.
    if (!Touches(target)) LetOut(target);
}

void CheckTargetColliderArea::TakeIn(ITargetable* target) {
    if (!enableCheck || !IsValidTarget(target) || IsInside(*target)) return;
    // Added before OnEnter, so that the handler finds the target inside.
    inAreaTarget.emplace_back(target);
    OnEnter({target});
}

// By value, because CheckOnce passes an entry of the very list that is erased from here.
void CheckTargetColliderArea::LetOut(base::Ref<ITargetable> target) {
    if (!enableCheck || std::erase(inAreaTarget, target) == 0 || !IsUsefulTarget(target.Get())) return;
    OnExit({target});
}

bool CheckTargetColliderArea::Touches(const ITargetable* target) const {
    return std::ranges::any_of(touches, [=](const Touch& touch) { return touch.target == target; });
}

void CheckTargetColliderArea::OnClose() {
    EndLife(); // an effect that fades keeps its triggers, while this may serve the next area
    touches.clear();
    // A borrowed area goes back to the manager and leaves checkArea null, so OnDestroy has no area
    // left to destroy. An area handed in from outside is destroyed there instead.
    if (std::exchange(colliderAreaID, 0) != 0 && checkArea)
        Man::Magic()->DestroyColliderArea(*std::exchange(checkArea, nullptr));
    OnDestroy();
}

void CheckTargetColliderArea::OnDestroy() { engine::Destroy(std::exchange(checkArea, nullptr).Get()); }
