// The reaper's harvest, his gate, and his knights.

#include "base/Numbers.h"
#include "base/Random.h"
#include "common/framework/TimeController.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Summons.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/motion/Ground.h"
#include "world/roles/RolePartner.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

// Runs three skills from rows of data, update by update. Active starts the clip, and OnUpdate then
// compares the clip or a running clock with the row's times and sets isFinished. The first skill
// sends the harm of its area back to the caster as health, through a callback on the HarmInfo. The
// second walks a state from one area to the next and holds a zoom that has to be ended again. The
// third settles the places of its knights when the clip fires, raises them later by timer and
// kills them in TidyUp.
struct SkillSiWangGeZheData : SkillLogicBaseData {
    std::string spellAni;
    float hitTime = 0; // a share of the clip
    int beastEffectId = 0, areaId = 0;
    Float3 posOffset;
    int magicAreaId = 0, ShieldbuffID = 0, BloodBuffID = 0;
    bool bind = false, onlyHero = false;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("spellAni", spellAni);
        v("hitTime", hitTime);
        v("beastEffectId", beastEffectId);
        v("areaId", areaId);
        v("posOffset", posOffset);
        v("magicAreaId", magicAreaId);
        v("ShieldbuffID", ShieldbuffID);
        v("BloodBuffID", BloodBuffID);
        v("bind", bind);
        v("onlyHero", onlyHero);
    }
};

/// An area before the caster, who gains the health that it takes.
class SkillSiWangGeZhe final : public WithRow<SkillSiWangGeZheData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        SpellStage cast = Cast(_data->spellAni);
        cast->effectPlayID = _data->beastEffectId;
        cast.AutoBack().Start();
    }

    // Works in two steps, told apart by isStarted. Until hitTime it waits, then it lays the area
    // once, and from the next update on it waits for the end of the clip. With a hitTime of 0.4
    // the area comes when 40 percent of the clip has played, and the skill ends at 100 percent.
    void OnUpdate() override {
        StepCast();
        if (isStarted) {
            isFinished = HasPlayed(1);
        } else if (HasPlayed(_data->hitTime)) {
            isStarted = true;
            HarmInfo::Ptr harm = CreatSkillHarmInfo();
            // Has to be set before the harm is moved into PlaceArea, since this function gives up
            // its hold on it there.
            harm->OnLastHarm = Bind(&SkillSiWangGeZhe::OnHurtSomeOne);
            PlaceArea<MagicArea>(*_role, _data->areaId, PointOf(*_role, _data->posOffset), Angles(), std::move(harm));
        }
    }

    // Heals one for one: 30 damage becomes CureSelf(30), and zero or less heals nothing. The area
    // deals its harm in its own time, so the caster is tested before it is healed.
    void OnHurtSomeOne(HarmInfo& /*info*/, float damage) {
        if (damage > 0 && _role) CureSelf(damage);
    }
};

struct SkillSiWangZhiMenData : SkillLogicBaseData {
    std::string spellAni;
    float hitTime = 0; // a share of the clip
    int beastEffectId = 0, areaHitId = 0;
    Float3 hitPosOffset;
    int exportAreaHitId = 0;
    // startTime is measured on the skill's own clock, not as a share of the clip like hitTime, so
    // the slow motion may begin before or after the first area.
    float startTime = 0, totalTime = 0, timeScale = 0; // of the slow motion; none without a length
    int priority = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("spellAni", spellAni);
        v("hitTime", hitTime);
        v("beastEffectId", beastEffectId);
        v("areaHitId", areaHitId);
        v("hitPosOffset", hitPosOffset);
        v("exportAreaHitId", exportAreaHitId);
        v("startTime", startTime);
        v("totalTime", totalTime);
        v("timeScale", timeScale);
        v("priority", priority);
    }
};

/// Close up and in slow motion: an area, and then one that explodes.
class SkillSiWangZhiMen final : public WithRow<SkillSiWangZhiMenData, StagedSkill> {
    enum { Casting, Laid, Exploding };

    // Starts the clip and the zoom together. The handle in zoom_ is what EndZoom needs later, so
    // it must not be overwritten while a zoom is still running.
    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        timeCount = 0;
        SpellStage cast = Cast(_data->spellAni);
        cast->effectPlayID = _data->beastEffectId;
        cast.AutoBack().AutoWait().Start();
        zoom_ = Battle::StartZoom(_role.Get(), -10, 0.2f, engine::EaseType::easeOutCubic);
    }

    void OnUpdate() override {
        // exchange yields the clock as it was before this update, so a startTime of 0 is due at
        // once. With steps of 0.1 and a startTime of 0.25 the values compared are 0, 0.1, 0.2 and
        // 0.3, and the fourth update is the one.
        const bool isTime = std::exchange(timeCount, timeCount + engine::Time::Delta()) >= _data->startTime;
        // The order of the tests matters: isStarted is raised only once the time has come, and it
        // lets the slow motion through a single time. A totalTime of 0 still raises it but changes
        // nothing.
        if (isTime && !std::exchange(isStarted, true) && _data->totalTime != 0)
            TimeController::Instance().ChangeTimeScale(_data->totalTime, _data->timeScale, _data->priority);
        if (!spellFinished) UpdateAction(Spell(), true);
        spellWait = false; // nothing is queued behind it
        if (state == Casting) {
            // The second test lets the area come even if the cast is over before hitTime was seen;
            // otherwise the state would stay at Casting and the skill would not finish.
            if (!HasPlayed(_data->hitTime) && !spellFinished) return;
            state = Laid;
            PlaceArea<MagicArea>(*_role, _data->areaHitId, PointOf(*_role, _data->hitPosOffset), Angles(),
                                 CreatSkillHarmInfo(0));
        } else if (state == Laid) {
            // Comes one update after the first area, with the second harm of the skill. The state
            // moves on before the area is placed, so a failed placement isn't tried again, and the
            // zoom is then left to TidyUp.
            state = Exploding;
            if (auto* charge = PlaceArea<MagicAreaDelayExplode>(*_role, _data->exportAreaHitId,
                                                                PointOf(*_role, _data->hitPosOffset), Angles(),
                                                                CreatSkillHarmInfo(1)))
                OnEndOf(*charge, InThisUse([this] { EndZoom(); }));
        } else {
            // Waits for the cast alone and not for the explosion, so TidyUp may end the zoom
            // before the area does.
            isFinished = spellFinished;
        }
    }

    bool OutlastsCast() override { return state != Casting || isFree; }
    void TidyUp() override { EndZoom(); }
    // Reached both from the end of the second area and from TidyUp. The handle is set to 0 as it
    // is used, so whichever comes second does nothing.
    void EndZoom() {
        if (zoom_ != 0) Battle::StopZoom(_role.Get(), std::exchange(zoom_, 0));
    }

    float timeCount = 0;
    int zoom_ = 0;
};

struct SkillSiWangQiShiData : SkillLogicBaseData {
    float totalTime = 0, fireTime = 0;
    int monsterNums = 0; // the sectors around the caster, one for each knight in turn
    int monsterId = 0;
    float distance = 0;  // at most
    float delayTime = 0; // from one to the next
    int deceleBuffID = 0;
    float roleRadius = 0; // they keep so far from invisible walls
    int buffID = 0;

    std::vector<std::string_view> MayBeShort() const override { return AllButClips(); }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("totalTime", totalTime);
        v("fireTime", fireTime);
        v("monsterNums", monsterNums);
        v("monsterId", monsterId);
        v("distance", distance);
        v("delayTime", delayTime);
        v("deceleBuffID", deceleBuffID);
        v("roleRadius", roleRadius);
        v("buffID", buffID);
    }
};

/// Knights rise one after the other, and all enemies are slowed. Its own values are their number, and their share of
/// the caster's attributes.
class SkillSiWangQiShi final : public WithRow<SkillSiWangQiShiData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        m_TimeCount = 0;
        Cast(ClipOf(0)).AutoFire().FireAt(_data->fireTime).OnFire(&SkillSiWangQiShi::CreateMonster).AtTarget().Start();
    }

    // The slowing hangs on the cast, but the end hangs on the clock alone: the skill lasts
    // totalTime however long its clip is. As TidyUp kills the knights, totalTime also bounds their
    // stay.
    void OnUpdate() override {
        if (StepLastCast()) {
            SpellSuccessHandle();
            SlowEnemies();
        }
        isFinished = (m_TimeCount += DeltaTime()) >= _data->totalTime;
    }

    void TidyUp() override { KillAll(m_knights); }

    // Plans all the knights in one go when the clip fires. Their number comes from the skill's own
    // value, while monsterNums only divides the circle, so more knights than sectors go round
    // again.
    void CreateMonster() {
        // Guards the division below.
        if (_data->monsterNums == 0) return;
        // Whole degrees, so 7 sectors are 51 wide and leave 3 degrees over.
        const int wholeDegrees = 360 / _data->monsterNums;
        const auto sector = static_cast<float>(wholeDegrees);
        for (int i = 0; i < base::ToInt32(SkillValue(FirstOwn)); ++i) {
            // Each knight gets a random angle in the second half of its sector, which keeps
            // neighbours at least half a sector apart. With 4 sectors of 90 degrees the first
            // stands at 45 to 90, the second at 135 to 180, and a fifth shares the range of the
            // first.
            const Vec3 direction =
                Turned(Forward(), sector * static_cast<float>(i) + base::Random::Range(sector / 2, sector));
            // The ray is longer than the distance by the radius, so that a wall just behind the
            // farthest place counts too. With a radius of 0.5 and a distance of 4 it reaches 4.5,
            // and a wall at 3 leaves at most 2.5.
            const auto wall = RayToWall(*_role, direction, _data->roleRadius + _data->distance);
            const float distance = base::Random::Range(0.0f, wall ? *wall - _data->roleRadius : _data->distance);
            const Vec3 place = OnGround(*_role, Position() + direction * distance);
            // The place is fixed now and copied into the timer, so a caster who moves on doesn't
            // shift it. With a delayTime of 0.2 the knights rise after 0.2, 0.4 and 0.6.
            After(static_cast<float>(i + 1) * _data->delayTime, [this, place] { CreateRole(place); });
        }
    }

    void CreateRole(Vec3 place) {
        Role* knight = _role->Partner().CreatChild(_data->monsterId, place, Angles(), true);
        if (!knight) return;
        // Whoever is missing from this list is not killed by TidyUp.
        m_knights.emplace_back(knight);
        // The buff is made here and held by the callback, which then needs neither this skill nor
        // its row.
        LendAttributes(*_role, *knight, SkillValue(SecondOwn),
                       [buff = CreatBuffInfo(_data->buffID)](Role& role) { Battle::AddBuff(buff, {&role}); });
    }

    // Has no range: it takes what the collector holds and strikes out those without a living
    // owner, the caster and his friends. The list is a copy, so the collector's own is left alone.
    void SlowEnemies() const {
        TargetList enemies = TargetCollector::Instance().Targets();
        std::erase_if(enemies, [this](const base::Ref<ITargetable>& each) {
            const Role* role = each ? each->OwnerRole() : nullptr;
            return !role || role->IsDead() || role == _role.Get() || _role->IsFriendly(*each);
        });
        AddBuff(_data->deceleBuffID, enemies);
    }

    Roles m_knights;
    float m_TimeCount = 0;
};

} // namespace

void RegisterReaperSkills() {
    RegisterSkill<SkillSiWangGeZhe>("SkillSiWangGeZhe");
    RegisterSkill<SkillSiWangZhiMen>("SkillSiWangZhiMen");
    RegisterSkill<SkillSiWangQiShi>("SkillSiWangQiShi");
}
