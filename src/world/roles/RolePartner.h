#pragma once

#include "world/roles/RoleElement.h"
#include "world/roles/RoleEvents.h"

/// The ties of a role to others: those that it has summoned, which die with it, its leader, its rider and its puppet.
class RolePartner final : public RoleElement {
public:
    // Null when there is none, or that role is gone.
    Role* Leader() const { return leader.Get(); }
    Role* Rider() const { return rider.Get(); }
    Role* Puppet() const { return puppet.Get(); }
    void SetLeader(base::Ref<Role> r) { leader = r; }
    void SetRider(base::Ref<Role> r) { rider = r; }
    void SetPuppet(base::Ref<Role> r) { puppet = r; }

    void AddChild(Role& role, bool bSameGroup);
    void CreatedRole(Role* role);
    /// Makes a role of that row of the role table, in this role's group. Null when that fails.
    Role* CreatChild(int id, base::Vec3 point, base::Vec3 angle, bool autoPlay);
    /// A child that is awake and in a cluster.
    Role* CreatChild(int id, base::Vec3 point, base::Vec3 angle, int groupType);
    Role* GetChild(std::uint32_t id) const;
    int ChildCount() const { return static_cast<int>(child.size()); }
    const std::vector<std::uint32_t>& Children() const { return child; }

    base::Delegate<void(Role&)> OnChildCreated;

    void OnDie() override;
    void OnRelease() override;

private:
    void RemoveChild(EventNotify type, Role& re, const RoleEventParam* pars);

    std::vector<std::uint32_t> child;
    base::Ref<Role> leader, rider, puppet;
};
