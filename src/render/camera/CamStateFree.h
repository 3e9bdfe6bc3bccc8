#pragma once

#include "common/gestures/SmoothSlide.h"
#include "common/gestures/TouchAndMouseInput.h"
#include "render/camera/CameraStates.h"

namespace Engine::Camera {

/// The player turns the camera around its target with one finger, and brings it nearer with two.
class CamStateFree final : public CameraState {
public:
    enum class SLIDE_STATE { NONE = 0, SLIDE = 1, AUTO_FOLLOW = 3, RECOVER = 4 };
    static constexpr float StartDis = -20; // until the player chooses another

    explicit CamStateFree(CameraStateM& machine) : CameraState(machine, CAMERA_STATE::FREE_CONTROL) {}

    void Init() override;
    void Enter() override;
    void Tick(float deltaTime) override;
    void Exit() override;

    /// While it is off, neither the angle nor the distance changes.
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    void EnableTouch(bool enable) { m_Touch.Enable(enable); }
    /// Degrees per second for each pixel that the finger moves in a frame. Only the first is of use here.
    void SetRotateSensitivity(float android, float /*iphone*/) { m_RotateSensitivity = android; }
    void SetRotateSmoothSensitivity(float sensitivity, float maxTime);
    /// Holds the pitch within the player's limits, which have changed.
    void ResetAngle();

    // A finger on the screen has the say over these.
    /// Drifts behind the target, while it walks a path.
    void SwitchToAutoFollow();
    void StopAutoFollow();
    /// Glides behind the target, and back to the first distance.
    void SwitchToRecover();
    SLIDE_STATE SlideState() const { return m_SlideState; }
    /// Where that glide leads, else that of the rig.
    base::Vec3 WantedAngle() const;

private:
    struct Finger {
        bool isHeld = false;
        base::Vec2 position, slide; // pixels; the slide of one frame
    };

    void UpdateSlide(float deltaTime);
    void UpdateAutoFollow(float deltaTime);
    void UpdateStateRecover(float deltaTime);
    float ZoomSpeed() const;
    /// Sets the rig's angles, with the pitch held within the limits.
    void SetAngleWithinLimits(base::Vec3 degrees, float pitchChange = 0);

    TouchAndMouseDouble m_Touch;
    SmoothSlideTouch m_SmoothSlide;
    Finger first_, other_;
    float m_RotateSensitivity = 6;
    SLIDE_STATE m_SlideState = SLIDE_STATE::NONE;
    base::Quat m_RecoverStartAngle, m_RecoverTargetAngle;
    float m_RecoverTimeCount = 0;
    float m_TargetDis = 0; // along the rig's z, so below 0; the player's choice, which other states leave alone
    base::Vec3 m_DisSpeed;
    bool m_enabled = true;
};

} // namespace Engine::Camera
