#pragma once

#include "world/skills/SpellStage.h"

struct SkillOnceAttackData : LocalLogicData {
    std::string animationName;
    int effectID = 0, soundID = 0, shakeID = 0; // played with the clip
    ROTATE_TYPE rotateType{};
    ROTATE_FOLLOW_TYPE rotateFollowType{};
    float rotateSpeed = 0, startRotateTime = 0, endRotateTime = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName);
        v("effectID", effectID);
        v("soundID", soundID);
        v("shakeID", shakeID);
        v("rotateType", rotateType);
        v("rotateFollowType", rotateFollowType);
        v("rotateSpeed", rotateSpeed);
        v("startRotateTime", startRotateTime);
        v("endRotateTime", endRotateTime);
    }
};

struct SKillOnceHarmData : WithFields<LocalLogicData, SectorHit> {};
struct SKillOnceAniOnceHarmData : WithFields<SkillOnceAttackData, SectorHit> {};

/// One cast that fires once. `Active` only sets it up: a kind adds what it needs, and starts it.
class SkillOnceAttack : public WithRow<SkillOnceAttackData, Skill> {
public:
    void SetTarget(ITargetable* target, base::Vec3 targetDirection) override;

    CallBack OnFire;

protected:
    void Active() override;
    void OnUpdate() override { UpdateAction(Spell(), true); }
    void OnBreak() override;
    virtual void HandleFire() { OnFire(); }

    SpellStage Animation() { return {*this, Spell()}; }

    base::Vec3 _targetDirection; // as it was given
};
