/*
 * Spawns waves around a player in the origin and checks where the monsters land: on the ground of
 * a hill, and with no wall between them and the player. Come fills a MobSpawnTrigger by hand,
 * spawns it and returns its monsters, so the arena and the player must be there before it is
 * called. Both tests try their layouts with each of the two round strings.
 */
#include "world/level/MobSpawnTrigger.h"

#include "base/Random.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/physics/Physics.h"
#include "support/game/Arena.h"
#include "support/game/RoleChecks.h"

#include <gtest/gtest.h>

using base::Vec3;

namespace {

/// Waves that come around the player, who stands in the origin.
class WaveTest : public testing::Test {
protected:
    static constexpr const char *Ring = "0,0,8", *Box = "0,1,6,4";

    WaveTest() { base::Random::Seed(1); }

    // Each wave gets a role row of its own, so the search by static ID at the end finds this wave
    // and no other role. Equal limits make the count exact.
    static RoleManager::RoleList Come(Arena& arena, const char* round, int count) {
        auto& wave = *engine::Node::Create("wave")->Add<MobSpawnTrigger>();
        MobSpawnData& entry = wave.MobRoles.emplace_back();
        entry.RoleStaticID = arena.AddRoleRow();
        entry.MinCount = entry.MaxCount = count;
        entry.RoundRole = round;
        wave.OnSpawn();
        arena.Step(0.1f);
        return Man::Roles()->FindRolesByStaticID(entry.RoleStaticID);
    }
};

} // namespace

TEST_F(WaveTest, StandsOnTheHillThatThePlayerIsOn) {
    for (int seed = 0; seed < 6; ++seed)
        for (const char* round : {Ring, Box}) {
            Arena arena;
            arena.LayGround(seed, 9);
            arena.SpawnPlayer();
            arena.Step(0.1f);
            const auto monsters = Come(arena, round, 10);
            EXPECT_EQ(monsters.size(), 10u);
            for (const auto& monster : monsters)
                EXPECT_NEAR(monster->Position().y, arena.GroundAt(monster->Position()), 0.2f) << seed << round;
        }
}

TEST_F(WaveTest, ComesWhereNoWallKeepsItFromThePlayer) {
    struct Wall {
        Vec3 centre;
        float width, depth;
    };
    struct Case {
        const char* name;
        std::vector<Wall> walls;
        float yaw = 0, height = 0;
    };
    // Walls are boxes around their centre: a depth of 1 at z 2 puts the near face at 1.5, and the
    // corridor's faces are at x 2 and -2. The yaw turns the player, not the walls.
    const Case cases[] = {{"beside a wall", {{{0, 0, 2}, 40, 1}}, 90},
                          {"before a wall", {{{0, 0, 2}, 40, 1}}},
                          {"in a leap before a wall", {{{0, 0, 2}, 40, 1}}, 0, 3},
                          {"close to a wall", {{{0, 0, 1.1f}, 40, 1}}},
                          {"in a corridor", {{{2.5f, 0, 0}, 1, 40}, {{-2.5f, 0, 0}, 1, 40}}},
                          {"across a corridor", {{{2.5f, 0, 0}, 1, 40}, {{-2.5f, 0, 0}, 1, 40}}, 90},
                          {"in a dead end", {{{1.4f, 0, 0}, 1, 40}, {{-1.4f, 0, 0}, 1, 40}, {{0, 0, 1.5f}, 4, 1}}},
                          {"in a corner", {{{1.5f, 0, 0}, 1, 40}, {{0, 0, 1.5f}, 40, 1}}, 45}};
    for (const Case& each : cases)
        for (const char* round : {Ring, Box}) {
            SCOPED_TRACE(testing::Message() << each.name << ' ' << round);
            Arena arena;
            for (const Wall& wall : each.walls) arena.AddWall(wall.centre, wall.width, wall.depth);
            MainPlayer& player = arena.SpawnPlayer({}, {.yaw = each.yaw});
            arena.Step(0.1f);
            // The player is lifted right before the wave, so it comes while he is in the air.
            player.SetPosition({0, each.height, 0});
            for (const auto& monster : Come(arena, round, 20)) {
                // Height is dropped, as a player in a leap would otherwise seem far from a monster
                // right below him. The cast then runs level, one unit above his position.
                const Vec3 way = Horizontal(monster->Position() - player.Position());
                EXPECT_GT(way.Length(), 2 * Arena::Radius - 0.1f);
                EXPECT_FALSE(engine::Physics::SphereCast(player.Position() + Vec3::Up, 0.1f, way, way.Length(),
                                                         engine::WallLayers))
                    << monster->Position().x << ", " << monster->Position().z;
            }
        }
}
