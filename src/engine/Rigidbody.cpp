/*
 * Passes the state of a rigidbody and the forces on it to the physics world. Without a carrier,
 * forces are lost and Changed does nothing, whereas a position to move to is stored in target_.
 */
#include "engine/Rigidbody.h"

#include "engine/PhysicsWorld.h"

namespace engine {

Rigidbody::Rigidbody() = default;
Rigidbody::~Rigidbody() = default;

void Rigidbody::OnEnabled() { PhysicsWorld::Get().Drive(*this); }
void Rigidbody::OnDisabled() { PhysicsWorld::Get().Drive(*this); }
void Rigidbody::Changed() {
    if (carrier_) PhysicsWorld::Get().Drive(*this);
}

void Rigidbody::MovePosition(Vec3 position) { target_ = position; }
void Rigidbody::AddForce(Vec3 force) {
    if (carrier_) carrier_->object.applyCentralForce(ToBullet(force));
}
void Rigidbody::AddTorque(Vec3 torque) {
    if (carrier_) carrier_->object.applyTorque(ToBullet(torque));
}

} // namespace engine
