#pragma once

#include "base/Enums.h"
#include "base/Math.h"
#include "logic/config/ConfigFwd.h"
#include "logic/records/combat/SkillPos.h"

#include <cstdint>

namespace Client {

#define AUTO_COMBAT_TYPES(X)                                                                                           \
    X(AUTO_COMBAT_INVALID, 0) /* off */                                                                                \
    X(AUTO_COMBAT_QUEST, 1)                                                                                            \
    X(AUTO_COMBAT_LOCAL, 2) /* around the place where it was switched on */                                            \
    X(AUTO_COMBAT_MOVE, 3)                                                                                             \
    X(AUTO_COMBAT_FOLLOW, 4) /* beside a member of the team */                                                         \
    X(AUTO_COMBAT_END, 5)
BASE_PLAIN_ENUM(AUTO_COMBAT_TYPE, int, AUTO_COMBAT_TYPES)

/// What happens to the player that may end the automatic fight.
enum AUTO_COMBAT_ACTION { ACA_LEAVE_SCENE = 0, ACA_NUM = 1 };

/// Through this the joystick, the scripts and stories steer the main player: its character on a server map, its role on
/// a map of the client's own. Each stage begins with nothing set.
class MainPlayerCommand {
public:
    void CleanUp() { *this = {}; }

    /// Where the joystick points, in the world; zero while it doesn't.
    void SetMotionDirection(base::Vec3 direction) { m_MotionDirection = direction; }
    base::Vec3 GetMotionDirection() const { return m_MotionDirection; }
    // The joystick is taken and let go.
    void ControlFadeIn();
    void ControlFadeOut();
    bool IsControlFadeIn() const { return m_ControlFadeIn; }

    // With the invalid target the skill looks for one. With `needRecord` a press during a cast waits for its end.
    bool UseSkill(std::uint32_t skill_id, std::uint32_t target_obj_id, bool needRecord) const;
    bool UseAttack(ClientLogic::SKILL_POS skill_pos, std::uint32_t target_obj_id, bool needRecord) const;
    /// To the next one. On a server map the server decides whether that can be now.
    void ChangeWeapon() const;
    void Ride() const;
    void Dismount() const;

    /// In the world only. Where the area forbids it, everything but switching off is taken for that.
    void SetAutoCombat(AUTO_COMBAT_TYPE type);
    /// Also gives up the route and the present move.
    void StopAutoCombat();
    /// The fight rests until every hold is released, and then goes on. Who changes it meanwhile decides how.
    void HoldAutoCombat();
    void ReleaseAutoCombat();
    /// As the row of an area says, if it does.
    void SetAutoCombatByArea(const ClientLogic::RowPtr& area_data);
    AUTO_COMBAT_TYPE GetAutoCombatType() const { return m_AutoCombatType; }
    bool IsOpenAutoCombat() const { return m_AutoCombatType != AUTO_COMBAT_INVALID; }
    bool IsOpenFollow() const { return m_AutoCombatType == AUTO_COMBAT_FOLLOW; }
    /// What is on, or goes on once every hold is released.
    AUTO_COMBAT_TYPE GetWantedAutoCombat() const { return autoCombatHolds_ > 0 ? heldAutoCombat_ : m_AutoCombatType; }
    /// Whether the action ends the present kind of automatic fight.
    bool CanAutoCombatAction(int action_id) const;
    /// The quest to fight for. One that leaves nothing to kill ends the automatic fight.
    void SetAutoQuest(std::uint16_t quest_id);
    std::uint16_t GetAutoQuest() const { return m_AutoQuestID; }
    /// The place to which the automatic fight returns; zero for none.
    void SetMainPlayerPosition(base::Vec3 pos) { m_MainPlayerPosition = pos; }
    base::Vec3 GetMainPlayerPosition() const { return m_MainPlayerPosition; }

private:
    base::Vec3 m_MotionDirection;
    AUTO_COMBAT_TYPE m_AutoCombatType = AUTO_COMBAT_INVALID;
    AUTO_COMBAT_TYPE heldAutoCombat_ = AUTO_COMBAT_INVALID;
    int autoCombatHolds_ = 0;
    std::uint16_t m_AutoQuestID = 0xFFFF;
    base::Vec3 m_MainPlayerPosition;
    bool m_ControlFadeIn = false;
};

} // namespace Client
