/*
 * Carries out what the triggers of a map do to objects, clips, the camera and roles. Repeating
 * triggers go from OnTrigger through DoTrigger, which asks CountFiring, to their own DoCommond.
 * The camera trigger acts directly but may have to wait, and waiting ones share lastCameraTrigger.
 * The radiation volume is driven by collider callbacks and keeps a list of the roles it has dealt
 * with.
 */
#include "world/level/LevelTriggers.h"

#include "common/framework/Man.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/RoleBattle.h"
#include "world/body/RoleAnimation.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/scene/TriggerManager.h"

namespace {

// With autoIdle the AI plays the clip, otherwise the role's animation does. The object plays apart
// from that, so one entry can move both.
void Play(const AniData& clip, base::Ref<Role> role, base::Ref<MarkSceneObject> object) {
    if (role && clip.autoIdle)
        role->AI().PlayAnimation(clip.aniName, 0, clip.effectId, clip.soundId, false);
    else if (role)
        role->Animation().PlayAnimation(clip.aniName,
                                        {.crossLength = 0.1f, .effect = clip.effectId, .sound = clip.soundId});
    if (object)
        clip.isBackPlay ? object->PlayBack(clip.aniName, clip.wrapMode) : object->Play(clip.aniName, clip.wrapMode);
}

/// Of those that wait for the end of a film only that counts which the player has come into last.
base::Ref<CameraTrigger> lastCameraTrigger;

} // namespace

void RepeatingTrigger::OnTrigger() {
    constexpr float FirstDelay = 0.1f;
    IntervalTime == 0 ? DoTrigger() : Repeat("DoTrigger", FirstDelay);
}

void RepeatingTrigger::DoTrigger() {
    // Asked at each firing, so a repeating trigger does no work once its count forbids it.
    if (CountFiring()) DoCommond();
}

void ActiveTrigger::GameObjectData::Apply() const {
    if (Target) Target->SetActive(isActive);
    // Looked up when the entry is applied, so a delayed entry finds the object registered by then.
    if (MarkSceneObject* object = CheckpointBase::FindSceneObj(sceneObjId)) object->SetActive(isActive);
}

void ActiveTrigger::DoCommond() {
    // A delayed entry is copied into its timer and doesn't depend on goList staying as it is.
    for (const GameObjectData& entry : goList)
        entry.delayTime == 0 ? entry.Apply() : After(entry.delayTime, [entry] { entry.Apply(); });
}

void AnimationTrigger::DoCommond() {
    for (const AniData& clip : aniList) {
        // Role and object are looked up when the trigger fires, even for a delayed clip, but IsUse
        // is read when the clip starts. A trigger put out of use during the delay plays nothing.
        const auto play = [this, clip, role = base::Ref(Man::Roles()->FindRoleByStaticID(clip.roleId)),
                           object = base::Ref(CheckpointBase::FindSceneObj(clip.sceneObjId))] {
            if (IsUse) Play(clip, role, object);
        };
        clip.delayTime > 0 ? After(clip.delayTime, play) : play();
    }
}

void CameraTrigger::OnTrigger() {
    CountFiring();
    // Must come before ApplyType, whose retry compares against it. Types 5 to 8 enter themselves
    // here; types 0 to 4 never wait and leave it alone.
    if (trigType >= CameraTriggerType::恢复所有 && isTriggerCamera) lastCameraTrigger = this;
    if (isTriggerCamera) ApplyType();
    if (isFarClip) CamerasManager::Camera().SetFar(farClipPlane);
    const auto shake = [id = shakeId] { CamerasManager::Camera().Shake().StartShake(id); };
    if (isShake && delayShakeTime >= 0) delayShakeTime > 0 ? After(delayShakeTime, shake) : shake();
    CamerasManager::Camera().PlayMainAction(cameraActionID);
}

void CameraTrigger::ApplyType() {
    using enum CameraTriggerType;
    // A film or a story that the player came into the trigger by isn't cut off.
    constexpr float Pause = 0.1f;
    // Tries again every 0.1 seconds until the camera is free, and gives up once another trigger
    // has become the last one.
    if (trigType >= 恢复所有 && CamerasManager::Camera().IsTaken())
        return After(Pause, [this] {
            if (lastCameraTrigger == this) ApplyType();
        });
    // The time is 0 while StartTrigger says false, whatever LerpedTime is. Otherwise a LerpedTime
    // of 0 gives 1, and 2.5 stays 2.5.
    const float time = !TriggerManager::Instance().StartTrigger() ? 0 : LerpedTime == 0 ? 1 : LerpedTime;
    switch (trigType) {
    case 位置:
        break;
    case 距离:
        CamerasManager::Camera().SetLookDis(CameraDisVect, time);
        break;
    case 距离和角度:
        CamerasManager::Camera().SetLookDis(CameraDisVect, time);
        [[fallthrough]];
    case 角度:
    case 位置和角度:
        CamerasManager::Camera().SetLookAngle(CameraRot, time);
        break;
    case 朝向目标:
        if (const MarkSceneObject* object = CheckpointBase::FindSceneObj(sceneObjId)) {
            // The camera is given the address of faced_, which is why it is a member and not a
            // local.
            faced_.SetTrans(object->GetNode());
            CamerasManager::Camera().StartLookAt(&faced_, Offset);
        }
        break;
    case 自由视角:
        CamerasManager::Camera().SetCameraMod(Engine::Camera::CAMERA_MOD::FREE, true);
        break;
    default:
        // Types 5 and 6 both end here. Free view is left first, and then the default mode is
        // restored.
        if (CamerasManager::Camera().GetCameraMod() == Engine::Camera::CAMERA_MOD::FREE) // by another trigger
            CamerasManager::Camera().SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, false);
        CamerasManager::Camera().ResetToDefautMod();
    }
}

void RadiationAreaTrigger::OnExcute(Action moment, const engine::Collider& collider) {
    if (moment != WhenTrigger || !IsEnabled()) return;
    Role* role = RoleManager::GetRoleByGameObject(collider.GetNode());
    if (!role || role->IsDead() || std::ranges::count(TargetTypes, role->Type()) == 0) return;
    // With Stay the same role is reported again and again, and the list makes it count once.
    // OnDisabled empties the list, so the volume can harm the role anew when it is enabled again.
    if (std::ranges::count(mExcuted, role, &base::Ref<Role>::Get) > 0) return;
    mExcuted.push_back(role);

    // Fractions are cut off: 30.7 takes 30 points. NPCs skip this branch and die below.
    if (RadiationHP > 0 && !role->IsRoleType(RoleType::NPC)) {
        role->Attribute().AlterHP(-std::trunc(RadiationHP));
        if (RoleBattle* battle = role->Ele<RoleBattle>()) battle->TryDie();
    } else if (!role->Ele<RoleBattle>()) {
        role->Die(); // with a record it would stand there for good
    } else {
        constexpr int Radiation = 100;
        DieInfo death(DieType::Effect, 0, {}, false);
        death.dieReason = Radiation;
        role->Die(death);
    }
    // With a RadiationCount of 3 the third role switches the volume off, whether the roles died or
    // were only hurt.
    if (RadiationCount >= 1 && std::ssize(mExcuted) >= RadiationCount) SetEnabled(false);
}
