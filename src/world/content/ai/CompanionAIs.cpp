// Those who are on the player's side or on nobody's: guards and bystanders.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/navigation/NavGraph.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "resources/tables/Float3.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
#include "world/motion/Ground.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/RoleSkill.h"
#include "world/targeting/TargetCollector.h"

#include <numbers>

using base::Random;
using base::Vec3;
using engine::Time;

namespace {

/// Lets a companion and its leader through each other while he moves, or it could lock him in, and where it finds no
/// way around him. Otherwise they stop each other, so that it doesn't stand in him. Everybody else always stops both.
class FreeWay {
public:
    /// To be called in each update, since bodies change. A companion that is held can't step aside, so its leader may
    /// always go through it.
    void Keep(Role& companion, const Role* leader, bool isHeld = false) {
        const bool isFriend = leader && companion.IsFriendly(*leader);
        wasFriend_ |= isFriend;
        if (wasFriend_ && !isFriend) leader = nullptr; // it has turned against him
        engine::CharacterController *own = BodyOf(&companion), *other = BodyOf(leader);
        const bool isOpen = own && other && (isHeld || !StaysThere(*leader) || Squeezes(companion, *leader));
        if (isOpen ? own != own_.Get() || other != other_.Get() : own_ || (other && Touch(companion, *leader)))
            End(companion);
        if (!isOpen) return;
        engine::Physics::IgnoreCollision(own, other);
        own_ = own, other_ = other;
    }
    /// From now on they stop each other. If the companion stands in its leader, it steps out of him first.
    void End(Role& companion) {
        const auto before = std::exchange(own_, nullptr), other = std::exchange(other_, nullptr);
        if (before && other) engine::Physics::IgnoreCollision(before.Get(), other.Get(), false);
        const engine::CharacterController* own = BodyOf(&companion);
        if (own && !own->Passes() && own->WayOut()) companion.Motion().PassOthers();
    }

private:
    static engine::CharacterController* BodyOf(const Role* role) {
        engine::CharacterController* body = role ? role->Body().RoleController() : nullptr;
        return body && body->IsActiveAndEnabled() ? body : nullptr;
    }
    static bool StaysThere(const Role& leader) {
        const RoleBehaviour& behaviour = leader.Behavior();
        return (behaviour.IsState<Idle>() || behaviour.CurrentAs<AttackSpell>()) &&
               leader.Motion().CurrentSpeed() == Vec3::Zero;
    }
    static bool Touch(const Role& companion, const Role& leader) {
        constexpr float Slack = 0.1f;
        return Horizontal(companion.Position() - leader.Position()).Length() <
               companion.Motion().GetRadius() + leader.Motion().GetRadius() + Slack;
    }
    /// Whether it has pushed against him for a while on its way, and so has to go through him. Beside a wall it may
    /// then also stay in him to fight, since there may be no other place.
    bool Squeezes(const Role& companion, const Role& leader) {
        constexpr float Patience = 1;
        const bool isMoving = companion.Motion().CurrentSpeed() != Vec3::Zero, touch = Touch(companion, leader);
        const bool leavesHim = !isMoving && !(companion.AI().CurrentTarget() && IsBesideWall(companion));
        if (!touch || leavesHim) touchTime_ = 0;
        if (touch && isMoving) touchTime_ += Time::Delta();
        return touchTime_ >= Patience;
    }
    static bool IsBesideWall(const Role& companion) {
        constexpr float Room = 2;
        const Vec3 middle = companion.Position() + Vec3::Up * (companion.Motion().GetHeight() / 2);
        return !engine::Physics::OverlapSphere(middle, Room, engine::WallLayers, engine::Physics::Triggers::Ignore)
                    .empty();
    }

    base::Ref<engine::CharacterController> own_, other_;
    float touchTime_ = 0;    // for which it has touched him on its way
    bool wasFriend_ = false; // once it has turned against him, it stops him like any enemy
};

/// Follows its leader, and keeps his way free for him.
template<class Base>
class Companion : public Base {
protected:
    virtual Role* Leader() const = 0;
    void OnUpdate() override {
        Base::OnUpdate();
        way_.Keep(*this->_role, Leader());
    }
    void OnPause(bool pause) override {
        Base::OnPause(pause);
        if (pause) way_.Keep(*this->_role, Leader(), true);
    }
    void OnDestroy() override {
        Base::OnDestroy();
        way_.End(*this->_role);
    }

private:
    FreeWay way_;
};

struct AITargetLowHPData : BaseFightAIData {
    float range = 0;   // about the leader, in which it looks for enemies
    float stopDis = 0; // its place behind the leader
    float followDistance = 0;
    float transDis = 0; // from there it jumps back

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("range", range);
        v("stopDis", stopDis);
        v("followDistance", followDistance);
        v("transDis", transDis);
    }
};

/// Guards its leader against the weakest enemy near him, and jumps to him when it is left behind or stuck. Without a
/// leader it stands.
class AITargetLowHP : public WithRow<AITargetLowHPData, Companion<FollowRules>> {
public:
    void FindEnemyTarget() override {
        Role* weakest = nullptr;
        if (const Role* leader = Leader())
            for (const auto& target : TargetCollector::Instance().Targets()) {
                auto* role = dynamic_cast<Role*>(target.Get());
                if (!role || _role == role || base::Distance(role->Position(), leader->Position()) > _data->range)
                    continue;
                if (!role->GetTrans() || !role->IsTargetAvailable() || _role->IsFriendly(*role)) continue;
                if (!weakest || role->HPPecent() < weakest->HPPecent()) weakest = role;
            }
        SetCurrentTarget(weakest);
    }

private:
    void OnStart() override {
        FightRules::OnStart();
        _role->Motion().SetEnableAvoid(false);
        InitTableSkills();
        const Transition inFight = Bind(&AITargetLowHP::CheckInFight), after = Bind(&FightRules::AfterAttack);
        State<AiStateIdle>("idle", [this] {
            return HaveTarget() ? NoTargetState() : LeaderDistance() > _data->stopDis && TryProtectFriend();
        });
        State<AiStateFocusTarget>("focus", Bind(&FightRules::FocusState));
        State<AIStateGoUseComboAttack>("attack", inFight, after, 0.f);
        State<AiStateGoUseSkill>("spellSkill", inFight, after);
        State<AiStateIdle>("idleAWhile", Bind(&FollowRules::IdleAWhile));
        State<AiStateRunToTarget>("follow", Bind(&AITargetLowHP::CheckInFollow), after, _data->stopDis,
                                  _data->followDistance);
        State<AiStateFollowSomone>("protectFriend", Bind(&AITargetLowHP::InProtectFriend), {}, _data->stopDis,
                                   _data->followDistance);
    }
    bool StartBehaviour() override {
        FindEnemyTarget();
        return HaveTarget() ? WaitAWhile() : TryProtectFriend() || ChangeState("idle");
    }
    bool TrySpell() override {
        return (ReachSKillTime() && TryRandomSkill("spellSkill")) ||
               (!Skills().NormalAttacks().empty() && ReachAttackTime() && ChangeState("attack"));
    }

    Role* Leader() const override { return _role->Partner().Leader(); }
    float LeaderDistance() const { return Leader() ? base::Distance(_role->Position(), Leader()->Position()) : 0; }
    bool TryProtectFriend() {
        if (!Leader()) return false;
        _controller->CurrentMoveTarget = Leader();
        return ChangeState("protectFriend");
    }
    bool InProtectFriend() {
        if (!HaveTarget()) return LeaderDistance() >= _data->transDis ? TryTransfer() : CheckInFollow();
        StateMachine().StopCurrentState();
        return true;
    }
    bool CheckInFight() {
        const RoleBehaviour& behaviour = _role->Behavior();
        return !behaviour.CurrentAs<Rush>() && !behaviour.CurrentAs<Spell>() && CheckInFollow();
    }
    /// Whether it treads against an invisible wall.
    bool CheckInFollow() {
        constexpr float LeastPace = 0.9f, ProbeHeight = 3, ProbeMargin = 0.5f;
        const Vec3 position = _role->Position(), facing = _role->Body().Forward();
        const Vec3 moved = position - std::exchange(mLastPos, position),
                   step = facing * (_role->Attribute().GetMoveSpeed() * Time::Delta());
        if (moved.SquaredLength() > LeastPace * step.SquaredLength()) return false;
        const float radius = _role->GetTargetRadius();
        const Vec3 behind = position - facing * radius;
        return engine::Physics::CapsuleCast(behind, behind + Vec3::Up * ProbeHeight, radius, facing,
                                            radius + ProbeMargin,
                                            1 << static_cast<int>(engine::Layer::InvisibleWall)) &&
               TryTransfer();
    }
    bool TryTransfer() {
        const Role* leader = Leader();
        if (!leader) return false;
        if (!search_ || !search_->IsFinding())
            search_ = Man::PointFinderMng()->StartFind(leader->Position(),
                                                       leader->Position() - leader->Body().Forward() * _data->stopDis,
                                                       Bind(&AITargetLowHP::Transfer), false);
        return true;
    }
    void Transfer(const std::vector<Vec3>& path, float, const base::Variant&) {
        if (path.empty() || _role->IsDead()) return;
        // Behind one who stands on a raft, or rides there, the graph may know only the shore.
        const Role* leader = Leader();
        if (leader && leader->Body().HasMount()) leader = leader->Body().Mount();
        const engine::NavGraph* graph = engine::NavGraph::Active();
        const bool isAshore = leader && graph && !graph->IsWalkable(leader->Position()) &&
                              !FollowGround(leader->Position(), path.back()).IsEven();
        if (isAshore && leader->Motion().IsFly()) return; // he soon comes down from a leap or a blow, perhaps elsewhere
        // Nobody can join him in a flight, or on the raised seat of a turret.
        const bool joinsHim = isAshore && TouchesGround(leader->Position(), leader->GetTargetRadius());
        _role->SetPosition(joinsHim ? leader->Position() : path.back());
        ChangeState("idle");
    }

    Vec3 mLastPos;
    base::Ref<Finder> search_;
};

struct AINPCFollowData : LocalLogicData {};

/// Keeps near the main player.
class AINPCFollow : public Companion<Scripted<BaseAI>> {
public:
    using Row = AINPCFollowData;

private:
    static constexpr float DISTANCE = 3, LOSEDISTNCE = 4;

    void OnStart() override {
        State<AiStateRunToTarget>(
            "runto", [this] { return Gap().value_or(0) < DISTANCE && ChangeState("idle"); }, {}, 0.f, 0.f);
        State<AiStateIdle>("idle", [this] { return Gap().value_or(0) > LOSEDISTNCE && RunToPlayer(); });
    }
    bool StartBehaviour() override {
        const std::optional<float> gap = Gap();
        return gap && (*gap < DISTANCE ? ChangeState("idle") : RunToPlayer());
    }
    Role* Leader() const override { return Man::Roles()->Current(); }
    bool RunToPlayer() {
        _controller->CurrentMoveTarget = Leader();
        return ChangeState("runto");
    }
    /// Nothing while he isn't available.
    std::optional<float> Gap() const {
        const Role* player = Leader();
        if (!player || !player->IsTargetAvailable()) return std::nullopt;
        return base::Distance(player->Position(), _role->Position());
    }
};

struct AINPCRelaxData : LocalLogicData {
    std::string clipName;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("clipName", clipName);
    }
};

/// Stands, and plays a clip now and then.
class AINPCRelax : public WithRow<AINPCRelaxData, Scripted<BaseAI>> {
    void OnStart() override {
        ClipState("relax", _data->clipName, [this] { return Time::Now() >= NextShowTime && Show("idle", 2, 3.5f); });
        State<AiStateIdle>("idle", [this] { return Time::Now() >= NextShowTime && Show("relax", 1, 2.5f); });
    }
    bool StartBehaviour() override { return Show("relax", 2, 3.5f); }
    bool Show(std::string_view state, float shortest, float longest) {
        NextShowTime = Time::Now() + Random::Range(shortest, longest);
        return ChangeState(state);
    }

    float NextShowTime = 0;
};

/// Wanders between points on a ring about the origin of the world.
class PatrolRules : public Scripted<BaseAI> {
protected:
    static constexpr float StopDistance = 0.1f;

    bool IsFinding() const { return search_ && search_->IsFinding(); }
    bool HasRested() const { return !IsFinding() && Time::Now() >= restEnd_; }
    void Rest(float shortest, float longest) {
        restEnd_ = Time::Now() + Random::Range(shortest, longest);
        hasWalked_ = false;
    }
    bool HasWalked() const { return hasWalked_; }
    /// "runto" follows when there is a way.
    void FindPoint(float leastRadius, float mostRadius) {
        const float angle = Random::Range(0.f, 2 * std::numbers::pi_v<float>),
                    radius = Random::Range(leastRadius, mostRadius);
        const Vec3 from = _role->Position();
        search_ = Man::PointFinderMng()->StartFind(from, {radius * std::cos(angle), from.y, radius * std::sin(angle)},
                                                   Bind(&PatrolRules::RunAlong), false);
    }

private:
    void RunAlong(const std::vector<Vec3>& path, float, const base::Variant&) {
        if (path.empty() || _role->IsDead()) return;
        _role->Data().CurrentTargetPos = path.back();
        hasWalked_ = ChangeState("runto");
    }

    base::Ref<Finder> search_;
    float restEnd_ = 0;
    bool hasWalked_ = false; // since the last rest
};

struct AIOtherPlayerPatrolData : LocalLogicData {
    std::vector<float> Radius, IdleTime; // the least and the most

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("Radius", Radius, base::StoredArray());
        v("IdleTime", IdleTime, base::StoredArray());
    }
};

/// Plays another player.
class AIOtherPlayerPatrol : public WithRow<AIOtherPlayerPatrolData, PatrolRules> {
    void OnStart() override {
        SetCurrentTarget(Man::Roles()->Current());
        State<AiStateRunToPoint>(
            "runto", {}, [this] { return !IsFinding() && StartBehaviour(); }, StopDistance);
        State<AiStateIdle>("idle", [this] {
            if (HasRested()) FindPoint(EntryOf(_data->Radius, 0), EntryOf(_data->Radius, 1));
            return false;
        });
    }
    /// The controller ends whatever state a script enters at its start.
    bool StartBehaviour() override {
        if (std::exchange(hasBegun_, true)) Rest(EntryOf(_data->IdleTime, 0), EntryOf(_data->IdleTime, 1));
        return ChangeState("idle");
    }

    bool hasBegun_ = false;
};

struct AIRandomPatrolSkillData : LocalLogicData {
    Float2 idleTime, Radius, skillTime; // the least and the most
    float skillTriggerRate = 0;
    int skillID = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("idleTime", idleTime);
        v("Radius", Radius);
        v("skillTime", skillTime);
        v("skillTriggerRate", skillTriggerRate);
        v("skillID", skillID);
    }
};

/// Can't be harmed, and casts its skill by chance.
class AIRandomPatrolSkill : public WithRow<AIRandomPatrolSkillData, PatrolRules> {
    void OnStart() override {
        autoFindTarget = false;
        SetHeld(true, {RoleStateValue::Invincible});
        Skills().AddNormalSkill(_data->skillID);
        State<AiStateIdle>("idle", Bind(&AIRandomPatrolSkill::DoIdle));
        State<AiStateRunToPoint>(
            "runto", {}, [this] { return !IsFinding() && StartBehaviour(); }, StopDistance);
        // Where it stands: it never has a target, and a state that walks up to one would wait for ever.
        State<AiStateUseSkill>("spell", {}, [this] { return StartBehaviour(); });
        HidePlate(true);
    }
    /// A skill, or somebody else, may have ended its walk.
    bool StartBehaviour() override {
        if (HasWalked()) Rest();
        return ChangeState("idle");
    }
    void Rest() { PatrolRules::Rest(_data->idleTime._x, _data->idleTime._y); }
    bool DoIdle() {
        if (!HasRested()) return false;
        const base::Vec2 radius(_data->Radius);
        Rest(); // for when there is no way
        FindPoint(radius.x, radius.y);
        return false;
    }
    void OnUpdate() override {
        if (Time::Now() < nextRoll_) return;
        const base::Vec2 pause(_data->skillTime);
        nextRoll_ = Time::Now() + Random::Range(pause.x, pause.y);
        if (Random::Value() < _data->skillTriggerRate) TryUseSkill(_data->skillID, "spell");
    }

    float nextRoll_ = 0;
};

} // namespace

void RegisterCompanionAIs() {
    RegisterScript<AITargetLowHP, BaseAI>("AITargetLowHP");
    RegisterScript<AINPCFollow, BaseAI>("AINPCFollow");
    RegisterScript<AINPCRelax, BaseAI>("AINPCRelax");
    RegisterScript<AIOtherPlayerPatrol, BaseAI>("AIOtherPlayerPatrol");
    RegisterScript<AIRandomPatrolSkill, BaseAI>("AIRandomPatrolSkill");
}
