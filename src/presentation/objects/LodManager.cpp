/*
 * Writes the product of both factors to the engine whenever one of them is set, which also
 * replaces a preset.
 */
#include "presentation/objects/LodManager.h"

#include "engine/render/Lighting.h"

namespace Engine {

void LodManager::SettingLod(float value) {
    m_SettingLod = value;
    SetCurrentLodBias();
}

void LodManager::SetGlobalLod(float value) {
    m_GlobalLod = value;
    SetCurrentLodBias();
}

void LodManager::SetBias(float bias) { engine::Quality::Get().lodBias = bias; }

} // namespace Engine
