#pragma once

#include "engine/render/Renderer.h"
#include "media/effects/EffectComponent.h"

/// Flips through the frames of a texture, row by row from the top.
class SimpleUVAnimation final : public EffectComponent {
public:
    enum WrapMode : int { Once = 1, Loop = 2 };

    SimpleUVAnimation() { Wants(EachFrame); }

    base::Ref<engine::Renderer> render;
    int xNum = 0, yNum = 0;
    int wrapMod = Loop;
    float cycleTime = 1; // seconds for as many frames as there are rows and columns together
    bool autoDestroy = false;
    std::string textureName = "_MainTex";

    void OnSpwan() override;

    template<class V>
    void Fields(V& v) {
        EffectComponent::Fields(v);
        v("render", render);
        v("xNum", xNum);
        v("yNum", yNum);
        v("wrapMod", wrapMod);
        v("cycleTime", cycleTime);
        v("autoDestroy", autoDestroy);
        v("textureName", textureName);
    }

private:
    void OnFirstFrame() override { OnSpwan(); }
    void OnFrame() override;
    void Next();

    int currentIndex = 0; // of the next frame
    float timeCount = 0;
};

/// A stain that drops onto the ground below it, and doesn't show where there is none.
class BloodPlane final : public EffectComponent {
public:
    BloodPlane() { Wants(EachFrame); }

    float maxHeight = 1;
    std::vector<base::Ref<engine::Renderer>> renders;

    void OnSpwan() override;
    void OnRelease() override { GetUp(); }

    template<class V>
    void Fields(V& v) {
        EffectComponent::Fields(v);
        v("maxHeight", maxHeight);
        v("renders", renders);
    }

private:
    void OnFrame() override;
    void Adjust();
    /// Takes that back.
    void GetUp();
    void Show(bool show);

    bool changed = false;            // it has hidden its renderers
    std::optional<base::Vec3> home_; // in its effect, from where it has dropped
};
