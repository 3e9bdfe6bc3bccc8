/*
 * Chooses enemies for a fighting script, times its rests after attacks and skills, and turns
 * falling HP into calls. The row from LoadConfigFromObject must be there before OnStart, which
 * passes its distances to the target finder. Skills added with a cooldown report the end of a
 * cast, which begins a rest that the script asks about later. Two handlers in the role's value
 * center watch harm and the loss of the last HP; they mark events as waiting, and UpdateHPEvent
 * makes the calls, except for those made inside the harm.
 */
#include "world/ai/BaseFightAI.h"

#include "base/Random.h"
#include "engine/core/Time.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/targeting/TargetFinder.h"

namespace {

constexpr float HPSlack = 1e-6f; // of the maximum

/// Takes a copy, since the call may remove its event.
void Deliver(const std::shared_ptr<HPEvent> event) {
    // The mark is cleared and the call counted before the callback runs, so a callback that leads
    // back here doesn't start the same call twice.
    if (!event || !std::exchange(event->isWaiting, false)) return;
    ++event->calledCount;
    event->OnEvent(event->par);
}

} // namespace

void BaseFightAI::Rest::Begin(float min, float max) {
    *this = {true, engine::Time::Now(), base::Random::Range(min, max)};
}
bool BaseFightAI::Rest::IsOver() const { return engine::Time::Now() - startTime >= length; }

void BaseFightAI::LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& data) {
    // Gives null for a row of another type, and OnStart reads the row without a test.
    _baseFightAIData = std::dynamic_pointer_cast<const BaseFightAIData>(data);
}

void BaseFightAI::OnStart() {
    const BaseFightAIData& row = *_baseFightAIData;
    TargetFinder().SetDis(row.findTargetDis, row.lostTargetDis, row.maxFindHeight, row.choseTargetDis);
}

void BaseFightAI::OnDestroy() {
    TargetFinder().Release();
    RemoveSklillDelegate();
    RemoveHPControl();
    RemoveDeadControl();
    hpEvent.clear();
}

float BaseFightAI::HP() const { return _role->HP(); }
float BaseFightAI::MaxHP() const { return _role->Attribute().GetMaxHP(); }
float BaseFightAI::HPPecent() const { return MaxHP() > 0 ? HP() / MaxHP() : 0; }
// A share of the maximum is seldom exact, and HP go in whole points.
float BaseFightAI::PointsAbove(float pecent) const {
    // The slack keeps a rounding error from costing a whole point. With a maximum of 1000 and a
    // share that comes out as 300.0001, 300 HP would give -1 after the floor; with 0.001 added
    // they give 0.
    const float max = MaxHP();
    return std::floor(HP() - pecent * max + max * HPSlack);
}
bool BaseFightAI::HasFallenTo(float pecent) const {
    // The allowance is 0 for a maximum below 4194304, so with 1000 and a share of 0.3, 300 HP
    // count as fallen and 301 don't. At 10000000 it is 2 points.
    return PointsAbove(pecent) <= std::floor(MaxHP() * 0x1p-22f); // a float doesn't know single points of many millions
}
bool BaseFightAI::IsFree() const { return _controller->IsFree(); }
bool BaseFightAI::HasEnemy() const { return TargetFinder().HasEnemy(); }

void BaseFightAI::StopAllBev() {
    _role->Behavior().Stop(false);
    _controller->StopCurentState();
}

void BaseFightAI::FindTarget() {
    ::TargetFinder& finder = TargetFinder();
    finder.FindEnemyTarget();
    ITargetable *best = finder.BestTarget(), *present = CurrentTarget();
    // Without an available target the distance is the largest number, which fails the comparison
    // and keeps the null pointer from being dereferenced after it. Otherwise the present target
    // stays while it is near enough and not friendly, even if the finder has no best one.
    if (!best && CalculateTargetDis(present) <= _baseFightAIData->lostTargetDis && !_role->IsFriendly(*present)) return;
    SetCurrentTarget(best ? best : finder.ClosetEnemy());
}

void BaseFightAI::RefreshTarget() {
    // Cleared first, or FindTarget could keep the present target.
    AbortCurrentTarget();
    FindTarget();
}

ITargetable* BaseFightAI::SelectEnemyByHatetype(HateType type) const {
    Role* weakest = nullptr;
    // Targets without an owner role don't count here, and among equal HP the first one found
    // stays. If no role is found, the closest enemy is taken as for the other types.
    if (type == HateType::MinHP)
        for (const auto& enemy : TargetFinder().GetEnemyTargetInDis(_baseFightAIData->choseTargetDis))
            if (Role* role = enemy ? enemy->OwnerRole() : nullptr; role && (!weakest || role->HP() < weakest->HP()))
                weakest = role;
    return weakest ? weakest : TargetFinder().ClosetEnemy();
}

float BaseFightAI::CalculateTargetDis(const ITargetable* target) const {
    // With no target a test for "near enough" fails here, whereas the 0 of
    // CalculateTargetDisIgnoreTargetR passes it.
    return IsAvailable(target) ? GroundGap(_role->Position(), *target) : std::numeric_limits<float>::max();
}

float BaseFightAI::CalculateTargetDisIgnoreTargetR(const ITargetable* target) const {
    return IsAvailable(target) ? Horizontal(target->Position() - _role->Position()).Length() : 0;
}

int BaseFightAI::DefaultAttack() const { return Skills().GetCurrentAttackIDByIndex(0); }
const std::vector<int>& BaseFightAI::DefaultSkills() const { return Skills().NormalSkills(); }

// The ids may be the very list of the role that these add to.
void BaseFightAI::InitSkill(std::span<const int> ids, bool isNormal) {
    for (const int skillID : std::vector(ids.begin(), ids.end())) AddSkill(skillID, false, true, isNormal);
}

void BaseFightAI::InitAttack(std::span<const int> ids) {
    for (const int skillID : std::vector(ids.begin(), ids.end())) AddSkill(skillID, true, true);
}

void BaseFightAI::AddSkill(int skillID, bool isAttack, bool addCoolDown, bool isNormal) {
    RoleSkillInstance* instance = isAttack   ? Skills().AddNormalAttack(skillID)
                                  : isNormal ? Skills().AddNormalSkill(skillID)
                                             : Skills().AddSpecialSkill(skillID);
    if (!instance || !addCoolDown) return;
    (isAttack ? addedAttacks : addedSkills).push_back(instance);
    // RemoveSklillDelegate has to name the same pair of object and method to unhook this, so
    // attacks and skills are kept in separate lists.
    instance->OnSpellEnd.Add({this, isAttack ? &BaseFightAI::OnAttackEnd : &BaseFightAI::OnSkillEnd});
}

void BaseFightAI::RemoveSklillDelegate() {
    // The list is emptied as it is taken, so a second call finds nothing to remove.
    for (const auto& instance : std::exchange(addedSkills, {}))
        if (instance) instance->OnSpellEnd.Remove({this, &BaseFightAI::OnSkillEnd});
    for (const auto& instance : std::exchange(addedAttacks, {}))
        if (instance) instance->OnSpellEnd.Remove({this, &BaseFightAI::OnAttackEnd});
}

void BaseFightAI::OnAttackEnd(RoleSkillInstance&) {
    attackRest_.Begin(_baseFightAIData->randomAttackTimeMin, _baseFightAIData->randomAttackTimeMax);
}

void BaseFightAI::OnSkillEnd(RoleSkillInstance&) {
    skillRest_.Begin(_baseFightAIData->randomSkillTimeMin, _baseFightAIData->randomSkillTimeMax);
}

void BaseFightAI::StartAWhileIdle() {
    idle_.Begin(_baseFightAIData->remoteFollowTimeMin, _baseFightAIData->remoteFollowTimeMax);
}

void BaseFightAI::AddHPEvent(float pecent, bool frozenHP, bool immediatelyCall, int triggerCount, HPEvent::Call call,
                             base::Variant par) {
    // One handler serves the whole list, so it is added with the first event only. RemoveHPControl
    // resets the flag, and the next event hooks it up again.
    if (!std::exchange(addHPControl, true))
        _role->ValueCenter().AddValueHandle(RoleValueType::LastHarm, ValueHandleType::SetChange,
                                            {this, &BaseFightAI::OnHarm}, SetHandlePriority::Max);
    hpEvent.push_back(std::make_shared<HPEvent>(
        HPEvent{pecent, frozenHP, immediatelyCall, triggerCount, std::move(call), std::move(par)}));
}

void BaseFightAI::RemoveHPHPEvent(float pecent, const HPEvent::Call& call) {
    // The share is compared exactly, so pass the same value as to AddHPEvent. Only the first match
    // goes; the handler stays even when the list becomes empty.
    const auto found = std::ranges::find_if(
        hpEvent, [&](const auto& event) { return event->pecent == pecent && event->OnEvent == call; });
    if (found != hpEvent.end()) hpEvent.erase(found);
}

void BaseFightAI::SetDeadEvent(bool frozenHP, int triggerCount, HPEvent::Call call, base::Variant par) {
    if (!std::exchange(addDeadControl, true))
        _role->ValueCenter().AddValueHandle(RoleValueType::RecoverHP, ValueHandleType::SetChange,
                                            {this, &BaseFightAI::OnNoHPLeft}, SetHandlePriority::Max);
    // There is one such event at a time: a new one replaces the old, along with its count and a
    // call still waiting.
    deadEvent = std::make_shared<HPEvent>(HPEvent{0, frozenHP, false, triggerCount, std::move(call), std::move(par)});
}

void BaseFightAI::UpdateHPEvent() {
    // Goes by index because a callback may add or remove events, which would invalidate iterators.
    for (std::size_t i = 0; i < hpEvent.size(); ++i)
        if (hpEvent[i]->isWaiting) Deliver(hpEvent[i]);
    if (deadEvent && deadEvent->isWaiting) Deliver(deadEvent);
}

void BaseFightAI::RemoveHPControl() {
    if (std::exchange(addHPControl, false))
        _role->ValueCenter().Remove(RoleValueType::LastHarm, {this, &BaseFightAI::OnHarm});
}

void BaseFightAI::RemoveDeadControl() {
    if (std::exchange(addDeadControl, false))
        _role->ValueCenter().Remove(RoleValueType::RecoverHP, {this, &BaseFightAI::OnNoHPLeft});
}

float BaseFightAI::OnHarm(Role&, float, float currentValue, std::span<const base::Variant>) {
    // Until the waiting call of a freezing event has been made, further harm is reduced to
    // nothing. UpdateHPEvent ends this by delivering it.
    if (std::ranges::any_of(hpEvent, [](const auto& event) { return event->frozenHP && event->isWaiting; })) return 0;
    const float hp = HP(), max = MaxHP(), slack = max * HPSlack;
    for (std::size_t i = 0; i < hpEvent.size(); ++i) {
        HPEvent& event = *hpEvent[i];
        const float above = hp - event.pecent * max;
        // Skips events that are used up, whose share already lies above the HP, or which this harm
        // doesn't reach. With 500 of 1000 HP and a share of 0.3, 200 points lie above it: a harm
        // of 150 passes by, one of 250 sets off the event.
        if (event.ReachMaxCallCount() || above < -slack || currentValue < above - slack) continue;
        event.isWaiting = true;
        // Cuts the harm down to the points above the share, 200 of the 250 in that example, so the
        // HP stop at 300. The events after it in the list aren't looked at for this harm.
        if (event.frozenHP) return PointsAbove(event.pecent);
        if (event.immediatelyCall) Deliver(hpEvent[i]);
    }
    return currentValue;
}

float BaseFightAI::OnNoHPLeft(Role&, float, float, std::span<const base::Variant>) {
    if (!deadEvent || deadEvent->ReachMaxCallCount()) return 0;
    deadEvent->isWaiting = true;
    // The result is what the HP become. With frozenHP and a triggerCount of 1 the role is held at
    // 1 HP until UpdateHPEvent has made the call; the next time the count is reached and 0 lets it
    // die.
    return deadEvent->frozenHP ? 1 : 0;
}
