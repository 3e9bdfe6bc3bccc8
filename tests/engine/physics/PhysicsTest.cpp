#include "engine/physics/Physics.h"

#include "base/Numbers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Rigidbody.h"
#include "support/engine/EngineTest.h"

using namespace engine;

namespace {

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
    auto* mesh = NewAsset<Mesh>();
    mesh->vertices = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
    mesh->uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    mesh->triangles = {0, 1, 2, 0, 2, 3};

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
             n.Add<SphereCollider>();
             n.SetLocalScale({1, 4, 2}); // the largest factor counts
         },
         {0, 5, 0},
         {0, -1, 0},
         3,
         Vec3::Up},
        {"turned box",
         [](Node& n) {
             n.Add<BoxCollider>();
             n.SetEulerAngles({0, 45, 0});
         },
         {5, 0, 0.1f},
         {-1, 0, 0},
         5 - std::sqrt(0.5f) + 0.1f,
         {0.71f, 0, 0.71f}},
        {"box off its node",
         [](Node& n) {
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
        EXPECT_NEAR(hit.distance, c.distance, 1e-3f);
        EXPECT_EQ(static_cast<bool>(hit), c.distance > 0);
        EXPECT_EQ(Text(hit.normal), Text(c.normal));
        EXPECT_EQ(Text(hit.point), Text(hit ? c.from + c.direction.Normalized() * c.distance : Vec3()));
        DestroyNow(node);
    }

    Make<MeshCollider>({})->SetSharedMesh(mesh);
    const RayHit hit = Physics::RayCast({0.5f, 5, 0}, {0, -1, 0});
    EXPECT_EQ(hit.triangle, 1);
    EXPECT_NEAR(hit.uv.x, 0.75f, 1e-4f);
    EXPECT_NEAR(hit.uv.y, 0.5f, 1e-4f);
}

TEST_F(PhysicsTest, CastsSeeCollidersAsTheyAreNow) {
    BoxCollider* ground = Box({}, Vec3::One, "ground");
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
    ground->SetSize({30, 1, 1});
    EXPECT_EQ(below({0, 5, 0}), "ground");

    ground->GetNode()->SetLayer(10);
    EXPECT_EQ(below({0, 5, 0}, 1 << 10), "ground");
    EXPECT_EQ(below({0, 5, 0}, ~(1 << 10)), "");
    ground->GetNode()->SetLayer(2);
    EXPECT_EQ(below({0, 5, 0}), "");
    ground->GetNode()->SetLayer(0);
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
    EXPECT_FALSE(Physics::RayCast({0, 5, 0}, {}));
}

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
    EXPECT_EQ(names(Physics::SphereCastAll({}, 0.5f, {}, 20)), "");
    EXPECT_EQ(names(Physics::SphereCastAll({}, 0.5f, Vec3::Forward, 20, 0)), "");
    EXPECT_EQ(names(Physics::CapsuleCastAll({0, 3, 0}, {0, 6, 0}, 0.5f, Vec3::Forward, 20)), "");
    EXPECT_EQ(names(Physics::CapsuleCastAll({0, 2, 0}, {0, 6, 0}, 0.5f, Vec3::Forward, 20)), "near 4 far 8 ");

    EXPECT_EQ(Physics::SphereCast({}, 0.5f, Vec3::Forward).normal, -Vec3::Forward);
    const RayHit hit = Physics::SphereCast({0, 0, 1.5f}, 0.5f, Vec3::Forward);
    EXPECT_EQ(hit.collider->Name(), "near");
    EXPECT_EQ(Text(hit.point), Text({0, 0, 4.5f}));
    EXPECT_EQ(Text(hit.normal), Text(-Vec3::Forward));

    EXPECT_EQ(Physics::OverlapSphere({0, 0, 3}, 1.6f).size(), 1u);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 3}, 1.4f).size(), 0u);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 5}, 0.1f).size(), 1u); // wholly inside
}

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
    EXPECT_THROW(Physics::LayersMeet(LayerNamed("no such layer"), 0), base::IndexOutOfRange);
    EXPECT_THROW(Physics::LayersMeet(0, 32), base::IndexOutOfRange);
}

// ---- contacts

namespace {

std::string events;

/// Notes the contacts of its node.
struct Feeler : Component {
    std::function<void()> also;
    void Note(const char* what, const Collider& other) {
        events += Name() + what + other.Name() + " ";
        if (also) also();
    }
    void OnTriggerEnter(Collider& other) override { Note(">", other); }
    void OnTriggerExit(Collider& other) override { Note("<", other); }
    void OnCollisionEnter(const Collision& hit) override {
        collision = hit;
        Note("+", *hit.collider);
    }
    void OnCollisionExit(const Collision& hit) override { Note("-", *hit.collider); }
    Collision collision;
};

std::string EventsOfStep() {
    events.clear();
    Frame::Step(0.02f);
    return events;
}

} // namespace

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
        {"a destroyed one is gone", [](Collider& a, Collider&) { a.SetTrigger(true); }, "a>b b>a ",
         [](Collider&, Collider& b) { DestroyNow(b.GetNode()); }, "", ""},
        {"a solid with a body",
         [](Collider&, Collider& b) { b.GetNode()->Add<Rigidbody>()->SetUseGravity(false); },
         "a+b b+a ",
         {},
         "",
         "a-b b-a "},
        {"layers apart",
         [](Collider& a, Collider& b) {
             a.SetTrigger(true);
             a.GetNode()->SetLayer(22); // looks for hit colliders only
             b.GetNode()->SetLayer(11);
         },
         "", [](Collider&, Collider& b) { b.GetNode()->SetLayer(26); }, "a>b b>a ", "a<b b<a "},
        {"an ignored pair",
         [](Collider& a, Collider& b) {
             a.SetTrigger(true);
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
        Ref<Collider> a = Box({}, {2, 2, 2}, "a"), b = Make<SphereCollider>({0, 5, 0}, "b");
        a->GetNode()->Add<Feeler>()->SetEnabled(false); // contacts reach disabled components too
        b->GetNode()->Add<Feeler>();
        if (c.prepare) c.prepare(*a, *b);
        EXPECT_EQ(EventsOfStep(), "");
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
    body->MovePosition({3, 0.49f, 0}); // the last call counts, at the next step
    EXPECT_EQ(body->Position(), Vec3(3, 5, 0));
    EXPECT_EQ(EventsOfStep(), "body+ground ground+body ");
    EXPECT_EQ(feeler->collision.GetNode()->Name(), "ground");
    EXPECT_EQ(Text(feeler->collision.normal), Text(Vec3::Up));
    EXPECT_EQ(Text(ground->collision.normal), Text(-Vec3::Up));
    EXPECT_NEAR(Distance(feeler->collision.point, {3, 0, 0}), 0, 0.02f);
}

// ---- bodies

TEST_F(PhysicsTest, ABodyFallsAndRests) {
    Box({0, -1, 0}, {20, 2, 20});
    auto* capsule = Make<CapsuleCollider>({0, 3, 0});
    capsule->SetHeight(2);
    capsule->SetCenter({0, 1, 0});
    capsule->GetNode()->SetEulerAngles({0, 0, 80});
    Node* node = capsule->GetNode();
    auto* body = node->Add<Rigidbody>();
    body->SetKinematic(true);
    for (int i = 0; i < 10; ++i) Frame::Step(0.02f);
    EXPECT_EQ(node->Position(), Vec3(0, 3, 0));

    body->SetKinematic(false);
    body->SetMass(5);
    body->AddForce({1000, 0, 0}); // over one step: 4 m/s
    for (int i = 0; i < 10; ++i) Frame::Step(0.02f);
    EXPECT_NEAR(node->Position().x, 0.8f, 0.1f);
    EXPECT_NEAR(node->Position().y, 3 - 0.2f, 0.1f);
    for (int i = 0; i < 250; ++i) Frame::Step(0.02f);
    const Vec3 resting = node->Position();
    EXPECT_NEAR(resting.y, 0.5f, 0.05f); // lies on its side
    for (int i = 0; i < 10; ++i) Frame::Step(0.02f);
    EXPECT_LT(Distance(resting, node->Position()), 0.003f);

    auto* free = Make<Rigidbody>({50, 10, 0});
    for (int i = 0; i < 50; ++i) Frame::Step(0.02f);
    EXPECT_NEAR(free->Position().y, 5, 0.2f);
}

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
             body.AddForce({std::nanf(""), 0, 0});
         },
         5},
        {"a new body, at rest, in place of a doomed one",
         [](Rigidbody& body, Collider&) { Destroy(&body), body.GetNode()->Add<Rigidbody>(); }, 2.55f},
        {"pooled with a move still to make",
         [](Rigidbody& body, Collider&) {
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
        EXPECT_NEAR(Distance(node->Position(), {0, -c.fallen, 0}), 0, 0.05f) << c.what;
        DestroyNow(node);
    }
}

TEST_F(PhysicsTest, DamagedCollidersHarmNoOthers) {
    static const float nan = std::nanf("");
    const struct {
        const char* what;
        void (*build)(Node&);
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
        damaged->SetActive(false);
        c.build(*damaged);
        damaged->SetActive(true);
        Node* ball = Make<SphereCollider>({0, 1, 0})->GetNode();
        ball->Add<Rigidbody>();
        for (int i = 0; i < 50; ++i) {
            damaged->SetPosition({5, 0, 5 + 0.01f * static_cast<float>(i)});
            Frame::Step(0.02f);
        }
        EXPECT_NEAR(Distance(ball->Position(), {0, 0.5f, 0}), 0, 0.05f);
        EXPECT_EQ(Physics::RayCast({-5, 5, 0}, -Vec3::Up).collider->Name(), "ground");
        EXPECT_TRUE(c.logged ? log.Contains(c.logged) : log.Entries().empty());
        DestroyNow(damaged), DestroyNow(ball);
    }
}

// ---- the character controller

TEST_F(PhysicsTest, AControllerWalksLeavesTheGroundAndLands) {
    Box({0, -0.5f, 0}, {4, 1, 4}, "ground");
    auto* walker = Make<CharacterController>({0, 0, 0}, "walker");
    walker->SetCenter({0, 1, 0});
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
    float speed = 3;
    int frames = 0;
    do {
        speed -= 10 * 0.02f;
        move({0.02f, speed * 0.02f, 0});
        ++frames;
    } while (!walker->IsGrounded() && frames < 100);
    EXPECT_NEAR(frames, 30, 2);
    EXPECT_NEAR(place().y, 0, 0.02f);

    for (int i = 0; i < 20; ++i) move({0.1f, -0.02f, 0}); // over the edge
    EXPECT_FALSE(walker->IsGrounded());
    EXPECT_LT(place().y, -0.1f);

    const Vec3 last = place();
    move({0, -Physics::Unlimited, 0}); // a speed divided by no time
    EXPECT_EQ(place(), last);
}

TEST_F(PhysicsTest, AControllerIsStoppedByWhatIsSolid) {
    Box({0, -0.5f, 0}, {100, 1, 100});
    Box({3, 2, 0}, {1, 4, 100}, "wall");
    Box({0, 0.1f, 3}, {4, 0.2f, 2}, "step");
    Box({0, 1, -3}, {4, 2, 2}, "block");
    Box({0, 3.5f, 0}, {4, 1, 2}, "roof");
    Box({-3, 2, 0}, {1, 4, 100}, "gate")->SetTrigger(true);
    Node* slope = Box({0, 0, 30}, {4, 1, 10})->GetNode();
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
        {"up a slope", {0, 0, 25}, {0, -0.1f, 0.1f}, {0, 0.5f, 29.7f}, C::Below},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        walker->GetNode()->SetPosition(c.from);
        for (int i = 0; i < 50; ++i) walker->Move(c.step);
        EXPECT_LT(Distance(walker->GetNode()->Position(), c.to), 0.08f) << walker->GetNode()->Position().ToString();
        EXPECT_EQ(walker->LastStops(), c.stops);
    }
    walker->SetSlopeLimit(20);
    walker->GetNode()->SetPosition({0, 0, 25});
    for (int i = 0; i < 50; ++i) walker->Move({0, -0.1f, 0.1f});
    EXPECT_LT(walker->GetNode()->Position().y, 0.5f);
}
