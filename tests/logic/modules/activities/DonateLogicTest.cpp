/*
 * Feeds the two scene events and a PDGetDonateResult into a LogicSession and checks that message
 * 606 goes out on the first scene only, and that the CharGUID of the result reaches the
 * presentation.
 */
#include "logic/protocol/activities/DonateMessages.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

TEST(DonateLogic, PassesOnWhatWasGiven) {
    LogicSession session;
    session.EnterScene();
    const auto isAsked = [&](uint32_t event) {
        session.Player().GetEventBox().DoEvent(event);
        // The added spaces let 606 match only as a whole message without arguments.
        return (" " + session.Sent() + " ").find(" 606 ") != std::string::npos;
    };
    EXPECT_TRUE(isAsked(MainPlayerEvent::EnterSceneFirst));
    EXPECT_FALSE(isAsked(MainPlayerEvent::EnterScene));

    session.graphics.Take();
    uint64_t requester = 0;
    session.graphics.Watch<PDGetDonateResult>([&](const PDGetDonateResult& result) { requester = result.CharGUID; });
    PDGetDonateResult result;
    result.CharGUID = 200;
    EXPECT_EQ(session.Tell(result), "OnGetDonateResult()");
    EXPECT_EQ(requester, 200u);
}
