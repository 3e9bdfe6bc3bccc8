#include "engine/physics/Rigidbody.h"

#include "engine/physics/PhysicsWorld.h"

namespace engine {

Rigidbody::Rigidbody() = default;
Rigidbody::~Rigidbody() = default;

void Rigidbody::OnEnabled() {
    // a node has one: a new one takes over, mostly from one that is doomed
    if (Rigidbody* other = PhysicsWorld::DriverOf(*GetNode())) PhysicsWorld::Get().Release(*other);
    PhysicsWorld::Get().Drive(*this);
}

void Rigidbody::OnDisabled() {
    target_.reset(); // pooled bodies start afresh
    PhysicsWorld::Get().Release(*this);
}

void Rigidbody::Changed() {
    if (carrier_) PhysicsWorld::Get().Drive(*this);
}

void Rigidbody::MovePosition(Vec3 position) { target_ = position; }
void Rigidbody::AddForce(Vec3 force) {
    if (carrier_ && carrier_->IsFalling() && IsFinite(force)) carrier_->object.applyCentralForce(ToBullet(force));
}
void Rigidbody::AddTorque(Vec3 torque) {
    if (carrier_ && carrier_->IsFalling() && IsFinite(torque)) carrier_->object.applyTorque(ToBullet(torque));
}

} // namespace engine
