/*
 * Turns AI scripts and direct commands for one role into states of a single AiStateMachine. Play
 * installs a script and starts it; OnUpdate then drives it through Think or, without a running
 * script, updates the machine alone and falls back to idle. Commands store their target, skill or
 * point first and change the state afterwards, so the state finds its input at entry. Since a step
 * may end the script, a Ref to it is tested again between steps.
 */
#include "world/ai/RoleBahaviourController.h"

#include "base/Log.h"
#include "resources/tables/WithRow.h"
#include "world/ai/ActionStates.h"
#include "world/ai/BaseAI.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkill.h"
#include "world/targeting/TargetFinder.h"

using base::Vec3;
using Names = AiStateDefine;
using enum RoleStateValue;

namespace {

// Gives null for a name it doesn't build, such as DefaultRotate or DefaultRoll. StateMachine()
// brings ready-made states for those, and GetDefaultState hands the null on to its caller.
std::unique_ptr<BaseAiState> NewDefaultState(std::string_view name, bool forPlayer) {
    if (name == Names::DefaultIdle) return std::make_unique<AiStateIdle>();
    if (name == Names::DefaultRunToPoint) return std::make_unique<AiStateRunToPoint>(forPlayer ? 0 : 0.2f);
    if (name == Names::DefaultSpell) return std::make_unique<AiStateUseSkill>();
    if (name == Names::DefaultRushAttack) return std::make_unique<AiStateRushAttack>();
    if (name == Names::DefaultRunDirction) return std::make_unique<AiStateDirectionMove>();
    if (name == Names::DefaultPlayAnimation) return std::make_unique<AiStatePlayAnimation>();
    if (name == Names::DefaultChuJue) return std::make_unique<AiStateChuJue>();
    return nullptr;
}

} // namespace

RoleBahaviourController::RoleBahaviourController()
    : targetFinder(std::make_unique<::TargetFinder>()), aiSwitcher({this, &RoleBahaviourController::OnAIActive}) {}

// Defaulted here because the header only declares the types behind the unique_ptr members, and
// destroying them needs the full types.
RoleBahaviourController::~RoleBahaviourController() = default;

bool RoleBahaviourController::OnCreate() {
    targetFinder->Init(*_Role);
    return true;
}

// Made at its first use, since a role doesn't know its kind while it is constructed.
AiStateMachine& RoleBahaviourController::StateMachine() {
    if (stateMachine) return *stateMachine;
    stateMachine = std::make_unique<AiStateMachine>(*_Role, *this);
    const bool isPlayer = _Role->IsPlayer();
    const auto add = [&](std::string_view name, std::unique_ptr<BaseAiState> state = nullptr) {
        stateMachine->AddSate(name, state ? std::move(state) : NewDefaultState(name, isPlayer), true);
    };
    for (const auto name :
         {Names::DefaultIdle, Names::DefaultRunToPoint, Names::DefaultPlayAnimation, Names::DefaultSpell})
        add(name);
    add(Names::DefaultRotate, std::make_unique<AiStateRotate>());
    add(Names::DefaultToPoint, std::make_unique<AiStateToPoint>());
    // Other kinds start without these five. GetDefaultState can still add the first three later,
    // but not roll or run-to-target.
    if (isPlayer) {
        for (const auto name : {Names::DefaultRushAttack, Names::DefaultRunDirction, Names::DefaultChuJue}) add(name);
        add(Names::DefaultRoll, std::make_unique<AIStateRoll>());
        add(Names::DefaultToTarget, std::make_unique<AiStateRunToTarget>(0, 0));
    }
    return *stateMachine;
}

BaseAiState* RoleBahaviourController::GetDefaultState(std::string_view name) {
    if (BaseAiState* known = StateMachine().GetState(name)) return known;
    auto state = NewDefaultState(name, false);
    return state ? &stateMachine->AddSate(name, std::move(state), false) : nullptr;
}

BaseAiState* RoleBahaviourController::CurrentState() { return StateMachine().CurrentState(); }
void RoleBahaviourController::StopCurentState() { StateMachine().StopCurrentState(); }
void RoleBahaviourController::ClearState() { StateMachine().Clear(); }
bool RoleBahaviourController::CanTransitionNextState() { return _Role->Behavior().Empty() || StateMachine().Empty(); }

std::unique_ptr<BaseAI> RoleBahaviourController::CreateAI(const std::shared_ptr<LocalLogicData>& data) {
    std::unique_ptr<BaseAI> script;
    // Null data skips the guard altogether. If construction or Init fails, the half-made script
    // dies with the local pointer, so a caller gets an initialised script or null.
    const bool isMade = data && base::Guard("making an AI", [&] {
                            script = NewScript<BaseAI>(data);
                            script->Init(*_Role, *this);
                        });
    return isMade ? std::move(script) : nullptr;
}

std::unique_ptr<BaseAI> RoleBahaviourController::CreatAI(int id) {
    auto script = CreateAI(AIConfigX::Instance().GetData(id));
    if (script) script->id = id;
    return script;
}

void RoleBahaviourController::Play(int aiID) {
    // An id that yields no script ends as null in the other Play, which ignores it, so the script
    // that runs goes on.
    if (aiID != 0 && aiID != currentAIID) Play(CreatAI(aiID));
}

void RoleBahaviourController::Play(std::unique_ptr<BaseAI> aiScript) {
    if (!aiScript) return;
    if (currentAIScript) DropScript();
    // Start may call Stop or Play and so drop this very script; the Ref tells that afterwards.
    const base::Ref<BaseAI> script = aiScript.get();
    currentAIID = script->id;
    currentAIScript = std::move(aiScript);
    lastTarget = nullptr; // so that it hears of whom the last one fought
    StateMachine().EnableTransition = enableAiScript = true;
    // Stops only if the script that failed is still there. Had Start already replaced it, Stop
    // would end its successor.
    if (!base::Guard("starting an AI", [&] { script->Start(); }) && script) Stop();
    if (!script) return;
    StopUnlessBusy();
    // Start runs even while the AI is paused, with both flags on. This turns them off again and
    // pauses the new script.
    if (IsPauseAI()) OnAIActive(false);
}

void RoleBahaviourController::DropScript() {
    // Released before Destroy, so that a Stop from within Destroy finds no current script and
    // can't end it twice.
    if (BaseAI* script = currentAIScript.release()) {
        base::Guard("ending an AI", [&] { script->Destroy(); });
        base::Retire(script); // it may be the one that asks for this
    }
    StateMachine().ClearTransition();
}

void RoleBahaviourController::Stop() {
    DropScript();
    // Without this, the second Play in Play(5), Stop(), Play(5) would be ignored, as 5 would still
    // count as running.
    currentAIID = 0;
    StopUnlessBusy();
}

void RoleBahaviourController::StopUnlessBusy() {
    if (!IsFree()) return;
    StopCurentState();
    _Role->Behavior().Stop(false);
}

// The switcher's callback, also called directly to force the flags. While they are off, OnUpdate
// leaves out the script but still updates the machine.
void RoleBahaviourController::OnAIActive(bool active) {
    StateMachine().EnableTransition = enableAiScript = active;
    if (!currentAIScript) return;
    currentAIScript->Pause(!active);
    StopUnlessBusy();
}

void RoleBahaviourController::OnSpwan() {
    OnAIActive(true);
    aiSwitcher.ResetToDefault();
    // A role that is controlled from its first moment thus counts as a change in FreeCheck, and
    // its script gets paused.
    lastControl = false;
}

void RoleBahaviourController::OnRender(bool bIsRender) {
    SetUpdate(bIsRender);
    if (bIsRender && !currentAIScript) Play(_Role->Data().AI());
}

void RoleBahaviourController::OnScene(const MapInfo&, int type) {
    if (type != SceneLeft) return;
    Stop();
    // Asked before ResetToDefault, which may end the pause. With the script gone by now, this only
    // sets the two flags.
    if (IsPauseAI()) OnAIActive(true);
    aiSwitcher.ResetToDefault();
}

void RoleBahaviourController::OnRelease() {
    Stop();
    // Stop and ClearState both go through StateMachine(), so the machine exists even for a role
    // that never used it, and the lines below may use the pointer.
    ClearState();
    stateMachine->ClearCustomState();
    stateMachine->UseValidCheck = true; // its next life may be on a map that the client runs
    currentTarget = lastTarget = CurrentMoveTarget = nullptr;
    OnEnemyTargetChange = nullptr;
}

bool RoleBahaviourController::OnUpdate() {
    // Has to come before the return below, which skips the rest while Under_Control is set;
    // otherwise the loss of control would go unnoticed.
    FreeCheck();
    if (!CheckAvailable() || (_Role->IsMainPlayer() && _Role->Data().CurrentDirection != Vec3::Zero)) return true;
    // Each step may end the script, or the role.
    const base::Ref<BaseAI> script = IsRunningScript() ? CurrentAI() : nullptr;
    if (!script) {
        TargetCheck();
        StateMachine().UpdateState();
        if (IsUpdate() && _Role->Behavior().Empty()) StartIdle();
    } else if (!base::Guard("AI", [&] { Think(script); }) && script) {
        Stop(); // or it would fail again in every frame
    }
    return true;
}

// The order matters: the enemy is looked for first, so Update and TargetCheck work with this
// frame's target, and transitions come last, once the state has had its update. The machine's
// pointer is used directly, since Play has made it before a script can run.
void RoleBahaviourController::Think(const base::Ref<BaseAI>& script) {
    if (script->autoFindTarget) script->FindEnemyTarget();
    if (script) script->Update();
    if (script) TargetCheck();
    if (script) stateMachine->UpdateState();
    if (script && CanTransitionNextState()) script->StartTransition();
}

void RoleBahaviourController::FreeCheck() {
    const bool isControlled = IsUnderControl();
    // Acts on a change alone: for the readings false, true, true, false it goes on at the second
    // and the fourth. The second stops the state and pauses the script, the fourth only resumes
    // the script.
    if (std::exchange(lastControl, isControlled) == isControlled) return;
    if (isControlled) StopCurentState();
    if (currentAIScript) currentAIScript->Pause(isControlled);
}

void RoleBahaviourController::TargetCheck() {
    const base::Ref<ITargetable> current = CurrentTarget();
    // By life: a target that has left the world since the last look is a change, too.
    if (current.Life() == lastTarget.Life()) return;
    ITargetable* before = std::exchange(lastTarget, current).Get();
    if (IsRunningScript()) currentAIScript->TargetChange(before, current.Get());
    OnEnemyTargetChange(current.Get());
}

// The stored target is kept while it is unavailable, so it can come back without a new
// SetCurrentTarget.
ITargetable* RoleBahaviourController::CurrentTarget() const {
    return IsAvailable(currentTarget.Get()) ? currentTarget.Get() : nullptr;
}

bool RoleBahaviourController::StartIdle() { return StateMachine().ChangeState(Names::DefaultIdle); }
bool RoleBahaviourController::StartDirectionMove() { return StateMachine().ChangeState(Names::DefaultRunDirction); }

// A false result still leaves the new skill, target and direction behind, as they are set before
// the machine is asked.
bool RoleBahaviourController::StartSpell(int skillID, ITargetable* target, Vec3 targetDirection) {
    CurrentUseSkill = skillID;
    currentTarget = target;
    currentSkillDirection = targetDirection;
    return StateMachine().ChangeState(Names::DefaultSpell);
}

bool RoleBahaviourController::StartRoll(ITargetable* target, Vec3 targetDirection) {
    currentTarget = target;
    currentSkillDirection = targetDirection;
    return StateMachine().ChangeState(Names::DefaultRoll);
}

bool RoleBahaviourController::StartRushAttack(int skillID, ITargetable* target) {
    CurrentUseSkill = skillID;
    currentTarget = target;
    currentSkillDirection = {}; // ahead, should the target be gone by then
    return StateMachine().ChangeState(Names::DefaultRushAttack);
}

bool RoleBahaviourController::StartChuJue(Role* targetRole) {
    // The cast gives null both for a missing state and for one of another class.
    auto* state = dynamic_cast<AiStateChuJue*>(StateMachine().GetState(Names::DefaultChuJue));
    if (!state) return false;
    state->TargetRole = targetRole;
    return stateMachine->ChangeState(Names::DefaultChuJue);
}

bool RoleBahaviourController::MoveToPoint(Vec3 pos, CallBack onFinish) {
    if (IsDying()) return false;
    _Role->Data().CurrentTargetPos = pos;
    return StateMachine().ChangeState(Names::DefaultRunToPoint, std::move(onFinish));
}

// CurrentMoveTarget is apart from currentTarget, so walking to someone doesn't change whom the
// role fights.
bool RoleBahaviourController::MoveToTarget(ITargetable* target, CallBack onFinish) {
    if (IsDying()) return false;
    CurrentMoveTarget = target;
    return StateMachine().ChangeState(Names::DefaultToTarget, std::move(onFinish));
}

// Sets the controller's own currentTargetPos, whereas MoveToPoint writes the one in the role's
// data.
bool RoleBahaviourController::MoveToPointWithoutPath(Vec3 pos) {
    currentTargetPos = pos;
    return StateMachine().ChangeState(Names::DefaultToPoint);
}

bool RoleBahaviourController::PlayAnimation(std::string name, int eventID, int effect, int sound, bool dontEnd) {
    auto* state = dynamic_cast<AiStatePlayAnimation*>(GetDefaultState(Names::DefaultPlayAnimation));
    base::Deref(state).SetData(std::move(name), eventID, effect, sound, dontEnd);
    return stateMachine->ChangeState(Names::DefaultPlayAnimation);
}

bool RoleBahaviourController::RotateToTargetDirection(Vec3 direction) {
    _Role->Data().CurrentDirection = direction;
    return StateMachine().ChangeState(Names::DefaultRotate);
}

bool RoleBahaviourController::IsDying() const { return _Role->Behavior().CurrentAs<DieState>() != nullptr; }
bool RoleBahaviourController::IsFree() const { return !_Role->GetStateValue(Busy); }
bool RoleBahaviourController::IsSkillAvailable() const { return _Role->Skill() && _Role->Skill()->IsSkillAvalible(); }
bool RoleBahaviourController::IsAttackAvailable() const { return _Role->Skill() && _Role->Skill()->IsAttackAvalible(); }
bool RoleBahaviourController::IsChuJueAvailable() const { return !_Role->GetStateValue(ForbiddenChuJue); }
bool RoleBahaviourController::IsUseNormalAttack() const { return _Role->Behavior().IsState<AttackSpell>(); }
bool RoleBahaviourController::CheckAvailable() const { return !_Role->GetStateValue(Under_Control); }

bool RoleBahaviourController::IsMoveAvailable() const {
    return IsFree() && !_Role->GetStateValue(ForbiddenMove) && !_Role->GetStateValue(Static);
}

// Wider than CheckAvailable: a positive NOCONTROL attribute counts too. With that alone FreeCheck
// pauses the script, while OnUpdate still gets past its check of Under_Control.
bool RoleBahaviourController::IsUnderControl() const {
    return !CheckAvailable() || _Role->Attribute().GetAttrByIndex(EnumComAttr_NOCONTROL) > 0;
}
