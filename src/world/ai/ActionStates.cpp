#include "world/ai/ActionStates.h"

#include "base/Random.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"

using base::ClassOf, base::Vec3;

namespace {

BehaviourParam CastOf(int skillID, const RoleBahaviourController& controller) {
    return Spell::CreatParam(skillID, controller.CurrentTarget(), controller.CurrentSkillDirection());
}

const SkillBaseData* SkillRow(const Role& role, int skillID) {
    return role.Skill() ? role.Skill()->GetSkillBaseData(skillID) : nullptr;
}

} // namespace

bool AiMovingState::CanMove() const { return _controller->IsMoveAvailable(); }

void AiStateIdle::Enter() {
    BaseAiState::Enter();
    _role->Behavior().Start<Idle>();
}

void AiStateRunToPoint::Enter() {
    BaseAiState::Enter();
    const Vec3 point = _role->Data().CurrentTargetPos;
    isFinished = Horizontal(point - _role->Position()).SquaredLength() <= _stopDis;
    if (!isFinished) BehaveUntilDone(ClassOf<RunToPoint>(), RunToPoint::CreatParam(point));
}

Vec3 AiStateToPoint::Steer() {
    return _role->Data().CurrentDirection = _controller->CurrentTargetPos() - _role->Position();
}

void AiStateToPoint::Enter() {
    BaseAiState::Enter();
    startVec = Horizontal(Steer());
    _role->Behavior().Start<Run>();
}

void AiStateToPoint::Update() {
    constexpr float CloseEnough = 0.1f;
    const Vec3 left = Horizontal(Steer());
    // A role whose steps are longer than that gets past the point instead.
    if (left.Length() > CloseEnough && base::Dot(left, startVec) > 0) return;
    _role->Motion().Move(left);
    _role->Data().CurrentDirection = {};
    isFinished = true;
}

void AiStateRunToTarget::Enter() {
    BaseAiState::Enter();
    currentTarget = _controller->CurrentMoveTarget;
    stopDis = base::Random::Range(stopDisMin, stopDisMax);
    if (currentTarget) Behave(ClassOf<RunToTarget>(), RunToTarget::CreatParam(currentTarget));
}

void AiStateRunToTarget::Update() {
    if (!CanMove() || !IsAvailable(currentTarget.Get())) return GiveUp();
    isFinished |= Horizontal(currentTarget->Position() - _role->Position()).SquaredLength() <= stopDis;
}

void AiStateDirectionMove::Enter() {
    BaseAiState::Enter();
    _role->Behavior().Start<Run>();
}

void AiStateRotate::Enter() {
    BaseAiState::Enter();
    BehaveUntilDone(ClassOf<RotateBySpeed>(), RotateBySpeed::CreatParam(_role->Data().CurrentDirection, nullptr));
}

void AiStatePlayAnimation::SetData(std::string animationName, int eventID, int effect, int sound, bool dontEnd) {
    clip = PlayAnimation::CreatParam(std::move(animationName), eventID, effect, sound, dontEnd);
}

void AiStatePlayAnimation::Enter() {
    BaseAiState::Enter();
    BehaveUntilDone(ClassOf<PlayAnimation>(), clip);
}

bool AiStateUseSkill::StateAvailable() {
    const SkillBaseData* row = SkillRow(*_role, _controller->CurrentUseSkill);
    return row && (row->isNormalAttack ? _controller->IsAttackAvailable() : _controller->IsSkillAvailable());
}

void AiStateUseSkill::Enter() {
    BaseAiState::Enter();
    const SkillBaseData* row = SkillRow(*_role, _controller->CurrentUseSkill);
    if (!row) return GiveUp();
    BehaveUntilDone(row->isNormalAttack ? ClassOf<AttackSpell>() : ClassOf<SkillSpell>(),
                    CastOf(_controller->CurrentUseSkill, *_controller));
}

bool AiStateRushAttack::StateAvailable() { return _controller->IsAttackAvailable(); }

void AiStateRushAttack::Enter() {
    constexpr float WellWithin = 0.3f;
    BaseAiState::Enter();
    ITargetable* target = _controller->CurrentTarget();
    const SkillBaseData* row = SkillRow(*_role, _controller->CurrentUseSkill);
    if (!target || !row) return GiveUp();
    _role->Behavior().Start({this, &AiStateRushAttack::FinishRush}, ClassOf<Rush>(),
                            Rush::CreatParam(target, row->spellDistance + target->GetTargetRadius() - WellWithin));
}

void AiStateRushAttack::FinishRush() {
    BehaveUntilDone(ClassOf<AttackSpell>(), CastOf(_controller->CurrentUseSkill, *_controller));
}

bool AIStateRoll::StateAvailable() {
    return !_role->GetStateValue(RoleStateValue::ForbiddenRoll) &&
           (_role->GetStateValue(RoleStateValue::ComboAttack) || _controller->IsFree());
}

void AIStateRoll::Enter() {
    BaseAiState::Enter();
    BehaveUntilDone(ClassOf<SkillSpell>(), CastOf(base::Deref(_role->Skill()).RollSkillID(), *_controller));
}

bool AiStateChuJue::StateAvailable() { return _controller->IsChuJueAvailable(); }

void AiStateChuJue::Enter() {
    BaseAiState::Enter();
    BehaveUntilDone(ClassOf<ChuJue>(), ChuJue::CreatParam(TargetRole));
}
