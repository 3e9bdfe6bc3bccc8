#include "logic/objects/ClientPlayer.h"
#include "support/logic/LogicSession.h"

#include <sstream>

/// With the first scene every module asks for what the player owns, in the order of the modules. The server answers in
/// that order, and what comes later builds on it.
TEST(FirstSceneTest, EveryModuleAsksForItsData) {
    LogicSession session;
    session.Client().Init(session.graphics); // a client that starts afresh asks for nothing twice
    session.EnterScene();
    session.Player().GetEventBox().DoEvent(ClientLogic::MainPlayerEvent::EnterSceneFirst);

    std::istringstream sent(session.Sent());
    std::string ids;
    for (std::string message; sent >> message;) {
        const std::string id = message.substr(0, 3);
        // the commands of 815 and 818 differ by their first byte
        ids += id +
               (id == "815" || id == "818" ? "/" + std::to_string(std::stoi(message.substr(4, 2), nullptr, 16)) : "") +
               " ";
    }
    EXPECT_EQ(ids, "668 838 536 538 540 552 841 848 818/4 815/5 651 661 776 787 790 824 831 860 864 725 732 739 606 "
                   "751 843 818/13 815/11 815/12 760 798 818/2 705 ");
}
