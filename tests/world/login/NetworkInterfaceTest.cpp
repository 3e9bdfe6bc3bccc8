/*
 * Calls NetworkInterface within a LogicSession and checks which messages go out. The session
 * enters a scene before each test; Tell hands in a message of the server, while Receive and Sent
 * give what the client has sent. The interface belongs to a singleton, so the tests share it and
 * don't make it anew.
 */
#include "world/login/NetworkInterface.h"

#include "base/Log.h"
#include "common/framework/Man.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/protocol/social/TeamMessages.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

namespace {

class NetworkInterfaceTest : public testing::Test {
protected:
    NetworkInterfaceTest() { session.EnterScene(); }
    LogicSession session;
    ConfigTables tables;
    NetworkInterface& net = NetworkManager::Instance().NetInterface;
};

} // namespace

TEST_F(NetworkInterfaceTest, AsksForTheServicesOfSkillsAndRunes) {
    // 0xFFFFFFF0 must arrive as 4294967280, not as a negative 32-bit number, while -1 stays
    // negative. The two requests for skills share service 7 and differ in their arguments.
    const struct {
        std::function<void()> ask;
        int service;
        std::vector<std::int64_t> arguments;
    } cases[] = {
        {[&] { net.AskClickActive(0xFFFFFFF0); }, 5, {0xFFFFFFF0}},
        {[&] { net.AskSkillLevelUp(7); }, 7, {7, 0}},
        {[&] { net.AskOneKeySkillLevelUp(-1); }, 7, {0, 1, -1}},
        {[&] { net.AskRuneLevelUp(7); }, 8, {7}},
        {[&] { net.AskRuneUpStar(7); }, 9, {7}},
        {[&] { net.AskRuneQualityUp(7); }, 10, {7}},
        {[&] { net.AskRuneCoreLevelUp(); }, 11, {}},
    };
    for (const auto& [ask, service, arguments] : cases) {
        ask();
        const auto sent = session.Receive<PDNpcService>();
        EXPECT_EQ(sent.ServiceType, service);
        EXPECT_EQ(sent.CmdID, 0);
        // Ends the test on a wrong count, as the loop could read past the expected arguments.
        ASSERT_EQ(sent.CmdArg.GetSize(), std::ssize(arguments)) << service;
        for (int i = 0; i < sent.CmdArg.GetSize(); ++i)
            EXPECT_EQ(sent.CmdArg[i], arguments[static_cast<std::size_t>(i)]);
    }
}

TEST_F(NetworkInterfaceTest, AsksForOneTransmissionAtATime) {
    auto& stages = Client::StageManager::Instance();
    base::LogRecorder log;
    // Of the three calls the first finds no world stage, the second a transmission 3 under way,
    // and the third, once the ID is -1, a free one. Each logs one warning, even the one that is
    // sent.
    net.Transmission_Request(4);
    stages.ChangeStage(Client::STAGE_WORLD, true);
    stages.GetStageWorld()->SetTransmissionID(3, 0);
    net.Transmission_Request(4);
    EXPECT_EQ(session.Sent(), "");
    stages.GetStageWorld()->SetTransmissionID(-1, 0);
    net.Transmission_Request(4);
    EXPECT_NE(session.Sent(), "");
    EXPECT_EQ(log.Texts(base::LogType::Warning),
              (std::vector<std::string>{"StageWorld is null transmission_id:4", "GetTransmissionID is null:3",
                                        "Transmission_Request transmission_id:4"}));
}

TEST_F(NetworkInterfaceTest, TalksToTheFirstNpcThatIsNear) {
    tables.Add("Monster", "INT INT\nID NPCFuncGroupID\n31 4");
    PDNpcList list;
    // The player will stand at x 100, so the distances along x are 30, 15 and 1. The expected 115
    // is the first in the list that is near enough, not the nearest. ObjID repeats x to tell them
    // apart.
    for (const float x : {130.0f, 115.0f, 101.0f}) {
        NpcInfo npc;
        npc.ObjID = static_cast<uint32_t>(x);
        npc.TemplateID = 31;
        npc.Pos.X = x;
        list.NpcList.Update(list.NpcList.GetSize(), npc);
    }
    session.Tell(list);
    net.SendGossip(31, -1);
    EXPECT_EQ(session.Step(), "") << "there is no player yet";
    Client::StageManager::Instance().Init();
    Client::CharacterManager& characters = Client::CharacterManager::Instance();
    characters.SetScene(Client::StageManager::Instance().GetScene());
    characters.CreateChar(100, 0, Client::CCHAR_MAIN_PLAYER)->SetPosition({100, 50, 0}, true, false);
    net.SendGossip(31, -1);
    EXPECT_EQ(session.Step(), "OnNpcGossipShow()");
    EXPECT_EQ(net.npcLogic().GetClientNpcServiceMenuList().GetNpcID(), 115u);
}

TEST_F(NetworkInterfaceTest, LeavesTheTeamOfACopyMap) {
    net.OnMultiCopySceneLeave_OnRequest();
    EXPECT_EQ(session.Sent(), "") << "there is no team";
    // Until this arrives there is no team to leave. Then leaving sends 637 and starting 641, in
    // the order of the calls.
    PDTeamInfoSC team;
    team.Team.TeamType = 0;
    team.Team.TeamID = 5;
    session.Tell(team);
    net.OnMultiCopySceneLeave_OnRequest();
    net.OnMultiCopySceneStart_OnRequest();
    EXPECT_EQ(session.Sent(), "637:00 641:00");
}
