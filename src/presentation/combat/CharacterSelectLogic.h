#pragma once

#include "presentation/characters/CharacterObjLogic.h"
#include "script/host/UI_EVENT_TYPE.h"

class TouchAndMouseInput;

namespace Client {

/// What the screens show of a target.
struct TargetSummary {
    std::string name;
    int level = 0;
    std::int64_t hp = 0, maxHP = 0;
    bool isBoss = false;

    /// Empty for none.
    static TargetSummary Of(const Character* character);
    void Raise(Com::Define::UI_EVENT_TYPE event, std::uint32_t id) const;
};

/// Lets the player choose a target by a tap, and shows whichever target the main player has: marks it, and tells the
/// server and the scripts. The target itself belongs to the combat logic.
class CharacterSelectLogic final : public CharacterObjLogic {
public:
    static constexpr std::uint32_t WAIT_TIME = 500;
    // The action stages that mark a target.
    static constexpr int SELECT_ENEMY_ACTION = 1000104, SELECT_FRIEND_ACTION = 1000108, SELECT_NEUTRAL_ACTION = 1000109;
    static constexpr float SELECT_RANGE = 100;

    explicit CharacterSelectLogic(Character& owner);
    ~CharacterSelectLogic() override;
    void CleanUp() override;
    void HeartBeat(std::uint32_t tick) override;

    /// The nearest enemy that isn't the target already.
    void SelectOtherCharacter();
    void SetCurrentSelectCharacter(const Character& character);
    /// Whether the player has chosen somebody since the last call, be it his present target.
    bool TakeChoice() { return std::exchange(hasChosen_, false); }
    void ClearCurrentSelectCharacter();
    /// Leaves the target, and tells the scripts that there is none.
    void PlayerDieCleanSelect();
    /// Marks the target anew: it may have become a friend or an enemy.
    void UpdateMark();

private:
    void OnTouchStart(base::Vec2 point) { m_StartTouchPos = point; }
    void OnTouchEnd(base::Vec2 point);
    void HandleTargetChange(const Event& event);
    void Focus(Character& target);
    void LoseFocus();

    std::unique_ptr<TouchAndMouseInput> selectTouch;
    ClientLogic::TickTimer m_IntervalTimer;
    base::Vec2 m_StartTouchPos;
    std::uint32_t m_CurrentSelectID = 0xFFFFFFFF;
    // The marked one. Its events outlast its life, so the handler is taken off also when it lies in its pool.
    Character* focus_ = nullptr;
    base::Life focusLife_;
    int m_TargetDieEventID = -1;
    bool hasChosen_ = false;
    int mark_ = 0; // for a friend, an enemy or a neutral one
};

} // namespace Client
