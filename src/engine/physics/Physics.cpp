/*
 * Answers the ray casts, shape casts and overlap queries of the physics interface.
 * PhysicsWorld::Sweep gets a box, a way, layers and the trigger setting and calls back with
 * bodies, whose shapes then give the exact answer. Spheres are treated as capsules whose ends
 * coincide, so all shape casts run through one helper. Queries for the first hit lower their
 * distance as they find nearer ones, while those for all hits keep it and sort at the end.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsWorld.h"

namespace engine {

namespace {

/// Distances beyond this lose their precision, and infinity has none.
constexpr float Farthest = 1e5f;

// Returns the layer so that the check can stand inside a call; -1 and 32 both throw.
int CheckedLayer(int layer) {
    if (layer < 0 || layer > 31) throw base::IndexOutOfRange("layers go from 0 to 31");
    return layer;
}

// Leaves the triangle at 0 and the texture coordinates empty; RayCast fills them in for mesh
// colliders.
RayHit Report(Collider& collider, const ShapeHit& hit) {
    return {&collider, FromBullet(hit.point), FromBullet(hit.normal), hit.distance, 0, {}};
}

Vec2 UvAt(const Mesh* mesh, const ShapeHit& hit) {
    // Coordinates are looked up by vertex index, so a mesh without one for each vertex gives the
    // default value.
    if (!mesh || mesh->uv.size() != mesh->vertices.size()) return {};
    const auto corner = [&](int i) { return base::At(mesh->uv, base::At(mesh->triangles, hit.triangle * 3 + i)); };
    // Weighs the three corners by where the triangle was hit: u and v of 0.25 take half of the
    // first corner and a quarter of each other one.
    return corner(0) * (1 - hit.u - hit.v) + corner(1) * hit.u + corner(2) * hit.v;
}

// `from` and `to` are the centres of the caps, not the tips: 2 apart with radius 0.5 makes a
// capsule 3 long. Bullet's capsule stands along y, hence the turn from Up.
struct Capsule {
    Capsule(Vec3 from, Vec3 to, float radius)
        : center(Lerp(from, to, 0.5f)), shape(radius, Distance(from, to)),
          pose(ToBullet(Quat::FromTo(Vec3::Up, to - from)), ToBullet(center)) {
        btVector3 low, high;
        shape.getAabb(pose, low, high);
        halfSize = FromBullet(high - low) / 2;
    }
    // Must stay before `pose`, which is initialised from the centre.
    Vec3 center, halfSize;
    btCapsuleShape shape;
    btTransform pose;
};

/// Calls `found(collider, hit)`, in no order, for all that the capsule overlaps or meets within the distance, which the
/// callback may lower.
template<class F>
void Cast(const Capsule& capsule, Vec3 direction, const float& distance, int layers, Physics::Triggers triggers,
          F&& found) {
    direction = direction.Normalized();
    // Without a direction nothing is found, not even what the capsule already overlaps.
    if (direction.SquaredLength() == 0) return;
    const btVector3 way = ToBullet(direction);
    PhysicsWorld::Get().Sweep(capsule.center, capsule.halfSize, direction, distance, layers, triggers,
                              [&](CollisionBody& body) {
                                  ShapeHit hit;
                                  // Read afresh for each body, so a distance lowered by the
                                  // callback shortens the tests that follow.
                                  hit.distance = distance;
                                  // Overlaps are asked for first, because a sweep passes over
                                  // shapes that it starts deep inside or is leaving. They count as
                                  // met at distance 0, facing against the way, and their point
                                  // stays zero.
                                  if (body.shape.Overlaps(body.pose, capsule.shape, capsule.pose)) {
                                      hit.distance = 0;
                                      hit.normal = -way;
                                  } else if (!body.shape.Sweep(body.pose, capsule.shape, capsule.pose, way, hit)) {
                                      return;
                                  }
                                  found(*body.collider, hit);
                              });
}

} // namespace

RayHit Physics::RayCast(Vec3 origin, Vec3 direction, float distance, int layers, Triggers triggers) {
    direction = direction.Normalized();
    if (direction.SquaredLength() == 0) return {};
    const btVector3 from = ToBullet(origin), way = ToBullet(direction);
    ShapeHit best;
    // An infinite distance becomes 1e5 here, since the casts multiply by it.
    best.distance = std::min(distance, Farthest);
    Collider* first = nullptr;
    PhysicsWorld::Get().Sweep(origin, {}, direction, best.distance, layers, triggers, [&](CollisionBody& body) {
        // CastRay lowers best.distance on a hit, so the last body to succeed is the nearest.
        if (body.shape.CastRay(body.pose, from, way, best)) first = body.collider;
    });
    if (!first) return {};
    RayHit result = Report(*first, best);
    // best.triangle may be left from a mesh that a nearer solid shape has since replaced, so it is
    // read only when the winner is a mesh collider.
    if (const auto* mesh = dynamic_cast<MeshCollider*>(first)) {
        result.triangle = best.triangle;
        result.uv = UvAt(mesh->SharedMesh(), best);
    }
    return result;
}

RayHit Physics::SphereCast(Vec3 origin, float radius, Vec3 direction, float distance, int layers, Triggers triggers) {
    return CapsuleCast(origin, origin, radius, direction, distance, layers, triggers);
}

RayHit Physics::CapsuleCast(Vec3 from, Vec3 to, float radius, Vec3 direction, float distance, int layers,
                            Triggers triggers) {
    RayHit first;
    distance = std::min(distance, Farthest);
    Cast(Capsule(from, to, radius), direction, distance, layers, triggers,
         [&](Collider& collider, const ShapeHit& hit) {
             // Of several hits at the same distance the one found first stays.
             if (first && hit.distance >= first.distance) return;
             first = Report(collider, hit);
             // Cast holds a reference to this variable, so the limit drops for the bodies still to
             // come.
             distance = hit.distance;
         });
    return first;
}

std::vector<RayHit> Physics::SphereCastAll(Vec3 origin, float radius, Vec3 direction, float distance, int layers,
                                           Triggers triggers) {
    return CapsuleCastAll(origin, origin, radius, direction, distance, layers, triggers);
}

std::vector<RayHit> Physics::CapsuleCastAll(Vec3 from, Vec3 to, float radius, Vec3 direction, float distance,
                                            int layers, Triggers triggers) {
    std::vector<RayHit> hits;
    Cast(Capsule(from, to, radius), direction, std::min(distance, Farthest), layers, triggers,
         [&](Collider& collider, const ShapeHit& hit) { hits.push_back(Report(collider, hit)); });
    // Everything overlapped at the start has distance 0; a stable sort keeps those in the order
    // found.
    std::stable_sort(hits.begin(), hits.end(),
                     [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
    return hits;
}

std::vector<Collider*> Physics::OverlapSphere(Vec3 center, float radius, int layers, Triggers triggers) {
    const Capsule sphere(center, center, radius);
    std::vector<Collider*> found;
    // A sweep with no direction and no distance, so the box stays in place and Overlaps decides.
    // Colliders that are merely touched are left out.
    PhysicsWorld::Get().Sweep(center, sphere.halfSize, {}, 0, layers, triggers, [&](CollisionBody& body) {
        if (body.shape.Overlaps(body.pose, sphere.shape, sphere.pose)) found.push_back(body.collider);
    });
    return found;
}

bool Physics::LayersMeet(int a, int b) { return PhysicsWorld::Get().LayersMeet(CheckedLayer(a), CheckedLayer(b)); }
void Physics::SetLayersMeet(int a, int b, bool meet) {
    PhysicsWorld::Get().SetLayersMeet(CheckedLayer(a), CheckedLayer(b), meet);
}
void Physics::IgnoreCollision(Collider* a, Collider* b, bool ignore) {
    PhysicsWorld::Get().Ignore(base::Deref(a), base::Deref(b), ignore);
}

} // namespace engine
