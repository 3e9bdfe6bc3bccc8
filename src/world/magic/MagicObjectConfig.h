#pragma once

#include "resources/tables/LocalLogicData.h"
#include "resources/tables/LocalMapConfig.h"

/// What the rows of all kinds begin with. In all of them an effect or sound of 0 is none.
struct MagicObjectData : LocalLogicData {
    float lifeTime = 0;       // seconds; 0 or less for no limit
    std::vector<int> shakeID; // of the camera; each kind says which entry it takes when

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("lifeTime", lifeTime);
        v("shakeID", shakeID, base::StoredArray());
    }
};

class MagicObjectConfig : public LocalMapConfig<MagicObjectConfig, LocalLogicData> {
public:
    static std::string GetPath();
};
