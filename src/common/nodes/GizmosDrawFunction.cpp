/*
 * Draws round outlines out of straight lines. The ring is the building block: columns and capsules
 * place several of them and join them with edges.
 */
#include "common/nodes/GizmosDrawFunction.h"

#include "common/geometry/VectorTools.h"
#include "engine/render/Graphics.h"

using base::Vec3;
using engine::Gizmos, Utility::VectorTools;

GizmosDrawFunction::Ring GizmosDrawFunction::Draw2DShpereLine(Vec3 position, Vec3 upDirection, float r) {
    const Vec3 first = VectorTools::GetAplombVector(upDirection);
    Ring ring;
    // Thirty points at steps of 12 degrees make up the full 360, so another point would fall on
    // the first.
    for (std::size_t i = 0; i < ring.size(); ++i)
        ring[i] = position + VectorTools::RotateVectorByAxe(static_cast<float>(i) * 12, upDirection, first) * r;
    // The remainder joins point 29 to point 0 and closes the ring.
    for (std::size_t i = 0; i < ring.size(); ++i) Gizmos::DrawLine(ring[i], ring[(i + 1) % ring.size()]);
    return ring;
}

void GizmosDrawFunction::DrawColumnLine(Vec3 bottomPosition, Vec3 upDirection, float height, float r) {
    const Vec3 way = upDirection.Normalized() * height;
    const Ring bottom = Draw2DShpereLine(bottomPosition, upDirection, r);
    Draw2DShpereLine(bottomPosition + way, upDirection, r);
    for (const Vec3 point : bottom) Gizmos::DrawLine(point, point + way);
}

void GizmosDrawFunction::DrawCapsuleLine(Vec3 position, Vec3 up, Vec3 forward, float height, float width, float r) {
    const Vec3 u = up.Normalized(), f = forward.Normalized();
    // The ring centres lie r inside the height: with a height of 2 and an r of 0.5 they are 0.5
    // above and below the middle, 1 apart.
    const Vec3 frontTop = position + f * (width / 2) + u * (height / 2 - r);
    const Vec3 frontBottom = frontTop - u * (height - 2 * r);
    const Vec3 backTop = frontTop - f * width, backBottom = frontBottom - f * width;
    for (const Vec3 center : {frontTop, frontBottom, backTop, backBottom}) Draw2DShpereLine(center, f, r);
    Gizmos::DrawLine(frontTop, backTop);
    Gizmos::DrawLine(frontBottom, backBottom);
    // Needs an up and a forward that aren't parallel, else the cross product is zero and has no
    // direction.
    const Vec3 side = Cross(f, u).Normalized() * r;
    Gizmos::DrawLine(frontTop + side, frontBottom + side);
    Gizmos::DrawLine(frontTop - side, frontBottom - side);
    Gizmos::DrawLine(backTop + side, backBottom + side);
    Gizmos::DrawLine(backTop - side, backBottom - side);
}
