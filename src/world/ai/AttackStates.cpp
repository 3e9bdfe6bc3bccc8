#include "world/ai/AttackStates.h"

#include "engine/core/Time.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueController.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/motion/Ground.h"
#include "world/motion/WayOnBoard.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/targeting/TargetFinder.h"

using base::ClassOf;

void AiApproachState::Enter() {
    BaseAiState::Enter();
    currentState = State::None;
    target = _controller->CurrentTarget();
}

bool AiApproachState::CheckTransition() {
    const bool mayLeave = currentState == State::Approach && (minChaseTime <= 0 || LiveTime() > minChaseTime);
    return (mayLeave && TryAny(approachTransition)) || BaseAiState::CheckTransition();
}

bool AiApproachState::LoseTarget() const { return !IsAvailable(target.Get()); }
bool AiApproachState::TargetChanged() const { return target.Life() != base::Ref(_controller->CurrentTarget()).Life(); }

bool AiApproachState::TargetWithin(float distance) const {
    return !target || GroundGap(_role->Position(), *target) <= distance;
}

void AiApproachState::Approach() {
    currentState = State::Approach;
    if (target) Behave(ClassOf<RunToTarget>(), RunToTarget::CreatParam(target));
}

template<class Waiting>
void AiApproachState::StartWait() {
    currentState = State::Wait;
    startWaitTime = engine::Time::Now();
    _role->Behavior().Start<Waiting>();
}

template<class Cast>
void AiApproachState::UpdateWait() {
    constexpr float Patience = 1;
    if (_role->Behavior().IsState<Cast>())
        currentState = State::Spell;
    else if (engine::Time::Now() - startWaitTime > Patience || _role->Behavior().Empty())
        isFinished = true;
}

bool AiStateGoUseSkill::TakeSkill() {
    skillID = _controller->CurrentUseSkill;
    const SkillBaseData* row = _role->Skill() ? _role->Skill()->GetSkillBaseData(skillID) : nullptr;
    if (!row) return false;
    spellDis = row->spellDistance;
    spellAngle = row->spellAngle;
    isNormalAttack = row->isNormalAttack;
    return true;
}

bool AiStateGoUseSkill::OwnsSkill() const { return _role->Skill()->ContainsSkill(skillID); }

bool AiStateGoUseSkill::IsSpellAvailable() const {
    return isNormalAttack ? _controller->IsAttackAvailable() : _controller->IsSkillAvailable();
}

bool AiStateGoUseSkill::FacesTarget() const {
    constexpr float AnyAngle = 180, Slack = 0.1f;
    if (!target || spellAngle >= AnyAngle) return true;
    const base::Vec3 toward = Horizontal(target->Position() - _role->Position());
    // There is no turning to one that stands on the same spot.
    return toward == base::Vec3::Zero || base::Angle(toward, _role->Body().Forward()) <= spellAngle + Slack;
}

bool AiStateGoUseSkill::StateAvailable() {
    target = _controller->CurrentTarget();
    if (!TakeSkill() || !IsSpellAvailable()) return false;
    return spellDis <= 0 || (target && (TargetInSpellDis() || _controller->IsMoveAvailable()));
}

void AiStateGoUseSkill::Enter() {
    AiApproachState::Enter();
    if (!TakeSkill()) return GiveUp();
    if (spellDis > 0 && !TargetInSpellDis()) return Approach();
    InReach();
}

void AiStateGoUseSkill::InReach() {
    if (FacesTarget()) return StartSpell();
    currentState = State::Roate;
    Behave(ClassOf<RotateBySpeed>(), RotateBySpeed::CreatParam({}, target->GetTargetTrans()));
}

void AiStateGoUseSkill::StartSpell() {
    currentState = State::Spell;
    if (!target) return GiveUp();
    BehaveUntilDone(isNormalAttack ? ClassOf<AttackSpell>() : ClassOf<SkillSpell>(),
                    Spell::CreatParam(skillID, target, {}));
}

void AiStateGoUseSkill::Update() {
    if (currentState == State::Approach) {
        if (AutoChangeTarget && TargetChanged()) return BehaviourFinish();
        if (LoseTarget() || !_controller->IsMoveAvailable() || !OwnsSkill()) return GiveUp();
        if (TargetInSpellDis()) FacesTarget() && !IsSpellAvailable() ? GiveUp() : InReach();
    } else if (currentState == State::Roate) {
        if (LoseTarget() || !OwnsSkill()) return GiveUp();
        if (FacesTarget()) IsSpellAvailable() ? StartSpell() : GiveUp();
    }
}

void AiStateGoUseSkillPVP::InReach() { StartWait<IdleWaitResponse>(); }

void AiStateGoUseSkillPVP::Update() {
    if (currentState == State::Approach) {
        if (!_controller->IsMoveAvailable()) return GiveUp();
        if (TargetChanged()) return AutoChangeTarget ? BehaviourFinish() : GiveUp();
        if (LoseTarget() || !OwnsSkill()) return GiveUp();
        if (TargetInSpellDis()) IsSpellAvailable() ? InReach() : GiveUp();
        return;
    }
    if (currentState == State::Wait) UpdateWait<SkillSpell>();
    if (const RoleBevSate* cast = _role->Behavior().CurrentState(); currentState == State::Spell)
        isFinished |= !cast || cast->Finished();
}

int AIStateGoUseComboAttack::ChainLength() const {
    return _role->Skill() ? static_cast<int>(_role->Skill()->NormalAttacks().size()) : 0;
}

float AIStateGoUseComboAttack::Reach() const {
    return base::Deref(_role->Skill()->GetCurrentAttackInstanceByIndex(currentIndex)).BaseData().spellDistance;
}

bool AIStateGoUseComboAttack::TargetInSpellDis() const {
    return !target || (TargetWithin(Reach()) && FightTools::IsWayOpen(*_role, *target, Reach()));
}

/// Never without a rush skill, nor from a raft over its edge: then it runs all the way.
bool AIStateGoUseComboAttack::TargetInRushDis() const {
    if (rushToTargetDis == 0 || _role->Skill()->RushSkill() <= 0 || !TargetWithin(rushToTargetDis)) return false;
    if (TargetInSpellDis()) return true;
    const engine::Node* carrier = CarrierOf(*_role);
    const base::Vec3 here = _role->Position(), goal = target->Position();
    return !TargetWithin(Reach()) && std::ranges::find(rushedInVain_, target) == rushedInVain_.end() &&
           !(carrier && LeadsOverEdge(*carrier, here, Horizontal(goal - here), goal));
}

bool AIStateGoUseComboAttack::StateAvailable() {
    target = _controller->CurrentTarget();
    currentIndex = 0;
    return target && ChainLength() > 0 && (TargetInSpellDis() || _controller->IsMoveAvailable()) &&
           _controller->IsAttackAvailable();
}

void AIStateGoUseComboAttack::Enter() {
    AiApproachState::Enter();
    currentIndex = 0;
    ChainLength() > 0 ? Begin() : BehaviourFinish();
}

void AIStateGoUseComboAttack::Begin() {
    if (!TargetInRushDis()) return Approach();
    TargetInSpellDis() ? Attack() : StartRush();
}

void AIStateGoUseComboAttack::Attack() {
    currentState = State::Spell;
    rushedInVain_.clear();
    Behave(ClassOf<AttackSpell>(),
           Spell::CreatParam(_role->Skill()->GetCurrentAttackIDByIndex(currentIndex), target, {}));
}

void AIStateGoUseComboAttack::StartRush() {
    currentState = State::Rush;
    Behave(ClassOf<Rush>(), Rush::CreatParam(target, Reach()));
}

void AIStateGoUseComboAttack::Update() {
    if (ChainLength() == 0) return BehaviourFinish();
    if (currentIndex >= ChainLength()) currentIndex = 0;
    if (currentState == State::Approach) UpdateApproach();
    if (currentState == State::Rush && !IsEnd()) UpdateRush();
    if (currentState == State::Wait && !IsEnd()) UpdateWait<AttackSpell>();
    if (currentState == State::Spell && !IsEnd()) UpdateSpell();
}

void AIStateGoUseComboAttack::UpdateApproach() {
    const bool staysThere = _role->GetStateValue(RoleStateValue::Static) && TargetInSpellDis();
    if (!staysThere && !_controller->IsMoveAvailable()) return GiveUp();
    if (LoseTarget() || (LeavesForOthers() && TargetChanged())) return BehaviourFinish();
    if (!TargetInSpellDis() && !TargetInRushDis()) return;
    if (!_controller->IsAttackAvailable()) return GiveUp();
    TargetInSpellDis() ? Attack() : StartRush();
}

void AIStateGoUseComboAttack::UpdateRush() {
    // The rush itself keeps the role from moving and attacking.
    if (LoseTarget()) return BehaviourFinish();
    if (_role->Behavior().IsState<Rush>()) return;
    if (!_controller->IsMoveAvailable() || !_controller->IsAttackAvailable()) return GiveUp();
    if (TargetInSpellDis()) return Attack();
    rushedInVain_.push_back(target);
    Approach();
}

void AIStateGoUseComboAttack::UpdateSpell() {
    constexpr float NextTargetSearch = 1; // beyond the reach
    if (const auto* blow = _role->Behavior().CurrentAs<AttackSpell>(); blow && !blow->IsWaiting() && !blow->IsBack())
        return;
    if (!_controller->IsAttackAvailable()) return GiveUp();
    if (currentIndex + 1 == ChainLength()) return BehaviourFinish();
    ++currentIndex;
    if (LoseTarget() || !TargetInSpellDis()) {
        _controller->TargetFinder().FindEnemyTarget();
        const TargetList near = _controller->TargetFinder().GetEnemyTargetInDis(Reach() + NextTargetSearch);
        const auto next = std::ranges::find_if(
            near, [this](const auto& enemy) { return FightTools::IsWayOpen(*_role, *enemy, Reach()); });
        if (next == near.end()) return BehaviourFinish();
        target = *next;
    }
    Attack();
}

bool AIStateGoUseComboAttack::CheckTransition() {
    return (currentState == State::Spell && TryAny(attackTransition)) || AiApproachState::CheckTransition();
}

void AIStateGoUseComboAttackPVP::Begin() { TargetInSpellDis() ? Attack() : Approach(); }
void AIStateGoUseComboAttackPVP::Attack() { StartWait<IdleWaitResponseAttack>(); }

bool AiStateGoChuJue::StateAvailable() { return _controller->IsChuJueAvailable(); }

void AiStateGoChuJue::Enter() {
    AiApproachState::Enter();
    const ChuJueController& waiting = ChuJueController::Instance();
    target = victim = waiting.HaveAvailableRole() ? waiting.ClosetAvailableRole() : waiting.ClosetRole();
    if (!waiting.HaveWaitRole()) return;
    if (!victim) return GiveUp(); // those that wait are out of sight
    waiting.HaveAvailableRole() ? StartAction() : Approach();
}

void AiStateGoChuJue::StartAction() {
    currentState = State::Spell;
    Behave(ClassOf<ChuJue>(), ChuJue::CreatParam(victim));
}

void AiStateGoChuJue::Update() {
    if (currentState == State::Approach) {
        if (!victim || victim->IsDead() || !victim->Behavior().IsState<ChuJueWait>()) return GiveUp();
        if (TargetWithin(ChuJueController::Reach)) StartAction();
    }
    isFinished |= currentState == State::Spell && _controller->IsFree();
}
