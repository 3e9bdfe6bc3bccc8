#pragma once

#include "render/materials/RenderController.h"
#include "resources/bundles/Requests.h"

namespace engine {
class Material;
}
namespace Com::Res {
class SingleAssetsLoader;
}

namespace Engine::Render {

class MaterialInstance;

/// Loads a material and keeps it on all meshes of an object, through changes of body and attachments, until it goes
/// back to its pool.
class MaterialAddInstance final : public base::Tracked,
                                  public Common::IPoolObject,
                                  public Com::Res::IResourceRequestEvent,
                                  public IRenderChangeEvent {
public:
    MaterialAddInstance();
    ~MaterialAddInstance() override;
    base::Life Life() const override { return Tracked::Life(); }

    // In this order.
    void SetController(RenderController* controller) { m_Controller = controller; }
    void Init();
    void AddMaterial(int materialID, bool onlyMainRender);
    void RemoveMaterial();

    void Recycle() override { Clear(); }
    void Release() override { Clear(); }

private:
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int id, const base::Variant& par) override;
    void OnRenderChange(bool isAdd, RenderInstance* ins) override;
    void OnAddRender(RenderInstance& ins);
    bool CheckRenderValid(const RenderInstance& ins) const;
    void Clear();

    base::Ref<RenderController> m_Controller;
    std::vector<base::Ref<MaterialInstance>> m_AddMaterial;
    std::unique_ptr<Com::Res::SingleAssetsLoader> m_Loader;
    base::Ref<engine::Material> m_Material;
    bool m_OnlyMainBody = false;
    int m_UseID = 0;
};

} // namespace Engine::Render
