#pragma once

#include "world/ai/BaseAI.h"
#include "world/roles/RoleValueHandleCenter.h"

#include <span>

class RoleSkillInstance;

#define HATE_TYPES(X)                                                                                                  \
    X(MinDistance, 1)                                                                                                  \
    X(MinHP, 2) X(MaxChaKeLa, 3) X(MinChaKeLa, 4) X(PlayerMinChaKeLa, 5) X(PetMinChaKeLa, 6) X(PartnerMinChaKeLa, 7)
BASE_ENUM(HateType, int, HATE_TYPES)

/// What all fighting scripts have. Distances are on the ground, times in seconds.
struct BaseFightAIData : LocalLogicData {
    HateType hateType{};
    float findTargetDis = 0;
    float maxFindHeight = 0;   // no limit unless above 0
    float remoteFollowDis = 0; // nearer than this it fights where it stands
    float followDis = 0;
    float lostTargetDis = 0;
    float choseTargetDis = 0;                               // within it the best enemy counts, not the closest
    float remoteFollowTimeMin = 0, remoteFollowTimeMax = 0; // of idling a while
    float randomAttackTimeMin = 0, randomAttackTimeMax = 0; // of the rest after an attack
    float randomSkillTimeMin = 0, randomSkillTimeMax = 0;   // and after a skill

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("hateType", hateType);
        v("findTargetDis", findTargetDis);
        v("maxFindHeight", maxFindHeight);
        v("remoteFollowDis", remoteFollowDis);
        v("followDis", followDis);
        v("lostTargetDis", lostTargetDis);
        v("choseTargetDis", choseTargetDis);
        v("remoteFollowTimeMin", remoteFollowTimeMin);
        v("remoteFollowTimeMax", remoteFollowTimeMax);
        v("randomAttackTimeMin", randomAttackTimeMin);
        v("randomAttackTimeMax", randomAttackTimeMax);
        v("randomSkillTimeMin", randomSkillTimeMin);
        v("randomSkillTimeMax", randomSkillTimeMax);
    }
};

struct AICommonData : BaseFightAIData {
    std::vector<std::string> data;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("data", data, base::StoredArray());
    }
};

/// A call for the moment when the HP of a role reach a share of their maximum.
struct HPEvent {
    using Call = base::Delegate<void(const base::Variant& par)>;

    bool ReachMaxCallCount() const { return triggerCount != 0 && calledCount >= triggerCount; }

    float pecent = 0;
    bool frozenHP = false;        // the HP stay there until the call has been made
    bool immediatelyCall = false; // inside the harm; not with frozenHP
    int triggerCount = 0;         // 0 for any number of calls
    Call OnEvent;
    base::Variant par;
    int calledCount = 0;
    bool isWaiting = false;
};

/// Base of the scripts that fight: the choice of an enemy, skills with rests after them, and events of the HP.
class BaseFightAI : public BaseAI {
public:
    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& data) override;
    void FindEnemyTarget() override { FindTarget(); }

protected:
    void OnStart() override;
    void OnDestroy() override;
    // Each begins a rest.
    virtual void OnAttackEnd(RoleSkillInstance& instance);
    virtual void OnSkillEnd(RoleSkillInstance& instance);

    float HP() const;
    float MaxHP() const;
    float HPPecent() const;
    /// Also where an event has frozen them, which is at a whole point.
    bool HasFallenTo(float pecent) const;
    bool IsFree() const;
    void StopAllBev();

    // Enemies.
    bool HasEnemy() const;
    bool HaveTarget() const { return CurrentTarget() != nullptr; }
    /// Keeps the present one until it is lost or there is a better one.
    void FindTarget();
    void RefreshTarget();
    void AbortCurrentTarget() { SetCurrentTarget(nullptr); }
    /// Among those within `choseTargetDis`, MinHP takes the role with the fewest HP; all else takes the closest.
    ITargetable* SelectEnemyByHatetype(HateType type) const;
    /// On the ground, to its rim. The largest number for none.
    float CalculateTargetDis(const ITargetable* target) const;
    /// To its middle; 0 for none.
    float CalculateTargetDisIgnoreTargetR(const ITargetable* target) const;

    // Skills.
    /// Always false: the states that cast measure the range themselves.
    bool TargetInSkillRange(int /*skillID*/, ITargetable* /*target*/) const { return false; }
    int DefaultAttack() const;
    const std::vector<int>& DefaultSkills() const;
    void InitSkill(std::span<const int> ids, bool isNormal = true);
    void InitAttack(std::span<const int> ids);
    /// With `addCoolDown` a rest follows each of its casts.
    void AddSkill(int skillID, bool isAttack, bool addCoolDown, bool isNormal = true);
    void RemoveSklillDelegate();
    bool ReachAttackTime() const { return !attackRest_.hasBegun || attackRest_.IsOver(); }
    bool ReachSKillTime() const { return !skillRest_.hasBegun || skillRest_.IsOver(); }
    /// In place of the rest that chance decides.
    void RestFromSkills(float seconds) { skillRest_.Begin(seconds, seconds); }
    void StartAWhileIdle();
    bool ReachIdleAWhileTime() const { return idle_.hasBegun && idle_.IsOver(); }

    // Events of the HP. A script that has some calls UpdateHPEvent in its update.
    void AddHPEvent(float pecent, bool frozenHP, bool immediatelyCall, int triggerCount, HPEvent::Call call,
                    base::Variant par = {});
    void RemoveHPHPEvent(float pecent, const HPEvent::Call& call);
    /// With `frozenHP` the role lives on, with 1 HP.
    void SetDeadEvent(bool frozenHP, int triggerCount, HPEvent::Call call, base::Variant par = {});
    void UpdateHPEvent();
    void RemoveHPControl();
    void RemoveDeadControl();

    base::Shared<const BaseFightAIData> _baseFightAIData;

private:
    /// A pause of a length that chance decides.
    struct Rest {
        void Begin(float min, float max);
        bool IsOver() const;

        bool hasBegun = false;
        float startTime = 0, length = 0;
    };

    float PointsAbove(float pecent) const;
    float OnHarm(Role& role, float orignValue, float currentValue, std::span<const base::Variant> pars);
    float OnNoHPLeft(Role& role, float orignValue, float currentValue, std::span<const base::Variant> pars);

    std::vector<std::shared_ptr<HPEvent>> hpEvent;
    std::shared_ptr<HPEvent> deadEvent;
    std::vector<base::Ref<RoleSkillInstance>> addedSkills, addedAttacks;
    Rest attackRest_, skillRest_, idle_;
    bool addHPControl = false, addDeadControl = false;
};

/// The least that a fighting script can be: it never takes a target.
class AIExample : public BaseFightAI {
public:
    void FindEnemyTarget() override { AbortCurrentTarget(); }
};
