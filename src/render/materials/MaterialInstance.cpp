/*
 * Records a material's fade values, drives them from a product of fade factors, and puts them back
 * on recycling. RenderFadeInstance sits on top: it holds one factor in each fading material of a
 * renderer, made by CreatFadeInstance and pushed by SetFadeValue. A changed factor calls back into
 * its material, which recomputes and writes the result. Values are recorded before a fade first
 * writes, because recovery depends on them.
 */
#include "render/materials/MaterialInstance.h"

#include "render/effects/ShaderData.h"
#include "render/materials/RenderObjectPool.h"

namespace Engine::Render {

void MaterialInstance::InitOrignData() {
    // The flag is set only once a material exists, so a call made too early can be repeated; a
    // material without a shader is not looked at again.
    if (!m_Material || std::exchange(orign_.m_OrignDataInited, true) || !m_Material->shader) return;
    const auto* shader = ShaderData::Instance().GetData(base::StringHash(m_Material->shader->Name()));
    if (!shader) return;
    const auto has = [this](int id) { return id != 0 && m_Material->Has(id); };
    if (has(shader->MainColorID)) orign_.mainColor = {shader->MainColorID, m_Material->GetColor(shader->MainColorID)};
    if (has(shader->FadeColorID)) {
        orign_.m_FadeStartValue = m_Material->GetColor(shader->FadeColorID).a;
        orign_.fadeAlpha = {shader->FadeColorID, orign_.m_FadeStartValue};
    }
    if (has(shader->FadePropertyID)) {
        orign_.m_FadeStartValue = m_Material->GetFloat(shader->FadePropertyID);
        orign_.m_FadeOutValue = shader->FadeOutValue;
        orign_.fadeProperty = {shader->FadePropertyID, orign_.m_FadeStartValue};
    }
    // Runs after the reads: the values come from the material as found, and later fades then write
    // to the renderer's own materials instead of the shared ones.
    if (SupportFade() && m_IsOrignMaterial && m_Controller) m_Controller->MakeMaterialsOwn();
}

base::Ref<MaterialFadeInstance> MaterialInstance::CreatFadeInstance() {
    InitOrignData();
    auto fade = RenderObjectPool::Instance().CreatFadeInstance();
    fade->SetValueChangeHandle({this, &MaterialInstance::OnFadeChange});
    fade->SetMaterial(this);
    // The size before insertion, so the first fade gets 0 and the second 1.
    fade->SetIndex(static_cast<int>(m_FadeList.size()));
    return m_FadeList.emplace_back(std::move(fade)).get();
}

void MaterialInstance::RecycleFadeInstance(base::Ref<MaterialFadeInstance>& ins) {
    const auto found = std::ranges::find(m_FadeList, ins.Get(), &std::unique_ptr<MaterialFadeInstance>::get);
    if (found == m_FadeList.end()) return;
    RenderObjectPool::Instance().RecycleFadeInstance(*found);
    m_FadeList.erase(found);
    CalculateFadeValue();
}

void MaterialInstance::CalculateFadeValue() {
    if (!m_Material) return;
    float t = 1;
    for (const auto& fade : m_FadeList) t *= fade->CurrentValue();
    // A start value of 0.8, an out value of 0 and two fades at 0.5 give t = 0.25 and a value of
    // 0.6.
    const float value = base::Lerp(orign_.m_FadeStartValue, orign_.m_FadeOutValue, t);
    if (orign_.fadeAlpha) SetFadeAlpha(value);
    if (orign_.fadeProperty) m_Material->SetFloat(orign_.fadeProperty->id, value);
}

void MaterialInstance::SetFadeAlpha(float alpha) {
    base::Color color = m_Material->GetColor(orign_.fadeAlpha->id);
    color.a = alpha;
    m_Material->SetColor(orign_.fadeAlpha->id, color);
}

void MaterialInstance::RecoverProperty() {
    if (!m_Material) return;
    if (orign_.mainColor) m_Material->SetColor(orign_.mainColor->id, orign_.mainColor->value);
    if (orign_.fadeAlpha) SetFadeAlpha(orign_.fadeAlpha->value);
    if (orign_.fadeProperty) m_Material->SetFloat(orign_.fadeProperty->id, orign_.fadeProperty->value);
}

void MaterialInstance::Clear() {
    // Needs both orign_ and m_Material, so it comes before they are reset.
    RecoverProperty();
    for (auto& fade : m_FadeList) RenderObjectPool::Instance().RecycleFadeInstance(fade);
    m_FadeList.clear();
    orign_ = {};
    m_Material = nullptr;
    m_Controller = nullptr;
    m_IsOrignMaterial = false;
}

void RenderFadeInstance::SetRenderInstance(RenderInstance& renderIns) {
    m_RenderIns = &renderIns;
    renderIns.OnAddMaterial = {this, &RenderFadeInstance::OnAddMaterial};
    renderIns.OnRemoveMaterial = {this, &RenderFadeInstance::OnRemoveMaterial};
    // This may swap the renderer's materials through MakeMaterialsOwn, which leaves the list of
    // instances itself unchanged, so the loop stays valid.
    for (const auto& material : renderIns.MaterialList()) OnAddMaterial(*material);
}

void RenderFadeInstance::SetFadeValue(float value) {
    m_CurrentValue = base::Clamp01(value);
    for (const auto& fade : m_FadeIns)
        if (fade) fade->SetValue(m_CurrentValue);
}

void RenderFadeInstance::OnAddMaterial(MaterialInstance& material) {
    material.InitOrignData();
    // A new fade stands at 1, so SetValue touches the material only when the current value is
    // lower.
    if (material.SupportFade()) m_FadeIns.emplace_back(material.CreatFadeInstance())->SetValue(m_CurrentValue);
}

void RenderFadeInstance::OnRemoveMaterial(MaterialInstance& material) {
    // Called before the material is recycled, while the fade still points to it; the material
    // itself gives the fade back to the pool.
    std::erase_if(m_FadeIns, [&](const auto& fade) { return !fade || fade->Controller() == &material; });
}

void RenderFadeInstance::Clear() {
    if (m_RenderIns) {
        m_RenderIns->OnAddMaterial.Reset();
        m_RenderIns->OnRemoveMaterial.Reset();
    }
    for (auto& fade : m_FadeIns)
        if (fade) fade->Controller()->RecycleFadeInstance(fade);
    m_FadeIns.clear();
    m_RenderIns = nullptr;
}

} // namespace Engine::Render
