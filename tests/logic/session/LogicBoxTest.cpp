/*
 * Exercises the routing of packets to handlers and the way the client drives its modules. The
 * order of registering decides which handler gets an ID, so the routing test depends on its
 * sequence of calls. Witness modules write to the same log as the graphics calls, which shows the
 * order of both in one string. Modules are chosen with UseModule before the client is made, and
 * the client tells them by slot, not by order of choice.
 */
#include "logic/session/LogicBox.h"

#include "logic/modules/player/PropLogic.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "support/logic/LogicSession.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {

PacketEventHandler Answer(int answer) {
    return [answer](auto...) { return answer; };
}

/// Notes what the client asks of it among the notifications.
template<int Slot>
class Witness : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return Slot; }
    // Returning false doesn't take the module out: its later notifications still appear in the
    // expected logs.
    bool Init() override { return Note("Init"), false; }
    void HeartBeat(uint32_t tick) override { Note("Beat", tick); }
    void OnPreEnterScene(int flag) override { Note("Enter", flag, GetMainPlayer().GetIsEnterScene()); }
    void OnLeaveScene(int flag) override { Note("Leave", flag, GetMainPlayer().GetIsEnterScene()); }

private:
    void Note(const char* what, auto... arguments) {
        // The cast needs the recording interface of the test session; with another kind of
        // interface it would be undefined behaviour.
        static_cast<RecordingGraphicInterface&>(GetGraphicInterface()).Note(what, Slot, arguments...);
    }
};

} // namespace

TEST(PacketEventContainer, RoutesEachIdToOneHandler) {
    IPacketEventContainer root(1000), first(4096), second(4096), grandchild(4096), idle(4096);
    root.RegisterPacketEvent(600, Answer(10));
    // A capacity of 1000 leaves 999 as the highest ID.
    EXPECT_FALSE(root.RegisterPacketEvent(1000, Answer(11)));
    for (const uint32_t id : {600, 601, 602, 2000}) first.RegisterPacketEvent(id, Answer(20));
    first.RegisterPacketEvent(601, Answer(21));
    second.RegisterPacketEvent(601, Answer(30));
    second.RegisterPacketEvent(603, nullptr);
    grandchild.RegisterPacketEvent(700, Answer(40));
    // ID 700 doesn't widen the range of second itself, so the root won't reach the grandchild's
    // handler.
    second.RegisterChildPacketEvents(&grandchild);
    for (auto* child : std::array<IPacketEventContainer*, 4>{&idle, nullptr, &first, &second})
        root.RegisterChildPacketEvents(child);
    root.RegisterPacketEvent(602, Answer(12));

    const std::pair<uint32_t, int> cases[] = {
        {600, 20},          // a child after a handler of its own
        {601, 20},          // the first handler of the first child
        {602, 12},          // a handler of its own after a child
        {603, RET_SUCCESS}, // an empty handler
        {604, RET_FAIL},    // nobody's
        {700, RET_FAIL},    // outside the child's own range
        {2000, RET_FAIL},   // beyond the root's capacity
    };
    for (const auto& [id, answer] : cases) EXPECT_EQ(root.DoEvent(id, nullptr, nullptr), answer) << id;
    // The upper end is one past the highest ID: 601 and 603 give 601 to 604. Without handlers the
    // pair stays at the capacity and 0, an empty range.
    EXPECT_EQ(std::pair(second.GetMinPEID(), second.GetMaxPEID()), std::pair(601u, 604u));
    EXPECT_EQ(std::pair(idle.GetMinPEID(), idle.GetMaxPEID()), std::pair(4096u, 0u));
}

TEST(LogicBox, NoMessageHasTwoModules) {
    LogicSession session;
    LogicBox& box = session.Client().GetLogicBox();
    // One count per slot. They add up to 237, the count for the whole box; an ID claimed by two
    // modules would count twice here but once there.
    const int expected[] = {51, 3, 33, 21, 2, 7, 6, 5, 8, 2, 0, 18, 4, 3, 27, 1, 4, 1, 2, 25, 1, 11, 2};
    const auto countIds = [](const IPacketEventContainer& container) {
        int count = 0;
        for (uint32_t id = 0; id < 4096; ++id) count += container.HasHandler(id);
        return count;
    };
    for (int slot = 0; slot < LogicBox::LogicNum; ++slot)
        EXPECT_EQ(countIds(*box.GetLogic<ClientLogicBase>(slot)), expected[slot]) << slot;
    EXPECT_EQ(countIds(box), 237);

    EXPECT_TRUE(box.GetLogic<PropLogic>(10));
    // A slot with a module of another type gives null, while a slot past the last one throws.
    EXPECT_FALSE(box.GetLogic<PropLogic>(3));
    EXPECT_THROW(box.GetLogic<PropLogic>(23), base::IndexOutOfRange);
}

TEST(LogicBox, ModulesAreToldInTheOrderOfTheirSlots) {
    LogicSession session([] {
        UseModule<Witness<10>>();
        UseModule<Witness<1>>();
    });
    EXPECT_EQ(session.graphics.Take(), "Init(1) Init(10)");
    session.Start();
    EXPECT_EQ(session.Step(7), "OnConnect(0) Beat(1,7) Beat(10,7)");
    // The clock moves on with each graphics call, so a tick read anew for each module would no
    // longer be 7.
    session.graphics.onCall = [&](const std::string&) { session.clock.Advance(1); };
    session.server.Send("24 24 24 00 04 00 60 23 01 00 00 00 | 24 24 24 00 04 00 60 23 02 00 00 00");
    EXPECT_EQ(session.Step(), "OnLockObj(1) OnLockObj(2) Beat(1,7) Beat(10,7)") << "one tick for the whole beat";

    session.Client().OnEnterScene(1, {}, {}, 1);
    // Modules hear of the scene before the player counts as entered.
    EXPECT_EQ(session.graphics.Take(), "Enter(1,1,false) Enter(10,1,false)");
    session.Player().OnEnterSceneComplete();
    session.graphics.Take();
    session.Client().Stop();
    // The flag is already off again when modules hear of leaving, and the disconnect comes last.
    EXPECT_EQ(session.graphics.Take(), "Leave(1,1,false) Leave(10,1,false) OnDisconnect(28)");
}

TEST(LogicBox, AModuleMayNotAskForTheClientThatIsBeingMade) {
    struct Impatient : ClientLogicBase {
        Impatient() { LogicClient::GetSingleton(); }
    };
    const ManualClock process;
    UseModule<Impatient>(10);
    // Asking from inside the construction throws instead of starting a second client, and the
    // exception reaches the outer caller.
    EXPECT_THROW(LogicClient::GetSingleton(), base::InvalidOperation);
    // PropLogic takes over slot 10 from Impatient; the failed attempt doesn't hinder a new one.
    UseModule<PropLogic>();
    EXPECT_EQ(&LogicClient::GetSingleton(-1), &LogicClient::GetSingleton(1000));
}
