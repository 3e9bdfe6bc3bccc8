// The powers of the king: another body, a series of strikes, and a guard.

#include "base/Random.h"
#include "script/host/UIEventManager.h"
#include "world/content/skills/staged/PacedSkill.h"
#include "world/roles/RolePartner.h"
#include "world/skills/SkillAttObject.h"

namespace {

struct SkillWangZheFuShenData : SkillLogicBaseData {
    float totalTime = 0;
    int monsterId = 0;
    int effectID = 0, effectBackID = 0; // at the change, and at the change back
    float delayTime = 0;
    int buffID = 0;
    float delayTimeback = 0; // adds to its time

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("totalTime", totalTime);
        v("monsterId", monsterId);
        v("effectID", effectID);
        v("effectBackID", effectBackID);
        v("delayTime", delayTime);
        v("buffID", buffID);
        v("delayTimeback", delayTimeback);
    }
};

/// The caster fights in another body for a time, with this skill's values in its normal attacks.
class SkillWangZheFuShen final : public WithRow<SkillWangZheFuShenData, PacedSkill> {
    enum { Asking, Changed };

    void Init(Role& role) override {
        PacedSkill::Init(role);
        m_Additionaltime = SkillValue(SkillAttObject::AttackValueIndex);
    }

    void Active() override {
        PacedSkill::Active();
        animationOverEnd = false;
        m_TimeCount = 0;
    }

    void OnUpdate() override {
        if (state == Asking) {
            state = Changed;
            TakeBody(_data->monsterId, Bind(&SkillWangZheFuShen::Transforming));
            EndEffect(std::exchange(m_Effectid, ShowEffect(_data->effectID, Position())));
        } else if ((m_TimeCount += DeltaTime()) >= _data->totalTime + m_Additionaltime + _data->delayTimeback) {
            isFinished = true;
        }
        spellFinished = true;
    }

    void Transforming() {
        TellScripts(true);
        RaiseStates({RoleStateValue::ForbiddenSkill, RoleStateValue::BaTi, RoleStateValue::ForbiddenChangeWeapon});
        AddBuff(_data->buffID, Caster());
        LendValuesToAttacks(*_role);
    }

    void TidyUp() override {
        if (!ReturnBody()) return;
        ShowEffect(_data->effectBackID, Position());
        Battle::RemoveBuff(Caster(), _data->buffID);
        TellScripts(false);
    }

    static void TellScripts(bool isChanged) {
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_SKILL_MODEL_CHANGE, isChanged);
    }

    float m_TimeCount = 0, m_Additionaltime = 0;
    int m_Effectid = EffectManager::INVALID;
};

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
class SkillWangZheShiJie final : public WithRow<SkillWangZheShiJieData, PacedSkill> {
    enum { Casting, Choosing, Waiting };

    float Reach() const { return BaseData().spellDistance + 5; }
    ITargetable* FindTarget(Vec3 direction) override { return ClosestEnemy(Reach(), direction, {60, 120, 180, 360}); }

    void Active() override {
        PacedSkill::Active();
        animationOverEnd = false;
        mTimesCount = 0;
        mTarget = currentTarget;
        Stage(0).AutoFire().FireAt(_data->fireTime).AtTarget().Start();
    }

    void OnUpdate() override {
        if (state == Casting) {
            if (StepLastCast()) Strike();
        } else if (state == Choosing) {
            mTarget = NextTarget();
            Strike();
        } else if ((mPerTimeCount += DeltaTime()) >=
                   _data->totalTime / static_cast<float>(std::max(_data->triggerTimes, 1))) {
            state = Choosing;
            isFinished = ++mTimesCount >= _data->triggerTimes;
        }
    }

    base::Ref<ITargetable> NextTarget() const {
        TargetList others = EnemiesAhead(Reach(), 360);
        std::erase(others, mTarget);
        const auto next =
            others.empty() ? mTarget : base::At(others, base::Random::Range(0, static_cast<int>(others.size())));
        return next && !next->IsDead() && next->GetFeetTrans() ? next : nullptr;
    }

    void Strike() {
        if (!mTarget) mTimesCount = _data->triggerTimes; // this one is the last
        mPerTimeCount = 0;
        state = Waiting;
        const bool isAimed = mTarget && !mTarget->IsDead() && mTarget->Position() != Vec3::Zero;
        const Vec3 direction = isAimed ? (mTarget->Position() - Position()).Normalized() : Forward();
        const auto place = isAimed ? EndPoint(mTarget->Position(), -direction) : EndPoint(Position(), direction);
        if (place) Shoot(_data->magicID, *place, AnglesOf(direction), CreatSkillHarmInfo(0));
    }

    /// None where a wall leaves no room.
    std::optional<Vec3> EndPoint(Vec3 from, Vec3 direction) const {
        const float radius = _role->GetTargetRadius();
        const auto wall = SweepToWall(Position(), radius, direction, radius + _data->distance);
        if (wall && *wall < 3 * radius) return std::nullopt;
        return from + direction * (wall ? *wall - radius : _data->distance);
    }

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
class SkillWangZheShiJieSiShen final : public WithRow<SkillWangZheShiJieSiShenData, PacedSkill> {
    void Active() override {
        PacedSkill::Active();
        animationOverEnd = false;
        mTimeCount = 0;
        TurningStage().AutoFire().FireAt(_data->fireTime).OnFire(&SkillWangZheShiJieSiShen::Summon).Start();
    }

    void OnUpdate() override {
        StepLastCast();
        if ((mTimeCount += DeltaTime()) < SkillValue(FirstOwn)) return;
        KillAll(mFriendList);
        isFinished = true;
    }

    void TidyUp() override { KillAll(mFriendList); }

    void Summon() {
        constexpr int Directions = 5;
        constexpr float Apart = 360.0f / Directions;
        const float first = _data->roleNum % 2 == 0 ? Apart / 2 : 0;
        std::vector<Vec3> points;
        for (int i = 0; i < Directions && std::ssize(points) < _data->roleNum; ++i)
            if (const auto point = SummonPoint(Turned(Forward(), first + Apart * static_cast<float>(i))))
                points.push_back(*point);
        for (int i = 0; i < _data->roleNum && !points.empty(); ++i)
            CreateAlly(points[static_cast<std::size_t>(i) % points.size()]);
    }

    std::optional<Vec3> SummonPoint(Vec3 direction) const {
        const float r = _data->roleRadius;
        const auto wall = SweepToWall(Position() - direction * r, r, direction, r + _data->distance);
        if (wall && *wall < 2 * r + _role->GetTargetRadius()) return std::nullopt;
        return Position() + direction * (wall ? *wall - 2 * r : _data->distance);
    }

    void CreateAlly(Vec3 point) {
        Role* ally = _role->Partner().CreatChild(_data->roleID, point, Angles(), true);
        if (!ally) return;
        mFriendList.emplace_back(ally);
        ally->Partner().SetLeader(_role);
        AddBuff(_data->buffID, {ally});
        LendValuesToAttacks(*ally);
        LendAttributes(*ally, SkillValue(SecondOwn));
    }

    Roles mFriendList;
    float mTimeCount = 0;
};

} // namespace

void paced::RegisterKingSkills() {
    RegisterSkill<SkillWangZheFuShen>("SkillWangZheFuShen");
    RegisterSkill<SkillWangZheShiJie>("SkillWangZheShiJie");
    RegisterSkill<SkillWangZheShiJieSiShen>("SkillWangZheShiJieSiShen");
}
