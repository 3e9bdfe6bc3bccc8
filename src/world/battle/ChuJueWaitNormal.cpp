/*
 * Decides once whether a weakened monster starts to wait, then times that wait and protects and
 * marks the monster while it lasts. InitRole and SetData must both come before the condition is
 * asked, and OnEndWait undoes what OnStartWait has set.
 */
#include "world/battle/ChuJueWaitNormal.h"

#include "base/Random.h"
#include "engine/core/Time.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"

namespace {
constexpr float Fade = 0.2f;
}

void ChuJueWaitNormal::InitRole(Role& role) {
    _role = &role;
    valueChanger = StateValueChanger(_role);
}

// The threshold itself doesn't count: with a rate of 0.2 and 1000 maximum HP, 199 HP passes and
// 200 doesn't.
bool ChuJueWaitNormal::CheckCondition() const {
    return !_role->IsDead() && !_role->GetStateValue(RoleStateValue::Hit_Flying) &&
           _role->HP() < TriggerBloodRate() * _role->Attribute().GetMaxHP();
}

bool ChuJueWaitNormal::ConditionSuccess() {
    if (triggered || !CheckCondition()) return false;
    // Set before the draw, so a failed one also uses up the chance. Otherwise a monster staying
    // below the threshold would draw again at every call.
    triggered = true;
    return _baseData->triggerRate >= 1 || base::Random::Value() <= _baseData->triggerRate;
}

void ChuJueWaitNormal::OnStartWait() {
    valueChanger.SetStateValue(RoleStateValue::Invincible, true);
    valueChanger.SetStateValue(RoleStateValue::Not_Targetable, true);
    _role->Body().AddMaterial(_baseData->materialID, 0, Fade, Fade);
    _role->Animation().PlayAnimation(_baseData->clipName, Fade, 1, false);
    startWaitTime = engine::Time::Now();
}

bool ChuJueWaitNormal::WaitOver() const { return Length() <= engine::Time::Now() - startWaitTime; }

void ChuJueWaitNormal::OnEndWait() {
    valueChanger.RecoverAllStateValue();
    if (_role) _role->Body().RemoveMaterial(_baseData->materialID, Fade);
}

bool ChuJueWaitLayDown::CheckCondition() const {
    return ChuJueWaitNormal::CheckCondition() && _role->GetStateValue(RoleStateValue::Lay_Down);
}

void ChuJueWaitLayDown::NextBahaviour() { _role->Behavior().Start<LayUp>(); }
