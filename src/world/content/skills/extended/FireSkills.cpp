// Fire bombs with their pools, bursts under the enemies, and a charge that leaves a burning road.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/LobbedPools.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/targeting/TargetCollector.h"

using base::At;
using base::Random;
using base::Vec3;

namespace {

struct SkillHuoHaiData : WithFields<SkillLogicBaseData, BodyPlace> {
    int fireEffectID = 0, effectID = 0, explodeEffectID = 0, areaEffectID = 0; // throw, bomb, landing and pool
    // One bomb is thrown for each entry.
    std::vector<float> fireTime;
    // radius should be at least twice areaRadius, or the range from which the landing distance is
    // drawn turns round.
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
class SkillHuoHai : public WithRow<SkillHuoHaiData, SkillLogicBasePro> {
    static constexpr float G = 10;

    void Active() override {
        SkillLogicBasePro::Active();
        // The end of the clip must not end the use, since the pools outlast it; OnUpdate finishes
        // it when they are gone.
        animationOverEnd = false;
        mDeltaTime = 0;
        // Bombs and pools belong to the use, so those still there when it ends are faded.
        AtEnd([this] { mBullets.FadeAll(); });
        SpellStage cast = NextStage(0).Turning(*_data).Then([this] { spellFinished = true; });
        for (const float time : _data->fireTime) cast.At(time, &SkillHuoHai::OnFireHandle);
        cast.Start();
    }
    void OnFireHandle() {
        BindEffect(*_role, _data->fireEffectID, *_data);
        // Bound to the body first to get its starting place, and then detached so that it can fly
        // on its own without following the hand.
        EffectObject* bomb = FindEffect(BindEffect(*_role, _data->effectID, *_data));
        if (!bomb) return;
        _role->Body().DetachEffect(bomb);
        // Without a target the ring lies ahead of the caster, at the skill's cast distance.
        const Vec3 aim = currentTarget ? currentTarget->Position() : Position() + Forward() * BaseData().spellDistance;
        const Vec3 outwards = Turned(Vec3::Forward, static_cast<float>(Random::Range(0, 360)));
        // Keeps each pool inside the ring. With radius 8 and areaRadius 2 the centre lands 2 to 6
        // from the aim, so the pool's near edge doesn't pass the aim and its far edge stays within
        // 8.
        const Vec3 landing = aim + outwards * Random::Range(_data->areaRadius, _data->radius - _data->areaRadius);
        const Vec3 start = bomb->Trans()->Position();
        const float fall = start.y - landing.y; // without one it lands at once
        // The horizontal speed that covers the way in just the time of the fall, the root of 2 *
        // fall / G. A fall of 5 takes 1 second, so a landing place 6 away needs a speed of 6.
        const float speed = fall > 0 ? Horizontal(landing - start).Length() / std::sqrt(2 * fall / G) : 0;
        mBullets.Throw(bomb->UniqueID(), landing, speed, G);
    }
    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        // Runs before the test below, since bombs already fly and land while the cast is still
        // going on.
        mBullets.Update(DeltaTime(), {_data->explodeEffectID, _data->areaEffectID, _data->duration});
        if (!spellFinished || !enable) return; // also when the cast was cut short
        if ((mDeltaTime += DeltaTime()) >= _data->deltaTime) {
            // Keeps the remainder so that the rhythm doesn't drift: with a deltaTime of 0.5, a sum
            // of 0.52 leaves 0.02. There is at most one harm in a frame; what a long frame leaves
            // over is made up in the frames that follow.
            mDeltaTime -= _data->deltaTime;
            Battle::Harm(CreatSkillHarmInfo(0), mBullets.TargetsOf(*_role, _data->areaRadius));
        }
        // Reached only after the cast, so the time before the first bomb, when there is nothing in
        // the air either, doesn't end the use.
        isFinished = mBullets.IsEmpty();
    }

    LobbedPools mBullets;
    float mDeltaTime = 0;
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
class SkillHuoYanJiQiRen : public WithRow<SkillHuoYanJiQiRenData, SkillLogicBasePro> {
    // The enemies are looked up when the fire comes and not when the use begins, so those who have
    // come into range by then are struck too.
    void Active() override {
        SkillLogicBasePro::Active();
        LastStage(0).AutoFire().FireAt(_data->fireTime).OnFire(&SkillHuoYanJiQiRen::OnFireHandle).Start();
    }
    void OnFireHandle() {
        for (const auto& enemy : EnemiesAround(Position(), AttackRange(0), UsualBand)) {
            // Both areas get the spot where the enemy stands now. They aren't tied to him, so he
            // can walk away before the explosion.
            const Vec3 place = enemy->Position();
            if (_data->areaHitID > 0)
                PlaceArea<MagicArea>(*_role, _data->areaHitID, place, Angles(), CreatSkillHarmInfo());
            // Independent of the burst above: an id of 0 or less leaves out just that one. The
            // explosion has the values of hit 1.
            if (_data->exportAreaHitID > 0)
                PlaceArea<MagicAreaDelayExplode>(*_role, _data->exportAreaHitID, place, Angles(),
                                                 CreatSkillHarmInfo(1, controller->Att()));
        }
    }
};

struct SkillHuoYanLuJingData : SkillLogicBaseData {
    std::vector<Float3> tpPoint;
    // By stage: the first for vanishing, the second for coming back. The charge has none.
    std::vector<int> flashEffectIDs;
    float disappearTime = 0;
    std::vector<Float3> rushPoint; // one for each of the points above
    float rushStart = 0, rushEnd = 0;
    int roadEffectID = 0;
    float fireTime = 0, width = 0, totalTime = 0, harmTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("tpPoint", tpPoint, base::StoredArray(), EachEntry);
        v("flashEffectIDs", flashEffectIDs, base::StoredArray());
        v("disappearTime", disappearTime);
        v("rushPoint", rushPoint, base::StoredArray(), EachEntry);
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
class SkillHuoYanLuJing : public WithRow<SkillHuoYanLuJingData, SkillLogicBasePro> {
    // The values are also the indices of the clips and of the flash effects, so their order must
    // be that of the row.
    enum Stages { Vanish, Appear, Charge };
    static constexpr float WarningTime = 1.5f;

    void Active() override {
        SkillLogicBasePro::Active();
        animationOverEnd = false;
        // However the use ends, the body must be shown again and the raised states taken back.
        AtEnd([this] { Recover(); });
        Flash(Vanish).Then(&SkillHuoYanLuJing::SetDisappear).Start();
    }
    SpellStage Flash(Stages stage) {
        ShowEffect(At(_data->flashEffectIDs, stage), Position());
        return NextStage(stage);
    }
    // From here until Reappear the role is unseen and can't be harmed or targeted. The flag tells
    // Recover that the body has to be enabled again.
    void SetDisappear() {
        isHidden = true;
        _role->Body().EnableBody(false);
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable});
        After(_data->disappearTime, [this] { Reappear(); });
    }
    // Called on coming back and once more at the end of the use. The exchange enables the body
    // just once for each vanishing, and the role may be gone by then.
    void Recover() {
        ValueChanger.RecoverAllStateValue();
        if (std::exchange(isHidden, false) && _role) _role->Body().EnableBody(true);
    }
    void Reappear() {
        // One index serves both lists, so each point keeps its own end of the charge.
        const int index = Random::Range(0, static_cast<int>(_data->tpPoint.size()));
        _role->SetPosition(Vec3(At(_data->tpPoint, index)));
        // Position is already the new place here, so this must stay after SetPosition. From (0, 0,
        // 0) to (0, 0, 12) the length is 12, and the warning and the charge both use it.
        const Vec3 way = Vec3(At(_data->rushPoint, index)) - Position();
        const float length = way.Length();
        _role->SetRotationEuler(AnglesOf(way));
        // Only after the role has been moved and turned, so that it shows up in its new place,
        // already facing along the charge.
        Recover();
        Flash(Appear).Then([this, length] { RushStart(length); }).Start();
        // The warning lasts its fixed time, while the charge waits for the end of the Appear clip.
        // A change to one of them doesn't move the other.
        Man::Effect()->CreatRecWarning(Position(), Angles(), WarningTime, _data->width, length);
    }
    void RushStart(float length) {
        // From now on an interruption of the clip no longer breaks the use in OnAnimationSpellEnd.
        isStarted = true;
        // Kept by value, because the caster leaves this place while the road still needs it.
        const Vec3 start = Position();
        const float radius = _role->GetTargetRadius();
        SpellStage cast = NextStage(Charge).Moving(length, _data->rushStart, _data->rushEnd).AutoFire().AutoBack();
        cast->SetCheck(CheckTargetType::Enemy, radius, radius, true, false, true,
                       Bind(&SkillHuoYanLuJing::OnHitTarget));
        cast.OnFire([this, start] { FadeAtEnd(ShowEffect(_data->roadEffectID, start, Angles())); });
        cast.Then([this] { spellFinished = true; }).Start();
        // The end of the charge only sets spellFinished; the use itself lasts for totalTime,
        // counted from here.
        After(_data->totalTime, [this] { isFinished = true; });

        // The road harms to its end, also when the use is broken.
        const auto burn = [this, start, forward = Forward()](Utils::Timer&) {
            // Measured at each tick, so the burning strip grows with the charge: 4 long when the
            // caster has come 4 far. The search wants half the width, 1.5 for a road 3 wide. Start
            // and direction stay as they were at the outset.
            const float soFar = (Position() - start).Length();
            Battle::Harm(CreatSkillHarmInfo(1), TargetCollector::Instance().FindEnemyTargetByRect(
                                                    *_role, start, forward, _data->width / 2, soFar, UsualBand));
        };
        // A life of 0 would let the timer run endlessly. It is made directly because Repeat stops
        // with the use, and it is guarded because burn works through this object.
        if (_data->totalTime > 0)
            Utils::IntervalSafeTimer::Create(_data->harmTime, _data->totalTime, true,
                                             Utils::Timer::OnTimer::Guarded(this, burn))
                ->Active();
    }
    // The charge itself harms with hit 0, the road with hit 1.
    void OnHitTarget(const TargetList& targets) { Battle::Harm(CreatSkillHarmInfo(0), targets); }
    void OnAnimationSpellEnd() override {
        SkillLogicBasePro::OnAnimationSpellEnd();
        if (!isStarted) Break(); // or it would charge in the middle of what has cut it off
    }

    bool isHidden = false;
};

} // namespace

void RegisterFireSkills() {
    RegisterSkill<SkillHuoHai>("SkillHuoHai");
    RegisterSkill<SkillHuoYanJiQiRen>("SkillHuoYanJiQiRen");
    RegisterSkill<SkillHuoYanLuJing>("SkillHuoYanLuJing");
}
