#pragma once

#include "world/behaviour/RoleBevSate.h"
#include "world/input/JoystickInput.h"
#include "world/roles/RoleEvents.h"

#include <memory>

class ITargetable;
class RoleSkill;
class Touch4Direction;

/// Turns the joystick and the buttons into runs, attacks, combos and skills of the player's role, offers the swipe for
/// a finisher, and keeps the skill bar up to date. On maps of the server it only passes the direction on.
class PlayerFightInput final : public JoystickInput {
public:
    static constexpr int SKILL_AMOUNT = 6;
    // Each button is the normal skill of its slot; these two have a second meaning.
    static constexpr int RuneButton = 4, TempButton = 5;

    void StartAttack() { currentInpuValue.attack = true; }
    void EndAttack() { currentInpuValue.attack = false; }
    void StartSkill(int index) { currentInpuValue.StartPress(index); }
    void EndSkill(int index) { currentInpuValue.EndPress(index); }
    void SwitchWeapon(int weapon);
    void OnClickSelectFuWen(int id);
    void ResetRoleSkill() { ResetetCurrentSkillUI(); }
    void StartRoll();

    void OnSceneEnter(const MapInfo& info) override;
    void OnSceneExit(const MapInfo& info) override;

private:
    void OnInit() override;
    void OnUpdate() override;
    void OnEnable(bool on) override;
    void OnRelease() override;
    void OnLoadRole(Role& role) override;
    void OnUnloadRole(Role& role) override;
    void OnRoleEvent(EventNotify type, Role& role, const RoleEventParam* param);
    void OnStateChange(StateKind before, StateKind next);

    /// Tells the skill bar whether skills are forbidden.
    void TellOfSilence(bool isSilenced);
    void ResetInputValue();
    void ResetetCurrentSkillUI();
    void ReadKeys();
    /// Null without a role, which any command may release.
    RoleSkill* Skills() const;
    bool Is(RoleStateValue value) const;

    void RoleControl();
    void IdleInput();
    void AttackInput();
    bool TryAttack();
    void StartChain();
    bool TrySkill();
    bool TryMove();

    void UpdateChuJue();
    void OfferChuJue();
    void WithdrawChuJue(float time);
    void EndOffer() {
        if (lastChuJueAvailable) WithdrawChuJue(0);
    }
    void TouchSuccess();

    std::shared_ptr<Touch4Direction> chuJueTouch;
    bool lastChuJueAvailable = false;
    /// The last blow of the chain, which ends with the cast. The comboCount of RoleSkill, for blows that scripts ask
    /// for, goes on for a while.
    int comboCount = 0;
    InputValue currentInpuValue;
    bool inDirectionKey = false;
    bool isSilenced_ = false; // as the skill bar knows it
};
