// Leaps that strike where they land.

#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/PathSearch.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/motion/MoveLogic.h"
#include "world/roles/RoleUIElement.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/targeting/TargetCollector.h"

using base::At;
using base::Vec3;

namespace {

// Carries the caster to a place and strikes the enemies around it there. The first skill searches
// for a way, plays a take-off, then hides the caster and lets it ride on a flying effect, while
// its state tells OnUpdate and the break handlers whether a landing is still due. The other two
// let one clip move the body and strike at the moment the move stops, and the second of them adds
// a volcano run by a timer.
struct SkillWeiJingTiaoYueData : SkillLogicBaseData {
    float speed = 0;
    int effectID = 0; // it carries the caster
    int areaID = 0;
    std::vector<int> harmBuff, friendlyBuff; // of that area: the second unless it begins with 0
    int harmAreaID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("speed", speed);
        v("effectID", effectID);
        v("areaID", areaID);
        v("harmBuff", harmBuff, base::StoredArray());
        v("friendlyBuff", friendlyBuff, base::StoredArray());
        v("harmAreaID", harmAreaID);
    }
};

/// Vanishes, and flies as an effect to the end of the way to its target. It strikes there, and leaves two areas.
class SkillWeiJingTiaoYue final : public WithRow<SkillWeiJingTiaoYueData, SkillLogicBasePro> {
    // Flying is the one phase that the methods test for. EndAction leaves it at once, which keeps
    // a flight from landing twice.
    enum Phase { Searching, TakingOff, Flying, Landing };

    void Active() override {
        SkillLogicBasePro::Active();
        // Without a target the goal lies straight ahead, as far as the spell reaches.
        const Vec3 goal = currentTarget ? currentTarget->Position() : Position() + Forward() * BaseData().spellDistance;
        // The cancelling is set up before the search starts, so that no late answer reaches a use
        // that has ended.
        AtEnd([this] { search_.Cancel(); });
        search_.Find(Position(), goal, Bind(&SkillWeiJingTiaoYue::FindFinishHandle));
    }

    void FindFinishHandle(const PathSearch::Points& path) {
        if (path.empty()) return SetFinished();
        // A target allows the whole path to its last point, while a leap without one goes only as
        // far as EndOfOpenWay lets it.
        mTargetPos = currentTarget ? path.back() : EndOfOpenWay(*_role, path);
        Attempt([this] { InitAction(); });
    }

    void InitAction() {
        // Shares of the clip: the body moves between 20 and 30 percent of the take-off.
        constexpr float MoveStart = 0.2f, MoveEnd = 0.3f;
        state = TakingOff;
        // The caster turns before the stage is built, because the Forward() passed to the move
        // below must already be the new heading.
        _role->SetRotationEuler(AnglesToGoal());
        SpellStage takeOff = NextStage(0).Turning(*_data).Then(&SkillWeiJingTiaoYue::StartMove);
        // Only a leap without a target moves the body during the take-off. With one, the flight
        // covers the whole way.
        if (!currentTarget)
            takeOff.Moving(Distance(mTargetPos, Position()), MoveStart, MoveEnd)->SetITargetable(nullptr, Forward(), 0);
        takeOff.Start();
    }

    /// As it faces where only a step down is left, as after a take-off that nothing has blocked.
    Vec3 AnglesToGoal() const {
        constexpr float Step = 0.5f;
        const Vec3 way = mTargetPos - Position(), level = Horizontal(way), ahead = Horizontal(Forward()).Normalized();
        // From a hill it goes too far, so what lies behind it doesn't count.
        const Vec3 left = level - ahead * std::min(Dot(level, ahead), 0.0f);
        // Say it faces along z with the goal 3 behind and 0.4 to the side: the part behind is
        // taken out, 0.4 is left, less than Step, and it keeps its angles. A goal 2 ahead leaves
        // 2, so it turns. A zero way has no direction to turn to at all.
        const bool isThere = way == Vec3::Zero || (!currentTarget && left.Length() < Step);
        return isThere ? Angles() : AnglesOf(way);
    }

    // Looked up by id on each call, since the effect may vanish in mid-flight; callers must test
    // for null.
    EffectObject* Carrier() const { return FindEffect(mEffectObjectid); }
    void Show(bool show) const {
        _role->Body().ActiveRender(show);
        _role->UI().ActiveRender(show);
        // The weapons are switched only for the main player; for other roles the pointer stays
        // null.
        if (auto* weapons = _role->IsMainPlayer() ? _role->Ele<RoleWeapon>() : nullptr) weapons->EnableWeapon(show);
    }

    void StartMove() {
        mEffectObjectid = ShowEffect(_data->effectID, Position(), AnglesToGoal()); // whatever has turned the caster
        // Tested before the caster is hidden, or a missing effect would leave it invisible with
        // nothing to carry it.
        if (!Carrier()) return SetFinished();
        state = Flying;
        Show(false);
        mMoveForward.Reset();
        // The length is measured from where the take-off has left the caster, not from where the
        // cast began.
        mMoveForward.SetValue(Carrier()->GetNode(), _data->speed, 0, Distance(mTargetPos, Position()));
    }

    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        // Runs in every phase, since the search has to go on before there is any flight.
        search_.Update();
        if (state != Flying) return;
        mMoveForward.Update();
        // The hidden caster follows its carrier, so whatever asks for its position during the
        // flight gets the true one.
        if (Carrier()) _role->SetPosition(Carrier()->GetNode()->Position());
        // The flight is over on arrival, and also when the effect is gone; both land at
        // mTargetPos.
        if (Carrier() && !mMoveForward.IsFinished()) return;
        EndAction();
        CreateMagicArea();
    }

    void EndAction() {
        state = Landing;
        _role->SetPosition(mTargetPos); // it may be over a wall
        _role->Motion().PassOthers();   // and in its target
        Show(true);
        LastStage(1).Start();
        // The strike is centred on Position(), so it has to come after the caster has been set
        // down at the goal.
        Battle::Harm(CreatSkillHarmInfo(), EnemiesAround(Position(), AttackRange(0), UsualBand));
    }

    // A friendlyBuff of {7} makes an area for friends and leaves harmBuff out. With {0} there and
    // {12} in harmBuff, the area gives 12 to enemies. If neither is used, it checks for nobody.
    void CreateMagicArea() {
        const auto isUsed = [](const std::vector<int>& buffs) { return !buffs.empty() && buffs.front() != 0; };
        const bool isFriendly = isUsed(_data->friendlyBuff);
        std::vector<BuffInfo> buffs;
        for (const int buff : isFriendly ? _data->friendlyBuff : _data->harmBuff) buffs.push_back(CreatBuffInfo(buff));
        PlaceBuffArea(*_role, _data->areaID, mTargetPos,
                      isFriendly                ? CheckTargetType::Friend
                      : isUsed(_data->harmBuff) ? CheckTargetType::Enemy
                                                : CheckTargetType::None,
                      std::move(buffs));
        // This second area is optional and carries harm of index 1, apart from the harm of the
        // landing.
        if (_data->harmAreaID > 0) Shoot(_data->harmAreaID, mTargetPos, {}, CreatSkillHarmInfo(1));
    }

    // A flight that is cut short lands at once, without the areas.
    void OnBreak() override {
        // The landing comes before the base handles the break, so the caster is visible and in
        // place by then.
        if (state == Flying) EndAction();
        SkillLogicBasePro::OnBreak();
    }
    // The same way out when the spell's clip ends during the flight. After a normal landing the
    // phase has changed and nothing more happens.
    void OnAnimationSpellEnd() override {
        SkillLogicBasePro::OnAnimationSpellEnd();
        if (state == Flying) EndAction();
    }

    PathSearch search_;
    int mEffectObjectid = -1;
    MoveForwardMaxLength mMoveForward;
    Vec3 mTargetPos;
};

struct SkillWeiJinTiaoYueData : SkillLogicBaseData {
    float startMoveTime = 0, endMoveTime = 0; // shares of the clip
    float moveMaxLength = 0;                  // without a target

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("startMoveTime", startMoveTime);
        v("endMoveTime", endMoveTime);
        v("moveMaxLength", moveMaxLength);
    }
};

/// One clip carries it to the rim of the nearest enemy, where it strikes all around.
class SkillWeiJinTiaoYue : public WithRow<SkillWeiJinTiaoYueData, SkillLogicBasePro> {
protected:
    void Active() override {
        SkillLogicBasePro::Active();
        float length = _data->moveMaxLength;
        if (currentTarget) {
            // A gap of 3.2 moves the caster 3.2, up to the rim. A negative gap is no use as a
            // length, so the level distance to the centre replaces it.
            const float gap = GroundGap(Position(), *currentTarget);
            length = gap >= 0 ? gap : Horizontal(currentTarget->Position() - Position()).Length();
        }
        _role->LookAt(currentTarget ? currentTarget->Position()
                                    : Position() + currentTargetDirction.Normalized() * length);
        // The strike sits at endMoveTime, just when the move stops, so Position() in RangeHarm is
        // the landing place. The pointer to a virtual method reaches the override in a derived
        // class.
        OnlyStage()
            .AutoBack()
            .Moving(length, _data->startMoveTime, _data->endMoveTime)
            .At(_data->endMoveTime, &SkillWeiJinTiaoYue::RangeHarm)
            .Start();
    }

    virtual void RangeHarm() { Battle::Harm(CreatSkillHarmInfo(0), EnemiesAround(Position(), AttackRange(0))); }

private:
    // The steering is ignored: the nearest enemy in any direction within the spell's distance is
    // taken.
    ITargetable* FindTarget(Vec3 /*direction*/) final {
        return TargetCollector::Instance().FindClosetTarget(_role->Owner(), _role->Group(), Position(),
                                                            CheckTargetType::Enemy, nullptr, BaseData().spellDistance,
                                                            {}, TargetCollector::AnyDirection, 0, true);
    }
};

struct SkillWeiJinTiaoYueR1Data : SkillWeiJinTiaoYueData {
    int volcanoEffect = 0;
    // Despite its name the rate is the pause between two shots, so a smaller value fires faster.
    float volcanoFireRate = 0, volcanoFireTime = 0;
    int bulletID = 0;
    float bulletFireRange = 0; // around the caster

    template<class V>
    void Fields(V& v) {
        SkillWeiJinTiaoYueData::Fields(v);
        v("volcanoEffect", volcanoEffect);
        v("volcanoFireRate", volcanoFireRate);
        v("volcanoFireTime", volcanoFireTime);
        v("bulletID", bulletID);
        v("bulletFireRange", bulletFireRange);
    }
};

/// Leaves a volcano where it lands, which spits at the enemies by turns. The use lasts as long as the volcano.
class SkillWeiJinTiaoYueR1 final : public WithRow<SkillWeiJinTiaoYueR1Data, SkillWeiJinTiaoYue> {
    void Active() override {
        animationOverEnd = false;
        SkillWeiJinTiaoYue::Active();
    }

    void RangeHarm() override {
        SkillWeiJinTiaoYue::RangeHarm();
        // The place is stored because the caster may walk away while the volcano keeps firing from
        // here.
        firePos = Position();
        ShowEffect(_data->volcanoEffect, firePos);
        Repeat(
            _data->volcanoFireRate, _data->volcanoFireTime, [this] { Spit(); }, [this] { isFinished = true; });
    }

    void Spit() {
        constexpr Vec3 Upwards{-90, 0, 0};
        TargetList enemies = EnemiesAround(Position(), _data->bulletFireRange);
        // The last target sits out one turn, unless it is the only one. With A nearest, then B and
        // C, the shots go A, B, A, B.
        if (enemies.size() > 1) std::erase(enemies, lastSelectTarget);
        MagicObject* bullet =
            enemies.empty() ? nullptr : Shoot(_data->bulletID, firePos, Upwards, CreatSkillHarmInfo());
        if (!bullet) return;
        // Chosen only after the bullet exists, so a failed shot doesn't use up a turn. A bullet
        // also proves that the list isn't empty, which min requires.
        lastSelectTarget = std::ranges::min(
            enemies, {}, [this](const auto& enemy) { return Horizontal(enemy->Position() - firePos).SquaredLength(); });
        bullet->SetTarget(lastSelectTarget, CentreOf(*lastSelectTarget));
    }

    base::Ref<ITargetable> lastSelectTarget;
    Vec3 firePos;
};

} // namespace

void RegisterLeapSkills() {
    RegisterSkill<SkillWeiJingTiaoYue>("SkillWeiJingTiaoYue");
    RegisterSkill<SkillWeiJinTiaoYue>("SkillWeiJinTiaoYue");
    RegisterSkill<SkillWeiJinTiaoYueR1>("SkillWeiJinTiaoYueR1");
}
