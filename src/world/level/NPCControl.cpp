#include "world/level/NPCControl.h"

#include "common/framework/Man.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/roles/RoleManager.h"

void NPCControlConfigItemFunc::SetRole(Role* role) { npc = role; }

void NPCControlConfigItemFunc::Active() {
    if (!npc) return;
    switch (Data.controlType) {
    case NPCControl::MoveTo:
        npc->AI().MoveToPoint(base::Vec3(Data.moveto.moveto), {this, &NPCControlConfigItemFunc::HandleOnEnd});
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

bool NPCControlConfigItemFunc::HasPlayed() { return !npc->Behavior().IsState<PlayAnimation>(); }

bool NPCControlConfigItemFunc::IsPlayerNear() {
    constexpr float UsualDistance = 5;
    const MainPlayer* player = Man::Roles()->Current();
    const float near = Data.wait.waitingDistance != 0 ? Data.wait.waitingDistance : UsualDistance;
    return player && Distance(player->Position(), npc->Position()) <= near;
}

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
