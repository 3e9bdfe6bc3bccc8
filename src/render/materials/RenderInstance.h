#pragma once

#include "base/Delegate.h"
#include "common/pools/IPoolObject.h"
#include "engine/render/Renderer.h"

namespace Engine::Render {

class MaterialInstance;
class RenderFadeInstance;

/// One renderer of a controlled object, with the materials that it came with and those that were added. When it goes
/// back to its pool, the renderer is enabled and has its own layer and materials again.
class RenderInstance final : public base::Tracked, public Common::IPoolObject {
public:
    using Materials = std::vector<std::unique_ptr<MaterialInstance>>;

    RenderInstance();
    ~RenderInstance() override;

    base::Delegate<void(MaterialInstance&)> OnAddMaterial, OnRemoveMaterial;

    void SetRenderOld(engine::Renderer& render);
    /// Null once it was destroyed.
    engine::Renderer* RendererCom() const { return m_Render.Get(); }
    /// No particles, trail or line.
    bool IsMeshRender() const { return m_IsMeshRender; }
    /// Of the body itself, not of an attachment.
    bool IsMainRender() const { return m_IsMainRender; }
    void SetMainRender(bool main) { m_IsMainRender = main; }
    bool IsTag(std::string_view tag) const;
    void SetRenderSortingOrder(int sortingOrder);

    /// Without the empty slots.
    const Materials& MaterialList() const { return m_Material; }
    MaterialInstance* AddMaterial(engine::Material* m);
    void RemoveMaterial(const MaterialInstance* m);
    /// Replaces the materials that it came with by copies, which can be changed without changing other bodies.
    void MakeMaterialsOwn();

    std::unique_ptr<RenderFadeInstance> CreatFadeInstance();
    static void RecycleFadeInstance(std::unique_ptr<RenderFadeInstance>& fade);

    void Spwan() override { m_IsMainRender = true; }
    void Recycle() override { Clear(); }
    void Release() override { Clear(); }

private:
    MaterialInstance& Append(engine::Material* material, bool isOrign);
    bool HasExtraMaterial() const;
    void FillSlots(bool withExtras);
    void Clear();

    base::Ref<engine::Renderer> m_Render;
    Materials m_Material;
    int m_OrignLayer = 0;
    bool m_IsMeshRender = false, m_IsMainRender = true;
};

} // namespace Engine::Render
