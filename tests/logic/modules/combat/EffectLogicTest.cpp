/*
 * Sends effect messages to a session that holds the player and one other object, then checks the
 * notices they cause and the effect lists they leave. Single effects go through the fixture's
 * Tell, which notes the tick first, so that an end given in seconds can be checked as a tick.
 * Whole lists go straight to the session. The steps within a test build on one another.
 */
#include "logic/modules/combat/EffectLogic.h"

#include "logic/protocol/combat/CombatMessages.h"
#include "support/logic/LogicSession.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

struct EffectLogicTest : testing::Test {
    LogicSession session;
    uint32_t tick = 0; // when the last message came
    EffectLogicTest() {
        session.EnterScene();
        session.Tell(NewPlayer(2, 101));
    }

    /// An effect of the kind 40 that ends in some seconds.
    static ClientEffectParam Effect(uint64_t ins_id, int seconds, uint32_t total_tick = 60'000) {
        ClientEffectParam effect;
        effect.EffectID = 40;
        effect.EffectInsID = ins_id;
        effect.EndTime = TimeAPI::GetTime() + static_cast<uint32_t>(seconds);
        effect.TotalTick = total_tick;
        return effect;
    }
    std::string Tell(uint8_t opt_type, const ClientEffectParam& effect, uint32_t obj_id = 101) {
        // Read before the message is handled, because the stored end must be exactly this tick
        // plus the time left.
        tick = TimeAPI::GetTick();
        PDObjEffect message;
        message.ObjID = obj_id;
        message.OptType = opt_type;
        message.EffParam = effect;
        return session.Tell(message);
    }
    base::Ref<ClientLogicObj> Other() const { return session.Objects().GetClientLogicObj(101); }
};

TEST_F(EffectLogicTest, BeginsRefreshesAndEnds) {
    EXPECT_EQ(Tell(1, Effect(1, 10), 99), "");
    EXPECT_EQ(Tell(1, Effect(1, 10)), "OnEffectListUpdate(101,false) OnEffectBegin(101,1,40)");
    EXPECT_EQ(Other()->GetEffectIDList().Find(40), 0);
    EXPECT_EQ(Tell(2, Effect(1, 20)), "OnEffectListUpdate(101,false) OnEffectRefresh(101,1,40)");
    ASSERT_EQ(Other()->GetEffectList().size(), 1u);
    EXPECT_EQ(Other()->GetEffectList()[0].EndTime, tick + 20'000);
    // Instance 7 was never begun, so only the list notice comes, and instance 1 stays for the next
    // line to end.
    EXPECT_EQ(Tell(0, Effect(7, 20)), "OnEffectListUpdate(101,false)") << "not that one";
    EXPECT_EQ(Tell(0, Effect(1, 20)), "OnEffectListUpdate(101,false) OnEffectEnd(101,1,40)");
    EXPECT_TRUE(Other()->GetEffectList().empty());
    EXPECT_EQ(Other()->GetEffectIDList().Find(40), -1);

    EXPECT_EQ(Tell(1, Effect(1, 0)), "OnEffectListUpdate(101,false)") << "over already";
    EXPECT_EQ(Tell(1, Effect(1, 10), LogicSession::PlayerObjID),
              "OnEffectListUpdate(100,false) OnEffectBegin(100,1,40) OnMainPlayerDataChanged()");
}

TEST_F(EffectLogicTest, KnowsWhenAnEffectEnds) {
    auto endless = Effect(1, 10);
    endless.DoTimes = 0x7FFFFFFF;
    auto open = Effect(1, 10);
    open.EndTime = INVALID_ID;
    const uint32_t never = INVALID_ID;
    // The smaller of the time to EndTime and TotalTick counts: 10 s against 4000 gives 4000. Fifty
    // days are 4,320,000,000 ms; cut to 32 bits they would be 25,032,704 and win over the cap.
    const struct {
        ClientEffectParam effect;
        uint32_t left;
    } cases[] = {
        {Effect(1, 10), 10'000},
        {Effect(1, 10, 4000), 4000},
        {Effect(1, 50 * 86400, 4'294'967'000), 4'294'967'000}, // more than 32 bits of milliseconds
        {endless, never},
        {open, never},
    };
    for (const auto& [effect, left] : cases) {
        // Instance 1 is used again in each case, so entry 0 must carry the new end and not the one
        // of the case before.
        Tell(1, effect);
        EXPECT_EQ(Other()->GetEffectList()[0].EndTime, left == never ? never : tick + left) << left;
    }
}

TEST_F(EffectLogicTest, TakesWholeLists) {
    PDObjEffectList list;
    list.Count = 3;
    for (const auto& [ins_id, seconds] : {std::pair{1, 10}, {2, 0}, {3, 10}})
        list.ObjEffectList.Update(list.ObjEffectList.GetSize(), Effect(static_cast<uint64_t>(ins_id), seconds));
    for (const uint32_t obj_id : {101u, LogicSession::PlayerObjID}) {
        // Effect 9 isn't in the list and so tells merging from replacing: the other object ends
        // with 9, 1 and 3, the player with 1 and 3. Effect 2 has no time left and is dropped for
        // both.
        Tell(1, Effect(9, 10), obj_id);
        list.ObjID = obj_id;
        EXPECT_EQ(session.Tell(list), obj_id == 101 ? "" : "OnMainPlayerDataChanged()");
    }
    EXPECT_EQ(Other()->GetEffectList().size(), 3u) << "others keep what the list doesn't name";
    EXPECT_EQ(session.Player().GetEffectList().size(), 2u);
    list.ObjID = 99;
    EXPECT_EQ(session.Tell(list), "");
}
