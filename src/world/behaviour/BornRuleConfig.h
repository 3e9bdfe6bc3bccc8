/*
 * Describes the table of birth rules, a BornRule for each entry, loaded through the shared base
 * for local tables.
 */
#pragma once

#include "resources/tables/LocalTable.h"

/// How a role appears. Times are in seconds.
struct BornRule : DictConfigItem {
    float TotalTime = 0;
    int Effect = 0; // 0 for none, as with the sound
    float EffectStartTime = 0;
    int FxSound = 0;
    float FxSoundStartTime = 0;
    float BornStarttime = 0; // hidden until then
    std::string AnimName;
    float AnimStartTime = 0;
    float AlphaStartTime = 0;
    float AlphaTime = 0;
    bool CallAI = false;

    // Visits the fields of the base, then its own under their column names. The strings must match
    // the table, odd spelling included, and a new member needs a line here or the visitor passes
    // it by.
    template<class V>
    void Fields(V& v) {
        DictConfigItem::Fields(v);
        v("TotalTime", TotalTime);
        v("Effect", Effect);
        v("EffectStartTime", EffectStartTime);
        v("FxSound", FxSound);
        v("FxSoundStartTime", FxSoundStartTime);
        v("BornStarttime", BornStarttime);
        v("AnimName", AnimName);
        v("AnimStartTime", AnimStartTime);
        v("AlphaStartTime", AlphaStartTime);
        v("AlphaTime", AlphaTime);
        v("CallAI", CallAI);
    }
};

class BornRuleConfig : public LocalDicConfig<BornRuleConfig, BornRule> {
public:
    static std::string GetPath();
};
