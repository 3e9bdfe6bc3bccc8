// What is thrown or laid down.

#include "engine/playback/Animator.h"
#include "media/effects/EffectManager.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/extended/SkillNormalMAttack.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/motion/MoveLogic.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/targeting/TargetCollector.h"

using base::At;
using base::Vec3;

namespace {

// Implements three skills that throw or lay things down, each as a struct of tuning values and a
// class that reads them through _data. The first two work in two steps: the handler of the firing
// stage fixes places, directions and clocks, and OnUpdate then runs the rest on DeltaTime until it
// sets isFinished. One lays charges one after another, the other takes a thrown weapon through its
// phases and harms what lies in its path. The third keeps no clock and adds a volley when the base
// attack fires. RegisterThrowSkills makes them known by name.
struct SkillZhaYaoZhenLieData : SkillLogicBaseData {
    float fireTime = 0;
    int bombCount = 0;
    float delayTime = 0; // before each charge
    int exportMgcObjID = 0;
    float distance = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTime", fireTime);
        v("bombCount", bombCount);
        v("delayTime", delayTime);
        v("exportMgcObjID", exportMgcObjID);
        v("distance", distance);
    }
};

/// Sets off a row of charges across its line to an enemy, from the middle outwards.
class SkillZhaYaoZhenLie final : public WithRow<SkillZhaYaoZhenLieData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        mTimeCount = 0;
        mExportCount = 0;
        animationOverEnd = false;
        LastStage(0).FireAt(_data->fireTime).AutoFire().OnFire(&SkillZhaYaoZhenLie::OnFireHandle).Start();
    }

    // The row is fixed here once, so it does not follow the enemy or the caster while the charges
    // go down. With no enemy in range its middle lies one unit ahead, which still gives the line a
    // direction.
    void OnFireHandle() {
        constexpr float Anywhere = 1000;
        const TargetList enemies = EnemiesAround(Position(), Anywhere);
        middle_ = enemies.empty() ? Position() + Forward() : enemies.front()->Position();
        // The direction to the middle is flattened before it is turned to the right, so the row
        // stays level even when the enemy stands higher or lower.
        step_ = base::Quat::Look(Horizontal(middle_ - Position())) * Vec3::Right * _data->distance;
        isStarted = true;
    }

    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        // The time is added only once the row is fixed, so the first charge also waits for
        // delayTime. At most one charge is laid in an update, however long the frame was.
        if (!isStarted || isFinished || (mTimeCount += DeltaTime()) < _data->delayTime) return;
        mTimeCount = 0;
        const int place = mExportCount % 2 != 0 ? (mExportCount + 1) / 2 : -mExportCount / 2; // 0, 1, -1, 2, -2 …
        ExportAreaHurt(middle_ + step_ * static_cast<float>(place));
        // The count rises even if ExportAreaHurt places nothing for want of an id, so the skill
        // still ends. As the test follows the placing, a bombCount of 0 still gives one charge.
        isFinished = ++mExportCount >= _data->bombCount;
    }

    void ExportAreaHurt(Vec3 pos) {
        if (_data->exportMgcObjID > 0)
            PlaceArea<MagicAreaDelayExplode>(*_role, _data->exportMgcObjID, pos, Angles(),
                                             CreatSkillHarmInfo(1, controller->Att()));
    }

    Vec3 middle_, step_;
    float mTimeCount = 0;
    int mExportCount = 0;
};

struct SkillZhongFuTouZhiData : SkillLogicBaseData {
    int effectID = 0, luodiEffectID = 0; // the weapon, and its landing
    Float3 offsetPos, offsetRot;
    std::vector<std::string> effectAni; // of the way out and, if it returns, of the way back
    float flyTime = 0;
    std::vector<float> aniLength; // the seconds of each way
    float shakeTime = 0;          // of the way back, before the weapon flies
    float moveLength = 0, moveWidth = 0;
    std::vector<float> fireTime; // seconds into each way
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effectID", effectID);
        v("luodiEffectID", luodiEffectID);
        v("offsetPos", offsetPos);
        v("offsetRot", offsetRot);
        v("effectAni", effectAni, base::StoredArray(), EachEntry);
        v("flyTime", flyTime);
        v("aniLength", aniLength, base::StoredArray(), EachEntry);
        v("shakeTime", shakeTime);
        v("moveLength", moveLength);
        v("moveWidth", moveWidth);
        v("fireTime", fireTime, base::StoredArray(), EachEntry);
        v("buffID", buffID);
    }
};

/// Throws its weapon ahead, through enemies and friends, and perhaps calls it back through the enemies again.
class SkillZhongFuTouZhi final : public WithRow<SkillZhongFuTouZhiData, SkillLogicBasePro> {
    // OnFireHandle enters Thrown, and OnUpdate then moves on by at most one phase in each update.
    // A weapon that does not return stops after Struck, because isFinished then blocks the later
    // steps.
    enum Phase { Held, Thrown, Struck, Called, Returning, StruckAgain };

    void Active() override {
        SkillLogicBasePro::Active();
        EndEffect(ShowEffect(_data->effectID, {}), false); // so that it is loaded by the throw
        animationOverEnd = false;
        OnlyStage().AutoFire().AtTarget(0).OnFire(&SkillZhongFuTouZhi::OnFireHandle).Start();
    }

    // Looked up by id at each call and not kept, since the effect may be gone by then. The callers
    // test for null.
    engine::Node* Weapon() const { return NodeOfEffect(mEffectObjectid); }
    /// False when there is nothing to animate.
    bool Animate(int way) const {
        auto* animator = Weapon() ? Weapon()->GetBelow<engine::Animator>() : nullptr;
        if (animator) animator->CrossFade(engine::NameId(At(_data->effectAni, way)), 0);
        return animator;
    }
    void Fly(Vec3 direction, float length, float seconds) {
        mMoveForward.Reset();
        mMoveForward.ClearTempData();
        // The speed is length over seconds: 10 units in 0.5 seconds give 20. With 0 seconds the
        // length itself serves as the speed, which avoids a division by zero.
        mMoveForward.SetValue(Weapon(), direction, seconds != 0 ? length / seconds : length, 0, length);
    }

    void OnFireHandle() {
        mStartPos = Position();
        mForward = Forward();
        mLength = _data->moveLength;
        mEffectObjectid = FadeAtEnd(
            ShowEffect(_data->effectID, Position() + Vec3(_data->offsetPos), Angles() + Vec3(_data->offsetRot)));
        // The phase and clock are set before the weapon is tested, so the harm on the way out
        // still comes when the effect could not be shown.
        state = Thrown;
        mTimeCount = 0;
        if (!Weapon()) return;
        Animate(0);
        Fly({}, mLength, _data->flyTime);
        mMoveForward.OnFinish = Bind([this] { ShowEffect(_data->luodiEffectID, Weapon()->Position()); });
    }

    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        if (state == Held || !enable) return;
        // The flight goes on even after isFinished, so it is updated before that test. The weapon
        // must exist here, because the landing callback reads its position unchecked.
        if (Weapon()) mMoveForward.Update();
        if (isFinished) return;
        mTimeCount += DeltaTime();
        if (state == Thrown && mTimeCount >= At(_data->fireTime, 0)) {
            state = Struck;
            Battle::Harm(CreatSkillHarmInfo(), OnTheWay(CheckTargetType::Enemy));
            if (_data->buffID > 0) AddBuff(_data->buffID, OnTheWay(CheckTargetType::Friend));
        } else if (state == Struck && mTimeCount >= At(_data->aniLength, 0)) {
            // A way back needs exactly two animations and a weapon that can play the second. With
            // one entry the skill ends here, and Animate is not called.
            isFinished = _data->effectAni.size() != 2 || !Animate(1);
            state = Called;
            // The clock restarts for the way back, so shakeTime and the second entries of fireTime
            // and aniLength are all counted from this moment.
            mTimeCount = 0;
        } else if (state == Called && mTimeCount >= _data->shakeTime) {
            state = Returning;
            ComeBackHandle();
        } else if (state == Returning && mTimeCount >= At(_data->fireTime, 1)) {
            state = StruckAgain;
            Battle::Harm(CreatSkillHarmInfo(), OnTheWay(CheckTargetType::Enemy));
        } else if (state == StruckAgain) {
            isFinished = mTimeCount >= At(_data->aniLength, 1);
        }
    }

    // Reads the rectangle of the present way: OnFireHandle sets it for the way out, ComeBackHandle
    // for the way back. The width is halved for the search, so a moveWidth of 4 is passed as 2.
    TargetList OnTheWay(CheckTargetType side) const {
        return TargetCollector::Instance().FindTargetByRect(*_role, side, mStartPos, mForward, _data->moveWidth / 2,
                                                            mLength, UsualBand);
    }

    void ComeBackHandle() {
        engine::Node* weapon = Weapon();
        // Without a weapon the rectangle of the way out stays in force for the second strike.
        if (!weapon) return;
        mStartPos = weapon->Position();
        const Vec3 home = Position() - mStartPos;
        // The weapon faces away from the caster and flies backwards, so the direction of travel is
        // the reverse of its forward. The length is measured to where the caster stands now, who
        // may have moved since the throw.
        weapon->SetForward(-home);
        mForward = -weapon->Forward();
        mLength = home.Length();
        // The shaking has already used part of the second animation. With an aniLength of 1.2 and
        // a shakeTime of 0.2, the flight gets the remaining 1.0 second.
        Fly(mForward, mLength, At(_data->aniLength, 1) - _data->shakeTime);
    }

    int mEffectObjectid = -1;
    MoveForwardMaxLength mMoveForward;
    float mTimeCount = 0;     // of the present way
    Vec3 mStartPos, mForward; // of the rectangle that it harms
    float mLength = 0;
};

struct SkillZhiZhuNormalMAttackData : SkillNormalMAttackData {
    // bulletNum has an entry for each hit. The others have two, like those of the base: the second is the volley's.
    std::vector<int> fireBulletID, bulletNum, firePointType;
    std::vector<Float3> posOffset, fireAngleOffset;

    template<class V>
    void Fields(V& v) {
        SkillNormalMAttackData::Fields(v);
        v("fireBulletID", fireBulletID, base::StoredArray(), EachEntry);
        v("bulletNum", bulletNum, base::StoredArray());
        v("firePointType", firePointType, base::StoredArray(), EachEntry);
        v("posOffset", posOffset, base::StoredArray(), EachEntry);
        v("fireAngleOffset", fireAngleOffset, base::StoredArray(), EachEntry);
    }
};

/// Follows each hit with a volley at the weakest enemy of a second sector.
class SkillZhiZhuNormalMAttack final : public WithRow<SkillZhiZhuNormalMAttackData, SkillNormalMAttack> {
    void OnFire() override {
        SkillNormalMAttack::OnFire();
        // Entries come in pairs, so hits 1, 2 and 3 use entries 1, 3 and 5 for the volley. This
        // relies on count being at least 1 here; bulletNum is indexed by count - 1 instead.
        const int entry = 2 * count - 1;
        const TargetList enemies = EnemiesInSector(entry);
        if (enemies.empty()) return;
        Role* pick = Weakest(enemies);
        // With no living pick the bullets are aimed 5 units ahead.
        const Vec3 aim = pick && !pick->IsDead() ? pick->Position() : Position() + Forward() * 5;
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(entry);
        const Vec3 from = FirePoint(At(_data->firePointType, entry), At(_data->posOffset, entry));
        const Vec3 angles = Angles() + Vec3(At(_data->fireAngleOffset, entry));
        for (int shot = 0; shot < At(_data->bulletNum, count - 1); ++shot) {
            // Every bullet gets its own copy of the harm, so a change to one does not reach the
            // others. The first bullet that cannot be made ends the volley.
            MagicObject* bullet = Shoot(At(_data->fireBulletID, entry), from, angles, harm->Clone());
            if (!bullet) return;
            bullet->SetTarget(pick, aim);
        }
    }

    /// The first of those with the least share of their health.
    static Role* Weakest(const TargetList& targets) {
        // Targets without an owning role are passed over, so the result is null if none has one.
        // OnFire allows for that.
        Role* weakest = nullptr;
        for (const auto& target : targets)
            if (Role* role = target->OwnerRole(); role && (!weakest || role->HPPecent() < weakest->HPPecent()))
                weakest = role;
        return weakest;
    }
};

} // namespace

// The classes are in an unnamed namespace, so other files can reach them only through what is
// registered here.
void RegisterThrowSkills() {
    RegisterSkill<SkillZhaYaoZhenLie>("SkillZhaYaoZhenLie");
    RegisterSkill<SkillZhongFuTouZhi>("SkillZhongFuTouZhi");
    RegisterSkill<SkillZhiZhuNormalMAttack>("SkillZhiZhuNormalMAttack");
}
