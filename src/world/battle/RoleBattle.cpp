/*
 * Carries a harm record through to its outcome for the role that is hit. Hurt works out the loss,
 * takes it from the HP, shows the hit, remembers it, lets the role die and, if it still lives,
 * pushes it about through the behaviour states. HP changes made here go through SetHp, which tells
 * the role's listeners. Handlers and listeners run in the middle of these steps and may release
 * the role, which is why IsRelease and the references are tested again between them. Death comes
 * back in through Die, which picks the behaviour that plays it.
 */
#include "world/battle/RoleBattle.h"

#include "base/Numbers.h"
#include "base/Random.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "ui/panels/PanelManager.h"
#include "world/battle/AttCalculate.h"
#include "world/battle/Battle.h"
#include "world/battle/ClientDamageManager.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/input/InputManager.h"
#include "world/roles/HurtRuleConfig.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/roles/RoleValueHandleCenter.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"

using base::Vec3;
using enum RoleStateValue;

namespace {

// Handed to HitUpDie as its distance, the same for each such death; the force of the death varies
// beside it.
constexpr float DeathLaunchDistance = 5;

bool IsControlled(const Role* role) { return role && Man::Input()->CurrentControlObject().As<Role>() == role; }

// Rounds up, so a harm of 12.3 is shown as 13.
std::string NumberOf(float value) { return std::to_string(base::ToInt64(std::ceil(value))); }

// Without a source or its skills the level is 1. With skill 0, or one that isn't found, the
// source's own level stands in: a role of level 30 gives 30.
float SkillLevel(const Role* source, int skillID) {
    const RoleSkill* skills = source ? source->Skill() : nullptr;
    if (!skills) return 1;
    // A buff names none. One that the role has put away since counts as well; for others the look-up logs a warning.
    const RoleSkillInstance* instance = skillID != 0 ? skills->FindAddedSkill(skillID) : nullptr;
    if (!instance && skillID != 0) instance = skills->GetSkillInstance(skillID);
    return static_cast<float>(instance ? instance->Level() : source->Level());
}

} // namespace

// Either state or the attribute is enough, so ending one of them doesn't make the role movable
// while another lasts.
bool RoleBattle::IsBaTi() const {
    return _Role->GetStateValue(BaTi) || _Role->GetStateValue(IgnoreHitBev) ||
           _Role->Attribute().GetAttrByIndex(EnumComAttr_BATI) > 0;
}

// The state needs its full name here, because the bare one would find this method.
bool RoleBattle::Invincible() const {
    return _Role->GetStateValue(RoleStateValue::Invincible) || _Role->Attribute().GetAttrByIndex(EnumComAttr_GOD) > 0;
}

// The harm is remembered before TryDie, so whatever runs at the death can already ask for its
// source and skill. React tests for release and death itself, as TryDie may bring about either.
void RoleBattle::Hurt(HarmInfo& harmInfo) {
    HandleHarmCalculate(harmInfo);
    if (IsRelease()) return;
    CreatHitEffect(harmInfo);
    SetLastHarmInfo(harmInfo);
    TryDie();
    React(harmInfo);
}

// An early return ends the calculation only: Hurt still goes on to the effect, the memory of the
// harm and the reaction. The roles are held as references and tested after each round of handlers,
// while own is used only before the first of them.
void RoleBattle::HandleHarmCalculate(HarmInfo& info) {
    if (Invincible()) return;
    const RoleAttribute& own = _Role->Attribute();
    const base::Ref<Role> role = _Role, source = info.harmSourceObj.As<Role>();
    bool isCrit = false;
    float harm = 0;
    // Pure harm passes by armour and crit. With harm 50, Luck 1, harmPer 0.1 and 1000 maximum HP
    // it comes to 50 + 100 = 150. A negative harmPer counts as 0.
    if (info.harmType == HarmType::Pure)
        harm = info.harm * Luck() + std::max(info.harmPer, 0.0f) * own.GetMaxHP();
    else if (!info.skillAtt)
        return ClientLogic::Debug::Log("harm is not pure,but skillatt data is empty:");
    else
        harm = AttCalculate::CalculateSkillHarmValue(
            isCrit, {.attack = info.attackerAtt.attack,
                     .armbreak = info.attackerAtt.armbreak,
                     .crit = info.attackerAtt.crit,
                     .critHarm = info.attackerAtt.critdamage,
                     .skillLevel = SkillLevel(source.Get(), info.skillID),
                     .skillRate = info.harmPer,
                     .skillvalue = info.skillValue,
                     .skilladd = info.skilladd,
                     .arm = own.GetAttrByIndex(EnumComAttr_ARMOR),
                     .critresist = own.GetAttrByIndex(EnumComAttr_CRITRESIST),
                     .critesistHarm = own.GetAttrByIndex(EnumComAttr_CRITDAMAGERESIST)});

    // Any handler or listener from here on may end either role.
    const base::Variant record[] = {base::ObjectRef(&info)};
    // The attacker's handlers go first and the victim's work on their result, so swapping the two
    // lines can change the harm.
    if (source) harm = source->ValueCenter().GetHandledValue(RoleValueType::LastHarmOther, harm, record);
    if (role) harm = role->ValueCenter().GetHandledValue(RoleValueType::LastHarm, harm, record);
    // Handlers may return anything. What isn't finite or lies below 0 becomes 0, so a harm can't
    // turn into healing here.
    if (!std::isfinite(harm) || harm < 0) harm = 0;
    // The attacker hears of a harm of 0 too, whereas the victim's GetHarm event below needs more
    // than 0. It also comes before the HP is taken, so its listeners still see the old HP.
    if (RoleBattle* attacker = source && role ? source->Ele<RoleBattle>() : nullptr)
        attacker->OnHurtSomeone(harm, info, *role);
    if (role) RemoveHP(harm, isCrit, false, source.Get());
    if (role && harm > 0)
        role->OnEvent(EventNotify::GetHarm, {.ObjectParam = record[0].ToObject(), .FloatParam = harm});
    // Runs for a harm of 0 as well, and even when a role has gone in the meantime.
    info.OnLastHarm(info, harm);
    // What was thrown back isn't thrown back again.
    if (role && source && source != role && harm > 0 && info.harmPhysicalType != HarmPhysicalType::Return)
        buffFanShang.Raise(*source, harm);
}

void RoleBattle::CreatHitEffect(const HarmInfo& harmInfo) {
    Battle::CreatHitEffect(harmInfo, *_Role, _Role->Body().BodyMaterialType());
}

// Copies single fields, since the record belongs to the caller and may not outlast the call.
void RoleBattle::SetLastHarmInfo(const HarmInfo& harmInfo) {
    lastHarmSkillID = harmInfo.skillID;
    lastHarmSource = harmInfo.harmSourceObj;
    lastHarmSourcePos = harmInfo.harmSourcePoint;
    lastHitDis = harmInfo.hitDis;
    lastHitHeight = harmInfo.hitHeight;
    lastHitElementType = harmInfo.elementType;
}

// RecoverHP is asked only once the HP is used up. An answer above 0 becomes the new HP, otherwise
// the role dies. With Cant_Dead the role stays at its HP of 0 or less and the handlers aren't
// asked.
void RoleBattle::TryDie() {
    if (IsRelease() || _Role->GetStateValue(Cant_Dead) || _Role->HP() > 0) return;
    if (const float saved = _Role->ValueCenter().GetHandledValue(RoleValueType::RecoverHP, 0); saved > 0)
        SetHp(saved);
    else
        _Role->Die();
}

void RoleBattle::OnHurtSomeone(float harm, HarmInfo& info, Role& harmTarget) {
    _Role->OnEvent(EventNotify::HarmTarget,
                   {.ObjectParam = base::ObjectRef(&info), .RoleParam = &harmTarget, .FloatParam = harm});
}

// The event goes out before the count rises: at the third kill a listener still reads 2 from
// KillCount.
void RoleBattle::OnKillSomeone(Role& killTarget, const base::ObjectRef& killer) {
    _Role->OnEvent(EventNotify::KillEnemy, {.ObjectParam = killer, .RoleParam = &killTarget});
    ++killCount;
}

// An unchanged value raises no event. The event carries the old HP and the value asked for, which
// isn't read back from the attributes.
void RoleBattle::SetHp(float value) {
    const float old = _Role->HP();
    if (value == old) return;
    _Role->Attribute().SetHP(value);
    _Role->OnEvent(EventNotify::HPChange, {.FloatParam = old, .FloatParam2 = value});
}

// A change of -7.9 takes 7 points, and one of -0.6 takes none and raises no event. NaN is dropped,
// as it would spoil the HP for good.
void RoleBattle::AddHP(float value) {
    if (!std::isnan(value)) SetHp(_Role->HP() + std::trunc(value));
}

// Takes a fraction, not a number out of 100: 0.5 of 1000 maximum HP sets 500. Nothing is cut to
// whole points here.
void RoleBattle::SetHPByPecent(float pecent) { SetHp(_Role->Attribute().GetMaxHP() * pecent); }

// The number shows when the controlled role is the victim, the attacker or the leader of the
// attacker, so hits by his partners count as his. Values of 0 or less do nothing, so this can't
// heal.
void RoleBattle::RemoveHP(float value, bool baoji, bool pojia, const Role* source) {
    if (value <= 0) return;
    if (IsControlled(_Role) || (source && (IsControlled(source) || IsControlled(source->Partner().Leader()))))
        ShowRemoveHPUI(value, baoji, pojia);
    AddHP(-value);
}

void RoleBattle::ShowRemoveHPUI(float value, bool baoji, bool /*pojia*/) const {
    PanelManager* panels = PanelManager::Current();
    if (!panels) return;
    const ClientDamageManager& c = ClientDamageManager::Instance();
    // The Hit colours are for the controlled role being struck, the Hurt colours for any other
    // victim; a crit takes the Crit pair of the same side.
    const auto [bottom, top] = IsControlled(_Role) ? baoji ? std::pair(c.CritHitColor_Bottom, c.CritHitColor_Top)
                                                           : std::pair(c.HitColor_Bottom, c.HitColor_Top)
                               : baoji ? std::pair(c.CritHurtColor_Bottom, c.CritHurtColor_Top)
                                                   : std::pair(c.HurtColor_Bottom, c.HurtColor_Top);
    panels->CloneHurtNum(NumberOf(value), bottom, top, {}, _Role->Body().HeadPosition(), baoji);
}

void RoleBattle::PvPHarm(float value, bool baoji, bool /*shanbi*/, std::uint32_t resID, std::uint32_t targetID) const {
    if (Man::Roles()->IsCurrentRole(resID) || Man::Roles()->IsCurrentRole(targetID))
        ShowRemoveHPUI(value, baoji, false);
}

// Shown only when the current role is the one healed, while PvPHarm also accepts it as the source.
void RoleBattle::ShowHealHPUI(float value, std::uint32_t /*resID*/, std::uint32_t targetID) const {
    PanelManager* panels = PanelManager::Current();
    if (!panels || !Man::Roles()->IsCurrentRole(targetID)) return;
    const ClientDamageManager& c = ClientDamageManager::Instance();
    panels->CloneHealNum(NumberOf(value), c.HealColor_Bottom, c.HealColor_Top, _Role->ID(), true);
}

void RoleBattle::React(const HarmInfo& harmInfo) {
    if (IsRelease() || _Role->IsDead()) return;
    // The difference points from the source of the harm to the role, so a positive distance pushes
    // away: source at x = 1 and role at x = 3 give +2 along x.
    HurtBehaviour(harmInfo.hitType, harmInfo.hitDis, harmInfo.hitHeight, _Role->Position() - harmInfo.harmSourcePoint);
}

std::optional<RoleBattle::Push> RoleBattle::PushOf(HitType hitType, float hDis, float vDis,
                                                   Vec3 sourceDirection) const {
    const bool standsFast = _Role->GetStateValue(Static) && !_Role->Behavior().IsState<Daze>(); // the dazed flinch
    if (hitType == HitType::None || IsBaTi() || _Role->GetStateValue(RoleStateValue::Invincible) || standsFast)
        return std::nullopt;
    // Height is taken out before normalizing, so a blow from above or below pushes no less far
    // along the ground.
    const Vec3 direction = Horizontal(sourceDirection).Normalized();
    // A stuck role only flinches on the spot under heavier blows. A normal one keeps its distance
    // and falls through to the next line.
    if (_Role->GetStateValue(Stuck) && hitType != HitType::Normal) return Push{HitType::Normal, 0, 0, direction};
    // A scale of 1 leaves the size alone but settles the sign, so the distance handed out isn't
    // below 0.
    return Push{hitType, hDis, vDis, direction}.Scaled(1);
}

// A distance of -3 scaled by 0.5 gives 1.5 with the direction reversed. The height is scaled too
// but keeps its sign.
RoleBattle::Push RoleBattle::Push::Scaled(float scale) const {
    return {hitType, std::abs(distance * scale), height * scale, distance * scale < 0 ? -direction : direction};
}

// A role held by an earlier blow gives false, so the next blow can replace that state. A frozen
// one gives true without moving.
bool RoleBattle::FlinchIfHeld() {
    if (!_Role->GetStateValue(Under_Control) || _Role->GetStateValue(Under_Hit_Control)) return false;
    if (Daze* daze = _Role->Behavior().CurrentAs<Daze>()) daze->DazeHurt();
    return true;
}

// The rule is looked up by the type that PushOf returns, which may be weaker than the one passed
// in. FlinchIfHeld comes after the test of the rule because it can play the flinch, and a blow
// without a rule should show nothing.
void RoleBattle::HurtBehaviour(HitType hitType, float hDis, float vDis, Vec3 sourceDirection) {
    const std::optional<Push> blow = PushOf(hitType, hDis, vDis, sourceDirection);
    if (!blow) return;
    const auto& rule = HurtRuleConfig::Instance().GetData(blow->hitType, hitBevType);
    if (!rule || FlinchIfHeld()) return;
    const auto [type, distance, height, direction] = blow->Scaled(rule->disScale);
    // The rule's lastHitType decides the reaction, not the type of the blow. Down and fly share
    // one path; types other than these and Normal end without a reaction. A normal blow to a role
    // in the air, or just touching ground, keeps it in HitFly instead of standing it up in
    // HitBack.
    if (rule->lastHitType == HitType::Hit_Down || rule->lastHitType == HitType::Hit_Fly)
        HandleFlyHitBev(distance, height, direction);
    else if (rule->lastHitType != HitType::Normal)
        return;
    else if (_Role->GetStateValue(Hit_Flying) || _Role->GetStateValue(Hit_FlyTouchGround))
        _Role->Behavior().Start<HitFly>(HitFly::CreatParam(distance, direction, height));
    else
        _Role->Behavior().Start<HitBack>(HitBack::CreatParam(distance, direction));
}

// Daze and Frozen are dealt with first, as starting a hit state would break them off. A role in a
// hit state that isn't standing goes to HitFly. The word class makes Frozen name the behaviour
// even beside an enumerator of that name.
void RoleBattle::HandleNormalHitBev(float hDis, float vDis, Vec3 direction) {
    RoleBehaviour& behaviour = _Role->Behavior();
    if (behaviour.IsState<class Frozen>()) return;
    if (Daze* daze = behaviour.CurrentAs<Daze>()) return daze->DazeHurt();
    if (const HitState* hit = behaviour.CurrentAs<HitState>(); hit && !hit->IsStand())
        behaviour.Start<HitFly>(HitFly::CreatParam(hDis, direction, vDis));
    else
        behaviour.Start<HitBack>(HitBack::CreatParam(hDis, direction));
}

void RoleBattle::HandleDownHitBev(float hDis, float /*vDis*/, Vec3 direction) {
    _Role->Behavior().Start<HitDown>(HitDown::CreatParam(hDis, direction));
}

// The height matters only to a role already flying; the first launch through HitUp takes just
// distance and direction.
void RoleBattle::HandleFlyHitBev(float hDis, float vDis, Vec3 direction) {
    if (_Role->GetStateValue(Hit_Flying))
        _Role->Behavior().Start<HitFly>(HitFly::CreatParam(hDis, direction, vDis));
    else
        _Role->Behavior().Start<HitUp>(HitUp::CreatParam(hDis, direction));
}

// The reason is stored before the killer is told, so listeners to the kill can read it.
void RoleBattle::Die(const DieInfo& info) {
    lastDieReason = info.dieReason;
    if (const Role* killer = info.killer.As<Role>()) {
        RoleBattle* battle = killer->Ele<RoleBattle>();
        if (!battle) return;
        battle->OnKillSomeone(*_Role, info.killer);
        // Listeners to the kill may have released this role, and its behaviour must not be touched
        // after that.
        if (IsRelease()) return;
    }
    RoleBehaviour& behaviour = _Role->Behavior();
    switch (info._dieType) {
    case DieType::None:
        return _Role->Destroy();
    case DieType::Animation:
        behaviour.Start<AnimationDie>();
        return;
    case DieType::Ragdoll:
        if (ShowDieEffects(info)) behaviour.Start<RagdollDie>(RagdollDie::CreatParam(info._force));
        return;
    // The effect has to come before Destroy, since it is placed by the role's position and body.
    case DieType::Effect:
        if (CreatDieEffect(info._dieEffectID)) _Role->Destroy();
        return;
    case DieType::LieDown:
        behaviour.Start<LayDownDie>();
        return;
    case DieType::WaitAnimation:
        behaviour.Start<WaitAnimationOverDie>();
        return;
    case DieType::HitUp:
        if (ShowDieEffects(info)) behaviour.Start<HitUpDie>(HitUpDie::CreatParam(DeathLaunchDistance, info._force));
        return;
    }
}

// The element's own effect is bound to the chest in addition to the one the death names. Only the
// latter decides the result, and an ID of 0 counts as success because nothing was asked for.
bool RoleBattle::ShowDieEffects(const DieInfo& info) {
    if (info.ranType != ElementType::None)
        if (const auto impact = ImpactConfig::Instance().GetElementImpactData(info.ranType))
            _Role->Body().BindEffect(impact->dieEffectID, CHILD_EFFECT_POINT::CHEST);
    return info._dieEffectID == 0 || CreatDieEffect(info._dieEffectID);
}

// The random turn is about the vertical axis of the body, so the effect keeps the body's tilt
// while its heading varies.
bool RoleBattle::CreatDieEffect(int effectID) {
    const engine::Node* body = _Role->Body().RoleTrans();
    if (!body) return false;
    const base::Quat turn = base::Quat::Euler(0, base::Random::Range(0.0f, 360.0f), 0);
    Man::Effect()->SimpleCreatEffect(effectID, _Role->Position(), body->Rotation() * turn);
    return true;
}

// The hurt type stays 0 until OnRender reads it from the role's row. With lastSlient false, a role
// that spawns silenced announces it at its first update.
void RoleBattle::OnSpwan() {
    lastHarmSkillID = lastDieReason = hitBevType = killCount = 0;
    lastHitDis = lastHitHeight = 0;
    lastHitElementType = ElementType::None;
    lastSlient = false;
}

// Listeners left in the list would be called for harm in a later life of this element.
void RoleBattle::OnRelease() {
    buffFanShang.Clear();
    lastHarmSource = {};
}

// Flags in the row only switch states on; a false one leaves the state as it is, and hiding the
// role undoes nothing. Without a row, updates aren't asked for here either.
void RoleBattle::OnRender(bool bIsRender) {
    const auto& row = _Role->Data().LocalDatas();
    if (!bIsRender || !row) return;
    hitBevType = row->HurtType;
    if (!row->IsTarget) _Role->SetStateValue(IgnorFight, true);
    if (row->BornBaTi) _Role->SetStateValue(BaTi, true);
    if (row->IsStatic) _Role->SetStateValue(Static, true);
    SetUpdate(true);
}

bool RoleBattle::OnUpdate() {
    const bool silenced =
        _Role->Attribute().GetAttrByIndex(EnumComAttr_SILENT) > 0 || _Role->GetStateValue(ForbiddenSkill);
    // The new value is stored before the event goes out, so a listener that asks IsSilenced gets
    // the same answer as the event carries.
    if (std::exchange(lastSlient, silenced) != silenced)
        _Role->OnEvent(EventNotify::SpellSlientChange, {.BoolParam = silenced});
    return true;
}

void RoleBattle::OnScene(const MapInfo&, int type) {
    if (type == SceneLeft) killCount = 0;
}
