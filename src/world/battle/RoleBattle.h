#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "world/roles/HarmInfo.h"
#include "world/roles/RoleElement.h"

/// How a role takes harm: what it loses, how it reacts, whether and how it dies.
class RoleBattle : public RoleElement {
public:
    using HandleBuffFanShang = base::Delegate<void(Role& attacker, float value)>;

    /// The whole answer to one harm.
    virtual void Hurt(HarmInfo& harmInfo);
    virtual void HurtBehaviour(HitType hitType, float hDis, float vDis, base::Vec3 sourceDirection);
    void CreatHitEffect(const HarmInfo& harmInfo);
    /// Blows don't move the role.
    bool IsBaTi() const;
    bool Invincible() const;
    /// Skills are forbidden to the role, as it has announced last.
    bool IsSilenced() const { return lastSlient; }
    /// Chooses the rows of HurtRuleConfig.
    void SetHurtType(int type) { hitBevType = type; }

    // For the role, which is marked dead by then.
    virtual void Die() { DieBehavior(); }
    virtual void DieBehavior() {}
    void Die(const DieInfo& info);

    // The role has harmed or killed another one.
    virtual void OnHurtSomeone(float harm, HarmInfo& info, Role& harmTarget);
    virtual void OnKillSomeone(Role& killTarget, const base::ObjectRef& killer);

    /// Unless it has HP left, or something saves it.
    void TryDie();
    void SetHp(float value);
    /// In whole points, cut toward zero.
    void AddHP(float value);
    void AddCureHP(float value) { AddHP(value); }
    void SetHPByPecent(float pecent);
    /// Shows the number when the player has a part in it.
    void RemoveHP(float value, bool baoji, bool pojia, const Role* source);
    void RemoveHP(float value, const Role* source) { RemoveHP(value, false, false, source); }

    // Numbers only.
    void ShowRemoveHPUI(float value, bool baoji, bool pojia) const;
    void PvPHarm(float value, bool baoji, bool shanbi, std::uint32_t resID, std::uint32_t targetID) const;
    void ShowHealHPUI(float value, std::uint32_t resID, std::uint32_t targetID) const;

    // Told of each harm by another role, as what this one throws back.
    void AddBuffFanShang(HandleBuffFanShang handle) { buffFanShang.Add(std::move(handle)); }
    void RemoveBuffFanShang(const HandleBuffFanShang& handle) { buffFanShang.Remove(handle); }

    int KillCount() const { return killCount; }
    int DieReason() const { return lastDieReason; }
    const base::ObjectRef& LastHarmSource() const { return lastHarmSource; }
    int LastHarmSkillID() const { return lastHarmSkillID; }

protected:
    void OnSpwan() override;
    void OnRelease() override;
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnScene(const MapInfo& mapData, int type) override;

    // The steps of Hurt, for kinds that take them in another order.
    void HandleHarmCalculate(HarmInfo& info);
    void SetLastHarmInfo(const HarmInfo& harmInfo);
    /// HurtBehaviour as the record asks for it.
    void React(const HarmInfo& harmInfo);

    /// A blow as it moves the role.
    struct Push {
        HitType hitType;
        float distance, height;
        base::Vec3 direction;

        /// A distance below 0 turns the direction round.
        Push Scaled(float scale) const;
    };
    /// None when nothing moves the role now.
    std::optional<Push> PushOf(HitType hitType, float hDis, float vDis, base::Vec3 sourceDirection) const;
    /// True when something else than a blow controls the role; a dazed one flinches.
    bool FlinchIfHeld();
    void HandleNormalHitBev(float hDis, float vDis, base::Vec3 direction);
    void HandleDownHitBev(float hDis, float vDis, base::Vec3 direction);
    void HandleFlyHitBev(float hDis, float vDis, base::Vec3 direction);

    base::ObjectRef lastHarmSource;
    base::Vec3 lastHarmSourcePos;
    float lastHitDis = 0, lastHitHeight = 0;
    ElementType lastHitElementType{};

private:
    /// A factor of fixed harm. The record stays as it is, as others are hit with it.
    virtual float Luck() const { return 1; }
    /// False when the role has no body to show them at.
    bool ShowDieEffects(const DieInfo& info);
    bool CreatDieEffect(int effectID);

    int lastHarmSkillID = 0, lastDieReason = 0;
    int hitBevType = 0;
    int killCount = 0;
    bool lastSlient = false;
    base::EventList<Role&, float> buffFanShang;
};
