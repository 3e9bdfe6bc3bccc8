// The skills of the scorpion, a boss that stays in its place.

#include "common/framework/Man.h"
#include "common/geometry/AreaTests.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/LevelEvents.h"
#include "world/content/skills/Visuals.h"
#include "world/roles/Role.h"
#include "world/roles/RoleManager.h"

using base::Quat;
using base::Vec3;

namespace {

// The part that three of the rows below share. A row built on it calls this `Fields` first and
// then adds its own, so a column added here reaches all three.
struct ClipData : LocalLogicData {
    std::string animationName;
    int effectID = 0, soundID = 0, shakeID = 0;

    // Hands each field to the visitor as a name and a member. The string is what the visitor knows
    // the field by, so renaming a member leaves the name alone, while changing the string changes
    // what the row answers to.
    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName);
        v("effectID", effectID);
        v("soundID", soundID);
        v("shakeID", shakeID);
    }
};

// The row has no harm or hit fields of its own: a round here is a clip and a message to the stage.
struct SkillScorpionMagmaInjectionData : ClipData {
    int stageID = 0;    // of the level script, which does the harm
    float delyTime = 0; // seconds of a round
    float hitCount = 0; // rounds; without end unless it is a whole number above 0
    float distance = 0; // the player has to be farther

    template<class V>
    void Fields(V& v) {
        ClipData::Fields(v);
        v("stageID", stageID);
        v("delyTime", delyTime);
        v("hitCount", hitCount);
        v("distance", distance);
    }
};

// A loop of rounds, each made of a clip, a stage event and a wait. The steps form one chain of
// `else if`, so an update takes at most one of them, and the event goes out in the update after
// the one that started the clip.
class SkillScorpionMagmaInjection : public WithRow<SkillScorpionMagmaInjectionData, Skill> {
    enum Step { Spitting, Erupting, Waiting, Over };

    // Refuses the cast when there is no player or the player is too near. The limit itself counts
    // as near: with a distance of 5, a player at exactly 5 is refused and one at 5.1 is not. A
    // refused cast goes straight to `Over`, so the next update finishes it without a clip or an
    // event.
    void Active() override {
        Skill::Active();
        hitCount = 0;
        const Role* player = Man::Roles()->Current();
        if (!player || base::Distance(Position(), player->Position()) <= _data->distance) state = Over;
    }
    // With a `hitCount` of 2 the steps run Spitting, Erupting (count 1), Waiting, Spitting,
    // Erupting (count 2), Waiting, Over. The wait follows the last round as well, so the skill
    // ends one delay after its last event, plus the update that `Over` takes.
    void OnUpdate() override {
        timeCount += engine::Time::Delta();
        if (state == Spitting) {
            PlayClip(*_role, _data->animationName, _data->effectID, _data->soundID, _data->shakeID);
            state = Erupting;
        } else if (state == Erupting) {
            // The wait is measured from the event, not from the start of the clip. Without this
            // reset the second round would inherit the time of the first and hardly wait at all.
            timeCount = 0;
            ++hitCount;
            ActivateStage(_data->stageID);
            state = Waiting;
        } else if (state == Waiting && timeCount >= _data->delyTime) {
            // The test comes after the count has gone up, so it first compares 1. That is why a
            // row with 0 never matches and goes on until something else ends the skill.
            state = static_cast<float>(hitCount) == _data->hitCount ? Over : Spitting;
        } else if (state == Over) {
            isFinished = true;
        }
    }

    int hitCount = 0;
    float timeCount = 0;
};

struct SkillScorpionSweepData : ClipData {
    float harm = 0;
    HitType hitType{};
    float hitDistance = 0, hitRadius = 0, hitAngle = 0;

    template<class V>
    void Fields(V& v) {
        ClipData::Fields(v);
        v("harm", harm);
        v("hitType", hitType);
        v("hitDistance", hitDistance);
        v("hitRadius", hitRadius);
        v("hitAngle", hitAngle);
    }
};

// One clip with one blow in it. The enemies are looked for when the clip reaches `HitTime`, so
// somebody who has left the sector by then is spared and somebody who has stepped into it is hit.
class SkillScorpionSweep : public WithRow<SkillScorpionSweepData, Skill> {
    static constexpr float HitTime = 0.4f; // a share of the clip
    enum Step { Beginning, Swinging, Recovering };

    void OnUpdate() override {
        if (state == Beginning) {
            PlayClip(*_role, _data->animationName, _data->effectID, _data->soundID, _data->shakeID);
            state = Swinging;
        } else if (state == Swinging && ClipProgress(*_role) >= HitTime) {
            // Leaving `Swinging` is what limits the sweep to one blow, as the progress stays above
            // `HitTime` in the updates that follow.
            state = Recovering;
            // The lambda runs once for each living target, so what happens to one target's record
            // cannot reach the next. Settings that are not named here keep their defaults.
            HurtEach(EnemiesAhead(_data->hitRadius, _data->hitAngle), [this] {
                return CreatSkillHarmInfo({.hitType = _data->hitType, .hitDistance = _data->hitDistance});
            });
        } else if (state == Recovering) {
            // The skill lasts as long as its clip, however early the blow came.
            isFinished = _role->Animation().HasEnded();
        }
    }
};

// Holds two clips, of which a cast plays one. Both share the effect, the sound and the shake.
struct SkillScorpionTurnAroundData : LocalLogicData {
    std::string leftAniName, rightAniName;
    int effectID = 0, soundID = 0, shakeID = 0;
    float leftOffset = 0; // the side of a square to each side, in which the player has to stand
    float forwardOffset = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("leftAniName", leftAniName);
        v("rightAniName", rightAniName);
        v("effectID", effectID);
        v("soundID", soundID);
        v("shakeID", shakeID);
        v("leftOffset", leftOffset);
        v("forwardOffset", forwardOffset);
    }
};

/// Turns to a player who stands beside it.
class SkillScorpionTurnAround : public WithRow<SkillScorpionTurnAroundData, Skill> {
    // `TurnRate` is a share of the remaining angle for each second, so the turn slows down as it
    // nears its goal and would never quite arrive. With updates of 0.02 seconds each covers 14%:
    // from 90 degrees, 77.4 are left after the first, and about 41 updates bring it below
    // `CloseEnough`.
    static constexpr float TurnRate = 7, CloseEnough = 0.2f; // degrees
    enum Step { Looking, Turning, Over };

    // Picks the side in the first update, turns in the following ones, and finishes in the update
    // after it has arrived.
    void OnUpdate() override {
        if (state == Looking) return FindSide();
        if (state == Over) return SetFinished();
        const Quat rotation = base::Slerp(Rotation(), goal_, TurnRate * engine::Time::Delta());
        const bool isThere = base::Angle(rotation, goal_) < CloseEnough;
        // On arrival only the yaw is kept. The goal points at the player in all three dimensions,
        // so it leans when the player stands higher or lower, and the scorpion would stay tilted
        // without this.
        _role->SetRotationEuler(isThere ? Vec3{0, goal_.EulerAngles().y, 0} : rotation.EulerAngles());
        if (isThere) state = Over;
    }

    // Read anew on each call, so every step of the turn starts from where the last one left the
    // role.
    Quat Rotation() const { return Quat::Euler(Angles()); }
    void FindSide() {
        // Set before the checks, so that each early return ends the skill. Only a player found in
        // one of the squares changes it to `Turning`.
        state = Over;
        const Role* player = Man::Roles()->Current();
        if (!player) return;
        const float side = _data->leftOffset;
        const auto isIn = [&](float toTheLeft) {
            return Utility::AreaTests::CheckPosInRect(player->Position(), Position(), Rotation(), side, toTheLeft,
                                                      _data->forwardOffset);
        };
        // With a side of 4 the offsets are 2 for the left and -2 for the right. The left is tested
        // first, so a player who is in both squares counts as being on the left.
        const bool isLeft = isIn(side / 2);
        if (!isLeft && !isIn(-side / 2)) return;
        // Taken once. A player who walks on during the turn is not followed.
        goal_ = Quat::Look(player->Position() - Position());
        PlayClip(*_role, isLeft ? _data->leftAniName : _data->rightAniName, _data->effectID, _data->soundID,
                 _data->shakeID);
        state = Turning;
    }

    // Set in `FindSide` before the state becomes `Turning`, the one state that reads it.
    Quat goal_;
};

// Tables may name the other three. They do nothing until they are broken.

struct SkillScorpionBlastingSiloData : ClipData {
    float harm = 0;
    HitType hitType{};
    float hitDistance = 0, hitRadius = 0, hitTime = 0;
    int bombEffectID = 0, exportEffectID = 0;
    std::string posA, posB, posC;
    int monsterIdA = 0, monsterIdB = 0, monsterIdC = 0;
    float exportTimeA = 0, exportTimeB = 0, exportTimeC = 0, delayExportTime = 0;

    template<class V>
    void Fields(V& v) {
        ClipData::Fields(v);
        v("harm", harm);
        v("hitType", hitType);
        v("hitDistance", hitDistance);
        v("hitRadius", hitRadius);
        v("hitTime", hitTime);
        v("bombEffectID", bombEffectID);
        v("exportEffectID", exportEffectID);
        v("posA", posA);
        v("posB", posB);
        v("posC", posC);
        v("monsterIdA", monsterIdA);
        v("monsterIdB", monsterIdB);
        v("monsterIdC", monsterIdC);
        v("exportTimeA", exportTimeA);
        v("exportTimeB", exportTimeB);
        v("exportTimeC", exportTimeC);
        v("delayExportTime", delayExportTime);
    }
};
class SkillScorpionBlastingSilo : public WithRow<SkillScorpionBlastingSiloData, Skill> {};

// Not built on `ClipData`: it has three clips, each with an effect of its own, and a single sound
// and shake for them all.
struct SkillScorpionStingerRaidData : LocalLogicData {
    std::string animationName;
    int effectID = 0;
    std::string zuoAniName;
    int zuoEffectID = 0;
    std::string youAniName;
    int youEffectID = 0, soundID = 0, shakeID = 0;
    float harm = 0;
    HitType hitType{};
    float hitDistance = 0, leftOffset = 0, forwardOffset = 0, hitRadius = 0, startTime = 0, scaleTime = 0,
          delayTime = 0;
    HitType lastHitType{};
    float lastHitDistance = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName);
        v("effectID", effectID);
        v("zuoAniName", zuoAniName);
        v("zuoEffectID", zuoEffectID);
        v("youAniName", youAniName);
        v("youEffectID", youEffectID);
        v("soundID", soundID);
        v("shakeID", shakeID);
        v("harm", harm);
        v("hitType", hitType);
        v("hitDistance", hitDistance);
        v("leftOffset", leftOffset);
        v("forwardOffset", forwardOffset);
        v("hitRadius", hitRadius);
        v("startTime", startTime);
        v("scaleTime", scaleTime);
        v("delayTime", delayTime);
        v("lastHitType", lastHitType);
        v("lastHitDistance", lastHitDistance);
    }
};
class SkillScorpionStingerRaid : public WithRow<SkillScorpionStingerRaidData, Skill> {};

// Each of the two sides has its own clip, effect and hit position, while the harm and the hit
// settings are shared.
struct SkillScorpionTailAttackData : LocalLogicData {
    std::string leftAniName, rightAniName;
    int leftEffectID = 0, rihtEffectID = 0, soundID = 0, shakeID = 0;
    float harm = 0;
    HitType hitType{};
    float hitDistance = 0, hitRadius = 0;
    std::string leftHitPos, rightHitPos;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("leftAniName", leftAniName);
        v("rightAniName", rightAniName);
        v("leftEffectID", leftEffectID);
        v("rihtEffectID", rihtEffectID);
        v("soundID", soundID);
        v("shakeID", shakeID);
        v("harm", harm);
        v("hitType", hitType);
        v("hitDistance", hitDistance);
        v("hitRadius", hitRadius);
        v("leftHitPos", leftHitPos);
        v("rightHitPos", rightHitPos);
    }
};
class SkillScorpionTailAttack : public WithRow<SkillScorpionTailAttackData, Skill> {};

} // namespace

// The classes above are in an unnamed namespace, so other files can reach them only through what
// is registered here. The string is the name a skill is found by, apart from the name of its
// class.
void RegisterScorpionSkills() {
    RegisterSkill<SkillScorpionMagmaInjection>("SkillScorpionMagmaInjection");
    RegisterSkill<SkillScorpionSweep>("SkillScorpionSweep");
    RegisterSkill<SkillScorpionTurnAround>("SkillScorpionTurnAround");
    RegisterSkill<SkillScorpionBlastingSilo>("SkillScorpionBlastingSilo");
    RegisterSkill<SkillScorpionStingerRaid>("SkillScorpionStingerRaid");
    RegisterSkill<SkillScorpionTailAttack>("SkillScorpionTailAttack");
}
