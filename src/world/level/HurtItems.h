#pragma once

#include "world/level/ActiveLine.h"
#include "world/roles/HarmInfo.h"

class TempIntervalHurt;

/// An effect that stands for harm. It only shows: the harm is dealt by a volume of the map.
struct EffectHurtIntervalConfigItem {
    EffectPairConfigItem effect;
    float interval = 0;
    base::Shared<HurtInfoConfigItem> hurtPoint;
    GroupType hurtGroup = GroupType::None;

    template<class V>
    void Fields(V& v) {
        v("effect", effect);
        v("interval", interval);
        v("hurtPoint", hurtPoint);
        v("hurtGroup", hurtGroup);
    }
};
struct EffectHurtTimepointConfigItem : EffectHurtIntervalConfigItem {};

class EffectHurtIntervalConfigItemFunc final : public EffectPairConfigItemFunc {
public:
    explicit EffectHurtIntervalConfigItemFunc(const EffectHurtIntervalConfigItem& data)
        : EffectPairConfigItemFunc(data.effect) {}
};
using EffectHurtTimepointConfigItemFunc = EffectHurtIntervalConfigItemFunc;

/// A line that warns, and then such an effect.
struct CheckpointHurtConfigItem {
    CheckpointActiveLineConfigItem actives;
    float warningTime = 0;
    base::Shared<EffectHurtTimepointConfigItem> effectHurt;

    template<class V>
    void Fields(V& v) {
        v("actives", actives);
        v("warningTime", warningTime);
        v("effectHurt", effectHurt);
    }
};

/// Spent after `Cleanup`.
class CheckpointHurtConfigItemFunc final : public LevelRunner {
public:
    explicit CheckpointHurtConfigItemFunc(const CheckpointHurtConfigItem& data);

    void Active() override;
    void Cleanup() override;

private:
    float warningTime;
    std::unique_ptr<LevelRunner> activeFunc, effectHurt;
};

/// A marked object that hurts the roles of a group again and again while they stand in it.
struct MarkSceneObjectIntervalHurtConfigItem {
    int objID = 0;
    float interval = 0;
    base::Shared<HurtInfoConfigItem> hurtPoint;
    GroupType hurtGroup = GroupType::None;

    template<class V>
    void Fields(V& v) {
        v("objID", objID);
        v("interval", interval);
        v("hurtPoint", hurtPoint);
        v("hurtGroup", hurtGroup);
    }
};

/// Shows the object with its harm, and hides it; as often as wanted.
class MarkSceneObjectIntervalHurtConfigItemFunc final : public LevelRunner {
public:
    /// Does nothing, with a warning, when the object or its collider is missing.
    explicit MarkSceneObjectIntervalHurtConfigItemFunc(const MarkSceneObjectIntervalHurtConfigItem& data);

    void Active() override { Switch(true); }
    void Cleanup() override { Switch(false); }

private:
    void Switch(bool on);

    base::Ref<TempIntervalHurt> hurtObj;
};
