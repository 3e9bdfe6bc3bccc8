/*
 * Follows one component through its life and compares the order in which its hooks are called. The
 * probe writes each hook into a list shared by the whole file, and Take() hands the list over and
 * empties it between steps. The frame lengths decide whether a fixed step is due, so they are part
 * of what is checked.
 */
#include "base/Statics.h"
#include "engine/Frame.h"
#include "engine/Node.h"
#include "engine/Routine.h"
#include "engine/Time.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::vector<std::string> calls;

/// Notes every hook that reaches it.
struct Probe : Component {
    // The hooks for frames and fixed steps have to be asked for.
    Probe() { Wants(EachFrame | EachLateFrame | EachFixedStep); }
    std::string tag;
    std::function<void(const std::string&)> also;
    void Note(const char* hook) {
        calls.push_back(tag + hook);
        if (also) also(hook);
    }
    void OnAdded() override { Note("added"); }
    void OnEnabled() override { Note("enabled"); }
    void OnFirstFrame() override { Note("first"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnFixedStep() override { Note("fixed"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
};

using Calls = std::vector<std::string>;
Calls Take() { return std::exchange(calls, {}); }

class EngineTest : public testing::Test {
protected:
    // The reset comes first, as hooks it may set off still write to the list, which must be empty
    // for the next test.
    ~EngineTest() override {
        base::Statics::Reset();
        calls.clear();
    }
};

} // namespace

TEST_F(EngineTest, HooksComeInOrder) {
    Node* node = Node::Create("n");
    Ref<Probe> probe = node->Add<Probe>();
    EXPECT_EQ(Take(), (Calls{"added", "enabled"}));
    // 0.02 s is enough for a fixed step, which comes before the frame. The 0.01 s used later
    // isn't, so "fixed" is missing there.
    Frame::Step(0.02f);
    EXPECT_EQ(Take(), (Calls{"first", "fixed", "frame", "late"}));
    node->SetActive(false);
    Frame::Step(0.02f);
    EXPECT_EQ(Take(), (Calls{"disabled"}));
    node->SetActive(true);
    Frame::Step(0.01f);
    // Switching the node on again brings "enabled" but no second "first".
    EXPECT_EQ(Take(), (Calls{"enabled", "frame", "late"}));
    // Destroy() only marks the node: it stays usable and gets one more full frame, after which it
    // is disabled and destroyed and the reference turns false.
    Destroy(node);
    EXPECT_TRUE(probe);
    EXPECT_EQ(node->Get<Probe>(), probe);
    Frame::Step(0.001f);
    EXPECT_EQ(Take(), (Calls{"frame", "late", "disabled", "destroyed"}));
    EXPECT_FALSE(probe);
}
