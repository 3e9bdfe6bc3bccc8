// Monsters of the sky.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/tables/Float3.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/roles/RoleUIElement.h"
#include "world/targeting/TargetCollector.h"
#include "world/targeting/TargetFinder.h"

using base::Random;
using base::Vec3;
using engine::Time;

namespace {

// The base is a parameter because both a fighter's row and a plain logic row can have a rider.
template<class Base>
struct RiddenData : Base {
    int qishouID = 0; // the rider's row of the role table
    int bindType = 0; // a CHILD_EFFECT_POINT
    Float3 offsetPos, offsetRot;
    int dragonID = 0; // the role that the scene flies along with

    template<class V>
    void Fields(V& v) {
        Base::Fields(v);
        v("qishouID", qishouID);
        v("bindType", bindType);
        v("offsetPos", offsetPos);
        v("offsetRot", offsetRot);
        v("dragonID", dragonID);
    }
};

/// Lets somebody alive come down. The dead stay where they have died.
void EndFlight(const Role& role) {
    // Gravity is left as it is for the dead, or a body would drop from the place where it died.
    if (role.IsDead()) return;
    role.Motion().SetUseGravity(true);
    role.Motion().ComeDown();
}

/// Flies for as long as it runs, with a rider if its row has one.
template<class Data, class Base>
class RiddenFlier : public WithRow<Data, Base> {
protected:
    // Called from OnDestroy, and only if a rider was created. Each script decides here what
    // becomes of him once his mount is gone.
    virtual void EndRider(Role& rider) = 0;

    void OnStart() override {
        Base::OnStart();
        Role& flier = *this->_role;
        flier.Motion().SetUseGravity(false); // not in Init, as the last script lets it down after that
        const Data& row = *this->_data;
        this->HidePlate(true);
        Role* rider = row.qishouID > 0
                          ? flier.Partner().CreatChild(row.qishouID, flier.Position(), flier.RotationEuler(), true)
                          : nullptr;
        // Reached with null both when the row names no rider and when none could be created; the
        // flier then goes on alone.
        if (!rider) return;
        flier.Body().AttachRole(*rider, static_cast<CHILD_EFFECT_POINT>(row.bindType), Vec3(row.offsetPos),
                                Vec3(row.offsetRot));
        // The rider has a motion of his own, so switching off the flier's gravity doesn't cover
        // him.
        rider->Motion().SetUseGravity(false);
        // rider_ is set within the argument. It keeps hold of him until OnDestroy, which needs him
        // for EndRider.
        flier.Partner().SetRider(rider_ = rider);
    }
    // The base goes first and lowers the held counters and shows the plate again. The rider is
    // ended whether the flier is dead or not, while EndFlight does nothing for a dead one.
    void OnDestroy() override {
        Base::OnDestroy();
        EndFlight(*this->_role);
        if (rider_) EndRider(*rider_);
    }

private:
    base::Ref<Role> rider_;
};

struct AIFlyMonsterData : RiddenData<BaseFightAIData> {
    int monsterNum = 0;                   // that fight at once
    float forwardDis = 0, waitRadius = 0; // where the others wait, ahead of the camera
    float backDis = 0;                    // not used
    float distance = 0, radius = 0;       // of its places to either side of the dragon
    std::string flyidleAction;
    int flyWaitSkillID = 0, flyToTargetSkillID = 0;
    std::vector<int> skillIDs;
    // Goes with msgs by index: the first share sends the first message, and so on.
    std::vector<float> eventHP;
    std::vector<std::string> msgs;
    float dragonDis = 0; // behind the dragon, from where it catches up
    int rushSkillID = 0;
    int flyToOtherSideSkillID = 0; // not used, nor its times
    float minTime = 0, maxTime = 0;

    template<class V>
    void Fields(V& v) {
        RiddenData::Fields(v);
        v("monsterNum", monsterNum);
        v("forwardDis", forwardDis);
        v("waitRadius", waitRadius);
        v("backDis", backDis);
        v("distance", distance);
        v("radius", radius);
        v("flyidleAction", flyidleAction);
        v("flyWaitSkillID", flyWaitSkillID);
        v("flyToTargetSkillID", flyToTargetSkillID);
        v("skillIDs", skillIDs, base::StoredArray());
        v("eventHP", eventHP, base::StoredArray());
        v("msgs", msgs, base::StoredArray());
        v("dragonDis", dragonDis);
        v("rushSkillID", rushSkillID);
        v("flyToOtherSideSkillID", flyToOtherSideSkillID);
        v("minTime", minTime);
        v("maxTime", maxTime);
    }
};

/// Waits ahead of the view until there is room in the fight, then keeps to the dragon's flanks. Only its skills move
/// it.
class AIFlyMonster : public RiddenFlier<AIFlyMonsterData, FightRules> {
    enum class FlyMonsterState { Fighting, Waiting };

    void OnStart() override {
        RiddenFlier::OnStart();
        // This state sets the pace of the fight: TrySpell below asks for no rest of its own, so
        // the pause between skills comes from the idle time that TryFlyIdle starts.
        ClipState("FlyIdle", _data->flyidleAction, [this] { return ReachIdleAWhileTime() && DoSomething(); });
        State<AiStateUseSkill>("FlyToTarget", {}, Bind(&FightRules::TrySpell));
        for (const char* name : {"UseSkill", "FlyWait"})
            State<AiStateUseSkill>(name, {}, Bind(&AIFlyMonster::TryFlyIdle));
        // Looked up once. If the dragon isn't there at this moment mDragon stays null: the rush
        // and the flight to a flank are then left out, and so is the way to the waiting place.
        mDragon = Man::Roles()->FindRoleByStaticID(_data->dragonID);
        // Only the first share is tested, so a list that begins with 0 stands for no events at
        // all. A share without a message of its own gets an empty one from EntryOf, which
        // SendLevelMessage drops.
        for (std::size_t i = 0; i < _data->eventHP.size() && _data->eventHP.front() > 0; ++i)
            AddThreshold(_data->eventHP[i],
                         [this, i](const base::Variant&) { SendLevelMessage(EntryOf(_data->msgs, i)); });
    }
    void EndRider(Role& rider) override { rider.Perish(); } // its wave counts it
    // If nothing can be cast at once it hangs in "FlyIdle", which asks DoSomething again when the
    // idle time is over.
    bool StartBehaviour() override { return DoSomething() || TryFlyIdle(); }

    // While it waits it either joins the fight or moves to another place ahead, but doesn't
    // attack. In the fight, catching up with the dragon comes first, then the return to a flank,
    // and a skill only if neither was begun.
    bool DoSomething() {
        if (mCurrentState == FlyMonsterState::Waiting) return CheckJoinFight() ? TryJoinFight() : TryFlyToWait();
        return (CheckUseRushSkill() && TryUseSkill(_data->rushSkillID, "FlyToTarget")) ||
               (CheckFlyToTarget() && TryUseSkill(_data->flyToTargetSkillID, "FlyToTarget")) || TrySpell();
    }
    // One draw, one attempt: if the drawn skill can't be cast the others aren't tried, and the
    // answer is false.
    bool TrySpell() override {
        const int count = static_cast<int>(_data->skillIDs.size());
        return count > 0 && TryUseSkill(EntryOf(_data->skillIDs, Random::Range(0, count)), "UseSkill");
    }
    bool TryFlyIdle() {
        StartAWhileIdle();
        return ChangeState("FlyIdle");
    }
    // Counts the living, friendly monsters of this script that are already fighting. With a
    // monsterNum of 3, two fighters leave room and three don't. The asker is still Waiting and so
    // doesn't count itself. Targets that aren't roles, or that run another script, drop out
    // through the casts.
    bool CheckJoinFight() const {
        return _data->monsterNum >
               std::ranges::count_if(TargetCollector::Instance().Targets(), [this](const auto& target) {
                   const auto* role = dynamic_cast<const Role*>(target.Get());
                   const auto* flier = role ? dynamic_cast<const AIFlyMonster*>(role->AI().CurrentAI()) : nullptr;
                   return flier && flier->mCurrentState == FlyMonsterState::Fighting && !role->IsDead() &&
                          _role->IsFriendly(*role);
               });
    }
    // The state changes only after the skill has begun; otherwise a monster that couldn't set off
    // would take up a place in the fight. From then on it remains a fighter, as nothing here sets
    // it back to Waiting, and its plate is shown.
    bool TryJoinFight() {
        if (!TryUseSkill(_data->flyToTargetSkillID, "FlyToTarget")) return false;
        mCurrentState = FlyMonsterState::Fighting;
        HidePlate(false);
        return true;
    }
    bool TryFlyToWait() {
        const auto* camera = CamerasManager::Current();
        if (!mDragon || !camera) return false;
        const float reach = _data->waitRadius;
        // The centre lies forwardDis from the camera, along the dragon's heading and not the
        // camera's own. The spread is a square on the world's x and y axes: with a waitRadius of 5
        // each of them shifts by -5 to 5, so a corner is about 7 away. The place has to be stored
        // before the skill is cast, as the skill isn't given it.
        _role->Data().CurrentTargetPos = camera->GetRigPosition() + mDragon->Body().Forward() * _data->forwardDis +
                                         Vec3{Random::Range(-reach, reach), Random::Range(-reach, reach), 0};
        return TryUseSkill(_data->flyWaitSkillID, "FlyWait");
    }
    // Measures how far the dragon is ahead along its own heading; distance to the side or in
    // height across that heading doesn't count. With the dragon 40 ahead and a dragonDis of 30 it
    // rushes. A monster in front of the dragon gets a negative value.
    bool CheckUseRushSkill() const {
        return _data->rushSkillID > 0 && mDragon &&
               base::Dot(mDragon->Position() - _role->Position(), mDragon->Body().Forward()) >= _data->dragonDis;
    }
    bool CheckFlyToTarget() const {
        if (!mDragon) return false;
        // The two places lie at distance to the right and to the left of the dragon and turn with
        // it. With a distance of 10 and a radius of 3, a monster 6 to the right is 4 from the
        // nearer place, and 16 >= 9 sends it off; at 8 to the right it is 2 away, and 4 is less
        // than 9, so it stays. Comparing squares saves the roots.
        const Vec3 flank = base::Quat::Euler(mDragon->RotationEuler()) * Vec3::Right * _data->distance;
        const Vec3 offset = _role->Position() - mDragon->Position();
        return std::min((offset - flank).SquaredLength(), (offset + flank).SquaredLength()) >=
               _data->radius * _data->radius;
    }

    base::Ref<Role> mDragon;
    // Starts out Waiting, which fits the plate that RiddenFlier::OnStart hides; TryJoinFight
    // changes both together.
    FlyMonsterState mCurrentState = FlyMonsterState::Waiting;
};

struct AIFlyThenDieData : RiddenData<LocalLogicData> {
    std::string flyAction;
    float speed = 0, distance = 0;

    template<class V>
    void Fields(V& v) {
        RiddenData::Fields(v);
        v("flyAction", flyAction);
        v("speed", speed);
        v("distance", distance);
    }
};

/// Flies past, out of everybody's reach, and dies at the end of its way.
class AIFlyThenDie : public RiddenFlier<AIFlyThenDieData, Scripted<BaseAI>> {
    void OnStart() override {
        RiddenFlier::OnStart();
        // Set directly and not through SetHeld, so the clean-up in Scripted::OnDestroy doesn't
        // take these two back.
        _role->SetStateValueStrict(true, {RoleStateValue::Not_Targetable, RoleStateValue::Invincible});
        ClipState("FlyToPos", _data->flyAction, Bind(&AIFlyThenDie::InFlyToPos));
    }
    void EndRider(Role& rider) override { rider.Die(); }
    // The way is measured from where the role is now. A second start therefore gives it the full
    // distance again, along its present facing.
    bool StartBehaviour() override {
        mDirection = _role->Body().Forward();
        mTargetPos = _role->Position() + mDirection * _data->distance;
        mLastDis = _data->distance;
        return ChangeState("FlyToPos");
    }
    // Counts the distance left down by each step. With 12 to go and steps of 5 it has 7 and then 2
    // left; the third step would make -3, so the role is put exactly on mTargetPos instead of 3
    // beyond it, and dies there. The answer is true only at that last step, so the state runs on
    // until then.
    bool InFlyToPos() {
        const Vec3 step = mDirection * (_data->speed * Time::Delta());
        const bool arrives = (mLastDis -= step.Length()) <= 0;
        _role->SetPosition(arrives ? mTargetPos : _role->Position() + step);
        if (arrives) _role->Die();
        return arrives;
    }

    Vec3 mTargetPos, mDirection;
    float mLastDis = 0;
};

/// Hangs in the air, and takes things for enemies as well as roles. Unless it says otherwise it flies straight on, as
/// it faced at first.
class SkyRules : public FightRules {
protected:
    void OnStart() override {
        FightRules::OnStart();
        _role->Motion().SetUseGravity(false);
        // Turned back to true in OnDestroy; the two have to be kept in step.
        TargetFinder().OnlyFindRole = false;
    }
    void OnDestroy() override {
        FightRules::OnDestroy();
        EndFlight(*_role);
        TargetFinder().OnlyFindRole = true;
    }
    bool StartBehaviour() override {
        // Zero means not yet set. The first facing is kept, so after a skill or a break that has
        // turned the role it still flies on along its first course.
        if (direction == Vec3::Zero) direction = _role->Body().Forward();
        _role->Data().CurrentDirection = direction;
        ChangeState("move");
        // Repeated at each start, so that the role hangs in the air even if gravity has come back
        // on since OnStart.
        _role->Motion().SetUseGravity(false);
        return true;
    }
    // Without a camera nothing counts as seen, and the scripts that ask this hold their fire.
    bool IsSeen() const {
        const auto* camera = CamerasManager::Current();
        return camera && camera->IsVisiblePosition(_role->Position());
    }
    bool FindsTarget() {
        FindTarget();
        return HaveTarget();
    }

private:
    Vec3 direction;
};

struct AISkyShooterData : BaseFightAIData {
    Float3 startDircetion; // not used, nor the angle
    float randomAngle = 0;
    int shootSkillID = 0;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("startDircetion", startDircetion);
        v("randomAngle", randomAngle);
        v("shootSkillID", shootSkillID);
    }
};

/// Shoots on its way while the camera sees it.
class AISkyShooter : public WithRow<AISkyShooterData, SkyRules> {
    void OnStart() override {
        SkyRules::OnStart();
        AddSkill(_data->shootSkillID, false, false);
        // The search for a target comes late in the chain, so it is made only when the role is in
        // view and its rest is over.
        State<AiStateDirectionMove>("move", [this] {
            return IsSeen() && ReachSKillTime() && FindsTarget() && TryUseSkill(_data->shootSkillID, "shoot");
        });
        // Names no state to follow. The way back to "move" is StartBehaviour, which also restores
        // the course.
        State<AiStateUseSkill>("shoot");
    }
};

struct AISkyBomberData : BaseFightAIData {
    Float3 startDircetion; // not used, nor the angle
    float randomAngle = 0;
    int bombSkillID = 0;
    float bombRandomTimeMin = 0, bombRandomTimeMax = 0; // before the first bomb

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("startDircetion", startDircetion);
        v("randomAngle", randomAngle);
        v("bombSkillID", bombSkillID);
        v("bombRandomTimeMin", bombRandomTimeMin);
        v("bombRandomTimeMax", bombRandomTimeMax);
    }
};

/// Bombs on its way while the camera sees it, after a while.
class AISkyBomber : public WithRow<AISkyBomberData, SkyRules> {
    void OnStart() override {
        SkyRules::OnStart();
        // Drawn once and copied into the transition. With limits of 2 and 5 and a start at 100,
        // the first bomb has to wait until some moment between 102 and 105, whether the role is in
        // view by then or not. Later bombs ask for no rest here, so their pace depends on
        // TryUseSkill.
        const float firstBomb = Time::Now() + Random::Range(_data->bombRandomTimeMin, _data->bombRandomTimeMax);
        AddSkill(_data->bombSkillID, false, false);
        State<AiStateDirectionMove>("move", [this, firstBomb] {
            return Time::Now() > firstBomb && IsSeen() && FindsTarget() && TryUseSkill(_data->bombSkillID, "bomb");
        });
        State<AiStateUseSkill>("bomb");
    }
};

struct AISkyStandShooterData : BaseFightAIData {};

/// Hovers, and shoots while the camera sees it.
class AISkyStandShooter : public WithRow<AISkyStandShooterData, SkyRules, BaseFightAIData> {
    void OnStart() override {
        SkyRules::OnStart();
        InitSkill(_role->Data().LocalDatas()->SkillID);
        State<AiStateFocusTarget>("lookTarget", Bind(&AISkyStandShooter::TryShoot));
        State<AiStateIdle>("idle", Bind(&AISkyStandShooter::InIdle));
        State<AiStateUseSkill>("shoot");
    }
    // Replaces the rule of SkyRules, which would change to "move", a state that this script
    // doesn't add.
    bool StartBehaviour() override {
        if (InIdle()) return true;
        _role->Motion().SetUseGravity(false);
        return ChangeState("idle");
    }
    // Serves both as the transition of "idle" and as the first step of StartBehaviour: with an
    // enemy it shoots at once or else keeps looking at him, and without one it answers false.
    bool InIdle() { return FindsTarget() && (TryShoot() || ChangeState("lookTarget")); }
    // "lookTarget" calls this directly, without a search before it, so the target has to be
    // checked here as well.
    bool TryShoot() { return IsSeen() && ReachSKillTime() && HaveTarget() && TryRandomSkill("shoot"); }
};

struct AISkyMoveStandShooterData : BaseFightAIData {
    float stopDisMin = 0, stopDisMax = 0;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("stopDisMin", stopDisMin);
        v("stopDisMax", stopDisMax);
    }
};

/// Flies on until an enemy is near, then hovers and shoots, seen or not.
class AISkyMoveStandShooter : public WithRow<AISkyMoveStandShooterData, SkyRules> {
    void OnStart() override {
        SkyRules::OnStart();
        InitSkill(_role->Data().LocalDatas()->SkillID);
        // Drawn once for each monster, so those that share a row can stop at different distances
        // from their enemy.
        const float stopDis = Random::Range(_data->stopDisMin, _data->stopDisMax);
        State<AiStateDirectionMove>("move", [this, stopDis] {
            return FindsTarget() && !TargetIsFartherThan(stopDis) && ChangeState("idleBattle");
        });
        State<AiStateFocusTarget>("idleBattle",
                                  [this] { return ReachSKillTime() && HaveTarget() && TryRandomSkill(); });
        // A shot is followed by "idleBattle" again while there is an enemy. Otherwise "idle" waits
        // for one, and from there an enemy at whatever distance will do, as stopDis counts only in
        // "move".
        State<AiStateUseSkill>("spell", {}, [this] {
            RefreshTarget();
            return (HaveTarget() && ChangeState("idleBattle")) || ChangeState("idle");
        });
        State<AiStateIdle>("idle", [this] { return FindsTarget() && ChangeState("idleBattle"); });
    }
};

} // namespace

// The second argument is BaseAI for the fighters too, so that AIFlyThenDie, which isn't one, is
// registered in the same way.
void RegisterFlyingAIs() {
    RegisterScript<AIFlyMonster, BaseAI>("AIFlyMonster");
    RegisterScript<AIFlyThenDie, BaseAI>("AIFlyThenDie");
    RegisterScript<AISkyShooter, BaseAI>("AISkyShooter");
    RegisterScript<AISkyBomber, BaseAI>("AISkyBomber");
    RegisterScript<AISkyStandShooter, BaseAI>("AISkyStandShooter");
    RegisterScript<AISkyMoveStandShooter, BaseAI>("AISkyMoveStandShooter");
}
