#pragma once

#include "base/OrderedMap.h"
#include "common/objects/ObjectInterfaces.h"
#include "presentation/avatar/AvatarLogicComponent.h"
#include "resources/bundles/Requests.h"

class RoleModelInfo;
namespace engine {
class Animator;
class AnimatorController;
class Node;
} // namespace engine
namespace Com::Res {
class SingleAssetsLoader;
}

namespace Engine {

class CheckFoot;

/// Drives the body's animator, with the body's own controller or one that is loaded for it. It keeps a clock of its own
/// for each play, by the lengths of the table "AnimatorState", and tells when a foot comes down.
class AvatarAnimation final : public AvatarLogicComponent,
                              public Common::IAnimationObject,
                              public Com::Res::IResourceRequestEvent {
public:
    AvatarAnimation();
    ~AvatarAnimation() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// The controller takes effect on bodies that have none of their own.
    void StartLoadController(int controllerID);
    /// False for null.
    bool SetAnimatorController(engine::AnimatorController* animatorController);
    bool IsLoadedController() const { return m_LoadedAnimatorController && m_CurrentAnimatorController; }

    // A state that the animator doesn't have is ignored.
    void PlayAnimation(const std::string& name) { PlayAnimation(name, 0, DefaultFade); }
    void PlayAnimation(int id) { PlayAnimation(id, 0, DefaultFade); }
    void PlayAnimation(const std::string& name, float startTime, float crossTime) override;
    void PlayAnimation(int id, float startTime, float crossTime) override;
    void PlayAnimation(const std::string& name, float costTime, float startTime, float crossTime) override;
    void PlayAnimation(int id, float costTime, float startTime, float crossTime) override;
    /// Of the animator alone; the clock runs on.
    void SetProgress(float progress, float crossTime);
    void StopAnimation() override;
    // Pause the animator alone. Several may hold it; a set decides whoever does.
    void PauseAnimation(bool pause) override;
    void HoldPause(bool hold);
    void SetAnimationSpeed(float speed) override;
    void SetUseCrossFade(bool fade) { life_.m_UseFade = fade; }

    bool IsPlaying(const std::string& /*name*/) const override { return false; }
    bool IsPlaying() const override { return life_.m_PlayLoop || life_.m_CurrentPlayProgress < 1; }
    bool IsFinishPlay() const { return !IsPlaying(); }
    bool Loop() const { return life_.m_PlayLoop; }
    /// Of the last play by name.
    const std::string& CurrentPlayName() const { return life_.m_CurrentPlayName; }
    int CurrentPlayHash() const { return life_.m_CurrentPlayHash; }
    /// The set of sounds that go with the model's states.
    int AniSound() const { return life_.m_AniSound; }

    /// For a relay of root motion.
    void OnMove(base::Vec3 delta);

    void Tick(float delta) override;
    void OnCatachBody(PrefabInstance& body) override;
    void OnLoseBody(PrefabInstance& /*body*/) override { LeaveAnimator(); }
    void OnSetLoacalRow(const ClientLogic::RowPtr& row) override;
    void Clear() override;

private:
    static constexpr float DefaultFade = 0.2f;

    /// What the table says of a state.
    struct State {
        int animationID;
        float length;
        bool loop;
    };
    std::optional<State> FindState(int id) const;
    void UpdatePlaySpeed();
    void LeaveAnimator();
    void GiveFeet();
    void OnTouchGround(base::Vec3 pos, engine::Node& ground);
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int id, const base::Variant& par) override;

    struct PerLife {
        std::optional<int> m_ControllerHash; // where the table has the controller
        int m_CurrentPlayHash = 0;
        std::string m_CurrentPlayName;
        float m_CurrentSpeed = 1, m_PlaySpeed = 1;
        HeldFlag m_Pause;
        bool m_ModelHaveAnimator = false, m_PlayLoop = false, m_UseFade = true;
        float m_PlayTime = 0, m_TimeCount = 0, m_CurrentPlayProgress = 0;
        int m_FootTemplate = 0, m_AniSound = 0;
    } life_;
    base::Ref<engine::Animator> m_Animator;
    base::Ref<RoleModelInfo> m_ModelInfo;
    base::Ref<engine::AnimatorController> m_CurrentAnimatorController, m_LoadedAnimatorController;
    std::unique_ptr<Com::Res::SingleAssetsLoader> m_Loader;
    int m_UseAssetsID = 0;
    std::unique_ptr<CheckFoot> m_FootCheck;
};

} // namespace Engine
