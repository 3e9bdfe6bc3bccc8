/*
 * Presses of the attack and skill buttons are just marked in currentInpuValue; OnUpdate reads the
 * stick or the keys and hands over to RoleControl, which tries attack, skill and move in an order
 * that depends on the role's state. Events and state changes of the role come in beside this,
 * reset comboCount and refresh the skill bar. The offer of a ChuJue is renewed or withdrawn in the
 * same update, and lastChuJueAvailable tells whether one stands. Commands may release the role, so
 * controlRole and Skills() are asked anew after them.
 */
#include "world/input/PlayerFightInput.h"

#include "base/Format.h"
#include "base/Log.h"
#include "common/gestures/TouchController.h"
#include "engine/device/Application.h"
#include "engine/device/Input.h"
#include "presentation/stages/WorldAccess.h"
#include "script/host/UIEventManager.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/ChuJueController.h"
#include "world/battle/ChuJueStates.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/qte/QTEBase.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/PlayerSkill.h"
#include "world/skills/RoleClientFuWen.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillConfig.h"

using base::ClassOf;
using base::Vec2;
using base::Vec3;
using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;
using Value = RoleStateValue;

namespace {

// OnLoadRole and OnUnloadRole both walk this list, so a type added here is also removed again. It
// needs a case in OnRoleEvent as well, or it falls to the default and does nothing.
constexpr EventNotify HeardEvents[]{EventNotify::WeaponChange,      EventNotify::CurrentSkillChange,
                                    EventNotify::SpellSlientChange, EventNotify::ChuJueStart,
                                    EventNotify::ChuJueEnd,         EventNotify::TempSkillUpdate};
constexpr float UsualReach = 5; // of an attack without a row

} // namespace

void PlayerFightInput::OnInit() {
    JoystickInput::OnInit();
    // Gives slots 0 to 5, so RuneButton (4) and TempButton (5) are also slots that the loop in
    // TrySkill asks for.
    currentInpuValue.SetAmount(SKILL_AMOUNT);
    chuJueTouch = std::make_shared<Touch4Direction>();
    chuJueTouch->autoReset = true;
    chuJueTouch->touchDirection = TouchDirection::Down;
    chuJueTouch->SetIgnoredArea(0, 0, StickWidth, StickHeight); // who steers down doesn't mean the monster
    if (joyStickUI) joyStickUI->FadeOut();
}

// The touch check holds a callback bound to this object, so a standing offer has to be withdrawn
// before the object goes.
void PlayerFightInput::OnRelease() {
    EndOffer();
    if (isSilenced_) TellOfSilence(false); // his role may be gone before it can tell
}

void PlayerFightInput::OnSceneEnter(const MapInfo&) {
    ResetInputValue();
    ResetetCurrentSkillUI();
}

void PlayerFightInput::OnSceneExit(const MapInfo&) {
    EndOffer();
    if (joyStickUI) joyStickUI->FadeOut();
}

void PlayerFightInput::OnEnable(bool on) {
    // Clears the marks and the direction, so that a button held at this moment does not act when
    // the input is enabled again.
    if (!on) ResetInputValue();
    JoystickInput::OnEnable(on);
}

// Whatever is added here has to be removed in OnUnloadRole. The skill bar hears of silence just
// when the new role differs from what it was last told: with isSilenced_ true, a role that has no
// RoleBattle counts as not silenced and raises one event with false.
void PlayerFightInput::OnLoadRole(Role& role) {
    role.Behavior().OnStateChange.Add({this, &PlayerFightInput::OnStateChange});
    for (const EventNotify type : HeardEvents) role.AddEvent(type, {this, &PlayerFightInput::OnRoleEvent});
    const auto* battle = role.Ele<RoleBattle>();
    if (const bool isSilenced = battle && battle->IsSilenced(); isSilenced != isSilenced_) TellOfSilence(isSilenced);
    ResetetCurrentSkillUI();
}

void PlayerFightInput::OnUnloadRole(Role& role) {
    role.Behavior().OnStateChange.Remove({this, &PlayerFightInput::OnStateChange});
    for (const EventNotify type : HeardEvents) role.RmvEvent(type, {this, &PlayerFightInput::OnRoleEvent});
}

void PlayerFightInput::OnRoleEvent(EventNotify type, Role&, const RoleEventParam* param) {
    switch (type) {
    case EventNotify::WeaponChange:
        comboCount = 0;
        // A new weapon brings other skills too, so the bar is refreshed as for a changed skill.
        [[fallthrough]];
    case EventNotify::CurrentSkillChange:
        ResetetCurrentSkillUI();
        break;
    case EventNotify::SpellSlientChange:
        TellOfSilence(param && param->BoolParam);
        break;
    case EventNotify::TempSkillUpdate:
        // An update without a parameter ends the press of TempButton, as TrySkill would otherwise
        // go on asking for the temporary skill while the button counts as held.
        if (!param) currentInpuValue.EndPress(TempButton);
        break;
    case EventNotify::ChuJueStart:
    case EventNotify::ChuJueEnd:
        if (PanelManager* panels = PanelManager::Current()) panels->ShowControl(type == EventNotify::ChuJueEnd);
        break;
    default:
        break;
    }
}

// The count and the target outlive a change into AttackSpell and one into or out of
// IdleWaitResponseAttack, so a chain goes on from blow to blow. A change from AttackSpell to Run,
// for example, sets comboCount to 0 and drops the target.
void PlayerFightInput::OnStateChange(StateKind before, StateKind next) {
    const StateKind betweenBlows = ClassOf<IdleWaitResponseAttack>();
    if (before == betweenBlows || next == betweenBlows || next == ClassOf<AttackSpell>()) return;
    comboCount = 0;
    if (controlRole) controlRole->Data().CurrentSkillTarget = nullptr;
}

void PlayerFightInput::TellOfSilence(bool isSilenced) {
    isSilenced_ = isSilenced;
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SKILL_FORBID, isSilenced);
}

void PlayerFightInput::ResetInputValue() {
    currentInpuValue.Reset();
    if (joyStickUI) joyStickUI->ResetControl();
    currrentMoveDirection = {};
    EndOffer();
}

// The slot update goes out first and in any battle; cooldowns follow just outside PVP and for a
// role with normal skills. All slots are updated at once before each skill reports its own times,
// so the order matters: the other way round the general update would come on top of the single
// ones.
void PlayerFightInput::ResetetCurrentSkillUI() {
    constexpr std::uint8_t AllSlots = 255;
    if (!controlRole) return;
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SKILL_SOLT_UPDATE, -1);
    // Skills() is asked after the event above, whose listeners may have released the role.
    if (Battle::IsPVPBattle() || !Skills() || Skills()->NormalSkillInstance().empty()) return;
    const RoleSkill::Instances skills = Skills()->NormalSkillInstance(); // scripts may change them meanwhile
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SKILL_CD_UPDATE, AllSlots, 1, 1);
    for (const auto& skill : skills) {
        if (!skill) continue;
        base::Log::Info(base::Format(
            "instance.Index:{0}, instance.CoolDownTime:{1}, instance.SKillCDProgress:{2},LeftCoolDownTime:{3}",
            skill->Index(), skill->CoolDownTime(), skill->SKillCDProgress(), skill->LeftCoolDownTime()));
        UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SKILL_CD_UPDATE2, skill->Index(), skill->LeftCoolDownTime(),
                              skill->CoolDownTime());
    }
}

RoleSkill* PlayerFightInput::Skills() const { return controlRole ? controlRole->Skill() : nullptr; }
// False without a role, so a negated test such as !Is(Value::ForbiddenRoll) would pass then.
// StartRoll and OnUpdate therefore test controlRole as well.
bool PlayerFightInput::Is(RoleStateValue value) const { return controlRole && controlRole->GetStateValue(value); }

void PlayerFightInput::SwitchWeapon(int) { Client::Command().ChangeWeapon(); }

void PlayerFightInput::OnClickSelectFuWen(int id) {
    if (auto* runes = controlRole ? controlRole->Ele<RoleClientFuWen>() : nullptr) runes->UseFuWen(id);
}

// The roll takes the motion that RoleControl stored last, so a call from a button uses the
// direction of the latest update.
void PlayerFightInput::StartRoll() {
    if (controlRole && !Is(Value::ForbiddenRoll) && !Battle::IsPVPBattle())
        controlRole->AI().StartRoll(nullptr, currentInpuValue.motion);
}

void PlayerFightInput::OnUpdate() {
    currrentMoveDirection = joyStickUI ? joyStickUI->GetCurrentDirection() : Vec2();
    // Keys come after the stick, because ReadKeys overwrites the direction that the stick gave.
    if (UsesKeys()) ReadKeys();
    if (!controlRole || controlRole->IsDead()) EndOffer();
    if (controlRole && (Battle::IsPVPBattle() || !Is(Value::Under_Control))) RoleControl();
}

void PlayerFightInput::ReadKeys() {
    currrentMoveDirection = engine::Input::Get().KeyAxes().Normalized();
    // The exchange stores the new state and yields the old one, so the fade commands go out just
    // on the update in which the keys go down or up, not while they are held.
    const bool isHeld = currrentMoveDirection != Vec2(), wasHeld = std::exchange(inDirectionKey, isHeld);
    Client::Command().SetMotionDirection(WorldDirection(currrentMoveDirection));
    if (isHeld != wasHeld) isHeld ? Client::Command().ControlFadeIn() : Client::Command().ControlFadeOut();
}

void PlayerFightInput::RoleControl() {
    if (Client::IsServerMap()) {
        // Sends as long as the old or the new direction is not zero. Letting go of the stick thus
        // sends one zero to stop the role, and once that is stored, a resting stick sends nothing
        // more.
        if (Client::Command().GetMotionDirection() != Vec3::Zero || currrentMoveDirection != Vec2())
            Client::Command().SetMotionDirection(WorldDirection(currrentMoveDirection));
        return;
    }
    UpdateChuJue();
    // Offering or withdrawing a ChuJue may have released the role.
    if (!controlRole) return;
    // Has to come before the roll and the branches below, since roll, attack, skill and move all
    // read motion.
    controlRole->Data().CurrentDirection = currentInpuValue.motion = WorldDirection(currrentMoveDirection);
    if (engine::Application::Get().isEditor && engine::Input::Get().WasKeyPressed(' ')) StartRoll();
    if (controlRole) {
        const RoleBehaviour& behaviour = controlRole->Behavior();
        // A running role tries the attack before the skill and needs no new move. During
        // AttackSpell the skill comes first, so it can break into a chain. In other states a busy
        // role takes no input.
        if (behaviour.IsCurrentState<Run>()) {
            if (!TryAttack()) TrySkill();
        } else if (behaviour.IsCurrentState<AttackSpell>()) {
            AttackInput();
        } else if (!Is(Value::Busy)) {
            IdleInput();
        }
    }
    // Comes after the branches, as TrySkill still needs the start of a press in this update.
    currentInpuValue.ResetSkillStartValue();
}

void PlayerFightInput::IdleInput() {
    if (!TryAttack() && !TrySkill()) TryMove();
}

void PlayerFightInput::AttackInput() {
    constexpr float ComboSearchMargin = 1;
    // TrySkill can change the state even when it returns false, so the state is checked again.
    // Skills() is null without a role and has to be tested before controlRole is dereferenced.
    if (TrySkill() || !Skills() || !controlRole->Behavior().IsCurrentState<AttackSpell>()) return;
    const Spell* spell = controlRole->Behavior().CurrentAs<Spell>();
    if (!spell) return;
    // The next blow is taken while the spell waits or is in its back phase. Without one, the back
    // phase can be cut short by moving, but the waiting phase cannot.
    if (!currentInpuValue.attack || !(spell->IsWaiting() || spell->IsBack())) {
        if (spell->IsBack()) TryMove();
        return;
    }
    // With three normal attacks the count goes from 0 to 1 and 2; the next press makes it 3, which
    // sets it back to 0 and starts the chain anew.
    if (++comboCount >= std::ssize(Skills()->NormalAttacks())) {
        comboCount = 0;
        return StartChain();
    }
    const SkillBaseData* row = Skills()->GetSkillBaseData(Skills()->GetCurrentAttackIDByIndex(comboCount));
    // A row with a spellDistance of 3 searches up to 4; without a row the search ends at
    // UsualReach, 5, with no margin.
    ITargetable* target =
        Skills()->SelectTarget(row ? row->spellDistance + ComboSearchMargin : UsualReach, currentInpuValue.motion);
    Skills()->Attack(comboCount, target, currentInpuValue.motion);
}

// True means that the press was taken, not that a blow began: StartChain may find no attack, and
// the caller still tries neither skill nor move in this update.
bool PlayerFightInput::TryAttack() {
    if (!Skills() || !Skills()->IsAttackAvalible() || !currentInpuValue.attack || Battle::IsPVPBattle()) return false;
    StartChain();
    return true;
}

// Expects Skills() not to be null, which both callers have tested. The search goes 8 beyond the
// reach of the first blow: with a reach of 3 it covers 11. A target of radius 1 at distance 6 is
// farther than 3 + 1, so the role rushes to it; at 3.5 it strikes at once. Without a target it
// strikes in the direction of motion.
void PlayerFightInput::StartChain() {
    constexpr float RushDistance = 8;
    RoleSkill& skills = *Skills();
    if (skills.NormalAttackInstance().empty()) return;
    const RoleSkillInstance* first = skills.GetCurrentAttackInstanceByIndex(0);
    const float reach = first ? first->BaseData().spellDistance : UsualReach;
    ITargetable* target = skills.SelectTarget(first ? reach + RushDistance : RushDistance, currentInpuValue.motion);
    if (target && FightTools::GetTargetDistanceXZ(*controlRole, *target) > reach + target->GetTargetRadius())
        controlRole->AI().StartRushAttack(skills.GetCurrentAttackIDByIndex(0), target);
    else
        skills.Attack(0, target, currentInpuValue.motion);
}

// A slot needs a press that is both started and still held, and a skill that has an animation; one
// that is refused lets the loop go on to the next slot. Buttons 4 and 5 are thus tried first as
// normal skills and then for their second meaning, which needs just a held button. In PVP the
// slots are skipped, but those two are still asked.
bool PlayerFightInput::TrySkill() {
    const InputValue& input = currentInpuValue;
    for (int slot = 0; slot < SKILL_AMOUNT && !Battle::IsPVPBattle(); ++slot) {
        if (!input.IsPressTrigged(slot) || !input.IsPress(slot) || !Skills()) continue;
        const RoleSkillInstance* skill = Skills()->GetCurrentSkillInstanceByIndex(slot);
        if (skill && skill->BaseData().hasAnimation && Skills()->UseSkillByID(skill->ID(), input.motion)) return true;
    }
    // Looked up at each use, since the attempt before may have released the role. Null as well
    // when its skills are not a PlayerSkill.
    const auto player = [&] { return dynamic_cast<PlayerSkill*>(Skills()); };
    if (input.IsPress(RuneButton) && player() && player()->UseSkillByID(player()->CommonSkill(), input.motion))
        return true;
    return input.IsPress(TempButton) && player() && player()->UseSkillByID(player()->TempSkill(), input.motion);
}

bool PlayerFightInput::TryMove() {
    if (!controlRole || !controlRole->CanMove() || currentInpuValue.motion == Vec3::Zero) return false;
    controlRole->AI().StartDirectionMove();
    // Starting the move may release the role, hence the second test.
    if (controlRole) controlRole->Data().CurrentSkillTarget = nullptr;
    return true;
}

// Acts on changes alone: from unavailable to available it offers once, and while that lasts
// nothing is repeated. A role that is busy with a ChuJue counts as having none available, so a
// standing offer is withdrawn.
void PlayerFightInput::UpdateChuJue() {
    const bool isFinishing = controlRole->Behavior().IsCurrentState<ChuJue>() && Is(Value::Busy);
    const bool isAvailable = !isFinishing && ChuJueController::Instance().HaveAvailableRole();
    if (std::exchange(lastChuJueAvailable, isAvailable) != isAvailable) isAvailable ? OfferChuJue() : WithdrawChuJue(0);
}

void PlayerFightInput::OfferChuJue() {
    TouchController::Instance().StartCheck({this, &PlayerFightInput::TouchSuccess}, {}, chuJueTouch);
    const Role* victim = ChuJueController::Instance().ClosetAvailableRole();
    // The time shown is that of the nearest victim's ChuJueWait, or 0 when there is no victim or
    // it is in another state.
    const auto* waiting = victim ? victim->Behavior().CurrentAs<ChuJueWait>() : nullptr;
    QTEBase::ShowMonsterSlideDown(true, waiting ? waiting->WaitTime() : 0);
}

void PlayerFightInput::WithdrawChuJue(float time) {
    TouchController::Instance().StopCheck(chuJueTouch);
    // Set here too, because EndOffer and TouchSuccess withdraw outside UpdateChuJue. The next
    // update can then offer again if a victim is available.
    lastChuJueAvailable = false;
    QTEBase::ShowMonsterSlideDown(false, time);
}

// The current behaviour and skills are stopped before the ChuJue begins. The victim is looked up
// after that and the role tested again, as stopping may have changed either. A swipe while the
// role is under control or already in ChuJue is ignored and leaves the offer standing.
void PlayerFightInput::TouchSuccess() {
    if (!controlRole || Is(Value::Under_Control) || controlRole->Behavior().IsCurrentState<ChuJue>()) return;
    controlRole->Behavior().Stop(false);
    if (Skills()) Skills()->StopAllSkill();
    WithdrawChuJue(1);
    QTEBase::ShowSlideEvaluateEffect(QTEBase::QTEEvaluate::QE_Good);
    Role* victim = ChuJueController::Instance().ClosetAvailableRole();
    if (victim && controlRole) controlRole->AI().StartChuJue(victim);
}
