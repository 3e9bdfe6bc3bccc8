#pragma once

#include "common/objects/Singleton.h"

#include <vector>

class Role;

/// Knows the monsters that wait to be finished off, and which of them the main player can reach.
class ChuJueController : public Common::Singleton<ChuJueController>, public base::Tracked {
public:
    /// From the player to the rim of the monster.
    static constexpr float Reach = 8;

    ChuJueController();
    void Add(Role& role);
    void Remove(Role& role);
    void Update();

    /// In the order in which they began to wait.
    const std::vector<base::Ref<Role>>& WaitRole() const { return waitRole; }
    bool HaveWaitRole() const { return !waitRole.empty(); }
    bool HaveAvailableRole() const { return !inAreaRole.empty(); }
    Role* FirstRole() const { return waitRole.empty() ? nullptr : waitRole.front().Get(); }
    Role* ClosetRole() const { return closetRole.Get(); }
    Role* ClosetAvailableRole() const { return closetAvailableRole.Get(); }

private:
    std::vector<base::Ref<Role>> waitRole, inAreaRole;
    base::Ref<Role> closetAvailableRole, closetRole;
};
