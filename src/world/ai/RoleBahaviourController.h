#pragma once

#include "base/Math.h"
#include "common/objects/CallBack.h"
#include "common/objects/Switcher.h"
#include "world/roles/RoleElement.h"
#include "world/targeting/ITargetable.h"

#include <memory>
#include <string>
#include <string_view>

class AiStateMachine;
class BaseAI;
class BaseAiState;
class LocalLogicData;
class TargetFinder;

/// The will of a role. It runs the role's AI script, if it has one, and takes the commands of input, skills and level
/// scripts: both come down to a state of its machine. A command replaces whatever runs, and is true when its state was
/// entered.
class RoleBahaviourController : public RoleElement {
public:
    RoleBahaviourController();
    ~RoleBahaviourController() override;

    // The script.
    /// Nothing for 0, for the id that runs, and for one without a script.
    void Play(int aiID);
    void Play(std::unique_ptr<BaseAI> aiScript);
    /// Not started yet. Null when the row names no script that fits.
    std::unique_ptr<BaseAI> CreatAI(int id);
    std::unique_ptr<BaseAI> CreateAI(const std::shared_ptr<LocalLogicData>& data);
    void Stop();
    /// Only notes the id.
    void SetAI(int ai) { currentAIID = ai; }
    /// Every false needs one true.
    void ActiveAI(bool active) { aiSwitcher.Enable(active); }
    BaseAI* CurrentAI() const { return currentAIScript.get(); }
    int CurrentAiID() const { return currentAIID; }
    bool IsPauseAI() const { return !aiSwitcher.IsEnable(); }
    bool IsRunningScript() const { return currentAIScript && enableAiScript; }

    // The machine.
    AiStateMachine& StateMachine();
    BaseAiState* CurrentState();
    /// Adds it when the role's kind lacks it. Null for a name that isn't one of the common ones.
    BaseAiState* GetDefaultState(std::string_view name);
    void StopCurentState();
    void ClearState();
    bool CanTransitionNextState();

    // Commands.
    bool StartIdle();
    bool StartDirectionMove();
    bool StartSpell(int skillID, ITargetable* target, base::Vec3 targetDirection);
    bool StartRoll(ITargetable* target, base::Vec3 targetDirection);
    bool StartRushAttack(int skillID, ITargetable* target);
    bool StartChuJue(Role* targetRole);
    bool MoveToPoint(base::Vec3 pos, CallBack onFinish = {});
    bool MoveToPointAndShowTips(base::Vec3 pos, CallBack onFinish = {}) {
        return MoveToPoint(pos, std::move(onFinish));
    }
    bool MoveToTarget(ITargetable* target, CallBack onFinish = {});
    bool MoveToPointWithoutPath(base::Vec3 pos);
    bool PlayAnimation(std::string name, int eventID, int effect, int sound, bool dontEnd);
    bool RotateToTargetDirection(base::Vec3 direction);
    /// Always false: roles pick nothing up.
    bool StartPick(std::uint32_t /*targetID*/) { return false; }

    // What the role may do.
    bool IsFree() const;
    bool IsSkillAvailable() const;
    bool IsAttackAvailable() const;
    bool IsChuJueAvailable() const;
    bool IsMoveAvailable() const;
    bool IsUseNormalAttack() const;
    bool IsUnderControl() const;
    bool CheckAvailable() const;

    // What the states work with.
    /// Null unless it is available.
    ITargetable* CurrentTarget() const;
    void SetCurrentTarget(ITargetable* target) { currentTarget = target; }
    ::TargetFinder& TargetFinder() const { return *targetFinder; }
    base::Vec3 CurrentSkillDirection() const { return currentSkillDirection; }
    /// Of a walk without a path.
    base::Vec3 CurrentTargetPos() const { return currentTargetPos; }
    int CurrentUseSkill = 0;
    base::Vec3 CurrentFleePos;
    base::Ref<ITargetable> CurrentMoveTarget;

    base::Delegate<void(ITargetable*)> OnEnemyTargetChange;

protected:
    bool OnCreate() override;
    void OnSpwan() override;
    void OnRelease() override;
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnScene(const MapInfo& mapData, int type) override;

private:
    void OnAIActive(bool active);
    void DropScript();
    void StopUnlessBusy();
    void Think(const base::Ref<BaseAI>& script);
    void FreeCheck();
    void TargetCheck();
    bool IsDying() const;

    std::unique_ptr<AiStateMachine> stateMachine;
    std::unique_ptr<::TargetFinder> targetFinder;
    std::unique_ptr<BaseAI> currentAIScript;
    int currentAIID = 0;
    bool enableAiScript = true;
    Common::Switcher aiSwitcher;
    base::Ref<ITargetable> currentTarget, lastTarget;
    base::Vec3 currentSkillDirection, currentTargetPos;
    bool lastControl = false;
};
