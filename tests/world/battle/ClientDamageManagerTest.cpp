/*
 * Reports damage to the manager one hit at a time and reads the events that the world sends out in
 * answer. The combo event comes only for a hit by the player on somebody present.
 */
#include "world/battle/ClientDamageManager.h"

#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "support/game/TestWorld.h"

#include <gtest/gtest.h>

TEST(ClientDamageManagerTest, CountsOnlyThePlayersHitsOnThoseWhoAreThereWhileItIsOn) {
    constexpr std::uint32_t Wolf = 201, Nobody = 999;
    TestWorld world;
    world.Enter();
    world.AddEnemy(Wolf, {4.5f, 0, 2.5f});
    world.Step(4);
    const auto show = [&](std::uint32_t caster, std::uint32_t target) {
        ClientLogic::PDDamageInfo hit;
        hit.CasterID = caster;
        hit.TargetID = target;
        hit.Dmg = 10;
        ClientDamageManager::Instance().OnDamageInfo(hit);
        return world.Events();
    };
    const std::string combo = "135()";
    EXPECT_EQ(show(TestWorld::PlayerID, Wolf), combo);
    // This hit may raise other events, so only the absence of the combo is checked.
    EXPECT_EQ(show(Wolf, TestWorld::PlayerID).find(combo), std::string::npos);
    EXPECT_EQ(show(Nobody, Wolf), "");
    EXPECT_EQ(show(TestWorld::PlayerID, Nobody), "");
    ClientDamageManager::Instance().EnableGloble(false);
    EXPECT_EQ(show(TestWorld::PlayerID, Wolf), "");
    // The manager is shared, so the switch is also put back for whatever runs next.
    ClientDamageManager::Instance().EnableGloble(true);
    EXPECT_EQ(show(TestWorld::PlayerID, Wolf), combo);
}
