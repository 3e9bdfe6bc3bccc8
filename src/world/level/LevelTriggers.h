#pragma once

#include "common/nodes/TransformObject.h"
#include "engine/playback/Animation.h"
#include "world/roles/RoleTypes.h"
#include "world/scene/TriggerBase.h"

class Role;

/// A trigger that does its work once, or with an interval again and again for as long as it may.
class RepeatingTrigger : public TriggerBase {
public:
    /// One firing.
    void DoTrigger();

protected:
    virtual void DoCommond() = 0;

private:
    void OnTrigger() final;
};

/// Shows and hides nodes and marked objects.
class ActiveTrigger final : public RepeatingTrigger {
public:
    struct GameObjectData {
        int sceneObjId = 0;
        base::Ref<engine::Node> Target;
        float delayTime = 0;
        bool isActive = false;

        void Apply() const;

        template<class V>
        void Fields(V& v) {
            v("sceneObjId", sceneObjId);
            v("Target", Target);
            v("delayTime", delayTime);
            v("isActive", isActive);
        }
    };

    std::vector<GameObjectData> goList;

    template<class V>
    void Fields(V& v) {
        TriggerBase::Fields(v);
        v("goList", goList);
    }

private:
    void DoCommond() override;
};

/// A clip for a role, a marked object, or both.
struct AniData {
    std::string aniName;
    int roleId = 0;
    bool autoIdle = false; // through the role's AI, which takes over again afterwards
    int effectId = 0, soundId = 0;
    int sceneObjId = 0;
    float delayTime = 0;
    engine::WrapMode wrapMode = engine::WrapMode::Once;
    bool isBackPlay = false;

    template<class V>
    void Fields(V& v) {
        v("aniName", aniName);
        v("roleId", roleId);
        v("autoIdle", autoIdle);
        v("effectId", effectId);
        v("soundId", soundId);
        v("sceneObjId", sceneObjId);
        v("delayTime", delayTime);
        v("wrapMode", wrapMode);
        v("isBackPlay", isBackPlay);
    }
};

class AnimationTrigger final : public RepeatingTrigger {
public:
    std::vector<AniData> aniList;

    template<class V>
    void Fields(V& v) {
        TriggerBase::Fields(v);
        v("aniList", aniList);
    }

private:
    void DoCommond() override;
};

// Position, angle, both, distance, distance and angle, restore all, restore following, face a target, free view.
#define CAMERA_TRIGGER_TYPES(X)                                                                                        \
    X(位置, 0)                                                                                                         \
    X(角度, 1) X(位置和角度, 2) X(距离, 3) X(距离和角度, 4) X(恢复所有, 5) X(恢复跟随, 6) X(朝向目标, 7) X(自由视角, 8)
BASE_ENUM(CameraTriggerType, int, CAMERA_TRIGGER_TYPES)

/// Changes how the camera follows the player.
class CameraTrigger final : public TriggerBase {
public:
    CameraTriggerType trigType = CameraTriggerType::位置和角度;
    float LerpedTime = 1; // 0 stands for 1
    float farClipPlane = 300;
    base::Vec3 CameraDisVect, CameraPos, CameraRot{45, 90, 0};
    int sceneObjId = 0; // what it faces
    base::Vec3 Offset;
    bool isFarClip = false, isShake = false;
    float delayShakeTime = 0; // below 0 it doesn't shake
    int shakeId = 100;
    int cameraActionID = 0;
    bool isTriggerCamera = true; // else its type doesn't count

    template<class V>
    void Fields(V& v) {
        TriggerBase::Fields(v);
        v("trigType", trigType);
        v("LerpedTime", LerpedTime);
        v("farClipPlane", farClipPlane);
        v("CameraDisVect", CameraDisVect);
        v("CameraPos", CameraPos);
        v("CameraRot", CameraRot);
        v("sceneObjId", sceneObjId);
        v("Offset", Offset);
        v("isFarClip", isFarClip);
        v("isShake", isShake);
        v("delayShakeTime", delayShakeTime);
        v("shakeId", shakeId);
        v("cameraActionID", cameraActionID);
        v("isTriggerCamera", isTriggerCamera);
    }

private:
    void OnTrigger() override;
    void ApplyType();

    TransformObject faced_;
};

#define RADIATION_MOMENTS(X) X(Enter, 0) X(Exit, 1) X(Stay, 2)
BASE_ENUM(RadiationMoment, int, RADIATION_MOMENTS)

/// A volume that kills or hurts each role of some kinds once, for as long as it is enabled.
class RadiationAreaTrigger final : public engine::Component {
public:
    using Action = RadiationMoment;

    std::vector<RoleType> TargetTypes;
    Action WhenTrigger = Action::Stay;
    int RadiationCount = 0; // after so many roles it disables itself; 0 for never
    float RadiationHP = 0;  // 0 kills; NPCs die in any case

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("TargetTypes", TargetTypes);
        v("WhenTrigger", WhenTrigger);
        v("RadiationCount", RadiationCount);
        v("RadiationHP", RadiationHP);
    }

private:
    void OnDisabled() override { mExcuted.clear(); }
    void OnTriggerEnter(engine::Collider& other) override { OnExcute(Action::Enter, other); }
    void OnTriggerExit(engine::Collider& other) override { OnExcute(Action::Exit, other); }
    void OnTriggerStay(engine::Collider& other) override { OnExcute(Action::Stay, other); }
    void OnExcute(Action moment, const engine::Collider& collider);

    std::vector<base::Ref<Role>> mExcuted;
};
