// Two powers of the king: a series of strikes, and a guard.

#include "base/Random.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Summons.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/RolePartner.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"

using base::Vec3;

namespace {

// Runs two skills that go on after the clip of the cast. In the first, the end of the clip brings
// a strike, then `state` alternates between waiting and choosing the next target, until the
// strikes are used up or no target is left. In the second, one moment of the clip sets allies
// around the caster, and a clock that started with the use takes them away again. Both count time
// with DeltaTime in OnUpdate, so Active has to clear the counters for each use.
struct SkillWangZheShiJieData : SkillLogicBaseData {
    float fireTime = 0;
    float totalTime = 0; // of all strikes
    int triggerTimes = 0;
    float distance = 0; // of a strike from what it is aimed at
    int magicID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTime", fireTime);
        v("totalTime", totalTime);
        v("triggerTimes", triggerTimes);
        v("distance", distance);
        v("magicID", magicID);
    }
};

/// Strike after strike, each at another enemy where there is one.
class SkillWangZheShiJie final : public WithRow<SkillWangZheShiJieData, StagedSkill> {
    enum { Casting, Choosing, Waiting };

    float Reach() const { return BaseData().spellDistance + 5; }
    // The sectors go from narrow to wide, so that an enemy ahead is preferred to a nearer one
    // behind.
    ITargetable* FindTarget(Vec3 direction) override { return ClosestEnemy(Reach(), direction, {60, 120, 180, 360}); }

    void Active() override {
        StagedSkill::Active();
        // The strikes follow the clip, so its end must not end the use.
        animationOverEnd = false;
        mTimesCount = 0;
        mTarget = currentTarget;
        Stage(0).AutoFire().FireAt(_data->fireTime).AtTarget().Start();
    }

    // The gap between strikes is totalTime / triggerTimes: 3 seconds and 6 strikes give 0.5. The
    // divisor is at least 1, so a row with 0 strikes divides by 1 and still strikes once.
    void OnUpdate() override {
        if (state == Casting) {
            if (StepLastCast()) Strike();
        } else if (state == Choosing) {
            mTarget = NextTarget();
            Strike();
        } else if ((mPerTimeCount += DeltaTime()) >=
                   _data->totalTime / static_cast<float>(std::max(_data->triggerTimes, 1))) {
            state = Choosing;
            // The count goes up after the wait, not at the strike, so the use ends one full gap
            // after its last strike.
            isFinished = ++mTimesCount >= _data->triggerTimes;
        }
    }

    bool OutlastsCast() override { return state != Casting; }

    // Leaves out the target just struck and draws among the rest. With no other enemy in reach the
    // same one is struck again, if it still lives. Null means that there is nobody to strike.
    base::Ref<ITargetable> NextTarget() const {
        TargetList others = EnemiesAhead(Reach(), 360);
        std::erase(others, mTarget);
        const auto next =
            others.empty() ? mTarget : base::At(others, base::Random::Range(0, static_cast<int>(others.size())));
        return next && !next->IsDead() && next->GetFeetTrans() ? next : nullptr;
    }

    void Strike() {
        // With the count already full, the next wait ends the use. The strike itself still goes
        // out, straight ahead.
        if (!mTarget) mTimesCount = _data->triggerTimes; // this one is the last
        mPerTimeCount = 0;
        state = Waiting;
        // NextTarget passes on no dead target, but the first one may have died during the clip;
        // that strike also goes ahead.
        const bool isAimed = mTarget && !mTarget->IsDead() && mTarget->Position() != Vec3::Zero;
        const Vec3 direction = isAimed ? (mTarget->Position() - Position()).Normalized() : Forward();
        // An aimed strike starts short of its target, on the caster's side, and heads for it. One
        // without a target starts in front of the caster.
        const auto place = isAimed ? EndPoint(mTarget->Position(), -direction) : EndPoint(Position(), direction);
        if (place) Shoot(_data->magicID, *place, AnglesOf(direction), CreatSkillHarmInfo(0));
    }

    /// None where a wall leaves no room.
    std::optional<Vec3> EndPoint(Vec3 from, Vec3 direction) const {
        const float radius = _role->GetTargetRadius();
        // The sweep is longer by one radius, so that taking the radius off again never gives more
        // than `distance`. With radius 0.5 and distance 4, a wall at 3 gives 2.5, one at 4.5 gives
        // 4, and one nearer than 1.5 gives no place.
        const auto wall = SweepToWall(*_role, Position(), radius, direction, radius + _data->distance);
        if (wall && *wall < 3 * radius) return std::nullopt;
        return from + direction * (wall ? *wall - radius : _data->distance);
    }

    // The one struck last, which NextTarget leaves out.
    base::Ref<ITargetable> mTarget;
    int mTimesCount = 0;
    float mPerTimeCount = 0;
};

struct SkillWangZheShiJieSiShenData : SkillLogicBaseData {
    int roleID = 0;
    float roleRadius = 0; // the room that one of them needs
    float totalTime = 0;
    int roleNum = 0;
    float fireTime = 0, distance = 0;
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("roleID", roleID);
        v("roleRadius", roleRadius);
        v("totalTime", totalTime);
        v("roleNum", roleNum);
        v("fireTime", fireTime);
        v("distance", distance);
        v("buffID", buffID);
    }
};

/// Allies stand around the caster. Its own values are their seconds, and their share of the caster's attributes.
class SkillWangZheShiJieSiShen final : public WithRow<SkillWangZheShiJieSiShenData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        mTimeCount = 0;
        TurningStage().AutoFire().FireAt(_data->fireTime).OnFire(&SkillWangZheShiJieSiShen::Summon).Start();
    }

    // The clock runs from Active, not from the summoning: with a value of 10 and a fireTime of 1
    // the allies stay for about 9 seconds.
    void OnUpdate() override {
        StepLastCast();
        if ((mTimeCount += DeltaTime()) < SkillValue(FirstOwn)) return;
        KillAll(mFriendList);
        isFinished = true;
    }

    // For a use that ends before its clock has run out.
    void TidyUp() override { KillAll(mFriendList); }

    void Summon() {
        constexpr int Directions = 5;
        constexpr float Apart = 360.0f / Directions;
        // An odd number starts straight ahead, an even one half a gap aside: 3 allies stand at 0,
        // 72 and 144 degrees, 2 allies at 36 and 108. A direction that a wall blocks is skipped
        // and the next one tried.
        const float first = _data->roleNum % 2 == 0 ? Apart / 2 : 0;
        std::vector<Vec3> points;
        for (int i = 0; i < Directions && std::ssize(points) < _data->roleNum; ++i)
            if (const auto point = SummonPoint(Turned(Forward(), first + Apart * static_cast<float>(i))))
                points.push_back(*point);
        // Allies beyond the number of points share them from the first on: with 5 points, the
        // sixth stands on the first. When every direction is blocked none is made, which also
        // keeps the remainder from dividing by 0.
        for (int i = 0; i < _data->roleNum && !points.empty(); ++i)
            CreateAlly(points[static_cast<std::size_t>(i) % points.size()]);
    }

    std::optional<Vec3> SummonPoint(Vec3 direction) const {
        const float r = _data->roleRadius;
        // The sweep starts `r` behind the caster, so 2 * r takes off that start and leaves another
        // `r` of room. With r 0.5, a wall at 2.5 puts the ally 1.5 away. The limit keeps it at
        // least the caster's own radius away.
        const auto wall = SweepToWall(*_role, Position() - direction * r, r, direction, r + _data->distance);
        if (wall && *wall < 2 * r + _role->GetTargetRadius()) return std::nullopt;
        return Position() + direction * (wall ? *wall - 2 * r : _data->distance);
    }

    void CreateAlly(Vec3 point) {
        Role* ally = _role->Partner().CreatChild(_data->roleID, point, Angles(), true);
        if (!ally) return;
        // Listed before anything else is done to it, so that KillAll finds it however the use goes
        // on.
        mFriendList.emplace_back(ally);
        ally->Partner().SetLeader(_role);
        // The callback holds its own copies of the buff and the values and no `this`, so it does
        // not need the skill when it is called.
        LendAttributes(*_role, *ally, SkillValue(SecondOwn),
                       [buff = CreatBuffInfo(_data->buffID), values = controller->Att()->Values()](Role& role) {
                           LendValuesToAttacks(role, values);
                           Battle::AddBuff(buff, {&role});
                       });
    }

    Roles mFriendList;
    float mTimeCount = 0;
};

} // namespace

void RegisterKingSkills() {
    RegisterSkill<SkillWangZheShiJie>("SkillWangZheShiJie");
    RegisterSkill<SkillWangZheShiJieSiShen>("SkillWangZheShiJieSiShen");
}
