/*
 * Carries out what the paced skills share: stepping the cast, looking for enemies and walls,
 * lending values to summoned roles, and changing the body or the camera for a while. Much of it
 * answers later than it is asked, so uses_ counts the uses that have ended, and a callback wrapped
 * by InThisUse compares it before it runs. OnFinish and OnBreak move that count on and then let
 * the subclass tidy up. The registration of all the groups of scripts starts here too.
 */
#include "world/content/skills/staged/PacedSkill.h"

#include "common/framework/EventManager.h"
#include "engine/core/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/tween/TweenChain.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/battle/RoleBattle.h"
#include "world/body/RoleAnimation.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"

using base::Vec3;

namespace {
// Rays and sweeps with this mask meet nothing but invisible walls.
constexpr int Walls = engine::LayerMask({engine::Layer::InvisibleWall});
// Keeps a miss apart from a wall at distance 0.
std::optional<float> DistanceOf(const engine::RayHit& hit) { return hit ? std::optional(hit.distance) : std::nullopt; }
} // namespace

void paced::RegisterSkills() {
    RegisterKingSkills();
    RegisterChannelledSkills();
    RegisterAreaBuffSkills();
    RegisterSpitSkills();
    RegisterRushAndShotSkills();
    RegisterGhostDashSkills();
    RegisterBulletRainSkills();
    RegisterDragonAndGiantSkills();
    RegisterLaneSkills();
    RegisterMonsterFlightSkills();
    RegisterBreathSkills();
    RegisterPullAndMudSkills();
    RegisterReaperSkills();
    RegisterSkyAndSplitSkills();
}

void PacedSkill::OnFinish() {
    // Counted before the rest, so that callbacks set off by the base's end or by TidyUp already
    // come too late: one made at count 3 finds 4 and does nothing. OnBreak keeps the same order.
    ++uses_;
    StagedSkill::OnFinish();
    TidyUp();
}

void PacedSkill::OnBreak() {
    ++uses_;
    StagedSkill::OnBreak();
    TidyUp();
}

bool PacedSkill::StepCast() {
    UpdateAction(Spell(), false);
    // `enable` is read after the step, which may have turned it off; then the clip does not count
    // as over.
    return enable && Spell().AnimationOver();
}

bool PacedSkill::StepLastCast() {
    // Once spellFinished is set the shared cast is no longer touched, so a use gets true from here
    // only once.
    if (spellFinished || !StepCast()) return false;
    return spellFinished = true;
}

bool PacedSkill::HasPlayed(float share) const {
    // A row that asks for 1.2 is met at 1.
    return _role->Animation().GetCurrentAnimationProgress() >= std::min(share, 1.0f);
}

ITargetable* PacedSkill::ClosestEnemy(float radius, Vec3 direction, std::initializer_list<float> angles) const {
    // The order of the angles is the order of preference: a wide sector put first would hide the
    // narrower ones.
    for (const float angle : angles)
        if (auto* enemy = TargetCollector::Instance().FindClosestTargetableEnemy(*_role, radius, direction, angle, 0))
            return enemy;
    return nullptr;
}

std::optional<float> PacedSkill::RayToWall(Vec3 direction, float length) const {
    return DistanceOf(engine::Physics::RayCast(Position(), direction, length, Walls));
}

std::optional<float> PacedSkill::SweepToWall(Vec3 from, float radius, Vec3 direction, float length) const {
    // The height is that of this role's body, wherever `from` lies.
    const Vec3 top = from + Vec3::Up * _role->Body().BodyHeight();
    return DistanceOf(engine::Physics::CapsuleCast(from, top, radius, direction, length, Walls));
}

std::vector<float> PacedSkill::ValuesLedBy(std::size_t index) const {
    // A copy, so the controller's own values stay as they are. Only the first entry is replaced;
    // an empty list stays empty.
    std::vector<float> values = controller->Att()->Values();
    if (!values.empty()) values[0] = SkillValue(static_cast<int>(index));
    return values;
}

void PacedSkill::LendValuesToAttacks(const Role& role) const {
    RoleSkill* skills = role.Skill();
    // The first attack is led by value 0, the second by value 1, and so on. A role without skills
    // is passed over.
    for (std::size_t i = 0; skills && i < skills->NormalAttacks().size(); ++i)
        skills->SetSkillAtt(skills->NormalAttacks()[i], ValuesLedBy(i));
}

void PacedSkill::LendAttributes(const Role& role, float share) const {
    role.Attribute().SetBaseAttrs(_role->Attribute().GetBaseAttrs() * share);
}

void PacedSkill::KillAll(Roles& roles) {
    // The list is emptied before anyone dies, so a call that comes back here during Die, or a
    // second one later, finds nothing to kill.
    for (const base::Ref<Role>& role : std::exchange(roles, {}))
        if (role && !role->IsDead() && role->Ele<RoleBattle>()) role->Die();
}

void PacedSkill::TakeBody(int roleID, CallBack onChanged) {
    const auto onLoaded = [this, onChanged](CObjectLoadAsyn::EReturn result, CObjectLoadAsyn&) {
        if (result != CObjectLoadAsyn::EReturn::Success) return;
        // Set only when the new body is really there, and before the callback, so that ReturnBody
        // already works inside it.
        isBianshenOver = true;
        SpellSuccessHandle();
        onChanged();
    };
    const base::Ref loader = _role->ChangeToOtherRole(roleID, InThisUse(onLoaded));
    if (!loader) return;
    // A body that came after the use would stay for good.
    AtEnd([loader, model = loader->TaskID()] {
        // The loader may have gone on to another model, so its task must still be the one started
        // here; a finished load is left alone.
        if (loader && loader->State() == CObjectLoadAsyn::EState::Loading && loader->TaskID() == model) loader->Abort();
    });
}

bool PacedSkill::ReturnBody() {
    // Clears the flag as it reads it, so a second call does nothing.
    if (!std::exchange(isBianshenOver, false)) return false;
    _role->RecoverOldBody();
    return true;
}

bool PacedSkill::FlyCamera(int pathID, CallBack onEnd) {
    // Holds no `this`, since it may run after the use, and looks the camera up again at the end of
    // the flight.
    const auto land = [onEnd] {
        if (auto* camera = CamerasManager::Current()) camera->ResetToDefautMod();
        onEnd();
    };
    auto* camera = CamerasManager::Current();
    // Without a camera nothing starts, and `onEnd` is not called from here either.
    cameraTween = camera ? camera->StartMoveAnimatorSmooth(pathID, {}, land, true) : nullptr;
    return cameraTween != nullptr;
}

bool PacedSkill::IsCameraFlying() const { return cameraTween && cameraTween->IsPlaying(); }

void PacedSkill::Send(std::string_view message) {
    if (IsNamed(message)) Man::Event().Send(message);
}

engine::Node* PacedSkill::NodeOfEffect(int uniqueID) {
    // Null once the manager no longer knows the id, so callers have to check.
    const EffectObject* effect = Man::Effect()->GetEffectByUniqueID(uniqueID);
    return effect ? effect->GetNode() : nullptr;
}
