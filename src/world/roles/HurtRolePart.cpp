/*
 * Passes questions and blows from a hurt collider on to the role that wears it. Init ties the two,
 * and after Disconnect the part answers as dead, neutral and friendly to everyone, so that sweeps
 * for enemies pass it over and blows do nothing.
 */
#include "world/roles/HurtRolePart.h"

#include "engine/physics/Collider.h"
#include "world/roles/Role.h"

void HurtRolePart::Init(Role& role, int index, engine::Collider* collider) {
    _role = &role;
    _index = index;
    myCollider = collider;
    feetTrans = role.GetFeetTrans();
    targetTrans = role.GetTargetTrans();
}

// The collider, the index and both transforms stay as they were until the next Init.
void HurtRolePart::Disconnect() { _role = nullptr; }

base::ObjectRef HurtRolePart::Owner() const { return base::ObjectRef(_role); }
GroupType HurtRolePart::Group() const { return _role ? _role->Group() : GroupType::Neutral; }
int HurtRolePart::SelectPriority() const { return _role ? _role->SelectPriority() : 0; }
bool HurtRolePart::IsTargetAvailable() const { return _role && _role->IsTargetAvailable(); }
bool HurtRolePart::IsBattleTarget() const { return _role && _role->IsBattleTarget(); }
bool HurtRolePart::IsDead() const { return !_role || _role->IsDead(); }
float HurtRolePart::GetTargetRadius() const { return _role ? _role->GetTargetRadius() : 0; }
bool HurtRolePart::IsFriendly(const ITargetable& target) const { return !_role || _role->IsFriendly(target); }
bool HurtRolePart::IsStaticTarget() const { return !_role || _role->IsStaticTarget(); }

void HurtRolePart::Hurt(HarmInfo& info) {
    if (_role) _role->Hurt(info);
}
