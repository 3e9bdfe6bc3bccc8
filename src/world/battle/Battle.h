#pragma once

class Battle {
public:
    /// Whether the server runs the fights of the present map.
    static bool IsPVPBattle();
};
