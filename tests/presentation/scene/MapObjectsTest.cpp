/*
 * Walks the player through a test map and checks what stands on it: nested areas, an obstacle on
 * the path grid and a vehicle. The fixture enters the map before it makes a trigger from each row
 * of Areas, since the triggers are made by the scene of that map. A test moves the hero's avatar,
 * lets some frames pass and reads the current area ID, the events for the scripts or the messages
 * to the server.
 */
#include "base/Format.h"
#include "engine/render/Graphics.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/CsObstacle.h"
#include "presentation/scene/CsScene.h"
#include "presentation/scene/TriggerController.h"
#include "presentation/stages/StageManager.h"
#include "script/host/UI_EVENT_TYPE.h"
#include "support/game/TestWorld.h"

using base::Vec3;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

class MapObjectsTest : public testing::Test, protected TestWorld {
protected:
    // These are values of AreaID; the TemplateID of Areas refers to the ID column instead, which
    // runs from 1 to 3.
    enum Area { Town = 101, Square = 102, Inn = 103 };

    MapObjectsTest() {
        Add("AreaTrigger", R"(
            INT INT    STRING INT      BOOL           SET
            ID  AreaID Name   Priority IsAreaFindPath AreaOption
            1   101    town   1        1              -
            2   102    town   2        0              1=1024
            3   103    inn    3        0              1=1024)");
        // About (20, 20), one in the other: 20, 10 and 2 wide. The inn has a second room at (40, 40).
        Add("Areas", R"(
            INT INT        SET
            ID  TemplateID ChildArea
            1   2          1=1(2000,0,2000,0,0,0,1000,1000,1000)
            2   3          1=2(2000,0,2000,0,0,0,200,1000,200,4000,0,4000,0,0,0,200,1000,200)
            3   1          1=1(2000,0,2000,0,0,0,2000,1000,2000))");
        Add("WallObj", "INT INT INT\nID IdleAction DieAction\n1 0 0");
        Add("Walls", "INT INT ARRAYINT\nID TemplateID PointIndex\n1 1 650|651|");
        Enter();
        for (const auto& row : Table("Areas")->AllData()) Scene().CrearTrigger(row);
        Step();
    }
    static ClientLogic::TablePtr Table(const char* name) {
        return ClientLogic::LogicClientConfig::Instance()->GetTable(name);
    }
    static Engine::Scene::CsScene& Scene() { return *Engine::Characters::CsCharacterManager::Instance().GetScene(); }
    static Engine::TriggerController& Areas() { return Engine::InterfaceCenter::Instance().Trigger(); }

    /// What the scripts hear of areas on the way there.
    std::string GoTo(float x, float z) {
        Hero().BoundAvatar()->SetPosition({x, 0, z});
        std::string heard;
        // Step returns the events as text of the form number(values). Those of the three types
        // keep their order and get a word in place of the number; the bracket in the comparison
        // keeps 28 from matching 281.
        for (const std::string& event : base::Split(Step(4), " ", false))
            for (const auto& [type, word] : {std::pair{UI_EVENT_MAP_NAME_TIPS, "name"},
                                             {UI_EVENT_PLAYER_ENTER_AREA, "enter"},
                                             {UI_EVENT_PLAYER_EXIT_AREA, "exit"}})
                if (event.starts_with(std::to_string(static_cast<int>(type)) + "("))
                    heard += word + event.substr(event.find('('));
        return heard;
    }
};

} // namespace

TEST_F(MapObjectsTest, ThePlayerIsInTheHighestAreaThatHoldsIt) {
    EXPECT_EQ(Areas().CurrentPlayerAreaID(), -1);
    // At z = 20 the town reaches from x = 10 to 30, the square from 15 to 25 and the inn from 19
    // to 21, so 12, 17 and 20 lead one area further in at a time.
    EXPECT_EQ(GoTo(12, 20), "name(101)enter(101)");
    EXPECT_EQ(GoTo(13, 20), "");
    EXPECT_EQ(GoTo(17, 20), "enter(102)exit(101)") << "the name is the same";
    EXPECT_EQ(GoTo(20, 20), "name(103)enter(103)exit(102)");
    EXPECT_EQ(GoTo(40, 40), "") << "its other room";
    EXPECT_EQ(GoTo(50, 50), "exit(103)");

    // This search passes over the square and the inn, although they rank higher. Where the inn
    // stands alone the answer is 0, not the -1 of CurrentPlayerAreaID.
    EXPECT_EQ(Areas().GetTransAreaID({20, 0, 20}, 0), Town);
    EXPECT_EQ(Areas().GetTransAreaID({40, 0, 40}, 0), 0);
}

TEST_F(MapObjectsTest, WhoHearsOfAnAreaFindsThePlayerInIt) {
    scripts.RunText(R"(
        places = ''
        RegisterEvent(281, function() places = places .. LuaInterfaces.WorldMapInterface.GetPlayerAreaID() .. ' ' end))");
    // The handler asks for the area while the event is being sent, so the new ID must be in place
    // before that. Leaving for x = 50 enters nothing and adds no fourth entry.
    for (const float x : {12, 17, 12, 50}) GoTo(x, 20);
    EXPECT_EQ(scripts.RunText("return places").at(0).ToText(), "101 102 101 ");
}

TEST_F(MapObjectsTest, TheServerHearsOfEachChangeOfArea) {
    const auto report = [&] {
        const auto hook = Receive<ClientLogic::PDQuestClientHookEvent>();
        return std::tuple(hook.OptType, hook.Param0, hook.Param1, hook.Param2);
    };
    GoTo(17, 20);
    // The second value is the area entered and the third the one left, with -1 for none.
    EXPECT_EQ(report(), std::tuple(4, Square, -1, -1));
    GoTo(20, 20);
    EXPECT_EQ(report(), std::tuple(4, Inn, Square, -1));
    GoTo(50, 50);
    EXPECT_EQ(report(), std::tuple(4, -1, Inn, -1));
}

TEST_F(MapObjectsTest, WhoLeavesAnAreaWithoutTransmissionsHearsOfIt) {
    const auto changes = [&](float x, float z) {
        Hero().BoundAvatar()->SetPosition({x, 0, z});
        const auto events = base::Split(Step(4), " ");
        return std::ranges::count_if(events, [](std::string_view event) { return event.starts_with("287("); });
    };
    // Event 287 comes when the border between areas with and without transmissions is crossed:
    // from outside into the square, but not from there into the inn, nor from the town to the
    // outside.
    EXPECT_EQ(changes(17, 20), 1);
    EXPECT_EQ(changes(20, 20), 0) << "none there either";
    EXPECT_EQ(changes(50, 50), 1);
    EXPECT_EQ(changes(20, 20), 1);
    EXPECT_EQ(changes(12, 20), 1) << "into an area that has them";
    EXPECT_EQ(changes(50, 50), 0);
}

TEST_F(MapObjectsTest, AreasEndWithTheirMap) {
    GoTo(20, 20);
    ASSERT_EQ(Areas().CurrentPlayerAreaID(), Inn);
    // The player arrives on the very spot of the inn, so a trigger left over from the old map
    // would report it.
    Enter({20, 0, 20}, 11);
    EXPECT_EQ(Areas().CurrentPlayerAreaID(), -1);
    EXPECT_EQ(GoTo(12, 20), "");
}

TEST_F(MapObjectsTest, TheOutlineOfThePresentAreaIsRed) {
    GoTo(12, 20);
    auto& lines = engine::Gizmos::Recorder().emplace();
    Engine::InterfaceCenter::Instance().DrawGizmos();
    const auto red = std::ranges::count(lines, base::Color{1, 0, 0, 1}, &engine::Gizmos::Line::color);
    EXPECT_GT(red, 0);
    EXPECT_EQ(std::ssize(lines), 4 * red) << "one of four rectangles";
}

TEST_F(MapObjectsTest, AnObstacleBlocksItsCellsUntilItDies) {
    const Client::PathFinder& ground = *Client::StageManager::Instance().GetPathFinder();
    const Vec3 south{10.5f, 0, 5.5f}, north{10.5f, 0, 15.5f};
    auto* wall = Scene().CreatObstacle(Table("Walls")->GetRow(1));
    EXPECT_FALSE(ground.GridWalkable({11.5f, 0, 10.5f}));
    EXPECT_FALSE(ground.CanLineGo(south, north));
    // The gate takes the same two cells as the wall. The grid therefore has to know how many
    // obstacles hold a cell, for a plain flag would be cleared by the first of them to die.
    auto* gate = Scene().CreatObstacle(Table("Walls")->GetRow(1));
    wall->Die();
    EXPECT_FALSE(ground.CanLineGo(south, north)) << "the gate in it is shut";
    gate->Die();
    EXPECT_TRUE(ground.CanLineGo(south, north));
}

TEST_F(MapObjectsTest, ThePlayerRidesAVehicleUntilThatGoes) {
    Tell(MonsterAt(200, {6, 0, 6}));
    Step(40);
    auto& rider = *Hero().BoundAvatar();
    auto& vehicle = *base::Deref(Client::CharacterManager::Instance().FindChar(200)).BoundAvatar();
    ASSERT_EQ(vehicle.GetModelID(), TestModels::WolfBody);
    vehicle.SetVehicleUser(PlayerID);
    EXPECT_TRUE(rider.GetTrans()->IsBelow(vehicle.GetTrans()));

    // Both nodes are held by Ref because the vehicle's may be gone afterwards. The rider's must be
    // taken out from under it in time, or it would be destroyed or switched off along with its
    // parent.
    const base::Ref<engine::Node> body = rider.GetTrans();
    const base::Ref<engine::Node> carrier = vehicle.GetTrans();
    Client::CharacterManager::Instance().DestroyChar(200, false);
    ASSERT_TRUE(body);
    EXPECT_TRUE(body->ActiveInHierarchy());
    EXPECT_FALSE(carrier && body->IsBelow(carrier.Get()));
}
