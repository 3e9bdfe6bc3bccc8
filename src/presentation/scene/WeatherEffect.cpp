/*
 * Takes a weather effect through fading in, keeping, fading out and stopping. The base class
 * counts the time and calls a hook at each step, and a concrete effect fills in the hooks it
 * needs. Rain, the one kind made here, creates its object and looping sound at the start, hands
 * them the fade times, and removes them on stopping.
 */
#include "presentation/scene/WeatherEffect.h"

#include "common/framework/Man.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"
#include "presentation/scene/CsScene.h"
#include "presentation/scene/CsWeatherObj.h"
#include "presentation/scene/WeatherController.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/actions/ActionTool.h"

namespace Engine {

using Scene::CsObject::CsRain;
using WeatherTools = Com::GameAction::ActionTool;

void WeatherEffect::Begin(WEATHER_EFFECT_STATE state, float fadeTime) {
    m_CurrentState = state;
    m_FadeTime = fadeTime;
    // Each phase counts from zero, so time left over from the previous one is lost.
    m_TimeCount = 0;
}

void WeatherEffect::FadeIn(float time) {
    // An effect that is still running is ended first, so that its old objects are given up before
    // OnStart makes new ones.
    Stop();
    Begin(WEATHER_EFFECT_STATE::FADE_IN, time);
    OnStart(time);
}

void WeatherEffect::FadeOut(float time) {
    if (!IsPlaying()) return;
    Begin(WEATHER_EFFECT_STATE::FADE_OUT, time);
    OnFadeOutStart(time);
}

void WeatherEffect::Stop() {
    // The state changes before the hook runs, so OnStop is called once per run however often Stop
    // is called.
    if (std::exchange(m_CurrentState, WEATHER_EFFECT_STATE::STOP) != WEATHER_EFFECT_STATE::STOP) OnStop();
}

float WeatherEffect::UpdateFadeProgress(float delta) {
    m_TimeCount += delta;
    // Without a fade time the phase is complete at its first tick, which also avoids dividing by
    // zero. With a time of 2, half a second gives 0.25.
    return m_FadeTime <= 0 ? 1 : base::Clamp01(m_TimeCount / m_FadeTime);
}

void WeatherEffect::Tick(float delta) {
    if (m_CurrentState == WEATHER_EFFECT_STATE::FADE_IN) {
        const float progress = UpdateFadeProgress(delta);
        OnFadeIn(progress);
        if (progress < 1) return;
        Begin(WEATHER_EFFECT_STATE::KEEP, 0);
        OnKeepStart(m_KeepTime);
    } else if (m_CurrentState == WEATHER_EFFECT_STATE::KEEP) {
        OnKeep(delta);
        // A keep time of 0 lasts until FadeOut is called from outside. With a keep time of 10 and
        // ticks of 4 the count reaches 12 on the third tick, and the fade begins.
        if (m_KeepTime > 0 && (m_TimeCount += delta) >= m_KeepTime) FadeOut();
    } else if (m_CurrentState == WEATHER_EFFECT_STATE::FADE_OUT) {
        const float progress = UpdateFadeProgress(delta);
        OnFadeOut(progress);
        if (progress >= 1) Stop();
    }
}

namespace {

/// Falls in front of the camera, in full from the start; only its sound fades in.
class WeatherRain final : public WeatherEffect {
    bool LoadDBC(const ClientLogic::DBCList& params) override {
        // Checked before the four columns are read; on false the group drops the effect.
        if (params.size() < 4) return false;
        m_RainParticle = params[0].IntValue;
        m_RainSound = params[1].IntValue;
        m_RainAmount = WeatherTools::ConvertFloat(params[2]);
        m_PosOffset = WeatherTools::ConvertVector3(params[3]);
        return true;
    }

    void OnStart(float fadeInTime) override {
        // The controller must have been given its scene by now.
        m_RainObject = base::Deref(m_Controller->GetScene()).CreatLocalLogicObject<CsRain>(m_RainParticle);
        m_RainObject->SetFollowTrans(CamerasManager::Current(), m_PosOffset);
        m_RainObject->SetRainAmount(m_RainAmount);
        SoundPlayerPro* player = nullptr;
        base::Deref(Man::Media()).CreateFadeSoundPlayer(player, SOUND_TYPE::FX, m_RainSound, 1, true, false, true);
        loopSound_ = player;
        // Without a player the rain falls silently.
        if (!loopSound_) return;
        loopSound_->SetFollowParent(m_RainObject.Get());
        loopSound_->PlayByPlayID(m_RainSound, fadeInTime);
    }

    void OnFadeOutStart(float fadeOutTime) override {
        // The fade runs in the object and the sound themselves, so this class needs no hook for
        // the progress.
        if (m_RainObject) m_RainObject->Die(fadeOutTime);
        if (loopSound_) loopSound_->Stop(fadeOutTime, true);
    }

    void OnStop() override {
        // Ends at once what may still be fading. Both are tested, as either can be gone by then.
        if (loopSound_) loopSound_->Stop();
        if (m_RainObject) m_RainObject->DestroyMyself();
        loopSound_ = nullptr;
    }

    base::Ref<CsRain> m_RainObject;
    base::Ref<SoundPlayerPro> loopSound_;
    int m_RainParticle = 0, m_RainSound = 0;
    float m_RainAmount = 1;
    base::Vec3 m_PosOffset;
};

} // namespace

std::unique_ptr<WeatherEffect> WeatherEffectCreator::CreatEffectScript(int type) {
    constexpr int Rain = 1;
    return type == Rain ? std::make_unique<WeatherRain>() : nullptr;
}

} // namespace Engine
