// How the lord of death makes the floor dangerous.

#include "base/Random.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/skills/SkillLogicBasePro.h"

using base::At;
using base::Vec3;

namespace {

// Endangers spots of the arena in three ways: marks that explode after a warning, areas placed one
// per use, and a whirl that leaves areas behind as it moves. Each class starts a stage in Active
// and does its work from the clip's fire or end, from timers and from OnUpdate. Harm and buffs go
// to the enemies found around a point at that moment, or are left to an area made with Shoot. Some
// members outlast a use: the pools of points, the index of the next area and the place of the last
// one, so what one use did shapes the next.
struct SkillSWLZBuSiYiZhiData : SkillLogicBaseData {
    int effectID = 0, totalCount = 0, buffID = 0, shakeID = 0;
    std::vector<Float3> points;
    float radius = 0, deltaTime = 0, explodeTime = 0;
    int yujingEffect = 0, explodeEffect = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effectID", effectID);
        v("totalCount", totalCount);
        v("buffID", buffID);
        v("shakeID", shakeID);
        v("points", points, base::StoredArray());
        v("radius", radius);
        v("deltaTime", deltaTime);
        v("explodeTime", explodeTime);
        v("yujingEffect", yujingEffect);
        v("explodeEffect", explodeEffect);
    }
};

/// Marks some of the row's points, one after another. Each mark explodes later, whatever becomes of the use, and buffs
/// the enemies there. Marks that a use had no time for are made by the next.
class SkillSWLZBuSiYiZhi final : public WithRow<SkillSWLZBuSiYiZhiData, SkillLogicBasePro> {
public:
    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) override {
        WithRow::LoadConfigFromObject(row);
        // Fills the pool from which the uses draw. It appends, so it counts on one load for each
        // object.
        for (const Float3 point : _data->points) mPoints.emplace_back(point);
    }

private:
    void Active() override {
        SkillLogicBasePro::Active();
        // Starts full, so that the first mark comes with the first update after the fire and not a
        // deltaTime later.
        mFireTimeCount = _data->deltaTime;
        mFireTimes = 0;
        OnlyStage().AutoFire().OnFire([this] { mIsStartFire = true; }).Start();
        SelectPoints();
    }

    // Moves totalCount random points from mPoints to mSelectPoints. A drawn point is erased before
    // the next draw, so none comes twice unless the row has it twice. When fewer are left than are
    // wanted, it only warns and draws nothing.
    void SelectPoints() {
        if (std::ssize(mPoints) < _data->totalCount)
            return ClientLogic::Debug::LogWarning("points count less than total count");
        for (int i = 0; i < _data->totalCount; ++i) {
            // Relies on Range leaving out its upper bound, for size() itself would be past the
            // last point.
            const auto drawn = mPoints.begin() + base::Random::Range(0, static_cast<int>(mPoints.size()));
            mSelectPoints.push_back(*drawn);
            mPoints.erase(drawn);
        }
    }

    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        // The order of the tests matters: time is added only after the fire and while drawn points
        // are left. Otherwise the sum would run ahead, and the marks would come one update after
        // another.
        if (!mIsStartFire || mFireTimes >= std::ssize(mSelectPoints) ||
            (mFireTimeCount += DeltaTime()) < _data->deltaTime)
            return;
        Mark(At(mSelectPoints, mFireTimes));
        // Takes off one interval instead of setting 0, to carry the rest over. With a deltaTime of
        // 0.5 the sum starts at 0.5, a frame of 0.02 makes it 0.52, the mark is made and 0.02
        // counts toward the next. One update makes one mark at most.
        mFireTimeCount -= _data->deltaTime;
        if (++mFireTimes < _data->totalCount) return;
        // All marks of the use are made, so the drawn points go back to the pool and can be drawn
        // again.
        mPoints.insert(mPoints.end(), mSelectPoints.begin(), mSelectPoints.end());
        mSelectPoints.clear();
        mIsStartFire = false;
    }

    void Mark(Vec3 point) {
        // Both are copied, so that the timer needs neither row nor skill to end the warning and
        // show the blast. Only the harm goes through Bind, as it works on the skill.
        const int warning = ShowEffect(_data->yujingEffect, point), blast = _data->explodeEffect;
        Utils::DelayTimer::Create(_data->explodeTime,
                                  [=, catchEnemies = Bind([this, point] { HarmHandle(point); })](Utils::Timer&) {
                                      EndEffect(warning);
                                      ShowEffect(blast, point);
                                      catchEnemies();
                                  });
    }

    void HarmHandle(Vec3 point) {
        const TargetList caught = EnemiesAround(point, _data->radius, UsualBand);
        // With nobody caught there is no shake either.
        if (caught.empty()) return;
        Battle::AddBuff(BuffInfo(_data->buffID), caught);
        if (auto* camera = CamerasManager::Current(); camera && _data->shakeID > 0)
            camera->Shake().StartShake(_data->shakeID);
    }

    // Together the two lists hold the points of the row: a draw moves them over, and the last mark
    // moves them back.
    std::vector<Vec3> mPoints, mSelectPoints; // not drawn, and drawn
    bool mIsStartFire = false;
    float mFireTimeCount = 0;
    int mFireTimes = 0;
};

// The lists belong together by index: entry i of each gives the id, place, angles and warning of
// one area.
struct SkillSWLZHeiAnFuHuaData : SkillLogicBaseData {
    std::vector<int> areaID;
    std::vector<Float3> areaPos, areaAngle;
    std::vector<int> warningEffectID;
    float delayCreatAreaTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("areaID", areaID, base::StoredArray(), EachEntry);
        v("areaPos", areaPos, base::StoredArray(), EachEntry);
        v("areaAngle", areaAngle, base::StoredArray(), EachEntry);
        v("warningEffectID", warningEffectID, base::StoredArray(), EachEntry);
        v("delayCreatAreaTime", delayCreatAreaTime);
    }
};

/// Each use warns of the next area of the row, and then makes it. After the last one it only plays its clip.
class SkillSWLZHeiAnFuHua final : public WithRow<SkillSWLZHeiAnFuHuaData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        animationOverEnd = false;
        OnlyStage().AutoFire().AutoBack().OnFire(&SkillSWLZHeiAnFuHua::Fire).Start();
    }

    void Fire() {
        // With 3 areas the first three uses find index 0, 1 and 2 here; the fourth finds 3 and is
        // finished without warning or area.
        isFinished = index >= _data->areaID.size();
        if (isFinished) return;
        // Moved on before the area exists, so a use cut short during the delay has still spent its
        // entry. The timer keeps i, which later uses can't change.
        const std::size_t i = index++;
        const Vec3 place(At(_data->areaPos, i)), angles(At(_data->areaAngle, i));
        ShowEffect(At(_data->warningEffectID, i), place, angles);
        After(_data->delayCreatAreaTime, [=, this] {
            Shoot(_data->areaID[i], place, angles, CreatSkillHarmInfo());
            isFinished = true;
        });
        SpellSuccessHandle();
    }

    std::size_t index = 0; // over all uses
};

struct SkillSWLZMinJieXuanFengData : SkillLogicBaseData {
    float loopTime = 0;
    int loopEffect = 0;
    float creatLengh = 0; // of the way between two areas
    int areaID = 0;
    float moveSpeed = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("loopTime", loopTime);
        v("loopEffect", loopEffect);
        v("creatLengh", creatLengh);
        v("areaID", areaID);
        v("moveSpeed", moveSpeed);
    }
};

/// Whirls after its target, harming all around, and leaves a trail of areas.
class SkillSWLZMinJieXuanFeng final : public WithRow<SkillSWLZMinJieXuanFengData, SkillLogicBasePro> {
    enum Phase { WindUp, Whirl, Closing }; // the stages of the row

    void Active() override {
        SkillLogicBasePro::Active();
        NextStage(WindUp).Then(&SkillSWLZMinJieXuanFeng::StartRotate).Start();
    }

    void StartRotate() {
        constexpr float HarmInterval = 0.5f;
        // 0.8 of the attack range, 4 for a range of 5, lies inside the circle that the repeated
        // harm below covers.
        OpenMove(AttackRange(0) * 0.8f, _data->moveSpeed, 0);
        After(_data->loopTime, Bind(&SkillSWLZMinJieXuanFeng::EndAni));
        RaiseStates({RoleStateValue::BaTi});
        loopEffectid = _role->Body().BindEffect(_data->loopEffect, CHILD_EFFECT_POINT::TOP);
        NextStage(Whirl).Start();
        // Called once by hand, so that the trail begins where the whirl does and OnUpdate measures
        // from there.
        CreatArea();
        Repeat(HarmInterval, 0,
               [this] { Battle::Harm(CreatSkillHarmInfo(0), EnemiesAround(Position(), AttackRange(0))); });
    }

    void CreatArea() {
        lastCreatPos = Position();
        Shoot(_data->areaID, lastCreatPos, {}, CreatSkillHarmInfo());
    }

    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        // Compares squares, which spares a root: with a creatLengh of 3 an area is due from 9 on.
        // Height doesn't count. A long way covered in one update still makes one area, at the
        // present position.
        if (Horizontal(Position() - lastCreatPos).SquaredLength() >= _data->creatLengh * _data->creatLengh) CreatArea();
    }

    // Takes back what StartRotate set up: effect, movement and state. The repeated harm has no
    // other end in this class than the cleaning of the timers in the last line.
    void EndAni() {
        EndEffect(std::exchange(loopEffectid, -1));
        CloseMove();
        ValueChanger.RecoverStateValue(RoleStateValue::BaTi);
        LastStage(Closing).Start();
        TimerCollection.CleanAllTimer();
    }

    void OnAnimationSpellEnd() override {
        SkillLogicBasePro::OnAnimationSpellEnd();
        // Whichever of this and EndAni comes first gets the id; the exchange leaves -1 for the
        // other, so no effect is ended twice.
        EndEffect(std::exchange(loopEffectid, -1));
    }

    int loopEffectid = -1;
    Vec3 lastCreatPos; // also of an earlier use
};

} // namespace

void RegisterBossAreaSkills() {
    RegisterSkill<SkillSWLZBuSiYiZhi>("SkillSWLZBuSiYiZhi");
    RegisterSkill<SkillSWLZHeiAnFuHua>("SkillSWLZHeiAnFuHua");
    RegisterSkill<SkillSWLZMinJieXuanFeng>("SkillSWLZMinJieXuanFeng");
}
