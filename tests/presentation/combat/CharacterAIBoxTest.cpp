/*
 * Checks how an AI box orders two actions: -1 puts the first argument ahead, 1 puts it behind.
 */
#include "presentation/combat/CharacterAIBox.h"

#include "support/game/TestWorld.h"

using namespace Client;

TEST(CharacterAIBoxTest, OrdersActionsByGroupAndThenByPriority) {
    TestWorld world;
    world.Enter();
    CharacterAIBox box;
    AIAction_Default urgent, first, second;
    urgent.Init(box, TestWorld::Hero(), {.DoGroup = 0, .Priority = 200});
    first.Init(box, TestWorld::Hero(), {.DoGroup = 1, .Priority = 2});
    second.Init(box, TestWorld::Hero(), {.DoGroup = 1, .Priority = 5});
    // The group decides first: DoGroup 0 wins although its Priority of 200 is above 2.
    EXPECT_EQ(AIBoxBase::SortActionByPriority(urgent, first), -1);
    EXPECT_EQ(AIBoxBase::SortActionByPriority(second, first), 1);
    EXPECT_EQ(AIBoxBase::SortActionByPriority(first, first), -1) << "never 0";
}
