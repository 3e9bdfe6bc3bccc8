#pragma once

#include "world/magic/MagicObject.h"

#include <array>

/// Strikes the enemies of its owner in a rectangle on the ground; without an owner, nobody.
class MagicRectStrike : public MagicObject {
public:
    void SetHarmInfo(HarmInfo::Ptr info) override;

protected:
    TargetList EnemiesAhead(Vec3 start, Vec3 direction, float length, float width) const;
    void ShowWarning(int effectID, Vec3 pos);
    void OnEnded(bool fade) override;

    MagicEffect areaEffect, waringEffect;
};

struct MagicRectAreaData : MagicObjectData {
    int areaEffectID = 0, bornSound = 0, checkTimes = 0;
    float delayTime = 0;
    float length = 0, width = 0;
    int warningEffectID = 0; // shown with given corners

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("areaEffectID", areaEffectID);
        v("bornSound", bornSound);
        v("checkTimes", checkTimes);
        v("delayTime", delayTime);
        v("length", length);
        v("width", width);
        v("warningEffectID", warningEffectID);
    }
};

/// Strikes a number of times, spread over its life after a delay: straight ahead, or between corners that its creator
/// gives. It reports nobody.
class MagicRectArea final : public WithRow<MagicRectAreaData, MagicRectStrike> {
public:
    using Corners = std::array<base::Vec2, 4>; // x and z, in order round the edge

    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) override;
    /// Also moves it to their centre, at height 0.
    void SetRectPosition(float x1, float z1, float x2, float z2, float x3, float z3, float x4, float z4);
    void SetCheckTimes(int times) { _times = times; }
    /// The edge belongs to it.
    static bool IsContain(const Corners& corners, base::Vec2 point);

private:
    void OnBorn() override;
    void OnUpdate() override;
    TargetList GetTargets() const;

    std::optional<Corners> mPoints;
    int _times = 1, checkCount = 0;
    float frequency = 0;
};

struct MagicHandData : MagicObjectData {
    float rectDis = 0; // from the hand to the near edge
    float width = 0, length = 0;
    float harmTime = 0;
    int handEffectID = 0, bornSound = 0, warningEffectID = 0;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("rectDis", rectDis);
        v("width", width);
        v("length", length);
        v("harmTime", harmTime);
        v("handEffectID", handEffectID);
        v("bornSound", bornSound);
        v("warningEffectID", warningEffectID);
    }
};

/// A hand that comes down once, after a warning. On a map of the server it comes from any side, and the middle of its
/// rectangle is where it was made.
class MagicHand final : public WithRow<MagicHandData, MagicRectStrike> {
    void OnBorn() override;
    void OnUpdate() override;
    Vec3 Direction() const;

    float mTimeCount = 0;
    bool mIsHurt = false;
};
