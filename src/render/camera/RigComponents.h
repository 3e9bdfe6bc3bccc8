#pragma once

#include "engine/core/Easing.h"
#include "engine/playback/Audio.h"
#include "render/camera/CameraComponent.h"

#include <optional>

// The components that place the nodes of the rig and set its lens.

namespace Engine::Camera {

/// Puts the pivot at the sum of the base distance and whatever others add.
class CamDistance final : public CameraComponent {
public:
    void Init() override;
    void Release() override;

    VectorInstance* CreatDistance() { return m_DisList.Creat(); }
    void Destroy(VectorInstance*& ins) { m_DisList.Destroy(ins); }
    /// Places the pivot also when the value is the same: its limits may have changed.
    void SetBaseDis(base::Vec3 dis) { base::Deref(m_BaseDis).SetVec(dis); }
    base::Vec3 GetBaseDis() const { return base::Deref(m_BaseDis).CurrentDis(); }

private:
    void Apply(base::Vec3 sum);

    VectorSum m_DisList{{this, &CamDistance::Apply}};
    VectorInstance* m_BaseDis = nullptr;
};

/// Shifts and turns the node "Effect" by the sums of what the sways ask for.
class CamTransEffect final : public CameraComponent {
public:
    VectorInstance* CreatPosIstance() { return m_PosChanger.Creat(); }
    VectorInstance* CreatAngleIstance() { return m_AngleChanger.Creat(); }
    void DestroyPos(VectorInstance*& ins) { m_PosChanger.Destroy(ins); }
    void DestroyAngle(VectorInstance*& ins) { m_AngleChanger.Destroy(ins); }

private:
    void OnPosChange(base::Vec3 sum);
    void OnAngleChange(base::Vec3 sum);

    VectorSum m_PosChanger{{this, &CamTransEffect::OnPosChange}};
    VectorSum m_AngleChanger{{this, &CamTransEffect::OnAngleChange}};
};

/// Brings the camera nearer, on top of the base distance.
class CamZoom final : public CameraComponent {
public:
    /// From the present zoom on. The id is for End.
    int StartZoom(float zDis, float zTime, engine::EaseType easyType);
    void Recover(float time = 0.2f, engine::EaseType easeType = engine::EaseType::easeOutCubic) {
        StartZoom(0, time, easeType);
    }
    /// Recovers from that one, unless another has taken its place.
    void End(int zoom, float time = 0.2f, engine::EaseType easeType = engine::EaseType::easeOutCubic) {
        if (zoom == zooms) Recover(time, easeType);
    }
    float CurrentZoom() const { return currentZoom; }

    void Release() override { zoomDisInstance = nullptr, isZooming = false; }

private:
    void OnTick(float delta) override;
    void OnComEnable(bool enable) override;

    int zooms = 0; // so far
    bool isZooming = false;
    float zoomDis = 0, zoomTime = 0, startDis = 0, currentZoom = 0, timeCount = 0;
    engine::EaseType easeType_ = engine::EaseType::linear;
    VectorInstance* zoomDisInstance = nullptr;
};

/// Moves the base distance to a target at an even pace, and holds it there.
class CamSmoothDis final : public CameraComponent {
public:
    /// At once with a time of 0.
    void SetValue(base::Vec3 dis, float time);
    /// In the time of the last call.
    void SetValue(base::Vec3 dis);
    base::Vec3 GetDis() const { return m_TargetPos; }
    void SetToTarget();

private:
    void OnActive() override;
    void OnTick(float delta) override;

    float m_TimeCount = 0, m_Time = 0;
    base::Vec3 m_TargetPos, m_StartPos;
};

/// Eases the field of view.
class CamSmoothFOV final : public CameraComponent {
public:
    void StartCross(float targetFov, float time);
    /// In degrees per second; at once with 0.
    void StartCrossBySpeed(float targetFov, float speed);

private:
    void OnTick(float delta) override;

    float m_Time = 0, m_TimeCount = 0, m_TargetFov = 0, m_StartFov = 0;
    bool m_IsFading = false;
};

/// Draws the rig after the camera's target.
class CamSmoothFollow final : public CameraComponent {
public:
    void SetSmoothTime(float time) { m_SmoothTime = time; }

private:
    void OnActive() override { m_RefVelocity = {}; }
    void OnTick(float delta) override;

    float m_SmoothTime = 0.1f;
    base::Vec3 m_RefVelocity;
};

/// Turns the rig at an even pace to the angle that was asked for, and back to it.
class CamAngleRotate final : public CameraComponent {
public:
    /// At once with a time of 0.
    void SetRotateAngle(base::Vec3 angle, float time);

private:
    /// Whoever had the camera meanwhile has turned it.
    void OnActive() override {
        PickSpeed();
        OnTick(0);
    }
    void OnTick(float delta) override;
    void PickSpeed();

    float m_Time = 0, m_RotateSpeed = 0; // 0 for at once
    std::optional<base::Quat> m_TargetRotation;
};

/// Gives an echo to all that the camera's listener hears.
class CamListenerReverb final : public CameraComponent {
public:
    void StartEffect(engine::ReverbPreset preset);
    void StopEffect();

private:
    void OnCameraCreat() override;

    base::Ref<engine::ReverbZone> m_Zone;
};

/// Active while the camera follows somebody; it does nothing itself.
class CamThirdListener final : public CameraComponent {};

/// Pulls the camera in front of what stands between it and the point that it looks at.
class CamCheckCollider final : public CameraComponent {
private:
    enum class STATE { NORMAL = 0, HIT = 1, RECOVER = 2 };

    void OnActive() override { m_State = STATE::NORMAL; }
    void OnDeactive() override;
    void OnTick(float delta) override;
    /// Whether something is in the way.
    bool PullIn(float delta);

    STATE m_State = STATE::NORMAL;
    base::Vec3 m_StartPos, m_currentVelocity;
    float m_TimeCount = 0;
};

/// Lets the camera sway with smooth noise, which swells and fades.
class CamSwayEffect : public CameraComponent {
public:
    /// Within a second, from where the sway stands.
    void StartEffect(float speed, float range) { StartFade(STATE::FADE_IN, 1, speed, range); }
    void StopEffect(float fadeTime) { StartFade(STATE::FADE_OUT, fadeTime, 0, 0); }

protected:
    /// `slow` swings half as fast and half as far as `fast`.
    virtual base::Vec3 Offset(float slow, float fast) const = 0;

    VectorInstance* m_Offset = nullptr;

private:
    enum class STATE { PLAY = 0, FADE_OUT = 1, FADE_IN = 2, STOP = 3 };

    void StartFade(STATE fade, float time, float speed, float range);
    void OnTick(float delta) override;
    void OnDeactive() override { m_Offset->SetVec({}); }

    STATE m_State = STATE::STOP;
    float m_Speed = 0, m_StartSpeed = 0, m_TargetSpeed = 0;
    float m_Range = 0, m_StartRange = 0, m_TargetRange = 0;
    float m_TimeCount = 0; // of the noise
    float m_FadeTimeCount = 0, m_FadeTime = 0;
};

/// In flight: up and down and sideways.
class CamAirEffect final : public CamSwayEffect {
public:
    void Init() override;

private:
    base::Vec3 Offset(float slow, float fast) const override { return {slow, fast, 0}; }
};

/// On water: pitch and roll.
class CamBoatEffect final : public CamSwayEffect {
public:
    void Init() override;

private:
    base::Vec3 Offset(float slow, float fast) const override { return {slow, 0, fast}; }
};

} // namespace Engine::Camera
