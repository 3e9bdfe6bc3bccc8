#pragma once

#include "common/objects/CallBack.h"
#include "common/time/Timer.h"
#include "resources/tables/Float3.h"
#include "resources/tables/WithRow.h"
#include "world/battle/HitSettings.h"
#include "world/buffs/BuffInfo.h"
#include "world/skills/BehaviourBase.h"
#include "world/skills/SkillConfig.h"
#include "world/skills/StateValueChanger.h"
#include "world/targeting/ITargetable.h"

class EffectObject;
class Finder;
class MagicObject;
struct EventMagicObjHandleTarget;
class RoleAction;
class RoleActionSpellAnimation;
class RoleSkillInstance;
class SkillAttObject;
class SpellStage;

/// A row with the fields of another one, and a group that many rows have: `WithFields<LocalLogicData, HitSettings>`.
template<class Row, class Group>
struct WithFields : Row, Group {
    template<class V>
    void Fields(V& v) {
        Row::Fields(v);
        Group::Fields(v);
    }
};

/// Base of the scripts of skills. One object serves all uses of one skill of one role: `Active` begins a use,
/// `OnUpdate` runs it, and either `OnFinish` or `OnBreak` ends it. Its life ends with that of its role.
///
/// An error in one of these hooks, as from a row with too few values, is logged and breaks the use. A script that has
/// ended its own role needn't test for that: its next use of `_role` ends the call, without a word.
class Skill : public BehaviourBase {
public:
    friend class SpellStage;

    void SetController(RoleSkillInstance& instance) { controller = &instance; }
    void Init(Role& role) override;

    /// Before each use.
    virtual void SetTarget(ITargetable* target, base::Vec3 targetDirection);
    /// For a script that chooses its own.
    virtual ITargetable* FindTarget(base::Vec3 /*direction*/) { return nullptr; }
    void Update() override;
    /// Once for each use.
    void Finish();
    void Break() final;
    void Stop() { Break(); }
    /// The role has left its cast. Only the first call of a use counts.
    void SpellAniEnd();
    /// Runs a step of the script. An error is logged and breaks the use; whatever the script's own hooks do then, its
    /// timers stop and its states are undone.
    bool Attempt(const std::function<void()>& step);

    bool Finished() const override;
    bool SpellBack() const { return isFree; }
    bool SpellWait() const { return spellWait; }
    bool SpellSuccess() const { return spellSuccess; }
    bool SpellFinish() const { return spellFinished; }
    bool SpellAniSuccess() const { return isFree || spellWait || spellFinished; }
    bool IsAnimationSpell() const { return animationSpell; }
    bool AnimationOverEnd() const { return animationOverEnd; }
    bool IgnoreHitBev() const;
    Skill_Use_Type SKillUseType() const;

    /// True for a script that calls StartCoolDown itself.
    virtual bool CustomCoolDown() const { return false; }
    virtual void OnApplyPassiveAbility() {}
    virtual void OnRemovePassiveAbility() {}

    int id = 0;
    base::EventList<> OnSpellSuccess, OnSpellStart, OnEnd, OnSpellEnd;

protected:
    void Active() override;
    void OnFinish() override { EndUse(); }
    void OnBreak() override { EndUse(); }
    void OnDestroy() override { Undo(); }
    virtual void OnStartCoolDown() {}
    virtual void OnAnimationSpellEnd();
    /// In every update without a focus target.
    virtual void OnLoseTarget() {}
    /// Whom a magic object of this script has met.
    virtual void OnHandleTarget(const TargetList& /*targets*/, int /*index*/) {}

    const SkillBaseData& BaseData() const;
    /// The values behind those that all skills have; each script says what they mean.
    enum OwnValue { FirstOwn = 15, SecondOwn, ThirdOwn };
    /// See SkillAttObject.
    float SkillValue(int index) const;
    /// Unless the skill is cooling down.
    void StartCoolDown();
    /// Watches the target until it dies or, with a distance above 0, gets farther than that.
    void FocusTarget(ITargetable* target, float dis);
    /// The use has fired.
    void SpellSuccessHandle();
    /// The use is over, with its cast.
    void SetFinished() { isFinished = spellFinished = true; }
    /// Steps an action and its events. The phases of the last one become those of the use.
    void UpdateAction(RoleAction& action, bool isEnd);
    void TakePhasesOf(const RoleAction& action);

    /// The role's one cast action, which all of its scripts share.
    RoleActionSpellAnimation& Spell() const;
    /// The cast action, cleared for a clip. See SpellStage.h.
    SpellStage Cast(std::string_view clip);

    // Of the role.
    base::Vec3 Position() const;
    base::Vec3 Angles() const;
    base::Vec3 Forward() const;
    /// Of a shot from there at the target of the use, or else the way the role faces.
    base::Vec3 AnglesToTarget(base::Vec3 from) const;
    /// Of a shot the way the role faces, turned by the offset. It rises or falls as the ground does toward the target,
    /// whoever has been thrown into the air there, but not for those who fly.
    base::Vec3 AnglesOverGround(base::Vec3 offset) const;
    /// In the world, from a CHILD_EFFECT_POINT of the body.
    base::Vec3 FirePoint(int pointType, Float3 offset = {}) const;
    // A height of 0 sets no limit.
    TargetList EnemiesAhead(float radius, float angle, float maxHeight = 0) const;
    TargetList EnemiesAround(base::Vec3 centre, float radius, float maxHeight = 0) const;
    /// From the role on, so far to either side.
    TargetList EnemiesInStrip(base::Vec3 direction, float halfWidth, float length, float maxHeight = 0) const;
    /// Whose bodies reach into it.
    TargetList EnemiesInSphere(base::Vec3 centre, float radius) const;
    /// The role itself comes last.
    TargetList FriendsAndSelf(float radius, float maxHeight = 0) const;
    /// Wherever they are.
    TargetList AllFriendsAndSelf() const;

    HarmInfo::Ptr CreatSkillHarmInfo() const;
    HarmInfo::Ptr CreatSkillHarmInfo(const HitSettings& hit) const;
    /// With the role's weapon, from where the role stands.
    void SetHit(HarmInfo& info, const HitSettings& hit) const;
    /// Without `att` it has no values of the skill.
    HarmInfo::Ptr CreatSkillHarmInfo(int harmIndex, std::shared_ptr<SkillAttObject> att) const;
    BuffInfo CreatBuffInfo(int buffID) const;
    /// Nothing for an id of 0 or less.
    void AddBuff(int buffID, const TargetList& targets) const;
    /// Heals the role, unless it has died meanwhile.
    void CureSelf(float hp) const;
    /// Until the use ends.
    void RaiseStates(std::initializer_list<RoleStateValue> states);

    /// The object reports to OnHandleTarget. Null when there is none of that id.
    MagicObject* CreatMagicObject(int magicID, base::Vec3 pos, base::Vec3 angle);
    /// One that harms the role's enemies with the record, and reports to nobody.
    MagicObject* Shoot(int magicID, base::Vec3 pos, base::Vec3 angle, HarmInfo::Ptr harm);
    /// At the target of the use, or else five units ahead. Nothing for null.
    void AimAtTarget(MagicObject* bullet) const;
    // Callbacks of a magic object, also after the use, but not once the role is gone.
    void OnReport(MagicObject& object, std::function<void(const EventMagicObjHandleTarget&)> call);
    void OnEndOf(MagicObject& object, std::function<void()> call);

    /// An operation of the script, or a lambda without arguments, as a callback that does nothing once the role is
    /// gone.
    template<class Self, class... A>
    base::Delegate<void(A...)> Bind(void (Self::*operation)(A...)) {
        return base::Delegate<void(A...)>::ThisLife(static_cast<Self*>(this), operation);
    }
    template<std::invocable F>
    CallBack Bind(F call) {
        return CallBack::Guarded(this, std::move(call));
    }
    // Timers in game time that end with the use.
    std::shared_ptr<Utils::Timer> After(float seconds, CallBack call);
    std::shared_ptr<Utils::Timer> Every(float seconds, CallBack call);
    /// At once and then at every interval, for as long as its life; endlessly for 0. It catches up after a long frame.
    void Repeat(float interval, float life, CallBack call, CallBack onEnd = {});
    /// One that outlasts the use, but not the role.
    std::shared_ptr<Utils::Timer> Later(float seconds, CallBack call);
    /// Called once when the use ends, however it does; the last one first.
    void AtEnd(CallBack undo) { atEnd_.push_back(std::move(undo)); }
    /// Lets an effect fade when the use ends. Gives its id back.
    int FadeAtEnd(int uniqueID);

    // These clear the reference.
    static void DestroyMagicObject(base::Ref<MagicObject>& obj, bool fade);
    static void DestroyEffectObject(base::Ref<EffectObject>& effect, bool fade);
    static void DestroyPathFinder(base::Ref<Finder>& finder);

    RoleSkillInstance* controller = nullptr;
    // Both are cleared at the end of each use.
    StateValueChanger ValueChanger;
    Utils::TimerCollection TimerCollection;

    base::Ref<ITargetable> currentTarget;
    base::Vec3 currentTargetDirction;
    int state = 0;          // the script's own step; 0 when a use begins
    bool isStarted = false; // the script's own; false when a use begins
    bool animationSpell = false;
    bool animationOverEnd = true; // the use ends with its cast
    bool spellSuccess = false, spellWait = false, spellFinished = false;

private:
    void EndUse();
    void Undo();
    void CheckFocus();
    Utils::Timer::OnTimer OnTimer(CallBack call);

    base::Ref<ITargetable> focusTarget;
    float focusMaxDis = 0;
    std::vector<CallBack> atEnd_;
    bool isAniSpellEnd = false, finishCalled = false;
};

/// Registers a script under its name, and its row class under the same with "Data".
template<class Script>
void RegisterSkill(const std::string& name) {
    RegisterScript<Script, Skill>(name);
}
