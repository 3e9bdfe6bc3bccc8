/*
 * Gives an NPC one task and notices when it is over. Active starts the task that controlType
 * selects; a walk ends through the callback handed to MoveToPoint, the others through a question
 * that EndWhen asks in each frame. Both ways lead to HandleOnEnd, which starts doneFunc and then
 * calls OnEnd. SetRole has to come first, since Active does nothing without an NPC.
 */
#include "world/level/NPCControl.h"

#include "common/framework/Man.h"
#include "world/ai/ActionStates.h"
#include "world/ai/AiStateMachine.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/roles/RoleManager.h"

void NPCControlConfigItemFunc::SetRole(Role* role) { npc = role; }

void NPCControlConfigItemFunc::Active() {
    if (!npc) return;
    // A second Active would otherwise leave the checks of the first one running.
    StopTimers();
    switch (Data.controlType) {
    case NPCControl::MoveTo:
        SetOut();
        EachFrame([this] {
            if (!npc)
                StopTimers();
            else if (IsHeldUp())
                SetOut();
        });
        break;
    case NPCControl::PlayAnimation:
        npc->Behavior().Start<PlayAnimation>(
            PlayAnimation::CreatParam(Data.play.clipName, Data.play.clipEventID, 0, 0, false));
        if (!npc->Animation().CurrentLoop()) EndWhen(&NPCControlConfigItemFunc::HasPlayed);
        break;
    case NPCControl::WaitForPlayer:
        npc->Behavior().Start<Idle>();
        EndWhen(&NPCControlConfigItemFunc::IsPlayerNear);
        break;
    case NPCControl::RotateTo:
        npc->Behavior().Start<RotateTo>(RotateTo::CreatParam(base::Vec3(Data.rotateto.rotateto), nullptr));
        EndWhen(&NPCControlConfigItemFunc::HasTurned);
        break;
    }
}

void NPCControlConfigItemFunc::EndWhen(bool (NPCControlConfigItemFunc::*isDone)()) {
    EachFrame([this, isDone] {
        if (!npc)
            StopTimers();
        else if ((this->*isDone)())
            HandleOnEnd();
    });
}

void NPCControlConfigItemFunc::SetOut() {
    npc->AI().MoveToPoint(base::Vec3(Data.moveto.moveto), {this, &NPCControlConfigItemFunc::HandleOnEnd});
}

// A state that runs to a point is held up only once the machine is empty. Otherwise a clip he was
// told to play may finish first, while anything else counts at once, and Active's check then calls
// SetOut again.
bool NPCControlConfigItemFunc::IsHeldUp() const {
    const AiStateMachine& machine = npc->AI().StateMachine();
    if (machine.IsStateType<AiStateRunToPoint>()) return machine.Empty();
    // A clip that goes with a line may be a loop. Those of his own AI hold him up.
    const bool isTold = machine.CurrentStateName() == AiStateDefine::DefaultPlayAnimation;
    return !isTold || machine.CurrentState()->IsEnd() || npc->Animation().HasEnded();
}

// The timers of the other tasks are what ends them, so only those of a walk are stopped.
void NPCControlConfigItemFunc::LeaveWalk() {
    if (Data.controlType == NPCControl::MoveTo) StopTimers();
}

bool NPCControlConfigItemFunc::HasPlayed() { return !npc->Behavior().IsState<PlayAnimation>(); }

bool NPCControlConfigItemFunc::IsPlayerNear() {
    constexpr float UsualDistance = 5;
    const MainPlayer* player = Man::Roles()->Current();
    const float near = Data.wait.waitingDistance != 0 ? Data.wait.waitingDistance : UsualDistance;
    return player && Distance(player->Position(), npc->Position()) <= near;
}

// This question has a side effect: it puts the NPC into Idle after the turn. That happens once, as
// HandleOnEnd then stops the checks.
bool NPCControlConfigItemFunc::HasTurned() {
    if (npc->Behavior().IsState<RotateTo>()) return false;
    npc->Behavior().Start<Idle>();
    return true;
}

void NPCControlConfigItemFunc::HandleOnEnd() {
    StopTimers();
    doneFunc.Active();
    OnEnd();
}

void NPCControlConfigItemFunc::Cleanup() {
    OnEnd = nullptr;
    npc = nullptr;
    StopTimers();
    doneFunc.Cleanup();
}
