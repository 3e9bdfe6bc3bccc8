#include "engine/physics/Collider.h"

#include "engine/physics/PhysicsWorld.h"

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
    const auto factor = [&](int turn) { return factors[static_cast<std::size_t>((axis + turn) % 3)]; };
    const float radius = radius_ * std::max(factor(1), factor(2));
    shape.SetCapsule(radius, height_ * factor(0) / 2 - radius, axis);
}

void MeshCollider::BuildShape(CollisionShape& shape, Vec3) const {
    shape.SetMesh(PhysicsWorld::Get().Arrange(mesh_.Get()), GetNode()->LossyScale()); // mirrored ones too
}

} // namespace engine
