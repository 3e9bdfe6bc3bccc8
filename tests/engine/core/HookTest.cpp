/*
 * Checks the order in which component hooks are called, by letting test components write each call
 * into one shared string that is compared with an expected text. A probe can also run an action
 * inside a chosen hook, which is how the tests destroy, deactivate or add things while hooks are
 * being called. Because the string is global, it is emptied when a fixture is built and by each
 * Take, and several tests call Take once after their setup to drop the calls that the setup
 * caused.
 */
#include "base/Format.h"
#include "engine/core/Routine.h"
#include "support/engine/EngineTest.h"

namespace engine {
namespace {

std::string calls;

/// Notes the hooks that reach it, each as its name with the component's own mark in front.
struct Probe : Component {
    // Only the hooks that repeat are asked for here; added, enabled, first, disabled and destroyed
    // arrive without being named.
    Probe() { Wants(EachFrame | EachLateFrame | EachFixedStep); }
    explicit Probe(int priority) : Probe() { SetPriority(static_cast<std::int16_t>(priority)); }

    std::string mark;
    std::string actAt;
    std::function<void()> act;

    void Note(const char* hook) {
        calls += (calls.empty() ? "" : " ") + mark + hook;
        // The action is swapped for an empty one before it runs, so it happens once even if it
        // leads back into the same hook. The function being run is then a temporary and no longer
        // belongs to the probe, which it may destroy.
        if (actAt == hook) std::exchange(act, [] {})();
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

class HookTest : public EngineTest {
protected:
    HookTest() { calls.clear(); }
    // One millisecond is too short for a fixed step to fall due in the few frames run here, so
    // "fixed" appears only where a test passes a longer time.
    static void Frames(int count, float seconds = 0.001f) {
        for (int i = 0; i < count; ++i) Frame::Step(seconds);
    }
    static std::string Take() { return std::exchange(calls, {}); }
    // On an active node the added and enabled hooks run inside Add, before the mark is set, so
    // they are noted without it. On an inactive node they come later and carry the mark.
    static Probe* Add(Node* node, std::string mark) {
        Probe* probe = node->Add<Probe>();
        probe->mark = std::move(mark);
        return probe;
    }
};

TEST_F(HookTest, FollowTheLifeOfAComponent) {
    struct Case {
        const char* what;
        std::function<void(Node&)> run;
        const char* expected;
    };
    // Each text is the complete list of calls, so a hook that is missing from it must not have
    // run. On an inactive node even the added hook waits for the first activation, and a probe
    // destroyed before that gets no hook at all. With a delay of 0.0015 and frames of 0.001 the
    // time is 0.001 after one frame and 0.002 after two, so the end comes with the second frame
    // and the third adds nothing.
    const Case cases[] = {
        {"on an active node", [](Node& n) { n.Add<Probe>(); }, "added enabled"},
        {"first frames", [](Node& n) { n.Add<Probe>(), Frames(2); }, "added enabled first frame late frame late"},
        {"a fixed step", [](Node& n) { n.Add<Probe>(), Frames(1, 0.02f); }, "added enabled first fixed frame late"},
        {"added to an inactive node", [](Node& n) { n.SetActive(false), n.Add<Probe>(), Frames(1); }, ""},
        {"destroyed without ever having been active",
         [](Node& n) { n.SetActive(false), n.Add<Probe>(), DestroyNow(&n); }, ""},
        {"first activation", [](Node& n) { n.SetActive(false), n.Add<Probe>(), n.SetActive(true), n.SetActive(true); },
         "added enabled"},
        {"below an inactive parent",
         [](Node& n) {
             Node* parent = Node::Create("parent");
             parent->SetActive(false);
             n.SetParent(parent);
             n.Add<Probe>();
             parent->SetActive(true);
             // Moving from one active place to another causes neither a disabled nor an enabled
             // call.
             n.SetParent(nullptr);
         },
         "added enabled"},
        {"re-activated",
         [](Node& n) { n.Add<Probe>(), Frames(1), n.SetActive(false), Frames(1), n.SetActive(true), Frames(1); },
         "added enabled first frame late disabled enabled frame late"},
        {"disabled before its first frame",
         [](Node& n) {
             auto* probe = n.Add<Probe>();
             // The frame run while the probe is off does not use up its first frame, which comes
             // only after it is enabled again.
             probe->SetEnabled(false), Frames(1), probe->SetEnabled(true), Frames(1);
         },
         "added enabled disabled enabled first frame late"},
        {"destroyed at the end of the frame",
         [](Node& n) { n.Add<Probe>(), Frames(1), Destroy(&n), Destroy(&n), Frames(1); },
         "added enabled first frame late frame late disabled destroyed"},
        {"destroyed after a delay", [](Node& n) { n.Add<Probe>(), Destroy(&n, 0.0015f), Frames(3); },
         "added enabled first frame late frame late disabled destroyed"},
        {"destroyed at once", [](Node& n) { DestroyNow(n.Add<Probe>()), Frames(1); },
         "added enabled disabled destroyed"},
        {"switches itself off in its creation hook",
         [](Node& n) {
             n.SetActive(false);
             auto* probe = n.Add<Probe>();
             // Switched off this early, the probe was never enabled, so neither enabled nor
             // disabled is noted.
             probe->actAt = "added", probe->act = [=] { probe->SetEnabled(false); };
             n.SetActive(true), Frames(1);
         },
         "added"},
        {"destroys itself in its creation hook",
         [](Node& n) {
             n.SetActive(false);
             auto* probe = n.Add<Probe>();
             // The probe had its added hook and so gets the destroyed one, but no disabled because
             // it was never enabled.
             probe->actAt = "added", probe->act = [=] { DestroyNow(probe); };
             n.SetActive(true), Frames(1);
         },
         "added destroyed"},
        {"destroys its node in its update",
         [](Node& n) {
             auto* probe = n.Add<Probe>();
             probe->actAt = "frame", probe->act = [&n] { DestroyNow(&n); };
             Frames(2);
         },
         "added enabled first frame disabled destroyed"},
        {"switches off and on again in its update",
         [](Node& n) {
             auto* probe = n.Add<Probe>();
             // Both hooks run inside the update. The probe still takes part in the late stage of
             // the same frame and has no second first frame.
             probe->actAt = "frame", probe->act = [&n] { n.SetActive(false), n.SetActive(true); };
             Frames(2);
         },
         "added enabled first frame disabled enabled late frame late"},
        {"ends with the program", [](Node& n) { n.Add<Probe>(), n.KeepAcrossSceneLoads(), Frame::Shutdown(); },
         "added enabled disabled destroyed"},
    };
    for (const Case& c : cases) {
        c.run(*Node::Create("n"));
        EXPECT_EQ(Take(), c.expected) << c.what;
        base::Statics::Reset();
        // Take has already emptied the string, so this drops only what hooks may note during the
        // reset.
        calls.clear();
    }
}

// Order follows the tree and not the time of adding: the child's probe is added first but is
// called second. On destruction the whole tree is disabled before the first destroyed hook runs.
TEST_F(HookTest, ReachParentsBeforeChildrenAndSeeTheTreeAsItWillBe) {
    Node* parent = Node::Create("parent");
    parent->SetActive(false);
    Node* child = Node::Create("child", parent);
    Add(child, "c.");
    Probe* above = Add(parent, "p.");
    above->actAt = "added";
    // When the parent's added hook runs, the child already counts as active although its own hooks
    // are still to come.
    above->act = [=] { EXPECT_TRUE(child->ActiveInHierarchy()); };
    parent->SetActive(true);
    EXPECT_EQ(Take(), "p.added p.enabled c.added c.enabled");
    DestroyNow(parent);
    EXPECT_EQ(Take(), "p.disabled c.disabled p.destroyed c.destroyed");
}

// The child has been disabled along with the tree when the parent's destroyed hook moves it to the
// root. There it is enabled again and is spared its own destroyed hook.
TEST_F(HookTest, ANodeTakenOutOfADyingTreeLivesOn) {
    Node* parent = Node::Create("parent");
    Ref<Node> child = Node::Create("child", parent);
    Add(child.Get(), "c.");
    Probe* above = Add(parent, "p.");
    Take();
    above->actAt = "destroyed";
    above->act = [=] { child->SetParent(nullptr); };
    DestroyNow(parent);
    EXPECT_EQ(Take(), "p.disabled c.disabled p.destroyed c.enabled");
    Frames(1);
    EXPECT_TRUE(child && child->ActiveInHierarchy());
}

TEST_F(HookTest, AnEndInsideAnEndReachesEverythingOnce) {
    // "p" is on the parent; "a" and "b" are on its first child, "c" is on its second
    struct Tree {
        Node *parent, *first, *second;
        Probe *p, *a, *b, *c;
    };
    // Being static, this can be used by the lambdas below without a capture, which they need to
    // convert to plain function pointers.
    static const auto on = [](Probe* probe, const char* hook, Object* victim) {
        probe->actAt = hook;
        probe->act = [=] { DestroyNow(victim); };
    };
    // Whichever end starts inside another, each probe is disabled once and destroyed once, in that
    // order. In the first case b is still enabled when a's hook destroys the node, so b is
    // disabled before either destroyed hook runs. In the third, c has finished when it takes the
    // parent along, so it does not appear again.
    const struct {
        const char* what;
        void (*run)(Tree&);
        const char* expected;
    } cases[] = {
        {"a node that is being hidden", [](Tree& t) { on(t.a, "disabled", t.first), t.first->SetActive(false); },
         "a.disabled b.disabled a.destroyed b.destroyed"},
        {"a component takes its node along", [](Tree& t) { on(t.a, "destroyed", t.first), DestroyNow(t.a); },
         "a.disabled a.destroyed b.disabled b.destroyed"},
        {"a child takes its parent along", [](Tree& t) { on(t.c, "destroyed", t.parent), DestroyNow(t.second); },
         "c.disabled c.destroyed p.disabled a.disabled b.disabled p.destroyed a.destroyed b.destroyed"},
        {"children of a dying parent end themselves",
         [](Tree& t) { on(t.b, "destroyed", t.first), on(t.c, "destroyed", t.second), DestroyNow(t.parent); },
         "p.disabled a.disabled b.disabled c.disabled p.destroyed a.destroyed b.destroyed c.destroyed"},
    };
    for (const auto& c : cases) {
        Node* parent = Node::Create("parent");
        Node *first = Node::Create("first", parent), *second = Node::Create("second", parent);
        Tree tree{parent, first, second, Add(parent, "p."), Add(first, "a."), Add(first, "b."), Add(second, "c.")};
        Take();
        c.run(tree);
        EXPECT_EQ(Take(), c.expected) << c.what;
        base::Statics::Reset(); // frees them, each once
    }
}

// The hook runs in the middle of SetParent, which must notice afterwards that the node has ended,
// or the parent would hold a dead child.
TEST_F(HookTest, AChangeOfParentIsDroppedWhenAHookEndsTheNode) {
    struct Leaving : Component {
        void OnBeforeParentChange() override { DestroyNow(GetNode()); }
    };
    Node *node = Node::Create("node"), *parent = Node::Create("parent");
    node->Add<Leaving>();
    node->SetParent(parent);
    EXPECT_EQ(parent->ChildCount(), 0);
}

// The exception is logged and costs only the rest of that one call: b still gets its frame, and a
// itself still gets its late call.
TEST_F(HookTest, AnExceptionEndsOneCallOnly) {
    base::LogRecorder log;
    Node* node = Node::Create("n");
    Probe* bad = Add(node, "a.");
    Add(node, "b.");
    Take();
    bad->actAt = "frame";
    bad->act = [] { throw base::NullReference("the leader"); };
    Frames(1);
    EXPECT_EQ(Take(), "a.first b.first a.frame b.frame a.late b.late");
    EXPECT_TRUE(log.Contains("the leader"));
}

struct Early : Probe {
    // The lower priority puts this probe ahead of a plain one in the fixed, frame and late stages,
    // though not in the order of first frames.
    Early() : Probe(-1) {}
};

struct Animated : Component {
    Animated() { Wants(EachAnimation); }
    void OnAnimate() override { calls += " animate"; }
};

Routine WaitTwice() {
    calls += " routine1";
    co_await NextFrame{};
    calls += " routine2";
    co_await EndOfFrame{};
    calls += " routine3";
}

// The 0.04 seconds hold two fixed steps of 0.02, each followed by the simulate stage. The probe
// added in the first step gets no call in the second, because its first frame is still to come.
// NextFrame resumes after the updates and before the animation, and EndOfFrame after rendering.
TEST_F(HookTest, AFrameRunsInOrder) {
    const std::pair<FrameStage, const char*> stages[] = {
        {FrameStage::Render, " render"}, {FrameStage::Simulate, " simulate"}, {FrameStage::Deliver, "deliver"}};
    for (const auto& [stage, name] : stages) Frame::Join(stage, [name = name] { calls += name; });
    Node* node = Node::Create("n");
    Probe* last = Add(node, "b.");
    Node::Create("m")->Add<Early>()->mark = "a.";
    node->Add<Animated>();
    last->StartRoutine(WaitTwice());
    last->actAt = "fixed"; // what a fixed step makes has its first frame before the updates
    last->act = [=] { Add(node, "c."); };
    // Also drops "routine1", which is noted inside StartRoutine and not in the frame.
    Take();
    Frames(1, 0.04f);
    EXPECT_EQ(Take(), "deliver b.first a.first a.fixed b.fixed added enabled simulate a.fixed b.fixed simulate c.first "
                      "a.frame b.frame c.frame routine2 animate a.late b.late c.late render routine3");
}

// Frames still run at scale 0, but 0.2 seconds of real time bring no fixed step because those
// follow game time. At scale 0.5 a frame of 0.1 then adds 0.05.
TEST_F(HookTest, TimeStandsStillAtScaleZero) {
    Node::Create("n")->Add<Probe>();
    Take();
    Time::SetScale(0);
    Frames(2, 0.1f);
    EXPECT_EQ(Take(), "first frame late frame late");
    EXPECT_EQ(Time::Now(), 0);
    EXPECT_EQ(Time::Delta(), 0);
    EXPECT_FLOAT_EQ(Time::UnscaledNow(), 0.2f);
    Time::SetScale(0.5f);
    Frames(1, 0.1f);
    EXPECT_FLOAT_EQ(Time::Delta(), 0.05f);
    EXPECT_FLOAT_EQ(Time::Now(), 0.05f);
}

// The number of fixed steps grows with the frame time and shrinks with the step length, so bad
// values for either are refused with an exception. A scale is limited instead: infinity becomes
// 100, and a frame of 0.01 then advances the clock by 1.
TEST_F(HookTest, NoTimeValueMakesAFrameEndless) {
    constexpr float Endless = std::numeric_limits<float>::infinity();
    for (const float seconds : {-1.0f, Endless, std::nanf("")})
        ASSERT_THROW(Frame::Step(seconds), base::ArgumentError) << seconds;
    for (const float seconds : {0.0f, 1e-30f, Endless})
        ASSERT_THROW(Time::SetFixedDelta(seconds), base::ArgumentError) << seconds;
    Time::SetScale(Endless); // scales come from the texts of levels
    ASSERT_EQ(Time::Scale(), 100);
    Frames(1, 0.01f);
    EXPECT_FLOAT_EQ(Time::Now(), 1);
}

} // namespace
} // namespace engine
