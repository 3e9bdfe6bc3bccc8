#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "resources/bundles/Requests.h"

namespace engine {
class LineRenderer;
}

/// A beam that grows from one point to another while its far end changes colour. It shows only as long as the last of
/// SetColor and SetPositon has asked for the fade; each of them starts the clock anew.
class LaserLauncher final : public Com::Base::BaseKemoBehaviour, public Com::Res::IResourceLoadEvent {
public:
    static constexpr int DefaultMaterial = 735014387;

    LaserLauncher() { Wants(EachFrame); }
    base::Life Life() const override { return Tracked::Life(); }
    /// On a node of its own. The callback comes once, when both changes are over.
    static LaserLauncher* CreateLaser(base::Delegate<void()> callBack, int matId = DefaultMaterial,
                                      bool autoDestory = true);

    void SetWidth(float _startWidth, float _endWidth);
    void SetColor(base::Color start, base::Color end, bool fade, float delay);
    void SetPositon(base::Vec3 start, base::Vec3 end, bool fade, float delay);
    void AutoDestory(float delay);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override;
    void Restart(bool fade);

    base::Ref<engine::LineRenderer> lineRenderer;
    int laserMaterailId = DefaultMaterial;
    bool isFade = false, isAutoDestory = true;
    float colorFadeTime = 1, posFadeTime = 1;
    std::optional<float> lastTime; // of the start, while it runs
    float startWidth = 0.25f, endWidth = 0.25f;
    base::Vec3 startPos, endPos;
    base::Color startColor{1, 1, 1, 1}, endColor{1, 1, 1, 1};
    base::Delegate<void()> callBack;
};
