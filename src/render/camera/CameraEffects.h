#pragma once

#include "base/Math.h"

namespace Engine::Camera {

/// An effect over the picture of the game camera. Nothing is drawn: it keeps what it is told.
class CamPostEffectBase {
public:
    void StartEffect(float /*fadeTime*/) { m_On = true; }
    void StopEffect(float /*fadeOutTime*/) { m_On = false; }
    /// The player's switch.
    void EnableEffectGloble(bool enable) { m_Enable = enable; }
    bool IsShown() const { return m_On && m_Enable; }

private:
    bool m_On = false, m_Enable = true;
};

class CamBloom : public CamPostEffectBase {
public:
    void SetProperty(float threshold, float intensity, float blurSize, int blurIterations) {
        m_Threshold = threshold;
        m_Intensity = intensity;
        m_BlurSize = blurSize;
        m_BlurIterations = blurIterations;
    }

private:
    float m_Threshold = 0, m_Intensity = 0, m_BlurSize = 0;
    int m_BlurIterations = 0;
};

class CamDOF : public CamPostEffectBase {
public:
    void StartEffectImmediately(float focus, float near, float far) {
        m_Focus = focus;
        m_Near = near;
        m_Far = far;
        StartEffect(0);
    }

private:
    float m_Focus = 0, m_Near = 0, m_Far = 0;
};

/// The tint of what is far away or low.
class CamDarkBorder : public CamPostEffectBase {
public:
    void SetEffectValue(float r, float g, float b, float a, float range, float fadeStrength, float bold, float height) {
        m_Color = {r, g, b, a};
        m_Range = range;
        m_FadeStrength = fadeStrength;
        m_Bold = bold;
        m_Height = height;
    }

private:
    base::Color m_Color;
    float m_Range = 0, m_FadeStrength = 0, m_Bold = 0, m_Height = 0;
};

class CamShake {
public:
    void StartShake(int /*id*/, base::Vec3 /*position*/ = {}) {}
};

class CamZoom {
public:
    void StartZoom(float distance, float /*time*/, int /*easeType*/) { m_Distance = distance; }
    void Recover() { m_Distance = 0; }
    float Distance() const { return m_Distance; }

private:
    float m_Distance = 0;
};

} // namespace Engine::Camera
