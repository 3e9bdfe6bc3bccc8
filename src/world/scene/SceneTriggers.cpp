/*
 * Answers triggers with text events, music or sounds. The TriggerBase kinds act in OnTrigger, at
 * once, after a delay or repeatedly; a SceneTrigger filters bodies by tag first and then calls
 * OnEnter or OnExit.
 */
#include "world/scene/SceneTriggers.h"

#include "common/framework/Man.h"
#include "guide/WizardManager.h"
#include "media/sound/MusicController.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/scene/EventArguments.h"

void ScriptTrigger::OnTrigger() { IntervalTime == 0 ? DoScript() : Repeat("DoScript", IntervalTime); }

void ScriptTrigger::OnTriggerMessageEnter(engine::Collider& collider) {
    TriggerBase::OnTriggerMessageEnter(collider);
    WizardManager::Report(WizardConditionType::OnRolePosScope, TriggerId);
}

void ScriptTrigger::DoScript() {
    // Asked at every repetition, not once for the trigger; a refusal sends nothing.
    if (!CountFiring()) return;
    delayTime == 0 ? SendTextEvents(SendMessage) : After(delayTime, [this] { SendTextEvents(SendMessage); });
}

void SoundTrigger::OnTrigger() {
    CountFiring();
    After(DelayTime, {this, &SoundTrigger::Play});
}

void SoundTrigger::Play() {
    if (soundType == SOUND_TYPE::MUSIC) return MusicController::Instance().PlayBG(SoundId, true);
    base::Deref(Man::Media()).PlaySimpleSound(soundType, CamerasManager::Camera().GetRigPosition(), SoundId, Volume);
}

bool SceneTrigger::Notices(const engine::Collider& collider) const {
    const std::string& tag = collider.GetNode()->Tag();
    // Matches parts of a tag: an entry Player notices a body tagged MainPlayer. An empty checkTag
    // notices nobody.
    return std::ranges::any_of(checkTag, [&](const std::string& part) { return tag.find(part) != std::string::npos; });
}

void SceneSimpleOnceTrigger::OnEnter(engine::Collider& /*collider*/) {
    // Set before the events go out, so an entry that they cause doesn't send them again.
    if (std::exchange(isTrigged, true)) return;
    SendTextEvents(TriggerMessage);
    OnTrigged(*GetNode());
}
