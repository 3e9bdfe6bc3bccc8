#pragma once

#include "base/Math.h"

#include <limits>

class RoleMotion;

/// Friends who stand in a door, or come together there, make no room for each other. So whoever gets no nearer to the
/// end of his path for a while goes through them for a moment. Each path begins with a new one of these.
class DoorJam {
    using Vec3 = base::Vec3;

public:
    /// Whether he goes through them now. Asked once in each frame in which he follows his path: to its point `next`, by
    /// `heading`. The path may end before the `target` that he wants to reach.
    bool GoesThrough(const RoleMotion& motion, std::size_t next, Vec3 heading, Vec3 target);

private:
    Vec3 goal_;                                         // the end of the path as it was last
    float closest_ = std::numeric_limits<float>::max(); // the least way that was left to it
    float waitingTime_ = 0;                             // since it got shorter
    float wayThrough_ = 0;                              // still to go through friends
};
