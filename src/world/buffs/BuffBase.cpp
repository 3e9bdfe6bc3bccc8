/*
 * Runs one buff on one role, from Active through UpdateTime to DeActive. _role, _data and
 * _localData must be set before Active, which uses them unchecked. What the helpers change on the
 * role is recorded in states_, changedAtts_, anchored_ or undo_, and DeActive works these off. The
 * values stand in currentValues, whose entry 0 is also kept as lifeTime, and a kind turns the
 * others into attributes in ApplyAtts. The kinds at the end build on this by calling the Active of
 * their base first.
 */
#include "world/buffs/BuffBase.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "engine/core/Time.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillAttObject.h"
#include "world/skills/SkillConfig.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

void BuffBase::Init(Role& role) { _role = &role; }

void BuffBase::SetBuffData(const BuffInfo& info) {
    mSkillID = info._skillID;
    mSkillIndex = info._skillIndex;
    mSkillWeaponType = info._skillWeaponType;
    buffSource = info._source;
}

void BuffBase::SetValues(std::vector<float> values) {
    lifeTime = base::At(values, 0);
    currentValues = std::move(values);
}

// Goes through the other overload so that a change at index 0 reaches lifeTime, too: indexes {0,
// 2} with {5, 0.3} turn {3, 1, 0.2} into {5, 1, 0.3} and the life into 5. Empty lists, or lists of
// unequal length, change nothing.
void BuffBase::SetValues(std::span<const int> posIndex, std::span<const float> values) {
    if (posIndex.empty() || posIndex.size() != values.size()) return;
    std::vector<float> changed = currentValues;
    for (std::size_t i = 0; i < values.size(); ++i) base::At(changed, posIndex[i]) = values[i];
    SetValues(std::move(changed));
}

int BuffBase::IntValue(std::size_t index) const { return base::ToInt32(Value(index)); }
Role* BuffBase::SourceRole() const { return buffSource.As<Role>(); }
float BuffBase::ProgressTime() const { return engine::Time::Now() - startTime; }
void BuffBase::ResetTime() { startTime = engine::Time::Now(); }

void BuffBase::Active() {
    active = true;
    endless_.reset();
    overlay_ = 0;
    // Named with its class because a kind's own ResetState counts as being given again;
    // BuffJuShiBingShuang would add a stack.
    BuffBase::ResetState();
    states_ = StateValueChanger(_role);
    if (const auto element = static_cast<ElementType>(_data->elementType); element > ElementType::None) {
        _role->SetElementValue(element, true);
        AtEnd([this, element] { _role->SetElementValue(element, false); });
    }
    if (_data->negativeEffectType == ::BuffData::Controlling) Raise(RoleStateValue::Under_Control);
    // This calls into the kind, so whatever its ApplyAtts reads must be set before it calls
    // BuffBase::Active.
    ApplyAtts();
}

void BuffBase::DeActive() {
    active = false;
    // The states go before undo_ runs: an undo may ask whether the role still has a state, as in
    // LetGoAtEnd, and would take this buff's own mark for that of another.
    states_.RecoverAllStateValue();
    const bool hadAtts = !changedAtts_.empty();
    RecoverAtts();
    for (const int effectID : std::exchange(anchored_, {}))
        _role->Ele<RoleBuff>()->RemoveBuffEffect(BuffType(), effectID, 0, true);
    for (const auto& undo : std::exchange(undo_, {})) base::Guard("end of a buff", undo);
    if (hadAtts) LimitHP(); // last: others hear of it
}

void BuffBase::ResetState() {
    ResetTime();
    isFinished = false;
}

// Must store the old giver and values before they are overwritten. If {0, 0.3} runs and {5, 0.5}
// comes, the first is kept in endless_; a further {4, 0.6} finds a life above 0 and leaves it
// there. A new endless buff drops it, being endless itself.
void BuffBase::ResetState(const BuffInfo& info, std::vector<float> values) {
    if (base::At(values, 0) <= 0) {
        endless_.reset();
    } else if (lifeTime <= 0) {
        endless_.emplace(BuffData().id, buffSource);
        endless_->_skillID = mSkillID;
        endless_->_skillIndex = mSkillIndex;
        endless_->_skillWeaponType = mSkillWeaponType;
        endless_->allValue = currentValues;
    }
    SetBuffData(info);
    SetValues(std::move(values));
    ResetState();
    // Before Active there is nothing to renew. A ResetState that has already renewed does no harm,
    // since RenewAtts takes back before it adds.
    if (active) RenewAtts();
}

// The seconds count from startTime, which stays: with 2 gone, SetLife(3) leaves 1. Value 0 stays
// as well.
void BuffBase::SetLife(float seconds) {
    lifeTime = seconds;
    endless_.reset();
}

void BuffBase::UpdateTime() {
    if (lifeTime <= 0 || ProgressTime() < lifeTime) return;
    isFinished = true;
    OnTimeEnd();
    // OnTimeEnd may have ended the buff, hence the look at active. Otherwise a stored endless buff
    // takes over, and the reset below clears isFinished, so that this object goes on.
    if (!active || !endless_ || !_role->Ele<RoleBuff>()->Outlasts(endless_->_buffID)) return;
    const BuffInfo info = *std::exchange(endless_, std::nullopt);
    SetBuffData(info);
    SetValues(info.allValue);
    BuffBase::ResetState(); // a kind would count it as given again
    RenewAtts();
}

void BuffBase::ChangeAtt(std::uint32_t key, float value) {
    // An infinite or undefined amount could not be taken back by adding its negative.
    if (value == 0 || !std::isfinite(value) || Battle::IsPVPBattle()) return;
    _role->Attribute().AddFlowAttr(key, value);
    changedAtts_.emplace_back(key, value);
}

void BuffBase::RecoverAtts() {
    for (; !changedAtts_.empty(); changedAtts_.pop_back())
        _role->Attribute().AddFlowAttr(changedAtts_.back().first, -changedAtts_.back().second);
}

// Taking back first makes new values replace the old ones: going from 0.3 to 0.5 leaves 0.5 and
// not 0.8.
void BuffBase::RenewAtts() {
    RecoverAtts();
    ApplyAtts();
}

// With a maximum raised from 1000 to 1200 and 1100 HP, the end of the buff leaves HP above the
// maximum. The event carries the HP from before and then what GetHP gives after SetHP.
void BuffBase::LimitHP() const {
    RoleAttribute& attributes = _role->Attribute();
    const float hp = attributes.GetHP();
    if (hp <= attributes.GetMaxHP()) return;
    attributes.SetHP(hp);
    _role->OnEvent(EventNotify::HPChange, {.FloatParam = hp, .FloatParam2 = attributes.GetHP()});
}

void BuffBase::Handle(RoleValueType valueType, ValueHandleType handleType, HandleValue handle) {
    _role->ValueCenter().AddValueHandle(valueType, handleType, handle);
    AtEnd([this, valueType, handle] { _role->ValueCenter().Remove(valueType, handle); });
}

void BuffBase::Listen(EventNotify event, OnRoleEventNotify listener) {
    _role->AddEvent(event, listener);
    AtEnd([this, event, listener] { _role->RmvEvent(event, listener); });
}

void BuffBase::Overlay(float fadeIn, float fadeOut) {
    const int material = LocalData().buffRes1;
    if (material == 0) return;
    _role->Body().AddMaterial(material, 0, fadeIn, fadeOut);
    EndsOverlay(material, fadeOut);
}

void BuffBase::EndsOverlay(int material, float fadeOut) {
    overlay_ = material;
    // When this runs, active is already false but overlay_ still names the material; the next
    // Active clears it.
    AtEnd([this, material, fadeOut] {
        if (!_role->Ele<RoleBuff>()->HasOverlay(material)) _role->Body().RemoveMaterial(material, fadeOut);
    });
}

TransformObject& BuffBase::Anchor() const {
    return _role->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(base::ToInt32(LocalData().buffData1)));
}

Vec3 BuffBase::AnchorPoint() const { return Anchor().TransformPoint(AnchorOffset()); }

void BuffBase::FollowAnchor(int uniqueID) const {
    if (EffectObject* effect = FindEffect(uniqueID)) effect->SetFollowTrans(&Anchor(), AnchorOffset(), false);
}

void BuffBase::ShowAtAnchor(int effectID) {
    if (effectID == 0) return;
    // Noted by effect id, which is what RemoveBuffEffect takes; the unique id serves only to
    // attach the effect.
    anchored_.push_back(effectID);
    FollowAnchor(_role->Ele<RoleBuff>()->AddBuffEffect(BuffType(), effectID, 0, AnchorPoint(), {}));
}

void BuffBase::RemoveAtAnchor(int effectID) {
    // Acts only if this buff still has the effect on its list, and leaves no entry for DeActive to
    // remove again.
    if (std::erase(anchored_, effectID) > 0) _role->Ele<RoleBuff>()->RemoveBuffEffect(BuffType(), effectID, 0, false);
}

std::shared_ptr<const SkillAttObject> BuffBase::SkillAttOf(const Role& role, int skillID) {
    const auto own = role.Skill() ? role.Skill()->GetSkillAtt(skillID) : nullptr;
    return own ? own : std::make_shared<SkillAttObject>();
}

HarmInfo::Ptr BuffBase::CreatSkillHarmInfo(float harmPer, float harmValue) const {
    HarmInfo::Ptr info = _role->CreatHarmInfo();
    info->harmType = HarmType::Skill;
    info->skillID = mSkillID;
    info->harmPer = harmPer;
    info->harm = harmValue;
    info->harmSourceObj = buffSource;
    if (const auto& skill = SkillConfig::Instance().GetBaseData(mSkillID)) info->hitEffectID = skill->hitEffectID;
    info->skillAtt = SkillAttOf(*_role, mSkillID);
    // skillAtt is never null here, as SkillAttOf falls back to an empty one. An addition of 40 and
    // 10 with a harmValue of 25 gives a skillValue of 65 and a skilladd of 10.
    const auto [skillValue, skilladd] = info->skillAtt->GetAddition(0);
    info->skillValue = skillValue + harmValue; // what is fixed in a skill's harm stands here
    info->skilladd = skilladd;
    return info;
}

void BuffBase::HarmAround(float radius, float harmPer, float harmValue) const {
    constexpr float Height = 20;
    Battle::Harm(CreatSkillHarmInfo(harmPer, harmValue), TargetCollector::Instance().FindEnemy(*_role, radius, Height));
}

const HarmInfo* BuffBase::HarmOf(std::span<const base::Variant> pars) {
    return pars.empty() ? nullptr : pars[0].As<HarmInfo>();
}

void BuffOneEffect::Active() {
    // Has to come first, as it sets overlay_ to 0 and would wipe what Overlay notes.
    BuffBase::Active();
    ShowAtAnchor(LocalData().buffEffect1);
    Overlay(1, 1);
}

void BuffMuiltyEffect::Active() {
    BuffOneEffect::Active();
    const ::BuffLocalData& look = LocalData();
    RoleBuff* buffs = _role->Ele<RoleBuff>();
    // The index picks the entry in all four lists and goes to AddBuffEffect, so the undo must hand
    // over the same one.
    for (int i = 0; i < std::ssize(look.bindLoopEffect); ++i) {
        const int id = base::At(look.bindLoopEffect, i);
        EffectObject* effect = FindEffect(buffs->AddBuffEffect(BuffType(), id, i, {}, {}));
        if (!effect) continue;
        AtEnd([this, buffs, id, i] { buffs->RemoveBuffEffect(BuffType(), id, i, true); });
        _role->Body().BindEffect(effect, static_cast<CHILD_EFFECT_POINT>(base::At(look.bindType, i)),
                                 Vec3(base::At(look.bindPosOffset, i)), Vec3(base::At(look.bindAngleOffset, i)));
    }
}

// Value 0 is the life, so key i takes value i + 1: keys {7, 9} with values {10, 0.2, 5} add 0.2 to
// 7 and 5 to 9.
void BuffAttChangeOnce::ApplyAtts() {
    const std::vector<float>& keys = BuffData().reserveValueArry;
    for (std::size_t i = 0; i < keys.size(); ++i) ChangeAtt(base::ToUInt32(keys[i]), Value(i + 1));
}

void BuffLoopEffect::Active() {
    BuffAttChangeOnce::Active();
    ShowAtAnchor(LocalData().buffEffect1);
    Overlay(1, 1);
}
