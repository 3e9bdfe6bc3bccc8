#pragma once

#include "common/geometry/VexaMathExpand.h"

struct Circle2d {
    base::Vec2 Center;
    float Radius = 0;

    float CalcPerimeter() const { return 6.283185f * Radius; }
    float CalcArea() const { return Mathfex::Pi * Radius * Radius; }
    /// The point at an angle in radians.
    base::Vec2 Eval(float t) const { return Eval(t, Radius); }
    base::Vec2 Eval(float t, float radius) const;
    bool Contains(base::Vec2 point) const { return Distance(point, Center) <= Radius; }
    /// Grows to the smallest circle that holds both.
    void Include(const Circle2d& circle);
};

struct Circle3d {
    base::Vec3 Center, Axis0, Axis1, Normal;
    float Radius = 0;

    /// The normal has to be a unit vector.
    Circle3d(base::Vec3 center, base::Vec3 normal, float radius);
    float CalcPerimeter() const { return Circle2d{{}, Radius}.CalcPerimeter(); }
    float CalcArea() const { return Circle2d{{}, Radius}.CalcArea(); }
    base::Vec3 Eval(float t) const { return Eval(t, Radius); }
    base::Vec3 Eval(float t, float radius) const;
};

struct Vector3ex {
    static constexpr base::Vec3 Zero{};
    /// Two axes at right angles to a unit vector and to each other; v is w x u.
    static void CreateOrthonormalBasis(base::Vec3& u, base::Vec3& v, base::Vec3 w);
};
