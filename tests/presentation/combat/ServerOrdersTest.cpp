#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "support/game/AvatarEvents.h"
#include "support/game/Fight.h"
#include "support/game/TestMedia.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"
#include "world/magic/MagicObjectConfig.h"

using namespace Client;
using namespace ClientLogic;
using base::Vec3;

namespace {

/// What the server has bodies do beside their walks and casts.
class ServerOrdersTest : public testing::Test, protected TestWorld {
protected:
    enum Stage { Burning = 20, Shiver = 21, Ashes = 22 };

    ServerOrdersTest() {
        actions = {{Burning, 2, "", 0, 2}, {Shiver, 2, "", 0, 1}, {Ashes, 2, "", 0, 3}};
        Add("Effect", R"(
            INT INT     INT      BYTE    INT         SET
            ID  TableID ActionID EndStop EndActionID ClientEffectSet
            5   1       20       1       22          -
            6   2       21       0       -1          BREAK_MOVE=1)");
    }
    static bool Plays(std::uint32_t id, int stage) {
        return std::ranges::count(RunningStages(*FindChar(id)->BoundAvatar()), stage) > 0;
    }
};

} // namespace

TEST_F(ServerOrdersTest, EffectsShowOnTheirBodyFromTheirBeginningToTheirEnd) {
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    const auto change = [&](std::initializer_list<std::uint16_t> before, std::initializer_list<std::uint16_t> now) {
        EFFECT_ID_LIST lists[2];
        for (const std::uint16_t id : before) lists[0].Add(id);
        for (const std::uint16_t id : now) lists[1].Add(id);
        bridge->OnEffectListUpdate(201, lists[0], lists[1], false);
        Step();
    };
    change({}, {5});
    EXPECT_TRUE(Plays(201, Burning));
    change({5}, {5, 6});
    EXPECT_TRUE(Plays(201, Burning) && Plays(201, Shiver));
    EXPECT_EQ(FindChar(201)->GetActionType(), ACTION_PLAY_MOTION) << "it takes the whole body";
    change({5, 6}, {6});
    EXPECT_FALSE(Plays(201, Burning));
    EXPECT_TRUE(Plays(201, Ashes));
}

TEST_F(ServerOrdersTest, TheDeadFallAsTheServerSaysAndBodiesStandWhereItStopsThem) {
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    PDMoveUpdatePos stop;
    stop.EndFlag = 1;
    stop.ObjID = 201;
    stop.DestPos = {9, 7};
    Tell(stop);
    EXPECT_TRUE(IsNear(FindChar(201)->GetPosition(true), {9, 0, 7}));
    PDDieAction fall;
    std::tie(fall.ObjID, fall.ActionID, fall.Dir) = std::tuple(201, 1, 0.0f);
    Tell(fall);
    Step();
    EXPECT_TRUE(Plays(201, TestModels::Die));
    EXPECT_NEAR(FindChar(201)->GetEulerAngles().y, 90, 0.1f);
}

TEST_F(ServerOrdersTest, WhoIsTransformedGetsItsOwnBodyBack) {
    Enter();
    Tell(PlayerAt(101, {4, 0, 4}));
    Step(4);
    for (const std::uint32_t id : {PlayerID, 101u}) {
        PDLogicObjBaseInfo info = PlayerAt(id, {4, 0, 4}).BaseInfo;
        for (const int model : {int(TestModels::Wolf), -1}) {
            info.ModelID = model;
            const std::string told = Tell(info) + Step(4);
            EXPECT_EQ(FindChar(id)->GetModelID(), model == -1 ? int(TestModels::Hero) : model);
            EXPECT_EQ(told.find("172(") != std::string::npos, id == PlayerID) << told;
        }
    }
}

TEST_F(ServerOrdersTest, RuneEnergyFliesFromTheDeadToThePlayer) {
    constexpr int Ball = 9101;
    AddTestEffect(*assets, Ball);
    for (const int size : {6200, 6201, 6202})
        Fight::AddScript<MagicObjectConfig>(size, "MagicRuneEnergy",
                                            R"("ballEffect": 9101, "moveSpeed": 10, "rotateScale": 5, "lifeTime": 20)");
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    PDNotifyRuneBall energy;
    std::tie(energy.KillerID, energy.DierID) = std::tuple(PlayerID, 201);
    std::tie(energy.RuneEnergyType, energy.RuneEnergyPercent) = std::tuple(2, 26);
    Tell(energy);
    const std::string told = Step(200);
    EXPECT_NE(told.find("141(2,20)"), std::string::npos) << told;
    EXPECT_NE(told.find("141(2,6)"), std::string::npos) << told;
}

TEST_F(ServerOrdersTest, ThePlayerFollowsAMemberOfTheTeamWhereverThatGoes) {
    constexpr std::uint32_t Friend = 101;
    Enter({4.5f, 0, 4.5f});
    PDTeamInfoSC team;
    std::tie(team.Team.TeamID, team.Team.TeamType) = std::tuple(8, 0);
    MemberInfo self, leader;
    self.MemberID = LogicPlayer().GetCharGUID();
    std::tie(leader.MemberID, leader.ObjID, leader.SceneID) = std::tuple(Friend, Friend, 10);
    leader.RealInfo.Pos = {50.5f, 50.5f};
    team.Team.MemberList.Add(self);
    team.Team.MemberList.Add(leader);
    Tell(team);
    Hero().AutoCombatLogic().Follow(self.MemberID);
    EXPECT_FALSE(Command().IsOpenFollow()) << "nobody follows himself";
    Hero().AutoCombatLogic().Follow(Friend);
    EXPECT_TRUE(Command().IsOpenFollow());
    Step(300);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {50.5f, 0, 50.5f}, 1));

    team.Team.MemberList[1].SceneID = 11;
    Tell(team);
    EXPECT_NE(Step(10).find("133(50312064)"), std::string::npos) << "no way leads there";
    team.Team.MemberList[1].CleanUp();
    Tell(team);
    EXPECT_FALSE(Command().IsOpenFollow());
}
