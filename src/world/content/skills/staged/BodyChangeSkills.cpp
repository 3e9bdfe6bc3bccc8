// The caster fights in another body for a time.

#include "media/effects/EffectManager.h"
#include "script/host/UIEventManager.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Summons.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"

using base::Vec3;

namespace {

/// Takes the looks of another row.
class BodyChangeSkill : public StagedSkill {
protected:
    /// In the new body, unless the use has ended before that has come.
    virtual void OnChanged() = 0;
    /// Back in its own.
    virtual void OnReturned() = 0;

    void TakeBody(int roleID) {
        const auto onLoaded = [this](CObjectLoadAsyn::EReturn result, CObjectLoadAsyn&) {
            if (result != CObjectLoadAsyn::EReturn::Success) return;
            EndOthers();
            isBianshenOver = true;
            SpellSuccessHandle();
            OnChanged();
        };
        const base::Ref loader = _role->ChangeToOtherRole(roleID, InThisUse(onLoaded));
        if (!loader) return;
        // A body that came after the use would stay for good.
        AtEnd([role = _role, loader, model = loader->TaskID()] {
            if (loader && loader->State() == CObjectLoadAsyn::EState::Loading && loader->TaskID() == model)
                role->StayAsItIs();
        });
    }

private:
    /// A role has one body at a time. They give back what they have lent, and leave the body to this one.
    void EndOthers() {
        const RoleSkill* skills = _role->Skill();
        for (const auto& instance : skills ? skills->RunningSkills() : RoleSkill::Instances())
            if (auto* other = dynamic_cast<BodyChangeSkill*>(instance->OrignSkill());
                other && other->isBianshenOver && other != this) {
                other->isReplaced_ = true;
                instance->Stop();
            }
    }
    void TidyUp() final {
        if (!std::exchange(isBianshenOver, false)) return;
        if (!std::exchange(isReplaced_, false)) _role->RecoverOldBody();
        OnReturned();
    }

    bool isBianshenOver = false;
    bool isReplaced_ = false;
};

struct SkillWangZheFuShenData : SkillLogicBaseData {
    float totalTime = 0;
    int monsterId = 0;
    int effectID = 0, effectBackID = 0; // at the change, and at the change back
    float delayTime = 0;
    int buffID = 0;
    float delayTimeback = 0; // adds to its time

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("totalTime", totalTime);
        v("monsterId", monsterId);
        v("effectID", effectID);
        v("effectBackID", effectBackID);
        v("delayTime", delayTime);
        v("buffID", buffID);
        v("delayTimeback", delayTimeback);
    }
};

/// The caster fights in another body for a time, with this skill's values in its normal attacks.
class SkillWangZheFuShen final : public WithRow<SkillWangZheFuShenData, BodyChangeSkill> {
    enum { Asking, Changed };

    void Init(Role& role) override {
        StagedSkill::Init(role);
        m_Additionaltime = SkillValue(SkillAttObject::AttackValueIndex);
    }

    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        m_TimeCount = 0;
    }

    void OnUpdate() override {
        if (state == Asking) {
            state = Changed;
            TakeBody(_data->monsterId);
            EndEffect(std::exchange(m_Effectid, ShowEffect(_data->effectID, Position())));
        } else if ((m_TimeCount += DeltaTime()) >= _data->totalTime + m_Additionaltime + _data->delayTimeback) {
            isFinished = true;
        }
        spellFinished = true;
    }

    void OnChanged() override {
        TellScripts(true);
        RaiseStates({RoleStateValue::ForbiddenSkill, RoleStateValue::BaTi, RoleStateValue::ForbiddenChangeWeapon});
        AddBuff(_data->buffID, {_role});
        LendValues();
    }

    /// Until the use ends.
    void LendValues() {
        RoleSkill* skills = _role->Skill();
        for (const int attack : skills ? skills->NormalAttacks() : std::vector<int>())
            if (const auto own = skills->GetSkillAtt(attack))
                AtEnd(Bind([skills, attack, values = own->Values()] { skills->SetSkillAtt(attack, values); }));
        LendValuesToAttacks(*_role, controller->Att()->Values());
    }

    void OnReturned() override {
        ShowEffect(_data->effectBackID, Position());
        Battle::RemoveBuff({_role}, _data->buffID);
        TellScripts(false);
    }

    static void TellScripts(bool isChanged) {
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_SKILL_MODEL_CHANGE, isChanged);
    }

    float m_TimeCount = 0, m_Additionaltime = 0;
    int m_Effectid = EffectManager::INVALID;
};

struct SkillJuShiFuShenData : SkillLogicBaseData {
    float totalTime = 0;
    int monsterId = 0;
    int effectID = 0, effectBoomID = 0; // in the first clip, and in the last
    float delayTime = 0;                // the share of the first clip at which its effect comes
    std::vector<int> buffID;
    float delayTimeback = 0; // the same for the last
    float areaRadius = 0;    // of the aura
    int effectFuShiID = 0;   // follows the giant
    Float3 firePosOffset;
    float hitTimeCount = 0; // between two hits of the aura
    Float3 areaPosOffset;
    float areaHitRadius = 0;              // of the blast
    int harmBuffID = 0, hurtEffectID = 0; // of the aura
    float camDistance = 0, camSpeed = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("totalTime", totalTime);
        v("monsterId", monsterId);
        v("effectID", effectID);
        v("effectBoomID", effectBoomID);
        v("delayTime", delayTime);
        v("buffID", buffID, base::StoredArray());
        v("delayTimeback", delayTimeback);
        v("areaRadius", areaRadius);
        v("effectFuShiID", effectFuShiID);
        v("firePosOffset", firePosOffset);
        v("hitTimeCount", hitTimeCount);
        v("areaPosOffset", areaPosOffset);
        v("areaHitRadius", areaHitRadius);
        v("harmBuffID", harmBuffID);
        v("hurtEffectID", hurtEffectID);
        v("camDistance", camDistance);
        v("camSpeed", camSpeed);
    }
};

/// The caster is a giant for a time, with an aura that has the second of the skill's own values. It ends in a blast.
/// The normal attacks take the skill's values, and keep them afterwards.
class SkillJuShiFuShen final : public WithRow<SkillJuShiFuShenData, BodyChangeSkill> {
    enum { Casting, Giant, Closing };

    void Init(Role& role) override {
        StagedSkill::Init(role);
        m_Additionaltime = SkillValue(SkillAttObject::AttackValueIndex);
        m_BoomHurt = SkillValue(0);
    }

    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        m_TimeCount = m_timer = 0;
        const auto show = [this] { FadeAtEnd(ShowEffect(_data->effectID, Position())); };
        const auto change = [this] {
            state = Giant;
            TakeBody(_data->monsterId);
        };
        Stage(0).AutoFire().At(_data->delayTime, show).OnFire(change).Start();
    }

    void OnChanged() override {
        using enum RoleStateValue;
        RaiseStates({ForbiddenSkill, ForbiddenChuJue, BaTi, ForbiddenChangeWeapon});
        for (const int buff : _data->buffID) AddBuff(buff, {_role});
        spellFinished = true;
        m_EffectFuShiid = ShowEffect(_data->effectFuShiID, Position());
        if (EffectObject* effect = FindEffect(m_EffectFuShiid))
            effect->SetFollowTrans(base::Ref<Common::ITransformObject>(&_role->Body().TransObj()),
                                   Vec3(_data->firePosOffset), false);
        LendValuesToAttacks(*_role, controller->Att()->Values()); // for good, or until they are read anew
    }

    void OnUpdate() override {
        if (state == Casting) {
            Spell().UpdateTimeEvent();
            Spell().Update();
        }
        // He is in no cast any more, so whatever takes his clip doesn't end the use.
        if (state == Closing)
            return StepCast() || _role->Animation().IsVEnding(_baseLogicData->animationName.at(1)) ? Blast() : void();
        if (state != Giant || !enable) return;
        if ((m_TimeCount += DeltaTime()) >= _data->totalTime + m_Additionaltime) return Close();
        if ((m_timer += DeltaTime()) >= _data->hitTimeCount) Aura();
    }

    bool OutlastsCast() override { return state != Casting; }

    TargetList EnemiesWithin(float radius) const {
        return EnemiesInSphere(Position() + Vec3::Up * (_role->Body().BodyHeight() / 2), radius);
    }

    void Aura() {
        m_timer = 0;
        const HarmInfo::Ptr harm = CreatSkillHarmInfo();
        harm->harmPer = SkillValue(SecondOwn);
        harm->hitType = HitType::None;
        harm->useHitHightLight = false;
        harm->shakeID = 0;
        harm->hitEffectID = _data->hurtEffectID;
        const TargetList enemies = EnemiesWithin(_data->areaRadius);
        Battle::Harm(harm, enemies);
        AddBuff(_data->harmBuffID, enemies);
    }

    void Close() {
        state = Closing;
        _role->Behavior().Stop(false);
        if (!enable) return; // the body never came, and the cast has taken the use along
        RaiseStates({RoleStateValue::Under_Control});
        EndEffect(m_EffectFuShiid);
        const auto show = [this] { FadeAtEnd(ShowEffect(_data->effectBoomID, Position())); };
        Stage(1).AutoFire().FireAt(_data->delayTimeback).OnFire(show).Start();
        const int zoom =
            Battle::StartZoom(_role.Get(), _data->camDistance, _data->camSpeed, engine::EaseType::easeOutCubic);
        AtEnd(Bind([this, zoom] { Battle::StopZoom(_role.Get(), zoom); }));
    }

    void Blast() {
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        harm->harmPer = m_BoomHurt;
        Battle::Harm(harm, EnemiesWithin(_data->areaHitRadius));
        SetFinished();
    }

    void OnReturned() override {
        EndEffect(m_EffectFuShiid, false);
        for (const int buff : _data->buffID) Battle::RemoveBuff({_role}, buff);
    }

    float m_TimeCount = 0, m_timer = 0;
    float m_Additionaltime = 0, m_BoomHurt = 0; // as the skill had them at first
    int m_EffectFuShiid = EffectManager::INVALID;
};

} // namespace

void RegisterBodyChangeSkills() {
    RegisterSkill<SkillWangZheFuShen>("SkillWangZheFuShen");
    RegisterSkill<SkillJuShiFuShen>("SkillJuShiFuShen");
}
