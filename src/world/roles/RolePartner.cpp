#include "world/roles/RolePartner.h"

#include "common/framework/Man.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

// Most points are reckoned level with the summoner, or a little above to drop from there, and belong on the ground.
// Those at other heights have been found.
Vec3 RolePartner::PlaceAt(Vec3 point) const {
    constexpr float Drop = 1, Near = 0.1f;
    const Vec3 here = _Role->Position();
    if (point.y < here.y - Near || point.y > here.y + Drop + Near) return point;
    const float ground = here.y + RoleMotion::FollowGround(here, point).rise;
    point.y = point.y < ground - Near ? ground : std::min(point.y, ground + Drop + Near);
    return point;
}

void RolePartner::AddChild(Role& role, bool bSameGroup) {
    if (bSameGroup) role.SetGroup(_Role->Group());
    OnChildCreated(role);
    role.AddEvent(EventNotify::Death, {this, &RolePartner::RemoveChild});
    child.push_back(role.ID());
}

void RolePartner::CreatedRole(Role* role) {
    if (role) AddChild(*role, true);
}

Role* RolePartner::CreatChild(int id, base::Vec3 point, base::Vec3 angle, bool autoPlay) {
    Role* role = id == 0 ? nullptr : Man::Roles()->CreatRole(id, PlaceAt(point), angle, autoPlay);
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
