#pragma once

#include "logic/records/combat/SkillPos.h"
#include "logic/records/player/Positions.h"
#include "presentation/characters/CharacterObjLogic.h"

#include <map>
#include <optional>

namespace ClientLogic {
class SkillSlotInfo;
}

namespace Client {

class CharacterMainPlayer;

/// Plays for the player on server maps, five times a second: follows a member of the team, chooses a skill and a
/// target, attacks, and walks back to the anchor of MainPlayerCommand. It also warns of low health.
class CharacterMainPlayerAutoCombatLogic final : public CharacterObjLogic {
    using SKILL_POS = ClientLogic::SKILL_POS;

public:
    explicit CharacterMainPlayerAutoCombatLogic(Character& owner);
    void CleanUp() override;
    void HeartBeat(std::uint32_t tick) override;

    /// The invalid GUID ends the following.
    void Follow(std::uint64_t tar_guid);
    /// The team has changed, or a member has moved.
    void OnTeamUpdate();
    /// Where the member stands after whom the player is led, or was led until here: only a door there may take the
    /// player. It is zero while the member walks, so that no door on the way does. Null when the player isn't led after
    /// anybody.
    std::optional<base::Vec3> GetFollowGoal();

    struct SkillChoice {
        SKILL_POS pos;
        std::uint32_t skill_id;
    };
    /// None while the player lacks even the normal attack.
    std::optional<SkillChoice> GetSkillPos() const;
    // Each null when nobody fits.
    Character* GetCurrentTarget() const;
    Character* GetTargetPlayer(bool is_scan_player) const;
    Character* GetTargetMonster() const;
    /// Uses the skill, or walks up to the target. False when there is nothing to attack.
    bool UseSkillAttackTarget(SKILL_POS skill_pos, std::uint32_t skill_id, Character* target);

private:
    static constexpr float m_MaxCombatBase = 40;

    void WarnOfLowHealth() const;
    /// Alive, and neither in a story nor in a transmission.
    bool IsFree() const;
    void RouteTo(base::Vec3 place) const;

    /// False when it is time to fight.
    bool FollowStep();
    bool CheckFollow() const;
    void Follow_Continue();
    void OnFollowEnd();
    bool ReadMember();
    bool IsMemberFighting() const;
    base::Vec3 MemberPlace() const;

    /// The player has left the other's map by himself.
    bool HasLeft();
    void FollowOnMap();
    void FollowThroughDoor();
    void OnTransmissionEnd(const Event& event);

    void GetExecuteQuest();
    void OnLocalCombat();
    Character* ChooseTarget() const;
    /// Whom to attack now: the former target as soon as he can be struck again, or else the present one or another.
    /// Whoever can't be targeted or reached is passed over as long as there is somebody else. Null when nobody fits.
    Character* ChooseOpponent(std::uint32_t now);
    /// Whether he stays the target, or becomes it again. False for null.
    bool MayKeep(const Character* target) const;
    void Approach(const Character& target);
    /// Whom the choice leaves out as long as there is somebody else.
    bool IsPassedOver(const Character& target) const;
    std::optional<SkillChoice> JuageUseNextSkillFirst() const;
    static bool SkillCanUse(const ClientLogic::SkillSlotInfo* slot, SKILL_POS pos);

    void OnUpdateAutoCombat(const Event& event);
    void OnRouteEnd();
    void OnQuestUpdate(const Event& event);
    void OnEnterArea(const Event& event);

    CharacterMainPlayer& player_;
    ClientLogic::TickTimer m_TriggerTimer;
    float m_MaxCombatRange = m_MaxCombatBase;
    int m_UseSkillFail = 0;

    // The member that is followed.
    std::uint64_t m_FollowID = ClientLogic::INVALID_ID;
    std::uint16_t m_TargetMapID = ClientLogic::INVALID_ID;
    ClientLogic::POS m_TargetPos;
    std::uint32_t m_TargetObjID = ClientLogic::INVALID_ID;
    bool m_IsFollowMove = false, m_IsTargetCombat = false;
    base::Vec3 memberPlace_;            // at the last look
    ClientLogic::TickTimer memberWalk_; // since his last step
    int lastMapID_ = -1;                // where the player was last seen alive
    bool hasLeft_ = false;
    ClientLogic::TickTimer doorTimer_;

    // Where the last route of each kind has led, so that it isn't planned again and again.
    ClientLogic::POS m_LastTargetPos;                          // to the member
    std::optional<base::Vec3> followEnd_;                      // as near as that one came
    std::uint32_t m_LastTargetMapID = ClientLogic::INVALID_ID; // to its map
    base::Vec3 m_LastPlayerPos;                                // to the anchor
    base::Vec3 m_TargetLastPostion;                            // to an enemy
    std::map<std::uint32_t, std::uint32_t> noWayTo_;           // enemies, and the tick at which that was found
    bool wantsTargetable_ = false;                             // leaves out a boss whom his guards protect
    // Whoever can't be targeted for a moment is left for another, and struck again afterwards.
    base::Ref<Character> former_, standIn_;
    std::uint32_t standInTick_ = 0; // when the stand-in was last the target
};

} // namespace Client
