// Skills that tie the fate of one role to that of another.

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "media/visuals/LaserLauncher.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/LevelEvents.h"
#include "world/content/skills/PathSearch.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/areas/MagicLine.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"
#include "world/skills/SkillLogicBasePro.h"

using base::Vec3;
using ClientLogic::Debug;

namespace {

struct SkillZiBaoData : SkillLogicBaseData {
    float radius = 0;
    int explodeEffectID = 0, waitEffectID = 0;
    float waitTime = 0; // seconds from the fire to the explosion
    int bindType = 0, cameraShakeID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("radius", radius);
        v("explodeEffectID", explodeEffectID);
        v("waitEffectID", waitEffectID);
        v("waitTime", waitTime);
        v("bindType", bindType);
        v("cameraShakeID", cameraShakeID);
    }
};

/// Gives up nearly all its life in an explosion, and wins back what that takes from its enemies. Once the cast has
/// fired, a break doesn't stop it.
class SkillZiBao : public WithRow<SkillZiBaoData, SkillLogicBasePro> {
    // The share is taken from the present life, not from the full one: with 1000 left it costs 930
    // and leaves 70. The delay is in seconds.
    static constexpr float Sacrifice = 0.93f, HealDelay = 0.1f;

    void Active() override {
        SkillLogicBasePro::Active();
        // The heal starts from this value; GetHarmHandle adds the harm done to it.
        mCureValue = SkillValue(FirstOwn);
        // The clip may be over long before the explosion, so its end must not end the use.
        // OnSkillFinish does that instead.
        animationOverEnd = false;
        NextStage(0)
            .AutoFire()
            .AutoBack()
            .OnFire(&SkillZiBao::OnFireHandle)
            .Then([this] { spellFinished = true; })
            .Start();
    }
    void OnDestroy() override {
        // A use that is destroyed before OnSkillFinish would otherwise leave its handler on the
        // enemies.
        RemoveEvent();
        SkillLogicBasePro::OnDestroy();
    }

    void OnFireHandle() {
        EndEffect(m_WaitEffectid);
        m_WaitEffectid = BindEffect(*_role, _data->waitEffectID, {_data->bindType});
        Later(_data->waitTime, [this] { Explode(); });
    }
    // The order matters: first the sacrifice, which needs a caster that can be harmed, then the
    // listeners, and last the harm they are to report.
    void Explode() {
        EndEffect(m_WaitEffectid);
        ShowEffect(_data->explodeEffectID, Position());
        Battle::StartShake(_role.Get(), _data->cameraShakeID);
        SetRoleHp();
        // The sacrifice is dealt as ordinary harm with all that follows from it, so the caster may
        // no longer exist.
        if (!_role) return;
        // Set up before the search for targets, so that the use also ends, with the basic heal,
        // when nobody is near.
        Later(HealDelay, [this] { OnSkillFinish(); });
        const TargetList targets = EnemiesAround(Position(), _data->radius, UsualBand);
        if (targets.empty()) return;
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        RemoveEvent();
        for (const auto& target : targets) {
            Role* role = target->OwnerRole();
            // No listener for the invincible, since no harm is expected from them that could be
            // won back.
            if (!role || role->GetStateValue(RoleStateValue::Invincible)) continue;
            role->AddEvent(EventNotify::GetHarm, Bind(&SkillZiBao::GetHarmHandle));
            mTargets.emplace_back(role);
        }
        Battle::Harm(harm, targets);
    }
    /// In this order: the invincible take no harm.
    void SetRoleHp() {
        const HarmInfo::Ptr harm = _role->CreatHarmInfo();
        // The lower bound of 0 keeps a negative life from turning the sacrifice into a negative
        // harm.
        harm->harm = Sacrifice * std::max(_role->HP(), 0.0f);
        harm->harmType = HarmType::Pure;
        Battle::Harm(harm, {_role});
        // Goes through ValueChanger, so that RecoverAllStateValue in OnSkillFinish can take it
        // back.
        if (_role) ValueChanger.SetStateValue(RoleStateValue::Invincible, true);
    }
    void GetHarmHandle(EventNotify, Role&, const RoleEventParam* param) {
        const HarmInfo* harm = param ? param->ObjectParam.As<HarmInfo>() : nullptr;
        // Other harm may reach the same enemies while the handler is on them; only what this
        // caster deals with this skill counts. Starting at 50, harms of 100 and 80 make a heal of
        // 230.
        if (harm && harm->harmSourceObj.As<Role>() == _role.Get() && harm->skillID == BaseData().id)
            mCureValue += param->FloatParam;
    }
    // The one place where the use finishes: it heals, takes its handlers off the enemies and gives
    // up the invincibility.
    void OnSkillFinish() {
        CureSelf(mCureValue);
        RemoveEvent();
        ValueChanger.RecoverAllStateValue();
        isFinished = true;
    }
    void RemoveEvent() {
        // The list is emptied first, so a further call finds nothing to do, and enemies gone by
        // now are skipped. Removal relies on a new Bind of the same method matching the one that
        // was added.
        for (const auto& role : std::exchange(mTargets, {}))
            if (role) role->RmvEvent(EventNotify::GetHarm, Bind(&SkillZiBao::GetHarmHandle));
    }

    std::vector<base::Ref<Role>> mTargets; // that it listens to
    float mCureValue = 0;
    int m_WaitEffectid = -1;
};

struct SkillZhouShuData : SkillLogicBaseData {
    int bulletID = 0, firePointType = 0;
    Float3 firePointOffset, fireAngle;
    int monsterID = 0;  // of the puppet
    float distance = 0; // from the caster to the puppet
    float lifeTime = 0;
    int effectID = 0, bindtype = 0; // the mark of the cursed

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("bulletID", bulletID);
        v("firePointType", firePointType);
        v("firePointOffset", firePointOffset);
        v("fireAngle", fireAngle);
        v("monsterID", monsterID);
        v("distance", distance);
        v("lifeTime", lifeTime);
        v("effectID", effectID);
        v("bindtype", bindtype);
    }
};

/// Ties a role to its puppet, whose every harm it takes as well. It ends after its time, or with either of them.
class Curse {
public:
    // Sets up handlers and timer, then lets go. Nothing else has to keep the curse, which is why
    // it can outlive the skill that laid it.
    static void Lay(Role& owner, Role& puppet, int mark, float seconds) {
        const auto curse = std::make_shared<Curse>(owner, puppet, mark);
        // A weak pointer, because the curse keeps this handler as a member and would otherwise
        // hold itself forever. The lock keeps it alive while End runs, even after the timer has
        // let go of it.
        curse->onEnd_ = [weak = std::weak_ptr(curse)](EventNotify, Role&, const RoleEventParam*) {
            if (const auto held = weak.lock()) held->End();
        };
        puppet.AddEvent(EventNotify::GetHarm, &Curse::OnGetHarm);
        for (Role* role : {&puppet, &owner})
            for (const EventNotify end : Ends) role->AddEvent(end, curse->onEnd_);
        // Its timer is what holds it.
        curse->timer_ = Utils::DelayTimer::Create(seconds, [curse](Utils::Timer&) { curse->End(); });
    }

    Curse(Role& owner, Role& puppet, int mark) : owner_(&owner), puppet_(&puppet), mark_(mark) {}

private:
    // Listened for on both roles, so whichever of the two dies or vanishes first ends the curse.
    static constexpr EventNotify Ends[] = {EventNotify::Death, EventNotify::Destroy};

    /// The record is still at work on the puppet, and perhaps on others after it.
    static void OnGetHarm(EventNotify, Role& puppet, const RoleEventParam* param) {
        const HarmInfo* harm = param ? param->ObjectParam.As<HarmInfo>() : nullptr;
        // The leader is looked up for each harm, so nothing is passed on once End has cut the
        // link. Harm goes one way: what the owner suffers doesn't reach the puppet.
        if (Role* leader = puppet.Partner().Leader(); leader && harm) Battle::Harm(harm->Clone(), {leader});
    }
    void End() {
        if (std::exchange(isOver_, true)) return; // the death of the puppet comes back here
        // When an event ends the curse early, the timer must go too, as it would otherwise hold
        // the curse until its time is up.
        if (const auto timer = timer_.lock()) timer->Cleanup();
        EndEffect(mark_);
        // Either reference may be null by now, as the destruction of a role is one of the ways to
        // get here.
        if (owner_) {
            owner_->Partner().SetPuppet(nullptr);
            // The owner lives on and must lose the handlers. The puppet keeps its own, because it
            // dies below and isOver_ turns their calls away.
            for (const EventNotify end : Ends) owner_->RmvEvent(end, onEnd_);
        }
        if (!puppet_) return;
        // Cut before the puppet dies, so that nothing its death sets off can reach the owner
        // through the link.
        puppet_->Partner().SetLeader(nullptr);
        if (!puppet_->IsDead()) puppet_->Die();
    }

    base::Ref<Role> owner_, puppet_;
    int mark_;
    // Weak, since the timer already holds the curse; a strong pointer back would close a circle.
    std::weak_ptr<Utils::Timer> timer_;
    OnRoleEventNotify onEnd_;
    bool isOver_ = false;
};

/// Whom its bullet hits is cursed, and gets a puppet. A curse outlasts the use, and the caster.
class SkillZhouShu : public WithRow<SkillZhouShuData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // Stored at the start, because the bullet leaves only after the cast has fired and the
        // path search is done.
        mTargetSkillPos = _role->Data().CurrentSkillTargetPoint;
        LastStage(0).AutoFire().AutoBack().AtTarget().OnFire(&SkillZhouShu::OnFireHandle).Start();
    }
    void OnUpdate() override {
        search_.Update();
        SkillLogicBasePro::OnUpdate();
    }

    void OnFireHandle() {
        // The cast does not shoot yet. The place for the puppet is searched first and the bullet
        // follows in FinishFindPath, so the place is known before anyone can be hit.
        search_.Find(Position(), Position() + Forward() * _data->distance, Bind(&SkillZhouShu::FinishFindPath));
    }
    void FinishFindPath(const PathSearch::Points& points) {
        // Without a path the puppet appears where the caster stands.
        mPuppetPos = points.empty() ? Position() : points.back();
        const Vec3 start = FirePoint(_data->firePointType, _data->firePointOffset);
        MagicObject* bullet = CreatMagicObject(_data->bulletID, start, AnglesToTarget(start) + Vec3(_data->fireAngle));
        if (!bullet) return;
        bullet->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
        bullet->SetTarget(currentTarget, mTargetSkillPos);
    }
    void OnHandleTarget(const TargetList& targets, int) override {
        // Walks through a copy, because creating a puppet could change the list that was passed
        // in.
        for (const auto& target : TargetList(targets)) {
            Role* role = target && !target->IsDead() ? target->OwnerRole() : nullptr;
            // Leaves out the puppets themselves, which share monsterID, and those who already have
            // one, so a role carries at most one curse at a time.
            if (!role || role->StaticID() == _data->monsterID || role->Partner().Puppet()) continue;
            // The puppet is a child of the victim, not of the caster, and is turned the way the
            // victim faces.
            if (Role* puppet = role->Partner().CreatChild(_data->monsterID, mPuppetPos, role->RotationEuler(), true))
                OnCreateEnd(*puppet, *role);
        }
    }
    void OnCreateEnd(Role& puppet, Role& owner) {
        // Both directions are needed: the puppet entry keeps the owner from being cursed again,
        // and the leader entry tells OnGetHarm whom to harm.
        owner.Partner().SetPuppet(&puppet);
        puppet.Partner().SetLeader(&owner);
        const int mark = BindEffect(owner, _data->effectID, {_data->bindtype});
        if (FindEffect(mark)) Curse::Lay(owner, puppet, mark, _data->lifeTime);
    }

    PathSearch search_;
    Vec3 mTargetSkillPos, mPuppetPos;
};

struct SkillZhiLiaoZhiQiuData : LocalLogicData {
    int lineID = 0, bindType = 0;
    float cureTime = 0; // seconds between two heals
    float cureValue = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("lineID", lineID);
        v("bindType", bindType);
        v("cureTime", cureTime);
        v("cureValue", cureValue);
    }
};

/// An orb draws a line to its leader, and heals it through that for as long as it lives.
class SkillZhiLiaoZhiQiu : public WithRow<SkillZhiLiaoZhiQiuData, Skill> {
    void Active() override {
        Skill::Active();
        Role* leader = _role->Partner().Leader();
        if (!leader) return GiveUp("SkillZhiLiaoZhiQiu Leader is null");
        mMagicLine = CreatMagicObject(_data->lineID, Position(), {});
        // Registered before the type of the line is checked, so an object made from a wrong id is
        // cleared away as well.
        AtEnd([this] {
            DestroyMagicObject(mMagicLine, true);
            if (const auto timer = std::exchange(mIntervalTimer, nullptr)) timer->Cleanup();
        });
        auto* line = dynamic_cast<MagicLine*>(mMagicLine.Get());
        if (!line) return GiveUp("SkillZhiLiaoZhiQiu MagicLine ID error");
        line->startTrans = _role->GetFeetTrans();
        line->endTrans = &leader->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->bindType));
        // Healing doesn't start with the use but when the line has arrived at the leader.
        line->OnReachTargetTrans = Bind(&SkillZhiLiaoZhiQiu::OnReachTargetHandle);
    }
    void OnUpdate() override { isFinished = _role->IsDead(); }

    void GiveUp(const char* warning) {
        Debug::LogWarning(warning);
        SetFinished();
    }
    void OnReachTargetHandle(MagicObject&) {
        if (_data->cureTime <= 0) return; // it would never catch up
        // Kept in a member because the timer doesn't belong to the line; the cleanup in Active is
        // what stops it.
        mIntervalTimer = Utils::IntervalSafeTimer::Create(_data->cureTime, -1, true, Bind(&SkillZhiLiaoZhiQiu::Cure));
        mIntervalTimer->Active();
    }
    void Cure(Utils::Timer&) {
        // Looked up again for each heal. A leader who is dead or gone gets nothing, while the
        // timer keeps running.
        if (Role* leader = _role->Partner().Leader(); leader && !leader->IsDead())
            Battle::Cure(_data->cureValue, {leader});
    }

    base::Ref<MagicObject> mMagicLine;
    std::shared_ptr<Utils::Timer> mIntervalTimer;
};

struct SkillBossStoneData : LocalLogicData {
    std::string flyUpAction, stayAction;
    int effectID = 0;
    std::string message; // sent when it hovers
    std::string downAction;
    float fireTime = 0;
    float height = 0; // in the world
    float radius = 0, hitDistance = 0;
    int bossID = 0; // the row of its partner
    std::string bossStartAction, bossAction, bossEndAction;
    int effectPointType = 0, laserMatId = 0;
    int triggerID = 0; // an object of the scene, or 0
    float startWidth = 0, endWidth = 0;
    Float3 startColor, endColor, handoffset, stoneoffset;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("flyUpAction", flyUpAction);
        v("stayAction", stayAction);
        v("effectID", effectID);
        v("message", message);
        v("downAction", downAction);
        v("fireTime", fireTime);
        v("height", height);
        v("radius", radius);
        v("hitDistance", hitDistance);
        v("bossID", bossID);
        v("bossStartAction", bossStartAction);
        v("bossAction", bossAction);
        v("bossEndAction", bossEndAction);
        v("effectPointType", effectPointType);
        v("laserMatId", laserMatId);
        v("triggerID", triggerID);
        v("startWidth", startWidth);
        v("endWidth", endWidth);
        v("startColor", startColor);
        v("endColor", endColor);
        v("handoffset", handoffset);
        v("stoneoffset", stoneoffset);
    }
};

/// A stone hovers out of reach while a boss feeds it with a beam. When the level script ends that stage, it comes down
/// and pushes its enemies away. It does without a boss that isn't there.
class SkillBossStone : public WithRow<SkillBossStoneData, Skill> {
    // Rising ends with the clip of the stone, Charging with that of the boss, Channelling with the
    // event, and Landing again with the clip of the stone.
    enum Step { Rising, Charging, Channelling, Landing };

    void Active() override {
        Skill::Active();
        mSkillEnd = false;
        mBoss = Man::Roles()->FindRoleByStaticID(_data->bossID);
        Cast(_data->flyUpAction).Start();
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::Not_Targetable});
        // One object for both calls, so that the end removes exactly the listener that was
        // registered.
        const auto listener = Bind(&SkillBossStone::OnSkillFinish);
        Man::Event().Register(EventDefine::Boss_Stage_Active, listener);
        AtEnd([this, listener] {
            Man::Event().Deregister(EventDefine::Boss_Stage_Active, listener);
            EndBeam();
            // While the stone is still rising the boss has not been given a clip, so there is
            // nothing to take him out of.
            if (state != Rising) PlayOnBoss("idle");
        });
    }
    void OnUpdate() override {
        if (Spell().Enable()) Spell().Update();
        // Asked for in every frame, because the boss can die or begin a skill of his own at any
        // time, and he must then be left alone.
        RoleActionSpellAnimation* boss = BossAnimation();
        // The clip was started from this skill, so it is also moved on from here.
        if (boss && (state == Charging || state == Channelling)) boss->Update();
        if (state == Rising && Spell().AnimationOver()) {
            // A missing or busy boss doesn't hold up the stone: the next branch treats him as one
            // whose clip is over.
            Hover();
        } else if (state == Charging && (!boss || boss->AnimationOver())) {
            state = Channelling;
            PlayOnBoss(_data->bossAction);
            if (_data->triggerID != 0) Man::Event().Send(EventDefine::SceneObject, {_data->triggerID, "Active"});
        } else if (state == Channelling && mSkillEnd) {
            // The event may have come as early as Rising. The flag stays set, so the stone still
            // goes through the steps between and lands at the first update after Channelling
            // began.
            state = Landing;
            EndBeam();
            Cast(_data->downAction).AutoFire().FireAt(_data->fireTime).OnFire(&SkillBossStone::OnHandleFire).Start();
            PlayOnBoss(_data->bossEndAction);
        } else if (state == Landing && Spell().AnimationOver()) {
            isFinished = true;
        }
    }

    /// Null while he casts a skill of his own.
    RoleActionSpellAnimation* BossAnimation() const {
        // The leading colons pick the behaviour type, as the plain name is the method of the
        // skill.
        return mBoss && !mBoss->IsDead() && !mBoss->Behavior().CurrentAs<::Spell>()
                   ? &mBoss->GetAction<RoleActionSpellAnimation>()
                   : nullptr;
    }
    void PlayOnBoss(const std::string& clip) const {
        if (BossAnimation()) CastOn(*mBoss, clip).Active();
    }
    void Hover() {
        state = Charging;
        Cast(_data->stayAction).Start();
        // Above its own spot, at the height from the row; the effect and the end of the beam use
        // this point and not the actual position of the body.
        const Vec3 place{Position().x, _data->height, Position().z};
        mEffectid = ShowEffect(_data->effectID, place);
        PlayOnBoss(_data->bossStartAction);
        SendUnlessZero(_data->message);
        // Everything below is the beam, which needs the hand of the boss as its start.
        if (!mBoss) return;
        const auto opaque = [](Float3 colour) { return base::Color{colour._x, colour._y, colour._z, 1}; };
        // Read once, like the place of the stone, so this skill doesn't move the beam along if the
        // boss moves.
        const Vec3 hand =
            mBoss->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->effectPointType)).Position();
        mLaserLauncher = LaserLauncher::CreateLaser({}, _data->laserMatId, false);
        mLaserLauncher->SetWidth(_data->startWidth, _data->endWidth);
        mLaserLauncher->SetColor(opaque(_data->startColor), opaque(_data->endColor), false, 1);
        mLaserLauncher->SetPositon(hand + Vec3(_data->handoffset), place + Vec3(_data->stoneoffset), true, 0.3f);
    }
    void EndBeam() {
        // Called at the landing and again at the end of the use; the exchanges leave nothing for
        // the second call.
        EndEffect(std::exchange(mEffectid, -1));
        if (const auto laser = std::exchange(mLaserLauncher, nullptr)) engine::Destroy(laser->GetNode());
    }
    // Just notes the event, whatever its arguments. OnUpdate acts on it, so the step changes in
    // one place.
    void OnSkillFinish(EventDefine, const base::VariantList&) { mSkillEnd = true; }
    void OnHandleFire() {
        for (const auto& target : EnemiesAround(Position(), _data->radius, UsualBand)) {
            Role* role = target ? target->OwnerRole() : nullptr;
            // The push leads straight away from the stone. It deals no harm, and a role in the
            // state BaTi stays where it is.
            if (role && !role->GetStateValue(RoleStateValue::BaTi))
                role->Behavior().Start<HitBack>(HitBack::CreatParam(_data->hitDistance, role->Position() - Position()));
        }
    }

    base::Ref<Role> mBoss;
    base::Ref<LaserLauncher> mLaserLauncher;
    int mEffectid = -1;
    bool mSkillEnd = false;
};

} // namespace

void RegisterLinkSkills() {
    RegisterSkill<SkillZiBao>("SkillZiBao");
    RegisterSkill<SkillZhouShu>("SkillZhouShu");
    RegisterSkill<SkillZhiLiaoZhiQiu>("SkillZhiLiaoZhiQiu");
    RegisterSkill<SkillBossStone>("SkillBossStone");
}
