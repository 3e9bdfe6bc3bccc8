/*
 * Keeps the skill instances of a role, from their making to their release, and ticks those that
 * run. skillCollection has the one in use for an id; the groups of attacks and skills and the
 * temporary skill say who holds it. AddSkill and RemoveSkillHandle connect and clear the handlers.
 * A skill that is removed stays in addedCollection, with its id in removedCollection, so that it
 * comes back with its state, until RefreshAddedSkill forgets it. Starts and ends reported by the
 * instances drive the public cool-down and the list of running skills.
 */
#include "world/skills/RoleSkill.h"

#include "base/Numbers.h"
#include "common/time/Timer.h"
#include "engine/core/Time.h"
#include "logic/support/Debug.h"
#include "script/host/UIEventManager.h"
#include "world/battle/Battle.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleWeapon.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillManager.h"

using ClientLogic::Debug;
using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;

namespace {

// An index outside the list, negative ones included, gives 0 or a null pointer. The empty value is
// static because a reference to it is returned.
template<class T>
const T& ItemOrNone(const std::vector<T>& list, int i) {
    static const T none{};
    return i >= 0 && i < std::ssize(list) ? list[static_cast<std::size_t>(i)] : none;
}

/// The script of an instance may be what lets go of it, so it lasts until the end of the frame.
void RetireInstance(RoleSkillInstance* instance) {
    instance->Release();
    base::Retire(instance);
}

} // namespace

RoleSkill::RoleSkill()
    : publicCoolDownTimer(Utils::DelayTimer::Create(0, {this, &RoleSkill::OnReachPublicCoolDown}, false)) {}

RoleSkill::~RoleSkill() = default;

RoleSkillInstance* RoleSkill::FindSkill(int id) const { return FindRow(skillCollection, id).get(); }

RoleSkillInstance* RoleSkill::GetSkillInstance(int id) const {
    RoleSkillInstance* instance = FindSkill(id);
    if (!instance) Debug::LogWarningFormat("Role skill error . no find skill id:{0}", id);
    return instance;
}

const SkillBaseData* RoleSkill::GetSkillBaseData(int id) const {
    const RoleSkillInstance* instance = FindSkill(id);
    return instance ? &instance->BaseData() : nullptr;
}

float RoleSkill::GetSkillSpellDiatance(int id) const {
    return base::Deref(GetSkillInstance(id)).BaseData().spellDistance;
}

const RoleSkillInstance* RoleSkill::FindAddedSkill(int id) const { return FindRow(addedCollection, id).get(); }

// Searches addedCollection, so a skill that was removed still answers until RefreshAddedSkill.
std::shared_ptr<SkillAttObject> RoleSkill::GetSkillAtt(int id) const {
    const RoleSkillInstance* instance = FindAddedSkill(id);
    return instance ? instance->Att() : nullptr;
}

void RoleSkill::SetSkillAtt(int id, std::vector<float> values) {
    if (const auto att = GetSkillAtt(id)) att->SetValue(std::move(values));
}

// The position counts from FirstNormalPos, the list from 0. The result is 0 for an empty place, a
// position outside the range and in PVP battles; the two cool-down queries below then give 0 as
// well, unless a skill has that id.
int RoleSkill::GetCurrentSkillIDByIndex(int pos) const {
    if (Battle::IsPVPBattle() || pos < FirstNormalPos || pos >= FirstNormalPos + NormalPosCount) return 0;
    return ItemOrNone(normalSkills, pos - FirstNormalPos);
}

float RoleSkill::GetSkillLeftCDByIndex(int pos) const {
    const RoleSkillInstance* instance = FindSkill(GetCurrentSkillIDByIndex(pos));
    return instance ? instance->LeftCoolDownTime() : 0;
}

float RoleSkill::GetSkillTotalCDByIndex(int pos) const {
    const RoleSkillInstance* instance = FindSkill(GetCurrentSkillIDByIndex(pos));
    return instance ? instance->CoolDownTime() : 0;
}

int RoleSkill::GetCurrentAttackIDByIndex(int i) const { return ItemOrNone(normalAttacks, i); }

RoleSkillInstance* RoleSkill::GetCurrentAttackInstanceByIndex(int i) const {
    return ItemOrNone(normalAttackInstance, i).get();
}

RoleSkillInstance* RoleSkill::GetCurrentSkillInstanceByIndex(int i) const {
    return ItemOrNone(normalSkillInstance, i).get();
}

// The result is a member that the next call clears and fills again, so a caller who wants to keep
// it has to copy it.
const std::vector<int>& RoleSkill::GetAvaiableSkill() {
    currentAvaiableSkill.clear();
    for (const InstancePtr& instance : normalSkillInstance)
        if (instance && instance->IsSkillAvaiable() && instance->BaseData().useType != Skill_Use_Type::Passive)
            currentAvaiableSkill.push_back(instance->ID());
    return currentAvaiableSkill;
}

// Starts from the skills in the local data of the role, not from the group in use, and filters a
// copy of them.
std::vector<int> RoleSkill::AvalibleSkills() const {
    std::vector<int> ids = _Role->Data().LocalDatas()->SkillID;
    std::erase_if(ids, [this](int id) { return !IsSpellAvalible(id); });
    return ids;
}

RoleSkill::InstancePtr RoleSkill::CreatSkillInstance(int id) {
    // An id that was added before gives the same object, even after its removal, so its state
    // isn't lost and two holders may share it.
    if (const InstancePtr& known = FindRow(addedCollection, id)) return known;
    auto instance = SkillManager::CreatSkillInatanceByID(id);
    if (!instance) return nullptr;
    instance->Bind(*_Role, *this);
    // The deleter makes sure that the script is released whoever lets go of the last reference.
    return {instance.release(), RetireInstance};
}

RoleSkill::Instances RoleSkill::CreatSkillInstances(std::span<const int> ids) {
    Instances instances;
    for (const int id : ids)
        if (InstancePtr instance = CreatSkillInstance(id)) instances.push_back(std::move(instance));
    // Ids without an instance are left out, so the list may be shorter than the ids and has no
    // null in it.
    return instances;
}

// Puts a skill in use under its id. If the id is taken, even by the same instance, nothing changes
// and the result is null: the handlers below would otherwise be connected twice.
RoleSkillInstance* RoleSkill::AddSkill(const InstancePtr& instance, bool addToSkillPool) {
    if (!instance) return nullptr;
    const int id = instance->ID();
    if (!skillCollection.emplace(id, instance).second) return nullptr;
    addedCollection[id] = instance;
    // It is in use again, so RefreshAddedSkill must not forget it.
    std::erase(removedCollection, id);
    instance->ResetPrepareTime();
    instance->OnSpellEnd.Add({this, &RoleSkill::OnSkillEnd});
    instance->OnSpellStart.Add({this, &RoleSkill::OnSkillStart});
    instance->ApplyPassiveAbility();
    if (addToSkillPool) allSkill.push_back(id);
    return instance.get();
}

// Ends the use of a skill but leaves it in addedCollection, and leaves skillCollection to the
// caller. Without destroy a running skill isn't stopped and its passive ability stays. The
// instance comes by value, so it outlives the lists that drop it.
void RoleSkill::RemoveSkillHandle(InstancePtr instance, bool destroy) {
    if (!instance) return;
    if (destroy) {
        instance->Stop();
        instance->RemovePassiveAbility();
    }
    std::erase(allSkill, instance->ID());
    if (std::ranges::count(removedCollection, instance->ID()) == 0) removedCollection.push_back(instance->ID());
    instance->ClearEventHandle();
}

// Tells who still holds a skill of that id: the normal skills are asked first, then the attacks,
// then the temporary skill.
RoleSkill::InstancePtr RoleSkill::FindHeld(int id) const {
    for (const Instances* group : {&normalSkillInstance, &normalAttackInstance})
        for (const InstancePtr& instance : *group)
            if (instance && instance->ID() == id) return instance;
    return tempSkillInstance && tempSkillInstance->ID() == id ? tempSkillInstance : nullptr;
}

// Takes a skill out of use unless somebody else holds it. The caller has to empty its own place
// before. If another place holds the same instance, nothing happens; if it holds a second instance
// with the same id, that one takes over in skillCollection; if nobody does, AddSkill gets null and
// does nothing.
void RoleSkill::TakeAway(InstancePtr instance, bool destroy) {
    // A skill of another weapon may be there twice.
    if (!instance || FindRow(skillCollection, instance->ID()) != instance) return;
    const InstancePtr heir = FindHeld(instance->ID());
    if (heir == instance) return;
    Drop(std::move(instance), destroy);
    AddSkill(heir, heir && !heir->BaseData().isNormalAttack);
}

void RoleSkill::Drop(InstancePtr instance, bool destroy) {
    // The id is free from here on, which AddSkill needs for an heir.
    skillCollection.erase(instance->ID());
    RemoveSkillHandle(std::move(instance), destroy);
}

// Removed skills lose their place in addedCollection, so the next CreatSkillInstance for such an
// id makes a new one.
void RoleSkill::RefreshAddedSkill() {
    for (const int id : std::exchange(removedCollection, {})) addedCollection.erase(id);
}

// An id that is in use already isn't listed again, wherever it is held. The ids 5, 5, 6 thus give
// a group of two, and the place of an id in the group may differ from that in the row.
RoleSkillInstance* RoleSkill::AddToGroup(int id, std::vector<int>& ids, Instances& instances, bool addToSkillPool) {
    if (RoleSkillInstance* held = FindSkill(id)) return held;
    const InstancePtr instance = id != 0 ? CreatSkillInstance(id) : nullptr;
    if (!instance) return nullptr;
    ids.push_back(id);
    instances.push_back(instance);
    return AddSkill(instance, addToSkillPool);
}

RoleSkillInstance* RoleSkill::AddNormalAttack(int id) {
    return AddToGroup(id, normalAttacks, normalAttackInstance, false);
}

RoleSkillInstance* RoleSkill::AddNormalSkill(int id) { return AddToGroup(id, normalSkills, normalSkillInstance, true); }

RoleSkillInstance* RoleSkill::AddSpecialSkill(int id) {
    if (RoleSkillInstance* held = FindSkill(id)) return held;
    return id != 0 ? AddSkill(CreatSkillInstance(id), false) : nullptr;
}

// Both lists are emptied before the walk, so that FindHeld sees the other holders and not this
// group. The local copy keeps the instances alive until the end.
void RoleSkill::RemoveGroup(std::vector<int>& ids, Instances& instances) {
    const Instances removed = std::exchange(instances, {});
    // An empty place has the id 0, finds no row and is passed over by TakeAway.
    for (const int id : std::exchange(ids, {})) TakeAway(FindRow(skillCollection, id), true);
}

void RoleSkill::RemoveNormalAttackInstance() { RemoveGroup(normalAttacks, normalAttackInstance); }
void RoleSkill::RemoveNormalSkillInstance() { RemoveGroup(normalSkills, normalSkillInstance); }

// The list given must not be the group itself, which is emptied first; the callers take theirs by
// value for that reason. It must have no null in it either. A skill that is in both the old and
// the new list is stopped and then added again.
void RoleSkill::SetGroup(const Instances& given, std::vector<int>& ids, Instances& instances, bool addToSkillPool) {
    RemoveGroup(ids, instances);
    instances = given;
    for (const InstancePtr& instance : given) {
        ids.push_back(instance->ID());
        AddSkill(instance, addToSkillPool);
    }
}

void RoleSkill::SetNormalAttacks(std::span<const int> ids) { SetNormalAttacks(CreatSkillInstances(ids)); }

void RoleSkill::SetNormalAttacks(Instances instances) {
    SetGroup(instances, normalAttacks, normalAttackInstance, false);
    _Role->OnEvent(EventNotify::CurrentAttackChange, {.ObjectParam = base::ObjectRef(&instances)});
}

void RoleSkill::SetNormalSkills(Instances instances) {
    SetGroup(instances, normalSkills, normalSkillInstance, true);
    _Role->OnEvent(EventNotify::CurrentSkillChange, {.ObjectParam = base::ObjectRef(&instances)});
}

void RoleSkill::RemoveNormalSkill(int slot) {
    if (slot < 0 || slot >= std::ssize(normalSkills)) return;
    // The place is emptied and not erased, so that the skills behind it keep their numbers.
    base::At(normalSkills, slot) = 0;
    RemoveSkillHandle(std::exchange(base::At(normalSkillInstance, slot), nullptr), false);
    _Role->OnEvent(EventNotify::CurrentSkillChange, {.ObjectParam = base::ObjectRef(&normalSkillInstance)});
}

void RoleSkill::RemoveSpecialSkill(int id) { RemoveSkillHandle(FindRow(skillCollection, id), true); }

// The slot counts from 0 here. With autoExpand a group of three grows to six for slot 5, and the
// places 3 and 4 stay empty. If the rune's skill is there already, just the event is raised.
RoleSkillInstance* RoleSkill::ReplaceNormalSkill(int slot, const ClientFuWenData& rune, bool autoExpand) {
    if (slot < 0) return nullptr;
    if (slot >= std::ssize(normalSkills)) {
        if (!autoExpand) return nullptr;
        normalSkills.resize(static_cast<std::size_t>(slot) + 1);
        normalSkillInstance.resize(normalSkills.size());
    }
    InstancePtr instance = base::At(normalSkillInstance, slot);
    if (const int id = rune.data->skillID; base::At(normalSkills, slot) != id) {
        instance = CreatSkillInstance(id);
        if (!instance) return nullptr;
        instance->SetSkillRuneInfo(1, rune.data->skillIndex);
        // The new skill takes the place in the same step that gives up the old one. An empty place
        // gives null, which RemoveSkillHandle ignores.
        RemoveSkillHandle(std::exchange(base::At(normalSkillInstance, slot), instance), false);
        base::At(normalSkills, slot) = id;
        // A rune that comes again is still held from its last time, but without its handlers.
        if (std::ranges::count(removedCollection, id) > 0) skillCollection.erase(id);
        AddSkill(instance, true);
    }
    Tell(EventNotify::NormalSkillReplace, instance.get());
    return instance.get();
}

RoleSkillInstance* RoleSkill::SetTempSkill(int skillID) {
    if (skillID != tempSkill) {
        // Made before the old one is given up, so that a failure leaves the present temporary
        // skill in use.
        const InstancePtr instance = CreatSkillInstance(skillID);
        if (!instance) {
            Debug::LogError("设定的临时技能不存在");
            return nullptr;
        }
        // The member has the new skill before TakeAway looks for holders. The old one stays in use
        // if it is also a normal skill.
        TakeAway(std::exchange(tempSkillInstance, instance), false);
        tempSkill = skillID;
        // Does nothing if the skill is in use as a normal one: both places then share the
        // instance.
        AddSkill(instance, false);
        Tell(EventNotify::TempSkillUpdate, instance.get());
    }
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_ADD_TEMP_SKILL, true);
    return tempSkillInstance.get();
}

void RoleSkill::RemoveTempSkill(bool destroy) {
    if (!ContainsSkill(tempSkill)) return;
    tempSkill = 0;
    TakeAway(std::exchange(tempSkillInstance, nullptr), destroy);
    _Role->OnEvent(EventNotify::TempSkillUpdate);
}

void RoleSkill::Tell(EventNotify event, RoleSkillInstance* instance) const {
    _Role->OnEvent(event, {.ObjectParam = base::ObjectRef(instance)});
}

void RoleSkill::StopSkill(int id) {
    if (const InstancePtr instance = FindRow(skillCollection, id)) instance->Stop();
}

void RoleSkill::StopAllSkill() {
    // The list is taken out first, because OnSkillEndRuning erases from runingSkill and would
    // disturb the walk.
    for (const InstancePtr& instance : std::exchange(runingSkill, {})) instance->Stop();
}

void RoleSkill::ReleaseAllSkill() {
    // A copy again, for the same reason; here runingSkill itself isn't emptied.
    for (const InstancePtr& instance : Instances(runingSkill)) instance->Destroy();
}

void RoleSkill::ClearCoolDown(int slot, bool includePublic) {
    if (RoleSkillInstance* instance = GetCurrentSkillInstanceByIndex(slot)) instance->MakeReady();
    if (includePublic) ResetPublicCoolDown();
}

void RoleSkill::ResetPublicCoolDown() {
    publicCoolDownTimer->Cleanup();
    // The flag pairs each setting of ForbiddenSkill with one clearing, so calls without a running
    // public cool-down leave the state of the role alone.
    if (std::exchange(isPublicCooling, false)) _Role->SetStateValue(RoleStateValue::ForbiddenSkill, false);
}

void RoleSkill::OnReachPublicCoolDown(Utils::Timer&) { ResetPublicCoolDown(); }

// Starts the public cool-down, which blocks the other skills of the role for a while. Normal
// attacks, and skills with a time of 0 or less, don't start one and don't disturb one that runs.
void RoleSkill::OnSkillStart(RoleSkillInstance& instance) {
    const SkillBaseData& row = instance.BaseData();
    if (row.isNormalAttack || row.publicCoolDownTime <= 0) return;
    // A cool-down that still runs is ended first, so the new one starts from its full length and
    // the state isn't set twice.
    ResetPublicCoolDown();
    isPublicCooling = true;
    _Role->SetStateValue(RoleStateValue::ForbiddenSkill, true);
    publicCoolDownTimer->SetInterval(row.publicCoolDownTime);
    publicCoolDownTimer->Active();
    // The event carries thousandths: a time of 1.5 is told as 1500.
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SKILL_PUBLIC_CD, base::ToInt32(row.publicCoolDownTime * 1000));
}

// A normal attack counts as an attack even if it has an animation. Skills without one leave both
// times as they were.
void RoleSkill::OnSkillEnd(RoleSkillInstance& instance) {
    if (instance.BaseData().isNormalAttack)
        lastAttackEndTime = engine::Time::Now();
    else if (instance.BaseData().hasAnimation)
        lastAnimationSkillEndTime = engine::Time::Now();
}

void RoleSkill::OnSkillStartRuning(RoleSkillInstance& instance) {
    // A skill that reports its start twice is listed once, so it gets one tick per frame.
    if (std::ranges::find(runingSkill, &instance, &InstancePtr::get) == runingSkill.end())
        runingSkill.push_back(instance.shared_from_this());
}

void RoleSkill::OnSkillEndRuning(RoleSkillInstance& instance) {
    std::erase_if(runingSkill, [&](const InstancePtr& listed) { return listed.get() == &instance; });
}

bool RoleSkill::OnUpdate() {
    // A skill may end others, which moves those behind them: the walk is on a copy.
    ticked_.assign(runingSkill.rbegin(), runingSkill.rend());
    // The latest to start ticks first, and one that an earlier tick has ended is passed over. The
    // size is read anew on each round and the instance is held by a copy, because a tick may
    // release the role, and OnRelease empties ticked_.
    for (std::size_t i = 0; i < ticked_.size(); ++i)
        if (const InstancePtr instance = ticked_[i]; std::ranges::count(runingSkill, instance) > 0) instance->Tick();
    ticked_.clear();
    return true;
}

void RoleSkill::OnChangeWeapon(EventNotify, Role&, const RoleEventParam* param) {
    comboCount = 0;
    // The remainder is the branch: types 4 and 5 give 0 and 1. An event without the data of a
    // weapon resets the combo and nothing else.
    if (const auto* weapon = param ? param->ObjectParam.As<WeaponBindInfo>() : nullptr)
        UpdateRushSkill(_Role->JopType(), static_cast<std::uint8_t>(weapon->weaponType % 2));
}

void RoleSkill::OnRender(bool bIsRender) {
    // Ticks stop while the role isn't rendered. The skills stay in their groups, and the Add calls
    // below find them again instead of making new ones.
    SetUpdate(bIsRender);
    if (!bIsRender) {
        _Role->RmvEvent(EventNotify::WeaponChange, {this, &RoleSkill::OnChangeWeapon});
        _Role->Behavior().OnStateChange.Remove({this, &RoleSkill::OnStateChange});
        return;
    }
    const RoleLocalData& row = *_Role->Data().LocalDatas();
    rollSkill = row.RollID;
    for (const int id : row.AttackID) AddNormalAttack(id);
    for (const int id : row.SkillID) AddNormalSkill(id);
    ResetPublicCoolDown();
    _Role->AddEvent(EventNotify::WeaponChange, {this, &RoleSkill::OnChangeWeapon});
    _Role->Behavior().OnStateChange.Add({this, &RoleSkill::OnStateChange});
}

// Stops the running skills while the collections are still whole, then releases the scripts, and
// clears the lists last.
void RoleSkill::OnRelease() {
    StopAllSkill();
    ResetPublicCoolDown();
    // One that is on the stack is still held there, but its script has to end now.
    for (const InstancePtr& instance : std::exchange(ticked_, {})) instance->Release();
    // This also reaches skills that were removed but not yet forgotten. The collection is taken
    // out first, so that it doesn't change under the walk.
    for (const auto& [id, instance] : std::exchange(addedCollection, {})) instance->Release();
    skillCollection.clear();
    for (std::vector<int>* ids : {&removedCollection, &normalSkills, &normalAttacks, &allSkill}) ids->clear();
    for (Instances* instances : {&normalSkillInstance, &normalAttackInstance, &runingSkill}) instances->clear();
    tempSkillInstance = nullptr;
    rollSkill = rushSkill = tempSkill = comboCount = 0;
    lastAnimationSkillEndTime = lastAttackEndTime = lastExitAttackTime = 0;
}
