/*
 * Drives the event bus frame by frame: Send only queues an event, as text or as an id with values,
 * and the handlers run in the next frame step. Handlers made by Note write what they receive into
 * one string, which Frame returns after the step. The last tests put TimeController on the same
 * bus and follow how a text event changes the engine's time scale.
 */
#include "common/framework/EventManager.h"

#include "base/Log.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "support/logic/ManualClock.h"

namespace {

class EventManagerTest : public testing::Test {
protected:
    std::string Frame() {
        engine::Frame::Step(0.01f);
        // Taking the string also empties it, so each check sees the calls since the last one.
        return std::exchange(calls, {});
    }
    // Text values get a quote in front to tell them from numbers: "2(17,Active)" is noted as "2 17
    // 'Active;". The handler keeps a pointer to the fixture.
    EventManager::OnEventHandle Note(std::string name = {}) {
        return [this, name](EventDefine id, const base::VariantList& param) {
            calls += name + std::to_string(static_cast<int>(id));
            for (const auto& value : param) calls += (value.IsText() ? " '" : " ") + value.Print();
            calls += ";";
        };
    }
    ManualClock clock;
    std::string calls;
    EventManager& bus = Man::Event();
};

} // namespace

TEST_F(EventManagerTest, ReadsTextEvents) {
    for (const int id : {2, 13, 100, 107, -5}) bus.Register(static_cast<EventDefine>(id), Note());
    // Names work in place of ids, whatever their case, and brackets and commas, even full-width
    // ones, separate values. Blanks around a value are cut, those inside it stay. 4294967296 is
    // 2^32, too big for a 32-bit integer, so it becomes a float, while "inf" stays text.
    const struct {
        const char* info;
        const char* calls;
    } cases[] = {
        {"107(124100704,240116)", "107 124100704 240116;"},
        {"2(17，Active)", "2 17 'Active;"},
        {"stage", "2;"},
        {" Chat_TXT_Delay (a)(b c),-1.5", "13 'a 'b c -1.5;"},
        {"100(4294967296,1e3, +7 ,inf)", "100 4.2949673E+09 1000 7 'inf;"},
        {"-5()", "-5;"},
        {"", ""},
        {"(,)", ""},
        {"19", ""},
    };
    for (const auto& [info, expected] : cases) {
        bus.Send(info);
        EXPECT_EQ(calls, "") << "never inside Send";
        EXPECT_EQ(Frame(), expected) << info;
    }
    // An unknown name fails in Send itself and leaves nothing in the queue.
    EXPECT_THROW(bus.Send("Stages(1)"), base::ArgumentError);
    EXPECT_EQ(Frame(), "");
}

TEST_F(EventManagerTest, HandlesAllThatIsSentInAFrame) {
    const auto twice = Note("a");
    bus.Register(EventDefine::Stage, twice);
    bus.Register(EventDefine::Stage, [&](EventDefine, const base::VariantList& param) {
        // Only the event without values sends another, otherwise the two would follow each other
        // endlessly. The new event runs in the same frame, after the 4 already waiting, and the
        // exception doesn't keep the third handler from its turn.
        if (param.empty()) bus.Send(EventDefine::Stage, {1});
        throw base::Error("broken handler");
    });
    bus.Register(EventDefine::Stage, twice);
    bus.Register(EventDefine::Trigger, Note("b"));
    base::LogRecorder log;
    bus.Send("2");
    bus.Send("4");
    EXPECT_EQ(Frame(), "a2;a2;b4;a2 1;a2 1;");
    EXPECT_TRUE(log.Contains("broken handler"));
    // The handler was registered twice and one call removes one registration, so it still runs
    // once.
    bus.Deregister(EventDefine::Stage, twice);
    bus.Send("2(5)");
    EXPECT_EQ(Frame(), "a2 5;");
}

TEST_F(EventManagerTest, EventsThatNeverEndLeaveTheFrame) {
    int count = 0;
    bus.Register(EventDefine::AI, [&](EventDefine, const base::VariantList&) {
        // The limit for a frame is below 15,000, so the first frame breaks off with the message.
        // The event left over isn't lost: the second frame goes on from it to the full count.
        if (++count < 15'000) bus.Send("AI");
    });
    base::LogRecorder log;
    bus.Send("AI");
    Frame();
    EXPECT_TRUE(log.Contains("too many events in one frame, the last one being AI"));
    Frame();
    EXPECT_EQ(count, 15'000);
}

TEST_F(EventManagerTest, ATextEventChangesTheTimeScale) {
    auto& time = TimeController::Instance();
    time.Register();
    time.ChangeTimeScale(0, 0.5f, 9);
    bus.Send("35(2,0.3)");
    EXPECT_EQ(engine::Time::Scale(), 0.5f);
    Frame();
    EXPECT_FLOAT_EQ(engine::Time::Scale(), 0.3f);
    engine::Frame::Step(2);
    // When the 2 seconds are over the scale is 1 again, not the 0.5 set before the event.
    EXPECT_EQ(engine::Time::Scale(), 1);
    // Without its second value the event changes nothing.
    bus.Send("35(2)");
    Frame();
    EXPECT_EQ(engine::Time::Scale(), 1);
}

TEST_F(EventManagerTest, TheTimeScaleOfATextEventEndsWithItsMap) {
    auto& time = TimeController::Instance();
    time.Register();
    const auto scaleAfterMap = [&] {
        time.LeaveMap();
        return engine::Time::Scale();
    };
    bus.Send("TimeScale(0,0.5)");
    Frame();
    EXPECT_EQ(scaleAfterMap(), 1);
    bus.Send("TimeScale(0,0.5)"); // nobody has heard it yet
    // The event is still queued when the map is left, so it must have no effect when the next
    // frame delivers it.
    EXPECT_EQ(scaleAfterMap(), 1);
    Frame();
    EXPECT_EQ(engine::Time::Scale(), 1);

    time.LeaveMap();
    bus.Send("TimeScale(0,0.5)"); // of the next map
    Frame();
    EXPECT_EQ(engine::Time::Scale(), 0.5f);
    // This scale is set by a direct call and replaces that of the event, so leaving the map must
    // not undo it.
    time.ChangeTimeScale(0, 0.2f, 9); // somebody else's
    EXPECT_EQ(scaleAfterMap(), 0.2f);
    time.RecoverTimeScale();
}
