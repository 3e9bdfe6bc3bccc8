#pragma once

#include "world/behaviour/RoleBevSate.h"

class ChuJueBev;
class ChuJueWaitNormal;

/// The role finishes off a monster that waits for it. Without one it ends at its first update.
class ChuJue final : public ControlledState {
public:
    ChuJue();
    ~ChuJue() override;
    static BehaviourParam CreatParam(base::Ref<Role> target) { return {.RoleParam = target}; }

    void SetData(const BehaviourParam& param) override { target = param.RoleParam; }
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    void OnStartControl() override;
    void OnEndControl() override;
    void StartFinisher();

    std::unique_ptr<ChuJueBev> chujue;
    base::Ref<Role> target;
};

/// The monster waits to be finished off, for a while.
class ChuJueWait final : public BeControledState {
public:
    static BehaviourParam CreatParam(std::shared_ptr<ChuJueWaitNormal> waitLogic);
    int GetChuJueBev(int playerType) const;
    float WaitTime() const;

    void SetData(const BehaviourParam& param) override;
    bool NeedsData() const override { return true; }
    void Enter() override;
    void Update() override;
    void Exit() override;
    void FinishHandle() override;

private:
    base::Shared<ChuJueWaitNormal> wait;
};

/// The monster is being finished off.
class BeChuJue final : public BeControledState {
public:
    void Enter() override {
        BeControledState::Enter();
        Hold({RoleStateValue::Not_Targetable, RoleStateValue::Invincible});
    }
};

/// The role is free again, but safe until its clip ends.
class ChuJueFree final : public FreeState {
public:
    void Enter() override {
        FreeState::Enter();
        Hold({RoleStateValue::Not_Targetable, RoleStateValue::Invincible});
    }
    void Update() override;
};
