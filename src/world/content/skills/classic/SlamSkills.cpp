// Skills whose clips follow one another, with a blow at set points.

#include "common/framework/Man.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillOnceAttack.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/roles/Role.h"
#include "world/skills/RoleSkillInstance.h"

using base::Vec3;

namespace {

/// Its `effectID` names a timeline.
struct HeroSkillYeHuoData : WithFields<SkillOnceAttackData, SectorHit> {
    float harmTime = 0; // a share of the clip

    template<class V>
    void Fields(V& v) {
        // `WithFields` here means the base with its arguments, so this visits the fields of the
        // attack and those of the sector before `harmTime`.
        WithFields::Fields(v);
        v("harmTime", harmTime);
    }
};

// One clip with one blow at a share of it that the row sets. The kind below reuses it and adds a
// buff.
class HeroSkillYeHuo : public WithRow<HeroSkillYeHuoData, SkillOnceAttack> {
protected:
    // The order counts: the base sets up the cast, then the effects and the blow are added to it,
    // and `Start` comes last.
    void Active() override {
        SkillOnceAttack::Active();
        // The row's `effectID` goes into the fourth place, that of a timeline. The other casts of
        // this file put their effect into the first.
        Spell().SetEffect(0, 0, 0, _data->effectID);
        Animation().AutoBack().AutoWait().At(_data->harmTime, &HeroSkillYeHuo::Harm).Start();
    }

private:
    void Harm() {
        // The enemies are looked for when the blow falls, not when the cast begins. The body's
        // height goes into the search too.
        Battle::Harm(CreatSkillHarmInfo(*_data),
                     EnemiesAhead(_data->attackRange, _data->attackAngle, _role->Body().BodyHeight()));
    }
};

struct HeroSkillXinHongFengBaoData : HeroSkillYeHuoData {
    float selfBuffTime = 0;
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        HeroSkillYeHuoData::Fields(v);
        v("selfBuffTime", selfBuffTime);
        v("buffID", buffID);
    }
};

/// Strikes the enemies ahead, with a buff for its caster.
class HeroSkillXinHongFengBao : public WithRow<HeroSkillXinHongFengBaoData, HeroSkillYeHuo> {
    void Active() override {
        HeroSkillYeHuo::Active();
        // Added after the base has started the cast. The time of the buff is independent of
        // `harmTime`, so it may come before or after the blow, and it comes whether or not anybody
        // is hit.
        Animation().At(_data->selfBuffTime, [this] { AddBuff(_data->buffID, {_role}); });
    }
};

// Four clips, each with a sound, and the hit settings of the area left at the landing.
struct SkillZhongYaData : WithFields<SkillOnceAttackData, SectorHit> {
    std::string readAni, startAni, loopAni, endAni;
    float rushSpeed = 0;
    float rushLength = 0; // during the third clip
    int areaID = 0;
    Float3 firePosOffset;
    int readSoundId = 0, startSoundId = 0, loopSoundId = 0, endSoundId = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("readAni", readAni);
        v("startAni", startAni);
        v("loopAni", loopAni);
        v("endAni", endAni);
        v("rushSpeed", rushSpeed);
        v("rushLength", rushLength);
        v("areaID", areaID);
        v("firePosOffset", firePosOffset);
        v("readSoundId", readSoundId);
        v("startSoundId", startSoundId);
        v("loopSoundId", loopSoundId);
        v("endSoundId", endSoundId);
    }
};

/// Gets ready, leaps forward, and leaves an area where it lands.
class SkillZhongYa : public WithRow<SkillZhongYaData, Skill> {
    // The order must be that of the clips, because `PlayAni` only counts up: the first call goes
    // from `Beginning` to `Readying`, the second to `Starting`, the third to `Leaping`, the fourth
    // to `Landing`. A new step in between needs a clip of its own.
    enum Step { Beginning, Readying, Starting, Leaping, Landing, Over };

    // Waits for one clip to end before it starts the next. The first update only starts the first
    // clip, and `Over` takes one more update before the skill counts as finished.
    void OnUpdate() override {
        if (state == Beginning) return PlayAni(_data->readAni, _data->readSoundId).AutoBack().Start();
        Spell().Update();
        if (state == Over) {
            isFinished = true;
        } else if (state == Leaping) {
            // Its clip may be one that goes round and round.
            if (!Spell().IsFinished() && !_role->Animation().HasEnded()) return;
            // The area is placed in the same update, from where the leap has brought the role, and
            // with no rotation of its own.
            PlayAni(_data->endAni, _data->endSoundId).AutoBack().Start();
            PlaceArea<MagicArea>(*_role, _data->areaID, PointOf(*_role, _data->firePosOffset), {},
                                 CreatSkillHarmInfo(*_data));
        } else if (!_role->Animation().HasEnded()) {
            return;
        } else if (state == Readying) {
            PlayAni(_data->startAni, _data->startSoundId).AutoBack().Start();
        } else if (state == Starting) {
            // The forward movement is spread over the whole clip, from share 0 to share 1.
            PlayAni(_data->loopAni, _data->loopSoundId).Moving(_data->rushLength, 0, 1).Start();
        } else {
            state = Over;
        }
    }
    void OnBreak() override {
        Skill::OnBreak();
        Spell().DeActive();
    }

    /// The clip of the next step.
    SpellStage PlayAni(const std::string& clip, int sound) {
        // Counted up first, so the state already names the clip that is about to play.
        ++state;
        SpellStage cast = Cast(clip);
        cast->soundPlayID = sound;
        // Not started yet: the caller adds what the clip needs, such as the movement, and then
        // calls `Start`.
        return cast;
    }
};

// The first blow takes its hit settings from `HitSettings`, the second from the fields that end in
// 2.
struct SkillTaQianZhanData : WithFields<LocalLogicData, HitSettings> {
    float attackRange = 0, attackAngle = 0;
    // The second blow.
    HitType hitType2{};
    float hitDistance2 = 0, vDis2 = 0, hitTimeScale2 = 0, timeLength2 = 0;
    int hitShakeID2 = 0;
    float attackRange2 = 0, attackAngle2 = 0;
    std::string startAnimation;
    int startEffectPlay = 0, startSoundPlay = 0;
    std::string rushAnimation;
    int rushEffectPlay = 0, rushSoundPlay = 0;
    float rushTime = 0, rushLength = 0;
    std::string endAnimation;
    int endEffectPlay = 0, endSoundPlay = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("attackRange", attackRange);
        v("attackAngle", attackAngle);
        v("hitType2", hitType2);
        v("hitDistance2", hitDistance2);
        v("vDis2", vDis2);
        v("hitTimeScale2", hitTimeScale2);
        v("timeLength2", timeLength2);
        v("hitShakeID2", hitShakeID2);
        v("attackRange2", attackRange2);
        v("attackAngle2", attackAngle2);
        v("startAnimation", startAnimation);
        v("startEffectPlay", startEffectPlay);
        v("startSoundPlay", startSoundPlay);
        v("rushAnimation", rushAnimation);
        v("rushEffectPlay", rushEffectPlay);
        v("rushSoundPlay", rushSoundPlay);
        v("rushTime", rushTime);
        v("rushLength", rushLength);
        v("endAnimation", endAnimation);
        v("endEffectPlay", endEffectPlay);
        v("endSoundPlay", endSoundPlay);
    }
};

/// Rushes until something stops it, strikes there, and once more in its last clip.
class SkillTaQianZhan : public WithRow<SkillTaQianZhanData, Skill> {
    // Used for a rush that has a length but no time, which would otherwise divide by zero.
    static constexpr float AtOnce = 1000000; // as a speed
    enum Step { Starting, Rushing, Ending };

    void Active() override {
        Skill::Active();
        // Turned before the cast, as both blows later strike at what is ahead of the role.
        _role->LookAt(Position() + currentTargetDirction);
        SpellStage cast = Cast(_data->startAnimation);
        cast->SetEffect(_data->startEffectPlay, _data->startSoundPlay, 0, 0);
        cast.Start();
    }
    // These are separate tests and not a chain, so one update can pass through several steps: the
    // rush makes its first move in the update in which the starting clip ends, and the last clip
    // is updated right after the first blow.
    void OnUpdate() override {
        if (state == Starting) {
            Spell().Update();
            if (Spell().IsFinished()) StartRush();
        }
        if (state == Rushing) {
            Move().Update();
            // A rush without a length would have no end.
            if (Move().IsFinished() || _data->rushLength <= 0) FirstHarm();
        }
        // The first blow may have ended the skill, in which case there is no last clip to update.
        if (state != Ending || !enable) return;
        Spell().Update();
        isFinished = Spell().IsFinished();
        isFree = Spell().IsBack();
    }

    RoleActionRushMove& Move() const { return _role->GetAction<RoleActionRushMove>(); }
    void StartRush() {
        state = Rushing;
        RoleActionRushMove& move = Move();
        // The action belongs to the role and not to this skill, so it is cleared before the new
        // settings go in.
        move.ClearTempData();
        const float length = std::max(_data->rushLength, 0.0f);
        // A length of 6 in 0.3 seconds gives a speed of 20. With a time of 0 it is `AtOnce`, and
        // with a length of 0 the speed is 0 too. A negative length has been raised to 0 above.
        move.SetMove(length, _data->rushTime > 0 ? length / _data->rushTime : length > 0 ? AtOnce : 0);
        move.SetCheck(CheckTargetType::Enemy, _role->GetTargetRadius(), 0, true, true, true, {});
        move.Active();
        // Played directly and not as a cast, so the clip's length has no say in when the rush
        // ends.
        PlayClip(*_role, _data->rushAnimation, _data->rushEffectPlay, _data->rushSoundPlay);
    }
    void FirstHarm() {
        // Set before the blow, so this cannot run a second time for the same rush.
        state = Ending;
        Strike(0, *_data, _data->attackRange, _data->attackAngle);
        // The blow can end this skill, and then no further clip may start.
        if (!enable) return;
        SpellStage cast = Cast(_data->endAnimation).AutoAll().OnFire(&SkillTaQianZhan::SecondHarm);
        cast->SetEffect(_data->endEffectPlay, _data->endSoundPlay, 0, 0);
        cast.Start();
    }
    void SecondHarm() {
        const SkillTaQianZhanData& row = *_data;
        // The values go in by position, so they have to keep the order of the members of
        // `HitSettings`.
        Strike(1, {row.hitType2, row.hitDistance2, row.vDis2, row.hitTimeScale2, row.timeLength2, row.hitShakeID2},
               row.attackRange2, row.attackAngle2);
    }
    // Takes the harm at the given index, 0 for the first blow and 1 for the second, and then puts
    // the row's hit settings on it. One record serves all the enemies that are hit.
    void Strike(int harmIndex, const HitSettings& hit, float range, float angle) {
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(harmIndex, controller->Att());
        SetHit(*harm, hit);
        Battle::Harm(harm, EnemiesAhead(range, angle, _role->Body().BodyHeight()));
    }
};

struct SkillWuDiData : WithFields<SkillOnceAttackData, SectorHit> {
    std::string readAni, startAni, loopAni, endAni, jumpAni, downAni, jumpLoop;
    float rushSpeed = 0;
    Float3 rushPos;
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("readAni", readAni);
        v("startAni", startAni);
        v("loopAni", loopAni);
        v("endAni", endAni);
        v("jumpAni", jumpAni);
        v("downAni", downAni);
        v("jumpLoop", jumpLoop);
        v("rushSpeed", rushSpeed);
        v("rushPos", rushPos);
        v("buffID", buffID);
    }
};

/// Tables may name it. It does nothing until it is broken.
class SkillWuDi : public WithRow<SkillWuDiData, Skill> {};

} // namespace

// The only way to these skills from outside, as their classes are in an unnamed namespace.
void RegisterSlamSkills() {
    RegisterSkill<HeroSkillYeHuo>("HeroSkillYeHuo");
    RegisterSkill<HeroSkillXinHongFengBao>("HeroSkillXinHongFengBao");
    RegisterSkill<SkillZhongYa>("SkillZhongYa");
    RegisterSkill<SkillTaQianZhan>("SkillTaQianZhan");
    RegisterSkill<SkillWuDi>("SkillWuDi");
}
