#pragma once

#include "presentation/characters/CharacterObjLogic.h"

#include <optional>

namespace ClientLogic {
class ClientLogicObj;
class POS;
} // namespace ClientLogic

namespace Client {

/// Shows on one character what the server has decided in a fight, and keeps its target.
class CharacterCombatLogic final : public CharacterObjLogic {
public:
    using CharacterObjLogic::CharacterObjLogic;
    void CleanUp() override;
    void HeartBeat(std::uint32_t tick) override;

    /// The owner casts. For the main player that opens the windows of its skill logic.
    void OnCastSpell(std::uint32_t caster_id, std::uint32_t target_id, std::uint32_t skill_id,
                     const ClientLogic::POS& server_pos, const ClientLogic::POS& goto_pos);
    void CastSpell_NormalSkill(std::uint32_t skill_id, std::uint32_t target_id, base::Vec3 target_pos,
                               base::Vec3 target_goto_pos);
    /// False for a skill that isn't a special one.
    bool CastSpell_SpeicalSkill(std::uint32_t skill_id, base::Vec3 target_goto_pos);
    void OnSpellBreak();
    void OnHurtBack(int move_action_id, const ClientLogic::POS& pos);
    /// Puts the owner where a cast of that skill, or a blow, has taken him, when nothing of it shows. Nothing happens
    /// for an invalid place.
    void TakeTo(const ClientLogic::POS& pos, std::uint32_t skill_id);
    /// Puts the object where a cast or a blow takes it. That counts at once, as for the server: the next cast goes out
    /// from there.
    static void Displace(ClientLogic::ClientLogicObj* object, const ClientLogic::POS& pos, bool walks_on);
    /// Whether the skill can be cast on the run, so that its clip plays on top of the move.
    static bool IsMoveCast(std::uint32_t skill_id);
    void OnEffectBegin(std::uint16_t effect_id, bool skip_start_motion);
    void OnEffectEnd(std::uint16_t effect_id);
    void DoDie();
    void DoRelive();

    /// The invalid id for none.
    void SetTargetID(std::uint32_t targetID);
    std::uint32_t GetCurrentTargetID() const { return m_CurrentTargetID; }
    std::uint32_t GetLastSpellSkillID() const { return m_SpellSkillID; }
    /// Whom the owner has attacked last, or is about to.
    std::uint32_t GetAttacker() const { return m_Attacker; }
    void SetAttacker(std::uint32_t id) { m_Attacker = id; }
    /// Who has attacked the owner last.
    std::uint32_t GetBeAttacker() const { return m_BeAttacker; }
    void SetBeAttacker(std::uint32_t id) { m_BeAttacker = id; }

    /// On a server map: whether it is the main player's enemy.
    bool IsEnemy(const Character* target) const;
    bool IsEnemyByCampConf(const Character* target) const;
    bool IsFriend(const Character* target) const { return !IsEnemy(target); }

private:
    static constexpr std::uint32_t None = 0xFFFFFFFF;
    std::uint32_t m_BeAttacker = None, m_Attacker = None;
    std::uint32_t m_SpellSkillID = None;
    std::uint32_t m_CurrentTargetID = None;
    std::optional<ClientLogic::TickTimer> glance_; // at the target of a cast on the move
};

} // namespace Client
