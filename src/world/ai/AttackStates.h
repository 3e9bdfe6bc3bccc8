#pragma once

#include "base/Math.h"
#include "world/ai/AiStateMachine.h"
#include "world/targeting/ITargetable.h"

// AI states that walk up to the controller's target and do something to it. Distances are on the ground, to its rim.
// The kinds for PVP cast nothing themselves: they wait a second for somebody else to begin the cast.

/// A state with transitions of its own for the way to its target. They outlast ClearTransition.
class AiApproachState : public BaseAiState {
public:
    void AddApproachTransitionInfo(Transition transition) { approachTransition.push_back(std::move(transition)); }
    void Enter() override;
    bool CheckTransition() override;

    bool AutoChangeTarget = true; // it finishes on its way when the controller has another target
    float minChaseTime = 0;       // before the transitions of the way are tried

protected:
    enum class State { None, Approach, Roate, Rush, Wait, Spell };

    bool LoseTarget() const;
    bool TargetChanged() const;
    /// True without a target.
    bool TargetWithin(float distance) const;
    void Approach();
    template<class Waiting>
    void StartWait();
    /// Finishes when no such cast begins.
    template<class Cast>
    void UpdateWait();

    base::Ref<ITargetable> target;
    State currentState = State::None;

private:
    Transitions approachTransition;
    float startWaitTime = 0;
};

/// Gets within reach, faces the target if the controller's skill asks for that, and casts.
class AiStateGoUseSkill : public AiApproachState {
public:
    bool StateAvailable() override;
    void Enter() override;
    void Update() override;

    bool SpellBackEnd = false; // only kept

protected:
    /// From the controller. False when the role lacks the skill.
    bool TakeSkill();
    virtual void InReach();
    bool OwnsSkill() const;
    bool IsSpellAvailable() const;
    bool TargetInSpellDis() const { return TargetWithin(spellDis); }

    float spellDis = 0; // no limit unless above 0

private:
    bool FacesTarget() const;
    void StartSpell();

    int skillID = 0;
    float spellAngle = 0; // no limit from 180 on
    bool isNormalAttack = false;
};

class AiStateGoUseSkillPVP : public AiStateGoUseSkill {
public:
    void Update() override;

protected:
    void InReach() override;
};

/// Goes through the role's chain of normal attacks once, with another enemy where the first one is gone.
class AIStateGoUseComboAttack : public AiApproachState {
public:
    /// From that distance on it rushes; with 0 never.
    explicit AIStateGoUseComboAttack(float rushDis) : rushToTargetDis(rushDis) {}
    /// Tried during the attacks.
    void AddAttackTransitionInfo(Transition transition) { attackTransition.push_back(std::move(transition)); }

    bool StateAvailable() override;
    void Enter() override;
    void Update() override;
    bool CheckTransition() override;

protected:
    /// What follows the entry, when there is a chain.
    virtual void Begin();
    virtual void Attack();
    virtual bool LeavesForOthers() const { return AutoChangeTarget; }
    float Reach() const;
    bool TargetInSpellDis() const;

private:
    int ChainLength() const;
    bool TargetInRushDis() const;
    void StartRush();
    void UpdateApproach();
    void UpdateRush();
    void UpdateSpell();

    float rushToTargetDis;
    int currentIndex = 0;
    TargetList rushedInVain_; // since the last blow. Something stands between: it runs the rest of the way
    Transitions attackTransition;
};

class AIStateGoUseComboAttackPVP : public AIStateGoUseComboAttack {
public:
    AIStateGoUseComboAttackPVP() : AIStateGoUseComboAttack(0) {}

protected:
    void Begin() override;
    void Attack() override;
    bool LeavesForOthers() const override { return true; }
};

/// Finishes off the closest monster that waits for it. Entered without one it goes on until something else begins.
class AiStateGoChuJue : public AiApproachState {
public:
    bool StateAvailable() override;
    void Enter() override;
    void Update() override;

    bool SpellBackEnd = false; // only kept

private:
    void StartAction();

    base::Ref<Role> victim;
};
