/*
 * Protects a monster for an event and holds it. Enter lets it wait, SetBeQte hands it to the
 * script and FinishBeQte frees it; BeQTESub then sees in Update that both flags are down and
 * counts as finished.
 */
#include "world/qte/BeQTEBase.h"

#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/Role.h"

void BeQTEBase::SetSelf(Role& role) { _role = &role; }
bool BeQTEBase::Check() const { return !_role->GetStateValue(RoleStateValue::Hit_Flying); }
void BeQTEBase::Hold() { _role->Behavior().Start<BeControledState>(); }

void BeQTEBase::Protect() {
    // Only when neither flag is set, so that the one release in FinishBeQte matches it.
    if (!waitingBeQte && !beQte) _role->SetStatValueControl(true);
}

void BeQTEBase::Enter() {
    Protect();
    waitingBeQte = true;
}

void BeQTEBase::SetBeQte() {
    Protect(); // one that has just finished may serve the next event
    waitingBeQte = false;
    beQte = true;
    Hold();
}

void BeQTEBase::FinishBeQte() {
    if (!waitingBeQte && !beQte) return;
    waitingBeQte = beQte = false;
    _role->SetStatValueControl(false);
    _role->Behavior().Stop(false);
}

void BeQTESub::Enter() {
    BeQTEBase::Enter();
    State = BeQTESubState::Running;
    Hold();
}

void BeQTESub::Update() {
    if (!IsBeQte() && !IsWaiting()) State = BeQTESubState::None;
}
