#pragma once

#include "base/Math.h"

namespace Common {

/// Between the game server's measures and the client's: directions are radians from +x toward +z there and degrees from
/// +z toward +x here; positions are hundredths there.
class ClientTools {
public:
    static float ConvertServerEuler(float euler) { return euler * -57.29578f + 90; }
    /// In [-pi, pi].
    static float ConvertClientAngle(float angle);
    /// Drops fractions of a hundredth.
    static int ConvertPosValueToInt(float value);
    static float ConvertPosValueToFloat(int value) { return static_cast<float>(value) * 0.01f; }

    /// The point on the ground, up to 800 above and 200 below it; the point itself where there is none.
    static base::Vec3 PhysicsCheckGroundY(base::Vec3 pos);
};

} // namespace Common
