#pragma once

#include "base/Math.h"

#include <array>

/// Outlines of areas and bodies for developers, in the colour of the lines drawn before.
class GizmosDrawFunction {
    using Vec3 = base::Vec3;

public:
    using Ring = std::array<Vec3, 30>;

    /// Gives the points of the ring.
    static Ring Draw2DShpereLine(Vec3 position, Vec3 upDirection, float r);
    static void DrawColumnLine(Vec3 bottomPosition, Vec3 upDirection, float height, float r);
    /// A flat capsule in front and one behind the position, `width` apart.
    static void DrawCapsuleLine(Vec3 position, Vec3 up, Vec3 forward, float height, float width, float r);
};
using VexaGizmosExpand = GizmosDrawFunction;
