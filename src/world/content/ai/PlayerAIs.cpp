// The scripts that fight for a player.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueController.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
#include "world/motion/Finder.h"
#include "world/motion/Ground.h"
#include "world/roles/FightTools.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/scene/PathPoints.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"
#include "world/targeting/TargetFinder.h"

using base::Vec3;
using engine::Time;

namespace {

/// Prefers enemies whom it can reach and harm. Without any it stays with one whom nothing harms, but not with one whom
/// it can't reach.
class ChoosyRules : public FightRules {
public:
    void FindEnemyTarget() override {
        WatchWay();
        WatchHarm();
        FightRules::FindEnemyTarget();
        ITargetable* first = CurrentTarget();
        const bool suits = !IsShunned(first) && !IsUnharmed(first);
        // While it fights a substitute, one behind a wall doesn't draw it back: it would run to and fro between them.
        if (suits && !(first && IsAvailable(substitute_.Get()) && !IsInSight(*first))) {
            substitute_ = nullptr;
            return;
        }
        ITargetable* next = Closest([this](auto& enemy) { return !IsShunned(&enemy) && !IsUnharmed(&enemy); });
        if (!next) std::erase_if(shunned_, [](const Grudge& grudge) { return Time::Now() >= grudge.end; });
        if (!next) next = IsShunned(first) ? Closest([this](auto& enemy) { return !IsShunned(&enemy); }) : first;
        SetCurrentTarget(next);
        substitute_ = next;
    }

protected:
    void OnUpdate() override {
        constexpr float Patience = 0.5f;
        FightRules::OnUpdate();
        if (HeldUpTime() >= Patience) SlipPastObstacle();
    }

private:
    /// Whoever is behind a wall counts as farther off, since the way leads around it.
    template<class Filter>
    ITargetable* Closest(Filter isWanted) const {
        constexpr float Detour = 20;
        ITargetable* closest = nullptr;
        float least = std::numeric_limits<float>::max();
        for (const auto& enemy : TargetFinder().CurrentEnemyTarget()) {
            float way = CalculateTargetDis(enemy.Get());
            if (way >= least || !isWanted(*enemy)) continue;
            if (!IsInSight(*enemy)) way += Detour;
            if (way >= least) continue;
            least = way;
            closest = enemy.Get();
        }
        return closest;
    }
    static bool Sees(const ITargetable& from, const ITargetable& to) {
        constexpr float Eyes = 1.5f;
        const Vec3 eyes = from.Position() + Vec3::Up * Eyes, way = to.Position() - from.Position();
        return !engine::Physics::RayCast(eyes, way, way.Length(), engine::CoverLayers,
                                         engine::Physics::Triggers::Ignore);
    }
    bool IsInSight(const ITargetable& enemy) const { return Sees(*_role, enemy); }

    /// Gives its target up when it can't get at him, for instance behind a closed door: its path ends elsewhere, or it
    /// gets no further on it.
    void WatchWay() {
        constexpr float Nowhere = 0.15f, Doorway = 0.7f; // seconds of its run
        constexpr float Patience = 1.5f, NextPatience = 0.5f, LongPatience = 4;
        const float speed = _role->Attribute().GetMoveSpeed();
        const auto isFar = [&](Vec3 place, float run = Nowhere) {
            return Horizontal(_role->Position() - place).Length() > run * speed;
        };
        const bool isOnItsWay = HaveTarget() && (IsIn("attack") || IsIn("spell")) && _controller->IsMoveAvailable() &&
                                !_role->Behavior().CurrentAs<Spell>();
        const bool stands = _role->Motion().CurrentMoveDirction() == Vec3::Zero; // though a raft may carry it along
        if (!isOnItsWay || (!stands && isFar(heldUpAt_) && LeadsToTarget(_role->Motion().Path()) &&
                            isFar(_role->Motion().Path().back()))) {
            heldUpAt_ = _role->Position();
            heldUpSince_ = Time::Now();
        }
        // Enemies who move about behind a closed door lure it up and down before the door, so nothing holds it up.
        if (!isOnItsWay || isFar(luredAt_, Doorway) || IsInSight(*CurrentTarget())) {
            luredAt_ = _role->Position();
            luredSince_ = Time::Now();
        }
        const bool isLured = Time::Now() - luredSince_ >= LongPatience;
        if (HeldUpTime() < Patience && !isLured) return;
        if (isLured) { // it needs time to run to the next enemy before it may give him up, too
            luredAt_ = _role->Position();
            luredSince_ += Patience;
        } else {
            heldUpSince_ += NextPatience;
        }
        // Those who stand with the target behind that door are no easier to get at.
        const base::Ref<ITargetable> target = CurrentTarget();
        Shun(target);
        for (const auto& enemy : TargetFinder().CurrentEnemyTarget())
            if (enemy && enemy != target && !IsInSight(*enemy) && Sees(*target, *enemy)) Shun(enemy);
    }
    void Shun(base::Ref<ITargetable> enemy) {
        constexpr float GrudgeTime = 5;
        std::erase_if(shunned_, [&](const Grudge& grudge) { return !grudge.target || grudge.target == enemy; });
        shunned_.push_back({enemy, Time::Now() + GrudgeTime, enemy && IsInSight(*enemy)});
    }
    /// Whether the path ends within reach of the target, or nearly so: he may have run on since it was found.
    bool LeadsToTarget(const std::vector<Vec3>& path) const {
        constexpr float Lead = 3;
        return !path.empty() && GroundGap(path.back(), *CurrentTarget()) < AttackReach() + Lead;
    }
    float AttackReach() const {
        const SkillBaseData* attack = Skills().GetSkillBaseData(DefaultAttack());
        return attack ? attack->spellDistance : 0;
    }
    float HeldUpTime() const { return Time::Now() - heldUpSince_; }
    /// An enemy whom it has given up counts again once he is within its reach, or comes into sight, for instance when a
    /// door opens. If he was in sight even then, he counts again after a while.
    bool IsShunned(const ITargetable* enemy) const {
        const auto grudge = std::ranges::find(shunned_, enemy, [](const Grudge& g) { return g.target.Get(); });
        if (!enemy || grudge == shunned_.end()) return false;
        if ((!grudge->wasInSight || Time::Now() >= grudge->end) && IsInSight(*enemy)) return false;
        return CalculateTargetDis(enemy) > AttackReach() || !FightTools::IsWayOpen(*_role, *enemy, AttackReach());
    }

    /// Notes who stays invincible for more than a moment, such as a boss whose guards have to die first.
    void WatchHarm() {
        constexpr float Moment = 2;
        const base::Ref<ITargetable> target = CurrentTarget();
        std::erase_if(unharmed_, [](const auto& enemy) { return !enemy || !FightTools::IsInvincible(*enemy); });
        if (std::exchange(watched_, target) != target || !target || !FightTools::IsInvincible(*target))
            invincibleSince_ = Time::Now();
        if (Time::Now() - invincibleSince_ >= Moment && !IsUnharmed(target.Get())) unharmed_.push_back(target);
    }
    bool IsUnharmed(const ITargetable* enemy) const {
        return enemy && std::ranges::find(unharmed_, enemy, &base::Ref<ITargetable>::Get) != unharmed_.end();
    }
    /// Goes through those who block its way and can't be beaten out of it: invincible enemies, and corpses, which lie
    /// there for a while.
    void SlipPastObstacle() {
        constexpr float Touching = 0.3f, Behind = -0.7f; // also one at its side may wedge it into a corner
        const Vec3 place = _role->Position(), way = _role->Motion().CurrentMoveDirction();
        const auto isObstacle = [&](const base::Ref<Role>& other) {
            return other && (other->IsDead() || (FightTools::IsInvincible(*other) && !_role->IsFriendly(*other))) &&
                   Dot(Horizontal(other->Position() - place).Normalized(), way) > Behind &&
                   GroundGap(place, *other) <= _role->GetTargetRadius() + Touching;
        };
        const auto& roles = Man::Roles()->Roles();
        const auto obstacle = std::ranges::find_if(roles, isObstacle);
        if (obstacle == roles.end()) return;
        _role->Motion().PassOthers((*obstacle)->IsDead());
        _role->Motion().LeaveBy(way);
    }

    /// Against an enemy whom it has given up because it couldn't reach him.
    struct Grudge {
        base::Ref<ITargetable> target;
        float end;
        bool wasInSight; // when it gave him up
    };
    std::vector<Grudge> shunned_;
    TargetList unharmed_;
    base::Ref<ITargetable> watched_;    // its target when it last looked whether anything harms him
    base::Ref<ITargetable> substitute_; // the enemy it fights because its first choice can't be reached or harmed
    float heldUpSince_ = 0, luredSince_ = 0, invincibleSince_ = 0;
    Vec3 heldUpAt_, luredAt_;
};

/// The hero's ride on what carries him, such as a raft. Until it is over, the main path would take him overboard.
class Ride {
public:
    void Update(const Role& hero, bool isFighting) {
        constexpr float Swell = 0.15f, Moment = 1; // a raft may rock where it lies
        const engine::Node* carrier = CarrierOf(hero);
        if (carrier && Distance(place_, carrier->Position()) > Swell) {
            place_ = carrier->Position();
            movedAt_ = Time::Now();
        }
        isUnderWay_ = carrier && Time::Now() - movedAt_ < Moment;
        // Nothing updates it while he is held or steered by hand.
        const bool beginsToWait = Time::Now() - std::exchange(updatedAt_, Time::Now()) > Moment;
        if (isUnderWay_ || isFighting || beginsToWait) busyAt_ = Time::Now();
    }
    bool IsUnderWay() const { return isUnderWay_; }
    /// Whether he has been let off, or can go ashore. Where neither is so, but nothing more happens for a while, the
    /// raft has landed, too, perhaps at a low shore.
    bool IsOver(const Role& hero) const {
        constexpr float Patience = 10;
        if (isUnderWay_) return false;
        if (!hero.Body().IsCarried() || Time::Now() - busyAt_ > Patience) return true;
        const Vec3 place = hero.Position(), shore = OnGraph(place);
        return shore == place || FollowGround(place, shore).IsEven() || IsStepAway(place, shore);
    }

private:
    /// Whether the raft has stopped so close to that shore that he can run across the gap.
    static bool IsStepAway(Vec3 place, Vec3 shore) {
        constexpr float Step = 1.5f, Level = 0.28f; // from the deck to the middle of the nearest cell
        const Vec3 way = Horizontal(shore - place);
        const float onBoard = way.Length() - Step;
        return GroundBelow(place + way, Level, 2 * Level) &&
               (onBoard <= 0 || FollowGround(place, place + way.Normalized() * onBoard).IsEven());
    }

    Vec3 place_; // of what carries him, when it moved last
    float movedAt_ = 0, updatedAt_ = 0;
    bool isUnderWay_ = false;
    float busyAt_ = 0; // when it moved or he fought last, or he began to wait
};

struct AIPlayerFightData : BaseFightAIData {};

/// The player's automatic fight: he follows the main path of the map, and attacks everybody on the way.
class AIPlayerFight : public WithRow<AIPlayerFightData, ChoosyRules, BaseFightAIData> {
    static constexpr float MinSpellSkillTime = 5, RushDistance = 8;

    void OnStart() override {
        ChoosyRules::OnStart();
        const Transition after = Bind(&AIPlayerFight::AfterSpell), stop = Bind(&AIPlayerFight::CheckHaveTargetStop);
        const Transition giveWay = [this] { return UseChuJue() || (HaveTarget() && TrySpell()); };
        State<AiStateIdle>("idle", stop).AddUpdateTransitionInfo(Bind(&AIPlayerFight::TryRunTotargetPoint));
        State<AiStateGoUseSkill>("spell", {}, after).SpellBackEnd = true;
        auto& attack = State<AIStateGoUseComboAttack>("attack", {}, after, RushDistance);
        attack.AddApproachTransitionInfo(giveWay);
        attack.AddAttackTransitionInfo(giveWay);
        runPath = &State<AIStateRunAlonePath>("runPath", stop);
        runPath->AddSuccessTransitionInfo([this] {
            wayEnd_ = _role->Position();
            wasTaken_ = currentPath && IsTaken(currentPath->LastPoint());
            return false;
        });
        State<AiStateGoChuJue>("chuJue", {}, after);
    }
    bool StartBehaviour() override {
        FindEnemyTarget();
        return AfterSpell() || ChangeState("idle");
    }
    bool AfterSpell() {
        return UseChuJue() ||
               (HaveTarget() ? TrySpell() || ChangeState("attack") : TryRunTotargetPoint() || ChangeState("idle"));
    }
    /// Goes to finish off a monster that waits for it. Those that are out of his sight can go on waiting.
    bool UseChuJue() {
        const ChuJueController& waiting = ChuJueController::Instance();
        return waiting.HaveWaitRole() && waiting.ClosetRole() && ChangeState("chuJue");
    }
    bool TrySpell() override {
        if (!_role->Ele<RoleWeapon>() || Time::Now() - mLastSpellSkillTime < MinSpellSkillTime) return false;
        const std::vector<int>& ready = Skills().GetAvaiableSkill();
        if (ready.empty()) return false;
        const int id = base::At(ready, base::Random::Range(0, static_cast<int>(ready.size())));
        // One without an animation is cast at once, which starts no state.
        const bool isInstant = !Skills().GetSkillBaseData(id)->hasAnimation && Skills().IsSpellAvalible(id);
        const bool isStarted = TryUseSkill(id, "spell");
        if (isInstant || isStarted) mLastSpellSkillTime = Time::Now();
        return isStarted;
    }
    bool TryRunTotargetPoint() {
        constexpr float ArrivedSquared = 0.04f;
        const auto standsAt = [this](Vec3 point) { return SDisToTargettPoint(point) <= ArrivedSquared; };
        PathPoints* path = PathPoints::MainPath();
        if (!path || !PointFinderManager::PathValid() || standsAt(path->LastPoint()) || !ride_.IsOver(*_role))
            return false;
        const bool mayGoOn = wasTaken_ && !IsTaken(path->LastPoint());
        if (path == currentPath && wayEnd_ && standsAt(*wayEnd_) && !mayGoOn) {
            LookAhead(path->LastPoint());
            return false;
        }
        const int start = FightTools::GetClosetNextPathIndex(_role->Position(), path->points);
        if (start < 0) return false;
        runPath->SetPath(path->points, start);
        if (!ChangeState("runPath")) return false;
        currentPath = path;
        wayEnd_.reset();
        nextLook_ = 0;
        return true;
    }
    void OnUpdate() override {
        ride_.Update(*_role, HaveTarget());
        ChoosyRules::OnUpdate();
    }
    /// His way may have ended at a closed door. So he looks now and then whether it leads on.
    void LookAhead(Vec3 goal) {
        constexpr float Pause = 1;
        if (Time::Now() < nextLook_) return;
        nextLook_ = Time::Now() + Pause;
        Man::PointFinderMng()->StartFind(*wayEnd_, goal, Bind(&AIPlayerFight::HearOfWay), true);
    }
    void HearOfWay(const std::vector<Vec3>&, float length, const base::Variant&) {
        constexpr float Cell = 1, Crowded = 5; // a shorter way may lead only to friends who stand around his goal
        if (length >= Crowded || (std::exchange(isShut_, length < Cell) && !isShut_)) wayEnd_.reset();
    }
    /// Whether somebody else stands there.
    bool IsTaken(Vec3 point) const {
        using enum engine::Layer;
        const float radius = _role->GetTargetRadius();
        return std::ranges::any_of(
            engine::Physics::OverlapSphere(point + Vec3::Up * radius, radius, engine::LayerMask({Player, Npc, Monster}),
                                           engine::Physics::Triggers::Ignore),
            [this](const engine::Collider* body) { return body->GetNode() != _role->GetTrans(); });
    }
    /// Lets him choose anew when there is an enemy, the map has another main path, or he is carried off. True, for an
    /// enemy, keeps the transition behind this one from sending him along the path.
    bool CheckHaveTargetStop() {
        if (HaveTarget() || currentPath != PathPoints::MainPath() || ride_.IsUnderWay())
            StateMachine().StopCurrentState();
        return HaveTarget();
    }

    base::Ref<AIStateRunAlonePath> runPath;
    base::Ref<PathPoints> currentPath;
    std::optional<Vec3> wayEnd_; // where he has come to the end of his way along it, often beside its last point
    bool wasTaken_ = false;      // somebody else stood at the last point then
    bool isShut_ = false;        // when he last looked ahead, no way led on
    float nextLook_ = 0;
    float mLastSpellSkillTime = 0;
    Ride ride_;
};

// These only keep their target: they neither move nor strike.
struct AIPlayerFlagPvPData : BaseFightAIData {};
struct AIPlayerFlagPvPProData : BaseFightAIData {};
class AIPlayerFlagPvP : public WithRow<AIPlayerFlagPvPData, BaseFightAI, BaseFightAIData> {};
class AIPlayerFlagPvPPro : public WithRow<AIPlayerFlagPvPProData, BaseFightAI, BaseFightAIData> {};

} // namespace

void RegisterPlayerAIs() {
    RegisterScript<AIPlayerFight, BaseAI>("AIPlayerFight");
    RegisterScript<AIPlayerFlagPvP, BaseAI>("AIPlayerFlagPvP");
    RegisterScript<AIPlayerFlagPvPPro, BaseAI>("AIPlayerFlagPvPPro");
}
