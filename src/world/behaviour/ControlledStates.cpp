/*
 * Runs the states in which a role casts, rushes, falls, waits or is held by something else.
 * SetData stores the parameters before Enter uses them; Update then reports through isFinished and
 * enable whether the state goes on, and Exit cleans up. Overrides call their base first, then Hold
 * role states or LetGo of them early. Spell and Rush leave the work to a Skill and Born to a
 * RoleActionBorn, and follow their progress.
 */
#include "world/behaviour/ControlledStates.h"

#include "world/body/RoleAnimation.h"
#include "world/body/RoleRotation.h"
#include "world/content/skills/classic/SkillRush.h"
#include "world/motion/RoleActionBorn.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/Skill.h"

using engine::Time;
using Value = RoleStateValue;

void Spell::SetData(const BehaviourParam& param) {
    currentSkillID = param.IntParam;
    currentTarget = param.TargetParam;
    currentDirection = param.VecParam;
}

bool Spell::IsUsedOnce() const { return currentSkill->SKillUseType() == Skill_Use_Type::Once; }

void Spell::Enter() {
    RoleSkill* skills = _role->Skill();
    currentSkill = nullptr;
    if (skills) currentSkill = skills->ActiveSkill(currentSkillID, currentTarget.Get(), currentDirection);
    // Leaves before the base Enter, so a cast that didn't start takes no control and Spell holds
    // no states for it.
    if (!currentSkill) {
        isFinished = true;
        return;
    }
    ControlledState::Enter();
    _role->Rotate().StopRotate();
    isWaiting = isBack = false;
    if (IsUsedOnce()) Hold({Value::ForbiddenAttack});
}

void Spell::Update() {
    enable = static_cast<bool>(currentSkill);
    if (!enable) return;
    isBack = currentSkill->SpellBack();
    isWaiting = currentSkill->SpellWait();
    if (isBack) EndControl();
    // The ban on attacks ends early in the back-swing or while the skill waits, so that an attack
    // can follow on.
    if (isBack || isWaiting) LetGo({Value::ForbiddenAttack});
    isFinished = currentSkill->SpellFinish() || currentSkill->Finished();
    // A finished skill may no longer be enabled; counting it as enabled lets the state end as
    // finished rather than as cut off.
    enable = isFinished || currentSkill->Enable();
}

// A skill that ends with its animation is finished or broken by how that went. Another is broken
// only if neither cast nor animation succeeded; otherwise it runs on without this state.
// currentSkill is kept for GetSkill.
void Spell::Exit() {
    ControlledState::Exit();
    currentTarget = nullptr;
    // The end of a use may begin the next one, in this very state.
    const base::Ref<Skill> skill = currentSkill;
    if (skill) skill->SpellAniEnd();
    // SpellAniEnd may have ended the skill itself, so the reference is tested a second time.
    if (!skill) return;
    if (skill->AnimationOverEnd())
        skill->SpellAniSuccess() ? skill->Finish() : skill->Break();
    else if (!skill->SpellSuccess() && !skill->SpellAniSuccess())
        skill->Break();
}

// Relies on currentSkill, which Enter therefore sets before it calls the base.
void Spell::OnStartControl() {
    ControlledState::OnStartControl();
    if (currentSkill->IgnoreHitBev()) Hold({Value::IgnoreHitBev});
}

void Spell::OnEndControl() {
    ControlledState::OnEndControl();
    LetGo({Value::IgnoreHitBev});
}

void AttackSpell::Enter() {
    Spell::Enter();
    Hold({Value::ComboAttack});
}

void SkillSpell::OnStartControl() {
    Spell::OnStartControl();
    if (IsUsedOnce()) Hold({Value::ForbiddenSkill});
}

void SkillSpell::OnEndControl() {
    Spell::OnEndControl();
    LetGo({Value::ForbiddenSkill});
}

void Rush::SetData(const BehaviourParam& param) {
    target = param.TargetParam;
    stopDis = param.FloatParam;
}

void Rush::Enter() {
    ControlledState::Enter();
    _role->Rotate().StopRotate();
    skill = nullptr;
    RoleSkill* skills = _role->Skill();
    // No skills, no cast or a skill of another class all give null, and Update then finishes the
    // state at its first beat.
    auto* rush =
        dynamic_cast<SkillRush*>(skills ? skills->ActiveSkill(skills->RushSkill(), target.Get(), {}) : nullptr);
    if (rush) rush->stopDis = stopDis;
    skill = rush;
    startTime = Time::Now();
    Hold({Value::ForbiddenAttack});
}

void Rush::Update() {
    constexpr float MostTime = 2.5f;
    isFinished = !skill || skill->SpellFinish() || Time::Now() - startTime >= MostTime;
}

// A rush cut short or timed out leaves its skill running, so it is broken here unless its
// animation succeeded.
void Rush::Exit() {
    ControlledState::Exit();
    if (skill && !skill->SpellAniSuccess()) skill->Break();
}

void Fall::Enter() {
    ControlledState::Enter();
    Hold({Value::Invincible});
    _role->Animation().PlayAnimation("xialuo", 0.1f, 1, true);
}

void IdleWaitResponse::Enter() {
    ControlledState::Enter();
    Hold({Value::ForbiddenAttack, Value::ForbiddenSkill, Value::ForbiddenChuJue});
    startWaitTime = Time::Now();
    _role->Animation().PlayAnimation(_role->Data().ModeData.idleAni, 0.1f, 1, false);
}

void IdleWaitResponse::Update() { isFinished = Time::Now() - startWaitTime > 1; }

void Daze::Enter() {
    BeControledState::Enter();
    Hold({Value::Static});
    Reel();
}

void Daze::Reel() {
    isHurt = false;
    _role->Animation().PlayAnimation("xuanyun", 0.2f, 1, false);
}

void Daze::DazeHurt() {
    isHurt = true;
    _role->Animation().PlayAnimation("shouji_xuanyun", 0, 1, true);
}

// isHurt tells the flinch from the reeling; only the end of a flinch leads back to Reel, which
// clears it.
void Daze::Update() {
    if (isHurt && _role->Animation().HasEnded()) Reel();
}

void Frozen::Enter() {
    BeControledState::Enter();
    _role->Animation().Pause();
    Hold({Value::Static});
}

// Undoes the Pause of Enter; without it the role would stay motionless after thawing.
void Frozen::Exit() {
    BeControledState::Exit();
    _role->Animation().Continue();
}

// The type is set before Active, so that the action has it when it starts.
void Born::Enter() {
    BeControledState::Enter();
    auto& birth = _role->GetAction<RoleActionBorn>();
    birth.bornType = bornType;
    birth.Active();
}

void Born::Update() {
    const auto& birth = _role->GetAction<RoleActionBorn>();
    enable = birth.Enable();
    isFinished = birth.IsFinished();
}

// Also stops a birth that was broken off before its end.
void Born::Exit() {
    BeControledState::Exit();
    _role->GetAction<RoleActionBorn>().DeActive();
}
