// Spells that are charged or held: a creeping burst, a dragon's breath on one strip of its arena, a cure.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/magic/areas/RectStrikes.h"
#include "world/motion/MoveLogic.h"

using base::Vec3;

namespace {

// Three skills whose work is spread over many updates, each a row of data and a class that steps
// through a few states. Active starts the first clip, and OnUpdate then steps the cast and moves
// the state on, by a timer or by the end of a clip. The effect comes late: with the fire of the
// release clip, one update after the breath clip starts, or at even intervals of a timer. What is
// fixed in Active, such as the place of the target or the strip that will burn, is used later
// without a second look at the target.
struct BossMFJLMoNengZhiWoData : SkillLogicBaseData {
    std::string loopAni, endAni; // the charge, and the release
    int loopEffectPlay = 0, loopSoundPlay = 0, endEffectPlay = 0, endSoundPlay = 0;
    // followEffectTime is looked at only while the charge lasts. With loopTime 2 and
    // followEffectTime 3 the creeping effect would normally not appear, and the release would harm
    // nobody.
    float loopTime = 0, followEffectTime = 0; // from the start
    int handLoopEffect = 0;
    Float3 handEffectBindPos;
    int handExplodeEffect = 0, followEffectID = 0, bornEffectID = 0;
    float followSpeed = 0;
    int followExplodeEffect = 0;
    float explodeRadius = 0;

    // Hands each member to the visitor together with its name, those of the base first. A member
    // that isn't listed here keeps the default it has above.
    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("loopAni", loopAni);
        v("endAni", endAni);
        v("loopEffectPlay", loopEffectPlay);
        v("loopSoundPlay", loopSoundPlay);
        v("endEffectPlay", endEffectPlay);
        v("endSoundPlay", endSoundPlay);
        v("loopTime", loopTime);
        v("followEffectTime", followEffectTime);
        v("handLoopEffect", handLoopEffect);
        v("handEffectBindPos", handEffectBindPos);
        v("handExplodeEffect", handExplodeEffect);
        v("followEffectID", followEffectID);
        v("bornEffectID", bornEffectID);
        v("followSpeed", followSpeed);
        v("followExplodeEffect", followExplodeEffect);
        v("explodeRadius", explodeRadius);
    }
};

/// While the hands charge, an effect creeps after the target. It bursts with the release.
class BossMFJLMoNengZhiWo final : public WithRow<BossMFJLMoNengZhiWoData, StagedSkill> {
    static constexpr std::array Hands{CHILD_EFFECT_POINT::LEFT_HAND, CHILD_EFFECT_POINT::RIGHT_HAND};
    enum { Charging, Releasing };

    // The charge ends by loopTime in OnUpdate and not by its clip, whose end StepCast reports in
    // vain.
    void Active() override {
        StagedSkill::Active();
        SpellStage charge = Cast(_data->loopAni);
        charge->SetEffect(_data->loopEffectPlay, _data->loopSoundPlay, 0, 0);
        charge.Start();
        // Both handles are kept because Explode has to end these effects itself when the hands
        // burst.
        for (std::size_t i = 0; i < Hands.size(); ++i)
            handEffects[i] =
                FadeAtEnd(_role->Body().BindEffect(_data->handLoopEffect, Hands[i], Vec3(_data->handEffectBindPos)));
        timeStart = Time();
        // The place is taken at the start of the charge, so the creeping effect is born where the
        // target stood then, not where it has gone since. Without a target the old value stays.
        if (currentTarget) targetPos = CentreOf(*currentTarget);
        // A handle left from an earlier use would make OnUpdate and Explode look up the wrong
        // effect.
        followEffectid = EffectManager::INVALID;
    }

    void OnUpdate() override {
        StepCast();
        // Stepping the cast may end the use, and then neither the timers nor the creeping effect
        // may go on.
        if (!enable) return;
        if (state == Charging) {
            // There is no return after Release, and the state was tested before it. With both
            // times at 2, the release starts first and the creeping effect follows in the same
            // update.
            if (Time() - timeStart >= _data->loopTime) Release();
            // The exchange sets the flag and yields its old value, so the effect starts once
            // although the time stays reached.
            if (Time() - timeStart >= _data->followEffectTime && !std::exchange(isStarted, true)) StartCreeping();
        } else {
            isFinished = spellFinished = Spell().IsFinished();
            isFree = Spell().IsBack();
        }
        // Done in both states, so the effect goes on creeping during the release until Explode
        // ends it. The lookup covers the time before it exists and after it has gone.
        if (NodeOfEffect(followEffectid)) effectMove.Update();
    }

    // The burst hangs on the fire of this clip, not on loopTime itself. Changing the state stops
    // the timers of the charge, so there is one release in a use.
    void Release() {
        state = Releasing;
        SpellStage release = Cast(_data->endAni);
        release->SetEffect(_data->endEffectPlay, _data->endSoundPlay, 0, 0);
        release.AutoBack().AutoFire().OnFire(&BossMFJLMoNengZhiWo::Explode).Start();
    }

    void StartCreeping() {
        constexpr float CloseEnough = 0.2f;
        ShowEffect(_data->bornEffectID, targetPos);
        followEffectid = FadeAtEnd(ShowEffect(_data->followEffectID, targetPos));
        effectMove.Reset();
        effectMove.target = currentTarget;
        // The mover is given the node of the effect shown above, so the effect has to be created
        // first.
        effectMove.SetValue(NodeOfEffect(followEffectid), _data->followSpeed, CloseEnough);
    }

    void Explode() {
        for (const CHILD_EFFECT_POINT hand : Hands)
            ShowEffect(_data->handExplodeEffect, FirePoint(static_cast<int>(hand), _data->handEffectBindPos));
        for (const int effect : handEffects) EndEffect(effect, false);
        // The hands burst in any case. Without a creeping effect there is no place for the harm,
        // and nobody is hurt.
        const engine::Node* creeping = NodeOfEffect(followEffectid);
        if (!creeping) return;
        // Copied before EndEffect, after which the node can't be relied on. The burst, the source
        // of the harm and the search for enemies all use this one place.
        const Vec3 place = creeping->Position();
        ShowEffect(_data->followExplodeEffect, place);
        EndEffect(followEffectid, false);
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        harm->harmSourcePoint = place;
        Battle::Harm(harm, EnemiesAround(place, _data->explodeRadius));
    }

    FollowTargetMove effectMove;
    std::array<int, 2> handEffects{};
    int followEffectid = EffectManager::INVALID;
    float timeStart = 0;
    Vec3 targetPos;
};

struct SkillXieLongPenHuoData : SkillLogicBaseData {
    int direction = 0;
    int xuliEffectID = 0; // plays with the charge
    Float3 xuliEffectOffset;
    int yujingEffectID = 0;
    // Either corner may have the smaller x or z, since the code sorts them. The height is that of
    // startPos alone.
    Float3 startPos, endPos; // opposite corners of the arena
    int count = 0;           // of its strips, which run along x
    std::string animationPenHuo;
    int fireEffectID = 0;
    Float3 fireEffectOffset;
    float time = 0, effectWidth = 0;
    int shaojiaoEffectID = 0, magicAreaID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("direction", direction);
        v("xuliEffectID", xuliEffectID);
        v("xuliEffectOffset", xuliEffectOffset);
        v("yujingEffectID", yujingEffectID);
        v("startPos", startPos);
        v("endPos", endPos);
        v("count", count);
        v("animationPenHuo", animationPenHuo);
        v("fireEffectID", fireEffectID);
        v("fireEffectOffset", fireEffectOffset);
        v("time", time);
        v("effectWidth", effectWidth);
        v("shaojiaoEffectID", shaojiaoEffectID);
        v("magicAreaID", magicAreaID);
    }
};

/// Warns the strip that the target stands on, or is nearest to, and then burns it.
class SkillXieLongPenHuo final : public WithRow<SkillXieLongPenHuoData, StagedSkill> {
    // Igniting lasts for one update: the breath clip has been started, but the burning area is not
    // there yet.
    enum { Charging, Igniting, Breathing };

    // At least 1, so a count of 0 makes the whole arena a single strip and Width never divides by
    // zero.
    float Strips() const { return static_cast<float>(std::max(_data->count, 1)); }
    float Width() const { return std::abs(_data->endPos._z - _data->startPos._z) / Strips(); }
    // The half is taken off because strips are counted from 1. With z from -10 to 10 and a count
    // of 4, a strip is 5 wide, and the middle of strip 3 is at -10 + 2.5 * 5 = 2.5.
    Vec3 Middle() const {
        const float z = std::min(_data->startPos._z, _data->endPos._z) + (strip - 0.5f) * Width();
        return {(_data->startPos._x + _data->endPos._x) / 2, _data->startPos._y, z};
    }

    void Active() override {
        StagedSkill::Active();
        SpellStage charge = TurningStage();
        charge->effectPlayID = _data->xuliEffectID;
        charge.Start();
        // An arena without depth has a width of 0, which must not become a divisor. Then, and
        // without a target, strip stays as it was.
        if (currentTarget && Width() > 0) {
            const float depth = CentreOf(*currentTarget).z - std::min(_data->startPos._z, _data->endPos._z);
            // In the example of Middle a target at z 3 has a depth of 13, and 13 / 5 = 2.6 rounds
            // up to strip 3. A target right on the lower edge gives 0, which the clamp lifts to 1;
            // one beyond the arena gets the outermost strip.
            strip = std::clamp(std::ceil(depth / Width()), 1.0f, Strips());
        }
        mYuJingEffectid = FadeAtEnd(ShowEffect(_data->yujingEffectID, Middle()));
    }

    void OnUpdate() override {
        const bool isOver = StepCast();
        // Tested before isOver, so the fire is laid on the update after the breath began, whatever
        // StepCast has returned.
        if (state == Igniting) return Burn();
        if (!isOver) return;
        if (state == Breathing) return SetFinished();
        state = Igniting;
        // The charge's own spell is started again, with only its clip and its effect exchanged.
        Spell().animationName = _data->animationPenHuo;
        Spell().effectPlayID = _data->fireEffectID;
        Spell().Active();
        EndEffect(mYuJingEffectid, false);
    }

    void Burn() {
        state = Breathing;
        // The cast gives null both for no area and for one of another kind. The state has moved on
        // already, so the use still ends with the clip.
        auto* area = dynamic_cast<MagicRectArea*>(Shoot(_data->magicAreaID, Middle(), {}, CreatSkillHarmInfo()));
        if (!area) return;
        const auto [x1, x2] = std::minmax(_data->startPos._x, _data->endPos._x);
        const float z1 = Middle().z - Width() / 2, z2 = z1 + Width();
        // The corners go round the rectangle, each next to the one before. For strip 3 of the
        // example, z runs from 0 to 5, over the full length of the arena in x.
        area->SetRectPosition(x1, z1, x1, z2, x2, z2, x2, z1);
    }

    float strip = 1; // counted from 1
    int mYuJingEffectid = EffectManager::INVALID;
};

struct SkillWuShiCureData : SkillLogicBaseData {
    float duration = 0;
    std::string spellName;
    int effectID = 0, cureTimes = 0;
    float radius = 0, HPValue = 0; // of each step
    int bindPos = 0;

    std::vector<std::string_view> MayBeShort() const override { return AllButClips(); }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("duration", duration);
        v("spellName", spellName);
        v("effectID", effectID);
        v("cureTimes", cureTimes);
        v("radius", radius);
        v("HPValue", HPValue);
        v("bindPos", bindPos);
    }
};

/// Heals the caster and the friends around it in equal steps.
class SkillWuShiCure final : public WithRow<SkillWuShiCureData, StagedSkill> {
    enum { Opening, Healing };

    void Active() override {
        StagedSkill::Active();
        mTimeCount = mTotalTime = 0;
        Cast(ClipOf(0)).Start();
    }

    // While it heals, the time ends the use, not the clip. The end is tested before the time of
    // this update is added, so the update that reaches the duration can still heal. A duration of
    // 6 with 3 cures heals at about 2, 4 and 6 seconds and sets isFinished on the update after
    // that.
    void OnUpdate() override {
        if (state == Opening) return StepCast() ? StartHealing() : void();
        isFinished = mTotalTime >= _data->duration;
        StepCast();
        mTotalTime += DeltaTime();
        // A count of 0 is taken as 1: one step, when the whole duration has passed.
        const float perTime = _data->duration / static_cast<float>(std::max(_data->cureTimes, 1));
        if ((mTimeCount += DeltaTime()) < perTime) return;
        // The rest is carried over, so a late step doesn't delay those after it. One update heals
        // once at most, however long it was.
        mTimeCount -= perTime;
        Battle::Cure(_data->HPValue, FriendsAndSelf(_data->radius, UsualBand));
    }

    // The opening clip doesn't count towards the duration, as both timers first run on the update
    // after this.
    void StartHealing() {
        state = Healing;
        Cast(_data->spellName).AutoBack().AutoWait().Start();
        FadeAtEnd(ShowAtPoint(*_role, _data->effectID, {_data->bindPos}, true));
    }

    float mTimeCount = 0, mTotalTime = 0;
};

} // namespace

// The classes are local to this file, so the rest of the program reaches them through this
// registration.
void RegisterChannelledSkills() {
    RegisterSkill<BossMFJLMoNengZhiWo>("BossMFJLMoNengZhiWo");
    RegisterSkill<SkillXieLongPenHuo>("SkillXieLongPenHuo");
    RegisterSkill<SkillWuShiCure>("SkillWuShiCure");
}
