/*
 * Sends twelve fighters against a player and measures how they get along in a crowd: how many pass
 * a door within a time, and how close they come to each other. The constructor sets up skills, AI
 * rules and the player; a test then adds the wall, those in the door and the fighters as it needs
 * them.
 */
#include "common/framework/Man.h"
#include "support/game/Fight.h"
#include "world/ai/BaseAI.h"

#include <limits>

using base::Vec3;

namespace {

/// Twelve fighters, and the player behind a wall.
class JamsTest : public testing::Test, public Fight {
protected:
    JamsTest() {
        // Skill 1 is used from 2 m and skill 2 from 12 m. Those in the door get skill 2: the
        // player is 8 m away, so they have no need to move on.
        const auto addBlow = [](int id, int reach) {
            AddSkill(id, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 2.5, "attackAngle": 90)",
                     R"("isNormalAttack": true, "spellDistance": )" + std::to_string(reach));
        };
        addBlow(1, 2);
        addBlow(2, 12);
        const char* will = R"("findTargetDis": 60, "lostTargetDis": 90, "choseTargetDis": 5, "followDis": 2)";
        AddScript<AIConfigX>(5, "AIEnemyJZ", will);
        AddScript<AIConfigX>(6, "AIEnemyYCSimple", will);
        AddPlayer({0, 0, 8});
    }
    void AddWallWithDoor() {
        // Each wall is 19 m wide around x = 11 or -11, so it begins 1.5 m from the middle and the
        // door is 3 m wide.
        for (const float x : {-11.0f, 11.0f}) AddWall({x, 0, 0}, 19, 1);
    }
    void AddInDoor(const std::string& row) {
        for (const float x : {-1.0f, 0.0f, 1.0f}) AddMonster({x, 0, 0}, row);
        Step(0.5f);
    }
    void AddFighters(const std::string& row = {}) {
        // Three rows of four, 2 m apart: i = 6 gives x = 1 and z = -6.
        for (int i = 0; i < 12; ++i)
            enemies.push_back(&AddMonster({static_cast<float>(i % 4 * 2 - 3), 0, static_cast<float>(-4 - i / 4 * 2)},
                                          MergeFields(R"("AIRule": 5, "AttackID": [1])", row)));
    }
    auto Through() const {
        // The walls end at z = 0.5, so 1 is past the door.
        return std::ranges::count_if(enemies, [](const auto& fighter) { return fighter->Position().z > 1; });
    }
    /// The least distance between any two of them in that time.
    float LeastGap(float seconds) {
        float least = std::numeric_limits<float>::max();
        for (; seconds > 0; seconds -= 0.1f) {
            Step(0.1f);
            for (const auto& one : enemies)
                for (const auto& other : enemies)
                    if (one != other) least = std::min(least, Distance(one->Position(), other->Position()));
        }
        return least;
    }
};

} // namespace

TEST_F(JamsTest, FriendsInADoorLetTheOthersThrough) {
    AddWallWithDoor();
    AddInDoor(R"("AIRule": 6, "AttackID": [2])");
    AddFighters();
    EXPECT_TRUE(StepUntil([&] { return Through() == 12; }, 15));
}

TEST_F(JamsTest, SomeGetAtWhoeverStandsRightBehindTheDoor) {
    AddWallWithDoor();
    // He stands close enough that not all can fit behind the door.
    Man::Roles()->Current()->SetPosition({0, 0, 2.25f});
    AddInDoor(R"("AIRule": 6, "AttackID": [2])");
    AddFighters();
    Step(30);
    EXPECT_GE(Through(), 3);
}

TEST_F(JamsTest, SlowFightersGetThroughToo) {
    AddWallWithDoor();
    AddInDoor(R"("AIRule": 6, "AttackID": [2])");
    AddFighters(R"("MoveSpeed": 1.5)");
    EXPECT_TRUE(StepUntil([&] { return Through() == 12; }, 30));
}

TEST_F(JamsTest, NobodyPushesInInTheOpen) {
    AddFighters();
    EXPECT_GT(LeastGap(15), 0.9f);
}

TEST_F(JamsTest, NobodyCrowdsBeforeAClosedDoor) {
    AddWallWithDoor();
    AddInDoor(R"("IsStatic": true)");
    AddFighters();
    // Pressing on towards a player they can't reach must not push them into each other.
    EXPECT_GT(LeastGap(15), 0.9f);
    EXPECT_EQ(Through(), 0);
}
