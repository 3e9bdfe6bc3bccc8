/*
 * Stages the appearance of a role from the rule that bornType selects. Active turns the rule into
 * delayed steps through After, and the step set for TotalTime marks the action finished. End is
 * the cleanup shared by Active and DeActive.
 */
#include "world/motion/RoleActionBorn.h"

#include "engine/device/Application.h"
#include "media/sound/SoundPlay.h"
#include "resources/tables/ConfigFunction.h"
#include "world/behaviour/BornRuleConfig.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/motion/EffectPlayRole.h"
#include "world/roles/Role.h"

#include <limits>

std::string BornRuleConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/Role/Rule/BornRule.txt";
}

RoleActionBorn::RoleActionBorn()
    : effectPlay(std::make_unique<EffectPlayRoleEx>()), animationSoundPlay(std::make_unique<SoundPlayEx>()) {}
RoleActionBorn::~RoleActionBorn() = default;

void RoleActionBorn::Active() {
    constexpr float Endless = std::numeric_limits<float>::max();
    // Steps still pending from an earlier run must go before new ones are set. End also sets
    // isFinished, so it stands before the base activation.
    End();
    RoleAction::Active();
    const base::Shared<BornRule> rule = bornType > 0 ? BornRuleConfig::Instance().GetData(bornType) : nullptr;
    if (!rule) {
        isFinished = true;
        return;
    }
    if (rule->Effect > 0)
        After(rule->EffectStartTime, [=, this] {
            effectPlay->Init(_role, rule->Effect, Endless, true);
            effectPlay->Start();
        });
    if (rule->FxSound > 0)
        After(rule->FxSoundStartTime, [=, this] {
            animationSoundPlay->Init(rule->FxSound, Endless, true, _role->GetFeetTrans());
            animationSoundPlay->Start();
        });
    if (rule->BornStarttime > 0) {
        EnableBody(false);
        After(rule->BornStarttime, [this] { EnableBody(true); });
    }
    if (!rule->AnimName.empty() && rule->AnimName != ConfigFunction::UNEFFECTIVE_WORD)
        After(rule->AnimStartTime, [=, this] { _role->Animation().PlayAnimation(rule->AnimName, {}); });
    After(rule->TotalTime, [this] { isFinished = true; });
}

void RoleActionBorn::After(float delay, CallBack step) {
    // A delay of 0 or less runs the step inside this call, so its effect is there before Active
    // returns.
    if (delay <= 0) return step();
    _timers.GetTimer<Utils::DelayTimer>(delay, [step](Utils::Timer&) { step(); })->Active();
}

void RoleActionBorn::EnableBody(bool show) {
    // Rendering is switched only on a change, so End can ask for a visible body without a needless
    // call.
    if (std::exchange(bodyShow, show) != show) _role->Body().ActiveRender(show);
}

void RoleActionBorn::End() {
    // The timers go first, or a pending step could start the effect or sound again after it was
    // stopped.
    _timers.CleanAllTimer();
    isFinished = true;
    animationSoundPlay->Stop();
    effectPlay->Stop();
    EnableBody(true);
}

void RoleActionBorn::DeActive() {
    End();
    RoleAction::DeActive();
}
