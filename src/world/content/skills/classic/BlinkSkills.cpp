// A boss that moves by vanishing and coming back elsewhere, and strikes from there.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/LevelEvents.h"
#include "world/content/skills/PathSearch.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillOnceAttack.h"
#include "world/magic/areas/TempTriggers.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"
#include "world/scene/PointFinderManager.h"

using base::At;
using base::Vec3;

namespace {

// The common ground of the blink skills: it remembers where the target was last seen, owns the
// path search and puts the role down at a point of the path found. A skill on top of it must call
// search_.Update() while it waits, because a search that fails is answered only from there.
class BlinkSkill : public Skill {
protected:
    void SetTarget(ITargetable* target, Vec3 targetDirection) override {
        Skill::SetTarget(target, targetDirection);
        // Without a target the role's own position is taken, so TargetPos has a value from the
        // start.
        lastTargetPos = target ? target->Position() : Position();
    }
    void Active() override {
        Skill::Active();
        // A search still running could otherwise answer after the end of the skill and move the
        // role then.
        AtEnd([this] { search_.Cancel(); });
    }

    /// Where the target is, or was when it could last be picked.
    Vec3 TargetPos() {
        if (IsAvailable(currentTarget.Get())) lastTargetPos = currentTarget->Position();
        return lastTargetPos;
    }
    void Flash(int effectID) const { ShowEffect(effectID, Position()); }
    /// On the ground, so far along the path, and facing the target.
    void Reappear(const PathSearch::Points& path, float distance) {
        const Vec3 place = PointFinderManager::GetPointAtLength(path, distance);
        FightTools::PutRoleOnGround(place, *_role);
        // Looks from the new place, and along the ground only, so that a target higher up doesn't
        // tilt the role.
        _role->SetRotationEuler(AnglesOf(Horizontal(TargetPos() - place)));
    }
    /// A fixed harm, whatever the values of the skill.
    void HurtDirectly(const TargetList& targets, float harm, const HitSettings& hit) const {
        HurtEach(targets, [&] {
            HarmInfo::Ptr info = HarmInfo::CreatBlank();
            info->harmSourceObj = base::ObjectRef(_role);
            info->harmType = HarmType::Pure;
            info->harm = harm;
            SetHit(*info, hit);
            return info;
        });
    }

    PathSearch search_;

private:
    Vec3 lastTargetPos;
};

struct SkillJiaoHuanShanData : SKillOnceAniOnceHarmData {
    std::string firstAnimation;
    int firstAniEffctPlay = 0, firstSoundPlay = 0, slowAreaEffect = 0;
    float slowValue = 0, slowAreaStayTime = 0;
    std::string blinkAnimation;
    float blinkTime = 0; // the share of that clip at which it vanishes
    float blinkStayTime = 0;
    int blinkEffect = 0;
    // Counted along a path that starts one unit behind the target: if it leads straight away, a
    // value of 2 puts the role 3 units from the target.
    float blinkToTargetDis = 0;

    template<class V>
    void Fields(V& v) {
        SKillOnceAniOnceHarmData::Fields(v);
        v("firstAnimation", firstAnimation);
        v("firstAniEffctPlay", firstAniEffctPlay);
        v("firstSoundPlay", firstSoundPlay);
        v("slowAreaEffect", slowAreaEffect);
        v("slowValue", slowValue);
        v("slowAreaStayTime", slowAreaStayTime);
        v("blinkAnimation", blinkAnimation);
        v("blinkTime", blinkTime);
        v("blinkStayTime", blinkStayTime);
        v("blinkEffect", blinkEffect);
        v("blinkToTargetDis", blinkToTargetDis);
    }
};

/// Marks the ground under its target, vanishes, and strikes it from behind.
class SkillJiaoHuanShan : public WithRow<SkillJiaoHuanShanData, BlinkSkill> {
    static constexpr float FleeLength = 20, ZoneFrequency = 2;
    // Opening lasts until the first clip ends, Fading until the share blinkTime of the blink clip,
    // Hidden for blinkStayTime seconds, and Searching until the path is answered. Striking then
    // runs the blow to its end.
    enum Step { Opening, Fading, Hidden, Searching, Striking };

    void Active() override {
        BlinkSkill::Active();
        timeCount = 0;
        // The body is off from the moment of vanishing until the path is answered. If the skill
        // ends in between, HandlePathResult never runs, and the role would stay without its body.
        AtEnd([this] {
            if (_role && (state == Hidden || state == Searching)) _role->Body().EnableBody(true);
        });
        SpellStage cast = Cast(_data->firstAnimation).AutoFire().OnFire(&SkillJiaoHuanShan::FirstFire);
        cast->SetEffect(_data->firstAniEffctPlay, _data->firstSoundPlay, 0, 0);
        cast.Start();
    }
    void OnUpdate() override {
        if (state == Opening) return Open();
        // There is no return here, so the hidden time already counts in the frame in which the
        // role vanishes.
        if (state == Fading && ClipProgress(*_role) >= _data->blinkTime) {
            Flash(_data->blinkEffect);
            _role->Body().EnableBody(false);
            state = Hidden;
        }
        // The clock runs in this state alone. The search may answer within the call and start the
        // blow, whose first update then waits for the next frame.
        if (state == Hidden && (timeCount += DeltaTime()) >= _data->blinkStayTime) return SelectAPointToBlink();
        search_.Update();
        if (state != Striking) return;
        Spell().Update();
        isFinished = spellFinished = Spell().IsFinished();
        isFree = Spell().IsBack();
    }

    void Open() {
        Spell().Update();
        if (!Spell().IsFinished()) return;
        // Only at this point does a lost target end the skill. The later steps go on with the
        // place where it was last seen.
        if (!IsAvailable(currentTarget.Get())) return SetFinished();
        state = Fading;
        PlayClip(*_role, _data->blinkAnimation);
    }
    /// The zone only shows: it does nothing to those inside.
    void FirstFire() {
        EffectObject* effect = nullptr;
        Man::Effect()->CreatEffect(effect, _data->slowAreaEffect, TargetPos(), {});
        if (!effect) return;
        // The effect isn't given to FadeAtEnd, so its stay is left to lifeTime and not tied to the
        // end of the skill.
        auto* zone = effect->AddKemoComponent<TempRoleFrequencyAra>();
        zone->effect = effect;
        zone->lifeTime = _data->slowAreaStayTime;
        zone->frequency = ZoneFrequency;
    }
    void SelectAPointToBlink() {
        // Must come before the call to Flee: a search that can't start answers at once, and
        // HandlePathResult has then already set Striking, which a later assignment would
        // overwrite.
        state = Searching;
        const TransformObject* feet = currentTarget ? currentTarget->GetFeetTrans() : nullptr;
        // Behind is one unit against the way the target's feet point. Without feet the two minus
        // signs cancel out, which gives the point one unit further on in the caster's own
        // direction.
        const Vec3 behind = TargetPos() - (feet ? feet->Forward() : -Forward());
        search_.Flee(behind, TargetPos(), FleeLength, Bind(&SkillJiaoHuanShan::HandlePathResult));
    }
    void HandlePathResult(const PathSearch::Points& path) {
        state = Striking;
        _role->Body().EnableBody(true);
        // The role is moved first, because the flash, the direction of the blow and the search for
        // enemies all start from its position.
        Reappear(path, _data->blinkToTargetDis);
        Flash(_data->blinkEffect);
        SpellStage cast = Cast(_data->animationName).Turning(*_data).FireAfterRotate().AutoAll();
        cast->SetEffect(_data->effectID, _data->soundID, _data->shakeID, 0);
        cast->SetITargetable(currentTarget, TargetPos() - Position(), _data->attackRange);
        cast.OnFire(&SkillJiaoHuanShan::OnFire).Start();
    }
    void OnFire() {
        // Enemies are looked for when the blow lands. A target that has left the sector by then
        // goes unharmed, and others inside it are hit too.
        HurtDirectly(EnemiesAhead(_data->attackRange, _data->attackAngle, _role->Body().BodyHeight()), _data->harm,
                     *_data);
    }

    float timeCount = 0;
};

struct HarmData : LocalLogicData {
    float harm = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("harm", harm);
    }
};

struct SkillJiaoHuanShanTuJiData : WithFields<HarmData, HitSettings> {
    std::vector<std::string> rushAnimation; // one is drawn for each rush; the other lists have an entry for each
    std::vector<float> rushStartTime, rushEndTime;
    std::string blinkAnimation;
    float blinkTime = 0, blinkDis = 0;
    int blinkEffect = 0;
    float rushDis = 0, rushAddSpeed = 0;
    std::vector<int> rushPlayEffect, rushPlaySound;
    // With 0 there would still be one rush, since the count is compared only after a rush has
    // ended.
    int rushCount = 0; // at least one
    float attackRange = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("rushAnimation", rushAnimation, base::StoredArray(), EachEntry);
        v("rushStartTime", rushStartTime, base::StoredArray(), EachEntry);
        v("rushEndTime", rushEndTime, base::StoredArray(), EachEntry);
        v("blinkAnimation", blinkAnimation);
        v("blinkTime", blinkTime);
        v("blinkDis", blinkDis);
        v("blinkEffect", blinkEffect);
        v("rushDis", rushDis);
        v("rushAddSpeed", rushAddSpeed);
        v("rushPlayEffect", rushPlayEffect, base::StoredArray(), EachEntry);
        v("rushPlaySound", rushPlaySound, base::StoredArray(), EachEntry);
        v("rushCount", rushCount);
        v("attackRange", attackRange);
    }
};

/// Comes back on any side of its target and charges through it, several times.
class SkillJiaoHuanShanTuJi : public WithRow<SkillJiaoHuanShanTuJiData, BlinkSkill> {
    static constexpr float Slant = 10; // degrees by which it misses the middle
    // These go round in a circle, once for each rush: the end of Rushing leads back to Fading
    // until the count is reached.
    enum Step { Fading, Searching, Reappearing, Rushing };

    void Active() override {
        BlinkSkill::Active();
        rushCount = 0;
        StartShan();
    }
    void OnUpdate() override {
        // One branch runs per frame, so a clip or cast started in one step is first asked about in
        // the next frame.
        if (state == Fading && ClipProgress(*_role) >= _data->blinkTime) {
            StartBlink();
        } else if (state == Searching) {
            search_.Update();
        } else if (state == Reappearing && _role->Animation().HasEnded()) {
            Rush();
        } else if (state == Rushing) {
            Spell().Update();
            // The update may call Hit, and harm can have consequences for the skill itself. So
            // enable is asked afterwards, before another rush begins.
            if (!enable || !Spell().IsFinished()) return;
            // The counter goes up when a rush starts. With a row value of 3 it stands at 1, 2 and
            // 3 after the rushes, and 3 < 3 ends the skill.
            rushCount < _data->rushCount ? StartShan() : SetFinished();
        }
    }

    void StartShan() {
        ++rushCount;
        state = Fading;
        PlayClip(*_role, _data->blinkAnimation);
    }
    void StartBlink() {
        // Set before the search for the same reason as in SkillJiaoHuanShan: the answer may come
        // within the call.
        state = Searching;
        Flash(_data->blinkEffect);
        // The start lies one unit from the target on a random side, which is what varies the side
        // of the charge. The path asked for is twice as long as needed: with a blinkDis of 6 it is
        // 12, and the role comes back 6 along it.
        search_.Flee(TargetPos() + AnyDirection(), TargetPos(), _data->blinkDis * 2,
                     Bind(&SkillJiaoHuanShanTuJi::HandlePathResult));
    }
    void HandlePathResult(const PathSearch::Points& path) {
        state = Reappearing;
        Reappear(path, _data->blinkDis);
        // Has to follow Reappear, which sets the angles anew to face the target. From 6 units
        // away, 10 degrees lead past the middle at a distance of about 1.
        _role->SetRotationEuler(Angles() + Vec3{0, base::Random::Range(0, 2) == 0 ? Slant : -Slant, 0});
        Flash(_data->blinkEffect);
        // The blink clip goes on from the share at which the role vanished, so the rest of it
        // shows the return.
        _role->Animation().PlayAnimation(_data->blinkAnimation, {.startNormlizedTime = _data->blinkTime});
    }
    /// The clip itself carries it.
    void Rush() {
        const SkillJiaoHuanShanTuJiData& row = *_data;
        state = Rushing;
        // One index serves all the lists, so the entries of a rush must stand at the same place in
        // each. The upper bound is never drawn.
        const int i = base::Random::Range(0, static_cast<int>(row.rushAnimation.size()));
        SpellStage cast = Cast(At(row.rushAnimation, i)).Moving(0, At(row.rushStartTime, i), At(row.rushEndTime, i));
        cast->SetEffect(At(row.rushPlayEffect, i), At(row.rushPlaySound, i), 0, 0);
        cast->SetCheck(CheckTargetType::Enemy, row.attackRange, row.attackRange, false, false, true,
                       Bind(&SkillJiaoHuanShanTuJi::Hit));
        cast.Start();
    }
    void Hit(const TargetList& targets) { Battle::Harm(CreatSkillHarmInfo(*_data), targets); }

    int rushCount = 0;
};

struct BlinkAndStayData : LocalLogicData {
    std::string blinkAnimation;
    float blinkTime = 0;
    int blinkEffect = 0;
    Float3 blinkPos; // in the world
    std::string spellStartAnimation;
    int startEffectPlay = 0, startSoundPlay = 0;
    std::string spellStayAnimation;
    float stayTime = 0;
    int stayEffect = 0;
    float harm = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("blinkAnimation", blinkAnimation);
        v("blinkTime", blinkTime);
        v("blinkEffect", blinkEffect);
        v("blinkPos", blinkPos);
        v("spellStartAnimation", spellStartAnimation);
        v("startEffectPlay", startEffectPlay);
        v("startSoundPlay", startSoundPlay);
        v("spellStayAnimation", spellStayAnimation);
        v("stayTime", stayTime);
        v("stayEffect", stayEffect);
        v("harm", harm);
    }
};

struct SkillJiaoHuanDaZhaoData : WithFields<BlinkAndStayData, HitSettings> {
    float harmRange = 0;
    // All pulses together, with the one at the start of the stay. A stayTime of 6 and a count of 3
    // give pulses at about 0, 2 and 4 seconds, and a count of 0 gives none.
    int harmCount = 0;
    std::string xuRuoAnimation; // it is weak afterwards
    float xuRuotime = 0;
    int stageID = 0; // of the level script, begun with the stay

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("harmRange", harmRange);
        v("harmCount", harmCount);
        v("xuRuoAnimation", xuRuoAnimation);
        v("xuRuotime", xuRuotime);
        v("stageID", stageID);
    }
};

/// Out of reach, it goes to a fixed place and sends out pulses from there.
class SkillJiaoHuanDaZhao : public WithRow<SkillJiaoHuanDaZhaoData, BlinkSkill> {
    // Fading ends with the jump, Arrived with the rest of the blink clip, Starting with the
    // opening cast, Staying after stayTime and Weak after xuRuotime.
    enum Step { Fading, Arrived, Starting, Staying, Weak };

    void Active() override {
        BlinkSkill::Active();
        _role->Animation().PlayAnimation(_data->blinkAnimation, {.crossLength = 0.2f});
        timeCount = harmTimeCount = xuRuoTimeCount = 0;
        harmCount = 0;
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::Not_Targetable});
    }
    /// Each step hands over to the next within the frame.
    void OnUpdate() override {
        if (state == Fading && ClipProgress(*_role) >= _data->blinkTime) Blink();
        if (state == Arrived && _role->Animation().HasEnded()) {
            SpellStage cast = Cast(_data->spellStartAnimation);
            cast->SetEffect(_data->startEffectPlay, _data->startSoundPlay, 0, 0);
            cast.Start();
            // Registered to fade with the skill, in case it is cut short. In the usual course Stay
            // ends the effect earlier.
            loopEffectid = FadeAtEnd(ShowEffect(_data->stayEffect, Position()));
            state = Starting;
        }
        if (state == Starting) {
            Spell().Update();
            if (!Spell().IsFinished()) return;
            PlayClip(*_role, _data->spellStayAnimation);
            ActivateStage(_data->stageID);
            state = Staying;
            // The first pulse comes at once, and the clock for the next one starts from 0.
            DoRangeHarm();
        }
        if (state == Staying && enable) Stay();
        if (state == Weak) isFinished = (xuRuoTimeCount += DeltaTime()) >= _data->xuRuotime;
    }

    void Blink() {
        // Flash uses the present position, so the two calls around the move show the effect at the
        // old place and at the new one.
        Flash(_data->blinkEffect);
        FightTools::PutRoleOnGround(Vec3(_data->blinkPos), *_role);
        Flash(_data->blinkEffect);
        if (IsAvailable(currentTarget.Get())) FightTools::RoleLookAtTarget(*_role, *currentTarget);
        state = Arrived;
    }
    void Stay() {
        timeCount += DeltaTime();
        harmTimeCount += DeltaTime();
        // Multiplies where a division of stayTime would fail for a count of 0. With a stayTime of
        // 6 and a count of 3 it is true from 2 seconds on, as 2 * 3 = 6.
        if (harmTimeCount * static_cast<float>(_data->harmCount) >= _data->stayTime) {
            // What a frame ran over is dropped, so long frames push the later pulses back a
            // little.
            harmTimeCount = 0;
            DoRangeHarm();
        }
        // The pulse just above may have changed enable, so it is asked again before the role goes
        // on to its weak state.
        if (timeCount < _data->stayTime || !enable) return;
        EndEffect(loopEffectid);
        _role->Animation().PlayAnimation(_data->xuRuoAnimation, {.crossLength = 0.2f});
        state = Weak;
    }
    void DoRangeHarm() {
        // The interval fills once more at the end of the stay, at 6 seconds in the example of
        // harmCount. This check keeps that from becoming an extra pulse.
        if (harmCount >= _data->harmCount) return;
        ++harmCount;
        HurtDirectly(EnemiesAround(Position(), _data->harmRange, _role->Body().BodyHeight()), _data->harm, *_data);
    }

    int loopEffectid = -1, harmCount = 0;
    // Seconds of the whole stay, since the last pulse, and of the weakness.
    float timeCount = 0, harmTimeCount = 0, xuRuoTimeCount = 0;
};

} // namespace

void RegisterBlinkSkills() {
    RegisterSkill<SkillJiaoHuanShan>("SkillJiaoHuanShan");
    RegisterSkill<SkillJiaoHuanShanTuJi>("SkillJiaoHuanShanTuJi");
    RegisterSkill<SkillJiaoHuanDaZhao>("SkillJiaoHuanDaZhao");
}
