#pragma once

#include "world/roles/Role.h"
#include "world/skills/SKillLogicBase.h"

/// Base of the scripts that are no chain of actions: their `OnUpdate` steps the cast and counts `state` on, and many go
/// on long after the cast. The role's cast is shared, so they leave it alone from then on.
class StagedSkill : public SKillLogicBase {
protected:
    void OnFinish() override;
    void OnBreak() override;
    void OnAnimationSpellEnd() override;
    /// Whether the use has come far enough to do without the role, which has left its cast. If not, it is broken: it
    /// would take the role's next clip for its own.
    virtual bool OutlastsCast() { return true; }
    /// After the use, however it has ended.
    virtual void TidyUp() {}

    /// True when the clip is over.
    bool StepCast();
    /// True once, when the clip is over: the use lets the role go then.
    bool StepLastCast();
    /// Of the clip that the role plays; its end counts as every later share.
    bool HasPlayed(float share) const;
    /// A callback that does nothing once this use is over.
    template<class F>
    auto InThisUse(F call) {
        return [self = base::Ref(this), use = uses_, call](auto&&... arguments) {
            if (self && self->uses_ == use) self->Attempt([&] { call(arguments...); });
        };
    }
    /// In the first of these sectors that has one.
    ITargetable* ClosestEnemy(float radius, base::Vec3 direction, std::initializer_list<float> angles) const;

private:
    unsigned uses_ = 0; // that have ended
};
