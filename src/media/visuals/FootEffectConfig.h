#pragma once

#include "resources/tables/LocalTable.h"

/// What a heavy foot does to the ground. 0 stands for no sound and no shake.
struct FootEffectData : DictConfigItem {
    std::vector<int> effectID;
    int soundID = 0;
    float shakeRange = 0, shakeTime = 0;

    template<class V>
    void Fields(V& v) {
        DictConfigItem::Fields(v);
        v("effectID", effectID, base::StoredArray());
        v("soundID", soundID);
        v("shakeRange", shakeRange);
        v("shakeTime", shakeTime);
    }
};

class FootEffectConfig : public LocalDicConfig<FootEffectConfig, FootEffectData> {
public:
    static std::string GetPath();
};
