#pragma once

#include "engine/physics/Collider.h"
#include "world/roles/Role.h"

/// Who is in a volume. A role comes and goes once, though it has several colliders, and others with each new body.
class Visitors {
public:
    /// True for somebody who wasn't there.
    bool Enter(engine::Collider& collider);
    void Exit(const engine::Collider& collider);
    bool Has(const Role& role) const;
    /// The volume is hidden, and hears no more of who leaves it.
    void Clear() { entries_.clear(); }

private:
    struct Entry {
        base::Ref<Role> role;
        base::Ref<engine::Collider> collider;
        float putAwayTime = -1; // when the collider left with its body, and not with the role
    };

    std::vector<Entry> entries_;
};
