// Skills that mark a place and strike there a while later.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/battle/CheckTargetArea.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/BuffAreas.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/PathSearch.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillOnceAttack.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/roles/Role.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

/// Its times are seconds.
struct StrikeSeriesData : LocalLogicData {
    std::string preAnimationName; // empty or "null" for none
    std::string animationName;
    // Read only where preAnimationName is played; a row without that clip goes straight to
    // animationName and leaves this value unused.
    int animationClipID = 0; // the sound of the first clip
    float bindTime = 0;
    int bindEffect = 0, bindType = 0;
    // Both are handed to BindEffect together with bindType when bindTime has passed.
    Float3 bindPos, bindRot;
    // From the start of each strike: two warnings, and the impact.
    float effect1Time = 0;
    // This warning also fixes the place, so a row needs effect1Time to be no later than
    // effect2Time and effect3Time. A step that comes due before the place is known is dropped, not
    // put off.
    int effect1 = 0;
    float effect2Time = 0;
    int effect2 = 0;
    float effect3Time = 0;
    int effect3 = 0;
    int attackShake = 0;
    float attackRange = 0;
    int residualHarm = 0; // the area that each leaves
    // Time between the starts of two strikes, not between an impact and the next start, so several
    // strikes can be under way at once.
    float deltaTime = 0;
    // With 0 the use ends at its first update, as there is nothing to start and nothing left to
    // land.
    int count = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("preAnimationName", preAnimationName);
        v("animationName", animationName);
        v("animationClipID", animationClipID);
        v("bindTime", bindTime);
        v("bindEffect", bindEffect);
        v("bindType", bindType);
        v("bindPos", bindPos);
        v("bindRot", bindRot);
        v("effect1Time", effect1Time);
        v("effect1", effect1);
        v("effect2Time", effect2Time);
        v("effect2", effect2);
        v("effect3Time", effect3Time);
        v("effect3", effect3);
        v("attackShake", attackShake);
        v("attackRange", attackRange);
        v("residualHarm", residualHarm);
        v("deltaTime", deltaTime);
        v("count", count);
    }
};
struct SkillBossXielonghuoyanData : WithFields<StrikeSeriesData, HitSettings> {};

/// Calls a series of strikes down on where its target stands at the first warning of each.
class SkillBossXielonghuoyan : public WithRow<SkillBossXielonghuoyanData, Skill> {
protected:
    // Land hands the enemies of each impact to this hook. A derived skill overrides it to change
    // who takes which harm and keeps the timing of the series as it is.
    virtual void OnHandleTargets(const TargetList& targets) { Battle::Harm(CreatSkillHarmInfo(*_data), targets); }

private:
    // One strike that has started and not yet landed. The flags let each warning go off once, and
    // position stays empty until the first warning has found a target.
    struct Unit {
        float startTime;
        bool isPlayEffect1 = false, isPlayEffect2 = false;
        std::optional<Vec3> position = {};
    };

    void Active() override {
        Skill::Active();
        // A use must not inherit strikes that an earlier one on the same object left unlanded.
        allUnits.clear();
        if (currentTarget && currentTarget->GetTargetTrans()) _role->LookAt(CentreOf(*currentTarget));
        // Kept as a callback because it has two uses: it runs at once when there is no first clip,
        // or follows as the OnFinish of that clip.
        const CallBack playMain = Bind([this] { _role->Animation().PlayAnimation(_data->animationName, {}); });
        if (_data->preAnimationName.empty() || _data->preAnimationName == "null")
            playMain();
        else
            _role->Animation().PlayAnimation(_data->preAnimationName,
                                             {.sound = _data->animationClipID, .OnFinish = playMain});
        // Due right now, so the first strike starts at the first update and only the later ones
        // wait for deltaTime.
        expireTime = Time();
        count = 0;
        After(_data->bindTime, [this] {
            const int effect = BindEffect(*_role, _data->bindEffect, {_data->bindType, _data->bindPos, _data->bindRot});
            // Registered once the effect exists, with its id captured by value. A use that ends
            // before bindTime has no effect to take back.
            AtEnd([effect] { EndEffect(effect, false); });
        });
    }
    // Starts strikes, warns, then lands, in that order. With count 3, deltaTime 2 and effect3Time
    // 1.5 the strikes start at about 0, 2 and 4 seconds, land at 1.5, 3.5 and 5.5, and the use
    // ends with the last impact.
    void OnUpdate() override {
        if (count < _data->count && Time() >= expireTime) {
            ++count;
            // Counted from the present frame and not from the time that was due, so a late frame
            // moves the rest of the series back instead of starting two strikes close together.
            expireTime = Time() + _data->deltaTime;
            allUnits.push_back({Time()});
        }
        // Has to come before the landings: after one long frame a strike may be due for its
        // warning and its impact together, and it needs its position by then.
        for (Unit& unit : allUnits) Warn(unit);
        // Looking at the front is enough, since strikes are added in order of start and share one
        // effect3Time. The enable flag is read again for each, because the harm of one impact can
        // have consequences for the use itself.
        while (enable && !allUnits.empty() && Time() >= allUnits.front().startTime + _data->effect3Time) {
            // Copied out, and the unit erased, before Land runs. Land deals harm and may set off
            // other code, which then finds the strike already gone from the list.
            const std::optional<Vec3> position = allUnits.front().position;
            allUnits.erase(allUnits.begin());
            // A strike whose first warning found no target ends here without an impact, but it
            // still counts toward the series.
            if (position) Land(*position);
        }
        // Both parts are needed: the list can be empty between two strikes, and the last strike is
        // still on its way when the count is reached.
        if (count >= _data->count && allUnits.empty()) isFinished = true;
    }

    void Warn(Unit& unit) {
        // The flag is exchanged only once the time has come, because the left side of the
        // condition is tested first. So this yields true a single time for each flag.
        const auto isDue = [&](bool& isDone, float time) {
            return Time() >= unit.startTime + time && !std::exchange(isDone, true);
        };
        // The flag is spent even if the target is missing at this moment, so there is no second
        // try in a later frame.
        if (isDue(unit.isPlayEffect1, _data->effect1Time) && currentTarget && currentTarget->GetFeetTrans()) {
            // From here on the place is fixed. With effect1Time 0.5 and effect3Time 1.5 the target
            // has one second to walk out of it.
            unit.position = currentTarget->Position();
            ShowEffect(_data->effect1, *unit.position);
        }
        if (isDue(unit.isPlayEffect2, _data->effect2Time) && unit.position) ShowEffect(_data->effect2, *unit.position);
    }
    void Land(Vec3 position) {
        Battle::StartShake(nullptr, _data->attackShake);
        ShowEffect(_data->effect3, position);
        // Measured around the marked place, not around the caster, but the height of the caster's
        // body sets the vertical band. The call is virtual, so the derived skill deals its own
        // harm here.
        OnHandleTargets(EnemiesAround(position, _data->attackRange, _role->Body().BodyHeight()));
        // The area gets a harm record of its own, since it goes on working after the direct hit.
        PlaceArea<MagicArea>(*_role, _data->residualHarm, position, {}, CreatSkillHarmInfo(*_data));
    }

    std::vector<Unit> allUnits; // the oldest first
    float expireTime = 0;       // of the next strike
    // Strikes started so far, including those that found no target; the planned number is the one
    // in _data.
    int count = 0;
};

struct SkillHanBingBaoPoData : SkillBossXielonghuoyanData {
    int buffID = 0, baopoEffectID = 0;

    template<class V>
    void Fields(V& v) {
        SkillBossXielonghuoyanData::Fields(v);
        v("buffID", buffID);
        v("baopoEffectID", baopoEffectID);
    }
};

/// Strikes in a series; whoever is frozen loses that buff and takes the second harm of the skill instead of the first.
class SkillHanBingBaoPo : public WithRow<SkillHanBingBaoPoData, SkillBossXielonghuoyan> {
    // Sorts the targets of one impact into two lists and deals a different harm to each. The
    // warnings, the timing and the area left behind come from the base class unchanged.
    void OnHandleTargets(const TargetList& targets) override {
        TargetList frozen, others;
        for (const auto& target : targets) {
            // A target without a role, or a role without buffs, counts as not frozen and takes the
            // plain harm.
            const Role* role = target ? target->OwnerRole() : nullptr;
            RoleBuff* buffs = role ? role->Ele<RoleBuff>() : nullptr;
            const bool isFrozen = buffs && buffs->HaveBuffByID({&_data->buffID, 1});
            // The result is already held in isFrozen, so removing the buff here doesn't change the
            // list that the target goes into.
            if (isFrozen) buffs->RemoveBuff(_data->buffID);
            (isFrozen ? frozen : others).push_back(target);
        }
        // Index 1 selects the second harm of the skill; the call without arguments leaves the
        // choice to its defaults.
        const HarmInfo::Ptr detonation = CreatSkillHarmInfo(1, controller->Att()), plain = CreatSkillHarmInfo();
        detonation->hitEffectID = _data->baopoEffectID;
        Battle::Harm(detonation, frozen);
        Battle::Harm(plain, others);
    }
};

struct BossMFJLBuWenDingQuYuData : LocalLogicData {
    int areaStartEffectID = 0, areaLoopEffectID = 0;
    float areaLoopEffectCreatTime = 0; // seconds of the warning
    // The time runs from the opening, not from the mark: with a warning of 2 seconds and an
    // areaTime of 8, the zone closes about 10 seconds after its place was found.
    float areaTime = 0, areaRadius = 0;
    int areaBuff = 0;
    int callRoleID = 0; // comes when the zone closes

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("areaStartEffectID", areaStartEffectID);
        v("areaLoopEffectID", areaLoopEffectID);
        v("areaLoopEffectCreatTime", areaLoopEffectCreatTime);
        v("areaTime", areaTime);
        v("areaRadius", areaRadius);
        v("areaBuff", areaBuff);
        v("callRoleID", callRoleID);
    }
};

/// Opens a zone near the main player that puts a buff on all who are inside.
class BossMFJLBuWenDingQuYu : public WithRow<BossMFJLBuWenDingQuYuData, Skill> {
    // The margin makes the leaving radius larger than the entering one, so that someone on the
    // edge doesn't gain and lose the buff in turn. With areaRadius 5 a target enters at 5 and
    // leaves at 5.3.
    static constexpr float Distance = 10, ExitMargin = 0.3f;
    static constexpr int MostChildren = 3;
    // FinishFinPoint moves on to Warning and OpenZone to Open. While Searching, the update does no
    // more than drive the search.
    enum Step { Searching, Warning, Open };

    void Active() override {
        Skill::Active();
        const Role* player = Man::Roles()->Current();
        if (!player) return SetFinished();
        check.Clear();
        // Registered before the search begins, so that an early end cancels a running search and
        // closes an open zone, whichever step it comes in.
        AtEnd([this] {
            search_.Cancel();
            check.Close();
        });
        // The goal lies 10 away from the player in a random direction. The zone takes the last
        // point of the path that is found.
        search_.Find(player->Position(), player->Position() + AnyDirection() * Distance,
                     Bind(&BossMFJLBuWenDingQuYu::FinishFinPoint));
    }
    void FinishFinPoint(const PathSearch::Points& points) {
        // Without a path there is no place for the zone, and the use ends before any effect is
        // shown.
        if (points.empty()) return SetFinished();
        check.CenterPos = points.back();
        ShowEffect(_data->areaStartEffectID, check.CenterPos);
        startTime = Time();
        state = Warning;
    }
    void OnUpdate() override {
        search_.Update();
        if (state == Warning && Time() - startTime >= _data->areaLoopEffectCreatTime) OpenZone();
        if (state != Open) return;
        check.CheckInUpdate();
        // The check above calls the enter and exit handlers, which hand out buffs; if the use has
        // been switched off meanwhile, nothing more may happen here.
        if (!enable || Time() - startTime < _data->areaTime) return;
        check.Close();
        // Set before the conditions below, so the use ends whether or not a child is called.
        isFinished = true;
        if (_data->callRoleID == 0 || _role->Partner().ChildCount() >= MostChildren) return;
        const Role* player = Man::Roles()->Current();
        // The child looks level along the line from the caster to the player, or the way the
        // caster faces if the player is gone.
        const Vec3 angles = AnglesOf(Horizontal(player ? player->Position() - Position() : Forward()));
        _role->Partner().CreatChild(_data->callRoleID, check.CenterPos, angles, true);
    }

    void OpenZone() {
        FadeAtEnd(ShowEffect(_data->areaLoopEffectID, check.CenterPos));
        check.SetCheckRadius(_data->areaRadius, _data->areaRadius + ExitMargin);
        // The handlers are set before Start. This one tests _role first, as the check may ask
        // while the caster no longer exists.
        check.Check = [this](ITargetable& target) { return _role && !_role->IsFriendly(target); };
        check.OnEnter = [this](const TargetList& targets) { EnterBuffArea(CreatBuffInfo(_data->areaBuff), targets); };
        check.OnExit = [this](const TargetList& targets) { LeaveBuffArea(CreatBuffInfo(_data->areaBuff), targets); };
        check.Start();
        // The clock starts again here, which makes areaTime independent of how long the warning
        // took.
        startTime = Time();
        state = Open;
    }

    PathSearch search_;
    CheckTargetSphereArea check;
    float startTime = 0; // of the present step
};

/// Its times are seconds.
struct SkillLuoShiData : WithFields<SkillOnceAttackData, SectorHit> {
    float delayTime = 0; // until the first rock
    int areaID = 0;
    Float3 firePosOffset;
    float dropTime = 0; // between two
    // With delayTime 1, dropTime 0.5 and hitTime 2, rocks fall at about 1, 1.5, 2 and 2.5 seconds.
    // At 3 the end is tested before the next rock, so there is no fifth.
    float hitTime = 0;  // from the first to the end

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("delayTime", delayTime);
        v("areaID", areaID);
        v("firePosOffset", firePosOffset);
        v("dropTime", dropTime);
        v("hitTime", hitTime);
    }
};

/// Lets rocks fall in front of its caster, one after another.
class SkillLuoShi : public WithRow<SkillLuoShiData, Skill> {
    // Each update takes at most one step. Over exists to put the end of the use one frame after
    // the end of the dropping.
    enum Step { Raising, Waiting, Dropping, Over };

    void Active() override {
        Skill::Active();
        timeCount = 0;
    }
    void OnUpdate() override {
        timeCount += engine::Time::Delta();
        totalTimeCount += engine::Time::Delta();
        if (state == Raising) {
            PlayClip(*_role, _data->animationName, _data->effectID, _data->soundID, _data->shakeID);
            state = Waiting;
        } else if (state == Waiting && timeCount >= _data->delayTime) {
            // This clock has been running since the first update; hitTime counts from the first
            // rock, so it starts anew here.
            totalTimeCount = 0;
            SkillHurt();
            state = Dropping;
        } else if (state == Dropping && totalTimeCount >= _data->hitTime) {
            state = Over;
        } else if (state == Dropping && timeCount >= _data->dropTime) {
            SkillHurt();
        } else if (state == Over) {
            isFinished = true;
        }
    }

    // Sets down one area with a random yaw. The area carries the harm and deals it itself; the
    // place is worked out again for each rock.
    void SkillHurt() {
        const Vec3 angles{0, static_cast<float>(base::Random::Range(0, 360)), 0};
        PlaceArea<MagicAreaDelayExplode>(*_role, _data->areaID, PointOf(*_role, _data->firePosOffset), angles,
                                         CreatSkillHarmInfo(*_data));
        // Restarting the clock here serves the first rock and the later ones alike, so the wait
        // for the next begins with each drop.
        timeCount = 0;
    }

    float timeCount = 0, totalTimeCount = 0;
};

struct SkillShaoRaoData : LocalLogicData {
    std::string spellName;
    float fireTime = 0;
    int yujingEffect = 0, effectID = 0; // the warning and the strike
    int fazhangEffectID = 0;            // on the caster, at the strike
    int effectPointType = 0;
    Float3 posOffset, rotOffset;
    // The marked place is the middle of the rectangle, so half of each extent lies on either side
    // of it.
    float length = 0, width = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("spellName", spellName);
        v("fireTime", fireTime);
        v("yujingEffect", yujingEffect);
        v("effectID", effectID);
        v("fazhangEffectID", fazhangEffectID);
        v("effectPointType", effectPointType);
        v("posOffset", posOffset);
        v("rotOffset", rotOffset);
        v("length", length);
        v("width", width);
    }
};

/// Marks where the main player stands, and strikes a rectangle around that place when its cast fires.
class SkillShaoRao : public WithRow<SkillShaoRaoData, Skill> {
    void Active() override {
        Skill::Active();
        const Role* player = Man::Roles()->Current();
        if (!player) return SetFinished();
        Cast(_data->spellName).AutoFire().OnFire(&SkillShaoRao::OnHandleFire).Start();
        // Place and facing are stored now and not read again. The strike hits the mark, so a
        // player who moves away before the cast fires can escape it.
        mRolePos = player->Position();
        mRoleQu = player->RotationEuler();
        mDirection = player->Body().TargetTransObj().Forward();
        if (_data->yujingEffect != 0) ShowEffect(_data->yujingEffect, mRolePos, mRoleQu);
    }
    void OnUpdate() override {
        if (Spell().Enable()) Spell().Update();
        // The end hangs on the clip and not on the strike, so the caster finishes its movement
        // after the harm is done.
        if (Spell().AnimationOver()) isFinished = true;
    }

    void OnHandleFire() {
        if (_data->fazhangEffectID != 0)
            BindEffect(*_role, _data->fazhangEffectID, {_data->effectPointType, _data->posOffset, _data->rotOffset});
        if (_data->effectID != 0) ShowEffect(_data->effectID, mRolePos, mRoleQu);
        // The search starts at the near edge, hence the step back by half the length. With length
        // 6 and width 4 it runs from 3 behind the mark to 3 ahead of it, and 2 to each side.
        Battle::Harm(CreatSkillHarmInfo(), TargetCollector::Instance().FindEnemyTargetByRect(
                                               *_role, mRolePos - mDirection * (_data->length / 2), mDirection,
                                               _data->width / 2, _data->length, UsualBand));
    }

    Vec3 mRolePos, mRoleQu, mDirection; // the player's, when the use began
};

} // namespace

// The classes above sit in an unnamed namespace, so registering them under these names is what
// makes them available to other code.
void RegisterGroundStrikeSkills() {
    RegisterSkill<SkillBossXielonghuoyan>("SkillBossXielonghuoyan");
    RegisterSkill<SkillHanBingBaoPo>("SkillHanBingBaoPo");
    RegisterSkill<BossMFJLBuWenDingQuYu>("BossMFJLBuWenDingQuYu");
    RegisterSkill<SkillLuoShi>("SkillLuoShi");
    RegisterSkill<SkillShaoRao>("SkillShaoRao");
}
