#pragma once

#include "base/Math.h"
#include "common/objects/Singleton.h"
#include "logic/support/TimeAPI.h"
#include "presentation/characters/CharacterTypes.h"

#include <array>
#include <memory>

namespace Client {

class Character;

/// All that the action states know about one character. The parameters are those of its last ChangeAction.
struct CharacterAction {
    int LastActionType = -1;
    int LastParam0 = -1; // a motion, a skill, a row of "MoveAction"; for a move 1 to face each point
    int LastParam1 = -1; // a target
    float LastParam2 = 0;
    base::Vec3 LastParam3, LastParam4;

    // Moves.
    int RunPathStep = 0; // points that the server knows of already
    bool CheckDistance = false;
    float SqrDistance = 0;
    bool PlayRunAction = true; // false while a motion keeps the body from running

    // An attack that is asked for.
    std::uint32_t TargetObjID = 0xFFFFFFFF;
    base::Vec3 TargetPos;
    std::uint32_t SkillID = 0xFFFFFFFF;

    // Special skills.
    base::Vec3 OriginPos, OriginEulerAngles;
    int SpecialSkillCount = 0;
    ClientLogic::TickTimer ActionTimer;

    // Held by another.
    std::uint32_t ControlObj = 0xFFFFFFFF;
    base::Vec3 TargetDirection; // from that one to this, at the beginning

    void CleanUp() { *this = {}; }
    /// The move ends within that distance of its target; with 0 only on it.
    void InitMoveTo(float distance) {
        RunPathStep = 0;
        CheckDistance = true;
        SqrDistance = distance * distance;
    }
    void InitUseCastSpell(std::uint32_t skill_id, std::uint32_t target_objid, base::Vec3 target_pos) {
        SkillID = skill_id;
        TargetObjID = target_objid;
        TargetPos = target_pos;
    }
};

namespace Action {

/// One thing that characters do. There is one object of each kind for all of them, so it keeps nothing itself.
class ActionBase {
public:
    virtual ~ActionBase() = default;
    virtual ACTION_DEFINE GetActionType() const = 0;
    int GetActionTypeValue() const { return GetActionType(); }

    /// Whether this one gives way to the new one without idling in between.
    virtual bool IgnoreBreakAction(Character& /*cur_char*/, int /*new_action_type*/, int /*old_action_type*/) const {
        return false;
    }
    /// Whether its motion starts anew.
    virtual bool IsResetAction(int /*new_action_type*/, int /*old_action_type*/) const { return true; }
    virtual void BeginAction(Character& cur_char, bool is_reset) const;
    /// In the world the character then idles, unless the break is to be ignored.
    virtual void EndAction(Character& cur_char, bool ign_break_action) const;
    /// In every beat, also after its end.
    virtual void UpdateAction(Character& /*cur_char*/) const {}
};

} // namespace Action

/// The action states, by type.
class CharacterActionManager : public Common::Singleton<CharacterActionManager, base::ResetStage::Presentation> {
public:
    CharacterActionManager();
    /// Takes the place of one of the same type.
    void RegisterAction(std::unique_ptr<Action::ActionBase> action);
    /// Null for a type that has none.
    const Action::ActionBase* GetAction(int action_type) const;

private:
    std::array<std::unique_ptr<Action::ActionBase>, ACTION_DEFINE_NUM> m_ActionList;
};

} // namespace Client
