#pragma once

#include "world/actions/CastMoves.h"
#include "world/targeting/ITargetable.h"

#include <memory>

class Role;

/// Bombs that fly to places in an arc, and the pools that they leave there for a time.
class LobbedPools {
public:
    /// Without a pool a bomb is gone when it has landed.
    struct Looks {
        int explosion = 0, pool = 0;
        float duration = 0;
    };

    /// The bomb is an effect, which sets out from where it is; the warning lies at the place meanwhile. Both by their
    /// unique ids. Nothing happens without the bomb.
    void Throw(int bomb, base::Vec3 place, float horizontalSpeed, float gravity, int warning = -1);
    void Update(float seconds, const Looks& looks);
    /// Whoever is within that radius of a pool, but for the role and its friends.
    TargetList TargetsOf(const Role& role, float radius) const;
    bool IsEmpty() const { return bombs_.empty(); }
    void FadeAll();

private:
    struct Bomb {
        base::Vec3 place;
        int effect; // the bomb, then the pool
        int warning;
        std::unique_ptr<CastGravityMove> flight; // null once it has landed
        float timeLeft = 0;                      // of the pool
    };
    /// False when it is gone.
    static bool Step(Bomb& bomb, float seconds, const Looks& looks);

    std::vector<Bomb> bombs_;
};
