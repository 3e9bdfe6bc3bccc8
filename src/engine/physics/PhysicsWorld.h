#pragma once

#include "engine/physics/BoxList.h"
#include "engine/physics/CollisionShape.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"

#include <array>

namespace engine {

/// What the world keeps of a collider, or of a rigid body without one.
class CollisionBody {
public:
    explicit CollisionBody(Collider* c);

    Collider* const collider;
    Rigidbody* driver = nullptr;
    int index = -1;       // among the colliders of the world
    bool moved = false;   // since the last cast
    bool stale = false;   // the library has an older pose
    bool reshaped = true; // the shape's own values changed
    Vec3 axes;            // squared lengths of the node's axes in the world, for which the shape was built
    Vec3 offset;          // from the node to the middle of the shape, not yet turned
    btTransform pose = btTransform::getIdentity(); // of the shape, as casts see it
    CollisionShape shape;
    btRigidBody object;

    bool IsFalling() const { return driver && !object.isStaticOrKinematicObject(); }
};

/// All enabled colliders and bodies. Casts run over a flat list of boxes; the steps, with their contacts, are done by
/// the library. Colliders that moved are noted, and followed when the next cast or step needs them.
class PhysicsWorld {
public:
    static PhysicsWorld& Get();
    PhysicsWorld();
    ~PhysicsWorld();

    void Add(CollisionBody& body);
    void Remove(CollisionBody& body);
    /// Tells the triggers and their guests that the collider leaves them, while it can still be named.
    void TakeLeave(Collider& collider);
    void NoteMoved(CollisionBody& body) {
        if (body.moved) return;
        body.moved = true;
        moved_.push_back(&body);
    }
    /// Finds the collider that the rigid body moves with, and hands its values to the library. It keeps its speed.
    void Drive(Rigidbody& rigidbody);
    void Release(Rigidbody& rigidbody);
    /// The one that physics knows of the node's rigid bodies, though it may be doomed; null when there is none.
    static Rigidbody* DriverOf(const Node& node);

    /// Calls `visit(body)` for the colliders whose boxes something with the given half size meets.
    template<class F>
    void Sweep(Vec3 start, Vec3 halfSize, Vec3 direction, const float& distance, int layers, Physics::Triggers triggers,
               F&& visit) {
        if (!IsFinite(start + halfSize + direction) || !(distance >= 0)) return;
        Follow();
        boxes_.Sweep(start, halfSize, direction, distance, [&](std::size_t index) {
            CollisionBody& body = *bodies_[index];
            const Collider& collider = *body.collider;
            if (!(layers >> collider.GetNode()->Layer() & 1)) return;
            if (triggers == Physics::Triggers::Ignore && collider.IsTrigger()) return;
            visit(body);
        });
    }

    /// The triangles of a mesh for a collider, shared by all that use it. Null for a mesh without triangles, or with
    /// a vertex that is missing or no number.
    std::shared_ptr<CollisionMesh> Arrange(const Mesh* mesh);

    /// Whether the two take notice of each other.
    bool Meet(const Collider& a, const Collider& b) const;
    bool LayersMeet(int a, int b) const { return meeting_[static_cast<std::size_t>(a)] >> b & 1; }
    void SetLayersMeet(int a, int b, bool meet);
    void Ignore(const Collider& a, const Collider& b, bool ignore);

private:
    struct Dispatcher : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
        bool needsResponse(const btCollisionObject* a, const btCollisionObject* b) override;
    };
    struct Library : btDiscreteDynamicsWorld {
        Library(PhysicsWorld& world);
        void updateAabbs() override;
        PhysicsWorld& world_;
    };
    /// Two colliders that touch.
    struct Touch {
        Ref<Collider> a, b;
        std::pair<int, int> ids;
        bool trigger;
        Vec3 point, normal; // the normal points to a
        bool over = false;  // one of the two has left the world since, even if it is back
        bool told = false;  // its beginning was told, and its end not yet

        friend auto operator<=>(const Touch& x, const Touch& y) {
            return std::tie(x.ids, x.trigger) <=> std::tie(y.ids, y.trigger);
        }
        friend bool operator==(const Touch& x, const Touch& y) { return x.ids == y.ids && x.trigger == y.trigger; }
    };
    enum class Phase { Enter, Stay, Exit };

    void Follow();
    void Place(CollisionBody& body);
    static void TakePose(CollisionBody& body);
    static CollisionBody& CarrierFor(Rigidbody& rigidbody);
    void Configure(CollisionBody& body);
    Vec3 Travel(CollisionBody& body, Vec3 way, float radius, Vec3& stoppedBy);
    void Step();
    void MoveNodes();
    void TellTouches();
    void Tell(const Touch& touch, Phase phase);

    std::vector<CollisionBody*> bodies_; // those with a collider; boxes_ has the same order
    BoxList boxes_;
    std::vector<CollisionBody*> moved_;
    std::vector<CollisionBody*> falling_;
    std::vector<Rigidbody*> rigidbodies_;

    std::unordered_map<int, std::weak_ptr<CollisionMesh>> meshes_; // by the mesh's instance id
    std::array<std::uint32_t, 32> meeting_;
    std::vector<std::pair<int, int>> ignored_; // instance ids

    std::vector<Touch> touches_, lastTouches_;
    std::vector<Touch> passed_; // what bodies met on the way to where they were moved

    btDefaultCollisionConfiguration configuration_;
    Dispatcher dispatcher_{&configuration_};
    btDbvtBroadphase broadphase_;
    btSequentialImpulseConstraintSolver solver_;
    Library library_{*this};
};

} // namespace engine
