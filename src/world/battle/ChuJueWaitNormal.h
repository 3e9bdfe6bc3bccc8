#pragma once

#include "world/battle/ChuJueConfig.h"
#include "world/skills/StateValueChanger.h"

/// Decides when one monster waits to be finished off, and shows that it does.
class ChuJueWaitNormal {
public:
    virtual ~ChuJueWaitNormal() = default;
    void SetData(base::Shared<const ChuJueWaitNormalData> row) { _baseData = std::move(row); }
    void InitRole(Role& role);

    virtual bool CheckCondition() const;
    /// Chance has its say once, when the condition first holds.
    bool ConditionSuccess();
    /// The wait is still to come, and sure to.
    bool IsAbsolutely() const { return !triggered && _baseData->triggerRate >= 1; }
    bool IsTriggered() const { return triggered; }
    float TriggerBloodRate() const { return _baseData->lowBloodRate; }
    float Length() const { return _baseData->stayTime; }
    /// 0 for a job without a finisher.
    int GetChuJueBev(int playerType) const { return FindRow(_baseData->playerChuJueBev, playerType); }

    void OnStartWait();
    bool WaitOver() const;
    void OnEndWait();
    /// After a wait that nobody has ended.
    virtual void NextBahaviour() {}

protected:
    base::Ref<Role> _role;

private:
    base::Shared<const ChuJueWaitNormalData> _baseData;
    StateValueChanger valueChanger;
    float startWaitTime = 0;
    bool triggered = false;
};

/// For monsters that are finished off where they lie.
class ChuJueWaitLayDown : public ChuJueWaitNormal {
public:
    bool CheckCondition() const override;
    void NextBahaviour() override;
};
