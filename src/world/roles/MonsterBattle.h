#pragma once

#include "world/battle/RoleBattle.h"

struct DieRule;

/// How a monster takes a blow, and which of the deaths of its rule it dies.
class MonsterBattle final : public RoleBattle {
public:
    void Hurt(HarmInfo& harmInfo) override;
    void DieBehavior() override;
    /// By chance adds an effect and a burning element to a death that throws the body.
    void CheckElement(ElementType elementType, DieInfo& dieInfo, const DieRule& dierule) const;
    /// Where the role is, each at once or after so many seconds. Ids of 0 stand for none.
    void DieEffectSound(int effectID, float effectStartTime, int soundID, float soundStartTime);

private:
    void ChooseDeath(const DieRule& rule, DieInfo& info) const;
    /// The role carries it, or was last hit with it.
    bool IsAffectedBy(ElementType element) const;
};
