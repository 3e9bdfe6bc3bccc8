/*
 * Enters the state classes in the class registry, from which RoleBehaviour makes its states.
 * StateBase is the root, and each STATE line names a class and the kind above it, so that the
 * lines form a tree. RoleBehaviour::IsBaseState reads a single step of that tree, which makes the
 * parent named here part of the behaviour.
 */
#include "world/Register.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/HitStates.h"

void RegisterBehaviour() {
    base::ClassRegistry::Register<StateBase>("StateBase");
    // Each with the kind that it is a case of; classes that only share code are left out.
#define STATE(Kind, Parent) base::ClassRegistry::Register<class Kind>(#Kind).Base<class Parent>()
    STATE(RoleBevSate, StateBase);
    STATE(FleeFromPoint, RoleBevSate);
    STATE(PlayAnimation, RoleBevSate);

    STATE(FreeState, RoleBevSate);
    STATE(Idle, FreeState);
    STATE(IdleWithTarget, FreeState);
    STATE(Run, FreeState);
    STATE(RunToPoint, FreeState);
    STATE(RunToTarget, FreeState);
    STATE(RunToPointAfterIdle, FreeState);
    STATE(RotateBySpeed, FreeState);
    STATE(RotateTo, FreeState);

    STATE(ControlledState, RoleBevSate);
    STATE(Spell, ControlledState);
    STATE(AttackSpell, Spell);
    STATE(PlayerAttack, Spell);
    STATE(SkillSpell, Spell);
    STATE(Rush, ControlledState);
    STATE(Fall, ControlledState);
    STATE(IdleWaitResponse, ControlledState);
    STATE(IdleWaitResponseAttack, IdleWaitResponse);

    STATE(BeControledState, ControlledState);
    STATE(Daze, BeControledState);
    STATE(Frozen, BeControledState);
    STATE(Show, BeControledState);
    STATE(Born, BeControledState);

    STATE(HitState, BeControledState);
    // In C++ HitBack derives from PushingHitState, but its parent here is HitState. IsBaseState
    // compares the direct base only, so with the shared class named instead,
    // IsBaseState<HitState>() would be false while a HitBack runs.
    STATE(HitBack, HitState);
    STATE(HitDown, HitState);
    STATE(HitDownDeath, HitState);
    STATE(HitFly, HitState);
    STATE(HitUp, HitState);
    STATE(PlayerHitUp, HitState);
    STATE(LayDownUp, HitState);
    STATE(LayUp, HitState);

    STATE(DieState, BeControledState);
    STATE(AnimationDie, DieState);
    STATE(WaitAnimationOverDie, DieState);
    STATE(LayDownDie, DieState);
    STATE(RagdollDie, DieState);
    STATE(HitUpDie, DieState);
    STATE(PVPPlayerDie, DieState);
#undef STATE
}
