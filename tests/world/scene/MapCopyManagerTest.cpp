/*
 * Runs the copy-map manager through a copy that is entered, won and left, and through a reward
 * that stops everything still going on. Orders reach it as direct calls or as event texts such as
 * MapCopy(4,1,2,3,90), and its answers are read back as text from the session. The tests step
 * between an event and its check.
 */
#include "world/scene/MapCopyManager.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "support/game/LevelFight.h"
#include "world/battle/Battle.h"
#include "world/buffs/RoleBuff.h"
#include "world/input/InputManager.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using enum MapCopyManager::CopyState;

namespace {

class MapCopyManagerTest : public testing::Test, protected LevelFight {
protected:
    // The result is dropped on purpose: reading takes what was sent so far, so later checks see
    // just what the test causes.
    MapCopyManagerTest() { session.Sent(); }
    static MapCopyManager& Copy() { return *Man::Copy(); }
    bool HasSent(const char* body) { return session.Sent().find(body) != std::string::npos; }
};

} // namespace

TEST_F(MapCopyManagerTest, IsEnteredWonAndLeft) {
    Caster().Attribute().SetHP(1);
    Copy().OnEnterCopyMap(5);
    EXPECT_EQ(Caster().HPPecent(), 1);
    Copy().OnCopyMapLoaded(true);
    EXPECT_EQ(Copy().GetCopyState(), Entered);
    // A text with one argument and one with none get no answer; the full one below ends the copy.
    Man::Event().Send("MapCopy(3)");
    Man::Event().Send("MapCopy()");
    Step();
    EXPECT_EQ(session.Sent(), "");
    Man::Event().Send("MapCopy(4,1,2,3,90)");
    Step();
    EXPECT_EQ(Copy().GetCopyState(), Finsh);
    EXPECT_TRUE(HasSent(":A2860100"));

    AddBuff(900, "BuffLoopEffect", {60});
    Battle::AddBuff(BuffInfo(900), {&Caster()});
    Copy().LeaveCopyMap();
    EXPECT_TRUE(HasSent(":A0860100"));
    Step();
    EXPECT_FALSE(Caster().Ele<RoleBuff>()->HaveBuffByID(std::array{900}));
    // The same call that led to Entered now ends in None, because the copy has been left.
    Copy().OnCopyMapLoaded(true);
    EXPECT_EQ(Copy().GetCopyState(), None);
}

TEST_F(MapCopyManagerTest, ItsRewardEndsStoryFightAndWaves) {
    Role& wolf = AddMonster({0, 0, 15});
    AddToTable<StoryConfig>(R"({"StoryIdList": [{"id": 100, "storyType": 2, "storyTime": 60}]})");
    engine::Node* place = engine::Node::Create("wave");
    engine::Node::Create("point", place);
    auto& wave = *place->Add<MobSpawnTrigger>();
    wave.MobRoles.emplace_back().RoleStaticID = wolf.StaticID();
    // With both times at 1, a monster would be due well within the three seconds stepped below.
    wave.MobRoles[0].MinTime = wave.MobRoles[0].MaxTime = 1;
    wave.Active();
    Man::Story()->StartStory(100);
    Copy().FinshReward();
    EXPECT_FALSE(Man::Story()->IsRuning() || Man::Input()->IsInputEnabled());
    const base::Vec3 before = wolf.Position();
    const std::size_t roles = Man::Roles()->Roles().size();
    Step(3);
    EXPECT_EQ(wolf.Position(), before);
    EXPECT_EQ(Man::Roles()->Roles().size(), roles);
    EXPECT_EQ(HitsOn(&Caster()), 0);
    EXPECT_EQ(Copy().GetCopyState(), None);
}
