/*
 * Shows how a role takes a hit: pushed back, knocked down, thrown into the air, lying and getting
 * up. HitState::Enter stops its turning and hides the weapon, which Exit shows again. The push's
 * distance and direction come in through SetData, and Enter turns them into speeds, so the data
 * must be there first. The longer reactions then step through flight, lying and rising, mostly
 * when a clip ends, and RoleStateValue flags are held and let go along the way.
 */
#include "world/behaviour/HitStates.h"

#include "base/Random.h"
#include "common/framework/Man.h"
#include "media/sound/MediaManager.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleRotation.h"
#include "world/body/RoleWeapon.h"
#include "world/motion/MoveFunction.h"
#include "world/motion/RoleActionPushes.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using base::Vec3;
using engine::Time;
using enum RoleStateValue;

namespace {

constexpr float Gravity = PhysicsValue::ROLE_HIT_FLY_GRAVITY;

/// Of the clip that a flight goes by; never so short that the speed would be endless.
float FlightTime(const Role& role) { return std::max(role.Animation().CurrentLength(), 0.01f); }

} // namespace

void HitState::Enter() {
    BeControledState::Enter();
    _role->Rotate().StopRotate();
    if (RoleWeapon* weapon = _role->Ele<RoleWeapon>()) weapon->ActiveRender(false);
    Hold({Under_Hit_Control});
    // Only the default: states that begin in the air or on the ground set it to false after this
    // call.
    isStand = true;
}

void HitState::Exit() {
    BeControledState::Exit();
    if (RoleWeapon* weapon = _role->Ele<RoleWeapon>()) weapon->ActiveRender(true);
}

// An empty list gives 0. For three values the index runs from 0 to 2, as the upper bound is left
// out.
int HitState::GetRandomID(std::span<const int> values) {
    if (values.size() < 2) return values.empty() ? 0 : values.front();
    return base::At(values, base::Random::Range(0, static_cast<int>(values.size())));
}

void HitState::Play(std::string_view clip, float crossLength) {
    _role->Animation().PlayAnimation(clip, crossLength, 1, true);
}

bool HitState::ClipHasEnded() const { return _role->Animation().HasEnded(); }

void HitState::PlaySound(std::span<const int> sounds) const {
    Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, _role->Position(), GetRandomID(sounds), 1);
}

void HitState::LieDown(bool restartsClip) {
    _role->Animation().PlayAnimation("daodi", 0.1f, 1, restartsClip);
    Hold({Lay_Down});
    lyingTime = 0;
}

// Each call adds a frame's time, so ask once per frame and only while the role lies; LieDown
// starts the count at 0.
bool HitState::HasLainFor(float seconds) { return (lyingTime += Time::Delta()) >= seconds; }

void HitState::GetUp() {
    isStand = true;
    Play("qishen");
    LetGo({Lay_Down, Hit_FlyTouchGround});
}

// attackWait is a share of the clip: at 0.6 the role is free once 60 percent have played, while
// the clip goes on. At 0 control isn't returned early.
void HitState::FreeWhileGettingUp() {
    const RoleAnimation& animation = _role->Animation();
    const AnimationData* clip = animation.CurrentAnimationData().get();
    if (clip && clip->attackWait > 0 && animation.GetCurrentAnimationProgress() >= clip->attackWait) EndControl();
}

void PushingHitState::SetData(const BehaviourParam& param) {
    distance = param.FloatParam;
    direction = param.VecParam;
}

// The direction points away from the attacker. At (5, 0, 0), pushed along (1, 0, 0), the role
// looks at (4, 0, 0).
void PushingHitState::FaceAttacker() { _role->LookAt(_role->Position() - direction); }

void HitBack::Enter() {
    PushingHitState::Enter();
    setAnimationSpeed = false;
    auto& move = _role->GetAction<RoleActionGragMove>();
    move.ClearTempData();
    Play("shouji", 0);
    if (distance > 0) {
        FaceAttacker();
        move.SetValueByDamp(direction, distance, PhysicsValue::ROLE_HIT_GROUND_DAMP);
        move.Active();
    }
    PlaySound(_role->Data().ModeData.hitNormalSound);
}

void HitBack::Update() {
    constexpr float HeldPose = 0.38f; // of the clip
    if (distance > 0) {
        auto& move = _role->GetAction<RoleActionGragMove>();
        move.Update();
        // The clip stops at 38 percent while the role still slides. This stands before the return,
        // so that the pose is let go in the same frame in which the slide ends, and the rest of
        // the clip then plays out.
        HoldPose(!move.IsFinished() && _role->Animation().GetCurrentAnimationProgress() >= HeldPose);
        if (!move.IsFinished()) return;
    }
    isFinished = ClipHasEnded();
}

void HitBack::Exit() {
    PushingHitState::Exit();
    // A role hit again in the middle of the slide would otherwise keep an animation speed of 0.
    HoldPose(false);
}

void HitBack::HoldPose(bool hold) {
    // Touches the animation only when the wish changes, not in every frame.
    if (std::exchange(setAnimationSpeed, hold) != hold) _role->Animation().SetCurrentSpeed(hold ? 0 : 1);
}

void KnockDownState::Enter() {
    PushingHitState::Enter();
    state = State::Fly;
    Play("jidao");
    FaceAttacker();
    startSpeed = 2 * distance; // down to 0 within a second, it covers the distance
    Hold({Invincible});
}

void KnockDownState::Slide() {
    // For a distance of 3 the speed falls from 6 by 6 per second and covers 3 in one second. A
    // clip that ends sooner cuts it off: after half a second the role has gone 2.25.
    startSpeed = ClipHasEnded() ? 0 : std::max(0.0f, startSpeed - 2 * distance * Time::Delta());
    _role->Motion().SetCurrentMoveDirection(direction);
    _role->Motion().SetCurrentMoveSpeed(startSpeed);
    // Asked after the speed has been set to 0 and before LieDown starts a new clip, which would
    // change the answer.
    if (!ClipHasEnded()) return;
    state = State::LieDown;
    LieDown();
}

void KnockDownState::Exit() {
    PushingHitState::Exit();
    // Later states have already stopped the slide; only one broken off in flight leaves a speed
    // behind.
    if (state == State::Fly) _role->Motion().SetCurrentMoveSpeed(0);
}

void HitDown::Enter() {
    KnockDownState::Enter();
    PlaySound(_role->Data().ModeData.hitNormalSound);
}

void HitDown::Update() {
    switch (state) {
    case State::Fly:
        return Slide();
    case State::LieDown:
        if (!HasLainFor(0.5f)) return;
        state = State::LieUp;
        GetUp();
        return LetGo({Invincible});
    case State::LieUp:
        isFinished = ClipHasEnded();
        return FreeWhileGettingUp();
    }
}

void HitDownDeath::Enter() {
    KnockDownState::Enter();
    Hold({Not_Targetable, IgnorFight});
    PlaySound(_role->Data().ModeData.hitFlySound);
}

// Nothing here sets isFinished after the slide: the role stays down until another state takes
// over.
void HitDownDeath::Update() {
    if (state == State::Fly) Slide();
}

void LaunchedState::Enter() {
    PushingHitState::Enter();
    // A plain launch starts in FlyDown, since its rise and fall are one arc that ends on the
    // ground. HitFly sets its own state after this call.
    currentState = State::FlyDown;
    isStand = false;
    Hold({Hit_Flying});
}

// These are separate tests and not a switch, so a step can follow in the same frame. Each one
// starts its clip before the next asks whether the clip has ended.
void LaunchedState::Update() {
    if (currentState == State::FlyDown && !_role->Motion().IsFly()) {
        currentState = State::HitGround;
        LetGo({Hit_Flying});
        Hold({Hit_FlyTouchGround});
        Play("luodi");
    }
    if (currentState == State::HitGround && ClipHasEnded()) {
        currentState = State::LieDown;
        LieDown();
    }
    if (currentState == State::LieDown && HasLainFor(lieDownTime)) {
        currentState = State::LieUp;
        GetUp();
    }
    if (currentState != State::LieUp) return;
    isFinished = ClipHasEnded();
    if (freesEarly) FreeWhileGettingUp();
}

void HitFly::SetData(const BehaviourParam& param) {
    LaunchedState::SetData(param);
    height = param.FloatParam2;
}

void HitFly::Enter() {
    LaunchedState::Enter();
    Play("fukongshouji", 0);
    // Read after Play, because it is the length of the clip just started.
    const float time = FlightTime(*_role);
    hSpeed = distance / time;
    RoleMotion& motion = _role->Motion();
    currentState = height > 0 ? State::FlyUp : State::FlyStay;
    if (height > 0) {
        // Chosen so that the role reaches the height just as the clip ends. For height 3 and 0.5
        // seconds the speed is 12 and the gravity 24: 12 / 24 gives 0.5 seconds, and 12 * 12 / 48
        // gives 3.
        motion.AddFlyForceSpeed(Vec3::Up * (2 * height / time) + direction * hSpeed, 2 * height / (time * time), 0);
    } else if (motion.IsFly()) {
        motion.AddFlyForceSpeed(direction * hSpeed, 0, 0);
        motion.ResetGravity(0); // a launch without any has the usual one
    }
    if (distance > 0) FaceAttacker();
}

void HitFly::Update() {
    RoleMotion& motion = _role->Motion();
    if (currentState == State::FlyUp && (motion.IsFalling() || !motion.IsFly())) BeginFall();
    if (currentState == State::FlyStay) {
        motion.SetCurrentMoveDirection(direction);
        motion.SetCurrentMoveSpeed(hSpeed);
        if (ClipHasEnded()) {
            EndSlide();
            BeginFall();
        }
    }
    // Comes last, so that a fall which begins on the ground goes on to the landing at once.
    LaunchedState::Update();
}

void HitFly::BeginFall() {
    currentState = State::FlyDown;
    Play("xiazhui");
    _role->Motion().ResetGravity(Gravity);
}

void HitFly::EndSlide() {
    RoleMotion& motion = _role->Motion();
    motion.SetCurrentMoveSpeed(0);
    // Enter took the gravity away for the hover. Without this, a role whose hover is broken off
    // would go on floating.
    if (motion.IsFly()) motion.AddFlyForceSpeed({}, Gravity, 0);
}

void HitFly::Exit() {
    LaunchedState::Exit();
    if (currentState == State::FlyStay) EndSlide();
}

void HitUp::Launch(Role& role, float distance, Vec3 direction) {
    role.Animation().PlayAnimation("fukong", 0, 1, true);
    if (distance > 0) role.LookAt(role.Position() - direction);
    const float time = FlightTime(role);
    role.Motion().AddFlyForceSpeed(Vec3::Up * (Gravity * time / 2) + direction * (distance / time), Gravity, 0);
}

void HitUp::Enter() {
    LaunchedState::Enter();
    Launch(*_role, distance, direction);
    PlaySound(_role->Data().ModeData.hitFlySound);
}

void PlayerHitUp::Enter() {
    HitUp::Enter();
    // A harder throw keeps the player down longer: 5 gives 0.2 seconds, 5.5 gives 0.5 and 12 gives
    // 0.8.
    lieDownTime = distance <= 5 ? 0.2f : distance <= 10 ? 0.5f : 0.8f;
    freesEarly = true;
}

void LayDownUp::Enter() {
    HitState::Enter();
    isStand = false;
    // A role that lies already keeps its pose and isn't seen to fall again.
    LieDown(false);
}

void LayDownUp::Update() {
    if (!isStand && HasLainFor(1)) GetUp();
    // isStand keeps the end of the lying clip from finishing the state; only the end of the rising
    // clip does.
    isFinished = isStand && ClipHasEnded();
}

void LayUp::Enter() {
    HitState::Enter();
    // No LieDown comes before, so GetUp lets go of flags that this state hasn't held itself.
    GetUp();
}
