// A call for dragons, the body of a giant, and a strike of light.

#include "world/behaviour/RoleBehaviour.h"
#include "world/content/skills/staged/PacedSkill.h"
#include "world/roles/FightTools.h"
#include "world/roles/RolePartner.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillAttObject.h"

namespace {

// One skill summons dragons, one gives the caster another body for a time and ends it with a
// blast, and one sweeps a sphere forward once. Each starts a clip in Active and does its work, or
// begins it, in a function that the fire of that clip calls. The first two outlast their clip and
// run on timers until they set the end themselves. What they leave in the world, such as dragons,
// body, buffs and zoom, is taken back in TidyUp or through AtEnd, so the order of the normal
// course doesn't matter for it.
struct SkillJuLongHaoJiaoData : SkillLogicBaseData {
    int callCount = 0, dragonID = 0;
    float dragonLifetime = 0; // from when the last one has come

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("callCount", callCount);
        v("dragonID", dragonID);
        v("dragonLifetime", dragonLifetime);
    }
};

/// Dragons come to a circle around the caster, as far as there is a way, and fight with its strength.
class SkillJuLongHaoJiao final : public WithRow<SkillJuLongHaoJiaoData, PacedSkill> {
    void Active() override {
        PacedSkill::Active();
        // The dragons stay longer than the clip, so the end is left to isFinished, which
        // CreateDragon sets after their lifetime.
        animationOverEnd = false;
        TurningStage().OnFire(&SkillJuLongHaoJiao::Call).Start();
    }

    void OnUpdate() override { StepLastCast(); }
    void TidyUp() override { KillAll(mFriendList); }

    // Asks for a path to each place on the circle and lets the answer create the dragon, so the
    // dragons may come one by one. An empty path brings none.
    void Call() {
        const auto arrive =
            InThisUse([this](const std::vector<Vec3>& path, float /*length*/, const base::Variant& /*par*/) {
                // Only x and z come from the end of the path. The height is the caster's own plus
                // 1, read when the path arrives.
                if (!path.empty()) CreateDragon({path.back().x, Position().y + 1, path.back().z});
            });
        for (int i = 0; i < _data->callCount; ++i) { // to the right and the left by turns
            // With a callCount of 4 the angles are 0, -90, 180 and -270, which are the four
            // quarters of the circle. The division stands inside the loop, so a callCount of 0
            // never gets to it.
            const float angle = static_cast<float>(i % 2 == 0 ? i : -i) * 360 / static_cast<float>(_data->callCount);
            Man::PointFinderMng()->StartFind(Position(), Position() + Turned(Forward(), angle) * AttackRange(0), arrive,
                                             false);
        }
    }

    void CreateDragon(Vec3 place) {
        Role* dragon = _role->Partner().CreatChild(_data->dragonID, place, Angles(), true);
        if (!dragon) return;
        dragon->Partner().SetLeader(_role);
        // Listed as soon as it exists, because TidyUp kills what is in this list.
        mFriendList.emplace_back(dragon);
        RoleSkill* skills = dragon->Skill();
        // A dragon without a RoleSkill skips the loop and still gets the attributes below.
        for (std::size_t i = 0; skills && i < skills->NormalSkills().size(); ++i) {
            std::vector<float> values = ValuesLedBy(i);
            // The third value takes the place of the second if it is set: {50, 10, 30, 5} becomes
            // {50, 30, 30, 5}. Shorter lists stay as they are.
            if (values.size() >= 4 && values[2] > 0) values[1] = values[2];
            skills->SetSkillAtt(skills->NormalSkills()[i], std::move(values));
        }
        LendAttributes(*dragon, 1);
        // Only the dragon that completes the number starts the timer. With a callCount of 4, the
        // first three just join the list, and the lifetime of all runs from the fourth.
        if (std::ssize(mFriendList) == _data->callCount) After(_data->dragonLifetime, [this] { isFinished = true; });
    }

    Roles mFriendList;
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
        v("buffID", buffID);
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
class SkillJuShiFuShen final : public WithRow<SkillJuShiFuShenData, PacedSkill> {
    // Casting lasts until the first clip fires, Giant until the time is up, and Closing until the
    // last clip is over.
    enum { Casting, Giant, Closing };

    // Both are read once and kept, so values that change during a use don't reach them. The first
    // lengthens the giant's time: a totalTime of 10 and a value of 5 make 15 seconds.
    void Init(Role& role) override {
        PacedSkill::Init(role);
        m_Additionaltime = SkillValue(SkillAttObject::AttackValueIndex);
        m_BoomHurt = SkillValue(0);
    }

    void Active() override {
        PacedSkill::Active();
        animationOverEnd = false;
        m_TimeCount = m_timer = 0;
        const auto show = [this] { FadeAtEnd(ShowEffect(_data->effectID, Position())); };
        // The state changes with the request for the body, not with its arrival in OnChanged, so
        // the giant's time already runs while the body is on its way.
        const auto change = [this] {
            state = Giant;
            TakeBody(_data->monsterId, Bind(&SkillJuShiFuShen::OnChanged));
        };
        Stage(0).AutoFire().At(_data->delayTime, show).OnFire(change).Start();
    }

    // Called when the body has changed. The effect is tied to the transform of the body, and the
    // attacks get their values here, so neither can be done in Active.
    void OnChanged() {
        using enum RoleStateValue;
        RaiseStates({ForbiddenSkill, ForbiddenChuJue, BaTi, ForbiddenChangeWeapon});
        for (const int buff : _data->buffID) AddBuff(buff, Caster());
        spellFinished = true;
        m_EffectFuShiid = ShowEffect(_data->effectFuShiID, Position());
        // The handle may lead to no effect, and then there is nothing to tie to the body.
        if (EffectObject* effect = Man::Effect()->GetEffectByUniqueID(m_EffectFuShiid))
            effect->SetFollowTrans(base::Ref<Common::ITransformObject>(&_role->Body().TransObj()),
                                   Vec3(_data->firePosOffset), false);
        LendValuesToAttacks(*_role);
    }

    void OnUpdate() override {
        // No return here: if this step fires the clip, the state is Giant by the time it is tested
        // below, and the time begins to count in the same update.
        if (state == Casting) {
            Spell().UpdateTimeEvent();
            Spell().Update();
        }
        if (state == Closing) return StepCast() ? Blast() : void();
        if (state != Giant || !enable) return;
        // The end comes before the aura, so the update that closes the skill brings no further hit
        // of it.
        if ((m_TimeCount += DeltaTime()) >= _data->totalTime + m_Additionaltime) return Close();
        if ((m_timer += DeltaTime()) >= _data->hitTimeCount) Aura();
    }

    // The centre lies half the body's height above Position, 3 up for a height of 6. Height and
    // place are read at each call, so the sphere follows the giant and fits its size.
    TargetList EnemiesInSphere(float radius) const {
        const Vec3 middle = Position() + Vec3::Up * (_role->Body().BodyHeight() / 2);
        return TargetCollector::Instance().FindTargetBySphere(*_role, middle, radius, CheckTargetType::Enemy);
    }

    void Aura() {
        // Set to 0 and not lowered by the interval, so two hits are never closer than
        // hitTimeCount. With an interval of 0.5 and updates of 0.2, a hit comes every 0.6 seconds.
        m_timer = 0;
        const HarmInfo::Ptr harm = CreatSkillHarmInfo();
        harm->harmPer = SkillValue(SecondOwn);
        harm->hitType = HitType::None;
        harm->useHitHightLight = false;
        harm->shakeID = 0;
        harm->hitEffectID = _data->hurtEffectID;
        // One search serves both calls, so the buff is offered to the same enemies as the harm,
        // whatever the harm does to them.
        const TargetList enemies = EnemiesInSphere(_data->areaRadius);
        Battle::Harm(harm, enemies);
        AddBuff(_data->harmBuffID, enemies);
    }

    void Close() {
        // Set before Stop, which can end the use from within. An update that still came would then
        // find the giant's time closed.
        state = Closing;
        _role->Behavior().Stop(false);
        if (!enable) return; // the body never came, and the cast has taken the use along
        RaiseStates({RoleStateValue::Under_Control});
        EndEffect(m_EffectFuShiid);
        const auto show = [this] { FadeAtEnd(ShowEffect(_data->effectBoomID, Position())); };
        // The effect comes at delayTimeback, but the harm waits for the end of the clip, when
        // OnUpdate calls Blast.
        Stage(1).AutoFire().FireAt(_data->delayTimeback).OnFire(show).Start();
        Battle::StartZoom(_role.Get(), _data->camDistance, _data->camSpeed, engine::EaseType::easeOutCubic);
        // Tied to the end of the use and not to Blast, so a use that is broken off during the last
        // clip gives the zoom back too.
        AtEnd(Bind([this] { Battle::StopZoom(_role.Get()); }));
    }

    void Blast() {
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        // The value kept by Init replaces the one that the harm was created with.
        harm->harmPer = m_BoomHurt;
        Battle::Harm(harm, EnemiesInSphere(_data->areaHitRadius));
        SetFinished();
    }

    void TidyUp() override {
        // Effect and buffs came along with the body in OnChanged. If there is no body to return,
        // there is nothing of them to undo.
        if (!ReturnBody()) return;
        EndEffect(m_EffectFuShiid, false);
        for (const int buff : _data->buffID) Battle::RemoveBuff(Caster(), buff);
    }

    float m_TimeCount = 0, m_timer = 0;
    float m_Additionaltime = 0, m_BoomHurt = 0; // as the skill had them at first
    int m_EffectFuShiid = EffectManager::INVALID;
};

struct SkillLightAttackData : SkillLogicBaseData {
    // The length is the way that the sphere travels, and the radius is its size.
    float length = 0, radius = 0;
    int effectID = 0, effectPointType = 0;
    float fireTime = 0;
    Float3 deltaVect, deltaRot; // of the effect, from its point

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("length", length);
        v("radius", radius);
        v("effectID", effectID);
        v("effectPointType", effectPointType);
        v("fireTime", fireTime);
        v("deltaVect", deltaVect);
        v("deltaRot", deltaRot);
    }
};

/// Harms what a sphere meets on its way forward.
class SkillLightAttack final : public WithRow<SkillLightAttackData, PacedSkill> {
    void Active() override {
        PacedSkill::Active();
        TurningStage()
            .AtTarget()
            .FireAt(_data->fireTime)
            .AutoAll()
            .FireAfterRotate()
            .OnFire(&SkillLightAttack::Strike)
            .Start();
    }

    void OnUpdate() override {
        if (StepCast()) SetFinished();
    }

    // Picture and harm start from different places: the effect from a point on the body, the
    // sphere from the caster's position along its forward direction. A change to the offsets of
    // the effect doesn't move the harm.
    void Strike() {
        const TransformObject& point =
            _role->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->effectPointType));
        // TransformPoint takes the offset in the point's own space, so it turns with the body. The
        // rotation is simply added to the angles.
        ShowEffect(_data->effectID, point.TransformPoint(Vec3(_data->deltaVect)),
                   point.EulerAngles() + Vec3(_data->deltaRot));
        Battle::Harm(CreatSkillHarmInfo(0), FightTools::FindEnemyTargetBySphereCast(*_role, Position(), Forward(),
                                                                                    _data->radius, _data->length));
    }
};

} // namespace

void paced::RegisterDragonAndGiantSkills() {
    RegisterSkill<SkillJuLongHaoJiao>("SkillJuLongHaoJiao");
    RegisterSkill<SkillJuShiFuShen>("SkillJuShiFuShen");
    RegisterSkill<SkillLightAttack>("SkillLightAttack");
}
