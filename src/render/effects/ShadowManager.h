#pragma once

#include "common/nodes/TransformObject.h"
#include "common/objects/SingletonKemo.h"
#include "resources/bundles/Requests.h"

namespace engine {
class Camera;
class Projector;
class RenderTexture;
class Shader;
} // namespace engine
namespace Com::Res {
class SingleAssetsLoader;
}

namespace Engine::Render {

class IRealShadowCaster {
public:
    virtual ~IRealShadowCaster() = default;
    virtual base::Life Life() const = 0;
    /// Of its renderers.
    virtual int GetCasterRenderLayer() const = 0;
};

/// Names the parts of the shadow projector's template.
class ShadowObj final : public engine::Component {
public:
    base::Ref<engine::Shader> shadowReplaceShader;
    base::Ref<engine::Projector> projector;
    base::Ref<engine::Camera> lightCamera;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("shadowReplaceShader", shadowReplaceShader);
        v("projector", projector);
        v("lightCamera", lightCamera);
    }
};

/// The real shadows of a scene: one camera sees the casters from the light, and one projector throws its picture on the
/// ground. Their node is there while there are casters; the settings outlast it.
class ShadowManager final : public Common::SingletonKemo<ShadowManager>, public Com::Res::IResourceRequestEvent {
public:
    static constexpr int PROJECTOR_RES_ID = 1371080309;

    ShadowManager();
    ~ShadowManager() override;
    base::Life Life() const override { return Tracked::Life(); }

    void AddCaster(IRealShadowCaster* caster);
    void RemoveCaster(const IRealShadowCaster* caster);
    /// Shadows fall around it.
    void SetFollowTrans(base::Ref<Common::ITransformObject> trans);

    void SetCastRange(float range);
    void SetCastAngle(float x, float y);
    void SetCastDirection(base::Vec3 direction);
    /// The size of the picture, as a share of the screen's at a range of 4.
    void SetShadowQuality(float quality);
    void SetShadowStrength(float strength);
    void SetDefaultCastRange() { SetCastRange(DEFAULT_RANGE); }
    void SetDefaultCastAngle() { SetCastAngle(DEFAULT_CAST_ANGLE.x, DEFAULT_CAST_ANGLE.y); }
    void SetDefaultShadowQuality() { SetShadowQuality(DEFAULT_QUALITY); }
    void SetDefaultStrength() { SetShadowStrength(DEFAULT_STRENGTH); }
    /// Of the light's camera, while the world is hidden.
    void SetFarTemp(float far);
    void RecoverFar() { SetFarTemp(Far); }

private:
    static constexpr float DEFAULT_QUALITY = 0.35f, DEFAULT_STRENGTH = 0.5f, DEFAULT_RANGE = 5;
    static constexpr base::Vec3 DEFAULT_CAST_ANGLE{50, 0, 0}, m_CastPossOffset{0, 0, -20};
    static constexpr float Far = 10 - m_CastPossOffset.z;

    void OnFrame() override { UpdateCamreTrans(); }
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;
    void SetCamera(engine::Node& node);
    void DestroyCamera();
    void CalculateCameraLayer();
    void UpdateCamreTrans();
    void UpdateCameraProperty();
    void UpdateRenderTexture();

    base::Ref<engine::Node> m_FatherGO;
    base::Ref<engine::Camera> m_LightCamera;
    base::Ref<engine::Projector> m_LightProjector;
    base::Ref<engine::RenderTexture> m_RenderTexture;
    float m_Resolution = DEFAULT_QUALITY, m_CastRange = DEFAULT_RANGE, m_Strength = DEFAULT_STRENGTH;
    base::Vec3 m_CanstAngle = DEFAULT_CAST_ANGLE;
    std::vector<base::Ref<IRealShadowCaster>> m_CasterList;
    std::unique_ptr<Com::Res::SingleAssetsLoader> m_Loader;
    base::Ref<Common::ITransformObject> m_FollowTarget;
};

} // namespace Engine::Render

/// Gives a node of a staged scene a real shadow.
class ShadowCaster final : public engine::Component,
                           public Engine::Render::IRealShadowCaster,
                           public Common::ITransformObject {
public:
    base::Vec3 shadowAngle{16, -165, 0};

    base::Life Life() const override { return Tracked::Life(); }
    int GetCasterRenderLayer() const override;
    engine::Node* GetTrans() const override { return GetNode(); }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("shadowAngle", shadowAngle);
    }

private:
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;

    base::Ref<Engine::Render::ShadowManager> shadows_;
};
