/*
 * Supplies what several checkpoints share: reading event arguments, taking the player or the
 * camera, moving a node, and keeping a role parked or on a platform. Most are plain functions, but
 * ParkedPlayer and Passenger remember whom they hold, so a Hold is paired with a Release and a
 * Board with a Leave. Parked players also share one static mark that tells which of them took the
 * gravity last.
 */
#include "world/content/checkpoints/LevelTools.h"

#include "common/framework/Man.h"
#include "engine/device/Input.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/paths/TweenProperties.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/level/CheckpointManager.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"

using base::Vec3;
using Client::CurrentRole;
using Engine::Camera::GameCamera;

namespace Level {

std::optional<int> FirstNumber(const Arguments& arguments) {
    return arguments.empty() ? std::nullopt : IntArgument({base::Variant(arguments[0])}, 0);
}

bool IsLocalRevive(const base::VariantList& param) {
    constexpr int LocalRevive = 3;
    return IntArgument(param, 0) == LocalRevive;
}

MainPlayer* TakePlayer() {
    MainPlayer* player = CurrentRole();
    if (player && player->QTE()->IsQting()) player->QTE()->Stop();
    return player;
}

EffectManager& Effects() { return base::Deref(Man::Effect()); }

GameCamera& TakeCamera(const engine::Component& stage) {
    GameCamera& camera = CamerasManager::Camera();
    camera.Take(stage.InstanceId());
    return camera;
}

void ReturnCamera(const engine::Component& stage) {
    // Asks for the camera by pointer, so a stage that is cleaned up when there is none can still
    // call this.
    if (GameCamera* camera = CamerasManager::Current()) camera->Return(stage.InstanceId());
}

bool IsPressed(int key) { return engine::Input::Get().WasKeyPressed(key); }

bool IsTestKey(const engine::Component& checkpoint, int key) {
    return IsPressed(key) && CheckpointManager::IsTrueCheckpoint(checkpoint.GetNode());
}

engine::TweenPtr Move(engine::Node& node, Vec3 from, Vec3 to, float seconds, CallBack onEnd) {
    auto tween = std::make_shared<engine::PropertyTween>(&node, seconds);
    tween->Add(std::make_unique<PositionFromToTweenProperty>(from, to));
    tween->onComplete = [onEnd = std::move(onEnd)](engine::AbstractTween&) { onEnd(); };
    tween->Play();
    return tween;
}

void ParkedPlayer::Hold() {
    lock_.Hold();
    // The lock is taken even without a player. A later call can then still catch him, while a
    // player already held isn't stopped again.
    if (player_ || !CurrentRole()) return;
    player_ = TakePlayer();
    player_->Behavior().Stop(false);
    player_->Motion().Halt(); // a blow may have thrown him just before
    player_->SetStateValue(RoleStateValue::Under_Control, true);
    TakeGravity();
}

void ParkedPlayer::HoldAt(Vec3 place) {
    Hold();
    if (!player_) return;
    // Repeated because Hold returns early for a player it already has, whose gravity may be back
    // on by now.
    TakeGravity();
    player_->SetPosition(place);
}

void ParkedPlayer::Release() {
    if (const base::Ref<Role> player = std::exchange(player_, nullptr)) {
        player->SetStateValue(RoleStateValue::Under_Control, false);
        // If A holds and then B, the release of A leaves gravity off, and that of B turns it on
        // again.
        if (!gravityHolder_ || gravityHolder_ == this) {
            gravityHolder_ = nullptr;
            player->Motion().SetUseGravity(true);
            player->Motion().ComeDown();
        }
    }
    lock_.Release();
}

void ParkedPlayer::TakeGravity() {
    gravityHolder_ = this;
    player_->Motion().SetUseGravity(false);
}

Role* Passenger::Board(Role* role, engine::Node& platform) {
    if (!role) return nullptr;
    Role* mount = role;
    while (Role* carrier = mount->Body().Mount()) mount = carrier;
    Hold(*mount, platform);
    // Hold comes first, as a change of mount clears rider_ there. Boarding again on the same mount
    // finds the same rider and adds no second handler.
    if (mount != role && rider_ != role) {
        rider_ = role;
        mount->AddEvent(EventNotify::Death, {this, &Passenger::OnMountDeath});
    }
    return mount;
}

void Passenger::Board(Role* role, engine::Node& platform, Vec3 place, Vec3 angles) {
    if (!role) return;
    Hold(*role, platform);
    role->Body().SetParent(&platform, place, angles);
}

void Passenger::Hold(Role& role, engine::Node& platform) {
    if (role_ != &role) {
        Leave();
        role_ = &role;
    }
    platform_ = &platform;
    role.Body().SetParent(&platform);
}

void Passenger::OnMountDeath(EventNotify, Role& mount, const RoleEventParam*) {
    if (role_ != &mount) return;
    role_ = nullptr; // it lies where it has died
    const base::Ref<Role> rider = std::exchange(rider_, nullptr);
    if (!rider) return;
    // Without this, Board would climb from the rider to the dead mount again. As role_ is already
    // null, the Leave inside Hold doesn't touch the mount.
    mount.Body().DetachRole(*rider);
    if (platform_) Board(rider.Get(), *platform_);
}

Role* Passenger::Leave() {
    const auto role = std::exchange(role_, nullptr);
    if (std::exchange(rider_, nullptr) && role) role->RmvEvent(EventNotify::Death, {this, &Passenger::OnMountDeath});
    return role && role->Body().LeaveParent(platform_.Get()) ? role.Get() : nullptr; // or another platform has him
}

} // namespace Level
