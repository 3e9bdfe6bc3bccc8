#pragma once

#include "support/game/Ground.h"
#include "support/game/LocalTables.h"
#include "support/game/TestAssets.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"
#include "world/roles/Monster.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"

#include <functional>
#include <map>
#include <optional>
#include <random>

namespace engine {
class AnimatorController;
}

/// A state of the animator of the arena's models, with its rows in "AnimatorState" and AnimationConfig.
struct ArenaClip {
    std::string name;
    float length = 1; // seconds
    bool loop = false;
    float fire = 0.3f, wait = 0.5f, back = 0.7f; // shares of the length
};

/// What a role of the arena is like.
struct ArenaRole {
    float yaw = 0;
    float hp = 1000, attack = 100, armor = 0;
    std::vector<int> attacks = {}, skills = {};
    /// More members of its RoleLocalData, or other values for them: R"("IsBoss": true, "AIRule": 5)".
    std::string row = {};
};

/// The local world with its real managers, on a map that the client runs itself: level ground 100 m to each side of the
/// origin, and a search graph over the middle 40 m of it.
///
///     Arena arena({{.name = "slash", .length = 0.5f}});
///     MainPlayer& player = arena.SpawnPlayer({}, {.attacks = {101, 102}}); // their rows come first: AddToTable
///     Monster& wolf = arena.SpawnMonster({0, 0, 3}, {.hp = 50});
///     arena.Step(0.5f);
///     EXPECT_TRUE(arena.StepUntil([&] { return wolf.IsDead(); }));
///
/// Roles have their body at once: 2 m high with a radius of 0.5 m, with every effect point and arm point. They run at 5
/// m/s. All clips that the behaviour states play are there and last 1 s, as "attack" does. Roles go back to their pool
/// when they end, so hold a Ref to one that may. As on a real map, a monster follows paths only while somebody else is
/// there to steer clear of.
class Arena {
public:
    using Vec3 = base::Vec3;

    static constexpr float FrameTime = 0.02f, Radius = 0.5f, Height = 2, Speed = 5;
    /// Resources. The short effect lasts 0.5 s.
    enum Asset { Model = 9001, OtherModel = 9002, WeaponModel = 9003, LoopingEffect = 9101, ShortEffect = 9102 };
    static constexpr int MapID = 1, PlayerRow = 9000;
    static constexpr int DeathByClip = 9000; // the usual rule: a monster is gone 2 s after its death

    /// Clips join the usual ones, or replace those of their names.
    explicit Arena(const std::vector<ArenaClip>& clips = {});
    ~Arena();

    LogicSession session;
    ConfigTables tables;
    TestAssets assets;

    /// Replaces the one that is there. Row, attacks and skills stay those of the first call. He has two weapons, of the
    /// types 1 and 2, with the same skills.
    MainPlayer& SpawnPlayer(Vec3 position = {}, const ArenaRole& like = {});
    Monster& SpawnMonster(Vec3 position = {}, const ArenaRole& like = {});
    /// A monster's row of the role table, for whoever else makes the role. With the id 0 it picks one.
    int AddRoleRow(const ArenaRole& like = {}, int id = 0);

    /// The template, for the caller to change.
    engine::Node* AddModel(int id, TestAssets::When when = TestAssets::AtOnce);
    /// It loops unless it has a life time.
    engine::Node* AddEffect(int id, float lifeTime = 0);
    /// A box that stands on the ground, 4 m high; the graph goes round it.
    engine::Node* AddWall(Vec3 centre, float width, float depth);
    /// Lays a hillside in place of the level ground, before anybody is there. From then on roles come as high above the
    /// ground as their places say.
    void LayGround(int seed, float clearing = 6);
    float GroundAt(Vec3 place) const { return ground_.HeightAt(place); }
    /// The place, with its height counted from the ground there.
    Vec3 OnGround(Vec3 place) const { return place + Vec3::Up * GroundAt(place); }
    /// The height of the feet of whoever stands there.
    float RestAt(Vec3 place) const { return ground_.RestAt(place, Radius); }
    /// From now on frames last from 1/60 to 1/20 s, in turns that the seed gives.
    void MakeFramesUneven(int seed) { judder_.emplace(seed); }
    bool HasUnevenFrames() const { return judder_.has_value(); }

    /// One frame; answers its length.
    float Step();
    void Step(float seconds);
    /// False when the time has passed without that.
    bool StepUntil(const std::function<bool()>& isDone, float seconds = 10);

    // What the world hears when a map is left, which ends the player too, and entered. The ground stays.
    void LeaveMap();
    void EnterMap();

private:
    void AddClips(const std::vector<ArenaClip>& more);
    void BuildGraph();

    base::Ref<engine::AnimatorController> controller_;
    base::Ref<engine::Node> levelGround_, graph_;
    Ground ground_;
    std::vector<Ground::Wall> walls_;
    std::optional<std::minstd_rand> judder_;
    std::map<std::string, int> rows_; // by what they hold
    int nextRow_ = PlayerRow + 1;
};
