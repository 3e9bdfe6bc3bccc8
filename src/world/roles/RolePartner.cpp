/*
 * Keeps the roles that a role has summoned as a list of IDs and ends them with it. Summoning runs
 * through CreatChild to AddChild, which enters the ID and listens for the child's death, upon
 * which RemoveChild strikes it off. OnDie, which a release runs too, ends those still listed.
 */
#include "world/roles/RolePartner.h"

#include "common/framework/Man.h"
#include "world/body/RoleBody.h"
#include "world/motion/Ground.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

void RolePartner::AddChild(Role& role, bool bSameGroup) {
    // The group is set first, so listeners of OnChildCreated already see it.
    if (bSameGroup) role.SetGroup(_Role->Group());
    OnChildCreated(role);
    role.AddEvent(EventNotify::Death, {this, &RolePartner::RemoveChild});
    child.push_back(role.ID());
}

void RolePartner::CreatedRole(Role* role) {
    if (role) AddChild(*role, true);
}

Role* RolePartner::CreatChild(int id, base::Vec3 point, base::Vec3 angle, bool autoPlay) {
    Role* role = id == 0 ? nullptr : Man::Roles()->CreatRole(id, SummonPlace(*_Role, point), angle, autoPlay);
    CreatedRole(role);
    return role;
}

Role* RolePartner::CreatChild(int id, base::Vec3 point, base::Vec3 angle, int groupType) {
    Role* role = CreatChild(id, point, angle, true);
    if (role) role->Data().ClusterID = groupType;
    return role;
}

Role* RolePartner::GetChild(std::uint32_t id) const {
    return std::ranges::find(child, id) == child.end() ? nullptr : Man::Roles()->FindRole(id);
}

void RolePartner::RemoveChild(EventNotify, Role& re, const RoleEventParam*) {
    if (const auto found = std::ranges::find(child, re.ID()); found != child.end()) child.erase(found);
}

void RolePartner::OnDie() {
    // The list is emptied before the first Die, so whatever that sets off finds no child here to
    // end twice.
    for (const std::uint32_t id : std::exchange(child, {})) {
        Role* role = Man::Roles()->FindRole(id);
        if (!role) continue;
        role->RmvEvent(EventNotify::Death, {this, &RolePartner::RemoveChild});
        role->Die();
    }
    _Role->Body().ThrowRiders();
}

void RolePartner::OnRelease() {
    OnChildCreated = nullptr;
    leader = rider = puppet = nullptr;
    OnDie();
}
