// The roar and the shield slam, which leave an area that holds a buff on the enemies in it; and their rune forms.

#include "world/body/RoleAnimation.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/bullets/SlowBullets.h"
#include "world/skills/SkillLogicBasePro.h"

using base::Vec3;

namespace {

struct SkillNuHouZhenJiData : SkillLogicBaseData {
    int hitTimes = 0;
    // Nothing here checks its length against hitTimes; only fireTime is looked up by the number of
    // the roar.
    std::vector<int> effects;
    std::vector<float> fireTime;
    int dizzyBuffID = 0, areaID = 0, cycloneBuffID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("hitTimes", hitTimes);
        v("effects", effects, base::StoredArray());
        v("fireTime", fireTime, base::StoredArray());
        v("dizzyBuffID", dizzyBuffID);
        v("areaID", areaID);
        v("cycloneBuffID", cycloneBuffID);
    }
};

/// Roars several times, each up to its back-swing. The last one leaves a whirlwind.
class SkillNuHouZhenJi : public WithRow<SkillNuHouZhenJiData, SkillLogicBasePro> {
protected:
    // The targets are searched anew for each roar, around where the caster stands then. The number
    // of the roar picks the range and both harm indices.
    virtual void OnFireHandle() {
        // Comes before the range check, so the whirlwind doesn't depend on the last roar having a
        // range. With hitTimes 3 and two ranges, roars 0 and 1 do harm, and roar 2 only leaves the
        // area.
        if (IsLastRoar()) CreateCycloneArea();
        if (mTimesCount >= std::ssize(_data->attackRange)) return;
        const TargetList targets = EnemiesAround(Position(), AttackRange(mTimesCount), UsualBand);
        Battle::Harm(CreatSkillHarmInfo(mTimesCount, mTimesCount), targets);
        AddBuff(_data->dizzyBuffID, targets);
    }
    // mTimesCount counts from 0, so with hitTimes 3 the last roar is number 2. A hitTimes of 0 or
    // 1 makes the first roar the last one.
    bool IsLastRoar() const { return mTimesCount + 1 >= _data->hitTimes; }

    // Number of the roar under way, from 0. Only Roar sets it, and the handlers read it when their
    // moment in the clip comes.
    int mTimesCount = 0;

private:
    void Active() override {
        SkillLogicBasePro::Active();
        Roar(0);
    }
    // Plays one roar and books what follows it. The number must be stored first, because
    // IsLastRoar, which shapes the stage, reads it.
    void Roar(int index) {
        mTimesCount = index;
        SpellStage cast = NextStage(index, IsLastRoar()).AutoFire().FireAt(base::At(_data->fireTime, index));
        cast.OnFire(&SkillNuHouZhenJi::OnFireHandle).Start();
        // Asked after Start, when the clip of this roar is the current one. Without a positive
        // attackWait the next step waits for 1, the end of the clip.
        const auto& clip = _role->Animation().CurrentAnimationData();
        cast.At(clip && clip->attackWait > 0 ? clip->attackWait : 1, &SkillNuHouZhenJi::OnActionFinish);
    }
    // Cuts the back-swing of every roar but the last by starting the next one here. With hitTimes
    // 3 the chain is Roar(0), Roar(1), Roar(2), and then the use is finished.
    void OnActionFinish() {
        if (IsLastRoar())
            isFinished = true;
        else
            Roar(mTimesCount + 1);
    }
    // One skill value is both the life of the area and the first value handed to the buff, so the
    // two last equally long.
    void CreateCycloneArea() {
        const float life = SkillValue(FirstOwn);
        BuffInfo buff = CreatBuffInfo(_data->cycloneBuffID);
        // Runs parallel to _dataCorrect: value 0 goes with the life, and 2, 3 and 4 with x, y and
        // z of the centre. Value 1 is not among them. Keep both lists the same length and order.
        buff._dataIndex = {0, 2, 3, 4};
        buff._dataCorrect = {life, Position().x, Position().y, Position().z};
        // An areaID below 1 means that the row wants no area; the buff made above is then dropped.
        MagicObject* area = _data->areaID < 1
                                ? nullptr
                                : PlaceBuffArea(*_role, _data->areaID, Position(), CheckTargetType::Enemy, {buff});
        if (area) area->SetLifeTime(life);
    }
};

struct SkillNuHouZhenJiDianNengData : SkillNuHouZhenJiData {
    int bulletNum = 0, bulletID = 0, boomEffectID = 0;

    template<class V>
    void Fields(V& v) {
        SkillNuHouZhenJiData::Fields(v);
        v("bulletNum", bulletNum);
        v("bulletID", bulletID);
        v("boomEffectID", boomEffectID);
    }
};

/// Each roar throws a ring of slow bullets, which the last one sets off.
class SkillNuHouZhenJiDianNeng : public WithRow<SkillNuHouZhenJiDianNengData, SkillNuHouZhenJi> {
    // Harm index of the bullets, apart from those of the roars, which use their own number.
    static constexpr int BulletHarmIndex = 4;

    // The roar itself comes first, with its harm, its buff and on the last one the whirlwind. The
    // last roar throws no new ring, so a skill with a single roar has no bullets to set off.
    void OnFireHandle() override {
        SkillNuHouZhenJi::OnFireHandle();
        if (IsLastRoar()) return BulletBoom();
        if (_data->bulletID < 1) return;
        // An object that is no MagicSlowExplodeBullet is stored as null by the cast below; such
        // entries are cleared before the next ring is added.
        std::erase(mMagicObjects, nullptr);
        for (int i = 0; i < _data->bulletNum; ++i) {
            // The step is a whole number of degrees: 8 bullets stand 45 apart, while 7 stand 51
            // apart and leave a last gap of 54. With bulletNum 0 the loop never gets here, so
            // nothing is divided by zero.
            const Vec3 direction = Turned(Forward(), static_cast<float>(i * (360 / _data->bulletNum)));
            MagicObject* bullet = Shoot(_data->bulletID, Position() + Vec3::Up, AnglesOf(direction),
                                        CreatSkillHarmInfo(mTimesCount, BulletHarmIndex));
            mMagicObjects.emplace_back(dynamic_cast<MagicSlowExplodeBullet*>(bullet));
        }
    }
    // The list is emptied before the first bullet explodes, so the loop runs over a list of its
    // own and the next use starts without old bullets.
    void BulletBoom() {
        for (const auto& bullet : std::exchange(mMagicObjects, {}))
            if (bullet && !bullet->IsDead()) bullet->BulletExplode();
    }

    // Bullets of all rings thrown so far, kept from roar to roar until BulletBoom takes them.
    std::vector<base::Ref<MagicSlowExplodeBullet>> mMagicObjects;
};

struct SkillQiangDunMengJiData : WithFields<SkillLogicBaseData, BodyPlace> {
    // Both entries are read with at(), which throws when the row has fewer than two.
    std::vector<float> fireTime; // of the pull and of the slam
    int dragEffectID = 0;
    float dragEffectTime = 0;
    int dragBuffID = 0;
    // How far ahead of the caster the point lies to which the enemies are pulled.
    float dragDis = 0;
    int attackEffectID = 0, attackBindType = 0;
    Float3 attackPosOffset, attackRotOffset;
    float attackEffectTime = 0;
    int attackBuffID = 0, areaID = 0, areaBuffID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("fireTime", fireTime, base::StoredArray());
        v("dragEffectID", dragEffectID);
        v("dragEffectTime", dragEffectTime);
        v("dragBuffID", dragBuffID);
        v("dragDis", dragDis);
        v("attackEffectID", attackEffectID);
        v("attackBindType", attackBindType);
        v("attackPosOffset", attackPosOffset);
        v("attackRotOffset", attackRotOffset);
        v("attackEffectTime", attackEffectTime);
        v("attackBuffID", attackBuffID);
        v("areaID", areaID);
        v("areaBuffID", areaBuffID);
    }
};

/// Pulls the enemies ahead to one point, and slams them there. Nothing can touch its caster until it has pulled.
class SkillQiangDunMengJi : public WithRow<SkillQiangDunMengJiData, SkillLogicBasePro> {
protected:
    // Looks for enemies again with the sector of stage 1, so the slam strikes who stands there
    // now, not the list of the pull. The area is placed even when the slam strikes no one.
    virtual void OnFireHandle() {
        const TargetList targets = EnemiesInSector(1, UsualBand);
        Battle::Harm(CreatSkillHarmInfo(1), targets);
        AddBuff(_data->attackBuffID, targets);
        if (_data->areaID < 1) return;
        if (MagicObject* area = PlaceBuffArea(*_role, _data->areaID, Position(), CheckTargetType::Enemy,
                                              {CreatBuffInfo(_data->areaBuffID)}))
            area->SetHarmInfo(CreatSkillHarmInfo(1));
    }

private:
    // Stage 0 pulls, and OnStartActionFinish decides at its end whether stage 1 follows. hasPulled
    // must be cleared first, or a pull of an earlier use would let an empty one go on.
    void Active() override {
        SkillLogicBasePro::Active();
        hasPulled = false;
        NextStage(0)
            .At(_data->dragEffectTime, [this] { BindEffect(*_role, _data->dragEffectID, *_data); })
            .AutoFire()
            .FireAt(_data->fireTime.at(0))
            .OnFire(&SkillQiangDunMengJi::DragRoleHandle)
            .Then(&SkillQiangDunMengJi::OnStartActionFinish)
            .AtTarget()
            .Start();
        // In PVP the caster gets none of these states during the pull.
        if (!Battle::IsPVPBattle())
            RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable});
    }
    // With no one in the sector it returns at once: hasPulled stays false, and the raised states
    // are not given back here.
    void DragRoleHandle() {
        const TargetList targets = EnemiesInSector(0, UsualBand);
        if (targets.empty()) return;
        hasPulled = true;
        DragTo(Position() + Forward() * _data->dragDis, targets, CreatBuffInfo(_data->dragBuffID));
        ValueChanger.RecoverAllStateValue();
    }
    void OnStartActionFinish() {
        // Either a target or a successful pull is enough to go on. Without a target, but with two
        // enemies caught by the pull, the slam still follows.
        isFinished = !currentTarget && !hasPulled;
        if (isFinished) return;
        LastStage(1)
            .At(_data->attackEffectTime, &SkillQiangDunMengJi::AddAttackEffect)
            .AutoFire()
            .FireAt(_data->fireTime.at(1))
            .OnFire(&SkillQiangDunMengJi::OnFireHandle)
            .Start();
    }
    void AddAttackEffect() {
        // The place is put together from the attack fields, because the BodyPlace inherited by the
        // row already serves the effect of the pull.
        BindEffect(*_role, _data->attackEffectID,
                   {_data->attackBindType, _data->attackPosOffset, _data->attackRotOffset});
    }

    bool hasPulled = false;
};

struct SkillQiangDunMengJiCiErData : SkillQiangDunMengJiData {
    int magicAreaID = 0;
    float distance = 0;

    template<class V>
    void Fields(V& v) {
        SkillQiangDunMengJiData::Fields(v);
        v("magicAreaID", magicAreaID);
        v("distance", distance);
    }
};

/// Thrusts a magic object ahead in place of the slam.
class SkillQiangDunMengJiCiEr : public WithRow<SkillQiangDunMengJiCiErData, SkillQiangDunMengJi> {
    // Replaces the whole slam, so there is no sector search and no buff area. The buff travels
    // inside the harm and reaches whoever the object harms.
    void OnFireHandle() override {
        if (_data->magicAreaID < 1) return;
        HarmInfo::Ptr harm = CreatSkillHarmInfo(1, 1);
        // An attackBuffID of 0 means no buff.
        if (_data->attackBuffID != 0) harm->attachBuff.push_back(CreatBuffInfo(_data->attackBuffID));
        Shoot(_data->magicAreaID, Position() + Forward() * _data->distance, Angles(), std::move(harm));
    }
};

} // namespace

// The classes are local to this file, so this function is the way by which the rest of the program
// gets at them. The strings are the keys they are registered under.
void RegisterRoarSkills() {
    RegisterSkill<SkillNuHouZhenJi>("SkillNuHouZhenJi");
    RegisterSkill<SkillNuHouZhenJiDianNeng>("SkillNuHouZhenJiDianNeng");
    RegisterSkill<SkillQiangDunMengJi>("SkillQiangDunMengJi");
    RegisterSkill<SkillQiangDunMengJiCiEr>("SkillQiangDunMengJiCiEr");
}
