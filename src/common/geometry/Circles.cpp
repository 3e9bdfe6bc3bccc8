/*
 * Computes points on circles, merges flat circles and finds the axes that span a circle in space.
 * Circle3d derives Axis0 and Axis1 from the normal once, in its constructor, and Eval combines
 * them by cosine and sine. Whoever changes Normal later has to renew the axes, too.
 */
#include "common/geometry/Circles.h"

using base::Vec2, base::Vec3;

Vec2 Circle2d::Eval(float t, float radius) const { return Center + Vec2{std::cos(t), std::sin(t)} * radius; }

void Circle2d::Include(const Circle2d& circle) {
    const Vec2 way = circle.Center - Center;
    const float difference = circle.Radius - Radius;
    if (difference * difference >= way.SquaredLength()) { // one lies inside the other
        if (difference >= 0) *this = circle;
        return;
    }
    const float distance = way.Length();
    // Two circles of radius 1 at distance 4 give a share of 4 / 8, so the centre moves halfway and
    // the radius becomes 3.
    if (distance > 1e-5f) Center = Center + way * ((distance + difference) / (2 * distance));
    Radius = (distance + Radius + circle.Radius) / 2;
}

Circle3d::Circle3d(Vec3 center, Vec3 normal, float radius) : Center(center), Normal(normal), Radius(radius) {
    Vector3ex::CreateOrthonormalBasis(Axis0, Axis1, Normal);
}

Vec3 Circle3d::Eval(float t, float radius) const {
    return Center + (Axis0 * std::cos(t) + Axis1 * std::sin(t)) * radius;
}

void Vector3ex::CreateOrthonormalBasis(Vec3& u, Vec3& v, Vec3 w) {
    // Without its smaller component the vector is still long enough to divide by.
    if (std::abs(w.x) >= std::abs(w.y)) {
        const float k = Mathfex::InvSqrt(w.x * w.x + w.z * w.z);
        u = {-w.z * k, 0, w.x * k};
    } else {
        const float k = Mathfex::InvSqrt(w.y * w.y + w.z * w.z);
        u = {0, w.z * k, -w.y * k};
    }
    // Both factors are unit vectors at right angles, so v needs no scaling. For w (0,0,1) u is
    // (-1,0,0) and v is (0,-1,0).
    v = Cross(w, u);
}
