/*
 * Ticks timed actions, moves and area checkers by hand and compares the time steps, positions and
 * events that come out. Probe writes down the step of each tick, Listener the events in their
 * order, and Visit puts one walker somewhere and returns what the checker reports. Times and paths
 * are set before Active starts an action.
 */
#include "support/engine/EngineTest.h"
#include "world/actions/AreaChecker.h"
#include "world/actions/MoveAction.h"

using namespace Com::GameAction;
using base::Vec3;

namespace {

struct Probe final : ActionBase {
    void OnTick() override {
        deltas.push_back(DeltaTime());
        if (fails) BreakMySelf();
    }
    std::vector<float> deltas;
    bool fails = false;
};

struct Listener final : base::Tracked, IActionEvent {
    base::Life Life() const override { return Tracked::Life(); }
    void OnActionEvent(ActionBase::EVENT_TYPE type, ActionBase*) override {
        heard += type == ActionBase::EVENT_TYPE::END ? "end " : "finish ";
    }
    std::string heard;
};

struct Walker final : base::Tracked, Common::IDynamicObject {
    Walker(std::uint32_t id, float radius) : id(id), radius(radius) {}
    base::Life Life() const override { return Tracked::Life(); }
    float GetRadius() const override { return radius; }
    Vec3 GetPosition() const override { return pos; }
    std::uint32_t GetUniqueID() const override { return id; }
    std::uint32_t id;
    float radius;
    Vec3 pos;
};

class ActionBaseTest : public engine::EngineTest {
protected:
    /// What the checker says when the walker goes there.
    std::string Visit(AreaChecker<Walker>& checker, Vec3 pos) {
        // The first visit wires and starts the checker; later ones find it running, so the list is
        // handed over once.
        if (!checker.IsRuning()) {
            checker.OnObjectEnter = [this](Walker&) { heard += "in"; };
            checker.OnObjectExit = [this](Walker&) { heard += "out"; };
            checker.SetCheckList(walkers);
            checker.Active();
        }
        walker.pos = pos;
        checker.Tick(0.1f);
        return std::exchange(heard, {});
    }

    Walker walker{1, 0.5f};
    std::vector<base::Ref<Walker>> walkers{&walker};
    std::string heard;
    TransformObject body{engine::Node::Create("body")};
};

} // namespace

TEST_F(ActionBaseTest, EndsByItsTotalTimeOrFailsByItsProtectTime) {
    const struct {
        float total, protect;
        bool autoFinish;
        std::vector<float> deltas;
        const char* heard;
        ActionBase::State state;
    } cases[] = {
        {2, 0, true, {0.75f, 0.75f, 0.5f}, "end finish ", ActionBase::State::Success},
        {2, 0, false, {0.75f, 0.75f, 0.5f, 0}, "", ActionBase::State::Runing},
        {0, 1.5f, true, {0.75f, 0.75f, 0.75f}, "end ", ActionBase::State::Failure},
    };
    for (const auto& c : cases) {
        Probe action;
        Listener listener;
        action.AddEvent(&listener);
        action.SetTotalTime(c.total);
        action.SetProtecTime(c.protect);
        action.SetLocalTimeScale(0.5f);
        action.AutoFinish = c.autoFinish;
        action.Active();
        // Each tick is 1.5 * 0.5 = 0.75. A total of 2 cuts the third step to 0.5; with AutoFinish
        // the fourth tick no longer runs, without it the step is 0 and the action goes on. The
        // protect time of 1.5 fails the action in the third tick, at 2.25, and not when it is just
        // reached.
        for (int i = 0; i < 4; ++i) action.Tick(1.5f);
        EXPECT_EQ(action.deltas, c.deltas);
        EXPECT_EQ(listener.heard, c.heard);
        EXPECT_EQ(action.GetState(), c.state);
    }
}

TEST_F(ActionBaseTest, JumpsToATime) {
    Probe action;
    action.SetTotalTime(3);
    action.Active();
    action.SetPlayTime(1);
    action.Active();
    EXPECT_EQ(action.RuningTime(), 1);
    // The second Active does not start it afresh, and the jump itself ticked once with a step of
    // 0.
    EXPECT_EQ(action.deltas, std::vector{0.0f});
    // 5 lies past the end, so the time is cut to 3 and the action succeeds.
    action.SetPlayTime(5);
    EXPECT_TRUE(action.Success());
    EXPECT_EQ(action.RuningTime(), 3);
}

TEST_F(ActionBaseTest, AQueueGoesOnPastAFailure) {
    ActionQueue queue;
    queue.Active();
    EXPECT_EQ(queue.GetState(), ActionBase::State::Failure);
    Probe steps[3];
    for (Probe& step : steps) {
        step.SetTotalTime(1);
        queue.Add(step);
    }
    steps[1].fails = true;
    std::vector<int> ended;
    queue.OnStageEnd = [&](int index) { ended.push_back(index); };
    queue.Active();
    // The first step takes two ticks, the second breaks in its first, the third takes two: 5 in
    // all.
    for (int i = 0; i < 5; ++i) queue.Tick(0.5f);
    EXPECT_EQ(ended, (std::vector{0, 1, 2}));
    EXPECT_TRUE(queue.Success());
}

TEST_F(ActionBaseTest, MovesAlongPointsAtItsHeight) {
    MoveAP move;
    move.SetTransObj(&body);
    move.SetMoveSpeed(4);
    move.SetPath({{3, 5, 0}, {3, 0, 2}});
    move.Active();
    // A tick covers 4 * 0.5 = 2 units. The second one stops at the point after 1 unit and does not
    // carry the rest over. The 5 in the path's y is ignored.
    for (const Vec3 expected : {Vec3(2, 0, 0), Vec3(3, 0, 0), Vec3(3, 0, 2)}) {
        EXPECT_TRUE(move.IsRuning());
        move.Tick(0.5f);
        EXPECT_EQ(body.Position(), expected);
    }
    EXPECT_TRUE(move.Success());
}

TEST_F(ActionBaseTest, EasesBetweenTwoPointsThroughItsFilter) {
    MoveTPTime move;
    move.SetTransObj(&body);
    move.SetTotalTime(2);
    move.SetStartEndPos({}, {4, 2, 0});
    move.SetIgnoreY(true);
    move.Active();
    move.Tick(1);
    EXPECT_EQ(move.GetState(), ActionBase::State::Failure) << "without a curve";

    move.SetEasyType(engine::EaseType::easeInQuad);
    move.HandleDelta = [](Vec3 delta, float, float) { return delta + Vec3::Forward; };
    move.Active();
    move.Tick(1);
    // Half the time gives 0.5 * 0.5 = 0.25 of the way, so x is 1, and the filter adds 1 to z.
    EXPECT_EQ(body.Position(), Vec3(1, 0, 1));
    move.Tick(5);
    // z stays 1, because the step is measured from where the body is: (3, 0, -1) plus the filter's
    // 1 forward.
    EXPECT_EQ(body.Position(), Vec3(4, 0, 1));
    EXPECT_TRUE(move.Success());
}

TEST_F(ActionBaseTest, ARectangleGrowsByTheRadiusAndIgnoresHeight) {
    const struct {
        float angle;
        Vec3 pos;
        bool inside;
    } cases[] = {{0, {2.5f, 5, 1.5f}, true}, {0, {2.6f, 0, 0}, false},     {90, {0, 0, 2.5f}, true},
                 {90, {1.6f, 0, 0}, false},  {45, {1.7f, 0, -1.7f}, true}, {45, {1.1f, 0, 1.1f}, false}};
    for (const auto& [angle, pos, inside] : cases) {
        RectangleAreaChecker<Walker> rectangle;
        rectangle.SetArea({10, 0, 0}, angle, {4, 0, 2});
        // The half sizes 2 and 1 grow by 0.5 to 2.5 and 1.5, the edge included. At 45 degrees
        // (1.7, -1.7) lies about 2.4 along the long side and is inside, while (1.1, 1.1) lies
        // about 1.56 across it and is outside.
        EXPECT_EQ(rectangle.CheckInArea(pos + Vec3{10, 0, 0}, 0.5f), inside) << angle << pos.ToString();
    }
}

TEST_F(ActionBaseTest, ACircleKeepsWhatIsBetweenItsRadii) {
    CycleAreaChecker<Walker> circle;
    // The walker enters within 5 + 0.5 and leaves beyond 7 + 0.5. The gap keeps one that moves
    // near the edge from going in and out again and again.
    circle.SetRadius(5, 7);
    EXPECT_EQ(Visit(circle, {6, 0, 0}), "");
    EXPECT_EQ(Visit(circle, {5.4f, 0, 0}), "in");
    EXPECT_EQ(Visit(circle, {7.4f, 0, 0}), "");
    EXPECT_EQ(Visit(circle, {7.6f, 0, 0}), "out");

    Walker atCentre{2, 0};
    // The checker works on this very list, so a walker added while it runs is noticed in the next
    // tick.
    walkers.emplace_back(&atCentre);
    EXPECT_EQ(Visit(circle, {1, 0, 0}), "inin");
    // The nearest comes first: walker 2 at distance 0, then walker 1 at distance 1.
    EXPECT_EQ(circle.InAreaObject(), (std::vector<std::uint32_t>{2, 1}));
    EXPECT_EQ(circle.ClosetObjID(), 2u);
    circle.DeActive();
    EXPECT_EQ(heard, "outout");
}

TEST_F(ActionBaseTest, AUnionIsEnteredAndLeftOnce) {
    RectangleAreaChecker<Walker> west, east;
    west.SetArea({0, 0, 0}, 0, {4, 0, 4});
    east.SetArea({3, 0, 0}, 0, {4, 0, 4});
    CombineAreaChecker<Walker> both;
    both.AddChecker(west);
    EXPECT_EQ(Visit(both, {1.5f, 0, 0}), "in");
    // With the radius, west reaches to 2.5 and east spans 0.5 to 5.5. At 1.5 both hold the walker
    // and at 4 just east does, but neither change is reported.
    both.AddChecker(east);
    EXPECT_EQ(Visit(both, {1.5f, 0, 0}), "");
    EXPECT_EQ(Visit(both, {4, 0, 0}), "");
    EXPECT_EQ(Visit(both, {9, 0, 0}), "out");
}
