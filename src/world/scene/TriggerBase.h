#pragma once

#include "base/Delegate.h"
#include "base/Enums.h"
#include "engine/physics/Collider.h"
#include "world/scene/Visitors.h"

#define TRIGGER_CHECK_TYPES(X) X(RunInStart, 0) X(TriggerEnter, 1) X(ScriptTrigger, 2) X(RunInMapLoaded, 3)
BASE_ENUM(TriggerCheckType, int, TRIGGER_CHECK_TYPES)

/// The poses of the children of a node, in the world.
struct PointsAncher {
    static PointsAncher Of(const engine::Node& node);

    std::vector<base::Vec3> positions, angles;
};

/// Something that a designer has placed in a map to happen at one of four moments, a number of times.
class TriggerBase : public engine::Component {
public:
    using CheckType = TriggerCheckType;

    int SpawnCount = -1;    // how often it may fire; below 0 without end
    int nNowSpawn = 0;      // how often it has
    float IntervalTime = 0; // of the kinds that repeat; 0 for once each time
    CheckType checkType = CheckType::RunInStart;
    base::Ref<engine::BoxCollider> boxCollider;
    std::vector<std::string> EnableTag; // of the bodies that fire it, beside the main player's
    int TriggerId = 0;
    bool IsUse = true;

    bool IsEnableSpawn() const { return IsUse && (SpawnCount < 0 || nNowSpawn < SpawnCount); }
    void CheckBoxCollider();
    PointsAncher GetPointsAncher() const {
        return boxCollider ? PointsAncher::Of(*boxCollider->GetNode()) : PointsAncher();
    }
    static bool RanTrueFalse();

    // For the manager.
    void OnScriptTrigger();
    void OnMapLoaded() { Activate(); }
    void OnDestory();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("SpawnCount", SpawnCount);
        v("nNowSpawn", nNowSpawn);
        v("IntervalTime", IntervalTime);
        v("checkType", checkType);
        v("boxCollider", boxCollider);
        v("EnableTag", EnableTag);
        v("TriggerId", TriggerId);
        v("IsUse", IsUse);
    }

protected:
    /// Its moment has come, and it may fire.
    virtual void OnTrigger() = 0;
    virtual void OnTriggerMessageEnter(engine::Collider& /*collider*/) { Activate(); }
    /// Counts one firing. False when it may not fire any more, which also ends its repetitions.
    bool CountFiring();
    /// Calls that operation again and again, at the pace of the interval, unless it does so already.
    void Repeat(const char* operation, float firstDelay);
    /// In game time, unless the trigger is gone by then.
    void After(float seconds, base::Delegate<void()> call);

private:
    void Activate() {
        if (IsEnableSpawn()) OnTrigger();
    }
    void OnAdded() final;
    void OnFirstFrame() final;
    void OnTriggerEnter(engine::Collider& other) final;
    void OnTriggerExit(engine::Collider& other) final { visitors_.Exit(other); }
    void OnDisabled() final { visitors_.Clear(); }

    Visitors visitors_;
};
