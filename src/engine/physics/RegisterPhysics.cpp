/*
 * Enters the colliders, the rigid body and the joint in the class registry, each under a fixed
 * name and with its direct base. The character controller counts as a collider there, while the
 * rigid body and the joint are plain components.
 */
#include "base/ClassRegistry.h"
#include "engine/Register.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Rigidbody.h"

namespace engine {

void RegisterPhysics() {
    using Classes = base::ClassRegistry;
    Classes::Register<Collider>("engine.Collider").Base<Component>();
    Classes::Register<SphereCollider>("engine.SphereCollider").Base<Collider>();
    Classes::Register<BoxCollider>("engine.BoxCollider").Base<Collider>();
    Classes::Register<CapsuleCollider>("engine.CapsuleCollider").Base<Collider>();
    Classes::Register<MeshCollider>("engine.MeshCollider").Base<Collider>();
    Classes::Register<TerrainCollider>("engine.TerrainCollider").Base<Collider>();
    Classes::Register<CharacterController>("engine.CharacterController").Base<Collider>();
    Classes::Register<Rigidbody>("engine.Rigidbody").Base<Component>();
    Classes::Register<CharacterJoint>("engine.CharacterJoint").Base<Component>();
}

} // namespace engine
