/*
 * Shows effects, plays clips and flies the camera on behalf of skills. Effects are known by their
 * unique ids and not by pointers: each later use looks the id up again, and gives null or does
 * nothing when the effect isn't found. CastOn only prepares the action of a role and returns it.
 */
#include "world/content/skills/Visuals.h"

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/roles/Role.h"

using base::Vec3;

int ShowEffect(int effectID, Vec3 position, Vec3 angles) {
    return Man::Effect()->CreatEffect(effectID, position, angles);
}

int BindEffect(Role& role, int effectID, const BodyPlace& place) {
    // An id of 0 stands for no effect, so the body isn't asked at all.
    if (effectID == 0) return EffectManager::INVALID;
    return role.Body().BindEffect(effectID, static_cast<CHILD_EFFECT_POINT>(place.bindType), Vec3(place.offsetPos),
                                  Vec3(place.offsetRot));
}

int ShowAtPoint(Role& role, int effectID, const BodyPlace& place, bool follows) {
    TransformObject& point = role.Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(place.bindType));
    const Vec3 offset(place.offsetPos);
    // The offset is counted in the space of the point and turned into a world position here, while
    // the angles are passed on as they are.
    const int shown = ShowEffect(effectID, point.TransformPoint(offset), Vec3(place.offsetRot));
    EffectObject* effect = follows ? FindEffect(shown) : nullptr;
    if (effect) effect->SetFollowTrans(base::Ref<Common::ITransformObject>(&point), offset, false);
    return shown;
}

engine::Node* NodeOfEffect(int uniqueID) {
    const EffectObject* effect = FindEffect(uniqueID);
    return effect ? effect->GetNode() : nullptr;
}

void MoveEffect(int uniqueID, Vec3 position) {
    if (EffectObject* effect = FindEffect(uniqueID)) effect->SetPos(position);
}

void PlayClip(Role& role, const std::string& clip, int effect, int sound, int shake, int timeline) {
    role.Animation().PlayAnimation(
        clip, {.crossLength = 0.1f, .effect = effect, .sound = sound, .shake = shake, .lineAction = timeline});
}

float ClipProgress(const Role& role) { return role.Animation().GetCurrentAnimationProgress(); }

RoleActionSpellAnimation& CastOn(Role& role, std::string_view clip) {
    auto& spell = role.GetAction<RoleActionSpellAnimation>();
    // Clears before the name is set, so that nothing is left from an earlier cast and the new name
    // isn't wiped.
    spell.ClearTempData();
    spell.animationName = clip;
    return spell;
}

std::shared_ptr<engine::TweenChain> FlyCamera(int pathID) {
    auto* camera = CamerasManager::Current();
    // Looks the camera up again on landing, since the current one may have changed or gone during
    // the flight.
    const auto land = [] {
        if (auto* landed = CamerasManager::Current()) landed->GiveBack();
    };
    return camera ? camera->StartMoveAnimatorSmooth(pathID, {}, land, true) : nullptr;
}
