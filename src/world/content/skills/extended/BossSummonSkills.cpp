// Summons, heals and buffs, most of them those of the lord of death.

#include "common/framework/EventManager.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/RoleBattle.h"
#include "world/body/RoleBody.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/bullets/HomingBullets.h"
#include "world/roles/Player.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/SkillLogicBasePro.h"

using base::At;
using base::Vec3;

namespace {

// Covers the caster's helpers and its recovery: monsters that are later turned into healing, a
// scene played by two other roles, a blessing that heals and grows, a shield, a rest, and a buff
// repeated for friends. Active sets up a stage or a delay, and the effects then come from the
// clip's fire, from events at fixed times or from OnUpdate. Work that comes later on other roles
// or on the camera first asks whether they are still there. The control of the two roles and the
// camera's zoom are given back through AtEnd.
struct SkillSWLZZhaoHuanData : SkillLogicBaseData {
    int cureBulletID = 0;
    std::vector<int> callMonsterID, callMonsterAmount;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("cureBulletID", cureBulletID);
        v("callMonsterID", callMonsterID, base::StoredArray(), EachEntry);
        v("callMonsterAmount", callMonsterAmount, base::StoredArray(), EachEntry);
    }
};

/// Summons a ring of monsters. Those that live to the next use give their lives to heal the caster.
class SkillSWLZZhaoHuan final : public WithRow<SkillSWLZZhaoHuanData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // Index and list belong to this use alone, unlike calledMonster, which has to last until
        // the next fire.
        callIndex = 0;
        callMonsterID.clear();
        // Writes each id as often as its amount says: ids 7 and 9 with amounts 2 and 1 give 7, 7,
        // 9. An amount of 0 or less adds nothing.
        for (std::size_t i = 0; i < _data->callMonsterID.size(); ++i)
            for (int n = At(_data->callMonsterAmount, i); n > 0; --n) callMonsterID.push_back(_data->callMonsterID[i]);
        OnlyStage().AutoFire().AutoBack().OnFire(&SkillSWLZZhaoHuan::Fire).Start();
    }

    void Fire() {
        // The exchange empties the list before the searches below can add to it, so old and new
        // summons don't mix. Ids are kept instead of pointers, since a monster may be gone by now;
        // those not found or already dead are passed over and heal nothing.
        for (const std::uint32_t id : std::exchange(calledMonster, {}))
            if (Role* summon = Man::Roles()->FindRole(id); summon && !summon->IsDead()) Sacrifice(*summon);
        // Starts one search for each monster wanted; the monster is made only when its answer
        // brings a path.
        for (const Vec3 place : PlacesAround(*_role, static_cast<int>(callMonsterID.size()), AttackRange(0)))
            Man::PointFinderMng()->StartFind(Position(), place, Bind(&SkillSWLZZhaoHuan::FinishPosFind), false);
    }

    void Sacrifice(Role& summon) {
        // Worked out now and carried along by the soul, so a maximum that changes during the
        // flight doesn't alter it.
        const float heal = _role->Attribute().GetMaxHP() * SkillValue(FirstOwn);
        // Looks from the summon to the caster and then pitches by -135 degrees: 90 would point
        // straight up, and the other 45 tip it over backwards. So the soul sets out rising and
        // away from the caster.
        const base::Quat upAndAway =
            base::Quat::Look(Horizontal(Position() - summon.Position())) * base::Quat::Euler(-135, 0, 0);
        // The healing waits until the soul reports. When no soul could be made, the summon dies
        // all the same and heals nothing.
        if (MagicObject* soul = CreatMagicObject(_data->cureBulletID, CentreOf(summon), upAndAway.EulerAngles())) {
            soul->SetCheckValue(_role->Group(), CheckTargetType::All);
            soul->SetTarget(_role.Get(), CentreOf(*_role));
            OnReport(*soul, [this, heal](auto&) { CureSelf(heal); });
        }
        if (summon.Ele<RoleBattle>()) summon.Die();
    }

    void FinishPosFind(const std::vector<Vec3>& path, float /*length*/, const base::Variant& /*par*/) {
        // An empty path uses up no id. As ids are taken in the order of the answers, the end of
        // the list misses out: with 7, 7, 9 and one failed search the 9 isn't made. The second
        // test guards the index against more answers than ids.
        if (path.empty() || callIndex >= callMonsterID.size()) return;
        const Role* summon =
            _role->Partner().CreatChild(callMonsterID[callIndex++], path.back() + Vec3{0, 0.1f, 0}, {}, true);
        // Only what was really created is remembered for the next fire, though its id is spent
        // either way.
        if (summon) calledMonster.push_back(summon->ID());
    }

    std::vector<std::uint32_t> calledMonster; // since the last fire
    std::vector<int> callMonsterID;           // one for each summon of this use
    std::size_t callIndex = 0;
};

// The delays add up: with a skillDelay of 1 and a delayTime of 2 the dragon begins 3 seconds after
// Active, and its breath comes at the fireTime of its clip.
struct SkillSWLZShengMingZhiXiData : SkillLogicBaseData {
    float skillDelay = 0, delayTime = 0; // to the scene, and from there to the dragon's attack
    int buffID = 0;                      // the boss loses it
    int magicLineID = 0, cameraID = 0, dragonID = 0, bossID = 0;
    float fireTime = 0;
    Float3 fireAngle;
    int dragonBindType = 0, bossBindType = 0, explodeEffectID = 0, explodebindType = 0;
    Float3 explodeOffsetPos, explodeOffsetRot;
    float explodeDelayTime = 0; // no explosion unless above 0
    int skillID = 0;            // the boss's answer

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("skillDelay", skillDelay);
        v("delayTime", delayTime);
        v("buffID", buffID);
        v("magicLineID", magicLineID);
        v("cameraID", cameraID);
        v("dragonID", dragonID);
        v("bossID", bossID);
        v("fireTime", fireTime);
        v("fireAngle", fireAngle);
        v("dragonBindType", dragonBindType);
        v("bossBindType", bossBindType);
        v("explodeEffectID", explodeEffectID);
        v("explodebindType", explodebindType);
        v("explodeOffsetPos", explodeOffsetPos);
        v("explodeOffsetRot", explodeOffsetRot);
        v("explodeDelayTime", explodeDelayTime);
        v("skillID", skillID);
    }
};

/// A scene that two other roles play: a dragon breathes on the boss, who staggers and then turns on the player. It ends
/// early when one of them is missing, or the breath misses.
class SkillSWLZShengMingZhiXi final : public WithRow<SkillSWLZShengMingZhiXiData, SkillLogicBasePro> {
    // Waiting lasts until both roles are found, and OnUpdate leaves them alone until then.
    // Breathing is the time in which the dragon's clip has to be driven; after it the step falls
    // back to Staged.
    enum Step { Waiting, Staged, Breathing };
    static constexpr const char *OpeningLine = "13(1020623)", *HitLine = "13(1020624)";

    void Active() override {
        SkillLogicBasePro::Active();
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable});
        Delay(_data->skillDelay, &SkillSWLZShengMingZhiXi::SkillActive);
    }

    // With no time to wait, next runs at once, inside the caller, and not in a later update. The
    // cast to void gives both branches of the ?: the same type.
    void Delay(float seconds, void (SkillSWLZShengMingZhiXi::*next)()) {
        seconds > 0 ? void(After(seconds, Bind(next))) : (this->*next)();
    }
    static RoleActionSpellAnimation& SpellOf(Role& role) { return role.GetAction<RoleActionSpellAnimation>(); }
    // Takes a role over until the end of the use. The closure keeps its own reference, because
    // mDragon and mBoss are emptied at the end too, and tests it, because the role may have gone.
    void Control(const base::Ref<Role>& role) {
        role->ControlRole(true);
        AtEnd([role] {
            if (role) role->ControlRole(false);
        });
    }

    void SkillActive() {
        Man::Event().Send(OpeningLine);
        mDragon = Man::Roles()->FindRoleByStaticID(_data->dragonID);
        mBoss = Man::Roles()->FindRoleByStaticID(_data->bossID);
        // Asked before either role is taken over. The state is still Waiting, so OnUpdate doesn't
        // reach for the one that is missing.
        if (!ArePlaying()) return SetFinished();
        state = Staged;
        isHit_ = false;
        AtEnd(Bind([this] { mDragon = mBoss = nullptr; }));
        Control(mDragon);
        Control(mBoss);
        CastOn(*mBoss, "idle").Active();
        Delay(_data->delayTime, &SkillSWLZShengMingZhiXi::StartDragonAction);
        FlyCamera(_data->cameraID);
    }

    bool ArePlaying() const { return mDragon && mBoss && !mDragon->IsDead() && !mBoss->IsDead(); }

    void StartDragonAction() {
        // Needs no SetFinished: the state is Staged, and OnUpdate ends the use itself when a role
        // is missing or dead.
        if (!ArePlaying()) return;
        state = Breathing;
        // Entry 0 of the row's stages is the dragon's, and entry 1, in OnTargetHandle, is the
        // boss's. The stage belongs to this skill but runs on the dragon's action, so its fire
        // comes back to OnFireHandle.
        SetSpellAnimationData(SpellOf(*mDragon), 0);
        SpellStage(*this, SpellOf(*mDragon))
            .AutoFire()
            .FireAt(_data->fireTime)
            .OnFire(&SkillSWLZShengMingZhiXi::OnFireHandle)
            .Start();
    }

    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        if (state == Waiting) return;
        // Has to come before the lines below, which follow both references without asking.
        if (!ArePlaying()) return SetFinished();
        // The clip plays on another role's action, so it is advanced by hand here; without this
        // the fire time would not be reached through this skill.
        if (state == Breathing) SpellOf(*mDragon).Update();
        if (state == Breathing && SpellOf(*mDragon).AnimationOver()) {
            CastOn(*mDragon, "idle").Active();
            state = Staged;
        }
        SpellOf(*mBoss).Update();
        // The end of the boss's clip is the end of the scene. The boss's answer goes to the
        // current player, and is left out when skillID is 0 or less.
        if (!SpellOf(*mBoss).AnimationOver()) return;
        if (_data->skillID > 0) mBoss->AI().StartSpell(_data->skillID, Man::Roles()->Current(), {});
        SetFinished();
    }

    void OnFireHandle() {
        const Vec3 mouth =
            mDragon->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->dragonBindType)).Position();
        auto* breath =
            dynamic_cast<MagicTraceObject*>(CreatMagicObject(_data->magicLineID, mouth, Vec3(_data->fireAngle)));
        // No object at all and one that isn't a MagicTraceObject both arrive here as null, and
        // either way the scene is over.
        if (!breath) return SetFinished();
        mTraceBullet = breath;
        AtEnd(Bind([this] { mTraceBullet = nullptr; }));
        // Who is an enemy is judged from the caster's group, not from the dragon's.
        breath->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
        mTraceBullet->SetTarget(mBoss.Get(), mBoss->Position());
        OnReport(*breath, [this](auto&) { OnTargetHandle(); });
        // A breath that ends without a hit ends the scene. The comparison keeps out one from an
        // earlier use: mTraceBullet is emptied when a use ends, so an old breath no longer
        // matches. The raw pointer is only compared here and not followed, as its object is
        // ending.
        OnEndOf(*breath, [this, breath] {
            if (mTraceBullet.Get() == breath && !isHit_) SetFinished();
        });
    }

    void OnTargetHandle() {
        if (!mBoss || mBoss->IsDead()) return;
        // Tells the end of the breath that it was no miss. From now on the boss's clip decides
        // when the scene is over.
        isHit_ = true;
        SetSpellAnimationData(SpellOf(*mBoss), 1);
        SpellOf(*mBoss).Active();
        if (_data->explodeDelayTime > 0) After(_data->explodeDelayTime, Bind(&SkillSWLZShengMingZhiXi::Explode));
        Battle::RemoveBuff({mBoss.Get()}, _data->buffID);
        Man::Event().Send(HitLine);
    }

    // Runs after a delay, in which the boss may have gone.
    void Explode() {
        if (mBoss)
            BindEffect(*mBoss, _data->explodeEffectID,
                       {_data->explodebindType, _data->explodeOffsetPos, _data->explodeOffsetRot});
    }

    // A break takes the buff from the boss just as a hit does. This comes before the base's
    // OnBreak, because the end of the use empties mBoss.
    void OnBreak() override {
        if (mBoss) Battle::RemoveBuff({mBoss.Get()}, _data->buffID);
        SkillLogicBasePro::OnBreak();
    }

    base::Ref<Role> mDragon, mBoss;
    base::Ref<MagicObject> mTraceBullet;
    bool isHit_ = false;
};

struct SkillSWLZCiFuData : SkillLogicBaseData {
    int effectID = 0;
    float scaleDelay = 0, perScale = 0, perTime = 0, perInterval = 0;
    int scaleTimes = 0, bindType = 0;
    Float3 offsetPos, offsetRot;
    float percent = 0; // of its health in each step
    float duration = 0;
    int befWeaponEffectID = 0, weaponEffectID = 0, bindWeaponType = 0; // at the end the second replaces the first
    Float3 weaponOffsetPos, weaponOffsetRot;
    float camDis = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effectID", effectID);
        v("scaleDelay", scaleDelay);
        v("perScale", perScale);
        v("perTime", perTime);
        v("perInterval", perInterval);
        v("scaleTimes", scaleTimes);
        v("bindType", bindType);
        v("offsetPos", offsetPos);
        v("offsetRot", offsetRot);
        v("percent", percent);
        v("duration", duration);
        v("befWeaponEffectID", befWeaponEffectID);
        v("weaponEffectID", weaponEffectID);
        v("bindWeaponType", bindWeaponType);
        v("weaponOffsetPos", weaponOffsetPos);
        v("weaponOffsetRot", weaponOffsetRot);
        v("camDis", camDis);
    }
};

/// Heals all its health in steps and grows meanwhile, with the camera on it.
class SkillSWLZCiFu final : public WithRow<SkillSWLZCiFuData, SkillLogicBasePro> {
    void Active() override {
        constexpr float SmallestStep = 0.001f, ZoomTime = 0.2f;
        SkillLogicBasePro::Active();
        // Written as a negated >= so that a NaN is refused as well. The limit also bounds the
        // number of events below, to about 1000.
        if (!(_data->percent >= SmallestStep)) throw base::ArgumentError("a blessing that heals in steps of nothing");
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi});
        SpellStage channel = OnlyStage();
        // Rounds the number of steps up and shares the maximum evenly, so that the cures add up to
        // all of it. A percent of 0.3 gives 4 steps of a quarter each; with a duration of 8 they
        // come at 2, 4, 6 and 8.
        const float steps = std::ceil(1 / _data->percent), cure = _role->Attribute().GetMaxHP() / steps;
        for (float step = 1; step <= steps; ++step)
            channel->AddEventUseRealTime(_data->duration * (step / steps), Bind([this, cure] { CureSelf(cure); }));
        channel->AddEventUseRealTime(_data->scaleDelay, Bind(&SkillSWLZCiFu::ScaleStart));
        channel->AddEventUseRealTime(_data->duration, Bind(&SkillSWLZCiFu::SkillFinish));
        channel.Start();
        mEffectid = BindEffect(*_role, _data->effectID, {_data->bindType, _data->offsetPos, _data->offsetRot});

        auto* camera = CamerasManager::Current();
        // What follows is for the camera alone; the healing is already set up and goes on without
        // one.
        if (!camera) return;
        camera->SetTarget(&_role->Body().TransObj());
        const int zoom = camera->Zoom().StartZoom(_data->camDis, ZoomTime, engine::EaseType::easeOutCubic);
        // Only the number of the zoom is kept. RecoverCam asks for the camera anew, since it may
        // have gone by the end.
        AtEnd([zoom] { RecoverCam(zoom); });
    }

    static void RecoverCam(int zoom) {
        auto* camera = CamerasManager::Current();
        if (!camera) return;
        // Without a player the camera keeps its target, but the zoom is ended all the same.
        if (const Role* player = Man::Roles()->Current()) camera->SetTarget(&player->Body().TransObj());
        camera->Zoom().End(zoom);
    }

    void ScaleStart() {
        growths_ = 0;
        // While the body is still growing it doesn't tell its scale.
        Repeat(_data->perInterval, 0, [this, first = _role->Body().RelativeScale()] {
            // Each size is reckoned from the scale read once at the start: from 1 with a perScale
            // of 0.1 it goes to 1.1, 1.2 and 1.3, so no error of a half-finished growth adds up.
            // After scaleTimes steps the repeats do nothing.
            if (growths_ < _data->scaleTimes)
                _role->Body().ScaleBody(first + static_cast<float>(++growths_) * _data->perScale, _data->perTime);
        });
    }

    void SkillFinish() {
        EndEffect(mEffectid);
        // An id of 0 stands for no effect. The old one may be gone already, so the result of the
        // search is tested before Die.
        if (EffectObject* old =
                _data->befWeaponEffectID != 0 ? Man::Effect()->GetEffectByID(_data->befWeaponEffectID) : nullptr)
            old->Die();
        if (_data->weaponEffectID != 0)
            BindEffect(*_role, _data->weaponEffectID,
                       {_data->bindWeaponType, _data->weaponOffsetPos, _data->weaponOffsetRot});
        isFinished = true;
    }

    int mEffectid = -1, growths_ = 0;
};

struct SkillSWLZHeiAnZhiDunData : SkillLogicBaseData {
    int buffID = 0, skillID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("buffID", buffID);
        v("skillID", skillID);
    }
};

/// Shields itself, with a buff that knows neither source nor skill.
class SkillSWLZHeiAnZhiDun final : public WithRow<SkillSWLZHeiAnZhiDunData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // Nothing in this class sets isFinished; the end of the use is left to the base.
        OnlyStage().AutoFire().OnFire([this] { Battle::AddBuff(BuffInfo(_data->buffID), {_role}); }).Start();
    }
};

struct SkillSWLZXuRuoData : SkillLogicBaseData {
    float stayTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("stayTime", stayTime);
    }
};

/// Stands exhausted for a while; no blow ends that.
class SkillSWLZXuRuo final : public WithRow<SkillSWLZXuRuoData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        RaiseStates({RoleStateValue::BaTi});
        // Made the last stage, so nothing follows it; the event then ends the use once stayTime
        // has passed.
        LastStage(0)->AddEventUseRealTime(_data->stayTime, Bind([this] { isFinished = true; }));
        ActiveAction();
    }
};

struct SkillTiErZhiLiData : SkillLogicBaseData {
    std::vector<int> buffID, areaBuffID;
    float deltaTime = 0, totalTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("buffID", buffID, base::StoredArray());
        v("areaBuffID", areaBuffID, base::StoredArray());
        v("deltaTime", deltaTime);
        v("totalTime", totalTime);
    }
};

/// Buffs itself, and then the friends around it again and again.
class SkillTiErZhiLi final : public WithRow<SkillTiErZhiLiData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        mTimeCount = mTotalTimeCount = 0;
        // The clip may be over long before totalTime, so its end must not end the use; OnUpdate
        // decides that.
        animationOverEnd = false;
        OnlyStage().AutoFire().OnFire(&SkillTiErZhiLi::OnFireHandle).Start();
    }

    void OnFireHandle() {
        // Nothing is counted before this, so totalTime runs from the fire and not from Active.
        isStarted = true;
        for (const int buff : _data->buffID) AddBuff(buff, {_role});
    }

    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        if (!isStarted) return;
        // The first pulse comes one deltaTime after the fire, and what is left over counts toward
        // the next. The pulse is tested before the end, so with a deltaTime of 1 and a totalTime
        // of 3 pulses come at about 1, 2 and 3.
        if ((mTimeCount += DeltaTime()) >= _data->deltaTime) {
            AddBuffHandle();
            mTimeCount -= _data->deltaTime;
        }
        isFinished = (mTotalTimeCount += DeltaTime()) >= _data->totalTime;
        // Stops the counting, should another update come after the end.
        isStarted = !isFinished;
    }

    void AddBuffHandle() {
        if (_data->areaBuffID.empty()) return;
        TargetList friends = FriendsAndSelf(AttackRange(0));
        // Counts on FriendsAndSelf putting the caster last; with another order a friend would go
        // without the buff instead.
        friends.pop_back(); // the caster has its own
        for (const int buff : _data->areaBuffID) AddBuff(buff, friends);
    }

    float mTimeCount = 0, mTotalTimeCount = 0; // since the last pulse, and since the fire
};

} // namespace

void RegisterBossSummonSkills() {
    RegisterSkill<SkillSWLZZhaoHuan>("SkillSWLZZhaoHuan");
    RegisterSkill<SkillSWLZShengMingZhiXi>("SkillSWLZShengMingZhiXi");
    RegisterSkill<SkillSWLZCiFu>("SkillSWLZCiFu");
    RegisterSkill<SkillSWLZHeiAnZhiDun>("SkillSWLZHeiAnZhiDun");
    RegisterSkill<SkillSWLZXuRuo>("SkillSWLZXuRuo");
    RegisterSkill<SkillTiErZhiLi>("SkillTiErZhiLi");
}
