#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "common/pools/IPoolObject.h"
#include "media/visuals/FadeValue.h"
#include "resources/bundles/Requests.h"

#include <map>

namespace engine {
class Material;
class Renderer;
} // namespace engine

enum class MaterialFadetype { Color_Alpha = 0, Float = 1 };

/// One further material on one renderer: it fades in, stays, fades out and is taken off.
class MaterialChangeData {
public:
    enum class State { NONE = 0, FADEIN = 1, STAY = 2, FADEOUT = 3 };
    struct Style {
        float stayTime = 0; // 0 or less: until it is removed
        float fadeInTime = 0, fadeOutTime = 0;
        std::string name; // of the material's value that fades
        MaterialFadetype fadeType = MaterialFadetype::Color_Alpha;
        float minValue = 0, maxValue = 1;
    };

    /// Takes off the one before.
    void AddMaterial(engine::Renderer* renderer, engine::Material& m, const Style& newStyle);
    void RemoveMaterial(float fadeTime);
    void RemoveMaterial();
    /// The stay begins anew; one that is fading out comes back.
    void ResetStayTime(float t);
    void Update();
    bool IsLive() const { return changeMaterial && theRender && currentState != State::NONE; }

private:
    void FadeIn(float from);
    void FadeOut();
    void Stay();
    float GetChangeValue() const;
    void SetChangeValue(float value);

    base::Ref<engine::Renderer> theRender;
    base::Ref<engine::Material> changeMaterial; // the renderer's own copy
    Style style;
    int nameID = 0; // 0 when the material has no such value
    float timeCount = 0;
    FadeValue fade;
    State currentState = State::NONE;
};

/// The materials that lie over a body for a while, by resource id: the flash of a hit, the ice of a freeze.
class MaterialAdder final : public Com::Base::BaseKemoBehaviour, public Com::Res::IResourceLoadEvent {
public:
    using Renderers = std::vector<base::Ref<engine::Renderer>>;

    MaterialAdder() { Wants(EachFrame); }
    base::Life Life() const override { return Tracked::Life(); }

    /// As soon as the material is loaded. One that is there already only stays longer.
    void Add(MaterialFadetype fadeType, int materialID, const Renderers& renderers, float stayTime, float fadeInTime,
             float fadeOutTime, const std::string& name, float min, float max);
    void Add(const std::string& name, int materialID, const Renderers& renderers, float stayTime, float fadeInTime,
             float fadeOutTime) {
        Add(MaterialFadetype::Color_Alpha, materialID, renderers, stayTime, fadeInTime, fadeOutTime, name, 0, 1);
    }
    /// Fades out over that time.
    void Remove(int materialID, float time);
    void RemoveAll();
    /// Materials that are still to come are ignored, and those that are asked for until Reset.
    void Destroy();
    void Reset() { isRelease = false; }
    static void ClearPool();

    /// What was asked for, while its material loads.
    struct MaterialPars final : Common::IPoolObject {
        void Recycle() override { renderers.clear(); }

        int materialID = 0;
        Renderers renderers;
        MaterialChangeData::Style style;
    };

private:
    using MaterialChange = std::vector<MaterialChangeData>; // one for each renderer

    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override;
    void PutOn(engine::Material& material, const MaterialPars& pars);
    void OnFrame() override;

    std::map<int, MaterialChange> change;
    std::vector<std::unique_ptr<MaterialPars>> loadingRes;
    bool isRelease = false;
};
