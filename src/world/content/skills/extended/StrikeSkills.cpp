// Strikes in stages, a piercing shot, a shield charge, and a trail of ice crystals.

#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Summons.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/bullets/SweptBullets.h"
#include "world/motion/Ground.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

struct SkillHeJiData : SkillLogicBaseData {
    // Four entries, all read with at(), which throws when one is missing. The first two are times
    // in stage 0, the others in stage 1.
    std::vector<float> fireTimes; // of the two first hits, of the last one, and of the buff
    // The radius of each of the two side hits, and the seconds between the end of stage 0 and the
    // start of stage 1.
    float harmRadius = 0, waitTime = 0;
    int buffID = 0;
    float distance = 0; // of the point that it pulls to, back from the end of its reach

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTimes", fireTimes, base::StoredArray());
        v("harmRadius", harmRadius);
        v("waitTime", waitTime);
        v("buffID", buffID);
        v("distance", distance);
    }
};

/// Hits to either side, waits, then pulls the enemies ahead together and strikes them.
class SkillHeJi : public WithRow<SkillHeJiData, SkillLogicBasePro> {
    // The end of stage 0 sets Waiting, and OnUpdate moves on to LastHit when the wait is over.
    enum Step { SideHits, Waiting, LastHit };
    // Goes to the drag buff as its value 0.
    static constexpr float DragTime = 0.05f;

    void Active() override {
        SkillLogicBasePro::Active();
        // The count outlives a use, so without this a second use would skip its wait.
        mTimeCount = 0;
        // An attack angle of 120 puts the two hits 60 degrees to either side of straight ahead.
        NextStage(0)
            .At(_data->fireTimes.at(0), [this] { HitSide(AttackAngle(0) / 2); })
            .At(_data->fireTimes.at(1), [this] { HitSide(-AttackAngle(0) / 2); })
            .Then([this] { state = Waiting; })
            .Start();
    }
    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        // The time is added in the last part of the condition, so it grows only while the step is
        // Waiting.
        if (!enable || state != Waiting || (mTimeCount += DeltaTime()) < _data->waitTime) return;
        // Must change before the next frame, or stage 1 would be started again in each update.
        state = LastHit;
        LastStage(1)
            .AutoFire()
            .FireAt(_data->fireTimes.at(2))
            .OnFire(&SkillHeJi::OnFireHandle)
            .At(_data->fireTimes.at(3), [this] { AddBuff(_data->buffID, Victims()); })
            .Start();
    }
    // Strikes a circle whose centre lies at the full range of stage 0 along the turned direction.
    // With range 4 and 45 degrees that is about 2.8 ahead and 2.8 aside.
    void HitSide(float angle) const {
        const Vec3 centre = Position() + Turned(Forward(), angle) * AttackRange(0);
        Battle::Harm(CreatSkillHarmInfo(0), EnemiesAround(centre, _data->harmRadius, UsualBand));
    }
    TargetList Victims() const {
        return TargetCollector::Instance().FindEnemy(*_role, AttackRange(1), Forward(), AttackAngle(1), UsualBand,
                                                     true);
    }
    // The victims are found once, before the pull, so whoever is dragged is also struck, wherever
    // the drag has taken him by then.
    void OnFireHandle() {
        const TargetList targets = Victims();
        BuffInfo drag(BuffDefine::DragBuff);
        drag.AddCorrectValue(0, DragTime);
        // The sector is that of stage 1, but the point is measured with the range of stage 0:
        // range 8 and distance 2 pull to 6 ahead.
        DragTo(Position() + _role->Body().TargetTransObj().Forward() * (AttackRange(0) - _data->distance), targets,
               drag);
        Battle::Harm(CreatSkillHarmInfo(1), targets);
    }

    float mTimeCount = 0;
};

struct SkillChuanCiDaJiData : WithFields<SkillLogicBaseData, BodyPlace> {
    int effectID = 0, bulletID = 0, firePointType = 0;
    Float3 firePointOffset, fireAngle;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("effectID", effectID);
        v("bulletID", bulletID);
        v("firePointType", firePointType);
        v("firePointOffset", firePointOffset);
        v("fireAngle", fireAngle);
    }
};

/// One shot that is always critical.
class SkillChuanCiDaJi : public WithRow<SkillChuanCiDaJiData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // Kept from the start of the cast, so the shot goes by the point chosen then, even if the
        // role's current one changes before it fires.
        mTargetSkillPos = _role->Data().CurrentSkillTargetPoint;
        BindEffect(*_role, _data->effectID, *_data);
        LastStage(0).AutoFire().AutoBack().AtTarget().OnFire(&SkillChuanCiDaJi::OnFireHandle).Start();
    }
    void OnFireHandle() {
        HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        // Infinite, so that it outweighs any finite value it is set against. Only this harm is
        // changed, not the attributes of the caster.
        harm->attackerAtt.crit = std::numeric_limits<float>::infinity();
        const Vec3 from = FirePoint(_data->firePointType, _data->firePointOffset);
        // Aims from the fire point, not from the caster's feet, and then adds the fixed turn of
        // the row.
        const Vec3 angles = AnglesToTarget(from) + Vec3(_data->fireAngle);
        if (MagicObject* bullet = Shoot(_data->bulletID, from, angles, std::move(harm)))
            bullet->SetTarget(currentTarget, mTargetSkillPos);
    }

    Vec3 mTargetSkillPos;
};

struct SkillDunPaiMengJiData : SkillLogicBaseData {
    // The number of bullets, not of rays: the caster runs along one more.
    int magicObjectID = 0, count = 0;
    float rushLength = 0, startTime = 0, endTime = 0;
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("magicObjectID", magicObjectID);
        v("count", count);
        v("rushLength", rushLength);
        v("startTime", startTime);
        v("endTime", endTime);
        v("buffID", buffID);
    }
};

/// Charges ahead, while bullets go as far and as fast along the other rays of a star.
class SkillDunPaiMengJi : public WithRow<SkillDunPaiMengJiData, SkillLogicBasePro> {
    // The rush and the bullets share length and times, so they move as one star. The check has to
    // be on the action before Start.
    void Active() override {
        SkillLogicBasePro::Active();
        SpellStage cast = OnlyStage().Moving(_data->rushLength, _data->startTime, _data->endTime);
        cast->SetCheck(CheckTargetType::Enemy, _role->GetTargetRadius(), _data->rushLength, true, false, true,
                       Bind(&SkillDunPaiMengJi::TargetHandle));
        cast.Start();
        InitMagicObject();
    }
    // The start and end are shares of the clip: from 0.2 to 0.7 of a clip of 2 seconds makes 1
    // second, and a rush of 6 then gives the bullets speed 6.
    void InitMagicObject() {
        const float seconds =
            (_data->endTime - _data->startTime) * _role->Animation().GetAniLength(_data->animationName.at(0));
        // Counts from 1, because ray 0 is the way of the caster. With count 3 the bullets go at
        // 90, 180 and 270 degrees.
        for (int ray = 1; ray <= _data->count; ++ray) {
            const Vec3 level =
                Turned(Forward(), 360.0f * static_cast<float>(ray) / static_cast<float>(_data->count + 1));
            // At least 1, so that a rush of length 0 still has a second point on the ground from
            // which to take a direction.
            const float length = std::max(_data->rushLength, 1.0f); // of the ground whose slope the ray follows
            const Vec3 direction = (OnGround(*_role, Position() + level * length) - Position()).Normalized();
            auto* bullet = dynamic_cast<MagicDelayMoveBullet*>(
                CreatMagicObject(_data->magicObjectID, Position(), AnglesOf(direction)));
            // No object, or one of another type, leaves its ray empty; the others still fly.
            if (!bullet) continue;
            bullet->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
            // When the times leave no span to divide by, the bullet covers its way in one second.
            bullet->SetSpeed(seconds > 0 ? _data->rushLength / seconds : _data->rushLength);
            bullet->SetData(_data->rushLength, direction);
        }
    }
    // What the base class reports gets the same harm and buff as what the check of the rush finds.
    void OnHandleTarget(const TargetList& targets, int) override { TargetHandle(targets); }
    void TargetHandle(const TargetList& targets) {
        if (targets.empty()) return;
        // A copy, so that harm and buff go to the same enemies even if the harm changes the list
        // passed in.
        const TargetList struck = targets;
        Battle::Harm(CreatSkillHarmInfo(), struck);
        AddBuff(_data->buffID, struck);
    }
};

struct SkillBingJingYongCuData : WithFields<SkillLogicBaseData, BodyPlace> {
    int monsterID = 0;
    float distance = 0; // between two crystals
    // explodeRadius reaches other crystals and sets them off; harmRadius reaches the enemies that
    // are hurt.
    float explodeRadius = 0, harmRadius = 0;
    int buffID = 0;
    // totalTime and intervalTime drive the placing of crystals after the cast, and delayTime is
    // the pause before a neighbour explodes, in seconds.
    float totalTime = 0, intervalTime = 0, lifeTime = 0, delayTime = 0;
    int effectID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("monsterID", monsterID);
        v("distance", distance);
        v("explodeRadius", explodeRadius);
        v("harmRadius", harmRadius);
        v("buffID", buffID);
        v("totalTime", totalTime);
        v("intervalTime", intervalTime);
        v("lifeTime", lifeTime);
        v("delayTime", delayTime);
        v("effectID", effectID);
    }
};

/// After the cast its caster leaves crystals behind for a time. One that dies explodes, and sets off those nearby.
class SkillBingJingYongCu : public WithRow<SkillBingJingYongCuData, SkillLogicBasePro> {
    static constexpr float Behind = 2;

    // A crystal can die by either timer or be killed. chain stays null until an explosion nearby
    // sets it off.
    struct Crystal {
        base::Ref<Role> role;
        std::shared_ptr<Utils::Timer> life, chain;
    };

    void Active() override {
        SkillLogicBasePro::Active();
        // The end of the clip must not end the use, as the crystals are placed after it. The end
        // of Repeat in OnActionFinish does that.
        animationOverEnd = false;
        NextStage(0).AutoBack().Then(&SkillBingJingYongCu::OnActionFinish).Start();
    }
    void OnActionFinish() {
        spellFinished = true;
        FadeAtEnd(BindEffect(*_role, _data->effectID, *_data));
        Repeat(
            _data->intervalTime, _data->totalTime, [this] { Place(); }, [this] { isFinished = true; });
    }
    // Called at each interval, but places a crystal only when the caster has gone far enough: with
    // distance 3, a step of 2 since the last place gives none. A zero mLastPos stands for no place
    // yet.
    void Place() {
        if (mLastPos != Vec3::Zero && (Position() - mLastPos).Length() < _data->distance) return;
        // Noted before the crystal is made, so a failed attempt also waits for the next distance.
        mLastPos = Position();
        Role* crystal = _role->Partner().CreatChild(_data->monsterID, Position() - Forward() * Behind, Angles(), true);
        if (!crystal) return;
        crystal->SetGroup(GroupType::NeutralTargetable);
        // The health is worked out now and copied into the function, which then needs nothing of
        // the skill.
        Lend(*crystal, [health = SkillValue(SecondOwn)](const Role& role) {
            role.Attribute().SetBaseAttr(EnumComAttr_MAX_HP, health);
        });
        // OnRoleDie knows the caster's own crystals by this leader.
        crystal->Partner().SetLeader(_role);
        crystal->AddEvent(EventNotify::Death, Bind(&SkillBingJingYongCu::OnRoleDie));
        // Entries whose role is gone are cleared before a new one joins, so the list doesn't grow
        // with them.
        std::erase_if(crystals, [](const Crystal& each) { return !each.role; });
        crystals.push_back({crystal, DieAfter(*crystal, SkillValue(FirstOwn)), nullptr});
    }
    // The timer is guarded by the crystal, because the function holds a bare reference that must
    // not be used once the crystal is gone. The caller must keep the returned timer to be able to
    // stop it.
    static std::shared_ptr<Utils::Timer> DieAfter(Role& crystal, float seconds) {
        return Utils::DelayTimer::Create(
            seconds, Utils::Timer::OnTimer::Guarded(&crystal, [&crystal](Utils::Timer&) { crystal.Die(); }));
    }
    // Each death, whether by a blow, by age or by the chain, comes through here once: the crystal
    // leaves the list, sets off its neighbours and then harms the enemies around it.
    void OnRoleDie(EventNotify, Role& dead, const RoleEventParam*) {
        const auto found = std::ranges::find(crystals, base::Ref<Role>(&dead), &Crystal::role);
        if (found == crystals.end()) return;
        // Both timers are stopped, so neither calls Die again on a crystal that is already dead.
        found->life->Cleanup();
        if (found->chain) found->chain->Cleanup();
        // Erased before the search for neighbours, or the dead one, at distance 0, would set
        // itself off. The iterator is void after this.
        crystals.erase(found);

        const Vec3 centre = dead.Position();
        // A crystal already set off keeps its first timer. With explodeRadius 5 and crystals at 0,
        // 4 and 8, the death of the first sets off the second after delayTime, and that one the
        // third after another delayTime.
        for (Crystal& other : crystals)
            if (other.role && !other.chain && (other.role->Position() - centre).Length() < _data->explodeRadius)
                other.chain = DieAfter(*other.role, _data->delayTime);
        TargetList targets = EnemiesAround(centre, _data->harmRadius, UsualBand);
        std::erase_if(targets, [this](const base::Ref<ITargetable>& target) {
            const Role* role = target->OwnerRole(); // the caster's other crystals wait for their turn
            // Both tests are needed: the ID alone would also spare another caster's crystals, and
            // the leader alone would spare other followers of this caster.
            return role && role->StaticID() == _data->monsterID && role->Partner().Leader() == _role.Get();
        });
        const BuffInfo buff = CreatBuffInfo(_data->buffID);
        Battle::Harm(CreatSkillHarmInfo(0), targets);
        Battle::AddBuff(buff, targets);
    }

    Vec3 mLastPos; // of the caster at the last crystal, also of an earlier use
    // Crystals not yet exploded, also those of an earlier use, so one chain can run through both.
    std::vector<Crystal> crystals;
};

} // namespace

// The strings are the keys under which these classes, local to this file, are registered.
void RegisterStrikeSkills() {
    RegisterSkill<SkillHeJi>("SkillHeJi");
    RegisterSkill<SkillChuanCiDaJi>("SkillChuanCiDaJi");
    RegisterSkill<SkillDunPaiMengJi>("SkillDunPaiMengJi");
    RegisterSkill<SkillBingJingYongCu>("SkillBingJingYongCu");
}
