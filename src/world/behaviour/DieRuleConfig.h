#pragma once

#include "resources/tables/LocalTable.h"

/// The deaths that a monster may die.
struct DieRule : DictConfigItem {
    bool allowEffect = false; // it bursts
    bool allowRagdoll = false;
    bool allowAnimator = false; // by its clip, and then by nothing else
    bool allowDown = false;
    bool allowHitUp = false;
    float effectDestroyStartTime = 0;   // seconds until it is gone, whatever it does; 0 for never
    std::vector<int> effectDieEffectID; // one of each, by chance
    std::vector<int> ragdollDieSoundID;
    int animatorDieEffectPlayID = 0, animatorDieSoundPlayID = 0;

    template<class V>
    void Fields(V& v) {
        DictConfigItem::Fields(v);
        v("allowEffect", allowEffect);
        v("allowRagdoll", allowRagdoll);
        v("allowAnimator", allowAnimator);
        v("allowDown", allowDown);
        v("allowHitUp", allowHitUp);
        v("effectDestroyStartTime", effectDestroyStartTime);
        v("effectDieEffectID", effectDieEffectID, base::StoredArray());
        v("ragdollDieSoundID", ragdollDieSoundID, base::StoredArray());
        v("animatorDieEffectPlayID", animatorDieEffectPlayID);
        v("animatorDieSoundPlayID", animatorDieSoundPlayID);
    }
};

class DieRuleConfig : public LocalDicConfig<DieRuleConfig, DieRule> {
public:
    static std::string GetPath();
};
