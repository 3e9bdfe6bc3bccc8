#pragma once

#include "world/content/skills/classic/SkillOnceAttack.h"

/// Its times are shares of the clip, but for the two durations.
struct SKillMultipleAttackData : SkillOnceAttackData {
    // An entry for each hit.
    std::vector<float> attackTime, attackRange, attackAngle, harm;
    std::vector<int> hitShakeID;
    std::vector<float> hitTimeScaleTemp, timeLengthTemp, hitDistance, hitHeightTemppppppp;
    std::vector<int> hitTypeTemp;
    float baTiRealeaseTime = 0, baTiRecoverTime = 0;
    std::vector<float> pullTime, pullValue, pullCostTime; // zooms of the camera
    std::vector<float> pullRcoverTime;
    bool baToAllTime = false;
    float timeScaleStartTime = 0, timeScaleChange = 0, timeScaleStay = 0; // slow motion, with a scale above 0

    template<class V>
    void Fields(V& v) {
        SkillOnceAttackData::Fields(v);
        v("attackTime", attackTime, base::StoredArray(), EachHit);
        v("attackRange", attackRange, base::StoredArray(), EachHit);
        v("attackAngle", attackAngle, base::StoredArray(), EachHit);
        v("harm", harm, base::StoredArray());
        v("hitShakeID", hitShakeID, base::StoredArray(), EachHit);
        v("hitTimeScaleTemp", hitTimeScaleTemp, base::StoredArray(), EachHit);
        v("timeLengthTemp", timeLengthTemp, base::StoredArray(), EachHit);
        v("hitDistance", hitDistance, base::StoredArray(), EachHit);
        v("hitHeightTemppppppp", hitHeightTemppppppp, base::StoredArray(), EachHit);
        v("hitTypeTemp", hitTypeTemp, base::StoredArray(), EachHit);
        v("baTiRealeaseTime", baTiRealeaseTime);
        v("baTiRecoverTime", baTiRecoverTime);
        v("pullTime", pullTime, base::StoredArray(), EachEntry);
        v("pullValue", pullValue, base::StoredArray(), EachEntry);
        v("pullCostTime", pullCostTime, base::StoredArray(), EachEntry);
        v("pullRcoverTime", pullRcoverTime, base::StoredArray());
        v("baToAllTime", baToAllTime);
        v("timeScaleStartTime", timeScaleStartTime);
        v("timeScaleChange", timeScaleChange);
        v("timeScaleStay", timeScaleStay);
    }
};

/// Several hits in one cast. A break leaves slow motion as it is.
class SKillMultipleAttack : public WithRow<SKillMultipleAttackData, SkillOnceAttack> {
protected:
    void Active() override;

private:
    void Hit(std::size_t i);

    int pull = 0; // the zoom of the camera, if any
};
