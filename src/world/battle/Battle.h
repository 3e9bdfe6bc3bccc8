#pragma once

/// Stand-in: only what its callers need to compile.
class Battle {
public:
    /// Whether the server runs the fights of the present map.
    static bool IsPVPBattle();
};
