#pragma once

#include "world/motion/RoleActionSpellAnimation.h"
#include "world/skills/Skill.h"

/// Sets up one cast of a script's role, in one sentence:
///
///     Stage(0).AtTarget().AutoFire().AutoBack().OnFire(&SkillSlam::Hit).Start();
///
/// Handlers are operations of the script, or lambdas. What has no word here is set through `->`.
class SpellStage {
public:
    SpellStage(Skill& script, RoleActionSpellAnimation& spell) : script_(script), spell_(spell) {}
    RoleActionSpellAnimation* operator->() const { return &spell_; }
    RoleActionSpellAnimation& operator*() const { return spell_; }

    /// The target and the direction of the use. The clip stops short of it, by default at the reach of the skill.
    SpellStage& AtTarget() { return AtTarget(script_.BaseData().spellDistance); }
    SpellStage& AtTarget(float stopDis) {
        spell_.SetITargetable(script_.currentTarget, script_.currentTargetDirction, stopDis);
        return *this;
    }
    /// With the five settings of any row that has them.
    template<class Row>
    SpellStage& Turning(const Row& row) {
        spell_.SetRotate(row.rotateFollowType, row.rotateType, row.startRotateTime, row.endRotateTime, row.rotateSpeed);
        return *this;
    }
    /// The row of the clip gives the moment.
    SpellStage& AutoFire() { return Set(spell_.autoFire); }
    SpellStage& AutoBack() { return Set(spell_.autoBack); }
    SpellStage& AutoWait() { return Set(spell_.autoWait); }
    SpellStage& AutoAll() { return AutoFire().AutoBack().AutoWait(); }
    SpellStage& FireAfterRotate() { return Set(spell_.fireAfterRotate); }
    /// As a share of the clip.
    SpellStage& FireAt(float time) {
        spell_.FireTime = time;
        return *this;
    }
    SpellStage& Moving(float length, float startTime, float endTime) {
        spell_.SetMove(length, startTime, endTime);
        return *this;
    }

    template<class F>
    SpellStage& OnFire(F handler) {
        spell_.OnFire = script_.Bind(std::move(handler));
        return *this;
    }
    /// At a share of the clip.
    template<class F>
    SpellStage& At(float progress, F handler) {
        spell_.AddEventUseProgress(progress, script_.Bind(std::move(handler)));
        return *this;
    }
    /// When the clip has ended; for scripts on SkillLogicBasePro.
    template<class F>
    SpellStage& Then(F handler) {
        spell_.OnFinish = script_.Bind(std::move(handler));
        return *this;
    }
    void Start() { spell_.Active(); }

private:
    SpellStage& Set(bool& flag) {
        flag = true;
        return *this;
    }

    Skill& script_;
    RoleActionSpellAnimation& spell_;
};
