/*
 * Writes the product of two factors to the engine's level-of-detail bias whenever either changes;
 * the medium and low presets overwrite only the bias, so SetCurrentLodBias can bring the product
 * back.
 */
#include "presentation/scene/LodManager.h"

#include "engine/render/Lighting.h"

namespace Engine {

namespace {
void SetBias(float bias) { engine::Quality::Get().lodBias = bias; }
} // namespace

void LodManager::SettingLod(float value) {
    setting = value;
    SetCurrentLodBias();
}

void LodManager::SetGlobalLod(float value) {
    global = value;
    SetCurrentLodBias();
}

void LodManager::SetCurrentLodBias() const { SetBias(global * setting); }
void LodManager::SetMediumLodBias() const { SetBias(0.5f); }
void LodManager::SetLowLodBias() const { SetBias(0.1f); }

} // namespace Engine
