/*
 * Builds small scenes of nodes with colliders and bodies, then checks how casts, contacts, rigid
 * bodies and character controllers behave in them. Casts are asked straight after the scene
 * changes, while contacts and bodies need Frame::Step to bring them forward. Contact tests run
 * through one shared string: Feeler components append to it during a step, and EventsOfStep
 * empties it before the step and returns it afterwards, so the expected texts also fix the order
 * of the calls. Controllers are moved by direct calls of Move, mostly without a step between them.
 * Tables of cases destroy their nodes at the end of each round, since a leftover collider would be
 * met by the next one.
 */
#include "engine/physics/Physics.h"

#include "base/Numbers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Terrain.h"
#include "support/engine/EngineTest.h"
#include "support/engine/GroundMesh.h"

using namespace engine;

namespace {

// The node is placed before the component is added, so the component finds its node at the final
// position from the start. The caller gets the component and reaches the node through GetNode.
template<class T>
T* Make(Vec3 position, const char* name = "node") {
    Node* node = Node::Create(name);
    node->SetPosition(position);
    return node->Add<T>();
}

BoxCollider* Box(Vec3 position, Vec3 size, const char* name = "box") {
    auto* box = Make<BoxCollider>(position, name);
    box->SetSize(size);
    return box;
}

std::string Text(Vec3 v) {
    const auto round = [](float f) { return std::round(f * 100) / 100 + 0.0f; };
    return Vec3{round(v.x), round(v.y), round(v.z)}.ToString();
}

class PhysicsTest : public EngineTest {};

} // namespace

// ---- casts

TEST_F(PhysicsTest, ARayMeetsTheSurfaceOfEachShape) {
    // A square of 2 by 2 in the plane y = 0, cut along its diagonal. Triangle 0 covers the half
    // where z is larger than x, triangle 1 the other; uv grows from 0 to 1 along x and z.
    auto* mesh = NewAsset<Mesh>();
    mesh->vertices = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
    mesh->uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    mesh->triangles = {0, 1, 2, 0, 2, 3};

    // Distances are in world units whatever the length of the direction: the first ray has length
    // 2 and still reports 5 - 0.5 = 4.5. For the capsule's side, a ray 0.2 off the axis of a
    // radius of 0.5 meets it sqrt(0.25 - 0.04) = 0.4583 before the axis, so after 4.5417.
    const struct {
        const char* what;
        std::function<void(Node&)> build;
        Vec3 from, direction;
        float distance; // 0: no hit
        Vec3 normal;
    } cases[] = {
        {"sphere", [](Node& n) { n.Add<SphereCollider>(); }, {0, 5, 0}, {0, -2, 0}, 4.5f, Vec3::Up},
        {"past a sphere", [](Node& n) { n.Add<SphereCollider>(); }, {0.51f, 5, 0}, {0, -1, 0}, 0, {}},
        {"from inside", [](Node& n) { n.Add<SphereCollider>(); }, {0.1f, 0, 0}, {0, -1, 0}, 0, {}},
        {"scaled sphere",
         [](Node& n) {
             // The radius of 0.5 grows by the factor 4 to 2, so the ray from height 5 hits after
             // 3.
             n.Add<SphereCollider>();
             n.SetLocalScale({1, 4, 2}); // the largest factor counts
         },
         {0, 5, 0},
         {0, -1, 0},
         3,
         Vec3::Up},
        {"turned box",
         [](Node& n) {
             // The turned unit box points a corner at the ray, sqrt(0.5) from the centre. The ray
             // runs 0.1 beside that corner and the face recedes at 45 degrees, which adds another
             // 0.1 to the distance.
             n.Add<BoxCollider>();
             n.SetEulerAngles({0, 45, 0});
         },
         {5, 0, 0.1f},
         {-1, 0, 0},
         5 - std::sqrt(0.5f) + 0.1f,
         {0.71f, 0, 0.71f}},
        {"box off its node",
         [](Node& n) {
             // The centre is scaled and turned with the node: (0, 0, 1) becomes (0, 0, 2), then
             // (2, 0, 0). Half the scaled size is 1, so the face lies at x = 3 and the ray from 10
             // travels 7.
             n.Add<BoxCollider>()->SetCenter({0, 0, 1});
             n.SetLocalScale({2, 2, 2});
             n.SetEulerAngles({0, 90, 0});
         },
         {10, 0, 0.5f},
         {-1, 0, 0},
         7,
         Vec3::Right},
        {"capsule's side",
         [](Node& n) { n.Add<CapsuleCollider>()->SetHeight(3); },
         {0.2f, 0.9f, -5},
         {0, 0, 1},
         4.5417f,
         {0.4f, 0, -0.92f}},
        {"capsule's cap",
         [](Node& n) { n.Add<CapsuleCollider>()->SetHeight(3); },
         {0, 5, 0},
         {0, -1, 0},
         3.5f,
         Vec3::Up},
        {"lying capsule",
         [](Node& n) {
             // Direction 0 lays the capsule along x. Its height includes the caps, so the tip is
             // at 1.5 and the ray from 5 travels 3.5.
             auto* capsule = n.Add<CapsuleCollider>();
             capsule->SetHeight(3);
             capsule->SetDirection(0);
         },
         {5, 0, 0},
         {-1, 0, 0},
         3.5f,
         Vec3::Right},
        {"mesh from above",
         [=](Node& n) {
             // The ray at (2, 1) would miss the unscaled square, which ends at 1, so a hit shows
             // that the scale reaches the vertices.
             n.Add<MeshCollider>()->SetSharedMesh(mesh);
             n.SetLocalScale({3, 1, 3});
         },
         {2, 5, 1},
         {0, -1, 0},
         5,
         Vec3::Up},
        {"mesh from below",
         [=](Node& n) { n.Add<MeshCollider>()->SetSharedMesh(mesh); },
         {0, -5, 0},
         {0, 1, 0},
         5,
         -Vec3::Up},
        {"mesh without triangles", [](Node& n) { n.Add<MeshCollider>(); }, {0, 5, 0}, {0, -1, 0}, 0, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Node* node = Node::Create(c.what);
        c.build(*node);
        const RayHit hit = Physics::RayCast(c.from, c.direction, 100);
        // A miss has to leave distance, point and normal at zero, because the same comparisons run
        // for hits and misses.
        EXPECT_NEAR(hit.distance, c.distance, 1e-3f);
        EXPECT_EQ(static_cast<bool>(hit), c.distance > 0);
        EXPECT_EQ(Text(hit.normal), Text(c.normal));
        EXPECT_EQ(Text(hit.point), Text(hit ? c.from + c.direction.Normalized() * c.distance : Vec3()));
        DestroyNow(node);
    }

    // Seen from above, (0.5, 0) lies where x is larger than z, so in triangle 1. Its uv is (0.5 +
    // 1) / 2 = 0.75 and (0 + 1) / 2 = 0.5.
    Make<MeshCollider>({})->SetSharedMesh(mesh);
    const RayHit hit = Physics::RayCast({0.5f, 5, 0}, {0, -1, 0});
    EXPECT_EQ(hit.triangle, 1);
    EXPECT_NEAR(hit.uv.x, 0.75f, 1e-4f);
    EXPECT_NEAR(hit.uv.y, 0.5f, 1e-4f);
}

// No frame is stepped in this test: every cast must see moves, sizes, layers and switches made
// just before it, even those made on a parent.
TEST_F(PhysicsTest, CastsSeeCollidersAsTheyAreNow) {
    BoxCollider* ground = Box({}, Vec3::One, "ground");
    // Name of the first collider below the point, or an empty text when the ray meets nothing.
    const auto below = [](Vec3 from, int layers = Physics::DefaultLayers,
                          Physics::Triggers triggers = Physics::Triggers::Meet) {
        const RayHit hit = Physics::RayCast(from, -Vec3::Up, 100, layers, triggers);
        return hit ? hit.collider->Name() : "";
    };
    EXPECT_EQ(below({0, 5, 0}), "ground");
    Node* parent = Node::Create("parent");
    ground->GetNode()->SetParent(parent);
    parent->SetPosition({10, 0, 0}); // moved with its parent, in the same frame
    EXPECT_EQ(below({0, 5, 0}), "");
    EXPECT_EQ(below({10, 5, 0}), "ground");
    // Around x = 10 a width of 30 reaches from -5 to 25, so the box lies under the origin again
    // though it has not moved.
    ground->SetSize({30, 1, 1});
    EXPECT_EQ(below({0, 5, 0}), "ground");

    ground->GetNode()->SetLayer(10);
    EXPECT_EQ(below({0, 5, 0}, 1 << 10), "ground");
    EXPECT_EQ(below({0, 5, 0}, ~(1 << 10)), "");
    // Layer 2 is not among the default layers, so a cast without a mask passes through it.
    ground->GetNode()->SetLayer(2);
    EXPECT_EQ(below({0, 5, 0}), "");
    ground->GetNode()->SetLayer(0);
    // Triggers are met unless the cast asks to ignore them, even with all layers in its mask.
    ground->SetTrigger(true);
    EXPECT_EQ(below({0, 5, 0}), "ground");
    EXPECT_EQ(below({0, 5, 0}, Physics::AllLayers, Physics::Triggers::Ignore), "");

    ground->SetEnabled(false);
    EXPECT_EQ(below({0, 5, 0}), "");
    ground->SetEnabled(true);
    parent->SetActive(false);
    EXPECT_EQ(below({0, 5, 0}), "");
    parent->SetActive(true);
    EXPECT_EQ(below({0, 5, 0}), "ground");
    // A direction of zero length points nowhere and hits nothing, although the ground is active
    // again.
    EXPECT_FALSE(Physics::RayCast({0, 5, 0}, {}));
}

// What the shape already touches at its start comes first with distance 0; the rest follows by
// distance. The near box has its face at 4.5, less the radius 0.5 gives 4; the far one gives 8.5 -
// 0.5 = 8. The box beside begins at x = 2.5, outside the path.
TEST_F(PhysicsTest, AShapeCastBeginsWithWhatItOverlaps) {
    Box({0, 0, 9}, {4, 4, 1}, "far");
    Make<SphereCollider>({0, 0, 0.3f}, "around");
    Box({0, 0, 5}, {4, 4, 1}, "near");
    Box({0, 0, -5}, {4, 4, 1}, "behind");
    Box({3, 0, 5}, {1, 1, 1}, "beside");

    const auto names = [](const std::vector<RayHit>& hits) {
        std::string text;
        for (const RayHit& hit : hits)
            text += hit.collider->Name() + " " + base::NumberText(std::round(hit.distance * 100) / 100) + " ";
        return text;
    };
    EXPECT_EQ(names(Physics::SphereCastAll({}, 0.5f, {0, 0, 3}, 20)), "around 0 near 4 far 8 ");
    EXPECT_EQ(names(Physics::SphereCastAll({}, 0.5f, {0, 0, 3}, 5)), "around 0 near 4 ");
    // Without a direction even the overlapped sphere is left out, and so it is with an empty layer
    // mask.
    EXPECT_EQ(names(Physics::SphereCastAll({}, 0.5f, {}, 20)), "");
    EXPECT_EQ(names(Physics::SphereCastAll({}, 0.5f, Vec3::Forward, 20, 0)), "");
    // The boxes end at height 2. A capsule whose lower centre is at 3 reaches down to 2.5 and
    // passes above them; with the centre at 2 it reaches 1.5 and hits.
    EXPECT_EQ(names(Physics::CapsuleCastAll({0, 3, 0}, {0, 6, 0}, 0.5f, Vec3::Forward, 20)), "");
    EXPECT_EQ(names(Physics::CapsuleCastAll({0, 2, 0}, {0, 6, 0}, 0.5f, Vec3::Forward, 20)), "near 4 far 8 ");

    // An overlap at the start has no surface to take a normal from, so the normal is the reverse
    // of the cast's direction.
    EXPECT_EQ(Physics::SphereCast({}, 0.5f, Vec3::Forward).normal, -Vec3::Forward);
    // Starting at 1.5, the sphere begins at z = 1 and is clear of the one around the origin, which
    // ends at 0.8. The first hit is therefore the near box.
    const RayHit hit = Physics::SphereCast({0, 0, 1.5f}, 0.5f, Vec3::Forward);
    EXPECT_EQ(hit.collider->Name(), "near");
    EXPECT_EQ(Text(hit.point), Text({0, 0, 4.5f}));
    EXPECT_EQ(Text(hit.normal), Text(-Vec3::Forward));

    // From z = 3 the near face is 1.5 away, between the two radii. The sphere around the origin
    // ends at 0.8 and is out of reach of both.
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 3}, 1.6f).size(), 1u);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 3}, 1.4f).size(), 0u);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 5}, 0.1f).size(), 1u); // wholly inside
}

// Not-a-number and infinity in an origin, direction, distance or radius must end as a miss, not as
// a hit or a failure.
TEST_F(PhysicsTest, CastsThatAreNoNumbersMeetNothing) {
    const float nan = std::nanf(""), endless = Physics::Unlimited;
    Box({}, {2, 2, 2});
    for (const Vec3 origin : {Vec3{nan, 5, 0}, Vec3{0, 5, nan}, Vec3{0, endless, 0}}) {
        EXPECT_FALSE(Physics::RayCast(origin, -Vec3::Up));
        EXPECT_FALSE(Physics::SphereCast(origin, 1, -Vec3::Up));
        EXPECT_TRUE(Physics::OverlapSphere(origin, 10).empty());
    }
    EXPECT_FALSE(Physics::RayCast({0, 5, 0}, {endless, -1, 0}));
    EXPECT_FALSE(Physics::RayCast({0, 5, 0}, -Vec3::Up, nan));
    EXPECT_FALSE(Physics::SphereCast({0, 5, 0}, nan, -Vec3::Up));
    // Layers are numbered 0 to 31. An unknown name leads to a number outside that range, which is
    // refused just like 32.
    EXPECT_THROW(Physics::LayersMeet(LayerNamed("no such layer"), 0), base::IndexOutOfRange);
    EXPECT_THROW(Physics::LayersMeet(0, 32), base::IndexOutOfRange);
}

// ---- contacts

namespace {

// Shared by all Feelers, so that the order of calls between different nodes can be checked too.
std::string events;

/// Notes the contacts of its node.
struct Feeler : Component {
    // Runs inside the callback, which lets a test destroy or pool a node while contacts are still
    // being handed out.
    std::function<void()> also;
    void Note(const char* what, const Collider& other) {
        // Written before the extra action runs, because that action may destroy the node whose
        // name is needed here.
        events += Name() + what + other.Name() + " ";
        if (also) also();
    }
    void OnTriggerEnter(Collider& other) override { Note(">", other); }
    void OnTriggerExit(Collider& other) override { Note("<", other); }
    void OnCollisionEnter(const Collision& hit) override {
        // Kept for checks after the step, and stored before Note so that the extra action could
        // read it as well. Leaving a collision does not overwrite it.
        collision = hit;
        Note("+", *hit.collider);
    }
    void OnCollisionExit(const Collision& hit) override { Note("-", *hit.collider); }
    Collision collision;
};

// Advances one frame of 0.02 seconds and returns a copy of what the Feelers noted in it. Events
// from earlier steps are dropped.
std::string EventsOfStep() {
    events.clear();
    Frame::Step(0.02f);
    return events;
}

} // namespace

// Each case runs four steps: apart, put together, changed and taken apart, with one more after the
// entry to show that a lasting contact is not reported twice. In the texts ">" and "<" stand for
// entering and leaving a trigger, "+" and "-" for a collision.
TEST_F(PhysicsTest, PlacedBodiesMeetAndPart) {
    // a box "a" at the origin and a sphere "b" that is put into it, then changed, then taken away
    const struct {
        const char* what;
        std::function<void(Collider& a, Collider& b)> prepare;
        const char* entering;
        std::function<void(Collider& a, Collider& b)> change;
        const char* changed;
        const char* leaving;
    } cases[] = {
        {"two solids without a body", {}, "", {}, "", ""},
        {"a trigger", [](Collider& a, Collider&) { a.SetTrigger(true); }, "a>b b>a ", {}, "", "a<b b<a "},
        {"a disabled trigger parts", [](Collider& a, Collider&) { a.SetTrigger(true); }, "a>b b>a ",
         [](Collider& a, Collider&) { a.SetEnabled(false); }, "a<b b<a ", ""},
        {"so does a hidden node, which hears nothing itself", [](Collider& a, Collider&) { a.SetTrigger(true); },
         "a>b b>a ", [](Collider&, Collider& b) { b.GetNode()->SetActive(false); }, "a<b ", ""},
        {"one that was pooled and taken out again between two steps comes anew",
         [](Collider& a, Collider&) { a.SetTrigger(true); }, "a>b b>a ",
         [](Collider&, Collider& b) { b.GetNode()->SetActive(false), b.GetNode()->SetActive(true); },
         "a<b b<a a>b b>a ", "a<b b<a "},
        {"a destroyed one has taken its leave by then", [](Collider& a, Collider&) { a.SetTrigger(true); }, "a>b b>a ",
         [](Collider&, Collider& b) { DestroyNow(b.GetNode()); }, "", ""},
        {"a solid with a body",
         [](Collider&, Collider& b) { b.GetNode()->Add<Rigidbody>()->SetUseGravity(false); },
         "a+b b+a ",
         {},
         "",
         "a-b b-a "},
        {"layers apart",
         [](Collider& a, Collider& b) {
             // Layers 22 and 11 do not meet, so the overlap is silent. Once b changes to layer 26
             // the pair is allowed, and the contact begins without either node moving.
             a.SetTrigger(true);
             a.GetNode()->SetLayer(22); // looks for hit colliders only
             b.GetNode()->SetLayer(11);
         },
         "", [](Collider&, Collider& b) { b.GetNode()->SetLayer(26); }, "a>b b>a ", "a<b b<a "},
        {"an ignored pair",
         [](Collider& a, Collider& b) {
             a.SetTrigger(true);
             // The ignored pair lasts until one of the two is disabled. After that they meet like
             // any others, so a collider reused from a pool does not inherit old exceptions.
             Physics::IgnoreCollision(&a, &b);
         },
         "",
         [](Collider&, Collider& b) {
             b.SetEnabled(false); // as its pool does
             b.SetEnabled(true);
         },
         "a>b b>a ", "a<b b<a "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // References rather than plain pointers, because one case destroys b and the checks below
        // must notice it.
        Ref<Collider> a = Box({}, {2, 2, 2}, "a"), b = Make<SphereCollider>({0, 5, 0}, "b");
        a->GetNode()->Add<Feeler>()->SetEnabled(false); // contacts reach disabled components too
        b->GetNode()->Add<Feeler>();
        if (c.prepare) c.prepare(*a, *b);
        EXPECT_EQ(EventsOfStep(), "");
        // The sphere now reaches down to 0.7 while the box ends at 1, so they overlap by 0.3.
        b->GetNode()->SetPosition({0, 1.2f, 0});
        EXPECT_EQ(EventsOfStep(), c.entering);
        EXPECT_EQ(EventsOfStep(), "");
        if (c.change) c.change(*a, *b);
        EXPECT_EQ(EventsOfStep(), c.changed);
        if (b) b->GetNode()->SetPosition({0, 5, 0});
        EXPECT_EQ(EventsOfStep(), c.leaving);
        DestroyNow(a->GetNode());
        if (b) DestroyNow(b->GetNode());
    }
}

// The bullet spans 0.8 to 1.8 and so touches both the wall, which ends at 1, and the roof, which
// begins at 1.6. It destroys itself in its first callback: the wall's half of that contact and the
// whole contact with the roof are dropped, and no leaving is reported later.
TEST_F(PhysicsTest, ContactsWaitForTheEndOfTheStep) {
    Collider* bullet = Make<SphereCollider>({0, 1.3f, 0}, "bullet");
    bullet->GetNode()->Add<Rigidbody>()->SetUseGravity(false);
    auto* feeler = bullet->GetNode()->Add<Feeler>();
    feeler->also = [=] { DestroyNow(bullet->GetNode()); }; // the first hit ends it
    Box({0, 0, 0}, {2, 2, 2}, "wall")->GetNode()->Add<Feeler>();
    Box({0, 2.6f, 0}, {2, 2, 2}, "roof")->GetNode()->Add<Feeler>();
    EXPECT_EQ(EventsOfStep(), "bullet+wall ");
    EXPECT_EQ(EventsOfStep(), "");
}

// Unlike a destroyed bullet, a pooled one still exists, so the first box hears of the entry that
// was under way. The second box gets nothing. In the next step only the first box is told of the
// leaving, as the bullet is inactive by then.
TEST_F(PhysicsTest, ABulletThatIsPooledInAHitMakesNoSecondOne) {
    Collider* bullet = Make<SphereCollider>({0, 1.3f, 0}, "bullet");
    bullet->SetTrigger(true);
    bullet->GetNode()->Add<Feeler>()->also = [=] { bullet->GetNode()->SetActive(false); };
    Box({0, 0, 0}, {2, 2, 2}, "first")->GetNode()->Add<Feeler>();
    Box({0, 2.6f, 0}, {2, 2, 2}, "second")->GetNode()->Add<Feeler>();
    EXPECT_EQ(EventsOfStep(), "bullet>first first>bullet ");
    EXPECT_EQ(EventsOfStep(), "first<bullet ");
}

TEST_F(PhysicsTest, ACollisionTellsPointAndNormal) {
    auto* body = Make<SphereCollider>({3, 5, 0}, "body")->GetNode()->Add<Rigidbody>();
    body->SetUseGravity(false);
    auto* feeler = body->GetNode()->Add<Feeler>();
    auto* ground = Box({0, -1, 0}, {20, 2, 20}, "ground")->GetNode()->Add<Feeler>();
    body->MovePosition({4, 4, 4});
    // Ends 0.01 deep in the ground, since the radius is 0.5 and the ground's top is at 0. Position
    // stays at the old place until the step has run.
    body->MovePosition({3, 0.49f, 0}); // the last call counts, at the next step
    EXPECT_EQ(body->Position(), Vec3(3, 5, 0));
    EXPECT_EQ(EventsOfStep(), "body+ground ground+body ");
    EXPECT_EQ(feeler->collision.GetNode()->Name(), "ground");
    // Each side gets the normal that points from the other one towards itself, so the two are
    // opposite.
    EXPECT_EQ(Text(feeler->collision.normal), Text(Vec3::Up));
    EXPECT_EQ(Text(ground->collision.normal), Text(-Vec3::Up));
    EXPECT_NEAR(Distance(feeler->collision.point, {3, 0, 0}), 0, 0.02f);
}

// ---- bodies

TEST_F(PhysicsTest, ABodyFallsAndRests) {
    Box({0, -1, 0}, {20, 2, 20});
    auto* capsule = Make<CapsuleCollider>({0, 3, 0});
    // With the centre one above the node and a height of 2, the node sits at the capsule's lower
    // tip. When the capsule lies on its side its axis is one radius above the ground, which puts
    // the node at 0.5.
    capsule->SetHeight(2);
    capsule->SetCenter({0, 1, 0});
    capsule->GetNode()->SetEulerAngles({0, 0, 80});
    Node* node = capsule->GetNode();
    auto* body = node->Add<Rigidbody>();
    // A kinematic body is not pulled down, so the node has to stay exactly where it was put.
    body->SetKinematic(true);
    for (int i = 0; i < 10; ++i) Frame::Step(0.02f);
    EXPECT_EQ(node->Position(), Vec3(0, 3, 0));

    body->SetKinematic(false);
    body->SetMass(5);
    // 1000 / 5 * 0.02 gives 4 m/s, and ten steps of 0.02 seconds carry it 0.8 along x, while it
    // falls about 0.2.
    body->AddForce({1000, 0, 0}); // over one step: 4 m/s
    for (int i = 0; i < 10; ++i) Frame::Step(0.02f);
    EXPECT_NEAR(node->Position().x, 0.8f, 0.1f);
    EXPECT_NEAR(node->Position().y, 3 - 0.2f, 0.1f);
    for (int i = 0; i < 250; ++i) Frame::Step(0.02f);
    const Vec3 resting = node->Position();
    EXPECT_NEAR(resting.y, 0.5f, 0.05f); // lies on its side
    // A resting body may tremble a little but must not creep: less than 3 mm in ten steps.
    for (int i = 0; i < 10; ++i) Frame::Step(0.02f);
    EXPECT_LT(Distance(resting, node->Position()), 0.003f);

    // A body without a collider falls as well. It is placed at x = 50, beyond the ground, which
    // ends at 10.
    auto* free = Make<Rigidbody>({50, 10, 0});
    for (int i = 0; i < 50; ++i) Frame::Step(0.02f);
    EXPECT_NEAR(free->Position().y, 5, 0.2f);
}

// With gravity near 10, a free fall covers about 1.3 in the first half second and 5 in a whole
// one. Two falls from rest make 2.55, so that number shows that the speed was lost at the change.
// Without gravity the speed of about 5 is kept, which gives 1.25 + 2.5, roughly 3.7.
TEST_F(PhysicsTest, ABodyFallsOnWhateverHappensToItsParts) {
    const struct {
        const char* what;
        void (*change)(Rigidbody&, Collider&);
        float fallen; // after one second; the change comes after half of it
    } cases[] = {
        {"nothing", [](Rigidbody&, Collider&) {}, 5},
        {"another mass", [](Rigidbody& body, Collider&) { body.SetMass(3); }, 5},
        {"no more gravity", [](Rigidbody& body, Collider&) { body.SetUseGravity(false); }, 3.7f},
        {"a second collider", [](Rigidbody& body, Collider&) { body.GetNode()->Add<BoxCollider>(); }, 5},
        {"its collider is destroyed", [](Rigidbody&, Collider& collider) { DestroyNow(&collider); }, 5},
        {"a mass that is no number", [](Rigidbody& body, Collider&) { body.SetMass(std::nanf("")); }, 5},
        {"a force that is no number",
         [](Rigidbody& body, Collider&) {
             // The force is dropped as a whole; a single bad component let through would spoil the
             // position for good.
             body.AddForce({std::nanf(""), 0, 0});
         },
         5},
        {"a new body, at rest, in place of a doomed one",
         [](Rigidbody& body, Collider&) { Destroy(&body), body.GetNode()->Add<Rigidbody>(); }, 2.55f},
        {"pooled with a move still to make",
         [](Rigidbody& body, Collider&) {
             // Pooling must discard both the pending move and the speed. Otherwise the node would
             // jump to height 100 when it is taken out again.
             body.MovePosition({0, 100, 0});
             body.GetNode()->SetActive(false), body.GetNode()->SetActive(true);
         },
         2.55f},
        {"doomed, and its collider disabled",
         [](Rigidbody& body, Collider& collider) { Destroy(&body), collider.SetEnabled(false); }, 1.4f},
    };
    for (const auto& c : cases) {
        Collider* collider = Make<SphereCollider>({});
        Node* node = collider->GetNode();
        auto* body = node->Add<Rigidbody>();
        for (int i = 0; i < 50; ++i) {
            if (i == 25) c.change(*body, *collider);
            Frame::Step(0.02f);
        }
        // The distance is taken in all three axes, so a drift to the side fails too.
        EXPECT_NEAR(Distance(node->Position(), {0, -c.fallen, 0}), 0, 0.05f) << c.what;
        DestroyNow(node);
    }
}

TEST_F(PhysicsTest, DamagedCollidersHarmNoOthers) {
    // Static, because the captureless lambdas below are turned into plain function pointers and
    // could not capture a local variable.
    static const float nan = std::nanf("");
    const struct {
        const char* what;
        void (*build)(Node&);
        // A piece of text the log must contain, or null when nothing at all may be logged.
        const char* logged;
    } cases[] = {
        {"a centre that is no number",
         [](Node& n) {
             n.Add<BoxCollider>()->SetCenter({nan, 0, 0});
         },
         nullptr},
        {"a rotation that is none",
         [](Node& n) {
             n.Add<BoxCollider>(), n.SetEulerAngles({nan, 0, 0});
         },
         nullptr},
        {"a scale that is none",
         [](Node& n) {
             n.Add<SphereCollider>(), n.SetLocalScale({nan, 1, 1});
         },
         nullptr},
        {"a vertex that is none",
         [](Node& n) {
             auto* mesh = NewAsset<Mesh>();
             mesh->vertices = {{0, 0, 0}, {0, 0, 1}, {nan, 0, 0}};
             mesh->triangles = {0, 1, 2};
             n.Add<MeshCollider>()->SetSharedMesh(mesh);
         },
         "no number"},
        {"a fourth axis", [](Node& n) { n.Add<CapsuleCollider>()->SetDirection(3); }, "no axis 3"},
    };
    Box({0, -1, 0}, {20, 2, 20}, "ground");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        base::LogRecorder log;
        Node* damaged = Node::Create("damaged");
        damaged->SetPosition({5, 0, 5});
        // Built while inactive, so the collider becomes active with the bad value already in it.
        damaged->SetActive(false);
        c.build(*damaged);
        damaged->SetActive(true);
        Node* ball = Make<SphereCollider>({0, 1, 0})->GetNode();
        ball->Add<Rigidbody>();
        for (int i = 0; i < 50; ++i) {
            // Moving the damaged node in every frame makes physics deal with it again and again
            // while the ball falls, not just once at the start.
            damaged->SetPosition({5, 0, 5 + 0.01f * static_cast<float>(i)});
            Frame::Step(0.02f);
        }
        EXPECT_NEAR(Distance(ball->Position(), {0, 0.5f, 0}), 0, 0.05f);
        EXPECT_EQ(Physics::RayCast({-5, 5, 0}, -Vec3::Up).collider->Name(), "ground");
        // The ball must rest at its radius of 0.5 and the ground must still be found by a ray;
        // then the log is compared with what this case expects.
        EXPECT_TRUE(c.logged ? log.Contains(c.logged) : log.Entries().empty());
        DestroyNow(damaged), DestroyNow(ball);
    }
}

// ---- the character controller

TEST_F(PhysicsTest, AControllerWalksLeavesTheGroundAndLands) {
    Box({0, -0.5f, 0}, {4, 1, 4}, "ground");
    auto* walker = Make<CharacterController>({0, 0, 0}, "walker");
    walker->SetCenter({0, 1, 0});
    // The step comes first so that a frame of 0.02 seconds has passed for the move. The velocity
    // checked below is 0.1 / 0.02 = 5.
    const auto move = [&](Vec3 way) {
        Frame::Step(0.02f);
        return walker->Move(way);
    };
    const auto place = [&] { return walker->GetNode()->Position(); };
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(move({0.1f, -0.02f, 0}), CharacterController::Below);
        EXPECT_TRUE(walker->IsGrounded());
    }
    EXPECT_NEAR(place().x, 1, 1e-3f);
    EXPECT_NEAR(place().y, 0, 0.02f);
    EXPECT_NEAR(walker->Velocity().x, 5, 0.01f);

    EXPECT_EQ(move({0, 0.05f, 0}), 0); // a jump begins in the air
    // Starting 0.05 up, the height after n frames is 0.05 + 0.06 n - 0.002 n (n + 1), which
    // returns to zero at about n = 30. The limit of 100 ends the loop if the walker never lands.
    float speed = 3;
    int frames = 0;
    do {
        speed -= 10 * 0.02f;
        move({0.02f, speed * 0.02f, 0});
        ++frames;
    } while (!walker->IsGrounded() && frames < 100);
    EXPECT_NEAR(frames, 30, 2);
    EXPECT_NEAR(place().y, 0, 0.02f);

    // Twenty moves of 0.1 lead from about 1.6 to 3.6. The ground ends at 2, and the radius of 0.5
    // can hold on until 2.5 at most.
    for (int i = 0; i < 20; ++i) move({0.1f, -0.02f, 0}); // over the edge
    EXPECT_FALSE(walker->IsGrounded());
    EXPECT_LT(place().y, -0.1f);

    const Vec3 last = place();
    // An infinite way is ignored entirely, leaving the position unchanged to the last bit.
    move({0, -Physics::Unlimited, 0}); // a speed divided by no time
    EXPECT_EQ(place(), last);
}

// All obstacles stand in one scene and each case walks towards one of them. The walker has a
// radius of 0.5 and keeps about 0.01 away from what stops it: the wall's face at 2.5 holds it at
// 1.99, the block's at -2 holds it at -1.49, and the roof at 3 leaves a walker of height 2 at
// 0.99.
TEST_F(PhysicsTest, AControllerIsStoppedByWhatIsSolid) {
    Box({0, -0.5f, 0}, {100, 1, 100});
    Box({3, 2, 0}, {1, 4, 100}, "wall");
    Box({0, 0.1f, 3}, {4, 0.2f, 2}, "step");
    Box({0, 1, -3}, {4, 2, 2}, "block");
    Box({0, 3.5f, 0}, {4, 1, 2}, "roof");
    Box({-3, 2, 0}, {1, 4, 100}, "gate")->SetTrigger(true);
    Node* slope = Box({0, 0, 30}, {4, 1, 10})->GetNode();
    // The negative angle makes the slope rise towards +z. At z = 30 its surface is at 0.5 / cos 30
    // = 0.58, and the round foot touches beside its lowest point, so the node stands slightly
    // higher, at 0.67.
    slope->SetEulerAngles({-30, 0, 0});
    auto* walker = Make<CharacterController>({});
    walker->SetCenter({0, 1, 0});
    Node* hand = Node::Create("hand", walker->GetNode());
    hand->Add<SphereCollider>(); // its own parts are no obstacle

    using C = CharacterController;
    const struct {
        const char* what;
        Vec3 from, step, to;
        int stops;
    } cases[] = {
        {"along a wall", {}, {0.1f, -0.1f, 0.01f}, {1.99f, 0.01f, 0.5f}, C::Sides | C::Below},
        {"up a low step", {}, {0, -0.1f, 0.06f}, {0, 0.21f, 3}, C::Below},
        {"not up a block", {}, {0, -0.1f, -0.1f}, {0, 0.01f, -1.49f}, C::Sides | C::Below},
        {"under a roof", {}, {0, 0.1f, 0}, {0, 0.99f, 0}, C::Above},
        {"through a trigger", {}, {-0.1f, -0.1f, 0}, {-5, 0.01f, 0}, C::Below},
        {"up a slope", {0, 0, 25}, {0, -0.1f, 0.1f}, {0, 0.67f, 30}, C::Below},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        walker->GetNode()->SetPosition(c.from);
        // Fifty moves of the same step, so 0.1 per move is 5 in all. The stops compared below are
        // those of the last move alone.
        for (int i = 0; i < 50; ++i) walker->Move(c.step);
        EXPECT_LT(Distance(walker->GetNode()->Position(), c.to), 0.08f) << walker->GetNode()->Position().ToString();
        EXPECT_EQ(walker->LastStops(), c.stops);
    }
    // The same slope of 30 degrees is now steeper than the limit, so the walker must stay low
    // instead of reaching 0.67.
    walker->SetSlopeLimit(20);
    walker->GetNode()->SetPosition({0, 0, 25});
    for (int i = 0; i < 50; ++i) walker->Move({0, -0.1f, 0.1f});
    EXPECT_LT(walker->GetNode()->Position().y, 0.5f);
}

namespace {

// The centre at 1 puts the feet at the node's position, so heights can be read straight from the
// node.
CharacterController* Walker(Vec3 place, float slopeLimit, Layer layer = Layer::Player) {
    auto* walker = Make<CharacterController>(place, "walker");
    walker->SetCenter({0, 1, 0});
    walker->SetSlopeLimit(slopeLimit);
    walker->GetNode()->SetLayer(static_cast<int>(layer));
    return walker;
}

/// Where it is after two seconds, pressed to the ground.
Vec3 Walk(CharacterController* walker, Vec3 speed, int rate = 30) {
    // Splits two seconds into moves for the given frame rate. The extra 9 m/s downwards keeps the
    // walker on the ground: at rate 30 that is 0.3 per move. The walker is destroyed afterwards,
    // so the caller must not use it again.
    for (int i = 0; i < 2 * rate; ++i) walker->Move((speed - Vec3::Up * 9) / rate);
    const Vec3 end = walker->GetNode()->Position();
    DestroyNow(walker->GetNode());
    return end;
}

/// Rises towards +z from the origin.
Node* Slope(float degrees) {
    BoxCollider* box = Box({}, {20, 2, 40});
    // Lowers the box by half its thickness, so that its top face goes through the node and still
    // contains the origin after turning.
    box->SetCenter({0, -1, 0});
    box->GetNode()->SetEulerAngles({-degrees, 0, 0});
    return box->GetNode();
}

} // namespace

TEST_F(PhysicsTest, AControllerClimbsNoMoreThanItsStep) {
    MakeGroundMesh(40);
    for (const float height : {0.1f, 0.28f, 0.35f, 0.5f, 0.7f})
        for (const float limit : {45.f, 80.f})
            for (const float speed : {1.f, 8.f}) {
                // Stands on the ground with its front at z = 1 and its back at 21, so even the
                // fast walker, who covers 16, ends on top of it. Heights up to 0.28 are climbed
                // and those from 0.35 are not, whatever the slope limit.
                Node* step = Box({0, height / 2, 11}, {10, height, 20})->GetNode();
                EXPECT_NEAR(Walk(Walker({}, limit), {0, 0, speed}).y, height < 0.3f ? height : 0, 0.03f)
                    << height << " " << limit << " " << speed;
                DestroyNow(step);
            }
}

TEST_F(PhysicsTest, AControllerSlidesOffWhatIsTooSteep) {
    MakeGroundMesh(40);
    // In both pairs the slope is steeper than the limit. The walker comes from z = -1 at height 3
    // and meets the slope in the air.
    for (const auto& [degrees, limit] : {std::pair{82.f, 80.f}, {70.f, 45.f}}) {
        Node* wall = Slope(degrees);
        CharacterController* walker = Walker({0, 3, -1}, limit);
        // Touching the steep face must not count as standing. The loop ends at the first ground,
        // which therefore has to be the floor near height 0.
        for (int i = 0; i < 100 && !walker->IsGrounded(); ++i) walker->Move({0, -0.1f, 0.2f});
        EXPECT_TRUE(walker->IsGrounded());
        EXPECT_LT(walker->GetNode()->Position().y, 0.1f) << degrees;
        DestroyNow(wall), DestroyNow(walker->GetNode());
    }
}

TEST_F(PhysicsTest, AControllerGoesUphillAlikeAtAllFrameRates) {
    // One second at speed 1 has to yield 1 along z even uphill, so the climb must not shorten the
    // horizontal way. Starting at 0.1 keeps the round foot out of the slope, which would touch it
    // up to 0.08 above the origin.
    Slope(30);
    for (const int rate : {15, 30, 60})
        EXPECT_NEAR(Walk(Walker({0, 0.1f, 0}, 45), {0, 0, 1}, rate).z, 2, 0.01f) << rate;
}

TEST_F(PhysicsTest, WalkersBlockEachOtherButCanPart) {
    MakeGroundMesh(40);
    using enum Layer;
    // Mover, obstacle and whether the obstacle stops the mover.
    const std::tuple<Layer, Layer, bool> cases[] = {
        {Player, Monster, true},       {Monster, Monster, true}, {Player, Npc, true},
        {OtherPlayer, Monster, false}, {Player, Effect, false},  {Player, OtherPlayer, false},
        {Player, Ragdoll, false},      {Monster, Hurt, false},   {OtherPlayer, Wall, true}};
    for (const auto& [mover, other, isBlocked] : cases) {
        Node* obstacle = Walker({0, 0, 2}, 80, other)->GetNode();
        // Two radii of 0.5 stop the walker at 1, one short of the obstacle at 2. Unblocked, two
        // seconds at speed 2 bring it to 4.
        EXPECT_NEAR(Walk(Walker({}, 80, mover), {0, 0, 2}).z, isBlocked ? 1 : 4, 0.03f)
            << int(mover) << " " << int(other);
        // Starts 0.2 from the obstacle's centre, deep inside it, and must get away at full speed:
        // 1.8 - 2 = -0.2. An overlap may not hold a walker fast, even between layers that block
        // each other.
        EXPECT_NEAR(Walk(Walker({0, 0, 1.8f}, 80, mover), {0, 0, -1}).z, -0.2f, 0.03f);
        DestroyNow(obstacle);
    }
}

TEST_F(PhysicsTest, AWalkerMayPassOthersAndFindsItsWayOut) {
    MakeGroundMesh(40);
    Box({3, 1, 0}, {1, 2, 9}, "wall")->GetNode()->SetLayer(static_cast<int>(Layer::Wall));
    Node* others[] = {Walker({0, 0, 2}, 80, Layer::Monster)->GetNode(),
                      Walker({0, 0, 2.6f}, 80, Layer::Monster)->GetNode()};
    CharacterController* walker = Walker({}, 80);
    const auto place = [&] { return walker->GetNode()->Position(); };
    EXPECT_EQ(walker->WayOut(), std::nullopt);
    // Allows the walker to go through others; twenty moves then end in the middle of the first
    // monster.
    walker->SetPasses(true);
    for (int i = 0; i < 20; ++i) walker->Move({0, -0.1f, 0.1f});
    EXPECT_NEAR(place().z, 2, 1e-3f);
    // Asked anew for each move, because leaving the first monster can lead into the second, only
    // 0.6 further on. No way out means that nothing is overlapped any more.
    for (int i = 0; i < 50 && walker->WayOut(); ++i) walker->Move(*walker->WayOut() * 0.1f);
    EXPECT_EQ(walker->WayOut(), std::nullopt);
    for (const Node* other : others) EXPECT_GE(Distance(place(), other->Position()), 1);
    // Passing is still switched on here and does not apply to walls: the face at 2.5 stops the
    // walker at 2.
    for (int i = 0; i < 60; ++i) walker->Move({0.1f, -0.1f, 0});
    EXPECT_NEAR(place().x, 2, 0.02f) << "a wall is a wall";
}

TEST_F(PhysicsTest, WhoeverHasFallenIntoAnotherIsStoppedByHimAgainOnceHeIsOut) {
    MakeGroundMesh(40);
    Walker({}, 80, Layer::Monster);
    CharacterController* walker = Walker({0, 4, 0}, 80);
    const auto go = [&](Vec3 way, int times) {
        while (times-- > 0) walker->Move(way);
        return walker->GetNode()->Position();
    };
    // Dropped right onto the other, it sinks through to the floor instead of standing on the head.
    // It then leaves sideways by 2, and on the way back is stopped at a distance of two radii, 1.
    EXPECT_NEAR(go({0, -0.1f, 0}, 60).y, 0, 0.02f);
    EXPECT_NEAR(go({0.1f, -0.1f, 0}, 20).x, 2, 0.02f);
    EXPECT_NEAR(go({-0.1f, -0.1f, 0}, 30).x, 1, 0.03f);
}

TEST_F(PhysicsTest, NobodyRestsOnAShoulderBesideAWall) {
    MakeGroundMesh(40);
    Box({3, 5, 0}, {2, 10, 9});
    Node* other = Walker({}, 80, Layer::Monster)->GetNode();
    // The gap is the distance from the other's centre to the wall's face at x = 2. With 0.51 there
    // is just 0.01 between them, yet a walker falling from any of these places must reach the
    // floor and not get wedged on the shoulder.
    for (const float gap : {0.51f, 0.7f, 0.9f})
        for (const float x : {0.3f, 0.6f, 0.9f, 1.2f, 1.45f})
            for (const float z : {0.0f, 0.05f, 0.3f}) {
                other->SetPosition({2 - gap, 0, 0});
                EXPECT_NEAR(Walk(Walker({x, 4, z}, 80), {}).y, 0, 0.02f) << gap << " " << x << " " << z;
            }
}

TEST_F(PhysicsTest, TerrainCarries) {
    auto* data = NewAsset<TerrainData>();
    // Two columns and four heights make a grid of 2 by 2 that rises evenly from 1 to 3, so the
    // middle of the terrain is at 2.
    data->size = {10, 10}, data->columns = 2, data->heights = {1, 1, 3, 3};
    Node* node = Node::Create("terrain");
    node->Add<Terrain>()->data = data;
    node->Add<TerrainCollider>();
    EXPECT_NEAR(Physics::RayCast({5, 10, 5}, -Vec3::Up).point.y, 2, 1e-3f);
    // Walks from z = 3 to 5, the middle, where the height is 2 again.
    EXPECT_NEAR(Walk(Walker({5, 4, 3}, 45), {0, 0, 1}).y, 2, 0.05f);
}

TEST_F(PhysicsTest, TriggersIgnoreTheSceneryAndHearOfGuestsThatAreDestroyed) {
    MakeGroundMesh(10);
    Box({2, 0, 0}, {1, 5, 5}, "wall")->GetNode()->SetLayer(static_cast<int>(Layer::Wall));
    // The zone overlaps the ground and the wall as well, but only the walker may be reported.
    Collider* zone = Box({}, {6, 6, 6}, "zone");
    zone->SetTrigger(true);
    zone->GetNode()->Add<Feeler>();
    Node* guest = Walker({}, 45)->GetNode();
    EXPECT_EQ(EventsOfStep(), "zone>walker ");
    // The node is only marked here and goes away later, so its leaving is reported in the next
    // step, still with its name, and only once.
    Destroy(guest);
    EXPECT_EQ(EventsOfStep(), "zone<walker ");
    EXPECT_EQ(EventsOfStep(), "");
}

TEST_F(PhysicsTest, WhoeverIsPutElsewhereHasLeftATrigger) {
    for (const Vec3 way : {Vec3::Right, -Vec3::Right, Vec3::Up, -Vec3::Up, Vec3::Forward, -Vec3::Forward}) {
        SCOPED_TRACE(Text(way));
        Collider* zone = Box({}, Vec3::One, "zone");
        zone->SetTrigger(true);
        zone->GetNode()->Add<Feeler>();
        Node* guest = Node::Create("guest");
        // Three colliders under one parent: moving the parent must end the contact of each of
        // them.
        for (const char* part : {"a", "b", "c"}) Node::Create(part, guest)->Add<CapsuleCollider>()->SetHeight(2);
        EXPECT_EQ(EventsOfStep(), "zone>a zone>b zone>c ");
        EXPECT_EQ(EventsOfStep(), "");
        // From 5 away the capsules, at most 1 long from their centre, are clear of the zone, which
        // ends at 0.5. All six directions are tried so that no axis or sign goes untested.
        guest->SetPosition(way * 5);
        EXPECT_EQ(EventsOfStep(), "zone<a zone<b zone<c ");
        for (Node* node : {zone->GetNode(), guest}) DestroyNow(node);
    }
}

TEST_F(PhysicsTest, FastBodiesMeetWhatLiesOnTheirWay) {
    MakeGroundMesh(40);
    enum Kind { Solid, Trigger, Thrown };
    for (const Kind kind : {Solid, Trigger, Thrown})
        for (int i = 0; i < 10; ++i) {
            // A bullet of diameter 0.4 that moves 1.2 per step could jump over the ground between
            // two steps. The ten starting heights spread over 1.17, nearly a whole step, so the
            // steps end at very different distances from the surface.
            auto* bullet = Make<SphereCollider>({0.3f * i, 5 + 0.13f * i, 0}, "bullet");
            bullet->SetRadius(0.2f);
            bullet->SetTrigger(kind == Trigger);
            bullet->GetNode()->Add<Feeler>();
            auto* body = bullet->GetNode()->Add<Rigidbody>();
            body->SetUseGravity(kind == Thrown);
            // For a mass of 1 this gives 3000 * 0.02 = 60 m/s, again 1.2 per step, but by speed
            // instead of placed moves.
            if (kind == Thrown) body->AddForce({0, -3000, 0});
            events.clear();
            for (int step = 0; step < 20; ++step) {
                if (kind != Thrown) body->MovePosition(body->Position() - Vec3::Up * 1.2f);
                Frame::Step(0.02f);
            }
            // Only the beginning is compared, because a bullet may bounce and touch the ground
            // again. Solid bullets must stay above the ground, triggers must end below it after
            // reporting both entry and exit.
            EXPECT_TRUE(events.starts_with(kind == Trigger ? "bullet>ground bullet<ground" : "bullet+ground"))
                << events;
            EXPECT_EQ(body->Position().y > 0, kind != Trigger) << kind << " " << i;
            DestroyNow(bullet->GetNode());
        }
}

TEST_F(PhysicsTest, ASweepMeetsFacesAndEdgesOfAMesh) {
    // The ground of 10 becomes 20 wide and ends at x = 10.
    MakeGroundMesh(10)->GetNode()->SetLocalScale({2, 1, 2});
    // The centre has to sink 20, from 20.5 to 0.5, and meanwhile moves 30 along x, so it touches
    // the face at x = 0.
    const RayHit face = Physics::SphereCast({-30, 20.5f, 1}, 0.5f, {3, -2, 0});
    EXPECT_EQ(Text(face.point), Text({0, 0, 1}));
    EXPECT_EQ(Text(face.normal), Text(Vec3::Up));
    // At height 0.3 the sphere touches the edge when its centre is sqrt(0.25 - 0.09) = 0.4 before
    // it: 20 - 10 - 0.4 = 9.6. The normal runs from the edge to the centre, (0.4, 0.3) / 0.5. At
    // height 0.51 the sphere passes over.
    const RayHit edge = Physics::SphereCast({20, 0.3f, 0.7f}, 0.5f, {-1, 0, 0});
    EXPECT_NEAR(edge.distance, 9.6f, 1e-3f);
    EXPECT_EQ(Text(edge.normal), Text({0.8f, 0.6f, 0}));
    EXPECT_FALSE(Physics::SphereCast({20, 0.51f, 0.7f}, 0.5f, {-1, 0, 0}));
    // The capsule's straight side meets the edge level with it, so the full radius counts: 20 - 10
    // - 0.5 = 9.5.
    EXPECT_NEAR(Physics::CapsuleCast({20, -1, 0}, {20, 1, 0}, 0.5f, {-1, 0, 0}).distance, 9.5f, 1e-3f);
}
