#pragma once

#include "world/roles/RoleEvents.h"
#include "world/targeting/ITargetable.h"

class MSGArgs;

/// Repeats the first hit of each use of a role's skills, whomever it strikes, on all others that are bound to the role.
/// Whoever else is struck is one of them from then on, until the last bond ends.
class BuffLogicHandle : public base::Tracked {
public:
    explicit BuffLogicHandle(Role& role) : m_Role(role) {}

    void AddBuffTarget(ITargetable& target);
    void RemoveBuffTarget(const ITargetable& target);
    void Clear();

private:
    void EnableMessage(bool enable);
    void OnRoleDie(const base::ObjectRef& sender, MSGArgs& args);
    void OnHurtTarget(EventNotify, Role&, const RoleEventParam* param);
    void OnSkillActive(EventNotify, Role&, const RoleEventParam* param);

    Role& m_Role;
    TargetList mBuffTargets;
    TargetList struck_;           // that nothing else binds
    std::vector<int> mSkillToUse; // those whose present use has been spread
    bool mIsStart = false;
};
