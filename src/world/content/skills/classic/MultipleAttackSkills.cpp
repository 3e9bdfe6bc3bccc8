// Skills that strike several times.

#include "common/framework/TimeController.h"
#include "world/battle/Battle.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/classic/SKillMultipleAttack.h"

using base::At;

// The base Active prepares the cast without starting it, so this adds the strikes, the zoom and
// the time change as timed callbacks and starts it at the end. The callbacks run after this method
// has returned, so they may hold `this`, `i` or the row, but no other local by reference.
void SKillMultipleAttack::Active() {
    SkillOnceAttack::Active();
    const SKillMultipleAttackData& row = *_data;
    SpellStage cast = Animation().AutoBack().AutoWait();
    // The shortest of the three lists sets the number of strikes, because Hit indexes the range
    // and angle directly. With 4 times, 3 ranges and 4 angles, strikes 0, 1 and 2 are scheduled
    // and the fourth time is ignored.
    for (std::size_t i = 0; i < std::min({row.attackTime.size(), row.attackRange.size(), row.attackAngle.size()}); ++i)
        cast.At(row.attackTime[i], [this, i] { Hit(i); });
    // `pullTime` alone decides how many zooms there are; the value and the duration are looked up
    // through At, as their lists are not counted here.
    for (std::size_t i = 0; i < row.pullTime.size(); ++i)
        cast.At(row.pullTime[i], [this, &row, i] {
            // What StartZoom returns is kept in `pull`, since `recover` needs it to stop this
            // zoom.
            pull = Battle::StartZoom(nullptr, At(row.pullValue, i), At(row.pullCostTime, i),
                                     engine::EaseType::easeOutCubic);
        });
    // A `pull` of 0 means that no zoom is held. The exchange clears it as it is handed over, so
    // calling this again before another pull does nothing.
    const auto recover = [this] {
        if (pull != 0) Battle::StopZoom(nullptr, std::exchange(pull, 0));
    };
    for (const float time : row.pullRcoverTime) cast.At(time, recover);
    // This covers a skill that ends after a pull but before its recovery time. If a timed recovery
    // has already run, `pull` is 0 and nothing is stopped twice.
    AtEnd(recover);
    // A change of 0 or less leaves the time scale alone.
    if (row.timeScaleChange > 0)
        cast.At(row.timeScaleStartTime,
                [&row] { TimeController::Instance().ChangeTimeScale(row.timeScaleStay, row.timeScaleChange, 1); });
    cast.Start();
}

// Active schedules this once for each strike and keeps `i` below the sizes of `attackRange` and
// `attackAngle`. The hit lists have no such bound, hence At for them.
void SKillMultipleAttack::Hit(std::size_t i) {
    const SKillMultipleAttackData& row = *_data;
    const HitSettings hit{static_cast<HitType>(At(row.hitTypeTemp, i)),
                          At(row.hitDistance, i),
                          At(row.hitHeightTemppppppp, i),
                          At(row.hitTimeScaleTemp, i),
                          At(row.timeLengthTemp, i),
                          At(row.hitShakeID, i)};
    Battle::Harm(CreatSkillHarmInfo(hit), EnemiesAhead(row.attackRange[i], row.attackAngle[i]));
}

namespace {

// It behaves just like its base. Being a type of its own lets it be registered under a second
// name.
class SKillMultipleAttackPro : public SKillMultipleAttack {};

/// An entry in each list for every stage.
struct SkillMultipleStageAttackData : LocalLogicData {
    // The number of names here is the number of stages; OnUpdate compares the current stage with
    // it.
    std::vector<std::string> animationName;
    std::vector<int> effectID, soundID, shakeID, rotateType, rotateFollowType;
    std::vector<float> rotateSpeed, startRotateTime, endRotateTime, attackRange, attackAngle, harmTemp;
    std::vector<int> hitShakeIDTemp;
    std::vector<float> hitTimeLengthTemp, hitTimeScaleTemp;
    std::vector<int> hitTypeTemp;
    std::vector<float> hitDistanceTemp, hitHeightTemp, baTiStartTemp, baTiEndTemp;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName, base::StoredArray(), EachStage);
        v("effectID", effectID, base::StoredArray(), EachStage);
        v("soundID", soundID, base::StoredArray(), EachStage);
        v("shakeID", shakeID, base::StoredArray(), EachStage);
        v("rotateType", rotateType, base::StoredArray(), EachStage);
        v("rotateFollowType", rotateFollowType, base::StoredArray(), EachStage);
        v("rotateSpeed", rotateSpeed, base::StoredArray(), EachStage);
        v("startRotateTime", startRotateTime, base::StoredArray(), EachStage);
        v("endRotateTime", endRotateTime, base::StoredArray(), EachStage);
        v("attackRange", attackRange, base::StoredArray(), EachStage);
        v("attackAngle", attackAngle, base::StoredArray(), EachStage);
        v("harmTemp", harmTemp, base::StoredArray(), EachStage);
        v("hitShakeIDTemp", hitShakeIDTemp, base::StoredArray(), EachStage);
        v("hitTimeLengthTemp", hitTimeLengthTemp, base::StoredArray(), EachStage);
        v("hitTimeScaleTemp", hitTimeScaleTemp, base::StoredArray(), EachStage);
        v("hitTypeTemp", hitTypeTemp, base::StoredArray(), EachStage);
        v("hitDistanceTemp", hitDistanceTemp, base::StoredArray(), EachStage);
        v("hitHeightTemp", hitHeightTemp, base::StoredArray(), EachStage);
        v("baTiStartTemp", baTiStartTemp, base::StoredArray());
        v("baTiEndTemp", baTiEndTemp, base::StoredArray());
    }
};

/// One cast after another, each from the back-swing of the last, and each with a fixed harm that comes from nobody.
class SkillMultipleStageAttack : public WithRow<SkillMultipleStageAttackData, Skill> {
    void Active() override {
        Skill::Active();
        StartStage(0);
    }
    // Drives the chain: while the current stage is in its back-swing, the next one replaces it,
    // and the last one runs on to its end.
    void OnUpdate() override {
        Spell().Update();
        if (!enable || !Spell().IsBack()) return;
        // With three names, stages 0 and 1 lead on to the next, while stage 2 falls through to the
        // lines below. `std::ssize` is signed, so the comparison with the int `state` does not mix
        // signs.
        if (state + 1 < std::ssize(_data->animationName)) return StartStage(state + 1);
        // Only the last stage gets here, so the skill becomes free in that back-swing, before it
        // is finished.
        isFree = true;
        if (Spell().IsFinished()) SetFinished();
    }
    void OnBreak() override {
        Skill::OnBreak();
        Spell().DeActive();
    }

    // `state` is set before the cast is started, because HandleFire reads it to pick the entries
    // of the stage that fires.
    void StartStage(int i) {
        const SkillMultipleStageAttackData& row = *_data;
        state = i;
        SpellStage cast = Cast(At(row.animationName, i)).AutoFire().AutoBack().FireAfterRotate();
        cast->SetEffect(At(row.effectID, i), At(row.soundID, i), At(row.shakeID, i), 0);
        cast->SetRotate(static_cast<ROTATE_FOLLOW_TYPE>(At(row.rotateFollowType, i)),
                        static_cast<ROTATE_TYPE>(At(row.rotateType, i)), At(row.startRotateTime, i),
                        At(row.endRotateTime, i), At(row.rotateSpeed, i));
        cast->SetITargetable(currentTarget, {}, BaseData().spellDistance);
        cast.OnFire(&SkillMultipleStageAttack::HandleFire).Start();
    }
    // The harm starts from a blank record, not from CreatSkillHarmInfo, so the type, amount and
    // hit reaction all have to be filled in here.
    void HandleFire() {
        const SkillMultipleStageAttackData& row = *_data;
        const int i = state;
        const HarmInfo::Ptr info = HarmInfo::CreatBlank();
        info->harmType = HarmType::Pure;
        info->harm = At(row.harmTemp, i);
        // The values go by position: type, distance, height, time scale, time length, shake.
        // SKillMultipleAttack::Hit fills its HitSettings in the same order.
        SetHit(*info,
               {static_cast<HitType>(At(row.hitTypeTemp, i)), At(row.hitDistanceTemp, i), At(row.hitHeightTemp, i),
                At(row.hitTimeScaleTemp, i), At(row.hitTimeLengthTemp, i), At(row.hitShakeIDTemp, i)});
        Battle::Harm(info, EnemiesAhead(At(row.attackRange, i), At(row.attackAngle, i)));
    }
};

} // namespace

// The names are spelled exactly like the classes, capital K included. Two of the classes live in
// the unnamed namespace and cannot be named from another source file, so they are registered here.
void RegisterMultipleAttackSkills() {
    RegisterSkill<SKillMultipleAttack>("SKillMultipleAttack");
    RegisterSkill<SKillMultipleAttackPro>("SKillMultipleAttackPro");
    RegisterSkill<SkillMultipleStageAttack>("SkillMultipleStageAttack");
}
