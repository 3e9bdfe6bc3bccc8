#pragma once

#include "base/Variant.h"
#include "engine/physics/Collider.h"

#include <optional>

/// Who is in a volume, roles and the characters of the server's maps. Each comes and goes once, though it has several
/// colliders, and others with each new body.
class Visitors {
public:
    /// True for somebody who wasn't there.
    bool Enter(engine::Collider& collider);
    void Exit(const engine::Collider& collider);
    bool Has(const base::ObjectRef& who) const;
    /// Has him, and he isn't between two bodies.
    bool Touches(const base::ObjectRef& who) const;
    /// The volume is hidden, and hears no more of who leaves it.
    void Clear() { entries_.clear(); }

private:
    struct Moment {
        float time;
        int frame;
    };
    struct Entry {
        base::ObjectRef who;
        base::Ref<engine::Collider> collider;
        std::optional<Moment> putAway = {}; // when the collider left with its body, and not with its owner
    };

    std::vector<Entry> entries_;
};
