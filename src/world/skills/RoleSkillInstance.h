#pragma once

#include "base/Delegate.h"
#include "common/pools/IPoolObject.h"
#include "world/skills/SkillAttObject.h"
#include "world/skills/SkillConfig.h"

class ITargetable;
class Role;
class RoleSkill;
class Skill;
struct ClientSkillInfo;
namespace Utils {
class DelayTimer;
class Timer;
} // namespace Utils

/// One skill of one role: its rows, level, values and cool-down, and the script that carries its uses out.
class RoleSkillInstance : public base::Tracked,
                          public Common::IPoolObject,
                          public Common::IStaticIDObject,
                          public std::enable_shared_from_this<RoleSkillInstance> {
public:
    static constexpr int NoSlot = -1;

    RoleSkillInstance();
    ~RoleSkillInstance() override;
    void InitData(base::Shared<SkillBaseData> bData, base::Shared<LocalLogicData> logicData);
    /// The element steps it while it runs, also when it has been taken from the role meanwhile.
    void Bind(Role& role, RoleSkill& element);

    int ID() const override { return BaseData().id; }
    const SkillBaseData& BaseData() const { return *skillBaseData; }
    /// Its place among the skills of its weapon, from 1.
    int Index() const { return index; }
    int Level() const { return currentLevel; }
    float EnergyCost() const { return BaseData().energyCost; }
    const std::shared_ptr<SkillAttObject>& Att() const { return att; }

    // A level of 0 or less is ignored. A new level brings back the values of the row.
    void SetLevel(int level);
    /// Without touching the values, which others may have lent.
    void SetLevelOnly(int level) { currentLevel = level > 0 ? level : currentLevel; }
    void SetIndex(int slot) { index = slot; }
    void LevelUp() { SetLevel(currentLevel + 1); }
    void SetSkillInfo(const ClientSkillInfo& info);
    void SetSkillRuneInfo(int level, int skillIndex);
    void CalculateValues() { att->SetValue(BaseData().attValue); }
    void SetSkillValues(std::vector<float> v) { att->SetValue(std::move(v)); }
    void SetSkillValid(bool valid) { skillValid = valid; }
    /// When its role has this table id, a use shows on the second skill bar.
    void SetSubstitudeID(int ID) { substitudeID = ID; }

    // The script.
    /// Made when it is first needed. Null, with an error in the log, when the row names none that fits.
    Skill* OrignSkill();
    /// Begins a use; one that still runs is broken.
    Skill* Active(ITargetable* target, base::Vec3 targetDirection);
    void Tick();
    void Stop();
    void Destroy();
    bool HasRuningSkill() const { return isScriptRunning; }
    bool IsAnimationSkill();
    void ApplyPassiveAbility();
    void RemovePassiveAbility();

    // The cool-down.
    bool IsSkillAvaiable() const;
    /// True when it is *not* cooling.
    bool IsCoolDown() const { return !isInCool; }
    float CoolDownTime() const { return currentCDTime; }
    float LastCoolDownStartTime() const { return lastCoolDownStartTime; }
    float LeftCoolDownTime() const;
    float SKillCDProgress() const;
    void StartCoolDown();
    /// Takes over what is left of the cool-down of another skill.
    void SetCoolDownTime(float startTime, float cdTime, float leftTime);
    void ResetCoolDown();
    /// Ends the cool-down, and tells the skill's button.
    void MakeReady();
    /// The time before its first use counts from now.
    void ResetPrepareTime();

    base::EventList<RoleSkillInstance&> OnSpellStart, OnSpellEnd, OnCoolDown, OnStartCoolDown;
    /// Drops the first two.
    void OnRemove();
    void ClearEventHandle();

    void Spwan() override;
    void Recycle() override;
    void Release() override { Recycle(); }

private:
    std::unique_ptr<Skill> CreatNewSkill();
    void SpellStart() { OnSpellStart.Raise(*this); }
    void SpellEnd();
    /// On its button.
    void ShowCoolDown(float left) const;
    void RunCoolDown(float seconds);
    void OnCoolDownTimerEnd(Utils::Timer&);

    base::Ref<Role> _role;
    RoleSkill* element_ = nullptr; // of that role
    base::Shared<SkillBaseData> skillBaseData;
    base::Shared<LocalLogicData> skillLocalData;
    std::shared_ptr<SkillAttObject> att = std::make_shared<SkillAttObject>();
    std::unique_ptr<Skill> orignSkill;
    int index = NoSlot;
    int substitudeID = -1;
    int currentLevel = 1;
    bool skillValid = true;
    bool isScriptRunning = false;
    bool skillRuning = false; // until the end of the use has been told
    bool isInCool = false;
    float currentCDTime = 0, lastCoolDownStartTime = 0;
    float addTime = 0;
    std::shared_ptr<Utils::DelayTimer> coolDownTimer;
};
