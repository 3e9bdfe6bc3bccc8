/*
 * Plays states on the animator of the avatar's present body and follows each play with its own
 * clock. A controller comes with the body or through StartLoadController and OnResourcePrepare;
 * whichever arrives last, body or loaded controller, joins the two. PlayAnimation starts the fade
 * and sets the clock, Tick moves it on and feeds the foot check, and a foot that comes down
 * becomes an avatar event. What belongs to one use of the avatar sits in life_, which Clear resets
 * as a whole.
 */
#include "presentation/avatar/AvatarAnimation.h"

#include "engine/playback/Animator.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "presentation/avatar/CheckFoot.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/PrefabInstance.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/EngineObjectManager.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RoleModelInfo.h"

using ClientLogic::Config;
using Com::Res::AssetsLoadManager;
using Com::Res::EngineObjectManager;

namespace Engine {

AvatarAnimation::AvatarAnimation() = default;
AvatarAnimation::~AvatarAnimation() = default;

void AvatarAnimation::StartLoadController(int controllerID) {
    if (!m_Loader) {
        m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
        m_Loader->SetPriority(Com::Res::RESOURCE_LOAD_PROORITY::ANIMATION);
    }
    m_Loader->Load(controllerID, 0, {}, this);
}

void AvatarAnimation::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int, int id, const base::Variant&) {
    // The earlier controller goes back before m_UseAssetsID is overwritten, as that id is what
    // returns it.
    EngineObjectManager::Instance().ReturnEngineObject(m_UseAssetsID, Avatar().ResKeepTime());
    engine::AnimatorController* controller = nullptr;
    m_UseAssetsID = EngineObjectManager::Instance().GetEngineObject(id, controller);
    if (!controller) return;
    m_LoadedAnimatorController = controller;
    // A body with its own controller keeps it. The loaded one is then only remembered, for a later
    // body without one, and no event is sent.
    if (!life_.m_ModelHaveAnimator && SetAnimatorController(controller))
        Avatar().EventCenter().SendEvent(base::ObjectRef(this), AVATAR_EVENT_TYPE::UPDATE_ANIMATOR);
}

bool AvatarAnimation::SetAnimatorController(engine::AnimatorController* animatorController) {
    if (!animatorController) return false;
    m_CurrentAnimatorController = animatorController;
    if (m_Animator) m_Animator->SetController(animatorController);
    const int hash = base::StringHash(animatorController->Name());
    // Empty when the table doesn't know the controller's name. FindState then finds nothing, and
    // PlayAnimation refuses to play.
    life_.m_ControllerHash = Config().GetAnimatorStateInfo(hash) ? hash : std::optional<int>();
    return true;
}

void AvatarAnimation::OnCatachBody(PrefabInstance& body) {
    m_Animator = body.AnimatorCom();
    if (!m_Animator) return;
    m_Animator->applyRootMotion = false;
    m_ModelInfo = body.OldModelInfo();
    life_.m_ModelHaveAnimator = m_Animator->Controller() != nullptr;
    if (life_.m_ModelHaveAnimator && m_Loader) m_Loader->Stop();
    // The loaded controller may still be null here. Nothing is set in that case, and
    // OnResourcePrepare does it on arrival.
    SetAnimatorController(life_.m_ModelHaveAnimator ? m_Animator->Controller() : m_LoadedAnimatorController.Get());
    if (life_.m_FootTemplate > 0) GiveFeet();
}

/// The body goes on to serve others, at its own speed and without our controller.
void AvatarAnimation::LeaveAnimator() {
    if (m_Animator) {
        m_Animator->speed = 1;
        if (!life_.m_ModelHaveAnimator) m_Animator->SetController(nullptr);
    }
    m_Animator = nullptr;
    m_ModelInfo = nullptr;
    if (m_FootCheck) m_FootCheck->Release();
}

void AvatarAnimation::OnSetLoacalRow(const ClientLogic::RowPtr& row) {
    life_.m_AniSound = row->GetInt("AniSound", -1);
    life_.m_FootTemplate = row->GetInt("FootStep", -1);
}

void AvatarAnimation::Clear() {
    // Has to come first: it reads m_ModelHaveAnimator, which the reset of life_ wipes, and it
    // takes our controller off the animator before the controller is returned.
    LeaveAnimator();
    AssetsLoadManager::Instance().Recycle(m_Loader);
    EngineObjectManager::Instance().ReturnEngineObject(m_UseAssetsID, Avatar().ResKeepTime());
    m_CurrentAnimatorController = m_LoadedAnimatorController = nullptr;
    life_ = {};
}

std::optional<AvatarAnimation::State> AvatarAnimation::FindState(int id) const {
    const auto* states = life_.m_ControllerHash ? Config().GetAnimatorStateInfo(*life_.m_ControllerHash) : nullptr;
    const ClientLogic::DBCPtr* entry = states ? states->Find(id) : nullptr;
    // An entry needs three values: animation, length in thousandths and loop flag. So 12, 1500, 1
    // reads as animation 12, length 1.5, looping; a shorter entry counts as not found.
    if (!entry || (*entry)->IntArray.size() < 3) return std::nullopt;
    const auto& values = (*entry)->IntArray;
    return State{values[0], static_cast<float>(values[1]) * 0.001f, values[2] == 1};
}

void AvatarAnimation::PlayAnimation(const std::string& name, float startTime, float crossTime) {
    // Kept even if the play is then refused. A play by id leaves the name as it was.
    life_.m_CurrentPlayName = name;
    PlayAnimation(base::StringHash(name), startTime, crossTime);
}

void AvatarAnimation::PlayAnimation(int id, float startTime, float crossTime) {
    constexpr float UnknownLength = 2;
    const auto state = FindState(id);
    // A state without an entry gets a play time of 2. The last overload then sees length 0 and
    // leaves the play speed at 1.
    PlayAnimation(id, state ? state->length : UnknownLength, startTime, crossTime);
}

void AvatarAnimation::PlayAnimation(const std::string& name, float costTime, float startTime, float crossTime) {
    life_.m_CurrentPlayName = name;
    PlayAnimation(base::StringHash(name), costTime, startTime, crossTime);
}

void AvatarAnimation::PlayAnimation(int id, float costTime, float startTime, float crossTime) {
    // Written this way round so that NaN is refused as well as zero and negative times; costTime
    // is a divisor below. A refused play leaves the clock and speed of the current one alone.
    if (!(costTime > 0) || !m_Animator) return;
    if (!life_.m_ControllerHash) {
        // A body that still waits for its controller plays when that arrives.
        if (m_Animator->Controller())
            ClientLogic::Debug::LogWarningFormat("没有动画数据，无法播放，动画状态id：{0}", id);
        return;
    }
    if (!m_Animator->HasState(0, id)) return;

    const State state = FindState(id).value_or(State{0, 0, false});
    // CrossFade is given fractions of the play, not times: with costTime 2, a startTime of 0.5
    // becomes 0.25 and a crossTime of 0.2 becomes 0.1.
    const float progress = startTime / costTime;
    m_Animator->CrossFade(id, life_.m_UseFade ? crossTime / costTime : 0, 0, progress);
    if (life_.m_FootTemplate > 0) {
        // Creates m_FootCheck if there is none yet, so it must run before the pointer is used
        // below.
        GiveFeet();
        const auto data = AnimationConfig::Instance().GetData(state.animationID);
        m_FootCheck->SetFootPoint(data ? data->rightFootPoint : CheckFoot::Times(),
                                  data ? data->leftFootPoint : CheckFoot::Times());
    }
    // Stretches the state to fill costTime: length 3 in 1.5 plays at speed 2.
    life_.m_PlaySpeed = state.length == 0 ? 1 : state.length / costTime;
    life_.m_CurrentPlayProgress = progress;
    life_.m_CurrentPlayHash = id;
    life_.m_PlayTime = costTime;
    life_.m_PlayLoop = state.loop;
    life_.m_TimeCount = startTime;
    UpdatePlaySpeed();
}

void AvatarAnimation::SetProgress(float progress, float crossTime) {
    // Before the first play m_PlayTime is 0, and the fade is 0 instead of a division by zero.
    if (m_Animator)
        m_Animator->CrossFade(life_.m_CurrentPlayHash, life_.m_PlayTime == 0 ? 0 : crossTime / life_.m_PlayTime, 0,
                              progress);
}

void AvatarAnimation::StopAnimation() {
    if (m_Animator) m_Animator->Stop();
}

void AvatarAnimation::PauseAnimation(bool pause) {
    life_.m_Pause.isOn = pause;
    UpdatePlaySpeed();
}

void AvatarAnimation::HoldPause(bool hold) {
    life_.m_Pause.Hold(hold);
    UpdatePlaySpeed();
}

void AvatarAnimation::SetAnimationSpeed(float speed) {
    life_.m_CurrentSpeed = speed;
    UpdatePlaySpeed();
}

void AvatarAnimation::UpdatePlaySpeed() {
    // The pause overrides the product without changing its factors, so the speed comes back when
    // it ends: a play speed of 2 at a current speed of 0.5 gives 1.
    if (m_Animator) m_Animator->speed = life_.m_Pause.isOn ? 0 : life_.m_PlaySpeed * life_.m_CurrentSpeed;
}

void AvatarAnimation::Tick(float delta) {
    if (!m_Animator || life_.m_PlayTime == 0) return;
    // m_PlaySpeed is left out because m_PlayTime is already the stretched time.
    life_.m_TimeCount += life_.m_CurrentSpeed * delta;
    life_.m_CurrentPlayProgress = std::min(life_.m_TimeCount / life_.m_PlayTime, 1.0f);
    if (m_FootCheck) m_FootCheck->UpdateProgress(life_.m_CurrentPlayProgress);
    if (life_.m_TimeCount <= life_.m_PlayTime) return;
    // With a play time of 2, a clock at 2.05 goes back to 0 for a loop, dropping the 0.05.
    // Otherwise it is held at 2, so the progress stays 1 and IsPlaying turns false.
    life_.m_TimeCount = life_.m_PlayLoop ? 0 : life_.m_PlayTime;
    if (life_.m_PlayLoop && m_FootCheck) m_FootCheck->Reset();
}

void AvatarAnimation::GiveFeet() {
    if (!m_FootCheck) {
        m_FootCheck = std::make_unique<CheckFoot>();
        m_FootCheck->OnHitGround = {this, &AvatarAnimation::OnTouchGround};
    }
    // The foot nodes belong to the body, so they are given anew each time. A body without model
    // info gets empty ones, which replace those of the body before.
    if (m_ModelInfo)
        m_FootCheck->SetFootTrans(m_ModelInfo->rightFootTrans, m_ModelInfo->leftFootTrans);
    else
        m_FootCheck->SetFootTrans({}, {});
}

void AvatarAnimation::OnTouchGround(base::Vec3 pos, engine::Node& ground) {
    auto param = Avatar().EventCenter().CreatParam(AVATAR_EVENT_TYPE::ANIMATION_TOUCH_GROUND);
    param->Vector3Param = pos;
    param->ObjectParam = base::ObjectRef(&ground);
    Avatar().EventCenter().SendEvent(base::ObjectRef(this), std::move(param));
}

void AvatarAnimation::OnMove(base::Vec3 delta) {
    auto param = Avatar().EventCenter().CreatParam(AVATAR_EVENT_TYPE::ANIMATOR_MOTION);
    param->Vector3Param = delta;
    Avatar().EventCenter().SendEvent(base::ObjectRef(this), std::move(param));
}

} // namespace Engine
