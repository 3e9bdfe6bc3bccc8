/*
 * Gathers roles from trigger contacts and hurts them or hands them to callbacks. TempLifeTrigger
 * sets up collider and body in the first frame, and its children end themselves through Age, which
 * keeps timeCount and lifeEnd. Bullets and target areas act in the contact itself, while the
 * frequency area and the hurt zones only note who is inside and act in OnFrame. The zones keep two
 * records: roleEnters remembers everyone met, visitors_ knows who is inside now.
 */
#include "world/magic/areas/TempTriggers.h"

#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectObject.h"
#include "world/roles/FightTools.h"
#include "world/roles/RoleManager.h"

using engine::Collider;
using engine::Time;

namespace {

/// False for null, and for one that is there.
bool AddOnce(std::vector<base::Ref<Role>>& roles, Role* role) {
    std::erase(roles, nullptr);
    if (!role || std::ranges::find(roles, role, &base::Ref<Role>::Get) != roles.end()) return false;
    roles.emplace_back(role);
    return true;
}

// One HarmInfo serves many hits, so the source point of each goes into a clone and never into the
// shared original.
void HurtWithCopy(Role& role, const HarmInfo::Ptr& info, base::Vec3 from) {
    if (!info) return;
    const HarmInfo::Ptr copy = info->Clone();
    copy->harmSourcePoint = from;
    role.Hurt(*copy);
}

} // namespace

void TempLifeTrigger::OnFirstFrame() {
    engine::Node& node = *GetNode();
    node.SetLayer(static_cast<int>(engine::Layer::TargetArea));
    _rigidBody = node.GetOrAdd<engine::Rigidbody>();
    _rigidBody->SetUseGravity(false);
    _rigidBody->SetEnabled(true); // the node of an effect may have served before
    // A collider that the node brings along keeps its shape and size.
    Collider* collider = node.Get<Collider>();
    if (!collider) collider = node.Add<engine::SphereCollider>();
    collider->SetTrigger(true);
    collider->SetEnabled(true);
}

// True just once, as a set lifeEnd stops the count. With lifeTime 1 and frames of 0.4 it counts
// 0.4, 0.8, 1.2: the third call is true, the fourth false.
bool TempLifeTrigger::Age() { return !lifeEnd && (lifeEnd = (timeCount += Time::Delta()) >= lifeTime); }

void TempLifeTrigger::CloseTrigger() {
    if (Collider* collider = GetNode()->Get<Collider>()) collider->SetEnabled(false);
}

void TempBullet::OnFrame() {
    speed += addSpeed * Time::Delta();
    // The node itself: of several frames between two steps of the physics, a body would keep only the last move.
    GetNode()->SetPosition(GetNode()->Position() + GetNode()->Forward() * (speed * Time::Delta()));
    // Age stands first so that the clock runs on without an effect too.
    if (Age() && effect) effect->Die();
}

void TempBullet::OnTriggerEnter(Collider& other) {
    Role* role = RoleManager::GetRoleByGameObject(other.GetNode());
    if (role && !(owner && owner->IsFriendly(*role))) HurtWithCopy(*role, info, GetNode()->Position());
}

void TempRoleFrequencyAra::OnFrame() {
    if (lifeEnd) return;
    // Works on a copy, so that a callback may change stayRole.
    if (std::exchange(isDue, false))
        for (const auto& role : std::vector(stayRole))
            if (role && !role->IsDead()) OnHandleRole(*role);
    // The excess is dropped, and the roles get their turn one frame later: with frequency 0.5 and
    // frames of 0.2 it is due in the third frame and handled in the fourth. Frames without time
    // don't count, or a frequency of 0 would fire in a pause.
    if (Time::Delta() > 0 && (handleTimeCount += Time::Delta()) >= frequency) {
        handleTimeCount = 0;
        isDue = true;
    }
    if (!Age()) return;
    CloseTrigger();
    stayRole.clear();
    if (effect) effect->Die();
}

void TempRoleFrequencyAra::OnTriggerEnter(Collider& other) {
    AddOnce(stayRole, FightTools::GetRoleFromCollider(&other));
}
void TempRoleFrequencyAra::OnTriggerExit(Collider& other) {
    std::erase(stayRole, FightTools::GetRoleFromCollider(&other));
}

void TempTargetArea::OnFrame() {
    if (!Age()) return;
    if (effect) effect->Die();
    CloseTrigger();
    // Emptied before the callbacks run, so an exit that they cause finds nobody left to report
    // twice.
    for (const auto& role : std::exchange(stayRole, {}))
        if (role) OnExitRole(*role);
}

void TempTargetArea::OnTriggerEnter(Collider& other) {
    Role* role = FightTools::GetRoleFromCollider(&other);
    // After the end nobody may enter, because nobody would be told of his leaving.
    if (!lifeEnd && AddOnce(stayRole, role)) OnEnterRole(*role);
}

void TempTargetArea::OnTriggerExit(Collider& other) {
    Role* role = FightTools::GetRoleFromCollider(&other);
    // The order of the tests counts: without OnExitRole the erase isn't reached, the role stays
    // listed, and AddOnce refuses him next time.
    if (role && OnExitRole && std::erase(stayRole, role) > 0) OnExitRole(*role);
}

void TempHurtZone::Hurt(Role& role, base::Vec3 from) const { HurtWithCopy(role, harmInfo, from); }

bool TempHurtZone::IsHere(const Inside& inside) const {
    return inside.role && visitors_.Touches(base::ObjectRef(inside.role));
}

void TempHurtZone::OnTriggerEnter(Collider& other) {
    Role* role = RoleManager::GetRoleByGameObject(other.GetNode());
    if (!role || role->Group() != group) return;
    const bool isNew = visitors_.Enter(other);
    std::erase_if(roleEnters, [](const Inside& inside) { return !inside.role; });
    const auto known = std::ranges::find(roleEnters, role, [](const Inside& inside) { return inside.role.Get(); });
    // A new visit clears lastHurt, so he is hurt at once. Being hidden and shown again is no new
    // visit: with interval 2, hurt at 10 and met again at 11, he is next hurt at 12.
    if (known == roleEnters.end())
        roleEnters.push_back({role});
    else if (!std::exchange(known->isUnseen, false) && isNew)
        known->lastHurt.reset();
}

// It hears of nobody who leaves it now. Whoever stays burns on in time when it is shown again.
void TempHurtZone::OnDisabled() {
    // With only the component switched off, the node is still active and the visitors stay known.
    if (GetNode()->ActiveInHierarchy()) return;
    for (Inside& inside : roleEnters) inside.isUnseen |= visitors_.Has(base::ObjectRef(inside.role));
    visitors_.Clear();
}

// Contacts come only with the steps of the physics, so the list stands still meanwhile.
void TempIntervalHurt::OnFrame() {
    if (!isEnable || Time::Delta() == 0) return;
    for (Inside& inside : roleEnters) {
        if (!IsHere(inside) || (inside.lastHurt && Time::Now() < *inside.lastHurt + interval)) continue;
        inside.lastHurt = Time::Now();
        Hurt(*inside.role, GetNode()->Position());
    }
}

void TempTimepointHurt::OnFrame() {
    // The flag is set in the first frame from fHurtTime on, even if nobody is inside, so
    // latecomers are spared.
    if (Time::Now() < fHurtTime || std::exchange(hurted, true)) return;
    for (const Inside& inside : roleEnters)
        if (IsHere(inside)) Hurt(*inside.role, inside.role->Position());
}
