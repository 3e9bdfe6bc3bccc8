#pragma once

#include "base/SharedValue.h"
#include "common/objects/LogicScriptBase.h"
#include "render/effects/GrassSwingTexture.h"

namespace Engine {

/// Tells the grass shaders of a scene how the grass around the player is bent.
class GrassController final : public Common::LogicScriptBase {
public:
    /// The quality setting's switch for new pushes.
    static inline base::SharedValue<bool> EnableGrassSwing{true};

    /// Nothing happens without a size.
    void InitGrass(int textureSize, float cellSize);
    bool CanAddForce() const { return m_Swing.GetTexture() && EnableGrassSwing.Get(); }
    /// Away from the centre.
    void AddForce(base::Vec3 center, float radius, float strength);
    void AddForce(base::Vec3 center, float radius, float strength, base::Vec3 direction);
    void SetCenterPos(base::Vec3 pos);
    engine::Texture* GetTexture() const { return m_Swing.GetTexture(); }

    void Init() override {}
    void Tick(float delta) override;
    void Release() override;

private:
    GrassSwingTexture m_Swing;
};

} // namespace Engine
