// The scripts that fight for a player.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueController.h"
#include "world/battle/Ground.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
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

/// Chooses whom to fight: rather one whom it gets at and can harm. For want of those it stays at one whom nothing
/// harms, but not at one whom it can't reach.
class ChoosyRules : public FightRules {
public:
    void FindEnemyTarget() override {
        WatchWay();
        WatchHarm();
        FightRules::FindEnemyTarget();
        ITargetable* first = CurrentTarget();
        const bool suits = !IsShunned(first) && !IsUnharmed(first);
        // At the edge of its choice it would swing between one in sight and one behind a wall.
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
    /// The way to somebody behind a wall is long.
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
        using enum engine::Layer;
        constexpr float Eyes = 1.5f;
        const Vec3 eyes = from.Position() + Vec3::Up * Eyes, way = to.Position() - from.Position();
        return !engine::Physics::RayCast(eyes, way, way.Length(), engine::LayerMask({Ground, Wall}),
                                         engine::Physics::Triggers::Ignore);
    }
    bool IsInSight(const ITargetable& enemy) const { return Sees(*_role, enemy); }

    /// Notes whom it can't get at, as behind a closed door: the way ends elsewhere, or it gets no further.
    void WatchWay() {
        constexpr float Nowhere = 0.15f, Doorway = 0.7f; // seconds of its run
        constexpr float Patience = 1.5f, NextPatience = 0.5f, LongPatience = 4;
        const float speed = _role->Attribute().GetMoveSpeed();
        const auto isFar = [&](Vec3 place, float run = Nowhere) {
            return Horizontal(_role->Position() - place).Length() > run * speed;
        };
        const bool isOnItsWay = HaveTarget() && (IsIn("attack") || IsIn("spell")) && _controller->IsMoveAvailable() &&
                                !_role->Behavior().CurrentAs<Spell>();
        if (!isOnItsWay ||
            (isFar(heldUpAt_) && LeadsToTarget(_role->Motion().Path()) && isFar(_role->Motion().Path().back()))) {
            heldUpAt_ = _role->Position();
            heldUpSince_ = Time::Now();
        }
        // Those behind a door may lure it up and down before that.
        if (!isOnItsWay || isFar(luredAt_, Doorway) || IsInSight(*CurrentTarget())) {
            luredAt_ = _role->Position();
            luredSince_ = Time::Now();
        }
        const bool isLured = Time::Now() - luredSince_ >= LongPatience;
        if (HeldUpTime() < Patience && !isLured) return;
        if (isLured) { // the next one may be a run away
            luredAt_ = _role->Position();
            luredSince_ += Patience;
        } else {
            heldUpSince_ += NextPatience;
        }
        // Those who stand with him behind that door are no easier to get at.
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
    /// Into its reach, as far as one can tell of somebody who may run.
    bool LeadsToTarget(const std::vector<Vec3>& path) const {
        constexpr float Lead = 3;
        return !path.empty() && GroundGap(path.back(), *CurrentTarget()) < AttackReach() + Lead;
    }
    float AttackReach() const {
        const SkillBaseData* attack = Skills().GetSkillBaseData(DefaultAttack());
        return attack ? attack->spellDistance : 0;
    }
    float HeldUpTime() const { return Time::Now() - heldUpSince_; }
    /// Whoever comes within its reach no longer is, nor whoever comes into sight, as when a door opens. One who stood
    /// in sight all along no longer is after a while.
    bool IsShunned(const ITargetable* enemy) const {
        const auto grudge = std::ranges::find(shunned_, enemy, [](const Grudge& g) { return g.target.Get(); });
        if (!enemy || grudge == shunned_.end()) return false;
        if ((!grudge->wasInSight || Time::Now() >= grudge->end) && IsInSight(*enemy)) return false;
        return CalculateTargetDis(enemy) > AttackReach() || !FightTools::IsWayOpen(*_role, *enemy, AttackReach());
    }

    /// Notes whom nothing harms for more than a moment, as a boss whose guards have to die first.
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
    /// One whom nothing harms may stand in the way to the others, and can't be beaten out of it. A corpse lies there
    /// for a while.
    void SlipPastObstacle() {
        constexpr float Touching = 0.3f, Behind = -0.7f; // whoever stands beside a corner wedges it in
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

    /// Against one whom it couldn't reach.
    struct Grudge {
        base::Ref<ITargetable> target;
        float end;
        bool wasInSight;
    };
    std::vector<Grudge> shunned_;
    TargetList unharmed_;
    base::Ref<ITargetable> watched_, substitute_; // the latter for whom it would have chosen first
    float heldUpSince_ = 0, luredSince_ = 0, invincibleSince_ = 0;
    Vec3 heldUpAt_, luredAt_;
};

struct AIPlayerFightData : BaseFightAIData {};

/// The player's own: along the main path of the map, and at everything on the way.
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
    /// Monsters that wait out of sight can go on waiting.
    bool UseChuJue() {
        const ChuJueController& waiting = ChuJueController::Instance();
        return waiting.HaveWaitRole() && waiting.ClosetRole() && ChangeState("chuJue");
    }
    bool TrySpell() override {
        if (!_role->Ele<RoleWeapon>() || Time::Now() - mLastSpellSkillTime < MinSpellSkillTime) return false;
        const std::vector<int>& ready = Skills().GetAvaiableSkill();
        if (ready.empty()) return false;
        const int id = base::At(ready, base::Random::Range(0, static_cast<int>(ready.size())));
        // One without an animation is cast at once, and leaves him in his state.
        const bool isInstant = !Skills().GetSkillBaseData(id)->hasAnimation && Skills().IsSpellAvalible(id);
        const bool isStarted = TryUseSkill(id, "spell");
        if (isInstant || isStarted) mLastSpellSkillTime = Time::Now();
        return isStarted;
    }
    bool TryRunTotargetPoint() {
        constexpr float ArrivedSquared = 0.04f;
        const auto standsAt = [this](Vec3 point) { return SDisToTargettPoint(point) <= ArrivedSquared; };
        PathPoints* path = PathPoints::MainPath();
        if (!path || !PointFinderManager::PathValid() || standsAt(path->LastPoint())) return false;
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
    /// For the moment when a door opens before which his way has ended.
    void LookAhead(Vec3 goal) {
        constexpr float Pause = 1;
        if (Time::Now() < nextLook_) return;
        nextLook_ = Time::Now() + Pause;
        Man::PointFinderMng()->StartFind(*wayEnd_, goal, Bind(&AIPlayerFight::HearOfWay), true);
    }
    void HearOfWay(const std::vector<Vec3>&, float length, const base::Variant&) {
        constexpr float Cell = 1, Crowded = 5; // friends around his goal end the way before it
        if (length >= Crowded || (std::exchange(isShut_, length < Cell) && !isShut_)) wayEnd_.reset();
    }
    /// By somebody else.
    bool IsTaken(Vec3 point) const {
        using enum engine::Layer;
        const float radius = _role->GetTargetRadius();
        return std::ranges::any_of(
            engine::Physics::OverlapSphere(point + Vec3::Up * radius, radius, engine::LayerMask({Player, Npc, Monster}),
                                           engine::Physics::Triggers::Ignore),
            [this](const engine::Collider* body) { return body->GetNode() != _role->GetTrans(); });
    }
    /// True keeps the way along the path from beginning anew in front of an enemy.
    bool CheckHaveTargetStop() {
        if (HaveTarget() || currentPath != PathPoints::MainPath()) StateMachine().StopCurrentState();
        return HaveTarget();
    }

    base::Ref<AIStateRunAlonePath> runPath;
    base::Ref<PathPoints> currentPath;
    std::optional<Vec3> wayEnd_; // of that path: ways end in the middle of a cell, beside the last point
    bool wasTaken_ = false;      // that point, when the way ended
    bool isShut_ = false;        // there, by the last look ahead
    float nextLook_ = 0;
    float mLastSpellSkillTime = 0;
};

// These only keep an eye on their enemy.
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
