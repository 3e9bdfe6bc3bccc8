#pragma once

#include "base/Math.h"
#include "world/roles/RoleElement.h"
#include "world/roles/RoleEvents.h"

#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

class ITargetable;
class RoleSkillInstance;
class Skill;
class SkillAttObject;
struct ClientFuWenData;
struct SkillBaseData;
namespace Utils {
class DelayTimer;
class Timer;
} // namespace Utils

/// The skills of a role: the chain of its normal attacks, the normal skills of the buttons, special ones such as roll
/// and rush, and a temporary one. It decides whether and at whom one is used, and steps those that run. The id 0 is no
/// skill.
class RoleSkill : public RoleElement {
public:
    using InstancePtr = std::shared_ptr<RoleSkillInstance>;
    using Instances = std::vector<InstancePtr>;

    /// The positions of the normal skills on the skill bar.
    static constexpr int FirstNormalPos = 3, NormalPosCount = 4;

    RoleSkill();
    ~RoleSkill() override;

    // Look-ups. Null or 0 for what isn't there.
    /// Logs a warning when the role lacks it.
    RoleSkillInstance* GetSkillInstance(int id) const;
    const SkillBaseData* GetSkillBaseData(int id) const;
    bool ContainsSkill(int id) const { return skillCollection.contains(id); }
    /// An error when the role lacks it.
    float GetSkillSpellDiatance(int id) const;
    // Also of a skill that was taken away.
    const RoleSkillInstance* FindAddedSkill(int id) const;
    std::shared_ptr<SkillAttObject> GetSkillAtt(int id) const;
    void SetSkillAtt(int id, std::vector<float> values);
    // By position on the skill bar, which has no skills on a server map.
    int GetCurrentSkillIDByIndex(int pos) const;
    float GetSkillLeftCDByIndex(int pos) const;
    float GetSkillTotalCDByIndex(int pos) const;
    // By place in their list.
    int GetCurrentAttackIDByIndex(int i) const;
    RoleSkillInstance* GetCurrentAttackInstanceByIndex(int i) const;
    RoleSkillInstance* GetCurrentSkillInstanceByIndex(int i) const;
    RoleSkillInstance* GetSkillInstanceByIndex(int i) const { return GetCurrentSkillInstanceByIndex(i); }
    /// The normal skills that are ready to be cast, whatever the state of the role. The next call overwrites the list.
    const std::vector<int>& GetAvaiableSkill();
    /// The skills of the role's row that could be used now.
    std::vector<int> AvalibleSkills() const;
    /// The normal skills of all weapons.
    virtual std::vector<int> GetAllSkillID() const { return {}; }

    int RollSkillID() const { return rollSkill; }
    int RushSkill() const { return rushSkill; }
    int TempSkill() const { return tempSkill; }
    const std::unordered_map<int, InstancePtr>& SkillCollection() const { return skillCollection; }
    const std::vector<int>& AllSkills() const { return allSkill; }
    const std::vector<int>& NormalSkills() const { return normalSkills; }
    const std::vector<int>& NormalAttacks() const { return normalAttacks; }
    const Instances& NormalSkillInstance() const { return normalSkillInstance; }
    const Instances& NormalAttackInstance() const { return normalAttackInstance; }
    /// Also those that were taken away meanwhile.
    const Instances& RunningSkills() const { return runingSkill; }
    float LastAttackEndTime() const { return lastAttackEndTime; }
    float LastAnimationSkillEndTime() const { return lastAnimationSkillEndTime; }

    // Giving and taking. A skill without its rows gives null; one that the role has already, its instance.
    RoleSkillInstance* AddNormalAttack(int id);
    RoleSkillInstance* AddNormalSkill(int id);
    RoleSkillInstance* AddSpecialSkill(int id);
    void SetNormalAttacks(std::span<const int> ids);
    void SetNormalAttacks(Instances instances);
    void SetNormalSkills(Instances instances);
    void RemoveNormalAttackInstance();
    void RemoveNormalSkillInstance();
    /// Leaves the slot empty.
    void RemoveNormalSkill(int slot);
    void RemoveSpecialSkill(int id);
    RoleSkillInstance* ReplaceNormalSkill(int slot, const ClientFuWenData& rune, bool autoExpand);
    RoleSkillInstance* SetTempSkill(int skillID);
    /// With `destroy` a use that runs is broken.
    void RemoveTempSkill(bool destroy);
    /// Skills that were taken away forget their cool-downs and values.
    void RefreshAddedSkill();
    virtual void ChangeAttack(std::span<const int> /*attack*/) {}
    virtual void RecoverAttack() {}
    virtual void UpdateRushSkill(std::uint8_t /*role*/, std::uint8_t /*branch*/) {}

    // Using.
    bool IsSkillAvalible() const;
    bool IsAttackAvalible() const;
    bool IsSpellAvalible(int id) const;
    // These look for a target; with a direction, only there.
    bool UseSkillByID(int id, base::Vec3 dirction) { return id > 0 && TryUseSkill(id, dirction); }
    bool UseSkillByIndex(int pos, base::Vec3 dirction) { return UseSkillByID(GetCurrentSkillIDByIndex(pos), dirction); }
    bool TryUseSkill(int id, base::Vec3 dirction);
    /// Whether it is available or not.
    bool ForceUseSkillByID(int id, base::Vec3 dirction);
    /// The next blow of the chain, or its first.
    bool TryAttack(base::Vec3 direction);
    // These take the target as it is.
    bool UseSkillByIndex(int pos, ITargetable* target, base::Vec3 targetDirection);
    bool Attack(int i, ITargetable* target, base::Vec3 targetDirection);
    bool TryUseNoAnimationSkill(int id, ITargetable* target, base::Vec3 targetDirection);
    /// Of a skill that is known to be usable. One with an animation goes through the role's cast state.
    bool UseSkill(int skillID, ITargetable* target, base::Vec3 targetDirection);
    /// Starts the script at once; for the cast states.
    Skill* ActiveSkill(int id, ITargetable* target, base::Vec3 targetDirection);
    /// Of a blow of the chain: the one in that direction, or without one the present target as long as it is available.
    ITargetable* SelectTarget(float distance, base::Vec3 direction);
    /// The closest enemy ahead; unless `onlyForward`, else the closest of all.
    ITargetable* Findtarget(float findDis, base::Vec3 direction, bool onlyForward, bool useCloset) const;

    void StopSkill(int id);
    void StopAllSkill();
    void ReleaseAllSkill();
    void ClearCoolDown(int slot, bool includePublic);
    void ResetPublicCoolDown();

    // For the instances.
    void OnSkillStartRuning(RoleSkillInstance& instance);
    void OnSkillEndRuning(RoleSkillInstance& instance);

protected:
    void OnRelease() override;
    void OnDie() override { StopAllSkill(); }
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;

    /// That which the role had before, or a new one.
    InstancePtr CreatSkillInstance(int id);
    Instances CreatSkillInstances(std::span<const int> ids);
    /// Null when the role has the skill already.
    RoleSkillInstance* AddSkill(const InstancePtr& instance, bool addToSkillPool);
    /// Leaves it in `skillCollection`.
    void RemoveSkillHandle(InstancePtr instance, bool destroy);
    /// From the group that has let go of it. Where another one has the skill, too, the role keeps it: a rune may lend
    /// what is also on a weapon.
    void TakeAway(InstancePtr instance, bool destroy);
    void Drop(InstancePtr instance, bool destroy);
    /// In any group.
    virtual InstancePtr FindHeld(int id) const;
    void Tell(EventNotify event, RoleSkillInstance* instance) const;

    std::unordered_map<int, InstancePtr> skillCollection;
    std::vector<int> normalSkills, normalAttacks;
    Instances normalSkillInstance, normalAttackInstance;
    int rollSkill = 0, rushSkill = 0;

private:
    RoleSkillInstance* AddToGroup(int id, std::vector<int>& ids, Instances& instances, bool addToSkillPool);
    void RemoveGroup(std::vector<int>& ids, Instances& instances);
    void SetGroup(const Instances& given, std::vector<int>& ids, Instances& instances, bool addToSkillPool);
    RoleSkillInstance* FindSkill(int id) const;
    bool FirstAttack();
    void OnSkillStart(RoleSkillInstance& instance);
    void OnSkillEnd(RoleSkillInstance& instance);
    void OnReachPublicCoolDown(Utils::Timer&);
    void OnChangeWeapon(EventNotify, Role&, const RoleEventParam* param);
    void OnStateChange(const base::ClassInfo* before, const base::ClassInfo* next);

    std::unordered_map<int, InstancePtr> addedCollection; // also those that were taken away
    std::vector<int> removedCollection;                   // since the last RefreshAddedSkill
    std::vector<int> allSkill;
    std::vector<int> currentAvaiableSkill;
    Instances runingSkill;
    Instances ticked_; // those of the present update
    int tempSkill = 0;
    InstancePtr tempSkillInstance;
    std::shared_ptr<Utils::DelayTimer> publicCoolDownTimer;
    bool isPublicCooling = false;
    /// The last blow of the chain. The next one may come a while after a cast; PlayerFightInput, whose fingers have a
    /// comboCount of their own, begins anew then.
    int comboCount = 0;
    float lastExitAttackTime = 0, lastAnimationSkillEndTime = 0, lastAttackEndTime = 0;
};
