#pragma once

// What the checkpoints of particular maps have in common.

#include "common/objects/CallBack.h"
#include "engine/tween/TweenChain.h"
#include "world/level/LevelRunner.h"
#include "world/roles/Player.h"

#include <optional>

class EffectManager;
namespace Engine::Camera {
class GameCamera;
}

namespace Level {

/// What an event "Stage" has after the name of its operation.
using Arguments = std::vector<std::string>;
/// None when there is no argument, or the first one is no number.
std::optional<int> FirstNumber(const Arguments& arguments);
/// Of an event "MapCopy": the player is revived where it has fallen.
bool IsLocalRevive(const base::VariantList& param);

/// The player, or null. For whoever puts him somewhere: a quick-time event ends first, as its end would take him away
/// again.
MainPlayer* TakePlayer();
EffectManager& Effects();
/// The camera for a stage that shows its own view, until it returns it.
Engine::Camera::GameCamera& TakeCamera(const engine::Component& stage);
void ReturnCamera(const engine::Component& stage);

bool IsPressed(int key);
/// Whether the key was pressed, for a checkpoint that the manager has built.
bool IsTestKey(const engine::Component& checkpoint, int key);

/// At an even pace, from now on.
engine::TweenPtr Move(engine::Node& node, base::Vec3 from, base::Vec3 to, float seconds, CallBack onEnd);

/// The main player is locked, and also held in its place, without gravity. Both are harmless when repeated.
class ParkedPlayer {
public:
    void Hold();
    /// Holds the player at that place, also after a revival.
    void HoldAt(base::Vec3 place);
    void Release();

private:
    void TakeGravity();

    static inline const ParkedPlayer* gravityHolder_ = nullptr; // the last one to take it; not to be followed
    PlayerLock lock_;
    base::Ref<Role> player_;
};

/// A role that rides on a node of the scene, until it leaves or another one takes it.
class Passenger : public base::Tracked {
public:
    /// With the mount that carries it, or by itself once that is dead. Gives the role that stands on the platform; null
    /// for null.
    Role* Board(Role* role, engine::Node& platform);
    /// At a place of its own.
    void Board(Role* role, engine::Node& platform, base::Vec3 place, base::Vec3 angles);
    /// Gives the role that has got off; null for none.
    Role* Leave();
    bool IsOnBoard() const { return static_cast<bool>(role_); }

private:
    void Hold(Role& role, engine::Node& platform);
    void OnMountDeath(EventNotify type, Role& mount, const RoleEventParam* param);

    base::Ref<Role> role_, rider_; // who stands there, and who sits on that
    base::Ref<engine::Node> platform_;
};

} // namespace Level
