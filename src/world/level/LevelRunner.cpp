/*
 * Gives level runners their timers and takes control from the player during scripted moments. A
 * runner keeps the timers it starts, so that stopping or destroying it ends them. The locks
 * remember whether they are held, so only a change of state reaches the input, the automatic fight
 * and the role.
 */
#include "world/level/LevelRunner.h"

#include "base/Format.h"
#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/WorldAccess.h"
#include "world/input/InputManager.h"
#include "world/roles/RoleManager.h"

using Utils::Timer;

void LevelRunner::Keep(std::shared_ptr<Timer> timer) {
    // Dead timers are dropped only when a new one is added.
    std::erase_if(timers_, [](const auto& kept) { return kept->IsDead(); });
    timers_.push_back(std::move(timer));
}

void LevelRunner::After(float seconds, CallBack call) {
    Keep(Utils::DelayTimer::Create(seconds, [call](Timer&) { call(); }));
}

void LevelRunner::EachFrame(CallBack call) {
    Keep(Utils::UpdateTimer::Create([call](Timer&) { call(); }));
}

void LevelRunner::StopTimers() { CleanupFunc::Cleanup(timers_); }

bool InputLock::Hold() {
    // A second Hold reads true and changes nothing, so one Release is enough.
    if (std::exchange(isHeld_, true)) return false;
    Man::Input()->EnableInput(false);
    Client::Command().HoldAutoCombat();
    return true;
}

bool InputLock::Release() {
    if (!std::exchange(isHeld_, false)) return false;
    Man::Input()->EnableInput(true);
    Client::Command().ReleaseAutoCombat();
    return true;
}

void PlayerLock::Hold() {
    if (!input_.Hold()) return;
    // Remembered, so that Release frees this role even if another has become current.
    role_ = Man::Roles()->Current();
    if (role_) role_->SetStatValueControl(true);
}

void PlayerLock::Release() {
    if (input_.Release() && role_) role_->SetStatValueControl(false);
}

Tran Tran::Of(const engine::Node& node) {
    const base::Vec3 pos = node.Position(), rot = node.EulerAngles();
    return {pos.x, pos.y, pos.z, rot.x, rot.y, rot.z};
}

std::string Tran::ToString() const {
    return base::Format("Pos:({0},{1},{2}),Rot:({3},{4},{5})", PosX, PosY, PosZ, RotX, RotY, RotZ);
}
