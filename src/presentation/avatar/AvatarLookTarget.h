#pragma once

#include "common/nodes/TransformObject.h"
#include "presentation/avatar/AvatarLogicComponent.h"

namespace engine {
class Animator;
}
namespace KemoComponents {
class AnimatorIK;
}

namespace Engine {

/// Turns head and shoulders to a point, or to the head of another avatar that is in front. The point that the animator
/// looks at swings around the head; when the look ends it swings back, and then its weight fades.
class AvatarLookTarget final : public AvatarLogicComponent {
    using Vec3 = base::Vec3;

public:
    enum class Focus_State { Focus = 0, Turn_To_Target = 1, Turn_To_Forward = 2, No_Target = 3 };
    enum class Focus_Mod { None = 0, Target_Pos = 1, Target = 2 };
    static constexpr float DEFAULT_BODY_WEIGHT = 0.1f, DEFAULT_HEAD_WEIGHT = 0.8f;

    /// At what was set before.
    void StartLook();
    void StartLookAt(Vec3 pos);
    /// The offset has no effect.
    void StartLookAt(std::uint32_t target, Vec3 offset);
    void StopLook();
    void SetLookPosition(Vec3 pos);
    void SetLootTarget(std::uint32_t target, Vec3 /*offset*/) { targetID = target; }

    void SetWeight(float body, float head);
    void SetWeightToDefault() { SetWeight(DEFAULT_BODY_WEIGHT, DEFAULT_HEAD_WEIGHT); }
    void FrozenBodyWeight() { bodyWeight = 0; }

    void ChangeToTurn();
    void ChangeToRecovery();
    Focus_State State() const { return currentState; }
    bool IsRotating() const { return currentState <= Focus_State::Turn_To_Target; }

    void Spwan() override;
    void OnCatachBody(PrefabInstance& body) override;
    void OnLoseBody(PrefabInstance& /*body*/) override { Unhook(); }
    void Clear() override;

private:
    static constexpr std::uint32_t Nobody = 0xFFFFFFFF;
    static constexpr float Turn_Time = 1;

    void TryAddComponent();
    void Unhook();
    void IKUpdate(int layer);
    void TurnForward();
    void CheckTurnLook();
    /// Nothing while it doesn't want to look, or has nothing to look at.
    std::optional<Vec3> ConvertLookPos();
    /// Whether the point is still on its way.
    bool UpdateRotate(Vec3 target, float weight);
    Vec3 GetForwardPos() const;

    float bodyWeight = 0.2f, headWeight = 0.7f;
    base::Ref<engine::Animator> _animator;
    base::Ref<KemoComponents::AnimatorIK> ikCom;
    base::Ref<Common::ITransformObject> headTrans;
    Vec3 targetPos, currentLookPos;
    std::uint32_t targetID = Nobody;
    float rotateTimeCount = 0;
    bool enableLook = false, startRecoveryFade = false;
    Focus_State currentState = Focus_State::No_Target;
    Focus_Mod currentFocusMod = Focus_Mod::Target;
};

} // namespace Engine
