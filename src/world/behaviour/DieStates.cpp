/*
 * Runs a role's death from the moment it starts until the role is destroyed or, for a player, lies
 * at rest. The states share DieState::Enter, which fetches the rule and clears the timers, so a
 * subclass has to call it before it uses either. A frame is usually counted by Age; once that
 * returns false the role has been destroyed and Update must stop there. The other way out is
 * EndTrigger, which leaves the body behind to sink and is put off while a living raiser is waited
 * for.
 */
#include "world/behaviour/DieStates.h"

#include "common/framework/Man.h"
#include "engine/device/Application.h"
#include "media/sound/MediaManager.h"
#include "render/materials/BodyDispear.h"
#include "world/behaviour/DieRuleConfig.h"
#include "world/behaviour/HitStates.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleRotation.h"
#include "world/motion/MoveFunction.h"
#include "world/motion/RoleActionDie.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using engine::Time;

namespace {

/// A body that is thrown is gone by then, wherever it is.
constexpr float MostThrownTime = 5;

} // namespace

std::string DieRuleConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/Role/Rule/DieRule.txt";
}

void DieState::Enter() {
    BeControledState::Enter();
    Hold({RoleStateValue::Invincible, RoleStateValue::Not_Targetable});
    raisers_.clear();
    timeCount = bodyKeepTimeCount = 0;
    endTriggered = false;
    dieData = DieRuleConfig::Instance().GetData(_role->Data().LocalDatas()->DieRule);
}

// The test is repeated each frame, so a raiser only delays the end: with a rule time of 4 and a
// raiser who waits until second 6, the role goes in the first frame from 6 on. The body isn't
// handed over on this path.
bool DieState::Age() {
    timeCount += Time::Delta();
    if (!dieData || dieData->effectDestroyStartTime <= 0 || timeCount < dieData->effectDestroyStartTime || IsAwaited())
        return true;
    endTriggered = true;
    _role->Destroy();
    return false;
}

// Enter clears the list, so this counts only when called after the death has begun. With several
// raisers the body waits as long as one of them is alive and within his time.
void DieState::KeepFor(Role& raiser, float seconds) { raisers_.push_back({&raiser, Time::Now() + seconds}); }

bool DieState::IsAwaited() const {
    return std::ranges::any_of(raisers_, [](const Raiser& raiser) {
        return raiser.role && !raiser.role->IsDead() && Time::Now() < raiser.until;
    });
}

void DieState::KeepBodyFor(float seconds) {
    // Time is added only in frames where the clip has ended: a clip of 1.2 seconds and a wait of 1
    // make about 2.2. If EndTrigger refuses, the count stays above the limit and the next frame
    // asks again.
    if (_role->Animation().HasEnded() && (bodyKeepTimeCount += Time::Delta()) >= seconds) EndTrigger();
}

void DieState::EndTrigger() {
    // The wait is asked first, so that a refused call doesn't set the flag and use up the one
    // handover.
    if (IsAwaited() || std::exchange(endTriggered, true)) return;
    // Fetched before the role gives up its body, because the node is still needed after that.
    const base::Ref<engine::Node> corpse = _role->GetTrans();
    _role->Body().LoseBody();
    _role->Destroy();
    if (corpse) corpse->GetOrAdd<BodyDispear>()->Init();
}

void DieState::PlayDeathClip() {
    if (dieData)
        _role->Animation().PlayAnimation("die", {.crossLength = 0.1f,
                                                 .effect = dieData->animatorDieEffectPlayID,
                                                 .sound = dieData->animatorDieSoundPlayID});
}

void DieState::PlayThrownSound() const {
    if (dieData)
        Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, _role->Body().HeadPosition(),
                                      HitState::GetRandomID(dieData->ragdollDieSoundID), 1);
}

void AnimationDie::Enter() {
    DieState::Enter();
    PlayDeathClip();
    _role->Body().EnableHurtCollider(false);
}

void AnimationDie::Update() {
    if (Age()) KeepBodyFor(1);
}

void AnimationDie::Exit() {
    DieState::Exit();
    _role->Body().EnableHurtCollider(true);
}

void WaitAnimationOverDie::Enter() {
    DieState::Enter();
    _role->Body().EnableHurtCollider(false);
}

void WaitAnimationOverDie::Exit() {
    DieState::Exit();
    _role->Body().EnableHurtCollider(true);
}

void LayDownDie::Enter() {
    DieState::Enter();
    _role->Animation().PlayAnimation("daodi", 0.1f, 1, false);
    _role->Body().EnableCollider(false);
}

void LayDownDie::Update() {
    // The 3 seconds run from Enter, whether or not the clip has ended.
    if (Age() && timeCount >= 3) EndTrigger();
}

void LayDownDie::Exit() {
    DieState::Exit();
    _role->Body().EnableCollider(true);
}

void RagdollDie::Enter() {
    DieState::Enter();
    auto& fly = _role->GetAction<RoleActionRagdollFly>();
    fly.Force = force * PhysicsValue::RAGDOLL_ROOT_FLY_FORCE;
    fly.Active();
    PlayThrownSound();
}

void RagdollDie::Update() {
    if (!Age()) return;
    auto& fly = _role->GetAction<RoleActionRagdollFly>();
    fly.Update();
    if (fly.IsFinished() || timeCount >= MostThrownTime) EndTrigger();
}

void RagdollDie::Exit() {
    DieState::Exit();
    _role->GetAction<RoleActionRagdollFly>().DeActive();
    // Whoever is raised needs all that his ragdoll has taken, and is aimed at by his bones.
    _role->Body().EnableRagdoll(false);
    if (RoleModelInfo* model = _role->Body().BodyInfo()) model->RestorePose();
    // Enter doesn't switch off the collider or these updates itself; they are turned on again here
    // after the flight, along with the pose.
    _role->Body().EnableCollider(true);
    _role->Animation().SetUpdate(true);
    _role->Motion().SetUpdate(true);
}

void HitUpDie::SetData(const BehaviourParam& param) {
    // The direction is brought to length 1, so that distance alone says how far the body goes.
    distance = param.FloatParam;
    direction = Horizontal(param.VecParam).Normalized();
}

void HitUpDie::Enter() {
    DieState::Enter();
    // A turn still under way would work against the one that Launch makes towards the attacker.
    _role->Rotate().StopRotate();
    HitUp::Launch(*_role, distance, direction);
    hasLanded = false;
    Hold({RoleStateValue::Hit_Flying});
    PlayThrownSound();
}

void HitUpDie::Update() {
    if (!Age()) return;
    if (timeCount >= MostThrownTime) return EndTrigger();
    if (!hasLanded && !_role->Motion().IsFly()) {
        hasLanded = true;
        LetGo({RoleStateValue::Hit_Flying});
        _role->Animation().PlayAnimation("luodi", 0.1f, 1, true);
    }
    if (hasLanded) KeepBodyFor(2);
}

void PVPPlayerDie::Enter() {
    DieState::Enter();
    PlayDeathClip();
    _role->Body().EnableCollider(false);
    isAtRest = false;
}

void PVPPlayerDie::Update() {
    // The order matters: Age is reached only after the clip has ended, so the 2 seconds start
    // there and not at Enter. Once at rest it isn't called again, and the rule's time can no
    // longer remove the body.
    if (isAtRest || !_role->Animation().HasEnded() || !Age() || timeCount < 2) return;
    isAtRest = true;
    _role->Motion().SetUseGravity(false);
}

void PVPPlayerDie::Exit() {
    DieState::Exit();
    _role->Body().EnableCollider(true);
    // Gravity is given back only if this state took it; a player revived earlier still has his
    // own.
    if (isAtRest) _role->Motion().SetUseGravity(true);
}
