/*
 * Turns the avatar's head and body towards a point or another avatar, and back to the front when
 * there is nothing to look at. The animator's IK callback drives it: IKUpdate asks ConvertLookPos
 * for a point, and UpdateRotate moves currentLookPos towards it and writes the result to the
 * animator. A look goes from No_Target through Turn_To_Target to Turn_To_Forward and back to
 * No_Target. The callback needs both a started look and a body, which may come in either order.
 * AvatarBone must have taken the body first, as the head point comes from it.
 */
#include "presentation/avatar/AvatarLookTarget.h"

#include "common/geometry/VectorTools.h"
#include "common/nodes/PrefabInfo.h"
#include "engine/core/Time.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/CsScene.h"

using base::Vec3;

namespace Engine {

namespace {
constexpr float DegreesPerSecond = 300;
constexpr float WidestAngle = 120; // to either side
constexpr float RampTime = 0.5f;
} // namespace

void AvatarLookTarget::StartLook() {
    rotateTimeCount = 0;
    enableLook = true;
    TryAddComponent();
}

void AvatarLookTarget::StartLookAt(Vec3 pos) {
    SetLookPosition(pos);
    currentFocusMod = Focus_Mod::Target_Pos;
    StartLook();
}

void AvatarLookTarget::StartLookAt(std::uint32_t target, Vec3 offset) {
    SetLootTarget(target, offset);
    currentFocusMod = Focus_Mod::Target;
    StartLook();
}

void AvatarLookTarget::StopLook() {
    // The callback stays hooked, so that the following updates can still turn the head back; with
    // enableLook off, ConvertLookPos gives no point.
    ChangeToRecovery();
    enableLook = false;
}

void AvatarLookTarget::SetLookPosition(Vec3 pos) {
    targetPos = pos;
    targetID = Nobody;
}

void AvatarLookTarget::SetWeight(float body, float head) {
    bodyWeight = body;
    headWeight = head;
}

void AvatarLookTarget::ChangeToTurn() {
    currentState = Focus_State::Turn_To_Target;
    rotateTimeCount = 0;
}

void AvatarLookTarget::ChangeToRecovery() {
    currentState = Focus_State::Turn_To_Forward;
    rotateTimeCount = 0;
    startRecoveryFade = false;
}

void AvatarLookTarget::OnCatachBody(PrefabInstance& body) {
    _animator = body.AnimatorCom();
    TryAddComponent();
    headTrans = EffectPointOrTop(Avatar().Bone(), CHILD_EFFECT_POINT::HEAD);
}

void AvatarLookTarget::TryAddComponent() {
    // Called by StartLook and by OnCatachBody; whichever comes second finds both conditions met
    // and sets the hook.
    if (!enableLook || !_animator) return;
    ikCom = _animator->GetNode()->GetOrAdd<KemoComponents::AnimatorIK>();
    ikCom->SetEnabled(true);
    ikCom->OnAniIK = {this, &AvatarLookTarget::IKUpdate};
}

void AvatarLookTarget::Unhook() {
    if (ikCom) {
        ikCom->SetEnabled(false);
        // The callback holds a pointer to this part, so it must not stay on the body after the
        // part has let go of it.
        ikCom->OnAniIK.Reset();
    }
    if (_animator) _animator->lookAt = {};
    ikCom = nullptr;
    _animator = nullptr;
}

void AvatarLookTarget::IKUpdate(int /*layer*/) {
    if (!_animator || !headTrans || !headTrans->GetTrans()) return;
    // The states are tested one after another without else, so a change takes effect in the same
    // update: a new target is followed at once, and a lost one starts the way back at once.
    if (currentState == Focus_State::No_Target) CheckTurnLook();
    if (currentState == Focus_State::Turn_To_Target) {
        if (const auto point = ConvertLookPos()) {
            // The weight grows along with the turn: 0.25 seconds after the start it is 0.5, and
            // from 0.5 seconds on it stays at 1.
            rotateTimeCount = base::Clamp(rotateTimeCount + engine::Time::Delta(), 0, RampTime);
            UpdateRotate(*point, rotateTimeCount / RampTime);
            return;
        }
        ChangeToRecovery();
    }
    if (currentState == Focus_State::Turn_To_Forward) {
        TurnForward();
        CheckTurnLook();
    }
}

void AvatarLookTarget::TurnForward() {
    const Vec3 front = GetForwardPos();
    if (!startRecoveryFade) {
        // The way back has two parts. The look first swings to the front at full weight, and only
        // when it has arrived does the weight fade out over Turn_Time; fading at once would mix
        // both movements.
        if (UpdateRotate(front, 1)) return;
        startRecoveryFade = true;
        rotateTimeCount = 0;
        currentLookPos = front;
    }
    rotateTimeCount += engine::Time::Delta();
    const float weight = base::Clamp01(1 - rotateTimeCount / Turn_Time);
    if (weight == 0) {
        currentState = Focus_State::No_Target;
        currentLookPos = front;
    }
    UpdateRotate(front, weight);
}

void AvatarLookTarget::CheckTurnLook() {
    if (ConvertLookPos()) ChangeToTurn();
}

std::optional<Vec3> AvatarLookTarget::ConvertLookPos() {
    if (!enableLook) return std::nullopt;
    if (currentFocusMod == Focus_Mod::Target_Pos) return targetPos;
    if (currentFocusMod != Focus_Mod::Target || targetID == Nobody) return std::nullopt;

    const auto* object = AvatarScene().FindSceneObj(targetID);
    // A target that has left the scene is forgotten for good. One that is merely hidden, without a
    // model or too far to the side keeps its id, and the look resumes when it qualifies again.
    if (!object) targetID = Nobody;
    const auto* other = dynamic_cast<const CsAvatar*>(object);
    if (!other || other->GetModelID() == 0 || !other->IsRenderEnable()) return std::nullopt;
    const Vec3 head = other->HeadPosition();
    const float angle =
        base::Angle(head - headTrans->GetTrans()->Position(), base::Deref(Avatar().GetTrans()).Forward());
    // A target at 119 degrees from the body's front is followed, one at 120 is not. A fixed
    // position has returned above and has no such limit.
    return angle < WidestAngle ? std::optional(head) : std::nullopt;
}

bool AvatarLookTarget::UpdateRotate(Vec3 target, float weight) {
    const Vec3 head = headTrans->GetTrans()->Position();
    const Vec3 wanted = target - head, present = currentLookPos - head;
    const float angle = base::Angle(wanted, present), step = engine::Time::Delta() * DegreesPerSecond;
    // A point that lies straight behind has no shorter way round.
    const Vec3 axis = base::Cross(present, wanted) == Vec3::Zero ? Vec3::Up : base::Cross(present, wanted);
    // The point circles the head by at most one step and never past the goal. With updates of 0.02
    // seconds a step is 6 degrees, so a turn of 90 takes 15 updates, and the last one returns
    // false.
    currentLookPos = Utility::VectorTools::RotateRound(currentLookPos, head, axis, std::min(angle, step));
    _animator->lookAt = {currentLookPos, weight, bodyWeight * weight, headWeight * weight};
    return angle > step;
}

Vec3 AvatarLookTarget::GetForwardPos() const {
    const engine::Node* body = Avatar().GetTrans();
    // A point straight ahead at the height of the head, so that looking at it means a level gaze.
    return body ? headTrans->GetTrans()->Position() + body->Forward() : Vec3();
}

void AvatarLookTarget::Spwan() {
    AvatarLogicComponent::Spwan();
    // Also sets the target to Nobody, so the default mode Target finds nothing to look at until
    // StartLookAt names someone.
    SetLookPosition({});
    SetWeightToDefault();
    enableLook = startRecoveryFade = false;
    currentFocusMod = Focus_Mod::Target;
}

void AvatarLookTarget::Clear() {
    currentState = Focus_State::No_Target;
    // Resets lookAt while the animator is still known, so the body does not keep the last gaze.
    Unhook();
    headTrans = nullptr;
}

} // namespace Engine
