#include "world/mission/MissionManager.h"

#include "common/framework/Man.h"
#include "logic/modules/quests/QuestLogic.h"
#include "support/game/TestWorld.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(MissionManager, WalksToWhereAConditionIsMet) {
    TestWorld world;
    world.Add("Path", "INT INT INT SET SET\nPathID Type SourceID MapID PosSet0\n1 1 31 1=10 0=12;1=0;2=3");
    world.Add("Quest", R"(
        INT INT  SET       SET         SET
        ID  Type HookEvent SubmitCheck SpecOption
        7   0    1=12(31)  1=0(0,5)    -
        8   1    1=12(31)  1=0(0,5)    AUTO_PATHFINDING=1(3))");
    world.Enter();
    for (const int id : {7, 8}) {
        DBQuest quest;
        quest.QuestID = static_cast<std::uint16_t>(id);
        quest.Status = QS_ACCEPTED;
        const_cast<DPlayerQuestBox&>(MissionManager::mQuest()->GetQuestBox()).DoingQuest.Add(quest);
    }
    Man::Mission()->TryStartMission(8, true);
    EXPECT_EQ(world.Step(20), "29(true)") << "only for members of a higher level";
    EXPECT_EQ(world.Hero().GetPosition(false).x, 2.5f);

    Man::Mission()->TryStartMission(7, true);
    const std::string events = world.Step(100);
    EXPECT_TRUE(events.starts_with("31(7)") && events.find("187(7)") != std::string::npos) << events;
    EXPECT_NEAR(world.Hero().GetPosition(false).x, 12, 2.5f);
}
