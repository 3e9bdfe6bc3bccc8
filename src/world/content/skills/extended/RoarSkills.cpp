// The roar and the shield slam, which leave an area that holds a buff on the enemies in it; and their rune forms.

#include "world/body/RoleAnimation.h"
#include "world/content/Register.h"
#include "world/content/skills/extended/ExtendedSkill.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/magic/bullets/SlowBullets.h"

namespace {

class BuffAreaSkill : public ExtendedSkill {
protected:
    /// At the caster. Null for an id below 1, and for a magic object of another kind.
    MagicObject* LeaveArea(int areaID, const BuffInfo& buff) {
        auto* area = areaID < 1 ? nullptr : dynamic_cast<MagicEnterExitArea*>(CreatMagicObject(areaID, Position(), {}));
        if (!area) return nullptr;
        area->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
        // Those who leave lose the buff also when the caster is gone by then.
        area->AddTargetHandle(
            [buff, caster = _role](MagicObject&, const EventMagicObjHandleTarget& event, const base::VariantList&) {
                if (event.index != MagicEnterExitArea::Enter)
                    Battle::RemoveBuff(event.targets, buff._buffID);
                else if (caster)
                    Battle::AddBuff(buff, event.targets);
            });
        return area;
    }
};

struct SkillNuHouZhenJiData : SkillLogicBaseData {
    int hitTimes = 0;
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
class SkillNuHouZhenJi : public WithRow<SkillNuHouZhenJiData, BuffAreaSkill> {
protected:
    virtual void OnFireHandle() {
        if (IsLastRoar()) CreateCycloneArea();
        if (mTimesCount >= std::ssize(_data->attackRange)) return;
        const TargetList targets = EnemiesAround(Position(), AttackRange(mTimesCount), Band);
        Battle::Harm(CreatSkillHarmInfo(mTimesCount, mTimesCount), targets);
        AddBuff(_data->dizzyBuffID, targets);
    }
    bool IsLastRoar() const { return mTimesCount + 1 >= _data->hitTimes; }

    int mTimesCount = 0;

private:
    void Active() override {
        ExtendedSkill::Active();
        Roar(0);
    }
    void Roar(int index) {
        mTimesCount = index;
        SpellStage cast = NextStage(index, IsLastRoar()).AutoFire().FireAt(base::At(_data->fireTime, index));
        cast.OnFire(&SkillNuHouZhenJi::OnFireHandle).Start();
        const auto& clip = _role->Animation().CurrentAnimationData();
        cast.At(clip && clip->attackWait > 0 ? clip->attackWait : 1, &SkillNuHouZhenJi::OnActionFinish);
    }
    void OnActionFinish() {
        if (IsLastRoar())
            isFinished = true;
        else
            Roar(mTimesCount + 1);
    }
    void CreateCycloneArea() {
        const float life = SkillValue(FirstOwn);
        BuffInfo buff = CreatBuffInfo(_data->cycloneBuffID);
        buff._dataIndex = {0, 2, 3, 4};
        buff._dataCorrect = {life, Position().x, Position().y, Position().z};
        if (MagicObject* area = LeaveArea(_data->areaID, buff)) area->SetLifeTime(life);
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
    static constexpr int BulletHarmIndex = 4;

    void OnFireHandle() override {
        SkillNuHouZhenJi::OnFireHandle();
        if (IsLastRoar()) return BulletBoom();
        if (_data->bulletID < 1) return;
        std::erase(mMagicObjects, nullptr);
        for (int i = 0; i < _data->bulletNum; ++i) {
            const Vec3 direction = Turned(Forward(), static_cast<float>(i * (360 / _data->bulletNum)));
            MagicObject* bullet = Shoot(_data->bulletID, Position() + Vec3::Up, AnglesOf(direction),
                                        CreatSkillHarmInfo(mTimesCount, BulletHarmIndex));
            mMagicObjects.emplace_back(dynamic_cast<MagicSlowExplodeBullet*>(bullet));
        }
    }
    void BulletBoom() {
        for (const auto& bullet : std::exchange(mMagicObjects, {}))
            if (bullet && !bullet->IsDead()) bullet->BulletExplode();
    }

    std::vector<base::Ref<MagicSlowExplodeBullet>> mMagicObjects;
};

struct SkillQiangDunMengJiData : WithFields<SkillLogicBaseData, BodyPlace> {
    std::vector<float> fireTime; // of the pull and of the slam
    int dragEffectID = 0;
    float dragEffectTime = 0;
    int dragBuffID = 0;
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
class SkillQiangDunMengJi : public WithRow<SkillQiangDunMengJiData, BuffAreaSkill> {
protected:
    virtual void OnFireHandle() {
        const TargetList targets = EnemiesInSector(1, Band);
        Battle::Harm(CreatSkillHarmInfo(1), targets);
        AddBuff(_data->attackBuffID, targets);
        if (MagicObject* area = LeaveArea(_data->areaID, CreatBuffInfo(_data->areaBuffID)))
            area->SetHarmInfo(CreatSkillHarmInfo(1));
    }

private:
    void Active() override {
        ExtendedSkill::Active();
        hasPulled = false;
        NextStage(0)
            .At(_data->dragEffectTime, [this] { BindEffect(_data->dragEffectID, *_data); })
            .AutoFire()
            .FireAt(_data->fireTime.at(0))
            .OnFire(&SkillQiangDunMengJi::DragRoleHandle)
            .Then(&SkillQiangDunMengJi::OnStartActionFinish)
            .AtTarget()
            .Start();
        if (Battle::IsPVPBattle()) return;
        for (const auto value : {RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable})
            ValueChanger.SetStateValue(value, true);
    }
    void DragRoleHandle() {
        const TargetList targets = EnemiesInSector(0, Band);
        if (targets.empty()) return;
        hasPulled = true;
        const Vec3 point = Position() + Forward() * _data->dragDis;
        BuffInfo buff = CreatBuffInfo(_data->dragBuffID);
        buff._dataIndex = {1, 2, 3};
        for (const auto& target : targets) {
            if (!target) continue;
            const Vec3 way = point - target->Position();
            buff._dataCorrect = {way.x, way.y, way.z};
            Battle::AddBuff(buff, {target});
        }
        ValueChanger.RecoverAllStateValue();
    }
    void OnStartActionFinish() {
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
        BindEffect(_data->attackEffectID, {_data->attackBindType, _data->attackPosOffset, _data->attackRotOffset});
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
    void OnFireHandle() override {
        if (_data->magicAreaID < 1) return;
        HarmInfo::Ptr harm = CreatSkillHarmInfo(1, 1);
        if (_data->attackBuffID != 0) harm->attachBuff.push_back(CreatBuffInfo(_data->attackBuffID));
        Shoot(_data->magicAreaID, Position() + Forward() * _data->distance, Angles(), std::move(harm));
    }
};

} // namespace

void RegisterRoarSkills() {
    RegisterSkill<SkillNuHouZhenJi>("SkillNuHouZhenJi");
    RegisterSkill<SkillNuHouZhenJiDianNeng>("SkillNuHouZhenJiDianNeng");
    RegisterSkill<SkillQiangDunMengJi>("SkillQiangDunMengJi");
    RegisterSkill<SkillQiangDunMengJiCiEr>("SkillQiangDunMengJiCiEr");
}
