#pragma once

#include "resources/tables/WithRow.h"
#include "world/roles/RoleTypes.h"
#include "world/skills/BehaviourBase.h"

class RoleAction;
class RoleActionSpellAnimation;

struct ChuJueBevData : LocalLogicData {
    int useWeapon = 0; // the type that the strike shows; none below 0
    float rushSpeed = 0;
    float stopDis = 0;
    std::string playerAni; // the strike
    int playerEvent = 0;   // its timeline
    bool otherFacePlayer = false;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("useWeapon", useWeapon);
        v("rushSpeed", rushSpeed);
        v("stopDis", stopDis);
        v("playerAni", playerAni);
        v("playerEvent", playerEvent);
        v("otherFacePlayer", otherFacePlayer);
    }
};

/// Base of the moves that finish a monster off: the role closes in, and strikes. An object serves once.
class ChuJueBev : public WithRow<ChuJueBevData, BehaviourBase> {
public:
    void SetTarget(Role& target);

protected:
    void Active() override;
    void OnFinish() override { End(); }
    void OnBreak() override { End(); }
    virtual void End();

    /// The time that the way takes counts from here.
    void StartRush(base::Vec3 goal);
    /// Steps the action that closes in. True when he is there, or a wall has barred the way for too long.
    bool Arrives(RoleAction& approach);
    /// Sets the strike up; the caller activates it.
    RoleActionSpellAnimation& PrepareStrike();
    /// The progress of the strike. Its phases become those of the finisher.
    float UpdateStrike();
    /// What a row of ChuJueConfig does to those around.
    void FinishEffect(int id);
    void KillTarget(DieType dieType, int effectID);

    base::Ref<Role> _target;
    bool isStriking = false;

private:
    void FreeVictim();

    base::Vec3 prevDis, chosenDis; // of the camera
    float delay = 0;               // beyond the time that the way takes; below 0 until that is over
};

void RegisterFinishers();
