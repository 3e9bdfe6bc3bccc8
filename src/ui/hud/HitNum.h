#pragma once

#include "engine/core/Easing.h"
#include "ui/panels/BaseUI.h"

/// One number, or word, that pops up over a fighter: it grows, shrinks back, is thrown, fades and goes back to its
/// pool. `PanelManager::CloneHurtNum` and `CloneHealNum` show them.
class HitNum final : public BaseUI {
public:
    /// Its row of the table "UIRes".
    static constexpr int PanelType = 13000;

    HitNum() { Wants(EachFrame); }

    void SetNum(const std::string& text);
    void SetGradientColor(base::Color bottom, base::Color top);
    // Where it hangs: at a point of the world, or over the head of a character or role. Both place it at once.
    void SetWorldPos(float x, float y, float z);
    void SetConnectObjectID(std::uint32_t id, bool follow);
    /// From there, on the canvas.
    void SetPosOffset(float x, float y) { posOffset = {x, y}; }
    void SetCrit(bool enable) { crit = enable; }
    /// -5 to 5; higher ones lie in front.
    void SetLayer(int layer);
    void InitSpeed();

    void Spwan() override;
    void Recycle() override;

    base::Ref<engine::RectTransform> moveTrans; // holds the text
    base::Ref<engine::MeshText> numText;
    float numLife = 1;                           // seconds
    float scale = 2, critScale = 3;              // at the peak
    float scaleTime = 0.1f, scaleOutTime = 0.2f; // to the peak, and back
    engine::EaseType scaleEaseType = engine::EaseType::easeOutBack;
    engine::EaseType alphaEaseType = engine::EaseType::linear;
    float hSpeed = 50, vSpeed = 50, gravity = 50; // sideways at most, upwards at first

    template<class V>
    void Fields(V& v) {
        BaseUI::Fields(v);
        v("moveTrans", moveTrans);
        v("numText", numText);
        v("numLife", numLife);
        v("scale", scale);
        v("critScale", critScale);
        v("scaleTime", scaleTime);
        v("scaleOutTime", scaleOutTime);
        v("scaleEaseType", scaleEaseType);
        v("alphaEaseType", alphaEaseType);
        v("hSpeed", hSpeed);
        v("vSpeed", vSpeed);
        v("gravity", gravity);
    }

protected:
    void OnAdded() override;
    void OnFrame() override;

private:
    enum class CRIT_STATE { START = 0, SCALE_IN = 1, SCALE_DE = 2, END = 3 };

    void Place();
    void UpdateCrit(float delta);
    void SetAlpha(float alpha);

    bool crit = false;
    CRIT_STATE critState = CRIT_STATE::START;
    float critTimeCount = 0, maxScale = 2, startScale = 1;
    float lifeTimeCount = 0, fadeTimeCount = 0;
    float currentVSpeed = 0, randomHSpeed = 0;
    std::uint32_t followTargetID = 0;
    bool followTarget = false;
    base::Vec3 startWorldPos;
    base::Vec2 posOffset;
};
