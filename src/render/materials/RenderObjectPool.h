/*
 * Lends wrapper objects from one pool per type, so that fades, materials and renderers can be
 * reused. A borrower takes ownership through a Creat method and hands the same pointer to the
 * Recycle method of that type, which moves it back into its pool. HeartBeat and ClearPool do the
 * upkeep of the pools through EachPool.
 */
#pragma once

#include "common/objects/Singleton.h"
#include "common/pools/GeneralPool.h"
#include "render/materials/MaterialAddInstance.h"
#include "render/materials/MaterialInstance.h"
#include "render/materials/RenderInstance.h"

namespace Engine::Render {

/// Lends what wraps renderers and materials. Giving one back clears the pointer.
class RenderObjectPool : public Common::Singleton<RenderObjectPool, base::ResetStage::Presentation> {
    // A unique_ptr with the default deleter: an object that its borrower drops instead of
    // recycling is destroyed and doesn't return to its pool.
    template<class T>
    using Lent = std::unique_ptr<T>;

public:
    Lent<MaterialFadeInstance> CreatFadeInstance() { return m_FadePool.Create(); }
    void RecycleFadeInstance(Lent<MaterialFadeInstance>& ins) { m_FadePool.Release(std::move(ins)); }
    Lent<MaterialInstance> CreatMaterialInstance() { return m_MaterialPool.Create(); }
    void RecycleMaterialInstance(Lent<MaterialInstance>& ins) { m_MaterialPool.Release(std::move(ins)); }
    Lent<RenderInstance> CreatRenderInstance() { return m_RenderPool.Create(); }
    void RecycleRenderInstance(Lent<RenderInstance>& ins) { m_RenderPool.Release(std::move(ins)); }
    Lent<RenderFadeInstance> CreatRenderFadeInstance() { return m_RenderFadePool.Create(); }
    void RecycleRenderFadeInstance(Lent<RenderFadeInstance>& ins) { m_RenderFadePool.Release(std::move(ins)); }
    Lent<MaterialAddInstance> CreatMaterialAddInstance() { return m_MaterialAddPool.Create(); }
    void RecycleMaterialAddInstance(Lent<MaterialAddInstance>& ins) { m_MaterialAddPool.Release(std::move(ins)); }

    /// Drops those that nobody has used for long.
    void HeartBeat(std::uint32_t tick) {
        EachPool([=](auto& pool) { pool.HeartBeat(tick); });
    }
    // What is on loan belongs to its borrower, so this doesn't destroy it.
    void ClearPool() {
        EachPool([](auto& pool) { pool.Clear(); });
    }

private:
    // The pools share no type, hence the generic call. A pool that isn't listed here gets neither
    // heartbeat nor clearing.
    template<class F>
    void EachPool(F&& call) {
        call(m_FadePool);
        call(m_MaterialPool);
        call(m_RenderPool);
        call(m_RenderFadePool);
        call(m_MaterialAddPool);
    }

    Common::GeneralPool<MaterialFadeInstance> m_FadePool{50};
    Common::GeneralPool<MaterialInstance> m_MaterialPool{80};
    Common::GeneralPool<RenderInstance> m_RenderPool{60};
    Common::GeneralPool<RenderFadeInstance> m_RenderFadePool{30};
    Common::GeneralPool<MaterialAddInstance> m_MaterialAddPool{20};
};

} // namespace Engine::Render
