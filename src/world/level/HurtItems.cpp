/*
 * Carries out the harm items of a level script. One runner starts a warning line at once and its
 * harm effect by timer. The other turns a marked object's collider into a hurting trigger volume
 * when it is made, and from then on only switches it.
 */
#include "world/level/HurtItems.h"

#include "engine/core/Node.h"
#include "logic/support/Debug.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/magic/areas/TempTriggers.h"

CheckpointHurtConfigItemFunc::CheckpointHurtConfigItemFunc(const CheckpointHurtConfigItem& data)
    : warningTime(data.warningTime), activeFunc(std::make_unique<CheckpointActiveLineConfigItemFunc>(data.actives)),
      effectHurt(data.effectHurt ? std::make_unique<EffectHurtTimepointConfigItemFunc>(*data.effectHurt) : nullptr) {}

void CheckpointHurtConfigItemFunc::Active() {
    CleanupFunc::Active(activeFunc);
    // With a warningTime of 2 the effect follows the line after 2 seconds.
    After(warningTime, [this] { CleanupFunc::Active(effectHurt); });
}

void CheckpointHurtConfigItemFunc::Cleanup() {
    // Stopped first, so that an effect still waiting can't start after the cleanup.
    StopTimers();
    CleanupFunc::Cleanup(activeFunc);
    CleanupFunc::Cleanup(effectHurt);
}

MarkSceneObjectIntervalHurtConfigItemFunc::MarkSceneObjectIntervalHurtConfigItemFunc(
    const MarkSceneObjectIntervalHurtConfigItem& data) {
    const MarkSceneObject* obj = CheckpointBase::FindSceneObj(data.objID);
    auto* collider = obj ? obj->GetNode()->Get<engine::Collider>() : nullptr;
    if (!collider) {
        ClientLogic::Debug::LogWarning("没有找到伤害的碰撞体");
        return;
    }
    EffectPairConfigItemFunc::TriggerCollide(*collider);
    hurtObj = collider->GetNode()->GetOrAdd<TempIntervalHurt>();
    hurtObj->interval = data.interval;
    hurtObj->harmInfo = data.hurtPoint->CreateHarmInfo();
    hurtObj->group = data.hurtGroup;
}

void MarkSceneObjectIntervalHurtConfigItemFunc::Switch(bool on) {
    // Empty when the constructor found no object or collider.
    if (!hurtObj) return;
    hurtObj->isEnable = on;
    hurtObj->GetNode()->SetActive(on);
}
