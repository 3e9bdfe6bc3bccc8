#pragma once

#include "base/Math.h"

#include <btBulletDynamicsCommon.h>
#include <memory>
#include <variant>
#include <vector>

namespace engine {

// The border to the physics library: nothing but the sources of the physics world includes this.

inline btVector3 ToBullet(base::Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(base::Quat q) { return {q.x, q.y, q.z, q.w}; }
inline base::Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline base::Quat FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

/// Nothing else may reach the library, where one value that is no number spreads to all that it touches.
inline bool IsFinite(base::Vec3 v) { return std::isfinite(v.x + v.y + v.z); }

/// The triangles of a mesh, arranged for casts. Shared by all colliders that use the mesh.
class CollisionMesh {
public:
    CollisionMesh(const std::vector<base::Vec3>& vertices, const std::vector<int>& triangles);
    btBvhTriangleMeshShape& Shape() { return *shape_; }
    bool IsOf(const std::vector<base::Vec3>& vertices, const std::vector<int>& triangles) const;

private:
    std::vector<base::Vec3> vertices_;
    std::vector<int> triangles_;
    btTriangleIndexVertexArray array_;
    std::unique_ptr<btBvhTriangleMeshShape> shape_;
};

/// Where a cast met a shape.
struct ShapeHit {
    float distance = 0;
    btVector3 point{0, 0, 0}, normal{0, 0, 0};
    int triangle = -1;
    float u = 0, v = 0; // weights of the triangle's second and third corner
};

/// The geometry of one collider in the scale of the world.
class CollisionShape {
public:
    // Sizes that are negative or no numbers count as 0.
    void SetSphere(float radius);
    void SetBox(base::Vec3 halfSize);
    /// Axis 0 to 2; the half length is that of the straight part.
    void SetCapsule(float radius, float halfLength, int axis);
    /// Null gives a shape that nothing meets.
    void SetMesh(std::shared_ptr<CollisionMesh> mesh, base::Vec3 scale);

    btCollisionShape* Get();
    /// The box around the shape in the world.
    void GetBounds(const btTransform& pose, btVector3& low, btVector3& high) const;
    /// The radius of the largest sphere inside; 0 for a mesh.
    float InnerRadius() const { return mesh_ ? 0 : round_ > 0 ? round_ : core_[core_.minAxis()]; }
    bool IsMesh() const { return std::holds_alternative<btScaledBvhTriangleMeshShape>(shape_); }

    /// The first point within hit.distance along the unit direction. A solid shape in which the ray begins is not met.
    bool CastRay(const btTransform& pose, const btVector3& origin, const btVector3& direction, ShapeHit& hit);
    /// The first point within hit.distance that a sphere or a capsule meets when it is moved without turning.
    bool Sweep(const btTransform& pose, const btCapsuleShape& moving, const btTransform& start,
               const btVector3& direction, ShapeHit& hit);
    /// Whether a sphere or a capsule reaches into the shape; touching is not enough.
    bool Overlaps(const btTransform& pose, const btCapsuleShape& other, const btTransform& otherPose);

private:
    struct Capsule : btCapsuleShape {
        Capsule(float radius, float halfLength, int axis) : btCapsuleShape(radius, halfLength * 2) {
            m_upAxis = axis;
            m_implicitShapeDimensions.setValue(radius, radius, radius);
            m_implicitShapeDimensions[axis] = halfLength;
        }
    };
    // A box that turns with the shape, and what rounds it. Not for meshes.
    btVector3 core_{0, 0, 0};
    float round_ = 0;
    std::shared_ptr<CollisionMesh> mesh_;
    std::variant<btEmptyShape, btSphereShape, btBoxShape, Capsule, btScaledBvhTriangleMeshShape> shape_;
};

inline void CollisionShape::GetBounds(const btTransform& pose, btVector3& low, btVector3& high) const {
    if (mesh_) return std::get<btScaledBvhTriangleMeshShape>(shape_).getAabb(pose, low, high);
    const btVector3 half =
        core_.dot3(pose.getBasis()[0].absolute(), pose.getBasis()[1].absolute(), pose.getBasis()[2].absolute()) +
        btVector3(round_, round_, round_);
    low = pose.getOrigin() - half;
    high = pose.getOrigin() + half;
}

} // namespace engine
