#pragma once

#include "common/objects/CallBack.h"
#include "logic/config/ConfigFwd.h"
#include "resources/bundles/Requests.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RoleFootstep.h"

class EffectPlayRole;
class ShakePlay;
class SoundPlay;
class TimeLineActionInstance;
namespace Com::Res {
class SingleAssetsLoader;
}
namespace engine {
class Animator;
class AnimatorController;
enum class BodyPart;
} // namespace engine

/// How a state is played. Ids of 0 stand for none; for effect and sound the role's animation set may then name one.
struct AnimationOptions {
    float crossLength = 0; // seconds
    float startNormlizedTime = 0;
    float speed = 1;       // of the animator only: the clock keeps the length of the state
    float motionScale = 1; // of the root motion
    bool reset = true;     // it starts again when it plays already
    int effect = 0, sound = 0, shake = 0, lineAction = 0;
    CallBack OnFinish; // once, at the end of the first round, unless another state is played before
};

/// Plays the states of a role's animator, with the effects, sounds, shakes and steps that go with them. Its own clock
/// tells how far a state is, so that a role without that clip gets on all the same.
class RoleAnimation final : public RoleElement, public Com::Res::IResourceRequestEvent {
    using StateRecord = ClientLogic::Common::ConfigBase::DBCKeyValue;

public:
    /// The length of a state without a record.
    static constexpr float MinAniTime = 2;

    RoleAnimation();
    ~RoleAnimation() override;
    base::Life Life() const override { return Tracked::Life(); }

    ///     animation.PlayAnimation("die", {.crossLength = 0.1f, .effect = 7});
    void PlayAnimation(std::string_view name, const AnimationOptions& options);
    void PlayAnimation(std::string_view name, float crossLength, float speed, bool reset, CallBack OnFinish = {}) {
        PlayAnimation(name,
                      {.crossLength = crossLength, .speed = speed, .reset = reset, .OnFinish = std::move(OnFinish)});
    }
    void PlayAnimationByData(std::string_view name, float crossLength, float speed, bool reset) {
        PlayAnimation(name, crossLength, speed, reset);
    }
    void PlayAnimationEvent(std::string_view name, int lineAction, CallBack OnFinish) {
        PlayAnimationEvent(name, lineAction, 0, 0, std::move(OnFinish));
    }
    void PlayAnimationEvent(std::string_view name, int lineAction, int effect, int sound, CallBack OnFinish) {
        PlayAnimation(name,
                      {.effect = effect, .sound = sound, .lineAction = lineAction, .OnFinish = std::move(OnFinish)});
    }
    /// Ends what goes with the state; the clock runs on.
    void Stop();
    /// Holds animator and clock. Effects, sounds and shakes end for good.
    void Pause();
    void Continue();
    /// For animator and clock, until the next play.
    void SetCurrentSpeed(float speed);
    void CalculateSpeed();
    /// Calls back, when the state has ended and has not done so yet.
    void InvokeAnimation();

    /// Empty after Stop.
    const std::string& CurrentAnimationName() const { return currentAnimationName; }
    void SetCurrentAnimationName(std::string_view name) { currentAnimationName = name; }
    bool IsPlaying(std::string_view name) const { return currentAnimationName == name; }
    bool IsEnding(std::string_view name) const { return IsPlaying(name) && HasEnded(); }
    bool IsVEnding(std::string_view name) const { return !IsPlaying(name) || HasEnded(); }
    /// The first round of the present state is over.
    bool HasEnded() const { return clock.currentNormalizedTime >= 1; }
    /// 1 at the end of the first round, and on from there.
    float GetCurrentAnimationProgress() const { return clock.currentNormalizedTime; }
    // Seconds.
    float GetCurrentAnimationTime() const { return clock.currentTime; }
    float GetCurrentAnimationLength() const { return clock.currentLength; }
    float CurrentLength() const { return clock.currentLength; }
    bool CurrentLoop() const { return clock.currentLoop; }
    /// Null for a clip without a row.
    const base::Shared<AnimationData>& CurrentAnimationData() const { return currentAnimationData; }
    bool HasFootPoint() const { return currentAnimationData && !currentAnimationData->leftFootPoint.empty(); }

    // Any state of the present controller. Its record holds the id of its clip, its milliseconds, and whether it loops.
    const StateRecord* GetAnimatorStateData(std::string_view name) const;
    const StateRecord* GetAnimatorStateData(int hash) const;
    const StateRecord* GetCurrentStateData() const { return GetAnimatorStateData(currentAnimationName); }
    /// 0 without a record.
    float GetAnimationLength(std::string_view name) const;
    float GetAniLength(std::string_view name) const { return GetAnimationLength(name); }
    bool IsLoopState(std::string_view name) const;
    bool HaveAnimation(int hash) const;
    static base::Shared<AnimationData> GetAnimationData(std::string_view name);

    void MatchTargetPos(base::Vec3 targetPos, engine::BodyPart bodyPart, float startTime, float endTime);
    void SetAnimatorFloat(int id, float value);
    float GetAnimatorFloat(int id) const;
    void SetFootTouchHandle(RoleFootstepEffect::Handle handle) { footEffect.OnFootTouchGround = std::move(handle); }

    // Controllers by resource id: the role's own, and one that it borrows for a scene. Each load breaks off the other.
    void SetController(int id);
    void UseTempController(int id, CallBack callBack);
    void RecoverController();
    void ClearController();
    engine::AnimatorController* CurrentController() const { return currentController.Get(); }

    /// For the body, when its model leaves.
    void ForgetBody();

    void OnSpwan() override;
    void OnRelease() override;
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnUpdateBody(const RoleLocalData& localData) override;
    void OnBeforeBodyChange() override;
    void OnBodyChanged() override;

private:
    /// A controller that is loaded for this role, and lent to it.
    struct Loan {
        std::unique_ptr<Com::Res::SingleAssetsLoader> loader;
        int useID = 0;
        base::Ref<engine::AnimatorController> controller;

        void StopLoading();
        /// In place of the one before.
        engine::AnimatorController* Borrow(int resID);
        void GiveBack();
    };

    void LoadController(Loan& loan, int id, int requestType);
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int id, const base::Variant& par) override;
    void ApplyAnimatorController(int id);
    void ApplyTempAnimatorController(int id);
    void ApplyController(engine::AnimatorController* controller);
    void ReloadAnimator();

    void StartEvents(int hash, const AnimationOptions& options);
    void EndEvents();
    void TakeClipData(int animationID, float motionScale);
    void EndTimeLine();

    struct Clock {
        float orignSpeed = 1; // 0 while it is paused
        float currentSpeed = 1, playSpeed = 1;
        float currentLength = 0, currentTime = 0, currentNormalizedTime = 0;
        float nextLoopLength = 1; // the progress at which the next round begins
        bool currentLoop = false;
    } clock;
    base::Ref<engine::Animator> animator;
    std::string currentAnimationName;
    base::Shared<AnimationData> currentAnimationData;
    base::Shared<RoleAnimationContainerItem> animationPlayData;
    CallBack OnAnimationFinish;
    std::string lastAniName; // to go on with once there is a body or a controller for it
    float lastAniProgress = 0;

    std::unique_ptr<SoundPlay> soundEvent;
    std::unique_ptr<EffectPlayRole> effectEvent;
    std::unique_ptr<ShakePlay> shakeEvent;
    std::unique_ptr<TimeLineActionInstance> timeLineAction;
    RoleFootstepEffect footEffect;

    std::optional<int> controllerHash; // of the name of the controller whose records count
    base::Ref<engine::AnimatorController> currentController, lastController, orignController;
    int dueController_ = 0;                                // of its own, which hasn't come yet
    base::Ref<engine::AnimatorController> modelController; // the one that came with the model
    Loan own, temp;
    CallBack onControllLoaded;
};
