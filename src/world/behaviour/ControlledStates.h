#pragma once

#include "world/behaviour/RoleBevSate.h"

class Skill;

/// Casts a skill, and gives control back in its back-swing. One whose skill doesn't start is dropped at its first beat.
class Spell : public ControlledState {
public:
    static BehaviourParam CreatParam(int skillID, base::Ref<ITargetable> target, base::Vec3 direction) {
        return {.VecParam = direction, .TargetParam = target, .IntParam = skillID};
    }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override;
    void Exit() override;

    // As of the last beat.
    bool IsWaiting() const { return isWaiting; }
    bool IsBack() const { return isBack; }
    bool IsFree() const override { return isBack; }
    /// Also after the run.
    Skill* GetSkill() const { return currentSkill.Get(); }

protected:
    void OnStartControl() override;
    void OnEndControl() override;
    bool IsUsedOnce() const;

private:
    base::Ref<Skill> currentSkill;
    int currentSkillID = 0;
    base::Ref<ITargetable> currentTarget;
    base::Vec3 currentDirection;
    bool isWaiting = false, isBack = false;
};

/// A normal attack, or a step of a combo.
class AttackSpell : public Spell {
public:
    void Enter() override;
};
class PlayerAttack final : public AttackSpell {};

class SkillSpell final : public Spell {
    void OnStartControl() override;
    void OnEndControl() override;
};

/// Dashes to a target with the role's rush skill.
class Rush final : public ControlledState {
public:
    static BehaviourParam CreatParam(base::Ref<ITargetable> target, float stopDis) {
        return {.TargetParam = target, .FloatParam = stopDis};
    }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    base::Ref<ITargetable> target;
    base::Ref<Skill> skill;
    float stopDis = 0, startTime = 0;
};

/// Falls, invincible, until it is replaced.
class Fall final : public ControlledState {
public:
    void Enter() override;
};

/// Stands for a second at most, while the server is asked for a cast.
class IdleWaitResponse : public ControlledState {
public:
    void Enter() override;
    void Update() override;

private:
    float startWaitTime = 0;
};
class IdleWaitResponseAttack final : public IdleWaitResponse {};

/// Stunned, until its buff stops it.
class Daze final : public BeControledState {
public:
    void Enter() override;
    void Update() override;
    /// Flinches, then goes on.
    void DazeHurt();

private:
    void Reel();

    bool isHurt = false;
};

/// Holds its pose, until its buff stops it.
class Frozen final : public BeControledState {
public:
    bool IsFree() const override { return false; }
    void Enter() override;
    void Exit() override;
};

/// Neither dies nor flinches.
class Show final : public BeControledState {
public:
    void Enter() override {
        BeControledState::Enter();
        Hold({RoleStateValue::Cant_Dead, RoleStateValue::BaTi});
    }
};

/// Appears by a birth rule.
class Born final : public BeControledState {
public:
    static BehaviourParam CreatParam(int bornType) { return {.IntParam = bornType}; }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override { bornType = param.IntParam; }
    bool IsFree() const override { return false; }
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    int bornType = 0;
};
