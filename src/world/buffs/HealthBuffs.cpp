// Buffs that harm and heal. The values that each reads follow the life, from index 1 on.

#include "base/Numbers.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/battle/RoleBattle.h"
#include "world/buffs/BuffLogicHandle.h"
#include "world/buffs/Register.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/AttributeSet.h"
#include "world/roles/Role.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

/// A harm by one of the source's skills, with the source's present attack.
HarmInfo::Ptr HarmBy(Role& source, std::shared_ptr<const SkillAttObject> skillAtt, float harmPer) {
    HarmInfo::Ptr info = source.CreatHarmInfo();
    info->harmType = HarmType::Skill;
    info->harmPer = harmPer;
    info->skillAtt = std::move(skillAtt);
    return info;
}

/// Acts at its start and then at the interval of value 1, as long as it lives. Never when it is endless, or on a server
/// map.
class TickingBuff : public BuffBase {
protected:
    virtual void Tick() = 0;

private:
    void Active() override {
        BuffBase::Active();
        ShowAtAnchor(LocalData().buffEffect1);
        currentCount = 0;
    }
    void ResetState() override {
        BuffBase::ResetState();
        currentCount = 0;
    }
    void UpdateBuff() override {
        const float interval = Value(1);
        if (interval <= 0 || Battle::IsPVPBattle()) return;
        const int effectiveCount = base::ToInt32(std::ceil(lifeTime / interval));
        while (IsActive() && currentCount < effectiveCount &&
               ProgressTime() >= static_cast<float>(currentCount) * interval) {
            ++currentCount;
            Tick();
        }
    }

    int currentCount = 0;
};

/// The interval, each tick's share of the source's attack, a slowing.
class BuffSkillHarm : public WithValues<3, TickingBuff> {
    void ApplyAtts() override { ChangeAtt(EnumComAttr_TARGET_MOVESPEEDRATE_REFIX, Value(3)); }
    void Tick() override {
        Role* source = SourceRole();
        if (!source) return;
        const HarmInfo::Ptr info = HarmBy(*source, SkillAttOf(*source, mSkillID), Value(2));
        info->harmPhysicalType = HarmPhysicalType::Dot;
        _role->Hurt(*info);
    }
};

/// The interval, the HP of each tick.
class BuffCure : public WithValues<2, TickingBuff> {
    void Tick() override { Battle::Cure(Value(2), {_role}); }
};

/// Harms the enemies around its role: the radius, the interval, a fixed harm, the share of the attack.
class BuffHarmRound : public WithValues<4, BuffLoopEffect> {
    void Active() override {
        BuffLoopEffect::Active();
        mTimeCount = 0;
    }
    void UpdateBuff() override {
        mTimeCount += engine::Time::Delta();
        if (mTimeCount < Value(2) || Battle::IsPVPBattle()) return;
        mTimeCount -= Value(2);
        HarmAround(Value(1), Value(4), Value(3));
    }

    float mTimeCount = 0;
};

/// Explodes at its end, by what its role has suffered meanwhile: the radius, some limits of that, as many harms.
class BuffGetHurtExplode : public WithValues<1, BuffLoopEffect> {
    void Active() override {
        BuffLoopEffect::Active();
        mTotalHarmValue = 0;
        Listen(EventNotify::GetHarm, {this, &BuffGetHurtExplode::OnGetHarm});
    }
    void OnGetHarm(EventNotify, Role&, const RoleEventParam* param) {
        mTotalHarmValue += base::Deref(param).FloatParam;
    }
    void OnTimeEnd() override {
        Man::Effect()->SimpleCreatEffect(LocalData().buffEffect2, _role->Position(), Vec3::Zero);
        HarmAround(Value(1), 0, HarmOfBand());
    }
    float HarmOfBand() const {
        const auto bands = Values().subspan(2);
        const std::size_t count = bands.size() / 2;
        if (count < 2) return 0;
        std::size_t band = 0;
        while (band + 1 < count && mTotalHarmValue >= bands[band]) ++band;
        return bands[count + band];
    }

    float mTotalHarmValue = 0;
};

/// Explodes at its end among the enemies of its source: the share of the source's attack, the radius.
class BuffLateExplode : public WithValues<2> {
    void Active() override {
        BuffBase::Active();
        ShowAtAnchor(LocalData().buffEffect1);
    }
    void OnTimeEnd() override {
        RemoveAtAnchor(LocalData().buffEffect1);
        Role* source = SourceRole();
        if (!source) return;
        Man::Effect()->SimpleCreatEffect(LocalData().buffEffect2, AnchorPoint(), Vec3::Zero);
        const HarmInfo::Ptr info = HarmBy(*source, SkillAttOf(*source, mSkillID), Value(1));
        info->hitType = HitType::Normal;
        Battle::Harm(info, TargetCollector::Instance().FindEnemy(*source, _role->Position(), Value(2), 0));
    }
};

/// Throws harm back at whoever dealt it: the share of it, a fixed harm.
class BuffFanShang : public WithValues<2> {
    void Active() override {
        BuffBase::Active();
        RoleBattle* battle = &base::Deref(_role->Ele<RoleBattle>());
        const RoleBattle::HandleBuffFanShang handle(this, &BuffFanShang::HandleFanShang);
        battle->AddBuffFanShang(handle);
        AtEnd([battle, handle] { battle->RemoveBuffFanShang(handle); });
        ShowAtAnchor(LocalData().buffEffect1);
    }
    void HandleFanShang(Role& attacker, float value) {
        if (Battle::IsPVPBattle()) return;
        const HarmInfo::Ptr info = HarmInfo::CreatBlank();
        info->elementType = static_cast<ElementType>(BuffData().elementType);
        info->harmPhysicalType = HarmPhysicalType::Return;
        info->harm = Value(2) + Value(1) * value;
        info->harmSourceObj = base::ObjectRef(_role);
        Battle::Harm(info, {&attacker});
    }
};

/// Heals its role by a share of the harm that it deals.
class BuffAttackXiXue : public WithValues<1, BuffMuiltyEffect> {
    void Active() override {
        BuffMuiltyEffect::Active();
        Listen(EventNotify::HarmTarget, {this, &BuffAttackXiXue::OnHarmTarget});
    }
    void OnHarmTarget(EventNotify, Role&, const RoleEventParam* param) {
        const HarmInfo& info = base::Deref(base::Deref(param).ObjectParam.As<HarmInfo>());
        if (info.harmPhysicalType != HarmPhysicalType::Return && param->FloatParam > 0)
            Battle::Cure(param->FloatParam * Value(1), {_role});
    }
};

/// Binds its role to its source, see BuffLogicHandle.
class BuffBindTogether : public BuffMuiltyEffect {
    void Active() override {
        BuffMuiltyEffect::Active();
        AtEnd([this] { Unbind(); });
    }
    void ResetState() override {
        BuffMuiltyEffect::ResetState();
        ApplyAtts();
    }
    void OnTimeEnd() override { Unbind(); }
    void ApplyAtts() override {
        Unbind(); // it may have another source
        const Role* source = SourceRole();
        binder_ = source ? source->Ele<RoleBuff>() : nullptr;
        if (binder_) binder_->BuffLogic().AddBuffTarget(*_role);
    }
    void Unbind() {
        if (RoleBuff* binder = std::exchange(binder_, nullptr).Get()) binder->BuffLogic().RemoveBuffTarget(*_role);
    }

    base::Ref<RoleBuff> binder_;
};

/// Kills its role when its life runs out.
class BuffAutoDie : public BuffMuiltyEffect {
    void OnTimeEnd() override { _role->Die(); }
};

/// Only the marks of its row.
class BuffHuaQian : public BuffBase {};

} // namespace

void RegisterHealthBuffs() {
    RegisterBuff<BuffSkillHarm>("BuffSkillHarm");
    RegisterBuff<BuffCure>("BuffCure");
    RegisterBuff<BuffHarmRound>("BuffHarmRound");
    RegisterBuff<BuffGetHurtExplode>("BuffGetHurtExplode");
    RegisterBuff<BuffLateExplode>("BuffLateExplode");
    RegisterBuff<BuffFanShang>("BuffFanShang");
    RegisterBuff<BuffAttackXiXue>("BuffAttackXiXue");
    RegisterBuff<BuffBindTogether>("BuffBindTogether");
    RegisterBuff<BuffAutoDie>("BuffAutoDie");
    RegisterBuff<BuffHuaQian>("BuffHuaQian");
}
