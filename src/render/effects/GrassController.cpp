/*
 * Feeds pushes and a centre position to m_Swing and hands its texture and border to the shaders as
 * globals. InitGrass has to come first: without a texture, SetCenterPos and Tick do nothing.
 * Release empties the globals and clears m_Swing.
 */
#include "render/effects/GrassController.h"

#include "engine/render/Material.h"

namespace Engine {

namespace {

const engine::NameId TextureProperty = "_InteractionTex", BorderProperty = "_InteractionArea";

} // namespace

void GrassController::InitGrass(int textureSize, float cellSize) {
    // Written as a negation so that NaN is turned away along with 0 and negative sizes.
    if (textureSize <= 0 || !(cellSize > 0)) return;
    m_Swing.Init(textureSize, cellSize);
    engine::Shader::Globals().SetTexture(TextureProperty, GetTexture());
}

void GrassController::AddForce(base::Vec3 center, float radius, float strength) {
    if (CanAddForce()) m_Swing.AddForce({center, radius, strength});
}

void GrassController::AddForce(base::Vec3 center, float radius, float strength, base::Vec3 direction) {
    if (CanAddForce()) m_Swing.AddForce({center, radius, strength, direction});
}

void GrassController::SetCenterPos(base::Vec3 pos) {
    if (GetTexture()) m_Swing.SetCenterPos(pos);
}

void GrassController::Tick(float /*delta*/) {
    if (!GetTexture()) return;
    engine::Shader::Globals().SetVector(BorderProperty, m_Swing.GetBorder());
    m_Swing.Tick();
}

void GrassController::Release() {
    // Globals keep their values until they are set again, so both are emptied before m_Swing is
    // cleared.
    engine::Shader::Globals().SetTexture(TextureProperty, nullptr);
    engine::Shader::Globals().SetVector(BorderProperty, {});
    m_Swing.Clear();
}

} // namespace Engine
