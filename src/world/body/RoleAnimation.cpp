/*
 * Plays a role's animator states and measures their progress with a clock of its own, so that ends
 * and callbacks don't depend on the animator. PlayAnimation looks up the state's record under the
 * present controller, sets the clock and starts what goes with the state. OnUpdate moves the clock
 * on, hands the progress to footsteps, timeline, effects, sounds and shakes, and calls back at the
 * end. Controllers arrive through a loader, which answers in OnResourcePrepare, and
 * ApplyController makes their records count. The name in lastAniName bridges the times without a
 * body or a fitting controller.
 */
#include "world/body/RoleAnimation.h"

#include "base/Text.h"
#include "logic/config/ConfigTable.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "media/sound/SoundPlay.h"
#include "render/camera/ShakePlay.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/EngineObjectManager.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/motion/EffectPlayRole.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"
#include "world/timelines/TimeLineActionInstance.h"

using base::StringHash;
using ClientLogic::DBCKeyValue;
using ClientLogic::Debug;
using Com::Res::AssetsLoadManager;
using Com::Res::EngineObjectManager;
using engine::AnimatorController;

namespace {

enum RequestType { TempController = 1, OwnController = 2 };

// The values of a state's record.
enum Column : std::size_t { ClipID, Milliseconds, Loops };
bool Has(const DBCKeyValue* record, Column column) { return record && column < record->IntArray.size(); }
int Read(const DBCKeyValue* record, Column column) { return Has(record, column) ? record->IntArray[column] : 0; }
float LengthOf(const DBCKeyValue* record) { return static_cast<float>(Read(record, Milliseconds)) * 0.001f; }

/// As a share of the state; a long one would hide most of it.
float BlendOf(float crossLength, float length) {
    // 0.15 s into a state of 1.5 s gives 0.1; 0.3 s into one of 0.5 s would be 0.6 and becomes
    // 0.2. Without a positive length the seconds are taken as they are.
    const float share = length > 0 ? crossLength / length : crossLength;
    return share >= 0.5f ? 0.2f : share;
}

} // namespace

RoleAnimation::RoleAnimation()
    : soundEvent(std::make_unique<SoundPlay>()), effectEvent(std::make_unique<EffectPlayRole>()),
      shakeEvent(std::make_unique<ShakePlay>()) {}
// Defined here, where the types behind the unique pointers are complete; the header only declares
// them.
RoleAnimation::~RoleAnimation() = default;

void RoleAnimation::OnSpwan() {
    clock = {};
    currentAnimationData = nullptr;
    animationPlayData = nullptr;
    lastAniName.clear();
    controllerHash.reset();
    footEffect.SetFootPoint({}, {});
}

void RoleAnimation::OnRelease() {
    ClearController();
    SetFootTouchHandle({});
    // Dropped last, since the timeline that ClearController ends may still have played a state
    // with a callback.
    OnAnimationFinish = onControllLoaded = nullptr;
}

void RoleAnimation::OnRender(bool bIsRender) {
    if (!bIsRender) return;
    SetUpdate(true);
    ReloadAnimator();
    OnUpdateBody(*_Role->Data().LocalDatas());
}

void RoleAnimation::OnUpdateBody(const RoleLocalData& localData) {
    animationPlayData = RoleAnimationConfig::Instance().Item(localData.AnimatorRule);
}

void RoleAnimation::OnBeforeBodyChange() {
    SetUpdate(false);
    // The clock isn't reset, so the state goes on in the new body at the progress where it left
    // the old one.
    lastAniName = currentAnimationName;
    lastAniProgress = clock.currentNormalizedTime;
}

void RoleAnimation::OnBodyChanged() {
    SetUpdate(true);
    ReloadAnimator();
    if (animator && !lastAniName.empty()) animator->Play(lastAniName, 0, lastAniProgress);
}

void RoleAnimation::ReloadAnimator() {
    const RoleBody& body = _Role->Body();
    engine::Animator* found = body.Animation();
    // Read only from an animator that is new here. Later it carries a controller of the role,
    // which ForgetBody must not leave on the model.
    if (found && animator != found) modelController = found->Controller();
    animator = found;
    if (!animator) return;
    animator->SetEnabled(true);
    CalculateSpeed();
    effectEvent->SetParent(_Role);
    shakeEvent->shakeSource = body.RoleTrans();
    // The first one present wins: what the animator carries, then the role's own, then the one
    // applied last.
    for (AnimatorController* candidate : {animator->Controller(), orignController.Get(), currentController.Get()}) {
        if (!candidate) continue;
        ApplyController(candidate);
        break;
    }
    footEffect.SetFootTrans(body.BodyInfo()->rightFootTrans, body.BodyInfo()->leftFootTrans);
}

// Playing.

void RoleAnimation::PlayAnimation(std::string_view name, const AnimationOptions& options) {
    if (name.empty()) return Debug::LogWarning("动画名无效无法播放动画", _Role->NickName(), name);
    // A birth begins with the first body, a moment before the rendering does.
    if (!animator && _Role->Body().BodyInfo()) OnRender(true);
    // Only the name is kept until there is an animator; the options are dropped, OnFinish with
    // them.
    if (!animator) {
        lastAniName = name;
        return Debug::LogWarning("animatoe为空，无法播放动画", _Role->NickName(), name);
    }
    if (!options.reset && IsPlaying(name)) return;

    const int hash = StringHash(name);
    const DBCKeyValue* record = GetAnimatorStateData(hash);
    if (record && currentController) {
        // A record without the column leaves the value of the state before.
        if (Has(record, Milliseconds)) clock.currentLength = LengthOf(record);
        if (Has(record, Loops)) clock.currentLoop = Read(record, Loops) != 0;
        animator->CrossFade(hash, BlendOf(options.crossLength, clock.currentLength), 0, options.startNormlizedTime);
    } else {
        // Without a record the clock still runs for MinAniTime, so OnFinish comes after 2 s, and
        // the name waits for a controller that knows it.
        lastAniName = name;
        clock.currentLength = MinAniTime;
        clock.currentLoop = false;
    }
    clock.currentLength = std::abs(clock.currentLength);
    clock.currentNormalizedTime = options.startNormlizedTime;
    clock.currentTime = clock.currentLength * options.startNormlizedTime;
    clock.nextLoopLength = 1;
    clock.playSpeed = options.speed;
    // Also hands playSpeed to the animator, so it has to follow that line. A pause stays in force,
    // as orignSpeed isn't touched.
    SetCurrentSpeed(1);
    currentAnimationName = name;
    OnAnimationFinish = options.OnFinish;

    EndEvents();
    StartEvents(hash, options);
    TakeClipData(Read(record, ClipID), options.motionScale);
    EndTimeLine();
    if (options.lineAction > 0) timeLineAction = TimeLineActionInstance::CreatInstance(options.lineAction);
    if (timeLineAction) timeLineAction->SetRole(_Role);
}

void RoleAnimation::StartEvents(int hash, const AnimationOptions& options) {
    // 0 asks for the entry of the role's set, while a negative id plays nothing at all: -1 isn't
    // replaced and fails the test above 0.
    const RoleAnimationItem* usual = animationPlayData ? animationPlayData->GetData(hash) : nullptr;
    const int effect = options.effect == 0 && usual ? usual->Effect : options.effect;
    const int sound = options.sound == 0 && usual ? usual->Sound : options.sound;
    // Their length is 1, as they go by the progress.
    if (effect > 0) effectEvent->Init(effect, 1, clock.currentLoop);
    if (sound > 0) soundEvent->Init(sound, 1, clock.currentLoop, _Role->GetFeetTrans());
    if (options.shake > 0) shakeEvent->Init(options.shake, 1, clock.currentLoop);
}

void RoleAnimation::EndEvents() {
    soundEvent->End();
    effectEvent->End();
    shakeEvent->End();
}

void RoleAnimation::TakeClipData(int animationID, float motionScale) {
    currentAnimationData = animationID != 0 ? AnimationConfig::Instance().GetData(animationID) : nullptr;
    const AnimationData* clip = currentAnimationData.get();
    HasFootPoint() ? footEffect.SetFootPoint(clip->rightFootPoint, clip->leftFootPoint)
                   : footEffect.SetFootPoint({}, {});
    footEffect.Reset();
    // A state without a clip id leaves the role's motion as it was. A clip id without a row counts
    // as moving, but without useUp.
    if (animationID != 0)
        _Role->Motion().EnableAnimationMotion(!clip || clip->hasMove, clip && clip->hasMove && clip->useUp,
                                              motionScale);
}

void RoleAnimation::EndTimeLine() {
    // Its last actions may play the next state.
    std::unique_ptr<TimeLineActionInstance> ended = std::move(timeLineAction);
    // The member is empty by now, so a state played from End finds no timeline to end, and the one
    // it starts survives.
    if (!ended) return;
    ended->End();
    TimeLineActionInstance::Release(ended);
}

// OnAnimationFinish stays, so it can still be called when the clock reaches the end.
void RoleAnimation::Stop() {
    currentAnimationName.clear();
    EndEvents();
    EndTimeLine();
}

void RoleAnimation::Pause() {
    EndEvents();
    clock.orignSpeed = 0;
    CalculateSpeed();
}

void RoleAnimation::Continue() {
    clock.orignSpeed = 1;
    CalculateSpeed();
}

void RoleAnimation::SetCurrentSpeed(float speed) {
    clock.currentSpeed = speed;
    CalculateSpeed();
}

void RoleAnimation::CalculateSpeed() {
    // With a playSpeed of 2 and a currentSpeed of 0.5 the animator runs at 1, while the clock,
    // which leaves playSpeed out, runs at 0.5.
    if (animator) animator->speed = clock.currentSpeed * clock.playSpeed * clock.orignSpeed;
}

void RoleAnimation::InvokeAnimation() {
    // Emptied before the call, so that a callback that plays the next state doesn't wipe out the
    // one it sets.
    if (OnAnimationFinish && HasEnded()) std::exchange(OnAnimationFinish, nullptr)();
}

bool RoleAnimation::OnUpdate() {
    if (clock.orignSpeed == 0) return true;
    if (clock.currentLength <= 0) {
        clock.currentNormalizedTime = 1;
        InvokeAnimation();
        return true;
    }
    clock.currentTime += engine::Time::Delta() * clock.currentSpeed;
    clock.currentNormalizedTime = clock.currentTime / clock.currentLength;
    // Progress isn't wrapped: at 2.01 nextLoopLength goes from 2 to 3, and the footsteps get 2.01
    // - 3 + 1 = 0.01, the part of the present round.
    if (clock.currentNormalizedTime >= clock.nextLoopLength) {
        ++clock.nextLoopLength;
        footEffect.Reset();
    }
    footEffect.Trick(clock.currentNormalizedTime - clock.nextLoopLength + 1);
    if (timeLineAction) timeLineAction->Trick(clock.currentNormalizedTime);

    const auto step = [this](auto& events) {
        if (!events.IsEffective()) return;
        events.SetTime(clock.currentNormalizedTime);
        events.Update();
    };
    step(*effectEvent);
    step(*soundEvent);
    if (!Battle::IsPVPBattle() || _Role->IsMainPlayer()) step(*shakeEvent);
    // Last, as the callback may play another state; the steps above still belong to the one that
    // ended.
    InvokeAnimation();
    return true;
}

// What is known of states.

const DBCKeyValue* RoleAnimation::GetAnimatorStateData(int hash) const {
    // Records are found by the hash of the controller's name, then by that of the state's.
    const auto* states = controllerHash ? ClientLogic::Config().GetAnimatorStateInfo(*controllerHash) : nullptr;
    const ClientLogic::DBCPtr* record = states ? states->Find(hash) : nullptr;
    return record ? record->get() : nullptr;
}

const DBCKeyValue* RoleAnimation::GetAnimatorStateData(std::string_view name) const {
    return GetAnimatorStateData(StringHash(name));
}
float RoleAnimation::GetAnimationLength(std::string_view name) const { return LengthOf(GetAnimatorStateData(name)); }
bool RoleAnimation::IsLoopState(std::string_view name) const { return Read(GetAnimatorStateData(name), Loops) != 0; }
bool RoleAnimation::HaveAnimation(int hash) const { return animator && animator->HasState(0, hash); }
base::Shared<AnimationData> RoleAnimation::GetAnimationData(std::string_view name) {
    return AnimationConfig::Instance().GetData(StringHash(name));
}

void RoleAnimation::MatchTargetPos(base::Vec3 targetPos, engine::BodyPart bodyPart, float startTime, float endTime) {
    if (animator) animator->MatchTarget(targetPos, bodyPart, base::Vec3::One, startTime, endTime);
}

void RoleAnimation::SetAnimatorFloat(int id, float value) {
    if (animator) animator->SetFloat(id, value);
}

float RoleAnimation::GetAnimatorFloat(int id) const { return animator ? animator->GetFloat(id) : 0; }

// Controllers.

void RoleAnimation::Loan::StopLoading() { AssetsLoadManager::Instance().Recycle(loader); }

AnimatorController* RoleAnimation::Loan::Borrow(int resID) {
    GiveBack();
    AnimatorController* lent = nullptr;
    useID = EngineObjectManager::Instance().GetEngineObject(resID, lent);
    controller = lent;
    return lent;
}

void RoleAnimation::Loan::GiveBack() {
    controller = nullptr;
    if (useID != 0) EngineObjectManager::Instance().ReturnEngineObject(useID);
}

void RoleAnimation::LoadController(Loan& loan, int id, int requestType) {
    // One load at a time, whichever loan it is for. An own controller cut off here stays noted in
    // dueController_.
    own.StopLoading();
    temp.StopLoading();
    loan.loader = AssetsLoadManager::Instance().CreatSingleLoader();
    loan.loader->SetPriority(Com::Res::RESOURCE_LOAD_PROORITY::ANIMATION);
    loan.loader->Load(id, requestType, {}, this);
}

void RoleAnimation::SetController(int id) {
    dueController_ = id;
    LoadController(own, id, OwnController);
}

void RoleAnimation::UseTempController(int id, CallBack callBack) {
    onControllLoaded = std::move(callBack);
    LoadController(temp, id, TempController);
}

void RoleAnimation::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int type, int id, const base::Variant&) {
    type == OwnController ? ApplyAnimatorController(id) : ApplyTempAnimatorController(id);
}

void RoleAnimation::ApplyAnimatorController(int id) {
    dueController_ = 0;
    AnimatorController* controller = own.Borrow(id);
    if (!controller) return;
    orignController = controller;
    lastController = temp.controller ? controller : nullptr; // for when the borrowed one goes back
    // While the borrowed controller is in use, the own one is only noted; RecoverController puts
    // it on.
    if (temp.controller && temp.controller == currentController) return;
    // Stop clears the name, hence the copy. lastAniName keeps an earlier wish if nothing was
    // playing.
    const std::string played = currentAnimationName;
    if (!played.empty()) lastAniName = played;
    Stop();
    ApplyController(controller);
    if (!animator || !GetAnimatorStateData(lastAniName)) return;
    animator->Play(lastAniName);
    currentAnimationName = played; // it goes on, for whoever waits for its end
}

void RoleAnimation::ApplyTempAnimatorController(int id) {
    // Asked before Borrow overwrites useID. Own A, borrowed B, then borrowed C: lastController
    // stays A.
    const bool wasBorrowing = temp.useID != 0;
    AnimatorController* controller = temp.Borrow(id);
    if (!controller) return;
    // The way back leads to the controller before the first borrowed one.
    if (!wasBorrowing) lastController = currentController;
    Stop();
    ApplyController(controller);
    if (!onControllLoaded) return;
    if (animator) Debug::LogFormat("ApplyTempAnimatorController{0}", controller->Name());
    // Emptied first, so the callback may ask for another controller with a callback of its own.
    std::exchange(onControllLoaded, nullptr)();
}

void RoleAnimation::ApplyController(AnimatorController* controller) {
    // Without an animator nothing changes, not even the hash that chooses the records.
    if (!animator) return;
    animator->SetController(controller);
    currentController = controller;
    controllerHash = StringHash(controller->Name());
}

void RoleAnimation::RecoverController() {
    temp.StopLoading();
    // temp.controller is null until the next loan, so an own controller that arrives meanwhile is
    // put on at once.
    temp.GiveBack();
    if (lastController) {
        Stop();
        ApplyController(lastController.Get());
    }
    if (dueController_ != 0) SetController(dueController_); // the borrowed one has cut it off
}

void RoleAnimation::ClearController() {
    Stop();
    for (Loan* loan : {&own, &temp}) {
        loan->StopLoading();
        loan->GiveBack();
    }
    currentController = lastController = orignController = nullptr;
    // Otherwise a later RecoverController would load it again.
    dueController_ = 0;
}

void RoleAnimation::ForgetBody() {
    // The next role to wear the model finds it as it was made.
    if (animator) {
        animator->SetController(modelController.Get());
        // A pause may have left it at 0.
        animator->speed = 1;
    }
    // So ReloadAnimator takes the next animator for a new one, even if it is the same, and notes
    // its controller again.
    animator = nullptr;
}
