/*
 * Builds small behaviour trees out of node type numbers, ticks them and checks which leaves ran
 * and which state came out. A puppet stands in for the game object: it answers leaf actions from a
 * list and writes down what was run or aborted. The fixture grows a root with numbered action
 * children, so a list such as {0, 2} reads as the path taken through the tree. Conditions, their
 * saved records and the comparison of operands are checked beside the walking rules.
 */
#include "world/ai/tree/OBTTree.h"

#include <gtest/gtest.h>

namespace OBT {
namespace {

using enum NODE_STATE;
using enum NODE_TYPE;

/// Action n answers `results[n]`; every value is its key.
struct Puppet : IBTObject {
    std::vector<NODE_STATE> results;
    std::vector<int> done, aborted;

    float GetFloat(int key) override { return static_cast<float>(key); }
    int GetInt(int key) override { return key; }
    bool GetBool(int key) override { return key != 0; }
    base::Vec3 GetVector3(int) override { return {}; }
    void SetFloat(int, float) override {}
    void SetInt(int, int) override {}
    void SetBool(int, bool) override {}
    void SetVector3(int, base::Vec3) override {}
    bool Condition(int type) override { return type != 0; }
    NODE_STATE DoAction(int type) override {
        done.push_back(type);
        // at() throws on an action number beyond the list, so a wrongly loaded leaf fails the test
        // instead of reading stray memory.
        return results.at(static_cast<std::size_t>(type));
    }
    void AbortAction(int type) override { aborted.push_back(type); }
};

class BehaviourTreeTest : public testing::Test {
protected:
    // The i-th child is an action whose record holds just i, and that number comes back as the
    // type in DoAction. The root is replaced on each call while the tree object itself is kept.
    void Grow(NODE_TYPE type, std::vector<NODE_STATE> results) {
        tree.SetTargetObject(&puppet);
        tree.Node = NodeCreator::CreatNode(static_cast<int>(type));
        for (std::size_t i = 0; i < results.size(); ++i) {
            ONodeSaveData record;
            record.AttValue = {static_cast<float>(i)};
            tree.Node->AddChild(NodeCreator::CreatNode(static_cast<int>(ACT_TARGET_ACTION))).Load(record);
        }
        // Moved only now, because the loop above still needs the size of the list.
        puppet.results = std::move(results);
    }
    std::vector<int> Tick() {
        tree.Tick(0.1f, 1);
        // Hands over the list and leaves it empty, so the next tick reports only its own actions.
        return std::exchange(puppet.done, {});
    }

    Puppet puppet;
    OBTTree tree;
};

TEST_F(BehaviourTreeTest, EachKindTicksItsChildrenByItsRule) {
    // In COM_IFELSE child 0 chooses: success leads to child 1, failure to child 2, and with fewer
    // than three children the result is INVALID although child 0 was ticked. CON_AND passes over a
    // running child and stops at the failure, while CON_OR ticks the third child even after the
    // second succeeded.
    const struct {
        NODE_TYPE type;
        std::vector<NODE_STATE> children;
        NODE_STATE result;
        std::vector<int> ticked;
    } cases[] = {
        {COM_SELECTOR, {}, INVALID, {}},
        {COM_SELECTOR, {FAILURE, INVALID, SUCCESS, SUCCESS}, SUCCESS, {0, 1, 2}},
        {COM_SELECTOR, {FAILURE, INVALID}, FAILURE, {0, 1}},
        {COM_SEQUENCE, {SUCCESS, INVALID, FAILURE, SUCCESS}, FAILURE, {0, 1, 2}},
        {COM_SEQUENCE, {SUCCESS, INVALID}, SUCCESS, {0, 1}},
        {COM_IFELSE, {SUCCESS}, INVALID, {0}},
        {COM_IFELSE, {FAILURE, SUCCESS}, INVALID, {0}},
        {COM_IFELSE, {SUCCESS, FAILURE, SUCCESS}, FAILURE, {0, 1}},
        {COM_IFELSE, {FAILURE, FAILURE, SUCCESS}, SUCCESS, {0, 2}},
        {COM_IFELSE, {RUNING, SUCCESS, SUCCESS}, INVALID, {0}},
        {CON_AND, {RUNING, FAILURE, SUCCESS}, FAILURE, {0, 1}},
        {CON_OR, {FAILURE, SUCCESS, FAILURE}, SUCCESS, {0, 1, 2}},
        {DE_NOT, {FAILURE}, SUCCESS, {0}},
        {DE_NOT, {RUNING}, RUNING, {0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Grow(c.type, c.children);
        EXPECT_EQ(Tick(), c.ticked);
        EXPECT_EQ(tree.nodeState, c.result);
    }
    // A number without a node type gives an empty pointer, not an exception.
    EXPECT_FALSE(NodeCreator::CreatNode(9));
}

TEST_F(BehaviourTreeTest, ARunningChildGoesOnUntilItIsAbortedButNotInAClone) {
    Grow(COM_SELECTOR, {FAILURE, RUNING});
    EXPECT_EQ(Tick(), (std::vector{0, 1}));
    // The selector remembers its running child: the failed child 0 is not asked again.
    EXPECT_EQ(Tick(), std::vector{1});

    auto clone = tree.Node->CloneAll();
    // After the swap the tree ticks the copy, which starts at child 0 because the running position
    // was not copied. The original stays alive in the other variable.
    std::swap(tree.Node, clone);
    EXPECT_EQ(Tick(), (std::vector{0, 1}));

    tree.Node->Abort(tree.Par());
    // Only the running child hears of the abort; child 0 had already failed.
    EXPECT_EQ(puppet.aborted, std::vector{1});
    EXPECT_EQ(Tick(), (std::vector{0, 1}));
}

TEST_F(BehaviourTreeTest, ConditionsComeFromTheirRecords) {
    tree.SetTargetObject(&puppet);
    for (const auto& [type, values, state] : {std::tuple{CON_TARGET_CONDITION, std::vector{1.0f}, SUCCESS},
                                              {CON_TARGET_CONDITION, {0.0f}, FAILURE},
                                              {CON_VALUE_COMPARE, {float(COMPARE_TYPE::EQUAL), 1.0f}, SUCCESS},
                                              {CON_VALUE_COMPARE, {float(COMPARE_TYPE::NOT_EQUAL), 1.0f}, FAILURE}}) {
        tree.Node = NodeCreator::CreatNode(static_cast<int>(type));
        ONodeSaveData record, saved;
        record.AttValue = values;
        tree.Node->Load(record);
        tree.Node->Save(saved);
        EXPECT_EQ(saved.AttValue, values);
        tree.Tick(0.1f, 1);
        EXPECT_EQ(tree.nodeState, state) << static_cast<int>(type) << ' ' << values[0];
    }
}

TEST_F(BehaviourTreeTest, ComparesOperandsOfOneType) {
    BTValue left, right;
    // 16777217 has no float of its own and rounds to 16777216. The left side is greater only if
    // both are compared as ints; the puppet returns the key itself as the value.
    left.SetKey(BTVALUE_TYPE::INT, (1 << 24) + 1);
    right.SetInt(1 << 24); // the same as floats
    EXPECT_TRUE(BTValue::Compare(puppet, COMPARE_TYPE::GREATER, left, right));
    // An int against a float is no match, so even NOT_EQUAL answers false.
    right.SetFloat(3);
    EXPECT_FALSE(BTValue::Compare(puppet, COMPARE_TYPE::NOT_EQUAL, left, right));

    BTProperty no, yes;
    no.SetBool(false);
    yes.SetBool(true);
    EXPECT_TRUE(BTProperty::Compare(no, yes, COMPARE_TYPE::NOT_EQUAL));
    EXPECT_FALSE(BTProperty::Compare(no, yes, COMPARE_TYPE::LESS));
}

} // namespace
} // namespace OBT
