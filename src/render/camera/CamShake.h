#pragma once

#include "engine/core/Easing.h"
#include "render/camera/CameraComponent.h"

namespace Engine::Camera {

/// One running shake.
class ShakeInstance {
public:
    /// With a time of 0 it doesn't decay. The strength is how far it strays sideways, as a share of its range.
    ShakeInstance(int id, float range, float time, float strength)
        : ID(id), length(time), startRange(range), currentRange(range), stength(strength) {}

    int ID;

    float Range() const { return currentRange; }
    float Strength() const { return stength; }
    /// Fades from the present range.
    void Stop(float time);
    void Update(float delta);

private:
    float length, startRange, currentRange, stength;
    float timeCount = 0;
};

/// Swings the camera's node down and up by the sum of all running shakes.
///
/// Starting gives the shake's id, or -1 when nothing starts: at the lowest quality, too far from its position, or when
/// it is timed and no stronger than what shakes already. A position of zero shakes the same everywhere. All shakes
/// decay along one curve, whatever their fade type.
class CamShake final : public CameraComponent {
public:
    static constexpr auto NormalFadeEaseOutType = engine::EaseType::easeOutSine;
    static constexpr auto NormalFadeEaseInOutType = engine::EaseType::easeInOutCubic;

    int StartShake(float range, base::Vec3 pos, float time, float randomStrength, engine::EaseType fadeType);
    int StartShake(float range, float time, float randomStrength, engine::EaseType fadeType) {
        return StartShake(range, {}, time, randomStrength, fadeType);
    }
    int StartShake(float range, base::Vec3 pos, float time, float randomStrength, bool fadeIn) {
        return StartShake(range, pos, time, randomStrength, fadeIn ? NormalFadeEaseInOutType : NormalFadeEaseOutType);
    }
    int StartShake(float range, float time, float randomStrength, bool fadeIn) {
        return StartShake(range, {}, time, randomStrength, fadeIn);
    }
    /// A row of ShakeConfig.
    int StartShake(int id, base::Vec3 pos = {});

    /// Fades out over the time; with 0 it ends at the next tick.
    void StopShake(int id, float time);
    void StopAllShake();
    int CreatID();
    /// The sum of all shakes, up to the highest range.
    float Range() const;

    void SetMaxRange(float range) { maxRange = range; }
    void SetMoveEaseType(engine::EaseType type) { moveEaseType = type; }
    void SetMoveLength(float seconds) { lengthTime = seconds; }
    int GetQualityLevel() const override { return 1; }

private:
    void OnTick(float delta) override;
    void OnDeactive() override { StopAllShake(); }
    void OnComEnable(bool enable) override;
    /// The share of a range that reaches the camera from there.
    float FadeByDistance(base::Vec3 pos) const;
    void PickLeg();

    std::vector<ShakeInstance> shakes;
    int currentID = 0;
    float maxRange = 3;
    // The swing goes in legs, from one turning point to the next.
    base::Vec3 startPos, targetPos;
    float lengthTime = 0.05f, timeCount = 0;
    engine::EaseType moveEaseType = engine::EaseType::easeInOutSine;
};

} // namespace Engine::Camera
