/*
 * Passes requests for shake, zoom, blur and following on to the current camera. Each one first
 * goes through CameraFor, which decides whether the actor may move the camera at all; a refused
 * request does nothing, and a refused start returns 0.
 */
#include "common/framework/Man.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "render/effects/CamPostEffects.h"
#include "world/battle/Battle.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

namespace {

/// Null when it doesn't obey that actor.
Engine::Camera::GameCamera* CameraFor(const Role* actor) {
    // Off server maps any actor is obeyed. On one, only a null actor or the current role gets
    // through.
    const bool isRefused = actor && Battle::IsPVPBattle() && actor != Man::Roles()->Current();
    // This may be null for an accepted actor too, so callers have one check for both cases.
    return isRefused ? nullptr : CamerasManager::Current();
}

} // namespace

int Battle::StartShake(const Role* actor, float range, Vec3 pos, float time, float randomStrength, bool fadeIn) {
    auto* camera = CameraFor(actor);
    return camera ? camera->Shake().StartShake(range, pos, time, randomStrength, fadeIn) : 0;
}

int Battle::StartShake(const Role* actor, int shakeId, Vec3 shakePos) {
    auto* camera = CameraFor(actor);
    return camera ? camera->Shake().StartShake(shakeId, shakePos) : 0;
}

void Battle::StopShake(const Role* actor, int id, float time) {
    if (auto* camera = CameraFor(actor)) camera->Shake().StopShake(id, time);
}

int Battle::StartZoom(const Role* actor, float zDis, float zTime, engine::EaseType easyType) {
    auto* camera = CameraFor(actor);
    return camera ? camera->Zoom().StartZoom(zDis, zTime, easyType) : 0;
}

void Battle::StopZoom(const Role* actor) {
    // Names no zoom, so it recovers the camera as a whole, while the overload with an id ends just
    // that zoom.
    if (auto* camera = CameraFor(actor)) camera->Zoom().Recover();
}

void Battle::StopZoom(const Role* actor, int id) {
    if (auto* camera = CameraFor(actor)) camera->Zoom().End(id);
}

void Battle::StartRadialBlur(const Role* actor, float time, float strength) {
    if (auto* camera = CameraFor(actor)) camera->RadialBlur().StartEffect(time, strength);
}

void Battle::StopRadialBlur(const Role* actor, float time) {
    if (auto* camera = CameraFor(actor)) camera->RadialBlur().StopEffect(time);
}

void Battle::SetCameraFollow(Role* actor) {
    // The actor is both the one who asks and the one to follow, so on a server map the camera
    // cannot be sent after another role.
    if (auto* camera = CameraFor(actor)) camera->StartFollowOne(actor);
}
