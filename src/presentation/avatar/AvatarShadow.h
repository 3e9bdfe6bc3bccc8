#pragma once

#include "presentation/avatar/AvatarLogicComponent.h"
#include "presentation/objects/ComScale.h"
#include "render/effects/ShadowManager.h"
#include "resources/bundles/Requests.h"

namespace Engine {

enum class SHADOW_TYPE { NONE = 0, CYCLE = 1, REAL = 2 };

/// The main player's shadow, by the render quality: a real one, a circle under the feet, or none.
class AvatarShadow final : public AvatarLogicComponent,
                           public IScaleChangeEvent,
                           public Com::Res::IResourceRequestEvent,
                           public Render::IRealShadowCaster {
public:
    static constexpr int CYCLE_SHADOW_RES = static_cast<int>(0xFD280106);

    AvatarShadow();
    ~AvatarShadow() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// For others than the main player nothing changes.
    void OpenShadow(bool is_main_player);
    void CloseShadow() { DestroyShadow(); }
    /// In place of the present one.
    void CreatShadow(SHADOW_TYPE type);
    void DestroyShadow();
    SHADOW_TYPE GetCurrentShadowType() const { return m_CurrentShadowType; }
    bool IsMainPlayer() const { return m_is_main_player; }
    int GetCasterRenderLayer() const override;

    void OnCatachBody(PrefabInstance& /*body*/) override { ApplyCycleShadow(); }
    void Clear() override;

private:
    void OnLifeStart() override;
    void OnRenderEnable(bool enable) override;
    void OnScaleChange() override { ResetCycleShadowValue(); }
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;
    void ApplyCycleShadow();
    void ResetCycleShadowValue();
    void StopLoad();

    std::unique_ptr<PrefabInstance> m_CycleShadow;
    SHADOW_TYPE m_CurrentShadowType = SHADOW_TYPE::NONE;
    int m_LoaderID = 0;
    bool m_is_main_player = false;
};

} // namespace Engine
