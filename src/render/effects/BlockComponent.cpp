/*
 * Keeps an effect at a fixed place and swaps it when the component is enabled or disabled. Each
 * change goes through Show, which ends the effect held in shown_ before it creates the next.
 */
#include "render/effects/BlockComponent.h"

#include "common/framework/Man.h"
#include "engine/device/Application.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"

using ClientLogic::Debug;

void BlockComponent::OnEnabled() {
    Debug::LogFormat("OpenEffectId:{0},BlockPos:{1},BlockRot:{2}", OpenEffectId, BlockPos, BlockRot);
    Show(OpenEffectId);
}

void BlockComponent::OnFirstFrame() {
    // Still -1 if Show found no effect manager in OnEnabled.
    if (shown_ == -1) Show(OpenEffectId);
}

void BlockComponent::OnDisabled() {
    Debug::LogFormat("CloseEffectId:{0},BlockPos:{1},BlockRot:{2}", CloseEffectId, BlockPos, BlockRot);
    if (!engine::Application::Get().isPlaying) return;
    try {
        Show(CloseEffectId);
    } catch (const std::exception& error) {
        Debug::LogWarning(error.what());
    }
}

void BlockComponent::Show(int effectId) {
    EffectManager* effects = Man::Effect();
    if (!effects) return;
    // shown_ is reset before the creation, so if that throws, the id of the ended effect isn't
    // kept and ended again.
    EndEffect(std::exchange(shown_, -1), false);
    shown_ = effects->CreatEffect(effectId, BlockPos, BlockRot);
}
