// Skills that put their caster in another place, and do no more than that.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/LevelEvents.h"
#include "world/content/skills/PathSearch.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillRush.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using base::At;
using base::Vec3;

namespace {

// Moves the caster by setting its position: out of a burrow, in a blink, or to the end of a path
// that is searched but not walked. Each skill pairs a struct holding the row's values with a class
// that starts a clip in Active and goes on from OnUpdate. The first two step through an enum kept
// in the inherited state. The third waits for its clip to fire and then leaves the move to the
// answer of a path search. RegisterTeleportSkills makes the three known by name.
struct SkillZuanDiData : WithFields<LocalLogicData, DiveSettings> {};

/// Burrows, and comes up in another of its places.
class SkillZuanDi : public WithRow<SkillZuanDiData, Skill> {
    enum Step { GoingUnder, Moving, Underground, ComingUp, Over };

    void Active() override {
        Skill::Active();
        mTimeCount = 0;
        Burrow(_data->zuandiAction, _data->zuanruEffectID, _data->zuandiMsg);
    }
    void OnUpdate() override {
        // Both clips share this branch, and ++state is right only because Moving follows
        // GoingUnder and Over follows ComingUp in the enum; keep that order.
        if (state == GoingUnder || state == ComingUp) {
            Spell().Update();
            if (Spell().AnimationOver()) ++state;
        } else if (state == Moving) {
            RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable});
            _role->SetPosition(AnyPlaceBut(Position(), _data->positions));
            // From here on the next branch adds up the time, and its && keeps the sum from growing
            // in any other step. With a totalTime of 2 the clip for coming up starts in the first
            // update that brings the sum to 2 or more.
            state = Underground;
        } else if (state == Underground && (mTimeCount += DeltaTime()) >= _data->totalTime) {
            Burrow(_data->zuanchuAction, _data->zuanchuEffectID, _data->zuanchuMsg);
            state = ComingUp;
        } else if (state == Over) {
            isFinished = true;
        }
    }

    void Burrow(const std::string& clip, int effect, const std::string& message) {
        SpellStage cast = Cast(clip);
        cast->effectPlayID = effect;
        cast.Start();
        SendUnlessZero(message);
    }
    float mTimeCount = 0;
};

struct SkillSkyBlinkData : LocalLogicData {
    std::string blinkAni;
    int effectPlay = 0, soundPlay = 0, shakePlay = 0, blinkEffect = 0;
    Float3 effectPosOffset;
    float blinkStartTime = 0; // the share of the clip at which it vanishes, and goes on
    float dispearTime = 0;
    std::vector<Float3> blinkPos; // in the world

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("blinkAni", blinkAni);
        v("effectPlay", effectPlay);
        v("soundPlay", soundPlay);
        v("shakePlay", shakePlay);
        v("blinkEffect", blinkEffect);
        v("effectPosOffset", effectPosOffset);
        v("blinkStartTime", blinkStartTime);
        v("dispearTime", dispearTime);
        v("blinkPos", blinkPos, base::StoredArray());
    }
};

/// Vanishes in the middle of its clip, and plays the rest in one of its places, never the same twice in a row.
class SkillSkyBlink : public WithRow<SkillSkyBlinkData, Skill> {
    enum Step { Casting, Hidden, Back };

    void Active() override {
        Skill::Active();
        // A use that ends while Hidden would leave the caster with its body off, so the end turns
        // it on again. In the other steps it is on already.
        AtEnd([this] {
            if (_role && state == Hidden) _role->Body().EnableBody(true);
        });
        SpellStage cast = Cast(_data->blinkAni);
        cast->SetEffect(_data->effectPlay, _data->soundPlay, _data->shakePlay, 0);
        cast.Start();
    }
    void OnUpdate() override {
        if (state == Casting) {
            Spell().Update();
            // With a share of 0.4 the caster vanishes in the first update that finds 40 percent or
            // more of the clip played.
            if (Spell().Progress() < _data->blinkStartTime) return;
            // Shown before the move, so this flash marks the place left; the second one follows
            // SetPosition and marks the place reached.
            Flash();
            _role->Body().EnableBody(false);
            startBlinkTime = Time();
            state = Hidden;
        }
        // Not an else: with a dispearTime of 0 the caster goes and comes back within one update.
        if (state == Hidden && Time() - startBlinkTime >= _data->dispearTime) {
            // Without places it comes back where it vanished. The test also keeps ChooseIndex from
            // having to draw from nothing.
            if (!_data->blinkPos.empty()) _role->SetPosition(Vec3(At(_data->blinkPos, ChooseIndex())));
            _role->Body().EnableBody(true);
            state = Back;
            // The clip starts anew at the share where it was left, so its first part isn't played
            // twice.
            _role->Animation().PlayAnimation(_data->blinkAni, {.startNormlizedTime = _data->blinkStartTime});
            Flash();
        }
        if (state == Back && _role->Animation().HasEnded()) isFinished = true;
    }

    void Flash() const { ShowEffect(_data->blinkEffect, PointOf(*_role, _data->effectPosOffset)); }
    // Draws among the places without the last one, then steps over it. With 4 places and 1 as the
    // last, Range gives 0, 1 or 2; 0 stays, while 1 and 2 become 2 and 3. The first draw has no
    // last index and takes from all 4. A single place is returned at once, since leaving it out
    // would leave nothing to draw.
    int ChooseIndex() {
        const auto count = static_cast<int>(_data->blinkPos.size());
        if (count == 1) return 0;
        const bool hasLast = lastBlinkPosIndex >= 0;
        const int index = base::Random::Range(0, count - hasLast);
        return lastBlinkPosIndex = index + (hasLast && index >= lastBlinkPosIndex);
    }

    // -1 until the first draw. Active doesn't reset it, so the rule also holds from one use to the
    // next.
    int lastBlinkPosIndex = -1;
    float startBlinkTime = 0;
};

struct SkillMagicChongfengData : SkillRushData {
    std::vector<int> effectID; // the first one shows where it arrives

    template<class V>
    void Fields(V& v) {
        SkillRushData::Fields(v);
        v("effectID", effectID, base::StoredArray());
    }
};

/// A rush that doesn't run: when its clip fires, the caster stands where the way would have led.
class SkillMagicChongfeng : public WithRow<SkillMagicChongfengData, SkillRush> {
    static constexpr float FireTime = 0.3f;

    void Active() override {
        auto listeners = std::exchange(OnSpellStart, {}); // it is no cast of which anybody hears
        Skill::Active();
        // Put back only after Skill::Active has run with an empty OnSpellStart.
        OnSpellStart = std::move(listeners);
        Cast(_data->animationName).AutoFire().FireAt(FireTime).OnFire(&SkillMagicChongfeng::FinishHandle).Start();
    }
    void OnUpdate() override { Spell().Update(); }

    void FinishHandle() {
        const auto& target = _role->Data().CurrentSkillTarget;
        // With a target the end lies on the line between the two, stopDis short of the target:
        // target at 10, caster at 0 and a stopDis of 2 give 8. Without one it is stopDis straight
        // ahead.
        const Vec3 end = target ? target->Position() + (Position() - target->Position()).Normalized() * stopDis
                                : Position() + Forward() * stopDis;
        search_.Find(Position(), end, Bind(&SkillMagicChongfeng::FindPosFinish));
        // The use is finished whatever the search finds; the move itself is left to FindPosFinish.
        SetFinished();
    }
    void FindPosFinish(const PathSearch::Points& points) {
        // No path means no move, and no effect either.
        if (points.empty()) return;
        _role->SetPosition(EndOfOpenWay(*_role, points, _role->Data().CurrentSkillTarget.Get()));
        // Comes after SetPosition, so Position() is already the place of arrival.
        if (!_data->effectID.empty()) ShowEffect(_data->effectID.front(), Position(), Angles());
    }

    PathSearch search_;
};

} // namespace

void RegisterTeleportSkills() {
    RegisterSkill<SkillZuanDi>("SkillZuanDi");
    RegisterSkill<SkillSkyBlink>("SkillSkyBlink");
    RegisterSkill<SkillMagicChongfeng>("SkillMagicChongfeng");
}
