/*
 * Gives a role's script its access to the role and its controller, and ties timers and added
 * states to the script's life. Init has to come first, since the accessors go through the role or
 * the controller it stores. The target and the chosen skill live in the controller, which is how a
 * script hands them to the AI states it changes to.
 */
#include "world/ai/BaseAI.h"

#include "engine/device/Application.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/Role.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"

std::string AIConfigX::GetPath() { return engine::Application::Get().dataFolder.string() + "/_SRC/Config/AI_2/"; }

void BaseAI::Init(Role& role, RoleBahaviourController& controller) {
    _role = &role;
    _controller = &controller;
}

void BaseAI::Destroy() {
    timerCollection.CleanAllTimer();
    for (const std::string& name : addState) StateMachine().RemoveState(name);
    OnDestroy();
}

void BaseAI::Pause(bool pause) {
    // Pauses are counted, and timers and OnPause hear only of the change between none and some.
    // After true, true, false the count is 1 and the script still stands; a false at 0 is dropped.
    const bool wasPaused = pauseValue > 0;
    pauseValue = std::max(pauseValue + (pause ? 1 : -1), 0);
    if (wasPaused == (pauseValue > 0)) return;
    timerCollection.Pause(pause);
    OnPause(pause);
}

BaseAiState& BaseAI::AddState(std::string_view name, std::unique_ptr<BaseAiState> state) {
    addState.emplace_back(name);
    return StateMachine().AddSate(name, std::move(state), false);
}

AiStateMachine& BaseAI::StateMachine() const { return _controller->StateMachine(); }
TargetFinder& BaseAI::TargetFinder() const { return _controller->TargetFinder(); }
ITargetable* BaseAI::CurrentTarget() const { return _controller->CurrentTarget(); }
void BaseAI::SetCurrentTarget(ITargetable* target) { _controller->SetCurrentTarget(target); }
int BaseAI::CurrentUseSkill() const { return _controller->CurrentUseSkill; }
void BaseAI::SetCurrentUseSkill(int skillID) { _controller->CurrentUseSkill = skillID; }

RoleSkill& BaseAI::Skills() const { return base::Deref(_role->Skill(), "skills of a role that fights"); }

bool BaseAI::TryUseSkill(int skillID, std::string_view spellStateName) {
    if (!Skills().IsSpellAvalible(skillID)) return false;
    const SkillBaseData& row = *Skills().GetSkillBaseData(skillID);
    if (!row.hasAnimation) {
        Skills().TryUseNoAnimationSkill(skillID, CurrentTarget(), {});
        return false;
    }
    if (row.useType == Skill_Use_Type::Passive) return false; // its cast would never end
    // Comes before the change of state, because the skill states take their skill from the
    // controller.
    SetCurrentUseSkill(skillID);
    return ChangeState(spellStateName);
}

float BaseAI::SDisToTargettPoint(base::Vec3 targetPoint) const {
    return Horizontal(targetPoint - _role->Position()).SquaredLength();
}

void AIDefault::OnUpdate() {
    if (_role->Behavior().Empty()) _role->Behavior().Start<Idle>();
}
