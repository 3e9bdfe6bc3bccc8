/*
 * Keeps a collider's body in step with the physics world. The body is made when the collider is
 * first enabled and kept while it is disabled; a negative index marks one that isn't in the world,
 * and its moves are then not reported.
 */
#include "engine/Collider.h"

#include "engine/PhysicsWorld.h"

namespace engine {

Collider::Collider() { Wants(EachMove); }
Collider::~Collider() = default;

void Collider::OnEnabled() {
    if (!body_) body_ = std::make_unique<CollisionBody>(this);
    PhysicsWorld::Get().Add(*body_);
    if (auto* rigidbody = GetNode()->Get<Rigidbody>()) PhysicsWorld::Get().Drive(*rigidbody);
}

void Collider::OnDisabled() {
    PhysicsWorld::Get().Remove(*body_);
    if (auto* rigidbody = GetNode()->Get<Rigidbody>()) PhysicsWorld::Get().Drive(*rigidbody);
}

void Collider::OnMoved() {
    if (body_ && body_->index >= 0) PhysicsWorld::Get().NoteMoved(*body_);
}

void Collider::SetTrigger(bool isTrigger) {
    isTrigger_ = isTrigger;
    if (!body_ || body_->index < 0) return;
    if (auto* rigidbody = GetNode()->Get<Rigidbody>()) PhysicsWorld::Get().Drive(*rigidbody);
}

void Collider::Reshape() {
    if (!body_) return;
    // Stays set while the body is out of the world, as OnMoved reports nothing then.
    body_->reshaped = true;
    OnMoved();
}

void SphereCollider::BuildShape(CollisionShape& shape, Vec3 scale) const {
    // A sphere can't be stretched, so the largest factor counts.
    shape.SetSphere(radius_ * std::max({scale.x, scale.y, scale.z}));
}

void BoxCollider::BuildShape(CollisionShape& shape, Vec3 scale) const { shape.SetBox(base::Scale(size_, scale) / 2); }

void CapsuleCollider::BuildShape(CollisionShape& shape, Vec3 scale) const {
    const std::array factors{scale.x, scale.y, scale.z};
    const float length = base::At(factors, direction_);
    const auto other = [&](int turn) { return factors[static_cast<std::size_t>((direction_ + turn) % 3)]; };
    // With radius 0.5, height 2, direction 1 and scale (1, 3, 2), the radius becomes 0.5 * 2 = 1
    // and the half length without the caps 2 * 3 / 2 - 1 = 2.
    const float radius = radius_ * std::max(other(1), other(2));
    shape.SetCapsule(radius, height_ * length / 2 - radius, direction_);
}

void MeshCollider::BuildShape(CollisionShape& shape, Vec3) const {
    shape.SetMesh(PhysicsWorld::Get().Arrange(mesh_.Get()), GetNode()->LossyScale()); // mirrored ones too
}

} // namespace engine
