/*
 * Keeps a pose and a box for each collider, which casts read, and runs the library's step over the
 * same bodies. Nodes that move are only noted, and Follow renews their poses and boxes before a
 * sweep or a step reads them. Step carries out requested moves, hands changed poses to the
 * library, lets it step, writes the results back to the nodes and last of all tells components
 * which touches began, lasted or ended. Travel records what fast bodies meet on their way, and
 * TellTouches merges that with the library's own contacts.
 */
#include "engine/physics/PhysicsWorld.h"

#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"

namespace engine {

namespace {

base::StaticSlot<PhysicsWorld, base::ResetStage::Engine> slot;

constexpr float Gravity = -9.81f;

// Layers that take no notice of each other: characters and their parts, but for players, NPCs and monsters among
// themselves; areas that look for targets see nothing of a character but what can be hurt, and those that look for
// targets alone see no ground either.
constexpr int Characters = LayerMask({Layer::Player, Layer::Npc, Layer::Monster, Layer::OtherPlayer});
constexpr int CharacterParts = Characters | LayerMask({Layer::Ragdoll, Layer::Hurt});
// The constructor applies each row in both directions, so one row per pair is enough: Player and
// Ragdoll are apart through the Ragdoll row alone, while Player and Monster stand in no row
// together and so meet.
constexpr std::pair<Layer, int> Apart[] = {{Layer::OtherPlayer, CharacterParts},
                                           {Layer::Ragdoll, CharacterParts},
                                           {Layer::Hurt, CharacterParts},
                                           {Layer::TargetArea, Characters | GroundLayers},
                                           {Layer::TargetWallArea, Characters}};

/// Below this a difference in pose comes from rounding.
constexpr float Tiny = 1e-5f;
/// Slower bodies rest, in metres and radians per second. They never sleep, and the solver alone would let them creep.
constexpr float Rest = 0.01f;

// The smaller id comes first, so ids 7 and 3 give {3, 7} whichever way round the colliders are
// passed. Ignored pairs and touches rely on this to be found again.
std::pair<int, int> Ids(const Collider& a, const Collider& b) { return std::minmax(a.InstanceId(), b.InstanceId()); }

CollisionBody* BodyOf(const btCollisionObject* object) { return static_cast<CollisionBody*>(object->getUserPointer()); }

// Needs a body with a collider; needsCollision turns away those without one before it asks.
bool IsScenery(const CollisionBody& body) {
    return !body.collider->IsTrigger() &&
           (body.shape.IsMesh() || SceneryLayers >> body.collider->GetNode()->Layer() & 1);
}

} // namespace

// The shape is declared before the object and so exists when the object takes its pointer. Mass 0
// makes the body static until Configure gives it another.
CollisionBody::CollisionBody(Collider* c)
    : collider(c), object(btRigidBody::btRigidBodyConstructionInfo(0, nullptr, shape.Get())) {
    // The way back from the library's callbacks to this body, for which it must stay at its
    // address.
    object.setUserPointer(this);
    object.forceActivationState(DISABLE_DEACTIVATION);
    object.setRollingFriction(0.05f); // else nothing round ever comes to rest
}

PhysicsWorld& PhysicsWorld::Get() { return slot.Get(); }

PhysicsWorld::PhysicsWorld() {
    // All layers meet until a row of Apart clears their bits.
    meeting_.fill(~0u);
    for (const auto& [layer, others] : Apart)
        for (int other = 0; other < 32; ++other)
            if (others >> other & 1) SetLayersMeet(static_cast<int>(layer), other, false);
    library_.setGravity({0, Gravity, 0});
    Frame::Join(FrameStage::Simulate, {this, &PhysicsWorld::Step});
}

// Remove takes the last body off the list each time, which ends the loop. Rigid bodies may outlive
// the world, and without a carrier a later Release has nothing to do.
PhysicsWorld::~PhysicsWorld() {
    while (!bodies_.empty()) Remove(*bodies_.back());
    for (Rigidbody* rigidbody : rigidbodies_) rigidbody->carrier_ = nullptr;
}

void PhysicsWorld::SetLayersMeet(int a, int b, bool meet) {
    // The mask of each layer holds the other's bit, so LayersMeet can read either one.
    const auto set = [&](int of, int other) {
        std::uint32_t& mask = base::At(meeting_, of);
        mask = meet ? mask | 1u << other : mask & ~(1u << other);
    };
    set(a, b);
    set(b, a);
}

void PhysicsWorld::Ignore(const Collider& a, const Collider& b, bool ignore) {
    // Erasing first keeps a pair in the list once at most, however often it is ignored, so a
    // single call takes it out again.
    std::erase(ignored_, Ids(a, b));
    if (ignore) ignored_.push_back(Ids(a, b));
}

bool PhysicsWorld::Meet(const Collider& a, const Collider& b) const {
    return a.GetNode() != b.GetNode() && LayersMeet(a.GetNode()->Layer(), b.GetNode()->Layer()) &&
           (ignored_.empty() || std::find(ignored_.begin(), ignored_.end(), Ids(a, b)) == ignored_.end());
}

// ---- colliders

void PhysicsWorld::Add(CollisionBody& body) {
    // The index is the place in both bodies_ and boxes_, so both must have grown before Place
    // writes the box. Place also builds the shape, which the library needs when the object is
    // added.
    body.index = static_cast<int>(bodies_.size());
    body.reshaped = true; // values may have changed meanwhile
    bodies_.push_back(&body);
    boxes_.Resize(bodies_.size());
    Place(body);
    body.object.setWorldTransform(body.pose);
    // Group 1 with a full mask lets every pair through the library's first filter. Its defaults
    // would drop pairs of static objects, and with them triggers that no rigid body drives;
    // Dispatcher makes the choice instead.
    library_.addRigidBody(&body.object, 1, -1);
}

void PhysicsWorld::Remove(CollisionBody& body) {
    if (body.index < 0) return;
    const int id = body.collider->InstanceId();
    // Ids outlive a stay in the world, so a collider that comes back would otherwise still be
    // ignored.
    std::erase_if(ignored_, [id](const auto& pair) { return pair.first == id || pair.second == id; });
    // A collider can leave and return between two steps with the same ids. The mark makes
    // TellTouches end the old touch and begin a new one instead of going on with it.
    for (Touch& touch : touches_) touch.over |= touch.ids.first == id || touch.ids.second == id;
    library_.removeRigidBody(&body.object);
    if (std::exchange(body.moved, false)) std::erase(moved_, &body);

    // The last body fills the gap, so nothing else shifts: with four bodies, removing index 1
    // moves the one at 3 to 1. If the body is itself the last, the index is set to -1 only after
    // this exchange and so stays -1.
    CollisionBody& last = *bodies_.back();
    last.index = body.index;
    bodies_[static_cast<std::size_t>(body.index)] = &last;
    body.index = -1;
    bodies_.pop_back();
    boxes_.Resize(bodies_.size());
    if (&last != &body) NoteMoved(last); // its box has a new place
}

void PhysicsWorld::TakeLeave(Collider& collider) {
    const int id = collider.InstanceId();
    // Both lists are searched because this can be called from a hook while TellTouches is still
    // working through them.
    for (std::vector<Touch>* list : {&lastTouches_, &touches_})
        for (Touch& touch : *list) {
            if (!touch.trigger || !touch.told || (touch.ids.first != id && touch.ids.second != id)) continue;
            // Cleared before the hooks run, so that neither they nor the next TellTouches tell
            // this end again. Only the other collider's node hears of it here.
            touch.told = false;
            for (const Ref<Collider>& other : {touch.a, touch.b})
                if (other && other != &collider && other->GetNode()->ActiveInHierarchy())
                    other->GetNode()->Notify(true, &Component::OnTriggerExit, collider);
        }
}

void PhysicsWorld::Follow() {
    for (CollisionBody* body : moved_) {
        body->moved = false;
        Place(*body);
    }
    moved_.clear();
}

void PhysicsWorld::Place(CollisionBody& body) {
    TakePose(body);
    btVector3 low, high;
    body.shape.GetBounds(body.pose, low, high);
    boxes_.Set(static_cast<std::size_t>(body.index), FromBullet(low), FromBullet(high));
    // Casts use the new pose at once; the library gets it in the next Step.
    body.stale = true;
}

void PhysicsWorld::TakePose(CollisionBody& body) {
    const Node::WorldPose& node = body.collider->GetNode()->World();
    // Lengths change with scale but not with turning or moving, so a node that only moves keeps
    // its shape and skips the costly rebuild.
    const Vec3 axes{node.x.SquaredLength(), node.y.SquaredLength(), node.z.SquaredLength()};
    // One infinite or NaN part spoils the sum, so a single test covers them all.
    if (!IsFinite(node.position + axes + body.collider->center_)) return; // stays where it was
    if (body.reshaped || !(axes == body.axes)) {
        body.reshaped = false;
        body.axes = axes;
        // The shape takes the scale without its sign, the offset with it: at scale -2 a centre at
        // 1 gives a size factor of 2 and an offset of -2, on the mirrored side.
        const Vec3 scale = body.collider->GetNode()->LossyScale();
        body.collider->BuildShape(body.shape, {std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
        // The object holds a plain pointer to the shape, so it is set anew after each build.
        body.object.setCollisionShape(body.shape.Get());
        body.offset = base::Scale(body.collider->center_, scale);
    }
    const Vec3 x = node.rotation * Vec3::Right, y = node.rotation * Vec3::Up, z = node.rotation * Vec3::Forward;
    // The values go in row by row, which makes the turned axes the columns of the basis. The
    // offset is scaled already and only needs turning.
    body.pose.getBasis().setValue(x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z);
    body.pose.setOrigin(ToBullet(node.position + x * body.offset.x + y * body.offset.y + z * body.offset.z));
}

std::shared_ptr<CollisionMesh> PhysicsWorld::Arrange(const Mesh* mesh) {
    if (!mesh || mesh->triangles.size() < 3) return nullptr;
    // With 8 vertices the indices 0 to 7 pass, while -1 and 8 refuse the whole mesh.
    for (const int index : mesh->triangles) {
        if (index >= 0 && static_cast<std::size_t>(index) < mesh->vertices.size()) continue;
        base::Log::Error("a triangle of mesh " + mesh->Name() + " names vertex " + std::to_string(index) + " of " +
                         std::to_string(mesh->vertices.size()));
        return nullptr;
    }
    if (!std::all_of(mesh->vertices.begin(), mesh->vertices.end(), IsFinite)) {
        base::Log::Error("a vertex of mesh " + mesh->Name() + " is no number");
        return nullptr;
    }
    // Must come before the lookup: a newly made entry is empty, counts as expired and would be
    // erased under the reference.
    std::erase_if(meshes_, [](const auto& entry) { return entry.second.expired(); });
    std::weak_ptr<CollisionMesh>& known = meshes_[mesh->InstanceId()];
    std::shared_ptr<CollisionMesh> arranged = known.lock();
    // A mesh whose data changed under the same id gets a new arrangement. The map holds weak
    // pointers, so colliders still using the old one keep it alive.
    if (!arranged || !arranged->IsOf(mesh->vertices, mesh->triangles))
        known = arranged = std::make_shared<CollisionMesh>(mesh->vertices, mesh->triangles);
    return arranged;
}

// ---- rigid bodies

Rigidbody* PhysicsWorld::DriverOf(const Node& node) {
    for (Component* component : node.Components())
        if (auto* rigidbody = dynamic_cast<Rigidbody*>(component); rigidbody && rigidbody->carrier_) return rigidbody;
    return nullptr;
}

CollisionBody& PhysicsWorld::CarrierFor(Rigidbody& rigidbody) {
    CollisionBody* carrier = nullptr;
    for (Component* component : rigidbody.GetNode()->Components()) {
        const auto* collider = dynamic_cast<Collider*>(component);
        if (!collider || !collider->body_ || collider->body_->index < 0) continue;
        // A solid collider replaces a trigger but never another solid one: of a trigger, a box and
        // a sphere in this order, the box is taken. Colliders that are not in the world were
        // passed over above.
        if (!carrier || (carrier->collider->IsTrigger() && !collider->IsTrigger())) carrier = collider->body_.get();
    }
    if (carrier) return *carrier;
    if (!rigidbody.bare_) rigidbody.bare_ = std::make_unique<CollisionBody>(nullptr);
    return *rigidbody.bare_;
}

void PhysicsWorld::Drive(Rigidbody& rigidbody) {
    CollisionBody& carrier = CarrierFor(rigidbody);
    if (const CollisionBody* old = rigidbody.carrier_; old != &carrier) {
        if (old) {
            // Has to happen before Release, which configures the old carrier without a driver and
            // so sets its speed to zero.
            carrier.object.setLinearVelocity(old->object.getLinearVelocity());
            carrier.object.setAngularVelocity(old->object.getAngularVelocity());
        }
        Release(rigidbody);
        rigidbodies_.push_back(&rigidbody);
        rigidbody.carrier_ = &carrier;
        carrier.driver = &rigidbody;
    }
    Configure(carrier);
}

void PhysicsWorld::Release(Rigidbody& rigidbody) {
    CollisionBody* carrier = std::exchange(rigidbody.carrier_, nullptr);
    if (!carrier) return;
    std::erase(rigidbodies_, &rigidbody);
    // Configure reads the driver, so it is cleared first. A collider still in the world then
    // becomes static again, and any other body stays out of the library.
    carrier->driver = nullptr;
    Configure(*carrier);
}

void PhysicsWorld::Configure(CollisionBody& body) {
    btRigidBody& object = body.object;
    const Rigidbody* driver = body.driver;
    // The library can't move triangle meshes by forces, so a body shaped by one stays where its
    // node is.
    const bool falls = driver && !driver->IsKinematic() && !body.shape.IsMesh();
    // A mass of 0 would mean static to the library, so it becomes 0.0001. fmax drops a NaN in
    // favour of the other number.
    const float mass = falls ? std::fmin(std::fmax(driver->Mass(), 1e-4f), 1e9f) : 0; // also of one that is no number
    btVector3 inertia(0, 0, 0);
    if (falls) body.shape.Get()->calculateLocalInertia(mass, inertia);

    // The library sorts bodies into moving and static ones when they are added, so a change of
    // mass needs taking out and adding again.
    if (object.isInWorld()) library_.removeRigidBody(&object);
    object.setMassProps(mass, inertia);
    object.updateInertiaTensor();
    object.setDamping(0, 0.05f);
    std::erase(falling_, &body);
    if (falls) {
        // Before those whose nodes hang on its own, which takes them along when it is moved.
        const auto hangsOnIt = [&](const CollisionBody* other) {
            return other->driver->GetNode()->IsBelow(driver->GetNode());
        };
        // A parent that starts to fall after its child is still put ahead of it. MoveNodes then
        // moves the parent first, and the child's own pose, written later, stands.
        falling_.insert(std::ranges::find_if(falling_, hangsOnIt), &body);
    } else {
        object.clearForces();
        object.setLinearVelocity({0, 0, 0});
        object.setAngularVelocity({0, 0, 0});
    }
    if (body.index < 0 && !driver) return;
    library_.addRigidBody(&object, 1, -1);
    // After adding, because adding gives a moving body the gravity of the whole world, even one
    // that uses none.
    object.setGravity({0, falls && driver->UsesGravity() ? Gravity : 0, 0});
}

// ---- the step

bool PhysicsWorld::Dispatcher::needsCollision(const btCollisionObject* a, const btCollisionObject* b) {
    // A rigid body without colliders has no shape to touch with. The order matters, as all tests
    // below read the colliders.
    const CollisionBody &x = *BodyOf(a), &y = *BodyOf(b);
    if (!x.collider || !y.collider) return false;
    // Without a rigid body only triggers take notice, and not of the scenery.
    if (!x.driver && !y.driver &&
        ((!x.collider->IsTrigger() && !y.collider->IsTrigger()) || IsScenery(x) || IsScenery(y)))
        return false;
    return Get().Meet(*x.collider, *y.collider);
}

bool PhysicsWorld::Dispatcher::needsResponse(const btCollisionObject* a, const btCollisionObject* b) {
    const CollisionBody &x = *BodyOf(a), &y = *BodyOf(b);
    // Triggers are noticed but push nothing. Travel asks the same question to decide what ends a
    // way.
    if (!needsCollision(a, b) || x.collider->IsTrigger() || y.collider->IsTrigger()) return false;
    // a body isn't pushed by its own parts
    const Node *n = x.collider->GetNode(), *m = y.collider->GetNode();
    return !n->IsBelow(m) && !m->IsBelow(n);
}

// The parts passed here are declared before library_ in the world, so they are built before it and
// destroyed after it.
PhysicsWorld::Library::Library(PhysicsWorld& world)
    : btDiscreteDynamicsWorld(&world.dispatcher_, &world.broadphase_, &world.solver_, &world.configuration_),
      world_(world) {}

// Only falling bodies move during a step. Step has refreshed the boxes of the others where their
// pose changed, so going through all of them is spared.
void PhysicsWorld::Library::updateAabbs() {
    for (CollisionBody* body : world_.falling_) updateSingleAabb(&body->object);
}

/// A body that goes farther than its own size, here a sphere in its middle, meets what lies between. What is solid ends
/// its way: the answer is the part that it can go, and `stoppedBy` the normal there.
Vec3 PhysicsWorld::Travel(CollisionBody& body, Vec3 way, float radius, Vec3& stoppedBy) {
    float length = way.Length();
    // A way of zero length ends here too, before the division by it. stoppedBy stays untouched,
    // which callers read as not stopped.
    if (!body.collider || radius <= 0 || length <= radius) return way;
    Follow();
    const btCapsuleShape sphere(radius, 0);
    const Vec3 start = FromBullet(body.pose.getOrigin()), direction = way / length;
    const auto first = std::ssize(passed_);
    // Sweep holds length by reference, so each solid hit shortens the search for the colliders
    // that follow.
    Sweep(start, Vec3::One * radius, direction, length, Physics::AllLayers, Physics::Triggers::Meet,
          [&](CollisionBody& other) {
              ShapeHit hit{.distance = length};
              if (!dispatcher_.needsCollision(&body.object, &other.object) ||
                  !other.shape.Sweep(other.pose, sphere, body.pose, ToBullet(direction), hit))
                  return;
              Collider *a = body.collider, *b = other.collider;
              passed_.push_back(
                  {a, b, Ids(*a, *b), a->IsTrigger() || b->IsTrigger(), FromBullet(hit.point), FromBullet(hit.normal)});
              // Triggers and whatever a kinematic body meets are recorded above but don't shorten
              // the way.
              if (!body.IsFalling() || !dispatcher_.needsResponse(&body.object, &other.object)) return;
              length = hit.distance;
              way = direction * length;
              stoppedBy = FromBullet(hit.normal);
          });
    // Boxes come in no order of distance, so a trigger 5 away may be recorded before a wall at 3
    // cuts the way. The centre of the sphere at the touch, point plus normal times radius, then
    // lies beyond 3.01 and the entry goes. Entries of other bodies, before `first`, stay.
    const auto isBeyond = [&](const Touch& touch) {
        return Dot(touch.point + touch.normal * radius - start, direction) > length + 0.01f;
    };
    passed_.erase(std::remove_if(passed_.begin() + first, passed_.end(), isBeyond), passed_.end());
    return way;
}

void PhysicsWorld::Step() {
    passed_.clear();
    for (Rigidbody* rigidbody : rigidbodies_) {
        // Taken out as it is read, so one request moves the body once.
        const auto target = std::exchange(rigidbody->target_, std::nullopt);
        if (!target) continue;
        // An earlier move in this loop may have carried this node along, and Travel starts from
        // the body's pose.
        Follow();
        CollisionBody& body = *rigidbody->carrier_;
        Vec3 normal;
        const Vec3 gone = Travel(body, *target - rigidbody->Position(), body.shape.InnerRadius(), normal);
        rigidbody->GetNode()->SetPosition(normal == Vec3() ? *target : rigidbody->Position() + gone);
    }
    Follow();
    for (CollisionBody* body : bodies_) {
        // The mark is cleared for falling bodies as well, whose poses are compared in the next
        // loop instead.
        if (!std::exchange(body->stale, false) || body->IsFalling()) continue;
        body->object.setWorldTransform(body->pose);
        library_.updateSingleAabb(&body->object);
    }
    for (CollisionBody* body : falling_) {
        // only where someone else moved the node: writing back what the library itself found would make it drift
        const Node& node = *body->driver->GetNode();
        // No collider means that Place never renews this pose, so it is read from the node.
        if (!body->collider) body->pose = btTransform(ToBullet(node.Rotation()), ToBullet(node.Position()));
        const btTransform& known = body->object.getWorldTransform();
        if (known.getOrigin().distance2(body->pose.getOrigin()) < Tiny * Tiny &&
            known.getRotation().angleShortestPath(body->pose.getRotation()) < 1e-3f)
            continue;
        body->object.setWorldTransform(body->pose);
        body->object.setInterpolationWorldTransform(body->pose);
    }
    // With 0 substeps the library makes one step of just this length and keeps no remainder for
    // later.
    library_.stepSimulation(Time::FixedDelta(), 0);
    MoveNodes();
    TellTouches();
}

void PhysicsWorld::MoveNodes() {
    for (CollisionBody* body : falling_) {
        const btVector3& spin = body->object.getAngularVelocity();
        // The node stays as it is, so the next Step finds the library's pose apart from it and
        // puts the object back. This keeps slow creeping from adding up.
        if (body->object.getLinearVelocity().length2() < Rest * Rest && spin.length2() < Rest * Rest) continue;
        const float limit = body->driver->MaxAngularVelocity();
        if (spin.length2() > limit * limit) body->object.setAngularVelocity(spin.normalized() * limit);

        // With half its size, so that what it only slides along doesn't stop it.
        btTransform& pose = body->object.getWorldTransform();
        // Copies, since the pose and the speed are changed below.
        const btVector3 from = body->pose.getOrigin(), speed = body->object.getLinearVelocity();
        Vec3 normal;
        const Vec3 gone = Travel(*body, FromBullet(pose.getOrigin() - from), body->shape.InnerRadius() / 2, normal);
        if (normal != Vec3()) {
            pose.setOrigin(from + ToBullet(gone));
            // Only the part along the normal is lost, so the body slides on: a speed of (3, -4, 0)
            // on a floor with normal (0, 1, 0) becomes (3, 0, 0).
            body->object.setLinearVelocity(ToBullet(ProjectOnPlane(FromBullet(speed), normal)));
        }
        Node& node = *body->driver->GetNode();
        // Undoes the offset of TakePose: the library knows the middle of the shape, the node needs
        // its own origin.
        node.SetPosition(FromBullet(pose.getOrigin() - pose.getBasis() * ToBullet(body->offset)));
        node.SetRotation(FromBullet(pose.getRotation()));
    }
}

// ---- contacts

void PhysicsWorld::TellTouches() {
    // The library keeps the contacts of some that were put far apart.
    const auto areNear = [](const btPersistentManifold& manifold) {
        const btBroadphaseProxy &a = *manifold.getBody0()->getBroadphaseHandle(),
                                &b = *manifold.getBody1()->getBroadphaseHandle();
        return TestAabbAgainstAabb2(a.m_aabbMin, a.m_aabbMax, b.m_aabbMin, b.m_aabbMax);
    };
    // The previous touches move to lastTouches_ with their told marks. What lands in touches_ is
    // older still and is overwritten.
    std::swap(touches_, lastTouches_);
    touches_ = passed_;
    for (int i = 0; i < dispatcher_.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher_.getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0 || !areNear(manifold) ||
            !dispatcher_.needsCollision(manifold.getBody0(), manifold.getBody1()))
            continue;
        // One point stands for the pair. Distances are negative inside, so -0.02 wins over 0.01.
        int deepest = 0;
        for (int point = 1; point < manifold.getNumContacts(); ++point)
            if (manifold.getContactPoint(point).getDistance() < manifold.getContactPoint(deepest).getDistance())
                deepest = point;
        const btManifoldPoint& point = manifold.getContactPoint(deepest);
        Collider *a = BodyOf(manifold.getBody0())->collider, *b = BodyOf(manifold.getBody1())->collider;
        const bool trigger = a->IsTrigger() || b->IsTrigger();
        // The library reports contacts slightly before bodies meet. That will do for solid ones,
        // but a trigger needs a real overlap.
        if (trigger && point.getDistance() > 0) continue;
        touches_.push_back(
            {a, b, Ids(*a, *b), trigger, FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB)});
    }
    // A pair can be in both passed_ and the contacts; sorting brings the two together so that one
    // goes. The walk below needs both lists in this order.
    std::sort(touches_.begin(), touches_.end());
    touches_.erase(std::unique(touches_.begin(), touches_.end()), touches_.end());

    // The lists keep their entries while the hooks run; what these destroy reads as null, what they pool is over.
    const auto enter = [this](Touch& touch) {
        touch.told = !touch.over;
        if (touch.told) Tell(touch, Phase::Enter);
    };
    const auto exit = [this](Touch& touch) {
        if (std::exchange(touch.told, false)) Tell(touch, Phase::Exit);
    };
    auto now = touches_.begin();
    auto last = lastTouches_.begin();
    // Walks both lists side by side. With {1,2} and {3,4} before and {3,4} and {5,6} now, the
    // first pair exits, the second stays and the third enters.
    while (now != touches_.end() || last != lastTouches_.end()) {
        if (last == lastTouches_.end() || (now != touches_.end() && *now < *last)) {
            enter(*now++);
        } else if (now == touches_.end() || *last < *now || last->over) {
            // For a touch that is over, only the old entry is passed. The new one with the same
            // ids then comes up alone and enters.
            exit(*last++);
        } else {
            // The mark moves on even when no stay is told, so that a touch a hook has just ended
            // still gets its exit in the next step.
            now->told = std::exchange(last->told, false);
            if (!now->over) Tell(*now, Phase::Stay);
            ++now, ++last;
        }
    }
}

void PhysicsWorld::Tell(const Touch& touch, Phase phase) {
    const auto tell = [&](const Ref<Collider>& self, const Ref<Collider>& other, Vec3 normal) {
        // Checked for each side anew, because the hooks of the first may destroy or deactivate the
        // second.
        if (!self || !other || !self->GetNode()->ActiveInHierarchy()) return;
        Node& node = *self->GetNode();
        if (touch.trigger) {
            const auto hook = phase == Phase::Enter  ? &Component::OnTriggerEnter
                              : phase == Phase::Exit ? &Component::OnTriggerExit
                                                     : &Component::OnTriggerStay;
            node.Notify(true, hook, *other);
        } else if (phase == Phase::Enter) {
            node.Notify(true, &Component::OnCollisionEnter, Collision{other.Get(), touch.point, normal});
        } else if (phase == Phase::Exit) {
            node.Notify(true, &Component::OnCollisionExit, Collision{other.Get(), {}, {}});
        }
    };
    tell(touch.a, touch.b, touch.normal);
    // The stored normal points to a, so b gets it turned round.
    tell(touch.b, touch.a, -touch.normal);
}

} // namespace engine
