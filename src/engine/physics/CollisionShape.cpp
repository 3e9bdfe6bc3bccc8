/*
 * Builds the geometry of one collider and answers ray casts, capsule sweeps and overlap tests
 * against it. Rays are moved into the shape's own space and solved there by formula for spheres,
 * boxes and capsules, while meshes are searched through Bullet's triangle tree. Sweeps against
 * spheres, capsules and triangles move the axis of the moving capsule forward in steps, using the
 * nearest-point functions; boxes go to Bullet's convex cast. CastRay and Sweep read hit.distance
 * as the limit and change the hit only when they return true, so one ShapeHit passed from shape to
 * shape ends with the nearest point.
 */
#include "engine/physics/CollisionShape.h"

#include "engine/physics/Nearest.h"

#include <BulletCollision/CollisionShapes/btEmptyShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace engine {

namespace {

// Negative, so that a plain `distance < 0` tells a miss from a hit at distance 0.
constexpr float Miss = -1;
/// What still counts as touching only, in metres.
constexpr float Touch = 1e-4f;

// NaN fails both comparisons and so becomes 0, as do infinity and anything from a million up.
float Size(float value) { return value > 0 && value < 1e6f ? value : 0; }

// The ray functions work in the shape's own space, give the distance of the first point met or Miss, and miss a shape
// that holds the origin.

float RaySphere(const btVector3& origin, const btVector3& direction, float radius, btVector3& normal) {
    // How far along the ray the point closest to the centre lies. From (-3, 0, 0) along x with
    // radius 1 this is 3, depth is 1 and the sphere is met at 3 - 1 = 2.
    const float nearest = -origin.dot(direction);
    // The square of half the chord that the ray cuts out of the sphere; negative when the ray
    // passes outside.
    const float depth = radius * radius - (origin + direction * nearest).length2();
    if (depth < 0) return Miss;
    const float distance = nearest - std::sqrt(depth);
    // The sphere is behind the origin or around it.
    if (distance < 0) return Miss;
    normal = (origin + direction * distance) / radius;
    return distance;
}

// Cuts the ray with the three pairs of faces: it is inside the box between the last entry and the
// first exit. With half size 1, a ray from (-3, 0.5, 0) along x enters at 2 and leaves at 4, and
// the normal is (-1, 0, 0).
float RayBox(const btVector3& origin, const btVector3& direction, const btVector3& half, btVector3& normal) {
    float enter = Miss, leave = SIMD_INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        // A ray parallel to a pair of faces never crosses them, so it either runs between them all
        // the way or misses. This also keeps the divisions below away from 0.
        if (std::abs(direction[axis]) < 1e-12f) {
            if (std::abs(origin[axis]) > half[axis]) return Miss;
            continue;
        }
        const float side = direction[axis] > 0 ? -1.0f : 1.0f;
        const float in = (side * half[axis] - origin[axis]) / direction[axis];
        leave = std::min(leave, (-side * half[axis] - origin[axis]) / direction[axis]);
        // Only the latest entry counts, and its face gives the normal.
        if (in <= enter) continue;
        enter = in;
        normal.setZero();
        normal[axis] = side;
    }
    // A negative entry means that the ray starts inside or beyond the box. An entry after the exit
    // means that it has left one pair of faces before reaching another.
    return enter < 0 || enter > leave ? Miss : enter;
}

float RayCapsule(const btVector3& origin, const btVector3& direction, float radius, float half, int axis,
                 btVector3& normal) {
    // The point of the axis nearest to the origin. A ray from inside must be ruled out first, as
    // it could still meet the sphere of a cap from outside that sphere.
    btVector3 end(0, 0, 0);
    end[axis] = std::clamp(origin[axis], -half, half);
    if (origin.distance2(end) < radius * radius) return Miss;

    float best = Miss;
    btVector3 found;
    const auto take = [&](float distance) {
        if (distance < 0 || (best >= 0 && distance >= best)) return;
        best = distance;
        normal = found;
    };
    // Whole spheres will do for the caps: their inner halves lie within the straight part, whose
    // side a ray from outside meets earlier.
    for (const float at : {-half, half}) {
        end[axis] = at;
        take(RaySphere(origin - end, direction, radius, found));
    }
    // Seen along the axis, the side is a circle, so the axis is dropped and the ray tested against
    // a sphere in that plane. A ray along the axis can meet the caps only.
    btVector3 across = direction, from = origin;
    across[axis] = from[axis] = 0;
    if (const float speed = across.length(); speed > 1e-6f) {
        // The flat ray covers only `speed` for each unit of the real one: with a speed of 0.6, a
        // flat distance of 3 is 5 along the ray. A miss stays negative after the division.
        const float distance = RaySphere(from, across / speed, radius, found) / speed;
        if (std::abs(origin[axis] + direction[axis] * distance) <= half) take(distance);
    }
    return best;
}

// Keeps the nearest triangle that the ray crosses. `way` spans the whole cast, so `fraction` runs
// from 0 to 1, and u and v weigh the second and third corner.
struct MeshRay : btTriangleCallback {
    btVector3 from, way, normal;
    float fraction = 1;
    int triangle = -1;
    float u = 0, v = 0;

    void processTriangle(btVector3* corner, int, int index) override {
        const btVector3 first = corner[1] - corner[0], second = corner[2] - corner[0];
        const btVector3 p = way.cross(second), toOrigin = from - corner[0], q = toOrigin.cross(first);
        const float volume = first.dot(p);
        // The triangle is parallel to the ray or has no area. The sign is not looked at, which is
        // why both sides are met.
        if (volume == 0) return;
        const float a = toOrigin.dot(p) / volume, b = way.dot(q) / volume, at = second.dot(q) / volume;
        constexpr float Edge = -1e-5f; // no gap between neighbours
        if (a < Edge || b < Edge || a + b > 1 - Edge || at < 0 || at >= fraction) return;
        fraction = at, triangle = index, u = a, v = b;
        normal = first.cross(second);
    }
};

// Setting m_closestHitFraction is what makes hasHit() true afterwards; it also holds the part of
// the way covered.
struct FirstTouch : btCollisionWorld::ConvexResultCallback {
    btVector3 point, normal;
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool normalInWorld) override {
        point = result.m_hitPointLocal;
        normal = normalInWorld ? result.m_hitNormalLocal : btVector3(0, 0, 0);
        return m_closestHitFraction = result.m_hitFraction;
    }
};

/// Between the cores of the shapes: a sphere's centre, a capsule's axis.
bool CloserThan(float reach, const btConvexShape& a, const btTransform& poseA, const btConvexShape& b,
                const btTransform& poseB) {
    // Distance fails when the cores themselves intersect, which counts as closer than any reach.
    // Otherwise two spheres of radius 0.5 have a reach of 1 and must be nearer than 0.9999.
    btGjkEpaSolver2::sResults result;
    const btVector3 guess = poseB.getOrigin() - poseA.getOrigin();
    return !btGjkEpaSolver2::Distance(&a, poseA, &b, poseB, guess, result) || result.distance < reach - Touch;
}

// The half height leaves out the caps, so a capsule of height 0, which is a sphere, gives a
// segment without length.
Segment AxisOf(const btCapsuleShape& capsule, const btTransform& pose) {
    const btVector3 half = pose.getBasis().getColumn(capsule.getUpAxis()) * capsule.getHalfHeight();
    return {pose.getOrigin() - half, pose.getOrigin() + half};
}

/// Calls `visit(corners, normal)` for the triangles near a capsule's axis on its way.
template<class F>
void ForTriangles(const btConcaveShape& mesh, const Segment& axis, float radius, const btVector3& way, F visit) {
    struct Visitor : btTriangleCallback {
        explicit Visitor(F& f) : visit(f) {}
        void processTriangle(btVector3* corner, int, int) override {
            const btVector3 normal = (corner[1] - corner[0]).cross(corner[2] - corner[0]);
            // A triangle without area has no normal to give to the visitor.
            if (normal.length2() > 0) visit(corner, normal.normalized());
        }
        F& visit;
    } visitor(visit);
    // One box around the axis at both ends of the way, widened by the radius. It is coarse, so
    // visitors also get triangles that the capsule doesn't reach.
    btVector3 low = axis.from, high = axis.from;
    for (const btVector3& point : {axis.to, axis.from + way, axis.to + way}) low.setMin(point), high.setMax(point);
    const btVector3 round(radius, radius, radius);
    mesh.processAllTriangles(&visitor, low - round, high + round);
}

/// Moves an axis up to a convex shape, until it is within `reach`: each time as far as the plane between the two
/// allows. What it is too near to at the start stops it only when it would come nearer still.
template<class F>
bool Approach(const Segment& axis, float reach, const btVector3& direction, ShapeHit& hit, F nearestTo) {
    float gone = 0;
    for (int round = 0;; ++round) {
        const Nearest nearest = nearestTo(axis + direction * gone);
        const float distance = std::sqrt(nearest.SquaredDistance());
        // The cores already cross, so no plane separates them and there is no normal to go by.
        if (!(distance > 1e-6f) && gone == 0) return false;
        const btVector3 normal = distance > 1e-6f ? (nearest.onFirst - nearest.onSecond) / distance : -direction;
        const float closing = -normal.dot(direction);
        // Moving away or sliding along. Further travel can't bring the axis closer to the plane,
        // so it can't meet the shape behind it.
        if (!(closing > Touch)) return false;
        // The limit on rounds ends approaches that creep towards the reach without getting there;
        // the place gained so far is then taken as the hit.
        if (distance - reach < Touch || round == 20) {
            hit = {gone, nearest.onSecond, normal};
            return true;
        }
        // The gap shrinks by `closing` for each unit of way. With distance 3, reach 1 and closing
        // 0.5 the axis may go 4 further without passing the surface.
        gone += (distance - reach) / closing;
        if (gone > hit.distance) return false;
    }
}

/// In the mesh's own space. The way is taken in pieces, so that what lies behind the first hit costs nothing.
bool SweepMesh(const btConcaveShape& mesh, const Segment& axis, float radius, const btVector3& direction,
               ShapeHit& hit) {
    const float piece = 2 + 2 * radius;
    float from = 0, to = hit.distance;
    if (to > piece) { // only where the mesh is
        btVector3 low, high;
        mesh.getAabb(btTransform::getIdentity(), low, high);
        // Where the middle of the mesh's bounds lies along the way. Half their diagonal, the axis
        // and the radius around it cover every place where the capsule could touch.
        const float middle = ((low + high) / 2 - axis.from).dot(direction);
        const float reach = low.distance(high) / 2 + axis.from.distance(axis.to) + radius;
        from = std::max(from, middle - reach);
        to = std::min(to, middle + reach);
    }
    bool isHit = false;
    const auto meet = [&](const btVector3* corner, const btVector3& normal) {
        // Heights of the axis ends over the triangle's plane, and how much they change over the
        // way that is left. Heights of 3 and 4 with a rise of -1 stay at least 2 above it, so a
        // radius of 0.5 can't reach and the costly approach is skipped.
        const float a = (axis.from - corner[0]).dot(normal), b = (axis.to - corner[0]).dot(normal);
        const float rise = direction.dot(normal) * hit.distance;
        if (std::min(a, b) + std::min(rise, 0.f) > radius || std::max(a, b) + std::max(rise, 0.f) < -radius) return;
        // Each approach starts from the beginning of the cast, not of the piece, so the distances
        // of all pieces compare directly.
        isHit |=
            Approach(axis, radius, direction, hit, [&](const Segment& at) { return NearestOf(at, corner, normal); });
    };
    // hit.distance shrinks with each nearer hit, which ends the loop before pieces that lie wholly
    // behind it.
    for (; from <= std::min(to, hit.distance); from += piece)
        ForTriangles(mesh, axis + direction * from, radius, direction * std::min(piece, hit.distance - from), meet);
    return isHit;
}

} // namespace

// array_ points into the copied vectors and shape_ into array_, so the members must be initialised
// in this order and the vectors must not change afterwards.
CollisionMesh::CollisionMesh(const std::vector<base::Vec3>& vertices, const std::vector<int>& triangles)
    : vertices_(vertices), triangles_(triangles),
      array_(static_cast<int>(triangles_.size() / 3), triangles_.data(), 3 * sizeof(int),
             static_cast<int>(vertices_.size()), &vertices_.data()->x, sizeof(base::Vec3)),
      shape_(std::make_unique<btBvhTriangleMeshShape>(&array_, true)) {}

// Compares vertices bit by bit: 0 and -0 differ, while a NaN equals the same NaN. The sizes must
// match before memcmp may read both.
bool CollisionMesh::IsOf(const std::vector<base::Vec3>& vertices, const std::vector<int>& triangles) const {
    return triangles == triangles_ && vertices.size() == vertices_.size() &&
           std::memcmp(vertices.data(), vertices_.data(), vertices.size() * sizeof(base::Vec3)) == 0;
}

void CollisionShape::SetSphere(float radius) {
    round_ = Size(radius);
    shape_.emplace<btSphereShape>(round_);
}

void CollisionShape::SetBox(base::Vec3 halfSize) {
    core_.setValue(Size(halfSize.x), Size(halfSize.y), Size(halfSize.z));
    shape_.emplace<btBoxShape>(core_);
}

// core_ keeps the half axis and round_ the radius, from which Sweep and GetBounds work. A half
// length of 0.5 with radius 0.5 gives a capsule 2 high.
void CollisionShape::SetCapsule(float radius, float halfLength, int axis) {
    round_ = Size(radius);
    core_.setZero();
    core_[axis] = Size(halfLength);
    shape_.emplace<Capsule>(round_, core_[axis], axis);
}

void CollisionShape::SetMesh(std::shared_ptr<CollisionMesh> mesh, base::Vec3 scale) {
    if (mesh)
        shape_.emplace<btScaledBvhTriangleMeshShape>(&mesh->Shape(), ToBullet(scale));
    else
        shape_.emplace<btEmptyShape>();
    // Only now may the old mesh go, as the shape just replaced referred to it.
    mesh_ = std::move(mesh);
}

// The pointer leads into the variant, so it is good only until the next Set call.
btCollisionShape* CollisionShape::Get() {
    return std::visit([](auto& shape) -> btCollisionShape* { return &shape; }, shape_);
}

bool CollisionShape::CastRay(const btTransform& pose, const btVector3& origin, const btVector3& direction,
                             ShapeHit& hit) {
    const btMatrix3x3& turn = pose.getBasis();
    // Multiplying by the matrix from the right applies its transpose, which undoes the rotation.
    const btVector3 from = (origin - pose.getOrigin()) * turn, way = direction * turn;
    btVector3 normal;

    if (const auto* mesh = std::get_if<btScaledBvhTriangleMeshShape>(&shape_)) {
        const btVector3& scale = mesh->getLocalScaling();
        // A mesh flattened by its scale can't be taken back to its unscaled space by division.
        if (scale.x() == 0 || scale.y() == 0 || scale.z() == 0) return false;
        MeshRay ray;
        ray.from = from / scale;
        // The whole way is scaled along with the origin, so a fraction of it is the same in both
        // spaces: 0.3 of a distance of 10 is 3.
        ray.way = way * hit.distance / scale;
        mesh_->Shape().performRaycast(&ray, ray.from, ray.from + ray.way);
        if (ray.triangle < 0) return false;
        // Normals scale inversely to points; multiplying would tilt them on an unevenly scaled
        // mesh.
        normal = (ray.normal / scale).normalized();
        hit.distance *= ray.fraction;
        hit.triangle = ray.triangle, hit.u = ray.u, hit.v = ray.v;
    } else {
        float distance = Miss;
        if (const auto* sphere = std::get_if<btSphereShape>(&shape_))
            distance = RaySphere(from, way, sphere->getRadius(), normal);
        else if (const auto* box = std::get_if<btBoxShape>(&shape_))
            distance = RayBox(from, way, box->getHalfExtentsWithMargin(), normal);
        else if (const auto* capsule = std::get_if<Capsule>(&shape_))
            distance =
                RayCapsule(from, way, capsule->getRadius(), capsule->getHalfHeight(), capsule->getUpAxis(), normal);
        if (distance < 0 || distance > hit.distance) return false;
        hit.distance = distance;
    }
    // Turns the normal against the ray, since a triangle may be met from behind.
    hit.normal = turn * (normal.dot(way) > 0 ? -normal : normal);
    hit.point = origin + direction * hit.distance;
    return true;
}

bool CollisionShape::Sweep(const btTransform& pose, const btCapsuleShape& moving, const btTransform& start,
                           const btVector3& direction, ShapeHit& hit) {
    if (const auto* mesh = std::get_if<btScaledBvhTriangleMeshShape>(&shape_)) {
        // The pose only turns and shifts, so distances found in the mesh's space hold in the world
        // too.
        const Segment axis = AxisOf(moving, pose.inverseTimes(start));
        if (!SweepMesh(*mesh, axis, moving.getRadius(), direction * pose.getBasis(), hit)) return false;
        hit.point = pose * hit.point;
        hit.normal = pose.getBasis() * hit.normal;
        return true;
    }
    if (std::holds_alternative<btEmptyShape>(shape_)) return false;
    if (!std::holds_alternative<btBoxShape>(shape_)) {
        // Both shapes are segments with a radius, so they meet when the segments are as near as
        // the sum of the radii.
        const Segment own{pose * -core_, pose * core_};
        const auto nearestTo = [&](const Segment& at) { return NearestOf(at, own); };
        if (!Approach(AxisOf(moving, start), moving.getRadius() + round_, direction, hit, nearestTo)) return false;
        // From the collider's axis out to its surface.
        hit.point += hit.normal * round_;
        return true;
    }
    btTransform end = start;
    end.getOrigin() += direction * hit.distance;
    FirstTouch touch;
    btCollisionWorld::objectQuerySingle(&moving, start, end, nullptr, Get(), pose, touch, 0);
    if (!touch.hasHit()) return false;
    hit.distance *= touch.m_closestHitFraction;
    hit.point = touch.point;
    hit.normal = touch.normal;
    return true;
}

bool CollisionShape::Overlaps(const btTransform& pose, const btCapsuleShape& other, const btTransform& otherPose) {
    if (auto* mesh = std::get_if<btScaledBvhTriangleMeshShape>(&shape_)) {
        const Segment axis = AxisOf(other, pose.inverseTimes(otherPose));
        // Only the triangles are tested, so a capsule wholly inside a closed mesh doesn't overlap
        // it.
        const float reach = std::max(other.getRadius() - Touch, 0.f);
        bool found = false;
        ForTriangles(*mesh, axis, reach, {0, 0, 0}, [&](const btVector3* corner, const btVector3& normal) {
            found = found || NearestOf(axis, corner, normal).SquaredDistance() < reach * reach;
        });
        return found;
    }
    if (const auto* box = std::get_if<btBoxShape>(&shape_)) {
        btBoxShape sharp(box->getHalfExtentsWithMargin());
        sharp.setMargin(0); // the core of a box with a margin has round edges
        return CloserThan(other.getMargin(), other, otherPose, sharp, pose);
    }
    const auto* round = dynamic_cast<const btConvexShape*>(Get());
    // An empty shape is not convex and so overlaps nothing.
    return round && CloserThan(other.getMargin() + round->getMargin(), other, otherPose, *round, pose);
}

} // namespace engine
