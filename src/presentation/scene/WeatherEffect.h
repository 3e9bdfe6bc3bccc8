#pragma once

#include "logic/config/ConfigFwd.h"

#include <vector>

namespace Engine {

class WeatherController;
namespace Scene {
class CsScene;
}

enum class WEATHER_EFFECT_STATE { FADE_IN = 0, KEEP = 1, FADE_OUT = 2, STOP = 3 };

/// One kind of weather in its phases. Times are seconds.
class WeatherEffect {
public:
    virtual ~WeatherEffect() = default;

    void InitController(WeatherController* controller) { m_Controller = controller; }
    /// False when the parameters don't suffice.
    virtual bool LoadDBC(const ClientLogic::DBCList& /*params*/) { return true; }
    void SetFadeTime(float fadeIn, float fadeOut) {
        m_FadeInTime = fadeIn;
        m_FadeOutTime = fadeOut;
    }
    /// 0 or less: until it is ended.
    void SetKeepTime(float time) { m_KeepTime = time; }

    /// Starts afresh.
    void FadeIn() { FadeIn(m_FadeInTime); }
    void FadeIn(float time);
    void FadeOut() { FadeOut(m_FadeOutTime); }
    void FadeOut(float time);
    void Stop();
    bool IsPlaying() const { return m_CurrentState != WEATHER_EFFECT_STATE::STOP; }
    void Tick(float delta);

protected:
    virtual void OnStart(float /*fadeInTime*/) {}
    virtual void OnFadeIn(float /*progress*/) {}
    virtual void OnKeepStart(float /*keepTime*/) {}
    virtual void OnKeep(float /*delta*/) {}
    virtual void OnFadeOutStart(float /*fadeOutTime*/) {}
    virtual void OnFadeOut(float /*progress*/) {}
    virtual void OnStop() {}

    WeatherController* m_Controller = nullptr;

private:
    void Begin(WEATHER_EFFECT_STATE state, float fadeTime);
    float UpdateFadeProgress(float delta);

    WEATHER_EFFECT_STATE m_CurrentState = WEATHER_EFFECT_STATE::STOP;
    float m_TimeCount = 0, m_FadeTime = 0;
    float m_FadeInTime = 0, m_FadeOutTime = 0, m_KeepTime = 0;
};

struct WeatherEffectCreator {
    /// By the "EffectType" of a row; null for one that there isn't.
    static std::unique_ptr<WeatherEffect> CreatEffectScript(int type);
};

} // namespace Engine
