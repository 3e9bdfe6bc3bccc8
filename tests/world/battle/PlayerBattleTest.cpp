/*
 * Drives a small fight and checks what a hit or a death does to the player: his state, his place,
 * the message to the server, the time scale and the death panel. The fixture enters the scene with
 * one enemy, then the tests deal harm through Strike, Blow or Battle::Harm and step the game on.
 * The panel is read from gathered events, and looking takes them away, so a test that needs the
 * arguments keeps them from the call that found them.
 */
#include "world/battle/PlayerBattle.h"

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "support/game/HeardEvents.h"
#include "support/game/Trials.h"
#include "world/battle/Battle.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/ScenesManager.h"

#include <sstream>

namespace {

class PlayerBattleTest : public testing::Test, public Fight {
protected:
    PlayerBattleTest() {
        session.EnterScene();
        LineUp(true, {{0, 0, 2}});
    }
    // The expected list is empty, so an error reported during a test fails it even where its own
    // checks hold.
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    // Harm of 1 leaves the player alive, so what follows is his reaction to the hit type and not a
    // death. The enemy stands at z = 2, which makes negative z the way away from the blow.
    void Blow(HitType type) {
        const HarmInfo::Ptr info = Enemy().CreatHarmInfo();
        info->harm = 1;
        info->hitType = type;
        info->hitDis = 2;
        info->harmSourcePoint = Enemy().Position();
        Battle::Harm(info, {caster});
    }
    /// The arguments of the death panel, if it has been asked for since the last look.
    std::vector<std::string> Panel() {
        const std::string events = heard.Take();
        std::vector<std::string> arguments;
        const std::size_t start = events.find("114(");
        if (start == std::string::npos) return arguments;
        // The 4 skips "114(" itself: in "114(6,0,12)" the bracket closes at 10, so 10 - 0 - 4 = 6
        // characters, "6,0,12", are split at the commas.
        std::istringstream list(events.substr(start + 4, events.find(')', start) - start - 4));
        for (std::string each; std::getline(list, each, ',');) arguments.push_back(each);
        return arguments;
    }

    HeardEvents heard;
};

} // namespace

TEST_F(PlayerBattleTest, AHeavyBlowKnocksThePlayerUpInHisOwnWay) {
    Blow(HitType::Hit_Down);
    EXPECT_TRUE(Caster().Behavior().IsState<PlayerHitUp>());
    Step(0.5f);
    EXPECT_LT(Caster().Position().z, -0.1f) << "away from the blow";
}

TEST_F(PlayerBattleTest, HisLuckIsHisAlone) {
    const HarmInfo::Ptr info = Enemy().CreatHarmInfo();
    info->harm = 1000;
    // Both are harmed through one info, the player first, so a change to his harm that was written
    // back into it would show on the enemy.
    Battle::Harm(info, {caster, enemies[0]});
    EXPECT_NE(HarmOn(caster), 1000);
    EXPECT_NEAR(HarmOn(caster), 1000, 51);
    EXPECT_EQ(HarmOn(enemies[0]), 1000);
}

TEST_F(PlayerBattleTest, ADeathSlowsTheWorldTellsTheServerAndOpensThePanelLater) {
    Caster().Ele<PlayerBattle>()->ReliveCount();
    session.Step();
    // Read and dropped, so that 691 is looked for among what is sent after the death.
    session.Sent();
    Strike(&Enemy(), Caster(), 2 * HP);
    ASSERT_TRUE(Caster().IsDead());
    const float death = engine::Time::Now();
    session.Step();
    EXPECT_NE(session.Sent().find("691:"), std::string::npos);
    Step(0.1f);
    EXPECT_FLOAT_EQ(engine::Time::Scale(), 0.2f);

    std::vector<std::string> panel;
    ASSERT_TRUE(StepUntil([&] { return !(panel = Panel()).empty(); }));
    EXPECT_NEAR(engine::Time::Now() - death, 2, 0.05f) << "of the game's time";
    EXPECT_EQ(engine::Time::Scale(), 1);
    ASSERT_EQ(panel.size(), 9u);
    EXPECT_EQ(panel[0], "6");
    EXPECT_EQ(panel[2], std::to_string(Enemy().StaticID()));
    EXPECT_EQ(std::stod(panel[3]) - std::stod(panel[4]), 300 - 12);
    EXPECT_EQ(panel[5], "1") << "revivals";
}

TEST_F(PlayerBattleTest, WhateverKillsHimHeLiesUntilHeIsRevived) {
    Caster().Die(DieInfo(DieType::Effect, 0, {}, false)); // as a deadly zone does
    ASSERT_TRUE(caster);
    EXPECT_TRUE(Caster().Behavior().IsState<HitDownDeath>());
    EXPECT_TRUE(StepUntil([&] { return !Panel().empty(); }));
}

TEST_F(PlayerBattleTest, AKillerThatHasGoneSinceIsNotNamed) {
    Strike(&Enemy(), Caster(), 2 * HP);
    Enemy().Destroy();
    // The newcomer may be the very object that killed him, so it isn't enough that the killer's
    // object is in use again.
    AddMonster({0, 0, 5}); // out of the pool
    std::vector<std::string> panel;
    ASSERT_TRUE(StepUntil([&] { return !(panel = Panel()).empty(); }));
    EXPECT_EQ(panel.at(2), "0");
}

TEST_F(PlayerBattleTest, HeFallsAwayFromTheBlowOfWhoeverHasGone) {
    const HarmInfo::Ptr shot = Enemy().CreatHarmInfo();
    shot->harm = 2 * HP;
    // The source lies along x while the enemy stood along z, so a fall along x alone shows that
    // the direction comes from the info.
    shot->harmSourcePoint = {3, 0, 0};
    Enemy().Destroy();
    Battle::Harm(shot, {caster});
    Step(0.5f);
    EXPECT_LT(Caster().Position().x, -0.1f);
    EXPECT_NEAR(Caster().Position().z, 0, 0.01f);
}

TEST_F(PlayerBattleTest, NoPanelOpensForAPlayerWhoHasGone) {
    Strike(&Enemy(), Caster(), 2 * HP);
    Man::Roles()->DestroyCurrentyMainPlayer();
    EXPECT_FALSE(StepUntil([&] { return !Panel().empty(); }, 5));
}

TEST_F(PlayerBattleTest, NoPanelOpensForTheRevivedAndTheVictorious) {
    const auto killAndWait = [&](float seconds) {
        Strike(&Enemy(), Caster(), 2 * HP);
        Step(seconds);
    };
    killAndWait(1);
    Caster().Resurrection();
    EXPECT_FALSE(StepUntil([&] { return !Panel().empty(); }, 3));

    // If the wait begun by this death outlived the revival, the panel would come too early after
    // the next one.
    killAndWait(3);
    Caster().Resurrection();
    const float death = engine::Time::Now();
    killAndWait(0);
    EXPECT_TRUE(StepUntil([&] { return !Panel().empty(); }));
    EXPECT_GT(engine::Time::Now() - death, 1.9f) << "not that of the death before";

    Caster().Resurrection();
    killAndWait(1);
    Man::Copy()->FinshCopyMap();
    EXPECT_FALSE(StepUntil([&] { return !Panel().empty(); }, 3));

    // A burn may outlast the fight.
    Caster().Resurrection();
    Man::Copy()->FinshReward();
    Strike(nullptr, Caster(), 2 * HP);
    EXPECT_FALSE(StepUntil([&] { return !Panel().empty(); }, 5));
    Caster().Resurrection();
    // Loading a map ends the silence that finishing the last one brought.
    Man::Copy()->OnCopyMapLoaded(false);
    Strike(nullptr, Caster(), 2 * HP);
    EXPECT_TRUE(StepUntil([&] { return !Panel().empty(); }));
}

TEST_F(PlayerBattleTest, OnTheFirstMapHeGetsUpAtOnce) {
    Man::Scene()->mapInfo.ID = 10001;
    Strike(&Enemy(), Caster(), 2 * HP);
    EXPECT_FALSE(Caster().IsDead());
    EXPECT_EQ(Caster().HP(), HP);
    EXPECT_FALSE(StepUntil([&] { return engine::Time::Scale() != 1 || !Panel().empty(); }, 3));
}
