#pragma once

#include "base/Delegate.h"
#include "common/pools/IPoolObject.h"
#include "engine/render/Material.h"

namespace Engine::Render {

class MaterialInstance;
class RenderInstance;

/// A value from 0 to 1 that one party sets on a material; 1 at first.
template<class Self>
class MaterialValue : public base::Tracked, public Common::IPoolObject {
public:
    MaterialInstance* Controller() const { return m_Material; }
    void SetMaterial(MaterialInstance* owner) { m_Material = owner; }
    /// Its place among those of its owner when it was made.
    int Index() const { return m_Index; }
    void SetIndex(int index) { m_Index = index; }
    void SetValueChangeHandle(base::Delegate<void(Self&)> handle) { m_ValueChangeHandle = std::move(handle); }

    float CurrentValue() const { return m_CurrentValue; }
    void SetValue(float value) {
        value = base::Clamp01(value);
        if (std::exchange(m_CurrentValue, value) != value) m_ValueChangeHandle(static_cast<Self&>(*this));
    }

    void Spwan() override {
        m_Index = 0;
        m_CurrentValue = 1;
    }
    void Recycle() override {
        m_ValueChangeHandle.Reset();
        m_Material = nullptr;
    }
    void Release() override { Recycle(); }

private:
    float m_CurrentValue = 1;
    base::Delegate<void(Self&)> m_ValueChangeHandle;
    MaterialInstance* m_Material = nullptr;
    int m_Index = 0;
};

class MaterialFadeInstance final : public MaterialValue<MaterialFadeInstance> {};
class MaterialColorShinyInstance final : public MaterialValue<MaterialColorShinyInstance> {};

/// One material of a renderer. Where the shader table knows its shader it fades, by the product of its fade instances:
/// from its own look at 0 to the faded one at 1. It gets its values back when the instance returns to the pool.
class MaterialInstance final : public base::Tracked, public Common::IPoolObject {
public:
    RenderInstance* Controller() const { return m_Controller; }
    void SetController(RenderInstance* controller) { m_Controller = controller; }
    engine::Material* MaterialObject() const { return m_Material.Get(); }
    void SetMaterial(engine::Material* material) { m_Material = material; }
    /// The renderer came with it.
    bool IsOrignMaterial() const { return m_IsOrignMaterial; }
    void SetOrign(bool orign) { m_IsOrignMaterial = orign; }

    /// Reads the values that fades change, once.
    void InitOrignData();
    /// False before InitOrignData.
    bool SupportFade() const { return orign_.fadeAlpha || orign_.fadeProperty; }
    void SetFadeMinValue(float value) { orign_.m_FadeOutValue = value; }
    base::Ref<MaterialFadeInstance> CreatFadeInstance();
    /// One of another material is left alone.
    void RecycleFadeInstance(base::Ref<MaterialFadeInstance>& ins);

    void Recycle() override { Clear(); }
    void Release() override { Clear(); }

private:
    void OnFadeChange(MaterialFadeInstance& /*ins*/) { CalculateFadeValue(); }
    void CalculateFadeValue();
    void SetFadeAlpha(float alpha);
    void RecoverProperty();
    void Clear();

    /// A value of the material as it was found.
    template<class T>
    struct Found {
        int id;
        T value;
    };
    struct OrignData {
        bool m_OrignDataInited = false;
        std::optional<Found<base::Color>> mainColor;
        std::optional<Found<float>> fadeAlpha, fadeProperty;
        float m_FadeStartValue = 0, m_FadeOutValue = 0;
    } orign_;
    base::Ref<engine::Material> m_Material;
    RenderInstance* m_Controller = nullptr;
    bool m_IsOrignMaterial = false;
    std::vector<std::unique_ptr<MaterialFadeInstance>> m_FadeList;
};

/// Fades all materials of a renderer that can, those that are added later too.
class RenderFadeInstance final : public base::Tracked, public Common::IPoolObject {
public:
    RenderInstance* Controller() const { return m_RenderIns.Get(); }
    void SetRenderInstance(RenderInstance& renderIns);
    void SetFadeValue(float value);

    void Spwan() override { m_CurrentValue = 1; }
    void Recycle() override { Clear(); }
    void Release() override { Clear(); }

private:
    void OnAddMaterial(MaterialInstance& material);
    void OnRemoveMaterial(MaterialInstance& material);
    void Clear();

    base::Ref<RenderInstance> m_RenderIns;
    std::vector<base::Ref<MaterialFadeInstance>> m_FadeIns;
    float m_CurrentValue = 1;
};

} // namespace Engine::Render
