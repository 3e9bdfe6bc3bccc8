// Buffs that take control of their role. The values that each reads follow the life, from index 1 on.

#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "media/visuals/MaterialAdder.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleRotation.h"
#include "world/buffs/Register.h"
#include "world/motion/RoleActionPushes.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

namespace {

constexpr std::string_view HitClip = "shouji", FloatingHitClip = "fukongshouji";

/// A finisher, a quick-time event or a story has the role, and nothing else may hold or move it. Levels may, where they
/// have only made it invincible and no target.
bool IsTaken(const Role& role) {
    const RoleBehaviour& behaviour = role.Behavior();
    return role.IsInStoryMod() || behaviour.IsState<BeControledState>() || behaviour.IsState<ChuJueWait>() ||
           behaviour.IsState<BeChuJue>() || behaviour.IsState<ChuJue>();
}

/// A buff that controls its role, as long as nothing stronger does.
template<class Base>
class Holding : public Base {
public:
    bool Available() const override { return !IsTaken(*this->_role) && Base::Available(); }
    void UpdateBuff() final { IsTaken(*this->_role) ? void(this->isFinished = true) : Control(); }

protected:
    /// In each frame.
    virtual void Control() {}

    /// Holds the role in a behaviour state.
    template<class State>
    void HoldIn(RoleStateValue mark) {
        LetGoAtEnd<State>(mark);
        this->_role->Behavior().template Start<State>();
    }
    template<class State>
    void LetGoAtEnd(RoleStateValue mark) {
        Role* role = this->_role;
        this->Raise(mark);
        this->AtEnd([role, mark] {
            RoleBehaviour& behaviour = role->Behavior();
            if (role->GetStateValue(mark) || !behaviour.IsState<State>()) return; // another buff holds it there, too
            behaviour.Stop(false);
            const bool isDazed = role->GetStateValue(RoleStateValue::Dazing); // the frost has cut into that
            if (isDazed && !role->Motion().IsFly()) behaviour.Start<Daze>();
        });
    }
    void Freeze() {
        this->AtEnd([this] { this->_role->Body().RecoverBodyMaterial(); });
        HoldIn<Frozen>(RoleStateValue::Frozen);
    }
    /// The buff ends when something stronger has taken the role over.
    void StayFrozen() {
        if (!this->_role->Behavior().template IsState<Frozen>()) this->isFinished = true;
        this->_role->Body().SetBodyMaterial(BODY_MATREIAL_TYPE::ICE);
    }
};

/// Not for roles that nothing moves.
class ControlBuff : public Holding<BuffBase> {
public:
    bool Available() const override {
        return Holding::Available() && !_role->GetStateValue(RoleStateValue::Static) && !IsBaTi();
    }

protected:
    bool IsBaTi() const {
        return _role->GetStateValue(RoleStateValue::BaTi) || _role->Attribute().GetAttrByIndex(EnumComAttr_BATI) > 0;
    }
    /// Standing and running then play their own clip again, on the ground.
    void LeavePoseAtEnd(std::string_view clip) {
        AtEnd([this, clip] {
            _role->Motion().ComeDown();
            if (_role->Animation().IsPlaying(clip)) _role->OnEvent(EventNotify::PoseChange);
        });
    }
};

class BuffFrozen : public ControlBuff {
    void Active() override {
        BuffBase::Active();
        Overlay(0.3f, 0.5f);
        Freeze();
    }
    void Control() override { StayFrozen(); }
};

/// Whoever was launched comes down first, and reels for what is left of it.
class BuffDaze : public ControlBuff {
    void Active() override {
        BuffBase::Active();
        RoleBody& body = _role->Body();
        const int stars =
            body.BindEffect(LocalData().buffEffect1, CHILD_EFFECT_POINT::TOP, Vec3::Up * body.HeightScale());
        AtEnd([stars] { EndEffect(stars); });
        LetGoAtEnd<Daze>(RoleStateValue::Dazing);
        const bool isHit = _role->GetStateValue(RoleStateValue::Hit_Flying);
        comesDown_ = HasTakenOff() && (isHit || _role->Motion().IsThrown());
        if (!comesDown_) return Reel();
        if (!isHit) _role->Behavior().Stop(false); // it may have begun something since it thawed in the air
        // Also when a frost ends in the air, and nobody holds the role.
        for (const auto act :
             {RoleStateValue::ForbiddenMove, RoleStateValue::ForbiddenAttack, RoleStateValue::ForbiddenSkill})
            Raise(act);
    }
    void Control() override {
        const bool isHeld = _role->GetStateValue(RoleStateValue::Under_Control) &&
                            !_role->GetStateValue(RoleStateValue::Under_Hit_Control);
        if (isHeld) return;
        if (_role->Motion().IsFly())
            comesDown_ = true;
        else if (comesDown_)
            Reel();
    }
    /// In the frame of its launch nobody has left the ground yet. Then the stun begins at once, as on the ground.
    bool HasTakenOff() const {
        constexpr float Lift = 0.1f;
        const RoleMotion& motion = _role->Motion();
        return motion.IsFly() && (motion.IsFalling() || _role->Position().y > motion.GetMapHeight() + Lift);
    }
    void Reel() {
        comesDown_ = false;
        _role->Behavior().Start<Daze>();
    }

    bool comesDown_ = false;
};

/// Pulls its role to a point: speed, x, y, z. A daze holds its role on the spot against all but this.
class BuffCyclone : public WithValues<4, ControlBuff> {
    bool Available() const override {
        return _role->GetStateValue(RoleStateValue::Dazing) ? Holding::Available() && !IsBaTi()
                                                            : ControlBuff::Available();
    }
    void Active() override {
        BuffBase::Active();
        LeavePoseAtEnd(FloatingHitClip);
    }
    void Control() override {
        Vec3 way = VectorValue(2) - _role->Position();
        if (way == Vec3::Zero) return;
        const bool isReeling = _role->Behavior().IsState<Daze>();
        if (const float step = engine::Time::Delta() * Value(1); way.SquaredLength() > step * step) {
            way = way.Normalized() * step;
            if (!isReeling) _role->Animation().PlayAnimation(FloatingHitClip, 0, 1, true);
        }
        if (isReeling) _role->SetStateValue(RoleStateValue::Static, false); // only what the daze has raised
        _role->Motion().Move(way);
        if (isReeling) _role->SetStateValue(RoleStateValue::Static, true);
    }
};

/// Pushes its role, ever more slowly, by x, y, z in the course of its life.
class BuffDragRole : public WithValues<3, ControlBuff> {
    bool Available() const override {
        return ControlBuff::Available() && !_role->GetStateValue(RoleStateValue::Not_Targetable);
    }
    void Active() override {
        BuffBase::Active();
        _role->Rotate().StopRotate();
        _role->LookAt(_role->Position() - VectorValue(1));
        _role->Behavior().Stop(false);
        Push();
    }
    void ResetState() override {
        BuffBase::ResetState();
        Push();
    }
    void Control() override { _role->GetAction<RoleActionGragMove>().Update(); }

    void Push() {
        auto& slide = _role->GetAction<RoleActionGragMove>();
        slide.SetValue(VectorValue(1), VectorValue(1).Length(), lifeTime);
        slide.Active();
        _role->Animation().PlayAnimation(HitClip, 0.1f, 1, true, CallBack::Guarded(_role, [role = _role] {
                                             role->Animation().PlayAnimation(role->Data().ModeData.idleAni, 0.1f, 1,
                                                                             true);
                                         }));
    }
};

/// Drags its role after another one: the millions of that one's id, an offset x, y, z, a speed, the rest of the id.
class BuffDragToTarget : public WithValues<6, ControlBuff> {
    void Active() override {
        BuffBase::Active();
        _role->Animation().PlayAnimation(HitClip, 0, 1, true);
        LeavePoseAtEnd(HitClip);
        Follow(true);
    }
    void ResetState() override {
        BuffBase::ResetState();
        Follow(false);
    }
    void Control() override {
        if (followed_) _role->GetAction<RoleActionDragToTarget>().Update();
    }

    void Follow(bool isNew) {
        auto& drag = _role->GetAction<RoleActionDragToTarget>();
        const base::Ref<Role> before = isNew ? nullptr : drag.Target();
        drag.ClearTempData();
        followed_ = Man::Roles()->FindRole(static_cast<std::uint32_t>(IntValue(1)) * 1'000'000 +
                                           static_cast<std::uint32_t>(IntValue(6)));
        if (!followed_) return ClientLogic::Debug::LogWarning("target is null");
        drag.SetFollowTrans(*followed_, VectorValue(2), Value(5));
        if (followed_ != before) drag.Active(); // else it goes on holding whom it has reached
    }

    base::Ref<Role> followed_;
};

/// Slows its role step by step, then freezes it: the seconds of slowing, the share of the speed that goes.
class BuffLateFrozen : public WithValues<2, ControlBuff> {
    static constexpr float StepTime = 0.1f, FreezeTime = 0.5f;
    enum class Actstate { start, hanchuang, bingkuai };

    void Active() override {
        steps_ = 0;
        BuffBase::Active();
        m_time = m_timespan = 0;
        m_state = Actstate::start;
        m_deltaspeed = WholeChange(EnumComAttr_SELF_MOVESPEEDRATE_REFIX, EnumComAttr_TARGET_MOVESPEEDRATE_REFIX);
        m_deltaattspeed = WholeChange(EnumComAttr_SELF_ATTACKSPEEDRATE_REFIX, EnumComAttr_TARGET_ATTACKSPEEDRATE_REFIX);
        ShowAtAnchor(LocalData().buffEffect1);
    }
    void ApplyAtts() override {
        const float share = steps_ * StepTime / Value(1);
        ChangeAtt(EnumComAttr_TARGET_MOVESPEEDRATE_REFIX, m_deltaspeed * share);
        ChangeAtt(EnumComAttr_TARGET_ATTACKSPEEDRATE_REFIX, m_deltaattspeed * share);
    }
    void Control() override {
        const float slowingTime = Value(1);
        m_time += engine::Time::Delta();
        m_timespan += engine::Time::Delta();
        if (m_state == Actstate::start) {
            const int material = LocalData().buffRes1;
            // Without an end of its own, which another buff with that overlay would get, too.
            _role->Body().AddMaterial(MaterialFadetype::Float, "_Alpha", material, 0, slowingTime, 1, 0, 1);
            EndsOverlay(material, 1);
            m_state = Actstate::hanchuang;
        }
        if (m_state == Actstate::hanchuang && m_time >= slowingTime) {
            m_state = Actstate::bingkuai;
            ShowAtAnchor(LocalData().buffEffect2);
            Freeze();
        } else if (m_state == Actstate::hanchuang && m_timespan >= StepTime) {
            m_timespan -= StepTime;
            ++steps_;
            RenewAtts();
        }
        if (IsActive() && m_state == Actstate::bingkuai && m_time >= slowingTime + FreezeTime) StayFrozen();
    }

    /// Of the rate that others put on the role, so that with its own one the wanted share of its speed is left.
    float WholeChange(EnumComAttr ownRate, EnumComAttr othersRate) const {
        const RoleAttribute& attributes = _role->Attribute();
        const float rate = attributes.GetFlowAttr(ownRate), speed = (2 * rate + 1) / (rate + 1), left = 1 - Value(2);
        return (speed - left) / (left + 1 - speed) - attributes.GetFlowAttr(othersRate);
    }

    Actstate m_state = Actstate::start;
    float m_time = 0, m_timespan = 0;
    float m_deltaspeed = 0, m_deltaattspeed = 0;
    float steps_ = 0;
};

/// A chill that stacks until it freezes: the slowing of each stack, the stacks that freeze, the seconds of the frost.
class BuffJuShiBingShuang : public WithValues<3, Holding<BuffLoopEffect>> {
    void Active() override {
        mIsFrozen = false;
        mLayerCount = 1;
        BuffLoopEffect::Active();
    }
    void ApplyAtts() override {
        BuffLoopEffect::ApplyAtts();
        if (!mIsFrozen) ChangeAtt(EnumComAttr_SELF_MOVESPEEDRATE_REFIX, Value(1) * static_cast<float>(mLayerCount));
    }
    void ResetState() override {
        if (mIsFrozen) {
            SetLife(Value(3)); // new values bring the life of the chill with them
            return;
        }
        BuffBase::ResetState();
        mIsFrozen = ++mLayerCount >= IntValue(2);
        RenewAtts();
        if (!mIsFrozen) return;
        SetLife(Value(3));
        Overlay(0.3f, 0.5f);
        Freeze();
    }

    int mLayerCount = 0;
    bool mIsFrozen = false;
};

} // namespace

void RegisterControlBuffs() {
    RegisterBuff<BuffFrozen>("BuffFrozen");
    RegisterBuff<BuffDaze>("BuffDaze");
    RegisterBuff<BuffCyclone>("BuffCyclone");
    RegisterBuff<BuffDragRole>("BuffDragRole");
    RegisterBuff<BuffDragToTarget>("BuffDragToTarget");
    RegisterBuff<BuffLateFrozen>("BuffLateFrozen");
    RegisterBuff<BuffJuShiBingShuang>("BuffJuShiBingShuang");
}
