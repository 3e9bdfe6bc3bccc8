// Buffs that protect their role. The values that each reads follow the life, from index 1 on.

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/buffs/Register.h"
#include "world/roles/Role.h"
#include "world/skills/SkillAttObject.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

/// Rings that soften blows and break one after another: the rings, the hits that each takes, the factor.
class GuardRings : public WithValues<3> {
protected:
    void Active() override {
        BuffBase::Active();
        CreatRings();
        const int centre = Man::Effect()->CreatEffect(LocalData().buffEffect2, AnchorPoint(), Vec3::Zero);
        FollowAnchor(centre);
        AtEnd([this, centre] {
            EndRings();
            EndEffect(centre, true);
        });
        Handle(RoleValueType::LastHarm, ValueHandleType::PecentChange, {this, &GuardRings::HandleHurt});
        Raise(RoleStateValue::BaTi);
        Refill();
    }
    void ResetState() override {
        BuffBase::ResetState();
        Refill();
    }
    virtual void OnHit() {}
    virtual bool RingsFade() const = 0;

    void CreatRings() {
        constexpr int MostShown = 64; // the number comes from a table
        const Vec3 offset = Vec3::Up * LocalData().buffData5;
        for (int i = 0, count = std::min(IntValue(1), MostShown); i < count; ++i) {
            const Vec3 angles{0, 360.0f / static_cast<float>(count) * static_cast<float>(i), 0};
            const int ring = Man::Effect()->CreatEffect(LocalData().buffEffect1, _role->Position() + offset, angles);
            if (EffectObject* effect = FindEffect(ring)) {
                effect->SetFollowTrans(&_role->Body().TransObj(), offset, false);
                rings_.push_back(ring);
            }
        }
    }
    void EndRings() {
        for (const int ring : std::exchange(rings_, {})) EndEffect(ring, true);
    }

private:
    void Refill() {
        ringsLeft_ = IntValue(1);
        hitsLeft_ = IntValue(2);
    }
    float HandleHurt(Role&, float, float, std::span<const base::Variant>) {
        if (ringsLeft_ == 0) return 1;
        for (const int ring : rings_)
            if (EffectObject* effect = FindEffect(ring)) effect->SendEffectMessage("StartHighLight", {}, true);
        if (--hitsLeft_ == 0) BreakRing();
        const float factor = Value(3);
        OnHit();
        return factor;
    }
    void BreakRing() {
        hitsLeft_ = IntValue(2);
        isFinished |= --ringsLeft_ == 0;
        if (rings_.empty()) return;
        EndEffect(rings_.front(), RingsFade());
        rings_.erase(rings_.begin());
    }

    std::vector<int> rings_; // unique ids of their effects
    int ringsLeft_ = 0, hitsLeft_ = 0;
};

class BuffShouBeiStrong : public GuardRings {
    void ResetState() override {
        GuardRings::ResetState();
        EndRings();
        CreatRings();
    }
    bool RingsFade() const override { return false; }
};

/// Strikes back as well: at most once in so many seconds, the radius, the share of the attack, a fixed harm.
class BuffFuWenShouBeiStrong : public WithValues<7, GuardRings> {
    void Active() override {
        GuardRings::Active();
        mLastAOETime.reset();
    }
    void OnHit() override {
        const float now = engine::Time::Now();
        // Noted first, and never twice in a frame: the one that it strikes may wear the same rings.
        if (mLastAOETime && (now == *mLastAOETime || now - *mLastAOETime < Value(4))) return;
        mLastAOETime = now;
        Man::Effect()->SimpleCreatEffect(LocalData().buffEffect3, AnchorPoint(), Vec3::Zero);
        HarmAround(Value(5), Value(6), Value(7));
    }
    bool RingsFade() const override { return true; }

    std::optional<float> mLastAOETime;
};

/// Swallows harm, and explodes if it lasts to its end: how much it holds, the explosion's share of the attack.
class BuffLieYanZhiLi : public WithValues<2> {
protected:
    virtual void Explode() {
        RemoveAtAnchor(LocalData().buffEffect1);
        Man::Effect()->SimpleCreatEffect(LocalData().buffEffect2, _role->Position(), Vec3::Zero);
        const HarmInfo::Ptr info = _role->CreatHarmInfo();
        info->harmSourcePoint = _role->Position();
        info->harmPer = Value(2);
        info->harmType = HarmType::Skill;
        info->hitType = HitType::Normal;
        info->skillID = mSkillID;
        info->skillAtt = std::make_shared<SkillAttObject>(); // without any it would do no harm
        Battle::Harm(info, EnemiesInReach());
    }
    TargetList EnemiesInReach() const {
        return TargetCollector::Instance().FindEnemy(*_role, LocalData().buffData5, 0);
    }

private:
    void Active() override {
        BuffBase::Active();
        Handle(RoleValueType::LastHarm, ValueHandleType::SetChange, {this, &BuffLieYanZhiLi::AbsorbHarm});
        ShowAtAnchor(LocalData().buffEffect1);
        curentAbsorbHarm = 0;
    }
    void ResetState() override {
        BuffBase::ResetState();
        curentAbsorbHarm = 0;
    }
    void OnTimeEnd() override { Explode(); }

    float AbsorbHarm(Role&, float, float harm, std::span<const base::Variant> pars) {
        const float room = Value(1) - curentAbsorbHarm;
        if (room <= 0) return harm;
        curentAbsorbHarm = harm < room ? curentAbsorbHarm + harm : Value(1);
        isFinished |= harm >= room;
        if (const HarmInfo* info = HarmOf(pars); info && info->harmSourcePoint != Vec3::Zero) {
            const Vec3 toward = info->harmSourcePoint - _role->Position();
            FollowAnchor(Man::Effect()->CreatEffect(LocalData().buffEffect3, AnchorPoint(),
                                                    base::Quat::Look(Horizontal(toward))));
        }
        return std::max(harm - room, 0.0f);
    }

    float curentAbsorbHarm = 0;
};

/// Its explosion dazes, for the seconds of value 4.
class BuffLieYanZhiLi2 : public WithValues<4, BuffLieYanZhiLi> {
    void Explode() override {
        BuffInfo daze(BuffDefine::DazzyBuff, Source());
        daze.allValue = {Value(4)};
        Battle::AddBuff(daze, EnemiesInReach());
        BuffLieYanZhiLi::Explode();
    }
};

} // namespace

void RegisterShieldBuffs() {
    RegisterBuff<BuffShouBeiStrong>("BuffShouBeiStrong");
    RegisterBuff<BuffFuWenShouBeiStrong>("BuffFuWenShouBeiStrong");
    RegisterBuff<BuffLieYanZhiLi>("BuffLieYanZhiLi");
    RegisterBuff<BuffLieYanZhiLi2>("BuffLieYanZhiLi2");
}
