/*
 * Checks how nodes combine their pose with that of their parents, and how the tree keeps its shape
 * when nodes are moved, reordered or destroyed. Poses are set on one side, local or world, and
 * read back on the other.
 */
#include "support/engine/EngineTest.h"

namespace engine {
namespace {

class PoseTest : public EngineTest {};

TEST_F(PoseTest, FollowScaledAndTurnedParents) {
    Node* parent = Node::Create("parent");
    parent->SetPosition({10, 0, 0});
    parent->SetEulerAngles({0, 90, 0});
    parent->SetLocalScale({2, 1, 4});
    Node* child = Node::Create("child", parent);
    child->SetLocalPosition({1, 2, 3});
    // Scaling (1, 2, 3) by (2, 1, 4) gives (2, 2, 12). The turn by 90 degrees sends z to x and x
    // to -z, which makes (12, 2, -2), and the parent's position adds 10 to x.
    EXPECT_EQ(child->Position(), Vec3(22, 2, -2)) << "its z axis lies along x";
    EXPECT_EQ(parent->TransformPoint({0, 0, 1}), Vec3(14, 0, 0));
    EXPECT_EQ(parent->InverseTransformPoint(child->Position()), Vec3(1, 2, 3));
    EXPECT_EQ(child->Forward(), Vec3::Right);
    EXPECT_EQ(child->LossyScale(), Vec3(2, 1, 4));

    parent->SetEulerAngles({});
    EXPECT_EQ(child->Position(), Vec3(12, 2, 12));
    child->SetPosition({10, 5, 8});
    // Going back, the offset (0, 5, 8) is divided by the parent's scale, so z becomes 8 / 4 = 2.
    EXPECT_EQ(child->LocalPosition(), Vec3(0, 5, 2));
}

TEST_F(PoseTest, KeepTheWorldWhenHungElsewhere) {
    struct Case {
        Vec3 angles, scale;
    };
    for (const Case& c : {Case{{0, 0, 0}, {2, 2, 2}}, Case{{30, 200, 10}, {3, 3, 3}}, Case{{0, 90, 0}, {1, 2, 3}},
                          Case{{90, 0, 0}, {-1, 1, 1}}}) {
        Node* parent = Node::Create("parent");
        parent->SetPosition({1, 2, 3});
        parent->SetEulerAngles(c.angles);
        parent->SetLocalScale(c.scale);
        Node* node = Node::Create("node");
        node->SetPosition({-4, 5, 6});
        // The quarter turn keeps the node's axes along those of the parent, so even an uneven
        // parent scale can be undone exactly. Under a scale of (1, 2, 3) the node's x axis lies
        // along the parent's z and needs a local scale of 1/3.
        node->SetRotation(parent->Rotation() * Quat::Euler(0, 90, 0));
        node->SetLocalScale({1, 2, 1});
        const Quat rotation = node->Rotation();
        for (Node* next : {parent, static_cast<Node*>(nullptr)}) {
            node->SetParent(next);
            EXPECT_EQ(node->Position(), Vec3(-4, 5, 6)) << c.angles.ToString();
            EXPECT_EQ(node->Rotation(), rotation) << c.angles.ToString();
            EXPECT_EQ(node->LossyScale(), Vec3(1, 2, 1)) << c.angles.ToString();
        }
        // With false the local numbers stay as they are and the world position changes instead.
        node->SetParent(parent, false);
        EXPECT_EQ(node->LocalPosition(), Vec3(-4, 5, 6));
    }
}

// The scale of 0 on y cannot be divided out, so the local y becomes 0 and the local y scale stays
// 1. The other axes survive the round trip: z goes from 8 to 4 and back to 8.
TEST_F(PoseTest, AFlatParentLosesOnlyItsOwnAxis) {
    Node* flat = Node::Create("flat");
    flat->SetLocalScale({1, 0, 2});
    Node* node = Node::Create("node");
    node->SetPosition({3, 4, 8});
    node->SetParent(flat);
    EXPECT_EQ(node->LocalPosition(), Vec3(3, 0, 4));
    EXPECT_EQ(node->LocalScale(), Vec3(1, 1, 0.5f));
    node->SetParent(nullptr);
    EXPECT_EQ(node->Position(), Vec3(3, 0, 8));
}

TEST_F(PoseTest, TheTreeRefusesWhatWouldBreakIt) {
    Node* a = Node::Create("a");
    Node* b = Node::Create("b", a);
    EXPECT_THROW(a->SetParent(b), base::InvalidOperation);
    EXPECT_THROW(a->SetParent(a), base::InvalidOperation);
    DestroyNow(b);
    EXPECT_THROW(a->SetParent(b), base::InvalidOperation);
    EXPECT_THROW(Node::Create("c", b), base::InvalidOperation);
}

TEST_F(PoseTest, SiblingsKeepTheirOrder) {
    Node* parent = Node::Create("p");
    for (const char* name : {"a", "b", "c"}) Node::Create(name, parent);
    const auto order = [&] {
        std::string names;
        for (const Node* child : parent->Children()) names += child->Name();
        return names;
    };
    parent->FindChild("c")->SetSiblingIndex(0);
    EXPECT_EQ(order(), "cab");
    // An index beyond the end puts the node last.
    parent->FindChild("c")->SetSiblingIndex(9);
    EXPECT_EQ(order(), "abc");
    Destroy(parent->Child(0));
    // Destroy takes effect at the end of the frame, so the child is still counted until a step has
    // run.
    EXPECT_EQ(parent->ChildCount(), 3);
    Frame::Step(0.01f);
    EXPECT_EQ(order(), "bc");
}

} // namespace
} // namespace engine
