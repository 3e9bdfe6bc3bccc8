#include "media/visuals/MaterialAdder.h"

#include "common/pools/GeneralPool.h"
#include "engine/core/Time.h"
#include "engine/render/Renderer.h"
#include "logic/support/Debug.h"
#include "resources/bundles/ResourceManager.h"

namespace {

constexpr float RemoveAllTime = 0.2f; // seconds

using ParsPool = Common::GeneralPool<MaterialAdder::MaterialPars>;
base::StaticSlot<ParsPool, base::ResetStage::Resources> materialPars;
ParsPool& Pars() { return materialPars.Get(10); }

} // namespace

void MaterialChangeData::AddMaterial(engine::Renderer* renderer, engine::Material& m, const Style& newStyle) {
    RemoveMaterial();
    theRender = renderer;
    if (!renderer) return;
    auto materials = renderer->SharedMaterials();
    materials.emplace_back(&m);
    renderer->SetSharedMaterials(std::move(materials));
    changeMaterial = renderer->OwnMaterials().back();
    style = newStyle;
    nameID = m.Has(style.name) ? engine::NameId(style.name) : engine::NameId(0);
    FadeIn(style.minValue);
}

void MaterialChangeData::FadeIn(float from) {
    if (style.fadeInTime == 0) return Stay();
    SetChangeValue(from);
    fade.FadeIn(from, style.maxValue, style.fadeInTime);
    currentState = State::FADEIN;
}

void MaterialChangeData::Stay() {
    currentState = State::STAY;
    timeCount = 0;
}

void MaterialChangeData::FadeOut() {
    if (style.fadeOutTime == 0) return RemoveMaterial();
    fade.FadeOut(GetChangeValue(), style.minValue, style.fadeOutTime);
    currentState = State::FADEOUT;
}

void MaterialChangeData::RemoveMaterial(float fadeTime) {
    if (!IsLive()) return;
    style.fadeOutTime = fadeTime;
    FadeOut();
}

void MaterialChangeData::RemoveMaterial() {
    if (theRender && changeMaterial) {
        auto materials = theRender->SharedMaterials();
        std::erase(materials, changeMaterial);
        theRender->SetSharedMaterials(std::move(materials));
    }
    changeMaterial = nullptr;
    currentState = State::NONE;
}

void MaterialChangeData::ResetStayTime(float t) {
    if (currentState == State::FADEOUT) {
        const float from = GetChangeValue();
        SetChangeValue(style.maxValue); // for one without a fade-in
        FadeIn(from);
    }
    timeCount = 0;
    style.stayTime = t;
}

void MaterialChangeData::Update() {
    if (!IsLive()) return;
    const auto advance = [this] {
        fade.Update();
        SetChangeValue(fade.currentValue);
        return !fade.IsFading();
    };
    if (currentState == State::FADEIN && advance()) Stay();
    if (currentState == State::STAY) {
        timeCount += engine::Time::Delta();
        if (style.stayTime > 0 && timeCount >= style.stayTime) FadeOut();
    }
    if (currentState == State::FADEOUT && advance()) RemoveMaterial();
}

float MaterialChangeData::GetChangeValue() const {
    if (!changeMaterial || nameID == 0) return 0;
    return style.fadeType == MaterialFadetype::Float ? changeMaterial->GetFloat(nameID)
                                                     : changeMaterial->GetColor(nameID).a;
}

void MaterialChangeData::SetChangeValue(float value) {
    if (!changeMaterial || nameID == 0) return;
    if (style.fadeType == MaterialFadetype::Float) return changeMaterial->SetFloat(nameID, value);
    base::Color color = changeMaterial->GetColor(nameID);
    color.a = value;
    changeMaterial->SetColor(nameID, color);
}

void MaterialAdder::Add(MaterialFadetype fadeType, int materialID, const Renderers& renderers, float stayTime,
                        float fadeInTime, float fadeOutTime, const std::string& name, float min, float max) {
    if (materialID == 0 || materialID == -1) return;
    MaterialPars& pars = *loadingRes.emplace_back(Pars().Create());
    pars.materialID = materialID;
    pars.renderers = renderers;
    pars.style = {stayTime, fadeInTime, fadeOutTime, name, fadeType, min, max};
    Com::Res::ResourceManager::Instance().StartLoad(materialID, 0, this);
}

void MaterialAdder::OnResourceLoaded(int, engine::Object* res, int resID, const base::Variant&) {
    const auto found = std::ranges::find(loadingRes, resID, &MaterialPars::materialID);
    if (found == loadingRes.end()) return;
    auto pars = std::move(*found);
    loadingRes.erase(found);
    auto* material = dynamic_cast<engine::Material*>(res);
    if (material && !isRelease && !pars->renderers.empty()) PutOn(*material, *pars);
    Pars().Release(std::move(pars));
}

void MaterialAdder::PutOn(engine::Material& material, const MaterialPars& pars) {
    MaterialChange& overlays = change[pars.materialID];
    if (!overlays.empty() && overlays.front().IsLive()) {
        for (MaterialChangeData& overlay : overlays) overlay.ResetStayTime(pars.style.stayTime);
        return;
    }
    for (MaterialChangeData& overlay : overlays) overlay.RemoveMaterial();
    overlays.resize(pars.renderers.size());
    for (std::size_t i = 0; i < overlays.size(); ++i)
        overlays[i].AddMaterial(pars.renderers[i].Get(), material, pars.style);
}

void MaterialAdder::Remove(int materialID, float time) {
    std::erase_if(loadingRes, [=](const auto& pars) { return pars->materialID == materialID; });
    const auto found = change.find(materialID);
    if (found == change.end()) return ClientLogic::Debug::LogWarning("not contains material id :", materialID);
    for (MaterialChangeData& overlay : found->second) overlay.RemoveMaterial(time);
}

void MaterialAdder::RemoveAll() {
    for (auto& [id, overlays] : change)
        for (MaterialChangeData& overlay : overlays) overlay.RemoveMaterial(RemoveAllTime);
}

void MaterialAdder::Destroy() {
    isRelease = true;
    loadingRes.clear(); // or the next to wear the body would get them
}

void MaterialAdder::OnFrame() {
    for (auto& [id, overlays] : change)
        for (MaterialChangeData& overlay : overlays) overlay.Update();
}

void MaterialAdder::ClearPool() { Pars().Clear(); }
