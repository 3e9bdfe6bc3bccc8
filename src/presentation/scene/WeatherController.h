#pragma once

#include "common/objects/LogicScriptBase.h"
#include "presentation/scene/WeatherEffect.h"

namespace Engine {

/// The effects of one row of "Weather", which fade in, stay and fade out together.
class WeatherEffectGroup {
public:
    void Load(const ClientLogic::RowPtr& row, WeatherController& controller);
    void Start() { Start(m_FadeInTime); }
    void Start(float fadeTime);
    void End() { End(m_FadeOutTime); }
    void End(float fadeTime);
    void Tick(float delta);
    void Release();
    bool IsPlaying() const { return m_IsPlaying; }
    int GetLayer() const { return m_Layer; }
    void SetLayer(int layer) { m_Layer = layer; }

private:
    std::vector<std::unique_ptr<WeatherEffect>> m_EffectList;
    float m_FadeInTime = 0, m_FadeOutTime = 0;
    bool m_IsPlaying = false;
    int m_Layer = 0;
};

/// The weather of a scene.
class WeatherController final : public Common::LogicScriptBase {
public:
    void InitScene(Scene::CsScene* scene) { m_Scene = scene; }
    Scene::CsScene* GetScene() const { return m_Scene; }

    /// Beside what there is. Nothing happens for an id without a row.
    void StartWeather(int id, int layer);
    /// In place of those of the layer, which fade out; layer 0 replaces none.
    void CrossFadeWeather(int id, int layer);
    /// Without fading.
    void ClearWeather();

    void Init() override {}
    void Tick(float delta) override;
    void Release() override;

private:
    Scene::CsScene* m_Scene = nullptr;
    std::vector<WeatherEffectGroup> m_EffectGroup;
};

} // namespace Engine
