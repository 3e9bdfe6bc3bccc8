#pragma once

#include "engine/core/Node.h"

#include <memory>

namespace engine {

class CollisionBody;

/// Lets physics move the node, by gravity, forces and what its colliders run into. The first solid collider on the node
/// gives the body its shape; without a collider it falls through everything.
class Rigidbody : public Component {
public:
    Rigidbody();
    ~Rigidbody() override;

    /// A kinematic body goes only where its node is put.
    bool IsKinematic() const { return isKinematic_; }
    void SetKinematic(bool isKinematic) { Set(isKinematic_, isKinematic); }
    bool UsesGravity() const { return useGravity_; }
    void SetUseGravity(bool useGravity) { Set(useGravity_, useGravity); }
    float Mass() const { return mass_; }
    void SetMass(float mass) { Set(mass_, mass); }
    /// Radians per second.
    float MaxAngularVelocity() const { return maxAngularVelocity_; }
    void SetMaxAngularVelocity(float speed) { maxAngularVelocity_ = speed; }

    Vec3 Position() const { return GetNode()->Position(); }
    /// Puts the node there at the beginning of the next step, which finds its contacts, those on the way too; a solid
    /// one ends the way of a body that is not kinematic. The last call counts.
    void MovePosition(Vec3 position);
    // Both act over the next step only.
    void AddForce(Vec3 force);
    void AddTorque(Vec3 torque);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("mass", mass_);
        v("useGravity", useGravity_);
        v("isKinematic", isKinematic_);
        v("maxAngularVelocity", maxAngularVelocity_);
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsWorld;
    template<class T>
    void Set(T& member, T value) {
        if (member == value) return;
        member = value;
        Changed();
    }
    void Changed();

    float mass_ = 1;
    bool useGravity_ = true;
    bool isKinematic_ = false;
    float maxAngularVelocity_ = 7;

    CollisionBody* carrier_ = nullptr;    // a collider's, or the one below
    std::unique_ptr<CollisionBody> bare_; // for a node without colliders
    std::optional<Vec3> target_;
};

/// A ragdoll's joint. Its values are stored; nothing holds the bodies together.
class CharacterJoint : public Component {
public:
    Ref<Rigidbody> connectedBody;
    Vec3 anchor, axis = Vec3::Right, swingAxis = Vec3::Up;
    // degrees
    float lowTwistLimit = -20, highTwistLimit = 70, swing1Limit = 40, swing2Limit = 40;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("connectedBody", connectedBody);
        v("anchor", anchor);
        v("axis", axis);
        v("swingAxis", swingAxis);
        v("lowTwistLimit", lowTwistLimit);
        v("highTwistLimit", highTwistLimit);
        v("swing1Limit", swing1Limit);
        v("swing2Limit", swing2Limit);
    }
};

} // namespace engine
