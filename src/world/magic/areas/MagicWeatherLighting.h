#pragma once

#include "common/time/Timer.h"
#include "resources/tables/Float3.h"
#include "world/magic/MagicObject.h"

/// The lists, and that of the shakes, describe the places side by side.
struct MagicWeatherLightingData : MagicObjectData {
    std::vector<int> lightEffectID;
    std::vector<Float3> pos, angle;
    float lightingLoopTime = 0, delayTime = 0;
    bool isLoop = false;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("lightEffectID", lightEffectID, base::StoredArray());
        v("pos", pos, base::StoredArray());
        v("angle", angle, base::StoredArray());
        v("lightingLoopTime", lightingLoopTime);
        v("delayTime", delayTime);
        v("isLoop", isLoop);
    }
};

/// A storm: lightning at any of its places, once or again and again. It harms nobody.
class MagicWeatherLighting final : public WithRow<MagicWeatherLightingData, MagicObject> {
    void OnBorn() override;
    void OnEnded(bool fade) override;
    void DoFirstLighting();
    void DoLighting();
    void OnDelayEnd(Utils::Timer&) { DoFirstLighting(); }
    void OnLoopTrigger(Utils::Timer&) { DoLighting(); }

    std::shared_ptr<Utils::Timer> timer; // the delay, then the loop
    MagicEffect lastStrike;
};
