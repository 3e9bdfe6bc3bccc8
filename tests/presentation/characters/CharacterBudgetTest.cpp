/*
 * Plays made-up server messages into a test world and checks who gets a character, who gets a
 * model and who gives way once a limit is reached. The fixture enters a scene with two kinds of
 * monsters; the tests then announce players or monsters, advance frames and mostly compare the ids
 * that still have a model. Models are handed out and taken back over frames, so results are read
 * after steps. Other cases cover walking, death and the search for a target.
 */
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "platform/SystemSetting.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/Scene.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"

using namespace Client;
using namespace ClientLogic;
using Ids = std::vector<std::uint32_t>;

namespace {

class CharacterBudgetTest : public testing::Test, protected TestWorld {
protected:
    CharacterBudgetTest() {
        // Both rows share model 8, so only the option in the last column can explain why one is
        // seen farther than the other.
        Add("Monster", R"(
            INT STRING INT     SET
            ID  Name   ModelID ClientConfig
            31  Wolf   8       -
            41  Tower  8       C_FORBID_CLIENT_ZONE_RADIUS=1)");
        Enter();
        SystemSetting::Instance().IsOpenCreateAllPlayer = false;
    }
    std::string Remove(std::uint32_t id) {
        PDDeleteObj gone;
        gone.ObjID = id;
        return Tell(gone);
    }
    /// The others that have a model.
    static Ids Shown() {
        // The ids keep the order in which the manager holds its characters, and the tests compare
        // that order too.
        Ids ids;
        for (const Character* character : CharacterManager::Instance().GetCharacters())
            if (!character->IsMainPlayer() && character->GetModelID() != 0) ids.push_back(character->GetUniqueID());
        return ids;
    }

    // Bounds the loop that waits for models to change hands, so that a swap that fails to come
    // ends the test instead of hanging it.
    int frames_ = 0;
};

} // namespace

TEST_F(CharacterBudgetTest, TwentyPlayersHaveACharacterAndTheNextWaitsForRoom) {
    for (std::uint32_t id = 101; id <= 121; ++id)
        EXPECT_EQ(Tell(PlayerAt(id, {5, 0, 5})), id <= 120 ? "22(" + std::to_string(id) + ")" : "");
    Step();
    EXPECT_FALSE(FindChar(121));
    EXPECT_EQ(Remove(105), "257(105)");
    Step();
    EXPECT_TRUE(FindChar(121));
    EXPECT_FALSE(FindChar(105));

    // 121 has taken the place of 105, so twenty characters exist again and both newcomers are over
    // the limit. Locking 122 gets it a character regardless.
    for (const std::uint32_t id : {122, 123}) Tell(PlayerAt(id, {5, 0, 5}));
    PDLockObjResult lock;
    lock.ObjID = 122;
    Tell(lock);
    Step();
    EXPECT_TRUE(FindChar(122)) << "the player's target";
    EXPECT_FALSE(FindChar(123));
}

TEST_F(CharacterBudgetTest, TheFarthestPlayersLoseTheirModelsFirst) {
    for (const std::uint32_t id : {101, 102, 103}) Tell(PlayerAt(id, {id == 102 ? 30.0f : 5.0f, 0, 5}));
    Step(2);
    EXPECT_EQ(Shown(), (Ids{101, 102, 103}));
    CharacterManager::Instance().SetPlayerViewCount(2);
    Step(2);
    // 102 stands at x 30 and the other two at x 5, so it is the one to go; it returns once 101 has
    // left.
    EXPECT_EQ(Shown(), (Ids{101, 103}));
    Remove(101);
    Step(2);
    EXPECT_EQ(Shown(), (Ids{102, 103}));
}

TEST_F(CharacterBudgetTest, MonstersShowWithinSightAndTheNearestAreKept) {
    CharacterManager::Instance().SetMonsterViewCount(2);
    Tell(MonsterAt(201, {30, 0, 2}));
    Tell(MonsterAt(202, {10, 0, 2}));
    Step();
    EXPECT_EQ(Shown(), (Ids{201, 202}));
    // The radius isn't counted in units of position: with 2, the monster at x 10 still shows,
    // while the one at x 30 loses its model but keeps its character for now.
    StageManager::Instance().GetScene()->SetCustomClientViewRadius(2);
    Step();
    EXPECT_EQ(Shown(), Ids{202});
    Tell(MonsterAt(203, {4, 0, 2}));
    // 201 and 202 hold both places, so the nearer 203 has to wait some frames until 201 gives up
    // its character.
    EXPECT_FALSE(FindChar(203));
    Step(15);
    EXPECT_EQ(Shown(), (Ids{202, 203}));
    EXPECT_FALSE(FindChar(201));
}

TEST_F(CharacterBudgetTest, AMonsterIsSeenFromAfarByItsOwnRowOrThatOfItsMaster) {
    enum { Wolf = 31, Tower = 41 };
    StageManager::Instance().GetScene()->SetCustomClientViewRadius(2);
    const auto tell = [&](std::uint32_t id, int row, std::uint32_t master) {
        PDNewMonster monster = MonsterAt(id, {40, 0, 2}, row);
        monster.MasterID = monster.TopMasterID = master;
        Tell(monster);
    };
    // Masters are told before their servants. 201 and 203 show by their own row, 204 is a Wolf
    // that shows through its master 201, and 202 has neither reason. 203 shows although its master
    // is a Wolf.
    tell(201, Tower, INVALID_ID);
    tell(202, Wolf, INVALID_ID);
    tell(203, Tower, 202);
    tell(204, Wolf, 201);
    Step(2);
    EXPECT_EQ(Shown(), (Ids{201, 203, 204}));
}

TEST_F(CharacterBudgetTest, OthersWalkAndDieAsTheServerSays) {
    PDNewMonster wolf = MonsterAt(201, {10, 0, 10});
    Tell(wolf);
    Tell(WalkOf(201, {10, 10}, {15, 10}));
    Step(10);
    EXPECT_EQ(FindChar(201)->GetActionType(), ACTION_MOVE);
    Step(16);
    EXPECT_EQ(FindChar(201)->GetActionType(), ACTION_IDLE);
    EXPECT_TRUE(IsNear(FindChar(201)->BoundAvatar()->GetPosition(), {15, 0, 10}));
    wolf.BaseInfo.CurHP = 0;
    Tell(wolf.BaseInfo);
    EXPECT_TRUE(FindChar(201)->IsDie());
    Remove(201);
    Tell(MonsterAt(202, {10, 0, 10}));
    EXPECT_FALSE(FindChar(202)->IsDie()) << "a character from the pool begins anew";
}

TEST_F(CharacterBudgetTest, ASearchPrefersWhatIsAheadAndThenTheWeak) {
    const auto find = [](base::Vec3 ahead) {
        const Character* found = CharacterUseSkillLogic::DoFindTarget(Hero(), ahead, 10, -1, false);
        return found ? found->GetUniqueID() : 0;
    };
    AddEnemy(200, {30, 0, 2.5f});
    // The enemy at x 30 is beyond the search distance of 10, and the lambda turns the missing
    // result into 0.
    EXPECT_EQ(find({1, 0, 0}), 0u);
    AddEnemy(201, {5, 0, 2.5f});
    AddEnemy(202, {8, 0, 2.5f}, 31, 40);
    AddEnemy(203, {2.5f, 0, 11});
    // 202 wins over 201 although it is farther off, 8 against 5 along x. Looking along z, only 203
    // is ahead; looking along negative x nobody is, and the choice falls back to 202.
    EXPECT_EQ(find({1, 0, 0}), 202u);
    EXPECT_EQ(find({0, 0, 1}), 203u);
    EXPECT_EQ(find({-1, 0, 0}), 202u) << "all around";
}

TEST_F(CharacterBudgetTest, WhoComesMuchCloserGetsTheFigureOfTheFarthest) {
    constexpr int Most = 10;
    CharacterManager::Instance().SetPlayerViewCount(Most);
    // They stand at x 31 to 40. Newcomer 120 at x 25 is nearer than each of them, but not by
    // enough to take a model away.
    for (std::uint32_t id = 101; id <= 110; ++id) Tell(PlayerAt(id, {static_cast<float>(id - 70), 0, 2}));
    Step(10);
    const Ids first = Shown();
    ASSERT_EQ(first.size(), Most);
    Tell(PlayerAt(120, {25, 0, 2}));
    Step(60);
    EXPECT_EQ(Shown(), first) << "about as far off as the others";

    Hero().SetPosition({2.5f, 0, 30}, true, false);
    Tell(PlayerAt(121, {3, 0, 60}));
    Tell(WalkOf(121, {3, 60}, {3, 2}));
    Step(240);
    EXPECT_EQ(Shown(), first) << "he has only run past";

    for (std::uint32_t id = 111; id <= 115; ++id) Tell(PlayerAt(id, {3, 0, 31}));
    // Counts the newcomers shown after each frame. The number may grow by one per frame at most,
    // and the total has to stay at ten, so a figure is passed on without a gap or a surplus.
    for (std::size_t before = 0; before < 5;) {
        Step();
        const Ids now = Shown();
        const auto close = std::ranges::count_if(now, [](std::uint32_t id) { return id > 110; });
        ASSERT_LE(static_cast<std::size_t>(close), before + 1) << "one at a time";
        before = static_cast<std::size_t>(close);
        ASSERT_EQ(now.size(), Most);
        ASSERT_LT(++frames_, 400);
    }
    // 110 was the farthest at x 40 and has lost its model, though its character still exists; 101
    // at x 31 was the nearest of the first ten.
    EXPECT_EQ(FindChar(110)->GetModelID(), 0);
    EXPECT_NE(FindChar(101)->GetModelID(), 0);
}

TEST_F(CharacterBudgetTest, AMonsterThatWasStoppedOnItsWayComesBackWhereItStands) {
    CharacterManager::Instance().SetMonsterViewCount(2);
    Tell(MonsterAt(201, {20, 0, 10}));
    Tell(WalkOf(201, {20, 10}, {50, 10}));
    Step(20);
    PDLogicObjBaseInfo info;
    info.ObjID = 201;
    for (const int bit : {0, 12}) info.UpdateFlag.Set(bit, true);
    // Rooting stops the walk and the release doesn't resume it, so the place read below lies
    // somewhere between the start at x 20 and the goal at x 50.
    for (const bool isRooted : {true, false}) {
        info.CombatStatus.Set(STATUS_ROOTED, isRooted);
        Tell(info);
        Step(20);
    }
    const base::Vec3 place = FindChar(201)->GetPosition(true);
    // Two nearer monsters use up the limit of 2 and push 201 out. When one of them goes, its
    // character is made anew and has to stand exactly where it stopped.
    for (const std::uint32_t id : {202, 203}) Tell(MonsterAt(id, {8, 0, 8}));
    Step(40);
    ASSERT_FALSE(FindChar(201));
    PDDeleteObj gone;
    gone.ObjID = 202;
    Tell(gone);
    Step(30);
    ASSERT_TRUE(FindChar(201));
    EXPECT_EQ(FindChar(201)->GetPosition(true), place);
}
