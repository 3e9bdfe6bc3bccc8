#pragma once

#include "world/skills/SkillLogicBasePro.h"

struct SkillNormalMAttackData : SkillLogicBaseData {
    std::vector<float> attackTime; // shares of the clip

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("attackTime", attackTime, base::StoredArray());
    }
};

/// One clip with several hits, each in a sector of its own.
class SkillNormalMAttack : public WithRow<SkillNormalMAttackData, SkillLogicBasePro> {
protected:
    void Active() override;
    void OnHandleTarget(const TargetList& targets, int index) override;
    virtual void OnFire();

    int count = 0; // the hits of this use so far
};
