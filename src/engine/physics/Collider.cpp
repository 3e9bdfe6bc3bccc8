/*
 * Ties colliders to the physics world and turns their settings into collision shapes. The body is
 * made when a collider is first enabled and kept when it is disabled, so later moves and changes
 * look at the body and its index before they tell the world. Each kind of collider fills in the
 * shape through its own BuildShape.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Terrain.h"

namespace engine {

Collider::Collider() { Wants(EachMove); }
Collider::~Collider() = default;

void Collider::OnEnabled() {
    if (!body_) body_ = std::make_unique<CollisionBody>(this);
    PhysicsWorld::Get().Add(*body_);
    if (auto* rigidbody = PhysicsWorld::DriverOf(*GetNode())) PhysicsWorld::Get().Drive(*rigidbody);
}

void Collider::OnDisabled() {
    PhysicsWorld::Get().Remove(*body_);
    if (auto* rigidbody = PhysicsWorld::DriverOf(*GetNode())) PhysicsWorld::Get().Drive(*rigidbody);
}

void Collider::OnDestroyed() {
    if (body_) PhysicsWorld::Get().TakeLeave(*this);
}

void Collider::OnMoved() {
    if (body_ && body_->index >= 0) PhysicsWorld::Get().NoteMoved(*body_);
}

void Collider::SetTrigger(bool isTrigger) {
    isTrigger_ = isTrigger;
    if (!body_ || body_->index < 0) return;
    if (auto* rigidbody = PhysicsWorld::DriverOf(*GetNode())) PhysicsWorld::Get().Drive(*rigidbody);
}

void Collider::Reshape() {
    if (!body_) return;
    // Set even when the index is negative and OnMoved notes nothing, so the body still carries the
    // change.
    body_->reshaped = true;
    OnMoved();
}

void SphereCollider::BuildShape(CollisionShape& shape, Vec3 scale) const {
    shape.SetSphere(radius_ * std::max({scale.x, scale.y, scale.z}));
}

void BoxCollider::BuildShape(CollisionShape& shape, Vec3 scale) const { shape.SetBox(base::Scale(size_, scale) / 2); }

void CapsuleCollider::BuildShape(CollisionShape& shape, Vec3 scale) const {
    const bool known = direction_ >= 0 && direction_ < 3;
    if (!known)
        base::Log::Error("the capsule of " + Name() + " stands upright: there is no axis " +
                         std::to_string(direction_));
    const int axis = known ? direction_ : 1;
    const std::array factors{scale.x, scale.y, scale.z};
    // Turn 0 is the capsule's own axis, 1 and 2 are those across it: for axis 2 they wrap round to
    // x and y.
    const auto factor = [&](int turn) { return factors[static_cast<std::size_t>((axis + turn) % 3)]; };
    const float radius = radius_ * std::max(factor(1), factor(2));
    // Half of the straight part, without the caps: height 2 and radius 0.5 at scale 1 give 0.5.
    shape.SetCapsule(radius, height_ * factor(0) / 2 - radius, axis);
}

void MeshCollider::BuildShape(CollisionShape& shape, Vec3) const {
    shape.SetMesh(PhysicsWorld::Get().Arrange(mesh_.Get()), GetNode()->LossyScale()); // mirrored ones too
}

void TerrainCollider::BuildShape(CollisionShape& shape, Vec3) const {
    const Terrain* terrain = GetNode()->Get<Terrain>();
    std::vector<Vec3> vertices;
    std::vector<int> triangles;
    if (terrain && terrain->HasHeights()) {
        const TerrainData& data = *terrain->data;
        const int columns = std::max(data.columns, 2);
        // Two at least, as with the columns, because the places below are divided by one less than
        // each.
        const int rows = std::max(static_cast<int>(data.heights.size()) / data.columns, 2);
        for (int i = 0; i < rows * columns; ++i) {
            const Vec2 place{data.size.x * (i % columns) / (columns - 1), data.size.y * (i / columns) / (rows - 1)};
            vertices.push_back({place.x, data.HeightAt(place), place.y});
            if (i < columns || i % columns == 0) continue;
            // Two triangles for the cell that ends at this vertex: with 3 columns, vertex 4 gives
            // 0, 3, 4 and 0, 4, 1.
            triangles.insert(triangles.end(), {i - columns - 1, i - 1, i, i - columns - 1, i, i - columns});
        }
    }
    // A single vertex that isn't finite costs the terrain its whole mesh.
    const bool isSound = !vertices.empty() && std::all_of(vertices.begin(), vertices.end(), IsFinite);
    shape.SetMesh(isSound ? std::make_shared<CollisionMesh>(vertices, triangles) : nullptr, Vec3::One);
}

} // namespace engine
