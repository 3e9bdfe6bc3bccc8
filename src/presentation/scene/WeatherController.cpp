/*
 * Runs the weather of a scene as groups of effects, one group for each weather started. A group
 * loads its effects from the tables, passes starts, ends and ticks on to them, and counts as
 * playing until the last effect has stopped. The controller ticks its groups and then drops the
 * finished ones, so weathers can overlap while one fades out.
 */
#include "presentation/scene/WeatherController.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"

using ClientLogic::Config;

namespace Engine {

void WeatherEffectGroup::Load(const ClientLogic::RowPtr& row, WeatherController& controller) {
    m_FadeInTime = row->GetFloat("FadeIn", 0);
    m_FadeOutTime = row->GetFloat("FadeOut", 0);
    for (const int id : row->GetSubIntArray("Effect", "Effect")) {
        const ClientLogic::RowPtr effectRow = Config().GetRow("WeatherEft", id);
        auto effect =
            effectRow ? WeatherEffectCreator::CreatEffectScript(effectRow->GetInt("EffectType", -1)) : nullptr;
        // An unknown effect, or one with too few parameters, is left out, and the rest of the
        // group still plays.
        if (!effect) continue;
        if (!effect->LoadDBC(effectRow->GetDBCList("Param"))) {
            ClientLogic::Debug::LogWarningFormat("Weather effect {0} has too few parameters", id);
            continue;
        }
        effect->InitController(&controller);
        effect->SetKeepTime(row->GetFloat("Stay", 0));
        effect->SetFadeTime(m_FadeInTime, m_FadeOutTime);
        m_EffectList.push_back(std::move(effect));
    }
}

void WeatherEffectGroup::Start(float fadeTime) {
    m_IsPlaying = true;
    for (const auto& effect : m_EffectList) effect->FadeIn(fadeTime);
}

void WeatherEffectGroup::End(float fadeTime) {
    // The group stays marked as playing, since its effects need further ticks to fade out; Tick
    // clears the mark.
    for (const auto& effect : m_EffectList) effect->FadeOut(fadeTime);
}

void WeatherEffectGroup::Tick(float delta) {
    for (const auto& effect : m_EffectList) effect->Tick(delta);
    // For a group without effects this is false, so the controller removes it after its first
    // tick.
    m_IsPlaying = std::ranges::any_of(m_EffectList, &WeatherEffect::IsPlaying);
}

void WeatherEffectGroup::Release() {
    for (const auto& effect : m_EffectList) effect->Stop();
    m_EffectList.clear();
}

void WeatherController::StartWeather(int id, int layer) {
    const ClientLogic::RowPtr row = id == 0 ? nullptr : Config().GetRow("Weather", id);
    if (!row) return;
    WeatherEffectGroup& group = m_EffectGroup.emplace_back();
    group.SetLayer(layer);
    group.Load(row, *this);
    group.Start();
}

void WeatherController::CrossFadeWeather(int id, int layer) {
    // The old groups are ended before the new one is added, which would otherwise fade out too.
    // With id 0 this only ends the weather of the layer.
    for (WeatherEffectGroup& group : m_EffectGroup)
        if (layer != 0 && group.GetLayer() == layer) group.End();
    StartWeather(id, layer);
}

void WeatherController::Tick(float delta) {
    for (std::size_t i = m_EffectGroup.size(); i-- > 0;) m_EffectGroup[i].Tick(delta);
    std::erase_if(m_EffectGroup, [](const WeatherEffectGroup& group) { return !group.IsPlaying(); });
}

void WeatherController::ClearWeather() {
    // Stopping the effects lets them give up their objects and sounds, which clearing the list
    // alone wouldn't request.
    for (WeatherEffectGroup& group : m_EffectGroup) group.Release();
    m_EffectGroup.clear();
}

void WeatherController::Release() {
    ClearWeather();
    m_Scene = nullptr;
}

} // namespace Engine
