/*
 * Builds one cart whose members cover references, lists, maps and shared objects, sends it through
 * copying and through a bundle, and compares the result member by member. MakeCart and ExpectCart
 * are a pair: a value set in the first is looked for in the second, so they have to change
 * together. The outside node is passed to both, because a reference leaving the template must keep
 * pointing there while inner ones move to the copy. Further tests feed damaged templates to a
 * bundle and call operations by name while their receivers vanish.
 */
#include "base/ClassRegistry.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleWriter.h"
#include "engine/core/Instantiate.h"
#include "support/engine/EngineTest.h"
#include "support/engine/TemplateClasses.h"

namespace engine {
namespace {

using namespace templates;

class TemplateTest : public EngineTest {
protected:
    TemplateTest() { RegisterTemplateClasses(); }

    /// A cart with a hub and two seats below it, all of which it knows.
    static Node* MakeCart(Node* outside) {
        Node* root = Node::CreateTemplate("Cart");
        Node* hub = Node::Create("Hub", root);
        hub->SetLocalPosition({0, 1, 0});
        hub->SetActive(false);
        Node* bench = Node::Create("Bench", root);
        Cart& cart = *root->Add<Cart>();
        cart.gait = Gait::Gallop;
        cart.plate = 0xFFFFFFFFFFFFFFFF;
        cart.owner = "K\xC3\xA4the";
        cart.spare = {2, hub};
        cart.wheels = {{1, hub}, {3, outside}};
        cart.locks = {true, false};
        // Two seats on one node with an empty slot between them: order, nulls and the right one of
        // two equal components all have to survive.
        cart.seats = {bench->Add<Seat>(), nullptr, bench->Add<Seat>()};
        cart.seats[2]->number = 2;
        cart.marks.Set("rear", root);
        cart.cargo = std::make_shared<Cargo>(Cargo{"hay", bench, nullptr});
        cart.next = outside;
        // speed is no registered member, so neither a copy nor a bundle carries the 99; ExpectCart
        // finds 7, the value the class starts with.
        cart.speed = 99;
        return root;
    }

    static void ExpectCart(Node* root, Node* outside) {
        const Cart& cart = *root->Get<Cart>();
        Node* const hub = root->Child(0);
        Node* const bench = root->FindChild("Bench");
        EXPECT_EQ(hub->Name(), "Hub");
        EXPECT_EQ(hub->LocalPosition(), Vec3(0, 1, 0));
        EXPECT_FALSE(hub->ActiveSelf());
        EXPECT_EQ(cart.gait, Gait::Gallop);
        EXPECT_EQ(cart.plate, 0xFFFFFFFFFFFFFFFF);
        EXPECT_EQ(cart.owner, "K\xC3\xA4the");
        EXPECT_EQ(cart.spare.hub, hub);
        ASSERT_EQ(cart.wheels.size(), 2u);
        EXPECT_EQ(cart.wheels[0].hub, hub);
        EXPECT_EQ(cart.wheels[1].hub, outside);
        EXPECT_EQ(cart.wheels[1].radius, 3);
        EXPECT_EQ(cart.locks, (std::vector{true, false}));
        ASSERT_EQ(cart.seats.size(), 3u);
        EXPECT_EQ(cart.seats[0], bench->Get<Seat>());
        EXPECT_FALSE(cart.seats[1]);
        EXPECT_EQ(static_cast<Component*>(cart.seats[2].Get()), bench->Components()[1]);
        EXPECT_EQ(cart.seats[2]->number, 2);
        EXPECT_EQ(*cart.marks.Find("rear"), root);
        EXPECT_EQ(cart.cargo->place, bench);
        EXPECT_EQ(cart.next, outside);
        EXPECT_EQ(cart.speed, 7) << "members of the running cart start as the class makes them";
    }
};

TEST_F(TemplateTest, ReferencesInsideATemplatePointIntoTheCopy) {
    Node* outside = Node::Create("outside");
    Node* source = MakeCart(outside);
    // top and cargo now share one object, which the copy must have once as well, as an object of
    // its own.
    source->Get<Cart>()->top = source->Get<Cart>()->cargo;
    Node* copy = Instantiate(*source, {0, 5, 0}, Quat::Euler(0, 90, 0), outside);
    ExpectCart(copy, outside);
    EXPECT_EQ(copy->Position(), Vec3(0, 5, 0));
    EXPECT_TRUE(copy->ActiveInHierarchy() && !source->ActiveInHierarchy());

    const Cart& cart = *copy->Get<Cart>();
    EXPECT_EQ(cart.top, cart.cargo) << "what the source shares stays shared";
    EXPECT_NE(cart.cargo, source->Get<Cart>()->cargo) << "but not with the source";
    // With the source gone, a reference that still pointed at its hub would now be empty.
    DestroyNow(source);
    EXPECT_TRUE(cart.spare.hub);
}

TEST_F(TemplateTest, ABundleGivesBackWhatWasWrittenIntoIt) {
    Node* outside = Node::CreateTemplate("Outside");
    auto* crest = NewAsset<Sprite>();
    crest->SetName("Icons/Crest");
    crest->size = {3, 4};
    Node* source = MakeCart(outside);
    source->Get<Cart>()->crest = crest;
    // The cart refers to crest and outside before they are added, so references have to be
    // resolved whatever the order.
    const std::string bytes = BundleWriter().Add(*source).Add(*crest).Add(*outside).Bytes();

    Bundle* bundle = Bundle::Open(bytes);
    ASSERT_TRUE(bundle);
    Node* loaded = bundle->Load<Node>("Cart");
    ASSERT_TRUE(loaded && loaded != source);
    ExpectCart(loaded, bundle->Load<Node>("Outside"));
    EXPECT_EQ(loaded->Get<Cart>()->crest, bundle->Load<Sprite>("Icons/Crest"));
    EXPECT_EQ(loaded->Get<Cart>()->crest->size, Vec2(3, 4));
    ExpectCart(Instantiate(*loaded), bundle->Load<Node>("Outside"));
}

TEST_F(TemplateTest, DamagedTemplatesSayWhereTheyAreDamaged) {
    // Each text is paired with a part of the message it must cause. 1e39 is valid JSON but exceeds
    // the largest float, about 3.4e38. Places in lists count from 0, so the wheel with the radius
    // "big" is named 1.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"name": "x", "children": [)", "parse error"},
        {R"([])", "expected a node"},
        {R"({"colour": 1})", "no member colour"},
        {R"({"layer": 32})", "layers go from 0 to 31"},
        {R"({"position": [1, 2]})", "expected 3 numbers"},
        {R"({"position": [1, 2, 1e39]})", "expected a number"},
        {R"({"components": [{"class": "Nothing"}]})", "unknown class Nothing"},
        {R"({"components": [{"class": "TextAsset"}]})", "is no component"},
        {R"({"components": [{"class": "Component"}]})", "abstract"},
        {R"({"name": "a", "components": [{"class": "Cart", "fields": {"wheels": [{}, {"radius": "big"}]}}]})",
         "a, Cart, wheels: 1: radius: expected a number"},
        {R"({"components": [{"class": "Cart", "fields": {"speed": 1}}]})", "speed: there is no such member"},
        {R"({"components": [{"class": "Cart", "fields": {"gait": "Hop"}}]})", "unknown name Hop"},
        {R"({"components": [{"class": "Cart", "fields": {"spare": {"hub": "#a"}}}]})", "nothing has the id #a"},
        {R"({"id": "a", "components": [{"id": "a", "class": "Cart"}]})", "two objects have the id"},
        {R"({"id": "a", "components": [{"class": "Cart", "fields": {"seats": ["#a"]}}]})", "another class"},
        {R"({"components": [{"class": "Cart", "fields": {"next": "Missing"}}]})", "Missing"},
    };
    for (const auto& [json, expected] : cases) {
        Bundle* bundle = Bundle::Open(BundleWriter().File("t.Node.json", json).Bytes());
        try {
            bundle->LoadAll();
            ADD_FAILURE() << json;
        } catch (const base::FormatError& error) {
            EXPECT_NE(std::string(error.what()).find(expected), std::string::npos) << error.what();
            EXPECT_TRUE(std::string_view(error.what()).starts_with("t.Node.json: ")) << error.what();
        }
        bundle->Unload(true);
    }
    EXPECT_TRUE(Node::FindAll<Component>().empty());
    // Brackets this deep must end in the parser's error; a recursion without a limit could use up
    // the stack.
    const std::string deep(100'000, '[');
    EXPECT_THROW(Bundle::Open(BundleWriter().File("t.Node.json", deep).Bytes())->LoadAll(), base::FormatError);
}

TEST_F(TemplateTest, CallsByNameReachRegisteredOperationsOnly) {
    Node* node = Node::Create("n");
    Node* child = Node::Create("child", node);
    Cart* cart = node->Add<Cart>();
    Cart* below = child->Add<Cart>();
    node->Add<Seat>();
    // A call on a component gives the operation's result, 7 + 3 = 10; a call on a node gives the
    // number of components that carried it out.
    EXPECT_EQ(cart->Call("Load", {3}), base::Variant(10));
    EXPECT_EQ(node->Call("Load", {3, "more than it takes"}), 1);
    EXPECT_EQ(cart->speed, 13);
    // With true the call goes down to the child as well, so the two carts count and the seat,
    // which has no Halt, does not.
    EXPECT_EQ(node->Call("Halt", {}, true), 2);
    EXPECT_EQ(below->speed, 0);
    EXPECT_EQ(node->Call("SetEnabled", {false}), 0);
    base::LogRecorder log;
    // A text does not convert to the number: the exception is logged instead of reaching the
    // caller, and the call does not count.
    EXPECT_EQ(node->Call("Load", {"a text"}), 0);
    EXPECT_EQ(log.Texts(base::LogType::Exception).size(), 1u);
    node->SetActive(false);
    EXPECT_EQ(node->Call("Load", {3}), 0);
}

// Both operations change what the call is walking through, the components of a node or its
// children, so the walk may not depend on the live lists.
struct Spark : Component {
    void Fade() { DestroyNow(this); }
    void Drop() { GetNode()->SetParent(nullptr); }
};

TEST_F(TemplateTest, ACallByNameReachesAllThoughTheyLeaveInIt) {
    base::ClassRegistry::Register<Spark>("tests.Spark")
        .Base<Component>()
        .Operation("Fade", &Spark::Fade)
        .Operation("Drop", &Spark::Drop);
    Node* node = Node::Create("n");
    for (int i = 0; i < 3; ++i) node->Add<Spark>();
    EXPECT_EQ(node->Call("Fade"), 3);
    // The first three sparks are gone by now, so 3 counts the children alone.
    for (int i = 0; i < 3; ++i) Node::Create("child", node)->Add<Spark>();
    EXPECT_EQ(node->Call("Drop", {}, true), 3);
}

} // namespace
} // namespace engine
