#pragma once

#include "world/roles/HarmInfo.h"

/// How a blow moves whom it hits, and how it feels.
struct HitSettings {
    HitType hitType{};
    float hitDistance = 0, vDis = 0;
    float hitTimeScale = 0, timeLength = 0; // of the hit stop
    int hitShakeID = 0;

    /// Of a blow of that role.
    void Set(HarmInfo& info, const Role& striker) const;

    template<class V>
    void Fields(V& v) {
        v("hitType", hitType);
        v("hitDistance", hitDistance);
        v("vDis", vDis);
        v("hitTimeScale", hitTimeScale);
        v("timeLength", timeLength);
        v("hitShakeID", hitShakeID);
    }
};

/// A fixed harm to the enemies ahead.
struct SectorHit : HitSettings {
    float harm = 0;
    float attackRange = 0, attackAngle = 0;

    template<class V>
    void Fields(V& v) {
        v("harm", harm);
        HitSettings::Fields(v);
        v("attackRange", attackRange);
        v("attackAngle", attackAngle);
    }
};
