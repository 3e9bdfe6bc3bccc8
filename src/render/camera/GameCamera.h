#pragma once

#include "engine/render/Camera.h"
#include "render/camera/CameraEffects.h"

#include <functional>

namespace Engine::Camera {

enum class CAMERA_MOD { NONE = 0, AUTO = 1, FREE = 2, MULTI = 3 };
enum class CAMERA_STATE {
    IDLE = 0,
    FOLLOW_ONE = 1,
    FOLLOW = 2,
    FOLLOW_TWO = 3,
    FREE_CONTROL = 4,
    POINT_MOVE = 5,
    ANIMATION = 6,
    LOOK_TARGET = 7
};

/// Stand-in: the camera that shows the world. It hangs in a rig, which follows its target or stands where it is put.
class GameCamera : public base::Tracked {
public:
    /// Asked in each frame; null for no target.
    using Target = std::function<base::Vec3()>;

    explicit GameCamera(engine::Camera* camera);
    ~GameCamera();
    void Tick(float delta);

    engine::Camera* GetCamera() const { return m_Camera.Get(); }
    /// Of the camera itself.
    engine::Node* GetTrans() const;

    void SetTarget(Target target) { m_Target = std::move(target); }
    void Enable(bool on) { m_Enable = on; }
    void SetCameraMod(CAMERA_MOD mod);
    CAMERA_MOD GetCameraMod() const { return m_CurrentMod; }
    void ResetToDefautMod() { SetCameraMod(m_CurrentMod); }
    bool IsFreeState() const { return m_State == CAMERA_STATE::FREE_CONTROL; }
    bool IsFollowState() const { return m_State == CAMERA_STATE::FOLLOW; }
    void StartFreeSetting();
    void StartFollowOneSetting();
    void FrozenCamera(base::Vec3 pos, base::Vec3 angle);
    void StartRecover() { ResetToDefautMod(); }

    base::Vec3 GetRigPosition() const;
    void SetRigPosition(base::Vec3 position);
    base::Vec3 GetRigAngle() const;
    void SetRigAngle(base::Vec3 degrees);
    void SetRigAngle(float x, float y, float z) { SetRigAngle({x, y, z}); }
    /// From the target, in the axes of the rig.
    void SetDistance(base::Vec3 distance);

    // How far it sees.
    void SetMaxFar(float maxFar);
    void SetFarQuality(float quality);
    void SetFarTemp(float far);
    void RecoverFar();
    void SetSkyCameraFarTemp(float /*far*/) {}
    void RecoverSkyCameraFar() {}
    void SetCameraQuality(int /*quality*/) {}
    void SetCameraVerticalAngle() {}

    CamBloom Bloom;
    CamDOF DOF;
    CamDarkBorder DarkBorder;
    CamShake Shake;
    CamZoom Zoom;

private:
    void ApplyFar();

    base::Ref<engine::Camera> m_Camera;
    base::Ref<engine::Node> m_CameraRig, m_CameraPivot;
    Target m_Target;
    CAMERA_MOD m_CurrentMod = CAMERA_MOD::NONE;
    CAMERA_STATE m_State = CAMERA_STATE::IDLE;
    bool m_Enable = true;
    float m_Far, m_TempFar = 0 /* none */, m_FarQuality = 1, m_MaxFar = -1;
};

} // namespace Engine::Camera
