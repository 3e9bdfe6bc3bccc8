#pragma once

#include "world/buffs/BuffConfig.h"
#include "world/buffs/BuffInfo.h"
#include "world/roles/HarmInfo.h"
#include "world/roles/RoleEvents.h"
#include "world/roles/RoleValueHandleCenter.h"
#include "world/skills/StateValueChanger.h"

class SkillAttObject;
class TransformObject;

/// A buff on a role. An object serves one buff of its kind after another.
///
/// Whatever a kind does to its role goes through the operations below, which DeActive undoes: so a buff that ends in
/// any way leaves the role as it found it.
class BuffBase : public base::Tracked {
public:
    virtual ~BuffBase() = default;

    // For the role's element.
    void LoadConfigFromObject(base::Shared<const ::BuffLocalData> localData) { _localData = std::move(localData); }
    void Init(Role& role);
    void SetData(base::Shared<const ::BuffData> data) { _data = std::move(data); }
    void SetBuffData(const BuffInfo& info);
    void SetValues(std::vector<float> values);
    /// Only those at the indexes.
    void SetValues(std::span<const int> posIndex, std::span<const float> values);
    /// How many values the kind needs with that row, the life included.
    virtual std::size_t ValueCount(const ::BuffData& /*row*/) const { return 1; }
    /// Whether the role may get it now.
    virtual bool Available() const { return true; }
    virtual void Active();
    void DeActive();
    /// The same buff comes again: its time begins anew.
    virtual void ResetState();
    /// From another giver, with other values. Those of an endless buff come back after a life that ends, if the role
    /// still stands in an area that gives it.
    void ResetState(const BuffInfo& info, std::vector<float> values);
    void ResetTime();
    void UpdateTime();
    virtual void UpdateBuff() {}

    const ::BuffData& BuffData() const { return *_data; }
    const ::BuffLocalData& LocalData() const { return *_localData; }
    int BuffType() const { return _localData->buffTypeID; }
    const base::ObjectRef& Source() const { return buffSource; }
    bool IsActive() const { return active; }
    /// The buff goes at the next update.
    bool IsFinished() const { return isFinished; }
    /// Endless unless above 0.
    float LifeTime() const { return lifeTime; }
    float ProgressTime() const;
    /// The id of the material that it lays over the body, or 0.
    int ShownOverlay() const { return overlay_; }

protected:
    /// Its life has run out; not when it is removed before.
    virtual void OnTimeEnd() {}
    /// Changes the attributes as its present values say. Called again whenever they may have changed.
    virtual void ApplyAtts() {}

    float Value(std::size_t index) const { return base::At(currentValues, index); }
    int IntValue(std::size_t index) const;
    base::Vec3 VectorValue(std::size_t first) const { return {Value(first), Value(first + 1), Value(first + 2)}; }
    std::span<const float> Values() const { return currentValues; }
    Role* SourceRole() const;

    // All of these last until the buff ends.
    /// Not on server maps.
    void ChangeAtt(std::uint32_t key, float value);
    void Raise(RoleStateValue state) { states_.SetStateValue(state, true); }
    void Handle(RoleValueType valueType, ValueHandleType handleType, HandleValue handle);
    void Listen(EventNotify event, OnRoleEventNotify listener);
    /// The material of its kind, if there is one.
    void Overlay(float fadeIn, float fadeOut);
    /// For one that was added otherwise. The last buff that shows the same takes it off.
    void EndsOverlay(int material, float fadeOut);
    /// A looping effect that follows the anchor, shared with the other buffs of its kind.
    void ShowAtAnchor(int effectID);
    /// Ends that one early, and at once.
    void RemoveAtAnchor(int effectID);
    void AtEnd(std::function<void()> undo) { undo_.push_back(std::move(undo)); }

    // Where the effects of its kind sit.
    TransformObject& Anchor() const;
    base::Vec3 AnchorOffset() const { return {LocalData().buffData2, LocalData().buffData3, LocalData().buffData4}; }
    base::Vec3 AnchorPoint() const;
    /// Lets the effect follow it, without turning.
    void FollowAnchor(int uniqueID) const;

    /// The values of that skill. Where the role hasn't got it, as for a buff that comes from none, those of no skill:
    /// without any there would be no harm.
    static std::shared_ptr<const SkillAttObject> SkillAttOf(const Role& role, int skillID);
    /// A harm of the role's skill that gave the buff, in the name of its source.
    HarmInfo::Ptr CreatSkillHarmInfo(float harmPer, float harmValue) const;
    /// Harms the role's enemies around it with that.
    void HarmAround(float radius, float harmPer, float harmValue) const;
    /// The harm that a handler of LastHarm or LastHarmOther is asked about, if any.
    static const HarmInfo* HarmOf(std::span<const base::Variant> pars);

    Role* _role = nullptr;
    int mSkillID = 0, mSkillWeaponType = 0, mSkillIndex = 0;
    /// Of the kind's own; nothing comes back after it.
    void SetLife(float seconds);

    float lifeTime = 0;
    bool isFinished = false;

    /// Takes back what ChangeAtt did, and calls ApplyAtts.
    void RenewAtts();

private:
    void RecoverAtts();
    /// To the present maximum, which it may have lowered.
    void LimitHP() const;

    base::Shared<const ::BuffLocalData> _localData;
    base::Shared<const ::BuffData> _data;
    base::ObjectRef buffSource;
    std::vector<float> currentValues;
    std::optional<BuffInfo> endless_; // what it is again after its present life
    bool active = false;
    float startTime = 0;

    StateValueChanger states_;
    std::vector<std::pair<std::uint32_t, float>> changedAtts_;
    std::vector<int> anchored_;
    int overlay_ = 0;
    std::vector<std::function<void()>> undo_;
};

/// A kind that reads values up to an index.
template<std::size_t Last, class Base = BuffBase>
class WithValues : public Base {
public:
    std::size_t ValueCount(const ::BuffData& row) const override { return std::max(Last + 1, Base::ValueCount(row)); }
};

/// Shows the main effect and the overlay of its kind.
class BuffOneEffect : public BuffBase {
public:
    void Active() override;
};

/// Binds further effects to points of the body.
class BuffMuiltyEffect : public BuffOneEffect {
public:
    void Active() override;
};

/// Adds its values, from the second on, to the attributes that its row lists.
class BuffAttChangeOnce : public BuffBase {
public:
    std::size_t ValueCount(const ::BuffData& row) const override { return 1 + row.reserveValueArry.size(); }

protected:
    void ApplyAtts() override;
};

/// Changes values like BuffAttChangeOnce, and shows the main effect and the overlay.
class BuffLoopEffect : public BuffAttChangeOnce {
public:
    void Active() override;
};
