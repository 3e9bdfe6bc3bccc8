// Fire bombs with their pools, bursts under the enemies, and a charge that leaves a burning road.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/actions/CastMoves.h"
#include "world/battle/Ground.h"
#include "world/body/RoleBody.h"
#include "world/content/Register.h"
#include "world/content/skills/extended/ExtendedSkill.h"
#include "world/magic/MagicObjectManager.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/targeting/TargetCollector.h"

using base::At;
using base::Random;

namespace {

struct SkillHuoHaiData : WithFields<SkillLogicBaseData, BodyPlace> {
    int fireEffectID = 0, effectID = 0, explodeEffectID = 0, areaEffectID = 0; // throw, bomb, landing and pool
    std::vector<float> fireTime;
    float radius = 0, areaRadius = 0; // of the ring in which bombs land, and of a pool
    float duration = 0, deltaTime = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("fireEffectID", fireEffectID);
        v("effectID", effectID);
        v("explodeEffectID", explodeEffectID);
        v("areaEffectID", areaEffectID);
        v("fireTime", fireTime, base::StoredArray());
        v("radius", radius);
        v("areaRadius", areaRadius);
        v("duration", duration);
        v("deltaTime", deltaTime);
    }
};

/// Lobs bombs around the target. From the end of the cast on their pools harm whoever stands in any of them.
class SkillHuoHai : public WithRow<SkillHuoHaiData, ExtendedSkill> {
    static constexpr float G = 10;

    struct Bullet {
        std::unique_ptr<CastGravityMove> flight; // null once it has landed
        Vec3 landing;
        int effect; // the bomb, then the pool
        float timeLeft = 0;
        bool isFinished = false;
    };

    void Active() override {
        ExtendedSkill::Active();
        animationOverEnd = mIsFired = false;
        mDeltaTime = 0;
        AtEnd([this] {
            for (const Bullet& bomb : std::exchange(mBullets, {})) EndEffect(bomb.effect);
        });
        SpellStage cast = NextStage(0).Turning(*_data).Then([this] { spellFinished = mIsFired = true; });
        for (const float time : _data->fireTime) cast.At(time, &SkillHuoHai::OnFireHandle);
        cast.Start();
    }
    void OnFireHandle() {
        BindEffect(_data->fireEffectID, *_data);
        EffectObject* bomb = Man::Effect()->GetEffectByUniqueID(BindEffect(_data->effectID, *_data));
        if (!bomb) return;
        _role->Body().DetachEffect(bomb);
        const Vec3 aim = currentTarget ? currentTarget->Position() : Position() + Forward() * BaseData().spellDistance;
        const Vec3 outwards = Turned(Vec3::Forward, static_cast<float>(Random::Range(0, 360)));
        const Vec3 landing = aim + outwards * Random::Range(_data->areaRadius, _data->radius - _data->areaRadius);
        const Vec3 start = bomb->Trans()->Position();
        const float fall = start.y - landing.y; // without one it lands at once
        const float speed = fall > 0 ? Flat(landing - start).Length() / std::sqrt(2 * fall / G) : 0;
        mBullets.push_back(
            {std::make_unique<CastGravityMove>(bomb->Trans(), start, landing, speed, G), landing, bomb->UniqueID()});
    }
    void OnUpdate() override {
        ExtendedSkill::OnUpdate();
        for (Bullet& bomb : mBullets) bomb.flight ? Fly(bomb) : Burn(bomb);
        std::erase_if(mBullets, [](const Bullet& bomb) { return bomb.isFinished; });
        if (!mIsFired || !enable) return;
        if ((mDeltaTime += DeltaTime()) >= _data->deltaTime) {
            mDeltaTime -= _data->deltaTime;
            OnHarmHandle();
        }
        isFinished = mBullets.empty();
    }
    void Fly(Bullet& bomb) const {
        // The node of an effect that has ended serves others.
        if (!Man::Effect()->GetEffectByUniqueID(bomb.effect)) bomb.flight->CustomMove = [](Vec3) {};
        bomb.flight->Update();
        if (!bomb.flight->IsFinished()) return;
        bomb.flight.reset();
        EndEffect(bomb.effect);
        ShowEffect(_data->explodeEffectID, bomb.landing);
        bomb.effect = ShowEffect(_data->areaEffectID, bomb.landing);
        bomb.timeLeft = _data->duration;
        bomb.isFinished = _data->areaEffectID == 0;
    }
    void Burn(Bullet& bomb) const {
        bomb.isFinished = (bomb.timeLeft -= DeltaTime()) <= 0;
        if (bomb.isFinished) EndEffect(bomb.effect);
    }
    void OnHarmHandle() const {
        TargetList burnt;
        for (const auto& target : TargetCollector::Instance().Targets()) {
            if (!target || target == _role || Battle::IsFriendly(_role->Group(), *target)) continue;
            const auto reaches = [&](const Bullet& bomb) {
                return !bomb.flight && (target->Position() - bomb.landing).Length() <= _data->areaRadius;
            };
            if (std::ranges::any_of(mBullets, reaches)) burnt.push_back(target);
        }
        if (!burnt.empty()) Battle::Harm(CreatSkillHarmInfo(0), burnt);
    }

    std::vector<Bullet> mBullets;
    float mDeltaTime = 0;
    bool mIsFired = false;
};

struct SkillHuoYanJiQiRenData : SkillLogicBaseData {
    float fireTime = 0;
    int areaHitID = 0, exportAreaHitID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTime", fireTime);
        v("areaHitID", areaHitID);
        v("exportAreaHitID", exportAreaHitID);
    }
};

/// Under each enemy around, a burst at once and an explosion after it.
class SkillHuoYanJiQiRen : public WithRow<SkillHuoYanJiQiRenData, ExtendedSkill> {
    void Active() override {
        ExtendedSkill::Active();
        LastStage(0).AutoFire().FireAt(_data->fireTime).OnFire(&SkillHuoYanJiQiRen::OnFireHandle).Start();
    }
    void OnFireHandle() {
        for (const auto& enemy : EnemiesAround(Position(), AttackRange(0), Band)) {
            PlaceArea<MagicArea>(_data->areaHitID, enemy->Position(), 0);
            PlaceArea<MagicAreaDelayExplode>(_data->exportAreaHitID, enemy->Position(), 1);
        }
    }
    template<class Kind>
    void PlaceArea(int id, Vec3 position, int harmIndex) const {
        MagicObject* area =
            id < 1 ? nullptr : Man::Magic()->CreatMagicObject<Kind>(_role.Get(), id, position, Angles());
        if (!area) return;
        area->SetHarmInfo(CreatSkillHarmInfo(harmIndex, controller->Att()));
        area->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
    }
};

struct SkillHuoYanLuJingData : SkillLogicBaseData {
    std::vector<Float3> tpPoint;
    std::vector<int> flashEffectIDs;
    float disappearTime = 0;
    std::vector<Float3> rushPoint; // one for each of the points above
    float rushStart = 0, rushEnd = 0;
    int roadEffectID = 0;
    float fireTime = 0, width = 0, totalTime = 0, harmTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("tpPoint", tpPoint, base::StoredArray());
        v("flashEffectIDs", flashEffectIDs, base::StoredArray());
        v("disappearTime", disappearTime);
        v("rushPoint", rushPoint, base::StoredArray());
        v("rushStart", rushStart);
        v("rushEnd", rushEnd);
        v("roadEffectID", roadEffectID);
        v("fireTime", fireTime);
        v("width", width);
        v("totalTime", totalTime);
        v("harmTime", harmTime);
    }
};

/// Vanishes, comes back at one of its points, warns, and charges across. Its way burns for a time.
class SkillHuoYanLuJing : public WithRow<SkillHuoYanLuJingData, ExtendedSkill> {
    enum Stages { Vanish, Appear, Charge };
    static constexpr float WarningTime = 1.5f;

    void Active() override {
        ExtendedSkill::Active();
        animationOverEnd = false;
        AtEnd([this] { Recover(); });
        Flash(Vanish).Then(&SkillHuoYanLuJing::SetDisappear).Start();
    }
    SpellStage Flash(Stages stage) {
        ShowEffect(At(_data->flashEffectIDs, stage), Position());
        return NextStage(stage);
    }
    void SetDisappear() {
        isHidden = true;
        _role->Body().EnableBody(false);
        for (const auto value : {RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable})
            ValueChanger.SetStateValue(value, true);
        After(_data->disappearTime, [this] { Reappear(); });
    }
    void Recover() {
        ValueChanger.RecoverAllStateValue();
        if (std::exchange(isHidden, false) && _role) _role->Body().EnableBody(true);
    }
    void Reappear() {
        const int index = Random::Range(0, static_cast<int>(_data->tpPoint.size()));
        _role->SetPosition(Vec3(At(_data->tpPoint, index)));
        const Vec3 way = Vec3(At(_data->rushPoint, index)) - Position();
        const float length = way.Length();
        _role->SetRotationEuler(AnglesOf(way));
        Recover();
        Flash(Appear).Then([this, length] { RushStart(length); }).Start();
        Man::Effect()->CreatRecWarning(Position(), Angles(), WarningTime, _data->width, length);
    }
    void RushStart(float length) {
        const Vec3 start = Position();
        const float radius = _role->GetTargetRadius();
        SpellStage cast = NextStage(Charge).Moving(length, _data->rushStart, _data->rushEnd).AutoFire().AutoBack();
        cast->SetCheck(CheckTargetType::Enemy, radius, radius, true, false, true,
                       Bind(&SkillHuoYanLuJing::OnHitTarget));
        cast.OnFire([this, start] { FadeAtEnd(ShowEffect(_data->roadEffectID, start, Angles())); });
        cast.Then([this] { spellFinished = true; }).Start();
        After(_data->totalTime, [this] { isFinished = true; });

        // The road harms to its end, also when the use is broken.
        const auto burn = [this, start, forward = Forward()](Utils::Timer&) {
            const float soFar = (Position() - start).Length();
            Battle::Harm(CreatSkillHarmInfo(1), TargetCollector::Instance().FindEnemyTargetByRect(
                                                    *_role, start, forward, _data->width / 2, soFar, Band));
        };
        if (_data->totalTime > 0)
            Utils::IntervalSafeTimer::Create(_data->harmTime, _data->totalTime, true,
                                             Utils::Timer::OnTimer::Guarded(this, burn))
                ->Active();
    }
    void OnHitTarget(const TargetList& targets) { Battle::Harm(CreatSkillHarmInfo(0), targets); }

    bool isHidden = false;
};

} // namespace

void RegisterFireSkills() {
    RegisterSkill<SkillHuoHai>("SkillHuoHai");
    RegisterSkill<SkillHuoYanJiQiRen>("SkillHuoYanJiQiRen");
    RegisterSkill<SkillHuoYanLuJing>("SkillHuoYanLuJing");
}
